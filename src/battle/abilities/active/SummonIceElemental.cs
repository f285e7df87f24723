/*
 * Spawns a unit with configured stats on the target tile and ties it to the ability's owner with a
 * bond effect for TURNS_OF_BOND_EFFECT turns. Both steps run in one atomic group.
 */
namespace KalnBattle;

/// <summary>Spawns an ice elemental that is bound to the caster.</summary>
public sealed class SummonIceElementalAbility() : AActiveAbility(
    new(
        false, TargetingRange.FromConfig, RangedBool.True,
        TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree | TargetingRule.TargetIsNotSteppable),
    AbilityAttackType.Others)
{
    public const int TURNS_OF_BOND_EFFECT = 2;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var summon = DSL.Spawn(DSL.Caster, DSL.Target, Config.GetStringConstant(Const.unitToSpawn), new()
        {
            OverrideStats =
            [
                Stat(StatType.Armor, StatPart.Initial, Var.armor, abilityState), Stat(StatType.Attack, StatPart.Initial, Var.dmg, abilityState),
                Stat(StatType.Health, StatPart.Initial, Var.hp, abilityState),
            ],
        });
        // Finds the new unit as the last of the owner's children, so it has to be executed after
        // the spawn and before another child is added.
        var bond = DSL.AddBondEffect(
            EffectType.IceElementalBond, AbilityStateReference, DSL.Owner, DSL.Owner, DSL.Last(DSL.Children(DSL.Owner)), DSL.Direct(TURNS_OF_BOND_EFFECT));
        DSL.AtomicGroup(GroupType.SummonIceElemental_Spawn, () =>
        {
            Execute(summon, entities);
            Execute(bond, entities);
        });
    }
}
