/*
 * Checks live events, their tiered reward tracks and battle passes against fakes that record calls
 * and give scripted answers. The constructor builds one LiveEventsProgression over
 * _data.liveEvents, and Add puts events straight into that same data, so a test can change a
 * module's points and see the effect at once. Tracks builds the reward logic on top of _events,
 * and the battle pass test puts a BattlePassProgression on top of that. Where a server reply
 * matters, the test scripts the fake beforehand or takes the callback out of the recorded
 * arguments and calls it by hand.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class LiveEventsProgressionTests
{
    private readonly TestLog _log = new();
    private readonly UserProgressionData _data = new();
    private readonly Fake<IGameEventService> _server = Fake<IGameEventService>.New();
    private readonly Fake<IUserProgressionSave> _save = Fake<IUserProgressionSave>.New();
    private readonly Fake<IResourceProgression> _resources = Fake<IResourceProgression>.New();
    private readonly Fake<ILootProgression> _loot = Fake<ILootProgression>.New();
    private readonly Fake<IOnlineFeatureDecider> _online = Fake<IOnlineFeatureDecider>.New();
    private readonly Fake<IFeatureUnlocker> _unlocker = Fake<IFeatureUnlocker>.New().On(nameof(IFeatureUnlocker.HasUnlockedBattlePass), _ => true);
    private readonly Fake<ITimeSource> _time;
    private readonly LiveEventsProgression _events;
    private readonly Fake<IQuestProgression> _quests = Fake<IQuestProgression>.New();
    /// <summary>
    /// Moving this moves the clock for the objects under test, because the _time fake reads the
    /// field on each call instead of keeping a value. Set it through Day so that it stays UTC.
    /// </summary>
    private DateTime _now = Day(0);

    private static readonly LiveEventComponentUuid _normal = new("normal"), _premium = new("premium");

    public LiveEventsProgressionTests()
    {
        _time = Fake<ITimeSource>.New().On(nameof(ITimeSource.GetServerTimeUtcAsDateTime), _ => _now);
        _events = new(_data.liveEvents, _save.Object, _time.Object, _server.Object, _log, null);
        _events.Init(_resources.Object, _quests.Object);
    }

    /// <summary>
    /// Fractions are allowed: Day(0.1) is 2 hours and 24 minutes after the start, and Day(-7.5) is
    /// a noon.
    /// </summary>
    private static DateTime Day(double day) => new DateTime(2026, 1, 1, 0, 0, 0, DateTimeKind.Utc).AddDays(day);

    /// <summary>
    /// The event stays visible for one day past its end: from -1 to 5 it is active until Day(5) and
    /// visible until Day(6). An end before -1 therefore gives an event that is over in both senses
    /// at Day(0).
    /// </summary>
    private LiveEventProgressionData Add(string id, double start, double end, params LiveEventProgressionDataModule[] modules)
    {
        LiveEventProgressionData liveEvent = new()
        {
            liveEventId = new(id), liveEventConfigId = new("config"), activeTimeSlot = new(Day(start), Day(end)), visibleUntil = Day(end + 1), components = [.. modules],
        };
        _data.liveEvents.liveEvents.Add(liveEvent);
        return liveEvent;
    }

    /// <summary>
    /// The id "tiers" must match the key under which the loot configuration stores its list. With
    /// spends a claim takes its price from the points; with inOrder it is refused while an earlier
    /// reward is open.
    /// </summary>
    private static TieredProgressRewardsEventModuleData Track(LiveEventComponentUuid uuid, bool spends = false, bool inOrder = false) =>
        new() { uuid = uuid, progressRewardsConfigId = new("tiers"), deductPointsOnClaim = spends, mustClaimInOrder = inOrder };

    private readonly Fake<IInboxProgression> _inbox = Fake<IInboxProgression>.New();

    /// <param name="endless">Points of each round after the last tier.</param>
    private TieredProgressRewardsProgression Tracks(int[] tiers, int endless = 0)
    {
        // For these tiers requiredProgress is a running total, not a step: 100, 250 and 500 lie
        // 100, 150 and 250 apart. The reward carries the total in its name, so a test can tell
        // which tier paid.
        List<TieredProgressRewardDto> configs = [.. tiers.Select(points => new TieredProgressRewardDto { requiredProgress = points, rewardStringOrChestId = new($"gold:{points}") })];
        // Here requiredProgress is the length of one round instead of a total, so the entry has to
        // come last: after 1000, rounds of 100 are full at 1100, 1200 and so on.
        if (endless > 0) configs.Add(new() { requiredProgress = endless, endless = true, rewardStringOrChestId = new("gold:1") });
        return new(
            MetaServices.Quiet with { Random = new RandomGenerator(), Server = _server.Object, Save = _save.Object, Logger = _log },
            _inbox.Object, Placeholder.Of<IProductProgression>(), _events, _loot.Object, _online.Object, new() { tieredProgressRewards = new() { [new("tiers")] = configs } });
    }

    [Fact]
    public void EventsThatAreOverGoAndTheFirstConfigurationOfANameCounts()
    {
        Add("old", -9, -5, new OfferEventModuleData());
        Add("new", -1, 5, new HomeScreenEventModuleData());
        Add("teaser", 1, 5, new HomeScreenEventModuleData());
        int removals = 0;
        _events.OnLiveEventRemoved += () => removals++;
        // Besides loading the configurations this call drops the events that are over, so the
        // removal handler has to be attached before it.
        _events.UpdateConfig(new() { kalnLiveEventConfigs = [new BattlePassEventConfigDataDto { eventName = new("a") }, new HeroReleaseEventConfigDataDto { eventName = new("a") }] });
        // Removing an offer event leaves its id behind as completed, which is why "old" can still
        // be found here.
        Assert.Equal((1, "old"), (removals, _events.GetCompletedOfferLiveEventIds().Single().GetStringValue()));
        Assert.Equal((true, false),
            (_events.TryGetLiveEventConfig<BattlePassEventConfigDataDto>(new LiveEventConfigId("a"), out _), _events.TryGetLiveEventConfig<HeroReleaseEventConfigDataDto>(new LiveEventConfigId("a"), out _)));
        Assert.Contains("duplicated event name", _log.Lines.Single());
        // The teaser starts at Day(1), so at Day(0) it is visible but not yet active, hence 1
        // against 2.
        Assert.Equal((1, 2), (_events.GetAllCurrentlyActiveModulesOfType<HomeScreenEventModuleData>().Count, _events.GetAllCurrentlyVisibleModulesOfType<HomeScreenEventModuleData>().Count));
    }

    [Fact]
    public void AnOpenedEventIsToldOnceAndAnAnswerChangesOnlyWhatItNames()
    {
        Add("e", 0, 1);
        Fake<ILiveEventChangeListener> listener = Fake<ILiveEventChangeListener>.New();
        _events.SubscribeToLiveEventChanges(listener.Object);
        // The reply comes inside the call itself, so the results can be asserted without waiting.
        _server.On(nameof(IGameEventService.StartLiveEvent), arguments =>
        {
            ((EventCallback<StartLiveEventResponseDto>)arguments[1]!)(new() { legendaryEventShards = 4 }, null);
            return null;
        });
        _events.MarkLiveEventAsSeen(new("e"));
        _events.MarkLiveEventAsSeen(new("e"));
        // The second call goes to the server again and its reply is applied again, but the
        // listener hears only of the first.
        Assert.Equal((1, 2, 2), (listener.Calls.Count, _server.Calls.Count, _resources.Calls.Count));
        // With an event come its quests.
        Assert.Contains(_quests.Calls, call => call.Operation == nameof(IQuestProgression.FetchQuests));
        // The reply names only the shards, so no other resource may be touched.
        Assert.All(_resources.Calls, call => Assert.Equal([ResourceType.legendaryEventShards, 4], call.Arguments));
    }

    [Fact]
    public void AFeatureShowsTheLastEventThatHasNotEnded()
    {
        Fake<IGameConfigUpdatedEvents> config = Fake<IGameConfigUpdatedEvents>.New();
        Feature feature = new(_events, config.Object, _data, _time.Object, _log);
        // Without an event the season length falls back to 1, not 0.
        Assert.Equal((false, 1), (feature.IsLiveEventVisible(), feature.GetSeasonDurationInDays()));
        // Both events start at the epoch and therefore overlap, a until Day(5) and b until Day(2).
        // Times travel as strings of milliseconds, and the module as JSON next to its type name.
        _data.liveEvents.SyncFromGetLiveEvents(new() { liveEvents = [.. new[] { ("a", 5), ("b", 2) }.Select(e => new LiveEventPlayerStateDto
        {
            liveEventId = new(e.Item1), startsOn = "0", endsOn = Ms(e.Item2), visibleUntil = Ms(9), modules = [new() { type = "homeScreenEvent", module = new("{}") }],
        })] });
        // Two running events of one type are logged as an error, yet one is still chosen: b, which
        // stands later in the list although it ends earlier.
        Assert.Equal("b", feature.GetCurrentLiveEventId()!.Value.GetStringValue());
        Assert.StartsWith("Error There is more than 1 event running of the type HomeScreenEventModuleData", _log.Lines[0]);
        // Now b has ended, and being visible until Day(9) does not keep it chosen, so the choice
        // falls on a.
        _now = Day(3);
        Assert.Equal("a", feature.GetCurrentLiveEventId()!.Value.GetStringValue());
        // At Day(3) a is still running, but Feature reports itself as locked, so the event is
        // visible without counting as active.
        Assert.Equal((true, false), (feature.IsLiveEventVisible(), feature.IsLiveEventActive()));
        _data.Reset();
        Assert.False(feature.IsLiveEventVisible());

        static string Ms(double day) => Day(day).ToMillisecondTimestamp<Server>().ToLong().ToString();
    }

    private sealed class Feature(ILiveEventsProgression events, IGameConfigUpdatedEvents config, IUserProgressionData data, ITimeSource time, IKalnLogger log)
        : SingleLiveEventBasedProgression<HomeScreenEventModuleData>(events, config, data, time, log)
    {
        public override bool IsUnlocked() => false;
    }

    /// <summary>Until a reward is claimed its own tier counts, also the last, which has none behind it.</summary>
    [Theory]
    [InlineData(40, 0, 0, 100)]
    [InlineData(180, 0, 0, 100)]
    [InlineData(180, 1, 100, 250)]
    [InlineData(600, 2, 250, 500)]
    [InlineData(600, 3, 250, 500)]
    public void TheTierOfAnEventLiesBetweenTwoTotals(int points, int claimed, int lower, int upper)
    {
        TieredProgressRewardsEventModuleData track = Track(_normal);
        // Claims are stored as indices from 0, so two claims are 0 and 1.
        track.claimedIndices.AddRange(Enumerable.Range(0, claimed));
        LiveEventProgressionData liveEvent = Add("e", 0, 1, new HomeScreenEventModuleData { points = points }, track);
        TieredFeature feature = new(liveEvent, Tracks([100, 250, 500]), _events, Fake<IGameConfigUpdatedEvents>.New().Object, _data, _time.Object, _log);
        // Claims, not points, pick the range: 180 points with nothing claimed stay at 0 to 100,
        // and one claim moves them to 100 to 250. After three claims the range remains 250 to 500,
        // and even 600 points leave nothing to claim.
        Assert.Equal((lower, upper, claimed < 3 && points >= upper), (feature.GetPreviousTierMaxEventPoints(), feature.GetCurrentTierMaxEventPoints(), feature.CanClaimEventPointReward()));
    }

    private sealed class TieredFeature(
        LiveEventProgressionData liveEvent, ITieredProgressRewardsProgression tracks, ILiveEventsProgression events, IGameConfigUpdatedEvents config, IUserProgressionData data, ITimeSource time,
        IKalnLogger log) : TieredRewardsSingleLiveEventBasedProgression<HomeScreenEventModuleData>(tracks, events, config, data, time, log)
    {
        public override bool IsUnlocked() => true;
        /// <summary>
        /// Bypasses the search for the current event, so the points and the track come from exactly
        /// the event the test built.
        /// </summary>
        protected override LiveEventProgressionData GetLiveEvent() => liveEvent;
    }

    [Fact]
    public void TiersOpenWithPointsAndAreClaimedOnce()
    {
        HomeScreenEventModuleData source = new() { points = 250 };
        Add("e", 0, 1, source, Track(_normal));
        TieredProgressRewardsProgression tracks = Tracks([100, 250, 500]);
        TieredProgressRewardsProgress progress = tracks.GetProgress(_normal)!;
        // Meeting a total exactly is enough: 250 points open the tier at 250.
        Assert.Equal([0, 1], tracks.GetClaimableRewards(_normal));
        // The uncapped progression follows the points alone and has passed two tiers. The current
        // one is held at level 1 while the first reward is unclaimed.
        Assert.Equal((2, 0, 1, 0, "gold:100"), (
            progress.UncappedProgression.level, progress.UncappedProgression.progressOnLevel, progress.CurrentProgression.level, progress.CurrentProgression.progressOnLevel,
            progress.NextRewardToClaim.GetStringValue()));
        Assert.Equal([100, 150, 250], progress.RatingDeltas);

        List<ITieredProgressRewardResult> results = [];
        // In any order, unless the track says otherwise.
        foreach (int i in new[] { 1, 0, 2, 0 }) tracks.Claim(_normal, i, results.Add);
        // Index 2 fails because 250 points are short of 500, and the second 0 because it was taken
        // before. Failures are answered too, but only the two successes reach the loot.
        Assert.Equal([true, true, false, false], results.Select(result => result is OfflineTieredProgressRewardResult));
        Assert.Equal(2, _loot.Calls.Count(call => call.Operation == nameof(ILootProgression.ProcessRewardsLocally)));

        source.points = 500;
        tracks.Claim(_normal, 2, null);
        Assert.True(tracks.GetProgress(_normal)!.HasCompletedAllCapped());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheLastTierCanGoOnForEver(bool spends)
    {
        HomeScreenEventModuleData source = new() { points = 1250 };
        Add("e", 0, 1, source, Track(_normal, spends, inOrder: true));
        TieredProgressRewardsProgression tracks = Tracks([1000], endless: 100);
        TieredProgressRewardsProgress progress = tracks.GetProgress(_normal)!;
        // 1250 points cover the 1000 and two rounds of 100, which makes level 3 with 50 left. Each
        // round gets its own index, 1 and 2, although one configuration entry stands behind both.
        Assert.Equal((3, 50, true), (progress.UncappedProgression.level, progress.UncappedProgression.progressOnLevel, progress.UncappedProgressionIsEndless));
        Assert.Equal([0, 1, 2], tracks.GetClaimableRewards(_normal));
        // Its points are there, but index 0 is still open and this track must be claimed in order.
        tracks.Claim(_normal, 1, result => Assert.IsType<ErrorTieredProgressRewardResult>(result));
        // Each claim must succeed even when the one before it has taken points: 1250 - 1000 - 100
        // - 100 leaves the 50 expected below.
        foreach (int index in tracks.GetClaimableRewards(_normal)) tracks.Claim(_normal, index, result => Assert.IsType<OfflineTieredProgressRewardResult>(result));
        Assert.Empty(tracks.GetClaimableRewards(_normal));
        Assert.Equal(spends ? 50 : 1250, source.points);
        // Fifty more fill one round in both cases: a spending track then holds 100 points, and the
        // other a total of 1300 with two rounds claimed.
        source.points += 50;
        tracks.PostSyncFromPlayerState();
        // The model at index 1 stands for the endless tier as a whole, so the same object becomes
        // claimable again with each new round.
        ITieredProgressRewardModel endless = tracks.GetModels(_normal)[1]!;
        Assert.True(endless.IsClaimable());
        endless.Claim(null);
        Assert.False(endless.IsClaimable());
        source.points += 100;
        Assert.True(endless.IsClaimable());
    }

    [Fact]
    public void AClaimThatDoesNotReachTheServerCostsNothing()
    {
        HomeScreenEventModuleData source = new() { points = 120 };
        Add("e", 0, 1, source, Track(_normal, spends: true));
        TieredProgressRewardsProgression tracks = Tracks([100]);
        _online.On(nameof(IOnlineFeatureDecider.IsTieredProgressRewardClaimingOnlineOnly), _ => true);
        List<ITieredProgressRewardResult> results = [];
        tracks.Claim(_normal, 0, results.Add);
        // The price is taken and the reward closed before the server replies, so it cannot be
        // claimed twice in the meantime. The caller hears nothing until then.
        Assert.Equal((0, 20, false), (results.Count, source.points, tracks.IsClaimable(_normal, 0)));
        // The fake does not reply by itself. The callback is the fifth argument of the recorded
        // call, so this index has to follow any change to that call's parameters.
        var answer = (EventCallback<ClaimTieredProgressRewardResponseDto>)_server.Calls.Last().Arguments[4]!;
        answer(null, new());
        Assert.IsType<ErrorTieredProgressRewardResult>(results.Single());
        // The error gives back the 100 points, from 20 to 120, and opens the reward again, so the
        // next claim can go ahead.
        Assert.Equal((120, true), (source.points, tracks.IsClaimable(_normal, 0)));

        // What the server has rolled lies in the inbox, or it could not be claimed there.
        tracks.Claim(_normal, 0, results.Add);
        DelayedRewardsInboxItem item = new() { id = new("i"), rewards = [] };
        ((EventCallback<ClaimTieredProgressRewardResponseDto>)_server.Calls.Last().Arguments[4]!)(new() { inboxItem = item }, null);
        Assert.Equal(item.id, Assert.IsType<OnlineTieredProgressRewardResult>(results[1]).DelayedRewards.inboxItemId);
        // Only the claim that succeeded hands an item to the inbox; the failed one leaves no trace
        // there.
        Assert.Equal([item], _inbox.Calls.Select(call => call.Arguments[0]));
    }

    [Fact]
    public void ABattlePassClimbsAllLanesWithTheSamePoints()
    {
        string Ms(double day) => Day(day).ToMillisecondTimestamp<Server>().ToLong().ToString();
        EventCurrencyBonusDto Bonus(int factor, double until) => new() { details = new() { ecBonus = new() { factor = factor, amount = 5, validFrom = Ms(-1), validUntil = Ms(until) } } };
        // At Day(0) the bonuses with factors 1 and 2 hold. The one with factor 9 ran out half a
        // day earlier, and the last is valid but has neither factor nor amount, so it must add
        // nothing.
        BattlePassEventModuleData module = new()
        {
            liveEventConfigId = new("config"), ecBonuses = [Bonus(1, 1), Bonus(2, 1), Bonus(9, -0.5), new() { details = new() { ecBonus = new() { validFrom = Ms(-1), validUntil = Ms(1) } } }],
            progressRewardsDetails = [new() { moduleUUID = _normal }, new() { moduleUUID = _premium, locked = true }],
        };
        Add("pass", -7.5, 19.5, module, Track(_normal), Track(_premium));
        _events.UpdateConfig(new() { kalnLiveEventConfigs = [new BattlePassEventConfigDataDto { eventName = new("config"), scores = new() { pointsPerVictory = new() { [GameMode.Campaign] = 40 }, pointsPerRaid = new() { [GameMode.Campaign] = 10 } } }] });
        TieredProgressRewardsProgression tracks = Tracks([0, 100, 250]);
        // Kept apart from the _quests field given to _events, so a call recorded here can only
        // come from the battle pass.
        var quests = Fake<IQuestProgression>.New();
        BattlePassProgression passes = new(
            _events, MetaServices.Quiet with { Logger = _log, Time = _time.Object, Save = _save.Object, Server = _server.Object }, _unlocker.Object, tracks,
            quests.Object, Placeholder.Of<IProductProgression>(), new());

        passes.AddScorePointsForVictory(GameMode.Campaign);
        passes.AddScorePointsForRaid(GameMode.Campaign);
        // Factors add up on top of the base: 1 + 1 + 2 makes 4, so a victory's 40 becomes 160 and
        // a raid's 10 becomes 40, together 200. The getters per mode return the plain values. The
        // amounts of the two valid bonuses add up to 10.
        Assert.Equal((200, 40, 10, 160, 10), (module.points, passes.GetPointsByGameMode(GameMode.Campaign), passes.GetPointsForRaid(GameMode.Campaign), passes.GetPointsWithBonus(40), passes.GetXpBonusAmount("battlepass", LootSource.Quest)));
        Assert.Equal((0, 0), (passes.GetXpBonusAmount("waves", LootSource.Quest), passes.GetXpBonusAmount("battlepass", LootSource.Chest)));
        Assert.False(passes.HasUnlockedPremium(new("pass")));
        Assert.True(passes.TryGetModelOfCurrentlyActiveEvent(out IBattlePassModel? pass));
        // 200 points complete the tiers at 0 and 100. Levels count from 1 while claims use indices
        // from 0, and the locked lane adds nothing to the two claimable rewards.
        Assert.Equal((2, 1, 2), ((int)pass.GetLastCompletedTierLevel(), (int)pass.GetFirstUnclaimedTierLevel(), pass.GetAmountOfClaimableRewards()));
        // At Day(0) 7.5 of the 27 days are gone: the eighth day and the second week. The six days
        // after the third full week do not count as another.
        Assert.Equal(((2, 3), (8, 27)), (pass.GetTimeUnitAmount(QuestTimeUnit.weekly), pass.GetTimeUnitAmount(QuestTimeUnit.daily)));

        // What was not paid for cannot be taken, and the pass goes on until the rest is.
        tracks.Claim(_premium, 1, result => Assert.IsType<ErrorTieredProgressRewardResult>(result));
        Assert.False(pass.CanFinishBattlePassManually());
        int unlocked = 0;
        passes.OnPremiumUnlocked += () => unlocked++;
        passes.UnlockPremiumLocally(new("pass"));
        Assert.Equal((true, false), (passes.HasUnlockedPremium(new("pass")), passes.HasUnlockedExtraPremium(new("pass"))));
        // Unlocking also opens the tiers reached before it, so two claimable rewards become four.
        Assert.Equal((1, 4, false), (unlocked, pass.GetAmountOfClaimableRewards(), pass.CanFinishBattlePassManually()));
        // Its quests were paid for, too.
        Assert.Equal([new LiveEventId("pass"), false], quests.Calls.Single(call => call.Operation == nameof(IQuestProgression.SetLocked)).Arguments);
        module.points = 250;
        passes.CheatClaimAllPending(new("pass"));
        // Finishing by hand is allowed once all three tiers are reached and claimed on both lanes.
        Assert.Equal((0, true, 3), (pass.GetAmountOfClaimableRewards(), pass.CanFinishBattlePassManually(), (int)pass.GetFirstUnclaimedTierLevel()));
        Assert.False(passes.CanFinishBattlePassManually(new("gone")));
        // Each lane goes its own way.
        List<int> premium = pass.GetPremiumTieredProgressLiveEventProgressionDataComponent()!.claimedIndices;
        premium.Remove(0);
        // The lowest open level of the lanes counts: without index 0 on the premium lane it is 1,
        // though the normal lane is complete.
        Assert.Equal(1, (int)pass.GetFirstUnclaimedTierLevel());
        premium.Add(0);
        // Bonuses count for what is bought, too.
        module.points = 0;
        passes.AddScorePointsForPurchase(10);
        passes.AddScorePointsForQuest(1);
        // Both sources get the factor of 4: 10 gives 40 and 1 gives 4.
        Assert.Equal((44, 1), (module.points, passes.GetEventCurrencyBonusPayouts()));
        pass.FinishBattlePassManually(null);
        // The event was due to run until Day(19.5), so finding none this soon is the effect of
        // finishing it.
        _now = Day(0.1);
        Assert.Null(passes.GetModelOfCurrentlyVisibleEvent());
    }

    /// <summary>When an event ends, what was reached and not taken comes by letter, and the points beyond it are paid out.</summary>
    [Theory]
    [InlineData(90, 0, "", 90)]
    [InlineData(260, 0, "gold:100 gold:250", 10)]
    [InlineData(260, 1, "gold:250", 10)]
    [InlineData(470, 1, "gold:250 gold:1 gold:1", 20)]
    public void NothingThatWasReachedIsLostWithItsEvent(int points, int claimed, string rewards, int left)
    {
        TieredProgressRewardsEventModuleData track = Track(_normal);
        track.claimedIndices = [.. Enumerable.Range(0, claimed)];
        LiveEventProgressionData liveEvent = Add("e", -5, -1, new HomeScreenEventModuleData { points = points }, track);
        LootConfigDto loot = new() { tieredProgressRewards = new() { [new("tiers")] =
        [
            new() { requiredProgress = 100, rewardStringOrChestId = new("gold:100") }, new() { requiredProgress = 250, rewardStringOrChestId = new("gold:250") },
            new() { requiredProgress = 100, endless = true, rewardStringOrChestId = new("gold:1") },
        ] } };
        // At 470 the 220 points past 250 hold two full rounds, each paid as its own gold:1. The
        // first tier is missing there because it was claimed.
        Assert.Equal(rewards, string.Join(' ', TieredProgressRewardsProgression.GetUnclaimedRewards(liveEvent, track, loot).Select(reward => reward.GetStringValue())));
        // What is left is counted from the last tier or full round reached, whatever was claimed:
        // 260 leaves 10 in both rows, and 90, which reaches nothing, stays whole.
        Assert.Equal(left, TieredProgressRewardsProgression.GetLeftOverPoints(liveEvent, track, loot));
    }
}
