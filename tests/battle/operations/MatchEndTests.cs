/*
 * Checks when a match ends, who wins it and for what reason. FinishMatch is only noted, so a
 * verdict does not end the match, and one test can change units, turns or conditions and ask again
 * on the same bench. Result executes the operation once and turns the note into a short text.
 * Require and HumanTurns prepare the conditions and the turn count that the verdict depends on.
 */
namespace KalnBattle.Tests;

public class MatchEndTests
{
    /// <summary>
    /// xUnit creates the class anew for each test case, so no case sees the units or conditions of
    /// another.
    /// </summary>
    private readonly MatchBench _bench = new();
    private readonly VerifyMatchEndOperation _verify;

    public MatchEndTests()
    {
        _verify = _bench.Make<VerifyMatchEndOperation>();
        _bench.Note("FinishMatch");
    }

    private VictoryConfiguration Config => _bench.Configuration.Victory;

    /// <summary>
    /// The order of the arguments is the order in which the conditions are added, and the verdict
    /// can depend on it.
    /// </summary>
    private void Require(params (VictoryConditionType Type, int Amount)[] conditions)
    {
        foreach (var (type, amount) in conditions) Config.VictoryConditions.Add(type, (AmountNeeded)amount);
    }

    /// <summary>
    /// Hands the turn to the computer and back, so that with a count above zero it is the human's
    /// turn afterwards.
    /// </summary>
    private void HumanTurns(int count)
    {
        for (var i = 0; i < count; i++)
        {
            _bench.Turn.SetCurrentPlayer(_bench.Computer.Id);
            _bench.Turn.SetCurrentPlayer(_bench.Human.Id);
        }
    }

    /// <summary>Who has won: "human WonMatch", "" while the match goes on.</summary>
    private string Result()
    {
        // Killing units also writes to Log, so it is emptied first and what remains comes from
        // this one execution.
        _bench.Log.Clear();
        _verify.Execute();
        if (_bench.Log.Count == 0) return "";
        // "FinishMatch(WonMatch, 27)" is cut down to "WonMatch" and "27"; more than one entry
        // fails the test. The id is then replaced by a word, where "other" is a player added by
        // the test.
        var parts = Assert.Single(_bench.Log)["FinishMatch(".Length..^1].Split(", ");
        var winner = parts[1] == "NO_ENTITY" ? "nobody" : parts[1] == ((int)_bench.Human.Id).ToString() ? "human" : parts[1] == ((int)_bench.Computer.Id).ToString() ? "computer" : "other";
        return $"{winner} {parts[0]}";
    }

    /// <summary>
    /// The three expected texts follow the enemy's dwindling forces: a summon left, then an object
    /// and a steppable unit left, then nothing. A lone summon holds off KillAllEnemyUnits but not
    /// KillAllEnemyMainUnits, and the third condition waits until the objects are gone too.
    /// </summary>
    [Theory]
    [InlineData(VictoryConditionType.KillAllEnemyUnits, "", "human WonMatch", "human WonMatch")]
    [InlineData(VictoryConditionType.KillAllEnemyMainUnits, "human WonMatch", "human WonMatch", "human WonMatch")]
    [InlineData(VictoryConditionType.KillAllEnemyUnitsInclPlayer1Objects, "", "", "human WonMatch")]
    public void WhatCountsAsAnEnemyDependsOnTheCondition(VictoryConditionType condition, string withSummon, string withObject, string withNothing)
    {
        _bench.Unit(_bench.Human, "00", UnitTrait.Hero);
        Require((condition, 0));
        var main = _bench.Unit(_bench.Computer, "10");
        Assert.Equal("", Result());
        _bench.Processor.KillUnit(null, main);
        var summon = _bench.Unit(_bench.Computer, "11", UnitTrait.Summon);
        Assert.Equal(withSummon, Result());
        _bench.Processor.KillUnit(null, summon);
        // Both stand on the board together, so the test does not tell which of them keeps the
        // match open under the third condition.
        IEntity[] things = [_bench.Unit(_bench.Computer, "12", UnitTrait.Object), _bench.Unit(_bench.Computer, "22", UnitTrait.Steppable)];
        Assert.Equal(withObject, Result());
        foreach (var thing in things) _bench.Processor.KillUnit(null, thing);
        Assert.Equal(withNothing, Result());
    }

    /// <summary>
    /// Both cases reach the same state, with one enemy alive and the limit of five rounds used up.
    /// With the limit listed first the match ends as OutOfRounds; with the unmet kill condition
    /// first it goes on.
    /// </summary>
    [Theory]
    [InlineData(true, "")]
    [InlineData(false, "human OutOfRounds")]
    public void TheOrderOfTheConditionsDecides(bool killingFirst, string expected)
    {
        _bench.Unit(_bench.Human, "00");
        _bench.Unit(_bench.Computer, "10");
        if (killingFirst) Require((VictoryConditionType.KillAllEnemyUnits, 0), (VictoryConditionType.MainPlayerRoundLimitation, 5));
        else Require((VictoryConditionType.MainPlayerRoundLimitation, 5), (VictoryConditionType.KillAllEnemyUnits, 0));
        HumanTurns(4);
        // Where the computer begins, it has ended more turns by then.
        _bench.Turn.AmountOfTurnsFinishedByPlayer[_bench.Computer.Id]++;
        Assert.Equal("", Result());
        HumanTurns(1);
        Assert.Equal(expected, Result());
    }

