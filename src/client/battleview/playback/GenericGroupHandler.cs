using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>Plays the messages of a group one after another. Messages that finish at once are handled in a loop, so that the call stack doesn't grow. Messages that fail are skipped.</summary>
public abstract class GenericGroupHandlerBase(IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory)
    : AGroupHandlerBase(stepHandlerFactory, groupHandlerFactory)
{
    private IMessageHandler? _currentMessageHandler;
    private IMessage? _nextMessage;
    private bool _isExecutionPaused, _isFinishedInternal, _isFinished, _waitingToExecuteNextMessage, _shouldExecuteNextMessage;

    // Identifies the current message, so that late callbacks of skipped messages have no effect.
    private object? _ticket;

    protected override void ExecuteInternal() => PlayMessages();

    /// <summary>Starts with the first message that has not been played yet.</summary>
    protected void PlayMessages()
    {
        if (WasAborted) return;
        _isExecutionPaused = _isFinishedInternal = _isFinished = false;
        _nextMessage = null;
        ExecuteNextMessageOrWaitForLoop();
    }

    public override void Abort()
    {
        var handler = _currentMessageHandler;
        _currentMessageHandler = null;
        _ticket = null;
        _isExecutionPaused = true;
        WasAborted = true;
        handler?.Abort();
        AbortInternal();
    }

    protected abstract void AbortInternal();

    /// <summary>Called before each message. It can delay the message with <see cref="PauseExecution"/>.</summary>
    protected virtual void NextMessageInfo(IMessage nextMessage) { }

    protected virtual void ExecuteStepInternal(IMessage message) => Play(StepHandlerFactory.CreateHandler(message.Step!.Type), message);
    protected virtual void ExecuteGroupInternal(IMessage message) => Play(GroupHandlerFactory.CreateHandler(message.Group!), message);

    /// <summary>Called after the last message. The group ends when <see cref="ResumeExecution"/> is called.</summary>
    protected virtual void OnFinishedInternal() => ResumeExecution();

    protected void PauseExecution() => _isExecutionPaused = true;

    protected void ResumeExecution()
    {
        if (!_isFinishedInternal)
        {
            if (_isExecutionPaused) ResumeExecutionInternal();
        }
        else if (!_isFinished)
        {
            _isFinished = true;
            Finish();
        }
    }

    protected void Play(IMessageHandler handler, IMessage message)
    {
        _currentMessageHandler = handler;
        handler.Play(message, WhenFinished(message));
    }

    /// <summary>Returns a callback that continues with the next message. It works only once, and not for a message that was skipped.</summary>
    protected Action<IMessage> WhenFinished(IMessage message)
    {
        var ticket = _ticket;
        return _ =>
        {
            if (ticket == null || _ticket != ticket) return;
            _ticket = null;
            GoOnAfter(message);
        };
    }

    private void GoOnAfter(IMessage message)
    {
        _currentMessageHandler = null;
        if (message.Step is { WasExecuted: false } step) step.SetExecuted();

        // The group's handler has left out a message. Playing the group again would never end, so it is skipped.
        else if (message.IsGroup && Group.GetNext().Value == message) Group.SkipNextMessage();
        ExecuteNextMessageOrWaitForLoop();
    }

    private void ExecuteNextMessageOrWaitForLoop()
    {
        _shouldExecuteNextMessage = true;
        if (_waitingToExecuteNextMessage) return;
        _waitingToExecuteNextMessage = true;
        try
        {
            while (_shouldExecuteNextMessage)
            {
                _shouldExecuteNextMessage = false;
                PullAndExecuteNextMessage();
            }
        }
        finally
        {
            _waitingToExecuteNextMessage = false;
        }
    }

    private void PullAndExecuteNextMessage()
    {
        var next = Group.GetNext().Value;
        while (next is { WasExecuted: true })
        {
            KalnViewLogger.Log(
                "GenericGroupHandlerBase: Next message in Group already executed (execution out of order?)", LogTopic.BattleVisuals, LogLevel.Warning,
                StackDict.New("name", Name, "messagePath", next.GetPath()));
            Group.SkipNextMessage();
            next = Group.GetNext().Value;
        }
        _nextMessage = next;
        _isFinishedInternal = next == null;
        try
        {
            if (next == null)
            {
                OnFinishedInternal();
                return;
            }
            NextMessageInfo(next);
        }
        catch (Exception e)
        {
            MessagePlaying.Report(e, Name, next ?? Group);
            _isExecutionPaused = true;
            ResumeExecution();
        }
        if (!_isExecutionPaused) ResumeExecutionInternal();
    }

    private void ResumeExecutionInternal()
    {
        if (_nextMessage is not { } message) return;
        _isExecutionPaused = false;
        _nextMessage = null;
        var ticket = _ticket = new();
        try
        {
            if (message.IsStep) ExecuteStepInternal(message);
            else ExecuteGroupInternal(message);
        }
        catch (Exception e)
        {
            MessagePlaying.Report(e, Name, message);
            if (_ticket != ticket) return;
            _ticket = null;
            GoOnAfter(message);
        }
    }
}

/// <summary>Plays groups that need no special handling.</summary>
public sealed class GenericGroupHandler(IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory)
    : GenericGroupHandlerBase(stepHandlerFactory, groupHandlerFactory)
{
    protected override void AbortInternal() { }
}
