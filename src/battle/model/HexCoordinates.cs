/*
 * Converts, compares and measures positions on a hexagonal board. Neighbours, lines and directions
 * are worked out by turning columns and rows into cube coordinates, where a step across a given
 * edge is the same offset from any column, and turning the result back where a tile is wanted.
 * CubeDirections maps edges to offsets and offsets to edges, and EdgeExtensions turns edges by
 * arithmetic on their numbers, so both rely on edges being numbered clockwise from north, 0 to 5.
 * Each coordinate carries the layout that staggers its columns, and some operations accept only
 * EvenQ.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>A tile's place on the board: columns grow eastward, rows northward.</summary>
public readonly struct AxialCoordinate(int column, int row, HexLayout layout = HexLayout.EvenQ) : IEquatable<AxialCoordinate>
{
    public int Column { get; } = column;
    public int Row { get; } = row;
    public HexLayout Layout { get; } = layout;

    public CubeCoordinate ToCubeCoordinate()
    {
        // EvenColumn returns an even number, so the halving is exact for negative columns too. In
        // EvenQ, column 3, row 2 gives z = 2 - 4 / 2 = 0 and the cube (3, -3, 0).
        int z = Row - CubeCoordinate.EvenColumn(Column, Layout) / 2;
        return new(Column, -Column - z, z, Layout);
    }

    /// <summary>
    /// Works in either layout, because the sum keeps this tile's layout for the way back.
    /// North_East of 0/0 is 1/1 in EvenQ, but 1/0 when columns round downward.
    /// </summary>
    public AxialCoordinate NeighbourAt(Edge direction)
    {
        CubeCoordinate offset = CubeDirections.DIRECTIONS_HEX[(int)direction];
        CubeCoordinate cube = ToCubeCoordinate();
        return new CubeCoordinate(cube.X + offset.X, cube.Y + offset.Y, cube.Z + offset.Z, Layout).ToAxialCoordinate();
    }

    /// <summary>The edge of this tile that touches the neighbour; null for a tile that is not adjacent.</summary>
    public Edge? ConnectingEdge(AxialCoordinate neighbor)
    {
        CubeCoordinate from = ToCubeCoordinate(), to = neighbor.ToCubeCoordinate();
        // The difference takes the neighbour's layout, so a neighbour that is not EvenQ makes
        // EdgeToNeighbor throw.
        return CubeDirections.EdgeToNeighbor(to.Difference(from));
    }

    /// <summary>
    /// A line across tile edges keeps one cube part constant: a difference of (2, -2, 0) is on a
    /// line, (2, -1, -1) is not. A tile is in line with itself, and different layouts throw.
    /// </summary>
    public bool IsOnStraightLine(AxialCoordinate coordinate)
    {
        CubeCoordinate difference = coordinate.ToCubeCoordinate() - ToCubeCoordinate();
        return difference.X == 0 || difference.Y == 0 || difference.Z == 0;
    }

    /// <summary>The edge that points best toward a tile at any distance. Exactly between two edges the one that keeps the east-west part wins. Null for a tile due east or due west.</summary>
    public Edge? DirectionTo(AxialCoordinate neighbor)
    {
        CubeCoordinate difference = neighbor.ToCubeCoordinate().Difference(ToCubeCoordinate());
        Fix64 length = Fix64.Sqrt(Square(difference.X) + Square(difference.Y) + Square(difference.Z));
        // After this division each part is smaller than 1 in size, so rounding outward can yield
        // only -1, 0 or 1.
        Fix64 x = difference.X / length, y = difference.Y / length, z = difference.Z / length;

        // Lengthens x by a hundredth on a tie, so that x is not the part dropped below. For (1,
        // -2, 1), halfway between North and North_East, z becomes the smallest and North_East
        // wins.
        if (Fix64.Abs(x) == Fix64.Abs(y) || Fix64.Abs(x) == Fix64.Abs(z)) x *= Fix64.One + (Fix64)1 / 100;

        Fix64 absX = Fix64.Abs(x), absY = Fix64.Abs(y), absZ = Fix64.Abs(z);
        // Without the strictly smallest part, the other two have opposite signs and round to an
        // edge's offset: (3, -2, -1) becomes (1, -1, 0). Due east, as in (2, -1, -1), no part is
        // strictly smallest, and (1, -1, -1) matches no edge.
        if (absX < absY && absX < absZ) x = 0;
        else if (absY < absX && absY < absZ) y = 0;
        else if (absZ < absX && absZ < absY) z = 0;

        // EvenQ is passed whatever the tiles' layout, since EdgeToNeighbor accepts nothing else
        // and the offsets don't depend on it.
        return CubeDirections.EdgeToNeighbor(new(RoundOutward(x), RoundOutward(y), RoundOutward(z), HexLayout.EvenQ));
    }

    public static bool operator ==(AxialCoordinate a, AxialCoordinate b) => a.Equals(b);
    public static bool operator !=(AxialCoordinate a, AxialCoordinate b) => !a.Equals(b);
    /// <summary>
    /// The layout counts: equal columns and rows in different layouts are different coordinates.
    /// </summary>
    public bool Equals(AxialCoordinate other) => Column == other.Column && Row == other.Row && Layout == other.Layout;
    public override bool Equals(object? obj) => obj is AxialCoordinate other && Equals(other);
    public override int GetHashCode() => unchecked(((Column * 397) ^ Row) * 397 ^ (int)Layout);
    public override string ToString() => $"{Layout} {Column}/{Row}";

    private static Fix64 Square(int value) => Fix64.Pow(Math.Abs(value), 2);

    /// <summary>
    /// Rounds away from zero, so even a small remaining part becomes a full step; zero stays zero.
    /// </summary>
    private static int RoundOutward(Fix64 value) => (int)(value > Fix64.Zero ? Fix64.Ceiling(value) : Fix64.Floor(value));
}

/// <summary>A tile in cube coordinates, whose parts sum to zero; or the difference between two.</summary>
public readonly struct CubeCoordinate(int x, int y, int z, HexLayout layout) : IEquatable<CubeCoordinate>
{
    public int X { get; } = x;
    public int Y { get; } = y;
    public int Z { get; } = z;
    public HexLayout Layout { get; } = layout;

    /// <summary>
    /// Reverses ToCubeCoordinate. Y is not read, as it follows from the other two parts.
    /// </summary>
    public AxialCoordinate ToAxialCoordinate() => new(X, Z + EvenColumn(X, Layout) / 2, Layout);

    /// <summary>
    /// Keeps this coordinate's layout and does not compare it with the other's; the minus operator
    /// does, and throws when they differ.
    /// </summary>
    public CubeCoordinate Difference(CubeCoordinate other) => new(X - other.X, Y - other.Y, Z - other.Z, Layout);

    /// <summary>
    /// One step changes two parts by 1, so the largest change is the number of steps: (0, 0, 0) to
    /// (2, -1, -1) is 2.
    /// </summary>
    public int Distance(CubeCoordinate other) =>
        Math.Max(Math.Max(Math.Abs(X - other.X), Math.Abs(Y - other.Y)), Math.Abs(Z - other.Z));

    public CubeCoordinate NeighbourAt(Edge edge)
    {
        if (Layout != HexLayout.EvenQ) throw new InvalidOperationException("wrong layout");
        // The unsigned cast turns a negative edge into a huge number, so one comparison covers
        // both ends of the range.
        if ((uint)edge >= (uint)CubeDirections.DIRECTIONS_HEX.Length) throw new ArgumentOutOfRangeException(nameof(edge), edge, null);
        CubeCoordinate offset = CubeDirections.DIRECTIONS_HEX[(int)edge];
        return new(X + offset.X, Y + offset.Y, Z + offset.Z, HexLayout.EvenQ);
    }

    /// <summary>One step that points from the target back toward this coordinate: subtract it from the target to walk on beyond.</summary>
    public CubeCoordinate DirectionTo(CubeCoordinate toPositionCube) =>
        new(Math.Sign(X - toPositionCube.X), Math.Sign(Y - toPositionCube.Y), Math.Sign(Z - toPositionCube.Z), HexLayout.EvenQ);

    public static CubeCoordinate operator -(CubeCoordinate a, CubeCoordinate b) =>
        a.Layout == b.Layout ? a.Difference(b) : throw DifferentLayouts();

    public static bool operator ==(CubeCoordinate a, CubeCoordinate b) => a.Equals(b);
    public static bool operator !=(CubeCoordinate a, CubeCoordinate b) => !a.Equals(b);
    public bool Equals(CubeCoordinate other) => X == other.X && Y == other.Y && Z == other.Z && Layout == other.Layout;
    public override bool Equals(object? obj) => obj is CubeCoordinate other && Equals(other);
    public override int GetHashCode() => unchecked((((X * 397) ^ Y) * 397 ^ Z) * 397 ^ (int)Layout);
    public override string ToString() => $"[CubeCoordinate {Layout} ({X}, {Y}, {Z})]";

    /// <summary>The column rounded to an even number, upward or downward as the layout staggers its columns.</summary>
    internal static int EvenColumn(int column, HexLayout layout) => layout == HexLayout.EvenQ ? column + (column & 1) : column & ~1;

    /// <summary>
    /// Returns the exception instead of throwing it, so that the operators can throw it inside a
    /// conditional expression.
    /// </summary>
    internal static ArgumentException DifferentLayouts() => new("Layouts of two cube coordinates can't be different when adding");
}

/// <summary>A point between tiles, for walking along a line.</summary>
public readonly struct FloatCubeCoordinate(Fix64 x, Fix64 y, Fix64 z, HexLayout layout) : IEquatable<FloatCubeCoordinate>
{
    public FloatCubeCoordinate(CubeCoordinate cube) : this(cube.X, cube.Y, cube.Z, cube.Layout) { }

    public Fix64 X { get; } = x;
    public Fix64 Y { get; } = y;
    public Fix64 Z { get; } = z;
    public HexLayout Layout { get; } = layout;

    /// <summary>
    /// Zero gives this point and one gives the other; values outside that range are not clamped and
    /// extend the line. The result keeps this point's layout.
    /// </summary>
    public FloatCubeCoordinate Lerp(FloatCubeCoordinate other, Fix64 by) =>
        new(X + (other.X - X) * by, Y + (other.Y - Y) * by, Z + (other.Z - Z) * by, Layout);

    public static FloatCubeCoordinate operator +(FloatCubeCoordinate a, FloatCubeCoordinate b) =>
        a.Layout == b.Layout ? new(a.X + b.X, a.Y + b.Y, a.Z + b.Z, a.Layout) : throw CubeCoordinate.DifferentLayouts();

    public static FloatCubeCoordinate operator -(FloatCubeCoordinate a, FloatCubeCoordinate b) =>
        a.Layout == b.Layout ? new(a.X - b.X, a.Y - b.Y, a.Z - b.Z, a.Layout) : throw CubeCoordinate.DifferentLayouts();

    public bool Equals(FloatCubeCoordinate other) => X == other.X && Y == other.Y && Z == other.Z && Layout == other.Layout;
    public override bool Equals(object? obj) => obj is FloatCubeCoordinate other && Equals(other);
    public override int GetHashCode() => HashCode.Combine(X, Y, Z, Layout);
    public override string ToString() => $"[FloatCubeCoordinate {Layout} ({X}, {Y}, {Z})]";
}

public static class CubeDirections
{
    /// <summary>
    /// Within a column the row rises with Z, so north is +1 in Z. Each offset sums to zero, which
    /// keeps that rule for any coordinate it is added to.
    /// </summary>
    public static readonly CubeCoordinate NORTH = new(0, -1, 1, HexLayout.EvenQ);
    public static readonly CubeCoordinate SOUTH = new(0, 1, -1, HexLayout.EvenQ);
    public static readonly CubeCoordinate SOUTH_EAST = new(1, 0, -1, HexLayout.EvenQ);
    public static readonly CubeCoordinate NORTH_EAST = new(1, -1, 0, HexLayout.EvenQ);
    public static readonly CubeCoordinate SOUTH_WEST = new(-1, 1, 0, HexLayout.EvenQ);
    public static readonly CubeCoordinate NORTH_WEST = new(-1, 0, 1, HexLayout.EvenQ);

    /// <summary>
    /// Indexed by the numeric value of Edge, so the order must match that enum.
    /// </summary>
    private static readonly CubeCoordinate[] _directions = [NORTH, NORTH_EAST, SOUTH_EAST, SOUTH, SOUTH_WEST, NORTH_WEST];

    /// <summary>The offset to the neighbour at each <see cref="Edge"/>.</summary>
    public static ReadOnlySpan<CubeCoordinate> DIRECTIONS_HEX => _directions;

    public static Edge? EdgeToNeighbor(CubeCoordinate diff)
    {
        if (diff.Layout != HexLayout.EvenQ) throw new ArgumentException("Coordinate must be EvenQ");
        // Packs the three parts into one number that differs for each of the six offsets: NORTH
        // (0, -1, 1) gives -10 + 1 = -9. A zero difference gives 0 and so null.
        return unchecked(100 * diff.X + 10 * diff.Y + diff.Z) switch
        {
            -9 => Edge.North,
            90 => Edge.North_East,
            99 => Edge.South_East,
            9 => Edge.South,
            -90 => Edge.South_West,
            -99 => Edge.North_West,
            _ => null,
        };
    }
}

public static class EdgeExtensions
{
    /// <summary>
    /// The direction's number counts clockwise steps of 60 degrees: North_West (5) plus 1 wraps to
    /// North (0). The sum must not be negative, because % keeps the sign.
    /// </summary>
    public static Edge Rotate(this Edge edge, RelativeDirection direction) => (Edge)(((int)edge + (int)direction) % 6);

    /// <summary>
    /// Five steps clockwise equal one step back and keep the sum from going negative: North (0)
    /// becomes North_West (5).
    /// </summary>
    public static Edge Next(this Edge edge, RotationDirection direction) =>
        (Edge)(((int)edge + (direction == RotationDirection.Clockwise ? 1 : 5)) % 6);

    /// <summary>The smaller angle between two edges, in degrees.</summary>
    public static int GetAngleTo(this Edge edge, Edge other)
    {
        // Edge numbers differ by 0 to 5, so the raw angle can reach 300. North and North_West give
        // 300, which folds to 60; opposite edges stay at 180.
        int angle = 60 * Math.Abs(edge - other);
        return angle <= 120 ? angle : 360 - angle;
    }

    /// <summary>The heading in degrees clockwise from north, for drawing.</summary>
    public static float ToRotation(this Edge edge) => (int)edge * 60f;
}
