namespace KalnBattle;

// Conditions about abilities, attacks and effects.

public sealed class AbilitiesAreEqualTrigger(IAbilityTypeSelector x, IAbilityTypeSelector y) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        AbilityOrEffect? first = x.Select(entities), second = y.Select(entities);
        return first is { } a && second is { } b && a == b;
    }
}

/// <summary>Whether the owner has an ability, other than its regular attack, heal or repair, that is used up.</summary>
public sealed class HasActiveAbilityBeenUsedByOwnerAbilityTrigger : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        if (entities.Owner == null || !entities.Owner.TryGetComponent(out ActiveAbilityComponent? component)) return false;
        foreach (var ability in component.Abilities)
            if (StaticBattleRules.ActiveAbility.IsActiveAbility(ability.AbilityName) && !ability.CanStillBeUsed)
                return true;
        return false;
    }
}
