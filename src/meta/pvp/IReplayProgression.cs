namespace KalnMeta;

/// <summary>Replays at the server.</summary>
public interface IReplayProgression;
