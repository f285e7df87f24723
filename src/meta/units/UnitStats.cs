/*
 * Adds up the statistics of units and items and holds the final values of a unit. UnitDynamicStats
 * is the accumulator: it is filled from a dictionary, merged with others, and keeps bonuses apart
 * until a method adds them to the statistics. UnitStats takes its growing values from the
 * configuration or from such a total, and its fixed values and weapons from the unit's base
 * configuration. Bonuses must be applied before a total is passed to UnitStats.Init, which does
 * not copy them. Both types are mutable structs, so a change made to a copy does not reach the
 * variable it came from.
 */
using KalnBattle;

namespace KalnMeta;

/// <summary>The statistics that grow with rank, rarity, upgrades and items.</summary>
public struct UnitDynamicStats
{
    public int Health;
    public int Damage;
    public int Armor;
    public int FixedArmor;
    public int CritChance;
    public int CritDamage;
    public int BlockChance;
    public int BlockDamage;
    /// <summary>
    /// The four bonus fields have no effect on the statistics until ApplyBonusesToStatsIfEligible
    /// or AddBonusesToOwnStats adds them.
    /// </summary>
    public int CritChanceBonus;
    public int CritDamageBonus;
    public int BlockChanceBonus;
    public int BlockDamageBonus;

    public static UnitDynamicStats FromDictionary(Dictionary<ItemStat, int> stats)
    {
        // Starts with all statistics at 0, so those missing from the dictionary stay 0.
        UnitDynamicStats result = default;
        foreach (var (stat, value) in stats) result.AddToStat(stat, value);
        return result;
    }

    /// <summary>Adds other statistics. Chances are combined like those of independent events.</summary>
    public void Merge(UnitDynamicStats other)
    {
        Health += other.Health;
        Damage += other.Damage;
        Armor += other.Armor;
        FixedArmor += other.FixedArmor;
        // The other chance counts only for the share that the own chance leaves open: 50 merged
        // with 25 gives 50 + (int)(0.5 * 25) = 62, as the cast drops the fraction. An own chance
        // of 0 takes over the other in full, and one of 100 stays at 100.
        CritChance = MergeChance(CritChance, other.CritChance);
        CritDamage += other.CritDamage;
        BlockChance = MergeChance(BlockChance, other.BlockChance);
        BlockDamage += other.BlockDamage;
        // Bonuses to chances are combined like the chances themselves, while bonuses to damage are
        // summed: 50 and 25 give 62 here, but 75 for CritDamageBonus.
        CritChanceBonus = MergeChance(CritChanceBonus, other.CritChanceBonus);
        CritDamageBonus += other.CritDamageBonus;
        BlockChanceBonus = MergeChance(BlockChanceBonus, other.BlockChanceBonus);
        BlockDamageBonus += other.BlockDamageBonus;
    }

    // Uses single precision like the server, because it decides how some results are rounded.
    private static int MergeChance(int own, int other) => own + (int)((1f - own / 100f) * other);

    /// <summary>Adds each bonus to its statistic, unless that statistic is 0.</summary>
    public void ApplyBonusesToStatsIfEligible()
    {
        // The bonus is a plain addition, not a merge: a chance of 50 with a bonus of 10 becomes
        // 60, not 55. The bonus fields are not cleared, so a second call would add them again.
        if (CritChance > 0) CritChance += CritChanceBonus;
        if (CritDamage > 0) CritDamage += CritDamageBonus;
        if (BlockChance > 0) BlockChance += BlockChanceBonus;
        if (BlockDamage > 0) BlockDamage += BlockDamageBonus;
    }

    /// <summary>Adds the items' bonuses to the unit's own statistics, where no item has the statistic itself.</summary>
    public void AddBonusesToOwnStats(UnitDynamicStats items)
    {
        // Complements ApplyBonusesToStatsIfEligible, which uses a bonus where the items do have
        // the statistic. With an own chance of 20 and an item bonus of 5, the result is 25 if the
        // items' CritChance is 0, and stays 20 if it is 30.
        if (CritChance > 0 && items.CritChance == 0) CritChance += items.CritChanceBonus;
        if (CritDamage > 0 && items.CritDamage == 0) CritDamage += items.CritDamageBonus;
        if (BlockChance > 0 && items.BlockChance == 0) BlockChance += items.BlockChanceBonus;
        if (BlockDamage > 0 && items.BlockDamage == 0) BlockDamage += items.BlockDamageBonus;
    }

