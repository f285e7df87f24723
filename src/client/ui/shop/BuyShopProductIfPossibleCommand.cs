using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Buys whatever the shop sells: asks, pays, and shows what came of it. It keeps nothing between purchases, so that several can be under way. Nobody is
/// asked twice, and who cannot pay is led to what is missing.
/// </summary>
public sealed class BuyShopProductIfPossibleCommand(MenuSystems menus)
{
    /// <summary>Seconds to wait for a chest that only the server can open.</summary>
    private const int PurchaseTooLongTimeoutInSeconds = 15;

    /// <summary>Of an offer.</summary>
    internal const string OverTerm = "UI/ShopScreen_ConfirmationPopup_OfferNotAvailableAnymore";

    private IViewCommandExecutor Commands => menus.viewCommandExecutor;
    private UserProgression Player => menus.Player;
    private IProductProgression Products => Player.productsProgression;

    /// <param name="concern">Learns where the purchase began.</param>
    /// <param name="showConfirmationPopup">For offers; all else is always asked.</param>
    public void Execute(
        ShopProduct? shopProduct, TrackPurchaseLocationConcern concern, IPurchaseMetaData? purchaseMetaData, Action? afterMerchantPurchase, bool showConfirmationPopup,
        Transform? flyoutPosition, bool payWithAd)
    {
        concern.UpdateData(Products);
        if (!concern.LocationType.HasData()) concern.LocationType.Set(OfferTrackingTools.GetLocationTypeForScreenType(menus.navigation.GetCurrentScreen()));
        switch (shopProduct)
        {
            case OfferProduct offer: BuyOffer(offer, showConfirmationPopup, flyoutPosition, payWithAd); break;
            case RegularShopProduct product when Products.GetProductType(product.productId) == ProductType.chest: BuyChest(product, product.productId, concern, purchaseMetaData); break;
            case RegularShopProduct { reward: { } reward } product when Products.GetProductType(product.productId) == ProductType.product:
                Confirm(reward, product, () => Purchase(product.productId, concern, purchaseMetaData, result =>
                {
                    if (result is OfflinePurchaseResult { Rewards: { } rewards }) ShowRewards(rewards, product, flyoutPosition);
                }));
                break;
            case ChestShopProduct chest: BuyChest(chest, chest.productId, concern, purchaseMetaData); break;
            case MerchantShopProduct { IsSold: false } product: BuyFromMerchant(product, afterMerchantPurchase, flyoutPosition); break;
        }
    }

    // The catalogue

    private void BuyChest(IngameCurrencyShopProduct product, QuillmarkProductId productId, TrackPurchaseLocationConcern concern, IPurchaseMetaData? metaData)
    {
        if (Products.GetChestIdForProduct(productId) is not { } chestId)
        {
            KalnViewLogger.Log($"Unable to show chest for {productId}, because it doesn't have a chest id!", LogTopic.Store, LogLevel.Error);
            return;
        }
        var isOnlineOnly = Player.OnlineFeatureDecider.IsChestOnlineOnly(chestId);
        ConfirmChest(chestId, Products.GetPlayerFacingChestTier(chestId), product.ToProductCost(), () =>
        {
            if (!CanPay(productId)) return;
            // Who has been told that it takes too long is not told anything else. What the server grants later waits in the inbox.
            var wasTold = false;
            if (isOnlineOnly) Commands.ShowLoadingPopupWithTimeout(KalnLocalization.Ui.ShopScreen_Purchase_Purchasing_Term, PurchaseTooLongTimeoutInSeconds, () => Tell("UI/ShopScreen_Purchase_Chest_TooLong"));
            Purchase(productId, concern, metaData, result =>
            {
                // A refusal has given the price back, and after a success the next chest has another one.
                if (isOnlineOnly) Refresh();
                if (wasTold) return;
                if (isOnlineOnly) Commands.HideLoadingPopup();
                if (result is ErrorPurchaseResult) Tell("UI/ShopScreen_Purchase_Chest_Error");
                else if (result is OfflinePurchaseResult { Rewards: { } rewards }) OpenChest(chestId, rewards);
                else if (result is OnlinePurchaseResult online)
                {
                    var (given, chests) = Products.ClaimDelayedRewards(online.DelayedRewards);
                    OpenChest(chestId, [.. given.ResultAfterHeroUnlockConversion, .. chests.SelectMany(chest => chest.Rewards).Select(loot => loot.Reward!)]);
                }
                wasTold = true;
            });

            void Tell(string term)
            {
                wasTold = true;
                Commands.ShowLoadingErrorPopup(term);
            }
        }, metaData as IChestTiers, isOnlineOnly);
    }

    private void Purchase(QuillmarkProductId productId, TrackPurchaseLocationConcern concern, IPurchaseMetaData? metaData, Action<IPurchaseResult> onFinish)
    {
        if (!CanPay(productId)) return;
        Products.PurchaseProduct(productId, concern, onFinish, metaData);
        Refresh();
    }

