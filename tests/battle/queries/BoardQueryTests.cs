/*
 * Checks the geometry of the real BattleQuery and MovementQuery: neighbours, rings, lines, shapes,
 * distances and what terrain hides. Tiles are written as column and row, so "23" is column 2, row
 * 3, and results are compared as text in which the order counts. Rows grow to the north. The side
 * neighbours of a tile in an even column lie in its own row and the one above, those of an odd
 * column in its own row and the one below.
 */
using KalnCore;

namespace KalnBattle.Tests;

public class BoardQueryTests
{
    /// <summary>
    /// Five by five tiles, all at elevation 0, so that height plays no part unless a test raises a
    /// tile or builds a board of its own.
    /// </summary>
    private static readonly string[] _flat = ["00000", "00000", "00000", "00000", "00000"];

    private readonly QueryBoard _board = new(_flat);

    private IEntity Tile(string place) => _board.Tiles(place)[0];

    /// <summary>Ties between tiles fall by this order.</summary>
    [Fact]
    public void SurroundingTilesGoByColumnAndFromNorthToSouth()
    {
        Assert.Equal("13 12 23 22 21 33 32", QueryBoard.Text(_board.Query.GetSurroundingTiles(Tile("22"), 1, includeCenter: true)));
        Assert.Equal("13 12 23 21 33 32", QueryBoard.Text(_board.Query.GetSurroundingTiles(Tile("22"), 1)));
        // A full ring at distance 2 has 12 tiles, and around 22 it just fits on the board. A
        // negative distance gives an empty list and does not throw.
        Assert.Equal(12, _board.Query.GetTilesAtDistance(Tile("22"), 2).Count);
        Assert.Empty(_board.Query.GetTilesAtDistance(Tile("22"), -1));
        // Unlike the surrounding tiles these go clockwise from the north: 23, 33, 32, 21, 12, 13.
        Assert.Equal("23 33 32 21 12 13", QueryBoard.Text(_board.Query.GetAdjacentTiles(Tile("22"))));
    }

    [Fact]
    public void OneCannotStepUpTwoLevels()
    {
        // The middle tile 11 has elevation 3. Of its neighbours 12 has 2, one level down, and the
        // rest have 0, so 12 is the only one left. A tile still counts as adjacent to itself.
        var board = new QueryBoard("123", "030", "000");
        Assert.Equal("12", QueryBoard.Text(board.Query.GetAdjacentTiles(board[1, 1])));
        Assert.True(board.Query.AreEntitiesAdjacent(board[1, 1], board[1, 1]));
        Assert.False(board.Query.AreEntitiesAdjacent(board[1, 1], board[1, 0]));
    }

    [Fact]
    public void EdgesAndCorners()
    {
        Assert.Equal("00 04 40 44", QueryBoard.Text(_board.Query.GetAllTiles().Where(_board.Query.IsCornerTile)));
        Assert.False(_board.Query.IsEdgeTile(Tile("22")));
        Assert.True(_board.Query.IsEdgeTile(Tile("02")));
        Assert.Equal("22", QueryBoard.Text([_board.Query.GetTileAtBoardCenter()!]));
        // Seven columns give column 4 and not 3, while five columns give 2. That agrees with 3.5
        // and 2.5 both being rounded to the even number.
        Assert.Equal("43", QueryBoard.Text([new QueryBoard([.. Enumerable.Repeat("0000000", 6)]).Query.GetTileAtBoardCenter()!]));
    }

    /// <summary>
    /// The walk begins with the tile walked towards, which also counts against the maximum, and
    /// ends at the edge of the board. Going south-east from 21 leads to 31 and then 40, because the
    /// row drops when leaving an odd column. Two equal tiles give no direction and so an empty
    /// walk.
    /// </summary>
    [Theory]
    [InlineData("21", "22", null, "22 23 24")]
    [InlineData("21", "22", 2, "22 23")]
    [InlineData("21", "31", null, "31 40")]
    [InlineData("22", "22", null, "")]
    public void WalksInAStraightLine(string from, string towards, int? max, string expected) =>
        Assert.Equal(expected, QueryBoard.Text(_board.Query.GetTilesBehind(Tile(from), Tile(towards), false, false, max)));

