using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>An offer, an event or news that a poster shows, mostly because it ends soon.</summary>
/// <param name="Title">The title in the player's language, like the text below it.</param>
/// <param name="Unit">The unit on the poster; null for none.</param>
/// <param name="Thing">The thing on the poster, when there is no unit.</param>
public sealed record PointOfInterest(string Title, string Below, string? Unit, string Rarity, Func<TimeSpan?> TimeLeft, Action OnTapped, string Thing = "")
{
    /// <summary>The file and folder of a picture that came with the news. It replaces the thing.</summary>
    public (string File, string Folder)? Picture { get; init; }

    /// <summary>Draws the picture of a thing that has no name.</summary>
    public Func<Sprite>? Draw { get; init; }

    /// <summary>The offer, whose poster has the layout of the configuration; null for other posters.</summary>
    public OfferProduct? Offer { get; init; }

    /// <summary>How high the title reaches, with the text below it.</summary>
    private const float TitleHeight = 92;

    /// <param name="onTapped">Called on a tap; null to use <see cref="OnTapped"/>.</param>
    public Button Show(EngineObject parent, float width, float height, Action? onTapped = null)
    {
        var poster = Poster(Title, Below, Unit == null ? null : UnitArt.Look(Unit), Rarity, parent, Align.UpperLeft, 0, 0, width, height).Tap(onTapped ?? OnTapped);
        if (TimeLeft() != null)
        {
            var time = At(Row(poster), Align.UpperLeft, 12, -12, 0, 48);
            time.SceneObject.Add<FitContent>().Width = true;
            var clock = SimpleCooldownClockTimer.In(time);
            clock.Format = static left => left;
            clock.Show(() => TimeLeft() ?? default);
        }
        var figure = poster.GetInChildren<ParallaxingTransform>(inactive: true).First().Transform;
        if (Picture is var (file, folder) && NewsPicture.Show(Shape.New<Image>("Picture", "", figure).Stretch(), file, folder, width, height, endsTexture: MemoryGameConfigToggles.headlineViewDestroyTextures)) return poster;
        // It ends above the title, which may be as wide as the poster.
        var size = height - TitleHeight;
        if (Draw != null) Parts.Picture(Draw(), figure, Align.UpperRight, -16, -4, size, size);
        else if (Thing != "") Parts.Thing(Thing, Rarity, figure, Align.UpperRight, -16, -4, size);
        return poster;
    }
}

/// <summary>Posters side by side, which change by themselves and can be swiped. A single one does not move.</summary>
public sealed class PointOfInterestCarousel : Behaviour, IPoolableScrollRectContentPool, IPoolableRectDataSource
{
    private const float NewsHeadlineUpdateDelay = 4, NewsHeadlineUpdateDelayAfterMove = 8;

    /// <summary>The seconds after an automatic change in which a tap was meant for the previous poster, of which half is still visible at first.</summary>
    private const float LateTap = 0.8f;

    /// <summary>The size of the area around the posters, as a share of their height. While the mouse is there they don't change, as it is probably on its way to them.</summary>
    private const float Near = 0.5f;

    private readonly List<Image> _dots = [];
    private readonly IntervalScheduler _rotation = new(NewsHeadlineUpdateDelay);
    private IWidgetOwner? _owner;
    private InfiniteScrollRect _scrollRect = null!;
    private InfiniteScrollRectSnap _scrollRectSnap = null!;
    private RectTransform _pageControl = null!;
    private List<PointOfInterest> _all = [];
    private bool _isMouseHere;
    private Vector2 _pointer;
    private double _pressed;

    /// <summary>The last automatic change: the new poster's index, the time, and the previous poster.</summary>
    private (int Index, double Time, PointOfInterest? Before) _turned;

    /// <param name="owner">The screen that owns the widgets of offers; null when there are no offers.</param>
    public static PointOfInterestCarousel Create(EngineObject parent, IWidgetOwner? owner = null)
    {
        var it = Shape.New<RectTransform>("PointsOfInterest", "", parent).SceneObject.Add<PointOfInterestCarousel>();
        it._owner = owner;
        it._scrollRect = InfiniteScrollRect.Create(it, it, it);
        it._scrollRectSnap = it._scrollRect.SceneObject.Add<InfiniteScrollRectSnap>();
        (it._scrollRectSnap.OnSnapping, it._scrollRectSnap.OnEndDragging) = (it.ShowDots, () =>
        {
            it._rotation.SetInterval(NewsHeadlineUpdateDelayAfterMove);
            it._rotation.Restart();
        });
        it._pageControl = At(Shape.New<RectTransform>("Pages", "", it), Align.UpperRight, -18, -18, 10, 10);
        return it;
    }

