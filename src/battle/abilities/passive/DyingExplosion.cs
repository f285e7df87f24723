namespace KalnBattle;

/// <summary>The owner takes all around it along when it dies: some at once, the others by damage.</summary>
public abstract class DyingExplosion : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() => DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: true) & DSL.OwnerIsTarget;

    // One explosion may kill a neighbour of the next.
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Foreach(
        DSL.AdjacentUnits(DSL.Owner, unique: true),
        unit => DSL.If(DSL.IsAlive(unit), DSL.If(IsKilledOutright(unit), DSL.Kill(DSL.Owner, unit), Damage(unit))));

    protected abstract AbilityTrigger IsKilledOutright(TargetsSelector unit);
    protected abstract AbilityBehaviour Damage(TargetsSelector unit);
}
