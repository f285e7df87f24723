/*
 * Plays small matches through a Battle and checks who wins, what is recorded and which input is
 * refused. Play is the shared script: it runs one match to its end, and the tests of results and
 * recordings start from the battle it returns. A recording comes from the battle's runner and goes
 * into a ReplayRunner, which is then compared with the first run or asked what it found wrong.
 * Every test builds its own battle, so it may alter its recording freely. Only the culture and
 * time zone reach further, and the test that changes them puts them back.
 */
using System.Globalization;

namespace KalnBattle.Tests;

/// <summary>Whole matches, played through messages alone.</summary>
public class FirstMatchTests
{
    /// <summary>Both sides move and fight until the last enemy falls.</summary>
    private static Battle Play()
    {
        // The numbers below depend on one another: changing a place, a health or a blow shifts the
        // later checks here and the recording that other tests replay.
        var battle = new Battle();
        battle.Configuration.Victory.VictoryConditions.Add(VictoryConditionType.KillAllEnemyUnits, 0);
        var knight = battle.Add(Battle.You, 4, 4);
        var archer = battle.Add(Battle.You, 3, 3, unit => unit.Weapons = [new() { Hits = 2, Range = 3 }]);
        var enemy = battle.Add(Battle.Foe, 4, 7, unit => unit.Health = 25);

        // Column comes first, then row, so a move to 4, 5 reads back as "4/5".
        battle.Move(knight, 4, 5);
        battle.Move(archer, 3, 4);
        Assert.Equal(("4/5", "3/4"), (knight.Place, archer.Place));
        battle.EndTurn(Battle.You);
        battle.Move(enemy, 4, 6);
        battle.Strike(enemy, knight, 10);
        battle.EndTurn(Battle.Foe);
        Assert.Equal(90, knight.Health);

        // Two hits of 10 take the enemy from 25 to 5, so it survives and the match must still be
        // open. The archer's 10 then exceeds what is left, which must kill the enemy and free its
        // tile.
        battle.Strike(knight, enemy, 10, hits: 2);
        Assert.Equal(5, enemy.Health);
        Assert.False(battle.State.IsMatchFinished());
        battle.Strike(archer, enemy, 10);
        Assert.False(enemy.IsAlive);
        Assert.True(battle.Tile(4, 6).IsEmpty());
        return battle;
    }

    /// <summary>
    /// Play ends with the enemy's death and no further turn end, so the kill itself must have
    /// finished the match.
    /// </summary>
    [Fact]
    public void TheLastOneStandingWins()
    {
        var battle = Play();
        Assert.True(battle.State.IsMatchFinished());
        Assert.Equal((BattleWinnerReason.WonMatch, battle.Player(Battle.You).Id), (battle.State.GetMatch().EndReason, battle.State.GetMatch().WinnerId));

        var statistics = new BattleStatisticQuery(battle.State, battle.Runner, new KalnCore.NullLogger(), GameMode.Sandbox, useCache: true);
        // The result has to be saved before the replay is read, since the check looks at that
        // replay's Result. The text passed here comes back as its EndReason, apart from the
        // match's own BattleWinnerReason. The enemy was the third unit added and is listed as
        // "Unit3".
        battle.Runner.SaveBattleResultToReplay("PlayerWon", statistics);
        var result = battle.Runner.GetRecordedReplay()!.Result;
        Assert.Equal(("PlayerWon", "Unit3"), (result.EndReason, Assert.Single(result.UnitsDefeated!).ConfigId));
    }

    /// <summary>
    /// The same runner is initialized twice with one configuration and one seed, so anything left
    /// over from the first start would show as a difference in the output.
    /// </summary>
    [Fact]
    public void ARunnerCanBeginAnew()
    {
        var battle = new Battle();
        battle.Add(Battle.You, 4, 4);
        string setUp = Restart();
        // Without this check two empty outputs would count as equal and the test would prove
        // nothing.
        Assert.NotEmpty(setUp);
        Assert.Equal(setUp, Restart());

        string Restart()
        {
            battle.Runner.Initialize(battle.Configuration, Battle.Seed, null);
            battle.Runner.StartMatch();
            return battle.Output;
        }
    }

