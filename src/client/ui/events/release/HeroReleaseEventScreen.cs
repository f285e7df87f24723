/*
 * Shows the page of a hero release event that is past its teaser, with a widget in the heading
 * that follows the event's days. The screen consists mainly of overrides: AMilestoneEventScreen
 * runs the page and asks them for data, which they read from Player's HeroReleaseEventProgression,
 * while claims and popups go to ViewCommandExecutor. The build methods have to run before
 * LaneHeight, ShowName and FillViews are used, because these work with the _lane and _weeks
 * created there. ShowName hands the event and the ranking to the widget, which from then on
 * redraws itself when a further day has passed.
 */
using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Created when first asked for and then kept, so that later reads return the same menu.
    /// </summary>
    public IMenu<HeroReleaseEventScreen> heroReleaseEventScreen => field ??= navigation.CreateMenu<HeroReleaseEventScreen>();
}

/// <summary>
/// The page of a hero release event. The points of all battles bring the new hero's shards and a place in the ranking, which in turn brings currency every day and a chest every week.
/// </summary>
[Route(ScreenType.HeroReleaseEvent)]
public sealed class HeroReleaseEventScreen : AMilestoneEventScreen, IOpensAt<RankingPlace>
{
    /// <summary>
    /// Must match the position of the leaderboard in TabNames, as OpenAt passes it on as a plain
    /// index.
    /// </summary>
    private const int LeaderboardTabIndex = 1;
    internal const float TitleWidth = 500;

    private HeroReleaseEventWeeklyProgressWidget _weeks = null!;
    private SceneObject _lane = null!;

    /// <summary>Whether the page was covered and has to be filled again, as its data may have changed.</summary>
    private bool _queueShow;

    private IHeroReleaseEventProgression Event => Player.HeroReleaseEventProgression;

    protected override string Title => TermOf(KalnLocalization.Ui.LootLocation_HeroReleaseEvent_Title);
    protected internal override IReadOnlyList<ResourceBarContentType> Resources { get; } = [ResourceBarContentType.HreCurrency, ResourceBarContentType.Gems];
    protected override string[] TabNames => [TermOf(KalnLocalization.HeroReleaseScreenLoca.Tabs_Progress), TermOf(KalnLocalization.HeroReleaseScreenLoca.Tabs_Leaderboard)];
    protected override string Offers => ShopPlaces.HeroReleaseEvent;
    protected override string QuestsTitle => "UI/HeroRelease_Quests";
    /// <summary>
    /// Follows the lane's own active flag, which FillViews sets, so that a hidden lane counts 0
    /// instead of 186.
    /// </summary>
    protected override float LaneHeight => _lane.ActiveSelf ? 186 : 0;
    /// <summary>
    /// Null when no event is visible and also while the visible one is still a teaser, so that a
    /// teaser counts as no event here.
    /// </summary>
    protected override LiveEventProgressionData? LiveEvent => Event.GetVisibleLiveEvent(out var liveEvent, out _) && liveEvent.GetState(Player.TimeSource) != LiveEventState.Teaser ? liveEvent : null;

    /// <summary>
    /// The week is read inside the lambdas, so that the words name the week of the moment in which
    /// they are written.
    /// </summary>
    protected override (IExplicitLeaderboardProgression, LiveEventLeaderboardScreen.Words)? Ranking => (Event, new(
        title => KalnLocalization.Ui.HeroReleaseScreen_SeasonRewardsPopup_title(title, Event.GetCurrentWeek()), KalnLocalization.Ui.HeroReleaseScreen_SeasonRewardsPopup_text,
        Chest: title => KalnLocalization.Ui.HeroReleaseScreen_Leaderboard_RewardChestButton(title, Event.GetCurrentWeek())));

    public void OpenAt(RankingPlace place) => FirstTab = place.ShowLeaderboard ? LeaderboardTabIndex : ProgressTabIndex;

    protected override LiveEventProgressCache GetShown(LiveEventId liveEvent) => HREProgressCache.Of(Player, liveEvent);

    protected override EventPoints GetPoints()
    {
        var (module, milestones, now) = (Event.GetVisibleLiveEventComponent(out var it) ? it : null, Event.GetMilestoneRewards(), Clamp(Event.GetScorePoints()));
        var lower = Clamp(module?.GetPreviousMilestoneScorePointAmount() ?? 0);
        // Without a next milestone the upper end falls back to the lower one. With milestones at
        // 500 and 800 and a score of 620 the bar runs from 500 to 800 and stands at 620; once 800
        // is the previous milestone and none follows, both ends are 800.
        return new(now, lower, Clamp(module?.GetNextScorePointMilestoneReward()?.scorePoints ?? lower), milestones.ElementAtOrDefault(module?.currentScorePointTier ?? 0).Reward, Event.CanClaimScorePointReward());

        // The progression counts in long and the page in int. The cap turns 3,000,000,000 into
        // 2,147,483,647, where a bare cast could wrap round to a negative number.
        static int Clamp(long amount) => (int)Math.Min(amount, int.MaxValue);
    }

