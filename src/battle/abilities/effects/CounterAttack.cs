namespace KalnBattle;

/// <summary>Base of effects that strike back when an enemy attacks directly. The turns in which this happens, and how often, are parameters.</summary>
public abstract class CounterAttackEffect(TurnsEnabled turnsEnabled, ActivationFrequency activationFrequency, AbilityOrEffect? sourceAbility = null)
    : PlayerTurnEffect(turnsEnabled, activationFrequency, sourceAbility)
{
    /// <summary>Whether the owner strikes before the enemy.</summary>
    protected virtual bool IsPreAttack => false;

    protected abstract AbilityBehaviour GetAttackBehaviour(IEntity effect);
    protected abstract IAmountFormula GetDamage(IEntity effect);
    protected abstract TargetsSelector GetCounterAttackTargets();

    /// <summary>A further condition for striking back.</summary>
    protected abstract AbilityTrigger GetAttackTrigger();

    public override TargetsSelector TargetExecuteFor() => GetCounterAttackTargets();

    // Counter-attacks do not trigger other counter-attacks: two such units would strike back until one of them is dead.
    protected override AbilityTrigger ReactsWhen =>
        DSL.On(IsPreAttack ? EventTriggerType.PreUnitAbility : EventTriggerType.UnitAbility)
        & DSL.IsDirectTargetAttack(DSL.CurrentAbility) & !DSL.IsDirectTargetAttack(DSL.ParentAbility) & !DSL.AreEqual(DSL.ParentAbility, EffectType)
        & DSL.OwnerIsAlive() & GetAttackTrigger() & DSL.AreEnemies(DSL.Caster, DSL.Owner) & DSL.IsAlive(DSL.Caster);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetAttackBehaviour(effect) & DSL.DeactivateEffect(effect);

    protected AbilityBehaviour AttackDamage(IEntity effect, DamageProfileType? damageProfile, int hits) =>
        DSL.AttackWithAttackDamage(DSL.Owner, GetCounterAttackTargets(), GetDamage(effect), damageProfile, hits, SourceAbility ?? EffectType);
}
