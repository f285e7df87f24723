using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Buys any product of the shop: asks for confirmation, pays, and shows the result. It stores nothing between purchases, so that several can run at the same time. Players who can't pay are led to what is missing.
/// </summary>
public sealed class BuyShopProductIfPossibleCommand(MenuSystems menus)
{
    /// <summary>The seconds to wait for a chest that only the server can open.</summary>
    private const int PurchaseTooLongTimeoutInSeconds = 15;

    /// <summary>The message for an offer that has ended.</summary>
    internal const string OverTerm = "UI/ShopScreen_ConfirmationPopup_OfferNotAvailableAnymore";

    private IViewCommandExecutor Commands => menus.viewCommandExecutor;
    private UserProgression Player => menus.Player;
    private IProductProgression Products => Player.productsProgression;

    /// <param name="concern">The place of the purchase, for tracking.</param>
    /// <param name="showConfirmationPopup">Whether to ask for confirmation before buying an offer. All other products always need a confirmation.</param>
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

    // Products of the catalogue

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
            // After the message that it takes too long, nothing else is shown. A later result of the server comes to the inbox.
            var wasTold = false;
            if (isOnlineOnly) Commands.ShowLoadingPopupWithTimeout(KalnLocalization.Ui.ShopScreen_Purchase_Purchasing_Term, PurchaseTooLongTimeoutInSeconds, () => Tell("UI/ShopScreen_Purchase_Chest_TooLong"));
            Purchase(productId, concern, metaData, result =>
            {
                // The page is updated: a refused purchase has returned the price, and after a successful one the next chest has another price.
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

    /// <summary>Whether the player can pay. Otherwise it is shown what is missing.</summary>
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
            // The player gets the rewards as soon as the video counts, and sees them when it is closed.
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
        // Passes, seasonal quests and event bonuses are usually left out of lists of rewards. Here they are shown when the offer contains nothing else.
        if (hero == null && others.Count == 0)
            others = Player.LootProgression.CalculatePossibleRewards(offer.rewards)
                .FindAll(it => it.Reward is { } reward && (reward.IsBattlePass() || reward.Type == RewardType.SeasonalPremium || LootCalculator.EventBonuses.Contains(reward.Id)));
        // This offer also contains rewards that are paid at the end of the event, which are the most valuable part.
        var road = offer.visualId == LinearHeroEventConfigDataDto.BundleBonusDto.OfferVisualId ? Player.LinearHeroEventProgression : null;
        if (road != null) others.AddRange(road.GetBundleBonus().Sum());
        if (!showConfirmationPopup || cost.amount == 0) Try(Present);
        else if (!CanPay()) Commands.ShowNotEnoughResourcesPopup(cost.resourceType);
        else if (hero == null && others is [{ Reward: { } only }])
            menus.confirmShopPurchaseWithTextPopup.Get()!.Show(
                only, cost, () => Try(Present),
                onChancesTapped: only.IsDropTable() ? () => Commands.ShowDropChancesPopup(others, HudTexts.Get("UI/RovarUzaRudido_Popup_Rewards"), DropTablePopupVisualType.Offer) : null);
        else
        {
            // The hero is listed with the other rewards, as it is part of the purchase.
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

        // The offer may have ended while the player was thinking or watching the video.
        void TellThatOver() => Commands.ShowSimpleMessagePopup(OverTerm);
        void Present(List<Reward> rewards) => ShowRewards(rewards, offer, origin, () => WelcomeHeroesOfEvents(rewards));
    }

    // Confirmations. What is free needs none

    private void Confirm(Reward reward, IngameCurrencyShopProduct product, Action onConfirm)
    {
        if (product.ToProductCost().amount == 0) onConfirm();
        else if (reward.Type is RewardType.Item or RewardType.Upgrade)
        {
            var units = Player.UnitProgression;
            menus.confirmShopItemOrUpgradePurchasePopup.Get()!.Show(
                reward, product.ToProductCost(), reward.Type == RewardType.Item ? units.GetUnitsWhereItemWouldBeAnImprovement(new(reward.Id!)) : units.GetUnitsWithUpgradeAvailable(reward.Id!), onConfirm);
        }
        else menus.confirmShopPurchaseWithTextPopup.Get()!.Show(reward, product, onConfirm);
    }

    private void ConfirmChest(ChestId chestId, int tier, ProductCost cost, Action onConfirm, IChestTiers? ladder = null, bool isOnlineOnly = false)
    {
        if (cost.amount == 0) onConfirm();
        else menus.confirmShopChestPurchasePopup.Get()!.Show(
            Products.GetChestNameLocalizationTerm(chestId), Products.GetChestType(chestId), tier, Products.GetPossibleChestRewards(chestId), cost, isOnlineOnly, onConfirm, () =>
            {
                if (ladder != null) Commands.ShowDropChancesPopup(ladder);
                else Commands.ShowDropChancesPopup(chestId);
            });
    }

    // Results

    private void ShowRewards(List<Reward> rewards, ShopProduct product, Transform? origin, Action? onShown = null)
    {
        CountPayout(rewards);
        PlaySound(rewards.FirstOrDefault());
        if (menus.navigation.GetIfVisible(ScreenType.Shop) is KalnShop shop) origin = shop.GetRewardAnimationAnchorForProduct(product);
        if (product is IngameCurrencyShopProduct { costAmount: 0 } && product.TryGetReward() is { } gift)
            Commands.GiveInPlace([.. rewards.Select(it => new LootReward { Reward = it })], [new() { Reward = gift }], origin as RectTransform, Refresh, GoOn);
        else Commands.ShowGenericRewardSequence(rewards, origin, GenericRewardStyle.Normal, GoOn, checkForDraftRewards: true);

        void GoOn()
        {
            Commands.ShowAfterPurchaseRewardsScreenCommand(rewards);
            onShown?.Invoke();
        }
    }

    /// <summary>Shows heroes of events that were unlocked by bought shards. Otherwise the player would only see them on the event's page.</summary>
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

    /// <summary>Plays the sound for the bought reward.</summary>
    private static void PlaySound(Reward? reward)
    {
        if (reward == null || SoundPlayer.Instance is not { } sounds) return;
        if (reward.IsResourceReward(ResourceType.gold)) sounds.OnPurchaseGold();
        else if (reward.IsResourceReward(ResourceType.gems)) sounds.OnPurchaseDiamonds();
        else if (reward.ResourceCategory == ResourceCategory.Laurel) sounds.OnPurchaseLaurel();
        else if (reward.Type == RewardType.Item) sounds.OnPurchaseItem();
        else if (reward.Type == RewardType.Upgrade) sounds.OnPurchaseUpgrade();
    }

    /// <summary>A bought bonus for an event's currency also counts for earlier payouts.</summary>
    private void CountPayout(List<Reward> rewards) => EventCurrencyBonusDto.IncreaseHrePayoutsIfReleveant(rewards, Player.LiveEventsProgression, Player.TimeSource);

    private void OpenChest(ChestId chestId, List<Reward> rewards)
    {
        CountPayout(rewards);
        Commands.ShowChestUnlock(
            chestId, [.. rewards.Select(reward => new LootReward { Reward = reward, Source = LootSource.Chest })], KalnChestScreen.Style.ShowChestImmediatelyAndOpenAutomatically,
            new() { OnOneShotFinishedHiding = _ => Commands.ShowAdditionalUnlockSequencesIfNeeded(menus.Refresh, ResourceCategory.PendingHeroUnlocks, true, true) });
    }
}
