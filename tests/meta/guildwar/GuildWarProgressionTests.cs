/*
 * These tests drive GuildWarProgression and GuildWarPreparationPhaseProgression against faked
 * services and hand-made player data. In the first class one season schedule, counted in hours, is
 * synced into the data, and a test moves the fake clock, the guild or the stored state and reads
 * what the progression then reports. Its leaderboard request stays open until the test runs the
 * captured callback. The second class puts a module into one active live event and changes the
 * player's role or the unlock flag between calls. Recorded calls on the fakes show which events
 * went to the server.
 */
using KalnCore;

namespace KalnMeta.Tests;

public class GuildWarProgressionTests
{
    /// <summary>
    /// Milliseconds in an hour, as an int. The products below are computed as int too, so hours up
    /// to 596 fit; hour 200 gives 720,000,000.
    /// </summary>
    private const int Hour = 3_600_000;

    private readonly GuildWarProgressionData _data = new();
    private readonly Fake<IGameEventService> _events = Fake<IGameEventService>.New();
    private readonly Fake<IPlayerEventService> _players = Fake<IPlayerEventService>.New();
    private readonly Fake<IResourceProgression> _resources = Fake<IResourceProgression>.New();
    private readonly Fake<IGuildWarDelegate> _guilds = Fake<IGuildWarDelegate>.New().On(nameof(IGuildWarDelegate.GetCurrentGuildId), _ => "g");
    private readonly GuildWarProgression _wars;
    /// <summary>
    /// Set when the progression asks for the leaderboard. A test calls it to choose the moment and
    /// content of the answer, so it stays null until a request was made.
    /// </summary>
    private EventCallback<GetGuildWarLeaderboardResponseDataDto>? _leaderboardAnswer;
    private long _now;
    private string? _guild = "g";
    private GuildState _guildState = new() { Name = "Wolves" };

    public GuildWarProgressionTests()
    {
        // The callback is the last argument of the request, hence the index from the end.
        _players.On(nameof(IPlayerEventService.GetGuildWarLeaderboard), arguments => _leaderboardAnswer = (EventCallback<GetGuildWarLeaderboardResponseDataDto>)arguments[^1]!);
        // The lambdas for the clock, the guild id and the guild state read the fields at each
        // call, so a test can change _now, _guild or _guildState after construction and the same
        // progression sees it.
        _wars = new(
            _data,
            MetaServices.Quiet with
            {
                Server = _events.Object, Random = new RandomGenerator(),
                Time = Fake<ITimeSource>.New().On(nameof(ITimeSource.GetServerTimeUtcAsDateTime), _ => _now.ToDateTimeUtcFromUnixMs()).Object,
                PlayerServer = _players.Object,
            },
            Fake<IProductProgression>.New().On(nameof(IProductProgression.GetChestLootResult), _ => new LootResult { Rewards = [new()] })
                .On(nameof(IProductProgression.GetChestType), arguments => $"type {((ChestId)arguments[0]!).GetStringValue()}").Object,
            _resources.Object, _guilds.Object, Fake<IGuildProgression>.New().On(nameof(IGuildProgression.GetCurrentGuildId), _ => _guild)
                .On(nameof(IGuildProgression.GetCurrentGuildState), _ => _guildState).Object);

        GuildWarScheduleEntryDto Phase(int season, int phase, GuildWarsStatus type, int start, int end) =>
            new() { season = season, phase = phase, type = type, startDate = start * Hour, endDate = end * Hour };
        // Season 1 runs to hour 100 and season 2 from 110 to 200, the latter without phases. Two
        // hours lie between neighbouring phases, so there are times at which no phase runs. The
        // war rewards are listed with the later one first, which keeps list order from passing as
        // the order of claiming.
        _data.SyncFromPlayerState(new()
        {
            seasons =
            [
                new() { season = 1, seasonStartDate = 9 * Hour, seasonResultExpectedOn = 100 * Hour,
                    endOfSeasonRewards = [new() { position = 1, chestId = new("a") }, new() { position = 4, chestId = new("b") }, new() { position = 11, chestId = new("c") }] },
                new() { season = 2, seasonStartDate = 110 * Hour, seasonResultExpectedOn = 200 * Hour },
            ],
            warSchedule =
            [
                Phase(1, 1, GuildWarsStatus.Preparation, 10, 20), Phase(1, 1, GuildWarsStatus.War, 22, 30), Phase(1, 2, GuildWarsStatus.Preparation, 32, 40),
                Phase(1, 2, GuildWarsStatus.War, 42, 50),
            ],
            warRewards = [new() { season = 1, phase = 2, receivedOn = 9, guildWarCurrency = 50, rewardId = "chest", yourGuildName = "Wolves" }, new() { season = 1, phase = 1, receivedOn = 5 }],
        });
    }

