using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Shows a badge for each live event that gives more rewards in a game mode. It is hidden when there are none.</summary>
public sealed partial class RelevantLiveEventsWidget : Behaviour
{
    public enum Context { BattleScreen = 0, GameModeScreen = 1 }

    /// <summary>Whether the badges tell about a battle, a raid or both.</summary>
    public enum Deed { Battle = 0, BattleOrRaid = 1, Raid = 2 }

    /// <summary>The space between badges that are smaller than usual.</summary>
    public const float SmallSpacing = 8;
    private const float BadgeSize = 84;

    /// <summary>Whether there is room for a text beside the portrait of a hero-release event.</summary>
    public bool HasWords { get; set; } = true;

    /// <summary>Whether the badges count for battles or raids. Raids bring less, as no enemy is defeated in them.</summary>
    public Deed Counted { get; set; }

    /// <summary>Whether a tap can open a popup. At the end of a battle there is no room for one, so only tooltips are shown.</summary>
    public bool HasPopups { get; set; } = true;

    /// <summary>Whether points for the battle pass are shown. A lost battle brings none, but may bring other rewards.</summary>
    public bool HasPassPoints { get; set; } = true;

    internal RectTransform PreviewWidgetsContainer = null!;
    private ILiveEventsProgression? _liveEventsProgression;
    private IHeroReleaseEventProgression? _heroReleaseEvent;
    private IBattlePassProgression? _battlePass;
    private IFeatureUnlocker? _featureUnlocker;
    private float _badgeSize = BadgeSize;
    private readonly IntervalScheduler _everySecond = new(1);
    private List<LiveEventProgressionData> _running = [];

    /// <summary>Fills the badges anew when an event ends; null after a battle, when the rewards are settled.</summary>
    private Action? _showAnew;

    public void Init(
        ILiveEventsProgression? liveEventsProgression, IHeroReleaseEventProgression? heroReleaseEventProgression,
        IBattlePassProgression? battlePassProgression, IFeatureUnlocker? featureUnlocker) =>
        (_liveEventsProgression, _heroReleaseEvent, _battlePass, _featureUnlocker) = (liveEventsProgression, heroReleaseEventProgression, battlePassProgression, featureUnlocker);

    /// <summary>The number of badges.</summary>
    public int Count => PreviewWidgetsContainer.ChildCount;

