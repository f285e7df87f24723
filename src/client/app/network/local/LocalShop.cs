using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>The merchants' daily stock, and chests that only a server can open.</summary>
public sealed class LocalShop : ILocalFeature
{
    private const string Key = "merchants";

    public IReadOnlyList<string> Events => ["GET_MERCHANT_PRODUCTS", "PURCHASE_MERCHANT_PRODUCT", "PURCHASE_PRODUCT"];

    /// <summary>Purchases are restored from the player's progress. A stock that was requested at the last moment is lost.</summary>
    public void Start(LocalContext context)
    {
        var stocks = context.Get<Dictionary<string, MerchantStateDto>>(Key) ?? [];
        foreach (var (merchant, stock) in context.Save.products.merchants ?? [])
        {
            if (stock.products is { Count: > 0 }) stocks[merchant] = stock;
        }
        context.Set(Key, stocks);
        // The game may have ended before it saved the price, or before the purchase was reported.
        var paid = context.Save.products.paidChests;
        LocalInbox.Forget(context, item => item is DelayedRewardsInboxItem { source: DelayedRewardsSource.Purchase } && !paid.ContainsKey(item.id.GetStringValue()!));
        foreach (var (key, product) in paid)
            if (Open(key, product, context) is { } item) LocalInbox.Add(context, item);
    }

    public object? Answer(string type, JObject data, LocalContext context)
    {
        if (type == "PURCHASE_PRODUCT") return OpenChest(data, context);
        var stocks = context.Get<Dictionary<string, MerchantStateDto>>(Key);
        LocalMerchants merchants = new(context.Content.Server, context.Config, new LootCalculator(context.Config, new KalnCore.NullLogger()), context.TimeSource, context.Save.products, stocks,
            LocalGuild.GetOwn(context)?.GetImprovement(GuildImprovementType.guildShopDailyDealSlots)?.guildImprovementValue1);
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

    /// <summary>Opens a chest. The rewards are in the inbox until the player has them, whenever the game ends.</summary>
    private static DelayedRewardResponseDto? OpenChest(JObject data, LocalContext context)
    {
        // The client has already opened the chest if it sends a seed.
        if (data["seed"] is { Type: not JTokenType.Null }) return null;
        var product = (string?)data["productId"] ?? "";
        var paid = context.Save.products.paidChests.Where(it => it.Value == product).Select(it => it.Key).ToList();
        var key = paid.Find(it => !LocalInbox.Get(context).Exists(item => item.id.GetStringValue() == it)) ?? paid.FirstOrDefault() ?? throw new LocalRefusal("not_paid");
        var item = Open(key, product, context) ?? throw new LocalRefusal("no_such_chest");
        LocalInbox.Add(context, item, tell: false);
        return new() { inboxItem = item };
    }

    /// <summary>Opens a chest. The same purchase always gives the same rewards.</summary>
    private static DelayedRewardsInboxItem? Open(string key, string product, LocalContext context) => context.Config.shop.products.GetValueOrDefault(new(product))?.chestId is not { } chestId ? null : new()
    {
        id = new(key), type = nameof(InboxItemType.delayedRewards), source = DelayedRewardsSource.Purchase,
        chestDetails = [new() { chestId = chestId, seed = LocalContext.GetRandom($"{context.Seed}/{key}").Next() }],
    };
}
