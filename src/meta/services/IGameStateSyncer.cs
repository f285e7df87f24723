namespace KalnMeta;

/// <summary>Asks the server for the player's full state.</summary>
public interface IGameStateSyncer;
