/*
 * Answers an active ability, or the one triggered ability named in the trigger, with ability
 * damage when its user is an enemy thessik within range of the owner.
 */
namespace KalnBattle;

/// <summary>Damages enemy thessiks that use abilities near the owner.</summary>
public sealed class SoulHungerAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.On(EventTriggerType.UnitActiveAbility)
            | (DSL.On(EventTriggerType.UnitTriggeredAbility) & DSL.TriggeringAbilityIs(TriggeredAbilityType.ThessikExtraAttack)))
        & DSL.HasTrait(DSL.Caster, UnitTrait.Thessik) & DSL.AreEnemies(DSL.Owner, DSL.Caster)
        & DSL.IsInRange(DSL.Caster, DSL.Owner, Constant(Const.range));

    /// <summary>
    /// The damage goes to the actor of the event, not to whatever that unit was aiming at.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAbilityDamage(DSL.Caster, DSL.Actor, MinMaxDamage(abilityState), GetDamageProfile(), GetHits(), AbilityType);
}
