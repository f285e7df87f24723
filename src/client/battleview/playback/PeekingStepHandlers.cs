/*
 * Reacts to a new turn while earlier actions are still being shown. The factory hands out one
 * shared handler for StartTurn and null for other step types. Execute stores the message's step
 * before it calls ExecuteInternal, which reads the step from there.
 */
using KalnBattle;

namespace KalnClient;

public abstract class APeekingStepHandlerBase : IPeekingMessageHandler
{
    protected StepMessage Step { get; private set; } = null!;

    public virtual void Execute(IMessage message)
    {
        Step = message.Step!;
        ExecuteInternal();
    }

    protected abstract void ExecuteInternal();
}

/// <summary>Ends the player's input as soon as the simulation has passed to another turn, while the last actions are still being shown.</summary>
public sealed class PeekingStartTurnStepHandler(IUnitSelectionFsmStateChanger unitSelectionFsm, IKalnGameViews gameViews) : APeekingStepHandlerBase
{
    protected override void ExecuteInternal()
    {
        // This is the player whose turn has just ended, not the next one; his input is closed only
        // if a human controls him.
        var previousPlayer = (EntityId)Step.Tags[TagKey.Match_PreviousPlayerId];
        if (gameViews.IsPlayerHumanControlled(previousPlayer)) unitSelectionFsm.WaitForPlayerTurnToVisuallyEnd();
    }
}

public sealed class PeekingStepHandlerFactory(IUnitSelectionFsmStateChanger unitSelectionFsm, IKalnGameViews gameViews) : IPeekingStepHandlerFactory
{
    private readonly PeekingStartTurnStepHandler _startTurnStepHandler = new(unitSelectionFsm, gameViews);

    public IPeekingMessageHandler? CreateHandlerIfNecessary(StepType stepType) => stepType == StepType.StartTurn ? _startTurnStepHandler : null;
}
