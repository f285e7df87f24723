using KalnCore;

namespace KalnMeta;

/// <summary>The shop, its merchants and offers.</summary>
public interface IProductProgression
{
    int GetOfferSeenLocationIdValueFromDisplayLocation(string? displayLocation);
    List<ShopProduct> GetVisibleProductsInDisplayLocation(string displayLocation);
    string? GetMerchantIdFromDisplayLocation(string displayLocation);

    HashSet<LiveEventId> GetCompletedOfferLiveEventIds();

    /// <summary>The player has what it costs.</summary>
    bool CanPurchaseProduct(QuillmarkProductId id);

    /// <returns>None for a product that is not known, or that costs nothing.</returns>
    ProductCost? GetProductCost(QuillmarkProductId id);
    bool ShouldShowGreenDotWhenNew(OfferProduct offerProduct, string displayLocation);

    /// <returns>The next chest, or none without an event that has chests.</returns>
    ChestShopProduct? GetHeroReleaseEventChestProduct();

    /// <inheritdoc cref="GetHeroReleaseEventChestProduct"/>
    ChestShopProduct? GetLegendaryEventChestProduct();

    /// <inheritdoc cref="GetHeroReleaseEventChestProduct"/>
    ChestShopProduct? GetSeasonalEventChestProduct();
}
