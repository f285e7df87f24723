namespace KalnBattle;

/// <summary>Base of effects that are active in certain turns only. With a frequency other than Automatic only turns activate the effect, and it may deactivate itself.</summary>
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
            // OncePerRound: activated from the end of the owner's turn until its next turn
            (EventTriggerType.TurnEnd, ActivationFrequency.OncePerRound) => React(DSL.IsOwnersTurn(), DSL.ActivateEffect(effect)),
            (EventTriggerType.TurnStart_EffectActivation, ActivationFrequency.OncePerRound) => React(DSL.IsOwnersTurn(), DSL.DeactivateEffect(effect)),

            // OncePerTurn: activated again for each turn in which it is enabled
            (EventTriggerType.TurnStart_EffectActivation, ActivationFrequency.OncePerTurn) => React(IsEnabledTurnType(), DSL.ActivateEffect(effect)),
            (EventTriggerType.TurnEnd, ActivationFrequency.OncePerTurn) => React(IsEnabledTurnType(), DSL.DeactivateEffect(effect)),

            (EventTriggerType.UnitResurrected, _) when ActivateOnResurrect => React(DSL.OwnerIsTarget, DSL.ActivateEffect(effect)),
            _ => null,
        };
}
