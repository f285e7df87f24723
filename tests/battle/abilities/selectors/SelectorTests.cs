/*
 * Checks the selectors and formulas of the DSL on a board of five by five tiles. A test gets a
 * factory from Language, names tiles by their two digits, runs a selector and compares the result
 * as text, in which the order of the tiles counts too. Random choices come from a scripted list of
 * draws, so a test also fixes how draws are used. The test framework makes a new object for each
 * test, so units and reservations placed on the board do not carry over to another.
 */
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>Selections on a small board, where "23" is the tile in column 2 and row 3.</summary>
public class SelectorTests
{
    /// <summary>
    /// Digits are heights. The board is flat except for 22 at level 1 and 32 at level 2.
    /// </summary>
    private readonly QueryBoard _board = new("00000", "00000", "00120", "00000", "00000");

    /// <summary>
    /// The draws are handed out in the order given, so adding a random selection to a test shifts
    /// those after it.
    /// </summary>
    private DSLFactory Language(params object[] draws) => new(_board.State, new ScriptedRandom(draws), null!, _board.Query);

    private TargetsSelector Tiles(DSLFactory dsl, string places) => dsl.Entities(_board.Tiles(places));

    private static string Text(ITargetsSelector selector, AbilityEntities context = default) => QueryBoard.Text(selector.Select(context));

    [Fact]
    public void TilesInADirection()
    {
        var dsl = Language();
        TargetsSelector center = Tiles(dsl, "22"), north = Tiles(dsl, "23");
        var northward = dsl.VectorFromAdjacentTo(center, north);

        // Going clockwise around 22, the neighbour after 23 is 33, and the one after 13 is 23.
        Assert.Equal("33", Text(dsl.NextTileClockwise(north, center)));
        Assert.Equal("23", Text(dsl.NextTileClockwise(Tiles(dsl, "13"), center)));
        // Seen from 22, the tiles 23, 33, 32 and 21 lie at 0, 60, 120 and 180 degrees from north.
        // The limit itself is kept whichever side is filtered out, so 60 keeps 23 and 33, and 120
        // in the next line keeps 32 and 21. The center has no direction and drops out of both.
        Assert.Equal("23 33", Text(dsl.FilterByDirection(center, northward, Tiles(dsl, "22 23 33 32 21"), dsl.Direct(60), filterAboveOut: true)));
        Assert.Equal("32 21", Text(dsl.FilterByDirection(center, northward, Tiles(dsl, "22 23 33 32 21"), dsl.Direct(120), filterAboveOut: false)));
        // A vector of length zero leads back to the tile it starts from.
        Assert.Equal("22", Text(dsl.TileFromVector(center, dsl.VectorFromAdjacentTo(center, north, length: 0))));
        // The line begins with the second tile given, so 22, 21 and 20 make up the three; the
        // subtraction then removes 22.
        Assert.Equal("21 20", Text(dsl.TilesBehindInLine(north, center, maxAmount: dsl.Direct(3)) - center));
        // One step forward reaches 23 and one back returns to 22. The start is not part of the
        // path until a step enters it.
        Assert.Equal("23 22", Text(dsl.TilesInPath(new(center, northward, [Step(RelativeDirection.Forward), Step(RelativeDirection.Backward)], false))));

        static PathDefinitionNode Step(RelativeDirection direction) => new() { Direction = direction, AddToPath = true };
    }

    [Fact]
    public void ALineEndsAtAStepOfTwoLevelsOnlyWhenAsked()
    {
        var dsl = Language();
        TargetsSelector start = Tiles(dsl, "31"), hill = Tiles(dsl, "32");
        Assert.Equal("32 33 34", Text(dsl.TilesBehindInLine(start, hill)));
        // From 31 to 32 the ground rises by two levels, which counts as a blocker. The line ends
        // before its first tile and the result is empty.
        Assert.Equal("", Text(dsl.TilesBehindInLine(start, hill, new(untilBlocker: true))));
    }

