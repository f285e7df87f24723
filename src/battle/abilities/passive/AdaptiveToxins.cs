/*
 * Listens for the owner's finished melee attacks of the direct-target kind and puts a FixedArmor
 * modifier on the target, negating the armorReduction variable so that a positive setting takes
 * armour away.
 */
namespace KalnBattle;

/// <summary>The owner's melee attacks lower the target's armour permanently.</summary>
public sealed class AdaptiveToxinsAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitAbility) & DSL.OwnerIsCaster & DSL.IsMeleeAttack()
        & DSL.TriggeringAbilityHasAttackType(AbilityAttackType.DirectTargetAttack);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AddStaticStatModifierEffect(
        DSL.Target, EffectType.AdaptiveToxins, StatType.FixedArmor, DSL.Negative(Variable(Var.armorReduction, abilityState)));
}