    [Fact]
    public void AWalkStopsAtWhatIsTooHigh()
    {
        // A staircase of one column: elevations 0 to 3 from south to north, then a blocked tile.
        // Measured from the start, 02 is already two levels up and ends the walk; measured from
        // tile to tile each step is one level, so the walk lasts until the blocked tile.
        var board = new QueryBoard("#", "3", "2", "1", "0");
        Assert.Equal("01", QueryBoard.Text(board.Query.GetTilesBehind(board[0, 0], board[0, 1], untilBlocker: true, changePositionsPerTile: false)));
        Assert.Equal("01 02 03", QueryBoard.Text(board.Query.GetTilesBehind(board[0, 0], board[0, 1], untilBlocker: true, changePositionsPerTile: true)));
        Assert.Equal("01 02 03 04", QueryBoard.Text(board.Query.GetTilesBehind(board[0, 0], board[0, 1], untilBlocker: false, changePositionsPerTile: false)));
        // Both ends are left out.
        Assert.Equal("01 02", QueryBoard.Text(board.Query.GetTilesBetweenInLine(board[0, 0], board[0, 3])));
        Assert.Equal("02", QueryBoard.Text(board.Query.GetTileBehindTargetFromSourceDirection(board[0, 0], board[0, 1])));
    }

    [Fact]
    public void Shapes()
    {
        var query = _board.Query;
        Assert.Equal("22 33 32", QueryBoard.Text(query.GetTilesInTriangleShape(Tile("22"), Corner.East)));
        // The two tiles towards the east are in rows 1 and 2 here, but in rows 2 and 3 for the
        // start 22, because column 3 is odd and column 2 even.
        Assert.Equal("32 41 42", QueryBoard.Text(query.GetTilesInTriangleShape(Tile("32"), Corner.East)));
        Assert.Equal("21 12 32 22", QueryBoard.Text(query.GetTilesInDiamondShape(Tile("21"), new(Edge.North, 1), 1)));
        Assert.Equal("21", QueryBoard.Text(query.GetTilesInDiamondShape(Tile("21"), new(Edge.North, 1), 0)));
        // Two lines that part at 21, to the north and the north-east, and what lies between their second tiles.
        Assert.Equal("33 22 23 32 42", QueryBoard.Text(query.GetTilesInConeShape(Tile("21"), Tile("20"), Tile("11"), 2)));
        // The first node moves from 20 to 21 without adding it, since AddToPath is not set there.
        // The second turns to the north-east and adds 32, so a node can steer the path without
        // being part of it.
        var path = new PathDefinition
        {
            StartTile = Tile("20"), StartOrientation = new(Edge.North, 1), IncludeStartTile = true,
            Nodes = [new() { Direction = RelativeDirection.Forward }, new() { Direction = RelativeDirection.ForwardRight, AddToPath = true }],
        };
        Assert.Equal("20 32", QueryBoard.Text(query.GetTilesFromPath(path)));
    }

    [Fact]
    public void TilesOnTheFarSideOfAUnit()
    {
        // Seen from 24 the unit on 21 has its front at 22 and its back at 20. The wider question
        // about all tiles behind adds the two beside 20, which are 31 and 11.
        var target = _board.Unit(_board.Computer, "21");
        Assert.Equal("20", QueryBoard.Text(_board.Query.GetMinimumTiles180BehindFromTile(Tile("24"), target)));
        Assert.Equal("22", QueryBoard.Text(_board.Query.GetMinimumTiles180Front(Tile("24"), target, isReachable: true)));
        Assert.Equal("31 20 11", QueryBoard.Text(_board.Query.GetAllTilesBehind(Tile("24"), target)));
        Assert.Equal("20", QueryBoard.Text(_board.Query.GetTilesBehindFilled(Tile("24"), target, checkElevation: true)));
    }