    [Fact]
    public void TilesByHeightAndByBreaksInAChain()
    {
        var dsl = Language();
        // Each tile is compared with the one before it in the list. The levels are 0, 1, 1, 2, so
        // the rise of one occurs on entering the first 22 and on entering 32.
        Assert.Equal("22 32", Text(dsl.TilesAfterElevationChange(Tiles(dsl, "12 22 22 32"), 1)));
        // The drop from 32 to 02 counts although the tiles do not touch; what matters is that they
        // follow each other in the list.
        Assert.Equal("02", Text(dsl.TilesAfterElevationChange(Tiles(dsl, "32 02 12"), -2)));
        Assert.Equal("02 22", Text(dsl.TilesOnSameElevation(Tiles(dsl, "00"), Tiles(dsl, "02 22 32"), allowedDifference: 1)));
        // The chain breaks between 01 and 03, and the tile just after the gap is returned.
        Assert.Equal("03", Text(dsl.BlockingBridges(Tiles(dsl, "00 01 03 04"))));
    }

    [Fact]
    public void OnlyWhatIsNotSteppableMayComeOntoSteppableUnits()
    {
        var dsl = Language();
        _board.Unit(_board.Computer, "00").GetComponent<UnitComponent>().Traits.Add(UnitTrait.Steppable);
        _board.Unit(_board.Computer, "10");
        // The row now has one case per tile: a steppable unit, an ordinary unit, a reserved tile,
        // a temporary tile and a free one.
        _board[2, 0].GetComponent<TileComponent>().ReservedFor = (EntityId)99;
        _board[3, 0].GetComponent<TileComponent>().IsTemporary = true;
        var row = Tiles(dsl, "00 10 20 30 40");

        Assert.Equal("00 40", Text(dsl.CanAddUnit(row)));
        // With the condition true, the tile of the steppable unit is no longer open and just the
        // free one is left.
        Assert.Equal("40", Text(dsl.CanAddUnit(row, dsl.True)));
        // Reserved and temporary tiles pass here, since this selector looks at units alone. The
        // next one is the reverse: units and reservations do not matter, and just the temporary
        // tile is left out.
        Assert.Equal("00 20 30 40", Text(dsl.EmptyOrHasSteppableUnit(row)));
        Assert.Equal("00 10 20 40", Text(dsl.Walkable(row)));
        // One of the two tiles is usable, so neighbours are not considered. For 30 alone, in the
        // next line, none is usable and its free neighbours stand in; 20 is missing because it is
        // reserved.
        Assert.Equal("00", Text(dsl.FreeTilesOrAdjacentFreeTiles(Tiles(dsl, "00 10"))));
        Assert.Equal("31 40", Text(dsl.FreeTilesOrAdjacentFreeTiles(Tiles(dsl, "30"))));
    }

    [Fact]
    public void TheNearestAreAllThatAreAsNear()
    {
        var dsl = Language();
        var origin = Tiles(dsl, "22");
        var near = new NearestSelector(_board.State, null!, _board.Query, Tiles(dsl, "24 23 20 21"), origin);
        // Both are one tile from 22, so both are returned, in the order they were given.
        Assert.Equal("23 21", Text(near));
        Assert.Equal("", Text(new NearestSelector(_board.State, null!, _board.Query, Tiles(dsl, "24 20"), origin, maxDistance: dsl.One)));
        // Without an origin there is nothing to measure from, and the result is empty instead of
        // all candidates.
        Assert.Equal("", Text(new NearestSelector(_board.State, null!, _board.Query, Tiles(dsl, "24 20"), dsl.None())));
    }

    [Fact]
    public void TheNearestByTheWayRoundAWall()
    {
        // The wall closes the middle row except for its last column. Both targets are two tiles
        // from 00 as the crow flies, but the way to 02 leads round the wall and is longer.
        var board = new QueryBoard("000", "##0", "000");
        DSLFactory dsl = new(board.State, new ScriptedRandom(), null!, board.Query);
        TargetsSelector start = dsl.Entities(board.Tiles("00")), tiles = dsl.Entities(board.Tiles("02 20")), walker = dsl.Get(board.Unit(board.Human, "00"));
        var log = Fake<IKalnLogger>.New();
        Assert.Equal("02 20", Text(new NearestSelector(board.State, log.Object, board.Query, tiles, start, walker)));
        Assert.Equal("20", Text(new NearestSelector(board.State, log.Object, board.Query, tiles, start, walker, DistanceType.PathLength)));
        Assert.Empty(log.Calls);
        // The length of a path needs a walker. Without one the selector logs an error and falls
        // back to plain distance, which gives both tiles again.
        Assert.Equal("02 20", Text(new NearestSelector(board.State, log.Object, board.Query, tiles, start, null, DistanceType.PathLength)));
        Assert.Equal([LogTopic.BattleLogic, LogLevel.Error], Assert.Single(log.Calls).Arguments[1..3]);
    }

