/*
 * Checks products, shelves, the stock of merchants and the summoning portals against the products,
 * chests and rewards that exist. CheckShop starts with CheckPortals and then goes through the
 * shop, using the typed configuration for values and the JSON for places. CheckTerm and CheckChest
 * are small helpers that checks in other parts of the class can use too.
 */
using KalnCore;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

public sealed partial class ContentCheck
{
    /// <summary>Checks what products sell, where they are shown, and what merchants may have in stock.</summary>
    private void CheckShop()
    {
        CheckPortals();
        ShopConfigDto shop = _content.Config.shop;
        JToken place = _files.Game["shop"]!;
        // These products only tell the price of a further match, so they sell nothing.
        HashSet<QuillmarkProductId> matches = [.. (_content.Config.liveEvents?.kalnLiveEventConfigs ?? []).OfType<SyncPvpEventConfigDataDto>().SelectMany(it => it.redemptionShopTiers ?? [])];
        // A price for matches has to exist as a product, since the tiers of the event only hold
        // its id.
        foreach (var id in matches.Where(id => !shop.products.ContainsKey(id))) _files.Report(place, $"there is no product '{id}' for matches of live events");
        foreach (var (id, product) in shop.products)
        {
            JToken at = place["products"]![id.GetStringValue()!]!;
            CheckTerm(product.locaKey);
            if (product.cost == null) _files.Report(at, "it has no cost");
            // The text and the cost are checked before this, so products for matches need them
            // too.
            if (matches.Contains(id)) continue;
            // The type decides: a chest needs a chestId that exists, and anything else exactly one
            // reward and no chestId. No rewards, an empty list and two rewards all fail the
            // pattern.
            if (product.productType == ProductType.chest) CheckChest(at["chestId"] ?? at, product.chestId);
            else if (product.chestId != null || product.rewards is not [var reward]) _files.Report(at, "a product has one reward, or is a chest");
            else CheckRewards(at["rewards"]!);
        }
        foreach (JToken product in place.SelectTokens("segments[*].productSets[*].products[*]").Concat(place["staminaShopTiers"] ?? new JArray()))
        {
            if (!shop.products.ContainsKey(new((string?)product))) _files.Report(product, $"there is no product '{product}'");
        }
        foreach (var chest in _content.Config.loot.chests.Values.SelectMany(tiers => tiers)) CheckTerm(chest.locaKey);
        foreach (var (id, pool) in _content.Server.merchants)
        {
            JToken at = _files.Server["merchants"]![id]!;
            if (shop.merchants?.ContainsKey(id) != true) _files.Report(at, $"there is no merchant '{id}'");
            for (int i = 0; i < pool.Count; i++)
            {
                // Here no type is given, so a missing reward means a chest. An entry with both is
                // reported.
                if (pool[i].reward == null) CheckChest(at[i]!, pool[i].chestId);
                else if (pool[i].chestId != null) _files.Report(at[i]!, "a product has one reward, or is a chest");
                else CheckRewards(at[i]!["reward"]!);
            }
        }
    }

    /// <summary>A batch has to contain as many summons as it costs tokens, because single ones are paid for when there are too few tokens.</summary>
    private void CheckPortals()
    {
        foreach (var (id, portal) in _content.Config.summoningPortal)
        {
            JToken at = _files.Game["summoningPortal"]![id]!;
            CheckRewards(at["dropTable"]!);
            if (portal.mercyRoot is { } root && _content.Config.loot.dropTables.GetValueOrDefault(root)?.mercy == null) _files.Report(at["mercyRoot"]!, $"'{root}' counts no misses");
            // The first preferred cost tells how many summons a batch has. Without one it is 0,
            // and each fallback cost is reported.
            int summons = portal.preferredCost.Values.FirstOrDefault();
            foreach (var (name, amount) in portal.fallbackCost)
            {
                // For 10 summons a cost of 1000 is fine, at 100 each, but 1005 leaves 5 over. The
                // comparison with summons also catches a cost of 0, which has no remainder.
                if (summons < 1 || amount < summons || amount % summons != 0) _files.Report(at["fallbackCost"]![name]!, $"{amount} cannot be shared between {summons} summons");
            }
        }
    }

    /// <summary>
    /// This only notes the name. Whether a text exists is seen in CheckTexts.
    /// </summary>
    private void CheckTerm(string? term)
    {
        if (!string.IsNullOrEmpty(term)) _terms.Add(term);
    }

    private void CheckChest(JToken place, ChestId? chestId)
    {
        if (!_content.Config.loot.chests.ContainsKey(chestId?.GetStringValue() ?? "")) _files.Report(place, $"there is no chest '{chestId?.GetStringValue()}'");
    }
}
