namespace KalnBattle;

/// <summary>Damages all adjacent units, friends and enemies, when the owner takes damage or dies.</summary>
public sealed class ToadstoolSporesAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.On(EventTriggerType.PostDamageTaken) | DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false)) & DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAttackDamage(
        DSL.Owner, DSL.UnitsWithoutTrait(DSL.AdjacentUnits(DSL.Owner, unique: true), UnitTrait.Object), DmgDamage(abilityState), AbilityType);
}
