using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class OfferSeenTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>Not what lies below the end of the list, nor what a popup covers, and nothing twice.</summary>
    [Fact]
    public void WhatWasLookedAtIsToldOnce()
    {
        var (menus, seen) = Begin();
        menus.viewCommandExecutor.ShowNotEnoughResourcesPopup(ResourceType.gold);
        _world.Wait(2);
        Assert.Empty(seen);
        menus.notEnoughResourcesPopup.Get()!.AnimateHide();
        _world.Wait(2);
        var all = SceneObject.FindAll<OfferSeenTracker>().Length;
        Assert.InRange(seen.Count, 1, all - 1);
        menus.Refresh();
        _world.Wait(2);
        Assert.Equal(seen.Distinct(), seen);
        // Other pages take over the widgets, but not what these were.
        seen.Clear();
        menus.inboxScreen.Get()!.Show();
        var offer = menus.Player.productsProgression.GetVisibleProductsInDisplayLocation("offers").OfType<OfferProduct>().First();
        for (var i = 0; i < all; i++) KalnWidgets.CreateCarouselOfferWidget(offer, "", menus.inboxScreen.Get()!, menus.inboxScreen.Get()!.Transform, () => { });
        _world.Wait(2);
        Assert.Empty(seen);
    }

    /// <summary>A page that gave its widgets back fills its shelf again only when that can be seen.</summary>
    [Fact]
    public void APopupTellsOfWhatAPageUsedToShow()
    {
        var (menus, seen) = Begin();
        var page = menus.inboxScreen.Get()!;
        page.Show();
        StandaloneShopContainer shelf = new(page, page, menus);
        shelf.Show("offers");
        page.WidgetPool!.ReturnAllTrackedInstances(page);
        menus.shopPopup.Get()!.Show("offers", null);
        shelf.Show("nothing");
        _world.Wait(2);
        Assert.NotEmpty(seen);
    }

    /// <summary>Shelves that count as one place may both hold it, and what is sold is no offer any more.</summary>
    [Fact]
    public void WhatStandsTwiceAtAPlaceIsToldOnce()
    {
        var (menus, seen) = Begin();
        _world.Wait(2);
        var before = seen.ToArray();
        var known = menus.Player.productsProgression.GetVisibleProductsInDisplayLocation("offers").OfType<OfferProduct>().First(it => before.Contains($"{it.offerProductId}"));
        OfferProduct other = new() { offerProductId = new("other"), purchasesLeft = 1 };
        MerchantShopProduct sold = new() { productId = new("sold"), purchasesLeft = 0 };
        foreach (var offer in (ShopProduct[])[known, other, sold]) OfferSeenTracker.Track(Shape.New<RectTransform>("Offer", "", menus.shop.Get()!), offer, "another shelf", menus);
        _world.Wait(2);
        Assert.Equal([.. before, $"{other.offerProductId}"], seen);
    }

    private static (MenuSystems Menus, List<string> Seen) Begin()
    {
        var menus = new ShopScreenPage().Begin(ShopScreenPage.Offers);
        List<string> seen = [];
        menus.Tracking = Answers.Create<ITracking>((question, arguments) =>
        {
            if (question is nameof(ITracking.OfferSeen) or nameof(ITracking.MerchantProductSeen)) seen.Add($"{arguments[0]}");
            return null;
        });
        return (menus, seen);
    }
}
