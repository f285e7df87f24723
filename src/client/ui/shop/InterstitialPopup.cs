using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<InterstitialPopup> interstitialPopup => field ??= Create<InterstitialPopup>(it => it.Init(Player.productsProgression));
    public IMenu<ShopPopup> shopPopup => field ??= Create<ShopPopup>();
}

/// <summary>Shows new offers, each on a page of its own. It closes when one is bought or none is left.</summary>
public sealed class InterstitialPopup : PanelPopup, IOfferRemovedListener, IPoolableScrollRectContentPool, IPoolableRectDataSource
{
    private const string Place = "HomePopup";
    private const float PageHeight = 840;

    private readonly List<OfferThatNeedsToBeShown> _offers = [];
    private readonly List<Image> _dots = [];
    private IProductProgression _productProgression = null!;
    private InfiniteScrollRect _pages = null!;
    private InfiniteScrollRectSnap _snap = null!;
    private HorizontalLayout _pageControl = null!, _dotRow = null!;
    private Button _previous = null!, _next = null!;
    private SceneObject _cheats = null!;
    private KoreanPurchaseRefundInfoText _refund = null!;
    private bool _wasOpenedFromNewsfeed;
    private Action? _onHide;

    protected override string Title => "UI/Home_Offer";

    public void Init(IProductProgression productProgression) => _productProgression = productProgression;
    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.No;

    public void Show(IEnumerable<OfferThatNeedsToBeShown> offers, Action? onHide, bool wasOpenedFromNewsfeed = false)
    {
        _offers.Clear();
        foreach (var offer in offers)
        {
            if (CanShowFor(offer.product, Menus.Player)) _offers.Add(offer);
            else KalnViewLogger.Log("No offer visual is configured", LogTopic.Store, LogLevel.Error, StackDict.New("offerConfigId", offer.product.offerConfigId));
        }
        if (_offers.Count == 0)
        {
            onHide?.Invoke();
            return;
        }
        (_onHide, _wasOpenedFromNewsfeed) = (onHide, wasOpenedFromNewsfeed);
        _productProgression.AddOfferRemovedListener(this);
        CheatContainer.Show(_cheats, Menus.Settings);
        _refund.ShowOrHideIfNecessary();
        AnimateShow();
        SetOfferAmount();
    }

    /// <summary>Marks all offers as seen, for developers who get the same ones again and again.</summary>
    public void CheatMarkAllAsSeen()
    {
        foreach (var offer in _offers) ViewCommandExecutor.TrackOfferWasSeen(offer);
        AnimateHide();
    }

    public void HandleOnOfferRemoved(OfferGUID? offerGUID, long updateId)
    {
        if (offerGUID == null || _offers.RemoveAll(it => it.product.offerProductId == offerGUID) == 0) return;
        SetOfferAmount();
        if (_offers.Count == 0 && !IsHidden()) AnimateHide();
    }

    SceneObject IPoolableScrollRectContentPool.GetObject(int index) => Stack(this).SceneObject;

    void IPoolableScrollRectContentPool.ReturnObject(SceneObject it)
    {
        foreach (var widget in it.GetInChildren<BremTemplateOfferWidget>(inactive: true)) widget.ReturnToPool();
        Destroy(it);
    }

    void IPoolableRectDataSource.ProvideData(SceneObject it, int index)
    {
        var (widget, offer) = (new WidgetList<BremTemplateOfferWidget>(this, it.Transform).Add(), _offers[index]);
        // After loading, the popup opens before the first page, which is tracked as its place.
        var screen = _wasOpenedFromNewsfeed ? ScreenType.Home : VisualQuery.GetScreenTypeForScreenAfterLoading(Menus.visualQuery.PeekInitialScreenAfterLoading(inhibitOpeningQuestScreen: false));
        widget.Show(
            offer.product, screen, FindPlaceOf(offer.product, Menus.Player)!, AnimateHide,
            OfferTrackingTools.GetLocationIdForOfferInterstitial(offer.isShownForTheFirstTime, _wasOpenedFromNewsfeed));
    }

