/*
 * Fills the page of a seasonal event, with tabs for the progress, the missions and the ranking.
 * AMilestoneEventScreen drives it through the overrides, which read their state from Player's
 * progressions and leave claims and popups to ViewCommandExecutor. Show and HideInternal are a
 * pair that adds and removes the listener for the currency bonus. FillViews fills the survival
 * view or the missions, depending on the open tab; ShowMissions keeps its containers in
 * _shownMissions, which OnFrame and ScrollToNextQuest go through. Points gained from a reward wait
 * in _gained until LetQuestPointsFly uses them up.
 */
using Art;
using Engine;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Built on first access and reused afterwards.
    /// </summary>
    public IMenu<SeasonalEventScreen> seasonalEventScreen => field ??= navigation.CreateMenu<SeasonalEventScreen>();
}

/// <summary>The page of a seasonal event. Quests and survival battles bring points, and points bring the currency for the event's chests.</summary>
[Route(ScreenType.SeasonalEvent)]
public sealed class SeasonalEventScreen : AMilestoneEventScreen
{
    /// <summary>
    /// Positions in TabNames. If the names are reordered without these constants, the checks of
    /// CurrentTab fill and scroll the wrong tab.
    /// </summary>
    private const int MissionsTabIndex = 1, LeaderboardTabIndex = 2;
    private const float PromotedSize = 96;
    /// <summary>
    /// Start of the localisation keys for the info tooltip. HandleOnInfoButtonPressed appends the
    /// rest, as in "UI/SeasonalEvent_InfoTooltip_First_Part".
    /// </summary>
    private const string Info = "UI/SeasonalEvent_InfoTooltip_";

    /// <summary>
    /// The containers of the last ShowMissions in the order in which they stand on the page, which
    /// is also the order in which ScrollToNextQuest searches them.
    /// </summary>
    private readonly List<BattlePassQuestContainerWidget> _shownMissions = [];
    /// <summary>
    /// Points that have yet to fly, or null. There is room for one entry, so a second gain before
    /// the flight replaces the first together with its callback.
    /// </summary>
    private XpRewardAnimationData? _gained;
    private DailyProgressWidget _days = null!;
    private Fact _heroes = null!;
    private WidgetList<RewardWidget> _promoted = null!;
    private SeasonalEventSurvivalModuleView _survival = null!;
    private SceneObject _missionList = null!;
    private WidgetList<BattlePassQuestContainerWidget> _missions = null!;

    private ISeasonalEventProgression Event => Player.SeasonalEventProgression;
    private ILiveEventsSurvivalModuleProgression Survival => Player.LiveEventsSurvivalModuleProgression;

    protected override string Title => "UI/GameMode_Name_SeasonalEvent";
    protected internal override IReadOnlyList<ResourceBarContentType> Resources { get; } = [ResourceBarContentType.SeasonalEventCurrency, ResourceBarContentType.Gems];
    protected override string[] TabNames => ["UI/SeasonalEvent_Tabs_Progress", "UI/SeasonalEvent_Tabs_Missions", "UI/Survival_Tab_Label_Leaderboard"];
    protected override string Offers => ShopPlaces.SeasonalEvent;
    protected override SeasonLook? Season => SeasonLook.Of(Event.GetEventTheme());
    /// <summary>
    /// The currency depends on the event. The constant steps in when the event names none, as a
    /// coin is required here.
    /// </summary>
    protected override ResourceType Coin => Event.GetEventCurrencyResourceType() ?? ResourceType.seasonalEventCurrency1yAnniversary;
    protected override string QuestsTitle => "UI/SeasonalEvent_Tabs_Missions";

    /// <summary>Rewards are claimed in all views but the ranking, also in that of the quests.</summary>
    protected override bool HandsOver => Tabs.CurrentTab != LeaderboardTabIndex;
    protected override float ScoreDelay => StartSequenceDelayInSeconds;
    /// <summary>
    /// A visible event that is still a teaser counts as none, so that the tooltip handlers below
    /// also stop early on it.
    /// </summary>
    protected override LiveEventProgressionData? LiveEvent => Event.GetVisibleLiveEvent(out var liveEvent, out _) && liveEvent.GetState(Player.TimeSource) != LiveEventState.Teaser ? liveEvent : null;

