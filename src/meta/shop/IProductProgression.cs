using KalnCore;

namespace KalnMeta;

/// <summary>The shop: its products, merchants and offers, the chests that they open, and rewards that the server sends later.</summary>
public partial interface IProductProgression
{
    /// <summary>Raised when a product of the catalogue was bought, with the purchaseMetaData that was passed to the purchase.</summary>
    event Action<QuillmarkProductId, IPurchaseMetaData?>? OnProductPurchased;

    // Products by display location. They are computed anew at each call.

    /// <summary>The visible offers.</summary>
    ShopProductPlacementMap<ShopProduct> GetVisibleDynamicProducts();
    ShopProductPlacementMap<ShopProduct> GetVisibleProducts();

    /// <summary>The visible products that are neither sold out nor expired.</summary>
    ShopProductPlacementMap<ShopProduct> GetPurchasableProducts();
    List<ShopProduct> GetVisibleProductsInDisplayLocation(string displayLocation);
    bool IsDisplayLocationIncludedInWhereToFind(string displayLocation);

    // The catalogue

    RegularShopProduct? GetRegularShopProduct(QuillmarkProductId productId);

    /// <summary>Whether the player can pay for the product.</summary>
    bool CanPurchaseProduct(QuillmarkProductId productId);

    /// <inheritdoc cref="CanPurchaseProduct(QuillmarkProductId)"/>
    bool CanPurchaseProduct(OfferGUID offerGUID);
    ResourceType? GetProductPurchaseCost(QuillmarkProductId productId);

    /// <returns>Null also for a free product.</returns>
    ResourceType? GetProductPurchaseCost(MerchantProductId productId);
    ProductType? GetProductType(QuillmarkProductId productId);

    /// <returns>Null for an unknown product.</returns>
    ProductCost? GetProductCost(QuillmarkProductId productId);

    /// <summary>Notes from which page the player came. The server is told with each purchase.</summary>
    void SetWhereToFindSource(WhereToFindSource whereToFindSource);
    FiltersConfig? GetFiltersConfig(string? filtersConfigId);

    // Purchases and claims change the player's state at once. The caller has to check first whether the player can pay.

    /// <param name="onFinish">Called at once, or with the server's answer when only the server can draw the loot.</param>
    /// <param name="purchaseMetaData">Passed on to <see cref="OnProductPurchased"/>.</param>
    void PurchaseProduct(
        QuillmarkProductId productId, TrackPurchaseLocationConcern concern, Action<IPurchaseResult>? onFinish, IPurchaseMetaData? purchaseMetaData = null,
        bool skipServerCall = false, bool ignoresCost = false);

    /// <param name="adPurchase">Whether the player has paid by watching a video.</param>
    /// <returns>Null when nothing was bought.</returns>
    List<Reward>? PurchaseOfferProduct(OfferGUID offerGUID, bool adPurchase);

    /// <returns>Null when nothing was bought.</returns>
    List<Reward>? PurchaseMerchantProduct(MerchantProductId productId, string merchantId, out PurchaseMerchantProductResult result);

    /// <returns>Empty when the rewards were claimed before.</returns>
    (DetailedRewardResult Rewards, List<ChestRewardResult> Chests) ClaimDelayedRewards(DelayedRewards delayedRewards);

    /// <param name="index">The index of the reward that the player chose.</param>
    DetailedRewardResult ClaimDraftRewards(PendingDraftReward pendingDraftReward, int index);

    // Merchants

    void FetchMerchantProductsIfNeeded();
    Timestamp<Milliseconds, Server>? GetAvailableFromTimeForMerchant(string merchantId);
    Timestamp<Milliseconds, Server>? GetReplacementTimeForMerchant(string merchantId);

    /// <returns>Empty when no merchant belongs to the display location.</returns>
    string GetMerchantIdFromDisplayLocation(string displayLocation);

    /// <summary>Pays a merchant for other products.</summary>
    void ManuallyRefreshMerchantProducts(string merchantId, Action<RefreshMerchantProductsResult, string>? callback);

    /// <summary>Shows a video after which the merchant has other products.</summary>
    void AdRefreshMerchantProducts(string merchantId, Action<RefreshMerchantProductsResult, string>? callback);
    bool CanAffordMerchantProductRefresh(string merchantId);

    /// <summary>For developers.</summary>
    void ForceUpdateMerchantProducts(string merchantId);
    bool HasMerchantProductRefreshesLeft(string merchantId);
    int? GetMerchantRefreshCost(string merchantId);
    ResourceType? GetMerchantRefreshCostType(string merchantId);
    bool CanRefreshMerchantWithAdWatch(string merchantId);
    int? GetNumDailyMerchantRefreshes(string merchantId);
    int? GetMerchantRefreshesPerDay(string merchantId);
    ShopCategoryState GetMerchantCategoryState(string merchantId);
    void AddMerchantStateChangesListener(IMerchantRefreshStateListener listener);
    void RemoveMerchantStateChangesListener(IMerchantRefreshStateListener listener);

    // Chests

    ChestId? GetChestIdForProduct(QuillmarkProductId productId);
    ChestId? GetChestIdForProduct(MerchantProductId productId);

    /// <summary>Draws the content of a chest. The caller has to set the seed of the random numbers before.</summary>
    LootResult GetChestLootResult(IRandomGenerator random, ChestId chestId, LootSource lootSource);
    List<PossibleReward> GetPossibleChestRewards(ChestId chestId);
    string[] GetChestConfigRewards(ChestId chestId);

    /// <summary>The type of the chest, which decides its look.</summary>
    string? GetChestType(ChestId chestId);
    OnlineFeature? GetChestOnlineFeatureType(ChestId chestId);

