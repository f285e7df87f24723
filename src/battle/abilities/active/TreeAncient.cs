/*
 * Spawns the configured unit for the caster on the chosen free tile.
 */
namespace KalnBattle;

public sealed class TreeAncientAbility() : ADeprecatedActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree), AbilityAttackType.Others)
{
    /// <summary>
    /// Attack is overridden with 0, so the unit's strength has to come from its passives, which get
    /// this ability's level. Maximum and current health share one value, so it starts unhurt.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.Spawn(DSL.Caster, DSL.Target, Config.GetStringConstant(Const.unitToSpawn), new()
        {
            OverrideStats =
            [
                new(StatType.Attack, StatPart.Initial, 0), Stat(StatType.Health, StatPart.Maximum, Var.objectHp, abilityState),
                Stat(StatType.Health, StatPart.Current, Var.objectHp, abilityState), .. PassiveLevel(abilityState),
            ],
        });
}
