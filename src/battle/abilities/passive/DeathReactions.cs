/*
 * Apart from PriorityReclamationAbility, which just hands an effect type to its base class, the
 * abilities here pair a trigger with a behaviour. CreateTrigger names the battle event and the
 * roles that the owner, actor, caster and target must have in it; CreateBehaviour builds what then
 * happens. Amounts and unit ids come from the config (Const) or from the ability state (Var). The
 * classes keep no state and don't call each other, so each can be changed alone.
 */
namespace KalnBattle;

// What units do when somebody dies, or they do themselves.

/// <summary>Kills sharpen the owner's eye.</summary>
public sealed class AdrenalSurgeAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The owner must be the actor of the death, so kills by its friends don't count. Overkills do,
    /// destroyed steppables don't.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffectToOwner(EffectType.AdrenalSurge, StatType.CriticalChance, Variable(Var.extraCritChance, abilityState));
}

/// <summary>Something hatches from living victims of the owner.</summary>
public sealed class BarbedOvipositorAbility : BaseTriggeredAbility
{
    /// <summary>
    /// A death caused by ItsGonnaBlow is left out, as are friends, machines, objects and
    /// steppables.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitDeath) & DSL.OwnerIsActor & DSL.AreEnemies(DSL.Owner, DSL.Target) & !DSL.IsObjectOrSteppable(DSL.Target)
        & !DSL.HasTrait(DSL.Target, UnitTrait.Mechanical) & !DSL.TriggeringAbilityIs(TriggeredAbilityType.ItsGonnaBlow);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // The victim's own tiles come first: one is picked at random among those that can take a
        // unit. Only when there is none does Otherwise look for a free tile next to them.
        var place = DSL.PickRandomly(DSL.CanAddUnit(DSL.Tiles(DSL.Target)), 1).Otherwise(DSL.RandomAdjacentFreeTile(DSL.Tiles(DSL.Target), DSL.One));
        return DSL.Spawn(DSL.Owner, place, Config.GetStringConstant(Const.unitId), SummonOptions(abilityState));
    }
}

/// <summary>A shot that kills lets the owner use its ability again.</summary>
public sealed class Gloomdart_ResetAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Both attack conditions must hold: a normal attack or smite in melee kills without a reset,
    /// and so does a ranged kill with another ability.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PostUnitKill) & DSL.OwnerIsActor & DSL.AreEnemies(DSL.Owner, DSL.Target) & DSL.IsNormalAttackOrSmite(DSL.TriggeringAbility)
        & DSL.IsRangedAttack();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.ResetActiveAbility(DSL.Owner);
}

/// <summary>The owner leaves burning ground.</summary>
public sealed class FlamesOfMutationAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The owner is the one dying here, so without this the ability would be barred just when it is
    /// due.
    /// </summary>
    public override bool AllowForDeadOwner => true;

    /// <summary>
    /// An overkilled owner leaves no fire.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.OnPreDeath2(triggerOnOverkill: false, triggerOnSteppable: false) & DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Fire, AbilityStateReference, DSL.Tiles(DSL.Owner));
}

/// <summary>Brings the owner back from the attack in which it gave its life.</summary>
public sealed class FuelledByFury_ReviveAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    /// <summary>
    /// The owner's death is already pending at this event, so it must be let through here as well
    /// as by AllowForDeadOwner. It must also be the caster of FinalJustice and still have the
    /// revive effect active.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PendingDeathAdded, ownerNeedsToBeAlive: false)
        & DSL.HasEffect(DSL.Owner, EffectType.FuelledByFury_CanRevive, onlyActive: true) & DSL.OwnerIsCaster
        & DSL.TriggeringAbilityIs(TriggeredAbilityType.FinalJustice);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Revive(DSL.Owner, DSL.Owner, Variable(Var.hp, abilityState), HealType.NonMechanical, AbilityType);
}

public sealed class HeroicFusillade_ResurrectAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The owner itself has to be the one resurrected; the return of a friend resets nothing.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.UnitResurrected) & DSL.OwnerIsTarget;
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.ResetActiveAbility(DSL.Owner);
}

/// <summary>Living enemies may rise again on the owner's side. Their own deaths bring nobody, so it ends there.</summary>
public sealed class HostOfPlaguesAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The trigger lets in deaths on either side; who counts is decided in the behaviour.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var unitId = Config.GetStringConstant(Const.unitId);
        // The same unitId is refused as a victim and used for the spawn, which is what stops the
        // chain. IsDead is asked when this runs, so a victim that is alive again by then brings
        // nobody.
        return DSL.If(
            !DSL.IsUnitWithId(DSL.Target, unitId) & DSL.AreEnemies(DSL.Owner, DSL.Target) & !DSL.HasTrait(DSL.Target, UnitTrait.Mechanical)
            & DSL.Maybe(Constant(Const.chance)) & DSL.IsDead(DSL.Target),
            DSL.Spawn(DSL.Owner, DSL.CanAddUnit(DSL.MainTileOfUnits(DSL.Target)), unitId, SummonOptions(abilityState)));
    }
}

public sealed class PriorityReclamationAbility() : OwnerEffect(EffectType.PriorityReclamation);

/// <summary>The loss of its drones hurts the owner.</summary>
public sealed class PriorityReclamation_TakeDamageAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The drone must be a friend and its killer an enemy, so a drone destroyed by its own side
    /// costs the owner nothing. Its level doesn't matter for the match.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitDeath) & DSL.IsUnitWithId(DSL.Target, Config.GetStringConstant(Const.unitId), withoutLevel: true)
        & DSL.AreEnemies(DSL.Owner, DSL.Actor) & DSL.AreFriends(DSL.Owner, DSL.Target);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.DirectDamage(DSL.Owner, DSL.Owner, Variable(Var.hp, abilityState), AbilityType);
}
