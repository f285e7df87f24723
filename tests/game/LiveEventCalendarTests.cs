using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>Live events where there is no server.</summary>
public sealed class LiveEventCalendarTests : IDisposable
{
    private const int Days = 43, DaysInARow = 15, Year = 364, Battles = 20, WithoutMatches = 24;
    private static readonly DateTime _start = new(2026, 12, 28, 12, 0, 0, DateTimeKind.Utc);

    private static readonly LiveEventModuleType[] _single =
    [
        LiveEventModuleType.HeroReleaseEvent, LiveEventModuleType.LinearHeroEvent, LiveEventModuleType.LegendaryHeroEvent, LiveEventModuleType.SeasonalEvent, LiveEventModuleType.CampaignEvent,
        LiveEventModuleType.MowEvent, LiveEventModuleType.SyncPvpEvent, LiveEventModuleType.BattlePassEventModule, LiveEventModuleType.Survival,
    ];

    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-calendar").FullName;
    private readonly GameContent _content = GameContent.Load(Folders.Content);
    private readonly Dictionary<string, HashSet<LiveEventState>> _seen = [];
    private readonly Dictionary<string, int> _paid = [];
    private readonly IBattleStatisticQuery _statistics;
    private LocalPlayer _player = null!;

    /// <summary>Everybody on the other side is dead, among them all whom anybody hunts: machines and fliers, too.</summary>
    public LiveEventCalendarTests()
    {
        var hunted = _content.Server.liveEvents.Values.SelectMany(it => it.modules).SelectMany(it => it.SelectTokens("trackers[*].unitId")).Select(it => $"{it}:5");
        List<string> enemies = [.. hunted.Prepend("skorrNpc1Warrior:5").Prepend("azvarNpc2Screamer:5").SelectMany(it => Enumerable.Repeat(it, 30))];
        _statistics = Answers.Create<IBattleStatisticQuery>((question, _) => question switch
        {
            nameof(IBattleStatisticQuery.GetIdsOfDefeatedUnits) => enemies.ToList(), nameof(IBattleStatisticQuery.GetHumanPlayerScore) => 2500, _ => null,
        });
    }

    private UserProgression P => _player.Progression;

    public void Dispose()
    {
        TimeManager.SetTimeTravel(0, null);
        Directory.Delete(_folder, true);
    }

    /// <summary>Events that are still locked run, too, but no poster leads there.</summary>
    [Fact]
    public void PostersShowOnlyOpenEvents()
    {
        using var world = GameWorld.Open();
        _content.Config.globalValues.synchronousPvpUnlockRequirements = new() { ["PowerLevel"] = 99 };
        Start(WithoutMatches);
        WinFirstBattles();
        MadeUpPlayer.BeginLiveEvent(_player, "duels");
        int closed = CountPosters();
        _content.Config.globalValues.synchronousPvpUnlockRequirements = new() { ["PowerLevel"] = 1 };
        Start(WithoutMatches);
        Assert.Equal(closed + 1, CountPosters());

        int CountPosters() => new PointsOfInterest(P, Placeholder.Of<IViewCommandExecutor>(), _ => true).GetEvents().Count();
    }

    [Fact]
    public void AHuntGoesOnWhenTheGameIsOpenedAgain()
    {
        Start(0);
        WinFirstBattles();
        var id = MadeUpPlayer.BeginLiveEvent(_player, "greatHunt").liveEventId;
        int first = Hunt();
        _player.Keep();
        _player = new(_content, _folder);
        Assert.Equal((true, 2 * first), (first > 0, Hunt()));

        int Hunt()
        {
            _player.EndBattle(1, 3, hasLightningVictory: true, [], _statistics);
            return _player.Data.liveEvents.GetLiveEvent(id)!.GetComponent<HomeScreenEventModuleData>()!.points;
        }
    }

