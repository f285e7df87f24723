/*
 * Exercises the progression of a linear hero event: unlocking and scoring battles, paying loot and
 * milestone chests, and spending battle tokens. The constructor builds a
 * LinearHeroEventProgression on a LiveEventsProgression, with fakes for services such as the
 * server, units, loot and quests, and ends with Init. Tests then drive it directly or through Win,
 * which starts a battle and completes it, and check return values along with the calls that the
 * fakes recorded. The clock, the configuration and the saved module are fields, so a test can
 * change them midway and see the progression react.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class LinearHeroEventTests
{
    private static readonly LinearHeroEventEncounterId _first = new("1"), _second = new("2"), _third = new("3");

    private readonly TestLog _log = new();
    /// <summary>
    /// Carries the same id as eventName in _config, which is what ties the saved module to its
    /// configuration.
    /// </summary>
    private readonly LinearHeroEventModuleData _module = new() { liveEventConfigId = new("config") };
    private readonly LiveEventProgressionData _liveEvent;
    private readonly LiveEventsProgression _liveEvents;
    private readonly LinearHeroEventConfigDataDto _config;
    private readonly UserProgressionData _data = new();
    private readonly Fake<IGameEventService> _server = Fake<IGameEventService>.New();
    private readonly Fake<IUnitProgression> _units = Fake<IUnitProgression>.New();
    private readonly Fake<IProductProgression> _products = Fake<IProductProgression>.New();
    private readonly Fake<IBattlePassProgression> _pass = Fake<IBattlePassProgression>.New();
    private readonly Fake<IQuestEventHandler> _quests = Fake<IQuestEventHandler>.New();
    /// <summary>
    /// Win empties this before each battle, so a test sees the loot of one battle at a time.
    /// </summary>
    private readonly List<Loot> _rolled = [];
    /// <summary>
    /// Unlike _rolled this is not reset by Win and adds up over a whole test.
    /// </summary>
    private int _drops;
    private readonly Fake<IBattleReconciliationProgression> _reconciliation = Fake<IBattleReconciliationProgression>.New();
    private readonly LinearHeroEventProgression _event;
    /// <summary>
    /// The fake time source reads this field at each call, so assigning it moves the server clock.
    /// Left alone, time stands still and no token grows back between battles.
    /// </summary>
    private DateTime _now = TimeManager.CurrentClientTimeUtcNoTimeTravel();

    public LinearHeroEventTests()
    {
        // Battles differ in id and percentage alone. Each has two enemies and objectives worth 50
        // + 25 = 75 points, from which the expected power and scores are worked out.
        LinearHeroEventConfigDataDto.BattleDto Battle(LinearHeroEventEncounterId id, int percent) => new()
        {
            battleNr = id, difficultyMultiplier = percent, enemies = ["orc:3", "orc:3"], deployedUnit = "lent:5", Objectives = [new() { Score = 50 }, new() { Score = 25 }],
            loot = new() { Base = ["base"], star1 = "s1", star2 = "s2", star3 = "s3", chanceOf = "laurel_hero%1/4" },
        };
        // _first stands in both tiers; the second entry is logged as an error during setup and
        // dropped. Tokens are capped at 5 and one returns every 3600 seconds.
        _config = new()
        {
            eventName = new("config"), unitId = "hero", maxStamina = 5, staminaRegenerationTime = 3600, staminaRegenerationAmount = 1,
            scorePoints = new() { pointsPerStar = 100, maxPointsForLightningVictory = 300 }, allowedFactions = ["open", "closed"],
            tiers = [new() { battles = [Battle(_first, 150), Battle(_second, 33)] }, new() { battles = [Battle(_third, 100), Battle(_first, 100)] }],
            milestones = [new() { scorePoints = 100, chestId = new("a") }, new() { scorePoints = 250, chestId = new("b") }, new() { scorePoints = 500, chestId = new("c") }],
        };
        _liveEvent = new()
        {
            liveEventId = new("live"), activeTimeSlot = new(_now.AddHours(-2.5), _now.AddDays(1)), visibleUntil = _now.AddDays(2), components = [_module],
        };
        _data.liveEvents.liveEvents.Add(_liveEvent);
        Fake<ITimeSource> time = Fake<ITimeSource>.New().On(nameof(ITimeSource.GetServerTimeUtcAsDateTime), _ => _now);
        _liveEvents = new(_data.liveEvents, Placeholder.Of<IUserProgressionSave>(), time.Object, _server.Object, _log, new() { kalnLiveEventConfigs = [_config] });
        // Both kinds of battle reward come through this one operation and are told apart by the
        // third argument: a list of Loot goes to _rolled, anything else, null included, raises
        // _drops.
        Fake<ILootProgression> loot = Fake<ILootProgression>.New().On(nameof(ILootProgression.ProcessBattleRewardsLocally), arguments =>
        {
            if (arguments[2] is List<Loot> loots) _rolled.AddRange(loots);
            else _drops++;
            return LootResult.Empty();
        });
        // Both own and stranger are listed as unlocked ids, but they belong to different factions,
        // and only the faction open is unlocked. The event's unit, hero, counts as locked until a
        // test overrides GetLockedType.
        _units.On(nameof(IUnitProgression.HasUnitUnlocked), arguments => arguments[0] is "own")
            .On(nameof(IUnitProgression.GetLockedType), arguments => arguments[0] is "own" ? UnitLockedType.Unlocked : UnitLockedType.Locked)
            .On(nameof(IUnitProgression.GetPowerForNpcUnit), _ => 500)
            .On(nameof(IUnitProgression.IsFactionUnlocked), arguments => arguments[0] is "open")
            .On(nameof(IUnitProgression.GetUnlockedUnitIds), _ => new List<string> { "own", "stranger" })
            .On(nameof(IUnitProgression.GetPropertiesForUnit), arguments => new UnitProperties { FactionId = arguments[0] is "own" ? "open" : "other" });
        // One reward per chest, so the Count of a claim tells whether a chest was paid.
        _products.On(nameof(IProductProgression.GetChestLootResult), _ => new LootResult { Rewards = [default] });
        _event = new(
            _liveEvents, BattleServices.Quiet with { Products = _products.Object, Units = _units.Object, Loot = loot.Object, BattlePass = _pass.Object, Reconciliation = _reconciliation.Object },
            MetaServices.Quiet with { Server = _server.Object, Quests = _quests.Object, Random = new RandomGenerator(), Logger = _log, Time = time.Object, State = _data },
            Placeholder.Of<IFeatureUnlocker>());
        _event.Init();
    }

    /// <summary>
    /// Fights one battle to victory, or returns false when StartLocation gives none, as for a
    /// locked encounter or when the tokens are spent. The lineup is own alone, while the result
    /// also lists XP for the borrowed lent.
    /// </summary>
    private bool Win(LinearHeroEventEncounterId id, int stars, int score)
    {
        _rolled.Clear();
        if (_event.StartLocation(id, 0, ["own"], null) is not { } battle) return false;
        // The battle must be registered for reconciliation by the time StartLocation returns.
        // Completing it clears the entry, and so does the repeated completion.
        Assert.Equal(nameof(IBattleReconciliationProgression.StartBattle), _reconciliation.Calls[^1].Operation);
        // It pays once, however often somebody says that it is over.
        for (int i = 0; i < 2; i++)
        {
            _event.CompleteLocation(
                new(battle, Placeholder.Of<IBattleStatisticQuery>(), [], [], new() { ["own"] = 5, ["lent"] = 5 }), id, new InGameLootBattleState(), stars, false, score);
            Assert.Equal(nameof(IBattleReconciliationProgression.ClearReconciliationData), _reconciliation.Calls[^1].Operation);
        }
        return true;
    }

    /// <summary>
    /// The score is 100 per star, plus 75 for objectives, plus up to 300 for a lightning victory
    /// scaled by health. Two stars at half health give 200 + 75 + 150 = 425. Health is clamped to
    /// 0..1, so 1.4 gives 575 and -0.2 gives 275. Without a star nothing counts.
    /// </summary>
    [Theory]
    [InlineData(2, true, 0.5f, 425)]
    [InlineData(2, true, 1.4f, 575)]
    [InlineData(2, true, -0.2f, 275)]
    [InlineData(1, false, 1f, 175)]
    [InlineData(0, true, 1f, 0)]
    public void AFastVictoryIsWorthMoreTheBetterTheHeroesFared(int stars, bool lightning, float health, int expected)
    {
        Assert.Equal(expected, _event.GetLinearHeroEventScoreBreakdown(_first, stars, _config.tiers[0].battles[0].Objectives, lightning, health).TotalScore);
        // Three stars, both objectives and the full lightning bonus: 300 + 75 + 300. The 150
        // percent difficulty of _first does not enter.
        Assert.Equal(675, _event.GetMaxPossibleHighScore(_first));
    }

    [Fact]
    public void EachStarPaysOnceAndOpensTheNextBattle()
    {
        // Refused because _first has not been won yet.
        Assert.False(Win(_second, 3, 10));
        Assert.True(Win(_first, 1, 100));
        Assert.Equal(["base", "s1"], _rolled.Select(loot => loot.Table));
        Assert.False(_event.HasUnlockedTier(1));
        // The first star was paid by the win before, so rising from one to three stars adds s2 and
        // s3, while base comes with each win.
        Assert.True(Win(_first, 3, 675));
        Assert.Equal(["base", "s2", "s3"], _rolled.Select(loot => loot.Table));
        // A weaker win keeps the best stars and high score. The stats of the last battle hold its
        // own 50 beside the best 675.
        Assert.True(Win(_first, 2, 50));
        Assert.Equal((3, 675, LinearHeroEventStatus.Completed), (_event.GetCurrentStars(_first), _event.GetCurrentHighScore(_first), _event.GetTiers()[0].GetEncounters()[0].GetStatus()));
        Assert.Equal((50, 675, 3), (_event.GetLastBattleStats()!.NewScore, _event.GetLastBattleStats()!.CurrentScore, _event.GetLastBattleStats()!.CurrentStars));
        // A single star on the last battle of the first tier is enough to open the second tier.
        Assert.True(Win(_second, 1, 1));
        Assert.True(_event.HasUnlockedTier(1));
        Assert.Equal(_third, _event.GetLatestUnlockedEncounterId());
        // Four wins, each completed twice by Win, must leave four of each effect. The XP listed
        // for lent is not granted.
        Assert.Equal(Enumerable.Repeat("own 5", 4), _units.Calls.Where(call => call.Operation == nameof(IUnitProgression.GrantXpLocally)).Select(call => $"{call.Arguments[0]} {call.Arguments[1]}"));
        Assert.Equal(4, _pass.Calls.Count(call => call.Operation == nameof(IBattlePassProgression.AddScorePointsForVictory)));
        Assert.Equal(4, _quests.Calls.Count(call => call.Operation == nameof(IQuestEventHandler.BattleEnded)));
        foreach (string told in (string[])[nameof(IGameEventService.StartLinearHeroEventLocation), nameof(IGameEventService.CompleteLinearHeroEventLocation)])
            Assert.Equal(4, _server.Calls.Count(call => call.Operation == told));
        Assert.Equal(4, _drops); // What enemies leave comes besides.

        // Tokens that are spent stay so when the server or a newer configuration comes.
        Assert.Equal(1, _event.GetBattleTokenProgression().GetCurrentAmount());
        _event.PostUpdateConfig();
        Assert.True(Win(_third, 1, 1));
        Assert.False(Win(_third, 1, 1));
    }

    [Fact]
    public void TheServerHearsHowABattleCameAbout()
    {
        // The rows build on each other: wins on _first unlock _second and make a retry of _first
        // true to its name. _second has not been fought before, so a retry claimed for it is
        // reported as PreBattle.
        foreach (var (source, id, told) in ((StartBattleSource, LinearHeroEventEncounterId, StartBattleSource)[])
        [
            (StartBattleSource.WhereToFind, _first, StartBattleSource.WhereToFind), (StartBattleSource.PreBattle, _first, StartBattleSource.PreBattle),
            (StartBattleSource.RetryAfterVictory, _first, StartBattleSource.RetryAfterVictory), (StartBattleSource.RetryAfterVictory, _second, StartBattleSource.PreBattle),
        ])
        {
            _event.SetBattleSourceForNextBattle(source);
            Assert.True(Win(id, 1, 1));
            object?[] start = _server.Calls.Last(call => call.Operation == nameof(IGameEventService.StartLinearHeroEventLocation)).Arguments;
            object?[] end = _server.Calls.Last(call => call.Operation == nameof(IGameEventService.CompleteLinearHeroEventLocation)).Arguments;
            // Argument 4 of the start call is the source. Argument 5 of both calls is a flag that
            // is true just for WhereToFind.
            Assert.Equal((told, told == StartBattleSource.WhereToFind, told == StartBattleSource.WhereToFind), (start[4], start[5], end[5]));
        }
    }

    /// <summary>
    /// Failing the same battle twice must save the lineup, grant XP and tell the quests once.
    /// Surrender turns the outcome from Fail into Retreat.
    /// </summary>
    [Theory, InlineData(false, BattleOutcome.Fail), InlineData(true, BattleOutcome.Retreat)]
    public void HeroesLearnFromADefeat(bool isSurrender, BattleOutcome outcome)
    {
        BattleEnd end = new(_event.StartLocation(_first, 0, ["own"], null)!, Placeholder.Of<IBattleStatisticQuery>(), [], [], new() { ["own"] = 5, ["lent"] = 5 });
        for (int i = 0; i < 2; i++)
        {
            _event.FailLocation(end, _first, isSurrender);
            Assert.Equal(nameof(IBattleReconciliationProgression.ClearReconciliationData), _reconciliation.Calls[^1].Operation);
        }
        // The borrowed lent is kept out of both the saved lineup and the XP.
        Assert.Equal(["own"], (string[])_units.Calls.Single(call => call.Operation == nameof(IUnitProgression.SetBattleLineupLocally)).Arguments[1]!);
        Assert.Equal(["own", 5], _units.Calls.Single(call => call.Operation == nameof(IUnitProgression.GrantXpLocally)).Arguments);
        Assert.Equal(outcome, _quests.Calls.Single(call => call.Operation == nameof(IQuestEventHandler.BattleEnded)).Arguments[1]);
    }

    [Fact]
    public void ABattleThatIsThereTwiceIsLeftOut()
    {
        Assert.Contains(_log.Lines, line => line.StartsWith("Error", StringComparison.Ordinal));
        var encounters = _event.GetTiers().SelectMany(tier => tier.GetEncounters()).ToList();
        Assert.Equal([_first, _second, _third], encounters.Select(encounter => encounter.GetEncounterId()));
        // Neighbours are found across tiers: _second ends the first tier and _third begins the
        // second. Both ends of the chain, and an encounter that is not in the configuration, give
        // an empty result.
        Assert.Same(encounters[2], _event.GetNextEncounter(encounters[1]).Value);
        Assert.Same(encounters[1], _event.GetPreviousEncounter(encounters[2]).Value);
        Assert.False(_event.GetPreviousEncounter(encounters[0]).HasValue() || _event.GetNextEncounter(encounters[2]).HasValue());
        Assert.False(_event.GetNextEncounter(new LinearHeroEventEncounterModel(_event, new("9"))).HasValue());
    }

    /// <summary>
    /// Thresholds are 100, 250 and 500. While chest a is unclaimed, 180 shows as level 1 with 0 on
    /// it; once claimed, the remaining 80 appear. At 600 the last level stays full at 250 of 250,
    /// and after the last claim the next chest remains c.
    /// </summary>
    [Theory]
    [InlineData(180, null, true, "a", 1, 0)]
    [InlineData(180, 0, false, "b", 1, 80)]
    [InlineData(60, null, false, "a", 0, 60)]
    [InlineData(600, 1, true, "c", 2, 250)]
    [InlineData(600, 2, false, "c", 2, 250)]
    public void MilestonesLeadToChests(int score, int? claimed, bool claimable, string next, int level, int onLevel)
    {
        _module.SetCurrentHighScoreIfBetter(_first, score);
        _module.highestClaimedMilestone = claimed;
        MilestoneProgress progress = _event.GetMilestoneProgress();
        Assert.Equal((claimable, new ChestId(next), new ChestId("c")), (progress.HasClaimableChest, progress.NextChestToClaim, progress.FinalChestId));
        Assert.Equal((level, onLevel), (progress.CurrentProgression.level, progress.CurrentProgression.progressOnLevel));
        Assert.Equal([100, 150, 250], progress.RatingDeltas);
    }

    [Fact]
    public void BattlesMayGiveShardsOfAHeroWhomThePlayerHas()
    {
        Assert.True(Win(_first, 1, 100));
        Assert.DoesNotContain(_rolled, loot => loot.Source == LootSource.Chance);
        // Replaces the earlier answer, so hero now counts as unlocked. The chance loot then comes
        // even though this win earns no new star.
        _units.On(nameof(IUnitProgression.GetLockedType), _ => UnitLockedType.Unlocked);
        Assert.True(Win(_first, 1, 100));
        Assert.Contains(_rolled, loot => loot.Source == LootSource.Chance);
    }

    [Fact]
    public void AMilestonePaysOnce()
    {
        Assert.DoesNotContain(_event.GetMilestones(), milestone => milestone?.IsClaimed() == true);
        _module.SetCurrentHighScoreIfBetter(_first, 99);
        // 99 is one point short of the first milestone, and a claim that is not due gives an empty
        // list, not an exception.
        Assert.Empty(_event.ClaimMilestone(0));
        _module.SetCurrentHighScoreIfBetter(_first, 100);
        Assert.True(_event.GetMilestones()[0].IsClaimable());
        // 600 reaches all three milestones, yet 2 is refused until 0 and 1 are claimed, and a
        // repeated claim gives nothing.
        _module.SetCurrentHighScoreIfBetter(_first, 600);
        // One after the other, so that none is forfeited.
        Assert.Equal([0, 1, 0, 0, 1, 1, 0, 0], new[] { 2, 0, 0, 2, 1, 2, 2, 0 }.Select(i => _event.ClaimMilestone(i).Count));
        Assert.Equal(3, _products.Calls.Count);
        Assert.Equal(3, _event.GetMilestoneChestTiers().TierIndex);
    }

    /// <summary>
    /// Tokens missed since the start are rounded to whole ones: 2.5 hours give 3, 2.4 give 2. An
    /// hour before the start nothing is sent to the server.
    /// </summary>
    [Theory]
    [InlineData(2.5, 3)]
    [InlineData(2.4, 2)]
    [InlineData(-1, null)]
    public void WhoComesLateGetsTheTokensThatHeMissed(double hours, int? expected)
    {
        _liveEvents.SubscribeToLiveEventChanges(_event);
        _now = _liveEvent.activeTimeSlot.start!.Value.AddHours(hours);
        // The second call must not grant the tokens or tell the server again.
        for (int i = 0; i < 2; i++) _event.StartCurrentLiveEventIfNecessary();
        Assert.Equal(expected is { } amount ? [amount] : [], _server.Calls.Where(call => call.Operation == nameof(IGameEventService.StartLinearHeroEvent)).Select(call => (int)call.Arguments[0]!));
        // The missed tokens come on top of the full 5, so the amount may exceed maxStamina.
        Assert.Equal(5 + (expected ?? 0), _event.GetBattleTokenProgression().GetCurrentAmount());
    }

    [Fact]
    public void WhoFights()
    {
        // Two enemies of 500 times the percentage: 1000 at 150 percent is 1500, at 33 percent 330.
        // An unknown encounter has power 0.
        Assert.Equal([1500, 330, 1000, 0], new[] { _first, _second, _third, new("9") }.Select(_event.GetAccumulatedPowerOfEnemyUnits));
        DeploymentRestrictions restrictions = _event.GetDeploymentRestrictionsOfLatestUnlockedEncounter();
        // The hero id is deployedUnit without its ":5". Of the allowed factions only the unlocked
        // one remains, and it splits the player's units into eligible and ineligible.
        Assert.Equal(("lent", "open", "own", "stranger"), (restrictions.EventHeroId, restrictions.AllowedFactions!.Single(), restrictions.EligibleUnitIds!.Single(), restrictions.IneligibleUnitIds!.Single()));
        // With no allowed faction unlocked, nobody is listed as ineligible.
        _config.allowedFactions = ["closed"];
        Assert.Empty(_event.GetDeploymentRestrictions(_first).IneligibleUnitIds!);
    }

    [Fact]
    public void SpentTokensStaySpentAfterARestart()
    {
        // The threshold is the current time in milliseconds, so no regeneration is due and the
        // saved 2 must come back unchanged, not the full 5.
        _module.stamina = new() { currentAmount = 2, lastUpdatedThreshold = $"{_now.ToMillisSince1970Long()}" };
        _event.PostSyncFromPlayerState();
        Assert.Equal(2, _event.GetBattleTokenProgression().GetCurrentAmount());
    }
}
