/*
 * Answers which places of the shop show a product, with which layout, and how these places lie in
 * each other. ViewsConfig.UpdateConfig hands the configuration to ProductViewsConfig and
 * PanelContainerViewsConfig, which rebuild their tables from it; queries before that find empty
 * tables. A layout query goes by product id, place and purchase state to a list of views, takes
 * the first whose lock is open, and from there reaches the layout and the where-to-find entry.
 * Questions about a place alone are passed on to the panels object.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>How the configuration shows the shop. It is built anew with each configuration.</summary>
public sealed class ViewsConfig : IViewsConfig
{
    public ProductViewsConfig ProductViewsConfig { get; }
    public PanelContainerViewsConfig PanelContainerViewsConfig { get; } = new();

    /// <summary>
    /// Property initialisers run before the constructor body, so the panels object already exists
    /// here, and ProductViewsConfig gets the same instance that UpdateConfig fills.
    /// </summary>
    public ViewsConfig(IFeatureUnlocker featureUnlocker) => ProductViewsConfig = new(featureUnlocker, PanelContainerViewsConfig);

    public void UpdateConfig(ShopConfigDto shopConfigDto, ViewConfigsDto? viewConfigsDto, IKalnLogger logger)
    {
        ProductViewsConfig.UpdateConfig(shopConfigDto, viewConfigsDto, logger);
        PanelContainerViewsConfig.UpdateConfig(shopConfigDto);
    }

    public IPanelContainerViewsConfig GetPanelContainerViewsConfig() => PanelContainerViewsConfig;
    public IProductViewsConfig GetProductViewsConfig() => ProductViewsConfig;
}

/// <summary>The views of each product: where, in which state and under which lock they apply.</summary>
public sealed class ProductViewsConfig(IFeatureUnlocker featureUnlocker, PanelContainerViewsConfig panels) : IProductViewsConfig
{
    /// <summary>
    /// One configured view after inheritance has been worked out, so queries need not look at the
    /// parent again. A LockId that is null or empty counts as open.
    /// </summary>
    sealed record View(string? LayoutId, string? LockId, bool ExcludeFromFind);

    /// <summary>The states as the configuration calls them.</summary>
    enum PurchasableConfigState { NotStarted = 0, Purchasable = 1, OutOfStock = 2, Expired = 3 }

    // By product and place. The first view whose lock is open applies.
    readonly Dictionary<string, Dictionary<string, Dictionary<PurchasableState, List<View>>>> _views = [];
    Dictionary<string, ProductViewLayoutConfigDto> _layouts = [];
    Dictionary<string, WhereToFindLocationConfigDto> _whereToFind = [];
    Dictionary<string, ClientLockConfigDto> _locks = [];
    IKalnLogger? _logger;

    /// <summary>
    /// The logger is set first because Read and ParsePurchaseState write to it while the views are
    /// built. The tables are replaced or cleared, so nothing of an earlier configuration remains.
    /// </summary>
    public void UpdateConfig(ShopConfigDto shop, ViewConfigsDto? views, IKalnLogger logger)
    {
        (_logger, _layouts, _locks) = (logger, shop.productViewLayoutConfigs ?? [], views?.viewLockConfigs ?? []);
        _whereToFind = shop.whereToFindLocationConfigs ?? [];
        _views.Clear();
        // Filled during the loop, by product id, with the views that have no place. Read finds
        // just what was added before, so a parent has to come earlier in the configuration than
        // the views that inherit from it.
        Dictionary<string, View> inheritable = [];
        foreach (var (productId, configs) in shop.productViewConfigs ?? [])
        {
            // Stored even if none of the configs has a place. Such a product counts as configured:
            // HasValidViewConfig is true, and the fallback place is no longer used for it.
            var places = _views[productId] = [];
            foreach (ProductViewConfigDto config in configs)
            {
                View view = Read(config, inheritable);
                if (string.IsNullOrEmpty(config.DisplayLocationId))
                {
                    if (!inheritable.TryAdd(productId, view)) logger.LogError("Trying to add product twice to inheritableProductViewConfigs: {0}", productId);
                    continue;
                }
                if (!places.TryGetValue(config.DisplayLocationId, out var states)) places[config.DisplayLocationId] = states = [];
                // A missing state and one that can't be read both become IsPurchasable; the second
                // is logged as well.
                PurchasableState state = ParsePurchaseState(config.ProductState, productId) ?? PurchasableState.IsPurchasable;
                if (!states.TryGetValue(state, out var list)) states[state] = list = [];
                list.Add(view);
            }
        }
    }

    public bool HasValidViewConfig(ShopProduct product) => _views.ContainsKey(product.TryGetProductId());

    public bool IsProductVisibleInDisplayLocation(ShopProduct product, PurchasableState purchasableState, string? fallbackDisplayLocation, string displayLocation)
    {
        string productId = product.TryGetProductId();
        // A product without configuration is shown in its fallback place alone, and there just
        // while it can be bought.
        if (!_views.TryGetValue(productId, out var places)) return displayLocation == fallbackDisplayLocation && purchasableState == PurchasableState.IsPurchasable;
        foreach (View view in places.GetValueOrDefault(displayLocation)?.GetValueOrDefault(purchasableState) ?? [])
        {
            // An unknown lock ends the search, even if a later view of the list is open. An open
            // view earlier in the list has already returned true by then.
            if (!string.IsNullOrEmpty(view.LockId) && !_locks.ContainsKey(view.LockId))
            {
                _logger?.LogError("Invalid viewLockConfigId {0} for product {1}", view.LockId, productId);
                return false;
            }
            if (IsViewLockUnlocked(view.LockId, product.TryGetLiveEventId())) return true;
        }
        return false;
    }

    public List<string> GetDisplayLocationsWhereProductIsVisible(ShopProduct product, PurchasableState purchasableState, string? fallbackDisplayLocation)
    {
        // A configured product is checked in its own places and the fallback is ignored. OfType
        // drops a fallback that is null.
        IEnumerable<string?> places = _views.TryGetValue(product.TryGetProductId(), out var own) ? own.Keys : [fallbackDisplayLocation];
        return [.. places.OfType<string>().Where(place => IsProductVisibleInDisplayLocation(product, purchasableState, fallbackDisplayLocation, place))];
    }

    public bool ShouldShowGreenDotWhenNew(ShopProduct product, string displayLocation, PurchasableState purchasableState)
    {
        return string.Equals(GetProductViewLayoutConfig(product, displayLocation, purchasableState)?.ShowGreendotWhenNew, "true", StringComparison.OrdinalIgnoreCase);
    }

    /// <summary>
    /// Without a view the left side is null, and null != true gives true, so the offer is included.
    /// A view with ExcludeFromFind set is the one case that gives false.
    /// </summary>
    public bool? ShouldIncludeOfferInWhereToFind(ShopProduct product, string displayLocation, PurchasableState purchasableState) =>
        GetView(product, displayLocation, purchasableState)?.ExcludeFromFind != true;

    public WhereToFindLocationConfigDto? GetWhereToFindLocationConfigForProductInDisplayLocation(
        ShopProduct product, string displayLocation, PurchasableState purchasableState) =>
        _whereToFind.GetValueOrDefault(GetProductViewLayoutConfig(product, displayLocation, purchasableState)?.WhereToFindLocationConfigId ?? "");

    /// <returns>None for a product that the configuration does not show there in this state.</returns>
    public ProductViewLayoutConfigDto? GetProductViewLayoutConfig(ShopProduct product, string displayLocation, PurchasableState purchasableState) =>
        _layouts.GetValueOrDefault(GetView(product, displayLocation, purchasableState)?.LayoutId ?? "");

    /// <summary>
    /// A missing product, place or state gives null. List order decides between open views: with a
    /// locked A before the open B and C, the result is B.
    /// </summary>
    View? GetView(ShopProduct product, string displayLocation, PurchasableState purchasableState) =>
        _views.GetValueOrDefault(product.TryGetProductId())?.GetValueOrDefault(displayLocation)?.GetValueOrDefault(purchasableState)
            ?.Find(view => IsViewLockUnlocked(view.LockId, product.TryGetLiveEventId()));

    public string GetProductName(string productId, string displayLocation)
    {
        var states = string.IsNullOrEmpty(displayLocation) ? null : _views.GetValueOrDefault(productId)?.GetValueOrDefault(displayLocation);
        // The state is not known here, so the views of all states are searched together. No event
        // is known either, so a lock is asked with null as its live event.
        View? view = states?.Values.SelectMany(views => views).FirstOrDefault(view => IsViewLockUnlocked(view.LockId, null));
        return _layouts.GetValueOrDefault(view?.LayoutId ?? "")?.HeaderTerm ?? "";
    }

    public bool IsDisplayLocationIncludedInWhereToFind(string displayLocation) => panels.IsDisplayLocationIncludedInWhereToFind(displayLocation);
    public string GetOfferSeenLocationFromDisplayLocation(string? displayLocation) => panels.GetOfferSeenLocationFromDisplayLocation(displayLocation);

    /// <summary>A lock that is not known stays closed.</summary>
    public bool IsViewLockUnlocked(string? viewLockId, LiveEventId? liveEventId) =>
        string.IsNullOrEmpty(viewLockId) || _locks.TryGetValue(viewLockId, out var conditions) && featureUnlocker.IsClientLockUnlocked(conditions, liveEventId);

    View Read(ProductViewConfigDto config, Dictionary<string, View> inheritable)
    {
        View? from = null;
        // An unknown parent is logged, but the view is still built from its own values, with from
        // left null.
        if (!string.IsNullOrEmpty(config.Inherit) && !inheritable.TryGetValue(config.Inherit, out from))
        {
            _logger?.LogError("Can't inherit ProductViewConfig {0}, no such id.", config.Inherit);
        }
        // A lock is never inherited.
        return new(string.IsNullOrEmpty(config.ProductViewLayoutConfigId) ? from?.LayoutId : config.ProductViewLayoutConfigId, config.ViewLockConfigId,
            config.ExcludeFromFind ?? from?.ExcludeFromFind ?? false);
    }

    PurchasableState? ParsePurchaseState(string? text, string productId)
    {
        if (string.IsNullOrEmpty(text)) return null;
        foreach (PurchasableConfigState state in Enum.GetValues<PurchasableConfigState>())
        {
            // The names are compared exactly, so "purchasable" does not match. The cast carries
            // over the number, so PurchasableConfigState and PurchasableState have to keep the
            // same numbers for the same states.
            if (state.ToString() == text) return (PurchasableState)state;
        }
        _logger?.LogError("Invalid Product State {0} for product {1}", text, productId);
        return null;
    }
}

/// <summary>The places of the shop, which can lie in others.</summary>
public sealed class PanelContainerViewsConfig : IPanelContainerViewsConfig
{
    sealed record Panel(ShopSectionConfigDto Config, List<string> Placements);

    readonly Dictionary<string, Panel> _panels = [];
    Dictionary<string, WhereToFindLocationConfigDto> _whereToFind = [];

    public void UpdateConfig(ShopConfigDto shop)
    {
        _whereToFind = shop.whereToFindLocationConfigs ?? [];
        _panels.Clear();
        foreach (ShopSectionConfigDto section in shop.shopSectionConfigs ?? [])
        {
            if (section.DisplayLocation is not { } displayLocation) continue;
            // The first one of a place describes it.
            if (!_panels.TryGetValue(displayLocation, out var panel)) _panels[displayLocation] = panel = new(section, []);
            // Two sections for one place, with placements A and B, give one Panel that lies in
            // both; the second section adds its placement and nothing else.
            if (section.Placement is { } placement) panel.Placements.Add(placement);
        }
    }

    /// <summary>What lies in a place, the most important first.</summary>
    public IEnumerable<ShopSectionConfigDto> GetSections(string placement) =>
        _panels.Values.Where(panel => panel.Placements.Contains(placement)).Select(panel => panel.Config).OrderByDescending(section => section.Priority ?? 0);

    public string GetOfferSeenLocationFromDisplayLocation(string? displayLocation) => _panels.GetValueOrDefault(displayLocation ?? "")?.Config.OfferSeenLocationId ?? "";

    public WhereToFindLocationConfigDto? GetWhereToFindLocationConfigForDisplayLocation(string displayLocation) =>
        _whereToFind.GetValueOrDefault(_panels.GetValueOrDefault(displayLocation)?.Config.WhereToFindLocationConfigId ?? "");

    /// <summary>The configuration says yes, no, or inside which other place.</summary>
    public bool IsDisplayLocationIncludedInWhereToFind(string displayLocation) =>
        _panels.GetValueOrDefault(displayLocation)?.Config.IncludeInWhereToFindIf is { Length: > 0 } condition
        && (bool.TryParse(condition, out bool isIncluded) ? isIncluded : IsPlacedUnder(displayLocation, condition));

    /// <summary>
    /// Follows placements upwards over several levels. If banner lies in tab and tab lies in shop,
    /// the search from banner for shop compares tab, climbs to it and then finds shop. The parent
    /// is compared by name and needs no panel of its own.
    /// </summary>
    public bool IsPlacedUnder(string displayLocation, string parent)
    {
        // Keeps a place from being examined twice. Without it, A placed in B and B placed in A
        // would recurse without end; with it the second visit to A gives false.
        HashSet<string> visited = [];
        return IsUnder(displayLocation);

        bool IsUnder(string place) => visited.Add(place) && _panels.TryGetValue(place, out var panel)
            && panel.Placements.Exists(placement => placement == parent || IsUnder(placement));
    }
}
