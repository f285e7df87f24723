/*
 * Drives a ReplayRecorder by hand with messages, output text, random events and simulation
 * requests, then checks how they are gathered into replay steps and stored as JSON. The
 * constructor calls Init and then SetupBattle, after which Play imitates what one message causes
 * in a battle. The last tests cover reading and keeping metadata.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnBattle.Tests;

public class ReplayTests
{
    private const PlayerId Human = (PlayerId)1, Computer = (PlayerId)2;
    private readonly ReplayRecorder _recorder = new();

    public ReplayTests()
    {
        // Only Human is named as a recorded player, so a plain message from Computer opens no step
        // of its own.
        _recorder.Init([Human], null);
        _recorder.SetupBattle(7, new());
    }

    /// <summary>
    /// The message goes first, because it decides which step the output and the random event after
    /// it belong to.
    /// </summary>
    private void Play(IInputMessage message, PlayerId? player, string output)
    {
        _recorder.Listen(message, null!, player);
        _recorder.OnStreamCacheRootGroupFinished(output);
        _recorder.HandleOnRngEventCreated(new() { Event = output });
    }

    [Fact]
    public void AStepHoldsAllUpToTheNextRecordedMessage()
    {
        _recorder.OnStreamCacheRootGroupFinished("setup ");
        Play(new StartingActionContainerMessage(new EndTurnMessage()), null, "start ");
        _recorder.AddSimulationRequest(new GetZoneOfTerrorSimulationRequestMessage());
        Play(new StartBattleMessage(), null, "a ");
        _recorder.AddSimulationRequest(new HasValidTargetsRequestMessage { AttackerTileIds = [(EntityId)5] });
        Play(new EndTurnMessage(), Computer, "b ");
        Play(new AiContainerMessage(new EndTurnMessage()), Human, "c ");
        Play(new ExternalPlayerMessage(new EndTurnMessage()), Computer, "d ");
        Play(new EndTurnMessage(), Human, "e ");
        // The computer's b and the AI's c join the first step. An external message opens a step
        // even for Computer, as d shows, and so does a plain one from Human, as e shows.
        Assert.Equal(["setup start a b c ", "d ", "e "], _recorder.GetReplay().Messages.Select(step => step.OutputStream));
        // Arrives after GetReplay was first called and still joins the last step, so reading the
        // replay does not close it.
        _recorder.OnStreamCacheRootGroupFinished("f ");

        var replay = _recorder.GetReplay();
        Assert.Equal("setup start a b c d e f ", replay.GetWholeBattleOutputStream());
        // "setup " and "f " were sent as output alone and so have no random event.
        Assert.Equal(["start ", "a ", "b ", "c ", "d ", "e "], replay.GetWholeBattleRngEvents().Select(e => e.Event));
        // Two requests were added, one before StartBattleMessage and one after it, but the step
        // keeps just one.
        Assert.Single(replay.Messages[0].SimulationRequestMessages);
        Assert.All(replay.Messages, step => Assert.Equal(0, step.RelativeTimestampInMS));
    }

    /// <summary>Recordings are stored as JSON.</summary>
    [Fact]
    public void AStepSurvivesJson()
    {
        Play(new MoveUnitMessage((EntityId)12, [new(3, 4)], false), Human, "a");
        _recorder.AddSimulationRequest(new GetInvalidTargetReason2RequestMessage { AttackerId = (EntityId)3, AttackerTileIds = [(EntityId)5, (EntityId)4] });
        _recorder.AddSimulationRequest(new GetZoneOfTerrorPlayerSimulationRequestMessage { PlayerId = (EntityId)6 });
        string json = JsonConvert.SerializeObject(_recorder.GetReplay().Messages[0]);
        Assert.DoesNotContain("Index", json);
        var step = JsonConvert.DeserializeObject<ReplayStep>(json)!;
        // Comparing the texts covers every stored value without naming each one; the checks below
        // add that requests regain their concrete types and that tile ids keep their order, 5
        // before 4.
        Assert.Equal(json, JsonConvert.SerializeObject(step));
        Assert.Equal("0ms MoveUnitMessage(UnitId: 12, To: 3/4, SkipFlags: False)", step.ToString());
        Assert.Equal([(EntityId)5, (EntityId)4], Assert.IsType<GetInvalidTargetReason2RequestMessage>(step.SimulationRequestMessages[0]).AttackerTileIds);
        Assert.Equal((EntityId)6, Assert.IsType<GetZoneOfTerrorPlayerSimulationRequestMessage>(step.SimulationRequestMessages[1]).PlayerId);
    }

    /// <summary>
    /// The mode may be stored by name or by number, and an unknown name is read as Unknown instead
    /// of failing.
    /// </summary>
    [Theory]
    [InlineData("""{"Mode":"PvP"}""", GameMode.PvP)]
    [InlineData("""{"Mode":1}""", GameMode.PvP)]
    [InlineData("""{"Mode":"Chess"}""", GameMode.Unknown)]
    public void ReadsMetaData(string json, GameMode mode) => Assert.Equal(mode, JsonConvert.DeserializeObject<ReplayMetaData>(json)!.Mode);

    [Fact]
    public void TheFirstMetaDataOfAUnitStays()
    {
        // Comes before any metadata is set and leaves nothing behind: (1, 2) is the first entry
        // that counts, and (3, 4) does not replace it.
        _recorder.AddUnitMetaData("unit", new(0, 0));
        _recorder.SetMetaData(new(GameMode.PvP, "data", null));
        _recorder.AddUnitMetaData("unit", new(1, 2));
        _recorder.AddUnitMetaData("unit", new(3, 4));
        Assert.Equal("ReplayUnitMetaData { progressionIndex = 1, rank = 2 }", _recorder.GetReplay().MetaData!.UnitMetaData["unit"].ToString());
    }
}
