/*
 * Checks the progressions behind hero release, seasonal and legendary events: points, milestones,
 * chests, bonuses, battles and what happens to leftovers. Add puts an event into the shared saved
 * data, and HeroRelease, Seasonal or Legendary then builds a progression over that data and the
 * shared fakes. Tests read the outcome from the module of the event, from the progression or from
 * the calls that the fakes recorded. Subscriptions and scheduled actions are recorded calls as
 * well, so a test takes the handler out of the arguments and runs it itself. Time stands still at
 * _start until a test sets _now.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

/// <summary>The events around heroes, and the seasonal event.</summary>
public class HeroEventsTests
{
    private static readonly DateTime _start = new(2026, 1, 1, 0, 0, 0, DateTimeKind.Utc);
    private static readonly QuillmarkProductId _chest = new("chest");

    private readonly TestLog _log = new();
    private readonly UserProgressionData _data = new();
    private readonly Fake<IGameEventService> _server = Fake<IGameEventService>.New();
    private readonly Fake<ILootProgression> _loot = Fake<ILootProgression>.New();
    private readonly Fake<IQuestProgression> _quests = Fake<IQuestProgression>.New();
    private readonly Fake<ILeaderboardProgression> _leaderboards = Fake<ILeaderboardProgression>.New();
    private readonly Fake<IProductProgression> _products = Fake<IProductProgression>.New();
    /// <summary>
    /// "hero" is the one unit with properties. Its faction "Reds" is what the tests expect in
    /// chests, icons and payouts.
    /// </summary>
    private readonly Fake<IUnitProgression> _units = Fake<IUnitProgression>.New()
        .On(nameof(IUnitProgression.GetPropertiesForUnit), arguments => Equals(arguments[0], "hero") ? new UnitProperties { FactionId = "Reds" } : null);
    private readonly Fake<IFeatureUnlocker> _unlocker = Fake<IFeatureUnlocker>.New()
        .On(nameof(IFeatureUnlocker.HasUnlockedHeroReleaseEvent), _ => true).On(nameof(IFeatureUnlocker.HasUnlockedSeasonalEvent), _ => true);
    private readonly Fake<ITimeSource> _time;
    private readonly LiveEventsProgression _events;
    private readonly Fake<IQuestEventHandler> _handler = Fake<IQuestEventHandler>.New();
    private readonly Fake<IAbstractStaminaProgression> _tokens = Fake<IAbstractStaminaProgression>.New();
    private readonly Fake<IBattlePassProgression> _pass = Fake<IBattlePassProgression>.New();
    private DateTime _now = _start;

    public HeroEventsTests()
    {
        _time = Fake<ITimeSource>.New().On(nameof(ITimeSource.GetServerTimeUtcAsDateTime), _ => _now);
        _events = new(_data.liveEvents, Placeholder.Of<IUserProgressionSave>(), _time.Object, _server.Object, _log, null);
        _events.Init(Placeholder.Of<IResourceProgression>(), _quests.Object);
        ChestShopProduct chest = new() { productId = _chest };
        // Hero release and seasonal events share one chest product here, so a purchase can be told
        // apart by its metadata alone.
        _products.On(nameof(IProductProgression.GetHeroReleaseEventChestProduct), _ => chest).On(nameof(IProductProgression.GetSeasonalEventChestProduct), _ => chest);
        // Reward ids in these tests have the form "gold:2", resource and amount, and are parsed
        // into a real reward. An id of another form throws. The bonus step returns its input, so
        // amounts stay as written.
        _loot.On(nameof(ILootProgression.AddResourceBonusAmount), arguments => arguments[0]).On(nameof(ILootProgression.CalculatePossibleReward), arguments => new PossibleReward { Reward = Reward.ForResource(
            Enum.Parse<ResourceType>(((string)arguments[0]!).Split(':')[0]), int.Parse(((string)arguments[0]!).Split(':')[1])) });
    }

    private LiveEventProgressionData Add(string id, double days, params LiveEventProgressionDataModule[] modules)
    {
        // The event stays visible for one day after its active time ends.
        LiveEventProgressionData liveEvent = new()
        {
            liveEventId = new(id), liveEventConfigId = new("config"), activeTimeSlot = new(_start, _start.AddDays(days)), visibleUntil = _start.AddDays(days + 1), components = [.. modules],
        };
        _data.liveEvents.liveEvents.Add(liveEvent);
        return liveEvent;
    }

    private void Buy(QuillmarkProductId product, IPurchaseMetaData metaData)
    {
        // The fake records a subscription as a call named "add_" plus the event, with the handler
        // as first argument. Raising the event means invoking each recorded handler, also those of
        // progressions built earlier in the test. The copy is needed because a handler may call
        // the fake, and a list that changes while it is enumerated throws.
        foreach (var call in _products.Calls.Where(call => call.Operation == "add_" + nameof(IProductProgression.OnProductPurchased)).ToList())
        {
            ((Action<QuillmarkProductId, IPurchaseMetaData?>)call.Arguments[0]!)(product, metaData);
        }
    }

    private HeroReleaseEventProgression HeroRelease()
    {
        // The with expression makes a copy in which some services are replaced, so the shared
        // Quiet stays as it is for other tests.
        HeroReleaseEventProgression progression = new(
            _events, _leaderboards.Object,
            MetaServices.Quiet with { Logger = _log, Server = _server.Object, Random = new RandomGenerator(), Time = _time.Object, State = _data },
            _unlocker.Object, _products.Object, _quests.Object, _loot.Object);
        // Init supplies the units, from which the faction of the hero is looked up.
        progression.Init(_units.Object);
        return progression;
    }

    [Fact]
    public void PointsOfANewHeroOpenOneMilestoneAfterTheOther()
    {
        HeroReleaseEventModuleData module = new()
        {
            unlockableHero = new() { heroId = "hero" }, scorePointConfig = new() { rewards = [new() { scorePoints = 100, reward = "gold:1" }, new() { scorePoints = 250, reward = "gold:2" }] },
        };
        EventCurrencyBonusDto Week(int days) => new() { start = $"{_start.AddDays(days).ToMillisSince1970Long()}", end = $"{_start.AddDays(days + 7).ToMillisSince1970Long()}" };
        // The two bonus weeks adjoin: the first runs from day 0 to 7, the second from day 7 to 14.
        // The clock stays at day 0, so payouts may count for the first one alone.
        module.ecBonuses = [Week(0), Week(7)];
        _loot.On(nameof(ILootProgression.ProcessRewardsLocally), _ => new LootResult { Rewards = [new() { Reward = Reward.ForResource(ResourceType.hreCurrency, 5) }] });
        Add("e", 14, module);
        // The leaderboard keeps the score, and a negative one is shown as 0. Adding 105 to -5
        // gives exactly 100, the cost of the first milestone, which tests that reaching the cost
        // is enough.
        long score = -5;
        _leaderboards.On(nameof(ILeaderboardProgression.GetScorePoints), _ => score)
            .On(nameof(ILeaderboardProgression.AddScorePointsLocally), arguments => { score += (long)arguments[1]!; return null; });
        HeroReleaseEventProgression progression = HeroRelease();
        Assert.Equal((0L, false), (progression.GetScorePoints(), progression.CanClaimScorePointReward()));
        LootReward points = progression.AddScorePoints(105, GameMode.GuildBoss, 200, 10, 5, Rarity.Common);
        Assert.Equal((105, "Reds"), (points.Reward!.Amount, ((HeroReleaseEventAdditionalLootSourceData)points.AdditionalLootSourceData!).FactionId));

        progression.ClaimScorePointReward();
        // With a score of 100 the milestone at 250 is out of reach, so the second claim must
        // neither raise the tier nor call the server. The call for the first claim names the tier
        // as it was before, 0.
        progression.ClaimScorePointReward();
        Assert.Equal((1, 1), (module.currentScorePointTier, _server.Calls.Count));
        Assert.Equal(["e", 0], _server.Calls[0].Arguments[..2]);
        score = 1000;
        progression.ClaimScorePointReward();
        // No milestone is left.
        Assert.False(progression.CanClaimScorePointReward());
        Assert.Empty(progression.ClaimScorePointReward().Rewards);
        // Two successful claims each paid event currency, and both count for the week that is
        // active. The claims that gave nothing add no payout.
        Assert.Equal([2, 0], module.ecBonuses.Select(week => week.details.ecBonusPayouts));
        Assert.Equal([100, 250], progression.GetMilestoneRewards().Select(milestone => milestone.Cost!.Amount));
    }

    [Fact]
    public void ANewHeroGivesItsFactionToChestsAndQuests()
    {
        HeroReleaseEventProgression progression = HeroRelease();
        // No event exists yet, so the general chest type is used and the icon stays as it is. With
        // an event the chest type gets the faction in lower case, while the icon keeps its
        // spelling.
        Assert.Equal(("hre", "a_hre"), (progression.GetEventChestType(), progression.ReplaceQuestIconIfNeeded("a_hre")));
        HeroReleaseEventModuleData module = new() { unlockableHero = new() { heroId = "hero" } };
        Add("e", 14, module);
        progression = HeroRelease();
        Assert.Equal(("hre_reds", "a_hre_Reds", "a"), (progression.GetEventChestType(), progression.ReplaceQuestIconIfNeeded("a_hre"), progression.ReplaceQuestIconIfNeeded("a")));
        // A purchase must match in both product and metadata. Each of these two fails in one of
        // them, so the tier stays at 0.
        Buy(new("other"), new HeroReleaseEventChestPurchaseMetaData());
        Buy(_chest, new SeasonalEventChestPurchaseMetaData());
        Assert.Equal(0, module.currentEventChestTier);
        // HeroRelease ran twice on the same fake, and Buy runs each recorded handler. The first
        // recorded call is dropped so that the purchase below moves the tier by one.
        _products.Calls.RemoveAt(0);
        Buy(_chest, new HeroReleaseEventChestPurchaseMetaData());
        Assert.Equal(1, module.currentEventChestTier);

        LeaderboardPeriodRewardConfigDto reward = new() { rewardId = "hreCurrency:7" };
        _leaderboards.On(nameof(ILeaderboardProgression.GetPeriodRewardForPosition), _ => reward);
        Assert.Equal(new(7, "Reds", null, null), progression.GetDailyPayoutForPosition(0));
        // A leaderboard reward in another resource is no payout of event currency, so the amount
        // is 0 while the faction remains.
        reward.rewardId = "gold:7";
        Assert.Equal(new(0, "Reds", null, null), progression.GetDailyPayoutForPosition(0));
    }

    private SeasonalEventProgression Seasonal(ILiveEventsSurvivalModuleProgression? survival = null)
    {
        // Progressions subscribe to the fakes they are given. A test that wants to reach the
        // survival handler therefore passes its own fake.
        SeasonalEventProgression progression = new(
            _events, _quests.Object, _products.Object, Placeholder.Of<ITieredProgressRewardsProgression>(),
            MetaServices.Quiet with { Logger = _log, Time = _time.Object, State = _data }, _unlocker.Object, Placeholder.Of<IProductViewsConfig>(),
            survival ?? Placeholder.Of<ILiveEventsSurvivalModuleProgression>(), _leaderboards.Object, _loot.Object);
        progression.Init(_units.Object);
        return progression;
    }

    [Theory]
    [InlineData(28, 0, QuestTimeUnit.weekly, 1, 4)]
    [InlineData(28, 13.9, QuestTimeUnit.weekly, 2, 4)]
    [InlineData(24, 22, QuestTimeUnit.weekly, 4, 3)]
    [InlineData(3.5, 0.5, QuestTimeUnit.daily, 1, 3)]
    [InlineData(28, 13.9, QuestTimeUnit.seasonal, 1, 1)]
    public void ASeasonHasDaysAndWeeks(double days, double passed, QuestTimeUnit unit, int current, int total)
    {
        // Without an event both numbers are 0, so a caller that divides by the total has to check
        // it.
        Assert.Equal((0, 0), Seasonal().GetTimeUnitAmount(unit));
        Add("e", days, new SeasonalEventModuleData());
        _now = _start.AddDays(passed);
        // The current unit counts from 1: 13.9 days are one full week and part of the second,
        // hence 2. The total counts whole units, so 24 days make 3 weeks and 3.5 days make 3 days.
        // On day 22 of 24 the current week is 4, above the total of 3.
        Assert.Equal((current, total), Seasonal().GetTimeUnitAmount(unit));
    }

    [Fact]
    public void ThePointsOfASeasonAreShownEvenWhenItIsGone()
    {
        LiveEventProgressionData liveEvent = Add("e", 28, new SeasonalEventModuleData());
        SeasonalEventProgression progression = Seasonal();
        progression.AddEventPoints(30);
        progression.AddEventPoints(10);
        progression.StartCurrentLiveEventIfNecessary();
        progression.StartCurrentLiveEventIfNecessary();
        // The second start changes nothing because the event has already started. Adding points
        // made no server call either, or Single would throw.
        Assert.Equal(nameof(IGameEventService.StartLiveEvent), _server.Calls.Single().Operation);
        progression.UnlockPremiumLocally();
        Assert.Equal([new LiveEventId("e"), false], _quests.Calls.Single(call => call.Operation == nameof(IQuestProgression.SetLocked)).Arguments);
        _events.RemoveLiveEvent(liveEvent);
        // Points are still 40 after the sync, although the event and its quests are gone.
        progression.PostSyncFromPlayerState();
        Assert.Equal((null, 40, 0), (progression.GetLiveEventId(), progression.GetEventPoints(), progression.GetQuestModels().Count));
        // Unlocking without an event is logged and does not throw.
        progression.UnlockPremiumLocally();
        Assert.Contains("doesn't exist", _log.Lines.Single());
    }

    /// <summary>Each is dearer, and better, than the last.</summary>
    [Fact]
    public void TheNextChestOfAnEventComesWithItsPurchase()
    {
        SeasonalEventModuleData season = new();
        LegendaryHeroEventDataModule legend = new() { unlockableHero = new() { heroId = "hero" } };
        Add("s", 28, season);
        Add("l", 7, legend);
        _products.On(nameof(IProductProgression.GetLegendaryEventChestProduct), _ => new ChestShopProduct { productId = new("other") });
        // Both progressions listen to the same fake, so each sees every purchase below and must
        // pick out its own.
        Seasonal();
        Legendary();
        Buy(_chest, new SeasonalEventChestPurchaseMetaData());
        // The product of one event with the metadata of the other counts for neither.
        Buy(new("other"), new SeasonalEventChestPurchaseMetaData());
        Assert.Equal((1, 0), (season.currentEventChestTier, legend.currentEventChestTier));
        Buy(new("other"), new LegendaryEventChestPurchaseMetaData());
        Buy(_chest, new LegendaryEventChestPurchaseMetaData());
        Assert.Equal((1, 1), (season.currentEventChestTier, legend.currentEventChestTier));
    }

    [Fact]
    public void CurrencyOfASeasonCountsUntilItsBonusIsActive()
    {
        SeasonalEventModuleData module = new() { resourceId = ResourceType.gems };
        Add("e", 28, module);
        SeasonalEventProgression progression = Seasonal();
        // Gold is not the resource of this season and is not counted. The gems after it are the
        // first payout.
        progression.OnPreResourceApplied(ResourceType.gold);
        progression.OnPreResourceApplied(ResourceType.gems);
        module.ecBonus = new() { amount = 5, resourceId = "gems", validFrom = Ms(0), validUntil = Ms(7) };
        // The bonus is active from day 0 to 7, so this payout is not counted: the count stays at 1
        // while the bonus gives 5.
        progression.OnPreResourceApplied(ResourceType.gems);
        Assert.Equal((1, 5, 0), (module.ecBonusPayouts, Bonus(ResourceType.gems), Bonus(ResourceType.gold)));
        // On day 8 the bonus has run out. Counting resumes, which makes 2, and the bonus falls
        // back to 0.
        _now = _start.AddDays(8);
        progression.OnPreResourceApplied(ResourceType.gems);
        Assert.Equal((2, 0), (module.ecBonusPayouts, Bonus(ResourceType.gems)));

        int Bonus(ResourceType type) => progression.GetResourceBonusAmount(type, null, LootSource.Chest);
        static string Ms(double day) => _start.AddDays(day).ToMillisecondTimestamp<Server>().ToLong().ToString();
    }

    [Fact]
    public void OnlySurvivalBattlesOfTheSeasonCountOnItsLeaderboard()
    {
        Add("e", 28, new SeasonalEventModuleData(), new SurvivalEventModuleData());
        Fake<ILiveEventsSurvivalModuleProgression> survival = Fake<ILiveEventsSurvivalModuleProgression>.New();
        Seasonal(survival.Object);
        // The progression subscribes to finished survival battles when it is built, so its handler
        // is found among the recorded calls.
        var onComplete = (Action<LiveEventId, int>)survival.Calls.Single(call => call.Operation.StartsWith("add_")).Arguments[0]!;
        onComplete(new("other"), 9);
        onComplete(new("e"), 70);
        // The 9 points of the other event must not arrive. The 70 reach the leaderboard as a long,
        // under the id of the event.
        Assert.Equal(["e", 70L], _leaderboards.Calls.Single().Arguments);
    }

    /// <summary>
    /// The empty entry at the end of each army is no enemy. Battle 1 with x, y and z has three to
    /// defeat, and its maximum is built on that number.
    /// </summary>
    private static BattleSetConfigDto Battle(int number, params string[] army) => new()
    {
        battleNr = number, waves = [new() { army = [.. army, ""] }], disallowedFactions = ["Reds"],
        Objectives = [new() { ObjectiveTarget = "a", Score = 10 }, new() { ObjectiveTarget = "b", Score = 20 }],
    };

    private LegendaryEventProgression Legendary(
        ITimeScheduler? scheduler = null, IResourceProgression? resources = null, IBattleReconciliationProgression? reconciliation = null)
    {
        // The set holds battle 2 twice, which makes the progression log a line whenever a lane
        // uses it. Each spending of stamina goes to _tokens, whichever event is asked for.
        LegendaryEventProgression progression = new(
            _events,
            MetaServices.Quiet with
            {
                Logger = _log, Server = _server.Object, Quests = _handler.Object, Time = _time.Object, Scheduler = scheduler ?? Placeholder.Of<ITimeScheduler>(), State = _data,
            },
            _unlocker.Object, _products.Object, _quests.Object, resources ?? Placeholder.Of<IResourceProgression>(),
            Placeholder.Of<ITieredProgressRewardsProgression>(), Fake<ILiveEventsStaminaProgression>.New().On(nameof(ILiveEventsStaminaProgression.GetStaminaProgression), _ => _tokens.Object).Object,
            new() { ["set"] = [Battle(1, "x", "y", "z"), Battle(2, "x"), Battle(2, "y")] }, new() { wavesMinUnitAmount = 3 },
            Placeholder.Of<ITrackerProgression>(), Placeholder.Of<IOnlineFeatureDecider>(),
            reconciliation ?? Placeholder.Of<IBattleReconciliationProgression>());
        progression.Init(_units.Object, _pass.Object);
        return progression;
    }

    private static LegendaryEventCompleteLocationBreakdown Complete(LegendaryEventProgression progression, ILegendaryEventEncounterModel encounter, int kills, params string[] objectives)
    {
        BattleEnd end = new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], [], new() { ["hero"] = 1 });
        // The same BattleEnd is reported twice on purpose, so each use of Complete also checks
        // that the repeat earns nothing. The outcome is Fail, which shows that points do not need
        // a victory.
        LegendaryEventCompleteLocationBreakdown result = Once();
        // It counts once, however often somebody says that it is over.
        Assert.Equal(0, Once().newKillPoints);
        return result;

        LegendaryEventCompleteLocationBreakdown Once() => progression.CompleteLocation(
            end, encounter, BattleOutcome.Fail, kills,
            [.. objectives.Select(target => new BattleObjective { ObjectiveTarget = target, Score = target == "a" ? 10 : 20 })], encounter.LaneIndex, 0, encounter.BattleNr, null);
    }

    /// <summary>The last one has no level behind it.</summary>
    [Theory]
    [InlineData(1, 0, 0, 20)]
    [InlineData(1, 30, 1, 30)]
    public void TheWayToARewardStaysFullUntilItIsClaimed(int level, int points, int shownLevel, int shownPoints) => Assert.Equal(
        new CurrentProgression { level = shownLevel, progressOnLevel = shownPoints },
        new TieredProgressRewardsProgress { HasClaimableReward = true, RatingDeltas = [20, 30], CurrentProgression = new() { level = level, progressOnLevel = points } }.GetShownProgression());

    [Fact]
    public void KillsOfALaneAddUpAndOpenItsNextBattle()
    {
        LegendaryHeroEventDataModule module = new()
        {
            unlockableHero = new() { heroId = "hero" }, lanes = [new() { laneIndex = 1, battleSetId = "set" }, new() { laneIndex = 2, battleSetId = "missing" }],
        };
        Add("e", 7, module);
        Fake<IBattleReconciliationProgression> reconciliation = Fake<IBattleReconciliationProgression>.New();
        LegendaryEventProgression progression = Legendary(reconciliation: reconciliation.Object);
        // A lane without battles, and a battle that is there twice.
        Assert.Equal(2, _log.Lines.Count);
        Assert.Empty(progression.GetEncountersForLane(2));
        if (progression.GetEncountersForLane(1) is not [var first, var second]) throw new InvalidOperationException();
        Assert.Equal((LegendaryEventStatus.Open, LegendaryEventStatus.Locked), (first.GetStatus(), second.GetStatus()));
        // The objectives are worth 10 + 20. Kills and the best attempt can each add one point per
        // enemy, so battle 1 gives 30 + 3 + 3 = 36 and battle 2, with one enemy, gives 30 + 1 + 1
        // = 32.
        Assert.Equal((36, 36 + 32), (first.GetMaxScorePoints(), progression.GetMaximumScore()));

        // The second battle is still locked. Its result earns nothing and is not sent, yet the
        // reconciliation data is cleared so that the battle does not stay pending.
        Complete(progression, second, 1);
        Assert.Empty(_server.Calls);
        Assert.Equal(nameof(IBattleReconciliationProgression.ClearReconciliationData), reconciliation.Calls.Single().Operation);

        // Two kills, a best attempt of 2 and 10 for "a" make 14. The unknown objective adds
        // nothing, and the next battle stays locked.
        Assert.Equal(14, Complete(progression, first, 2, "a", "unknown").scorePointsEarned);
        Assert.Equal(LegendaryEventStatus.Locked, second.GetStatus());
        Assert.Equal(2, reconciliation.Calls.Count);
        LegendaryEventCompleteLocationBreakdown result = Complete(progression, first, 2, "a", "b");
        // Kills add up to at most the three enemies, so after 2 just 1 of the new 2 counts. The
        // best attempt is still 2, and "a" was paid before, which leaves 20 for "b". That makes 14
        // + 1 + 20 = 35 of 36.
        Assert.Equal((1, 0, 20, 35, 1), (result.killPointsEarned, result.highscorePointsEarned, result.objectivesPointsEarned, result.currentScorePoints, result.remainingScorePoints));
        // The next battle opens with one point still missing from the first.
        Assert.Equal((35, LegendaryEventStatus.Open), (progression.GetScorePoints(), second.GetStatus()));
        // Nothing is paid for points here.
        Assert.Equal((35, 0, 0), (progression.GetCurrentEncounterScorePoints(1, 1), progression.GetPreviousScorePointMilestoneRewardAmount(), progression.GetNextScorePointMilestoneRewardAmount()));
        Assert.Same(module, progression.GetLegendaryHeroEventModuleData());
        result = Complete(progression, first, 3);
        // Kill points are used up, but three kills in one attempt beat the best of two, which
        // gives the last point.
        Assert.Equal((true, 1), (result.hasEarnedAllScorePoints, result.highscorePointsEarned));
        Assert.Equal(LegendaryEventStatus.Completed, first.GetStatus());
        // Four battles were reported. Quests and experience count each one, the locked battle
        // included, while the server is told of the three that were open.
        Assert.Equal(4, _handler.Calls.Count(call => call.Operation == nameof(IQuestEventHandler.BattleEnded)));
        Assert.Equal(Enumerable.Repeat("hero 1", 4), _units.Calls.Where(call => call.Operation == nameof(IUnitProgression.GrantXpLocally)).Select(call => $"{call.Arguments[0]} {call.Arguments[1]}"));
        // The last battle is handed out a single time: reading it clears it, so the second read
        // gives null.
        Assert.Equal(new(1, 0, 1, 3), progression.GetAndClearLastBattle());
        Assert.Null(progression.GetAndClearLastBattle());
        Assert.Equal(3, _server.Calls.Count(call => call.Operation == nameof(IGameEventService.CompleteLegendaryEventLocation)));

        // The best attempt counts, and each battle for itself.
        Complete(progression, first, 1);
        Assert.Equal((3, 32), (progression.GetCurrentEncounterHighScore(1, 1), progression.GetRemainingEncounterScorePoints(1, 2)));
        // Both battles have objectives "a" and "b". Completing them in battle 1 must not mark them
        // in battle 2, which still pays the full 30 without a single kill.
        Assert.DoesNotContain(progression.GetObjectivesForBattle(1, 2), objective => objective.IsCompleted);
        Assert.Equal(30, Complete(progression, second, 0, "a", "b").objectivesPointsEarned);
    }

    [Fact]
    public void AnAttemptAtALegendCostsAToken()
    {
        Add("e", 7, new LegendaryHeroEventDataModule { unlockableHero = new() { heroId = "hero" } });
        Fake<IBattleReconciliationProgression> reconciliation = Fake<IBattleReconciliationProgression>.New();
        Legendary(reconciliation: reconciliation.Object).LoadBattle(1, 0, 1, null);
        // It counts as left if the game ends in it.
        Assert.Equal(nameof(IBattleReconciliationProgression.StartBattle), Assert.Single(reconciliation.Calls).Operation);
        Assert.Equal([1], _tokens.Calls.Single(call => call.Operation == nameof(IAbstractStaminaProgression.Spend)).Arguments);
    }

    [Fact]
    public void LeftoverShardsGoToTheLegendaryHero()
    {
        Add("e", 7, new LegendaryHeroEventDataModule { unlockableHero = new() { heroId = "hero" } });
        Fake<ITimeScheduler> scheduler = Fake<ITimeScheduler>.New();
        Fake<IResourceProgression> resources = Fake<IResourceProgression>.New()
            .On(nameof(IResourceProgression.GetResourceAmount), arguments => arguments[0] is ResourceType.legendaryEventShards ? 30 : 0);
        // Building the progression with an event schedules one action. The test runs it by hand,
        // without moving the clock.
        Legendary(scheduler.Object, resources.Object);
        ((Action)scheduler.Calls.Single().Arguments[1]!)();
        // The shards are stored under the id of the hero and then taken from the common resource.
        // No currency is held, so nothing else is reduced.
        Assert.Equal([ResourceCategory.LegendaryEventShardsInternal, "hero", 30], resources.Calls.Single(call => call.Operation == nameof(IResourceProgression.AddResourceLocally)).Arguments[..3]);
        Assert.Equal([ResourceType.legendaryEventShards, 30], resources.Calls.Single(call => call.Operation == nameof(IResourceProgression.ReduceResourceLocally)).Arguments);
    }

    [Fact]
    public void TheKeyAloneOpensABattleOfALegend()
    {
        // The keys begin with lane 2 and end with battle 1 or 2, and their values are null. That
        // the key exists is enough: without it the second battle would be locked behind the first.
        Add("e", 7, LiveEventComponentHelper.ParseDtoData(
            LiveEventModuleType.LegendaryHeroEvent, """{"lanes":[{"laneIndex":2,"battleSetId":"set"}],"progress":{"encounters":{"2_1_1":null,"2_1_2":null}}}"""));
        Assert.Equal([LegendaryEventStatus.Open, LegendaryEventStatus.Open], Legendary().GetEncountersForLane(2).Select(encounter => encounter.GetStatus()));
    }

    [Theory, InlineData(BattleOutcome.Win, 1), InlineData(BattleOutcome.Fail, 0)]
    public void OnlyAVictoryOverALegendCountsForTheBattlePass(BattleOutcome outcome, int expected)
    {
        Add("e", 7, new LegendaryHeroEventDataModule { unlockableHero = new() { heroId = "hero" }, lanes = [new() { laneIndex = 1, battleSetId = "set" }] });
        LegendaryEventProgression progression = Legendary();
        ILegendaryEventEncounterModel first = progression.GetEncountersForLane(1)[0];
        // The lane has a usable battle and the call goes straight to CompleteLocation, so the
        // outcome is the one thing that differs between the two cases.
        progression.CompleteLocation(new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], [], new() { ["own"] = 1 }), first, outcome, 1, [], 1, 0, first.BattleNr, null);
        Assert.Equal(expected, _pass.Calls.Count(call => call.Operation == nameof(IBattlePassProgression.AddScorePointsForVictory)));
        // Whoever fought is proposed the next time.
        Assert.Equal(["own"], (string[])_units.Calls.Single(call => call.Operation == nameof(IUnitProgression.SetBattleLineupLocally)).Arguments[1]!);
        // The battle configuration bars "Reds". A faction that is not listed there is allowed.
        Assert.Equal((false, true), (progression.IsFactionAllowedInBattle("Reds", 1, 1), progression.IsFactionAllowedInBattle("Blues", 1, 1)));
    }

    /// <summary>Shards count again in the next event of the same hero. The currency is of no use then.</summary>
    [Fact]
    public void ShardsOfALegendWaitForItsNextEvent()
    {
        string shards = ResourceType.legendaryEventShards.ToConfigString(), currency = ResourceType.legendaryEventCurrency.ToConfigString();
        Purse purse = new() { [shards] = 30, [currency] = 9 };
        LiveEventProgressionData liveEvent = Add("e", 7, new LegendaryHeroEventDataModule { unlockableHero = new() { heroId = "hero" } });
        Fake<ITimeScheduler> scheduler = Fake<ITimeScheduler>.New();
        LegendaryEventProgression progression = Legendary(scheduler.Object, purse.Fake.Object);
        ((Action)scheduler.Calls.Single().Arguments[1]!)();
        // Both resources are emptied, but just the 30 shards move to the hero. The 9 of the
        // currency are dropped.
        Assert.Equal((0, 0, 30), (purse[shards], purse[currency], purse["hero"]));
        // An event without this hero leaves the stored shards alone. Starting one that has the
        // hero turns them back into the common resource, and the store drops to 0 so that they
        // cannot be paid out again.
        progression.HandleLiveEventStarted(Add("other", 7));
        Assert.Equal(30, purse["hero"]);
        progression.HandleLiveEventStarted(liveEvent);
        Assert.Equal((30, 0), (purse[shards], purse["hero"]));
    }

    /// <summary>Not before its time, and not by an offer that has nothing to do with it.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void WhoeverComesUponTheOfferOfAnEventHasEnteredIt(bool isLegend)
    {
        LiveEventProgressionData liveEvent = Add("e", 7, isLegend ? new LegendaryHeroEventDataModule { unlockableHero = new() { heroId = "hero" } } : new SeasonalEventModuleData(),
            new OfferEventModuleData { offer = new() { offerProductId = new("offer") } });
        // Both kinds of progression listen for offers through the same interface, so one test
        // covers the two.
        IOfferUnlockedListener progression = isLegend ? Legendary() : Seasonal();
        (OfferGUID Offer, int Days, bool IsStarted)[] cases = [(new("offer"), -1, false), (new("another"), 1, false), (new("offer"), 1, true)];
        foreach (var (offer, days, isStarted) in cases)
        {
            _now = _start.AddDays(days);
            progression.HandleOnOfferUnlocked(offer, 1);
            Assert.Equal(isStarted, liveEvent.started);
        }
    }
}
