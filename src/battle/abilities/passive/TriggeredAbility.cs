namespace KalnBattle.Language;

/// <summary>A triggered ability that consists of a given condition and behaviour. The behaviour is the same object for each use, so its caches last longer than in other abilities.</summary>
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
