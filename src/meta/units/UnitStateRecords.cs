using KalnCore;

namespace KalnMeta;

/// <summary>The state of a unit at a certain time.</summary>
public class UnitProgressionStateDto
{
    public string id = null!;
    public int rank;
    public int progressionIndex;
    public Level activeAbilityLevel;
    public Level passiveAbilityLevel;
    public UnitDynamicStatsDto? stats;
    public Level xpLevel;

    public UnitProgressionStateDto() { }

    public UnitProgressionStateDto(IUnitModel unit)
    {
        (id, rank, progressionIndex) = (unit.Id, unit.GetRank(), unit.GetCurrentProgressionLevel());
        (activeAbilityLevel, passiveAbilityLevel) = (unit.GetKeptLevel(unit.GetPrimaryAbility()), unit.GetKeptLevel(unit.GetSecondaryAbility()));
        (stats, xpLevel) = (new(unit.GetStats()), Level.CreateValidOrLockedLevel(unit.GetLevel()));
    }
}

public class UnitDynamicStatsDto
{
    public int health;
    public int damage;
    public int fixedArmor;
    public int critDamage;
    public int critChance;
    public int blockDamage;
    public int blockChance;

    public UnitDynamicStatsDto() { }

    public UnitDynamicStatsDto(UnitStats stats) =>
        (health, damage, fixedArmor, critDamage, critChance, blockDamage, blockChance) =
        (stats.Health, stats.Damage, stats.FixedArmor, stats.CritDamage, stats.CritChance, stats.BlockDamage, stats.BlockChance);
}

/// <summary>A unit that defends a zone in a guild war.</summary>
public class DefendingUnitDto
{
    public UnitProgressionStateDto unitInfo = null!;
    public int maxHp;
    public int remainingHp;
    public int power;
    /// <summary>Whether the unit is a guard that the computer provides.</summary>
    public bool isNpc;
}

internal static class KeptAbilities
{
    /// <summary>
    /// The level of an ability in a record of the unit. Abilities that the player has not unlocked stay locked. For a unit that the player does not own, all abilities count as unlocked.
    /// </summary>
    public static Level GetKeptLevel(this IUnitModel unit, UnitAbility ability) => ability.IsLocked && !unit.IsLocked() ? Level.CreateLocked() : ability.Level;
}
