using System.Collections;

namespace KalnBattle.AI;

/// <summary>Plays the turns of the computer players, and of human players who let the computer play for them.</summary>
public interface IAiControl
{
    /// <param name="humanAi">The services for human players who let the computer play. Their moves are recorded, so the search must not draw from the random generator of the battle.</param>
    void Init(
        IKalnRunner kalnRunner, IInputMessageProcessor inputProcessor, AiServices computer, AiServices humanAi, ICacheInvalidator cacheInvalidator,
        bool disableActiveAbilities, bool configurationRandomizeAiInput);

    /// <summary>Plays the player's turn step by step. The caller may stop after any step except <see cref="ComputerStep.Acting"/>. Steps of the search yield null.</summary>
    IEnumerator RunComputerActionsForPlayer(EntityId playerEntityId);

    void ExecuteMovementFor(IEntity unit, int? overrideRange, UtilityDefinition? overrideTileUtility);
    void ExecuteAbilityActionFor(IEntity unit, ActiveAbilityType abilityType, bool allowOnlyMove, int? overrideRange, UtilityDefinition? customUtility);
    void ExecuteAbilityActionFor(IEntity unit, ActiveAbilityType abilityType, List<IEntity> movementTiles);
    void ExecuteFor(IEntity unit);
    void ExecuteFor(List<IEntity> units);

    /// <summary>Forgets the latest action. Trials need this, because they do not follow on each other.</summary>
    void Forget();
    void RegisterLogger(IAILogger logger);
    void UnregisterLogger(IAILogger aiLogger);
    void RegisterAiInputMessageListener(IAiInputMessageListener listener);
}

/// <summary>The progress of a unit's action.</summary>
public enum ComputerStep
{
    /// <summary>The action is chosen, and the next step begins to carry it out.</summary>
    Decided,

    /// <summary>The action is half done: for example, the unit has moved, but not attacked yet.</summary>
    Acting,
}

public interface IAiInputMessageListener
{
    /// <summary>Receives each message of the computer before it is executed.</summary>
    void Listen(IInputMessage message);
}

public interface IAILogger
{
    void StartCalculationForPlayer();
    void SetState(IMatchState state);
}