    /// <summary>Who cannot is told what is missing.</summary>
    private bool CanPay(QuillmarkProductId productId)
    {
        if (Products.CanPurchaseProduct(productId)) return true;
        if (Products.GetProductPurchaseCost(productId) is { } missing) Commands.ShowNotEnoughResourcesPopup(missing);
        return false;
    }

    private void Refresh()
    {
        menus.Refresh();
        menus.shopPopup.Try(it => it.Refresh());
    }

    // Merchants

    private void BuyFromMerchant(MerchantShopProduct product, Action? afterMerchantPurchase, Transform? origin)
    {
        if (Products.GetChestIdForProduct(product.productId) is { } chestId)
            ConfirmChest(chestId, Products.GetChestTier(chestId), product.ToProductCost(), () => Try(rewards => OpenChest(chestId, rewards)));
        else if (product.reward is { } reward) Confirm(reward, product, () => Try(rewards => ShowRewards(rewards, product, origin)));

        void Try(Action<List<Reward>> onSuccess)
        {
            var rewards = Products.PurchaseMerchantProduct(product.productId, product.merchantId!, out var result);
            if (result == PurchaseMerchantProductResult.Success)
            {
                onSuccess(rewards!);
                afterMerchantPurchase?.Invoke();
            }
            else if (result == PurchaseMerchantProductResult.CannotAfford && Products.GetProductPurchaseCost(product.productId) is { } missing) Commands.ShowNotEnoughResourcesPopup(missing);
            else if (result == PurchaseMerchantProductResult.UnknownProductId) Commands.ShowSimpleMessagePopup(KalnLocalization.Ui.ShopScreen_ConfirmationPopup_MerchantProductNotAvailableAnymore);
            Refresh();
        }
    }

    // Offers

    private void BuyOffer(OfferProduct offer, bool showConfirmationPopup, Transform? origin, bool payWithAd)
    {
        if (payWithAd && offer.payWithAd)
        {
            // The player has earned it as soon as the video says so, and sees it when it is gone.
            List<Reward>? earned = null;
            Commands.ShowAdForPurchase(origin!, () => earned = Products.PurchaseOfferProduct(offer.offerProductId, adPurchase: true), () =>
            {
                if (earned != null) Present(earned);
                else TellThatOver();
            });
            return;
        }
        if (offer.cost is not { } cost)
        {
            Commands.ShowSimpleMessagePopup(KalnLocalization.Ui.ShopScreen_RealMoneyPurchasesDisabled_Description);
            return;
        }
        if (offer.productId is { } productId && Products.GetProductType(productId) == ProductType.chest)
        {
            if (Products.GetChestIdForProduct(productId) is { } chestId)
                ConfirmChest(chestId, Products.GetPlayerFacingChestTier(chestId), cost, () => Try(rewards => OpenChest(chestId, rewards)));
            else KalnViewLogger.Log($"Unable to show chest for {productId}, because it doesn't have a chest id!", LogTopic.Store, LogLevel.Error);
            return;
        }
        OfferUtils.CalculateRewardsIntoHeroRewardAndOtherRewards(Player.LootProgression, offer.rewards ?? [], out var hero, out var others);
        // Lists of what can be won leave out passes, quests of a season and bonuses of events, but here one can be all that is paid for.
        if (hero == null && others.Count == 0)
            others = Player.LootProgression.CalculatePossibleRewards(offer.rewards)
                .FindAll(it => it.Reward is { } reward && (reward.IsBattlePass() || reward.Type == RewardType.SeasonalPremium || LootCalculator.EventBonuses.Contains(reward.Id)));
        // What comes when the event is over is most of what is paid for.
        var road = offer.visualId == LinearHeroEventConfigDataDto.BundleBonusDto.OfferVisualId ? Player.LinearHeroEventProgression : null;
        if (road != null) others.AddRange(road.GetBundleBonus().Sum());
        if (!showConfirmationPopup) Try(Present);
        else if (!CanPay()) Commands.ShowNotEnoughResourcesPopup(cost.resourceType);
        else if (hero == null && others is [{ Reward: { } only }])
            menus.confirmShopPurchaseWithTextPopup.Get()!.Show(
                only, cost, () => Try(Present),
                onChancesTapped: only.IsDropTable() ? () => Commands.ShowDropChancesPopup(others, HudTexts.Get("UI/RovarUzaRudido_Popup_Rewards"), DropTablePopupVisualType.Offer) : null);
        else
        {
            // The hero is part of what is paid for.
            if (hero is { } first) others.Insert(0, first);
            const string Title = "Offers/CampaignCharacterOffer_OfferContent_Title";
            menus.confirmShopPurchaseWithMultipleRewardsPopup.Get()!.Show(
                Title, others, cost, isOnlineOnly: true, () => Try(Present), () => Commands.ShowDropChancesPopup(others, Title, DropTablePopupVisualType.Offer),
                road?.GetHeroId() is { } heroId ? text => KalnLocalization.LinearHeroEvent.Inbox_BonusOffer_InfoTooltip_TitleDescription(text, heroId) : null);
        }

        void Try(Action<List<Reward>> onSuccess)
        {
            if (!CanPay()) Commands.ShowNotEnoughResourcesPopup(cost.resourceType);
            else if (Products.PurchaseOfferProduct(offer.offerProductId, adPurchase: false) is { } rewards) onSuccess(rewards);
            else TellThatOver();
            Refresh();
        }

        bool CanPay() => Player.resourceProgression.HasResourceAmount(cost.resourceType, cost.amount);

        // Its time has run out while the player thought about it, or watched the video.
        void TellThatOver() => Commands.ShowSimpleMessagePopup(OverTerm);
        void Present(List<Reward> rewards) => ShowRewards(rewards, offer, origin, () => WelcomeHeroesOfEvents(rewards));
    }

