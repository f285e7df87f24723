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
    private const string Place = "HomePopup";

    private IProductProgression _productProgression = null!;
    private WidgetList<ComponentBasedOfferWidget> _list = null!;
    private readonly List<ComponentBasedOfferWidget> _offerWidgets = [];
    private Action? _onHide;

    protected override string Title => "UI/Home_Offer";

    public void Init(IProductProgression productProgression) => _productProgression = productProgression;

    public void Show(IEnumerable<OfferThatNeedsToBeShown> offers, Action? onHide)
    {
        ReturnAllTrackedInstancesToPool();
        _offerWidgets.Clear();
        _onHide = onHide;
        _productProgression.AddOfferRemovedListener(this);
        foreach (var offer in offers)
        {
            var widget = _list.Add();
            widget.Show(offer.product, ScreenType.Home, Place, AnimateHide);
            _offerWidgets.Add(widget);
            ViewCommandExecutor.TrackOfferWasSeen(offer);
        }
        AnimateShow();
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

    protected override void Build() => _list = new(this, Stack(Body));

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        _productProgression.RemoveOfferRemovedListener(this);
        var onHide = _onHide;
        _onHide = null;
        onHide?.Invoke();
    }
}

/// <summary>One shelf of the shop, wherever the player is.</summary>
public sealed class ShopPopup : PanelPopup
{
    private WidgetList<ShopShelfWidget> _shelf = null!;
    private Action? _onClose;

    public void Show(string displayLocation, List<OfferThatNeedsToBeShown>? offersThatNeedsToBeShown)
    {
        ReturnAllTrackedInstancesToPool();
        _shelf.Add().Show(displayLocation, StandaloneShopContainer.TitleOf(displayLocation), Menus.Player.productsProgression.GetVisibleProductsInDisplayLocation(displayLocation));
        AnimateShow();
        foreach (var offer in offersThatNeedsToBeShown ?? []) ViewCommandExecutor.TrackOfferWasSeen(offer);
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

    protected override void Build() => _shelf = new(this, Stack(Body));
}
