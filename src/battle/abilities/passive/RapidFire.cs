/*
 * Resets the owner's turn after a normal attack, without giving its movement back. The trigger
 * needs both the Moved flag and the blocking effect to be absent, and the behaviour sets both, so
 * the extra attack cannot earn another one.
 */
namespace KalnBattle;

/// <summary>An owner that attacks without having moved may attack once more.</summary>
public sealed class RapidFireAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitPostAbility) & DSL.IsNormalAttack() & DSL.OwnerIsActor & DSL.DoesNotHaveFlag(DSL.Caster, UnitFlag.Moved)
        & !DSL.HasEffect(DSL.Caster, EffectType.RapidFire_BlockAbilities);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.ResetTurn(DSL.Owner, resetMovement: false)
        & DSL.AddEffect(EffectType.RapidFire_BlockAbilities, AbilityStateReference, DSL.Owner, turns: 1)
        & DSL.AddFlag(DSL.Caster, UnitFlag.Moved);
}
