using System.Globalization;
using KalnCore;

namespace KalnMeta;

/// <summary>Chooses the merchants' products in games without a server: anew each day, and when the player asks for others.</summary>
/// <param name="saved">The saved state of the merchants, which knows the products that were bought.</param>
/// <param name="stocks">The present stock of each merchant; null to take the saved ones.</param>
/// <param name="guildSlots">The number of products that the guild's level allows its merchant; null without a guild, which allows the fewest.</param>
public sealed class LocalMerchants(
    ServerContentDto content, GameConfigDto gameConfig, ILootCalculator lootCalculator, ITimeSource timeSource, ProductProgressionData saved,
    Dictionary<string, MerchantStateDto>? stocks = null, int? guildSlots = null)
{
    private const int Slots = 7, FewestGuildSlots = 3;
    private const string GuildMerchant = "guildMerchant";

    // The saved stocks are copied, because the player's own are emptied while new products are being fetched.
    private readonly Dictionary<string, MerchantStateDto> _stocks = stocks ?? saved.merchants?.ToDictionary(merchant => merchant.Key, merchant => Copy(merchant.Value)) ?? [];

    public IReadOnlyDictionary<string, MerchantStateDto> Stocks => _stocks;

    public void GetMerchantProducts(string merchantId, bool refresh, EventCallback<GetMerchantProductsResponseDto>? callback)
    {
        if (gameConfig.shop.merchants?.ContainsKey(merchantId) != true)
        {
            callback?.Invoke(null, new() { message = $"There is no merchant {merchantId}" });
            return;
        }
        DateTime today = timeSource.GetServerTimeUtcAsDateTime().Date;
        long start = today.ToMillisSince1970Long();
        MerchantStateDto? stock = _stocks.GetValueOrDefault(merchantId);
        // After joining a guild or gaining a guild level, the player gets the new number of products at once, if nothing was bought or refreshed today.
        string size = "";
        if (guildSlots is { } slots && IsOfGuild(merchantId) && stock?.products is { } goods && goods.Count != Math.Min(slots, content.merchants.GetValueOrDefault(merchantId)?.Count ?? 0)
            && goods.TrueForAll(product => product.purchasesLeft == product.maxPurchases) && stock.dailyRefreshes == null)
        {
            (stock, size) = (null, $"{slots}_");
        }
        bool isOfToday = stock?.availableFrom?.ToLong() == start;
        if (!isOfToday || refresh)
        {
            int allowed = gameConfig.shop.merchants![merchantId].allowedRefreshesPerDay ?? 0;
            int left = isOfToday ? stock!.dailyRefreshes?.currentAmount ?? allowed : allowed;
            if (refresh && left < 1)
            {
                callback?.Invoke(null, new() { message = "No refreshes left" });
                return;
            }
            if (refresh) left--;
            _stocks[merchantId] = stock = new()
            {
                availableFrom = new(start), availableUntil = new(today.AddDays(1).ToMillisSince1970Long()),
                products = Draw(merchantId, $"{merchantId}_{today:yyyyMMdd}_{allowed - left}", isOfToday ? [.. stock!.products ?? []] : null, size),
                dailyRefreshes = refresh ? new() { currentAmount = left, lastUpdateAt = timeSource.GetServerTime().ToLong().ToString(CultureInfo.InvariantCulture) } : null,
            };
            stock.slotCount = stock.products.Count;
        }
        callback?.Invoke(new() { merchantId = merchantId, merchantDTO = Copy(stock!) }, null);
    }

    private bool IsOfGuild(string merchantId) => gameConfig.shop.merchants![merchantId].displayLocation == GuildMerchant;

    /// <param name="purchasesLeft">The purchases that are left after this one, so that a purchase that is reported twice counts once.</param>
    public void PurchaseMerchantProduct(string merchantId, MerchantProductId productId, int purchasesLeft)
    {
        if (_stocks.GetValueOrDefault(merchantId)?.products?.Find(product => product.id == productId) is { } product)
        {
            product.purchasesLeft = Math.Clamp(purchasesLeft, 0, product.purchasesLeft);
        }
    }

    /// <summary>Draws the products of a merchant. The same name always gives the same products.</summary>
    /// <param name="before">Today's former products; null on a new day. Free ones come once a day: those not taken yet are kept, and no others are drawn.</param>
    /// <param name="size">A part of the new ids, by which products of a larger stock differ from the former ones.</param>
    private List<MerchantProductConfigDto> Draw(string merchantId, string name, List<MerchantProductConfigDto>? before, string size)
    {
        List<MerchantPoolProductDto> pool = [.. content.merchants.GetValueOrDefault(merchantId) ?? []];
        if (before != null) pool.RemoveAll(product => product.cost == null);
        List<MerchantProductConfigDto> gifts = before?.FindAll(product => product is { cost: null, purchasesLeft: > 0 }) ?? [];
        // After a refresh, as many products as possible are new ones.
        HashSet<string> known = [.. before?.Select(product => Describe(product.reward, product.chestId, product.cost)) ?? []];
        foreach (var place in pool.Where(product => product.place != null).GroupBy(product => product.place).Select(place => place.ToList()).ToList())
        {
            if (place.FindAll(product => !IsKnown(product)) is not { Count: > 0 } fresh) fresh = place;
            MerchantPoolProductDto chosen = fresh.Draw(name, Name)!;
            pool.RemoveAll(product => product.place == chosen.place && product != chosen);
        }
        int slots = IsOfGuild(merchantId) ? guildSlots ?? FewestGuildSlots : Slots;
        while (pool.Count + gifts.Count > slots && pool.FindAll(product => product.place == null) is { Count: > 0 } others)
        {
            if (others.FindAll(IsKnown) is { Count: > 0 } old) others = old;
            pool.Remove(others.MaxBy(product => Lots.Of(name, Name(product)))!);
        }
        return [.. gifts, .. pool.Select((product, i) => new MerchantProductConfigDto
        {
            id = new($"{name}_{size}{i}"), reward = GetReward(product), chestId = product.chestId, cost = product.cost,
            purchasesLeft = product.purchases, maxPurchases = product.purchases, decorationText = product.decorationText,
        })];

        // The amount of the price is left out, so that a changed price does not lead to other products.
        static string Name(MerchantPoolProductDto product) => Describe(product.reward, product.chestId, product.cost);
        bool IsKnown(MerchantPoolProductDto product) => known.Count > 0 && known.Contains(Describe(GetReward(product), product.chestId, product.cost));
    }

    private RewardDto? GetReward(MerchantPoolProductDto product) => product.reward is { } reward ? lootCalculator.GetRewardDto(reward.GetStringValue()!) : null;
    private static string Describe(object? reward, ChestId? chest, ProductCostDto? cost) => $"{reward} {chest} {cost?.resourceType}";

    private static MerchantStateDto Copy(MerchantStateDto stock) => new()
    {
        slotCount = stock.slotCount, availableFrom = stock.availableFrom, availableUntil = stock.availableUntil, dailyRefreshes = stock.dailyRefreshes?.CreateDeepCopy(),
        products = stock.products?.ConvertAll(product => new MerchantProductConfigDto
        {
            id = product.id, reward = product.reward, cost = product.cost, chestId = product.chestId, purchasesLeft = product.purchasesLeft,
            maxPurchases = product.maxPurchases, decorationText = product.decorationText,
        }),
    };
}
