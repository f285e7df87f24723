using KalnCore;

namespace KalnBattle;

/// <summary>Moves over the ground, past friends but not past enemies. The elevation may change by 1 with each step.</summary>
public sealed class WalkPathfinder : BasePathfinder
{
    private const int StepCost = 10;
    private const int BlockedStepCost = 10000;

    protected override bool IsValidFinalTile(IEntity? unit, IEntity tile) => tile.IsWalkable() && !tile.IsTemporary();

    public override bool IsValidContinuePathTile(IEntity? unit, IEntity tile) => GetTileBlockingReasons(tile, unit) == BlockReason.None;

    protected override bool IsValidPathNode(IEntity currentTile, IEntity nextTile, IEntity? unit) =>
        (nextTile.IsWalkable() || nextTile.IsWalkableByAmphibiousUnit(unit)) &&
        IsReachableElevationDifference(currentTile, nextTile, unit) &&
        !UnitIsBlockedByEnemyUnit(nextTile, unit);

    /// <summary>Prefers high ground, and crosses blocked ground only where every way around is longer. The cost is above 0 even for the highest tile: otherwise a search would never end.</summary>
    protected override int WeightCost(IEntity? unit, IEntity tile)
    {
        var isBlocked = (GetTileBlockingReasons(tile, unit) & BlockReason.Terrain) != 0;
        return Math.Max(1, (isBlocked ? BlockedStepCost : StepCost) - tile.GetTileElevation());
    }

    protected override int GetEffectiveDepth(IEntity start, IEntity? unit, int depth) =>
        (GetTileBlockingReasons(start, unit) & BlockReason.TerrainEnterAndExit) != 0 ? Math.Min(1, depth) : depth;

    private BlockReason GetTileBlockingReasons(IEntity tile, IEntity? maybeUnit)
    {
        var blockers = tile.GetComponent<TileMovementComponent>().Blockers;
        if (blockers.Count == 0 || maybeUnit is not { } unit) return BlockReason.None;
        var reasons = BlockReason.None;
        foreach (var (_, blocker) in blockers)
        {
            if (IsExceptedFrom(blocker, unit)) continue;
            if (blocker.PlayerId != EntityId.NO_ENTITY)
            {
                if (unit.IsEnemy(blocker.PlayerId, State)) reasons |= BlockReason.Unit;
            }
            else if (!tile.IsWalkableByAmphibiousUnit(unit))
            {
                reasons |= blocker.Type == TileBlockingType.EnterAndExit
                    ? BlockReason.Terrain | BlockReason.TerrainEnterAndExit
                    : BlockReason.Terrain;
            }
        }
        return reasons;
    }

    private bool IsExceptedFrom(TileBlocker blocker, IEntity unit)
    {
        if (blocker.ExceptAffinity is { } affinity && unit.HasAffinity(affinity)) return true;
        if (blocker.ExceptTraits != null)
            foreach (var trait in blocker.ExceptTraits)
                if (unit.HasTrait(trait))
                    return true;
        return State.Get(blocker.EffectId) is { } entity && entity.TryGetComponent(out EffectComponent? effect) &&
            EffectsDatabase.GetEffect(effect.EffectType).Spares(unit);
    }

    private bool IsReachableElevationDifference(IEntity currentTile, IEntity nextTile, IEntity? unit) =>
        AreTeleporters(currentTile, nextTile) ||
        !HulkingTraitPreventsMovement(unit, currentTile) && currentTile.GetElevationDifference(nextTile) < 2;

    /// <summary>
    /// A hulking unit can get to an elevation that is 1 above its start tile, but no higher. A unit that was lifted off the board, for example to swap places, has no start tile and may be set down anywhere.
    /// </summary>
    private bool HulkingTraitPreventsMovement(IEntity? unit, IEntity tile)
    {
        if (!unit.HasTrait(UnitTrait.Hulking) || unit.GetMainTileId(State) == EntityId.NO_ENTITY) return false;
        try
        {
            return tile.GetTileElevation() > unit.GetMainTile(State)!.GetTileElevation();
        }
        catch (Exception error)
        {
            var mainTile = unit.GetMainTile(State);
            var tileText = mainTile != null && mainTile.TryGetComponent(out TileComponent? component)
                ? component.ToString()
                : $"NULL: {unit.GetMainTileId(State)}";
            Logger.Log(
                $"{error.GetType().Name}: HasHulkingTrait, state: ok, unit: {unit}, " +
                $"traits: {unit.GetTraits()?.ToStringIncludingContent() ?? "Null"}, tile: {tileText}",
                LogLevel.Error);
            return false;
        }
    }

    private bool UnitIsBlockedByEnemyUnit(IEntity nextTile, IEntity? unit)
    {
        if (unit == null || nextTile.IsEmpty()) return false;
        return nextTile.GetTileContent(State) is { } content && content.GetUnitFoot(out var foot) &&
            State.Get(foot.UnitId) is { } other && !other.IsSteppable() && other.IsEnemy(unit, State);
    }
}
