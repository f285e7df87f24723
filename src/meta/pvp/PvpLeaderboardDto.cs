namespace KalnMeta;

/// <summary>A leaderboard as the player sees it. Positions count from 0.</summary>
public class PvpLeaderboardDto
{
    public int? heroPosition;
    /// <summary>Rating or score.</summary>
    public int? heroRating;
    public List<PvpLeaderboardPlayerDto> topPlayersLocalGroup = [];
    /// <summary>Those around the player.</summary>
    public List<PvpLeaderboardPlayerDto> localPlayers = [];
    public List<PvpLeaderboardPlayerDto> topPlayersTopGroup = [];
}

public class PvpLeaderboardPlayerDto
{
    public string? userId;
    public string? displayName;
    /// <summary>Or score.</summary>
    public int rating;
    public int position;
    public string? visualPosition;
    public bool isPlayer;
    public AvatarData avatar;
    public DamageTiebreakerDto? tiebreaker;
}