    protected override (IExplicitLeaderboardProgression, LiveEventLeaderboardScreen.Words)? Ranking => (Event, new(
        title => title.Show("UI/Survival_Leaderboard_Button_Label"), text => text.Show("UI/Survival_BPP_ScoreBar_Description"), Chest: title => title.Show("UI/Survival_Leaderboard_Button_Label"),
        DailyPayout: KalnLocalization.Survival.TooltipDailyPayoutDescription));

    /// <summary>Only survival battles are ranked.</summary>
    protected override bool HasRanking => Event.HasSurvivalModule();

    /// <summary>The faction of the hero whom the survival battles are about; null while the ranking is not open.</summary>
    protected override string? FactionId => Tabs.CurrentTab == LeaderboardTabIndex ? Event.GetFactionId() : null;

    public override void Show()
    {
        // Removing a handler that is not there does nothing, so this keeps Refresh registered just
        // once even if Show is called again without a HideInternal in between.
        Event.OnEventCurrencyBonusChanged -= Refresh;
        Event.OnEventCurrencyBonusChanged += Refresh;
        // Comes before base.Show, so that the page is opened on an event that has already been
        // started.
        Event.StartCurrentLiveEventIfNecessary();
        base.Show();
        // Without an id there is no event that could be marked as seen.
        if (Event.GetLiveEventId() is { } id) Player.FeatureUnlocker.TryMark(Seen.SeasonalEvent, [id.GetStringValue()!]);
        Teach(Event.GetMetaTutorialId());
    }

    protected override void HideInternal()
    {
        // Counterpart of the subscription in Show. Without it the progression would keep a
        // reference to the page and refresh it while it is hidden.
        Event.OnEventCurrencyBonusChanged -= Refresh;
        base.HideInternal();
    }

    protected override LiveEventProgressCache GetShown(LiveEventId liveEvent) => SeasonalProgressCache.Of(Player, liveEvent);

    /// <summary>
    /// The reward rows exist only if the event has a component with tiers; its uuid is the key to
    /// the tiered progress, as it is for the claim in ViewCommandExecutor.
    /// </summary>
    protected override EventPoints GetPoints() => EventPoints.On(
        Event.GetEventPoints(), Event.GetPreviousTierMaxEventPoints(), Event.GetCurrentTierMaxEventPoints(), Event.GetTieredRewardEventModuleDataComponent() is { } tiers
            ? SummoningPortalRewardInspectionWidget.ToRows(Player.TieredProgressRewardsProgression, tiers.uuid, "star") : null,
        // With survival battles there is no limit to the points.
        Event.CanClaimEventPointReward(), Event.HasSurvivalModule() ? 0 : Event.GetMaximumEventPoints());

    protected override Sprite GetEventPointSprite() => KalnVisuals.SeasonalEventPointsIcon(Event.GetEventTheme());
    protected override EventHero? GetHero() => null;

    protected override EventChest? GetChest() => Player.productsProgression.GetSeasonalEventChestProduct() is { } chest
        ? new(chest, Player.productsProgression.GetSeasonalEventChestPurchaseMetaData(), "seasonalSpecialOffer") : null;

    protected override int GetCoinBonus() => Event.HasActiveCurrencyBonus() ? Event.GetResourceBonusAmount(null, null, LootSource.Chest) : 0;

    /// <summary>
    /// Empty because this event has a tab of its own for quests, which ShowMissions fills by time
    /// unit. For the same reason HasFinishedQuest asks the event for its count instead of relying
    /// on this list.
    /// </summary>
    protected override List<IQuestModel> GetQuests() => [];
    protected override bool HasFinishedQuest => Event.GetAmountOfClaimableQuests() > 0;
    protected override List<PossibleReward> GetMilestones() => Event.GetMilestoneRewards();
    protected override void ClaimReward(Transform from, Action onFinished) => ViewCommandExecutor.ClaimSeasonalEventTierReward(null!, from, onFinished);
    protected override void SayGrace(TextLabel text) => text.Say(KalnLocalization.SeasonalEventLoca.GracePeriod_Description);
    protected override void AboutBonus(Localize text, int amount) => KalnLocalization.SeasonalEventLoca.EventCurrencyBonus_Tooltip(text, amount);

    protected override void NamePoints(Localize text) => KalnLocalization.SeasonalEventLoca.CurrentScoreHeader(text);

