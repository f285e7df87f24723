namespace KalnBattle;

/// <summary>Gives the owner protection at the end of its turn, if it has not moved or is in synapse range.</summary>
public sealed class GuardianOrganismAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnEnd) & DSL.IsOwnersTurn()
        & (DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.Moved) | DSL.IsEffectTarget(DSL.Owner, EffectType.Synapse_Effect));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.GuardianOrganism_DamageReduction, AbilityStateReference, DSL.Owner);
}
