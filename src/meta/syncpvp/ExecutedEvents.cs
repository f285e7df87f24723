using KalnBattle;
using KalnCore;

namespace KalnMeta;

public enum SyncPvpEventIdempotence
{
    /// <summary>The action is known already and is not executed again.</summary>
    Idempotent = 0,
    New = 1,
    /// <summary>Another action has the same index.</summary>
    Collision = 2,
}

/// <summary>The actions of a match that this device has sent or executed.</summary>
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

    /// <summary>Checks an action that came from the service. If it is known, it now counts as acknowledged.</summary>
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
        // The player and the service have ended the turn at the same moment. The service's action replaces the player's.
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
