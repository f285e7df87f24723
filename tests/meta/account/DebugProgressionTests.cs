/*
 * Tests the tools with which developers shift or freeze the clock, join test groups, log in as
 * another user and compare unit power with the server. The progression runs on fakes as a
 * developer build in the environment "here", and the tests read its state, the calls it made and
 * its log. Time travel changes the static TimeManager, so it has to be undone after each test.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

/// <summary>What developers change about the clock and the account.</summary>
public sealed class DebugProgressionTests : IDisposable
{
    private readonly Fake<IGameEventService> _events = Fake<IGameEventService>.New();
    private readonly Fake<IGameServices> _services = Fake<IGameServices>.New();
    private readonly Fake<IUnitProgression> _units = Fake<IUnitProgression>.New();
    private readonly TestLog _log = new();
    private readonly DebugProgressionData _data = new();
    private readonly DebugProgression _progression;

    public DebugProgressionTests()
    {
        var settings = Fake<IDebugSettings>.New().On(nameof(IDebugSettings.GetEnvironmentUrlPart), _ => "here");
        _progression = new(
            _data, Placeholder.Of<IUserProgressionSave>(), _events.Object, settings.Object, _services.Object, _units.Object, Placeholder.Of<IUnitProgressionData>(),
            Placeholder.Of<ILiveEventsProgression>(), _log, isDevBuild: true);
    }

    /// <summary>
    /// Without this the shifted clock would stay in force for tests that run later in the same
    /// process.
    /// </summary>
    public void Dispose() => TimeManager.SetTimeTravel(0, null);

    private int Sent => _events.Calls.Count(call => call.Operation == nameof(IGameEventService.SetDebugData));

    [Fact]
    public void JourneysThroughTimeAddUpAndTheServerHearsOfEach()
    {
        for (int i = 0; i < 2; i++) _progression.ApplyTimeTravel(3600);
        Assert.Equal((7200, 2), (_progression.GetTimeTravelInSeconds(), Sent));
        // Time is not frozen here, so there is nothing to undo and the server hears nothing.
        _progression.UnfreezeTime();
        Assert.Equal(2, Sent);
        // The second call changes nothing, so the count rises only from 2 to 3.
        for (int i = 0; i < 2; i++) _progression.FreezeTime();
        // Freezing turns the shift into a fixed moment: the travel reads 0 and the clock stands
        // about 120 minutes ahead. Asking for 110 leaves room for the time the test takes.
        Assert.Equal((0, true, 3), (_progression.GetTimeTravelInSeconds(), _progression.GetFrozenInTimeAt() > TimeManager.CurrentClientTimeUtcNoTimeTravel().AddMinutes(110), Sent));
        _progression.UnfreezeTime();
        // The shift is worked out again from the frozen moment and the real time now, so it is
        // smaller by the seconds that have passed since.
        Assert.InRange(_progression.GetTimeTravelInSeconds()!.Value, 7100, 7200);
        _progression.AssignSegmentGroup("group", "lock");
        Assert.Equal("lock", ((Dictionary<string, string>)_events.Calls[^1].Arguments[2]!)["group"]);
        _progression.ClearTimeTravel();
        Assert.Equal((0, 0), (_progression.GetTimeTravelInSeconds(), _progression.GetSegments().Count));
        // In the whole test the game is synced just once, and the check for discrepancies is
        // skipped before that.
        Assert.Equal([nameof(IGameServices.SkipNextDiscrepancyCheck), nameof(IGameServices.SyncGameState)], _services.Calls.Select(call => call.Operation));
    }

    /// <summary>
    /// Missing data is refused first, then a foreign environment. An empty text means success, and
    /// only then is a game service called.
    /// </summary>
    [Theory]
    [InlineData("here", "me", "", "Login data has some missing information.")]
    [InlineData("there", "me", "secret", "Trying to log into an environment(there) that you are currently not playing towards (here)")]
    [InlineData("here", "me", "secret", "")]
    public void AnotherUserIsOneOfTheSameEnvironment(string environment, string user, string secret, string expected)
    {
        Assert.Equal(expected, _progression.LoginAsOtherUser(new() { environment = environment, userId = user, clientSecret = secret }));
        Assert.Equal(expected == "" ? 1 : 0, _services.Calls.Count);
    }

    /// <summary>
    /// The client's power is always 7. A server that says 8 leaves an error in the log, and the
    /// caller is only pointed there; equal numbers give an info line and a null error.
    /// </summary>
    [Theory, InlineData(7, "Info Power matching for unit: A (7)"), InlineData(8, "Error POWER MISMATCH. Power mismatch for unit: A, client power: 7, server power: 8")]
    public void PowerIsComparedWithTheServers(int power, string line)
    {
        var unit = Fake<IUnitModel>.New().On("get_Id", _ => "A").On(nameof(IUnitModel.GetPower), _ => 7);
        _units.On(nameof(IUnitProgression.GetUnit), _ => unit.Object);
        _events.On(nameof(IGameEventService.Debug_GetUnitStats), arguments =>
        {
            ((EventCallback<GetUnitStatsResponseDto>)arguments[3]!)(new() { units = new() { ["A"] = new() { power = power } } }, null);
            return null;
        });
        List<string?> answers = [];
        _progression.CompareUnitPowerWithServer(["A"], error => answers.Add(error?.message));
        Assert.Equal((line, power == 7 ? null : "See logs"), (Assert.Single(_log.Lines), Assert.Single(answers)));
    }
}
