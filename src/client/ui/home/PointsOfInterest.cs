using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Something that runs out soon, and is worth a look before.</summary>
/// <param name="Title">In the player's language, as the line below it.</param>
/// <param name="Unit">Who it is about.</param>
/// <param name="Thing">What it is about, where that is nobody.</param>
public sealed record PointOfInterest(string Title, string Below, string? Unit, string Rarity, Func<TimeSpan?> TimeLeft, Action OnTapped, string Thing = "");

/// <summary>Shows one after another on a poster. With a single one it stands still.</summary>
public sealed class PointOfInterestCarousel : Behaviour
{
    private const float Seconds = 4;

    private readonly List<Image> _dots = [];
    private RectTransform _place = null!, _pageControl = null!;
    private List<PointOfInterest> _all = [];
    private bool _isForceDisabled;
    private double _next;
    private int _current;

    public static PointOfInterestCarousel Create(EngineObject parent)
    {
        var it = Shape.New<RectTransform>("PointsOfInterest", "", parent).SceneObject.Add<PointOfInterestCarousel>();
        it._place = Shape.New<RectTransform>("Poster", "", it).Stretch();
        it._pageControl = At(Shape.New<RectTransform>("Pages", "", it), Align.UpperRight, -18, -18, 10, 10);
        return it;
    }

    public int Count => _all.Count;

    public void Show(List<PointOfInterest> all)
    {
        var isSame = _all.Select(it => (it.Title, it.Below)).SequenceEqual(all.Select(it => (it.Title, it.Below)));
        _all = all;
        if (isSame) return;
        _current = 0;
        foreach (var dot in _dots) Destroy(dot.SceneObject);
        _dots.Clear();
        for (var i = 0; i < all.Count && all.Count > 1; i++) _dots.Add(Sign("dot", "muted", _pageControl, Align.UpperRight, (i - all.Count + 1) * 24, 4, 18));
        ShowCurrent(isNew: true);
    }

    /// <summary>While a tutorial speaks nothing else moves.</summary>
    public void ForceDisableAutoRotation(bool disable) => _isForceDisabled = disable;

    /// <summary>Shape and size of the poster follow the place that it has.</summary>
    public void Fit() => ShowCurrent(isNew: false);

    protected override void OnFrame()
    {
        if (_all.Count == 0 || _isForceDisabled || Clock.RealNow < _next) return;
        var isNew = _all.Count > 1;
        if (isNew) _current = (_current + 1) % _all.Count;
        ShowCurrent(isNew);
    }

    private void ShowCurrent(bool isNew)
    {
        _next = Clock.RealNow + Seconds;
        foreach (var old in _place) Destroy(old.SceneObject);
        if (_all.Count == 0) return;
        var (it, size) = (_all[_current], RectTransform.Rect.Size);
        if (size.X <= 0) return;
        var time = it.TimeLeft() is { } left ? TimeStringUtil.GetPrimaryTimeLeft(left) : "";
        var poster = Poster(it.Title, it.Below, it.Unit == null ? null : UnitArt.Look(it.Unit), it.Rarity, _place, Align.UpperLeft, 0, 0, size.X, size.Y, time).Tap(it.OnTapped);
        if (it.Thing != "") Thing(it.Thing, it.Rarity, poster, Align.MiddleRight, -16, 22, size.Y * 0.72f);
        if (isNew) poster.Enter(from: 0);
        foreach (var (i, dot) in _dots.Index()) dot.Color = Theme.Color(i == _current ? "gold" : "muted");
    }
}

/// <summary>What deserves a poster today: first offers, then running events, then news.</summary>
public sealed class PointsOfInterest(UserProgression player, IViewCommandExecutor commands)
{
    private const string DisplayLocation = "HomeScreen";

    public List<PointOfInterest> Get() => [.. player.productsProgression.GetVisibleProductsInDisplayLocation(DisplayLocation).OfType<OfferProduct>().Select(ToPoint), .. GetEvents(), .. GetHomeScreenEvents(), .. GetHeadlines(), .. GetPortal()];

    /// <summary>Those in which the player can fight.</summary>
    public IEnumerable<PointOfInterest> GetEvents() => player.LiveEventsProgression.GetAllCurrentlyActiveLiveEvents().Where(IsOpen).Select(ToPoint).OfType<PointOfInterest>();

    private bool IsOpen(LiveEventProgressionData liveEvent)
    {
        var unlocker = player.FeatureUnlocker;
        return (!liveEvent.HasComponent<HeroReleaseEventModuleData>() || unlocker.HasUnlockedHeroReleaseEvent())
            && (!liveEvent.HasComponent<LinearHeroEventModuleData>() || unlocker.HasUnlockedLinearHeroEvent())
            && (!liveEvent.HasComponent<LegendaryHeroEventDataModule>() || unlocker.HasUnlockedLegendaryEvent())
            && (!liveEvent.HasComponent<SyncPvpEventModuleData>() || unlocker.HasUnlockedSyncPvp());
    }

