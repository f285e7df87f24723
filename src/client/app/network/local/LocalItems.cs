/*
 * Answers an ascension with an inbox item that offers two items of the same type and the next
 * rarity. The old item may already be gone from the progress by then, so Start and the events for
 * equipping and claiming record what each worn item was, and Ascend looks it up through GetWorn.
 */
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>Offers two better items in exchange for one of the player's.</summary>
public sealed class LocalItems : ILocalFeature
{
    private const string Key = "wornItems", CountKey = "ascensions";

    /// <summary>An item that was worn. Its ID alone says nothing after the item is gone.</summary>
    private sealed record WornItem(ItemConfigId itemConfigId, string unitId);

    public IReadOnlyList<string> Events => ["ASCEND_ITEM_2", "EQUIP_ITEM", "CLAIM_ASCEND_ITEM"];

    public object? Answer(string type, JObject data, LocalContext context)
    {
        switch (type)
        {
            // An item from the forge can be worn at once.
            case "EQUIP_ITEM" or "CLAIM_ASCEND_ITEM":
                if (data["itemId"]?.ToObject<ItemUID?>() is not { } equipped || (string?)data["itemConfigId"] is not { } equippedConfig) return null;
                var worn = GetWorn(context);
                // Written over the result of GetWorn, since the event is newer than the progress.
                // Without a unit in the event the known one stays.
                worn[equipped] = new(new(equippedConfig), (string?)data["unitId"] ?? worn.GetValueOrDefault(equipped)?.unitId ?? "");
                context.Set(Key, worn);
                return null;
            default: return Ascend(data, context);
        }
    }

    public void Start(LocalContext context) => context.Set(Key, GetWorn(context));

    /// <summary>
    /// Joins stored entries with the items worn in the progress, which win. Entries of vanished
    /// items stay, as Ascend needs them.
    /// </summary>
    private static Dictionary<ItemUID, WornItem> GetWorn(LocalContext context)
    {
        var worn = context.Get<Dictionary<ItemUID, WornItem>>(Key) ?? [];
        foreach (var (unitId, unit) in context.Save.units.units)
        {
            foreach (var item in unit.items.Values)
            {
                if (context.Save.items.items.TryGetValue(item, out var instance)) worn[item] = new(instance.itemConfigId, unitId);
            }
        }
        return worn;
    }

    private static DelayedItemAscensionDraftResponseDto Ascend(JObject data, LocalContext context)
    {
        ItemConfigId old;
        string? unitId = null;
        // An item given only by its configuration has no known unit, so its faction won't limit
        // the choice.
        if (data["itemId"]?.ToObject<ItemUID>() is { } id)
        {
            // The game has ended before it removed the item, so it still exists.
            if (context.Save.items.items.ContainsKey(id)) throw new LocalRefusal("item_still_there");
            if (!GetWorn(context).TryGetValue(id, out var worn)) throw new LocalRefusal("no_such_item");
            (old, unitId) = (worn.itemConfigId, worn.unitId);
        }
        else old = new((string?)data["itemConfigId"]);
        if (!context.Config.items.TryGetValue(old, out var config)) throw new LocalRefusal("no_such_item");

        var faction = string.IsNullOrEmpty(unitId) ? null : context.Config.units.lineup.GetValueOrDefault(unitId)?.FactionId;
        // Exactly one step up: rarity 2 leads to 3, never to 4. The highest rarity finds nothing
        // and is refused.
        var better = context.Config.items.Where(item => item.Key != old && item.Value.itemType == config.itemType && item.Value.rarity == config.rarity + 1)
            .Where(item => faction is null || item.Value.allowedFactions.Contains(faction)).Select(item => item.Key).ToArray();
        if (better.Length == 0) throw new LocalRefusal("no_better_item");
        // Counted only after the refusals. The new number changes the lots below, so the next
        // ascension can offer other items.
        var number = context.Get<int>(CountKey) + 1;
        context.Set(CountKey, number);
        // The first and the last in the drawn order are offered. If only one item qualifies, it
        // fills both places.
        better = [.. better.OrderBy(item => Lots.Of($"{context.Seed}/{CountKey}/{number}", item.GetStringValue()))];
        DelayedItemAscensionDraftInboxItem choice = new()
        {
            id = new(Guid.NewGuid().ToString()), type = nameof(InboxItemType.claimAscendItem), unitId = unitId, oldItemConfigId = old, itemConfigIdA = better[0],
            itemConfigIdB = better[^1],
        };
        LocalInbox.Add(context, choice, tell: false);
        return new() { inboxItem = choice };
    }
}
