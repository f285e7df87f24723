using Art;
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<LiveEventInterstitialPopup> liveEventInterstitialPopup => field ??= Create<LiveEventInterstitialPopup>();
    public IMenu<MilestoneRewardsPopup> milestoneRewardsPopup => field ??= Create<MilestoneRewardsPopup>();
}

/// <summary>Announces a live event when the player first meets it.</summary>
public sealed class LiveEventInterstitialPopup : PanelPopup
{
    private const float Picture = 460;

    private LiveEventProgressionData? _liveEvent;
    private Action? _toEvent;
    private Image _light = null!, _picture = null!;
    private TextLabel _title = null!, _description = null!;
    private Localize _news = null!;
    private Countdown _time = null!;

    /// <param name="ToEvent">Opens the event's page.</param>
    /// <param name="News">What is new about this event; null for most events.</param>
    private sealed record Face(Func<string> Title, Sprite Picture, string Rarity, string Description, Action ToEvent, Action<Localize>? News = null);

    /// <returns>False for events that have nothing to show.</returns>
    public static bool CanShow(LiveEventProgressionData liveEvent, MenuSystems menus) => GetFace(liveEvent, menus) != null;

    public void Show(LiveEventProgressionData liveEvent)
    {
        if (GetFace(liveEvent, Menus) is not { } face)
        {
            KalnViewLogger.Log(
                $"Interstitial for live event {liveEvent.liveEventConfigId} not yet implemented.", KalnCore.LogTopic.LiveEvent, KalnCore.LogLevel.Error,
                KalnCore.StackDict.New("liveEvent.liveEventId", liveEvent.liveEventId));
            return;
        }
        (_liveEvent, _toEvent) = (liveEvent, face.ToEvent);
        _light.Color = Theme.Color($"{face.Rarity}/70");
        _picture.Sprite = face.Picture;
        FollowLanguage();
        _title.In($"{face.Rarity}+45");
        _description.Say(face.Description);
        _time.Show(
            liveEvent.GetEndTime(), Menus.Player.TimeSource, (label, first, second) => KalnLocalization.HomeScreenEvents.Time(label, false, first, second), AnimateHide);
        AnimateShow();
        _picture.Pop(0.15f, 1.2f);
    }

    /// <summary>Titles are translated already, so that they have to be set again.</summary>
    public override void FollowLanguage()
    {
        if (_liveEvent == null || GetFace(_liveEvent, Menus) is not { } face) return;
        _title.Text = face.Title();
        _news.SceneObject.SetActive(face.News != null);
        face.News?.Invoke(_news);
    }

    public void HandleOnInfoButtonTapped()
    {
        // An event that only adds bonuses has no page. Its details open over this popup, which therefore stays.
        if (_liveEvent == null || LiveEventFace.Of(_liveEvent) != null || !_liveEvent.HasComponent<GameModeExtraRewardEventModuleData>()) AnimateHide();
        _toEvent?.Invoke();
    }

    protected override void Build()
    {
        var place = Shape.New<RectTransform>("Picture", "", Body).Size(0, Picture);
        _light = Light("gold/70", place, Align.MiddleCenter, 0, 0, Picture * 2, Picture * 1.7f);
        _picture = Parts.Picture(null, place, Align.MiddleCenter, 0, 0, Picture, Picture);
        _title = Text("", "display", Body).Rim(4);
        (_title.MinSize, _title.MaxSize, _title.Alignment) = (44, 84, Align.MiddleCenter);
        _news = Text("", "heading.center", Body).SceneObject.Add<Localize>();
        _description = Text("", "body.center", Body);
        _time = Countdown.InMiddle(Body);
        Act("UI/LiveEvent_Look", "button.primary", Body, HandleOnInfoButtonTapped).Main().Breathe(0.012f);
    }

