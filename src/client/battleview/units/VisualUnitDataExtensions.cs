/*
 * Works out the current stats of a unit in battle, and fills unit data from a model for one that
 * isn't deployed. An amount comes from three lookups by stat, for the base value, the modification
 * and the override, which a single formula combines. The lists of active modifications treat fixed
 * overrides as that formula does, so a list and its amount agree. A stat that a lookup doesn't
 * cover gives a warning in the log and a default value, not an exception.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Calculates stats with their changes and overrides.</summary>
public static class IVisualUnitDataExtensions
{
    /// <summary>Whether the unit is a machine of war. Its model is asked, because machines have no traits in a battle.</summary>
    public static bool IsMachineOfWar(this IVisualUnitData data) => data.UnitModel?.IsMachineOfWar() == true;

    /// <summary>The changes that count. There are none if the stat has a fixed override.</summary>
    public static OrderedDictionary<EntityId, int> GetActiveModifications(
        OrderedDictionary<EntityId, int> modifications, StatOverrideData? statOverride) =>
        statOverride is { Value: not null, IsModifiable: false } ? [] : modifications;

    /// <summary>
    /// Damage, movement and block chance have such a method because they are the stats for which
    /// GetOverride can return an override. With a fixed override the list is a new empty one, and
    /// the list of the data stays untouched.
    /// </summary>
    public static OrderedDictionary<EntityId, int> GetActiveDamageModifications(this IVisualUnitData data) =>
        GetActiveModifications(data.DamageModifications, data.DamageOverride);
    public static OrderedDictionary<EntityId, int> GetActiveMovementModifications(this IVisualUnitData data) =>
        GetActiveModifications(data.MovementModifications, data.MovementOverride);
    public static OrderedDictionary<EntityId, int> GetActiveBlockChanceModifications(this IVisualUnitData data) =>
        GetActiveModifications(data.BlockChanceModifications, data.BlockChanceOverride);

    /// <summary>
    /// With a base of 10 and a modification of 3, the result is 13 without an override, 9 with a
    /// modifiable override of 6, and 6 with a fixed one. An override whose value is null counts as
    /// no override, while a value of 0 does replace the base.
    /// </summary>
    public static int GetCurrentStatAmount(int baseValue, int modificationValue, StatOverrideData? statOverride) =>
        statOverride?.Value is not { } replacement ? baseValue + modificationValue
        : statOverride.IsModifiable ? replacement + modificationValue
        : replacement;

    /// <summary>The current amount of a stat. The health includes changes of its maximum, and a unit that can move keeps a range of at least one tile.</summary>
    public static int GetCurrentStatAmount(this IVisualUnitData data, StatType stat)
    {
        // Each lookup has its own set of known stats, so a stat must be handled in all three to
        // get here without a warning.
        var amount = GetCurrentStatAmount(data.GetBaseValue(stat), data.GetModificationValue(stat), data.GetOverride(stat));
        // The condition asks for the base movement, not the result. A base of 3 with a
        // modification of -5 gives -2 and is raised to 1, and a fixed override of 0 is raised too.
        // With a base of 0 the amount is returned unchanged. Other stats have no lower limit here
        // and can become negative.
        return stat == StatType.Movement && data.Movement > 0 ? Math.Max(1, amount) : amount;
    }

    /// <summary>The additional range of attacks by effects. Some effects count only for ranged weapons.</summary>
    public static int GetExtraRange(this IVisualUnitData data) => data.RangeModification + (data.Range > 1 ? data.ExtraRange : 0);

    /// <summary>
    /// Stats listed with 0 have no base of their own, so without an override their amount is just
    /// the modification: 2 extra hits come out as 0 + 2. They are listed, not left to the default
    /// case, because that one logs a warning.
    /// </summary>
    public static int GetBaseValue(this IVisualUnitData data, StatType stat) => stat switch
    {
        StatType.Attack => data.Damage,
        StatType.Movement => data.Movement,
        StatType.Range => data.Range,
        StatType.Armor => data.Armor,
        StatType.Health => data.Health,
        StatType.Shield => data.Shield,
        StatType.BlockChance => data.BlockChance,
        StatType.BlockDamage => data.BlockDamage,
        StatType.CriticalChance => data.CriticalChance,
        StatType.CriticalDamage => data.CriticalDamage,
        StatType.FixedArmor => data.FixedArmor,
        StatType.NumberOfMembers => 1,
        StatType.Defense or StatType.DamageType or StatType.ExtraHits or StatType.ExtraHitsMelee or StatType.ExtraPierceMelee or StatType.ExtraPierceRanged
            or StatType.ExtraRange or StatType.ExtraMaxDamage => 0,
        _ => NotDefined<int>("GetBaseValue", stat),
    };

    /// <summary>
    /// Health takes the modification of the maximum, which GetCurrentStatAmount adds to the data's
    /// Health. Range leaves out ExtraRange, which depends on the weapon's range and is added only
    /// in GetExtraRange. The stats listed with 0 are known but have no modification in the data, so
    /// they pass without a warning.
    /// </summary>
    public static int GetModificationValue(this IVisualUnitData data, StatType stat) => stat switch
    {
        StatType.Attack => data.DamageModification,
        StatType.Movement => data.MovementModification,
        StatType.Range => data.RangeModification,
        StatType.Health => data.MaxHealthModification,
        StatType.BlockChance => data.BlockChanceModification,
        StatType.BlockDamage => data.BlockDamageModification,
        StatType.CriticalChance => data.CriticalChanceModification,
        StatType.CriticalDamage => data.CriticalDamageModification,
        StatType.FixedArmor => data.FixedArmorModification,
        StatType.ExtraHits => data.ExtraHitsModification,
        StatType.ExtraHitsMelee => data.ExtraHitsMeleeModification,
        StatType.ExtraPierceMelee => data.ExtraPierceMeleeModification,
        StatType.ExtraPierceRanged => data.ExtraPierceRangedModification,
        StatType.Defense or StatType.Armor or StatType.Shield or StatType.DamageType or StatType.TurnsStarted or StatType.NumberOfMembers => 0,
        _ => NotDefined<int>("GetModificationValue", stat),
    };

    /// <summary>
    /// Null means that the stat keeps its base value. The comparisons work on the numeric values of
    /// the enum, so the order of its members matters: one placed after ExtraMaxDamage logs a
    /// warning until it gets a case here, while one placed before it falls through to null
    /// silently.
    /// </summary>
    public static StatOverrideData? GetOverride(this IVisualUnitData data, StatType stat) => stat switch
    {
        StatType.Attack => data.DamageOverride,
        StatType.Movement => data.MovementOverride,
        StatType.BlockChance => data.BlockChanceOverride,
        StatType.TurnsStarted or StatType.PassiveAbilityLevel or StatType.PassiveAbilityVariableMultiplierPercentage or StatType.EvasionChance
            or StatType.ActiveAbilityLevel or StatType.ActiveAbilityVariableMultiplierPercentage or > StatType.ExtraMaxDamage or < 0 =>
            NotDefined<StatOverrideData?>("GetModificationValue", stat),
        _ => null,
    };

    /// <summary>The changes of all stats in the lists of the data itself.</summary>
    public static OrderedDictionary<StatType, OrderedDictionary<EntityId, int>> GetAllStatModifications(this IVisualUnitData data) => new()
    {
        [StatType.FixedArmor] = data.FixedArmorModifications,
        [StatType.Range] = data.RangeModifications,
        [StatType.Movement] = data.MovementModifications,
        [StatType.Attack] = data.DamageModifications,
        [StatType.BlockChance] = data.BlockChanceModifications,
        [StatType.BlockDamage] = data.BlockDamageModifications,
        [StatType.CriticalChance] = data.CriticalChanceModifications,
        [StatType.CriticalDamage] = data.CriticalDamageModifications,
        [StatType.ExtraHits] = data.ExtraHitsModifications,
        [StatType.ExtraHitsMelee] = data.ExtraHitsMeleeModifications,
        [StatType.ExtraPierceMelee] = data.ExtraPierceMeleeModifications,
        [StatType.ExtraPierceRanged] = data.ExtraPierceRangedModifications,
        [StatType.Health] = data.MaxHealthModifications,
    };

    /// <summary>
    /// The default depends on T: 0 for the int lookups, which leaves a sum unchanged, and null for
    /// the override, which means none.
    /// </summary>
    private static T? NotDefined<T>(string what, StatType stat)
    {
        KalnViewLogger.Log($"{what} - Stat not defined: {stat}", LogTopic.BattleVisuals, LogLevel.Warning);
        return default;
    }
}

/// <summary>
/// Reads the unit's model alone, without any state of a running battle; the battle query only
/// supplies the targeting options of active abilities.
/// </summary>
public static class IUnitModelExtensions
{
    /// <summary>The data for the HUD about a unit that isn't deployed yet.</summary>
    public static SettableVisualUnitData ToVisualUnitData(this IUnitModel model, IVisualBattleQuery visualBattleQuery, int? overrideRemainingHealth = null)
    {
        var properties = model.GetProperties();
        var stats = model.GetStats();
        // The override changes only Health, while InitialHealth keeps the full value: 100 health
        // with an override of 40 gives 40 of 100. An override of 0 is used as well, since only
        // null falls back to the stats. The Has and Can flags follow from stats above 0. The
        // modification lists are empty, not null, because the methods above hand them on without a
        // check.
        return new()
        {
            ShortNameLocalizationKey = KalnLocalization.Units.UnitShortNameTerm(model.Id),
            Sprite = KalnVisuals.UnitSprite(model.VisualId),
            Affinity = properties.Affinity,
            Class = properties.Class,
            ClassBonusTarget = StaticBattleRules.Class.StrongAgainst(properties.Class),
            FactionId = properties.FactionId,
            Traits = new QMHashSet<UnitTrait>(properties.Traits ?? []),
            Abilities = GetAbilities(model, visualBattleQuery),
            UnitModel = model,
            Power = model.GetPower(),
            Damage = stats.Damage,
            DamageType = stats.DamageType,
            Movement = stats.Movement,
            Range = stats.Range,
            Weapons = stats.Weapons ?? [],
            InitialHealth = stats.Health,
            Health = overrideRemainingHealth ?? stats.Health,
            HasArmor = stats.Armor > 0,
            MaxArmor = stats.Armor,
            Armor = stats.Armor,
            ArmorType = stats.ArmorType,
            HasFixedArmor = stats.FixedArmor > 0,
            FixedArmor = stats.FixedArmor,
            HasShield = stats.Shield > 0,
            MaxShield = stats.Shield,
            Shield = stats.Shield,
            CanBlock = stats.BlockChance > 0,
            BlockChance = stats.BlockChance,
            BlockDamage = stats.BlockDamage,
            CanDealCriticalDamage = stats.CritChance > 0,
            CriticalChance = stats.CritChance,
            CriticalDamage = stats.CritDamage,
            EffectIcons = [],
            Effects = [],
            FixedArmorModifications = [],
            RangeModifications = [],
            ExtraRangeModifications = [],
            MovementModifications = [],
            DamageModifications = [],
            BlockChanceModifications = [],
            BlockDamageModifications = [],
            CriticalChanceModifications = [],
            CriticalDamageModifications = [],
            ExtraHitsModifications = [],
            ExtraHitsMeleeModifications = [],
            ExtraPierceMeleeModifications = [],
            ExtraPierceRangedModifications = [],
            MaxHealthModifications = [],
        };
    }

    /// <summary>Returns the unit's abilities without locked ones and unknown IDs.</summary>
    private static List<IUnitAbility> GetAbilities(IUnitModel model, IVisualBattleQuery visualBattleQuery)
    {
        // Holds at most two abilities, the primary one first. Both share the multiplier but have
        // their own level and config.
        List<IUnitAbility> abilities = [];
        int multiplier = model.GetAbilityVariablesMultiplierPercentage();
        var primary = model.GetPrimaryAbility();
        // The primary ability counts only if its ID parses as an active type; a triggered type is
        // left out here, unlike for the secondary one.
        if (!primary.IsLocked && primary.TryParseActiveAbilityType(out var active))
        {
            abilities.Add(new UnitAbility(
                active, visualBattleQuery.GetAbilityTargetingOptions(active), new(primary.Level, multiplier), model.GetPrimaryAbilityConfig(), 0, null));
        }
        var secondary = model.GetSecondaryAbility();
        // Returns the list as it is, so an unlocked primary ability is kept.
        if (secondary.IsLocked) return abilities;
        AbilityState state = new(secondary.Level, multiplier);
        // The active type is tried first, and the triggered one only if that fails. If neither
        // parses, nothing is added.
        if (secondary.TryParseActiveAbilityType(out active))
        {
            abilities.Add(new UnitAbility(
                active, visualBattleQuery.GetAbilityTargetingOptions(active), state, model.GetSecondaryAbilityConfig(), 0, null));
        }
        else if (secondary.TryParseTriggeredAbilityType(out var triggered))
        {
            // A triggered ability gets no targeting options, but it takes the loot rewards of the
            // model, for which the active ones pass null.
            abilities.Add(new UnitAbility(triggered, state, model.GetSecondaryAbilityConfig(), model.GetLootRewards()));
        }
        return abilities;
    }
}
