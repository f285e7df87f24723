namespace KalnMeta;

/// <summary>The game's connection to the server.</summary>
public interface IConnectionService
{
    bool IsOnline();
    void RegisterListener(IConnectionStatusListener listener);
    void DeregisterListener(IConnectionStatusListener listener);
}

public interface IConnectionStatusListener
{
    void HandleOnConnectionStatusChanged(bool isOnline);
}
