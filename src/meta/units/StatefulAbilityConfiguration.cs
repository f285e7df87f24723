/*
 * Pairs an ability's configuration with one concrete state, so that variables can be read without
 * passing the state each time, and builds such configurations from the config DTOs. The
 * ToAbilityConfiguration overloads create an empty configuration and hand it to Fill, which has
 * the names in the DTO translated to enum keys. CopyWithLevel derives the same ability at another
 * level, with loot of its own.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>The configuration of an ability at a certain level and rarity, with the loot that the ability can give.</summary>
public class StatefulAbilityConfiguration : AbilityConfiguration
{
    public AbilityState AbilityState;
    /// <summary>
    /// The constructors turn null into an empty list, but CopyWithLevel stores its argument as it
    /// is, so readers must still expect null.
    /// </summary>
    public List<PossibleReward>? PossibleLoot;

    /// <summary>
    /// Copies the list, not the rewards in it, so adding loot to the copy does not change the
    /// source.
    /// </summary>
    public StatefulAbilityConfiguration(StatefulAbilityConfiguration baseConfig) : this(baseConfig.AbilityState, baseConfig, [.. baseConfig.PossibleLoot ?? []]) { }

    public StatefulAbilityConfiguration(AbilityState abilityState, AbilityConfiguration baseConfig, List<PossibleReward>? possibleLoot = null) : base(baseConfig) =>
        (AbilityState, PossibleLoot) = (abilityState, possibleLoot ?? []);

    public StatefulAbilityConfiguration(AbilityState abilityState, List<PossibleReward>? possibleLoot = null) =>
        (AbilityState, PossibleLoot) = (abilityState, possibleLoot ?? []);

    public OrderedDictionary<AbilityVariableType, List<int>?> GetAllVariablesForLevel() => GetAllVariablesForLevel(AbilityState);
    public int GetVariableForLevel(AbilityVariableType variableType, bool fallbackToDefault = false) =>
        GetVariableForLevel(variableType, AbilityState, fallbackToDefault);

    public void SetAbilityLevel(Level level) => AbilityState.Level = level;

    public StatefulAbilityConfiguration CopyWithLevel(Level level, List<PossibleReward>? possibleLoot)
    {
        // The initializer runs after the copy constructor, so the given loot replaces the copied
        // loot.
        StatefulAbilityConfiguration copy = new(this) { PossibleLoot = possibleLoot };
        copy.SetAbilityLevel(level);
        return copy;
    }
}

public static class AbilityConfigDtoExtensions
{
    public static AbilityConfiguration ToAbilityConfiguration(this AbilityConfigDto abilityConfig) => Fill(new AbilityConfiguration(), abilityConfig);

    public static StatefulAbilityConfiguration ToAbilityConfiguration(
        this AbilityConfigDto abilityConfig, AbilityState abilityState, List<PossibleReward>? possibleRewards = null) =>
        Fill(new StatefulAbilityConfiguration(abilityState, possibleRewards), abilityConfig);

    /// <summary>Leaves out variables and constants that the game does not know.</summary>
    public static void FillAbilityConfiguration(this AbilityConfiguration abilityConfiguration, AbilityConfigDto abilityConfig)
    {
        // Fresh collections make a second call replace the earlier content instead of adding to
        // it.
        abilityConfiguration.Variables = [];
        abilityConfiguration.Constants = [];
        abilityConfiguration.VariablesAffectedByUnitRarityMultiplier = [];
        foreach (var (name, levels) in abilityConfig.variables ?? [])
        {
            // TryParse is case-sensitive here, so a name must be spelled exactly like the enum
            // member.
            if (!Enum.TryParse(name, out AbilityVariableType variable)) continue;
            abilityConfiguration.Variables[variable] = levels;
            // The bonus list holds the same raw names as the variables, so the lookup uses name
            // and not the parsed value.
            if (abilityConfig.variablesAffectedByRarityBonus?.Contains(name) == true) abilityConfiguration.VariablesAffectedByUnitRarityMultiplier.Add(variable);
        }
        foreach (var (name, value) in abilityConfig.constants ?? [])
        {
            if (Enum.TryParse(name, out AbilityConstantType constant)) abilityConfiguration.Constants[constant] = value;
        }
        abilityConfiguration.AttackRangeType = abilityConfig.attackRangeType ?? AttackRangeType.None;
    }

    /// <summary>
    /// Returns the type it was given, so one fill step serves both overloads without a cast.
    /// </summary>
    private static T Fill<T>(T configuration, AbilityConfigDto abilityConfig) where T : AbilityConfiguration
    {
        configuration.FillAbilityConfiguration(abilityConfig);
        return configuration;
    }
}
