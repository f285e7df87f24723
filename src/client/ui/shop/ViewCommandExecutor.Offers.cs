using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// Offers, videos as a price, and purchases that come through the inbox
public sealed partial class ViewCommandExecutor
{
    private const string PopupPlace = "HomePopup";

    private IProductProgression Products => menus.Player.productsProgression;

    public void UnlockOffer(OfferGUID offerGUID, ScreenType screen, TrackPurchaseLocationConcern concern)
    {
        concern.UpdateData(Products);
        if (!concern.LocationType.HasData()) concern.LocationType.Set(OfferTrackingTools.GetLocationTypeForScreenType(screen));
        Products.UnlockOffer(offerGUID, concern);
    }

    /// <summary>The steps by which the progress of new players is tracked, by offer.</summary>
    private static readonly Dictionary<string, string> _funnelSteps = new() { ["offer_heroUnlock_Red1R1_001"] = "4125_HeroStarterBundleFirstPopup" };

    public void TrackOfferWasSeen(OfferThatNeedsToBeShown offer)
    {
        Products.UpdateOfferShownAt(offer.product.offerProductId);
        var place = $"{OfferTrackingTools.GetLocationIdForOfferInterstitial(offer.isShownForTheFirstTime, wasOpenedFromNewsfeed: false)}";
        // The popup opens between loading and the first page, which is tracked as its place.
        var screen = VisualQuery.GetScreenTypeForScreenAfterLoading(menus.visualQuery.PeekInitialScreenAfterLoading(inhibitOpeningQuestScreen: false));
        OfferTrackingTools.OfferSeen(menus.Tracking, offer.product, screen, Products.GetOfferSeenLocationIdValueFromOfferSeenLocationId(place), place, Products);
        if (_funnelSteps.TryGetValue($"{offer.product.offerConfigId}", out var step)) menus.Player.userFunnelProgression.AddFunnelStep(step, CampaignType.Standard);
    }

    public bool CanShowInterstitialPopup(OfferProduct offer) => InterstitialPopup.CanShowFor(offer, menus.Player);
    public void ShowInterstitialPopup(OfferThatNeedsToBeShown offer, bool wasOpenedFromNewsfeed, Action? onClose) => menus.interstitialPopup.Get()!.Show([offer], onClose, wasOpenedFromNewsfeed);
    public void ShowInterstitialPopup(ICollection<OfferThatNeedsToBeShown> offers, bool wasOpenedFromNewsfeed, Action? onClose) => menus.interstitialPopup.Get()!.Show(offers, onClose, wasOpenedFromNewsfeed);
    public void ShowOfferInterstitial(OfferProduct offer, Action? onClose) => ShowInterstitialPopup(new OfferThatNeedsToBeShown(offer, false), false, onClose);
    public void HideInterstitialPopup() => menus.interstitialPopup.Try(it => it.AnimateHide());
    public void ShowShopPopup(string displayLocation, List<OfferThatNeedsToBeShown>? offersThatNeedsToBeShown) => menus.shopPopup.Get()!.Show(displayLocation, offersThatNeedsToBeShown);
    public void ShowBattlePassPremiumPopup(OfferProduct offerProduct, Action onClose) => ShowOfferInterstitial(offerProduct, onClose);

    /// <summary>Shows offers in a popup: at the start of a session all, later only new ones that may appear at any time.</summary>
    public bool ShowOfferInterstitialPopupIfNecessary(bool isStartOfSession)
    {
        if (menus.TutorialStarter.IsAnyTutorialActive()) return false;
        var offers = Products.GetOffersThatNeedToBeShown([PopupPlace]).FindAll(it => CanBeShown(it.product) && (isStartOfSession || it.isShownForTheFirstTime && it.product.showDuringRunningSession));
        var (views, now) = (((ViewsConfig)menus.Player.ViewsConfig).ProductViewsConfig, menus.Player.TimeSource.GetServerTimeUtcAsDateTime());
        // Some offers are shown alone. The others follow the next time.
        var alone = offers.FindIndex(it => !TemplateOfferWidget.CanShowOfferWithOthersOnInterstitialPopup(it.product, views, now));
        if (alone >= 0) ShowInterstitialPopup(offers[alone], false, null);
        else if (offers.Count > 0) ShowInterstitialPopup(offers, false, null);
        return offers.Count > 0;
    }

    public bool ShowSingleOfferInterstitialPopup(OfferConfigId offerConfigId, Action? onFinished)
    {
        if (Products.GetOfferProductByConfigId(offerConfigId) is { } offer && CanBeShown(offer) && !menus.TutorialStarter.IsAnyTutorialActive())
        {
            ShowOfferInterstitial(offer, onFinished);
            return true;
        }
        onFinished?.Invoke();
        return false;
    }