    /// <summary>The event may begin before the player's eyes, while another one is still on show for those who have something to collect.</summary>
    [Fact]
    public void ARankedMatchTakesATokenOfTheEventThatRuns()
    {
        Start(0);
        WinFirstBattles();
        MadeUpPlayer.BeginLiveEvent(_player, "duels", 4.5);
        var id = MadeUpPlayer.BeginLiveEvent(_player, "draft", 0).liveEventId;
        var matches = P.SyncPvpProgression;
        _player.Services.Settle();
        Assert.NotEmpty(matches.GetTierRewards());
        var battle = matches.LoadSyncPvpBattle();
        matches.StartSyncPvpBattle(battle, P.UnitProgression.GetUnlockedUnits()[..5], null, "match", SyncPvpMatchType.Ranked, id, null);
        Assert.Equal(4, matches.GetStaminaProgression()!.GetCurrentAmount());
        var lost = matches.FailSyncPvpBattle(End(battle), "match", id, SyncPvpMatchType.Ranked, 4, false);
        _player.Services.Settle();
        // The page has promised as much for a defeat in which all but one point was won.
        Assert.Equal(matches.GetMaxPossiblePointsForDefeat(), lost.Result.Data!.currentScore - lost.Result.Data.previousScore);
        // Whoever pays to play it again can win back all that it has kept from him, as the page says.
        int missed = matches.GetCurrentRedemptionPoolAmount();
        Assert.Equal((8, 8), (missed, matches.GetMaxPossiblePointsForRedemption(UnitRarity.Common)));
        battle = matches.LoadSyncPvpBattle();
        matches.StartSyncPvpBattle(battle, P.UnitProgression.GetUnlockedUnits()[..5], null, "again", SyncPvpMatchType.Redemption, id, null);
        var again = matches.CompleteSyncPvpBattle(End(battle), "again", id, SyncPvpMatchType.Redemption);
        _player.Services.Settle();
        Assert.Equal((missed, 0), (again.Result.Data!.currentScore - again.Result.Data.previousScore, matches.GetCurrentRedemptionPoolAmount()));
        matches.StartCurrentLiveEventIfNecessary();
        Assert.Equal(4, matches.GetStaminaProgression()!.GetCurrentAmount());
        _player.Keep();
        _player = new(_content, _folder);
        matches = P.SyncPvpProgression;
        Assert.Equal(4, matches.GetStaminaProgression()!.GetCurrentAmount());
        // In a war of factions a victory brings more to those who have most of its heroes.
        List<IUnitModel> heroes = P.UnitProgression.GetUnlockedUnits()[..5];
        foreach (var config in _content.Config.liveEvents!.kalnLiveEventConfigs!.OfType<SyncPvpEventConfigDataDto>())
            (config.factionWar, config.factionWarData) = (true, new() { extraPointsForPartiallyOwnedFaction = 7, factions = [new() { factionId = "f", units = [.. heroes[..SyncPvpProgression.OWNED_UNITS_IN_FACTION_FOR_PARTIAL_BONUS].Select(hero => hero.Id), "stranger"] }] });
        battle = matches.LoadSyncPvpBattle();
        matches.StartSyncPvpBattle(battle, heroes, null, "next", SyncPvpMatchType.Ranked, id, null);
        var won = matches.CompleteSyncPvpBattle(End(battle), "next", id, SyncPvpMatchType.Ranked);
        _player.Services.Settle();
        Assert.Equal(matches.GetMaxPossiblePointsForWin(UnitRarity.Common) + 7, won.Result.Data!.currentScore - won.Result.Data.previousScore);
        // The table shows it at once.
        var table = matches.GetLeaderboardAsync();
        _player.Services.Settle();
        var rows = table.Result.Data!.localPlayers;
        Assert.Equal(won.Result.Data.currentScore, Assert.Single(rows, row => row.isPlayer).rating);
        Assert.Equal(rows.OrderByDescending(row => row.rating).Select(row => row.userId), rows.Select(row => row.userId));
        Assert.Equal(Enumerable.Range(rows[0].position, rows.Count), rows.Select(row => row.position));
    }

    /// <summary>In the second week each payout brings more. The last days count also for whoever comes back when the event is gone.</summary>
    [Theory, InlineData(0, 0.9, 0, 0), InlineData(1_000_000, 0.9, 4, 4), InlineData(1_000_000, 7.9, 4, 8), InlineData(1_000_000, 11.9, 2, 4)]
    public void ATableThatPaysEachDayDoesSoOnceForWhoeverHasPoints(int points, double daysAgo, int paid, int rewards)
    {
        Start(0);
        WinFirstBattles();
        string table = MadeUpPlayer.BeginLiveEvent(_player, "heroRelease", daysAgo).GetLeaderboardId()!;
        P.leaderboardProgression.RequestLeaderboardState(table);
        _player.Services.Settle();
        P.leaderboardProgression.AddScorePointsLocally(table, points);
        _player.Keep();
        foreach (int day in (int[])[0, 1, 1, 4])
        {
            Start(day);
            _player.Update();
            _player.Services.Settle();
            _player.Keep();
        }
        var letters = P.InboxProgression.GetInboxItems().OfType<HreDailyRewardInboxItem>().ToList();
        Assert.Equal((paid, rewards, paid), (letters.Count, letters.Sum(letter => letter.rewards!.Count), letters.DistinctBy(letter => letter.GetDateTime()).Count()));
    }

    /// <summary>What was saved grew by each event that had been there.</summary>
    [Fact]
    public void WhoNeverClosesTheGameKeepsNoOldEvents()
    {
        Start(0);
        WinFirstBattles();
        HashSet<string?> seen = [];
        for (int day = 1; day <= 30; day++)
        {
            _player.Data.debug.SetTimeTravel((long)(_start.AddDays(day) - TimeManager.CurrentClientTimeUtcNoTimeTravel()).TotalSeconds, null);
            for (int i = 0; i < 5; i++) _player.Update();
            _player.Services.Settle();
            seen.UnionWith(_player.Data.liveEvents.liveEvents.Select(it => it.liveEventId.GetStringValue()));
        }
        Assert.True(seen.Count > 10);
        Assert.DoesNotContain(_player.Data.liveEvents.liveEvents, it => it.visibleUntil < _start.AddDays(28));
    }