    public int Count => _all.Count;

    /// <summary>Shows the posters. The first one stays for the full time.</summary>
    public void Show(List<PointOfInterest> all)
    {
        _rotation.SetInterval(NewsHeadlineUpdateDelay);
        _rotation.Restart();
        // The widgets of offers went back to the pool when the page was left, so that the poster is built again.
        if (!Update(all) && all.Exists(static it => it.Offer != null)) _scrollRect.Show(_scrollRect.CurrentIndex());
        _turned = default;
    }

    /// <summary>Updates the posters while the page is open. Those that stay are not interrupted.</summary>
    /// <returns>Whether the posters have changed.</returns>
    public bool Update(List<PointOfInterest> all)
    {
        var isSame = _all.Select(it => (it.Title, it.Below)).SequenceEqual(all.Select(it => (it.Title, it.Below)));
        var seen = _all.Count > 0 ? _all[Wrap(_scrollRect.CurrentIndex())] : null;
        _all = all;
        if (isSame) return false;
        _turned = (0, Clock.RealNow, seen);
        foreach (var dot in _dots) Destroy(dot.SceneObject);
        _dots.Clear();
        for (var i = 0; i < all.Count && all.Count > 1; i++) _dots.Add(Sign("dot", "muted", _pageControl, Align.UpperRight, (i - all.Count + 1) * 24, 4, 18));
        _scrollRect.Interactable = all.Count > 1;
        if (all.Count == 0) _scrollRect.Clear();
        else ShowPage(0);
        return true;
    }

    /// <summary>Stops the automatic change, for example during a tutorial.</summary>
    public void ForceDisableAutoRotation(bool disable)
    {
        if (disable == _rotation.IsPaused) return;
        KalnViewLogger.Log("ForceDisableAutoRotation", KalnCore.LogTopic.PointOfInterestCarousel, KalnCore.LogLevel.Info, KalnCore.StackDict.New("disable", disable));
        _rotation.IsPaused = disable;
    }

    SceneObject IPoolableScrollRectContentPool.GetObject(int index) => Shape.New<RectTransform>("Poster", "", this).SceneObject;

    void IPoolableScrollRectContentPool.ReturnObject(SceneObject it)
    {
        foreach (var widget in it.GetInChildren<BremTemplateOfferWidget>(inactive: true)) widget.ReturnToPool();
        Destroy(it);
    }

    void IPoolableRectDataSource.ProvideData(SceneObject place, int index)
    {
        var (point, size) = (_all[Wrap(index)], place.Get<RectTransform>()!.Rect.Size);
        if (point.Offer is { } offer && _owner != null) KalnWidgets.CreateCarouselOfferWidget(offer, PointsOfInterest.DisplayLocation, _owner, place.Transform, () => Open(index));
        else point.Show(place, size.X, size.Y, () => Open(index));
        place.Add<RectMask>();
        place.Add<ParallaxScroll>();
    }

    protected override void OnFrame()
    {
        FollowMouse();
        if (_all.Count == 0 || _scrollRectSnap.IsDragged || _scrollRectSnap.IsSnapping || _isMouseHere || _scrollRect.IsChosen) _rotation.Restart();
        if (!_rotation.IsScheduled()) return;
        // Only the first change after a swipe waits longer.
        _rotation.SetInterval(NewsHeadlineUpdateDelay);
        _rotation.Restart();
        if (_all.Count > 1)
        {
            _turned = (_scrollRect.CurrentIndex() + 1, Clock.RealNow, _all[Wrap(_scrollRect.CurrentIndex())]);
            _scrollRectSnap.NextScreen();
        }
        // A single poster is filled again, as its remaining time has changed.
        else ShowPage(0);
    }

    private void Open(int index)
    {
        // For a finger the time of the touch counts: it may have been held down for a while.
        var aimed = Devices.Fingers.Count > 0 ? _pressed : Clock.RealNow;
        var isLate = index == _turned.Index && aimed - _turned.Time < LateTap;
        (isLate && _turned.Before is { } before ? before : _all[Wrap(index)]).OnTapped();
    }

    /// <summary>Checks whether the mouse is near the posters, which then don't change. Fingers are left out, as they leave the pointer where they have tapped.</summary>
    private void FollowMouse()
    {
        if (Devices.Fingers.Any(static it => it.Phase == TouchPhase.Began)) _pressed = Clock.RealNow;
        if (Devices.Fingers.Count == 0 && Devices.Pointer != _pointer)
        {
            var (place, pointer) = (RectTransform.OnScreen(), Devices.Pointer);
            var (beside, near) = (Vector2.Abs(pointer - place.Center) - place.Size / 2, place.Size.Y * Near);
            _isMouseHere = beside.X < near && beside.Y < near;
        }
        _pointer = Devices.Pointer;
    }

