using System.Collections;

namespace KalnBattle.AI;

/// <summary>Plays for the computer, and for people who let it.</summary>
public interface IAiControl
{
    /// <param name="humanAi">For people who let the computer play: their moves are recorded, so they must not draw on the battle's generator.</param>
    void Init(
        IKalnRunner kalnRunner, IInputMessageProcessor inputProcessor, AiServices computer, AiServices humanAi, ICacheInvalidator cacheInvalidator,
        bool disableActiveAbilities, bool configurationRandomizeAiInput);

    /// <summary>To be stepped to its end, or given up at any step but <see cref="ComputerStep.Acting"/>. Whoever only thinks yields nothing.</summary>
    IEnumerator RunComputerActionsForPlayer(EntityId playerEntityId);

    void ExecuteMovementFor(IEntity unit, int? overrideRange, UtilityDefinition? overrideTileUtility);
    void ExecuteAbilityActionFor(IEntity unit, ActiveAbilityType abilityType, bool allowOnlyMove, int? overrideRange, UtilityDefinition? customUtility);
    void ExecuteAbilityActionFor(IEntity unit, ActiveAbilityType abilityType, List<IEntity> movementTiles);
    void ExecuteFor(IEntity unit);
    void ExecuteFor(List<IEntity> units);

    /// <summary>For trials, which do not follow on each other.</summary>
    void Forget();
    void RegisterLogger(IAILogger logger);
    void UnregisterLogger(IAILogger aiLogger);
    void RegisterAiInputMessageListener(IAiInputMessageListener listener);
}

/// <summary>How far the computer has come with what a unit does next.</summary>
public enum ComputerStep
{
    /// <summary>The next step begins to do it.</summary>
    Decided,

    /// <summary>Half done: a unit has gone, and has not struck yet.</summary>
    Acting,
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