    [Fact]
    public void DistancesAndCentres()
    {
        var query = _board.Query;
        // With nothing to measure, each method has its own answer: -1 for the minimum, the given
        // fallback for the average and the largest int for a missing entity. Callers cannot test
        // for one common value.
        Assert.Equal(-1, query.GetMinDistance([], _board.Tiles("22")));
        Assert.Equal(7, query.GetAverageDistance([], _board.Tiles("22"), 7));
        Assert.Equal(int.MaxValue, query.GetDistance(Tile("22"), (IEntity?)null));
        // For a unit on several tiles the nearest one counts: 21 is two away from 23, while 20 is
        // three away.
        Assert.Equal(2, query.GetDistance(_board.Unit(_board.Human, "20 21"), Tile("23")));
        Assert.Equal("22", QueryBoard.Text(query.GetCenterTiles(_board.Tiles("21 22 23"))));
        Assert.Equal("22", QueryBoard.Text(query.GetCenterTiles(_board.Tiles("21 22 22 23"))));
        // The two tiles lie in one line but are not adjacent, and the vector is zero; neighbours
        // as in the next line do get a direction.
        Assert.Equal(KalnVector.ZERO, query.GetVector(Tile("20"), Tile("22")));
        Assert.Equal(new(Edge.South, 1), query.GetVector(Tile("22"), Tile("21")));
        Assert.Equal("24", QueryBoard.Text([query.GetTileInDirection(Tile("22"), new(Edge.North, 2))!]));
        Assert.Null(query.GetTileInDirection(Tile("22"), new(Edge.North, 3)));
    }

    /// <summary>Shooter, near, far and target in a column; the near tile counts against the shooter's, the far one against the target's.</summary>
    [Theory]
    [InlineData("0000", "")]
    [InlineData("0100", "")]
    [InlineData("0200", "01")]
    [InlineData("0002", "")]
    [InlineData("3320", "02")]
    [InlineData("0220", "01 02")]
    public void TerrainHidesWhatIsBehindIt(string elevations, string expected)
    {
        // The elevations are given from the shooter northwards, whereas QueryBoard wants the
        // northernmost row first, hence the reversal. The shooter stands on 00 and the target on
        // 03.
        var board = new QueryBoard([.. elevations.Reverse().Select(elevation => elevation.ToString())]);
        // In 0220 both tiles rise two levels above the end they are compared with and both hide
        // the target. In 3320 the near tile is level with the shooter, so just the far one does,
        // and in 0100 one level is too little.
        Assert.Equal(expected, QueryBoard.Text(board.Movement.GetTilesObscuringTerrain(board[0, 0], board[0, 3], 2)));
    }

    [Fact]
    public void OnALineBetweenTilesBothMustBlock()
    {
        List<AxialCoordinate> line1 = [], line2 = [];
        // Going from 11 to 31 passes exactly between two tiles of column 2, so there are two lines
        // that share their ends and differ in the middle.
        MovementUtil.GetLinesBetweenTiles(line1, line2, Tile("11"), Tile("31"));
        Assert.Equal(3, line1.Count);
        Assert.NotEqual(line1[1], line2[1]);
        foreach (var middle in new[] { line1[1], line2[1] })
        {
            // Asked before each tile is raised: the first time the ground is flat, the second time
            // one of the two middles already stands high and the view is still open.
            Assert.Empty(_board.Movement.GetTilesObscuringTerrain(Tile("11"), Tile("31"), 2));
            _board[middle.Column, middle.Row].GetComponent<TileComponent>().Elevation = 2;
        }
        Assert.Equal(2, _board.Movement.GetTilesObscuringTerrain(Tile("11"), Tile("31"), 2).Count);
        // With several starting tiles one clear view is enough: 41 is next to 31, so the raised
        // tiles no longer matter.
        Assert.Empty(_board.Movement.GetTilesObscuringTerrain(_board.Tiles("11 41"), Tile("31"), 2));
    }
}