    /// <summary>
    /// Unlike AddToStat, this throws on an unknown statistic, so a key added there needs an arm
    /// here too.
    /// </summary>
    public readonly int Get(ItemStat stat) => stat.GetStringValue() switch
    {
        "hp" => Health,
        "dmg" => Damage,
        "armor" => Armor,
        "fixedArmor" => FixedArmor,
        "critChance" => CritChance,
        "critDmg" => CritDamage,
        "blockChance" => BlockChance,
        "blockDmg" => BlockDamage,
        "critChanceBonus" => CritChanceBonus,
        "critDmgBonus" => CritDamageBonus,
        "blockChanceBonus" => BlockChanceBonus,
        "blockDmgBonus" => BlockDamageBonus,
        _ => throw new ArgumentOutOfRangeException(nameof(stat), $"stat {stat} is not handled"),
    };

    /// <summary>Unknown statistics are ignored.</summary>
    public void AddToStat(ItemStat stat, int value)
    {
        // Chances are added plainly here, so 50 and then 25 gives 75, where Merge would give 62. A
        // new statistic needs a case here, an arm in Get and a line in Merge; without the case its
        // values are dropped silently.
        switch (stat.GetStringValue())
        {
            case "hp": Health += value; break;
            case "dmg": Damage += value; break;
            case "armor": Armor += value; break;
            case "fixedArmor": FixedArmor += value; break;
            case "critChance": CritChance += value; break;
            case "critDmg": CritDamage += value; break;
            case "blockChance": BlockChance += value; break;
            case "blockDmg": BlockDamage += value; break;
            case "critChanceBonus": CritChanceBonus += value; break;
            case "critDmgBonus": CritDamageBonus += value; break;
            case "blockChanceBonus": BlockChanceBonus += value; break;
            case "blockDmgBonus": BlockDamageBonus += value; break;
        }
    }

    /// <summary>
    /// Looks at the bonus fields alone; a negative bonus does not count.
    /// </summary>
    public readonly bool IsGivingBonusToCritOrBlockStats() => CritChanceBonus > 0 || CritDamageBonus > 0 || BlockChanceBonus > 0 || BlockDamageBonus > 0;
}

/// <summary>All statistics of a unit.</summary>
public struct UnitStats
{
    /// <summary>
    /// These strings must match the cases in Set, Get and AddToStat, which find the field by the
    /// same text.
    /// </summary>
    public static readonly ItemStat HealthStat = new("hp"), DamageStat = new("dmg"), ArmorStat = new("armor"), FixedArmorStat = new("fixedArmor"),
        CritDamageStat = new("critDmg"), CritChanceStat = new("critChance"), BlockDamageStat = new("blockDmg"), BlockChanceStat = new("blockChance");

    public int Health;
    public int Damage;
    public DamageType DamageType;
    public int Armor;
    public int FixedArmor;
    public DamageType ArmorType;
    public int Shield;
    public int CritDamage;
    public int CritChance;
    public int BlockDamage;
    public int BlockChance;
    public int Range;
    public int Movement;
    public int NumberOfMembers;
    /// <summary>
    /// Null until the Init that takes the base configuration has run. Copying the struct copies
    /// just the reference, so both copies share one list.
    /// </summary>
    public List<WeaponProfile>? Weapons;

    /// <summary>
    /// Writes the eight growing statistics and nothing else. The Init for fixed values writes a
    /// separate set of fields, so the two can run in either order; neither touches Shield.
    /// </summary>
    public void Init(UnitStatConfigDto unitStatsDto) =>
        (Health, Damage, Armor, FixedArmor, CritChance, CritDamage, BlockChance, BlockDamage) =
        (unitStatsDto.Health, unitStatsDto.Damage, unitStatsDto.Armor, unitStatsDto.FixedArmor, unitStatsDto.CritChance, unitStatsDto.CritDamage,
            unitStatsDto.BlockChance, unitStatsDto.BlockDamage);

