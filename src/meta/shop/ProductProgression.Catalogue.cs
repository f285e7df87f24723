/*
 * Builds shop products from the configuration and decides which of them show in which display
 * location and which can be bought now. GetShopSegmentProducts picks the product set that fits the
 * player and has AddRegularShopProduct turn each id into a product. GetVisibleProducts joins these
 * and the merchants' products with the offers, and GetPurchasableProducts then removes what cannot
 * be bought at the moment. Products of segments and merchants are created anew on each call, so a
 * caller may change them without touching the configuration.
 */
using KalnCore;

namespace KalnMeta;

// The products of the configuration, and the display locations that show them
public sealed partial class ProductProgression
{
    // Products

    public ProductConfigDto? GetProduct(QuillmarkProductId productId) => _shopConfigDto.products?.GetValueOrDefault(productId);
    public ProductType? GetProductType(QuillmarkProductId productId) => GetProduct(productId)?.productType;

    public ProductCost? GetProductCost(QuillmarkProductId productId) =>
        GetProduct(productId)?.cost is { } cost ? new() { resourceType = cost.type, amount = cost.amount } : null;

    /// <summary>
    /// Gives null for an unknown product, which Find reports through the contract. GetProductCost
    /// above stays silent in that case.
    /// </summary>
    public ResourceType? GetProductPurchaseCost(QuillmarkProductId productId) => Find(productId)?.cost.type;
    public bool CanPurchaseProduct(QuillmarkProductId productId) => Find(productId) is { } product && CanAfford(product);

    public bool CanPurchaseProduct(OfferGUID offerGUID)
    {
        OfferProduct? offer = GetOfferProduct(offerGUID);
        // Check returns true when its condition is violated, hence the negation: an unknown offer
        // is reported and gives false, and CanAfford only runs with an offer that is not null.
        return !_contract.Check(offer != null, "Unable to find offer", StackDict.New("id", offerGUID)) && CanAfford(offer!);
    }

    /// <summary>
    /// Gives null when the product is not configured or has no rewards. Other mistakes in the
    /// configuration are only reported, and the product is still built.
    /// </summary>
    public RegularShopProduct? GetRegularShopProduct(QuillmarkProductId productId)
    {
        if (Require(productId) is not { } config) return null;
        RegularShopProduct product = Describe(new RegularShopProduct { productId = productId }, config);
        _contract.Check(
            config.chestId == null || config.rewards is not { Count: > 0 }, "Both chest and rewards are set for product, but only one should be set",
            StackDict.New("id", productId));
        // Like Check, Require returns true when the condition fails. From here on the list has at
        // least one entry, which the access to index 0 below relies on.
        if (_contract.Require(config.rewards is { Count: > 0 }, "Product has no rewards", StackDict.New("productId", productId))) return null;
        _contract.Check(
            config.rewards.Count == 1, "Product has too many rewards, expected 1", StackDict.New("id", product, "productCount", config.rewards.Count));
        // Only the first reward is sold. With three configured rewards the mismatch is reported
        // above, and the second and third are ignored.
        product.reward = _lootProgression.CalculatePossibleReward(config.rewards[0]).Reward;
        return product;
    }

    public ChestShopProduct? GetChestShopProduct(QuillmarkProductId productId) =>
        Require(productId) is { } config ? Describe(new ChestShopProduct { productId = productId }, config) : null;

    public void AddRegularShopProduct(List<ShopProduct> products, QuillmarkProductId productId)
    {
        if (Require(productId) is not { } config) return;
        // Both getters look the configuration up again by id. The result is null for other types
        // and also for a regular product without rewards, and in both cases nothing is added to
        // the list.
        ShopProduct? product = config.productType switch
        {
            ProductType.chest => GetChestShopProduct(productId),
            ProductType.product => GetRegularShopProduct(productId),
            _ => null,
        };
        if (product != null) products.Add(product);
        else _logger.LogWarning(LogTopic.Products, "Unknown product type for productId: {0}", productId);
    }

    private ProductConfigDto? Require(QuillmarkProductId productId)
    {
        ProductConfigDto? product = GetProduct(productId);
        _contract.Require(product != null, "Unable to get config", StackDict.New("productId", productId));
        return product;
    }