    /// <summary>On the same page, and without a restart.</summary>
    [Fact]
    public void TheNextPassComesAsSoonAsThatOfBeginnersIsFinished()
    {
        Start(0);
        WinFirstBattles();
        Assert.True(P.BattlePassProgression.TryGetModelOfCurrentlyVisibleEvent(out var starter));
        starter.FinishBattlePassManually(null);
        IBattlePassModel? next = null;
        Beside.Wait(() => P.BattlePassProgression.TryGetModelOfCurrentlyVisibleEvent(out next), _player.Update);
        Assert.NotNull(next);
        Assert.NotEqual(starter.GetLiveEventId(), next.GetLiveEventId());
    }

    [Fact]
    public void TheChestOfATierPaysOnceHoweverOftenTheWayIsGone()
    {
        Start(0);
        WinFirstBattles();
        Play("machines", "machines", MadeUpPlayer.BeginLiveEvent(_player, "machines"));
        P.MachinesOfWarEventProgression.StartRun(0, result => Assert.Equal(MowEventActionResult.Success, result));
        _player.Services.Settle();
        Assert.True(P.MachinesOfWarEventProgression.GetFinalBattleChestV2(0)!.BattleChest.Collected);
    }

    /// <summary>The lane was paid for, and then the player was away for weeks.</summary>
    [Fact]
    public void WhatWasEarnedInAPassAndNeverCollectedComesToTheInboxOnce()
    {
        Start(0);
        WinFirstBattles();
        var pass = MadeUpPlayer.BeginLiveEvent(_player, "battlePass");
        pass.GetComponent<BattlePassEventModuleData>()!.points = 270;
        P.BattlePassProgression.UnlockPremiumLocally(pass.liveEventId);
        // Each with 20 points, which lift it to a level more.
        foreach (var quest in pass.GetComponent<QuestsEventModuleData>()!.GetQuests().FindAll(it => it.name == new QuestName("passDamage") || it.name == new QuestName("passMany"))) quest.tasks.ForEach(task => task.MarkCompleted());
        P.TieredProgressRewardsProgression.Claim(pass.GetComponent<TieredProgressRewardsEventModuleData>()!.uuid, 0, _ => { });
        _player.Services.Settle();
        _player.Keep();

        Start(Days);
        _player.Services.Settle();
        var letter = GetLetters().Single();
        var rewards = letter.GetConvertedRewards();
        Assert.Equal((90, 2300), (AmountOf("gems"), AmountOf("gold")));
        var gems = P.resourceProgression.GetResourceAmount(ResourceType.gems);
        var given = P.InboxProgression.ClaimInboxItem(letter.id)!;
        Assert.Equal(gems + 90, P.resourceProgression.GetResourceAmount(ResourceType.gems));
        // Upgrades, books and tokens are drawn.
        Assert.DoesNotContain(given, it => it.Reward!.IsDropTable());
        Assert.Equal(AmountOf("upg"), given.Where(it => it.Reward!.Type == RewardType.Upgrade).Sum(it => it.Reward!.Amount));
        P.InboxProgression.DeleteInboxItem(letter.id);
        _player.Services.Settle();
        _player.Keep();

        Start(Days + 1);
        _player.Services.Settle();
        Assert.Empty(GetLetters());

        int AmountOf(string id) => rewards.Single(it => it.Id == id).Amount;
        IEnumerable<RewardedInfoUserInboxItem> GetLetters() => P.InboxProgression.GetInboxItems().OfType<RewardedInfoUserInboxItem>().Where(it => it.titleKey == "Letters/left_title");
    }

