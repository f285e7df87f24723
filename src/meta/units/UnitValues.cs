using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>The values of a unit that never change.</summary>
public struct UnitProperties
{
    public string? GrandAllianceId;
    public string? FactionId;
    public UnitAffinity Affinity;
    public UnitClass Class;
    public List<UnitTrait>? Traits;
    public bool IsMachineOfWar;
}

public struct UnitAbility
{
    /// <summary>The name of an active or a triggered ability.</summary>
    public string? Id;
    /// <summary>The level; 1 also for a locked ability.</summary>
    public Level Level;
    public bool IsActive;
    public bool HasNextLevel;
    public bool IsLocked;
    public bool IsPrimary;

    public readonly bool TryParseActiveAbilityType(out ActiveAbilityType type) => Enum.TryParse(Id, out type);
    public readonly bool TryParseTriggeredAbilityType(out TriggeredAbilityType type) => Enum.TryParse(Id, out type);
}

public struct UnitXp
{
    /// <summary>The experience gained since the current level began.</summary>
    public int CurrentXp;
    public Level CurrentLevel;
    public Level MaxLevel;
    public int RemainingXpNeededToReachMaxXpLevelForCurrentUnitRarity;
    /// <summary>The experience that the next level needs; 0 at the last level.</summary>
    public int MaxXpForLevel;
    public bool HasNextLevel;
    public int[]? MaxXpForNextLevels;

    public readonly bool HasReachedMaxLevel => CurrentLevel >= MaxLevel;

    /// <summary>Returns the state after gaining experience. Experience beyond the last level is lost.</summary>
    public readonly UnitXp After(int gained)
    {
        int[] levels = MaxXpForNextLevels ?? [];
        if (levels.Length == 0) return this;
        gained = Math.Min(gained, levels.Sum() - CurrentXp);
        int risen = 0, xp = CurrentXp + gained;
        while (risen < levels.Length && xp >= levels[risen]) xp -= levels[risen++];
        return this with
        {
            CurrentLevel = CurrentLevel + risen, CurrentXp = xp, MaxXpForLevel = levels.ElementAtOrDefault(risen), HasNextLevel = risen < levels.Length, MaxXpForNextLevels = levels[risen..],
            RemainingXpNeededToReachMaxXpLevelForCurrentUnitRarity = RemainingXpNeededToReachMaxXpLevelForCurrentUnitRarity - gained,
        };
    }
}

public struct UnitUpgrade
{
    public string? UpgradeId;
    /// <summary>The index of the slot in the rank.</summary>
    public int Index;
    public bool Applied;
    public ImprovementType Improvement;
}

public struct UnitItem
{
    public ItemInstanceId ItemId;
    public ItemSlot Slot;
}