    [Fact]
    public void APairStandsNextToACornerOrInIt()
    {
        var corners = Tiles(Language(), "04 00");
        // For the corner 04 the pair is its two neighbours, without the corner itself.
        Assert.Equal("14 03", Text(Language(1).VuzarAzevEzaduZadirEraRurezSelector(corners, unoccupiedOnly: true)));
        _board[1, 4].GetComponent<TileComponent>().ReservedFor = (EntityId)99;
        // With 14 reserved nothing from the corner 04 is offered, and the same draw now gives a
        // pair at 00 that includes the corner.
        Assert.Equal("00 10", Text(Language(1).VuzarAzevEzaduZadirEraRurezSelector(corners, unoccupiedOnly: true)));
        _board.Unit(_board.Computer, "00");
        Assert.Equal("", Text(Language(1).VuzarAzevEzaduZadirEraRurezSelector(corners, unoccupiedOnly: true)));
    }

    /// <summary>
    /// A draw is an index into what is left. Without duplicates, 2, 0, 0 takes 02, then 00, then
    /// 01, and stops when the tiles run out although five were asked for. With a limit of 2, the
    /// tile 02 leaves the list after its second pick, so the next draw of 1 means 01.
    /// </summary>
    [Theory]
    [InlineData(5, false, int.MaxValue, "02 00 01", 2, 0, 0)]
    [InlineData(4, true, int.MaxValue, "02 02 02 00", 2, 2, 2, 0)]
    [InlineData(4, true, 2, "02 02 01 00", 2, 2, 1, 0)]
    [InlineData(0, false, int.MaxValue, "")]
    public void EachRandomPickIsOneDraw(int amount, bool allowDuplicates, int limit, string expected, params int[] draws)
    {
        var dsl = Language([.. draws.Cast<object>()]);
        Assert.Equal(expected, Text(dsl.PickRandomly(Tiles(dsl, "00 01 02"), amount, allowDuplicates, limit)));
    }

    [Fact]
    public void ForcedTargetsComeFirstAndWithoutADraw()
    {
        IEntity caster = _board.Unit(_board.Human, "22"), a = _board.Unit(_board.Computer, "00"), b = _board.Unit(_board.Computer, "10");
        caster.GetComponent<AttackComponent>().OnlyTargets.Add(b.Id);
        var context = new AbilityEntities(caster: caster);
        // No draw is scripted, so the forced target has to be chosen without asking for one.
        Assert.Equal([b], Pick(Language()).Select(context));
        // The caster now belongs to the side of both candidates. Its forced target no longer
        // counts, and the choice is a normal draw from the whole list.
        caster.GetComponent<OwnerComponent>().Override(_board.Computer.Id);
        Assert.Equal([a], Pick(Language(0)).Select(context));

        TargetsSelector Pick(DSLFactory dsl) => dsl.PickRandomly(dsl.Entities([a, b]), dsl.One, includeTaunt: true);
    }

    [Fact]
    public void PartsOfASelection()
    {
        var dsl = Language(1, 0, 0, 1);
        var unit = dsl.Get(_board.Unit(_board.Human, "00 01"));
        var tiles = Tiles(dsl, "00 01 02 03");
        // One draw is used per tile and 1 keeps it: 1, 0, 0, 1 keeps the first and the last.
        Assert.Equal("00 03", Text(dsl.PickRandomAmount(tiles)));
        Assert.Equal(("00 01", "02 03"), (Text(dsl.First(tiles, 2)), Text(dsl.Last(tiles, 2))));
        Assert.Equal(("03", ""), (Text(dsl.AtIndex(tiles, 3)), Text(dsl.AtIndex(tiles, 4))));
        // Amounts out of range do not fail: too many gives the whole list, a negative one gives
        // nothing.
        Assert.Equal(("00 01 02 03", ""), (Text(dsl.Last(tiles, 9)), Text(dsl.First(tiles, -1))));
        // Of the three, 02 alone has a tile before it in the list: 00 is the first and 44 is not
        // in it.
        Assert.Equal("01", Text(dsl.EntityBefore(tiles, Tiles(dsl, "02 00 44"))));
        // The unit covers 00 and 01 and is kept once. Tiles without a unit are counted together in
        // the same way, so 02 stays and 03 goes.
        Assert.Equal("00 02", Text(dsl.LimitUnitDuplications(tiles, 1)));
        // Two selections have two tiles; the earlier one wins.
        Assert.Equal("44 43", Text(dsl.MaxLength([Tiles(dsl, "00"), Tiles(dsl, "44 43"), Tiles(dsl, "11 12")])));
        Assert.Equal(unit.Select(), dsl.Units(tiles, unique: true).Select());
    }

