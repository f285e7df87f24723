namespace KalnBattle;

/// <summary>Base of explosions at the owner's death. Some adjacent units are killed at once, the others are damaged.</summary>
public abstract class DyingExplosion : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() => DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: true) & DSL.OwnerIsTarget;

    // Each unit is checked before its turn comes, because an earlier explosion may have killed it.
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Foreach(
        DSL.AdjacentUnits(DSL.Owner, unique: true),
        unit => DSL.If(DSL.IsAlive(unit), DSL.If(IsKilledOutright(unit), DSL.Kill(DSL.Owner, unit), Damage(unit))));

    protected abstract AbilityTrigger IsKilledOutright(TargetsSelector unit);
    protected abstract AbilityBehaviour Damage(TargetsSelector unit);
}
