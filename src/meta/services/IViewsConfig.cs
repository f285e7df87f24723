using KalnCore;

namespace KalnMeta;

/// <summary>How products, events and locks are shown.</summary>
public interface IViewsConfig
{
    void UpdateConfig(ShopConfigDto shopConfigDto, ViewConfigsDto? viewConfigsDto, IKalnLogger logger);
    IPanelContainerViewsConfig GetPanelContainerViewsConfig();
    IProductViewsConfig GetProductViewsConfig();
}

/// <summary>The places of the shop.</summary>
public interface IPanelContainerViewsConfig
{
    /// <returns>None when the configuration does not describe the way there.</returns>
    WhereToFindLocationConfigDto? GetWhereToFindLocationConfigForDisplayLocation(string displayLocation);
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

    /// <returns>None leaves it to the caller.</returns>
    bool? ShouldIncludeOfferInWhereToFind(ShopProduct product, string displayLocation, PurchasableState purchasableState);

    /// <returns>None when the place of the shop describes the way there.</returns>
    WhereToFindLocationConfigDto? GetWhereToFindLocationConfigForProductInDisplayLocation(ShopProduct product, string displayLocation, PurchasableState purchasableState);

    /// <summary>There is any view of the product.</summary>
    bool HasValidViewConfig(ShopProduct product);
    bool ShouldShowGreenDotWhenNew(ShopProduct product, string displayLocation, PurchasableState purchasableState);
}
