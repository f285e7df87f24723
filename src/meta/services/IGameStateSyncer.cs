namespace KalnMeta;

public interface IGameStateSyncer
{
    /// <summary>Asks the server for the player's full state now.</summary>
    void SyncGameState();
}