    /// <param name="interactive">Whether a tap explains a badge. For events that only raise rewards it opens their popup.</param>
    public void Show(GameMode gameMode, bool interactive, Context context)
    {
        Clear();
        var commands = !HasPopups ? null : (GetInParents<IWidgetOwner>(inactive: true)?.WidgetPool as WidgetPool)?.Menus?.viewCommandExecutor;
        // Apart from those of raids, all popups with badges lead to a battle.
        var isBeforeBattle = Counted != Deed.Raid && GetInParents<KalnBasePopup>(inactive: true) != null;
        var liveEvents = _liveEventsProgression?.GetAllCurrentlyActiveLiveEvents() ?? [];
        (_running, _showAnew) = (liveEvents, HasPopups ? () => Show(gameMode, interactive, context) : null);
        // Events that raise the rewards come first.
        foreach (var liveEvent in liveEvents)
            if (liveEvent.TryGetComponent<GameModeExtraRewardEventModuleData>(out var extra) && extra.AppliesToGameMode(gameMode) && (Counted != Deed.Raid || !extra.rewards.IsXp()))
                ShowBonus(Add(PictureOf(extra.config?.VisualId, extra.rewards),
                    rows => rows.AddTitle(text => text.Show(extra.config?.PreviewTitleLocaKey ?? "")).AddSeparator().AddDescription(text => text.Show(extra.config?.PreviewSubtitleLocaKey ?? "")),
                    commands == null ? null : () => commands.ShowLiveEventPopup(liveEvent, isBeforeBattle)),
                    extra.rewards.resource ?? extra.rewards.xpBonus);
        foreach (var liveEvent in liveEvents)
            if (liveEvent.TryGetComponent<HomeScreenEventModuleData>(out var home) && _featureUnlocker?.HasUnlockedHomeScreenEvents(home.unlockRequirements) == true) ShowHomeScreenEvent(liveEvent, home.theme ?? "");
        if (_heroReleaseEvent?.GetActiveLiveEventComponent(out var release) == true && release.AppliesToGameMode(gameMode))
        {
            // The faction is read now, since it would be unknown if the event ended while a popup is open.
            var faction = _heroReleaseEvent.GetFactionId() ?? "";
            var badge = Pieces.Row(PreviewWidgetsContainer, 6);
            Shape.New<Image>("LiveEvent", "icon", badge).Size(_badgeSize, _badgeSize).Sprite = PortraitArt.Get(UnitArt.Look(release.unlockableHero.heroId), 128);
            // Where the rewards of a battle are listed, they include the points, so the badge tells only what these are for.
            var isListed = context == Context.BattleScreen;
            if (HasWords) Pieces.Text("", _badgeSize < BadgeSize ? "caption" : "body", badge).In("text").Rim()
                .Say(isListed ? "UI/HeroReleaseEvent_Name" : "UI/Sign_EventPoints", ("FACTION", KalnLocalization.Units.FactionNameTerm(faction))).Wrap = false;
            if (interactive) badge.Explain((title, text) => KalnLocalization.Tooltips.HeroReleaseEvent_Info(title, text, faction), ArrowPosition.Up);
        }
        if (HasPassPoints && context != Context.GameModeScreen && _battlePass?.TryGetModelOfCurrentlyActiveEvent(out var pass) == true && _battlePass.GetsPointsFromGameMode(gameMode)
            // A completed pass takes no more points.
            && pass?.GetNormalTieredProgressRewardsProgress()?.HasCompletedAllUncapped() != true)
        {
            var forRaid = _battlePass.GetPointsWithBonus(_battlePass.GetPointsForRaid(gameMode));
            if (Counted != Deed.Raid) ShowPassPoints(_battlePass.GetPointsWithBonus(_battlePass.GetPointsByGameMode(gameMode)), Counted == Deed.BattleOrRaid ? forRaid : null);
            else if (forRaid > 0) ShowPassPoints(forRaid, null);
        }
        SceneObject.SetActive(PreviewWidgetsContainer.ChildCount > 0);

        void ShowPassPoints(int amount, int? forRaid)
        {
            var points = Reward.ForXp(Reward.BattlePassXpId, amount);
            var badge = Pieces.Row(PreviewWidgetsContainer, 6);
            Pieces.Sign(RewardWidget.PictureOf(points), badge, _badgeSize * 0.8f);
            Pieces.Text("", "body", badge).Say("UI/Sign_PassPoints", ("AMOUNT", amount));
            if (forRaid is { } less && less != amount) Pieces.Text("", "caption", badge).In("muted+30").Say("UI/Sign_PassPoints_Raid", ("AMOUNT", less));
            if (!interactive) return;
            if (Counted == Deed.Raid) badge.Explain((title, text) => KalnLocalization.Tooltips.BattlePass_Raid_Info(title, text, amount), ArrowPosition.Up);
            else badge.Explain((title, text) => KalnLocalization.Tooltips.BattlePass_BattleScreen_Info(title, text, gameMode, amount), ArrowPosition.Up);
        }

        void ShowHomeScreenEvent(LiveEventProgressionData liveEvent, string theme)
        {
            var modifiers = Counted == Deed.Raid ? [] : liveEvent.GetComponent<ModifierEventModuleData>()?.modifiers?.FindAll(IsHere) ?? [];
            var trackers = liveEvent.GetComponent<TrackerEventModuleData>()?.trackers?.FindAll(it => IsHere(it) && (Counted != Deed.Raid || it is TrackerConfig_RaidBattles)) ?? [];
            if (modifiers.Count + trackers.Count == 0) return;
            var isOnlyForBattles = Counted == Deed.BattleOrRaid && trackers.Count > 0 && !trackers.Exists(it => it is TrackerConfig_RaidBattles);
            Add(HomeScreenEventWidget.GetPicture(theme), rows =>
            {
                rows.AddTitle(text => KalnLocalization.HomeScreenEvents.Name(text, theme)).AddSeparator();
                foreach (var modifier in modifiers) rows.AddDescription(text => KalnLocalization.HomeScreenEvents.ModifierDescription(text, modifier));
                // Several trackers can share one text.
                foreach (var tracker in trackers.DistinctBy(it => it.locaKey)) rows.AddDescription(text => KalnLocalization.HomeScreenEvents.TrackerDescription(text, tracker));
                if (isOnlyForBattles) rows.AddDescription(text => text.Show("UI/Sign_NotForRaids"));
            });
            if (isOnlyForBattles) Pieces.Text("UI/Sign_OnlyForBattles", "caption", PreviewWidgetsContainer).In("muted+30");
        }

        // Trackers and modifiers for all game modes are left out, as they are no reason to choose this one.
        bool IsHere(object it) => it is IGameModeRestrictions restricted && restricted.IsGameModeAllowed(gameMode);

        Image Add(Sprite picture, Action<DynamicTooltipDefinition> explain, Action? onTap = null)
        {
            var badge = Shape.New<Image>("LiveEvent", "icon", PreviewWidgetsContainer).Size(_badgeSize, _badgeSize);
            badge.Sprite = picture;
            if (!interactive) return badge;
            // A badge that is explained when the pointer rests on it keeps its taps free for the popup.
            return onTap == null ? badge.Explain(explain, ArrowPosition.Up) : badge.TellAtRest(static () => { }).Explain(explain, ArrowPosition.Up).Tap(onTap);
        }
    }

