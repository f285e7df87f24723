namespace KalnBattle;

// Conditions about the state of one unit, tile or player. Without the entity that they are about they do not hold.

/// <summary>Holds for a living owner, and for one that is no unit.</summary>
public sealed class OwnerIsAliveAbilityTrigger(IMatchState state) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => !entities.Owner.IsUnit() || entities.Owner.IsAlive(state);
}

public sealed class IsOwnerEmptyTrigger : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => entities.Owner.IsTile() && entities.Owner.IsEmpty();
}

/// <param name="contains">Whether the unit must have the flag or must not.</param>
public sealed class HasFlagAbilityTrigger(ITargetsSelector unit, UnitFlag flag, bool contains) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        unit.SelectUnit(entities, UnitSelectionType.Any) is { } selected && selected.HasFlag(flag) == contains;
}

public sealed class HasTraitTrigger(ITargetsSelector unitSelector, UnitTrait trait) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => Evaluate(entities);

    public bool Evaluate(in AbilityEntities entities) => unitSelector.SelectUnit(entities, UnitSelectionType.Any).HasTrait(trait);
}
