namespace KalnBattle;

// Units that can do nothing, and units that are tied to others for better or worse.

/// <summary>Loses blood whenever its turn starts.</summary>
public sealed class BleedingEffect() : BaseEffect(TriggeredAbilityType.BleedingDamage, UnitEffectType.Negative)
{
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsTurnOf(DSL.Owner);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.AttackWithAbilityDamage(
            DSL.Owner, DSL.Owner, DSL.PercentageOf(DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.Initial), Constant(Const.hpPct)), EffectType,
            DamageType.Physical);
}

/// <summary>Neither moves nor acts, and all else that the unit had upon it is gone. What it has by nature comes back afterwards.</summary>
public sealed class IncapacitatedEffect() : BaseEffect(unitEffectType: UnitEffectType.Negative)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        var parent = effect.GetParentEffect(State)?.Id;
        foreach (var id in target.GetComponent<EffectsOwnedComponent>().ActiveEffectIds.IterateOverCopy())
            if (id != parent && State.Get(id) is { } other && other.GetComponent<EffectComponent>().EffectType != EffectType.Incapacitated)
                OperationProcessor.RemoveEffect(other);
        AddSubEffectWithSameTurns(effect, target, EffectType.Incapacitated_BlockMovement);
        AddSubEffectWithSameTurns(effect, target, EffectType.Incapacitated_BlockAbility);
    }

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.EvaluateAbilities(target, target, target, EventTriggerType.AbilityInit, null);
}

/// <summary>A cage that others can break. Until then the unit in it is out of play.</summary>
public sealed class GlimBrassCageEffect() : BaseEffect(ActiveAbilityType.GlimbrassCage, UnitEffectType.Negative)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        AddSubEffectWithSameTurns(effect, target, EffectType.Incapacitated);
        OperationProcessor.CreateShield(
            target, Config.GetVariableForLevel(Var.hp, GetAbilityState(effect)), friendly: false, EffectType.Incapacitated, effect.Id, source: null,
            combineAmount: false);
    }

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => OperationProcessor.DestroyShield(target, effect.Id);

    protected override AbilityTrigger ReactsWhen => ShelledUpEffect.OwnersShieldIsGone(DSL);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetRemoveEffectBehaviour(effect);
}

/// <summary>Keeps the bonded unit alive, but idle, as long as the owner stays near and does nothing else.</summary>
public sealed class LethalDistanceBondEffect() : ABondEffect(ActiveAbilityType.SummonIceElemental)
{
    protected override int? Range => 1;
    public override KillUnitStep RemoveOnDeathStep => KillUnitStep.AfterDeathTrigger;

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        if (State.Get(BondedEntityId(effect)) is not { } bonded)
        {
            OperationProcessor.RemoveEffect(effect);
            return;
        }
        AddSubEffectWithSameTurns(effect, bonded, EffectType.IceElementalBond_BlockAttack);
        AddSubEffectWithSameTurns(effect, bonded, EffectType.IceElementalBond_BlockMovement);
    }

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType)
    {
        if (triggerType is not (EventTriggerType.PreUnitAbility or EventTriggerType.UnitPositionChanged_2 or EventTriggerType.UnitDeath)) return null;
        var bonded = BondedEntitySelector(effect);
        var end = GetRemoveEffectBehaviour(effect);
        var kill = DSL.Kill(bonded, bonded) & end;
        return triggerType switch
        {
            EventTriggerType.PreUnitAbility => React(DSL.OwnerIsCaster, kill),
            EventTriggerType.UnitPositionChanged_2 => React(!DSL.IsInRange(DSL.Owner, bonded, Constant(Const.range)), kill),
            _ => [DSL.Triggered(DSL.OwnerIsTarget, kill), DSL.Triggered(DSL.AreEqual(bonded, DSL.Target), end)],
        };
    }
}

/// <summary>What hurts the owner hurts the bonded unit, too.</summary>
public sealed class LifeBondEffect : ABondEffect
{
    public override KillUnitStep RemoveOnDeathStep => KillUnitStep.AfterDeathTrigger;

    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.DamageTaken, ownerNeedsToBeAlive: false) & DSL.OwnerIsTarget;

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.DirectDamage(DSL.Caster, BondedEntitySelector(effect), DSL.HealthDamageFromEvent(), TriggeredAbilityType.LifeBondAbility);
}

/// <summary>Shows that the unit hides in bushes.</summary>
public sealed class Kaln_ConcealedEffect() : BaseEffect(unitEffectType: UnitEffectType.Positive);

/// <summary>The unit takes friends for enemies.</summary>
public sealed class FriendlyFireEffect : BaseEffect;
