/*
 * Adds the Lumivex effect to the target of a ranged attack by the owner, for one turn more than a
 * full round takes.
 */
namespace KalnBattle;

/// <summary>Marks the targets of the owner's ranged attacks.</summary>
public sealed class StructuralAnalyserAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.AttackDamageAttack) & DSL.IsRangedAttack() & DSL.OwnerIsCaster;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AddEffect(
        EffectType.Lumivex, AbilityStateReference, DSL.Caster, DSL.Target, DSL.Sum(DSL.TurnsFromRounds(1), DSL.One));
}
