/*
 * Spawns a configured unit on a free adjacent tile, replaces its initial stats and has it attack
 * through the AI.
 */
namespace KalnBattle;

/// <summary>Spawns a gun that shoots at once but can't move.</summary>
public sealed class FireSpitterAbility() : ADeprecatedActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree), AbilityAttackType.Others)
{
    /// <summary>
    /// ActiveTarget is the spawned gun here, not the target tile's former content. Armor, attack
    /// and health follow the ability's level, while range is one constant for all levels. Movement
    /// 0 is what keeps the gun in place.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => DSL.Spawn(
        DSL.Caster, DSL.Target, Config.GetStringConstant(Const.unitToSpawn), new()
        {
            Behaviour = DSL.PerformAIAttack(DSL.ActiveTarget),
            OverrideStats =
            [
                Stat(StatType.Armor, StatPart.Initial, Var.armor, abilityState),
                Stat(StatType.Attack, StatPart.Initial, Var.dmg, abilityState),
                Stat(StatType.Health, StatPart.Initial, Var.hp, abilityState),
                new(StatType.Range, StatPart.Initial, Config.GetNumberConstant(Const.range)),
                new(StatType.Movement, StatPart.Initial, 0),
            ],
        });
}
