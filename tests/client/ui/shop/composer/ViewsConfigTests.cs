/*
 * Checks what ViewsConfig makes of JSON: where a product is visible, whether it shows a green dot
 * while new, and which term names it. Each test answers the feature unlocker itself, fills the
 * configuration through UpdateConfig and then questions ProductViewsConfig, without any scene.
 */
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient.Tests;

public class ViewsConfigTests
{
    /// <summary>
    /// "plain" has no views, so it appears in the default place "gold" and only while purchasable.
    /// "viewed" has views and appears only where one of them applies, no longer in the default
    /// place. At "lost" nothing shows: one view names an unknown lock, the other has neither lock
    /// nor layout.
    /// </summary>
    [Theory]
    [InlineData("plain", "gold", PurchasableState.IsPurchasable, true)]
    [InlineData("plain", "gold", PurchasableState.IsOutOfStock, false)]
    [InlineData("plain", "home", PurchasableState.IsPurchasable, false)]
    [InlineData("viewed", "gold", PurchasableState.IsPurchasable, false)]
    [InlineData("viewed", "home", PurchasableState.IsPurchasable, true)]
    [InlineData("viewed", "home", PurchasableState.IsOutOfStock, true)]
    [InlineData("viewed", "home", PurchasableState.HasExpired, false)]
    [InlineData("viewed", "lost", PurchasableState.IsPurchasable, false)]
    public void AProductIsWhereItsViewsAre(string product, string place, PurchasableState state, bool isVisible)
    {
        // Only a lock with PowerLevel 1 opens, so "open" passes and "closed" does not.
        var views = new ViewsConfig(Answers.Create<IFeatureUnlocker>((_, arguments) => ((ClientLockConfigDto)arguments[0]).PowerLevel == 1));
        views.UpdateConfig(
            JsonConvert.DeserializeObject<ShopConfigDto>("""
                {
                  "productViewLayoutConfigs": { "new": { "ShowGreendotWhenNew": "True" } },
                  "productViewConfigs": {
                    "base": [{ "ProductViewLayoutConfigId": "new", "ViewLockConfigId": "closed" }],
                    "viewed": [
                      { "DisplayLocationId": "home", "ViewLockConfigId": "closed" },
                      { "DisplayLocationId": "home", "ViewLockConfigId": "open", "Inherit": "base" },
                      { "DisplayLocationId": "home", "ProductState": "OutOfStock", "Inherit": "base" },
                      { "DisplayLocationId": "lost", "ViewLockConfigId": "unknown" },
                      { "DisplayLocationId": "lost" }
                    ]
                  }
                }
                """)!,
            new() { viewLockConfigs = new() { ["open"] = new() { PowerLevel = 1 }, ["closed"] = new() { PowerLevel = 2 } } }, new NullLogger());
        OfferProduct offer = new() { offerConfigId = new(product) };
        Assert.Equal(isVisible, views.ProductViewsConfig.IsProductVisibleInDisplayLocation(offer, state, "gold", place));
        // The list of places must agree with the single question above.
        Assert.Equal(isVisible, views.ProductViewsConfig.GetDisplayLocationsWhereProductIsVisible(offer, state, "gold").Contains(place));
        // The dot comes from the layout "new", which the views at "home" get only through "base".
        // The lock of "base" is closed but is not inherited, or they would stay hidden.
        Assert.Equal(isVisible && product == "viewed", views.ProductViewsConfig.ShouldShowGreenDotWhenNew(offer, place, state));
    }

    /// <summary>Whoever thanks for a gift names its offer in a language of their own.</summary>
    [Theory, InlineData("gift", "Offers/Gift"), InlineData("named", "Offers/Named"), InlineData("unknown", null)]
    public void TheTermOfANameIsFoundBehindItsValues(string product, string? term)
    {
        ViewsConfig views = new(Answers.Create<IFeatureUnlocker>((_, _) => false));
        views.UpdateConfig(
            JsonConvert.DeserializeObject<ShopConfigDto>("""
                {
                  "productViewLayoutConfigs": { "look": { "HeaderTerm": "{title}" } },
                  "productViewConfigs": {
                    "gift": [{ "DisplayLocationId": "guild", "ProductViewLayoutConfigId": "look", "Parameters": ["title=[term:Offers/Gift]"] }],
                    "named": [{ "DisplayLocationId": "guild", "ProductViewLayoutConfigId": "look", "Parameters": ["header_term=[term:Offers/Named]"] }]
                  }
                }
                """)!, null, new NullLogger());
        // For "gift" the layout's "{title}" leads to the parameter, whose term is returned without
        // its brackets. For "named" the parameter header_term supplies the term, though the
        // layout's "{title}" has no value there. A product without views gives null.
        Assert.Equal(term, views.ProductViewsConfig.GetProductNameKey(product, "guild"));
    }
}
