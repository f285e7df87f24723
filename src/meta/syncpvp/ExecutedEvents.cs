using KalnBattle;
using KalnCore;

namespace KalnMeta;

public enum SyncPvpEventIdempotence
{
    /// <summary>The action is known.</summary>
    Idempotent = 0,
    New = 1,
    /// <summary>Another action has its place.</summary>
    Collision = 2,
}

/// <summary>Every action of a match that this device has sent or executed.</summary>
public class ExecutedEvents(IKalnLogger logger)
{
    private sealed class ExecutedEvent(GameActionData gameActionData, bool serverAcknowledged)
    {
        public readonly GameActionData gameActionData = gameActionData;
        public bool serverAcknowledged = serverAcknowledged;
    }

    private readonly OrderedDictionary<string, ExecutedEvent> _executedEvents = [];
    private readonly Dictionary<int, string> _executedEventsByIndex = [];

    public void ClientAdd(GameActionData gameActionData) => Add(gameActionData, serverAcknowledged: false);
    public void ServerAdd(GameActionData gameActionData) => Add(gameActionData, serverAcknowledged: true);
    public bool Contains(string eventId) => _executedEvents.ContainsKey(eventId);

    /// <summary>An action that is known is acknowledged by this.</summary>
    public SyncPvpEventIdempotence CheckIdempotence(GameActionData gameActionData)
    {
        if (_executedEvents.TryGetValue(gameActionData.eventId, out var known))
        {
            known.serverAcknowledged = true;
            return SyncPvpEventIdempotence.Idempotent;
        }
        if (!_executedEventsByIndex.TryGetValue(gameActionData.actionIndex, out var otherId)) return SyncPvpEventIdempotence.New;
        var other = _executedEvents[otherId].gameActionData;
        if (other.gameMessage is not EndTurnMessage || gameActionData.gameMessage is not EndTurnMessage || other.userId != gameActionData.userId)
            return SyncPvpEventIdempotence.Collision;
        // The service ended the turn in the same moment.
        logger.Log("Replacing event on index: " + gameActionData.actionIndex, LogTopic.SyncPvp, LogLevel.Info);
        _executedEvents.Remove(otherId);
        _executedEventsByIndex.Remove(gameActionData.actionIndex);
        ServerAdd(gameActionData);
        return SyncPvpEventIdempotence.Idempotent;
    }

    public List<GameActionData> GetAllUnacknowledgedGameActions() =>
        [.. _executedEvents.Values.Where(executed => !executed.serverAcknowledged).Select(executed => executed.gameActionData)];

    private void Add(GameActionData gameActionData, bool serverAcknowledged)
    {
        _executedEvents.Add(gameActionData.eventId, new(gameActionData, serverAcknowledged));
        _executedEventsByIndex.Add(gameActionData.actionIndex, gameActionData.eventId);
    }
}