    /// <summary>
    /// The message names the player who gives up, and the winner must be the other one, though both
    /// units still stand.
    /// </summary>
    [Fact]
    public void WhoSurrendersLoses()
    {
        var battle = new Battle();
        battle.Add(Battle.You, 4, 4);
        battle.Add(Battle.Foe, 4, 6);
        battle.Apply(new SurrenderMessage(battle.Player(Battle.You).Id));
        Assert.Equal((BattleWinnerReason.EnemySurrendered, battle.Player(Battle.Foe).Id), (battle.State.GetMatch().EndReason, battle.State.GetMatch().WinnerId));
    }

    /// <summary>Stored as text and read on another machine, where numbers and times look different.</summary>
    [Fact]
    public void ARecordedMatchRepeatsExactly()
    {
        var battle = Play();
        var recorded = battle.Runner.GetRecordedReplay()!;
        // The text is written under the usual culture, before the switch, and read under the
        // foreign one.
        string text = ReplaySerializer.SerializeReplay(recorded, optimize: false);

        var culture = CultureInfo.CurrentCulture;
        string? zone = System.Environment.GetEnvironmentVariable("TZ");
        try
        {
            // The invariant culture is read-only, so a clone is changed. With "~" as sign and ","
            // as decimal separator, -1.5 would be written "~1,5" wherever code formats by the
            // current culture.
            var foreign = (CultureInfo)CultureInfo.InvariantCulture.Clone();
            (foreign.NumberFormat.NegativeSign, foreign.NumberFormat.NumberDecimalSeparator) = ("~", ",");
            CultureInfo.CurrentCulture = foreign;
            SetTimeZone("Asia/Kathmandu");

            var runner = new ReplayRunner(new KalnCore.NullLogger(), ReplaySerializer.DeserializeReplay(text).Replay!, null);
            runner.RunAllSteps(runSimulationRequests: true, runRemainingAi: true);
            var repeated = runner.GetValidationReplay()!;
            // Output, random events and final state are compared separately, so a replay that
            // reaches the same end by other rolls still fails.
            Assert.Equal(recorded.GetWholeBattleOutputStream(), repeated.GetWholeBattleOutputStream());
            Assert.Equal(recorded.GetWholeBattleRngEvents(), repeated.GetWholeBattleRngEvents());
            Assert.Equal(battle.Snapshot(), MatchStateJson.Write(runner.GetState()));
        }
        finally
        {
            // Runs after a failed check too, so that later tests don't inherit the foreign
            // settings. A zone of null removes the variable again.
            CultureInfo.CurrentCulture = culture;
            SetTimeZone(zone);
        }

        static void SetTimeZone(string? name)
        {
            System.Environment.SetEnvironmentVariable("TZ", name);
            // TimeZoneInfo keeps the local zone once it has read it, so a new TZ would go
            // unnoticed without this.
            TimeZoneInfo.ClearCachedData();
        }
    }

    /// <summary>Anybody may have changed it on the way.</summary>
    [Fact]
    public void ADamagedRecordingEndsWhereItMakesNoSense()
    {
        var recorded = Play().Runner.GetRecordedReplay()!;
        // Halving rounds down, so 9 messages give index 4. The messages before it stay intact, and
        // the failure must carry exactly this index, with no steps remaining and no exception
        // reaching the test.
        int damaged = recorded.Messages.Count / 2;
        recorded.Messages[damaged].InputMessage = new ActiveAbilityMessage((EntityId)(-7), (EntityId)(-7), default, false);
        var runner = new ReplayRunner(new KalnCore.NullLogger(), recorded, null);
        runner.RunAllSteps(runSimulationRequests: false, runRemainingAi: true);
        Assert.Equal((damaged, InvalidMessageReasonType.Exception, 0), (runner.Failure?.Index, runner.Failure?.Reason.Type, runner.RemainingSteps));
    }