    /// <summary>The picture of an event that raises rewards.</summary>
    /// <param name="rewards">The raised rewards, for events without a picture of their own.</param>
    public static Sprite PictureOf(string? visualId, GameModeExtraRewardEventModuleData.Rewards? rewards, int size = 128) => visualId switch
    {
        "doublegold" => ThingArt.Get("coins", "uncommon", size),
        "doublexp" => ThingArt.Get("book", "rare", size),
        _ when rewards?.IsXp() == true => ThingArt.Get("book", "rare", size),
        _ when rewards?.resource is { id: { } id } resource => RewardWidget.PictureOf(Reward.ForResource(resource.category, id, 1)).Sprite,
        _ => ThingArt.Get("gift", "rare", size),
    };

    /// <summary>The picture of an event that another event names, whether it is running or not.</summary>
    /// <returns>Null for kinds of events without a badge.</returns>
    public static Sprite? PictureOf(SummoningPortalEventConfigModel.FeaturedLiveEvent featured) => featured switch
    {
        { type: LiveEventModuleType.BattleEndReward, visualId: { } visual } => PictureOf(visual, null),
        { type: LiveEventModuleType.HeroReleaseEvent, unitId: { } unit } => RewardWidget.PictureOf(unit),
        { type: LiveEventModuleType.BattlePassEventModule } => RewardWidget.PictureOf(Reward.ForXp(Reward.BattlePassXpId, 1)).Sprite,
        { type: LiveEventModuleType.HomeScreenEvent } => HomeScreenEventWidget.GetPicture(featured.visualId ?? ""),
        _ => null,
    };

    /// <summary>Writes a bonus as a factor.</summary>
    internal static string WriteBonus(GameModeExtraRewardEventModuleData.Rewards.BonusReward bonus) => string.Create(Numbers.Format, $"x{(bonus.bonusPercentage + 100) / 100f:0.##}");

    private static void ShowBonus(Image badge, GameModeExtraRewardEventModuleData.Rewards.BonusReward? bonus)
    {
        if (bonus != null) Mark(badge, WriteBonus(bonus));
    }

    private static void Mark(Image badge, string number)
    {
        var (width, height) = (badge.RectTransform.SizeDelta.X, badge.RectTransform.SizeDelta.Y * 0.46f);
        var label = Pieces.Text(number, "number", badge, Align.LowerRight, 4, -4, width, height, Align.MiddleRight).Rim(4);
        (label.MinSize, label.MaxSize) = (14, height);
    }

    public void Hide()
    {
        _showAnew = null;
        Clear();
        SceneObject.SetActive(false);
    }

    /// <summary>Fills the badges anew when an event has begun or ended.</summary>
    protected override void OnFrame()
    {
        if (_showAnew is { } show && _everySecond.IsScheduled() && !_running.SequenceEqual(_liveEventsProgression?.GetAllCurrentlyActiveLiveEvents() ?? [])) show();
    }

    /// <summary>Creates a strip of badges, which takes no space while it is empty.</summary>
    public static RelevantLiveEventsWidget Create(EngineObject parent, float width, float badgeSize = BadgeSize)
    {
        var strip = Shape.New<HorizontalLayout>("LiveEvents", "", parent).Size(width, badgeSize);
        (strip.Spacing, strip.ChildAlignment) = badgeSize < BadgeSize ? (SmallSpacing, Align.MiddleLeft) : (16, Align.MiddleCenter);
        var it = strip.SceneObject.Add<RelevantLiveEventsWidget>();
        it._badgeSize = badgeSize;
        it.PreviewWidgetsContainer = strip.RectTransform;
        return it;
    }

    private void Clear()
    {
        foreach (var badge in PreviewWidgetsContainer) EngineObject.DestroyNow(badge.SceneObject);
    }
}
