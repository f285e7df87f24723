using KalnCore;

namespace KalnMeta;

/// <summary>Executes actions in the order of their indexes, each of them once.</summary>
public class InputMessageBuffer(IKalnLogger logger)
{
    private readonly SortedDictionary<int, GameActionData> _bufferedMessages = [];
    private int _nextInOrderMessageToExecute;

    /// <param name="executionAction">Executes an action. It must not call this method again.</param>
    /// <returns>The number of actions that wait for earlier ones.</returns>
    public int ExecuteOrBuffer(GameActionData gameActionData, Action<GameActionData>? executionAction)
    {
        if (gameActionData.actionIndex < _nextInOrderMessageToExecute || !_bufferedMessages.TryAdd(gameActionData.actionIndex, gameActionData))
            return _bufferedMessages.Count;
        if (_bufferedMessages.Count > 1) logger.Log($"{_bufferedMessages.Count} messages in game action buffer.", LogTopic.SyncPvp, LogLevel.Warning);
        while (_bufferedMessages.Remove(_nextInOrderMessageToExecute, out var next))
        {
            // Raised before the call, so that an action that fails is not executed again.
            _nextInOrderMessageToExecute++;
            executionAction?.Invoke(next);
        }
        if (_bufferedMessages.Count > 0) logger.Log("Found message out of order in buffer. Breaking and awaiting more messages.", LogTopic.SyncPvp, LogLevel.Warning);
        return _bufferedMessages.Count;
    }

    public void Clear()
    {
        _bufferedMessages.Clear();
        _nextInOrderMessageToExecute = 0;
    }
}
