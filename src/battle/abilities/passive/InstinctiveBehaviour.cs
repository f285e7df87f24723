namespace KalnBattle;

/// <summary>Outside the synapse range, the owner is forced to attack the nearest enemies that it can reach.</summary>
public sealed class InstinctiveBehaviour_UpdateTargetAbility : BaseTriggeredAbility
{
    private TargetsSelector CurrentTargets => DSL.ForcedAttackTargets(DSL.Owner);

    private TargetsSelector UpdatedTargets
    {
        get
        {
            var reach = DSL.Sum(DSL.NormalAttackRange(DSL.Owner, DSL.Tiles(DSL.Owner)), DSL.StatAmount(DSL.Owner, StatType.Movement));
            return DSL.If(
                DSL.AmountIsGreaterThanZero(DSL.Tiles(DSL.Owner)) & !DSL.IsEffectTarget(DSL.Owner, EffectType.Synapse_Effect),
                DSL.NearestAttackableEnemies(DSL.Owner, DistanceType.Simple, reach), DSL.None());
        }
    }

    protected override IAbilityTrigger CreateTrigger()
    {
        var matters = DSL.AreEnemies(DSL.Target, DSL.Owner) | DSL.IsOwnerOfEffect(DSL.Target, EffectType.Synapse_Effect);
        var hasChanged = DSL.On(EventTriggerType.TurnStart_EffectActivation)
            | (DSL.On(EventTriggerType.UnitAdded) & matters)
            | DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false)
            | ((DSL.On(EventTriggerType.UnitResurrected) | DSL.On(EventTriggerType.UnitRevived) | DSL.On(EventTriggerType.UnitFled)) & matters)
            | (DSL.On(EventTriggerType.UnitPositionChanged_2) & (matters | DSL.OwnerIsTarget))
            | (DSL.On(EventTriggerType.UnitBecameTargetable) & matters)
            | (DSL.On(EventTriggerType.UnitHealed) & DSL.OwnerIsTarget);
        return hasChanged & !DSL.IsEffectTarget(DSL.Owner, EffectType.Taunted_OnlySpecificTargets) & !DSL.AreEquivalent(CurrentTargets, UpdatedTargets);
    }

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RemoveForcedAttackTarget(DSL.Owner, CurrentTargets - UpdatedTargets) & DSL.AddForcedAttackTarget(DSL.Owner, UpdatedTargets - CurrentTargets);
}

public sealed class InstinctiveBehaviour_InitAbility() : OwnerEffect(EffectType.InstinctiveBehaviour_BlockMovement);
