namespace KalnBattle.AI;

public static class MovementFilters
{
    /// <summary>Keeps only the positions next to one of the anchors, or else those with the shortest path to one. All positions stay when there are no anchors or no paths.</summary>
    /// <param name="anchorTiles">The tiles of the units that the unit should stay close to.</param>
    public static void NarrowToAnchors(
        IEntity unit, IReadOnlyList<IEntity> anchorTiles, ref List<UnitPosition> positions, IBattleQuery query, IPathfinders pathfinders)
    {
        if (anchorTiles.Count == 0) return;
        var kept = positions.FindAll(position => anchorTiles.Any(anchor => query.AreEntitiesAdjacent(position.Tiles, anchor)));
        if (kept.Count == 0)
        {
            int shortest = int.MaxValue;
            foreach (var position in positions)
                foreach (var anchor in anchorTiles)
                {
                    if (query.GetDistance(position.MainTile, anchor) > shortest) continue;
                    int length = pathfinders.GetPath(PathfinderType.IgnoreTerrain, unit, position.MainTile, anchor)?.Count ?? int.MaxValue;
                    if (length == int.MaxValue || length > shortest) continue;
                    if (length < shortest) kept.Clear();
                    shortest = length;
                    if (!kept.Contains(position)) kept.Add(position);
                }
        }
        if (kept.Count > 0) positions = kept;
    }
}
