/*
 * Stores the player's items in two forms: single worn items in a dictionary by their id, and all
 * others in a list of stacks by kind and level. Wearing an item takes one from a stack and gives
 * it an id, and taking it off puts it back under its kind and level. Adding and removing go
 * through the methods here, which create a stack when it is first needed and drop it when it is
 * used up. Nothing here checks the configuration or prices; ItemProgression does that before it
 * calls.
 */
using KalnCore;

namespace KalnMeta;

public interface IItemProgressData
{
    ItemConfigId GetItemConfigId();
    Level GetLevel();
    AItemId GetItemId();
}

/// <summary>A single item that a unit wears.</summary>
public interface IItemInstanceProgressData : IItemProgressData
{
    ItemUID itemUID { get; }
}

/// <summary>A stack of equal items that no unit wears.</summary>
public interface IItemInventoryProgressData : IItemProgressData
{
    int amount { get; }
}

public abstract class AItemProgressData : IItemProgressData, IEquatable<AItemProgressData>
{
    public ItemConfigId itemConfigId { get; set; }
    public Level level { get; set; }

    public override bool Equals(object? obj) => obj is AItemProgressData other && Equals(other);
    /// <summary>
    /// Leaves out id and amount, which is allowed because equal entries still get equal hashes.
    /// Level can change, so an entry must not serve as a key in a hashed collection while it may be
    /// raised.
    /// </summary>
    public override int GetHashCode() => HashCode.Combine(itemConfigId, level);
    public abstract override string ToString();
    /// <summary>
    /// Compares the exact types, so a stack never equals a worn item. The overrides rely on this
    /// for their casts.
    /// </summary>
    public virtual bool Equals(AItemProgressData? other) =>
        other?.GetType() == GetType() && other.itemConfigId == itemConfigId && other.level == level;
    public virtual ItemConfigId GetItemConfigId() => itemConfigId;
    public virtual Level GetLevel() => level;
    public abstract AItemId GetItemId();
}

public class ItemProgressData : AItemProgressData, IItemInstanceProgressData
{
    /// <summary>
    /// Made at the first request and then kept. This works because raising the level leaves itemUID
    /// alone, which must be set before that request.
    /// </summary>
    private ItemInstanceId? _itemId;

    public ItemUID itemUID { get; set; }

    /// <summary>
    /// Checks no upper limit; ItemProgression makes sure beforehand that there is a next level.
    /// </summary>
    public void Upgrade() => level += 1;
    public override AItemId GetItemId() => _itemId ??= new(itemUID);
    public override bool Equals(AItemProgressData? other) => base.Equals(other) && ((ItemProgressData)other).itemUID == itemUID;
    public override string ToString() => $"itemConfigId: {itemConfigId}, level: {level}, itemUID: {itemUID}";
}

/// <summary>A stack of equal items.</summary>
public class ItemInventoryProgressData : AItemProgressData, IItemInventoryProgressData
{
    /// <summary>
    /// Kept after the first request although it contains the level, so kind and level of a stack
    /// must not change later. Raising an item therefore moves it to another stack.
    /// </summary>
    private ItemInventoryId? _itemId;

    public int amount { get; set; }

    public override AItemId GetItemId() => _itemId ??= new(itemConfigId, level);
    public override bool Equals(AItemProgressData? other) => base.Equals(other) && ((ItemInventoryProgressData)other).amount == amount;
    public override string ToString() => $"itemConfigId: {itemConfigId}, level: {level}, amount: {amount}";
}

/// <summary>The player's items. Only worn ones are stored singly; all others lie in stacks, one for each kind and level.</summary>
public class ItemProgressionData : ISavedRecord, IMigratable
{
    /// <summary>
    /// Each key has to equal the itemUID of its entry, as AddItemInstance sets it.
    /// </summary>
    public Dictionary<ItemUID, ItemProgressData> items { get; set; } = [];
    public List<ItemInventoryProgressData> inventory { get; set; } = [];

    public ItemInventoryProgressData AddItemToInventory(ItemInventoryId id, int amount)
    {
        ItemInventoryProgressData? stack = Find(id);
        // A new stack starts at amount 0, so the addition below serves both cases.
        if (stack == null) inventory.Add(stack = new() { itemConfigId = id.ConfigId, level = id.Level });
        stack.amount += amount;
        return stack;
    }

