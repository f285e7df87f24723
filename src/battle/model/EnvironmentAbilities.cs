using KalnCore;

namespace KalnBattle;

/// <summary>A triggered ability that belongs to no unit: a modifier of the battlefield, a power-up or a buff.</summary>
public class EnvironmentAbilityConfiguration
{
    public TriggeredAbilityConfigId ConfigId;
    public Level Level = new(1);
    /// <summary>The player who owns the ability; null when it belongs to nobody.</summary>
    public PlayerId? PlayerId;

    [Newtonsoft.Json.JsonIgnore] public TriggeredAbilityType Type => ConfigId.AbilityType;
}

public class EnhancementTargetConfiguration
{
    public UnitConfigId Target;
    /// <summary>How many times the enhancement applies.</summary>
    public int Stack;
}

public class EnhancementsEnvironmentAbilityConfiguration : EnvironmentAbilityConfiguration
{
    public List<EnhancementTargetConfiguration> Targets = [];
    public int Stack;
}

/// <summary>Collects environment abilities before there is a battle configuration.</summary>
public class EnvironmentAbilities
{
    public List<EnvironmentAbilityConfiguration> Abilities = [];
    public List<EnhancementsEnvironmentAbilityConfiguration> EnhancementAbilities = [];
    public OrderedDictionary<TriggeredAbilityConfigId, AbilityConfiguration> AbilitiesConfigurations = [];

    /// <summary>The units that the abilities may bring into the battle; null when no ability names any.</summary>
    public List<string>? GetExtraEnemyUnits()
    {
        List<string> units = [];
        AddExtraEnemyUnits(units);
        return units.Count > 0 ? units : null;
    }

    public void AddExtraEnemyUnits(List<string> list)
    {
        foreach (AbilityConfiguration configuration in AbilitiesConfigurations.Values)
            if (configuration.TryGetStringArrayConstant(AbilityConstantType.unitId, out var units)) list.AddRange(units);
    }
}