    protected override void AboutPoints(Localize text)
    {
        if (Event.HasSurvivalModule()) KalnLocalization.SeasonalEventLoca.ScorePointProgressBar_Tooltip_Survival(text);
        else KalnLocalization.SeasonalEventLoca.ScorePointProgressBar_Tooltip(text);
    }

    protected override List<LeaderboardRewardScheduleData> OwedRewards => Event.GetUnclaimedRewards();
    protected override void ShowOwedRewards(LiveEventProgressionData liveEvent, string leaderboardId, List<LeaderboardRewardScheduleData> rewards, Action onFinished) =>
        ViewCommandExecutor.ShowSeasonalEventEndOfWeekRewardPopup(liveEvent, leaderboardId, rewards, onFinished);

    /// <summary>Lets points fly from a reward to the bar, at once or as soon as the page is open.</summary>
    public void AnimateSeasonalEventXp(ManualResourceAnimationTrigger trigger, Vector3 screenSpacePositionToAnimateParticlesFrom, Action? onAnimationFinished)
    {
        _gained = XpRewardAnimationData.Of(trigger, screenSpacePositionToAnimateParticlesFrom, onAnimationFinished);
        // On a hidden page the gain stays in _gained until LetQuestPointsFly is called later.
        if (!IsHidden()) LetQuestPointsFly();
    }

    /// <summary>Lets points fly without a reward, for developers.</summary>
    public void DEBUG_AnimateSeasonalEventXp() => LetPointsFly(10, Transform.Position, most: FlyingPoints.ManyPoints);

    protected override void LetQuestPointsFly()
    {
        if (_gained is not { } gained) return;
        // Emptied before the flight starts, so that a further call, even one from the callback,
        // does not let the same points fly twice.
        _gained = null;
        LetPointsFly(gained.Amount, this.PlaceOf(gained.From), gained.OnFinished, FlyingPoints.ManyPoints);
    }

    /// <summary>Offers the product that unlocks the quests, or tells why they are locked.</summary>
    public override void HandleOnLockedPremiumQuestPressed()
    {
        if (Event.GetPremiumOfferProduct() is { } offer) ViewCommandExecutor.ShowOfferInterstitial(offer);
        else FlyoutManager?.ShowGenericMessage(label => KalnLocalization.SeasonalEventLoca.QuestTypeLockedFlyout(label, QuestType.Premium, Event.GetPremiumOfferHeaderTerm()), Tabs.SceneObject);
    }

    // Building the page

    protected override void BuildWords()
    {
        base.BuildWords();
        // There is no room for a second line of the season's name.
        (Name.MinSize, Name.MaxSize, Name.Wrap) = (40, Name.FontSize, false);
        // An empty row for now; ShowName adds the promoted reward if there is one.
        _promoted = new(this, Row(Words), PromotedSize, PromotedSize);
        _heroes = Fact.Create("people", "text", Words, HandleOnEligibleUnitsTapped);
        _days = DailyProgressWidget.Create(Words, Player.TimeSource, hasGraceDay: true);
        _days.SceneObject.Add<LayoutElement>().MinWidth = WordsWidth;
        BuildInfo(HandleOnInfoButtonPressed);
    }

    /// <summary>
    /// Has to run before FillViews, which calls Show on this view whenever the progress tab is
    /// open.
    /// </summary>
    protected override void BuildProgress(VerticalLayout place) => _survival = SeasonalEventSurvivalModuleView.Create(place, Menus);

    protected override void BuildViews()
    {
        var missions = Stack(List, 30);
        (_missionList, _missions) = (missions.SceneObject, new(this, missions));
    }