    /// <summary>Removes items from a stack. False, with nothing changed, when it holds too few.</summary>
    public bool RemoveItemFromInventory(ItemInventoryId id, int amount)
    {
        if (Find(id) is not { } stack) return false;
        stack.amount -= amount;
        // A used-up stack is dropped, so that Find no longer returns it: taking 1 from a stack of
        // 1 leaves no entry.
        if (stack.amount < 1) inventory.Remove(stack);
        return true;
    }

    public ItemProgressData AddItemInstance(ItemInstanceId id, ItemConfigId configId, Level level)
    {
        ItemProgressData item = new() { itemUID = id.UID, itemConfigId = configId, level = level };
        // Add throws if the id is taken, so the caller has to bring a free one.
        items.Add(id.UID, item);
        return item;
    }

    public AItemProgressData? GetItem(AItemId? id) => id switch
    {
        ItemInstanceId instance => items.GetValueOrDefault(instance.UID),
        ItemInventoryId stack => Find(stack),
        _ => null,
    };

    /// <summary>Takes a single item from a stack.</summary>
    /// <param name="former">The id that the item had before it was put on the stack.</param>
    public ItemProgressData? CreateItemInstance(ItemInventoryId id, ItemUID? former = null)
    {
        // The removal comes first, so that no single item is made when there is no stack to take
        // it from.
        if (!RemoveItemFromInventory(id, 1)) return null;
        int last = items.Keys.Select(item => item.GetIntValue()).DefaultIfEmpty().Max();
        // Reuses the former id if it is free, and otherwise takes the highest one in use plus 1.
        // With ids 3 and 7 the new one is 8, a free former id 5 stays 5, and with no items at all
        // numbering starts at 1.
        return AddItemInstance(new(former is { } uid && !items.ContainsKey(uid) ? uid : new(Math.Max(last, 0) + 1)), id.ConfigId, id.Level);
    }

    /// <summary>Puts an item back onto its stack.</summary>
    public ItemInventoryProgressData? CreateInventoryItem(ItemInstanceId id) =>
        items.Remove(id.UID, out var item) ? AddItemToInventory(new(item.itemConfigId, item.level), 1) : null;

    /// <returns>The item's id after raising it by a level.</returns>
    public AItemId? Upgrade(AItemId? id)
    {
        switch (id)
        {
            case ItemInstanceId instance when items.TryGetValue(instance.UID, out var item):
                item.Upgrade();
                return id;
            // The guard itself takes the item off its stack. From a stack of 3 at level 2, two
            // remain and one joins the stack of level 3, whose id is returned.
            case ItemInventoryId stack when RemoveItemFromInventory(stack, 1):
                return AddItemToInventory(new(stack.ConfigId, stack.Level + 1), 1).GetItemId();
            default: return null;
        }
    }

    public void RemoveItemInstance(ItemInstanceId id) => items.Remove(id.UID);

    /// <summary>
    /// The amount counts only for stacks; a worn item is a single one and goes as a whole.
    /// </summary>
    public void RemoveItem(AItemId id, int amount)
    {
        if (id is ItemInstanceId instance) RemoveItemInstance(instance);
        else if (id is ItemInventoryId stack) RemoveItemFromInventory(stack, amount);
    }

    /// <summary>
    /// Builds a new collection, so items may be moved while a caller walks through it. The method
    /// below hands out the live list, where that would break the loop.
    /// </summary>
    public IEnumerable<AItemProgressData> GetAllItems() => [.. items.Values, .. inventory];
    public IEnumerable<ItemInventoryProgressData> GetAllInventoryItems() => inventory;

    public void Reset()
    {
        items.Clear();
        inventory.Clear();
    }

    void IMigratable.Migrate(UserProgressionData player, GameConfigDto gameConfig) => MigrateIfNeeded(player.units.units);

    /// <summary>Older states keep unworn items singly; this puts them into stacks.</summary>
    public void MigrateIfNeeded(Dictionary<string, UnitProgressData> units)
    {
        HashSet<ItemUID> worn = [.. units.Values.SelectMany(unit => unit.items.Values)];
        // The ids are collected before the loop, since each step removes an entry from the
        // dictionary being read. A second run finds no unworn items and changes nothing.
        foreach (ItemUID id in items.Keys.Where(id => !worn.Contains(id)).ToList()) CreateInventoryItem(new(id));
    }

    /// <summary>
    /// Kind and level together identify a stack. Null when none matches.
    /// </summary>
    private ItemInventoryProgressData? Find(ItemInventoryId id) => inventory.Find(stack => stack.itemConfigId == id.ConfigId && stack.level == id.Level);
}
