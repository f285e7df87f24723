/*
 * Puts a shop container into the scrolling list of the guild war page, which calls Fill while the
 * shop tab is chosen and ScrollShopToOffers when it opens at a certain offer.
 */
using Engine;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The shop for war coins.</summary>
public sealed class GuildWarsShopView : Behaviour
{
    private const string Placement = ShopPlaces.GuildWarShop, Merchant = "guildWarsShopMerchant";

    private MenuSystems _menus = null!;
    /// <summary>
    /// Looked up among the parents in Create, so the given parent must already lie inside a scroll
    /// area.
    /// </summary>
    private ScrollRect _scroll = null!;
    private StandaloneShopContainer _shop = null!;

    /// <inheritdoc cref="GuildWarsMainView.Create"/>
    public static GuildWarsShopView Create(EngineObject parent, IWidgetOwner owner, MenuSystems? menus)
    {
        var all = Stack(parent, 18);
        var it = all.SceneObject.Add<GuildWarsShopView>();
        (it._menus, it._scroll, it._shop) = (menus!, all.GetInParents<ScrollRect>(true)!, new(owner, all, menus));
        return it;
    }

    public void Fill()
    {
        _menus.Player.productsProgression.FetchMerchantProductsIfNeeded();
        _shop.Show(Placement);
    }

    /// <param name="displayLocation">The part of the shop; null for the merchant.</param>
    public void ScrollShopToOffers(string? productId, string? displayLocation)
    {
        // A product id wins over the location, and empty strings count as missing, so two empty
        // values lead to the merchant.
        var place = string.IsNullOrEmpty(productId) ? _shop.Find(string.IsNullOrEmpty(displayLocation) ? Merchant : displayLocation) : _shop.FindProduct(productId);
        // Without a matching place the list stays where it is.
        if (place != null) _scroll.ScrollVerticallyIntoViewAnimated(place);
    }
}
