using KalnCore;
using Newtonsoft.Json;

namespace KalnBattle;

/// <summary>Scratch data of the ability that uses the state.</summary>
public record struct TempData
{
    public int Counter;
}

/// <summary>Selects an ability's values: by its level, scaled by a percentage.</summary>
public record struct AbilityState
{
    public AbilityState(Level level, int variableMultiplierPercentage = 100) => (Level, VariableMultiplierPercentage) = (level, variableMultiplierPercentage);

    public AbilityState(int level, int variableMultiplierPercentage = 100) : this(new Level(level), variableMultiplierPercentage) { }

    public Level Level;
    public int VariableMultiplierPercentage;
    [JsonIgnore] public TempData TempData;
}

/// <summary>An ability of an entity, with the level and scale at which its values are read.</summary>
public record struct AbilityStateReference
{
    public AbilityStateReference(EntityId owner, AbilityType ability) => (Owner, Ability) = (owner, ability);

    public AbilityStateReference(int level) => (Ability, AbilityState) = (ActiveAbilityType.None, new AbilityState(level));

    public EntityId Owner;
    public AbilityType Ability;
    public AbilityState? AbilityState;
}

/// <summary>The ability or effect that is being executed, the one that triggered it, and the one it belongs to.</summary>
public class AbilityExecutionContext
{
    public AbilityOrEffect? Current;
    public AbilityOrEffect? Trigger;
    public AbilityOrEffect? Parent;
}
