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

/// <summary>Takes the input away from the player once the turn has passed, while its last actions are still shown.</summary>
public sealed class PeekingStartTurnStepHandler(IUnitSelectionFsmStateChanger unitSelectionFsm, IKalnGameViews gameViews) : APeekingStepHandlerBase
{
    protected override void ExecuteInternal()
    {
        var previousPlayer = (EntityId)Step.Tags[TagKey.Match_PreviousPlayerId];
        if (gameViews.IsPlayerHumanControlled(previousPlayer)) unitSelectionFsm.WaitForPlayerTurnToVisuallyEnd();
    }
}

public sealed class PeekingStepHandlerFactory(IUnitSelectionFsmStateChanger unitSelectionFsm, IKalnGameViews gameViews) : IPeekingStepHandlerFactory
{
    private readonly PeekingStartTurnStepHandler _startTurnStepHandler = new(unitSelectionFsm, gameViews);

    public IPeekingMessageHandler? CreateHandlerIfNecessary(StepType stepType) => stepType == StepType.StartTurn ? _startTurnStepHandler : null;
}
