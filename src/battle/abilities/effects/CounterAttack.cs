namespace KalnBattle;

/// <summary>Strikes back, once for each time that the turns arm it, when an enemy attacks directly.</summary>
public abstract class CounterAttackEffect(TurnsEnabled turnsEnabled, ActivationFrequency activationFrequency, AbilityOrEffect? sourceAbility = null)
    : PlayerTurnEffect(turnsEnabled, activationFrequency, sourceAbility)
{
    /// <summary>Strikes before the enemy does.</summary>
    protected virtual bool IsPreAttack => false;

    protected abstract AbilityBehaviour GetAttackBehaviour(IEntity effect);
    protected abstract IAmountFormula GetDamage(IEntity effect);
    protected abstract TargetsSelector GetCounterAttackTargets();

    /// <summary>What else must hold.</summary>
    protected abstract AbilityTrigger GetAttackTrigger();

    public override TargetsSelector TargetExecuteFor() => GetCounterAttackTargets();

    // An answer to an answer is none: two who answer each other would not stop before one of them is dead.
    protected override AbilityTrigger ReactsWhen =>
        DSL.On(IsPreAttack ? EventTriggerType.PreUnitAbility : EventTriggerType.UnitAbility)
        & DSL.IsDirectTargetAttack(DSL.CurrentAbility) & !DSL.IsDirectTargetAttack(DSL.ParentAbility) & !DSL.AreEqual(DSL.ParentAbility, EffectType)
        & DSL.OwnerIsAlive() & GetAttackTrigger() & DSL.AreEnemies(DSL.Caster, DSL.Owner) & DSL.IsAlive(DSL.Caster);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetAttackBehaviour(effect) & DSL.DeactivateEffect(effect);

    protected AbilityBehaviour AttackDamage(IEntity effect, DamageProfileType? damageProfile, int hits) =>
        DSL.AttackWithAttackDamage(DSL.Owner, GetCounterAttackTargets(), GetDamage(effect), damageProfile, hits, SourceAbility ?? EffectType);
}
