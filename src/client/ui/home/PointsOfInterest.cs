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

/// <summary>Posters beside each other. They go on by themselves and follow a finger; a single one stands still.</summary>
public sealed class PointOfInterestCarousel : Behaviour, IPoolableScrollRectContentPool, IPoolableRectDataSource
{
    private const float NEWS_HEADLINE_UPDATE_DELAY = 4, NEWS_HEADLINE_UPDATE_DELAY_AFTER_MOVE = 8;

    private readonly List<Image> _dots = [];
    private InfiniteScrollRect _scrollRect = null!;
    private InfiniteScrollRectSnap _scrollRectSnap = null!;
    private RectTransform _pageControl = null!;
    private List<PointOfInterest> _all = [];
    private bool _isAutoRotationForceDisabled;
    private float _nextDelay;
    private double _next;

    public static PointOfInterestCarousel Create(EngineObject parent)
    {
        var it = Shape.New<RectTransform>("PointsOfInterest", "", parent).SceneObject.Add<PointOfInterestCarousel>();
        it._scrollRect = InfiniteScrollRect.Create(it, it, it);
        it._scrollRectSnap = it._scrollRect.SceneObject.Add<InfiniteScrollRectSnap>();
        (it._scrollRectSnap.OnSnapping, it._scrollRectSnap.OnEndDragging) = (it.ShowDots, () => it._nextDelay = NEWS_HEADLINE_UPDATE_DELAY_AFTER_MOVE);
        it._pageControl = At(Shape.New<RectTransform>("Pages", "", it), Align.UpperRight, -18, -18, 10, 10);
        return it;
    }

    public int Count => _all.Count;

    public void Show(List<PointOfInterest> all)
    {
        var isSame = _all.Select(it => (it.Title, it.Below)).SequenceEqual(all.Select(it => (it.Title, it.Below)));
        (_all, _nextDelay) = (all, NEWS_HEADLINE_UPDATE_DELAY);
        if (isSame) return;
        foreach (var dot in _dots) Destroy(dot.SceneObject);
        _dots.Clear();
        for (var i = 0; i < all.Count && all.Count > 1; i++) _dots.Add(Sign("dot", "muted", _pageControl, Align.UpperRight, (i - all.Count + 1) * 24, 4, 18));
        _scrollRect.Interactable = all.Count > 1;
        if (all.Count == 0) _scrollRect.Clear();
        else ShowPage(0);
    }

    /// <summary>While a tutorial speaks nothing else moves.</summary>
    public void ForceDisableAutoRotation(bool disable) => _isAutoRotationForceDisabled = disable;

    SceneObject IPoolableScrollRectContentPool.GetObject(int index) => Shape.New<RectTransform>("Poster", "", this).SceneObject;
    void IPoolableScrollRectContentPool.ReturnObject(SceneObject it) => Destroy(it);

    void IPoolableRectDataSource.ProvideData(SceneObject place, int index)
    {
        var (it, size) = (_all[Wrap(index)], place.Get<RectTransform>()!.Rect.Size);
        var time = it.TimeLeft() is { } left ? TimeStringUtil.GetPrimaryTimeLeft(left) : "";
        var poster = Poster(it.Title, it.Below, it.Unit == null ? null : UnitArt.Look(it.Unit), it.Rarity, place, Align.UpperLeft, 0, 0, size.X, size.Y, time).Tap(it.OnTapped);
        if (it.Thing != "") Thing(it.Thing, it.Rarity, poster, Align.MiddleRight, -16, 22, size.Y * 0.72f);
    }

    protected override void OnFrame()
    {
        if (_all.Count == 0 || _scrollRectSnap.IsDragged || _scrollRectSnap.IsSnapping) _next = Clock.RealNow + _nextDelay;
        if (_isAutoRotationForceDisabled || Clock.RealNow < _next) return;
        _next = Clock.RealNow + _nextDelay;
        if (_all.Count > 1) _scrollRectSnap.NextScreen();
        // Its time has gone on.
        else ShowPage(0);
    }

    private void ShowPage(int index)
    {
        _next = Clock.RealNow + _nextDelay;
        _scrollRect.Show(index);
        ShowDots(index);
    }

    private void ShowDots(int index)
    {
        foreach (var (i, dot) in _dots.Index()) dot.Color = Theme.Color(i == Wrap(index) ? "gold" : "muted");
    }

    private int Wrap(int index) => (index % _all.Count + _all.Count) % _all.Count;
}

/// <summary>What deserves a poster today: first offers, then running events, then news.</summary>
/// <param name="hasPage">No poster leads nowhere.</param>
public sealed class PointsOfInterest(UserProgression player, IViewCommandExecutor commands, Func<ScreenType, bool> hasPage)
{
    private const string DisplayLocation = "HomeScreen";

    public List<PointOfInterest> Get() => [.. player.productsProgression.GetVisibleProductsInDisplayLocation(DisplayLocation).OfType<OfferProduct>().Select(ToPoint), .. GetEvents(), .. GetHeadlines(), .. GetPortal()];

    /// <summary>Those in which the player can fight.</summary>
    public IEnumerable<PointOfInterest> GetEvents() => player.LiveEventsProgression.GetAllCurrentlyActiveLiveEvents().Where(IsOpen).Select(ToPoint).OfType<PointOfInterest>();

    private bool IsOpen(LiveEventProgressionData liveEvent)
    {
        var unlocker = player.FeatureUnlocker;
        return (!liveEvent.HasComponent<HeroReleaseEventModuleData>() || unlocker.HasUnlockedHeroReleaseEvent() && hasPage(ScreenType.HeroReleaseEvent))
            && (!liveEvent.HasComponent<LinearHeroEventModuleData>() || unlocker.HasUnlockedLinearHeroEvent() && hasPage(ScreenType.LinearHeroEvent))
            && (!liveEvent.HasComponent<LegendaryHeroEventDataModule>() || unlocker.HasUnlockedLegendaryEvent() && hasPage(ScreenType.LegendaryEvent))
            && (!liveEvent.HasComponent<SyncPvpEventModuleData>() || unlocker.HasUnlockedSyncPvp() && hasPage(ScreenType.SyncPvpEvent));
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
        if (liveEvent.HasComponent<GameModeExtraRewardEventModuleData>()) return Event(HudTexts.Get("UI/Home_ExtraRewards"), null, "uncommon", () => commands.ShowLiveEventPopup(liveEvent)) with { Thing = "coins" };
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

    private static string Name(string unitId) => HudTexts.Get(KalnLocalization.Units.UnitShortNameTerm(unitId));
}
