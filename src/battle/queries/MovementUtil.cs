using KalnCore;

namespace KalnBattle;

/// <summary>Lines and directions between hexagonal tiles, and adjacent tiles.</summary>
public static class MovementUtil
{
    // The offset that moves a line to one side. A line exactly along the edge between two rows of tiles would belong to neither row.
    private static readonly FloatCubeCoordinate _lineDrawingOffset = MakeLineDrawingOffset();

    /// <summary>Adds the tiles of a line to the list, including both ends.</summary>
    public static void DrawLineBetweenCoordinates(List<CubeCoordinate> result, CubeCoordinate start, CubeCoordinate end, RotationDirection nudgeDirection)
    {
        if (start == end)
        {
            result.Add(start);
            return;
        }
        int distance = start.Distance(end);
        FloatCubeCoordinate from = new(start), to = new(end);
        // The step is multiplied instead of using i / distance. The last bits of the two results differ, which can change the tiles of long lines.
        Fix64 step = Fix64.One / distance;
        for (int i = 0; i <= distance; i++) result.Add(RoundFloatCubeCoordinates(Nudge(from.Lerp(to, step * i), nudgeDirection)));
    }

    /// <inheritdoc cref="DrawLineBetweenCoordinates(List{CubeCoordinate}, CubeCoordinate, CubeCoordinate, RotationDirection)"/>
    public static void DrawLineBetweenCoordinates(List<AxialCoordinate> result, AxialCoordinate start, AxialCoordinate end, RotationDirection nudgeDirection)
    {
        List<CubeCoordinate> line = ListPool<CubeCoordinate>.Get();
        DrawLineBetweenCoordinates(line, start.ToCubeCoordinate(), end.ToCubeCoordinate(), nudgeDirection);
        foreach (CubeCoordinate coordinate in line) result.Add(coordinate.ToAxialCoordinate());
        line.ReturnToPool();
    }

    /// <summary>The two lines between the tiles, moved to one side and to the other.</summary>
    public static void GetLinesBetweenTiles(List<AxialCoordinate> line1, List<AxialCoordinate> line2, IEntity fromTile, IEntity toTile)
    {
        AxialCoordinate from = fromTile.GetCoordinates(), to = toTile.GetCoordinates();
        DrawLineBetweenCoordinates(line1, from, to, RotationDirection.Clockwise);
        DrawLineBetweenCoordinates(line2, from, to, RotationDirection.Anticlockwise);
    }

    /// <summary>The tile that contains a point.</summary>
    public static CubeCoordinate RoundFloatCubeCoordinates(FloatCubeCoordinate coordinate)
    {
        Fix64 x = Fix64.Round(coordinate.X), y = Fix64.Round(coordinate.Y), z = Fix64.Round(coordinate.Z);
        Fix64 dx = Fix64.Abs(x - coordinate.X), dy = Fix64.Abs(y - coordinate.Y), dz = Fix64.Abs(z - coordinate.Z);
        // The coordinate with the largest rounding error is calculated from the other two.
        if (dx > dy && dx > dz) x = -y - z;
        else if (dy > dz) y = -x - z;
        else z = -x - y;
        return new((int)x, (int)y, (int)z, HexLayout.EvenQ);
    }

    /// <summary>The direction between two tiles that need not be on a straight line, in the form of <see cref="CubeCoordinate.DirectionTo"/>.</summary>
    public static CubeCoordinate RoundDirection(CubeCoordinate fromPositionCube, CubeCoordinate toPositionCube, RotationDirection nudgeDirection)
    {
        FloatCubeCoordinate middle = new FloatCubeCoordinate(fromPositionCube).Lerp(new(toPositionCube), Fix64.Half);
        return fromPositionCube.DirectionTo(RoundFloatCubeCoordinates(Nudge(middle, nudgeDirection)));
    }

    /// <summary>Whether the tiles are equal, or a unit can step from one to the other.</summary>
    public static bool AreTilesAdjacent(IEntity tile1, IEntity tile2) =>
        tile1.GetElevationDifference(tile2) < 2 && (tile1.Id == tile2.Id || tile1.IsNeighbourOf(tile2));

    /// <summary>Whether any tile of the first list is adjacent to one of the second.</summary>
    public static bool AreTilesAdjacent(IReadOnlyList<IEntity> tiles1, IReadOnlyList<IEntity> tiles2)
    {
        for (var i = 0; i < tiles1.Count; i++)
            for (var j = 0; j < tiles2.Count; j++)
                if (AreTilesAdjacent(tiles1[i], tiles2[j]))
                    return true;
        return false;
    }

    private static FloatCubeCoordinate Nudge(FloatCubeCoordinate point, RotationDirection direction) =>
        direction == RotationDirection.Clockwise ? point + _lineDrawingOffset : point - _lineDrawingOffset;

    private static FloatCubeCoordinate MakeLineDrawingOffset()
    {
        Fix64 part = Fix64.Pow(10, -6);
        return new(1 * part, 2 * part, -3 * part, HexLayout.EvenQ);
    }
}
