using System.Collections;
using KalnCore;

namespace KalnBattle.AI;

/// <inheritdoc/>
public sealed class AiControl : IAiControl
{
    public void Init(
        IKalnRunner kalnRunner, IInputMessageProcessor inputProcessor, IOperationProcessor operationProcessor, IEntityServices services,
        ITargetingQuery targetingQuery, IMatchState state, IUtilitiesDatabase utilitiesDatabase, PlaybookDatabase playbookDatabase, IPseudoRNG random,
        bool disableActiveAbilities, bool configurationRandomizeAiInput, PlaybookDatabase humanAiPlaybook, IPseudoRNG humanAiRandom) { }

    public IEnumerator RunComputerActionsForPlayer(EntityId playerEntityId) => throw Missing();
    public void ExecuteMovementFor(IEntity unit, int? overrideRange, UtilityDefinition? overrideTileUtility) => throw Missing();
    public void ExecuteAbilityActionFor(IEntity unit, ActiveAbilityType abilityType, bool allowOnlyMove, int? overrideRange, UtilityDefinition? customUtility) =>
        throw Missing();
    public void ExecuteAbilityActionFor(IEntity unit, ActiveAbilityType abilityType, List<IEntity> movementTiles) => throw Missing();
    public void ExecuteFor(IEntity unit) => throw Missing();
    public void ExecuteFor(List<IEntity> units) => throw Missing();
    public void RegisterLogger(IAILogger logger) { }
    public void UnregisterLogger(IAILogger aiLogger) { }
    public void RegisterAiInputMessageListener(IAiInputMessageListener listener) { }

    static NotSupportedException Missing() => new("The computer player does not exist yet");
}