    /// <summary>Shards of a legend wait for its hero, and its coins would have been lost anyway. A place in the ranking has its chest as well.</summary>
    [Theory, InlineData("legendary", 60, "skorrOverlord 15"), InlineData("heroRelease", 160, "hreShards 15, gold 1800, xpBook 2"), InlineData("linearHero", 160, "gold 300, upg 3, xpBook 1, token 2, item 1, forge 1"), InlineData("duels", 20, "gold 1300, gems 20, xpBook 2"), InlineData("ruleDovoz", 30, "gold 400"), InlineData("welcomeBack", 0, "gems 50, raidTicket 10, gold 1000, upg 5"), InlineData("welcomeBack", 1, "summoningToken 3, gold 1000, upg 5")]
    public void WhatAnEventOpenedAndNobodyCollectedComesToTheInbox(string name, int points, string expected)
    {
        Start(0);
        WinFirstBattles();
        var liveEvent = MadeUpPlayer.BeginLiveEvent(_player, name, daysAgo: name == "heroRelease" ? 8 : 1);
        if (liveEvent.GetComponent<LegendaryHeroEventDataModule>() is { } legend) legend.progress.points = points;
        else if (liveEvent.GetComponent<LinearHeroEventModuleData>() is { } road) road.SetCurrentHighScoreIfBetter(new("1"), points);
        else if (liveEvent.GetComponent<SyncPvpEventModuleData>() is { } matches) matches.points = points;
        else if (liveEvent.GetComponent<HomeScreenEventModuleData>() is { } home) home.points = points;
        else if (name == "welcomeBack")
        {
            if (points > 0) P.WelcomeBackProgression.ClaimStartRewards();
            foreach (var quest in liveEvent.GetComponent<QuestsEventModuleData>()!.GetQuests()) quest.tasks.ForEach(task => task.MarkCompleted());
        }
        else P.HeroReleaseEventProgression.AddScorePoints(points, GameMode.Campaign, points, points, 0, Rarity.Common);
        _player.Services.Settle();
        _player.Keep();

        Start(Days);
        _player.Services.Settle();
        var letter = P.InboxProgression.GetInboxItems().OfType<RewardedInfoUserInboxItem>().Single(it => it.titleKey == "Letters/left_title");
        Assert.Equal(expected, string.Join(", ", letter.rewards!.Select(it => $"{it.id} {it.amount}")));
        // It comes from the event, so that nobody has to guess which one it was.
        if (name is "duels" or "ruleDovoz" or "welcomeBack") Assert.Equal(name == "ruleDovoz" ? "HomeScreenEvents/HomeScreenEvent_ruleDovoz_Name" : $"LiveEvents/{name}_title", letter.senderKey);
        Assert.NotEmpty(P.InboxProgression.ClaimInboxItem(letter.id)!);
        if (name == "legendary") Assert.Equal(15, P.resourceProgression.GetResourceAmount(ResourceCategory.LegendaryEventShardsInternal, "skorrOverlord"));
    }

    [Theory, InlineData(47, 17), InlineData(30, 0)]
    public void PointsThatLedToNoRewardAreTradedWhenAnEventAtHomeIsOver(int points, int left)
    {
        Start(0);
        WinFirstBattles();
        MadeUpPlayer.BeginLiveEvent(_player, "siege").GetComponent<HomeScreenEventModuleData>()!.points = points;
        _player.Services.Settle();
        _player.Keep();

        Start(Days);
        _player.Services.Settle();
        var letters = P.InboxProgression.GetInboxItems().OfType<HomeScreenEventEndConversionInboxItem>().Where(it => it.theme == "siege").ToList();
        Assert.Equal(left == 0 ? [] : [(left, ResourceType.gold, 10 * left)], letters.ConvertAll(it => (it.leftOverPoints, it.tradeInResourceCurrency, it.rewards!.Single().amount)));
        Assert.All(letters, it => Assert.Equal(10 * left, P.InboxProgression.ClaimInboxItem(it.id)!.Single().Reward!.Amount));
    }

    [Theory, InlineData("SeasonalEvent", "theme", 8), InlineData("LegendaryHeroEvent", "unlockableHero.heroId", 4)]
    public void NoSeasonOrLegendComesTwiceInAYear(string type, string knownBy, int least)
    {
        var runs = (
            from family in _content.Server.liveEvents.Values
            from module in family.modules
            where (string?)module["type"] == type
            from day in Enumerable.Range(0, Year)
            where day % family.everyDays == family.firstDay % family.everyDays
            select (string?)module.SelectToken(knownBy)).ToList();
        Assert.Equal(runs.Distinct(), runs);
        Assert.InRange(runs.Count, least, Year);
    }

