namespace KalnBattle;

/// <summary>Base of all conditions. <c>&amp;</c>, <c>|</c> and <c>!</c> combine them; the right side is evaluated only if needed.</summary>
public abstract class AbilityTrigger : IAbilityTrigger
{
    public abstract bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType);

    public static AbilityTrigger operator &(AbilityTrigger left, AbilityTrigger right) => new MultipleAbilityTrigger(left, right);
    public static AbilityTrigger operator |(AbilityTrigger left, AbilityTrigger right) => new OrAbilityTrigger(left, right);
    public static AbilityTrigger operator !(AbilityTrigger trigger) => new NegatedAbilityTrigger(trigger);
}

public sealed class MultipleAbilityTrigger(IAbilityTrigger leftTrigger, IAbilityTrigger rightTrigger) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        leftTrigger.ShouldTrigger(entities, triggerType) && rightTrigger.ShouldTrigger(entities, triggerType);
}

public sealed class OrAbilityTrigger(IAbilityTrigger leftTrigger, IAbilityTrigger rightTrigger) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        leftTrigger.ShouldTrigger(entities, triggerType) || rightTrigger.ShouldTrigger(entities, triggerType);
}

public sealed class NegatedAbilityTrigger(IAbilityTrigger trigger) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => !trigger.ShouldTrigger(entities, triggerType);
}

/// <summary>Whether the event is of this type.</summary>
public sealed class EventAbilityTrigger(EventTriggerType triggerType) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType eventType) => eventType == triggerType;
}

public sealed class TrueAbilityTrigger : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => true;
}

/// <summary>Base of random conditions. They draw numbers only where the battle allows it, and must decide without a draw elsewhere.</summary>
public abstract class ANonDeterministicAbilityTrigger(IMatchState state, IPseudoRNG random) : AbilityTrigger
{
    protected readonly IMatchState _state = state;
    protected readonly IPseudoRNG _random = random;

    protected bool CanUseRandom() => _state.IsRandomAllowed;
}