    [Fact]
    public void EqualsKeepTheirOrderAndKeysAreWorkedOutOneKindAfterTheOther()
    {
        var dsl = Language(1, 0, 1, 0);
        var tiles = Tiles(dsl, "00 11 21 32");
        // The highest row comes first by default, and 11 and 21, both in row 1, keep the order
        // they had.
        Assert.Equal("32 11 21 00", Text(dsl.SortByRow(tiles)));
        Assert.Equal("00 21 11 32", Text(dsl.SortByRow(Tiles(dsl, "00 21 11 32"), ascending: true)));
        // The row still decides first. The scripted draws settle just the order between 11 and 21.
        Assert.Equal("32 11 21 00", Text(dsl.SortByRow(tiles, sameColumnIsRandom: true)));
        Assert.Equal("32 11 21 00", Text(dsl.SortByFormula(tiles, dsl.UnitRow(dsl.ActiveTarget))));
        Assert.Equal("00 11 21 32", Text(dsl.SortByFormula(tiles, dsl.UnitRow(dsl.ActiveTarget), ascending: true)));
        // Sorts by the distance to the closest of the given tiles: 0 for 11 and 21, and 1 for 00
        // and 32, with equals again in their old order.
        Assert.Equal("11 21 00 32", Text(dsl.SortByMinDistance(tiles, Tiles(dsl, "11 21"))));
        Assert.Equal("32 21 11 00", Text(dsl.SortReverse(tiles)));
    }

    [Fact]
    public void DistancesBetweenSelections()
    {
        var dsl = Language();
        TargetsSelector a = Tiles(dsl, "00 04"), b = Tiles(dsl, "02");
        Assert.Equal((2, 2), (dsl.MinDistance(a, b).Calculate(), dsl.AverageDistance(a, b).Calculate()));
        // An empty side gives a very large distance instead of an error, and the number differs
        // between the two formulas.
        Assert.Equal((int.MaxValue, 10000), (dsl.MinDistance(a, dsl.None()).Calculate(), dsl.AverageDistance(a, dsl.None()).Calculate()));
        Assert.True(dsl.IsInRange(a, b, dsl.Two).ShouldTrigger(default, EventTriggerType.Custom));
        Assert.False(dsl.IsInRange(a, b, dsl.One).ShouldTrigger(default, EventTriggerType.Custom));
        // Turning changes the edge and leaves the length of 2 alone.
        Assert.Equal(new KalnVector(Edge.North, 2), dsl.RotateVector(new North_West(), RelativeDirection.ForwardRight).Calculate(default));
        // The tiles are two apart, yet the direction is still found; the length is the one passed
        // in and not the distance.
        Assert.Equal(new KalnVector(Edge.North, 3), dsl.VectorFromAdjacentTo(Tiles(dsl, "00"), b, 3).Calculate(default));
        // A tile has no direction to itself, which is reported as null.
        Assert.Null(dsl.DirectionTo(b, b).Calculate(default));
    }

    [Fact]
    public void AmongRowsWithAsManyUnitsTheLastOneMetCounts()
    {
        // Rows 1 and 3 hold two units each and row 4 holds one, so the tie is between 1 and 3 and
        // goes to 3.
        foreach (var place in new[] { "01", "03", "11", "13", "24" }) _board.Unit(_board.Computer, place);
        var dsl = Language();
        Assert.Equal(3, dsl.RowWithMostUnits(dsl.None(), onlyEnemies: true).Calculate());
    }

    /// <summary>
    /// Gives a fixed vector whatever the entities are, so the rotation can be tested without
    /// placing tiles.
    /// </summary>
    private sealed class North_West : IVectorFormula
    {
        public KalnVector? Calculate(in AbilityEntities entities) => new KalnVector(Edge.North_West, 2);
    }
}