    /// <summary>Somebody who plays all that there is in a year: two weeks day by day, and then on as few days as show each event. What comes in the place of another is only played.</summary>
    [Fact, Trait("Category", "Slow")]
    public void EachEventIsAnnouncedPlayedAndPaidAndEnds()
    {
        int[] days = [.. Enumerable.Range(0, DaysInARow).Union(GetDaysThatShowAll()).Order()];
        HashSet<string?> told = [];
        Start(0);
        WinFirstBattles();
        foreach (int day in days)
        {
            Start(day);
            var visible = P.LiveEventsProgression.FilterByCurrentlyVisibleLiveEvents(_player.Data.liveEvents.liveEvents);
            // Each screen shows one event of its kind.
            Assert.DoesNotContain(visible.SelectMany(it => it.components!).Select(it => it.type).Where(_single.Contains).GroupBy(it => it), it => it.Count() > 1);
            foreach (var liveEvent in visible)
            {
                string name = liveEvent.liveEventId.GetStringValue()!.Split('_')[0];
                var state = liveEvent.GetState(P.TimeSource);
                (_seen.TryGetValue(name, out var states) ? states : _seen[name] = []).Add(state);
                if (state == LiveEventState.Active) Play(name, KindOf(name), liveEvent);
                if (state != LiveEventState.Teaser) Collect(name, liveEvent);
                // The pass of all others begins when that of beginners was finished.
                if (name == "battlePassStarter") P.BattlePassProgression.FinishBattlePassManually(liveEvent.liveEventId, null);
            }
            foreach (var letter in P.InboxProgression.GetInboxItems().FindAll(it => it is HreDailyRewardInboxItem or SeasonalEventDailyRewardInboxItem))
            {
                Paid("daily", P.InboxProgression.ClaimInboxItem(letter.id)?.Cast<object?>());
            }
            _player.Services.Settle();
            _player.Keep();
            // Letters tell how far the player came.
            foreach (var letter in P.InboxProgression.GetInboxItems())
            {
                if (letter is LinearHeroEventEndInfoInboxItem { amount: > 0 and <= 800 } road) told.Add(road.unitId);
                if (letter is LinearHeroEventBonusOfferInboxItem { rewards: [{ amount: > 10 } shards] }) told.Add(shards.id + " bundle");
                if (letter is LegendaryEventEndInfoInboxItem { points: > 0 and <= 10000 } legend) told.Add(legend.unitId);
            }
        }
        Assert.Superset(new HashSet<string?> { "vethruRancivor", "vethruRancivor bundle", "skorrOverlord" }, told);
        foreach (var (name, family) in _content.Server.liveEvents.Where(it => it.Value.firstDay != null))
            Assert.True(_seen.TryGetValue(name, out var states) && states.IsSupersetOf(GetStatesToSee(family)), $"{name} was seen {string.Join(", ", states ?? [])}");

        // Who was away for long is welcomed back.
        Start(days[^1] + 15);
        Assert.True(P.WelcomeBackProgression.ReadyToStart());
        Paid("welcomeBack", P.WelcomeBackProgression.GetStartingRewards());
        P.WelcomeBackProgression.ClaimStartRewards();
        Assert.Empty(_content.Server.liveEvents.Keys.Except(_paid.Keys).Except(["loyalty", "portalBoost"]));
        Assert.Empty(_content.Server.liveEvents.Where(it => it.Value is { leaderboard: not null, insteadOf: null }).Select(it => $"{it.Key} table").Except(_paid.Keys));
        Assert.Empty(_paid.Where(it => it.Value == 0).Select(it => it.Key));
    }

    private static List<LiveEventState> GetStatesToSee(LiveEventFamilyDto family) => family.insteadOf != null ? [LiveEventState.Active] :
    [
        .. family.announcedDays > 0 ? [LiveEventState.Teaser] : Array.Empty<LiveEventState>(), LiveEventState.Active,
        .. family.days != null && family.daysToCollect > 0 ? [LiveEventState.Grace] : Array.Empty<LiveEventState>(),
    ];

    /// <summary>The day on which most is new comes first, until nothing is.</summary>
    private List<int> GetDaysThatShowAll()
    {
        int passed = (int)(_start - new DateTime(2024, 1, 1, 0, 0, 0, DateTimeKind.Utc)).TotalDays;
        var all = _content.Server.liveEvents.Where(it => it.Value is { firstDay: not null, days: not null }).ToList();
        var shown = Enumerable.Range(0, Year + 1)
            .ToDictionary(day => day,
                day => all.Select(it => (it.Key, State: GetState(it.Value, day + passed))).Where(it => it.State is { } state && GetStatesToSee(_content.Server.liveEvents[it.Key]).Contains(state)).ToHashSet());
        List<int> days = [];
        while (shown.MaxBy(it => it.Value.Count) is { Value.Count: > 0 } best)
        {
            days.Add(best.Key);
            var seen = best.Value.ToList();
            foreach (var rest in shown.Values) rest.ExceptWith(seen);
        }
        // A table pays for a place, and who was not there while the event ran has none.
        foreach (var (_, family) in all.Where(it => it.Value.leaderboard != null && it.Value.daysToCollect > 0))
        {
            var ends = days.FindAll(day => GetState(family, day + passed) == LiveEventState.Grace);
            if (ends.Count > 0 && !ends.Exists(end => days.Exists(day => day < end && day >= end - family.days && GetState(family, day + passed) == LiveEventState.Active))) days.Add(ends[0] - family.daysToCollect);
        }
        return days;

        static LiveEventState? GetState(LiveEventFamilyDto family, int day)
        {
            int since = day - family.firstDay!.Value + family.announcedDays;
            if (since < 0) return null;
            if (family.everyDays > 0) since %= family.everyDays;
            since -= family.announcedDays;
            return since < 0 ? LiveEventState.Teaser : since < family.days ? LiveEventState.Active : since < family.days + family.daysToCollect ? LiveEventState.Grace : null;
        }
    }

