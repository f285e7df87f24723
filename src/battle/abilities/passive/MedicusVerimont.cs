/*
 * The first damaging hit of a series on an adjacent friend brings the heal, so a series of five
 * damaging hits heals once; the owner's own wounds don't count.
 */
namespace KalnBattle;

/// <summary>Heals adjacent friends when they take damage.</summary>
public sealed class MedicusVerimontAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.DamageTaken) & DSL.IsFirstDamagingHitInSeries() & DSL.AreFriends(DSL.Owner, DSL.Target)
        & DSL.IsAdjacent(DSL.Owner, DSL.Target) & !DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Heal(DSL.Owner, DSL.Target, Variable(Var.hpToHeal, abilityState), new() { Scope = HealScope.UnitMember, RemoveEffects = false });
}
