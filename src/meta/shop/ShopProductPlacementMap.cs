/*
 * Finds products by display location and display locations by product id. Three dictionaries
 * describe the same products, so a change to one has to reach the others: AddProduct and
 * AddProducts fill the location's list and then call Register for the two maps by id, and Add
 * merges another map into this one. Products are told apart by reference, ids and locations by
 * their text.
 */
namespace KalnMeta;

/// <summary>Products by display location. A product may be in several locations.</summary>
public sealed class ShopProductPlacementMap<T> where T : ShopProduct
{
    private readonly Dictionary<string, List<T>> _displayMap = [];
    private readonly Dictionary<string, List<string>> _productMap = [];
    // The first product with each id.
    private readonly Dictionary<string, T> _products = [];

    /// <returns>The list itself, not a copy.</returns>
    public List<T>? GetProductsInDisplayLocation(string displayLocation) => _displayMap.GetValueOrDefault(displayLocation);
    /// <summary>
    /// A new list with one product for each id; the first one added stands for all that share an
    /// id, such as the empty one.
    /// </summary>
    public List<T> GetProducts() => [.. _products.Values];

    /// <returns>The list itself, not a copy.</returns>
    public List<string>? GetDisplayLocationsForProduct(string productId) => _productMap.GetValueOrDefault(productId);
    public List<string> GetDisplayLocationsWithProducts() => [.. _displayMap.Keys];

    public void AddProduct(string displayLocation, T product)
    {
        GetOrAdd(_displayMap, displayLocation).Add(product);
        Register(displayLocation, product);
    }

    public void AddProducts(string displayLocation, List<T> products)
    {
        // Creates the location even for an empty list, so GetDisplayLocationsWithProducts names it
        // too.
        GetOrAdd(_displayMap, displayLocation).AddRange(products);
        foreach (T product in products) Register(displayLocation, product);
    }

    /// <summary>Removes a product. Its display locations stay in the map, even if they are empty then.</summary>
    public void RemoveProduct(T product)
    {
        foreach (List<T> products in _displayMap.Values)
        {
            // Searches by reference, so another object with the same id stays in the list.
            if (products.FindIndex(other => ReferenceEquals(other, product)) is >= 0 and var index) products.RemoveAt(index);
        }
        _productMap.Remove(product.TryGetProductId());
        _products.Remove(product.TryGetProductId());
    }

    public void Add(ShopProductPlacementMap<T> other)
    {
        // Copies the items into lists of this map and skips those already present: [A, B] plus [B,
        // C] gives [A, B, C].
        foreach (var (displayLocation, products) in other._displayMap) AddMissing(GetOrAdd(_displayMap, displayLocation), products);
        foreach (var (productId, displayLocations) in other._productMap) AddMissing(GetOrAdd(_productMap, productId), displayLocations);
        foreach (var (productId, product) in other._products) _products.TryAdd(productId, product);
    }

    private void Register(string displayLocation, T product)
    {
        string productId = product.TryGetProductId();
        GetOrAdd(_productMap, productId).Add(displayLocation);
        _products.TryAdd(productId, product);
    }

    private static void AddMissing<TItem>(List<TItem> list, List<TItem> others)
    {
        foreach (TItem item in others)
        {
            if (!list.Contains(item)) list.Add(item);
        }
    }

    private static List<TItem> GetOrAdd<TItem>(Dictionary<string, List<TItem>> map, string key) =>
        map.TryGetValue(key, out var list) ? list : map[key] = [];
}
