using System.Collections;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<KalnShop> shop => field ??= navigation.CreateMenu<KalnShop>(it => it.Init(Player, _shop));

    /// <summary>Outlives the screen, which goes with its scene.</summary>
    private readonly KalnShop.State _shop = new();
}

/// <summary>One thing on a stage, below it the merchant with today's goods, and then what is always there.</summary>
[Route(ScreenType.Shop)]
public sealed class KalnShop : PageScreen, IOpensAt<ShopPlace>
{
    public sealed class State { public Vector2? LastScrollRectPosition; }

    private const string Placement = ShopPlaces.Shop, GemPlace = "gems", OfferPlace = "offers", MerchantPlace = "merchant", ChestPlace = "chests";
    private const float BodyShare = 0.55f;

    private UserProgression _player = null!;
    private State _state = null!;
    private PageStage _stage = null!;
    private ShopOfferPanel _offer = null!;
    private ScrollRect _scroll = null!;
    private bool _isLed;
    private ShopSoundHandler _sounds = null!;
    private bool _isCovered;
    private LayoutElement _scrollSize = null!;
    private WidgetList<PortalEntryWidget> _portals = null!;
    private WidgetList<PortalEventEntryWidget> _eventPortals = null!;
    private StandaloneShopContainer _shelves = null!;
    private WidgetList<GemSourcesWidget> _gemSources = null!;
    private readonly Dictionary<string, RectTransform> _places = [];
    private ShopPlace? _opening;
    private Routine? _filling;
    private bool _wasFilled;

    protected override string Title => "UI/Tabs_Shop";

    /// <summary>Energy is sold here.</summary>
    protected internal override IReadOnlyList<ResourceBarContentType> Resources { get; } = [ResourceBarContentType.Gold, ResourceBarContentType.Stamina, ResourceBarContentType.Gems];

    public void Init(UserProgression player, State state) => (_player, _state) = (player, state);

    /// <summary>Comes before the page shows itself.</summary>
    public void OpenAt(ShopPlace place) => _opening = place;

    public void SetWhereToFindSource(WhereToFindSource source) => _player.productsProgression.SetWhereToFindSource(source);

    public override void Show()
    {
        var isAgain = !IsHidden() && FeaturePartsToggles.IsFeaturePartEnabled("shop_scroll_to_top_on_tapping_tab");
        _player.productsProgression.FetchMerchantProductsIfNeeded();
        base.Show();
        Canvas.LayoutAll();
        if (!isAgain) ScrollToPreviouslySavedPosition();
        if (_opening?.Product is { } product) ScrollToOffer(product);
        else if (_opening?.DisplayLocation is { } place) ScrollToDisplayLocation(place);
        // Whoever chooses the tab again wants to see its beginning.
        else if (isAgain) _scroll.ScrollVerticallyToNormalizedPositionAnimated(1);
        _isLed = _opening is { Product: not null } or { DisplayLocation: not null };
        _opening = null;
    }

    public void ScrollToPreviouslySavedPosition() => _scroll.NormalizedPosition = _state.LastScrollRectPosition ?? Vector2.One;

    public void ScrollToDisplayLocation(string displayLocation)
    {
        if ((_places.GetValueOrDefault(displayLocation) ?? _shelves.Find(displayLocation)) is { } place) _scroll.ScrollVerticallyToAnimated(place);
    }

    public void ScrollToOffer(ShopProduct product)
    {
        if (_shelves.Find(product) is { } tile) _scroll.ScrollVerticallyToAnimated(tile);
    }

    /// <returns>Where what was bought begins to fly: the product, as long as it can be seen.</returns>
    public Transform GetRewardAnimationAnchorForProduct(ShopProduct product)
    {
        if (_offer.Product?.TryGetProductId() == product.TryGetProductId()) return _offer.Transform;
        var anchor = _shelves.FindRewardAnimationAnchor(product);
        return anchor is RectTransform place && _scroll.RectTransform.OnScreen().Contains(place.OnScreen().Center) ? anchor : Transform;
    }

    /// <summary>Before what they follow is given away.</summary>
    public static void ClearTrackers<T>(List<T> trackers) where T : ElementSeenTracker
    {
        foreach (var tracker in trackers)
        {
            tracker.OnHide();
            tracker.Dispose();
        }
        trackers.Clear();
    }

    protected override PageStage BuildStage() => _stage = PageStage.Hall(Head);

    protected override void Build()
    {
        _offer = ShopOfferPanel.Create(Head, Buy);
        var sheet = Shape.New<Image>("Sheet", "sheet", Body).Stretch(-PageLayout.Edge, -PageLayout.Edge * 2, -PageLayout.Edge, -PageLayout.Edge);
        (sheet.RaycastTarget, sheet.SceneObject.Add<LayoutElement>().Ignore) = (true, true);
        var list = Scroll(Body, 860, 36);
        _scroll = list.GetInParents<ScrollRect>(true)!;
        _sounds = _scroll.SceneObject.Add<ShopSoundHandler>();
        _scrollSize = _scroll.GetOrAddComponent<LayoutElement>();
        (_portals, _eventPortals, _shelves, _gemSources) = (new(this, list), new(this, list), new(this, list, Menus), new(this, list));
    }

