namespace KalnBattle;

// The owner's attacks reach others beside it and its target, and do more when they kill.

public sealed class HazeOfCorruption_TargetFinderAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.PreUnitAbility) & DSL.OwnerIsCaster;

    protected override IAbilityBehaviour CreateBehaviour(AbilityEntities entities, AbilityState abilityState, EventTriggerType triggerType)
    {
        var candidates = DSL.Damageable(DSL.AdjacentEnemies(DSL.Owner, unique: true) & DSL.AdjacentFriends(DSL.Target, unique: true));
        var behaviour = DSL.Nothing();
        var source = DSL.Target;
        foreach (var unit in DSL.PickRandomly(candidates, 2).SelectUniqueUnits(entities))
        {
            var next = DSL.Entity(unit);
            behaviour += DSL.AddBondEffect(EffectType.HazeOfCorruption_DamageTransfer, AbilityStateReference, source, next, DSL.Owner, DSL.One);
            source = next;
        }
        return behaviour;
    }
}

public sealed class HazeCorruption_BonusHitAbility : BaseTriggeredAbility
{
    public override bool AllowInAtomicMode => true;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.OwnerIsActor & DSL.IsDead(DSL.Target) & DSL.OwnerIsAlive()
        & !DSL.TriggeringEffectIs(EffectType.HazeOfCorruption_DamageTransfer);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Owner, DSL.Target, Variable(Var.extraDmg, abilityState), GetDamageProfile(), GetHits(), AbilityType);
}
