namespace KalnBattle;

// Joins attacks by machines, and advances with them.

/// <summary>The owner moves to the tile of an adjacent enemy that was killed by a machine.</summary>
public sealed class OptimizedGaitAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.IsAdjacent(DSL.Owner, DSL.Target, UnitSelectionType.Any)
        & DSL.AreEnemies(DSL.Owner, DSL.Target) & DSL.CanMove(DSL.Owner) & DSL.IsWalkable(DSL.Tiles(DSL.Target))
        & (!DSL.OwnerIsActor & DSL.IsMechanical(DSL.Actor) & DSL.AreFriends(DSL.Owner, DSL.Actor)
            | DSL.OwnerIsActor & DSL.TriggeringAbilityIs(TriggeredAbilityType.OptimizedGait));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.MoveUnit(DSL.Owner, DSL.First(DSL.Tiles(DSL.Target), 1), new() { SetMoved = DSL.False });
}

/// <summary>The owner also strikes when a machine attacks an enemy next to it. Attacks by this ability are excluded: two owners would strike in turn until the enemy is dead.</summary>
public sealed class OptimizedGait_TriggerAttackAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.Attack) & !DSL.OwnerIsCaster & DSL.AreEnemies(DSL.Owner, DSL.Target) & DSL.IsAdjacent(DSL.Owner, DSL.Target)
        & DSL.IsMechanical(DSL.Actor) & DSL.AreFriends(DSL.Owner, DSL.Actor) & !DSL.TriggeringAbilityIs(TriggeredAbilityType.OptimizedGait);

    protected override IAbilityBehaviour CreateBehaviour(AbilityEntities entities, AbilityState abilityState, EventTriggerType triggerType)
    {
        var profile = GetDamageProfileOrDefault(DamageProfileType.Energy);
        var strike = DSL.AttackDamage(DSL.Owner, DSL.Target, MinMaxDamage(abilityState), DSL.Direct(profile), DSL.Direct(GetHits()), AbilityType)
            + DSL.ExecuteAdditionalHitsWithDamageProfileType(
                DSL.Owner, DSL.Target, AbilityType, DSL.Direct(profile), EffectType.CordClaw_AdditionHits, excludeAdditionalHits: true);
        var isSpecial = DSL.HasEffect(DSL.Owner, EffectType.CordClaw_AdditionHits).ShouldTrigger(entities, triggerType);
        return DSL.InformWeapon(profile, Query.AreUnitsInMelee(entities.Owner, entities.Target), isSpecial) + DSL.Attack(DSL.Owner, DSL.Target, strike);
    }
}
