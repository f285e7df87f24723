namespace KalnBattle;

/// <summary>An ability or effect that may react to an event, with its priority. Every event goes through all of them, so values that never change are stored here.</summary>
public abstract class SortedTriggered(int priority, ITriggerable triggerable) : IComparable<SortedTriggered>
{
    public int Priority { get; } = priority;

    /// <inheritdoc cref="ITriggerable.AllowInAtomicMode"/>
    public bool AllowInAtomicMode { get; } = triggerable.AllowInAtomicMode;

    public int CompareTo(SortedTriggered? other) => other == null ? 1 : Priority.CompareTo(other.Priority);
}

public sealed class SortedTriggeredAbility(IEntity entity, TriggeredAbilityType abilityType, ITriggeredAbility ability)
    : SortedTriggered((int)ability.Priority, ability)
{
    public IEntity Entity { get; } = entity;
    public TriggeredAbilityType AbilityType { get; } = abilityType;
    public ITriggeredAbility Ability { get; } = ability;

    /// <inheritdoc cref="ITriggeredAbility.AllowForDeadOwner"/>
    public bool AllowForDeadOwner { get; } = ability.AllowForDeadOwner;

    public override string ToString() => AbilityType.ToString();
}

public sealed class SortedEffect(IEntity effect, EffectComponent effectComponent, IEffect effectAction) : SortedTriggered(effectAction.Priority, effectAction)
{
    public IEntity Effect { get; } = effect;
    public EffectComponent EffectComponent { get; } = effectComponent;
    public IEffect EffectAction { get; } = effectAction;

    public override string ToString() => EffectComponent.EffectType.ToString();
}