    protected override void ShowName(LiveEventProgressionData liveEvent)
    {
        ShowEvent(liveEvent, Event.GetPromotedUnitId(), Event.GetEventTheme());
        // The season's light colour, made lighter still by half, or white when the event has no
        // look.
        Name.Say(KalnLocalization.SeasonalEventLoca.Name).Color = Season?.Light.Light(0.5f) ?? Color.White;
        var isActive = liveEvent.GetState(Player.TimeSource) == LiveEventState.Active;
        _days.Show(liveEvent, Event.GetTotalDays());
        // For a hero's shards GetPromotedReward puts in a fixed amount of 1, so the number is
        // hidden and only the kind of reward is seen.
        if (GetPromotedReward() is { } promoted) _promoted.Add().Show(promoted, new() { AmountVisibility = RewardWidget.Options.AmountVisibilityOptions.NeverShowAmount, HideGreenDot = true });
        var (config, battleSet) = (Survival.GetSurvivalConfig(liveEvent.liveEventId), Survival.GetCurrentBattleSet(liveEvent.liveEventId));
        // The row about the allowed heroes needs an active event with both a survival
        // configuration and a current battle set. An event without survival battles or one that
        // has ended shows no such row.
        _heroes.SceneObject.SetActive(isActive && config != null && battleSet != null);
        if (config != null && battleSet != null) _heroes.Say(false, "UI/Tracks_HeroesAllowed", ("AMOUNT", Survival.GetAllowedUnits(config, battleSet).Count));
    }

    /// <summary>The main reward of the season: the profile theme in the last chest, or else the shards of a hero.</summary>
    private PossibleReward? GetPromotedReward() => Event.HasSurvivalModule() ? Player.productsProgression.GetRewardInLastSeasonalEventChestProduct(RewardType.PlayerProfileTheme)
        : Event.GetPromotedUnitId() is { Length: > 0 } hero ? new() { Reward = Reward.ForResource(ResourceCategory.Shards, hero, 1), Source = LootSource.Base } : null;

    protected override void FillViews(LiveEventProgressionData liveEvent, bool isActive)
    {
        // The tab is switched off on each filling according to the event's present state, so that
        // it can come back when a leaderboard appears.
        Tabs.DeactivateTab(LeaderboardTabIndex, !Event.HasLeaderboard());
        Tabs.Follow(ProgressTabIndex, Player.ImprovementCalculator.GetForSeasonalEventChest, showNumber: false);
        // The count is set whichever tab is open, so that claimable quests are also announced from
        // the other tabs.
        Tabs.Count(MissionsTabIndex, Player.ImprovementCalculator.GetForSeasonalEventQuests().amount);
        _missionList.SetActive(Tabs.CurrentTab == MissionsTabIndex);
        // Only the view of the open tab is filled. The other one gets its data when the page is
        // filled with its tab open.
        if (Tabs.CurrentTab == ProgressTabIndex) _survival.Show();
        if (Tabs.CurrentTab == MissionsTabIndex) ShowMissions();
    }

    private void ShowMissions()
    {
        // The list must hold only containers of this filling; otherwise OnFrame and
        // ScrollToNextQuest would go through those of an earlier one as well.
        _shownMissions.Clear();
        // Enum.GetValues returns the values in ascending numerical order, so the numbering of
        // QuestTimeUnit decides which group stands on top.
        foreach (var timeUnit in Enum.GetValues<QuestTimeUnit>())
        {
            // A time unit without groups gets no container, and so no empty heading.
            if (!Event.HasQuestGroupsForTimeUnit(timeUnit)) continue;
            var (groups, container) = (Event.GetQuestGroups(timeUnit), _missions.Add());
            // A quest is listed if it has a group, this group belongs to the time unit and the
            // event wants it shown. A quest without a group therefore appears under no time unit.
            container.Show(new(
                timeUnit, Event.GetQuestModels().FindAll(quest => quest.GetGroup() is { } group && groups.Contains(group) && Event.ShouldShowQuestInList(quest)),
                Event.GetNextQuestsSpawnTimeByTimeUnit(timeUnit), Event.GetCurrentQuestsEndTimeByTimeUnit(timeUnit), Event.GetTimeUnitAmount(timeUnit), Menus.Refresh, Event));
            _shownMissions.Add(container);
        }
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        // New quests are animated only while the missions are open and no other page lies on top,
        // so that the player does not miss it.
        if (Tabs.CurrentTab == MissionsTabIndex && Menus.PageOnTop == this)
            foreach (var group in _shownMissions) group.AnimateNewQuests();
    }

    protected override void OnTabOpened()
    {
        base.OnTabOpened();
        // After the base has dealt with the new tab, as the scrolling depends on which tab is
        // current.
        ScrollToNextQuest();
    }

