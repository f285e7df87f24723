namespace KalnBattle;

/// <summary>Moves over the ground past blockers and enemies. The elevation may change by 1 with each step.</summary>
public sealed class IgnoreTerrainPathfinder : BasePathfinder
{
    protected override bool IsValidFinalTile(IEntity? unit, IEntity tile) => tile.IsWalkable() && !tile.IsTemporary();

    public override bool IsValidContinuePathTile(IEntity? unit, IEntity tile) => tile.IsWalkable();

    protected override bool IsValidPathNode(IEntity currentTile, IEntity nextTile, IEntity? unit) =>
        (currentTile.GetElevationDifference(nextTile) < 2 || AreTeleporters(currentTile, nextTile)) &&
        (nextTile.IsWalkable() || nextTile.IsWalkableByAmphibiousUnit(unit));

    protected override int WeightCost(IEntity? unit, IEntity tile) => CostByContent(tile);

    /// <summary>Among paths of the same length the one over empty tiles is preferred.</summary>
    internal static int CostByContent(IEntity tile) => tile.IsEmpty() ? 10 : 11;
}

/// <summary>Moves from tile to tile, whatever blocks them.</summary>
public sealed class IgnoreEverythingPathfinder : BasePathfinder
{
    protected override bool IsValidFinalTile(IEntity? unit, IEntity tile) => true;
    public override bool IsValidContinuePathTile(IEntity? unit, IEntity tile) => true;
    protected override bool IsValidPathNode(IEntity currentTile, IEntity nextTile, IEntity? unit) => true;
    protected override int WeightCost(IEntity? unit, IEntity tile) => IgnoreTerrainPathfinder.CostByContent(tile);
}
