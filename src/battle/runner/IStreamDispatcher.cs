namespace KalnBattle;

/// <summary>Passes the output stream on to each of its listeners, in the order of subscription.</summary>
public interface IStreamDispatcher : IStreamListener
{
    void Subscribe(IStreamListener listener);
    void Unsubscribe(IStreamListener listener);
    void Clear();

    /// <summary>How much has been told so far. While it stays the same, nothing has happened.</summary>
    int Count { get; }
}

public interface ISystemActionListener
{
    void EndTurnAutomatically(PlayerId playerId);
}

/// <summary>Passes on what it is told to each of its listeners.</summary>
public interface ISystemActionDispatcher : ISystemActionListener
{
    void Subscribe(ISystemActionListener listener);
}
