using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>The server computes the same, so it is all done in fixed-point numbers, in this order.</summary>
public class BremPowerFormula : IPowerFormula
{
    private const int AVG_ATTACK_HITS = 3;
    private static readonly Fix64 MELEE_RANGE = (Fix64)9 / 10, BLOCKABLE_ATTACKS_BEFORE_DYING = 3, POWER_BASE_LEVEL = 10, STATS_DIVIDER = 100,
        STATS_ROOT = (Fix64)2 / 3, ARMOR_DIVIDER = 2, HUNDRED = 100;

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
        Fix64 power = Stats(unit.stats) * movement / STATS_DIVIDER;
        power += Abilities(unit.activeAbilities, unit.passiveAbilities, unit.abilityPowerMultiplier);
        power *= traits;
        power = POWER_BASE_LEVEL + power;
        power *= unit.powerMultiplier / HUNDRED;
        return (int)Fix64.Round(power);
    }

    public virtual void UpdateConfig(UnitsConfigDto unitsConfig) => Load(unitsConfig);

    private void Load(UnitsConfigDto unitsConfig)
    {
        (_activePowerCurve, _passivePowerCurve) = (unitsConfig.abilityPowerCurve.active, unitsConfig.abilityPowerCurve.passive);
        (_traitPowerModifiers, _abilityPowerModifiers) = (unitsConfig.traitPowerModifiers, unitsConfig.abilityPowerModifiers);
        _damageProfileModifiers = unitsConfig.damageProfileModifiers ?? [];
    }

    private Fix64 Traits(List<UnitTrait>? traits)
    {
        Fix64 result = 1;
        foreach (UnitTrait trait in traits ?? [])
        {
            if (_traitPowerModifiers.TryGetValue(trait.ToString(), out int percent)) result *= percent / HUNDRED;
        }
        return result;
    }

    private Fix64 Stats(UnitStats stats)
    {
        Fix64 weapons = WeaponsDamage(stats);
        Fix64 health = (stats.Health + BlockDamage(stats)) * (1 + stats.FixedArmor / ARMOR_DIVIDER);
        return Fix64.Pow(health, STATS_ROOT) * Fix64.Pow(weapons, STATS_ROOT);
    }

    private Fix64 WeaponsDamage(UnitStats stats)
    {
        Fix64 sum = 0;
        foreach (WeaponProfile weapon in stats.Weapons!) sum += Fix64.Pow(WeaponDamage(weapon, stats), 2);
        return Fix64.Sqrt(sum);
    }

    private Fix64 WeaponDamage(WeaponProfile weapon, UnitStats stats)
    {
        Fix64 damage = stats.Damage * weapon.Hits;
        damage += PartialSumOfGeometricSeriesExcludingPowerOfZero(stats.CritChance / HUNDRED, weapon.Hits) * stats.CritDamage;
        if (_damageProfileModifiers.TryGetValue(weapon.DamageProfileType.ToString(), out int percent)) damage *= percent / HUNDRED;
        return damage * Fix64.Sqrt(weapon.Range ?? MELEE_RANGE);
    }

    private static Fix64 BlockDamage(UnitStats stats) =>
        PartialSumOfGeometricSeriesExcludingPowerOfZero(stats.BlockChance / HUNDRED, AVG_ATTACK_HITS) * stats.BlockDamage * BLOCKABLE_ATTACKS_BEFORE_DYING;

    /// <summary>The closed form: a sum of products would round otherwise.</summary>
    private static Fix64 PartialSumOfGeometricSeriesExcludingPowerOfZero(Fix64 chance, int count) =>
        (Fix64.Pow(chance, (Fix64)count + 1) - 1) / (chance - 1) - 1;

    private Fix64 Abilities(List<UnitAbility> activeAbilities, List<UnitAbility> passiveAbilities, int abilityPowerMultiplier) =>
        (Abilities(activeAbilities, _activePowerCurve) + Abilities(passiveAbilities, _passivePowerCurve)) * abilityPowerMultiplier;

    private Fix64 Abilities(List<UnitAbility> abilities, List<int> powerCurve)
    {
        Fix64 sum = 0;
        foreach (UnitAbility ability in abilities)
        {
            if (string.IsNullOrEmpty(ability.Id) || ability.IsLocked || ability.Level.IsLocked) continue;
            Fix64 power = powerCurve[ability.Level.ToZeroBasedIndex()];
            if (_abilityPowerModifiers.TryGetValue(ability.Id, out var modifier)) power *= modifier.baseMultiplier / HUNDRED;
            sum += power;
        }
        return sum;
    }
}
