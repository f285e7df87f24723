namespace KalnMeta;

/// <summary>How far a new player has come.</summary>
public interface IUserFunnelProgression;