    protected override void Build()
    {
        var place = Shape.New<RectTransform>("Offers", "", Body);
        place.SceneObject.Add<LayoutElement>().PreferredHeight = PageHeight;
        _pages = InfiniteScrollRect.Create(place, this, this);
        _snap = _pages.SceneObject.Add<InfiniteScrollRectSnap>();
        _snap.OnSnapping = HandleOnScrollToTarget;
        _pageControl = Row(Body, 32);
        _pageControl.ChildAlignment = Align.MiddleCenter;
        _previous = Act("", "button.icon", _pageControl, _snap.PreviousScreen, "left");
        _dotRow = Row(_pageControl, 12);
        _next = Act("", "button.icon", _pageControl, _snap.NextScreen, "right");
        _refund = KoreanPurchaseRefundInfoText.Create(Body, Menus);
        _cheats = Act("Mark all as seen", "button", Body, CheatMarkAllAsSeen).SceneObject;
    }

    /// <summary>Stops listening for removed offers: a bought offer is removed, and the next one would count as seen while the popup closes.</summary>
    protected override void OnStartedHiding()
    {
        base.OnStartedHiding();
        _productProgression.RemoveOfferRemovedListener(this);
    }

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        var onHide = _onHide;
        _onHide = null;
        onHide?.Invoke();
    }

    /// <summary>Shows the pages again, beginning with the first one.</summary>
    private void SetOfferAmount()
    {
        _pages.Clear();
        foreach (var dot in _dots) Destroy(dot.SceneObject);
        _dots.Clear();
        foreach (var _ in _offers) _dots.Add(Sign("dot", "muted", _dotRow, 24));
        (_pages.Interactable, _pages.Last) = (_offers.Count > 1, _offers.Count - 1);
        _pageControl.SceneObject.SetActive(_offers.Count > 1);
        if (_offers.Count == 0) return;
        Canvas.LayoutAll();
        _pages.Show(0);
        // A page that is still moving would go on to an offer that may not exist any more.
        _snap.TurnTo(0);
    }

    private void HandleOnScrollToTarget(int index)
    {
        foreach (var (i, dot) in _dots.Index()) dot.Color = Theme.Color(i == index ? "gold" : "muted");
        (_previous.Interactable, _next.Interactable) = (index > 0, index < _offers.Count - 1);
        ViewCommandExecutor.TrackOfferWasSeen(_offers[index]);
    }

    public static bool CanShowFor(OfferProduct offer, UserProgression player) => FindPlaceOf(offer, player) != null;

    /// <summary>Finds the place whose look the offer gets here. Offers of other pages can appear in this popup, too.</summary>
    /// <returns>Null for an offer without a look in any place.</returns>
    private static string? FindPlaceOf(OfferProduct offer, UserProgression player)
    {
        var views = ((ViewsConfig)player.ViewsConfig).ProductViewsConfig;
        return views.HasViewConfigForDisplayLocation(offer, Place) ? Place : views.GetDisplayLocationsWhereProductIsVisible(offer, PurchasableState.IsPurchasable, null).FirstOrDefault();
    }
}

/// <summary>Shows one part of the shop as a popup on any page. It closes when nothing is left to buy.</summary>
public sealed class ShopPopup : PanelPopup
{
    private StandaloneShopContainer _shelf = null!;
    private string _displayLocation = "";
    private Action? _onClose;

    public void Show(string displayLocation, List<OfferThatNeedsToBeShown>? offersThatNeedsToBeShown)
    {
        _displayLocation = displayLocation;
        ReturnAllTrackedInstancesToPool();
        _shelf.Show(displayLocation);
        if (!_shelf.HasContent)
        {
            // The link that opens the popup may be older than the present offers.
            ViewCommandExecutor.ShowSimpleMessagePopup(BuyShopProductIfPossibleCommand.OverTerm);
            return;
        }
        AnimateShow();
        foreach (var offer in offersThatNeedsToBeShown ?? []) ViewCommandExecutor.TrackOfferWasSeen(offer);
    }

    /// <summary>Updates the popup after a purchase or the end of an offer.</summary>
    public void Refresh()
    {
        if (IsHidden()) return;
        ReturnAllTrackedInstancesToPool();
        _shelf.Show(_displayLocation);
        if (!_shelf.HasContent) AnimateHide();
    }

    public void AddOnClose(Action action) => _onClose += action;
    public void Close() => AnimateHide();

    public override void AnimateHide()
    {
        var onClose = _onClose;
        _onClose = null;
        onClose?.Invoke();
        base.AnimateHide();
    }

    /// <summary>If the player is led to another page or into a battle, there is no return.</summary>
    public override void ImmediatelyHide()
    {
        _onClose = null;
        base.ImmediatelyHide();
    }

    protected override void Build() => _shelf = new(this, Body, Menus, Refresh);
}
