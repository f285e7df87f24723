using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>Base class for an offer of a live event. The offer's time begins when the player first sees it.</summary>
public abstract class BaseShopOfferWidget : PoolableWidget
{
    private ScreenType? _screenType;
    private Action? _onPurchaseClicked;
    private Transform? _flyoutLocation;
    private OfferSeenLocationId? _seenAt;

    public OfferProduct CurrentOfferProduct { get; private set; } = null!;

    /// <summary>The place where the offer is shown, which decides its look.</summary>
    protected string DisplayLocation { get; private set; } = "";

    /// <param name="screenType">The page; null for a mere picture of the offer, which does not start its time and can't be bought.</param>
    /// <param name="onPurchaseClicked">Called before the purchase, for example to close a popup.</param>
    /// <param name="seenAt">The place for tracking, when the display location does not define one.</param>
    public void Show(OfferProduct offerProduct, ScreenType? screenType, string displayLocation, Action? onPurchaseClicked = null, OfferSeenLocationId? seenAt = null)
    {
        (CurrentOfferProduct, _screenType, DisplayLocation, _onPurchaseClicked, _seenAt) = (offerProduct, screenType, displayLocation, onPurchaseClicked, seenAt);
        if (ActiveBuildSettings.Developers != DeveloperAccess.Nobody) GetOrAddComponent<SelectableOfferInEditor>().Init(offerProduct, displayLocation);
        // The offer's time is started first, as the remaining time is shown. If it only begins when the player sees the offer, it is started later.
        if (!offerProduct.onlyUnlockWhenSeen) HandleOnShown();
        LoadOffer();
    }

    /// <summary>Loads an offer in the shop.</summary>
    public static BaseShopOfferWidget LoadSpecialOffer(OfferProduct offerProduct, string displayLocation, IWidgetOwner owner, Transform locator)
    {
        var it = KalnWidgets.CreateOfferWidget(owner, locator);
        it.Show(offerProduct, ScreenType.Shop, displayLocation);
        return it;
    }

    /// <summary>The place from which a bought product flies.</summary>
    public abstract Transform GetRewardAnimationAnchorForProduct(ShopProduct product);
    public virtual bool IsVisible() => true;

    public void SetPurchaseButtonFlyoutLocation(Transform? node) => _flyoutLocation = node;
    public void OnPurchaseOffer() => Purchase(payWithAd: false);
    public void OnPurchaseOfferWithAd() => Purchase(payWithAd: true);

    protected abstract void LoadOffer();

    protected override void OnDestroyed()
    {
        // The widgets within the offer are returned to the pool.
        if (!Globals.ApplicationQuit && MemoryGameConfigToggles.baseShopOfferWidgetDisposeOnDestroy) WidgetPool?.ReturnAllTrackedInstances(this);
    }

    /// <summary>Starts the time of the offer. If it only begins when the player sees the offer, nothing happens while the offer lies below the end of the window.</summary>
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
