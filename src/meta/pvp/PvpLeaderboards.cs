namespace KalnMeta;

/// <summary>The latest downloaded table of a leaderboard. Positions count from 0.</summary>
public class PvpLeaderboardDto
{
    public int? heroPosition;
    public int? heroRating;
    public List<PvpLeaderboardPlayerDto> topPlayersLocalGroup = [];
    /// <summary>The players around this one.</summary>
    public List<PvpLeaderboardPlayerDto> localPlayers = [];
    public List<PvpLeaderboardPlayerDto> topPlayersTopGroup = [];
    public List<PvpOpponentProgressionData> topPlayersOpponentData = [];

    public bool HasData() => topPlayersLocalGroup.Count + localPlayers.Count + topPlayersTopGroup.Count + topPlayersOpponentData.Count > 0;

    public void Reset()
    {
        (heroPosition, heroRating) = (null, null);
        topPlayersLocalGroup.Clear();
        localPlayers.Clear();
        topPlayersTopGroup.Clear();
        topPlayersOpponentData.Clear();
    }
}

public class PvpLeaderboardPlayerDto
{
    public string? userId;
    public string? displayName;
    /// <summary>The rating, or the score for leaderboards of events.</summary>
    public int rating;
    public int position;
    /// <summary>The position as a text; null in the arena.</summary>
    public string? visualPosition;
    public bool isPlayer;
    public AvatarData avatar;
    public DamageTiebreakerDto? tiebreaker;

    public override string ToString() =>
        $"userId: {userId}, displayName: {displayName}, rating: {rating}, position: {position}, isPlayer: {isPlayer}, " +
        $"avatar.AvatarId: {avatar.AvatarId}, avatar.FrameId: {avatar.FrameId}, tiebreaker: {tiebreaker}";
}

/// <summary>The players with the most trophies in all seasons.</summary>
public class PvpTrophyLeaderboardDto
{
    public int? heroPosition;
    public List<PvpTrophyLeaderboardPlayerDto> topPlayers = [];
    public List<PvpTrophyLeaderboardPlayerDto> localPlayers = [];

    public bool HasData() => topPlayers.Count + localPlayers.Count > 0;

    public void Reset()
    {
        heroPosition = 0;
        topPlayers.Clear();
        localPlayers.Clear();
    }
}

public class PvpTrophyLeaderboardPlayerDto
{
    public string? userId;
    public string? displayName;
    public string? titleId;
    public int trophyScore;
    public int position;
    public bool isPlayer;
    public AvatarData avatar;
}
