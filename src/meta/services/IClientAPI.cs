namespace KalnMeta;

/// <summary>Requests to the server outside the queue of game events.</summary>
public interface IClientAPI;