    [Fact]
    public void TheFirstTeamWinsATieAndElseTheLastPlayer()
    {
        // Nobody has a unit yet, so both sides meet the condition and the human is named. Once the
        // computer has a unit, its side alone meets it, and the winner named is the player added
        // last, not the computer.
        Require((VictoryConditionType.KillAllEnemyUnits, 0));
        Assert.Equal("human WonMatch", Result());
        _bench.Unit(_bench.Computer, "10");
        _bench.AddPlayer(PlayerType.AI, TeamId.Team2_DefaultEnemy);
        Assert.Equal("other WonMatch", Result());
    }

    [Fact]
    public void ASurrenderComesBeforeAllElse()
    {
        // A limit of 0 rounds is there to compete with the surrender, which still gives the
        // reason. In a finished match not even the surrender is reported.
        Require((VictoryConditionType.MainPlayerRoundLimitation, 0));
        _bench.Computer.GetComponent<PlayerComponent>().Surrendered = true;
        Assert.Equal("human EnemySurrendered", Result());
        _bench.State.GetMatch().Stage = MatchStage.Finished;
        Assert.Equal("", Result());
    }

    [Fact]
    public void EveryoneLosesWithoutMainUnitsOrInAnEndlessMatchOfComputers()
    {
        _bench.Unit(_bench.Human, "00", UnitTrait.Summon);
        Assert.Equal("", Result());
        Config.LossConditions.Add(LossConditionType.PlayersHasNoMainUnitsLeft);
        Assert.Equal("nobody EveryoneLost", Result());
        _bench.Unit(_bench.Human, "10", UnitTrait.Hero);
        Assert.Equal("", Result());

        Config.LossConditions.Clear();
        // Fifty rounds are enough for the draw, but where exactly the limit lies is not tested.
        // The count alone ends nothing while one player is human: the same state gives a result as
        // soon as the type becomes HumanAI.
        HumanTurns(50);
        _bench.Turn.SetCurrentPlayer(_bench.Computer.Id);
        Assert.Equal("", Result());
        _bench.Human.GetComponent<PlayerComponent>().Type = PlayerType.HumanAI;
        Assert.Equal("nobody EveryoneLost", Result());
    }

    [Fact]
    public void OtherWaysToWin()
    {
        _bench.Unit(_bench.Human, "00", UnitTrait.Hero);
        var boss = _bench.Unit(_bench.Computer, "10");
        boss.GetComponent<UnitComponent>().IsBoss = true;
        var guard = _bench.Unit(_bench.Computer, "11");
        var ownBoss = _bench.Unit(_bench.Human, "01");
        ownBoss.GetComponent<UnitComponent>().IsBoss = true;
        // The human has 3 points from the start and still has to kill the boss, and with the boss
        // dead 2 points are too few, so both conditions are needed. The computer has 3 points and
        // a dead enemy boss by then, and does not win.
        Require((VictoryConditionType.KillEnemyBossUnit, 0), (VictoryConditionType.VictoryPoints, 3));
        // The computer does not win by points.
        foreach (var player in _bench.State.GetPlayers()) player.GetComponent<PlayerComponent>().AddVictoryPoints(VictoryPointSourceType.OwnTerritoryTile, 3);
        foreach (var fallen in new[] { guard, ownBoss }) _bench.Processor.KillUnit(null!, fallen);
        Assert.Equal("", Result());
        _bench.Processor.KillUnit(null!, boss);
        Assert.Equal("human WonMatch", Result());
        _bench.Human.GetComponent<PlayerComponent>().RemoveVictoryPoints(VictoryPointSourceType.OwnTerritoryTile);
        _bench.Human.GetComponent<PlayerComponent>().AddVictoryPoints(VictoryPointSourceType.OwnTerritoryTile, 2);
        Assert.Equal("", Result());

        Config.VictoryConditions.Clear();
        Require((VictoryConditionType.MainPlayerHasNoHeroesAndSummons, 0));
        Assert.Equal("", Result());
        // The first id is that of the hero placed at the start of the test, the last of the
        // human's units still standing.
        _bench.Processor.KillUnit(null!, _bench.State.Get(_bench.Human.GetComponent<PlayerComponent>().UnitIds[0])!);
        Assert.Equal("computer WonMatch", Result());
    }

    [Fact]
    public void ASingleUnitOnTrialEndsNoTest()
    {
        // No enemy is on the board, so the condition is met from the start. In a test battle it
        // counts only from the second unit on.
        Require((VictoryConditionType.KillAllEnemyUnits, 0));
        _bench.State.GetMatch().IsTestBattle = true;
        _bench.Unit(_bench.Human, "00");
        Assert.Equal("", Result());
        _bench.Unit(_bench.Human, "10");
        Assert.Equal("human WonMatch", Result());
    }
}
