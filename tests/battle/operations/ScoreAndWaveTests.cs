/*
 * Tests two subjects that meet in the score: the points that the human player gets, and the waves
 * in which the computer's units arrive. ScoreTests mostly sends one score event at a time through
 * the processor and measures by how much the human's score rises; what earlier events gave for a
 * unit limits later ones, so their order matters. One test plays a whole Battle instead. WaveTests
 * fills the computer's waves by turn and then asks for the completion check or for the next wave
 * to come early.
 */
using UnitToSpawn = KalnBattle.UnitSpawningOverTimeConfiguration.UnitToSpawn;

namespace KalnBattle.Tests;

public class ScoreTests
{
    private readonly MatchBench _bench = new();
    private readonly IEntity _unit;

    public ScoreTests()
    {
        _bench.Run("AddScore");
        _unit = _bench.Unit(_bench.Computer, "10");
        // The id has to equal the key in Kill, since the worth of the unit is looked up by it.
        _unit.GetComponent<UnitComponent>().Id = "ghoul";
        _bench.Configuration.Score = new() { Kill = { ["ghoul"] = 100 }, CompleteWave = { [3] = 50 }, TurnSkipped = 10 };
    }

    private PlayerComponent Human => _bench.Human.GetComponent<PlayerComponent>();

    /// <summary>
    /// Returns the rise and not the total, so several events can follow one another in one test.
    /// </summary>
    private int ScoreOf(IScoreEvent scoreEvent)
    {
        var before = Human.Score;
        _bench.Processor.AddScore(scoreEvent);
        return Human.Score - before;
    }

    [Fact]
    public void DamageNeverGivesMoreThanTheKill()
    {
        int Hit(int damage) => ScoreOf(new DamageScoreEvent(_bench.Human, _unit, damage));

        // With 10 health and a kill score of 100, one point of damage is worth 10. Three blows of
        // 4 would give 120, so the third gets only the 20 that are left and the fourth nothing,
        // without a line in the log.
        Assert.Equal([40, 40, 20, 0], [Hit(4), Hit(4), Hit(4), Hit(4)]);
        Assert.Equal(3, _bench.Log.Count);
        // The 2 health left would be worth 20, but damage has already brought its full 100, so the
        // kill adds its own 100 and no more.
        Assert.Equal(100, ScoreOf(new KillScoreEvent(_bench.Human, _unit, 2)));
        Assert.Equal((100, 100), (Human.ScoreByEventType[ScoreEventType.Kill], Human.ScoreByEventType[ScoreEventType.Damage]));
    }

    /// <summary>Players are told before what an enemy is worth.</summary>
    [Theory]
    [InlineData(25, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1)]
    [InlineData(15, 3, 3, 4)]
    [InlineData(5, 5, 5)]
    public void ManySmallBlowsGiveAsMuchAsABigOne(int killScore, params int[] blows)
    {
        _bench.Configuration.Score.Kill["ghoul"] = killScore;
        // Rounding blow by blow would lose points. At 25 for 10 health a blow of 1 is worth 2.5,
        // and ten blows rounded to 2 would give 20; the sum has to be 25 all the same.
        Assert.Equal(killScore, blows.Sum(damage => ScoreOf(new DamageScoreEvent(_bench.Human, _unit, damage))));
    }

    [Theory]
    [InlineData(10, 200)]
    [InlineData(3, 130)]
    [InlineData(0, 100)]
    public void AKillGivesWhatTheHealthWasStillWorth(int health, int expected)
    {
        // The kill gives 100 and, as a second amount, 10 for each health point the unit still had:
        // 3 health make 130.
        Assert.Equal(expected, ScoreOf(new KillScoreEvent(_bench.Human, _unit, health)));
        Assert.Equal(
            $"AddScore {(int)_bench.Human.Id} Score_Points_Total={expected} Score_Points_Added=100 Score_Points_Added_Secondary={expected - 100} " +
            $"Score_Event_Type=0 Score_UnitSource={(int)_unit.Id} Player_Id=1", _bench.TakeLog());
    }

    [Theory]
    [InlineData(5, 2)]
    [InlineData(7, 4)]
    public void HalvesGoToTheEvenNumber(int killScore, int expected)
    {
        _bench.Configuration.Score.Kill["ghoul"] = killScore;
        // Five of 10 health are half the kill score: 2.5 becomes 2 and 3.5 becomes 4. The human
        // gets the points although the event names no attacker.
        Assert.Equal(expected, ScoreOf(new DamageScoreEvent(null, _unit, 5)));
    }