    protected override void ScrollToNextQuest()
    {
        // The other tabs have no quest containers in view, so there is nothing to scroll to.
        if (Tabs.CurrentTab != MissionsTabIndex) return;
        // Quests of the day stand above those of the week, so that the groups are searched in that order.
        var done = Event.GetQuestModels().FindAll(quest => quest.IsClaimable() && !quest.IsLocked());
        // Stops at the first container that could scroll to a finished quest. With one done for
        // the day and one for the week, the page moves to that of the day; if no container
        // succeeds, it stays where it is.
        foreach (var group in _shownMissions)
            if (done.Exists(quest => group.TryScrollToQuest(quest, Scrolling))) return;
    }

    // Explanations

    private void HandleOnEligibleUnitsTapped(SceneObject anchor)
    {
        // Without an event, its survival configuration or a current battle set there are no
        // restrictions to explain, and the tap has no effect.
        if (LiveEvent is not { } liveEvent || Survival.GetSurvivalConfig(liveEvent.liveEventId) is not { } config || Survival.GetCurrentBattleSet(liveEvent.liveEventId) is not { } battleSet) return;
        // A battle set without a list of factions is passed on as an empty list, and a featured
        // hero is named only if the configuration has one.
        TooltipManager?.ShowCharacterRestrictionWithDisallowedFaction(
            anchor, Player.UnitProgression, battleSet.disallowedFactions ?? [], ArrowPosition.Down, config.featuredHeroId is { } hero ? [hero] : null, excludeMachinesOfWar: true);
    }

    /// <summary>Explains what the event can bring, and how.</summary>
    private void HandleOnInfoButtonPressed()
    {
        // The amounts come from the event's module, so without it no tooltip is opened.
        if (LiveEvent?.GetComponent<SeasonalEventModuleData>() is not { } module) return;
        // An event may come without maximum payouts. Fresh objects then take their place, so that
        // the rows below can be written without further checks.
        var (points, coins, hasSurvival) = (module.maxPayouts?.points ?? new(), module.maxPayouts?.ec ?? new(), Event.HasSurvivalModule());
        DynamicTooltipDefinition rows = new();
        rows.AddDescription(text => text.Show(
            Info + (hasSurvival ? "First_Part_Survival" : "First_Part"), ("AMOUNT", Event.GetTotalDays()), ("AMOUNT_POINTS_FROM_FREE_MISSIONS", points.freeMissions),
            ("AMOUNT_POINTS_FROM_PREMIUM_MISSIONS", points.premiumMissions), ("AMOUNT_EC_FROM_MILESTONES", coins.milestones), ("AMOUNT_EC_FROM_FREE_OFFERS", coins.freeOffers),
            ("AMOUNT_EC_FROM_PREMIUM_OFFERS", coins.premiumOffers), ("AMOUNT_POINTS_FROM_FREE_SURVIVAL", points.survivalFree), ("AMOUNT_POINTS_FROM_PREMIUM_SURVIVAL", points.survivalPremium),
            ("AMOUNT_EC_FROM_LEADERBOARD_DAILY", coins.leaderboardDailyPayouts), ("AMOUNT_EC_FROM_LEADERBOARD_FINAL", coins.leaderboardFinalPayout)));
        // Game modes get a row only if they bring currency. An amount of 300 here without survival
        // battles gives the term "UI/SeasonalEvent_InfoTooltip_DynamicPart_GameMode" with
        // "Quests/Quest_GameMode_LinearHeroEvent" as the mode; an amount of 0 adds nothing.
        AddMode(coins.linearHeroEvent, hasSurvival ? "DynamicPart_GameMode_Survival" : "DynamicPart_GameMode", "LinearHeroEvent");
        AddMode(coins.syncPvp, "DynamicPart_GameMode", "SyncPVP");
        // Added after the game modes, as the rows are collected in the order of these calls and
        // this one closes the text.
        rows.AddDescription(text => text.Show(Info + (hasSurvival ? "LastPart_Survival" : "LastPart"), ("MAX_LEADERBOARD_POSITION", coins.maxLeaderboardPosition)));
        TooltipManager?.ShowDynamicTooltip(InfoButton, ArrowPosition.Down, rows, replaceExistingTooltip: true);

        void AddMode(int amount, string term, string mode)
        {
            if (amount > 0) rows.AddDescription(text => text.Show(Info + term, ("AMOUNT", amount), ("GAME_MODE", $"Quests/Quest_GameMode_{mode}")));
        }
    }
}