    private static Face? GetFace(LiveEventProgressionData liveEvent, MenuSystems? menus)
    {
        var (player, commands) = (menus!.Player, menus.viewCommandExecutor);
        var config = liveEvent.components?.Find(it => it.config?.LongDescriptionLocaKey != null)?.config;
        if (LiveEventFace.Of(liveEvent) is { } page)
            return !menus.navigation.Has(page.Screen) ? null
                : new(() => GetTitle(page, player, liveEvent, config?.TitleLocaKey), page.Hero(player, liveEvent) is { } hero ? PortraitArt.Get(UnitArt.Look(hero), 512, clear: true) : ThingArt.Get("scroll", page.Rarity, 512), page.Rarity,
                    config?.LongDescriptionLocaKey ?? "", () => page.Open(commands), GetNews(page, player, liveEvent));
        // The loyalty programme has its own announcement.
        if (liveEvent.HasComponent<LoyaltyProgramEventModuleData>()) return null;
        if (liveEvent.TryGetComponent<GameModeExtraRewardEventModuleData>(out var extra))
            return new(() => HudTexts.Get(config?.PreviewTitleLocaKey ?? ""), RelevantLiveEventsWidget.PictureOf(config?.VisualId, extra.rewards, 512), "gold", config?.PreviewSubtitleLocaKey ?? "", () => commands.ShowLiveEventPopup(liveEvent),
                (extra.rewards.resource ?? extra.rewards.xpBonus) is { } bonus ? text => text.SetRawText(RelevantLiveEventsWidget.WriteBonus(bonus)) : null);
        if (liveEvent.TryGetComponent<SummoningPortalEventModuleDataDto>(out var portal) && player.SummoningPortalEventProgression.HasUnlockedSummoningPortalEvent(liveEvent.liveEventId))
            return new(
                () => HudTexts.Get(config?.TitleLocaKey ?? ""), portal.featuredHeroes is [var featured, ..] ? PortraitArt.Get(UnitArt.Look(featured), 512, clear: true) : ThingArt.Get("block", "epic", 512), "epic",
                config?.LongDescriptionLocaKey ?? "", commands.GoToSummoningPortalEventFromWhereToFindResourcePopup);
        if (player.HomeScreenEventProgression.GetConfig(liveEvent.liveEventId) is { } home && player.FeatureUnlocker.HasUnlockedHomeScreenEvents(home.UnlockRequirements))
            return new(
                () => HudTexts.Get(KalnLocalization.HomeScreenEvents.GetNameTerm(home.Theme ?? "")), HomeScreenEventWidget.GetPicture(home.Theme ?? ""), "rare", "UI/LiveEvent_AtHome",
                () =>
                {
                    commands.ToHome(false);
                    commands.ShowHomeScreenEventRewardInspectionPopup(liveEvent.liveEventId);
                });
        return null;
    }

    /// <summary>The title of the popup. A campaign event without a new campaign has a general one.</summary>
    /// <param name="ownTitle">A title for events whose name changes from one time to the next.</param>
    private static string GetTitle(LiveEventFace page, UserProgression player, LiveEventProgressionData liveEvent, string? ownTitle) =>
        page == LiveEventFace.Campaign && player.CampaignEventProgression.GetNewEventCampaignId() == null ? HudTexts.Get("CampaignEvents/Ce_Interstitial_Title_GenericEvent")
        : ownTitle != null && (page == LiveEventFace.Campaign || page == LiveEventFace.MachinesOfWar) ? HudTexts.Get(ownTitle) : page.Title(player, liveEvent);

    /// <summary>Names what can be won, when the title does not tell it.</summary>
    private static Action<Localize>? GetNews(LiveEventFace page, UserProgression player, LiveEventProgressionData liveEvent)
    {
        if (page == LiveEventFace.MachinesOfWar)
            return player.MachinesOfWarEventProgression.GetNewUnits() is [var machine]
                ? text => text.Show("UI/MoW_Event_Interstitial_Popup_Subheadline_NewMoW", ("Hero_Name", KalnLocalization.Units.UnitNameTerm(machine)))
                : text => text.Show("UI/MoW_Event_Interstitial_Popup_Subheadline_Existing");
        if (page == LiveEventFace.Campaign && player.CampaignEventProgression.GetNewEventCampaignId() is { } campaign) return text => text.Show(KalnLocalization.CampaignEvent.GetCampaignEventTitleTerm(campaign));
        if (page == LiveEventFace.Season) return KalnLocalization.SeasonalEventLoca.Interstitial_SubTitle;
        if (page.Hero(player, liveEvent) is not { Length: > 0 } hero) return null;
        // The title has only the hero's short name, so that the full one is shown here.
        if (page == LiveEventFace.LinearHero) return text => KalnLocalization.Units.UnitLongName(text, hero);
        return page == LiveEventFace.HeroRelease || page == LiveEventFace.Legendary ? text => KalnLocalization.Ui.HeroReleaseEvent_Interstitial_SubTitle(text, hero) : null;
    }
}

