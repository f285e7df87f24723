namespace KalnMeta;

/// <summary>Tells the server what the player has done. The caller has changed and saved the state already.</summary>
public interface IGameEventService;
