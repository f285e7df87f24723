/*
 * Keeps the player's saved progress: a dictionary of units by id, and line-ups that refer to units
 * by id under a key. Callers get a unit from AddUnit or GetUnit and change it through its own
 * methods, which act on the stored object directly. Init has to run after the units have been
 * loaded, because it gives them their ids and sets the logger. The line-up methods do not check
 * that the player owns the units named, and the unit methods check no costs or experience
 * thresholds, so such conditions are up to the caller.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The player's progress with a hero or machine of war.</summary>
public interface IUnitProgressData
{
    string unitId { get; }
    int progressionIndex { get; }

    /// <summary>The progression index after a reset; null for the configured one.</summary>
    int? progressionIndexDirectionAscension { get; }
    Level xpLevel { get; }

    /// <summary>The total experience.</summary>
    int xp { get; }
    int rank { get; }
    Level primaryAbility { get; }
    Level secondaryAbility { get; }

    /// <summary>The slots of the current rank that have got their upgrades.</summary>
    List<int> upgrades { get; }
    Dictionary<ItemSlot, ItemUID> items { get; }

    void Initialize(
        string unitId, int progressionIndex, int? progressionIndexDirectionAscension, int xp, Level xpLevel, int rank, Level active, Level passive,
        List<int>? upgrades, Dictionary<ItemSlot, ItemUID>? items);
    void Initialize(int progressionIndex, int progressionIndexNeededToUnlockActiveAbility, int progressionIndexNeededToUnlockPassiveAbility);
    void UpgradePrimaryAbility();
    void UpgradeSecondaryAbility();
    void LevelUp();
    void AddXp(int amount);
    bool HasItemEquipped(ItemSlot slot);
    bool HasItemEquipped(AItemId? itemId);
    ItemInstanceId? GetEquippedItem(ItemSlot slot);
    void EquipItem(ItemSlot slot, ItemInstanceId item);
    void UnequipItem(ItemSlot slot);
    void UnequipItem(ItemInstanceId item);

    /// <summary>Raises the rank, and empties the slots for its upgrades.</summary>
    void Promote();
    void Evolve();
    void ApplyUpgrade(int upgrade);
    bool HasUpgrade(int upgrade);
    void Reset();
}

/// <summary>The units of the player and the line-ups made of them.</summary>
public interface IUnitProgressionData
{
    void Init(IKalnLogger logger);
    int AmountOfUnits();

    /// <exception cref="KeyNotFoundException">The player does not own it.</exception>
    IUnitProgressData GetUnit(string unitId);
    IEnumerable<IUnitProgressData> GetUnits();
    IUnitProgressData AddUnit(string unitId);
    bool HasUnit(string? unitId);
    void SetLineup(string key, string[] unitIds);
    string[] GetLineup(string key);
    void SetMachineOfWarLineup(string key, string? unitId);
    string? GetMachineOfWarLineup(string key);
    void Reset();
}

public class UnitProgressData : IUnitProgressData
{
    public string unitId { get; set; } = null!;
    public int progressionIndex { get; set; }
    public int? progressionIndexDirectionAscension { get; set; }
    /// <summary>
    /// A locked level turns into level 1 on assignment, also when it comes in through Initialize.
    /// </summary>
    public Level xpLevel { get; set => field = value.IsLocked ? new(1) : value; } = new(1);
    public int xp { get; set; }
    public int rank { get; set; }
    /// <summary>
    /// The attribute fixes the name in the JSON. Renaming the property keeps saves readable,
    /// whereas changing the string loses the level stored under the old one. The same goes for
    /// secondaryAbility.
    /// </summary>
    [JsonProperty("active")] public Level primaryAbility { get; set; }
    [JsonProperty("passive")] public Level secondaryAbility { get; set; }
    public List<int> upgrades { get; set; } = [];
    public Dictionary<ItemSlot, ItemUID> items { get; set; } = [];

    public void Initialize(
        string unitId, int progressionIndex, int? progressionIndexDirectionAscension, int xp, Level xpLevel, int rank, Level active, Level passive,
        List<int>? upgrades, Dictionary<ItemSlot, ItemUID>? items)
    {
        (this.unitId, this.progressionIndex, this.progressionIndexDirectionAscension) = (unitId, progressionIndex, progressionIndexDirectionAscension);
        (this.xp, this.xpLevel, this.rank, primaryAbility, secondaryAbility) = (xp, xpLevel, rank, active, passive);
        // Null keeps the current collection. A given one is stored without copying, so the unit
        // shares it with the caller, and Promote or Reset then empties the caller's list too.
        this.upgrades = upgrades ?? this.upgrades;
        this.items = items ?? this.items;
    }

    public void Initialize(int progressionIndex, int progressionIndexNeededToUnlockActiveAbility, int progressionIndexNeededToUnlockPassiveAbility)
    {
        this.progressionIndex = progressionIndex;
        // Both thresholds are inclusive and checked separately: with index 3 and thresholds 3 and
        // 5, only the primary ability goes up by one. The levels are raised, not set, so a second
        // call on the same unit raises them again.
        if (progressionIndex >= progressionIndexNeededToUnlockActiveAbility) UpgradePrimaryAbility();
        if (progressionIndex >= progressionIndexNeededToUnlockPassiveAbility) UpgradeSecondaryAbility();
    }

    public void UpgradePrimaryAbility() => primaryAbility += 1;
    public void UpgradeSecondaryAbility() => secondaryAbility += 1;
    public void LevelUp() => xpLevel += 1;
    /// <summary>
    /// Leaves xpLevel alone; a caller has to use LevelUp when the new total is enough for it.
    /// </summary>
    public void AddXp(int amount) => xp += amount;
    public bool HasItemEquipped(ItemSlot slot) => items.ContainsKey(slot);
    /// <summary>
    /// Slots store UIDs, so only an ItemInstanceId can match; null and other kinds of id give
    /// false.
    /// </summary>
    public bool HasItemEquipped(AItemId? itemId) => itemId is ItemInstanceId instance && items.ContainsValue(instance.UID);
    public ItemInstanceId? GetEquippedItem(ItemSlot slot) => items.TryGetValue(slot, out ItemUID item) ? new(item) : null;
    /// <summary>
    /// Replaces whatever the slot held. Other slots and other units are not searched, so moving an
    /// item also takes a call to UnequipItem at its old place.
    /// </summary>
    public void EquipItem(ItemSlot slot, ItemInstanceId item) => items[slot] = item.UID;
    public void UnequipItem(ItemSlot slot) => items.Remove(slot);

    public void UnequipItem(ItemInstanceId item)
    {
        // The loop walks a copy because it removes entries from the dictionary itself. It goes on
        // after a match, so the item leaves every slot that holds it.
        foreach (var (slot, worn) in items.ToList()) if (worn == item.UID) items.Remove(slot);
    }

    public void Promote()
    {
        rank++;
        upgrades.Clear();
    }

    public void Evolve() => progressionIndex++;

    public void ApplyUpgrade(int upgrade)
    {
        // Applying the same slot twice has the effect of applying it once, which keeps duplicates
        // out of the list.
        if (!HasUpgrade(upgrade)) upgrades.Add(upgrade);
    }

    public bool HasUpgrade(int upgrade) => upgrades.Contains(upgrade);

    public void Reset()
    {
        (progressionIndex, xp, rank, xpLevel) = (0, 0, 0, new(1));
        // Abilities go back to locked, while xpLevel restarts at 1. unitId and
        // progressionIndexDirectionAscension keep their values.
        primaryAbility = secondaryAbility = Level.CreateLocked();
        upgrades.Clear();
        items.Clear();
    }
}

public class UnitProgressionData : IUnitProgressionData, ISavedRecord
{
    public Dictionary<string, UnitProgressData> units { get; set; } = [];
    public Dictionary<string, string[]> lineup { get; set; } = [];
    public Dictionary<string, string?> machineOfWarLineup { get; set; } = [];

    private IKalnLogger? _logger;

    public void Init(IKalnLogger logger)
    {
        _logger = logger;
        // The id of a unit is the key in the dictionary.
        foreach (var (id, unit) in units) unit.unitId = id;
    }

    public int AmountOfUnits() => units.Count;

    public IUnitProgressData GetUnit(string unitId)
    {
        if (units.TryGetValue(unitId, out var unit)) return unit;
        // Without a logger, as before Init, the entry is skipped, but the exception still follows.
        _logger?.Log(
            "UnitProgressionData.GetUnit: units does not contain unitId", LogTopic.Units, LogLevel.Error,
            StackDict.New("units", string.Join(", ", units.Keys), "unitId", unitId));
        throw new KeyNotFoundException($"The player does not own the unit '{unitId}'");
    }

    /// <summary>
    /// A live view of the dictionary: adding a unit while looping over it makes the enumeration
    /// throw.
    /// </summary>
    public IEnumerable<IUnitProgressData> GetUnits() => units.Values;

    public IUnitProgressData AddUnit(string unitId)
    {
        // A unit already owned comes back with its progress intact. A new one has just its id and
        // default values until Initialize sets its starting progress.
        if (!units.TryGetValue(unitId, out var unit)) units[unitId] = unit = new() { unitId = unitId };
        return unit;
    }

    /// <summary>
    /// The null test comes first because ContainsKey throws on a null key.
    /// </summary>
    public bool HasUnit(string? unitId) => unitId != null && units.ContainsKey(unitId);
    public void SetLineup(string key, string[] unitIds) => lineup[key] = unitIds;
    /// <summary>
    /// The copy lets callers change the result without altering the saved line-up; an unknown key
    /// gives an empty array. SetLineup, by contrast, stores the caller's own array.
    /// </summary>
    public string[] GetLineup(string key) => lineup.TryGetValue(key, out var unitIds) ? [.. unitIds] : [];
    public void SetMachineOfWarLineup(string key, string? unitId) => machineOfWarLineup[key] = unitId;
    /// <summary>
    /// Null means either an unknown key or a stored null.
    /// </summary>
    public string? GetMachineOfWarLineup(string key) => machineOfWarLineup.GetValueOrDefault(key);

    public void Reset()
    {
        // Unit objects handed out earlier are detached by this: changes to them no longer reach
        // the saved data.
        units.Clear();
        lineup.Clear();
        machineOfWarLineup.Clear();
    }
}
