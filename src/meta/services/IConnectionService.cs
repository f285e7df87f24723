namespace KalnMeta;

/// <summary>The game's connection to the server.</summary>
public interface IConnectionService
{
    bool IsOnline();
    void RegisterListener(IConnectionStatusListener listener);
    void DeregisterListener(IConnectionStatusListener listener);

    /// <summary>Tells the listeners about all changes since the last frame.</summary>
    void Update();
}

public interface IConnectionStatusListener
{
    void HandleOnConnectionStatusChanged(bool isOnline);
}
