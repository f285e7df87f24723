namespace KalnBattle.Language;

/// <summary>
/// A triggered ability put together from a condition and a behaviour. The behaviour is the same object each time, and
/// so keeps what it remembers.
/// </summary>
public sealed class TriggeredAbility : BaseTriggeredAbility
{
    private readonly IAbilityTrigger _trigger;
    private readonly IAbilityBehaviour _behaviour;

    public TriggeredAbility(
        IAbilityTrigger trigger, IAbilityBehaviour behaviour, AbilityConfiguration? config, DSLFactory dsl, IMatchState state, IBattleQuery query,
        IOperationProcessor operationProcessor, IEffectsDatabase effectsDatabase)
    {
        _trigger = trigger;
        _behaviour = behaviour;
        Init(TriggeredAbilityType.None, dsl, query, state, config, operationProcessor, effectsDatabase);
    }

    protected override IAbilityTrigger CreateTrigger() => _trigger;
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => _behaviour;
}
