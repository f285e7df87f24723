/*
 * Finds differences in items, inventory stacks and resource amounts by telling CheckPairs how to
 * read an id on each side and what to do with pairs and with entries that one side lacks.
 * Resources take two rounds: categories are paired first, then the amounts within each pair. A
 * result of true means that a difference was logged. The logger is the shared one of
 * DiscrepancyValidatorUtils, so InitLogger has to run first for warnings to appear; the results do
 * not depend on it.
 */
using static KalnMeta.DiscrepancyValidatorUtils;

namespace KalnMeta;

/// <summary>Compares items and the amounts of resources.</summary>
public static class ItemDiscrepancyValidator
{
    /// <summary>Resources of the legendary event, which the server does not send while they are of no use.</summary>
    private static readonly string[] _resourcesUnknownToServer =
        [ResourceType.legendaryEventShards.ToConfigString(), ResourceType.legendaryEventCurrency.ToConfigString()];

    /// <summary>
    /// Items are paired by their key and compared by level only. An empty client returns false at
    /// once, but a null server list against a filled client reports each of the client's items.
    /// </summary>
    public static bool CheckForItemDiscrepancy(Dictionary<ItemUID, ItemStateDto>? serverItems, Dictionary<ItemUID, ItemProgressData> localItems) =>
        !SkipCheck(serverItems, localItems) && CheckPairs(
            serverItems, localItems, server => server.Key, local => local.Key,
            server => Report(
                $"Server had item which is missing on client with itemId: {server.Key.GetStringValue()} itemConfigId: {server.Value.itemId.GetStringValue()} level: {server.Value.level}"),
            local => Report(
                $"Client had item which is missing from server with itemId: {local.Key.GetStringValue()} itemConfigId: {local.Value.itemConfigId.GetStringValue()} level: {local.Value.level}"),
            (server, local) => server.Value.level != local.Value.level.GetValue() && Report(
                $"Server and client has different level of item with itemId: {server.Key.GetStringValue()} configId: {server.Value.itemId.GetStringValue()} srv: {server.Value.level} cln: {local.Value.level}"));

    /// <summary>Stacks whose amount is 0 on the server are not compared.</summary>
    public static bool CheckForInventoryDiscrepancy(List<ItemInventoryStateDto>? serverItems, List<ItemInventoryProgressData> localItems) =>
        !SkipCheck(serverItems, localItems) && CheckPairs(
            serverItems?.Where(server => server.amount > 0), localItems, server => (server.itemId, server.level), local => (local.itemConfigId, local.level.GetValue()),
            server => Report(
                $"Server had item in inventory which is missing on client with itemConfigId: {server.itemId.GetStringValue()} level: {server.level} amount: {server.amount}"),
            local => Report(
                $"Client had item in inventory which is missing from server with itemConfigId: {local.itemConfigId.GetStringValue()} level: {local.level} amount: {local.amount}"),
            (server, local) => server.amount != local.amount && Report(
                $"Server and client has different amounts of item in inventory with itemConfigId: {server.itemId.GetStringValue()} level: {server.level} srv: {server.amount} cln: {local.amount}"));

    /// <summary>
    /// Ids are lowercased because the server names categories by text and the client by enum, so
    /// Shards pairs with "shards". A category that only the client has is ignored without a
    /// warning.
    /// </summary>
    public static bool CheckForResourceDiscrepancy(ResourcesDto serverResources, Dictionary<ResourceCategory, Dictionary<string, int>> clientResources) => CheckPairs(
        serverResources.groupedCurrencies, clientResources, server => server.Key.ToLowerInvariant(), client => client.Key.ToString().ToLowerInvariant(),
        server => Report($"resources with category not found on client: {server.Key}"), _ => false,
        (server, client) => CheckForDiscrepancyInResourceCategory(server.Value, client.Key, client.Value));

    /// <summary>
    /// An id that only the server has is ignored. One that only the client has is reported, even
    /// with amount 0, unless its category or id is exempt. Amounts of 50 and 40 differ and return
    /// true.
    /// </summary>
    private static bool CheckForDiscrepancyInResourceCategory(Dictionary<string, int> serverAmounts, ResourceCategory category, Dictionary<string, int> clientAmounts) => CheckPairs(
        serverAmounts, clientAmounts, server => server.Key.ToLowerInvariant(), client => client.Key.ToLowerInvariant(), _ => false,
        client => category != ResourceCategory.LegendaryEventShardsInternal && !_resourcesUnknownToServer.Contains(client.Key)
            && Report($"resource (category: {category}) with id {client.Key} and amount {client.Value} not found on server: "),
        (server, client) => Validate(client.Value, server.Value, $"Resource: {server.Key}"));
}
