namespace KalnBattle;

/// <summary>Repairs adjacent friends and gives them extra movement. When another ability runs it, heroes are left out.</summary>
public sealed class RelentlessMarchAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Other) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var friends = DSL.AdjacentFriends(DSL.Owner, unique: true);
        if (triggerType == EventTriggerType.Custom) friends -= DSL.HeroUnits(friends);
        return DSL.AddEffect(EffectType.RelentlessMarch_Effect, AbilityStateReference, DSL.UnitsWithoutTrait(friends, UnitTrait.Stationary), turns: 1)
            + DSL.Repair(DSL.Owner, friends, Variable(Var.hpToRepair, abilityState), TriggeredAbilityType.RelentlessMarch);
    }
}
