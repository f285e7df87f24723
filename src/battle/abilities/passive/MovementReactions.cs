namespace KalnBattle;

// What comes of moving, and of standing still.

/// <summary>Moves further within the reach of its side's synapses.</summary>
public sealed class FloatingDeath_ExtraMovementAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_Other) & DSL.IsOwnersTurn() & DSL.IsInTeamSynapseRange(DSL.Owner, DSL.Owner);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffect(DSL.Owner, EffectType.FloatingDeath_ExtraMovement, StatType.Movement, amount: 1, turns: 1);
}

/// <summary>Long moves may be the owner's last.</summary>
public sealed class FullThrottleAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitPositionChanged_1) & DSL.OwnerIsActor & DSL.AmountIsEqualOrGreater(DSL.MovementSteps(), Constant(Const.movement));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.If(DSL.Maybe(Constant(Const.chance)), DSL.Kill(DSL.Caster, DSL.Caster, KillUnitBehaviourOptions.ForDirectKill()));
}

/// <summary>Hardens when it has not moved, or in the reach of synapses.</summary>
public sealed class GuardianOrganismAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnEnd) & DSL.IsOwnersTurn()
        & (DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.Moved) | DSL.IsEffectTarget(DSL.Owner, EffectType.Synapse_Effect));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.GuardianOrganism_DamageReduction, AbilityStateReference, DSL.Owner);
}
