/*
 * Lets the player choose a friendly unit, picks the best free tiles next to it and spawns units
 * there that attack through the AI. PickTiles makes the choice in three steps: free tiles, those
 * useful for an attack, and then an order by utility.
 */
namespace KalnBattle;

/// <summary>Spawns units next to a friend, where they can attack an enemy at once.</summary>
public sealed class ForwardSpotterAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetHasFreeAdjacentTile | TargetingRule.TargetIsFriendly
        | TargetingRule.AllowNullCasterTile),
    AbilityAttackType.Others)
{
    public string GetSummonId() => Config.GetStringConstant(Const.unitId);

    /// <summary>
    /// The caster can't choose itself; another unit is needed as the spotter.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target.IsUnit() && !target.Equals(caster) ? TargetingRule.None : TargetingRule.ValidRequest;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.Spawn(
            DSL.Caster, PickTiles(Constant(Const.nrOfSummons), GetSummonId()), GetSummonId(),
            SummonOptions(abilityState) with { Behaviour = DSL.PerformAIAttack(DSL.ActiveTarget) }),
        entities);

    private TargetsSelector PickTiles(IAmountFormula amount, string summonId)
    {
        var free = DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Target));
        // A summon may move before it attacks, so a tile counts as useful if an enemy is in reach
        // after movement. If there is no such tile, the free ones are used, and the units still
        // appear.
        var useful = DSL.TilesUnitCanAttackFrom(free, DSL.Caster, summonId, withMovement: true).Otherwise(free);
        // Sorting has to come before First, which cuts the list to the best tiles. With two tiles
        // and three summons only two are returned.
        return DSL.First(DSL.SortTilesByUtilityForSummon(useful, UtilityType.Tile, DSL.Owner), amount);
    }
}