    [Fact]
    public void OtherEvents()
    {
        _unit.GetComponent<HealthComponent>().RemainingValue = 5;
        // Fleeing pays like a kill: 100, and 50 for the 5 health left.
        Assert.Equal(150, ScoreOf(new FleeScoreEvent(_unit)));
        Assert.Equal(50, ScoreOf(new CompleteWaveScoreEvent(_bench.Computer, 3, 1)));
        // CompleteWave has no entry for 4, which gives 0 and no exception.
        Assert.Equal(0, ScoreOf(new CompleteWaveScoreEvent(_bench.Computer, 4, 2)));
        // Three skipped turns at 10 points each.
        Assert.Equal(30, ScoreOf(new SkipWaveScoreEvent(_bench.Human, 3, 2)));
        Assert.Throws<ArgumentOutOfRangeException>("scoreEvent", () => ScoreOf(null!));
        // A player of type HumanAI gets no score for the same event.
        Human.Type = PlayerType.HumanAI;
        Assert.Equal(0, ScoreOf(new SkipWaveScoreEvent(_bench.Human, 3, 2)));
    }

    /// <summary>His second death counts for nothing, each of his wounds for as much as before.</summary>
    [Fact]
    public void WhoeverHurtsSomebodyWhoCameBackGetsPointsForThat()
    {
        var battle = new Battle();
        battle.Configuration.Score = new() { Kill = { ["Ghoul"] = 100 } };
        battle.Define("Ghoul");
        var (hero, ghoul) = (battle.Add(Battle.You, 4, 4), battle.Add("Ghoul", Battle.Foe, 4, 5));
        // A second enemy, so that one is still alive when the ghoul falls.
        battle.Add(Battle.Foe, 8, 8);
        battle.Start();
        // One health point is worth 1 here. The second blow gives 60 for the damage and 100 for
        // the kill; after the resurrection the same blow gives 60 alone.
        Assert.Equal((40, 160), (Hit(40), Hit(60)));
        battle.Apply(new ResurrectUnitMessage { UnitId = ghoul.Id, TileId = battle.Tile(4, 5).Id, Health = 100 });
        Assert.Equal((40, 60), (Hit(40), Hit(60)));

        int Hit(int damage)
        {
            var player = battle.Player(Battle.You).GetComponent<PlayerComponent>();
            var before = player.Score;
            battle.Strike(hero, ghoul, damage);
            return player.Score - before;
        }
    }

    [Fact]
    public void LootGrowsForTheUnitOnATile()
    {
        var operation = _bench.Make<IncreaseLootMultiplierOperation>();
        // The unit stands on this tile and gets the 30; the next call names the unit itself and
        // takes 10 away, which leaves 20.
        operation.Execute(_bench.Board[1, 0], _bench.Human, 30);
        operation.Execute(_unit, _bench.Human, -10);
        Assert.Equal(20, _unit.GetComponent<UnitComponent>().LootMultiplierPct);
        Assert.Equal($"LootInfo {(int)_unit.Id} UnitStats_LootMultiplierPct=20 Target_Id={(int)_bench.Human.Id}", _bench.Log[^1]);
    }
}

public class WaveTests
{
    private readonly MatchBench _bench = new();

    private PlayerComponent Computer => _bench.Computer.GetComponent<PlayerComponent>();

    private IEntity AddWaveUnit(int turn, string place)
    {
        var unit = _bench.Unit(_bench.Computer, place);
        Computer.AddUnitToWave(turn, unit);
        return unit;
    }

