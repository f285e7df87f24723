/*
 * Stands in for the interfaces of items, upgrades and experience books. The item and upgrade
 * progressions hold no inventory: many of their methods call a delegate that a test may set, and
 * fall back to null, zero, false or an empty collection when it is unset. The consumable
 * progression works differently, as it keeps a running count for each book in BookAmounts. A book
 * enters that stock when its id is first used, and book models are built from the count at that
 * moment, so the order of adding, reading and consuming affects the numbers.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// One item with settable values. The costs are fixed and do not depend on _Level or _Rarity.
/// </summary>
public class TestItemModel : TestDouble<IItemModel>
{
    private const string Gold = "gold", AscensionRarity = "Rare";

    public Level _Level, _MaxLevel;
    public ItemType _ItemType;
    public UnitDynamicStats _Stats;
    public Dictionary<ItemStat, int>? _StatsAsDictionary, _NextLevelStatsAsDictionary;
    public int _DustGainedWhenBurned, _DustUpgradeCost, _StarLevel;
    public OperationRequirements _CanUpgrade;
    public bool _IsMaxLevel;
    public ItemRarity _Rarity;

    public AItemId? ItemId { get; set; }
    public ItemConfigId ConfigId { get; set; }
    public int Amount { get; set; }

    public List<ResourceAmount> UpgradeCosts() => [new(ResourceCategory.Global, Gold, 1000), new(ResourceCategory.Global, "dust", 1000)];
    /// <summary>
    /// Joins the two methods below, giving 100 gold and 1 ascension resource, so the full list
    /// cannot drift apart from its parts.
    /// </summary>
    public List<ResourceAmount> AscensionCosts() => [.. AscensionCosts_Global(), AscensionCosts_AscensionResource()];
    public List<ResourceAmount> AscensionCosts_Global() => [new(ResourceCategory.Global, Gold, 100)];
    public ResourceAmount AscensionCosts_AscensionResource() => new(ResourceCategory.ItemAscensionResource, AscensionRarity, 1);
    public ItemAscensionStatus CanAscend() => ItemAscensionStatus.OK;
    public List<string> GetAllowedFactions() => ["Sarmanites", "Mirellan", "BelvoraOrdovar", "Kelvardine"];
    /// <summary>
    /// Answers 1 whatever the item is compared with, so comparing in both directions gives 1 twice
    /// and the result cannot define an order.
    /// </summary>
    public int CompareWith() => 1;
    /// <summary>
    /// Returns the same item, so its level does not rise. A loop that follows the next level until
    /// it becomes null would not end.
    /// </summary>
    public IItemModel GetNextLevelItemModel() => Object;
}

/// <summary>
/// Answers questions about items by id. Overloads of one operation have separate delegates, such as
/// _GetItem for an AItemId and _GetItemByConfigId for an ItemConfigId, so setting one leaves the
/// other unset.
/// </summary>
[Refuses("GetCappedItem GetAllItemModelsEquippableFromConfig CappedStatsOfItem CappedStatsOfItemAsDictionary IsItemAtMaxRarity AscendItem GetItemAscensionCost "
    + "GetItemAscensionCost_AscensionResource GetItemAscensionCost_Global CostsForUpgrading MissingCostsForUpgrading")]
public class TestItemProgression : TestDouble<IItemProgression>
{
    public Func<ItemConfigId, int> _GetAmountOfAllItemsWithConfigId = _ => 4;
    public Func<AItemId, OperationRequirements>? _CanUpgrade;
    public Func<ItemConfigId, IItemModel?>? _CreateAndGetItem, _GetItemByConfigId;
    public Func<Dictionary<ItemInventoryId, int>, int>? _DestroyItemsForDust;
    public Func<AItemId, int, int>? _DustGainedWhenBurned;
    public Func<ItemInventoryId, int, int>? _GoldGainedWhenBurned;
    public Func<AItemId, int>? _DustCostForUpgrading;
    public Func<List<IItemModel>>? _GetAllItemsDictionary;
    public Func<List<string>>? _GetAllowedFactions;
    public Func<Dictionary<ItemType, List<IItemModel>>>? _GetAllItemsByCategory;
    public Func<AItemId, IItemModel?>? _GetItem;
    public Func<ItemConfigId, ItemType>? _ItemTypeOfItem;
    public Func<AItemId, Level>? _LevelOfItem;
    public Func<string, ItemType, List<IItemModel>>? _GetAllItemsEquippableByFactionAndType;
    public Func<ItemConfigId, Level>? _MaxLevelOfItem;
    public Func<AItemId, Dictionary<ItemStat, int>>? _NextLevelStatsOfItemAsDictionary;
    public Func<ItemConfigId, ItemRarity>? _RarityOfItem;
    public Func<ItemConfigId, int>? _StarLevelOfItem;
    public Func<ItemConfigId, Level, UnitDynamicStats>? _StatsOfItemWithConfigId;
    public Func<ItemConfigId, Level, Dictionary<ItemStat, int>>? _StatsOfItemAsDictionaryByConfigId;
    public Action<AItemId>? _UpgradeItem;
    public Func<AItemId?, AItemId?, int>? _CompareWith;
    public Func<IItemModel?, IItemModel?, int>? _CompareWithItemModel;

    public IItemModel? GetItem(AItemId itemId) => _GetItem?.Invoke(itemId);
    public IItemModel? GetItem(ItemConfigId configId) => _GetItemByConfigId?.Invoke(configId);
    public IItemModel? CreateAndGetInventoryItem(ItemConfigId configId) => _CreateAndGetItem?.Invoke(configId);
    public List<IItemModel> GetAllInventoryItems() => _GetAllItemsDictionary?.Invoke() ?? [];
    /// <summary>
    /// The delegate's missing result becomes the default value of the struct, while the dictionary
    /// version below gives a new empty dictionary instead of null.
    /// </summary>
    public UnitDynamicStats StatsOfItem(ItemConfigId configId, Level level) => _StatsOfItemWithConfigId?.Invoke(configId, level) ?? default;
    public Dictionary<ItemStat, int> StatsOfItemAsDictionary(ItemConfigId configId, Level level) => _StatsOfItemAsDictionaryByConfigId?.Invoke(configId, level) ?? [];
    /// <summary>
    /// Without a delegate the items count as equal, and the same holds for the overload that takes
    /// models.
    /// </summary>
    public int CompareWith(AItemId? baseItemId, AItemId? comparedItemId) => _CompareWith?.Invoke(baseItemId, comparedItemId) ?? 0;
    public int CompareWith(IItemModel? baseItem, IItemModel? comparedItem) => _CompareWithItemModel?.Invoke(baseItem, comparedItem) ?? 0;
    public int DustGainedWhenDusting(AItemId itemId, int amount) => _DustGainedWhenBurned?.Invoke(itemId, amount) ?? 0;
    public int GoldGainedWhenDusting(ItemInventoryId itemId, int amount) => _GoldGainedWhenBurned?.Invoke(itemId, amount) ?? 0;
    /// <summary>
    /// The first amount is fixed at 5, even for an empty dictionary. Only the second comes from the
    /// delegate and is 0 without one.
    /// </summary>
    public BurnItemRewards DestroyItemsForDust(Dictionary<ItemInventoryId, int> itemsToDestroy) => new(5, _DestroyItemsForDust?.Invoke(itemsToDestroy) ?? 0);
    public bool CanItemBeEquippedByFaction() => true;
    public ItemAscensionStatus CanAscendItem() => ItemAscensionStatus.OK;
    public ItemAscensionStatus CanUnitEquipAscendedItem() => ItemAscensionStatus.OK;
    public IItemModel? CreateAndGetItemInstance() => null;
    public IItemModel? ClaimAscendItem() => null;

    /// <summary>
    /// The delegate serves to observe the call. The result is null even when it is set, so callers
    /// have to cope with getting no upgraded item.
    /// </summary>
    public IItemModel? UpgradeItem(AItemId itemId)
    {
        _UpgradeItem?.Invoke(itemId);
        return null;
    }
}

/// <summary>
/// Keeps each value in a property and repeats it through a method, so a test sets the property once
/// and both ways of asking agree.
/// </summary>
public class TestUpgradeModel : TestDouble<IUpgradeModel>
{
    public Func<UpgradeIngredient, bool>? _HasEnoughAmount;

    public string Id { get; set; } = "";
    public UpgradeRarity Rarity { get; set; }
    public ItemStat ItemStat { get; set; } = UnitStats.HealthStat;
    public int GoldNeeded { get; set; }
    public int Amount { get; set; }
    public bool Craftable { get; set; }
    /// <summary>
    /// Null and an empty list stay distinct, as GetCraftableIngredients passes this value on
    /// unchanged. Craftable is not derived from it and has to be set separately.
    /// </summary>
    public List<UpgradeIngredient>? Ingredients { get; set; }

    public UpgradeRarity GetRarity() => Rarity;
    public ItemStat GetItemStat() => ItemStat;
    public int GetGoldNeeded() => GoldNeeded;
    public int GetAmount() => Amount;
    public bool IsCraftable() => Craftable;
    public List<UpgradeIngredient>? GetCraftableIngredients() => Ingredients;
}

/// <summary>
/// Offers a delegate for each question about an upgrade. Only the two operations below are written
/// out, both with a fallback for an unset delegate.
/// </summary>
public class TestUpgradeProgression : TestDouble<IUpgradeProgression>
{
    public Func<string, int> _GetAmount = _ => 35;
    public Action<string, int>? _AddUpgradeLocally, _RemoveUpgradeLocally;
    public Action<string>? _ConsumeUpgradeLocally;
    public Func<string, bool>? _CanConsumeUpgrade, _HasUpgrade, _IsCraftable, _HasAllCraftableIngredients;
    public Func<string, int>? _GetGoldNeeded;
    public Func<string, ItemStat>? _GetItemStat;
    public Func<string, UpgradeRarity>? _GetRarityOf;
    public Func<string, IUpgradeModel>? _GetUpgrade;
    public Func<List<IUpgradeModel>>? _GetUpgrades;
    public Func<IUpgradeModel, IUpgradeModel, int>? _CompareWithUpgradeModel;
    public Func<string, List<UpgradeIngredient>?>? _GetCraftableIngredients;
    public Func<string, string, bool>? _IsIngredientForCraftable;
    public Func<string, OperationRequirements>? _CanUpgradeBeCrafted;

    public int CompareWith(IUpgradeModel baseUpgrade, IUpgradeModel comparedUpgrade) => _CompareWithUpgradeModel?.Invoke(baseUpgrade, comparedUpgrade) ?? 0;
    /// <summary>
    /// The delegate has a shorter name than the operation, so this method links the two. An unset
    /// delegate gives null, which the comparison turns into false.
    /// </summary>
    public bool IsIngredientForCraftableUpgrade(string upgradeId, string ingredientUpgradeId) => _IsIngredientForCraftable?.Invoke(upgradeId, ingredientUpgradeId) == true;
}

public class TestXpBookModel : TestDouble<IXpBookModel>
{
    /// <summary>
    /// GetXpBook overwrites this with the amount in stock, so the 1 applies only to a model that a
    /// test creates directly.
    /// </summary>
    public int _Amount = 1;

    public string Id { get; set; } = "";

    public int GetXp() => 4;
    public int GetCost() => 10;
    public bool CanAfford() => true;
}

/// <summary>Books of experience. The player has some of each book from the start.</summary>
public class TestConsumableProgression : TestDouble<IConsumableProgression>
{
    private const int FirstStock = 10;

    public Func<string, int>? _GetCostOfBook;
    public Func<string, XpBookRarity>? _GetRarityOfBook;
    /// <summary>
    /// Empty at the start and filled as ids are used. It keeps that order, which is also the order
    /// of GetAllXpBooks.
    /// </summary>
    public OrderedDictionary<string, int> BookAmounts = [];

    /// <summary>
    /// An unknown book counts from 0 here and not from FirstStock: adding 3 first leaves 3, while
    /// reading it first and then adding 3 gives 13.
    /// </summary>
    public void AddXpBookLocally(string xpBookId, int amount) => BookAmounts[xpBookId] = BookAmounts.GetValueOrDefault(xpBookId) + amount;
    /// <summary>
    /// TryAdd leaves an existing count alone, even one of 0, so a used-up book is not stocked
    /// again.
    /// </summary>
    public void AddXpBookIfNecessary(string xpBookId) => BookAmounts.TryAdd(xpBookId, FirstStock);
    /// <summary>
    /// Reads through GetAmountOfBook, so consuming an unknown book stocks 10 and leaves 9. There is
    /// no lower limit: a count of 0 becomes -1.
    /// </summary>
    public void ConsumeXpBookLocally(string xpBookId) => BookAmounts[xpBookId] = GetAmountOfBook(xpBookId) - 1;

    public int GetAmountOfBook(string xpBookId)
    {
        AddXpBookIfNecessary(xpBookId);
        return BookAmounts[xpBookId];
    }

    /// <summary>
    /// The model holds the count at the time of the call. Consuming a book later does not change
    /// it, so callers have to fetch the model again.
    /// </summary>
    public IXpBookModel GetXpBook(string xpBookId) => New<TestXpBookModel>(it => (it.Id, it._Amount) = (xpBookId, GetAmountOfBook(xpBookId))).Object;
    /// <summary>
    /// Lists only the books used so far. The keys are copied first because GetXpBook goes through
    /// TryAdd on the same dictionary, and the copy keeps the walk independent of it.
    /// </summary>
    public List<IXpBookModel> GetAllXpBooks() => [.. BookAmounts.Keys.ToArray().Select(GetXpBook)];
    /// <summary>
    /// Equals GetXp of TestXpBookModel, and the two must be changed together to stay consistent.
    /// </summary>
    public int GetXpIncreaseFromBook() => 4;
    public bool CanAfford() => true;
    /// <summary>
    /// Does not look at BookAmounts, so it stays true even when each count is 0.
    /// </summary>
    public bool IsAnyXpBookReadyToBeUsed() => true;
    public bool IsXpBookUnlocked() => true;
}
