using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>What does not change about a unit.</summary>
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
    /// <summary>An active or a triggered ability.</summary>
    public string? Id;
    /// <summary>1 also for a locked ability.</summary>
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
    /// <summary>Within the level.</summary>
    public int CurrentXp;
    public Level CurrentLevel;
    public Level MaxLevel;
    public int RemainingXpNeededToReachMaxXpLevelForCurrentUnitRarity;
    /// <summary>What the next level needs; 0 at the last one.</summary>
    public int MaxXpForLevel;
    public bool HasNextLevel;
    public int[]? MaxXpForNextLevels;

    public readonly bool HasReachedMaxLevel => CurrentLevel >= MaxLevel;

    /// <summary>What it will be with more experience, of which the last level takes none.</summary>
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
    /// <summary>The slot within the rank.</summary>
    public int Index;
    public bool Applied;
    public ImprovementType Improvement;
}

public struct UnitItem
{
    public ItemInstanceId ItemId;
    public ItemSlot Slot;
}
