namespace KalnBattle;

/// <summary>Is on only in some turns. With a frequency other than automatic, turns alone switch it on, and it may switch itself off.</summary>
public abstract class PlayerTurnEffect(TurnsEnabled turnsEnabled, ActivationFrequency activationFrequency, AbilityOrEffect? sourceAbility = null)
    : BaseEffect(sourceAbility, hasAutomaticActivation: activationFrequency == ActivationFrequency.Automatic)
{
    protected virtual bool ActivateOnResurrect => false;

    protected AbilityTrigger IsEnabledTurnType() => turnsEnabled switch
    {
        TurnsEnabled.Player => DSL.IsOwnersTurn(),
        TurnsEnabled.Enemy => !DSL.IsOwnersTurn(),
        _ => DSL.Yes,
    };

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        (triggerType, activationFrequency) switch
        {
            // Armed between two turns of the owner
            (EventTriggerType.TurnEnd, ActivationFrequency.OncePerRound) => React(DSL.IsOwnersTurn(), DSL.ActivateEffect(effect)),
            (EventTriggerType.TurnStart_EffectActivation, ActivationFrequency.OncePerRound) => React(DSL.IsOwnersTurn(), DSL.DeactivateEffect(effect)),

            // Armed for each of the turns that it is meant for
            (EventTriggerType.TurnStart_EffectActivation, ActivationFrequency.OncePerTurn) => React(IsEnabledTurnType(), DSL.ActivateEffect(effect)),
            (EventTriggerType.TurnEnd, ActivationFrequency.OncePerTurn) => React(IsEnabledTurnType(), DSL.DeactivateEffect(effect)),

            (EventTriggerType.UnitResurrected, _) when ActivateOnResurrect => React(DSL.OwnerIsTarget, DSL.ActivateEffect(effect)),
            _ => null,
        };
}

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

/// <summary>
/// Lets a unit whose overwatch shot has killed shoot again, with fewer hits until its next turn. Those shots may deal more damage, too.
/// </summary>
public abstract class AReactivateOverwatchEffect(AbilityOrEffect sourceAbility) : DamageModifierAbilityEffect(sourceAbility)
{
    protected override AbilityTrigger ActiveWhen => !DSL.IsOwnersTurn();

    protected virtual AbilityTrigger LegitDeathReasons() => DSL.HasDeathReason(DSL.Target, DamageReason.Ability, EffectType.Overwatch_AutoAttack);
    protected virtual IAmountFormula HitReductionValue() => Constant(AbilityConstantType.hitsReduction);

    /// <summary>The effect that takes the hits away.</summary>
    protected abstract EffectType GetHitReductionEffectType();

    protected virtual AbilityTrigger GetAdditionalExtraDamageTrigger() => DSL.Yes;

    /// <summary>None for no extra damage.</summary>
    protected abstract IAmountFormula? GetOverwatchExtraDamage(AbilityState abilityState);

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType switch
        {
            EventTriggerType.PreUnitDeath => React(
                DSL.OwnerIsActor & !DSL.IsOwnersTurn()
                & DSL.AmountIsGreater(DSL.Max(DSL.RangedAttackHits(DSL.Owner), DSL.MeleeAttackHits(DSL.Owner)), HitReductionValue()) & LegitDeathReasons(),
                DSL.ActivateEffect(DSL.Owner, EffectType.Overwatch_AutoAttack) & DSL.AddStaticStatModifierEffect(
                    DSL.Owner, GetHitReductionEffectType(), StatType.ExtraHits, DSL.Negative(HitReductionValue()), DSL.TurnsUntilUnitOwnerTurn(DSL.Owner))),
            EventTriggerType.UnitDeath or EventTriggerType.PostDamageTaken => React(
                !DSL.HasEffect(DSL.Owner, EffectType.Overwatch_AutoAttack, onlyActive: true), DSL.RemoveEffect(DSL.Owner, GetHitReductionEffectType())),
            _ => null,
        };

    protected override EffectBonus? CreateDamageModifier(AbilityState abilityState, IEntity effect) =>
        GetOverwatchExtraDamage(abilityState) is { } extraDamage
            ? EffectBonus.ForAddition(
                DSL.OwnerIsCaster & DSL.TriggeringEffectIs(EffectType.Overwatch_AutoAttack) & GetAdditionalExtraDamageTrigger(), extraDamage, null, SourceAbility)
            : null;
}
