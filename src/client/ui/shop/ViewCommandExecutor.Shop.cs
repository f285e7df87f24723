/*
 * Runs the shop actions that a view can ask for: buying a product, checking a resource balance and
 * replacing a merchant's offers. Buying is passed on to a BuyShopProductIfPossibleCommand, and a
 * failed balance check opens the popup for missing resources. Replacing offers goes from a check
 * of the refreshes left, through a confirmation popup, to a request whose callback reports
 * failures and refreshes the menus.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

public sealed partial class ViewCommandExecutor
{
    /// <summary>
    /// Built at the first purchase and then kept in the property's own field, so later purchases
    /// use the same command.
    /// </summary>
    private BuyShopProductIfPossibleCommand BuyCommand => field ??= new(menus);

    public void BuyShopProductIfPossible(
        ShopProduct shopProduct, TrackPurchaseLocationConcern concern, IPurchaseMetaData? purchaseMetaData, Action? afterMerchantPurchase, bool showConfirmationPopup,
        Transform? flyoutPosition, bool payWithAd) =>
        BuyCommand.Execute(shopProduct, concern, purchaseMetaData, afterMerchantPurchase, showConfirmationPopup, flyoutPosition, payWithAd);

    public void ShowNotEnoughResourcesPopup(ResourceType resourceType, Action? onGoToShop) =>
        menus.notEnoughResourcesPopup.Get()!.Show(resourceType, allowGetResourceButton: !RunningBattle.IsActive, onGoToShop);

    /// <summary>Whether the player has enough of a resource. Otherwise it is shown what is missing.</summary>
    public Task<bool> CanSpendResources(ResourceType resourceType, int amount)
    {
        var isThere = menus.Player.resourceProgression.GetResourceAmount(resourceType) >= amount;
        if (!isThere) ShowNotEnoughResourcesPopup(resourceType, null);
        // The task is already complete, so false comes back without waiting for the player to
        // answer the popup.
        return Task.FromResult(isThere);
    }

    // Merchants

    public void ShowReplaceShopMerchantOffersConfirmationPopup(string merchantId, Transform flyoutPosition)
    {
        var products = menus.Player.productsProgression;
        if (!products.HasMerchantProductRefreshesLeft(merchantId) || products.GetMerchantRefreshCostType(merchantId) is not { } type)
        {
            TellNoRefreshIsLeft(merchantId, flyoutPosition);
            return;
        }
        // Both values are captured by the lambdas below: isAnswered is shared by repeated taps,
        // and until is the replacement time as it was when the popup opened. If until is null, the
        // comparison in AsLongAs is false and its condition stays true.
        var (isAnswered, until) = (false, products.GetReplacementTimeForMerchant(merchantId));
        ShowGenericMessagePopup(
            KalnLocalization.Ui.ShopReplaceMerchantProductsPopup_Title, KalnLocalization.Ui.ShopReplaceMerchantProductsPopup_Description, null,
            GenericMessagePopup.ButtonConfig.TappableTurquoiseButton(null, KalnLocalization.Ui.Button_Cancel, CloseGenericMessagePopup),
            GenericMessagePopup.ButtonConfig.TappableGreenButton(new() { ResourceType = type, ResourceAmount = products.GetMerchantRefreshCost(merchantId) ?? 0 }, null, () =>
            {
                // A second tap before the popup is gone would otherwise send a second refresh
                // request.
                if (isAnswered) return;
                isAnswered = true;
                CloseGenericMessagePopup();
                // The balance is asked before the request is sent, so the sound does not wait for
                // the server's answer.
                if (products.CanAffordMerchantProductRefresh(merchantId)) SoundPlayer.Instance?.OnDailyDealRefresh();
                products.ManuallyRefreshMerchantProducts(merchantId, (result, _) =>
                {
                    if (result == RefreshMerchantProductsResult.CannotAfford) ShowNotEnoughResourcesPopup(type, null);
                    // The page is updated, as the merchant has no products until the server answers.
                    else if (result == RefreshMerchantProductsResult.Failure) menus.FlyoutManager.ShowGenericMessage(KalnLocalization.Ui.ShopScreen_PurchaseFailed_Error, flyoutPosition.SceneObject);
                    menus.Refresh();
                });
            }).AsLongAs(() => !(until <= menus.Player.TimeSource.GetServerTime()), "UI/ShopReplaceMerchantProductsPopup_Over"), null, null, null, null, showCloseButtons: true, usePlainTextComponent: false, canCloseSelf: true);
    }

    private void TellNoRefreshIsLeft(string merchantId, Transform source) => menus.FlyoutManager.ShowGenericMessage(SayNoRefreshIsLeft(menus.Player.productsProgression, merchantId), source.SceneObject);

    /// <summary>
    /// A merchant without a daily number of refreshes gets the general text; with a number, say 3,
    /// the text receives NUM_TIMES = 3.
    /// </summary>
    internal static Action<Localize> SayNoRefreshIsLeft(IProductProgression products, string merchantId) => products.GetMerchantRefreshesPerDay(merchantId) is { } times
        ? label => label.Show("UI/Shop_ButtonDisabled_Refresh", ("NUM_TIMES", times)) : static label => label.Show("UI/Ads_Failure_Flyout");
}
