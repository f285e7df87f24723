/*
 * Heals when the owner ends a move in its own turn, so a move in another turn heals nobody.
 */
namespace KalnBattle;

/// <summary>After its move, the owner heals adjacent friends that are not mechanical.</summary>
public sealed class CrimsonPriestAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.IsOwnersTurn() & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var friends = DSL.AdjacentFriends(DSL.Owner, unique: true);
        // Mechanical units are subtracted from the adjacent friends, and the amount is drawn
        // between hpToHeal and maxHpToHeal.
        return DSL.Heal(
            DSL.Owner, friends - DSL.MechanicalUnits(friends),
            DSL.RandomAmount(Variable(Var.hpToHeal, abilityState), Variable(Var.maxHpToHeal, abilityState)),
            new() { Scope = HealScope.UnitMember, RemoveEffects = false });
    }
}