/// <summary>Chooses a live event that should be announced and announces it. At most one popup is shown.</summary>
public sealed class ShowLiveEventInterstitialPopupIfNecessaryCommand(MenuSystems menus)
{
    /// <summary>Modules that only add something to an event and are no reason to announce it.</summary>
    private static readonly HashSet<LiveEventModuleType> _besides =
        [LiveEventModuleType.Unknown, LiveEventModuleType.OfferProduct, LiveEventModuleType.ShopEvent, LiveEventModuleType.RewardModifier, LiveEventModuleType.GameModifier, LiveEventModuleType.Tracker];

    private const string HomePopup = "HomePopup";

    private IFeatureUnlocker FeatureUnlocker => menus.Player.FeatureUnlocker;

    /// <returns>Whether a popup was opened.</returns>
    public bool Execute()
    {
        // New players have other things to learn first.
        if (!FeatureUnlocker.HasUnlockedQuests()) return false;
        var events = menus.Player.LiveEventsProgression;
        if (events.GetAllCurrentlyActiveLiveEvents().Find(it => !WasSeen(it) && IsWorthIt(it.components) && LiveEventInterstitialPopup.CanShow(it, menus)) is not { } liveEvent)
            return ShowShopEvents(events.GetAllCurrentlyActiveLiveEvents());
        events.MarkLiveEventAsSeen(liveEvent.liveEventId);
        if (IsMarkedBySeen(liveEvent)) FeatureUnlocker.TryMark(Seen.LiveEvent, [liveEvent.liveEventId.GetStringValue()!]);
        menus.liveEventInterstitialPopup.Get()!.Show(liveEvent);
        return true;
    }

    /// <summary>Announces new offers of a shop that exists only for an event. Shops are checked in their order on the home screen.</summary>
    private bool ShowShopEvents(List<LiveEventProgressionData> liveEvents)
    {
        var views = ((ViewsConfig)menus.Player.ViewsConfig).ProductViewsConfig;
        var panels = ((ViewsConfig)menus.Player.ViewsConfig).PanelContainerViewsConfig;
        List<(int Priority, string Place, List<OfferThatNeedsToBeShown> Offers)> shelves = [];
        foreach (var liveEvent in liveEvents)
            foreach (var shop in liveEvent.GetAllComponents<ShopEventModuleData>())
            {
                if (string.IsNullOrEmpty(shop.displayLocation)) continue;
                var offers = menus.Player.productsProgression.GetOffersThatNeedToBeShown(views.GetDisplayLocationsUsedByDisplayLocation(shop.displayLocation));
                if (offers.Count > 0 && views.IsViewLockUnlocked(panels.GetPanelContainerViewLockId(shop.displayLocation, HomePopup), liveEvent.liveEventId))
                    shelves.Add((panels.GetSortPriorityForDisplayLocationInDisplayLocation(shop.displayLocation, HomePopup), shop.displayLocation, offers));
            }
        if (shelves.Count == 0) return false;
        var (_, place, newOffers) = shelves.MinBy(it => it.Priority);
        ((IViewCommandExecutor)menus.viewCommandExecutor).ShowShopPopup(place, newOffers);
        return true;
    }

    /// <summary>
    /// Whether the event is marked as seen when it is announced. All others count as announced once they were started, but the pages of these events start them without an announcement.
    /// </summary>
    private static bool IsMarkedBySeen(LiveEventProgressionData liveEvent) => liveEvent.HasComponent<LegendaryHeroEventDataModule>() || liveEvent.HasComponent<SeasonalEventModuleData>();

    private bool WasSeen(LiveEventProgressionData liveEvent)
    {
        return IsMarkedBySeen(liveEvent) ? Has(Seen.LiveEvent) : liveEvent.started || Has(Seen.MachinesOfWarEvent) || Has(Seen.CampaignEvent);

        bool Has(Seen mark) => FeatureUnlocker.Has(mark, [liveEvent.liveEventId.GetStringValue()!]);
    }

    /// <summary>Whether an event should be announced: its first module that is more than an addition decides. Events with a battle pass have their own announcement.</summary>
    private bool IsWorthIt(List<LiveEventProgressionDataModule>? components)
    {
        if (components == null || components.Exists(it => it.type == LiveEventModuleType.WelcomeBack)) return false;
        var qualifies = false;
        foreach (var module in components.Where(it => it.type is not (LiveEventModuleType.Unknown or LiveEventModuleType.OfferProduct)))
        {
            if (module.type == LiveEventModuleType.BattlePassEventModule) return false;
            if (qualifies) return true;
            if (_besides.Contains(module.type)) continue;
            if (!IsUnlocked(module.type)) return false;
            qualifies = true;
        }
        return qualifies;
    }

