namespace KalnBattle;

public sealed class DirectAbilityStateSelector(AbilityStateReference reference) : IAbilityStateSelector
{
    public AbilityStateReference? Select(in AbilityEntities entities) => reference;
}

/// <summary>The state in which an entity has the ability when the selector is called.</summary>
public sealed class SimpleAbilityStateSelector(ITargetsSelector owner, AbilityType abilityType) : IAbilityStateSelector
{
    public AbilityStateReference? Select(in AbilityEntities entities) =>
        owner.SelectFirst(entities) is { } entity ? new AbilityStateReference(entity.Id, abilityType) : null;
}

/// <summary>A new state with a computed level, at least 1.</summary>
public sealed class AbilityStateFromLevelSelector(IAmountFormula abilityLevel) : IAbilityStateSelector
{
    public AbilityStateReference? Select(in AbilityEntities entities) => new AbilityStateReference(Math.Max(1, abilityLevel.Calculate(entities)));
}
