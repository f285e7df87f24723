namespace KalnMeta;

/// <summary>Leaderboards and their rewards.</summary>
public interface ILeaderboardProgression;