    /// <summary>
    /// Both ends of a phase belong to it: at hour 10 preparation has 10 hours left, at hour 20 it
    /// still counts with 0 left while the war at 22 is already awaited for 2 hours. At 60 no phase
    /// is left, so the wait is for the season's end, 100 - 60 = 40. At hour 100 itself season 1 is
    /// over and becomes the previous one.
    /// </summary>
    [Theory]
    [InlineData(9, null, null, "", null)]
    [InlineData(10, 1, null, "Preparation", 10)]
    [InlineData(20, 1, null, "Preparation, until war 2", 0)]
    [InlineData(21, 1, null, "until war 1", null)]
    [InlineData(31, 1, null, "until preparation 1", null)]
    [InlineData(45, 1, null, "War, last war", 5)]
    [InlineData(60, 1, null, "until end 40", null)]
    [InlineData(100, null, 1, "", null)]
    [InlineData(110, 2, 1, "", null)]
    [InlineData(200, null, null, "", null)]
    public void TheScheduleTellsWhatTimeItIs(int hour, int? season, int? previous, string what, int? hoursLeft)
    {
        _now = (long)hour * Hour;
        List<string> found = [];
        // The findings are joined to one string, so the order of these checks must match the order
        // of words in the test data.
        foreach (GuildWarsStatus status in (GuildWarsStatus[])[GuildWarsStatus.Preparation, GuildWarsStatus.War])
        {
            if (_wars.HasStatusAccordingToSchedule(status)) found.Add($"{status}");
        }
        if (_wars.IsLastPhaseOfSeason(GuildWarsStatus.War)) found.Add("last war");
        // The time left is read only after the method returned true, which is what the
        // null-forgiving operator relies on here and in the next two checks.
        if (_wars.IsWaitingForWarPhase(out TimeSpan? left)) found.Add($"until war {left!.Value.TotalHours}");
        if (_wars.IsWaitingForPreparationPhase(out left)) found.Add($"until preparation {left!.Value.TotalHours}");
        if (_wars.IsWaitingForEndOfSeason(out left)) found.Add($"until end {left!.Value.TotalHours}");
        // Before the first season the one that comes counts as the previous one.
        Assert.Equal((season, hour == 9 ? 1 : previous, what, hoursLeft),
            (_wars.GetCurrentSeason(), _wars.GetPreviousSeasonConfig()?.season, string.Join(", ", found), (int?)_wars.GetScheduledPhaseTimeLeft()?.TotalHours));
    }

    [Fact]
    public void RewardsAreClaimedOnce()
    {
        // Phase 1 was received at 5 and phase 2 at 9, so the earlier war comes first although it
        // is second in the list.
        Assert.Equal(1, _wars.GetNextClaimableEndOfWarReward()!.phase);
        // This reward has neither chest nor currency, so there is no loot to return, yet it counts
        // as claimed: nothing is left to claim at the end. The next claim names a war that has no
        // reward and gives null as well.
        Assert.Null(_wars.ClaimEndOfWarReward(1, 1));
        Assert.Null(_wars.ClaimEndOfWarReward(2, 2));
        // The guild takes other names before and after.
        _guildState.SetIdAndName(null, "Foxes");
        LootResult loot = _wars.ClaimEndOfWarReward(1, 2)!;
        // The faked chest yields one reward and the 50 of guild war currency are appended as the
        // second.
        Assert.Equal((2, 50), (loot.Rewards.Count, loot.Rewards[1].Reward!.Amount));
        Assert.Single(_resources.Calls);
        Assert.Null(_wars.ClaimEndOfWarReward(1, 2));
        // Four claims were tried and two events went out, which fits one for each stored reward
        // and none for the unknown or the repeated one.
        Assert.Equal(2, _events.Calls.Count);
        Assert.Null(_wars.GetNextClaimableEndOfWarReward());
        // How it ended is still told after the next login.
        _data.SyncFromPlayerState(new());
        // The new state carries no war rewards, so the last war must come from what was kept at
        // the claim.
        Assert.Equal(2, _wars.GetLastWar()!.phase);
        // Another name under the same guild id changes nothing; the id decides whether the war
        // belongs to the player's guild.
        _guildState = new() { Name = "Bears" };
        Assert.NotNull(_wars.GetLastWar());
        // It was no war of a guild that the player joins later.
        _guild = "another";
        Assert.Null(_wars.GetLastWar());
        (_guild, _data.guildOfLastWar) = ("g", null);
        // With no guild recorded for the last war, even the matching id "g" does not bring it
        // back.
        Assert.Null(_wars.GetLastWar());
    }

