using KalnCore;

namespace KalnMeta;

// There is no store: nothing has a price in money, and no purchase can begin. What other purchases of the account bring can be claimed.
public sealed partial class ProductProgression
{
    private const int DefaultDoubleValueBannerLimit = 3;

    public event Action<RealMoneyProductConfigId>? OnRealMoneyProductPurchased { add { } remove { } }

    public RealMoneyProduct? GetRealMoneyProduct(RealMoneyProductConfigId? realMoneyProductConfigId) => null;
    public RealMoneyProduct? GetRealMoneyProduct(string? realMoneyProductId) => null;

    public RealMoneyProduct? GetRealMoneyProductFromUnitsUnlocked(List<UnitRealMoneyProduct>? mapping) =>
        GetRealMoneyProduct(FindUnitRealMoneyProductFromUnitsUnlocked(mapping)?.realMoneyProductId);

    public UnitRealMoneyProduct? FindUnitRealMoneyProductFromUnitsUnlocked(List<UnitRealMoneyProduct>? mapping)
    {
        HashSet<string> missing = [.. mapping?.SelectMany(product => product.unitIds ?? []).Where(unitId => !_unitProgression.HasUnitUnlocked(unitId)) ?? []];
        return mapping?.Find(product => (product.unitIds?.Count ?? 0) == missing.Count && product.unitIds?.TrueForAll(missing.Contains) != false);
    }

    public int GetDoubleValueBannerLimit() => _globalValues.shop?.doubleValueBanner ?? DefaultDoubleValueBannerLimit;
}
