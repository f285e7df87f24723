/*
 * Checks the live event calendar in three ways: by arithmetic on the configured families, by
 * playing through chosen days of a year, and by looking at the screens day after day. The long
 * play-through takes its days from GetDaysThatShowAll, starts the player on each in rising order,
 * plays and collects what is visible, and gathers states in _seen and payments in _paid. Its
 * closing assertions compare both with the configuration, using GetStatesToSee for what each
 * family owes. The screen test keeps its own record of states, read from the texts on buttons and
 * widgets.
 */
using Engine;
using Kaln.Tests;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Shipped.Tests;

/// <summary>The calendar of live events, where there is no server.</summary>
public sealed class LiveEventTests : LiveEventPlayer
{
    /// <summary>
    /// Year is 52 weeks of 7 days, so a day keeps its weekday from one year to the next. Days
    /// covers six weeks and the day after.
    /// </summary>
    private const int Days = 43, DaysInARow = 15, Year = 364;

    private static readonly LiveEventModuleType[] _single =
    [
        LiveEventModuleType.HeroReleaseEvent, LiveEventModuleType.LinearHeroEvent, LiveEventModuleType.LegendaryHeroEvent, LiveEventModuleType.SeasonalEvent, LiveEventModuleType.CampaignEvent,
        LiveEventModuleType.MowEvent, LiveEventModuleType.SyncPvpEvent, LiveEventModuleType.BattlePassEventModule, LiveEventModuleType.Survival,
    ];

    private readonly Dictionary<string, HashSet<LiveEventState>> _seen = [];

    /// <summary>The calendar repeats after 52 weeks, and no sooner: each week has something of its own, and no season, legend, road or new hero comes twice.</summary>
    [Fact]
    public void AYearHasSomethingNewEveryWeek()
    {
        var rare = _content.Server.liveEvents.Where(it => it.Value is { firstDay: not null, everyDays: > 28 }).ToList();
        // An interval that did not divide 364 would shift the family's runs from year to year, and
        // the calendar would not repeat.
        Assert.All(rare, it => Assert.Equal(0, Year % it.Value.everyDays));
        // Weeks in which a rare family starts, wrapped into one year: first day 10 with an
        // interval of 182 starts on days 10 and 192, which are weeks 1 and 27.
        var starts = rare.SelectMany(it => Enumerable.Range(0, Year / it.Value.everyDays).Select(i => (it.Value.firstDay!.Value + i * it.Value.everyDays) / 7 % 52)).ToHashSet();
        Assert.Empty(Enumerable.Range(0, 52).Except(starts));
        foreach (var (type, field) in new[] { ("SeasonalEvent", "theme"), ("SeasonalEvent", "resourceId"), ("LegendaryHeroEvent", "unlockableHero.heroId"), ("LinearHeroEvent", "liveEventConfigId"),
            ("HeroReleaseEvent", "unlockableHero.heroId") })
        {
            var modules = rare.SelectMany(it => it.Value.modules.Where(module => (string?)module["type"] == type).Select(module => (it.Value.everyDays, What: (string?)module.SelectToken(field)))).ToList();
            // With an interval of a whole year a family runs once, so distinct values among the
            // families are enough to rule out a repeat.
            Assert.All(modules, it => Assert.Equal(Year, it.everyDays));
            Assert.Distinct(modules.Select(it => it.What));
        }
    }

    /// <summary>
    /// Lists what each run in one year shows, a family with several runs appearing once for each.
    /// The lower bound keeps an empty or thin calendar from passing.
    /// </summary>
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

    /// <summary>It lies in the season's last chest.</summary>
    [Fact]
    public void EachSeasonPromotesAHallInItsColours() => Assert.All(_content.Server.liveEvents.Where(it => it.Value.modules.Exists(module => (string?)module["type"] == "SeasonalEvent")), it =>
    {
        using World world = new(new(540, 960));
        MilestoneEventsPage page = new();
        var player = page.Begin(MilestoneEventsPage.Release).Player;
        MadeUpPlayer.BeginLiveEvent(page.Player, it.Key);
        var hall = player.productsProgression.GetRewardInLastSeasonalEventChestProduct(RewardType.PlayerProfileTheme)?.Reward?.Id;
        Assert.Equal(player.SeasonalEventProgression.GetEventTheme(), hall);
        // The matching name alone is not enough: the hall must also exist as a profile theme.
        Assert.NotNull(player.playerProgression.GetPlayerProfileAssetConfig(PlayerProfileAssetType.Theme, hall!));
    });

