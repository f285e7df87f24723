/*
 * Computes the stats, abilities, loot and power of NPCs and summons, and creates their unit
 * models. The NPC getters that need values for one level go through GetNpcRow, which finds the
 * tiered config and picks that level's row, and they fall back to a neutral value when there is no
 * row. NPC stats are built in two steps, first from the row and then from the unit's config
 * through InitStaticStats. Summons have no such rows: their stats start from their config, and an
 * ability's variables can then replace single values.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public partial class UnitProgression
{
    /// <summary>
    /// An unknown unit reads as 0, which is also a valid progression index, so the result can't
    /// tell whether the unit exists.
    /// </summary>
    public int GetNpcProgressionLevel(string unitId, UnitLevel level) => GetNpcRow(unitId, level)?.ProgressionIndex ?? 0;
    public int GetNpcRank(string unitId, UnitLevel level) => GetNpcRow(unitId, level)?.Rank ?? 0;
    public int GetNpcStars(string unitId, UnitLevel level) => GetNpcRow(unitId, level)?.StarLevel ?? 0;
    /// <summary>
    /// The fallback is level 1 and not a locked level, so for an unknown unit only the missing
    /// ability id makes CreateNpcAbility report a lock.
    /// </summary>
    public Level GetNpcLevel(string unitId, UnitLevel level) => GetNpcRow(unitId, level)?.AbilityLevel ?? new(1);
    /// <summary>
    /// A rarity set on the unit itself wins over the one in the level's row. Null means that the
    /// unit has no tiered config.
    /// </summary>
    public UnitRarity? GetNpcRarity(string unitId, UnitLevel level) =>
        GetTieredUnitConfig(unitId) is { } config ? config.BaseRarity ?? config.GetStatsForLevel(level).BaseRarity : null;
    /// <summary>
    /// The longest stats list decides, as each entry stands for one level. Without any NPCs the
    /// result is 0 instead of an exception from Max.
    /// </summary>
    public int GetMaxNpcLevel() => _unitsConfig.npc.Values.Select(npc => npc.stats.Count).DefaultIfEmpty().Max();

    /// <summary>
    /// The row must exist for level-dependent values; without it the stats start from default and
    /// get only what InitStaticStats finds.
    /// </summary>
    public UnitStats GetNpcStats(string unitId, UnitLevel level)
    {
        UnitStats stats = default;
        if (GetNpcRow(unitId, level) is { } row) stats.Init(row);
        return InitStaticStats(unitId, stats);
    }

    /// <summary>
    /// 100 percent leaves ability variables as they are, so a unit without a row is neither
    /// strengthened nor weakened.
    /// </summary>
    public int GetNpcAbilityVariablesMultiplierPercentage(string unitId, UnitLevel level) => GetNpcRow(unitId, level) is { } row
        ? GetAbilityVariablesMultiplierPercentageForProgressionIndex(row.ProgressionIndex, unitId)
        : 100;

    public List<UnitAbility> GetNpcAbilities(string unitId, bool isActive, UnitLevel level) =>
        GetNpcRow(unitId, level) is { } row ? GetAbilities(unitId, isActive, row.AbilityLevel) : [];
    /// <summary>
    /// Unlike GetNpcAbilities, which returns an empty list for a unit without a row, this still
    /// asks GetAbility, with level 1.
    /// </summary>
    public UnitAbility GetNpcAbility(string unitId, bool isActive, UnitLevel level) => GetAbility(unitId, isPrimary: isActive, GetNpcLevel(unitId, level));

    // Unlike the methods above, these also tell whether an ability is locked.
    public UnitAbility GetNpcActiveAbility(string unitId, UnitLevel level) => CreateNpcAbility(GetTieredUnitConfig(unitId)?.MainActiveAbility, GetNpcLevel(unitId, level), true);
    public UnitAbility GetNpcPassiveAbility(string unitId, UnitLevel level) => CreateNpcAbility(GetTieredUnitConfig(unitId)?.MainPassiveAbility, GetNpcLevel(unitId, level), false);
    public List<UnitAbility> GetNpcActiveAbilities(string unitId, UnitLevel level) => CreateNpcAbilities(GetTieredUnitConfig(unitId)?.activeAbilities, unitId, level, true);
    public List<UnitAbility> GetNpcPassiveAbilities(string unitId, UnitLevel level) => CreateNpcAbilities(GetTieredUnitConfig(unitId)?.passiveAbilities, unitId, level, false);

    /// <summary>
    /// The result is not null: an empty name or a failed lookup gives a configuration that holds
    /// only the state, so callers can still read the level and multiplier.
    /// </summary>
    public StatefulAbilityConfiguration GetNpcAbilityConfig(string abilityName, string unitId, UnitLevel level)
    {
        AbilityState state = new() { Level = GetNpcLevel(unitId, level), VariableMultiplierPercentage = GetNpcAbilityVariablesMultiplierPercentage(unitId, level) };
        return (string.IsNullOrEmpty(abilityName) ? null : GetAbilityConfig(abilityName, state)) ?? new(state);
    }

    /// <summary>
    /// A unit without a main active ability has a null id; the empty string then leads to the
    /// configuration that holds only the state.
    /// </summary>
    public StatefulAbilityConfiguration GetNpcActiveAbilityConfig(string unitId, UnitLevel level) =>
        GetNpcAbilityConfig(GetNpcActiveAbility(unitId, level).Id ?? "", unitId, level);
    public StatefulAbilityConfiguration GetNpcPassiveAbilityConfig(string unitId, UnitLevel level) =>
        GetNpcAbilityConfig(GetNpcPassiveAbility(unitId, level).Id ?? "", unitId, level);

    /// <summary>
    /// Traits come from the unit's properties and the ability multiplier from the level's row, so
    /// both must be found; otherwise the power is 0.
    /// </summary>
    public int GetPowerForNpcUnit(string unitId, UnitLevel unitLevel)
    {
        if (GetTieredUnitConfig(unitId) is not { } config || GetPropertiesForUnit(unitId) is not { } properties) return 0;
        return _powerFormula.Calculate(new(
            GetNpcActiveAbilities(unitId, unitLevel), GetNpcPassiveAbilities(unitId, unitLevel), GetNpcStats(unitId, unitLevel), properties.Traits,
            GetAbilityPowerMultiplierForProgressionIndex(config.GetStatsForLevel(unitLevel).ProgressionIndex, unitId), config.powerMultiplier));
    }

    public List<Loot> GetNpcLoot(string unitId, UnitLevel level)
    {
        if (GetTieredUnitConfig(unitId)?.loot is not { Count: > 0 } loot) return [];
        // Level 1 uses entry 0, and levels outside the list use the nearest entry. With 3 entries,
        // level 5 gives index 2 and level 0 gives index 0. A null entry means no loot.
        return loot[Math.Clamp((int)level - 1, 0, loot.Count - 1)]?.ConvertAll(table => new Loot(LootSource.UnitLoot, table)) ?? [];
    }

    public List<PossibleReward> GetNpcLootAsRewards(string unitId, UnitLevel level) =>
        GetNpcLoot(unitId, level).ConvertAll(loot => _lootProgression.CalculatePossibleReward(loot.Table, loot.Source, null, null));

    // Models

    public IUnitModel GetUnitOfAnyKind(string unitId, bool stripLevel = true)
    {
        if (IsSummon(unitId)) return GetSummonUnit(unitId);
        // Stripping affects only this lookup. GetNpcUnit still gets the full id, because it reads
        // the level and affinity from it.
        string id = stripLevel ? UnitNamingConventions.GetUnitIdWithoutLevel(unitId) : unitId;
        bool isNpc = UnitConfigUtil.GetTieredUnitConfig(_unitsConfig, _guildBossProgression.GetGuildBossUnitsConfig, id) != null;
        return isNpc ? GetNpcUnit(unitId) : GetUnit(unitId);
    }

    public IUnitModel GetSummonUnit(string unitId) => new SummonUnitModel(unitId, this);
    public List<IUnitModel> GetSummonUnits() => [.. _unitsConfig.summons.Keys.Select(GetSummonUnit)];
    public IUnitModel GetNpcUnit(string unitId) => GetNpcUnit(
        UnitNamingConventions.GetUnitIdWithoutLevel(unitId), UnitNamingConventions.GetLevelFromUnitId(unitId), UnitNamingConventions.GetAffinityFromUnitId(unitId));
    public IUnitModel GetNpcUnit(string unitId, UnitLevel unitLevel, UnitAffinity? affinity = null) => new TieredUnitModel(unitId, unitLevel, affinity, this);
    public List<IUnitModel> GetNpcUnits(List<string> npcIds) => npcIds.ConvertAll(GetNpcUnit);
    public List<IUnitModel> GetAllNpcsAtMaxLevel() => GetAllNpcsAtLevel(int.MaxValue);
    /// <summary>
    /// Each NPC is capped at its own number of rows: at level 10, one with 6 rows is created at
    /// level 6. GetAllNpcsAtMaxLevel relies on this by passing int.MaxValue.
    /// </summary>
    public List<IUnitModel> GetAllNpcsAtLevel(int level) =>
        [.. _unitsConfig.npc.Select(npc => GetNpcUnit(npc.Key, (UnitLevel)Math.Min(level, npc.Value.stats.Count)))];

    // Summoned units

    public UnitStats GetSummonStats(string unitId)
    {
        UnitStats stats = default;
        // The id must be a key of summons, which IsSummon can tell beforehand.
        stats.Init(_unitsConfig.summons[unitId], _damageProfilesDtoConfig);
        return stats;
    }

    public (UnitStats Stats, string UnitId)? GetSummonStats(int summonIndex, StatefulAbilityConfiguration abilityConfig)
    {
        // An ability can name two summons. For the first, unitToSpawn is preferred and unitId is
        // used when it is absent; an index other than 0 or 1 gives null.
        AbilityConstantType? source = summonIndex switch
        {
            0 when abilityConfig.TryGetStringConstant(AbilityConstantType.unitToSpawn, out _) => AbilityConstantType.unitToSpawn,
            0 => AbilityConstantType.unitId,
            1 => AbilityConstantType.unitId_2,
            _ => null,
        };
        return source is { } constant ? GetSummonStats(constant, abilityConfig) : null;
    }

    public (UnitStats Stats, string UnitId)? GetSummonStats(AbilityConstantType unitIdSource, StatefulAbilityConfiguration abilityConfig)
    {
        if (!abilityConfig.TryGetStringConstant(unitIdSource, out string? unitId) || GetConfigFromAnyKind(unitId) is not { } config) return null;
        UnitStats stats = default;
        stats.Init(config, _damageProfilesDtoConfig);
        // The constant that named the unit also selects the variables: unitId and unitToSpawn use
        // the plain ones, another source uses those ending in _2.
        bool isFirst = unitIdSource is AbilityConstantType.unitId or AbilityConstantType.unitToSpawn;
        // These reads must follow Init, so that the ability's values replace those of the config.
        Read(ref stats.Health, AbilityVariableType.summonHp, AbilityVariableType.summonHp_2);
        Read(ref stats.FixedArmor, AbilityVariableType.summonArmor, AbilityVariableType.summonArmor_2);
        Read(ref stats.Damage, AbilityVariableType.summonDmg, AbilityVariableType.summonDmg_2);
        Read(ref stats.CritChance, AbilityVariableType.summonCritChance, AbilityVariableType.summonCritChance_2);
        Read(ref stats.CritDamage, AbilityVariableType.summonCritDmg, AbilityVariableType.summonCritDmg_2);
        Read(ref stats.BlockChance, AbilityVariableType.summonBlockChance, AbilityVariableType.summonBlockChance_2);
        Read(ref stats.BlockDamage, AbilityVariableType.summonBlockDmg, AbilityVariableType.summonBlockDmg_2);
        return (stats, unitId);

        void Read(ref int stat, AbilityVariableType first, AbilityVariableType second)
        {
            // Zero means that the ability sets nothing. A summonHp of 250 replaces a configured
            // health of 100, while 0 leaves it at 100.
            int value = abilityConfig.GetVariableForLevel(isFirst ? first : second, fallbackToDefault: true);
            if (value != 0) stat = value;
        }
    }

    private TieredUnitStatConfigDto? GetNpcRow(string unitId, UnitLevel level) => GetTieredUnitConfig(unitId)?.GetStatsForLevel(level);

    private List<UnitAbility> CreateNpcAbilities(List<string>? abilities, string unitId, UnitLevel level, bool isActive)
    {
        // The abilities share the unit's level, so it is looked up once and not again for each.
        Level abilityLevel = GetNpcLevel(unitId, level);
        return abilities?.ConvertAll(ability => CreateNpcAbility(ability, abilityLevel, isActive)) ?? [];
    }

    private static UnitAbility CreateNpcAbility(string? id, Level level, bool isActive)
    {
        // A missing id locks the ability whatever the level is. The level is then replaced too, so
        // that Level and IsLocked agree.
        bool isLocked = string.IsNullOrEmpty(id) || level.IsLocked;
        return new() { Id = id, Level = isLocked ? Level.CreateLocked() : level, IsActive = isActive, IsLocked = isLocked };
    }
}
