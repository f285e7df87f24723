/*
 * Shows the legendary event with its rewards, tokens and lanes, and handles the taps on them. Show
 * takes the last battle from the progression, chooses the first tab and hands over to the base
 * class; the overrides supply that class with points, hero, chest and quests, and build and fill
 * the parts of the page. FillViews updates the tokens, lists the battles if a lane is open, and
 * then drops the last battle, so that its result is played once. Lanes are the tabs 1 to 3, so
 * code that asks for data of a lane first checks that the current tab is not the progress tab.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// The menu is created at the first access and kept, so later accesses get the same one.
    /// </summary>
    public IMenu<LegendaryEventScreen> legendaryEventScreen => field ??= navigation.CreateMenu<LegendaryEventScreen>();
}

/// <summary>
/// The page of a legendary event: a hero and three lanes of battles. The points of all battles bring the hero's shards and currency for chests. The first view shows and claims these rewards, the others have the battles.
/// </summary>
[Route(ScreenType.LegendaryEvent)]
public sealed class LegendaryEventScreen : AMilestoneEventScreen
{
    private const float BeforePoints = 0.25f;
    private const string Locked = "UI/LegendaryEvent_BattleLocked";

    /// <summary>
    /// The widgets are null until the Build methods below have run, so nothing may use them before
    /// the page is built.
    /// </summary>
    private Fact _run = null!;
    private DailyProgressWidget _days = null!;
    private HorizontalLayout _lane = null!;
    private Image _faction = null!;
    /// <summary>
    /// Both show the same tokens: the first stands in the row above the battles, the second, wider
    /// one on the progress tab.
    /// </summary>
    private StaminaTokensWidget _tokens = null!, _tokensInProgress = null!;
    private Fact _heroes = null!;
    private Button _freeToken = null!, _toBattle = null!;
    private ImprovementWidget _freeTokens = null!;
    private readonly List<ImprovementWidget> _newLanes = [];
    /// <summary>
    /// Set by ShowBattleTokens and read later by the callbacks of the refill button, which
    /// therefore follow the latest fill.
    /// </summary>
    private bool _isTokenFree, _hasRefill;
    private WidgetList<HeroEventBattleWidget> _battles = null!;

    /// <summary>In the open lane, the battle that was fought last, or else the next one.</summary>
    private HeroEventBattleWidget? _current;

    /// <summary>The last battle, until its results have been shown.</summary>
    private LastBattle? _lastBattle;

    private ILegendaryEventProgression Event => Player.LegendaryEventProgression;

    protected override string AboutRarities => "UI/LegendaryEvent_MultiRarity_InfoTooltip";
    protected override string Title => "UI/GameMode_Name_LegendaryEvent";
    protected internal override IReadOnlyList<ResourceBarContentType> Resources { get; } = [ResourceBarContentType.LegendaryEventCurrency, ResourceBarContentType.Gems];
    /// <summary>
    /// Four names, for the progress tab and the three lanes, looked up once and then kept.
    /// </summary>
    protected override string[] TabNames => field ??= [.. Enumerable.Range(ProgressTabIndex, 4).Select(tab => TermOf(text => KalnLocalization.LegendaryEvent.HubTabs(text, tab)))];
    protected override string Offers => ShopPlaces.LegendaryEvent;
    protected override string QuestsTitle => "UI/LegendaryEvent_Quests";
    /// <summary>
    /// Takes no height while the row is hidden, which ShowBattleTokens does when the event is not
    /// active. The progress tab needs more because its large buttons stand in the row.
    /// </summary>
    protected override float LaneHeight => !_lane.SceneObject.ActiveSelf ? 0 : Tabs.CurrentTab == ProgressTabIndex ? 140 : 84;
    /// <summary>
    /// Null if the feature is locked, no event is visible, or the event is still a teaser.
    /// </summary>
    protected override LiveEventProgressionData? LiveEvent =>
        Player.FeatureUnlocker.HasUnlockedLegendaryEvent() && Event.GetVisibleLiveEvent(out var liveEvent, out _) && liveEvent.GetState(Player.TimeSource) != LiveEventState.Teaser ? liveEvent : null;

    public override void Show()
    {
        Event.StartCurrentLiveEventIfNecessary();
        // The progression hands out a battle only once, so it is kept in the field until FillViews
        // has used it. Without a new battle the field stays as it is.
        if (Event.GetAndClearLastBattle() is { } last) _lastBattle = last;
        // Has to be set before the base shows the page: after a battle in lane 2 the page opens
        // there, otherwise on the progress tab.
        FirstTab = _lastBattle?.Lane ?? ProgressTabIndex;
        base.Show();
        Teach(Event.GetMetaTutorialId());
    }

    protected override LiveEventProgressCache GetShown(LiveEventId liveEvent) => LEGProgressCache.Of(Player, liveEvent);

    /// <summary>
    /// Without reward tiers the rows are null, while the points and their limits are still passed
    /// on.
    /// </summary>
    protected override EventPoints GetPoints() => EventPoints.On(
        Event.GetScorePoints(), Event.GetPreviousTierMaxScore(), Event.GetCurrentTierMaxScore(), Event.GetTieredRewardEventModuleData() is { } tiers
            ? SummoningPortalRewardInspectionWidget.ToRows(Player.TieredProgressRewardsProgression, tiers.uuid, "star") : null,
        Event.CanClaimScorePointReward(), Event.GetMaximumScore());

    /// <summary>
    /// There is a hero only while an event is visible and has a unit to unlock; the shards are the
    /// player's current amount.
    /// </summary>
    protected override EventHero? GetHero() => Event.GetVisibleLiveEventComponent(out var module) && Event.GetUnlockableUnit() is { } unit
        ? new(module.unlockableHero, unit, Event.GetUnlockableUnitNextLevel(), Event.GetNextLevelShardAmount(), Player.resourceProgression.GetResourceAmount(ResourceType.legendaryEventShards)) : null;

    protected override EventChest? GetChest() => Player.productsProgression.GetLegendaryEventChestProduct() is { } chest
        ? new(chest, Player.productsProgression.GetLegendaryEventChestPurchaseMetaData(), "LegendaryHeroEvent1") : null;

    /// <summary>
    /// The bonus counts only while it is active; at other times it is 0.
    /// </summary>
    protected override int GetCoinBonus() => Event.HasActiveCurrencyBonus() ? Event.GetResourceBonusAmount(ResourceType.legendaryEventCurrency, null, LootSource.Chest) : 0;

    protected override ResourceType Shard => ResourceType.legendaryEventShards;
    protected override float ShardDelay => StartSequenceDelayInSeconds;
    protected override List<IQuestModel> GetQuests() => Event.GetQuests();
    protected override List<PossibleReward> GetMilestones() => Event.GetMilestoneRewards();
    protected override void ClaimReward(Transform from, Action onFinished) => ViewCommandExecutor.ClaimLegendaryEventTierReward(null!, from, onFinished);
    protected override void SayGrace(TextLabel text) => text.Say(KalnLocalization.HeroReleaseScreenLoca.GracePeriod_Description, Event.GetFactionId() ?? "");

    // Building the page

    protected override void BuildWords()
    {
        // The fact stays on the last day, when it tells what happens to remaining shards and currency.
        _run = Fact.Create("crown", "gold", Words, OnRepeatClicked);
        // The fact is created before whatever the base adds to the words, and the days after it;
        // moving this call changes their order.
        base.BuildWords();
        _days = DailyProgressWidget.Create(Words, Player.TimeSource, hasGraceDay: true);
        _days.SceneObject.Add<LayoutElement>().MinWidth = WordsWidth;
        // With the name of the faction the title is long, and the currencies stand beside it.
        TitleLabel!.Size(HeroReleaseEventScreen.TitleWidth, 88).Wrap = false;
        // There is no room for a second line of the hero's name.
        (Name.MinSize, Name.MaxSize, Name.Wrap) = (40, Name.FontSize, false);
        // Faction and length are read at the tap, so the text fits the event that is current then.
        BuildInfo(() => TooltipManager?.ShowDescription(InfoButton, ArrowPosition.Down, text => KalnLocalization.LegendaryEvent.InfoTooltip(text, Event.GetFactionId() ?? "", Event.GetTotalDays())));
    }

    protected override void BuildLane()
    {
        // The widgets are created in the order in which they stand in the row. Their callbacks
        // read the current tab when they run, so one set of widgets serves all three lanes.
        _lane = Row(Body, 16);
        _tokens = StaminaTokensWidget.Create(_lane, 540, new LegendaryEventTokenWidgetVisuals());
        _heroes = Fact.Create("people", "text", _lane, anchor => LegendaryEventBattlePreviewPopup.ShowLaneRestrictions(TooltipManager, Event, anchor, Tabs.CurrentTab, ArrowPosition.Up));
        _faction = Sign("flag", "white", _lane, 72).Explain(rows => rows.AddTitle("UI/LegendaryEvent_Lane_Title").AddSeparator()
            .AddDescription(text => text.Show("UI/LegendaryEvent_Lane_Text", ("FACTION", KalnLocalization.Units.FactionNameTerm(Event.GetLaneFactionId(Tabs.CurrentTab))))).AddOwnHeroes(Player.UnitProgression, Event.GetLaneFactionId(Tabs.CurrentTab)));
        _toBattle = Act("UI/LiveEvent_ToBattle", "button.primary", _lane, ToBattle, "sword").Main().Grow().Breathe(0.012f);
        _toBattle.SceneObject.Add<AfterGifts>();
        // The callback gives null while there is a refill, and otherwise the term that explains
        // why the button does nothing.
        _freeToken = Act("UI/LegendaryEvent_FreeToken", "button.green", _lane, HandleOnBattleTokenRefillPressed, "ticket").Main().TellWhyNot(() => _hasRefill ? null : TermOf(KalnLocalization.LegendaryEvent.OutOfAttempts_Flyout));
        _freeToken.SceneObject.Add<AdsButton>().Init(Player.adsProgression);
        var badges = Player.ImprovementCalculator;
        // The badge of the progress tab joins three sources: the chest, the token refills and the
        // quests.
        Tabs.Follow(ProgressTabIndex, () => badges.GetForLegendaryEventChest().Combine(badges.GetForLegendaryEventScreenRefillTokens()).Combine(badges.GetForLegendaryEventQuests()), showNumber: false);
        // The three lanes share one source, and their badges are kept so that MarkAsSeen can
        // update them together.
        for (var lane = 1; lane <= 3; lane++) _newLanes.Add(Tabs.Follow(lane, badges.GetForLegendaryEventScreen, showNumber: false));
        // The source depends on whether the token is free, so the badge has to be updated after
        // that flag changes.
        _freeTokens = ImprovementWidget.SetUp(_freeToken, () => _isTokenFree ? badges.GetForLegendaryEventScreenRefillTokensForFree() : badges.GetForLegendaryEventScreenRefillTokensWithAds());
    }

    protected override void BuildProgress(VerticalLayout place) => _tokensInProgress = StaminaTokensWidget.Create(place, 900, new LegendaryEventTokenWidgetVisuals());

    protected override void BuildViews() => _battles = new(this, Stack(List, 12));

    protected override void ShowName(LiveEventProgressionData liveEvent)
    {
        // Relies on the event having the module of a legendary hero, which GetVisibleLiveEvent
        // alone does not show here.
        var hero = liveEvent.GetComponent<LegendaryHeroEventDataModule>()!.unlockableHero.heroId;
        // On a lane its own faction decides the scenery and the banners, on the progress tab that
        // of the event. The title names the faction of the event on all tabs.
        var (faction, lane) = (Event.GetFactionId() ?? "", Tabs.CurrentTab == ProgressTabIndex ? "" : Event.GetLaneFactionId(Tabs.CurrentTab));
        var land = lane == "" ? faction : lane;
        ShowEvent(liveEvent, hero, land);
        RaiseBanners(land);
        TitleLabel!.Say(KalnLocalization.HeroReleaseScreenLoca.Name, faction);
        Name.Say(KalnLocalization.Units.UnitNameTerm(hero));
        var (run, runs) = (Event.GetHeroEventOrdinal(), Event.GetHeroEventMaxRuns());
        _run.Say(false, text => KalnLocalization.LegendaryEvent.AmountOfRepeatedTimes(text, run, runs));
        _days.Show(liveEvent, Event.GetTotalDays());
    }

    protected override void FillViews(LiveEventProgressionData liveEvent, bool isActive)
    {
        var lane = Tabs.CurrentTab;
        // Runs on all tabs, because it also hides what belongs to the other tabs.
        ShowBattleTokens(liveEvent, isActive);
        if (lane != ProgressTabIndex) MarkAsSeen();
        if (lane != ProgressTabIndex) ShowBattles(lane, isActive);
        // Cleared only after ShowBattles has read it. A later refresh then plays no result again,
        // and the next battle becomes the current one.
        _lastBattle = null;
    }

    /// <summary>Marks the event as seen for all lanes, whichever one the player has opened.</summary>
    private void MarkAsSeen()
    {
        // The mark is stored with the id of the event, so another event counts as new again.
        // Without an id there is nothing to mark.
        if (Event.GenerateUIEventId() is not { Length: > 0 } id || Player.FeatureUnlocker.Has(Seen.LegendaryEventAtLeastOnce, [id])) return;
        Player.FeatureUnlocker.TryMark(Seen.LegendaryEventAtLeastOnce, [id]);
        foreach (var lane in _newLanes) lane.UpdateState();
    }

    private void ShowBattleTokens(LiveEventProgressionData liveEvent, bool isActive)
    {
        // LaneHeight reads this state, so hiding the row also gives up its space.
        _lane.SceneObject.SetActive(isActive);
        _tokens.Init(Event.GetStaminaProgression(), TooltipManager);
        _tokens.Show();
        _tokens.SceneObject.SetActive(Tabs.CurrentTab != ProgressTabIndex);
        _tokensInProgress.Init(Event.GetStaminaProgression(), TooltipManager);
        _tokensInProgress.Show();
        _tokensInProgress.SceneObject.SetActive(isActive);
        _toBattle.SceneObject.SetActive(Tabs.CurrentTab == ProgressTabIndex);
        // The event gives further tokens for free, or for watching a video where there are any.
        var refill = Player.LiveEventsStaminaProgression.UpdateAndGetCopyOfAdRefreshDetails(liveEvent.liveEventId);
        // Without refill data both comparisons with null are false: the token is not free and
        // there is no refill.
        _isTokenFree = refill?.freeAdViewRefresh == true;
        // Hidden on the lanes and when the event has no refill data; a refill that is used up
        // still leaves the button visible.
        _freeToken.Get<AdsButton>()!.Show(Tabs.CurrentTab == ProgressTabIndex && refill != null, _isTokenFree);
        // The button is grey when today's tokens were taken, and a tap explains it.
        _hasRefill = refill?.attempts.currentAmount > 0;
        _freeToken.Style(_hasRefill ? "button.green" : "button.off").Main();
        // Comes after the flag for the free token is set, since the badge chooses its source by
        // it.
        _freeTokens.UpdateState();
        // Inactive labels are included because the button may have been hidden just above, and its
        // label must still be found.
        _freeToken.GetInChildren<TextLabel>(inactive: true)[0].In(_hasRefill ? "text" : "muted").Say(_isTokenFree ? "UI/LegendaryEvent_FreeToken" : "UI/OutOfStaminaPopup_Video");
        _heroes.SceneObject.SetActive(Tabs.CurrentTab != ProgressTabIndex);
        // Only a lane has a faction to show, so the progress tab hides the sign and does not ask
        // for one.
        var faction = Tabs.CurrentTab == ProgressTabIndex ? "" : Event.GetLaneFactionId(Tabs.CurrentTab);
        _faction.SceneObject.SetActive(faction != "");
        if (faction != "") _faction.Sprite = KalnVisuals.FactionSprite(faction);
        if (Tabs.CurrentTab != ProgressTabIndex) _heroes.Say(false, "UI/Tracks_HeroesAllowed", ("AMOUNT", Event.GetUnitIdsOfHeroesAllowedOnLane(Tabs.CurrentTab).Count));
    }

    /// <summary>Opens the lane with the fewest victories among those for which the player has heroes.</summary>
    private void ToBattle() => Tabs.SetActiveTab(Enumerable.Range(1, 3).OrderBy(lane => Event.GetMissingUnitAmountToPlayLane(lane) > 0).ThenBy(lane => Event.GetEncountersForLane(lane).Sum(it => it.GetCurrentProgress())).First());

    private void HandleOnBattleTokenRefillPressed()
    {
        // The event may have ended between the last fill and the tap; then nothing happens.
        if (!Event.GetVisibleLiveEvent(out var liveEvent, out _)) return;
        // Counted before the refill, so that the callback can tell the gain: 2 before and 5 after
        // are announced as 3.
        var before = CountTokens();
        ScreenLifecycleManagedCallback onRefilled = new(this, () =>
        {
            FlyoutManager.ShowGenericMessage(text => text.Show("UI/LegendaryEvent_TokensGained", ("AMOUNT", CountTokens() - before)), _toBattle.SceneObject);
            Menus.Refresh();
        });
        // Free or by video follows the flag of the last fill, the same one that chose the label of
        // the button.
        if (_isTokenFree) ViewCommandExecutor.ExecuteFreeRefillLegendaryEventToken(liveEvent, _freeToken.Transform, onRefilled);
        else ViewCommandExecutor.ExecuteAdRefillLegendaryEventToken(liveEvent, _freeToken.Transform, onRefilled);
    }

    /// <summary>
    /// No token progression counts as no tokens.
    /// </summary>
    private int CountTokens() => Event.GetStaminaProgression()?.GetCurrentAmount() ?? 0;

    private void OnRepeatClicked(SceneObject anchor) => TooltipManager?.ShowTitleDescriptionText(anchor, ArrowPosition.Down, (title, description, text) => KalnLocalization.LegendaryEvent.RepeatTooltip(
        title, description, text, Event.GetHeroEventOrdinal(), Event.GetHeroEventMaxRuns(), Event.GetFinalEventShardsPerLegShard(), Event.GetFinalEventGoldPerLegCurrency()));

    // The lanes

    private void ShowBattles(int lane, bool isActive)
    {
        var encounters = Event.GetEncountersForLane(lane);
        // The last open battle is next, or else the last one that is not locked. With battle 1
        // completed, 2 open and 3 locked it is battle 2; with all completed it is the final one;
        // with all locked there is none.
        var next = encounters.FindLast(it => it.GetStatus() == LegendaryEventStatus.Open) ?? encounters.FindLast(it => it.GetStatus() != LegendaryEventStatus.Locked);
        _current = null;
        // Added from the last battle to the first, so the first battle ends up at the end of the
        // list.
        foreach (var encounter in Enumerable.Reverse(encounters))
        {
            var widget = _battles.Add();
            // Lane, tier and number must all match before a widget gets the result of the last
            // battle.
            var last = _lastBattle is { } it && it.Lane == encounter.LaneIndex && it.Tier == encounter.TierIndex && it.BattleNr == encounter.BattleNr ? it : null;
            // Called before the widget is shown, because that call receives the callback that lets
            // the points fly.
            if (last != null) AwaitPoints();
            widget.Show(Describe(encounter, encounter == next, isActive, last), last == null ? null : () => LetPointsFlySoon(widget.Emitter));
            // The battle just fought wins over the next one. The next one counts only if there is
            // no last battle at all, so while a last battle is pending, a lane that lacks it has
            // no current battle.
            if (last != null || _current == null && _lastBattle == null && encounter == next) _current = widget;
        }
        // Scrolls only while the page opens, so that a refresh leaves the list where the player
        // has moved it. A change of tab scrolls in OnTabOpened.
        if (IsOpening) ScrollToCurrentBattle();
    }

    /// <summary>Waits a moment, so that the filled bar can be read before the points fly.</summary>
    private void LetPointsFlySoon(Transform from) => Tween.Pause(BeforePoints).OnDone(() =>
    {
        // The page may have been left during the pause, and then no points fly.
        if (!IsHidden()) LetPointsFly(from);
    });

    /// <summary>Lets ten points fly as after a battle, for developers.</summary>
    public void ShowFlyingPointsForNextAnimation()
    {
        // Does nothing until a lane with a current battle has been shown.
        if (_current != null) LetPointsFly(10, _current.Emitter.Position);
    }

    protected override void OnTabOpened()
    {
        base.OnTabOpened();
        // The progress tab does not reset _current, which may still be a battle of the lane shown
        // before, so the tab is checked as well.
        if (Tabs.CurrentTab != ProgressTabIndex) ScrollToCurrentBattle();
    }

    private void ScrollToCurrentBattle()
    {
        if (_current != null) Scrolling.ScrollVerticallyTo(_current.RectTransform);
    }

    private HeroEventBattle Describe(ILegendaryEventEncounterModel encounter, bool isNext, bool isActive, LastBattle? last)
    {
        var (kills, isLocked) = (encounter.GetCurrentProgress(), encounter.GetStatus() == LegendaryEventStatus.Locked);
        var (best, remaining) = (encounter.GetCurrentHighScore(), encounter.GetRemainingScorePoints());
        // The order of the cases matters. A completed battle shows best and remaining points even
        // after the event; any other battle then shows its best, or nothing if that is 0. While
        // the event is active, a locked battle says so, one with a best of 40 shows it with the
        // remaining points, and an untried one shows only what remains.
        Action<Localize>? below = encounter.GetStatus() switch
        {
            LegendaryEventStatus.Completed => text => text.Show("UI/LegendaryEvent_BestAndRemaining", ("BEST", best), ("SCORE", remaining)),
            // After the event only the best result is shown.
            _ when !isActive => best > 0 ? text => KalnLocalization.LegendaryEvent.HighScore(text, best) : null,
            LegendaryEventStatus.Locked => text => text.Show(Locked),
            _ when best > 0 => text => text.Show("UI/LegendaryEvent_BestAndRemaining", ("BEST", best), ("SCORE", remaining)),
            _ => text => KalnLocalization.LegendaryEvent.RemainingPoints(text, remaining),
        };
        // A battle that is neither locked nor next counts as done, even if it is still open. The
        // earlier kill points are passed only if the last battle raised them: 30 before and 45 now
        // passes 30, and 45 before passes null. A missing token progression counts as being able
        // to pay, since null is not false.
        return new(
            encounter.BattleNr, below,
            isLocked ? RoadState.Locked : isNext ? RoadState.Ready : RoadState.Done, kills, encounter.GetMaxPossibleHighScore(), isActive,
            Cost.BattleToken(new LegendaryEventTokenWidgetVisuals(), () => Event.GetStaminaProgression()?.CanSpendDefaultAmount() != false),
            _ => ViewCommandExecutor.ShowLegendaryEventBattlePreviewPopup(encounter), last != null && last.PreviousKillPoints < kills ? last.PreviousKillPoints : null, Objectives: encounter.GetObjectives(),
            LockedTerm: Locked, PointsTerm: "UI/LegendaryEvent_Kills", AboutPoints: "UI/LegendaryEvent_KillsOpenNextBattle", OpensNext: true);
    }
}
