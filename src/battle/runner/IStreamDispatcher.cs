namespace KalnBattle;

/// <summary>Passes the output stream on to all listeners, in the order of their subscription.</summary>
public interface IStreamDispatcher : IStreamListener
{
    void Subscribe(IStreamListener listener);
    void Unsubscribe(IStreamListener listener);
    void Clear();

    /// <summary>The number of messages so far. As long as it stays the same, nothing has happened in the battle.</summary>
    int Count { get; }
}

public interface ISystemActionListener
{
    void EndTurnAutomatically(PlayerId playerId);
}

/// <summary>Passes the battle's own actions on to all listeners.</summary>
public interface ISystemActionDispatcher : ISystemActionListener
{
    void Subscribe(ISystemActionListener listener);
}