    // Questions

    private void Confirm(Reward reward, IngameCurrencyShopProduct product, Action onConfirm)
    {
        if (reward.Type is RewardType.Item or RewardType.Upgrade)
        {
            var units = Player.UnitProgression;
            menus.confirmShopItemOrUpgradePurchasePopup.Get()!.Show(
                reward, product.ToProductCost(), reward.Type == RewardType.Item ? units.GetUnitsWhereItemWouldBeAnImprovement(new(reward.Id!)) : units.GetUnitsWithUpgradeAvailable(reward.Id!), onConfirm);
        }
        else menus.confirmShopPurchaseWithTextPopup.Get()!.Show(reward, product, onConfirm);
    }

    private void ConfirmChest(ChestId chestId, int tier, ProductCost cost, Action onConfirm, IChestTiers? ladder = null, bool isOnlineOnly = false) => menus.confirmShopChestPurchasePopup.Get()!.Show(
        Products.GetChestNameLocalizationTerm(chestId), Products.GetChestType(chestId), tier, Products.GetPossibleChestRewards(chestId), cost, isOnlineOnly, onConfirm, () =>
        {
            if (ladder != null) Commands.ShowDropChancesPopup(ladder);
            else Commands.ShowDropChancesPopup(chestId);
        });

    // What came of it

    private void ShowRewards(List<Reward> rewards, ShopProduct product, Transform? origin, Action? onShown = null)
    {
        CountPayout(rewards);
        PlaySound(rewards.FirstOrDefault());
        if (menus.navigation.GetIfVisible(ScreenType.Shop) is KalnShop shop) origin = shop.GetRewardAnimationAnchorForProduct(product);
        Commands.ShowGenericRewardSequence(rewards, origin, GenericRewardStyle.Normal, () =>
        {
            Commands.ShowAfterPurchaseRewardsScreenCommand(rewards);
            onShown?.Invoke();
        }, checkForDraftRewards: true);
    }

    /// <summary>Whoever has bought the last shards of an event's hero elsewhere need not find the event's page, which would go on by itself.</summary>
    private void WelcomeHeroesOfEvents(List<Reward> bought)
    {
        foreach (var (shards, page, hero) in (ReadOnlySpan<(ResourceType, ScreenType, IUnitModel?)>)
            [(ResourceType.hreShards, ScreenType.HeroReleaseEvent, Player.HeroReleaseEventProgression.GetUnlockableUnit()),
             (ResourceType.legendaryEventShards, ScreenType.LegendaryEvent, Player.LegendaryEventProgression.GetUnlockableUnit())])
        {
            if (hero == null || !bought.Exists(reward => reward.IsResourceReward(shards)) || menus.navigation.IsScreenVisible(page)) continue;
            if (hero.IsLocked()) Commands.ShowIfNeededUnlockedUnitScreen(null, ResourceCategory.Global, checkForCampaignUnlock: true);
            else Commands.ShowEvolveUnitScreenIfNecessary(hero, allowUndo: false, () => { });
        }
    }

    /// <summary>What was bought decides.</summary>
    private static void PlaySound(Reward? reward)
    {
        if (reward == null || SoundPlayer.Instance is not { } sounds) return;
        if (reward.IsResourceReward(ResourceType.gold)) sounds.OnPurchaseGold();
        else if (reward.IsResourceReward(ResourceType.gems)) sounds.OnPurchaseDiamonds();
        else if (reward.ResourceCategory == ResourceCategory.Laurel) sounds.OnPurchaseLaurel();
        else if (reward.Type == RewardType.Item) sounds.OnPurchaseItem();
        else if (reward.Type == RewardType.Upgrade) sounds.OnPurchaseUpgrade();
    }

    /// <summary>A bonus for event money that is bought later pays for what came before.</summary>
    private void CountPayout(List<Reward> rewards) => EventCurrencyBonusDto.IncreaseHrePayoutsIfReleveant(rewards, Player.LiveEventsProgression, Player.TimeSource);

    private void OpenChest(ChestId chestId, List<Reward> rewards)
    {
        CountPayout(rewards);
        Commands.ShowChestUnlock(
            chestId, [.. rewards.Select(reward => new LootReward { Reward = reward, Source = LootSource.Chest })], KalnChestScreen.Style.ShowChestImmediatelyAndOpenAutomatically,
            new() { OnOneShotFinishedHiding = _ => Commands.ShowAdditionalUnlockSequencesIfNeeded(menus.Refresh, ResourceCategory.PendingHeroUnlocks, true, true) });
    }
}