    private PointOfInterest ToPoint(OfferProduct offer)
    {
        var term = $"Offers/SpecialOffer_{offer.visualId}_Title";
        return new(HudTexts.Get(Terms.Has(term) ? term : "UI/Home_Offer"), HudTexts.Get("UI/Home_OfferBelow"), null, "legendary", () => null, () => commands.ToStoreTab(offer));
    }

    private PointOfInterest? ToPoint(LiveEventProgressionData liveEvent)
    {
        if (liveEvent.TryGetComponent<HeroReleaseEventModuleData>(out var release) && player.HeroReleaseEventProgression.GetFactionId(liveEvent) is { Length: > 0 } faction)
            return Event(HudTexts.Get("UI/HeroReleaseEvent_Name", ("FACTION", HudTexts.Get(KalnLocalization.Units.FactionNameTerm(faction)))), release.unlockableHero.heroId, "epic", () => commands.ToHeroReleaseEvent(true));
        if (liveEvent.HasComponent<LinearHeroEventModuleData>() && player.LinearHeroEventProgression.GetHeroId() is { Length: > 0 } linear)
            return Event(HudTexts.Get("UI/LinearHeroEvent_GameModeButton_Headline", ("EVENT_HERO", Name(linear))), linear, "rare", () => commands.GoToLinearHeroEvent(true));
        if (liveEvent.TryGetComponent<LegendaryHeroEventDataModule>(out var legendary))
            return Event(HudTexts.Get("UI/GameMode_Name_LegendaryEvent"), legendary.unlockableHero.heroId, "legendary", () => commands.ToLegendaryEvent(true));
        if (liveEvent.HasComponent<GameModeExtraRewardEventModuleData>()) return Event(HudTexts.Get("UI/Home_ExtraRewards"), null, "uncommon", () => commands.ShowLiveEventPopup(liveEvent));
        if (liveEvent.HasComponent<SyncPvpEventModuleData>()) return Event(HudTexts.Get("UI/Home_LiveMatches"), null, "epic", () => commands.ToSyncPvpEvent(true));
        return null;

        PointOfInterest Event(string title, string? hero, string rarity, Action onTapped) =>
            new(title, hero == null ? "" : Name(hero), hero, rarity, () => liveEvent.HasEndTime() ? liveEvent.GetTimeLeft(player.TimeSource) : null, onTapped);
    }

    /// <summary>Their words come as they are to be read.</summary>
    private IEnumerable<PointOfInterest> GetHeadlines() => !player.FeatureUnlocker.HasUnlockedNewsfeedVisibility() ? [] : (player.NewsfeedManager.GetHeadlines() ?? []).Select(it =>
        new PointOfInterest(it.headline ?? "", it.subheadline ?? "", null, "uncommon", () => null, () => commands.ToDoduvAdo((it.data as DoduvAdoHeadlineData)?.entryId, it), "scroll"));

    /// <summary>Whoever has tokens can have somebody new.</summary>
    private IEnumerable<PointOfInterest> GetPortal()
    {
        var tokens = player.resourceProgression.GetResourceAmount(ResourceType.summoningToken);
        if (tokens > 0)
            yield return new(
                HudTexts.Get("UI/ShopScreen_Categories_Title_SummoningPortal"), HudTexts.Get("UI/Portal_Tokens", ("AMOUNT", Numbers.Write(tokens))), null, "epic", () => null,
                () => commands.ToStoreTab(SummoningPortalScreen.DisplayLocation), "block");
    }

    private IEnumerable<PointOfInterest> GetHomeScreenEvents()
    {
        if (!player.FeatureUnlocker.CanDownloadDLC()) yield break;
        var events = player.HomeScreenEventProgression;
        foreach (var id in events.GetVisibleLiveEvents())
        {
            if (events.GetConfig(id) is not { } config || !player.FeatureUnlocker.HasUnlockedHomeScreenEvents(config.UnlockRequirements)) continue;
            yield return new(
                HudTexts.Get(KalnLocalization.HomeScreenEvents.GetNameTerm(config.Theme ?? "")), "", null, "rare", () => events.GetTimeLeft(id),
                () => commands.ShowHomeScreenEventRewardInspectionPopup(id));
        }
    }

    private static string Name(string unitId) => HudTexts.Get(KalnLocalization.Units.UnitShortNameTerm(unitId));
}
