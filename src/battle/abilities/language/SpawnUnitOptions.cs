namespace KalnBattle;

/// <summary>Sets a part of a stat to an amount that is calculated when the unit is spawned.</summary>
/// <param name="Entity">The source of the change; null for none.</param>
public readonly record struct StatModifierFormula(Stat Stat, IAmountFormula Formula, ITargetsSelector? Entity = null)
{
    public StatModifierFormula(StatType statType, StatPart statPart, IAmountFormula formula, ITargetsSelector? entity = null)
        : this(new Stat(statType, statPart), formula, entity) { }
}

/// <summary>The properties of a spawned unit that differ from its configuration, and the behaviours that run on it at once.</summary>
public struct SpawnUnitOptions
{
    /// <summary>Runs as soon as the unit is on the board, before other abilities react to it.</summary>
    public IAbilityBehaviour? BehaviourBeforeTriggers;

    /// <summary>Runs when all units are on the board, with the unit as the active target.</summary>
    public IAbilityBehaviour? Behaviour;

    public List<StatModifier>? OverrideStats;
    public List<StatModifierFormula>? OverrideStatsFormulas;
    public IAmountFormula? OverriderAbilitiesLevel;
    public IAmountFormula? OverrideAbilitiesVariableMultiplierPercentage;
    public UnitOverrideType? OverrideType;
    public bool EndUnitsTurn;
    public string? QuestId;
    public int Level;

    /// <summary>Whether one unit covers all the tiles. Otherwise each tile gets its own unit.</summary>
    public bool IsMultiTileUnit;

    public bool TransformToCurrentRarity;

    private static readonly (AbilityVariableType Summon, AbilityVariableType Spawn, StatType Stat)[] _configuredStats =
    [
        (AbilityVariableType.summonHp, AbilityVariableType.spawnHp, StatType.Health),
        (AbilityVariableType.summonDmg, AbilityVariableType.spawnDmg, StatType.Attack),
        (AbilityVariableType.summonArmor, AbilityVariableType.spawnArmor, StatType.FixedArmor),
        (AbilityVariableType.summonBlockChance, AbilityVariableType.spawnBlockChance, StatType.BlockChance),
        (AbilityVariableType.summonBlockDmg, AbilityVariableType.spawnBlockDmg, StatType.BlockDamage),
        (AbilityVariableType.summonCritChance, AbilityVariableType.spawnCritChance, StatType.CriticalChance),
        (AbilityVariableType.summonCritDmg, AbilityVariableType.spawnCritDmg, StatType.CriticalDamage),
    ];

    public static SpawnUnitOptions CreateSpawnOptions(
        AbilityState abilityState, IAmountFormula? abilitiesLevel, IAmountFormula? variableMultiplierPercentage, UnitOverrideType? overrideType = null) => new()
    {
        OverrideStats = [],
        OverriderAbilitiesLevel = abilitiesLevel,
        OverrideAbilitiesVariableMultiplierPercentage = variableMultiplierPercentage,
        OverrideType = overrideType,
        Level = abilityState.Level.GetValue(),
    };

    /// <summary>The stats from the ability's "summon..." variables at its level.</summary>
    public static SpawnUnitOptions WithStatsFromConfig(
        AbilityConfiguration config, AbilityState abilityState, IAmountFormula? abilitiesLevel = null, IAmountFormula? variableMultiplierPercentage = null) =>
        WithStatsFromConfig(config, abilityState, 1, abilitiesLevel, variableMultiplierPercentage);

    /// <summary>As <see cref="WithStatsFromConfig(AbilityConfiguration, AbilityState, IAmountFormula, IAmountFormula)"/>, for the second kind of unit.</summary>
    public static SpawnUnitOptions WithStatsFromConfig2(
        AbilityConfiguration config, AbilityState abilityState, IAmountFormula? abilitiesLevel = null, IAmountFormula? variableMultiplierPercentage = null) =>
        WithStatsFromConfig(config, abilityState, 2, abilitiesLevel, variableMultiplierPercentage);

    /// <summary>As <see cref="WithStatsFromConfig(AbilityConfiguration, AbilityState, IAmountFormula, IAmountFormula)"/>, for the third kind of unit.</summary>
    public static SpawnUnitOptions WithStatsFromConfig3(
        AbilityConfiguration config, AbilityState abilityState, IAmountFormula? abilitiesLevel = null, IAmountFormula? variableMultiplierPercentage = null) =>
        WithStatsFromConfig(config, abilityState, 3, abilitiesLevel, variableMultiplierPercentage);

    public static SpawnUnitOptions WithStatsFromConfig(
        AbilityConfiguration config, AbilityState abilityState, int ordinal, IAmountFormula? abilitiesLevel = null,
        IAmountFormula? variableMultiplierPercentage = null)
    {
        var options = CreateSpawnOptions(abilityState, abilitiesLevel, variableMultiplierPercentage);
        foreach (var (summon, _, stat) in _configuredStats) options.SetStatFromConfig(config, abilityState, summon, ordinal, stat);
        return options;
    }

    /// <summary>The stats from the ability's "spawn..." variables at its level.</summary>
    public static SpawnUnitOptions WithStatsFromConfigSpawn(
        AbilityConfiguration config, AbilityState abilityState, int ordinal, IAmountFormula? abilitiesLevel = null,
        IAmountFormula? variableMultiplierPercentage = null, UnitOverrideType? overrideType = null)
    {
        var options = CreateSpawnOptions(abilityState, abilitiesLevel, variableMultiplierPercentage, overrideType);
        foreach (var (_, spawn, stat) in _configuredStats) options.SetStatFromConfig(config, abilityState, spawn, ordinal, stat);
        return options;
    }

    public readonly void SetStatFromConfig(
        AbilityConfiguration config, AbilityState abilityState, AbilityVariableType baseVariableType, int variableOrdinal, StatType statType)
    {
        if (config.TryGetVariableForLevel(config.GetDynamicVariableType(baseVariableType, variableOrdinal), abilityState, out var value))
            OverrideStats!.Add(new(statType, StatPart.Initial, value));
    }
}
