using System.Diagnostics.CodeAnalysis;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>
/// Plays the stream of the battle, one message after another. It lags behind the simulation, which fills it at the same time. If a message fails, the next one is played all the same.
/// </summary>
public sealed class MessageExecutionQueue : IMessageProcessor, IMessageQueueStatusProvider
{
    private const float NoActivityTimeoutSeconds = 10;

    private readonly IKalnLogger _logger;
    private readonly IGroupHandlerFactory _groupHandlerFactory;
    private readonly IStepHandlerFactory _stepHandlerFactory;
    private readonly IPeekingStepHandlerFactory _peekingStepHandlerFactory;
    private readonly Action? _onFinishedLastMessageInQueue;
    private readonly Queue<IMessage> _messages = [];
    private readonly ManualStopwatch _noActivityStopwatch = new();
    private readonly bool _disableTimeouts;
    private bool _currentlyProcessingMessage, _isPulling, _isStopped;
    private string _lastActivity = "", _lastActivityStep = "";

    /// <param name="onFinishedLastMessageInQueue">Called each time when all messages have been shown.</param>
    public MessageExecutionQueue(
        IKalnLogger logger, IGroupHandlerFactory groupHandlerFactory, IStepHandlerFactory stepHandlerFactory,
        IPeekingStepHandlerFactory peekingStepHandlerFactory, Action? onFinishedLastMessageInQueue, bool disableTimeouts)
    {
        (_logger, _groupHandlerFactory, _stepHandlerFactory) = (logger, groupHandlerFactory, stepHandlerFactory);
        (_peekingStepHandlerFactory, _onFinishedLastMessageInQueue, _disableTimeouts) =
            (peekingStepHandlerFactory, onFinishedLastMessageInQueue, disableTimeouts);
        groupHandlerFactory.RegisterActivityListener(OnActivity);
        groupHandlerFactory.RegisterActivityStepListener(OnActivityStep);
        stepHandlerFactory.RegisterActivityListener(OnActivity);
        stepHandlerFactory.RegisterActivityStepListener(OnActivityStep);
        _noActivityStopwatch.Start();
    }

    public bool IsIdle => _messages.Count == 0 && !_currentlyProcessingMessage;

    /// <summary>The message that is being shown: a whole blow with all that follows from it, or a single step.</summary>
    public IMessage? Playing { get; private set; }

    public void Enqueue(IMessage message)
    {
        Peek(message);
        if (IsSurrender(message))
        {
            EndMatchImmediately(message);
            if (IsIdle) ReportIdle();
            return;
        }
        _messages.Enqueue(message);
        ProcessNextMessages();
    }

    /// <summary>Has to be called once a frame while the battle is not paused.</summary>
    public void Update()
    {
        if (_disableTimeouts || !_currentlyProcessingMessage || _isStopped) return;
        _noActivityStopwatch.Update(Math.Min(Clock.Delta, 0.1f));
        if (_noActivityStopwatch.ElapsedSeconds < NoActivityTimeoutSeconds) return;
        _logger.Log(
            $"MessageQueue: BattleVisuals activity timeout detected [{_lastActivity}]", LogTopic.BattleVisuals, LogLevel.Error,
            StackDict.New(
                "TimeWithoutActivity", _noActivityStopwatch.ElapsedSeconds.ToString("0.00"), "lastActivity", _lastActivity,
                "lastActivityStep", _lastActivityStep, "runningGroups", _groupHandlerFactory.GetCurrentlyRunningHandlersString(), "runningSteps",
                _stepHandlerFactory.GetCurrentlyRunningHandlersString()),
            _groupHandlerFactory.GetCurrentlyRunningHandlerString());
        _noActivityStopwatch.Reset();
    }

    /// <summary>Stops after the current message.</summary>
    public void Stop() => _isStopped = true;

    [SuppressMessage("Style", "IDE0060", Justification = "Time stood still both ways.")]
    public void OnApplicationPause(bool pauseStatus) => _noActivityStopwatch.Reset();
    public void OnGamePause() => _noActivityStopwatch.Reset();
    public void OnGameContinue() => _noActivityStopwatch.Restart();

    /// <summary>Handles the part of a message that must not wait until the board has reached it.</summary>
    private void Peek(IMessage message)
    {
        if (message.Step is { } step) PeekStep(step);
        else if (message.Group is { } group) group.GetStepMessagesRecursively((Func<StepMessage, bool>?)null).ForEach(PeekStep);
    }

