using KalnCore;

namespace KalnBattle.Tests;

public class UnitQueryTests
{
    private readonly QueryBoard _board = new("00000", "00000", "00000", "00000", "00000");

    [Fact]
    public void MovableTilesEndAtOtherUnitsAndFlags()
    {
        var unit = _board.Unit(_board.Human, "20", movement: 1);
        _board.Unit(_board.Computer, "21");
        _board.Unit(_board.Human, "31");
        Assert.Equal("10 11 30", QueryBoard.Text(_board.Movement.GetMovableTilesFor(unit).OrderBy(tile => tile.Id)));
        Assert.Equal("20", QueryBoard.Text([_board.Query.GetCurrentAndMovableTilesOf(unit)[0]]));
        Assert.True(_board.Movement.IsInMovementRange(unit, _board[3, 1], false, new() { IgnoreUnitsOnTiles = true }));

        _board[1, 0].ReserveForUnit(_board.Human);
        Assert.False(_board.Movement.IsInMovementRange(unit, _board[1, 0]));
        var bonus = new RangeBonus { ExtraRange = 1, ExtraRangeCondition = tile => tile != _board[0, 0] };
        Assert.Equal("01 11 12 30 32 40 41", QueryBoard.Text(_board.Movement.GetMovableTilesFor(unit, options: new() { OverrideRangeBonus = bonus }).OrderBy(tile => tile.Id)));

        unit.GetComponent<UnitFlagsComponent>().Add(UnitFlag.ArrivedAtFinalTile);
        Assert.Empty(_board.Movement.GetMovableTilesFor(unit));
        Assert.NotEmpty(_board.Movement.GetMovableTilesFor(unit, ignoreUnitFlags: true));
    }

    [Theory]
    [InlineData(UnitTrait.Hero, "00 10 30 40")]
    [InlineData(UnitTrait.Flying, "00 10 12 22 30 32 40")]
    public void OnlyFlyersCrossAWall(UnitTrait trait, string expected)
    {
        var board = new QueryBoard("00000", "#####", "00000");
        var unit = board.Unit(board.Human, "20", movement: 2);
        unit.GetComponent<UnitComponent>().Traits.Add(trait);
        Assert.Equal(expected, QueryBoard.Text(board.Movement.GetMovableTilesFor(unit).OrderBy(tile => tile.Id)));
    }