    private ProductConfigDto? Find(QuillmarkProductId productId)
    {
        ProductConfigDto? product = GetProduct(productId);
        _contract.Check(product != null, "Unable to find product", StackDict.New("id", productId));
        return product;
    }

    private bool CanAfford(ProductConfigDto product) => _resourceProgression.HasResourceAmount(product.cost.type, product.cost.amount);

    /// <summary>False for an offer without a cost, which is sold for money or a video. A free offer has a cost of 0.</summary>
    private bool CanAfford(OfferProduct offer) => offer.cost is { } cost && _resourceProgression.HasResourceAmount(cost.resourceType, cost.amount);

    /// <summary>
    /// Copies price and appearance from the configuration and returns the same object, so that a
    /// caller can create and fill a product in one expression.
    /// </summary>
    private static T Describe<T>(T product, ProductConfigDto config) where T : IngameCurrencyShopProduct
    {
        (product.costType, product.costAmount) = (config.cost.type, config.cost.amount);
        (product.icon, product.iconType, product.localizationKey, product.decorationTextKey) = (config.icon, config.iconType, config.locaKey, config.decorationText);
        return product;
    }

    // Display locations

    public List<ShopProduct> GetVisibleProductsInDisplayLocation(string displayLocation)
    {
        List<ShopProduct> products = [];
        // Several segments may name the same display location. Their products are joined in the
        // order of the configuration.
        foreach (ShopSegmentConfigDto segment in _shopConfigDto.displayLocations ?? [])
        {
            if (segment.displayLocation == displayLocation) products.AddRange(GetShopSegmentProducts(segment) ?? []);
        }
        // The products of merchants and the offers are appended after those of the segments, so
        // they do not shift the positions by which GetEventChestProduct finds the chest of a tier.
        string merchantId = GetMerchantIdFromDisplayLocation(displayLocation);
        if (merchantId != "" && _featureUnlocker.HasUnlockedMerchant(merchantId)) products.AddRange(GetMerchantProducts(merchantId));
        products.AddRange(GetVisibleOffersInDisplayLocation(displayLocation));
        return products;
    }

    public List<OfferProduct> GetVisibleOffersInDisplayLocation(string displayLocation) => GetVisibleOffersInDisplayLocation([displayLocation]);

    /// <returns>The visible offers. One that is visible in two of the locations is listed twice.</returns>
    public List<OfferProduct> GetVisibleOffersInDisplayLocation(List<string> displayLocations)
    {
        List<OfferProduct> visible = [];
        // The time is read once, so that all offers are judged at the same moment.
        DateTime now = _timeSource.GetServerTimeUtcAsDateTime();
        foreach (OfferProduct offer in GetAllValidOffers())
        {
            PurchasableState state = offer.GetPurchaseState(now);
            foreach (string displayLocation in displayLocations)
            {
                // The offer's own location, which is its segment if one is set and else its
                // displayLocation, is passed along with the location asked for. The views
                // configuration decides whether the two fit in the given purchase state.
                if (_productViewsConfig.IsProductVisibleInDisplayLocation(offer, state, offer.GetDisplayLocation(), displayLocation)) visible.Add(offer);
            }
        }
        return visible;
    }

    /// <summary>The visible products without the offers.</summary>
    public ShopProductPlacementMap<ShopProduct> GetVisiblePermanentProducts()
    {
        ShopProductPlacementMap<ShopProduct> map = new();
        foreach (ShopSegmentConfigDto segment in _shopConfigDto.displayLocations ?? [])
        {
            if (GetShopSegmentProducts(segment) is { } products) map.AddProducts(segment.displayLocation, products);
        }
        foreach (string merchantId in _merchantStates.Keys)
        {
            // The indexer relies on _merchantConfigs and _merchantStates having the same keys,
            // which UpdateMerchantStateConfigs ensures by replacing both together. A merchant
            // whose product list is null is skipped, so no empty places are shown for it here.
            if (_merchantConfigs[merchantId].displayLocation is not { } displayLocation || !_featureUnlocker.HasUnlockedMerchant(merchantId)
                || _productProgressionData.GetMerchantProducts(merchantId)?.products == null) continue;
            List<ShopProduct> products = GetMerchantProducts(merchantId);
            if (products.Count > 0) map.AddProducts(displayLocation, products);
        }
        return map;
    }

