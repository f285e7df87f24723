/*
 * Grants two effects at the start and leaves their removal to two triggered abilities, one for
 * each effect. The effect types are the sole link between the three classes, so a type changed in
 * the grant must be changed in its remover too.
 */
namespace KalnBattle;

// Gives extra movement until the owner has dealt damage, and extra damage until the end of the first turn in which it attacks.

public sealed class RapidAssaultAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffect(DSL.Owner, EffectType.RapidAssault_Movement, StatType.Movement, amount: 1)
        + AddToOwner(EffectType.RapidAssault_ExtraDamage);
}

public sealed class RapidAssault_RemoveMovementEffectAbility : BaseTriggeredAbility
{
    /// <summary>
    /// An attack that deals no damage in total leaves the extra movement in place.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.Attack) & DSL.OwnerIsCaster & DSL.AmountIsGreaterThanZero(DSL.TotalDamage);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RemoveEffect(DSL.Owner, EffectType.RapidAssault_Movement);
}

public sealed class RapidAssault_RemoveExtraDamageEffectAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The condition does not ask whose turn ends, so attacks made outside the owner's own turn
    /// count as well. The effect check keeps the ability from triggering again once the bonus is
    /// gone.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnEnd) & DSL.AmountIsGreaterThanZero(DSL.UnitsAttackedThisTurn(DSL.Owner))
        & DSL.HasEffect(DSL.Owner, EffectType.RapidAssault_ExtraDamage);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RemoveEffect(DSL.Owner, EffectType.RapidAssault_ExtraDamage);
}
