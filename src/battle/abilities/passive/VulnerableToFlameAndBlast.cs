/*
 * Adds direct damage when an attack on the owner carries flame or blast, while a second ability
 * puts a damage reduction effect on the owner.
 */
namespace KalnBattle;

public sealed class VulnerableToFlameAndBlast_ExtraDamageAbility : BaseTriggeredAbility
{
    /// <summary>
    /// One of the two profiles is enough; the attack may contain others as well.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.Attack) & DSL.AreEqual(DSL.Units(DSL.Target, unique: true), DSL.Owner)
        & (DSL.CurrentAttackDamageProfilesContain(DamageProfileType.Flame) | DSL.CurrentAttackDamageProfilesContain(DamageProfileType.Blast));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.DirectDamage(DSL.Caster, DSL.Owner, Variable(Var.hp, abilityState), AbilityType);
}

public sealed class VulnerableToFlameAndBlast_DamageReductionAbility() : OwnerEffect(EffectType.VulnerableToFlameAndBlast_DmgReduction);
