namespace KalnBattle;

/// <summary>Base of effects that strike back once in each enemy turn, when an enemy has dealt damage in melee.</summary>
public abstract class Kaln_MeleeCounterAttackEffect(AbilityOrEffect? sourceAbility = null)
    : PlayerTurnEffect(TurnsEnabled.Enemy, ActivationFrequency.OncePerTurn, sourceAbility)
{
    /// <summary>Whether the owner strikes before the enemy's normal attack.</summary>
    protected virtual bool IsPreAttack => false;

    protected abstract AbilityBehaviour GetAttackBehaviour(IEntity effect);
    protected abstract IAmountFormula GetDamage(IEntity effect);
    protected abstract TargetsSelector GetCounterAttackTargets();

    /// <summary>Excludes knockback damage, which comes from no ability.</summary>
    private AbilityTrigger FromAbility => DSL.Is(entities => entities.CurrentAbilityOrEffect != null);

    /// <summary>A further condition for striking back.</summary>
    protected abstract AbilityTrigger GetCustomTargetTrigger();

    public override TargetsSelector TargetExecuteFor() => GetCounterAttackTargets();

    protected override AbilityTrigger ReactsWhen =>
        (IsPreAttack ? DSL.On(EventTriggerType.PreUnitAbility) & DSL.IsNormalAttack() : DSL.On(EventTriggerType.PostDamageTaken))
        & DSL.OwnerIsTarget & FromAbility & DSL.IsMeleeAttack() & DSL.OwnerIsAlive() & GetCustomTargetTrigger() & DSL.AreEnemies(DSL.Caster, DSL.Owner)
        & DSL.IsAlive(DSL.Caster);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetAttackBehaviour(effect) & DSL.DeactivateEffect(effect);

    protected AbilityBehaviour AttackDamage(IEntity effect) =>
        DSL.AttackWithAttackDamage(DSL.Owner, GetCounterAttackTargets(), GetDamage(effect), EffectType);

    protected IAmountFormula GetSimpleDamage(IEntity effect) =>
        DSL.Direct(Config.GetVariableForLevel(AbilityVariableType.dmg, GetAbilityState(effect)));
}
