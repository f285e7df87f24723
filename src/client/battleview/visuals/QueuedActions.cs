using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>An action that can be started only once and calls back at most once.</summary>
public interface IQueueableAction
{
    void Start(Action? onActionFinished);

    /// <summary>Ends the action without a callback.</summary>
    void Abort();
}

/// <summary>Runs several actions at the same time and calls back when the last one has ended.</summary>
public sealed class ParallelAction : IQueueableAction
{
    private readonly List<IQueueableAction> _actions = [];
    private Action? _onActionFinished;
    private int _pending;
    private bool _isStarted, _isFinished;

    public void Add(IQueueableAction action) => _actions.Add(action);

    public void Start(Action? onActionFinished)
    {
        if (_isStarted)
        {
            Log.Write(LogKind.Warning, "Parallel action was told to start multiple times.");
            return;
        }
        _isStarted = true;
        _onActionFinished = onActionFinished;
        _pending = _actions.Count;
        if (_pending == 0) Finish();
        foreach (var action in _actions.ToArray())
        {
            var done = false;
            action.Start(() =>
            {
                if (!done) _pending--;
                done = true;
                if (_pending == 0) Finish();
            });
        }
    }

    public void Abort()
    {
        if (_isStarted && !_isFinished)
        {
            _isFinished = true;
            foreach (var action in _actions) action.Abort();
        }
        _isFinished = true;
    }

    /// <summary>Starts the actions, and ends when they have ended.</summary>
    public IEnumerator StartAsIEnumerator() => this.StartAndWait();

    private void Finish()
    {
        if (_isFinished)
        {
            Log.Write(LogKind.Warning, "Parallel action already finished but finished again.");
            return;
        }
        _isFinished = true;
        _onActionFinished?.Invoke();
    }
}

/// <summary>Runs actions one after another and calls back after the last one.</summary>
public sealed class SequentialAction : IQueueableAction
{
    private readonly Queue<IQueueableAction> _actionsQueue = [];
    private Action? _onActionFinished;
    private bool _isStarted, _isFinished, _isStepping, _stepAgain;

    public void Enqueue(IQueueableAction action)
    {
        if (_isStarted) Log.Write(LogKind.Warning, "SequentialAction already started, can't add action.");
        else _actionsQueue.Enqueue(action);
    }

    public void Start(Action? onActionFinished)
    {
        if (_isStarted)
        {
            Log.Write(LogKind.Warning, "Sequential action was told to start multiple times.");
            return;
        }
        _isStarted = true;
        _onActionFinished = onActionFinished;
        NextStep();
    }

    /// <summary>Prevents further actions. The current one continues.</summary>
    public void Abort()
    {
        if (_isStarted && !_isFinished)
        {
            foreach (var action in _actionsQueue) action.Abort();
        }
        _isFinished = true;
    }

    /// <inheritdoc cref="ParallelAction.StartAsIEnumerator"/>
    public IEnumerator StartAsIEnumerator() => this.StartAndWait();

    // This is a loop instead of recursion, because hundreds of actions may end at once.
    private void NextStep()
    {
        _stepAgain = true;
        if (_isFinished && _actionsQueue.Count == 0) Log.Write(LogKind.Warning, "Sequential action already finished but finished again");
        if (_isStepping) return;
        _isStepping = true;
        try
        {
            while (_stepAgain && !_isFinished)
            {
                _stepAgain = false;
                if (_actionsQueue.TryDequeue(out var action))
                {
                    action.Start(NextStep);
                }
                else
                {
                    _isFinished = true;
                    _onActionFinished?.Invoke();
                }
            }
        }
        finally
        {
            _isStepping = false;
        }
    }
}

internal static class QueueableActionExtensions
{
    public static IEnumerator StartAndWait(this IQueueableAction action)
    {
        var finished = false;
        action.Start(() => finished = true);
        while (!finished) yield return null;
    }
}
