using KalnCore;

namespace KalnMeta;

/// <summary>How products, events and locks are shown.</summary>
public interface IViewsConfig
{
    void UpdateConfig(ShopConfigDto shopConfigDto, ViewConfigsDto? viewConfigsDto, IKalnLogger logger);
    IProductViewsConfig GetProductViewsConfig();
}

/// <summary>Where and when products are shown.</summary>
public interface IProductViewsConfig
{
    /// <param name="fallbackDisplayLocation">Where a product lies that has no views.</param>
    bool IsProductVisibleInDisplayLocation(ShopProduct product, PurchasableState purchasableState, string? fallbackDisplayLocation, string displayLocation);

    /// <inheritdoc cref="IsProductVisibleInDisplayLocation"/>
    List<string> GetDisplayLocationsWhereProductIsVisible(ShopProduct product, PurchasableState purchasableState, string? fallbackDisplayLocation);
    bool IsDisplayLocationIncludedInWhereToFind(string displayLocation);

    /// <returns>Empty when the configuration does not say.</returns>
    string GetOfferSeenLocationFromDisplayLocation(string? displayLocation);

    /// <summary>The term of its header.</summary>
    /// <returns>Empty for a product that the configuration does not show there.</returns>
    string GetProductName(string productId, string displayLocation);

    /// <summary>There is any view of the product.</summary>
    bool HasValidViewConfig(ShopProduct product);
    bool ShouldShowGreenDotWhenNew(ShopProduct product, string displayLocation, PurchasableState purchasableState);
}