    [Fact]
    public void SeasonsGiveTheirChestsInTheirOrderAndOnce()
    {
        // Season 3 is added before season 2, so getting 2 first proves that the season number sets
        // the order and not the time of adding.
        foreach (int season in new[] { 3, 2 }) _data.AddEndOfSeasonReward(new() { season = season, rewardId = "chest" });
        Assert.Equal(2, _wars.GetNextClaimableEndOfSeasonReward()!.season);
        Assert.Single(_wars.ClaimEndOfSeasonReward(2)!.Rewards);
        Assert.Null(_wars.ClaimEndOfSeasonReward(2));
        Assert.Equal(3, _wars.GetNextClaimableEndOfSeasonReward()!.season);
        // Season 2 was claimed twice and season 3 only looked at, hence a single event.
        Assert.Single(_events.Calls, call => call.Operation == nameof(IGameEventService.ClaimGuildWarEndOfSeasonReward));
    }

    /// <summary>
    /// A season starts with its first phase where it has one: at hour 5 the next season is 10 - 5 =
    /// 5 hours away, not 4 as seasonStartDate would give, and at 15 there are 5 hours passed.
    /// Season 2 has no phases, so its own start counts, 110 - 15 = 95. The 90 hours from 10 to 100
    /// make 3 whole days. With no war ahead, as at 45, the wait is 0.
    /// </summary>
    [Theory]
    [InlineData(5, 0, 5.0, null, 0, 0)]
    [InlineData(15, 7, 95.0, 85.0, 5, 3)]
    [InlineData(30, 12, 80.0, 70.0, 20, 3)]
    [InlineData(45, 0, 65.0, 55.0, 35, 3)]
    public void TheTimesOfASeasonAreTold(int hour, int nextWar, double? nextSeason, double? end, int passed, int days)
    {
        _now = (long)hour * Hour;
        Assert.Equal(
            (nextWar, nextSeason, end, passed, days),
            (_wars.GetTimeTilNextWarStart().TotalHours, _wars.GetTimeTilNextSeasonStart()?.TotalHours, _wars.GetTimeTilSeasonEnd()?.TotalHours, _wars.GetSeasonTimePassed().TotalHours, _wars.GetSeasonDurationInDays()));
    }

    /// <summary>
    /// The positions 1, 4 and 11 in the rewards are the first place of each tier, and a tier
    /// reaches to the next one. Place 3 still gets "a", place 10 gets "b", and 999 gets "c" because
    /// the last tier is open. Place 0 is below the first tier and gets no chest.
    /// </summary>
    [Theory]
    [InlineData(0, null)]
    [InlineData(1, "a")]
    [InlineData(3, "a")]
    [InlineData(4, "b")]
    [InlineData(10, "b")]
    [InlineData(11, "c")]
    [InlineData(999, "c")]
    public void TheGuildsPositionDecidesTheChest(int position, string? chest)
    {
        _now = 50 * Hour;
        List<string?> answers = [];
        // Writes an answer down as the chest type followed by the id, so chest "a" becomes "type a
        // a", and as the type alone when there is no id.
        void Ask() => _wars.GetEndOfSeasonRewardAtCurrentPosition((type, id) => answers.Add(id == null ? type : $"{type} {id.Value.GetStringValue()}"));
        Ask();
        // Whoever asks meanwhile gets the same answer.
        Ask();
        // One answer has to serve both waiting callers. The row for "g" has the id that the guild
        // delegate gives as the current one, which is why it is cached as the player's own guild
        // below.
        _leaderboardAnswer!(new() { leaderboard = new() { guildPosition = position, local = [new() { guildDetails = new() { guildId = "g" } }] } }, null);
        string? answer = chest == null ? null : $"type {chest} {chest}";
        Assert.Equal([answer, answer], answers);
        Assert.Equal(position, _wars.CurrentLeaderboardPosition);
        Assert.True(((DisplayableGuild)_guilds.Calls.Single(call => call.Operation == nameof(IGuildWarDelegate.CacheGuild)).Arguments[0]!).IsMyGuild);
        // It was the place of this guild, in this season.
        _now = 110 * Hour;
        // At hour 110 season 2 is running, so a position fetched during season 1 no longer
        // applies.
        Assert.Null(_wars.CurrentLeaderboardPosition);
        (_now, _guild) = (50 * Hour, "another");
        Assert.Null(_wars.CurrentLeaderboardPosition);
        _guild = null;
        // Without a guild the callback is run at once and no leaderboard answer is needed, so the
        // count goes from 2 to 3.
        Ask();
        Assert.Equal(3, answers.Count);
    }