    protected override void Fill()
    {
        Fit();
        _places.Clear();
        Stop(_filling);
        // Whoever comes for the first time begins at the top, and sees the page a little sooner than what stands on it.
        if (Pace.IsSpread && !_wasFilled && (_opening ?? new()) == new ShopPlace() && _state.LastScrollRectPosition == null) _filling = Run(FillByParts());
        else
        {
            _shelves.Show(Placement, ShowFirst());
            ShowGemSources();
        }
        _wasFilled = true;
    }

    private IEnumerator FillByParts()
    {
        // The first pause ends in the frame that shows the page.
        for (var i = 0; i < 2; i++)
        {
            Pace.Owe();
            yield return null;
        }
        var featured = ShowFirst();
        yield return null;
        for (var parts = _shelves.ShowByParts(Placement, featured); parts.MoveNext();)
        {
            // What comes later would squeeze what is there until the list has grown.
            Layout.RebuildNow(_scroll.Content);
            // The page is seen as soon as its window on the list is full.
            if (_scroll.Content.Rect.Height < _scroll.Viewport.Rect.Height) Pace.Owe();
            else while (Pace.IsHolding) yield return null;
            yield return null;
        }
        ShowGemSources();
    }

    /// <summary>What is always at the top.</summary>
    /// <returns>What need not lie on its shelf as well.</returns>
    private string? ShowFirst()
    {
        var featured = ShowOffer();
        var portal = _portals.Add();
        portal.Show();
        _places[SummoningPortalScreen.DisplayLocation] = portal.RectTransform;
        foreach (var (i, model) in SummoningPortalScreen.GetEvents(_player.SummoningPortalEventProgression).Index()) _eventPortals.Add().Show(model, i + 1);
        return featured;
    }

    private void ShowGemSources()
    {
        // Whoever is led through the shop reads enough already.
        if (!_shelves.HasOffers || Menus.TutorialStarter.IsAnyTutorialActive()) _shelves.HideRefundInfo();
        _places[GemPlace] = _gemSources.Add().RectTransform;
        _sounds.Refresh();
    }

    protected override void OnFrame()
    {
        if (_isCovered == Menus.IsPopupOpen) return;
        _isCovered = !_isCovered;
        if (_isCovered) _sounds.OnPopupShow();
        else _sounds.OnPopupHide();
    }

    protected override void OnRectChanged()
    {
        base.OnRectChanged();
        if (_scrollSize != null) Fit();
    }

    protected override void HideInternal()
    {
        Stop(_filling);
        if (!IsHidden())
        {
            // Whoever was led somewhere finds the shop as they had left it before.
            if (!_isLed) _state.LastScrollRectPosition = _scroll.NormalizedPosition;
            SetWhereToFindSource(WhereToFindSource.DidNotComeFromWhereToFind);
        }
        base.HideInternal();
    }

    /// <summary>Where the player was in it is kept elsewhere.</summary>
    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.Yes;

    protected override void UnloadInternal()
    {
        Destroy(_stage.SceneObject);
        base.UnloadInternal();
    }

    /// <summary>Upright the stage keeps its part of the page.</summary>
    private void Fit()
    {
        var isWide = PageLayout.IsWide;
        (_scrollSize.PreferredHeight, _scrollSize.FlexibleHeight) = (isWide ? null : RectTransform.Rect.Height * BodyShare, isWide ? 1 : 0);
        _offer.Arrange(isWide);
        // Beside what the offer tells, or above it.
        if (isWide) _stage.Look(new(0, 3.3f, -18.2f), new(0, 1.36f, 0), 24, 0.75f);
        else _stage.Look(new(-1.5f, 3.6f, -18.2f), new(-1.5f, 2.3f, 0), 14.5f, 1.8f);
        _stage.Fit();
    }

    /// <summary>Offers first, then somebody's shards, then the dearest chest: there is always something to look at.</summary>
    /// <returns>What need not lie on its shelf as well.</returns>
    private string? ShowOffer()
    {
        var now = _player.TimeSource.GetServerTimeUtcAsDateTime();
        var products = _player.productsProgression;
        var place = OfferPlace;
        ShopProduct? offer = products.GetVisibleProductsInDisplayLocation(OfferPlace).OfType<OfferProduct>().Where(it => it.cost != null && it.GetPurchaseState(now) == PurchasableState.IsPurchasable)
            .MaxBy(it => products.CanPurchaseProduct(it.offerProductId));
        offer ??= products.GetVisibleProductsInDisplayLocation(place = MerchantPlace).Find(it => it is MerchantShopProduct { IsSold: false, reward: { } reward } && reward.HeroOf() != null);
        offer ??= products.GetVisibleProductsInDisplayLocation(place = ChestPlace).OfType<ChestShopProduct>().MaxBy(it => it.costType == ResourceType.gems ? it.costAmount : 0);
        _offer.Show(offer, place, Menus, this, _stage);
        return offer?.TryGetProductId();
    }

    private void Buy(ShopProduct product) => ViewCommandExecutor.BuyShopProductIfPossible(product, new(Placement, ViewLoggerReporter.Instance), flyoutPosition: _offer.Transform);
}
