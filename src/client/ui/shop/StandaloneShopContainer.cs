using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>All shelves that the configuration puts into a place, for whatever page has a shop of its own.</summary>
/// <param name="list">They stand in it one below the other.</param>
public sealed class StandaloneShopContainer(IWidgetOwner owner, Component list, UserProgression player)
{
    private readonly WidgetList<ShopShelfWidget> _shelves = new(owner, list);
    private readonly Dictionary<string, ShopShelfWidget> _instantiatedDisplayLocations = [];

    public bool HasContent => _instantiatedDisplayLocations.Count > 0;

    /// <summary>Belongs into the page's <c>Fill</c>.</summary>
    /// <param name="placement">Such as "shop_main".</param>
    /// <param name="exceptProductId">Is shown elsewhere on the page.</param>
    public void Show(string placement, string? exceptProductId = null)
    {
        _instantiatedDisplayLocations.Clear();
        foreach (var section in ((ViewsConfig)player.ViewsConfig).PanelContainerViewsConfig.GetSections(placement))
        {
            var place = section.DisplayLocation!;
            // What only money could buy is not shown.
            var products = player.productsProgression.GetVisibleProductsInDisplayLocation(place).FindAll(it => it is not OfferProduct { cost: null } && it.TryGetProductId() != exceptProductId);
            if (products.Count == 0) continue;
            var shelf = _instantiatedDisplayLocations[place] = _shelves.Add();
            shelf.Show(place, string.IsNullOrEmpty(section.Header) ? TitleOf(place) : section.Header, products);
        }
    }

    /// <returns>None when nothing lies there.</returns>
    public RectTransform? Find(string displayLocation) => _instantiatedDisplayLocations.GetValueOrDefault(displayLocation)?.RectTransform;

    /// <inheritdoc cref="Find(string)"/>
    public ShopProductWidget? Find(ShopProduct product) => _instantiatedDisplayLocations.Values.Select(it => it.Find(product.TryGetProductId())).FirstOrDefault(it => it != null);

    internal static string TitleOf(string displayLocation) => $"UI/ShopScreen_Categories_Title_{char.ToUpperInvariant(displayLocation[0])}{displayLocation[1..]}";
}
