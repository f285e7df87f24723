using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>What merchants have in stock today.</summary>
public sealed class LocalShop : ILocalFeature
{
    private const string Key = "merchants";

    public IReadOnlyList<string> Events => ["GET_MERCHANT_PRODUCTS", "PURCHASE_MERCHANT_PRODUCT"];

    /// <summary>What was bought is known from the player. A stock that was just being asked for is not.</summary>
    public void Start(LocalContext context)
    {
        var stocks = context.Get<Dictionary<string, MerchantStateDto>>(Key) ?? [];
        foreach (var (merchant, stock) in context.Save.products.merchants ?? [])
        {
            if (stock.products is { Count: > 0 }) stocks[merchant] = stock;
        }
        context.Set(Key, stocks);
    }

    public object? Answer(string type, JObject data, LocalContext context)
    {
        var stocks = context.Get<Dictionary<string, MerchantStateDto>>(Key);
        LocalMerchants merchants = new(context.Content.Server, context.Config, new LootCalculator(context.Config, new KalnCore.NullLogger()), context.TimeSource, context.Save.products, stocks);
        var merchant = (string?)data["merchantId"] ?? "";
        object? answer = null;
        if (type == "PURCHASE_MERCHANT_PRODUCT") merchants.PurchaseMerchantProduct(merchant, new((string?)data["productId"]), (int?)data["purchasesLeft"] - 1 ?? 0);
        else
        {
            merchants.GetMerchantProducts(merchant, (bool?)data["forceRefresh"] == true || (bool?)data["adRefresh"] == true, (products, error) =>
            {
                if (error is not null) throw new LocalRefusal(error.errorCode ?? "refused", error.message ?? "");
                answer = products;
            });
        }
        context.Set(Key, merchants.Stocks);
        return answer;
    }
}