    [Fact]
    public void AnotherGuildsScheduleIsForgotten()
    {
        _data.SyncFromPlayerState(null);
        Assert.Empty(_wars.GetSchedule());
        // Null and an empty state are different: null clears the schedule and leaves a minimum
        // power of 0, whereas an empty state brings 99.
        Assert.Equal(0, _wars.GetGuildWarEligibilityConfig().minPowerLevel);
        _data.SyncFromPlayerState(new());
        Assert.Equal(99, _wars.GetGuildWarEligibilityConfig().minPowerLevel);
    }
}

/// <summary>
/// Tests the preparation phase with one module that the fixture shares with the progression, so a
/// change made through the progression can be read from _module. Role and unlock flag are read at
/// each call and can be switched in the middle of a test.
/// </summary>
public class GuildWarSharedProgressionTests
{
    private readonly GuildWarsPreparationEventModuleData _module = new() { uuid = new("war"), team = new(), personalState = new() { teamIndex = 2 } };
    private readonly Fake<IGameEventService> _events = Fake<IGameEventService>.New();
    private readonly GuildWarPreparationPhaseProgression _phase;
    private GuildMemberRole _role = GuildMemberRole.Officer;
    private bool _isUnlocked = true;

    public GuildWarSharedProgressionTests()
    {
        LiveEventProgressionData liveEvent = new() { components = [_module] };
        _phase = new(
            Fake<ILiveEventsProgression>.New().On(nameof(ILiveEventsProgression.FilterByCurrentlyActiveLiveEvents), _ => new List<LiveEventProgressionData> { liveEvent }).Object,
            MetaServices.Quiet with { Server = _events.Object, Logger = new TestLog() },
            Fake<IFeatureUnlocker>.New().On(nameof(IFeatureUnlocker.HasUnlockedGuildWar), _ => _isUnlocked).Object,
            Fake<IGuildProgression>.New().On(nameof(IGuildProgression.GetMyGuildMember), _ => new GuildMember { role = _role }).Object,
            Placeholder.Of<IUnitProgression>(), Placeholder.Of<IProductProgression>());
    }

    /// <summary>
    /// Leaves during its own notification, which changes the set of listeners while the progression
    /// is still going through it.
    /// </summary>
    private sealed class Listener(GuildWarPreparationPhaseProgression phase) : IGuildWarsStateChangedListener
    {
        public int Calls;

        public void HandleOnGuildWarsStateChanged()
        {
            Calls++;
            phase.DeregisterStateChangeListener(this);
        }
    }

    [Fact]
    public void ListenersMayLeaveWhileTheyAreTold()
    {
        Listener first = new(_phase), second = new(_phase);
        // The first listener registers twice but must be told once. Its leaving must not make the
        // round skip the second, and the next round must find neither of them.
        foreach (Listener listener in (Listener[])[first, first, second]) _phase.RegisterStateChangeListener(listener);
        _phase.NotifyStateChange();
        _phase.NotifyStateChange();
        Assert.Equal((1, 1), (first.Calls, second.Calls));
    }

    [Fact]
    public void OfficersLeaveTheBattlefieldToTheServer()
    {
        Assert.True(_phase.SetAutoPickBattlefieldLevel(true) && _phase.HasSetAutoPickBattlefieldLevel());
        // The event carries the uuid of the module as its war id, together with the new value.
        Assert.Equal(["war", true], Assert.Single(_events.Calls).Arguments);
        _role = GuildMemberRole.Member;
        // A plain member is refused and is also told that nothing is set, although the value in
        // the module is still true, as the next line shows.
        Assert.False(_phase.SetAutoPickBattlefieldLevel(false) || _phase.HasSetAutoPickBattlefieldLevel());
        Assert.True(_module.team!.autoPickBattlefieldLevel);
    }

    [Fact]
    public void SidesAndLogBelongToTheRunningWar()
    {
        for (int i = 0; i < 6; i++) _phase.AddActivityLogLocally(new WipeoutGuildWarActivityLogEntryDto { totalAttempts = i });
        // Six entries were added with attempts 0 to 5. The newest five come back, newest first, so
        // entry 0 falls out.
        Assert.Equal([5, 4, 3, 2, 1], _phase.GetLatestActivityLogs()!.Cast<WipeoutGuildWarActivityLogEntryDto>().Select(entry => entry.totalAttempts));
        // The player's own index 2 is the friendly side, which leaves 1 for the enemy.
        Assert.Equal((2, 1), (_phase.GetTeamIndex(FrontLineAffiliation.Friendly), _phase.GetTeamIndex(FrontLineAffiliation.Enemy)));
        _isUnlocked = false;
        // While the feature is locked the module is not consulted: the friendly index falls from 2
        // to 1, there is no war id and the attempts are -1.
        Assert.Equal((1, null, -1), (_phase.GetTeamIndex(FrontLineAffiliation.Friendly), _phase.GetGuildWarId(), _phase.GetMaxAttempts()));
    }
}
