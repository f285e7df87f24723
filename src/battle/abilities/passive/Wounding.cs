namespace KalnBattle;

/// <summary>Base of attacks that give an effect to their target, except to mechanical units and objects.</summary>
public abstract class WoundingAbility(EventTriggerType trigger, EffectType effect) : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(trigger) & DSL.OwnerIsActor & !DSL.IsMechanical(DSL.Target) & !DSL.HasTrait(DSL.Target, UnitTrait.Object);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(effect, AbilityStateReference, DSL.Target);
}
