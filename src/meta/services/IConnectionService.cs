namespace KalnMeta;

/// <summary>The game's connection to the server.</summary>
public interface IConnectionService
{
    bool IsOnline();
}
