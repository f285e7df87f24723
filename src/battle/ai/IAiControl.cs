using System.Collections;
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Plays for the computer, and for people who let it.</summary>
public interface IAiControl
{
    /// <param name="random">The battle's generator.</param>
    /// <param name="humanAiRandom">Another one, for people who let the computer play.</param>
    void Init(
        IKalnRunner kalnRunner, IInputMessageProcessor inputProcessor, IEntityServices services, IMatchState state, IUtilitiesDatabase utilitiesDatabase,
        PlaybookDatabase playbookDatabase, IPseudoRNG random, bool disableActiveAbilities, bool configurationRandomizeAiInput,
        PlaybookDatabase humanAiPlaybook, IPseudoRNG humanAiRandom);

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
