/*
 * Answers questions about the player's items and moves them between stacks and single worn items.
 * ItemProgressionData holds what is saved, the configuration says what each kind of item is, and
 * most lookups by item id go through TryFind, which needs both to know the item. Results are
 * handed out as models that refer back to this object. Stat values come from the formula object,
 * and the comparison methods define the order in which items are listed.
 */
using System.Diagnostics.CodeAnalysis;
using KalnCore;

namespace KalnMeta;

/// <summary>The player's items. Each question reads the saved items and the configuration. Items that are no longer in the configuration are ignored.</summary>
public partial class ItemProgression(
    Dictionary<ItemConfigId, ItemConfigDto> itemConfigs, ItemProgressionData itemProgressionData, MetaServices services, GlobalValuesDTO globalValues,
    IInboxProgression inboxProgression, IItemStatsFormula itemStatsFormula) : IItemProgression
{
    private readonly Contract _contract = new("ItemProgression", LogTopic.Items, services.Logger);
    private Dictionary<ItemConfigId, ItemConfigDto> _itemConfigs = itemConfigs;
    private GlobalValuesDTO _globalValues = globalValues;
    /// <summary>
    /// This and the next two fields stay null until Init, so methods that use units, resources or
    /// power level fail before it.
    /// </summary>
    private IResourceProgression _resourceProgression = null!;
    private IUnitProgression _unitProgression = null!;
    private IPlayerProgression _playerProgression = null!;

    /// <summary>Sets the parts of the player's state that are made later. Called before any other method.</summary>
    public void Init(IResourceProgression resourceProgression, IUnitProgression unitProgression, IPlayerProgression playerProgression) =>
        (_resourceProgression, _unitProgression, _playerProgression) = (resourceProgression, unitProgression, playerProgression);

    /// <summary>
    /// Replaces only the two references held here. The stats formula keeps a configuration of its
    /// own and is updated through its own method.
    /// </summary>
    public void UpdateConfig(Dictionary<ItemConfigId, ItemConfigDto> itemConfigs, GlobalValuesDTO globalValues) =>
        (_itemConfigs, _globalValues) = (itemConfigs, globalValues);

    /// <summary>
    /// Null when the player does not have the item or its kind is no longer configured.
    /// </summary>
    public IItemModel? GetItem(AItemId itemId) => TryFind(itemId, out var item) ? CreateModel(item) : null;
    public IItemModel? GetCappedItem(AItemId itemId, ItemRarity rarity) =>
        TryFind(itemId, out var item) ? new ItemModelCappedAtRarity(itemId, item.itemConfigId, rarity, this) : null;
    /// <summary>
    /// Describes a kind of item, not one that the player has: nothing is looked up, so the result
    /// is not null even for a kind never owned.
    /// </summary>
    public IItemModel GetItem(ItemConfigId configId) => new ItemModel(configId, this);
    /// <summary>
    /// Holds stacks only; worn items are left out.
    /// </summary>
    public List<IItemModel> GetAllInventoryItems() => [.. Configured(itemProgressionData.GetAllInventoryItems()).Select(CreateModel)];

    /// <summary>The number of entries of a kind of item; a stack counts as one.</summary>
    public int GetAmountOfAllItemsWithConfigId(ItemConfigId configId) => itemProgressionData.GetAllItems().Count(item => item.itemConfigId == configId);

    /// <summary>
    /// Covers worn items and stacks alike. A type without items has no key, so callers must not
    /// index it blindly.
    /// </summary>
    public Dictionary<ItemType, List<IItemModel>> GetAllItemsByCategory() =>
        Configured(itemProgressionData.GetAllItems()).GroupBy(item => ItemTypeOfItem(item.itemConfigId)).ToDictionary(group => group.Key, group => group.Select(CreateModel).ToList());

    // Moving items

    public IItemModel? CreateAndGetInventoryItem(ItemConfigId configId)
    {
        // Checked before anything is stored, so an unknown kind leaves the saved items untouched.
        if (!_itemConfigs.ContainsKey(configId)) return null;
        // Adds one item of level 1, to an existing stack if there is one. The returned model then
        // shows the whole stack: with 2 there before, its amount is 3.
        ItemInventoryProgressData stack = itemProgressionData.AddItemToInventory(new(configId, new(1)), 1);
        Breadcrumb("Create inventory item: {0} itemProgressData: {1}", configId, stack);
        return CreateModel(stack);
    }

    /// <summary>
    /// Takes one item off its stack and makes it a single one, or returns null if there is no such
    /// stack. Like the other two methods that move items, it does not save, so the caller has to.
    /// </summary>
    public IItemModel? CreateAndGetItemInstance(ItemInventoryId itemId, ItemUID? former = null)
    {
        if (!_itemConfigs.ContainsKey(itemId.ConfigId)) return null;
        ItemProgressData? item = itemProgressionData.CreateItemInstance(itemId, former);
        Breadcrumb("Create item instance from itemInventoryId: {0}. Item instance progress data: {1}", itemId, item);
        return item == null ? null : CreateModel(item);
    }

    public ItemInventoryId? CreateInventoryItem(ItemInstanceId itemId)
    {
        // An item whose kind is no longer configured is not moved and stays stored singly.
        if (!TryFind(itemId, out _)) return null;
        ItemInventoryProgressData? stack = itemProgressionData.CreateInventoryItem(itemId);
        Breadcrumb("Put item instance back to inventory: {0}. Item inventory progress data: {1}", itemId, stack);
        return stack?.GetItemId() as ItemInventoryId;
    }

    // What the configuration says

    public List<string> GetAllowedFactions(ItemConfigId configId) => _itemConfigs[configId].allowedFactions.FindAll(_unitProgression.IsFactionUnlocked);
    /// <summary>
    /// Throws for a kind that is not configured, as do the other lookups here that index the
    /// configuration directly. Ids from saved items must pass TryFind or Configured first.
    /// </summary>
    public bool CanItemBeEquippedByFaction(ItemConfigId configId, string factionId) => _itemConfigs[configId].allowedFactions.Contains(factionId);

    /// <summary>
    /// Configured has to filter first, since the type and faction lookups throw for an unknown
    /// kind. The list is taken from a pool.
    /// </summary>
    public List<IItemModel> GetAllItemsEquippableByFactionAndType(string factionId, ItemType itemType) => ListPool<IItemModel>.Get(
        Configured(itemProgressionData.GetAllItems())
            .Where(item => ItemTypeOfItem(item.itemConfigId) == itemType && CanItemBeEquippedByFaction(item.itemConfigId, factionId)).Select(CreateModel));

    /// <summary>The list comes from a pool, and the caller has to give it back.</summary>
    public List<ItemConfigId> GetAllItemsEquippableFromConfig(string factionId, ItemType itemType, ItemRarity itemRarity, List<ItemConfigId>? itemExcludeList) =>
        ListPool<ItemConfigId>.Get(
            from item in _itemConfigs
            where item.Value.rarity == itemRarity && item.Value.itemType == itemType && item.Value.allowedFactions.Contains(factionId)
            where itemExcludeList?.Contains(item.Key) != true
            select item.Key);

    public List<IItemModel> GetAllItemModelsEquippableFromConfig(string factionId, ItemType itemType, ItemRarity itemRarity, List<ItemConfigId>? itemExcludeList)
    {
        List<ItemConfigId> ids = GetAllItemsEquippableFromConfig(factionId, itemType, itemRarity, itemExcludeList);
        List<IItemModel> items = ListPool<IItemModel>.Get(ids.Select(GetItem));
        // Select reads the ids lazily, so they may go back to the pool only after the second list
        // has been filled. That second list is pooled too and passes to the caller.
        ids.ReturnToPool();
        return items;
    }

    /// <summary>
    /// An item that is not found counts as level 1, so this cannot be used to test whether it
    /// exists.
    /// </summary>
    public Level LevelOfItem(AItemId itemId) => TryFind(itemId, out var item) ? item.level : new(1);
    /// <summary>
    /// The number of level entries is the highest level, since levels count from 1.
    /// </summary>
    public Level MaxLevelOfItem(ItemConfigId configId) => new(_itemConfigs[configId].levels.Count);
    public ItemType ItemTypeOfItem(ItemConfigId configId) => _itemConfigs[configId].itemType;
    public ItemRarity RarityOfItem(ItemConfigId configId) => _itemConfigs[configId].rarity;
    /// <summary>
    /// Legendary is fixed here as the top, so adding a rarity above it means changing this line as
    /// well.
    /// </summary>
    public bool IsItemAtMaxRarity(ItemConfigId configId) => RarityOfItem(configId) == ItemRarity.Legendary;
    public int StarLevelOfItem(ItemConfigId configId) => _itemConfigs[configId].starLvl;

    public UnitDynamicStats StatsOfItem(ItemConfigId configId, Level level) => itemStatsFormula.GetStatsFor(configId, level);
    public Dictionary<ItemStat, int> StatsOfItemAsDictionary(ItemConfigId configId, Level level) => itemStatsFormula.GetStatsAsDictionaryFor(configId, level);
    /// <summary>
    /// Gives empty stats for an item that is not found, where the lookups by kind would throw.
    /// </summary>
    public UnitDynamicStats CappedStatsOfItem(AItemId itemId, ItemRarity rarity) =>
        TryFind(itemId, out var item) ? itemStatsFormula.GetCappedStatsFor(item.itemConfigId, item.level, rarity) : default;
    public Dictionary<ItemStat, int> CappedStatsOfItemAsDictionary(AItemId itemId, ItemRarity rarity) =>
        TryFind(itemId, out var item) ? itemStatsFormula.GetCappedStatsAsDictionaryFor(item.itemConfigId, item.level, rarity) : [];
    /// <summary>
    /// At the last level the current stats are returned, because the formula would index past the
    /// end of the level list. With 10 levels, level 4 gives the stats of level 5, and level 10
    /// those of level 10.
    /// </summary>
    public Dictionary<ItemStat, int> NextLevelStatsOfItemAsDictionary(AItemId itemId) =>
        TryFind(itemId, out var item) ? StatsOfItemAsDictionary(item.itemConfigId, item.level < MaxLevelOfItem(item.itemConfigId) ? item.level + 1 : item.level) : [];

    // Order

    public int CompareWith(AItemId? baseItemId, AItemId? comparedItemId) =>
        CompareWith(baseItemId is null ? null : GetItem(baseItemId), comparedItemId is null ? null : GetItem(comparedItemId));

    /// <summary>
    /// Sorts the better item first: by stars, then rarity, then level. With 5 stars against 3 the
    /// result is negative, so the base item leads.
    /// </summary>
    public int CompareWith(IItemModel? baseItem, IItemModel? comparedItem)
    {
        // A missing item sorts before an existing one: a null base gives 0 - 1 = -1, and two nulls
        // give 0.
        if (baseItem == null || comparedItem == null) return (baseItem == null ? 0 : 1) - (comparedItem == null ? 0 : 1);
        int result = comparedItem.StarLevel().CompareTo(baseItem.StarLevel());
        if (result == 0) result = ((int)comparedItem.Rarity()).CompareTo((int)baseItem.Rarity());
        return result != 0 ? result : comparedItem.Level().CompareTo(baseItem.Level());
    }

    /// <summary>
    /// Separates stacks from worn items first and ranks by quality only within each group. Nulls
    /// skip the grouping and are left to CompareWith, which puts them in front.
    /// </summary>
    public int SortWithEquippedSortedLast(IItemModel a, IItemModel b)
    {
        int result = a == null || b == null ? 0 : CompareStackWithInstance(a, b);
        return result != 0 ? result : CompareWith(a, b);
    }

    /// <summary>
    /// Quality decides first. Among equals the larger amount leads, then a stack before a worn
    /// item.
    /// </summary>
    public int SortWithStacksFirst(IItemModel a, IItemModel b)
    {
        int result = CompareWith(a, b);
        if (result != 0 || a == null || b == null) return result;
        result = b.Amount.CompareTo(a.Amount);
        if (result == 0) result = CompareStackWithInstance(a, b);
        // The last tie is broken by id in descending ordinal order, so different kinds never
        // compare as equal and the order does not depend on the sort's starting order.
        return result != 0 ? result : string.CompareOrdinal(b.ConfigId.GetStringValue(), a.ConfigId.GetStringValue());
    }

    private static int CompareStackWithInstance(IItemModel a, IItemModel b) => (a.ItemId, b.ItemId) switch
    {
        (ItemInventoryId, ItemInstanceId) => -1,
        (ItemInstanceId, ItemInventoryId) => 1,
        _ => 0,
    };

    /// <summary>
    /// True only if the item is both saved and configured, which lets callers index the
    /// configuration with its kind. A null id gives false. After false the out value may still hold
    /// an item that lacks configuration, so it must not be used.
    /// </summary>
    private bool TryFind(AItemId? itemId, [NotNullWhen(true)] out AItemProgressData? item)
    {
        item = itemProgressionData.GetItem(itemId);
        return item != null && _itemConfigs.ContainsKey(item.itemConfigId);
    }

    /// <summary>
    /// Filters lazily, and the source can be the live inventory list. Callers turn the result into
    /// a collection before any item is moved.
    /// </summary>
    private IEnumerable<AItemProgressData> Configured(IEnumerable<AItemProgressData> items) => items.Where(item => _itemConfigs.ContainsKey(item.itemConfigId));

    /// <summary>
    /// The type of the saved entry decides the type of its id, and both casts rely on that pairing.
    /// A stack's amount is passed as a number at this moment, so fetch a new model after changing
    /// the stack.
    /// </summary>
    private IItemModel CreateModel(AItemProgressData item) => item is ItemInventoryProgressData stack
        ? new ItemModel((ItemInventoryId)stack.GetItemId(), stack.itemConfigId, stack.amount, this)
        : new ItemModel((ItemInstanceId)item.GetItemId(), item.itemConfigId, this);

    private void Save() => services.Save.Save(UserProgressionSaveType.All);
    private void Breadcrumb(string format, params object?[] args) => services.Logger.AddBreadcrumb(LogTopic.Items, format, args);
    private SendPlayerPowerConcern CreatePowerConcern() => new(LoggerErrorReporter.Instance(services.Logger), _playerProgression, fillAtOnce: true);
}