    /// <summary>Whether the offer can be shown. Those that only real money could buy are left out.</summary>
    private bool CanBeShown(OfferProduct offer) => offer.CanBePaid(menus.Player.adsProgression) && CanShowInterstitialPopup(offer) && Products.IsOfferStillActiveByConfigId(offer.offerConfigId);

    // Videos

    /// <param name="onSuccess">Called when the video counts; it may still be running.</param>
    /// <param name="onSuccessFocusRegained">Called when the video was closed.</param>
    public void ShowAdForPurchase(Transform flyoutPosition, Action onSuccess, Action onSuccessFocusRegained) =>
        ShowVideo(term => menus.FlyoutManager.ShowGenericMessage(term, flyoutPosition.SceneObject), onSuccess, onSuccessFocusRegained);

    /// <param name="tell">Called with the term that tells why there is no video.</param>
    private void ShowVideo(Action<string> tell, Action onSuccess, Action onSuccessFocusRegained)
    {
        AnnounceDeal();
        var wasSuccessful = false;
        var answer = menus.Player.adsProgression.ShowDailyDealsVideo(
            () =>
            {
                wasSuccessful = true;
                onSuccess();
            },
            () => tell("UI/Ads_Failure_Flyout"), () =>
            {
                if (wasSuccessful) onSuccessFocusRegained();
                wasSuccessful = false;
            });
        if (answer != AdsAvailabilityResult.Success)
            tell(answer switch { AdsAvailabilityResult.Offline => "UI/Generic_NotConnection_Flyout", AdsAvailabilityResult.NotEnoughTokensLeft => "UI/Ads_OutOfTokens_Flyout", _ => "UI/Ads_Failure_Flyout" });
    }

    /// <summary>Plays the sound of a new deal, but only when there is a video left to watch.</summary>
    private void AnnounceDeal()
    {
        if (menus.Player.adsProgression.GetAdsTokenProgression().CanSpendDefaultAmount()) SoundPlayer.Instance?.OnDailyDealRefresh();
    }

    public void ExecuteAdReplaceShopMerchantOffers(string merchantId, Transform flyoutPosition)
    {
        AnnounceDeal();
        Products.AdRefreshMerchantProducts(merchantId, (result, _) => TellWhetherRefreshed(merchantId, result, flyoutPosition));
    }

    private void TellWhetherRefreshed(string merchantId, RefreshMerchantProductsResult result, Transform flyoutPosition)
    {
        if (result == RefreshMerchantProductsResult.OutOfRefreshAttempts) TellNoRefreshIsLeft(merchantId, flyoutPosition);
        else if (result != RefreshMerchantProductsResult.Success)
            menus.FlyoutManager.ShowGenericMessage(result switch
            {
                RefreshMerchantProductsResult.CannotAfford => "UI/Ads_OutOfTokens_Flyout", RefreshMerchantProductsResult.Offline => "UI/Generic_NotConnection_Flyout", _ => "UI/Ads_Failure_Flyout",
            }, flyoutPosition.SceneObject);
        menus.Refresh();
    }

    // Purchases in the inbox

    public void ShowPurchaseRewardsCommand(Purchase purchase, Transform? rewardsPivot, Action? onFinish)
    {
        var isLoyalty = menus.Player.InboxProgression.GetInboxItem(purchase.inboxItemId) is DelayedRewardsInboxItem { source: DelayedRewardsSource.LoyaltyProgramMilestoneReward };
        Products.ClaimPurchasedReward(purchase);
        ShowGenericRewardSequence(
            purchase.rewards, rewardsPivot, isLoyalty ? GenericRewardStyle.ShowSequenceForAllRewards : GenericRewardStyle.Normal, onFinish ?? (() => ShowAfterPurchaseRewardsScreenCommand(purchase.rewards)),
            checkForDraftRewards: true);
    }

    /// <summary>Shows the battle pass after it was bought.</summary>
    public void ShowAfterPurchaseRewardsScreenCommand(IList<Reward> rewards)
    {
        // The open page may have to show the new state.
        menus.Refresh();
        var hasAll = rewards.Any(it => it.Type == RewardType.BattlePassExtraPremium);
        if (!hasAll && !rewards.Any(it => it.Type is RewardType.BattlePassPremium or RewardType.BattlePassPremiumStarter)) return;
        var shop = menus.shopPopup.GetOrCreate(false) is { } popup && !popup.IsHidden() ? popup : null;
        // With the most expensive pass there is nothing left to buy, so that the shop closes.
        if (hasAll) shop?.Close();
        if (hasAll || shop == null) ToBattlePass(false, false, null);
        else shop.AddOnClose(() => ToBattlePass(false, false, null));
    }
}
