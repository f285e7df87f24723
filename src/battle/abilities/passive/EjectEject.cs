/*
 * Lets a unit outlive its own destruction, in two steps. When the ability EjectEject is
 * initialised on a unit, the first class switches death prevention on for that unit. Later, just
 * before the owner would die, the second class changes the same unit in place, moves it away and
 * spawns a separate unit as the wreck.
 */
namespace KalnBattle;

/// <summary>Keeps the owner alive when its machine is destroyed.</summary>
public sealed class EjectEject_PreventDeath_Ability : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.SpecificAbilityInit, ownerNeedsToBeAlive: false) & DSL.OwnerIsActor & DSL.TriggeringAbilityIs(TriggeredAbilityType.EjectEject);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.PreventDeath(DSL.Owner, enable: true);
}

/// <summary>Moves the owner to a random tile, where it fights on without its machine. The wreck stays.</summary>
public sealed class EjectEjectAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() => DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // One random tile, either empty or holding only a steppable unit.
        var landing = DSL.PickRandomly(DSL.Walkable(DSL.EmptyOrHasSteppableUnit(DSL.AllTiles())), 1);
        var wreckHealth = Config.GetVariableForLevel(Var.objectHp, abilityState);
        // The owner is moved before the wreck is spawned, because the spawn accepts the target's
        // tiles only if they are empty or hold a steppable unit. Taking EjectEject off the owner
        // keeps this behaviour from running again at its next death.
        return DSL.AtomicGroup(
            GroupType.EjectEject,
            DSL.ChangeStat(DSL.Owner, new(StatType.Health, StatPart.Initial), ChangeStatMode.Set, Variable(Var.summonHp, abilityState))
            & DSL.RemoveTrait(DSL.Owner, UnitTrait.Mechanical, isTemporary: false)
            & DSL.RemoveTrait(DSL.Owner, UnitTrait.Hulking, isTemporary: false)
            & DSL.RemoveActiveAbility(DSL.Owner, ActiveAbilityType.RocketBarrage)
            & DSL.RemoveTriggeredAbility(DSL.Owner, TriggeredAbilityType.EjectEject)
            & DSL.AddActiveAbility(DSL.Owner, ActiveAbilityType.MechRepair, abilityState)
            & DSL.DisplaceUnit(DSL.Owner, DSL.Owner, landing, knockbackDamage: false)
            & DSL.Spawn(
                DSL.Owner, DSL.Walkable(DSL.EmptyOrHasSteppableUnit(DSL.TargetTiles)), Config.GetStringConstant(Const.unitToSpawn),
                new() { OverrideStats = [new(StatType.Health, StatPart.Initial, wreckHealth)] }));
    }
}
