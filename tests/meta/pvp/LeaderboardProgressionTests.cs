/*
 * Runs LeaderboardProgression against a clock that the tests move by hand and fakes that record
 * each call. A test puts a server state into _data and then reads scores, tiers and claims through
 * _leaderboards, which was built around the same object. Both time fakes and the scheduler depend
 * on _now, in milliseconds since the Unix epoch, and delayed work runs when a test calls Update on
 * the scheduler. Requests to the player service stay open until a test calls the captured
 * callback.
 */
using KalnCore;

namespace KalnMeta.Tests;

public class LeaderboardProgressionTests
{
    private const long Hour = 3_600_000;

    private readonly LeaderboardsProgressionData _data = new();
    private readonly Fake<ITimeSource> _time = Fake<ITimeSource>.New();
    private readonly Fake<IGameEventService> _events = Fake<IGameEventService>.New();
    private readonly Fake<IPlayerEventService> _players = Fake<IPlayerEventService>.New();
    private readonly TimeScheduler _scheduler;
    private readonly LeaderboardProgression _leaderboards;
    /// <summary>
    /// Starting at hour 10 makes a schedule that ends at hour 9 finished and one that ends at hour
    /// 12 still running.
    /// </summary>
    private long _now = 10 * Hour;

    public LeaderboardProgressionTests()
    {
        // Both answers read _now at the moment of the call, so a later assignment moves the two
        // clocks together.
        _time.On(nameof(ITimeSource.GetServerTime), _ => new Timestamp<Milliseconds, Server>(_now))
            .On(nameof(ITimeSource.GetServerTimeUtcAsDateTime), _ => _now.ToDateTimeUtcFromUnixMs());
        _scheduler = new(_time.Object);
        Fake<IProductProgression> products = Fake<IProductProgression>.New().On(nameof(IProductProgression.GetChestLootResult), _ => new LootResult { Rewards = [new()] });
        Fake<ILiveEventsProgression> liveEvents = Fake<ILiveEventsProgression>.New()
            .On(nameof(ILiveEventsProgression.GetVisibleLiveEventFromLeaderboardId), _ => new LiveEventProgressionData());
        _leaderboards = new(
            _data, products.Object,
            MetaServices.Quiet with
            {
                Server = _events.Object, PlayerServer = _players.Object, Time = _time.Object, Scheduler = _scheduler, Random = new RandomGenerator(),
            },
            liveEvents.Object, Placeholder.Of<ILootProgression>(), new() { waitTimeBeforeClaimRequestInSeconds = 30 });
    }

    /// <summary>
    /// The rewards name the first position of each tier: 1, 4 and 10 stand for 1 to 3, 4 to 9, and
    /// 10 onwards. A chest is set just for a fixed final position, which is what makes a finished
    /// schedule claimable.
    /// </summary>
    private static LeaderboardRewardScheduleDto Schedule(string id, long endsOn, bool isFixed = false, long score = 0, bool isMain = false) => new()
    {
        rewardScheduleId = id, endsOn = $"{endsOn}", finalPositionAvailableOn = $"{endsOn}", finalPositionFixed = isFixed, score = score, mainSchedule = isMain,
        rewardId = isFixed ? "chest" : null,
        rewards = [new() { positionAbsolute = 1, rewardId = "a" }, new() { positionAbsolute = 4, rewardId = "b" }, new() { positionAbsolute = 10, rewardId = "c" }],
    };

    private static LeaderboardPlayerStateDto State(params List<LeaderboardRewardScheduleDto> schedules) => new() { leaderboardId = "l", rewardSchedules = schedules };

    [Fact]
    public void TheFirstRunningScheduleCounts()
    {
        // Of the two running schedules the one that ends sooner counts, hour 12 before hour 14,
        // although it is listed later. Its score of -3 is taken as 0, so adding 50 gives 50 and
        // not 47.
        _data.UpdateLeaderboard("l", State(Schedule("late", 14 * Hour), Schedule("now", 12 * Hour, score: -3), Schedule("over", 9 * Hour, true, 7, isMain: true)));
        _leaderboards.AddScorePointsLocally("l", 50);
        Assert.Equal((50, 1, 3), (_leaderboards.GetScorePoints("l"), _leaderboards.GetCurrentRewardScheduleIndex("l"), _leaderboards.GetRewardScheduleAmount("l")));
        // A high score can rise but not fall: 40 leaves the 50, 90 replaces it, and -5 leaves the
        // 90.
        foreach (var (score, expected) in new[] { (40, 50), (90, 90), (-5, 90) })
        {
            _leaderboards.SetHighScorePointsLocally("l", score);
            Assert.Equal(expected, _leaderboards.GetScorePoints("l"));
        }
        // Position 0 means no rank and earns nothing, while 500 still falls into the last tier,
        // which has no end.
        Assert.Equal([null, "a", "a", "b", "c"], new[] { 0, 1, 3, 9, 500 }.Select(position => _leaderboards.GetTierRewardForPosition("l", position)?.chestId.GetStringValue()));
        _data.GetLeaderboardProgression("l")!.period = new() { positionRewards = [new() { position = 1, rewardId = "d" }, new() { position = 4, rewardId = "e" }] };
        Assert.Equal([null, "d", "d", "e"], new[] { 0, 1, 3, 4 }.Select(position => _leaderboards.GetPeriodRewardForPosition("l", position)?.rewardId));
        // It is hour 10. A slot up to hour 11 still pays, and one that ends at hour 10 exactly
        // does not, so the end is outside the slot.
        foreach (var (end, expected) in new[] { (11, "d"), (10, null) })
        {
            _data.GetLeaderboardProgression("l")!.period!.scheduler = new() { activeTimeSlot = new(DateTime.UnixEpoch, DateTime.UnixEpoch.AddHours(end)) };
            Assert.Equal(expected, _leaderboards.GetPeriodRewardForPosition("l", 1)?.rewardId);
        }
        // The end of a tier is one less than the start of the next: 4 - 1 = 3 and 10 - 1 = 9. The
        // last has no successor and stays null.
        Assert.Equal([3, 9, null], _leaderboards.GetTierRewards("l", false).Select(tier => tier.maxPosition));

        // With no running schedule left, the finished main one supplies the score. An unknown id
        // yields zeros instead of an exception.
        _data.UpdateLeaderboard("l", State(Schedule("over", 9 * Hour, true, 7, isMain: true)));
        Assert.Equal((7, 0), (_leaderboards.GetScorePoints("l"), _leaderboards.GetCurrentRewardScheduleIndex("l")));
        Assert.Equal((0, 0), (_leaderboards.GetScorePoints("unknown"), _leaderboards.GetCurrentRewardScheduleIndex("unknown")));
    }

