/*
 * Turns a unit's stats, abilities and traits into one whole number. Calculate multiplies a stats
 * part by the movement, adds the abilities, scales by traits, adds a base and applies the unit's
 * multiplier. The tables of percentages and curves come from the configuration through Load, which
 * runs in the constructor and again in UpdateConfig, so later calculations use the new values.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Computes the power of units. The server computes the same, so only fixed-point numbers are used, and the order of the steps must not change.</summary>
public class BremPowerFormula : IPowerFormula
{
    private const int AvgAttackHits = 3;
    /// <summary>
    /// The casts come before the divisions because 2 / 3 in whole numbers would be 0. As _hundred
    /// is a Fix64 as well, a percentage of 150 becomes 1.5 and not 1.
    /// </summary>
    private static readonly Fix64 _meleeRange = (Fix64)9 / 10, _blockableAttacksBeforeDying = 3, _powerBaseLevel = 10, _statsDivider = 100,
        _statsRoot = (Fix64)2 / 3, _armorDivider = 2, _hundred = 100;

    private List<int> _activePowerCurve = null!;
    private List<int> _passivePowerCurve = null!;
    private Dictionary<string, int> _traitPowerModifiers = null!;
    private Dictionary<string, AbilityPowerModifierDto> _abilityPowerModifiers = null!;
    private Dictionary<string, int> _damageProfileModifiers = null!;

    public BremPowerFormula(UnitsConfigDto unitsConfig) => Load(unitsConfig);

    public virtual int Calculate(PowerFormulaUnit unit)
    {
        Fix64 movement = Fix64.Sqrt(unit.stats.Movement);
        Fix64 traits = Traits(unit.traits);
        // With a stats part of 900 and a movement of 4, this gives 900 * 2 / 100 = 18.
        Fix64 power = Stats(unit.stats) * movement / _statsDivider;
        power += Abilities(unit.activeAbilities, unit.passiveAbilities, unit.abilityPowerMultiplier);
        power *= traits;
        // The base is added after the traits, so they do not scale it, but the unit's multiplier
        // does: 18 becomes 28, and a multiplier of 150 makes it 42.
        power = _powerBaseLevel + power;
        power *= unit.powerMultiplier / _hundred;
        return (int)Fix64.Round(power);
    }

    public virtual void UpdateConfig(UnitsConfigDto unitsConfig) => Load(unitsConfig);

    private void Load(UnitsConfigDto unitsConfig)
    {
        (_activePowerCurve, _passivePowerCurve) = (unitsConfig.abilityPowerCurve.active, unitsConfig.abilityPowerCurve.passive);
        (_traitPowerModifiers, _abilityPowerModifiers) = (unitsConfig.traitPowerModifiers, unitsConfig.abilityPowerModifiers);
        // Without this table the lookups find nothing and weapon damage stays unscaled.
        _damageProfileModifiers = unitsConfig.damageProfileModifiers ?? [];
    }

    private Fix64 Traits(List<UnitTrait>? traits)
    {
        Fix64 result = 1;
        foreach (UnitTrait trait in traits ?? [])
        {
            // Traits without an entry leave the result alone, and several entries multiply: 150
            // and 50 give 0.75.
            if (_traitPowerModifiers.TryGetValue(trait.ToString(), out int percent)) result *= percent / _hundred;
        }
        return result;
    }

    private Fix64 Stats(UnitStats stats)
    {
        Fix64 weapons = WeaponsDamage(stats);
        // Block is added first, so armor raises it too. An armor of 10 multiplies the sum by 1 +
        // 10 / 2 = 6.
        Fix64 health = (stats.Health + BlockDamage(stats)) * (1 + stats.FixedArmor / _armorDivider);
        return Fix64.Pow(health, _statsRoot) * Fix64.Pow(weapons, _statsRoot);
    }

    private Fix64 WeaponsDamage(UnitStats stats)
    {
        Fix64 sum = 0;
        foreach (WeaponProfile weapon in stats.Weapons ?? []) sum += Fix64.Pow(WeaponDamage(weapon, stats), 2);
        // The root of the squares makes further weapons count for less: 30 and 40 give 50, not 70.
        return Fix64.Sqrt(sum);
    }

    private Fix64 WeaponDamage(WeaponProfile weapon, UnitStats stats)
    {
        Fix64 damage = stats.Damage * weapon.Hits;
        // Weighs critical damage by chance + chance² and so on up to the number of hits. A chance
        // of 50 with 2 hits adds 0.75 of it.
        damage += PartialSumOfGeometricSeriesExcludingPowerOfZero(stats.CritChance / _hundred, weapon.Hits) * stats.CritDamage;
        if (_damageProfileModifiers.TryGetValue(weapon.DamageProfileType.ToString(), out int percent)) damage *= percent / _hundred;
        return damage * Fix64.Sqrt(weapon.Range ?? _meleeRange);
    }

    /// <summary>
    /// A block chance of 50 gives 0.5 + 0.25 + 0.125 = 0.875, so a block damage of 20 counts as
    /// 0.875 * 20 * 3 = 52.5 health.
    /// </summary>
    private static Fix64 BlockDamage(UnitStats stats) =>
        PartialSumOfGeometricSeriesExcludingPowerOfZero(stats.BlockChance / _hundred, AvgAttackHits) * stats.BlockDamage * _blockableAttacksBeforeDying;

    /// <summary>Uses the closed form of the sum, because adding up the terms would round differently.</summary>
    private static Fix64 PartialSumOfGeometricSeriesExcludingPowerOfZero(Fix64 chance, int count) =>
        (Fix64.Pow(chance, (Fix64)count + 1) - 1) / (chance - 1) - 1;

    /// <summary>
    /// This multiplier is a plain factor and not a percentage: 2 doubles the sum.
    /// </summary>
    private Fix64 Abilities(List<UnitAbility> activeAbilities, List<UnitAbility> passiveAbilities, int abilityPowerMultiplier) =>
        (Abilities(activeAbilities, _activePowerCurve) + Abilities(passiveAbilities, _passivePowerCurve)) * abilityPowerMultiplier;

    private Fix64 Abilities(List<UnitAbility> abilities, List<int> powerCurve)
    {
        Fix64 sum = 0;
        foreach (UnitAbility ability in abilities)
        {
            // Locked abilities add nothing, and the level is tested before it is used as an index.
            if (string.IsNullOrEmpty(ability.Id) || ability.IsLocked || ability.Level.IsLocked) continue;
            // Newer configurations may have higher levels than the curve.
            Fix64 power = powerCurve[Math.Min(ability.Level.ToZeroBasedIndex(), powerCurve.Count - 1)];
            if (_abilityPowerModifiers.TryGetValue(ability.Id, out var modifier)) power *= modifier.baseMultiplier / _hundred;
            sum += power;
        }
        return sum;
    }
}
