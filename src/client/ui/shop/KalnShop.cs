using System.Collections;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<KalnShop> shop => field ??= navigation.CreateMenu<KalnShop>(it => it.Init(Player, _shop));

    /// <summary>Kept here because the screen is destroyed with its scene.</summary>
    private readonly KalnShop.State _shop = new();
}

/// <summary>The shop: one product on a stage, below it the merchant's products of the day, and then the permanent ones.</summary>
[Route(ScreenType.Shop)]
public sealed class KalnShop : PageScreen, IOpensAt<ShopPlace>
{
    public sealed class State { public Vector2? LastScrollRectPosition; }

    private const string Placement = ShopPlaces.Shop, GemPlace = "gems", OfferPlace = "offers", MerchantPlace = "merchant", ChestPlace = "chests";
    private const float BodyShare = 0.55f, ShadeShare = 0.6f;

    private UserProgression _player = null!;
    private State _state = null!;
    private PageStage _stage = null!;
    private ShopOfferPanel _offer = null!;
    private Image _shade = null!;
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

    /// <summary>The counters include energy, as it is sold here.</summary>
    protected internal override IReadOnlyList<ResourceBarContentType> Resources { get; } = [ResourceBarContentType.Gold, ResourceBarContentType.Stamina, ResourceBarContentType.Gems];

    public void Init(UserProgression player, State state) => (_player, _state) = (player, state);

    /// <summary>Called before the page is shown.</summary>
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
        // Choosing the tab again scrolls to the top.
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

    /// <returns>The place from which a bought product flies: the product itself while it is visible.</returns>
    public Transform GetRewardAnimationAnchorForProduct(ShopProduct product)
    {
        if (_offer.Product?.TryGetProductId() == product.TryGetProductId()) return _offer.Transform;
        var anchor = _shelves.FindRewardAnimationAnchor(product);
        return anchor is RectTransform place && _scroll.RectTransform.OnScreen().Contains(place.OnScreen().Center) ? anchor : Transform;
    }

    /// <summary>Clears the trackers before their widgets are returned to the pool.</summary>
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
        _shade = Shade("down", "night/95", Head, -PageLayout.Edge, -PageLayout.Edge, -PageLayout.Edge);
        _shade.RectTransform.AnchorMax = new(1, ShadeShare);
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
        // At the first visit the shop is filled over several frames, so that the page appears sooner.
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
        // The first pause lasts until the frame in which the page becomes visible.
        for (var i = 0; i < 2; i++)
        {
            Pace.Owe();
            yield return null;
        }
        var featured = ShowFirst();
        yield return null;
        for (var parts = _shelves.ShowByParts(Placement, featured); parts.MoveNext();)
        {
            // The list's size is computed before each part, as a new part would squeeze the others.
            Layout.RebuildNow(_scroll.Content);
            // The page counts as loaded when the visible part of the list is full.
            if (_scroll.Content.Rect.Height < _scroll.Viewport.Rect.Height) Pace.Owe();
            else while (Pace.IsHolding) yield return null;
            yield return null;
        }
        ShowGemSources();
    }

    /// <summary>Fills the parts that are always at the top.</summary>
    /// <returns>The id of the product on the stage, which is left out of the list below.</returns>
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
        // During a tutorial the text about refunds is hidden, as there is enough to read.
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
            // The scroll position is not kept when the player was led to a certain product.
            if (!_isLed) _state.LastScrollRectPosition = _scroll.NormalizedPosition;
            SetWhereToFindSource(WhereToFindSource.DidNotComeFromWhereToFind);
        }
        base.HideInternal();
    }

    /// <summary>The screen can be destroyed, as its scroll position is kept elsewhere.</summary>
    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.Yes;

    protected override void UnloadInternal()
    {
        Destroy(_stage.SceneObject);
        base.UnloadInternal();
    }

    /// <summary>In a narrow window the stage takes a fixed share of the page.</summary>
    private void Fit()
    {
        var isWide = PageLayout.IsWide;
        (_scrollSize.PreferredHeight, _scrollSize.FlexibleHeight) = (isWide ? null : RectTransform.Rect.Height * BodyShare, isWide ? 1 : 0);
        _offer.Arrange(isWide);
        _shade.SceneObject.SetActive(isWide);
        // In a narrow window the model stands beside the offer's text.
        if (isWide) _stage.LookAboveWords();
        else _stage.Look(new(-1.5f, 3.5f, -18.2f), new(-1.5f, 2.15f, 0), 14.8f, 1.8f);
        _stage.Fit();
    }

    /// <summary>Chooses the product for the stage: an offer, else a hero's shards, else the most expensive chest.</summary>
    /// <returns>The id of the product, which is left out of the list below.</returns>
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
