using System.Collections;

namespace KalnBattle.AI;

/// <summary>Plays for the computer, and for people who let it.</summary>
public interface IAiControl
{
    /// <param name="humanAi">For people who let the computer play: their moves are recorded, so they must not draw on the battle's generator.</param>
    /// <param name="carefulHumanAi">The same with careful preferences.</param>
    /// <param name="lookAhead">Without it people's units are led as the computer's own.</param>
    void Init(
        IKalnRunner kalnRunner, IInputMessageProcessor inputProcessor, AiServices computer, AiServices humanAi, AiServices carefulHumanAi, LookAhead? lookAhead,
        ICacheInvalidator cacheInvalidator, bool disableActiveAbilities, bool configurationRandomizeAiInput);

    /// <summary>To be stepped to its end.</summary>
    IEnumerator RunComputerActionsForPlayer(EntityId playerEntityId);

    void ExecuteMovementFor(IEntity unit, int? overrideRange, UtilityDefinition? overrideTileUtility);
    void ExecuteAbilityActionFor(IEntity unit, ActiveAbilityType abilityType, bool allowOnlyMove, int? overrideRange, UtilityDefinition? customUtility);
    void ExecuteAbilityActionFor(IEntity unit, ActiveAbilityType abilityType, List<IEntity> movementTiles);
    void ExecuteFor(IEntity unit);
    void ExecuteFor(List<IEntity> units);
    void RegisterLogger(IAILogger logger);
    void UnregisterLogger(IAILogger aiLogger);
    void RegisterAiInputMessageListener(IAiInputMessageListener listener);
}

public interface IAiInputMessageListener
{
    /// <summary>Hears each of the computer's messages before it is executed.</summary>
    void Listen(IInputMessage message);
}

public interface IAILogger
{
    void StartCalculationForPlayer();
    void SetState(IMatchState state);
}