    /// <summary>The first six weeks as somebody sees them: what is announced, runs or is over has its place on the battle tab or at home, and a tap leads there.</summary>
    [Fact, Trait("Category", "Slow")]
    public void EachEventHasItsPlaceOnTheScreensFromItsAnnouncementToItsEnd()
    {
        using var world = GameWorld.Open();
        _content.Config.globalValues.synchronousPvpUnlockRequirements = new() { ["PowerLevel"] = 1 };
        Start(0);
        WinFirstBattles();
        Dictionary<string, SortedSet<LiveEventState>> seen = [];
        for (int day = 0; day < Days; day++)
        {
            Start(day);
            var menus = new MadeUpWorld(_player, _content).Menus;
            menus.navigation.ToGameModes();
            Look();
            foreach (var button in SceneObject.FindAll<ALiveEventGameModeButton>().Where(it => it.ActiveAndEnabled && it.Transform.Parent!.Parent!.SceneObject.ActiveInHierarchy).ToList())
            {
                string[] terms = [.. button.GetInChildren<Localize>().Select(it => it.Term ?? "")];
                var state = terms.Contains("UI/MoWEvent_GameModeButton_event_time_countdown") ? LiveEventState.Teaser : terms.Contains("UI/LiveEvent_IsOver") || terms.Contains("UI/SyncPvp_EndOfTournament3") || terms.Contains("UI/SyncPvp_GameModeButton_Over") ? LiveEventState.Grace : LiveEventState.Active;
                See(button.GetType().Name, state);
                if (terms.Contains("UI/GameModes_FromPowerLevel")) continue;
                button.HandleOnClicked();
                Look();
                // What is only announced cannot be entered yet.
                Assert.Equal(state == LiveEventState.Teaser, menus.navigation.GetCurrentScreen() == ScreenType.BattleGameModes);
                menus.navigation.ToGameModes();
                Look();
            }
            menus.viewCommandExecutor.ToHome(false);
            Look();
            foreach (var widget in SceneObject.FindAll<HomeScreenEventWidget>().Where(it => it.ActiveAndEnabled))
                See(nameof(HomeScreenEventWidget), widget.GetInChildren<Localize>().Any(it => it.Term == "HomeScreenEvents/HomeScreenEvent_Teaser") ? LiveEventState.Teaser : LiveEventState.Active);
            foreach (var screen in SceneObject.FindAll<KalnClient.Screen>()) EngineObject.DestroyNow(screen.SceneObject);
            _player.Keep();
        }
        LiveEventState[] whole = [LiveEventState.Teaser, LiveEventState.Active, LiveEventState.Grace];
        Assert.Equal(whole, seen[nameof(HeroReleaseEventGameModeButton)]);
        Assert.Equal(whole, seen[nameof(GameModeSyncPvpEventSection)]);
        Assert.Equal([LiveEventState.Teaser, LiveEventState.Active], seen[nameof(HomeScreenEventWidget)]);

        void See(string name, LiveEventState state) => (seen.TryGetValue(name, out var states) ? states : seen[name] = []).Add(state);

        void Look()
        {
            for (int i = 0; i < 5; i++) world.Step(1 / 30f);
        }
    }

    private void WinFirstBattles()
    {
        for (int i = 1; i <= Battles; i++)
        {
            _player.EndBattle(i, 3, true, P.UnitProgression.GetUnlockedUnitIds().Take(5).ToDictionary(hero => hero, _ => 100), _statistics);
            MadeUpPlayer.GoOn(_player);
        }
    }

    private void Start(int day)
    {
        _player = new(_content, _folder);
        _player.Data.debug.SetTimeTravel((long)(_start.AddDays(day) - TimeManager.CurrentClientTimeUtcNoTimeTravel()).TotalSeconds, null);
        _player.Keep();
        _player = new(_content, _folder);
        P.staminaProgression.Add(100);
        P.resourceProgression.SetResourceLocally(ResourceType.gems, 1000);
        P.resourceProgression.SetResourceLocally(ResourceType.raidTicket, 10);
    }

    private void Paid(string name, IEnumerable<object?>? rewards) => _paid[name] = _paid.GetValueOrDefault(name) + (rewards?.Count() ?? 0);

    private BattleEnd End(TempBattleData battle) => new(battle, _statistics, [], [], []);

    /// <summary>What comes in the place of another event is played as that one.</summary>
    private string KindOf(string name) => _content.Server.liveEvents[name] is { insteadOf: { } usual, firstDay: not null } ? usual : name;