    /// <summary>
    /// The bonus fields have no counterpart here, so any bonus not yet applied is lost.
    /// </summary>
    public void Init(UnitDynamicStats dynamicStats) =>
        (Health, Damage, Armor, FixedArmor, CritChance, CritDamage, BlockChance, BlockDamage) =
        (dynamicStats.Health, dynamicStats.Damage, dynamicStats.Armor, dynamicStats.FixedArmor, dynamicStats.CritChance, dynamicStats.CritDamage,
            dynamicStats.BlockChance, dynamicStats.BlockDamage);

    /// <summary>Sets the values that do not grow, such as range and movement.</summary>
    public void Init(BaseUnitConfigDto unitConfigDto, DamageProfilesDto damageProfilesDto)
    {
        (DamageType, ArmorType, Range, Movement, NumberOfMembers) =
            (unitConfigDto.DamageType, unitConfigDto.ArmorType, unitConfigDto.Range, unitConfigDto.Movement, unitConfigDto.nrOfMembers);
        // A new list, rather than a cleared one, leaves earlier copies of the struct with their
        // weapons. A unit configured without weapons gets an empty list, not null.
        Weapons = [];
        foreach (WeaponConfigDto weapon in unitConfigDto.weapons ?? [])
        {
            Weapons.Add(new()
            {
                Hits = weapon.hits, DamageProfileType = weapon.DamageProfile, Range = weapon.Range,
                DamageProfile = GetDamageProfile(weapon.DamageProfile, damageProfilesDto),
            });
        }
    }

    /// <summary>A type that the configuration lacks gets a profile without special values.</summary>
    public static DamageProfile GetDamageProfile(DamageProfileType damageProfileType, DamageProfilesDto damageProfilesDto) =>
        damageProfilesDto.TryGetValue(damageProfileType, out DamageProfileDto? config)
            ? new(damageProfileType, config.PiercingRatio, [.. config.Traits ?? []])
            : new(damageProfileType, 0, []);

    /// <summary>
    /// Covers Armor alone; a unit with nothing but fixed armor gives false here and true for
    /// HasFixedArmor.
    /// </summary>
    public readonly bool HasArmor => Armor > 0;
    public readonly bool HasFixedArmor => FixedArmor > 0;
    public readonly bool HasShield => Shield > 0;
    public readonly bool CanBlock => BlockChance > 0;
    public readonly bool CanDealCriticalDamage => CritChance > 0;

    /// <summary>Subtracts the growing statistics. Types, shield and weapons stay.</summary>
    public void Subtract(UnitStats other)
    {
        // Nothing is held at 0: 100 health minus 120 gives -20, so the result can serve as a
        // signed difference between two states.
        Health -= other.Health;
        Damage -= other.Damage;
        Armor -= other.Armor;
        FixedArmor -= other.FixedArmor;
        CritDamage -= other.CritDamage;
        CritChance -= other.CritChance;
        BlockDamage -= other.BlockDamage;
        BlockChance -= other.BlockChance;
        // Range, movement and the number of members are subtracted as well, so two states of a
        // unit that share these values end up with 0 in them.
        Range -= other.Range;
        Movement -= other.Movement;
        NumberOfMembers -= other.NumberOfMembers;
    }

    /// <summary>Unknown statistics are ignored.</summary>
    public void Set(ItemStat stat, int value)
    {
        // Overwrites the value, where AddToStat adds to it. The bonus keys have no case here and
        // so change nothing.
        switch (stat.GetStringValue())
        {
            case "hp": Health = value; break;
            case "dmg": Damage = value; break;
            case "armor": Armor = value; break;
            case "fixedArmor": FixedArmor = value; break;
            case "critDmg": CritDamage = value; break;
            case "critChance": CritChance = value; break;
            case "blockDmg": BlockDamage = value; break;
            case "blockChance": BlockChance = value; break;
        }
    }

    /// <summary>
    /// Builds a new dictionary on each call, with zeros included. Shield, range, movement, members,
    /// types and weapons are left out.
    /// </summary>
    public readonly Dictionary<ItemStat, int> ToDictionary() => new()
    {
        [DamageStat] = Damage, [HealthStat] = Health, [ArmorStat] = Armor, [FixedArmorStat] = FixedArmor,
        [CritDamageStat] = CritDamage, [CritChanceStat] = CritChance, [BlockDamageStat] = BlockDamage, [BlockChanceStat] = BlockChance,
    };
}