    [Fact]
    public void ChangedStartingActionsOfARecordingAreFound()
    {
        var recorded = Play().Runner.GetRecordedReplay()!;
        recorded.BattleConfiguration!.StartingActions = [new ModifyStatMessage()];
        var runner = new ReplayRunner(new KalnCore.NullLogger(), recorded, null);
        // The validator is added before the battle is initialized because the starting actions are
        // judged there: the finding at index 0 appears without any step being run.
        var validator = runner.AddMessageValidator();
        runner.InitializeBattle();
        var finding = Assert.Single(validator.GetInvalidMessages());
        Assert.Equal((0, InvalidMessageReasonType.Cheat), (finding.Index, finding.Reason.Type));
    }

    /// <summary>
    /// Pairs a case name with a part of the expected warning. The name must match an arm of the
    /// switch in the test below, or that throws; an empty reason leaves the warnings unchecked.
    /// </summary>
    public static TheoryData<string, string> SenselessInput => new()
    {
        { "foreign unit", "UnitOfInactivePlayer" },
        { "no such unit", "UnitDoesNotExist" },
        { "off the board", "no such place on the board" },
        { "behind the board", "no such place on the board" },
        { "second start", "the battle has started already" },
        { "new unit off the board", "no such place on the board" },
        { "new unit of nobody", "no such player" },
        { "pick", "" },
        { "cheat from elsewhere", "Cheat" },
        { "step without an end from elsewhere", "Cheat" },
        { "end of your turn from elsewhere", "SkipEnemyTurn" },
        { "your surrender from elsewhere", "Cheat" },
        { "machine of nobody", "no such player" },
    };

    [Theory]
    [MemberData(nameof(SenselessInput))]
    public void SenselessInputChangesNothing(string input, string reason)
    {
        var battle = new Battle { ChecksInput = true };
        var knight = battle.Add(Battle.You, 4, 4);
        var enemy = battle.Add(Battle.Foe, 4, 6);
        battle.Start();
        // Taken after the start, so that the start's own changes don't count as a difference.
        string before = battle.Snapshot();
        battle.Apply(input switch
        {
            "foreign unit" => new MoveUnitMessage(enemy.Id, [new(4, 5)], false),
            "no such unit" => new MoveUnitMessage((EntityId)9999, [new(4, 5)], false),
            "off the board" => new MoveUnitMessage(knight.Id, [new(4, Battle.Size)], false),
            "behind the board" => new MoveUnitMessage(knight.Id, [new(-1, 4)], false),
            "second start" => new StartBattleMessage(),
            "new unit off the board" => new AddUnitMessage("Unit1", Battle.You, 99, 0),
            "new unit of nobody" => new AddUnitMessage("Unit1", (PlayerId)99, 0, 0),
            "pick" => new PickUnitMessage { UnitDraftIndex = 42 },
            "cheat from elsewhere" => new ExternalPlayerMessage(new AiContainerMessage(new KillUnitMessage(knight.Id, 100))),
            "step without an end from elsewhere" => new ExternalPlayerMessage(new MoveUnitMessage(enemy.Id, [new(4, 5)], true)),
            "end of your turn from elsewhere" => new ExternalPlayerMessage(new EndTurnMessage()),
            "your surrender from elsewhere" => new ExternalPlayerMessage(new SurrenderMessage(battle.Player(Battle.You).Id)),
            "machine of nobody" => new AddMachineMessage("Unit1", (PlayerId)99),
            _ => throw new ArgumentException(input),
        });
        Assert.Equal(before, battle.Snapshot());
        // Exactly one warning may appear; a second one fails the test even if the reason fits.
        if (reason != "") Assert.Contains(reason, Assert.Single(battle.Warnings));
    }
}