    private void Play(string name, string kind, LiveEventProgressionData liveEvent)
    {
        var heroes = P.UnitProgression.GetStrongestPlayerUnits(5);
        TempBattleData battle = new();
        battle.GenerateNewBattleId();
        // A rule gives nothing, but it holds.
        if (liveEvent.GetComponent<ModifierEventModuleData>()?.modifiers is { } rules)
            Paid(name, rules.OfType<ModifierConfig_BattleEnvironmentAbility>().Where(rule => GetRules().Exists(ability => ability.ConfigId.ToString() == rule.abilityId)));
        switch (kind)
        {
            case "battlePassStarter": liveEvent.GetComponent<BattlePassEventModuleData>()!.points = 250; break;
            case "battlePass" or "heroRelease" or "greatHunt":
                _player.EndBattle(Battles, 3, true, [], _statistics);
                break;
            case "siege":
                // It is not played every day, but then at length.
                for (int i = 0; i < 6; i++) P.campaignProgressions.GetFunnelCampaign().RaidLocation(5);
                break;
            case "doubleGold":
                int before = P.resourceProgression.GetResourceAmount(ResourceType.gold);
                var loot = _player.EndBattle(Battles, 3, false, [], _statistics);
                int gained = P.resourceProgression.GetResourceAmount(ResourceType.gold) - before;
                if (gained > int.Parse(_content.Config.battles.campaigns[CampaignType.Standard][0].battles[Battles - 1].loot!.Base!.Find(it => it.StartsWith("gold:"))![5..])) Paid(name, loot.Rewards.Cast<object?>());
                break;
            case "linearHero":
                var road = P.LinearHeroEventProgression;
                road.StartCurrentLiveEventIfNecessary();
                var place = road.GetLatestUnlockedEncounterId();
                if (road.StartLocation(place, 0, heroes, null) is not { } walked) break;
                Paid(name, road.CompleteLocation(End(walked), place, new InGameLootBattleState(), 3, true, 200).Rewards.Cast<object?>());
                for (int i = 0; i < road.GetMilestones().Count; i++) Paid(name, road.ClaimMilestone(i).Cast<object?>());
                break;
            case "legendary":
                var legend = P.LegendaryEventProgression;
                legend.StartCurrentLiveEventIfNecessary();
                int lane = 1 + (int)liveEvent.GetTimePassed(P.TimeSource).TotalDays % 3;
                var encounter = legend.GetEncountersForLane(lane).FindLast(it => legend.HasUnlockedEncounter(lane, it.BattleNr))!;
                legend.LoadBattle(lane, 0, encounter.BattleNr, result => battle = ((StartBattleSuccessResult)result).Data);
                legend.StartLegendaryEventBattle(battle, heroes, lane, 0, encounter.BattleNr);
                legend.CompleteLocation(End(battle), encounter, BattleOutcome.Win, 9, encounter.GetBattleConfig().Objectives!, lane, 0, encounter.BattleNr, null);
                break;
            case "campaignEvent":
                var campaign = P.CampaignEventProgression;
                if (!campaign.HasSelectedCampaign()) campaign.SelectCampaignEvent(campaign.GetSelectableCampaigns()[0], null);
                _player.Services.Settle();
                var open = campaign.GetBattles(CampaignEventDifficultyMode.Standard, null).Values.Last(it => it.State.IsUnlocked).Config.Location;
                battle.SetHeroes(heroes, P.UnitProgression);
                bool? started = null;
                campaign.StartBattle(open, battle, it => started = it);
                _player.Services.Settle();
                Assert.True(started);
                Paid(name, campaign.CompleteBattle(End(battle), open, 3, true, false, 0, liveEvent.liveEventId, 3, 100).LootResult.Rewards.Cast<object?>());
                break;
            case "season":
                P.SeasonalEventProgression.StartCurrentLiveEventIfNecessary();
                var survival = P.LiveEventsSurvivalModuleProgression;
                battle.SetHeroes(heroes, P.UnitProgression);
                survival.StartBattle(liveEvent.liveEventId, battle, it => started = it);
                _player.Services.Settle();
                Paid(name, survival.CompleteBattle(End(battle), BattleOutcome.Win, false, liveEvent.liveEventId, survival.GetCurrentBattleSet(liveEvent.liveEventId)!, [0, 1, 2, 3, 4], null, null, null,
                    null).Rewards.Cast<object?>());
                break;
            case "duels" or "rivals" or "swarms":
                var duels = P.SyncPvpProgression;
                duels.StartCurrentLiveEventIfNecessary();
                battle = duels.LoadSyncPvpBattle();
                duels.StartSyncPvpBattle(battle, P.UnitProgression.GetUnlockedUnits()[..5], null, $"{battle.BattleId}", SyncPvpMatchType.Ranked, liveEvent.liveEventId, null);
                var rated = duels.CompleteSyncPvpBattle(End(battle), $"{battle.BattleId}", liveEvent.liveEventId, SyncPvpMatchType.Ranked);
                _player.Services.Settle();
                Assert.True(rated.Result.Data!.currentScore > rated.Result.Data.previousScore);
                Assert.Equal(4, duels.GetStaminaProgression()!.GetCurrentAmount());
                break;
            case "machines":
                var machines = P.MachinesOfWarEventProgression;
                if (machines.GetChosenUnit() == null) machines.SelectUnit(machines.GetSelectableUnits()[0].unitId!, result => Assert.Equal(MowEventActionResult.Success, result));
                _player.Services.Settle();
                machines.StartRun(0, result => Assert.Equal(MowEventActionResult.Success, result));
                _player.Services.Settle();
                while (machines.GetAllMapNodes(0).Find(it => machines.GetNodeState(it.NodeIndex) == MachineOfWarMapNodeState.Available) is { } node) Walk(machines, node, liveEvent);
                Assert.Equal(RunStatus.BattlesCompleted, machines.IsRunOver());
                machines.EndRun();
                // The chest at its end lets all that follows bring more.
                Assert.Equal(1, machines.GetResourceBonusAmount(null, machines.GetChosenUnit(), LootSource.MachinesOfWar));
                break;
            case "specialPortal":
                P.resourceProgression.AddResourceLocally(ResourceType.specialSummoningToken, 1);
                P.productsProgression.SummonFromPortalIfAffordable("eventPortal1", liveEvent.liveEventId, false, result => Paid(name, (result as LocalSummoningPortalResult)?.Rewards.ResultAfterHeroUnlockConversion));
                break;
        }
    }

