using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>Plays a group of messages. The group counts as executed as soon as all its messages do.</summary>
public abstract class AGroupHandlerBase(IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory)
    : IQueueableMessageHandler
{
    private Action<IMessage>? _onFinished;
    private IMessageExecutionObserver? _observer;
    private bool _isRunning;

    protected readonly IQueueableStepHandlerFactory StepHandlerFactory = stepHandlerFactory;
    protected readonly IQueueableGroupHandlerFactory GroupHandlerFactory = groupHandlerFactory;

    public virtual string Name => GetType().Name;
    protected GroupMessage Group { get; private set; } = null!;
    protected Dictionary<VisualsInputType, object>? Input { get; private set; }

    /// <summary>Whether the handler was told to stop. Such a handler must not be used for another group.</summary>
    internal bool WasAborted { get; private protected set; }

    public virtual IQueueableAction AsQueueableMessage(IMessage message) => new QueueableMessage(this, message);
    public void RegisterMessageExecutionObserver(IMessageExecutionObserver? observer) => _observer = observer;

    public virtual void Execute(IMessage message, Action<IMessage>? onFinished, Dictionary<VisualsInputType, object>? input = null)
    {
        _onFinished = onFinished;
        Group = message.Group!;
        Input = input;
        _isRunning = true;
        OnInitialized();
        _observer?.HandleOnExecutionStarted(this);
        if (!Group.WasExecuted)
        {
            ExecuteInternal();
            return;
        }
        KalnViewLogger.Log(
            "AGroupHandlerBase: executing group that has already been executed", LogTopic.BattleVisuals, AMessage.DOUBLE_EXECUTION_LOG_LEVEL,
            StackDict.New("name", Name, "messagePath", Group.GetPath()));
        Finish();
    }

    protected abstract void ExecuteInternal();

    /// <summary>Called before the listeners are told that the group is played.</summary>
    protected virtual void OnInitialized() { }
    public abstract void Abort();

    /// <summary>Finishes the group. Only the first call has an effect, and the next message may start before the call returns.</summary>
    protected void Finish()
    {
        if (!_isRunning) return;
        _isRunning = false;
        _onFinished?.Invoke(Group);
        _observer?.HandleOnExecutionFinished(this);
    }

    /// <summary>Finishes a handler that has failed. Only its observer is told.</summary>
    internal void GiveUp()
    {
        WasAborted = true;
        if (!_isRunning) return;
        _isRunning = false;
        _observer?.HandleOnExecutionFinished(this);
    }
}