    private bool IsUnlocked(LiveEventModuleType module) => module switch
    {
        LiveEventModuleType.HeroReleaseEvent => FeatureUnlocker.HasUnlockedHeroReleaseEvent(), LiveEventModuleType.SeasonalEvent => FeatureUnlocker.HasUnlockedSeasonalEvent(),
        LiveEventModuleType.LegendaryHeroEvent => FeatureUnlocker.HasUnlockedLegendaryEvent(), LiveEventModuleType.LinearHeroEvent => FeatureUnlocker.HasUnlockedLinearHeroEvent(),
        LiveEventModuleType.SyncPvpEvent => FeatureUnlocker.HasUnlockedSyncPvp(), LiveEventModuleType.MowEvent => FeatureUnlocker.HasUnlockedMowEvent(),
        LiveEventModuleType.CampaignEvent => FeatureUnlocker.HasUnlockedCampaignEvent(), _ => true,
    };
}

/// <summary>All rewards of an event, with the points that each needs.</summary>
public sealed class MilestoneRewardsPopup : PanelPopup
{
    private const float TileWidth = 186, TileHeight = 236, Most = 1100;

    private Image _sign = null!;
    private TextLabel _currentAmount = null!;
    private Localize _about = null!;
    private WidgetList<SummoningPortalRewardInspectionWidget> _rewards = null!;
    private ScrollRect _scroll = null!;

    protected override string Title => TermOf(KalnLocalization.Ui.MilestoneRewardsPopup_Headline);

    /// <param name="rewards">The rewards. One without a cost can't be reached by points.</param>
    /// <param name="sign">The icon of the event's points; null for the usual one.</param>
    /// <param name="about">The text that explains where points come from.</param>
    public void Show(IEnumerable<(Reward Reward, int? Cost)> rewards, int currentAmount, Sprite? sign, Action<Localize>? about = null)
    {
        ReturnAllTrackedInstancesToPool();
        _about.SceneObject.SetActive(about != null);
        about?.Invoke(_about);
        _sign.Sprite = sign ??= RewardWidget.SignOf(ResourceType.scorePoints).Sprite;
        _currentAmount.Text = Numbers.Write(currentAmount);
        var hasNext = false;
        var all = rewards.ToList();
        foreach (var (i, (reward, cost)) in all.Index())
        {
            var isNext = !hasNext && cost > currentAmount;
            hasNext |= isNext;
            _rewards.Add().Show(new(reward, cost ?? 0, isNext, false, cost <= currentAmount, "star", i == all.Count - 1, IsTotal: true, CostPicture: sign));
        }
        AnimateShow();
        _scroll.FitHeight(Most);
    }

    protected override void Build()
    {
        var points = Row(Body, 12);
        points.ChildAlignment = Align.MiddleCenter;
        _sign = Sign("star", "white", points, 48);
        _currentAmount = Text("", "title", points).In("gold");
        _about = Text("", "body.center", Body).SceneObject.Add<Localize>();
        var list = Scroll(Body);
        _scroll = list.Transform.Parent!.SceneObject.Get<ScrollRect>()!;
        var grid = Grid(list, TileWidth, 20);
        // The arrow of a row's last tile reaches out of it, which needs some padding.
        grid.Padding = new(28, 28, 0, 0);
        _rewards = new(this, grid, TileWidth, TileHeight);
    }
}

// Announcements of events
public sealed partial class ViewCommandExecutor
{
    public bool ShowLiveEventInterstitialPopupIfNecessary() => new ShowLiveEventInterstitialPopupIfNecessaryCommand(menus).Execute();

    public void ShowMilestoneRewardsPopup(List<PossibleReward> rewards, int currentAmount, Func<Sprite?>? getEventPointSprite, Action<Localize>? about) =>
        menus.milestoneRewardsPopup.Get()!.Show(rewards.Where(it => it.Reward != null).Select(it => (it.Reward!, it.Cost?.Amount)), currentAmount, getEventPointSprite?.Invoke(), about);

    public void ShowMilestoneRewardsPopup(List<MilestoneReward> rewards, int currentAmount, Func<Sprite?>? getEventPointSprite) =>
        ShowMilestoneRewardsPopup(rewards.ConvertAll(it => it.ToPossibleReward()), currentAmount, getEventPointSprite, null);
}
