using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The live events that make a game mode worth more now. Hidden when there are none.</summary>
public sealed partial class RelevantLiveEventsWidget : Behaviour
{
    public enum Context { BattleScreen = 0, GameModeScreen = 1 }

    /// <summary>What the badges are about.</summary>
    public enum Deed { Battle = 0, BattleOrRaid = 1, Raid = 2 }

    /// <summary>Between badges that are smaller than usual.</summary>
    public const float SmallSpacing = 8;
    private const float BadgeSize = 84;

    /// <summary>Whether there is room to say what a hero's portrait brings.</summary>
    public bool HasWords { get; set; } = true;

    /// <summary>Raids bring less: nobody is struck down in them.</summary>
    public Deed Counted { get; set; }

    /// <summary>Above the end of a battle there is no room for a popup; tooltips tell enough there.</summary>
    public bool HasPopups { get; set; } = true;

    /// <summary>Whoever lost may have earned more of all else, but nothing for the pass.</summary>
    public bool HasPassPoints { get; set; } = true;

    internal RectTransform PreviewWidgetsContainer = null!;
    private ILiveEventsProgression? _liveEventsProgression;
    private IHeroReleaseEventProgression? _heroReleaseEvent;
    private IBattlePassProgression? _battlePass;
    private IFeatureUnlocker? _featureUnlocker;
    private float _badgeSize = BadgeSize;
    private readonly IntervalScheduler _everySecond = new(1);
    private List<LiveEventProgressionData> _running = [];

    /// <summary>None where nothing is promised any more.</summary>
    private Action? _showAnew;

    public void Init(
        ILiveEventsProgression? liveEventsProgression, IHeroReleaseEventProgression? heroReleaseEventProgression,
        IBattlePassProgression? battlePassProgression, IFeatureUnlocker? featureUnlocker) =>
        (_liveEventsProgression, _heroReleaseEvent, _battlePass, _featureUnlocker) = (liveEventsProgression, heroReleaseEventProgression, battlePassProgression, featureUnlocker);

    /// <summary>Of those that are shown.</summary>
    public int Count => PreviewWidgetsContainer.ChildCount;

    /// <param name="interactive">A tap on a badge tells what the event brings here, and of one that only gives more, all about it.</param>
    public void Show(GameMode gameMode, bool interactive, Context context)
    {
        Clear();
        var commands = !HasPopups ? null : (GetInParents<IWidgetOwner>(inactive: true)?.WidgetPool as WidgetPool)?.Menus?.viewCommandExecutor;
        // All other popups with badges lead into a battle.
        var isBeforeBattle = Counted != Deed.Raid && GetInParents<KalnBasePopup>(inactive: true) != null;
        var liveEvents = _liveEventsProgression?.GetAllCurrentlyActiveLiveEvents() ?? [];
        (_running, _showAnew) = (liveEvents, HasPopups ? () => Show(gameMode, interactive, context) : null);
        // What gives more comes first.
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
            // The event may end while a popup is open, and then nobody could say whose it was.
            var faction = _heroReleaseEvent.GetFactionId() ?? "";
            var badge = Pieces.Row(PreviewWidgetsContainer, 6);
            Shape.New<Image>("LiveEvent", "icon", badge).Size(_badgeSize, _badgeSize).Sprite = PortraitArt.Get(UnitArt.Look(release.unlockableHero.heroId), 128);
            // Where a battle's rewards are listed, the points stand among them: here only what they count for.
            var isListed = context == Context.BattleScreen;
            if (HasWords) Pieces.Text("", _badgeSize < BadgeSize ? "caption" : "body", badge).In("text").Rim()
                .Say(isListed ? "UI/HeroReleaseEvent_Name" : "UI/Sign_EventPoints", ("FACTION", KalnLocalization.Units.FactionNameTerm(faction))).Wrap = false;
            if (interactive) badge.Explain((title, text) => KalnLocalization.Tooltips.HeroReleaseEvent_Info(title, text, faction), ArrowPosition.Up);
        }
        if (HasPassPoints && context != Context.GameModeScreen && _battlePass?.TryGetModelOfCurrentlyActiveEvent(out var pass) == true && _battlePass.GetsPointsFromGameMode(gameMode)
            // A full pass takes no more.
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
                // One text may tell of several.
                foreach (var tracker in trackers.DistinctBy(it => it.locaKey)) rows.AddDescription(text => KalnLocalization.HomeScreenEvents.TrackerDescription(text, tracker));
                if (isOnlyForBattles) rows.AddDescription(text => text.Show("UI/Sign_NotForRaids"));
            });
            if (isOnlyForBattles) Pieces.Text("UI/Sign_OnlyForBattles", "caption", PreviewWidgetsContainer).In("muted+30");
        }

        // What counts everywhere is no reason to fight here.
        bool IsHere(object it) => it is IGameModeRestrictions restricted && restricted.IsGameModeAllowed(gameMode);

        Image Add(Sprite picture, Action<DynamicTooltipDefinition> explain, Action? onTap = null)
        {
            var badge = Shape.New<Image>("LiveEvent", "icon", PreviewWidgetsContainer).Size(_badgeSize, _badgeSize);
            badge.Sprite = picture;
            if (!interactive) return badge;
            // What is explained to a resting pointer already leaves taps alone.
            return onTap == null ? badge.Explain(explain, ArrowPosition.Up) : badge.TellAtRest(static () => { }).Explain(explain, ArrowPosition.Up).Tap(onTap);
        }
    }

    /// <summary>Of an event that gives more than usual.</summary>
    /// <param name="rewards">What there is more of, for events without a picture of their own.</param>
    public static Sprite PictureOf(string? visualId, GameModeExtraRewardEventModuleData.Rewards? rewards, int size = 128) => visualId switch
    {
        "doublegold" => ThingArt.Get("coins", "uncommon", size),
        "doublexp" => ThingArt.Get("book", "rare", size),
        _ when rewards?.IsXp() == true => ThingArt.Get("book", "rare", size),
        _ when rewards?.resource is { id: { } id } resource => RewardWidget.PictureOf(Reward.ForResource(resource.category, id, 1)).Sprite,
        _ => ThingArt.Get("gift", "rare", size),
    };

    /// <summary>Of an event that another one names, whether it runs or not.</summary>
    /// <returns>None for kinds that have no badge.</returns>
    public static Sprite? PictureOf(SummoningPortalEventConfigModel.FeaturedLiveEvent featured) => featured switch
    {
        { type: LiveEventModuleType.BattleEndReward, visualId: { } visual } => PictureOf(visual, null),
        { type: LiveEventModuleType.HeroReleaseEvent, unitId: { } unit } => RewardWidget.PictureOf(unit),
        { type: LiveEventModuleType.BattlePassEventModule } => RewardWidget.PictureOf(Reward.ForXp(Reward.BattlePassXpId, 1)).Sprite,
        { type: LiveEventModuleType.HomeScreenEvent } => HomeScreenEventWidget.GetPicture(featured.visualId ?? ""),
        _ => null,
    };

    /// <summary>How many times as much there is.</summary>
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

    /// <summary>An event may end while the player still thinks about the battle.</summary>
    protected override void OnFrame()
    {
        if (_showAnew is { } show && _everySecond.IsScheduled() && !_running.SequenceEqual(_liveEventsProgression?.GetAllCurrentlyActiveLiveEvents() ?? [])) show();
    }

    /// <summary>A strip that takes place only while it shows something.</summary>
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
