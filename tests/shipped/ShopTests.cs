/*
 * Buys what the local shop offers for ingame currency and checks that a merchant's refresh brings
 * other goods. The constructor prepares a player whose merchant products are fetched, and one test
 * purchases from that shop. The other asks a merchants object of its own for its stock twice, with
 * the refresh on the second call.
 */
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Shipped.Tests;

/// <summary>The shop of whoever plays without a server.</summary>
[Trait("Category", "Slow")]
public sealed class ShopTests
{
    private static readonly GameContent _content = GameContent.Load(Folders.Content);
    private readonly UserProgression _player;

    /// <summary>
    /// Runs before each test case. Settle comes last, so that the fetched merchant products are
    /// there when a test reads the shop.
    /// </summary>
    public ShopTests()
    {
        LocalPlayer player = new(_content, null);
        _player = player.Progression;
        _player.FeatureUnlocker.ForceDownloadDLC();
        _player.productsProgression.FetchMerchantProductsIfNeeded();
        player.Services.Settle();
    }

    [Fact]
    public void EverythingOnTheShelvesCanBeBought()
    {
        var (shop, resources) = (_player.productsProgression, _player.resourceProgression);
        var products = shop.GetPurchasableProducts();
        // Intersect keeps the order of the products' locations, so this pins the order of the
        // shelves as well as their names.
        Assert.Equal(["gold", "chests", "resources", "guildWarsShopMerchant", "merchant", "guildMerchant", "guildOffers"],
            products.GetDisplayLocationsWithProducts().Intersect(_content.Config.shop.shopSectionConfigs!.Select(section => section.DisplayLocation!)).Except(["offers"]));
        foreach (var product in products.GetProducts().OfType<IngameCurrencyShopProduct>())
        {
            resources.SetResourceLocally(ResourceType.gold, 0);
            resources.SetResourceLocally(ResourceType.gems, 0);
            // The player owns exactly the price and nothing of the other currency: with a cost of
            // 80 gems there are 0 gold and 80 gems, and 0 gems must be left.
            resources.SetResourceLocally(product.costType, (int)product.costAmount);
            List<Reward>? rewards = null;
            // Merchants return their rewards, while the other products hand them to a callback.
            // Rewards stays null if the answer is of another kind, and the check below then fails.
            if (product is MerchantShopProduct offered) rewards = shop.PurchaseMerchantProduct(offered.productId, offered.merchantId!, out _);
            else shop.PurchaseProduct(new(product.TryGetProductId()), new(null), result => rewards = (result as OfflinePurchaseResult)?.Rewards);
            Assert.True(rewards?.Count > 0, $"{product} gave nothing");
            // A product that pays out the currency it costs may leave some of it behind.
            if (!rewards.Exists(reward => reward.IsResourceReward(product.costType))) Assert.Equal(0, resources.GetResourceAmount(product.costType));
        }
    }

    /// <summary>As its question promises: nothing that lay there is among them, however much there is room for.</summary>
    [Theory, InlineData("merchant1"), InlineData("elderShop"), InlineData("guildShop"), InlineData("guildWarShop")]
    public void NewGoodsAreOthers(string merchant)
    {
        LocalMerchants merchants = new(_content.Server, _content.Config, _player.LootCalculator, _player.TimeSource, new(), [], guildSlots: 6);
        List<string>[] goods = [Ask(refresh: false), Ask(refresh: true)];
        Assert.Empty(goods[0].Intersect(goods[1]));
        // The second half guards against repeats within a stock. Six goods and six others make 12
        // different ones, and half of that is 6; a single repeat leaves 11, which halves to 5 and
        // fails.
        Assert.Equal((goods[0].Count, goods[0].Count), (goods[1].Count, goods.SelectMany(it => it).Distinct().Count() / 2));

        List<string> Ask(bool refresh)
        {
            List<string> stock = [];
            // Goods without a cost are skipped. The rest are told apart by reward, chest and
            // currency, so a mere change of price does not make them new.
            merchants.GetMerchantProducts(merchant, refresh, (answer, _) => stock = [.. answer!.merchantDTO!.products!.Where(it => it.cost != null).Select(it => $"{it.reward} {it.chestId} {it.cost!.resourceType}")]);
            return stock;
        }
    }
}
