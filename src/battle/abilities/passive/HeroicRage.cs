/*
 * Reacts to attack damage events that have the owner as target and come from melee, adding
 * HeroicRage_ExtraDmg without passing an amount here.
 */
namespace KalnBattle;

/// <summary>Each melee attack on the owner raises its damage.</summary>
public sealed class HeroicRageAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.AttackDamageAttack) & DSL.OwnerIsTarget & DSL.IsMeleeAttack();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.HeroicRage_ExtraDmg, AbilityStateReference, DSL.Owner);
}