    public ShopProductPlacementMap<ShopProduct> GetVisibleDynamicProducts()
    {
        ShopProductPlacementMap<ShopProduct> map = new();
        DateTime now = _timeSource.GetServerTimeUtcAsDateTime();
        foreach (OfferProduct offer in GetAllValidOffers())
        {
            // An offer can be visible in several locations, or in none, and is added once for each
            // location returned.
            foreach (string displayLocation in _productViewsConfig.GetDisplayLocationsWhereProductIsVisible(offer, offer.GetPurchaseState(now), offer.GetDisplayLocation()))
            {
                map.AddProduct(displayLocation, offer);
            }
        }
        return map;
    }

    public ShopProductPlacementMap<ShopProduct> GetVisibleProducts()
    {
        ShopProductPlacementMap<ShopProduct> map = GetVisiblePermanentProducts();
        map.Add(GetVisibleDynamicProducts());
        return map;
    }

    public ShopProductPlacementMap<ShopProduct> GetPurchasableProducts()
    {
        ShopProductPlacementMap<ShopProduct> map = GetVisibleProducts();
        DateTime now = _timeSource.GetServerTimeUtcAsDateTime();
        foreach (string displayLocation in map.GetDisplayLocationsWithProducts())
        {
            // The loop goes through a copy, because RemoveProduct changes the map while its
            // products are being visited.
            foreach (ShopProduct product in map.GetProductsInDisplayLocation(displayLocation)!.ToArray())
            {
                if (product.GetPurchaseState(now) != PurchasableState.IsPurchasable) map.RemoveProduct(product);
            }
        }
        return map;
    }

    public bool IsDisplayLocationIncludedInWhereToFind(string displayLocation) => _productViewsConfig.IsDisplayLocationIncludedInWhereToFind(displayLocation);

    /// <summary>
    /// Returns null instead of an empty list when nothing is left to show, so that
    /// GetVisiblePermanentProducts adds no location without products.
    /// </summary>
    private List<ShopProduct>? GetShopSegmentProducts(ShopSegmentConfigDto segment)
    {
        // The first set whose conditions match wins, and later ones are not looked at. A set
        // without conditions matches every player, so it hides the sets that follow it.
        if (segment.productSets?.Find(set => DoesConditionMatch(set.conditions)) is not { } set) return null;
        if (_contract.Require(
            set.products != null, "Product set has no products",
            StackDict.New(
                "needsAssetBundlesDownload", set.conditions?.needsAssetBundlesDownloaded, "minPowerLevel", set.conditions?.minPowerLevel,
                "maxPowerLevel", set.conditions?.maxPowerLevel, "segmentId", segment.displayLocation))) return null;
        List<ShopProduct> products = [];
        foreach (QuillmarkProductId productId in set.products!) AddRegularShopProduct(products, productId);
        // Removes regular products whose reward is of no use to the player. Chests are not
        // RegularShopProducts and stay, whatever they contain.
        products.RemoveAll(product => product is RegularShopProduct { reward: { } reward } && (_lootProgression.WouldGiveNothing(reward) || IsForMachinesOfOthers(reward)));
        return products.Count > 0 ? products : null;
    }

    /// <summary>Whether the reward is ammunition, and the player has no machine of war that needs any.</summary>
    private bool IsForMachinesOfOthers(Reward reward) =>
        reward.IsResourceReward(ResourceCategory.Global) && reward.Id == nameof(ResourceType.machinesOfWarAmmo) && !_unitProgression.NeedsAmmunition();

    private bool DoesConditionMatch(ConditionConfigDto? condition)
    {
        if (condition == null) return true;
        // Both limits are inclusive, and a missing or locked limit does not restrict. With a
        // minimum of 3 and a maximum of 5, levels 3, 4 and 5 pass, while 2 fails here and 6 on the
        // next line.
        if (condition.minPowerLevel is { } min && !min.IsLocked && _playerProgression.GetPowerLevel() < min) return false;
        if (condition.maxPowerLevel is { } max && !max.IsLocked && _playerProgression.GetPowerLevel() > max) return false;
        if (condition.needsAssetBundlesDownloaded == true && !_featureUnlocker.CanDownloadDLC()) return false;
        // Reached only when the checks above have passed. Without a campaign level the condition
        // is met.
        return condition.campaignLevel is not { } level || _campaignProgression.IsLocationReached(level);
    }
}
