namespace KalnBattle;

/// <summary>When the unit that added the effect dies, the damage beyond its health hits the owner.</summary>
public sealed class HazeOfCorruption_DamageTransferEffect() : ABondEffect(TriggeredAbilityType.HazeOfCorruption)
{
    public override int Priority => -1000;
    protected override bool CanTargetSteppables => true;

    // The condition includes deaths from this effect, so that damage beyond the owner's health goes on to others.
    protected override AbilityTrigger ReactsWhen =>
        DSL.IsAlive(BondedEntity) & DSL.AreEqual(DSL.Target, SourceUnit)
        & (DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false)
            & (DSL.TriggeringEffectIs(EffectType.HazeOfCorruption_DamageTransfer) | DSL.AreEqual(DSL.Actor, BondedEntity))
            | DSL.On(EventTriggerType.UnitRevived));

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities)
    {
        var attacker = BondedEntitySelector(effect);
        var steps = GetRemoveEffectBehaviour(effect);
        foreach (var (damage, _, _) in entities.Target.GetComponent<UnitComponent>().LeftOverDamage)
            steps += DSL.AttackDamage(
                attacker, DSL.Owner, DSL.Direct(damage.HealthDamage), DSL.Direct(damage.DamageProfile), DSL.One, EffectType.HazeOfCorruption_DamageTransfer);
        return DSL.Attack(attacker, DSL.Owner, steps);
    }
}
