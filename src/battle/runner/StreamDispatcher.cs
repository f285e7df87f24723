/*
 * Relays battle events synchronously to subscribed listeners, in the order in which they
 * subscribed. An exception from one listener keeps the later ones from getting the event.
 */
namespace KalnBattle;

public class StreamDispatcher : IStreamDispatcher
{
    private readonly List<IStreamListener> _listeners = [];

    /// <summary>
    /// Rises before the listeners are called, so they already see the new value. A group with two
    /// actions adds 3, because its finish is not counted.
    /// </summary>
    public int Count { get; private set; }

    public void Subscribe(IStreamListener listener)
    {
        if (!_listeners.Contains(listener)) _listeners.Add(listener);
    }

    public void Unsubscribe(IStreamListener listener) => _listeners.Remove(listener);

    /// <summary>
    /// Count is not reset here.
    /// </summary>
    public void Clear() => _listeners.Clear();

    public void StartGroup(GroupType groupType, EntityId entityId, string? sourceId, EntityId? initialTarget)
    {
        Count++;
        foreach (var listener in _listeners) listener.StartGroup(groupType, entityId, sourceId, initialTarget);
    }

    public void FinishGroup()
    {
        foreach (var listener in _listeners) listener.FinishGroup();
    }

    public void Action(StepType actionType, EntityId entityId, OrderedDictionary<TagKey, int> tags)
    {
        Count++;
        // All listeners get the same tags instance, so a change by one is seen by the next.
        foreach (var listener in _listeners) listener.Action(actionType, entityId, tags);
    }
}

/// <summary>Passes the battle's own actions on to all listeners.</summary>
public class SystemActionDispatcher : ISystemActionDispatcher
{
    private readonly List<ISystemActionListener> _listeners = [];

    public void Subscribe(ISystemActionListener listener)
    {
        if (!_listeners.Contains(listener)) _listeners.Add(listener);
    }

    public void EndTurnAutomatically(PlayerId playerId)
    {
        // A listener must not subscribe another one during this call, because changing the list
        // breaks the enumeration.
        foreach (var listener in _listeners) listener.EndTurnAutomatically(playerId);
    }
}
