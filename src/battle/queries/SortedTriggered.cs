namespace KalnBattle;

/// <summary>Something that may react to an event, sorted by urgency.</summary>
public abstract class SortedTriggered : IComparable<SortedTriggered>
{
    public abstract int Priority { get; }

    public int CompareTo(SortedTriggered? other) => other == null ? 1 : Priority.CompareTo(other.Priority);
}

public sealed class SortedTriggeredAbility(IEntity entity, TriggeredAbilityType abilityType, ITriggeredAbility ability) : SortedTriggered
{
    public IEntity Entity { get; } = entity;
    public TriggeredAbilityType AbilityType { get; } = abilityType;
    public ITriggeredAbility Ability { get; } = ability;
    public override int Priority => (int)Ability.Priority;

    public override string ToString() => AbilityType.ToString();
}

public sealed class SortedEffect(IEntity effect, EffectComponent effectComponent, IEffect effectAction) : SortedTriggered
{
    public IEntity Effect { get; } = effect;
    public EffectComponent EffectComponent { get; } = effectComponent;
    public IEffect EffectAction { get; } = effectAction;
    public override int Priority => EffectAction.Priority;

    public override string ToString() => EffectComponent.EffectType.ToString();
}
