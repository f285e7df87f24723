using Engine;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<InterstitialPopup> interstitialPopup => field ??= Create<InterstitialPopup>(it => it.Init(Player.productsProgression));
    public IMenu<ShopPopup> shopPopup => field ??= Create<ShopPopup>();
}

/// <summary>Brings offers to the player that are new. It closes when one is bought, or when none is left.</summary>
public sealed class InterstitialPopup : PanelPopup, IOfferRemovedListener
{
    /// <summary>Where the first one is shown, and those that come along with it.</summary>
    private const string Place = "HomePopup", PlaceOfOthers = "HomePopupOthers";

    /// <summary>What the popup needs above and below its offers.</summary>
    private const float Around = 300;

    private IProductProgression _productProgression = null!;
    private WidgetList<BremTemplateOfferWidget> _list = null!;
    private ScrollRect _scroll = null!;
    private readonly List<BremTemplateOfferWidget> _offerWidgets = [];
    private Action? _onHide;

    protected override string Title => "UI/Home_Offer";

    public void Init(IProductProgression productProgression) => _productProgression = productProgression;

    public void Show(IEnumerable<OfferThatNeedsToBeShown> offers, Action? onHide, bool wasOpenedFromNewsfeed = false)
    {
        ReturnAllTrackedInstancesToPool();
        _offerWidgets.Clear();
        _onHide = onHide;
        _productProgression.AddOfferRemovedListener(this);
        foreach (var offer in offers)
        {
            var (widget, isFirst) = (_list.Add(), _offerWidgets.Count == 0);
            widget.Show(offer.product, ScreenType.Home, PlaceOf(offer.product, isFirst ? Place : PlaceOfOthers), AnimateHide);
            widget.IsMain = isFirst;
            _offerWidgets.Add(widget);
            widget.OnSeen = () => ViewCommandExecutor.TrackOfferWasSeen(offer, wasOpenedFromNewsfeed);
        }
        AnimateShow();
        Fit();
    }

    public void HandleOnOfferRemoved(OfferGUID? offerGUID, long updateId)
    {
        if (offerGUID == null) return;
        foreach (var widget in _offerWidgets.FindAll(it => it.CurrentOfferProduct.offerProductId == offerGUID))
        {
            _offerWidgets.Remove(widget);
            widget.ReturnToPool();
        }
        if (_offerWidgets.Count == 0 && !IsHidden()) AnimateHide();
    }

    protected override void Fit() => _scroll.FitHeight(RectTransform.Rect.Height - Around);

    protected override void Build()
    {
        var list = Scroll(Body, spacing: 24);
        (_list, _scroll) = (new(this, list), list.GetInParents<ScrollRect>(true)!);
    }

    /// <summary>What belongs to a page of its own can come up here as well.</summary>
    private string PlaceOf(OfferProduct offer, string place)
    {
        var views = ((ViewsConfig)Menus.Player.ViewsConfig).ProductViewsConfig;
        return views.HasViewConfigForDisplayLocation(offer, place) ? place : views.GetDisplayLocationsWhereProductIsVisible(offer, PurchasableState.IsPurchasable, null).FirstOrDefault() ?? place;
    }

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        _productProgression.RemoveOfferRemovedListener(this);
        var onHide = _onHide;
        _onHide = null;
        onHide?.Invoke();
    }
}

/// <summary>One shelf of the shop, wherever the player is. It closes when nothing is left on it.</summary>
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
        AnimateShow();
        foreach (var offer in offersThatNeedsToBeShown ?? []) ViewCommandExecutor.TrackOfferWasSeen(offer);
    }

    /// <summary>Something was bought, or its time is over.</summary>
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

    protected override void Build() => _shelf = new(this, Body, Menus, Refresh);
}
