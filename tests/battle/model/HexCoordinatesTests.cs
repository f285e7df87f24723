/*
 * Checks the hex-grid arithmetic in both column layouts, EvenQ and OddQ. Hand-written literals pin
 * the neighbours, the conversion between axial and cube coordinates and the direction to distant
 * tiles; further tests cover lines, mixed layouts and the turning of edges. A coordinate carries
 * its layout, so equal numbers in different layouts are different places, and an operation on two
 * coordinates needs them to share one.
 */
using KalnCore;

namespace KalnBattle.Tests;

public class HexCoordinatesTests
{
    /// <summary>
    /// The row of a side neighbour depends on whether the column is even or odd, so both kinds are
    /// listed per layout. In EvenQ the north-eastern neighbour of 0/0 is 1/1, but that of 1/0 is
    /// 2/0. North is row + 1.
    /// </summary>
    [Theory]
    [InlineData(HexLayout.EvenQ, 0, "0/1 1/1 1/0 0/-1 -1/0 -1/1")]
    [InlineData(HexLayout.EvenQ, 1, "1/1 2/0 2/-1 1/-1 0/-1 0/0")]
    [InlineData(HexLayout.OddQ, 0, "0/1 1/0 1/-1 0/-1 -1/-1 -1/0")]
    [InlineData(HexLayout.OddQ, 1, "1/1 2/1 2/0 1/-1 0/0 0/1")]
    public void NeighboursClockwiseFromNorth(HexLayout layout, int column, string expected)
    {
        AxialCoordinate tile = new(column, 0, layout);
        // Enum.GetValues sorts by numeric value, so the expected strings also require the values
        // of Edge to run clockwise from North.
        var neighbours = Enum.GetValues<Edge>().Select(tile.NeighbourAt).ToList();
        Assert.Equal(expected, string.Join(" ", neighbours.Select(n => $"{n.Column}/{n.Row}")));
        Assert.All(neighbours, n => Assert.Equal(1, tile.ToCubeCoordinate().Distance(n.ToCubeCoordinate())));
        // OddQ is left out because NeighbourAt on a cube coordinate throws for it, as
        // LayoutsDoNotMix shows.
        if (layout == HexLayout.EvenQ)
        {
            Assert.Equal(Enum.GetValues<Edge>(), neighbours.Select(n => tile.ConnectingEdge(n)!.Value));
            Assert.Equal(neighbours, Enum.GetValues<Edge>().Select(edge => tile.ToCubeCoordinate().NeighbourAt(edge).ToAxialCoordinate()));
        }
    }

    /// <summary>
    /// The column is odd and negative, where halving it must round the right way. For row 2, z
    /// becomes 3 in EvenQ and 4 in OddQ, and x + y + z stays 0.
    /// </summary>
    [Theory]
    [InlineData(HexLayout.EvenQ, -3, 0, 3)]
    [InlineData(HexLayout.OddQ, -3, -1, 4)]
    public void CubeAndBack(HexLayout layout, int x, int y, int z)
    {
        AxialCoordinate tile = new(-3, 2, layout);
        Assert.Equal(new CubeCoordinate(x, y, z, layout), tile.ToCubeCoordinate());
        Assert.Equal(tile, tile.ToCubeCoordinate().ToAxialCoordinate());
    }

    /// <summary>
    /// A direction covers a whole sector, not just a straight line: 1/2 is off every line from 0/0
    /// and still gives North_East. 2/0 lies midway between 2/1 on the north-eastern line and 2/-1
    /// on the south-eastern one, so the answer is null, as it is for the tile itself.
    /// </summary>
    [Theory]
    [InlineData(3, -1, Edge.South_East)]
    [InlineData(1, 2, Edge.North_East)]
    [InlineData(0, 7, Edge.North)]
    [InlineData(-4, -2, Edge.South_West)]
    [InlineData(2, 0, null)]
    [InlineData(0, 0, null)]
    public void DirectionToATileAtAnyDistance(int column, int row, Edge? expected) =>
        Assert.Equal(expected, new AxialCoordinate(0, 0).DirectionTo(new(column, row)));

    [Fact]
    public void LinesGoOnBeyondTheirTarget()
    {
        CubeCoordinate from = new(0, 0, 0, HexLayout.EvenQ), to = new(2, -2, 0, HexLayout.EvenQ);
        // Subtracting the direction leads one tile further away from the start, from 2,-2 to 3,-3,
        // and not back towards it.
        Assert.Equal(new(3, -3, 0, HexLayout.EvenQ), to - from.DirectionTo(to));
        Assert.True(from.ToAxialCoordinate().IsOnStraightLine(to.ToAxialCoordinate()));
        Assert.False(from.ToAxialCoordinate().IsOnStraightLine(new(1, 2)));
        // Three quarters of the way from x = 0 to x = 2 is 1.5, which binary fractions hold
        // exactly, so no tolerance is needed.
        Assert.Equal(Fix64.Half * 3, new FloatCubeCoordinate(from).Lerp(new(to), Fix64.One * 3 / 4).X);
    }

    [Fact]
    public void LayoutsDoNotMix()
    {
        CubeCoordinate odd = new(0, 0, 0, HexLayout.OddQ), even = new(0, 0, 0, HexLayout.EvenQ);
        Assert.Throws<ArgumentException>(() => odd - even);
        Assert.Throws<InvalidOperationException>(() => odd.NeighbourAt(Edge.North));
        Assert.Throws<ArgumentException>(() => new AxialCoordinate(0, 0).ConnectingEdge(odd.ToAxialCoordinate()));
        Assert.NotEqual(odd, even);
    }

    [Fact]
    public void EdgesTurn()
    {
        Assert.Equal(Edge.North, Edge.North_East.Rotate(RelativeDirection.ForwardLeft));
        Assert.Equal(Edge.North, Edge.North_West.Next(RotationDirection.Clockwise));
        Assert.Equal(Edge.North_West, Edge.North.Next(RotationDirection.Anticlockwise));
        // The angle is the smaller of the two ways round: North to South_West is 240 degrees
        // clockwise but counts as 120.
        Assert.Equal([180, 120, 120], new[] { (Edge.North, Edge.South), (Edge.North, Edge.South_West), (Edge.North_East, Edge.North_West) }
            .Select(pair => pair.Item1.GetAngleTo(pair.Item2)));
    }
}