    /// <summary>Somebody who plays all that there is in a year: two weeks day by day, and then on as few days as show each event. What comes in the place of another is only played.</summary>
    [Fact, Trait("Category", "Slow")]
    public void EachEventIsAnnouncedPlayedAndPaidAndEnds()
    {
        // GetDaysThatShowAll returns its days unsorted and may repeat the opening ones; Union
        // drops the doubles and Order keeps time moving forward.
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
                // An event's id starts with the key of its family, which is how _seen is later
                // compared with the configuration.
                string name = liveEvent.liveEventId.GetStringValue()!.Split('_')[0];
                var state = liveEvent.GetState(P.TimeSource);
                (_seen.TryGetValue(name, out var states) ? states : _seen[name] = []).Add(state);
                if (state == LiveEventState.Active) Play(name, KindOf(name), liveEvent);
                // Rewards are collected while the event runs and again in the days after it, but
                // not while it is only announced.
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
                // The upper bounds matter as much as the lower ones: a letter with a total beyond
                // them is not counted as telling how far the player came.
                if (letter is LinearHeroEventEndInfoInboxItem { amount: > 0 and <= 800 } road) told.Add(road.unitId);
                if (letter is LinearHeroEventBonusOfferInboxItem { rewards: [{ amount: > 10 } shards] }) told.Add(shards.id + " bundle");
                if (letter is LegendaryEventEndInfoInboxItem { points: > 0 and <= 10000 } legend) told.Add(legend.unitId);
            }
        }
        Assert.Superset(new HashSet<string?> { "vethruRancivor", "vethruRancivor bundle", "skorrOverlord" }, told);
        // Families without a first day have no fixed dates, so no states are demanded of them.
        foreach (var (name, family) in _content.Server.liveEvents.Where(it => it.Value.firstDay != null))
            Assert.True(_seen.TryGetValue(name, out var states) && states.IsSupersetOf(GetStatesToSee(family)), $"{name} was seen {string.Join(", ", states ?? [])}");

        // Who was away for long is welcomed back.
        Start(days[^1] + 15);
        Assert.True(P.WelcomeBackProgression.ReadyToStart());
        Paid("welcomeBack", P.WelcomeBackProgression.GetStartingRewards());
        P.WelcomeBackProgression.ClaimStartRewards();
        // Each family must have paid under its own name, except the two listed. Leaderboards are
        // entered separately as "name table", and those of families that replace another are not
        // demanded.
        Assert.Empty(_content.Server.liveEvents.Keys.Except(_paid.Keys).Except(["loyalty", "portalBoost"]));
        Assert.Empty(_content.Server.liveEvents.Where(it => it.Value is { leaderboard: not null, insteadOf: null }).Select(it => $"{it.Key} table").Except(_paid.Keys));
        // An entry that stayed at zero was recorded but brought nothing.
        Assert.Empty(_paid.Where(it => it.Value == 0).Select(it => it.Key));
    }

    /// <summary>
    /// A family that takes the place of another needs only to be seen running. For others the
    /// announcement counts if it has days, and the time to collect counts if the event ends and
    /// leaves days for it.
    /// </summary>
    private static List<LiveEventState> GetStatesToSee(LiveEventFamilyDto family) => family.insteadOf != null ? [LiveEventState.Active] :
    [
        .. family.announcedDays > 0 ? [LiveEventState.Teaser] : Array.Empty<LiveEventState>(), LiveEventState.Active,
        .. family.days != null && family.daysToCollect > 0 ? [LiveEventState.Grace] : Array.Empty<LiveEventState>(),
    ];

    /// <summary>The day on which most is new comes first, until nothing is.</summary>
    private List<int> GetDaysThatShowAll()
    {
        // Days in the configuration count from this date, those of the test from _start; adding
        // passed turns the second into the first.
        int passed = (int)(_start - new DateTime(2024, 1, 1, 0, 0, 0, DateTimeKind.Utc)).TotalDays;
        var all = _content.Server.liveEvents.Where(it => it.Value is { firstDay: not null, days: not null }).ToList();
        // For each day of the year, the pairs of family and state that it would show, limited to
        // those GetStatesToSee asks for.
        var shown = Enumerable.Range(0, Year + 1)
            .ToDictionary(day => day,
                day => all.Select(it => (it.Key, State: GetState(it.Value, day + passed))).Where(it => it.State is { } state && GetStatesToSee(_content.Server.liveEvents[it.Key]).Contains(state)).ToHashSet());
        List<int> days = [];
        while (shown.MaxBy(it => it.Value.Count) is { Value.Count: > 0 } best)
        {
            days.Add(best.Key);
            // The copy is needed because best's own set is among those reduced below; without it,
            // the list of pairs to remove would empty itself halfway through the loop.
            var seen = best.Value.ToList();
            foreach (var rest in shown.Values) rest.ExceptWith(seen);
        }
        // A table pays for a place, and who was not there while the event ran has none.
        foreach (var (_, family) in all.Where(it => it.Value.leaderboard != null && it.Value.daysToCollect > 0))
        {
            var ends = days.FindAll(day => GetState(family, day + passed) == LiveEventState.Grace);
            // If no chosen day lies in the running part before any chosen collecting day, one is
            // added. With 7 days of play and 3 to collect, a collecting day at offset 8 adds
            // offset 5, which is still in play.
            if (ends.Count > 0 && !ends.Exists(end => days.Exists(day => day < end && day >= end - family.days && GetState(family, day + passed) == LiveEventState.Active))) days.Add(ends[0] - family.daysToCollect);
        }
        return days;

        static LiveEventState? GetState(LiveEventFamilyDto family, int day)
        {
            // Counting starts at the announcement, so that the remainder below keeps a teaser
            // together with the run it announces. With first day 10, 2 days announced, 5 of play,
            // 2 to collect and an interval of 28, day 8 is Teaser, day 10 Active, day 15 Grace,
            // day 17 nothing, and day 36 Teaser again.
            int since = day - family.firstDay!.Value + family.announcedDays;
            if (since < 0) return null;
            // Without an interval the family runs once and is not wrapped.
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
        // Lowers the requirement for synchronous matches to power level 1.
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
            // The list is fixed before the loop, because each click changes which screens and
            // buttons are active.
            foreach (var button in SceneObject.FindAll<ALiveEventGameModeButton>().Where(it => it.ActiveAndEnabled && it.Transform.Parent!.Parent!.SceneObject.ActiveInHierarchy).ToList())
            {
                string[] terms = [.. button.GetInChildren<Localize>().Select(it => it.Term ?? "")];
                // The state is read from the text keys the button shows, as a player would see it;
                // a button with neither a countdown nor an ending text counts as Active.
                var state = terms.Contains("UI/MoWEvent_GameModeButton_event_time_countdown") ? LiveEventState.Teaser : terms.Contains("UI/LiveEvent_IsOver") || terms.Contains("UI/SyncPvp_EndOfTournament3") || terms.Contains("UI/SyncPvp_GameModeButton_Over") ? LiveEventState.Grace : LiveEventState.Active;
                See(button.GetType().Name, state);
                // A button locked by power level still counts as seen, but is not tapped, since
                // the check below expects one that is not merely announced to lead elsewhere.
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
            // FindAll searches the whole scene, so screens left from this day would be found again
            // on the next, when new menus are made.
            foreach (var screen in SceneObject.FindAll<KalnClient.Screen>()) EngineObject.DestroyNow(screen.SceneObject);
            _player.Keep();
        }
        LiveEventState[] whole = [LiveEventState.Teaser, LiveEventState.Active, LiveEventState.Grace];
        // The sets are sorted by the enum's order, so the expected states must be listed in that
        // order too.
        Assert.Equal(whole, seen[nameof(HeroReleaseEventGameModeButton)]);
        Assert.Equal(whole, seen[nameof(GameModeSyncPvpEventSection)]);
        Assert.Equal([LiveEventState.Teaser, LiveEventState.Active], seen[nameof(HomeScreenEventWidget)]);

        void See(string name, LiveEventState state) => (seen.TryGetValue(name, out var states) ? states : seen[name] = []).Add(state);

        // Runs five frames of a thirtieth of a second, giving the screens time to react before
        // they are read.
        void Look()
        {
            for (int i = 0; i < 5; i++) world.Step(1 / 30f);
        }
    }
}