    [Fact]
    public void ARewardIsClaimedOnceEvenWhenTheServerIsLate()
    {
        LeaderboardRewardScheduleDto counting = Schedule("counting", 9 * Hour);
        // A chest alone does not make this schedule claimable, because its final position is not
        // fixed yet.
        counting.rewardId = "chest";
        _data.UpdateLeaderboard("l", State(Schedule("over", 9 * Hour, isFixed: true), counting));
        Assert.Equal("over", Assert.Single(_leaderboards.GetUnclaimedRewards("l")).rewardScheduleId);
        Assert.Single(_leaderboards.ClaimLeaderboardReward("l", "over").Rewards);
        // The server repeats the state from before the claim. The claim must be remembered
        // locally, or the reward would be offered and paid a second time.
        _data.UpdateLeaderboard("l", State(Schedule("over", 9 * Hour, isFixed: true)));
        Assert.Empty(_leaderboards.GetUnclaimedRewards("l"));
        Assert.Empty(_leaderboards.ClaimLeaderboardReward("l", "over").Rewards);
        Assert.Single(_events.Calls, call => call.Operation == nameof(IGameEventService.ClaimLeaderboardReward));
    }

    [Fact]
    public void TheFinalPositionIsAskedForOnceHoweverOftenTheStateCame()
    {
        // Each round forgets the data and takes in the same state again, which could plan one
        // request per round. The counts below show that a single one remains.
        for (int i = 0; i < 3; i++)
        {
            _data.Reset();
            _data.SyncFromPlayerState(new() { leaderboards = [State(Schedule("now", 12 * Hour))] });
        }
        (int, int) CountAt(long time)
        {
            _now = time;
            _scheduler.Update();
            return (_events.Calls.Count, _events.Calls.Count(call => call.Operation == nameof(IGameEventService.GetLeaderboardState)));
        }
        // The schedule ends at hour 12 and the configured wait is 30 seconds, so nothing happens
        // at 29,999 ms and the request leaves at 30,000 ms.
        Assert.Equal((0, 0), CountAt(12 * Hour + 29_999));
        Assert.Equal((1, 1), CountAt(12 * Hour + 30_000));
    }

    [Fact]
    public async Task WhoAsksMeanwhileGetsTheSameTable()
    {
        Assert.Equal("Can't request leaderboard", (await _leaderboards.RequestLeaderboardAsync("l")).Error?.message);
        List<EventCallback<GetPvpLeaderboardResponseDto>> callbacks = [];
        _players.On(nameof(IPlayerEventService.IsConnected), _ => true).On(nameof(IPlayerEventService.GetLoginUserId), _ => "me")
            .On(nameof(IPlayerEventService.GetLeaderboard), arguments =>
            {
                // Keeping the callbacks leaves the requests open. Index 0 belongs to the first
                // request for "l", 1 to "other" and 2 to the later one for "l"; the shared request
                // adds none.
                callbacks.Add((EventCallback<GetPvpLeaderboardResponseDto>)arguments[1]!);
                return null;
            });
        var first = _leaderboards.RequestLeaderboardAsync("l");
        Assert.Same(first, _leaderboards.RequestLeaderboardAsync("l"));
        Assert.NotSame(first, _leaderboards.RequestLeaderboardAsync("other"));
        // Shown positions start at 1, so the row with position 1 appears as "2". It is marked as
        // the player because its id equals the login id.
        callbacks[0](new() { leaderboard = new() { myRank = 1, local = [new() { userId = "you" }, new() { userId = "me", position = 1 }] } }, null);
        PvpLeaderboardDto table = (await first).Data!;
        Assert.Equal([("1", false), ("2", true)], table.localPlayers.Select(row => (row.visualPosition, row.isPlayer)));

        var second = _leaderboards.RequestLeaderboardAsync("l");
        // A failed refresh reports its error but must not empty the table that was handed out
        // before.
        callbacks[2](null, new() { errorCode = "e" });
        Assert.True((await second).HasError());
        Assert.Equal(2, table.localPlayers.Count);
    }
}
