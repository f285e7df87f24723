/*
 * Takes the owner off the board with one ability and brings it back with another. The
 * Burrowers_Hidden effect links the two: the first adds it, and the second can't be used without
 * it.
 */
namespace KalnBattle;

// A unit that hides underground and emerges next to an enemy.

public sealed class BurrowersAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// A returned rule is the one that is broken, and None means that the caster may act. It must
    /// stand on at least one tile, and on no temporary one.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidCasterReason(IEntity caster, List<IEntity> casterTiles) =>
        casterTiles.Count == 0 || casterTiles.Exists(tile => tile.IsTemporary()) ? TargetingRule.CasterMatchesDynamicRule : TargetingRule.None;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        Execute(DSL.RemoveUnitFromItsTiles(DSL.Owner, removeTileFromUnit: true), entities);
        Execute(DSL.RemoveAllForcedAttackTargets(DSL.Owner), entities);
        Execute(DSL.AddEffect(EffectType.Burrowers_Hidden, AbilityStateReference, DSL.Owner), entities);
    }
}

public sealed class BurrowersAbility_Appear() : AActiveAbility(
    new(
        true, TargetingRange.CasterOnly, RangedBool.False,
        TargetingRule.CasterMatchesDynamicRule | TargetingRule.AllowNullCasterTile | TargetingRule.TargetIsCaster),
    AbilityAttackType.Others)
{
    /// <summary>
    /// Judged by the lack of tiles and not by the effect, which is already gone when this is
    /// tested.
    /// </summary>
    private AbilityTrigger IsStillHidden => !DSL.AmountIsEqualOrGreater(DSL.Tiles(DSL.Caster), DSL.One);

    protected override TargetingRule GetDynamicInvalidCasterReason(IEntity caster, List<IEntity> casterTiles) =>
        caster.HasEffect(State, EffectType.Burrowers_Hidden, onlyActive: false) ? TargetingRule.None : TargetingRule.ValidRequest;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var besideEnemies = DSL.Unique(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Enemies(DSL.Owner, DSL.AllAliveUnits()))));
        // Without a free tile beside an enemy, the one free tile with the best utility is used
        // instead.
        var tiles = besideEnemies.Otherwise(DSL.First(DSL.SortTilesByUtility(DSL.CanAddUnit(DSL.AllTiles()), DSL.Owner, UtilityType.Tile), 1));
        Execute(DSL.RemoveEffect(DSL.Owner, EffectType.Burrowers_Hidden), entities);
        Execute(DSL.PerformAIAbility(DSL.Target, UnitExtensions.GetNormalAttackType, tiles), entities);
        // The AI ability may leave the unit without a tile, so it is then put on one of the
        // candidates.
        Execute(DSL.If(IsStillHidden, DSL.MoveUnit(DSL.Caster, DSL.PickRandomly(tiles, 1))), entities);
        // If no tile took it, the unit dies rather than stay in battle off the board.
        Execute(DSL.If(IsStillHidden, DSL.Kill(DSL.Owner, DSL.Owner, KillUnitBehaviourOptions.ForDirectKill())), entities);
    }
}