    /// <summary>The index of the chest's content for this player, which depends on the power level.</summary>
    int GetChestTier(ChestId chestId);

    /// <inheritdoc cref="GetChestTier(ChestId)"/>
    int GetChestTier();

    /// <summary>For the chest of an event, its place among the event's chests.</summary>
    int GetPlayerFacingChestTier(ChestId chestId);
    string GetChestNameLocalizationTerm(ChestId chestId);

    /// <returns>The chest that the event sells next; null without an event that has chests.</returns>
    ChestShopProduct? GetHeroReleaseEventChestProduct();

    /// <inheritdoc cref="GetHeroReleaseEventChestProduct"/>
    ChestShopProduct? GetLegendaryEventChestProduct();

    /// <inheritdoc cref="GetHeroReleaseEventChestProduct"/>
    ChestShopProduct? GetSeasonalEventChestProduct();
    HeroReleaseEventChestPurchaseMetaData GetHeroReleaseEventChestPurchaseMetaData();
    LegendaryEventChestPurchaseMetaData GetLegendaryEventChestPurchaseMetaData();
    SeasonalEventChestPurchaseMetaData GetSeasonalEventChestPurchaseMetaData();
    PossibleReward? GetRewardInLastSeasonalEventChestProduct(RewardType rewardType);

    // Offers

    bool ShouldShowGreenDotWhenNew(OfferProduct offerProduct, string displayLocation);

    /// <summary>Called when an offer is shown for the first time. The offer's duration begins then.</summary>
    void UnlockOffer(OfferGUID offerGUID, TrackPurchaseLocationConcern concern);
    TimeSpan GetTimeLeftForOffer(OfferGUID offerGUID);
    HashSet<LiveEventId> GetCompletedOfferLiveEventIds();
    OfferProduct? GetOfferProductByConfigId(OfferConfigId offerConfigId);
    bool IsOfferStillActiveByConfigId(OfferConfigId offerConfigId);

    /// <param name="lastUpdateId">The number of the last change that the listener knows. After later changes, the listener is called at once.</param>
    /// <returns>The number of the last change.</returns>
    long AddOfferUnlockedListener(IOfferUnlockedListener listener, long? lastUpdateId = null);

    /// <inheritdoc cref="AddOfferUnlockedListener"/>
    long AddOfferRemovedListener(IOfferRemovedListener listener, long? lastUpdateId = null);

    /// <inheritdoc cref="AddOfferUnlockedListener"/>
    long AddOfferUpdatedListener(IOfferUpdatedListener listener, long? lastUpdateId = null);
    void RemoveOfferUnlockedListener(IOfferUnlockedListener listener);
    void RemoveOfferRemovedListener(IOfferRemovedListener listener);
    void RemoveOfferUpdatedListener(IOfferUpdatedListener listener);
    List<OfferThatNeedsToBeShown> GetOffersThatNeedToBeShown(List<string> displayLocations);
    void UpdateOfferShownAt(OfferGUID offerGUID);

    // Numbers that tell the server where an offer was seen

    int GetOfferSeenLocationIdValueFromOfferSeenLocationId(string offerSeenLocationId);
    string GetOfferSeenLocationIdFromDisplayLocation(string? displayLocation);
    int GetOfferSeenLocationIdValueFromDisplayLocation(string? displayLocation);

    // Products for money. Without a store none of them has a price, and none can be bought.

    event Action<RealMoneyProductConfigId>? OnRealMoneyProductPurchased;
    event Action<InboxItemGUID, List<Reward>>? OnProductClaimed;
    /// <summary>The action is called whenever a store has sent the prices of its products.</summary>
    void SubscribeToInAppPurchaseProductsReceived(Action action);
    void UnSubscribeToInAppPurchaseProductsReceived(Action action);

    /// <param name="products">The products by their ids in the store.</param>
    void ReceiveInAppPurchaseProducts(IReadOnlyDictionary<string, RealMoneyProduct> products);

    /// <returns>Null until the store has sent the product.</returns>
    RealMoneyProduct? GetRealMoneyProduct(RealMoneyProductConfigId? realMoneyProductConfigId);
    RealMoneyProduct? GetRealMoneyProduct(string? realMoneyProductId);
    RealMoneyProduct? GetRealMoneyProductFromUnitsUnlocked(List<UnitRealMoneyProduct>? mapping);

    /// <summary>The entry with exactly those heroes of the mapping whom the player does not have.</summary>
    UnitRealMoneyProduct? FindUnitRealMoneyProductFromUnitsUnlocked(List<UnitRealMoneyProduct>? mapping);

    /// <summary>The number of products with double value from which on a banner is shown.</summary>
    int GetDoubleValueBannerLimit();

    /// <summary>Gives the player the rewards of a purchase for money that waits in the inbox.</summary>
    void ClaimPurchasedReward(Purchase purchase);
}

public interface IMerchantRefreshStateListener
{
    void OnMerchantProductStateChanged(string merchantId, ShopCategoryState state);
}

// The id is null when any offer may have changed.

public interface IOfferUnlockedListener
{
    void HandleOnOfferUnlocked(OfferGUID? offerGUID, long updateId);
}

public interface IOfferUpdatedListener
{
    void HandleOnOfferUpdated(OfferGUID? offerGUID, long updateId);
}

public interface IOfferRemovedListener
{
    void HandleOnOfferRemoved(OfferGUID? offerGUID, long updateId);
}

/// <summary>An offer that opens without a tap of the player.</summary>
public readonly record struct OfferThatNeedsToBeShown(OfferProduct product, bool isShownForTheFirstTime);
