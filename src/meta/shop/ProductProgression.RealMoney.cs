/*
 * Keeps the products for money by id as they are received, and answers lookups for them.
 * ReceiveInAppPurchaseProducts fills the dictionary and then notifies subscribers, so lookups
 * return null until it has run. Unit bundles are chosen by comparing their units with those the
 * player lacks.
 */
using KalnCore;

namespace KalnMeta;

// Products for money. Without a store they have no price and cannot be bought here. Purchases that the account made elsewhere can still be claimed.
public sealed partial class ProductProgression
{
    private const int DefaultDoubleValueBannerLimit = 3;

    /// <summary>
    /// Both accessors are empty, so a handler is neither stored nor called.
    /// </summary>
    public event Action<RealMoneyProductConfigId>? OnRealMoneyProductPurchased { add { } remove { } }

    private readonly Dictionary<string, RealMoneyProduct> _realMoneyProducts = [];
    private Action? _onInAppPurchaseProductsReceived;

    public void SubscribeToInAppPurchaseProductsReceived(Action action) => _onInAppPurchaseProductsReceived += action;
    public void UnSubscribeToInAppPurchaseProductsReceived(Action action) => _onInAppPurchaseProductsReceived -= action;

    public void ReceiveInAppPurchaseProducts(IReadOnlyDictionary<string, RealMoneyProduct> products)
    {
        // Overwrites products with the same id and keeps those that the new dictionary does not
        // contain.
        foreach (var (id, product) in products) _realMoneyProducts[id] = product;
        // Runs after all entries are stored, so a subscriber can look up any of them at once.
        _onInAppPurchaseProductsReceived?.Invoke();
    }

    public RealMoneyProduct? GetRealMoneyProduct(RealMoneyProductConfigId? realMoneyProductConfigId) => GetRealMoneyProduct(realMoneyProductConfigId?.GetStringValue());
    /// <summary>
    /// Null for a null id as well as for one that has not been received.
    /// </summary>
    public RealMoneyProduct? GetRealMoneyProduct(string? realMoneyProductId) => realMoneyProductId is null ? null : _realMoneyProducts.GetValueOrDefault(realMoneyProductId);

    public RealMoneyProduct? GetRealMoneyProductFromUnitsUnlocked(List<UnitRealMoneyProduct>? mapping) =>
        GetRealMoneyProduct(FindUnitRealMoneyProductFromUnitsUnlocked(mapping)?.realMoneyProductId);

    /// <summary>
    /// Finds the first entry that contains exactly the units still missing. With entries for A, for
    /// B and for A and B, a player who owns A is missing only B and gets the entry for B.
    /// </summary>
    public UnitRealMoneyProduct? FindUnitRealMoneyProductFromUnitsUnlocked(List<UnitRealMoneyProduct>? mapping)
    {
        HashSet<string> missing = [.. mapping?.SelectMany(product => product.unitIds ?? []).Where(unitId => !_unitProgression.HasUnitUnlocked(unitId)) ?? []];
        // When no unit is missing, only an entry with null or empty unitIds matches. A null
        // mapping gives null.
        return mapping?.Find(product => (product.unitIds?.Count ?? 0) == missing.Count && product.unitIds?.TrueForAll(missing.Contains) != false);
    }

    public int GetDoubleValueBannerLimit() => _globalValues.shop?.doubleValueBanner ?? DefaultDoubleValueBannerLimit;
}
