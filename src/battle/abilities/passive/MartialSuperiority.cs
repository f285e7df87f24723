/*
 * Reacts to the event before an ability is carried out, and hits the acting unit with the owner's
 * attack damage.
 */
namespace KalnBattle;

/// <summary>The owner strikes before an enemy's melee attack on it.</summary>
public sealed class MartialSuperiorityAbility : BaseTriggeredAbility
{
    public override bool AllowInAtomicMode => true;
    public override ITargetsSelector GetInitialTarget() => DSL.Actor;

    /// <summary>
    /// The ParentAbility condition leaves out attacks that come from another direct attack, so
    /// strikes don't answer each other in a chain.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreUnitAbility) & !DSL.IsOwnersTurn() & DSL.IsDirectTargetAttack(DSL.CurrentAbility)
        & !DSL.IsDirectTargetAttack(DSL.ParentAbility) & DSL.OwnerOrOwnerTileIsTarget & DSL.IsMeleeAttack() & DSL.IsMeleePosition();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Owner, DSL.Actor, MinMaxDamage(abilityState), GetDamageProfile(), GetHits(), AbilityType);
}