    private void ShowPage(int index)
    {
        _rotation.Restart();
        _scrollRect.Show(index);
        ShowDots(index);
    }

    private void ShowDots(int index)
    {
        foreach (var (i, dot) in _dots.Index()) dot.Color = Theme.Color(i == Wrap(index) ? "gold" : "muted");
    }

    private int Wrap(int index) => (index % _all.Count + _all.Count) % _all.Count;
}

/// <summary>Chooses what is shown on posters: first offers, then running events, then news.</summary>
/// <param name="hasPage">Tells whether a page exists, so that no poster leads nowhere.</param>
public sealed class PointsOfInterest(UserProgression player, IViewCommandExecutor commands, Func<ScreenType, bool> hasPage)
{
    internal const string DisplayLocation = "HomeScreen";

    /// <summary>The events whose missing hero was logged. The posters are asked for every second, but each is logged once.</summary>
    private readonly HashSet<LiveEventId> _withoutHero = [];

    public List<PointOfInterest> Get() => [.. GetOffers(), .. GetEvents(), .. GetHeadlines(), .. GetPortal()];

    /// <summary>The offers with a poster, in the order of their priorities. Those that only real money could buy are left out.</summary>
    private IEnumerable<PointOfInterest> GetOffers() => player.productsProgression.GetVisibleProductsInDisplayLocation(DisplayLocation).OfType<OfferProduct>()
        .Where(it => it.CanBePaid(player.adsProgression)).Select(offer => (Offer: offer, View: GetView(offer))).Where(it => it.View != null).OrderBy(it => it.View!.priority ?? 0).Select(it => ToPoint(it.Offer));

    private ProductViewsConfig Views => ((ViewsConfig)player.ViewsConfig).ProductViewsConfig;

    private ProductViewConfig? GetView(OfferProduct offer)
    {
        var state = offer.GetPurchaseState(player.TimeSource.GetServerTimeUtcAsDateTime());
        return Views.HasViewConfigForDisplayLocation(offer, DisplayLocation, state) && Views.GetProductViewLayoutConfig(offer, DisplayLocation, state, out _, out var view) ? view : null;
    }

    /// <summary>The running events in which the player can fight, except in their last minute.</summary>
    public IEnumerable<PointOfInterest> GetEvents() => player.LiveEventsProgression.GetAllCurrentlyActiveLiveEvents()
        .Where(it => !it.HasEndTime() || it.GetTimeLeft(player.TimeSource) >= TimeSpan.FromMinutes(1)).Select(ToPoint).OfType<PointOfInterest>();

    /// <summary>The running events without a page, which add rewards to battles.</summary>
    public IEnumerable<PointOfInterest> GetExtraRewards() =>
        player.LiveEventsProgression.GetAllCurrentlyActiveLiveEvents().Where(it => LiveEventFace.Of(it) == null).Select(ToPoint).OfType<PointOfInterest>();

    private PointOfInterest ToPoint(OfferProduct offer) => new(
        Views.GetProductName(offer.TryGetProductId(), DisplayLocation), $"{offer.offerProductId}", null, "",
        () => offer.GetPurchasableEndTime() == null ? null : offer.GetPurchasableTimeLeft(player.TimeSource.GetServerTimeUtcAsDateTime()),
        () =>
        {
            // The configuration can define another target than the shop.
            if (Views.GetOnPressed(offer, DisplayLocation, offer.GetPurchaseState(player.TimeSource.GetServerTimeUtcAsDateTime())) is { Length: > 0 } link) commands.ToDeepLinks(link, offer);
            else commands.ToStoreTab(offer);
        }) { Offer = offer };