    /// <summary>
    /// Needs both the event's module and its unlockable unit; if either is missing there is no hero
    /// to show. The last value is the player's own stock of hreShards.
    /// </summary>
    protected override EventHero? GetHero() => Event.GetVisibleLiveEventComponent(out var module) && Event.GetUnlockableUnit() is { } unit
        ? new(module.unlockableHero, unit, Event.GetUnlockableUnitNextLevel(), Event.GetNextLevelShardAmount(), Player.resourceProgression.GetResourceAmount(ResourceType.hreShards)) : null;

    protected override EventChest? GetChest() => Player.productsProgression.GetHeroReleaseEventChestProduct() is { } chest
        ? new(chest, Player.productsProgression.GetHeroReleaseEventChestPurchaseMetaData(), "heroReleaseEvent") : null;

    protected override int GetCoinBonus() => Event.HasActiveCurrencyBonus() ? Event.GetResourceBonusAmount(ResourceType.hreCurrency, null, LootSource.Chest) : 0;

    protected override List<IQuestModel> GetQuests() => Event.GetQuests();
    protected override List<PossibleReward> GetMilestones() => Event.GetMilestoneRewards();
    protected override void ClaimReward(Transform from, Action onFinished) => ViewCommandExecutor.ClaimHeroReleaseEventMilestoneReward(null!, from, onFinished);
    protected override void SayGrace(TextLabel text) => text.Say(KalnLocalization.HeroReleaseScreenLoca.GracePeriod_Description, Event.GetFactionId() ?? "");

    protected override List<LeaderboardRewardScheduleData> OwedRewards => Event.GetUnclaimedRewards();
    protected override void ShowOwedRewards(LiveEventProgressionData liveEvent, string leaderboardId, List<LeaderboardRewardScheduleData> rewards, Action onFinished) =>
        ViewCommandExecutor.ShowHeroReleaseEventEndOfWeekRewardPopup(liveEvent, leaderboardId, rewards, onFinished);

    // Building the page

    protected override void BuildWords()
    {
        base.BuildWords();
        _weeks = HeroReleaseEventWeeklyProgressWidget.Create(Words, Menus, WordsWidth);
        BuildInfo(HandleOnInfoButtonPressed);
        // With the name of the faction the title is long, and the currencies stand beside it.
        TitleLabel!.Size(TitleWidth, 88).Wrap = false;
    }

    protected override void BuildLane()
    {
        var lane = Stack(Body, 8);
        _lane = lane.SceneObject;
        Text("UI/HeroRelease_WherePoints", "caption.center", lane);
        Act("UI/LiveEvent_ToBattle", "button.primary", lane, ToBattle, "sword").Main().Breathe(0.012f).SceneObject.Add<AfterGifts>();
    }

    /// <summary>Leads to the campaign's next battle, as every battle brings points.</summary>
    private void ToBattle()
    {
        // The pattern matches only if there is a campaign with a next battle. If either is
        // missing, the player lands on the battle tab instead.
        if (Menus.Campaign?.Next is var (type, campaign, index)) ViewCommandExecutor.ShowCampaignBattlePreviewPopup(campaign.id, index, type);
        else ViewCommandExecutor.ToBattleTab(true);
    }

    protected override void ShowName(LiveEventProgressionData liveEvent)
    {
        // Expects the event to carry the hero release module. The hero's id taken from it serves
        // both ShowEvent and the name below.
        var hero = liveEvent.GetComponent<HeroReleaseEventModuleData>()!.unlockableHero.heroId;
        ShowEvent(liveEvent, hero, Event.GetFactionId() ?? "");
        TitleLabel!.Say(KalnLocalization.HeroReleaseScreenLoca.Name, Event.GetFactionId() ?? "");
        Name.Say(KalnLocalization.Units.UnitNameTerm(hero));
        // The widget takes the player's place from the leaderboard, so the ranking has to exist by
        // now.
        _weeks.Show(liveEvent, Leaderboard!);
    }

    protected override void EnableRenderingInternal()
    {
        base.EnableRenderingInternal();
        // Only marks the page. The refill is left to the next OnFrame, so that it does not run in
        // the middle of switching the rendering on.
        _queueShow = true;
    }

    protected override void OnFrame()
    {
        if (_queueShow)
        {
            // Cleared before Refresh and whatever the toggle says, so that one uncovering brings
            // at most one refresh and a flag set during Refresh is not lost.
            _queueShow = false;
            if (FeaturePartsToggles.IsFeaturePartEnabled("hre_queue_show_in_update")) Refresh();
        }
        base.OnFrame();
    }

    protected override void FillViews(LiveEventProgressionData liveEvent, bool isActive)
    {
        // The page is being filled with current data right now, so a refresh still waiting from
        // EnableRenderingInternal would only repeat the work.
        _queueShow = false;
        _lane.SetActive(isActive && Tabs.CurrentTab == ProgressTabIndex);
        Tabs.Count(ProgressTabIndex, Player.ImprovementCalculator.GetForHeroReleaseEventGameModeButton().amount);
    }

