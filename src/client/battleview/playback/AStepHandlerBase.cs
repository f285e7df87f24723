using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>Plays a step. The step counts as executed before it is shown.</summary>
public abstract class AStepHandlerBase : IQueueableMessageHandler
{
    private Action<IMessage>? _onFinished;
    private IMessageExecutionObserver? _observer;
    private bool _isRunning;

    public virtual string Name => GetType().Name;
    protected StepMessage Step { get; private set; } = null!;

    public virtual IQueueableAction AsQueueableMessage(IMessage message) => new QueueableMessage(this, message);
    public void RegisterMessageExecutionObserver(IMessageExecutionObserver? observer) => _observer = observer;

    public virtual void Execute(IMessage message, Action<IMessage>? onFinished, Dictionary<VisualsInputType, object>? input = null)
    {
        _onFinished = onFinished;
        Step = message.Step!;
        _isRunning = true;
        _observer?.HandleOnExecutionStarted(this);
        if (!Step.WasExecuted)
        {
            Step.SetExecuted();
            ExecuteInternal();
            return;
        }
        KalnViewLogger.Log(
            "AStepHandlerBase: executing step that has already been executed", LogTopic.BattleVisuals, AMessage.DOUBLE_EXECUTION_LOG_LEVEL,
            StackDict.New("name", Name, "messagePath", Step.GetPath()));
        Finish();
    }

    protected abstract void ExecuteInternal();
    public virtual void Abort() { }

    /// <summary>Finishes the step. Only the first call has an effect.</summary>
    protected void Finish()
    {
        if (!_isRunning) return;
        _isRunning = false;
        _observer?.HandleOnExecutionFinished(this);
        _onFinished?.Invoke(Step);
    }
}

/// <summary>Shows a step with a single call, without waiting for the animations that it starts.</summary>
public sealed class StepHandler(string name, Action<StepMessage> show) : AStepHandlerBase
{
    public override string Name => name;

    protected override void ExecuteInternal()
    {
        show(Step);
        Finish();
    }
}

/// <summary>Handles a step that has nothing to show.</summary>
public sealed class EmptyStepHandler : AStepHandlerBase
{
    protected override void ExecuteInternal() => Finish();
}