    private PointOfInterest? ToPoint(LiveEventProgressionData liveEvent)
    {
        Func<TimeSpan?> timeLeft = () => liveEvent.HasEndTime() ? liveEvent.GetTimeLeft(player.TimeSource) : null;
        if (LiveEventFace.Of(liveEvent) is { HasPoster: true } face)
        {
            if (face == LiveEventFace.Legendary && player.UnitProgression.GetPropertiesForUnit(face.Hero(player, liveEvent)) == null && _withoutHero.Add(liveEvent.liveEventId))
                KalnViewLogger.Log($"Cannot find unlockable Hero for LEG event {liveEvent.liveEventConfigId} {liveEvent.liveEventId}", KalnCore.LogTopic.LiveEvent, KalnCore.LogLevel.Error);
            return face.IsUnlocked(player.FeatureUnlocker) && hasPage(face.Screen) && face.Hero(player, liveEvent) is var hero
                ? new(face == LiveEventFace.Legendary ? HudTexts.Get("UI/GameMode_Name_LegendaryEvent") : face.Title(player, liveEvent), Summarise(face, liveEvent, hero), hero, face.Rarity, timeLeft, () => face.Open(commands)) : null;
        }
        if (!liveEvent.TryGetComponent<GameModeExtraRewardEventModuleData>(out var extra)) return null;
        var (title, below) = (extra.config?.PreviewTitleLocaKey ?? "UI/Home_ExtraRewards", extra.config?.PreviewSubtitleLocaKey);
        return new(HudTexts.Get(title), below == null ? "" : HudTexts.Get(below), null, "uncommon", timeLeft, () => commands.ShowLiveEventPopup(liveEvent))
        {
            Draw = () => RelevantLiveEventsWidget.PictureOf(extra.config?.VisualId, extra.rewards, 256),
        };
    }

    /// <summary>Tells which hero the event brings, and how.</summary>
    private string Summarise(LiveEventFace face, LiveEventProgressionData liveEvent, string? hero)
    {
        if (string.IsNullOrEmpty(hero)) return "";
        if (face == LiveEventFace.HeroRelease && player.HeroReleaseEventProgression.GetFactionId(liveEvent) is { Length: > 0 } people)
            return HudTexts.Get(KalnLocalization.HeroReleaseScreenLoca.Interstitial_InfoText, hero, people);
        if (face == LiveEventFace.Legendary && player.LegendaryEventProgression.GetFactionId() is { Length: > 0 } faction)
            return HudTexts.Get(KalnLocalization.LegendaryEvent.Interstitial_InfoText, hero, faction);
        return LiveEventFace.NameOf(hero);
    }

    internal void Open(HeadlineDTO headline)
    {
        if (headline.data is NewsItemData) commands.ToDoduvAdo(null, headline);
        else if (headline.data is DoduvAdoHeadlineData post) commands.ToDoduvAdo(post.entryId);
        else if (headline.data is ActionableItemData item) Warn($"Unknown actionable type: {item.action}");
        else Warn($"Unknown highlight type: {headline.data?.type}");

        static void Warn(string message) => KalnViewLogger.Log(message, KalnCore.LogTopic.Newsfeed, KalnCore.LogLevel.Warning);
    }

    /// <summary>The news of the feed, followed by those that come with the game.</summary>
    private IEnumerable<PointOfInterest> GetHeadlines() => (player.FeatureUnlocker.HasUnlockedNewsfeedVisibility() ? player.NewsfeedManager.GetHeadlines() ?? [] : []).AsEnumerable().Reverse()
        .Concat(BuiltInHeadlines.All).Select(it =>
        {
            var entryId = (it.data as DoduvAdoHeadlineData)?.entryId;
            var picture = entryId == null ? it.name : player.NewsfeedManager.GetBlogPost(entryId)?.mainImageFileName;
            var hero = NewsPicture.GetHero(picture);
            var thing = picture?.Split(':', '@') is ["thing", var name, ..] ? name : null;
            return new PointOfInterest(Read(it.headline), Read(it.subheadline), hero, "uncommon", () => null, () => Open(it), hero != null ? "" : thing ?? "scroll")
            {
                Picture = hero == null && thing == null && entryId != null && player.NewsfeedManager.GetMainImagePathForEntry(entryId) is { } file
                    ? (Path.GetFileName(file), Path.GetDirectoryName(file)!) : null,
            };

            // News of the feed are texts, those of the game are terms.
            string Read(string? words) => it.category == HeadlineCategory.BuiltIn ? HudTexts.Get(words ?? "") : words ?? "";
        });

    /// <summary>A poster for the portal, while the player has tokens for it.</summary>
    private IEnumerable<PointOfInterest> GetPortal()
    {
        var tokens = player.resourceProgression.GetResourceAmount(ResourceType.summoningToken);
        if (tokens > 0)
            yield return new(
                HudTexts.Get("UI/ShopScreen_Categories_Title_SummoningPortal"), HudTexts.Get("UI/Portal_Tokens", ("AMOUNT", Numbers.Write(tokens))), null, "epic", () => null,
                () => commands.ToStoreTab(SummoningPortalScreen.DisplayLocation), "block");
    }
}
