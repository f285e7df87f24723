namespace KalnBattle;

/// <summary>Hardens when it has not moved, or in the reach of synapses.</summary>
public sealed class GuardianOrganismAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnEnd) & DSL.IsOwnersTurn()
        & (DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.Moved) | DSL.IsEffectTarget(DSL.Owner, EffectType.Synapse_Effect));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.GuardianOrganism_DamageReduction, AbilityStateReference, DSL.Owner);
}