    private void PeekStep(StepMessage step)
    {
        if (_peekingStepHandlerFactory.CreateHandlerIfNecessary(step.Type) is not { } handler) return;
        try
        {
            handler.Execute(step);
        }
        catch (Exception e)
        {
            MessagePlaying.Report(e, handler.GetType().Name, step);
        }
    }

    private static bool IsSurrender(IMessage message) =>
        message.Step is { Type: StepType.FinishMatch } step && step.Tags.TryGetValue(TagKey.Match_Winner_Reason, out int reason)
        && reason == (int)BattleWinnerReason.EnemySurrendered;

    /// <summary>Ends the match without waiting for the messages that are still playing.</summary>
    private void EndMatchImmediately(IMessage message)
    {
        _logger.Log("Ending match immediately due to surrender message", LogTopic.BattleVisuals, LogLevel.Info);
        _stepHandlerFactory.CreateHandler(message.Step!.Type).Play(message, null);
    }

    // Plays the next messages. Many of them finish at once, so a loop is used instead of recursion.
    private void ProcessNextMessages()
    {
        if (_isPulling) return;
        _isPulling = true;
        try
        {
            while (!_currentlyProcessingMessage && !_isStopped && _messages.TryDequeue(out var message))
            {
                (_currentlyProcessingMessage, Playing) = (true, message);
                if (message.WasExecuted) OnMessageFinishedProcessing(message); // a group without content
                else if (message.Group is { } group) _groupHandlerFactory.CreateHandler(group).Play(message, OnMessageFinishedProcessing);
                else _stepHandlerFactory.CreateHandler(message.Step!.Type).Play(message, OnMessageFinishedProcessing);
            }
        }
        finally
        {
            _isPulling = false;
        }
    }

    private void OnMessageFinishedProcessing(IMessage message)
    {
        (_currentlyProcessingMessage, Playing) = (false, null);
        ProcessNextMessages();
        if (IsIdle) ReportIdle();
    }

    private void ReportIdle()
    {
        try
        {
            _onFinishedLastMessageInQueue?.Invoke();
        }
        catch (Exception e)
        {
            MessagePlaying.Report(e, "OnFinishedLastMessageInQueue", null);
        }
    }

    private void OnActivity(string activityName)
    {
        (_lastActivity, _lastActivityStep) = (activityName, "start");
        _noActivityStopwatch.Restart();
    }

    private void OnActivityStep(string stepName) => _lastActivityStep = stepName;
}

/// <summary>Combines a handler and its message to an action for a sequence.</summary>
public sealed class QueueableMessage(IMessageHandler stepHandler, IMessage message) : IQueueableAction
{
    public void Start(Action? onActionFinished)
    {
        // The sequence was built in advance, and the message may have been shown by other code since then.
        if (message.WasExecuted) onActionFinished?.Invoke();
        else stepHandler.Play(message, _ => onActionFinished?.Invoke());
    }

    public void Abort() => stepHandler.Abort();
}

internal static class MessagePlaying
{
    /// <summary>Plays a message and calls back exactly once, even if the handler fails or calls back twice, so that the stream can't get stuck.</summary>
    public static void Play(
        this IMessageHandler handler, IMessage message, Action<IMessage>? onFinished, Dictionary<VisualsInputType, object>? input = null)
    {
        var isFinished = false;
        try
        {
            handler.Execute(message, Finish, input);
        }
        catch (Exception e)
        {
            Report(e, handler.Name, message);
            try
            {
                handler.Abort();
                (handler as AGroupHandlerBase)?.GiveUp();
            }
            catch (Exception abortion)
            {
                Report(abortion, handler.Name, message);
            }
            Finish(message);
        }

        void Finish(IMessage finished)
        {
            if (isFinished) return;
            isFinished = true;
            onFinished?.Invoke(finished);
        }
    }

    public static void Report(Exception e, string handler, IMessage? message) =>
        KalnViewLogger.Log(
            $"Playing the battle's stream failed in {handler}: {e.Message}", LogTopic.BattleVisuals, LogLevel.Error,
            StackDict.New("messagePath", message?.GetPath(), "exception", e.ToString()));
}
