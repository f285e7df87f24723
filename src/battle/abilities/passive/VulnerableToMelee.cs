/*
 * Adds direct damage to melee attacks on the owner, while a second ability puts a damage reduction
 * effect on the owner.
 */
namespace KalnBattle;

public sealed class VulnerableToMelee_ExtraDamageAbility : BaseTriggeredAbility
{
    /// <summary>
    /// A melee attack with a total damage of 0 does not trigger it.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.Attack) & DSL.OwnerIsTarget & DSL.IsMeleeAttack() & DSL.AmountIsGreaterThanZero(DSL.TotalDamage);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.DirectDamage(DSL.Caster, DSL.Owner, Variable(Var.hp, abilityState), AbilityType);
}

public sealed class VulnerableToMelee_DamageReductionAbility() : OwnerEffect(EffectType.VulnerableToMelee_DmgReduction);
