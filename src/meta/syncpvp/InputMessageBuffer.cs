using KalnCore;

namespace KalnMeta;

/// <summary>Brings actions into the order of their indices, and lets each through once.</summary>
public class InputMessageBuffer(IKalnLogger logger)
{
    private readonly SortedDictionary<int, GameActionData> _bufferedMessages = [];
    private int _nextInOrderMessageToExecute;

    /// <param name="executionAction">Must not come back here.</param>
    /// <returns>How many actions wait for others before them.</returns>
    public int ExecuteOrBuffer(GameActionData gameActionData, Action<GameActionData>? executionAction)
    {
        if (gameActionData.actionIndex < _nextInOrderMessageToExecute || !_bufferedMessages.TryAdd(gameActionData.actionIndex, gameActionData))
            return _bufferedMessages.Count;
        if (_bufferedMessages.Count > 1) logger.Log($"{_bufferedMessages.Count} messages in game action buffer.", LogTopic.SyncPvp, LogLevel.Warning);
        while (_bufferedMessages.Remove(_nextInOrderMessageToExecute, out var next))
        {
            // First, so that an action that fails is not executed again.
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