    /// <summary>Those of a campaign's battle on that day.</summary>
    private List<EnvironmentAbilityConfiguration> GetRules()
    {
        EnvironmentAbilities abilities = new();
        P.ModifierProgression.GetActiveModifiers<Modifier_BattleEnvironmentAbility>(new Filter_GameMode(GameMode.Campaign)).Apply(abilities);
        return abilities.Abilities;
    }

    private void Walk(IMachinesOfWarEventProgression machines, MachineOfWarMapNode node, LiveEventProgressionData liveEvent)
    {
        var heroes = machines.GetAvailableUnits(0, null).FindAll(unit => unit.RemainingHealth > 0);
        switch (node.MapNodeType)
        {
            case MapNodeType.chest:
                Paid("machines", machines.ClaimTieredChestV2(node.NodeIndex)!.Rewards.Cast<object?>());
                break;
            case MapNodeType.incursionEnhancement when machines.GetEnhancementConfig(0, node.NodeIndex)!.Type == MachineOfWarEventEnhancementType.Heal:
                Assert.NotEmpty(machines.ApplyHealEnhancement([heroes[0].UnitModel.Id], 0, node.NodeIndex));
                break;
            case MapNodeType.incursionEnhancement:
                machines.ApplyGenericEnhancement([heroes[0].UnitModel.Id], 0, node.NodeIndex);
                break;
            default:
                TempBattleData battle = new();
                battle.GenerateNewBattleId();
                battle.SetHeroes([.. heroes.Take(5).Select(unit => unit.UnitModel)]);
                machines.StartBattle(node.NodeIndex, battle);
                Paid("machines", machines.CompleteBattle(End(battle), BattleOutcome.Win, false, liveEvent.liveEventId, node.NodeIndex, 0, 3, true).Rewards.Cast<object?>());
                break;
        }
        Assert.Equal(MachineOfWarMapNodeState.Completed, machines.GetNodeState(node.NodeIndex));
    }

    private void Collect(string name, LiveEventProgressionData liveEvent)
    {
        foreach (var quest in P.questProgression.GetLiveEventQuestModels(liveEvent.liveEventId).Where(quest => quest.IsClaimable())) Paid(name, P.questProgression.ClaimQuest(quest.Id)?.Rewards.Cast<object?>());
        foreach (var track in liveEvent.GetAllComponents<TieredProgressRewardsEventModuleData>())
        {
            // The lanes of a pass may be locked.
            if (liveEvent.GetComponent<BattlePassEventModuleData>()?.progressRewardsDetails?.Exists(lane => lane.moduleUUID == track.uuid && lane.locked) == true) continue;
            foreach (int index in P.TieredProgressRewardsProgression.GetClaimableRewards(track.uuid))
                P.TieredProgressRewardsProgression.Claim(track.uuid, index, result => Paid(name, Assert.IsType<OfflineTieredProgressRewardResult>(result).Rewards.Cast<object?>()));
        }
        if (KindOf(name) == "heroRelease")
            while (P.HeroReleaseEventProgression.CanClaimScorePointReward()) Paid(name, P.HeroReleaseEventProgression.ClaimScorePointReward().Rewards.Cast<object?>());
        if (liveEvent.GetComponent<OfferEventModuleData>()?.offer is { } offer && !name.StartsWith("battlePass")) Paid(name, P.productsProgression.PurchaseOfferProduct(offer.offerProductId, false));
        if (_content.Server.liveEvents[name].leaderboard == null) return;
        string table = liveEvent.GetLeaderboardId()!;
        foreach (var reward in P.leaderboardProgression.GetUnclaimedRewards(table)) Paid($"{name} table", P.leaderboardProgression.ClaimLeaderboardReward(table, reward.rewardScheduleId!).Rewards.Cast<object?>());
    }
}
