/*
 * Adds two stat modifiers that last one turn, when a trigger shared with ZudedoRuDavaAbility
 * fires. That trigger is built from the movement effect's type, so the type passed there and the
 * one added here must stay the same.
 */
namespace KalnBattle;

/// <summary>Gives the owner extra movement and range for a turn.</summary>
public sealed class RealityUnboundAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => ZudedoRuDavaAbility.GetTrigger(DSL, EffectType.RealityUnbound_Movement);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffect(DSL.Owner, EffectType.RealityUnbound_Movement, StatType.Movement, Constant(Const.extraMovement), turns: 1)
        + DSL.AddStaticStatModifierEffect(DSL.Owner, EffectType.RealityUnbound_Range, StatType.ExtraRange, Constant(Const.extraRange), turns: 1);
}
