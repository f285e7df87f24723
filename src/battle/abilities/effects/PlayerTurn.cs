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
