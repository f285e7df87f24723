/*
 * Moves the caster next to the target if it is not there yet, then strikes both of them.
 * GetTileToMoveTo picks the landing tile for the targeting check as well as for the move itself,
 * so a target is accepted only when the same rule finds a tile to land on. The danger zone is
 * worked out separately, from the tiles of the charge.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Rams the target. The caster is hurt as well.</summary>
public sealed class RammingSpeedAbility() : AActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsEnemy),
    AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Ranks the landing tiles in GetTileToMoveTo. It holds no battle state, so one static instance
    /// can serve all casters.
    /// </summary>
    private static readonly UtilityDefinition _tileDefinition = new(
        [new UtilityBucket([new WeightedUtility(UtilityType.Tile), new WeightedUtility(UtilityType.RammingSpeed_MostAdjacentEnemies)])]);

    public override bool BeginsWithCharge => true;
    public override bool HurtsCaster => true;

    public override OrderedSet<IEntity> GetPossibleAdditionalTargetTilesForDangerZone(IEntity caster, IEntity? casterTile, OrderedSet<IEntity> targetTiles)
    {
        var tiles = GetTilesInCharge(caster, casterTile, Constant(Const.range));
        // Tiles at exactly the range stay in: with a range of 3, distance 3 is kept and distance 4
        // is dropped.
        tiles.RemoveWhere(tile => BattleQuery.GetDistance(casterTile, tile) > Config.GetNumberConstant(Const.range));
        return tiles;
    }

    public TargetsSelector GetTileToMoveTo()
    {
        // A landing tile must be within the caster's movement range, next to the target and able
        // to take a unit. The best by utility is chosen, and the selection is empty if no tile
        // meets all three.
        var reachable = DSL.MovableTilesInRange(DSL.Caster, DSL.CasterTile, Constant(Const.range)) & DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Target));
        return DSL.First(DSL.SortTilesByUtility(reachable, DSL.Caster, _tileDefinition), 1);
    }

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        var reason = GetInvalidChargeReason(caster, casterTiles, targetTiles);
        // An adjacent target leaves here with None, as no move and therefore no landing tile is
        // needed.
        if (reason != TargetingRule.None || BattleQuery.AreEntitiesAdjacent(casterTiles, targetTiles)) return reason;
        var tile = GetTileToMoveTo().SelectTile(new(
            caster: caster, actor: caster, owner: caster, target: target, casterTile: casterTiles[0], casterTiles: casterTiles, targetTiles: targetTiles));
        // A tile alone is not enough. A missing or empty walking path also makes the target
        // invalid.
        return tile != null && BattleQuery.GetPathTo(caster, tile, PathfinderType.Walk) is { Count: > 0 }
            ? TargetingRule.None
            : TargetingRule.TargetIsInRange;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var damage = MinMaxDamage(abilityState);
        // The move comes first so that the strikes happen at close quarters. Whether the owner is
        // alive is asked after the move and the effect, and a dead owner neither strikes nor is
        // struck. The number of hits on the owner comes from GetHits2, apart from those on the
        // target.
        Execute(
            DSL.If(!DSL.IsAdjacent(DSL.Caster, DSL.Target), DSL.MoveUnit(DSL.Caster, GetTileToMoveTo()))
            + AddEffect(EffectType.RammingSpeed_ExtraExplode, DSL.Owner)
            + DSL.If(DSL.OwnerIsAlive(), Strike(DSL.Target, damage) + Strike(DSL.Owner, damage, DSL.Direct(GetHits2()))),
            entities);
    }
}
