/*
 * Builds three abilities around drones, which the last two recognise by the configured unitId. One
 * gives the owner an effect, one makes it pay health for a lost drone, and one trades a drone for
 * levels of MachineVengeance. They do not call one another.
 */
namespace KalnBattle;

public sealed class PriorityReclamationAbility() : OwnerEffect(EffectType.PriorityReclamation);

/// <summary>Damages the owner when an enemy kills one of its drones.</summary>
public sealed class PriorityReclamation_TakeDamageAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The actor must be an enemy of the owner, so a drone killed by a friend costs nothing.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitDeath) & DSL.IsUnitWithId(DSL.Target, Config.GetStringConstant(Const.unitId), withoutLevel: true)
        & DSL.AreEnemies(DSL.Owner, DSL.Actor) & DSL.AreFriends(DSL.Owner, DSL.Target);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.DirectDamage(DSL.Owner, DSL.Owner, Variable(Var.hp, abilityState), AbilityType);
}

/// <summary>At the end of its turn, the owner removes an adjacent drone to give vengeance to all friendly machines.</summary>
public sealed class PriorityReclamation_EndTurnAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnEnd) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var drones = DSL.UnitsWithId(DSL.AdjacentFriends(DSL.Owner, unique: true), Config.GetStringConstant(Const.unitId));
        // The selector is also the condition: without an adjacent drone, no vengeance is given.
        // One drone is removed even if several are adjacent.
        return DSL.If(
            drones,
            DSL.RemoveUnit(DSL.PickRandomly(drones, 1))
            + DSL.AddEffectOrIncreaseLevel(
                EffectType.MachineVengeance, AbilityStateReference, DSL.Owner, DSL.MechanicalUnits(DSL.Friends(DSL.Owner, DSL.AllAliveUnits())),
                Variable(Var.effectLevel, abilityState)));
    }
}
