/*
 * Places one crate on the chosen tile and extra ones on random free tiles next to it;
 * AirshipStrike_AttackAbility raises the number of extras on the owner.
 */
namespace KalnBattle;

/// <summary>Drops a crate on the target tile, and around it as many as other abilities have added.</summary>
public sealed class SupplyDropAbility() : AActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree), AbilityAttackType.Others)
{
    public IAmountFormula GetAmountToAdditionallySpawn() => DSL.AbilityModification(DSL.Owner, Var.extraSummons);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var free = DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.TargetTiles));
        // Given enough free tiles, a modification of 2 makes 1 + 2 crates, and one of 0 leaves
        // just the first.
        Execute(Drop(DSL.Target) + Drop(DSL.PickRandomly(free, GetAmountToAdditionallySpawn())), entities);

        AbilityBehaviour Drop(TargetsSelector tiles) =>
            DSL.Spawn(DSL.Caster, tiles, Config.GetStringConstant(Const.unitToSpawn), new() { OverrideStats = [.. PassiveLevel(abilityState)] });
    }
}
