/*
 * Defines how a unit's abilities, statistics, traits and multipliers, bundled in a read-only
 * struct, are turned into one whole-number power.
 */
using KalnBattle;

namespace KalnMeta;

/// <summary>Computes the power of a unit.</summary>
public interface IPowerFormula
{
    int Calculate(PowerFormulaUnit unit);
    void UpdateConfig(UnitsConfigDto unitsConfig);
}

/// <summary>
/// Holds the caller's lists themselves, not copies, so later changes to them show here. A default
/// instance bypasses the constructor: its lists are null and both multipliers 0.
/// </summary>
public readonly struct PowerFormulaUnit(
    List<UnitAbility> activeAbilities, List<UnitAbility> passiveAbilities, UnitStats stats, List<UnitTrait>? traits, int abilityPowerMultiplier,
    int powerMultiplier)
{
    public readonly List<UnitAbility> activeAbilities = activeAbilities;
    public readonly List<UnitAbility> passiveAbilities = passiveAbilities;
    public readonly UnitStats stats = stats;
    public readonly List<UnitTrait>? traits = traits;
    /// <summary>A factor, not a percentage.</summary>
    public readonly int abilityPowerMultiplier = abilityPowerMultiplier;
    /// <summary>In percent.</summary>
    public readonly int powerMultiplier = powerMultiplier;
}
