using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>An offer of a live event. Its time begins to run when the player comes upon it.</summary>
public abstract class BaseShopOfferWidget : PoolableWidget
{
    private ScreenType? _screenType;
    private Action? _onPurchaseClicked;
    private Transform? _flyoutLocation;
    private OfferSeenLocationId? _seenAt;

    public OfferProduct CurrentOfferProduct { get; private set; } = null!;

    /// <summary>Where it is shown decides how it looks.</summary>
    protected string DisplayLocation { get; private set; } = "";

    /// <param name="screenType">None for a picture of an offer: it neither begins to run nor can be bought there.</param>
    /// <param name="onPurchaseClicked">Comes before the purchase, such as to close a popup.</param>
    /// <param name="seenAt">For a place that no display location stands for.</param>
    public void Show(OfferProduct offerProduct, ScreenType? screenType, string displayLocation, Action? onPurchaseClicked = null, OfferSeenLocationId? seenAt = null)
    {
        (CurrentOfferProduct, _screenType, DisplayLocation, _onPurchaseClicked, _seenAt) = (offerProduct, screenType, displayLocation, onPurchaseClicked, seenAt);
        if (ActiveBuildSettings.Developers != DeveloperAccess.Nobody) GetOrAddComponent<SelectableOfferInEditor>().Init(offerProduct, displayLocation);
        // The time that begins now stands on it. One that wants to be seen waits for that.
        if (!offerProduct.onlyUnlockWhenSeen) HandleOnShown();
        LoadOffer();
    }

    /// <summary>An offer on a shelf of the shop.</summary>
    public static BaseShopOfferWidget LoadSpecialOffer(OfferProduct offerProduct, string displayLocation, IWidgetOwner owner, Transform locator)
    {
        var it = KalnWidgets.CreateOfferWidget(owner, locator);
        it.Show(offerProduct, ScreenType.Shop, displayLocation);
        return it;
    }

    /// <summary>From here flies what was bought.</summary>
    public abstract Transform GetRewardAnimationAnchorForProduct(ShopProduct product);
    public virtual bool IsVisible() => true;

    public void SetPurchaseButtonFlyoutLocation(Transform? node) => _flyoutLocation = node;
    public void OnPurchaseOffer() => Purchase(payWithAd: false);
    public void OnPurchaseOfferWithAd() => Purchase(payWithAd: true);

    protected abstract void LoadOffer();

    protected override void OnDestroyed()
    {
        // What it shows can serve another.
        if (!Globals.ApplicationQuit && MemoryGameConfigToggles.baseShopOfferWidgetDisposeOnDestroy) WidgetPool?.ReturnAllTrackedInstances(this);
    }

    /// <summary>Not while it waits below the end of the window, for one that wants to be seen.</summary>
    protected void HandleOnShown()
    {
        if (_screenType is { } screen && (!CurrentOfferProduct.onlyUnlockWhenSeen || IsVisible())) ViewCommandExecutor.UnlockOffer(CurrentOfferProduct.offerProductId, screen, GetPlace());
    }

    private TrackPurchaseLocationConcern GetPlace() => _seenAt is { } id ? new((int)id, ViewLoggerReporter.Instance) : new(DisplayLocation, ViewLoggerReporter.Instance);

    private void Purchase(bool payWithAd)
    {
        _onPurchaseClicked?.Invoke();
        if (_screenType == null) return;
        var (views, now) = (((ViewsConfig)Player.ViewsConfig).ProductViewsConfig, Player.TimeSource.GetServerTimeUtcAsDateTime());
        if (CurrentOfferProduct.GetPurchaseState(now) == PurchasableState.HasExpired) ViewCommandExecutor.ShowSimpleMessagePopup(BuyShopProductIfPossibleCommand.OverTerm);
        else if (views.ValidateProductViewConfig(CurrentOfferProduct, DisplayLocation, now, out var showConfirmationPopup))
            ViewCommandExecutor.BuyShopProductIfPossible(
                CurrentOfferProduct, GetPlace(), showConfirmationPopup: showConfirmationPopup, flyoutPosition: _flyoutLocation ?? Transform, payWithAd: payWithAd);
    }
}
