/*
 * Describes items to screens through one interface. ItemModel stands for a single item, a stack or
 * just a kind of item; it keeps ids, an amount and perhaps a level, and asks the item progression
 * for the rest at each call. The preview classes share AItemPreviewModel, which offers no
 * upgrades, dust or costs, and differ in where level and values come from: another model, a rarity
 * cap, constructor arguments or an opponent's record. Upgrading and ascending are done through the
 * progression, not here.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>An item of the player or a kind of item, as the item progression knows it.</summary>
public class ItemModel : IItemModel
{
    private static readonly Level _initialItemLevel = new(1);

    private readonly IItemProgression _itemProgression;
    /// <summary>
    /// When set, it wins over the level that the progression knows.
    /// </summary>
    private readonly Level? _levelOverride;

    public AItemId? ItemId { get; }
    public ItemConfigId ConfigId { get; }
    /// <summary>
    /// Fixed when the model is made, unlike the level or the costs. After a stack has grown or
    /// shrunk, only a new model shows the new amount.
    /// </summary>
    public int Amount { get; }

    /// <summary>
    /// Describes a kind of item: ItemId stays null and Amount 0. Without a level it counts as level
    /// 1.
    /// </summary>
    public ItemModel(ItemConfigId configId, IItemProgression itemProgression, Level? levelOverride = null) =>
        (ConfigId, _itemProgression, _levelOverride) = (configId, itemProgression, levelOverride);

    /// <summary>
    /// A single item has its own id, so its amount is 1.
    /// </summary>
    public ItemModel(ItemInstanceId itemId, ItemConfigId configId, IItemProgression itemProgression) =>
        (ItemId, ConfigId, Amount, _itemProgression) = (itemId, configId, 1, itemProgression);

    public ItemModel(ItemInventoryId itemId, ItemConfigId configId, int amount, IItemProgression itemProgression) =>
        (ItemId, ConfigId, Amount, _itemProgression) = (itemId, configId, amount, itemProgression);

    /// <summary>
    /// Shows another item at a chosen level. Id and amount are taken over, but the level no longer
    /// follows upgrades of the real item.
    /// </summary>
    public ItemModel(IItemModel other, Level level, IItemProgression itemProgression) =>
        (ItemId, ConfigId, Amount, _levelOverride, _itemProgression) = (other.ItemId, other.ConfigId, other.Amount, level, itemProgression);

    /// <summary>
    /// True for stacks too, not just for single items; false only when the model has no such id.
    /// </summary>
    public bool HasInstance() => ItemId is ItemInstanceId or ItemInventoryId;

    /// <summary>
    /// Tries the override first, then the progression, then level 1. The progression is asked for
    /// the item before its level, because the item may have gone since the model was made. An owned
    /// item at level 7 gives 7, the same item after its removal gives 1, and an override of 5 gives
    /// 5 in both cases.
    /// </summary>
    public Level Level() =>
        _levelOverride ?? (HasInstance() && _itemProgression.GetItem(ItemId!) != null ? _itemProgression.LevelOfItem(ItemId!) : _initialItemLevel);

    public Level MaxLevel() => _itemProgression.MaxLevelOfItem(ConfigId);
    public ItemType ItemType() => _itemProgression.ItemTypeOfItem(ConfigId);
    /// <summary>
    /// Goes by kind and level, so a level override changes the values even though the owned item
    /// has another level.
    /// </summary>
    public UnitDynamicStats Stats() => _itemProgression.StatsOfItem(ConfigId, Level());
    public Dictionary<ItemStat, int> StatsAsDictionary() => _itemProgression.StatsOfItemAsDictionary(ConfigId, Level());
    /// <summary>
    /// From here to CanUpgrade the item's id is passed on, so these are meant for owned items. A
    /// level override is not passed along and has no effect on them.
    /// </summary>
    public Dictionary<ItemStat, int> NextLevelStatsAsDictionary() => _itemProgression.NextLevelStatsOfItemAsDictionary(ItemId!);
    /// <summary>
    /// The dust for one piece, even when the model stands for a stack.
    /// </summary>
    public int DustGainedWhenBurned() => _itemProgression.DustGainedWhenDusting(ItemId!, 1);
    public int DustUpgradeCost() => _itemProgression.DustCostForUpgrading(ItemId!);
    public List<ResourceAmount> UpgradeCosts() => _itemProgression.CostsForUpgrading(ItemId!);
    public List<ResourceAmount> MissingUpgradeCosts() => _itemProgression.MissingCostsForUpgrading(ItemId!);
    public OperationRequirements CanUpgrade() => _itemProgression.CanUpgrade(ItemId!);
    public bool IsMaxLevel() => Level() == MaxLevel();
    public ItemRarity Rarity() => _itemProgression.RarityOfItem(ConfigId);
    public bool IsMaxRarity() => _itemProgression.IsItemAtMaxRarity(ConfigId);
    public int StarLevel() => _itemProgression.StarLevelOfItem(ConfigId);
    public List<ResourceAmount> AscensionCosts() => _itemProgression.GetItemAscensionCost(this);
    public List<ResourceAmount> AscensionCosts_Global() => _itemProgression.GetItemAscensionCost_Global(this);
    public ResourceAmount AscensionCosts_AscensionResource() => _itemProgression.GetItemAscensionCost_AscensionResource(this);
    public ItemAscensionStatus CanAscend() => _itemProgression.CanAscendItem(this);
    public List<string> GetAllowedFactions() => _itemProgression.GetAllowedFactions(ConfigId);
    public int CompareWith(IItemModel other) => _itemProgression.CompareWith(this, other);
    /// <summary>
    /// The result wraps this model and reads its level at each call, so it moves up when this item
    /// is upgraded.
    /// </summary>
    public IItemModel? GetNextLevelItemModel() => new ItemModelNextLevel(this, _itemProgression);

    public override string ToString() => $"[ItemModel ItemId: {ItemId}]";
    /// <summary>
    /// Two models are equal when they mean the same item, or the same kind if neither has an id.
    /// Amount and level override do not count: models of one kind at level 1 and level 5 are equal.
    /// </summary>
    public override bool Equals(object? obj) =>
        obj is ItemModel other && ItemId == other.ItemId && (ItemId is not null || ConfigId == other.ConfigId);
    /// <summary>
    /// Has to use the same values as Equals, or equal models would be lost in sets and
    /// dictionaries.
    /// </summary>
    public override int GetHashCode() => ItemId?.GetHashCode() ?? ConfigId.GetHashCode();
}

/// <summary>The base of items that are only shown: nothing can be done with them.</summary>
public abstract class AItemPreviewModel : IItemModel
{
    public abstract AItemId? ItemId { get; }
    public abstract ItemConfigId ConfigId { get; }
    public virtual int Amount => 0;
    public abstract Level Level();
    public abstract Level MaxLevel();
    public abstract ItemType ItemType();
    public abstract UnitDynamicStats Stats();
    public abstract Dictionary<ItemStat, int> StatsAsDictionary();
    public virtual Dictionary<ItemStat, int> NextLevelStatsAsDictionary() => [];
    /// <summary>
    /// The members about dust, costs and upgrades are not virtual, so a derived preview can't
    /// override them to offer an upgrade.
    /// </summary>
    public int DustGainedWhenBurned() => 0;
    public int DustUpgradeCost() => 0;
    public List<ResourceAmount> UpgradeCosts() => [];
    public List<ResourceAmount> MissingUpgradeCosts() => [];
    public OperationRequirements CanUpgrade() => OperationRequirements.Invalid;
    public virtual bool IsMaxLevel() => false;
    public abstract ItemRarity Rarity();
    public virtual bool IsMaxRarity() => false;
    public virtual int StarLevel() => 0;
    public List<ResourceAmount> AscensionCosts() => [];
    public List<ResourceAmount> AscensionCosts_Global() => [];
    public ResourceAmount AscensionCosts_AscensionResource() => default;
    public virtual ItemAscensionStatus CanAscend() => ItemAscensionStatus.OK;
    public virtual List<string> GetAllowedFactions() => [];
    /// <summary>
    /// Above 0 means that the other item is better, so by default a preview loses each comparison.
    /// </summary>
    public virtual int CompareWith(IItemModel other) => 1;
    /// <summary>
    /// A preview has no next level of its own, so asking repeatedly ends after one step.
    /// </summary>
    public IItemModel? GetNextLevelItemModel() => null;
}

/// <summary>The same item one level higher.</summary>
public class ItemModelNextLevel(IItemModel itemModel, IItemProgression itemProgression) : AItemPreviewModel
{
    public override AItemId? ItemId => itemModel.ItemId;
    public override ItemConfigId ConfigId => itemModel.ConfigId;
    public override int Amount => itemModel.Amount;
    /// <summary>
    /// Stops at the maximum: with a maximum of 10, level 9 shows 10 and level 10 stays 10.
    /// </summary>
    public override Level Level() => itemModel.IsMaxLevel() ? itemModel.Level() : itemModel.Level() + 1;
    public override Level MaxLevel() => itemModel.MaxLevel();
    public override ItemType ItemType() => itemModel.ItemType();
    /// <summary>
    /// Computed from the kind and the raised level. The wrapped model's own Stats would give the
    /// values of the present level.
    /// </summary>
    public override UnitDynamicStats Stats() => itemProgression.StatsOfItem(ConfigId, Level());
    public override Dictionary<ItemStat, int> StatsAsDictionary() => itemProgression.StatsOfItemAsDictionary(ConfigId, Level());
    public override ItemRarity Rarity() => itemModel.Rarity();
    public override bool IsMaxRarity() => itemModel.IsMaxRarity();
    public override List<string> GetAllowedFactions() => itemProgression.GetAllowedFactions(ConfigId);
    /// <summary>
    /// Counts as equal to whatever it is compared with.
    /// </summary>
    public override int CompareWith(IItemModel other) => 0;
}

/// <summary>An item whose values are limited to those of a certain rarity.</summary>
public class ItemModelCappedAtRarity(AItemId itemId, ItemConfigId configId, ItemRarity rarity, IItemProgression itemProgression) : AItemPreviewModel
{
    public override AItemId? ItemId => itemId;
    public override ItemConfigId ConfigId => configId;
    /// <summary>
    /// The item's real level. The cap is applied to the values and the rarity, not to the level.
    /// </summary>
    public override Level Level() => itemProgression.LevelOfItem(itemId);
    public override Level MaxLevel() => itemProgression.MaxLevelOfItem(configId);
    public override ItemType ItemType() => itemProgression.ItemTypeOfItem(configId);
    /// <summary>
    /// The progression gets the item's id and the cap, and works out the limited values from both.
    /// </summary>
    public override UnitDynamicStats Stats() => itemProgression.CappedStatsOfItem(itemId, rarity);
    public override Dictionary<ItemStat, int> StatsAsDictionary() => itemProgression.CappedStatsOfItemAsDictionary(itemId, rarity);
    public override bool IsMaxLevel() => Level() == MaxLevel();
    /// <summary>
    /// The cap itself, not the rarity that the configuration gives this kind of item.
    /// </summary>
    public override ItemRarity Rarity() => rarity;
    public override bool IsMaxRarity() => true;
    public override int StarLevel() => itemProgression.StarLevelOfItem(configId);
    /// <summary>
    /// Fits IsMaxRarity, so a capped item is not offered for ascension.
    /// </summary>
    public override ItemAscensionStatus CanAscend() => ItemAscensionStatus.ErrorItemAtMaxRarity;
    public override List<string> GetAllowedFactions() => itemProgression.GetAllowedFactions(configId);
    public override int CompareWith(IItemModel other) => itemProgression.CompareWith(this, other);

    public override string ToString() => $"[ItemModelCappedAtRarity itemId: {itemId} Rarity: {rarity}]";
    public override bool Equals(object? obj) => obj is ItemModel other && other.ItemId == itemId && other.Rarity() == rarity;
    public override int GetHashCode() => itemId.GetHashCode();
}

/// <summary>An item of which only rarity and type are known.</summary>
public class MysteryItemModel(int level, ItemRarity rarity, ItemType itemType) : AItemPreviewModel
{
    /// <summary>
    /// Serves as both the level and the maximum level.
    /// </summary>
    private readonly Level _level = new(level);

    public override AItemId? ItemId => null;
    /// <summary>
    /// The same id for each mystery item. Type and rarity come from the constructor, so this class
    /// looks nothing up by it.
    /// </summary>
    public override ItemConfigId ConfigId => new("unknown_DO_NOT_REMOVE");
    public override Level Level() => _level;
    public override Level MaxLevel() => _level;
    public override ItemType ItemType() => itemType;
    /// <summary>
    /// Default values, because without a known kind there is nothing to compute from.
    /// </summary>
    public override UnitDynamicStats Stats() => default;
    public override Dictionary<ItemStat, int> StatsAsDictionary() => [];
    public override ItemRarity Rarity() => rarity;
}

/// <summary>An item that an opponent's unit wears.</summary>
public class PvpItemModel(IItemInstanceProgressData itemProgressData, IItemProgression itemProgression) : AItemPreviewModel
{
    /// <summary>
    /// Comes from the opponent's record. The other members therefore ask the progression by kind
    /// and level, and not by this id, which belongs to someone else's item.
    /// </summary>
    public override AItemId? ItemId => itemProgressData.GetItemId();
    public override ItemConfigId ConfigId => itemProgressData.GetItemConfigId();
    public override Level Level() => itemProgressData.GetLevel();
    /// <summary>
    /// The record's own level again, so no higher level is shown as reachable.
    /// </summary>
    public override Level MaxLevel() => itemProgressData.GetLevel();
    public override ItemType ItemType() => itemProgression.ItemTypeOfItem(ConfigId);
    public override UnitDynamicStats Stats() => itemProgression.StatsOfItem(ConfigId, Level());
    public override Dictionary<ItemStat, int> StatsAsDictionary() => itemProgression.StatsOfItemAsDictionary(ConfigId, Level());
    public override ItemRarity Rarity() => ItemRarity.Uncommon;
}
