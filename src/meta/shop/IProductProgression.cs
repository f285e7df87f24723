using KalnCore;

namespace KalnMeta;

/// <summary>The shop: its products, merchants and offers, the chests that they open, and what the server grants later.</summary>
public partial interface IProductProgression
{
    /// <summary>A product of the catalogue was bought. What was passed with the purchase says for whom.</summary>
    event Action<QuillmarkProductId, IPurchaseMetaData?>? OnProductPurchased;

    // What is on which shelf. All are answered anew, from the state of now.

    /// <summary>Offers.</summary>
    ShopProductPlacementMap<ShopProduct> GetVisibleDynamicProducts();
    ShopProductPlacementMap<ShopProduct> GetVisibleProducts();

    /// <summary>Those of the visible products that are neither sold out nor over.</summary>
    ShopProductPlacementMap<ShopProduct> GetPurchasableProducts();
    List<ShopProduct> GetVisibleProductsInDisplayLocation(string displayLocation);
    bool IsDisplayLocationIncludedInWhereToFind(string displayLocation);

    // The catalogue

    RegularShopProduct? GetRegularShopProduct(QuillmarkProductId productId);

    /// <summary>The player has what it costs.</summary>
    bool CanPurchaseProduct(QuillmarkProductId productId);

    /// <inheritdoc cref="CanPurchaseProduct(QuillmarkProductId)"/>
    bool CanPurchaseProduct(OfferGUID offerGUID);
    ResourceType? GetProductPurchaseCost(QuillmarkProductId productId);

    /// <returns>None also for what is free.</returns>
    ResourceType? GetProductPurchaseCost(MerchantProductId productId);
    ProductType? GetProductType(QuillmarkProductId productId);

    /// <returns>None for a product that is not known.</returns>
    ProductCost? GetProductCost(QuillmarkProductId productId);

    /// <summary>Is told to the server with each purchase.</summary>
    void SetWhereToFindSource(WhereToFindSource whereToFindSource);
    FiltersConfig? GetFiltersConfig(string? filtersConfigId);

    // Purchases and claims change the state at once; callers ask first whether the player can pay.

    /// <param name="onFinish">Called at once, or with the answer of the server when only that can roll the loot.</param>
    /// <param name="purchaseMetaData">For <see cref="OnProductPurchased"/>.</param>
    void PurchaseProduct(
        QuillmarkProductId productId, TrackPurchaseLocationConcern concern, Action<IPurchaseResult>? onFinish, IPurchaseMetaData? purchaseMetaData = null,
        bool skipServerCall = false, bool ignoresCost = false);

    /// <param name="adPurchase">It was paid by watching a video.</param>
    /// <returns>None when nothing was bought.</returns>
    List<Reward>? PurchaseOfferProduct(OfferGUID offerGUID, bool adPurchase);

    /// <returns>None when nothing was bought.</returns>
    List<Reward>? PurchaseMerchantProduct(MerchantProductId productId, string merchantId, out PurchaseMerchantProductResult result);

    /// <returns>Nothing when the rewards were claimed before.</returns>
    (DetailedRewardResult Rewards, List<ChestRewardResult> Chests) ClaimDelayedRewards(DelayedRewards delayedRewards);

    /// <param name="index">The reward that the player chose.</param>
    DetailedRewardResult ClaimDraftRewards(PendingDraftReward pendingDraftReward, int index);

    // Merchants

    void FetchMerchantProductsIfNeeded();
    Timestamp<Milliseconds, Server>? GetAvailableFromTimeForMerchant(string merchantId);
    Timestamp<Milliseconds, Server>? GetReplacementTimeForMerchant(string merchantId);

    /// <returns>Empty when no merchant is there.</returns>
    string GetMerchantIdFromDisplayLocation(string displayLocation);

    /// <summary>Pays for other products.</summary>
    void ManuallyRefreshMerchantProducts(string merchantId, Action<RefreshMerchantProductsResult, string>? callback);

    /// <summary>Shows a video for other products.</summary>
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

    /// <summary>Opens the chest. The caller has given the generator its seed.</summary>
    LootResult GetChestLootResult(IRandomGenerator random, ChestId chestId, LootSource lootSource);
    List<PossibleReward> GetPossibleChestRewards(ChestId chestId);
    string[] GetChestConfigRewards(ChestId chestId);

    /// <summary>What the chest looks like.</summary>
    string? GetChestType(ChestId chestId);
    OnlineFeature? GetChestOnlineFeatureType(ChestId chestId);

    /// <summary>Which contents the chest has for this player, counted from 0.</summary>
    int GetChestTier(ChestId chestId);

    /// <inheritdoc cref="GetChestTier(ChestId)"/>
    int GetChestTier();

    /// <summary>For a chest of an event, its place among those.</summary>
    int GetPlayerFacingChestTier(ChestId chestId);
    string GetChestNameLocalizationTerm(ChestId chestId);

    /// <returns>The next chest, or none without an event that has chests.</returns>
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

    /// <summary>The player has come upon the offer, whose time begins to run.</summary>
    void UnlockOffer(OfferGUID offerGUID, TrackPurchaseLocationConcern concern);
    TimeSpan GetTimeLeftForOffer(OfferGUID offerGUID);
    HashSet<LiveEventId> GetCompletedOfferLiveEventIds();
    OfferProduct? GetOfferProductByConfigId(OfferConfigId offerConfigId);
    bool IsOfferStillActiveByConfigId(OfferConfigId offerConfigId);

    /// <param name="lastUpdateId">What the listener was last told: if more has happened since, it is called at once.</param>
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
    /// <summary>Runs it whenever a store has told what its products cost.</summary>
    void SubscribeToInAppPurchaseProductsReceived(Action action);
    void UnSubscribeToInAppPurchaseProductsReceived(Action action);

    /// <param name="products">By their ids in the store.</param>
    void ReceiveInAppPurchaseProducts(IReadOnlyDictionary<string, RealMoneyProduct> products);

    /// <returns>None until the store has told of it.</returns>
    RealMoneyProduct? GetRealMoneyProduct(RealMoneyProductConfigId? realMoneyProductConfigId);
    RealMoneyProduct? GetRealMoneyProduct(string? realMoneyProductId);
    RealMoneyProduct? GetRealMoneyProductFromUnitsUnlocked(List<UnitRealMoneyProduct>? mapping);

    /// <summary>The entry for exactly those of all its heroes whom the player does not have.</summary>
    UnitRealMoneyProduct? FindUnitRealMoneyProductFromUnitsUnlocked(List<UnitRealMoneyProduct>? mapping);

    /// <summary>So many products with double value are worth a banner.</summary>
    int GetDoubleValueBannerLimit();

    /// <summary>Takes what a purchase brought to the inbox.</summary>
    void ClaimPurchasedReward(Purchase purchase);
}

public interface IMerchantRefreshStateListener
{
    void OnMerchantProductStateChanged(string merchantId, ShopCategoryState state);
}

// Without an offer, any may have changed.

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

/// <summary>An offer that comes up by itself.</summary>
public readonly record struct OfferThatNeedsToBeShown(OfferProduct product, bool isShownForTheFirstTime);