    [Fact]
    public void AWaveIsCompleteWhenAllItsUnitsHaveComeAndGone()
    {
        _bench.Note("AddScore", "TransformPlayerToRarity");
        var first = AddWaveUnit(0, "00");
        var second = AddWaveUnit(1, "10");
        Computer.SetWaveIndex(1, 7);
        Computer.AddRarity(1, Rarity.Epic);
        // A unit that is still to come; the wave of turn 2 has nobody on the board yet.
        Computer.AddUnitToSpawnInTurn(2, new UnitToSpawn { UnitId = "late" });
        AddWaveUnit(3, "20").GetComponent<UnitComponent>().IsCompletedForWave = true;
        Computer.SpawnPerTurnSkip = 5;
        var verify = _bench.Make<VerifyCompleteWaveOperation>();
        verify.Execute();
        Assert.Empty(_bench.Log);

        // What is further away than the waves have come counts later.
        Computer.AddUnitToWave(9, second);
        _bench.Processor.KillUnit(null, second);
        // The kill leaves its own lines, which are dropped so that the count below covers the
        // completion alone.
        _bench.Log.RemoveAll(entry => !entry.StartsWith("AddScore(Complete"));
        verify.Execute();
        // A second check adds nothing: a completed wave is rewarded once. The rarity set on the
        // computer's wave goes to the human.
        verify.Execute();
        Assert.Equal(2, _bench.Log.Count);
        Assert.Contains("WaveTurn = 1, WaveIndex = 7", _bench.Log[0]);
        Assert.Equal($"TransformPlayerToRarity({(int)_bench.Human.Id}, Epic)", _bench.Log[1]);
        Assert.Equal((false, true, false), (Computer.Waves[0].IsComplete, Computer.Waves[1].IsComplete, Computer.Waves[3].IsComplete));
        Assert.True(first.IsAlive(_bench.State));
    }

    [Fact]
    public void WhatFollowsAWaveStandsBesideItsPlaceWhenThatIsTaken()
    {
        var added = new List<string>();
        _bench.Operations["AddUnit"] = args =>
        {
            var place = QueryBoard.Text([_bench.State.Get(((List<EntityId>)args[1]!)[0])!]);
            added.Add($"{args[0]} {place}");
            // Placing a real unit makes the tile count as taken when the next one is to be added.
            return new AddUnitResult(_bench.Unit(_bench.Computer, place));
        };
        _bench.AddSpawnPoint(_bench.Computer, 4, 0);
        _bench.AddSpawnPoint(_bench.Computer, 2, 1, SpawnPointType.WaveComplete);
        foreach (var id in new[] { "a", "b" }) Computer.AddUnitForCompleteWave(0, new UnitToSpawn { UnitId = id });
        _bench.Make<VerifyCompleteWaveOperation>().Execute();
        // The WaveComplete point is used and not the default one at 4, 0. "a" takes it as the only
        // candidate, hence the draw "0-1"; "b" finds it taken and draws among six places around
        // it, where the lowest answer gives "12".
        Assert.Equal(["a 21", "b 12"], added);
        Assert.Equal(["0-1", "0-6"], _bench.Draws);
        Assert.Empty(Computer.Waves[0].CompleteSpawns);
        Assert.True(_bench.Board[2, 1].GetUnit(_bench.State).HasFlag(UnitFlag.TurnFinished));
    }

    [Fact]
    public void TheNextWaveCanBeCalledEarly()
    {
        _bench.Run("SkipToNextWave", "SetTempPlayerTurn");
        _bench.Note("AddScore");
        // Nothing is due to come, so the call has no effect. Further down a wave is waiting, but
        // the human's pending draft blocks the call until it is cleared.
        _bench.Processor.SkipToNextWave();
        Assert.Empty(_bench.Log);

        Computer.AddUnitToSpawnInTurn(3, new UnitToSpawn { UnitId = "a" });
        _bench.Human.GetComponent<DraftingComponent>().PendingDraftingUnitIndices = [0];
        _bench.Processor.SkipToNextWave();
        Assert.Empty(_bench.Log);

        _bench.Human.GetComponent<DraftingComponent>().ClearPendingDrafting();
        _bench.Processor.SkipToNextWave();
        Assert.Equal((3, _bench.Computer.Id), (Computer.SpawnPerTurnSkip, _bench.Turn.CurrentPlayerId));
        Assert.Contains("SkippedTurns = 3", _bench.Log[^1]);
        Assert.True(_bench.Turn.IsTurnChangeBlocked);

        // The one after it can be called as well.
        _bench.Turn.ResetTempPlayerTurn();
        Computer.AddUnitToSpawnInTurn(5, new UnitToSpawn { UnitId = "b" });
        _bench.Processor.SkipToNextWave();
        // The value is the turn up to which waves have been called, not the length of the last
        // skip: it goes from 3 to 5.
        Assert.Equal(5, Computer.SpawnPerTurnSkip);
    }
}
