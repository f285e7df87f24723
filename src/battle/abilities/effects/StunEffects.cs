namespace KalnBattle;

// States in which a unit is: stunned, aiming, revealed and marked for a while.

/// <summary>The unit hardly moves, hits weaker and cannot use its abilities.</summary>
public sealed class StunnedEffect() : BaseEffect(TriggeredAbilityType.None, UnitEffectType.Negative)
{
    protected override bool CanBeImmuneTo => true;

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        ExecuteBehaviour(
            DSL.If(
                DSL.StatAmount(DSL.Target, StatType.Movement, StatPart.Initial),
                DSL.AddStatOverrideEffect(DSL.Target, EffectType.Stunned_MovementOverride, StatType.Movement, BattleNumber(EffectConfigType.StunnedMovement))),
            owner, target, effect);
        ExecuteBehaviour(
            DSL.AddEffect(EffectType.Stunned_DamageModifier, DSL.Direct(GetAbilityStateReference(effect)), null, DSL.Target), owner, target, effect);
        AddSubEffectWithSameTurns(effect, target, EffectType.Stunned_CantUseAbility);
    }

    // This frees the unit from what another stun has added, too.
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect)
    {
        ExecuteBehaviour(DSL.RemoveEffect(DSL.Target, EffectType.Stunned_MovementOverride), owner, target, effect);
        ExecuteBehaviour(DSL.RemoveEffect(DSL.Target, EffectType.Stunned_DamageModifier), owner, target, effect);
    }
}

/// <summary>Weakens the attacks of its owner, though it counts on the other side.</summary>
public sealed class Stunned_DamageModifierEffect() : BonusEffect(TriggeredAbilityType.None)
{
    protected override EffectBonus? DefenceDamage =>
        PercentLess(BattleNumber(EffectConfigType.StunnedDmgReductionPct), DSL.OwnerIsActor) with { AbilityOrEffect = null };
}

/// <summary>Holds the unit in place until it shoots at somebody, is pushed, or has an enemy beside it when its turn begins.</summary>
public sealed class PrecisionShot_AimEffect() : BaseEffect(ActiveAbilityType.PrecisionShot_Aim)
{
    public override bool KeepOnRevive => false;

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        AddSubEffectWithSameTurns(effect, target, EffectType.PrecisionShot_BlockMovement);

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType switch
        {
            EventTriggerType.UnitAbility => React(DSL.OwnerIsActor & !DSL.OwnerIsTarget, GetRemoveEffectBehaviour(effect)),
            EventTriggerType.UnitDisplaced => React(DSL.OwnerIsTarget, GetRemoveEffectBehaviour(effect)),
            EventTriggerType.TurnStart_EffectActivation => React(
                DSL.IsOwnersTurn() & DSL.AmountIsGreaterThanZero(DSL.SurroundingEnemies(DSL.Owner, 1, unique: true)), GetRemoveEffectBehaviour(effect)),
            _ => null,
        };
}

/// <summary>Sylvarin enemies strike the unit harder, and nothing keeps their hits from it.</summary>
public sealed class RevealedEffect() : BonusEffect(ActiveAbilityType.Reveal)
{
    protected override EffectBonus? DefenceDamage => EffectBonus.ForPercentIncrease(SylvarinStrikesOwner, Constant(Const.extraDmgPct), DSL.Effect, EffectType);
    protected override EffectBonus? AttackHits => EffectBonus.ForReset(SylvarinStrikesOwner, SourceUnit, EffectType);

    private AbilityTrigger SylvarinStrikesOwner => DSL.OwnerIsTarget & DSL.AreEnemies(DSL.Owner, DSL.Actor) & DSL.HasFaction(DSL.Actor, UnitFaction.Sylvarin);
}

/// <summary>Marks what has happened to a unit in this phase.</summary>
public sealed class UntilOfEndPhaseEffect : BaseEffect
{
    protected override AbilityTrigger EndsWhen => DSL.On(EventTriggerType.PhaseEnd, ownerNeedsToBeAlive: false);
}

/// <summary>Shows which enemies suffer more because they stand in a fire.</summary>
public sealed class PsychicStalk_VisualEffectEffect() : BaseEffect(TriggeredAbilityType.PsychicStalk)
{
    protected override RefreshEffectTrigger[] GetRefreshTriggers() => WhenUnitsMoveOrEffectsChange;
    protected override AbilityTrigger ActiveWhen => !DSL.IsDead(DSL.Owner);

    protected override TargetsSelector Targets =>
        DSL.Units(DSL.EntitiesWithEffects(DSL.Tiles(DSL.Enemies(DSL.Owner, DSL.AllAliveUnits())), [EffectType.Fire]), unique: true);
}

/// <summary>Shows that the unit helps friends beside it.</summary>
public sealed class StructuralAnalyser_VisualEffect() : BaseEffect(TriggeredAbilityType.StructuralAnalyser)
{
    protected override AbilityTrigger ActiveWhen => DSL.HasAdjacentFriends(DSL.Owner, DSL.Tiles(DSL.Owner));
}

internal sealed class PhaseMarkRows : IRegistrationRows
{
    public void AddTo(Registrations registrations)
    {
        registrations.Add(EffectType.HatefulAssault_AlreadyAttacked, () => new UntilOfEndPhaseEffect());
        registrations.Add(EffectType.HypersensoryAbilities_HasBeenAttacked, () => new UntilOfEndPhaseEffect());
    }
}
