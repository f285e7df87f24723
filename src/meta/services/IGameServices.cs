namespace KalnMeta;

/// <summary>The account at the server, and the sign-in services.</summary>
public interface IGameServices;