    /// <summary>
    /// The number of weeks is asked for when the text is written. If the event reports 0 or less,
    /// the widget's constant steps in.
    /// </summary>
    private void HandleOnInfoButtonPressed() => TooltipManager?.ShowDescription(InfoButton, ArrowPosition.Down, text =>
        KalnLocalization.HeroReleaseScreenLoca.InfoTooltip(text, Event.GetFactionId() ?? "", Event.GetTotalWeeks() is > 0 and var weeks ? weeks : HeroReleaseEventWeeklyProgressWidget.Weeks));
}

/// <summary>The days of the event, and the chest that the player's place brings at the end of the week.</summary>
public sealed class HeroReleaseEventWeeklyProgressWidget : Behaviour
{
    /// <summary>The number of weeks that end with a chest.</summary>
    internal const int Weeks = HeroReleaseEventProgression.MAX_AMOUNT_OF_PHASES;
    private const int DaysOfWeek = HeroReleaseEventProgression.LENGTH_OF_PHASE;
    private const float ChestSize = 64;

    private MenuSystems _menus = null!;
    private DailyProgressWidget _days = null!;
    private SceneObject _next = null!;
    private TextLabel _day = null!;
    private Image _chestImage = null!;
    /// <summary>
    /// Null while the ranking is loading or when the place brings no chest. The picture is then
    /// transparent and a tap does nothing.
    /// </summary>
    private ChestId? _chest;
    private readonly IntervalScheduler _everySecond = new(1);
    /// <summary>
    /// What Show drew last, with the days that had passed by then, for OnFrame to compare. It is
    /// null until the first Show, and nothing is redrawn before that.
    /// </summary>
    private (LiveEventProgressionData LiveEvent, LiveEventLeaderboardScreen Places, int Passed)? _shown;

    /// <summary>
    /// Adds the widget to a new row and sets its parts at once; they stay without content until
    /// Show is called.
    /// </summary>
    public static HeroReleaseEventWeeklyProgressWidget Create(EngineObject parent, MenuSystems menus, float width)
    {
        var row = Row(parent, 12).Size(width, ChestSize);
        var it = row.SceneObject.Add<HeroReleaseEventWeeklyProgressWidget>();
        it._menus = menus;
        it._days = DailyProgressWidget.Create(row, menus.Player.TimeSource, hasGraceDay: true).Grow();
        var next = Row(row, 6, "pill").Tap(it.HandleOnNextTierRewardTapped).NameAtRest("UI/HeroReleaseScreen_WeekChest", "UI/HeroReleaseScreen_WeekChest_Text");
        next.Padding = new(14, 8, 0, 0);
        it._next = next.SceneObject;
        it._day = Text("", "caption", next);
        it._chestImage = Picture(null, next, Align.MiddleCenter, 0, 0, ChestSize, ChestSize).Flow();
        return it;
    }

    /// <param name="places">The ranking with the player's place.</param>
    public void Show(LiveEventProgressionData liveEvent, LiveEventLeaderboardScreen places)
    {
        // The last week is followed by the day on which the rewards are handed out.
        _days.Show(liveEvent, HeroReleaseEventProgression.MAX_AMOUNT_OF_DAYS);
        var (passed, products) = (CountDays(liveEvent), _menus.Player.productsProgression);
        _shown = (liveEvent, places, passed);
        // Players without a place see the chest of the last place.
        _chest = places.IsLoading ? null : _menus.Player.HeroReleaseEventProgression.GetTierRewardForPosition(places.Position ?? int.MaxValue)?.chestId;
        // Once MAX_DAY_INDEX days have passed, no further weekly chest is announced.
        _next.SetActive(passed < HeroReleaseEventProgression.MAX_DAY_INDEX);
        // The integer division gives the number of finished weeks, and the label names the last
        // day of the current one. If a week has 7 days, 0 to 6 passed days give 7, and 7 passed
        // days give (1 + 1) * 7 = 14.
        _day.Say(KalnLocalization.HeroReleaseScreenLoca.WeeklyProgressTooltip, (passed / DaysOfWeek + 1) * DaysOfWeek);
        // The picture is made invisible instead of being hidden, so that its place stays free.
        _chestImage.Color = _chest == null ? default : Color.White;
        if (_chest is { } chest) _chestImage.ShowChestImage(chest, products);
    }

    /// <summary>The second week may begin while the page is open.</summary>
    protected override void OnFrame()
    {
        // Show stores the new count in _shown, so that a change from 6 to 7 days redraws the
        // widget once and not at each check.
        if (_everySecond.IsScheduled() && _shown is var (liveEvent, places, passed) && CountDays(liveEvent) != passed) Show(liveEvent, places);
    }

    /// <summary>
    /// The cast drops the fraction: 6 days and 23 hours count as 6, and the number rises only when
    /// a day is complete.
    /// </summary>
    private int CountDays(LiveEventProgressionData liveEvent) => (int)liveEvent.GetTimePassed(_menus.Player.TimeSource).TotalDays;

    public void HandleOnNextTierRewardTapped()
    {
        if (_chest is { } chest) _menus.viewCommandExecutor.ShowGenericChestContentPopup(chest);
    }
}