    [Fact]
    public void SomeUnitsAreSlowedOrStayWhereTheyAre()
    {
        var unit = _board.Unit(_board.Human, "22", movement: 2);
        Assert.Equal(18, _board.Movement.GetMovableTilesFor(unit).Count);
        Assert.Equal(6, _board.Movement.GetMovableTilesFor(unit, options: new() { OverrideRangeBonus = new() { ReduceRange = 1 } }).Count);
        Assert.Empty(_board.Movement.GetMovableTilesFor(unit, options: new() { OverrideRangeBonus = new() { ReduceRange = 3 } }));
        unit.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Stationary);
        Assert.Empty(_board.Movement.GetMovableTilesFor(unit));
    }

    [Fact]
    public void SummonsAndThingsAreNotAmongThoseWhomAPlayerLeads()
    {
        IEntity soldier = _board.Unit(_board.Human, "20"), summon = _board.Unit(_board.Human, "21"), thing = _board.Unit(_board.Human, "22");
        summon.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Summon);
        thing.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Object);
        Assert.Equal([soldier], _board.Query.GetUsableUnitsFor(_board.Human.Id, includeSummons: false));
        Assert.Equal([soldier, summon, thing], _board.Query.GetUsableUnitsFor(_board.Human.Id, includeSummons: true));
    }

    /// <summary>Summoned units run up from where their caster stands.</summary>
    [Fact]
    public void WaysBeginAtTilesToo() => Assert.Equal("00 10", QueryBoard.Text(_board.Movement.GetPathTo(_board[0, 0], _board[1, 0], PathfinderType.IgnoreTerrain)!));

    /// <summary>A unit at 00, with friends on all tiles beside it.</summary>
    [Theory]
    [InlineData(1, false)]
    [InlineData(2, true)] // through them
    public void AUnitCanMoveAwayIfAnyTileInItsRangeIsFree(int movement, bool expected)
    {
        var unit = _board.Unit(_board.Human, "00", movement);
        Assert.True(_board.Movement.CanMoveAway(unit));
        foreach (var tile in _board.Query.GetAdjacentTiles(_board[0, 0]))
        {
            var place = tile.TileToPosition();
            _board.Unit(_board.Human, $"{place.Column}{place.Row}");
        }
        Assert.Equal(expected, _board.Movement.CanMoveAway(unit));
        unit.GetComponent<UnitFlagsComponent>().Add(UnitFlag.ArrivedAtFinalTile);
        Assert.False(_board.Movement.CanMoveAway(unit));
    }

    [Theory]
    [InlineData(1, "22", true)]
    [InlineData(3, "22 23 33", true)]
    [InlineData(3, "21 22 23", false)]
    [InlineData(3, "22 23", false)]
    [InlineData(2, "22 23", false)]
    [InlineData(7, "22 13 12 23 21 33 32", true)]
    [InlineData(7, "22 13 12 23 21 33 42", false)]
    [InlineData(3, "22 23 33", false, "33")]
    [InlineData(7, "22 13 12 23 21 33 32", false, "22")]
    [InlineData(3, "22 23 33", true, "22 23 33")]
    public void UnitsOfSeveralTilesStandCloseAndLevel(int feet, string tiles, bool isValid, string hill = "")
    {
        foreach (var tile in _board.Tiles(hill)) tile.GetComponent<TileComponent>().Elevation = 1;
        Assert.Equal(isValid, _board.Movement.IsValidUnitFeetList(feet, _board.Tiles(tiles)));
    }

    [Fact]
    public void PositionsOfAUnitOnThreeTilesTouchEachOther()
    {
        var unit = _board.Unit(_board.Human, "22 23 33", movement: 1);
        var positions = _board.Movement.GetMovablePositionsFor(unit);
        Assert.Contains(unit.GetUnitPosition(_board.State), positions);
        Assert.All(positions, position => Assert.True(_board.Movement.IsValidUnitFeetList(3, position.Tiles!)));
        // The same by trying all combinations
        List<IEntity> tiles = [.. positions.SelectMany(position => position.Tiles!).Distinct()];
        var triples = from i in Enumerable.Range(0, tiles.Count) from j in Enumerable.Range(0, i) from k in Enumerable.Range(0, j) select new List<IEntity> { tiles[i], tiles[j], tiles[k] };
        Assert.Equal(triples.Count(triple => _board.Movement.IsValidUnitFeetList(3, triple)), positions.Count);
    }

    [Fact]
    public void AConnectedPathHasNoGaps()
    {
        var unit = _board.Unit(_board.Human, "20", movement: 9);
        Assert.Equal("20 21 22 23 24", QueryBoard.Text(_board.Movement.GetConnectedPathTo(unit, _board[2, 0], _board[2, 4])));
        Assert.Equal(int.MaxValue, _board.Query.GetMinPathLength(unit, _board[2, 0], []));
    }

    [Fact]
    public void ListsOfUnitsTellFriendsFromEnemies()
    {
        IEntity a = _board.Unit(_board.Human, "22 23"), b = _board.Unit(_board.Human, "32"), c = _board.Unit(_board.Computer, "12"), d = _board.Unit(_board.Computer, "11");
        var query = _board.Query;
        Assert.Equal([c], query.GetAdjacentEnemies(a, a));
        Assert.Equal([a, b], query.GetAdjacentFriends(a, a).OrderBy(unit => unit.Id));
        Assert.Equal([c, d], query.GetAllEnemiesOf(_board.Human.Id));
        var tiles = _board.Tiles("11 22 23");
        Assert.Equal([a], query.GetFriendsOnTiles(b, tiles));
        Assert.Equal([d], query.GetEnemiesOnTiles(b, tiles));
        Assert.Equal([a, b, c, d], query.GetChainedUnits(b, onlyFriends: false).OrderBy(unit => unit.Id));
        Assert.Equal([a, b], query.GetChainedUnits(b, onlyFriends: true).OrderBy(unit => unit.Id));
        Assert.Equal([b], query.GetChainedUnits(b, onlyFriends: true, unit => unit == b));
        Assert.Equal(c, query.GetNearestEnemy(a));
        Assert.Equal(d, query.GetNearestUnit(_board[0, 1], [c, d]));
        Assert.Equal([a, b], query.GetUsableUnitsFor(_board.Human.Id, includeSummons: true));
        b.GetComponent<UnitFlagsComponent>().Add(UnitFlag.NoActionAvailable);
        Assert.Equal([a], query.GetUsableUnitsFor(_board.Human.Id, includeSummons: true));
    }

    [Theory]
    [InlineData(null, null, true, true)]
    [InlineData(UnitTrait.PermaDeath, null, false, false)]
    [InlineData(null, UnitFlag.PreventRevive, false, true)]
    public void SomeDeathsAreForGood(UnitTrait? trait, UnitFlag? flag, bool canBeRevived, bool canBeResurrected)
    {
        var unit = _board.Unit(_board.Human, "20");
        Assert.False(_board.Query.CanBeRevived(unit, HealType.Any) || _board.Query.CanBeResurrected(unit, HealType.Any));
        unit.GetComponent<HealthComponent>().RemainingValue = 0;
        unit.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Dead);
        if (trait is { } special) unit.GetComponent<UnitComponent>().Traits.Add(special);
        if (flag is { } mark) unit.GetComponent<UnitFlagsComponent>().Add(mark);
        Assert.Equal((canBeRevived, canBeResurrected), (_board.Query.CanBeRevived(unit, HealType.Any), _board.Query.CanBeResurrected(unit, HealType.Any)));
        Assert.False(_board.Query.CanBeResurrected(unit, HealType.Mechanical));
    }

    [Fact]
    public void RoundsAndTurns()
    {
        _board.Unit(_board.Human, "20");
        var enemy = _board.Unit(_board.Computer, "24");
        Assert.Equal(6, _board.Query.ConvertRoundsToTurns(3));
        _board.Computer.GetComponent<PlayerComponent>().UnitIds.Remove(enemy.Id);
        Assert.Equal(3, _board.Query.ConvertRoundsToTurns(3));

        Assert.True(_board.Query.HasMinimumRemainingTurns(enemy, 99));
        _board.Configuration.Victory.VictoryConditions[VictoryConditionType.MainPlayerRoundLimitation] = (AmountNeeded)10;
        for (int i = 0; i < 16; i++) _board.State.GetMatchTurn().SetCurrentPlayer(i % 2 == 0 ? _board.Computer.Id : _board.Human.Id);
        Assert.True(_board.Query.HasMinimumRemainingTurns(enemy, 2));
        Assert.False(_board.Query.HasMinimumRemainingTurns(enemy, 3));

        var waves = _board.Computer.GetComponent<PlayerComponent>();
        waves.AddUnitToSpawnInTurn(8 + 4, new());
        waves.SetWaveIndex(8 + 4, 5);
        Assert.Equal((4, 5), _board.Query.GetTurnsThatWouldBeSkippedForNextWaveSkipping((PlayerId)1));
        Assert.Null(_board.Query.GetTurnsThatWouldBeSkippedForNextWaveSkipping((PlayerId)2));
        Assert.Equal(MachineOfWarPosition.Bottom, _board.Query.GetPositionMachineForPlayer(_board.Human));
        Assert.Empty(_board.Query.GetSpawnPointsForPlayer(_board.Human));
    }
}
