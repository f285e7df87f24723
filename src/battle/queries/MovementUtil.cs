namespace KalnBattle;

public static class MovementUtil
{
    /// <summary>Whether one can step from a tile to the other, or they are the same.</summary>
    public static bool AreTilesAdjacent(IEntity tile1, IEntity tile2) =>
        tile1.GetElevationDifference(tile2) < 2 && (tile1.Id == tile2.Id || tile1.IsNeighbourOf(tile2));

    /// <summary>Whether a tile of the one list is adjacent to one of the other.</summary>
    public static bool AreTilesAdjacent(IReadOnlyList<IEntity> tiles1, IReadOnlyList<IEntity> tiles2)
    {
        for (var i = 0; i < tiles1.Count; i++)
            for (var j = 0; j < tiles2.Count; j++)
                if (AreTilesAdjacent(tiles1[i], tiles2[j]))
                    return true;
        return false;
    }
}
