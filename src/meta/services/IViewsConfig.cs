using KalnCore;

namespace KalnMeta;

/// <summary>Tells how products, events and locks are shown.</summary>
public interface IViewsConfig
{
    void UpdateConfig(ShopConfigDto shopConfigDto, ViewConfigsDto? viewConfigsDto, IKalnLogger logger);
    IPanelContainerViewsConfig GetPanelContainerViewsConfig();
    IProductViewsConfig GetProductViewsConfig();
}

/// <summary>Describes the sections of the shop.</summary>
public interface IPanelContainerViewsConfig
{
    /// <returns>Null if the configuration does not describe the way there.</returns>
    WhereToFindLocationConfigDto? GetWhereToFindLocationConfigForDisplayLocation(string displayLocation);
}

/// <summary>Tells where and when products are shown.</summary>
public interface IProductViewsConfig
{
    /// <param name="fallbackDisplayLocation">The place of products without a view of their own.</param>
    bool IsProductVisibleInDisplayLocation(ShopProduct product, PurchasableState purchasableState, string? fallbackDisplayLocation, string displayLocation);

    /// <inheritdoc cref="IsProductVisibleInDisplayLocation"/>
    List<string> GetDisplayLocationsWhereProductIsVisible(ShopProduct product, PurchasableState purchasableState, string? fallbackDisplayLocation);
    bool IsDisplayLocationIncludedInWhereToFind(string displayLocation);

    /// <returns>"" if the configuration does not name one.</returns>
    string GetOfferSeenLocationFromDisplayLocation(string? displayLocation);

    /// <summary>Returns the term of the product's header.</summary>
    /// <returns>"" if the configuration does not show the product there.</returns>
    string GetProductName(string productId, string displayLocation);

    /// <returns>Null to leave the decision to the caller.</returns>
    bool? ShouldIncludeOfferInWhereToFind(ShopProduct product, string displayLocation, PurchasableState purchasableState);

    /// <returns>Null if the way is described by the section of the shop.</returns>
    WhereToFindLocationConfigDto? GetWhereToFindLocationConfigForProductInDisplayLocation(ShopProduct product, string displayLocation, PurchasableState purchasableState);

    /// <summary>Whether there is any view of the product.</summary>
    bool HasValidViewConfig(ShopProduct product);
    bool ShouldShowGreenDotWhenNew(ShopProduct product, string displayLocation, PurchasableState purchasableState);
}
