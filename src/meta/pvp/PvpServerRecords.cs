/*
 * Holds the shapes of the server's arena answers: the player's state with its seasons and leagues,
 * the encounters, and the rows of the leaderboards. The classes carry data and hardly any logic.
 * PvpServerResponseTranslator and PvpProgression copy most of it into the client's own types, but
 * PvpLeagueDto objects are kept as they are in the player's data, so a change to their fields also
 * changes what is saved.
 */
namespace KalnMeta;

/// <summary>The arena's state as the server sends it. Times are in milliseconds since 1970.</summary>
public class PvpStateDto
{
    public int rating;
    public string? titleId;
    public List<PvpEncounterDto>? pvpEncounters;
    public string? encounterSetId;
    /// <summary>
    /// If this is missing, the latest season number that the client knows stays valid.
    /// </summary>
    public PvpSeasonStateDto? season;
    public List<PvpSeasonResultResponseDto?>? seasonResults;
    public PvpStatsDto? pvpStats;
    public int actualGroupSize;
    /// <summary>
    /// Stored only together with pvpLeagues and sent with the next request, so it names the list
    /// that the client really holds.
    /// </summary>
    public string? leaguesVersion;
    /// <summary>Null if the client already has the current ones.</summary>
    public List<PvpLeagueDto>? pvpLeagues;
    public int trophies;
    /// <summary>
    /// Copied even if it is null, so a state without a reward removes the earlier one.
    /// </summary>
    public EligibleForPvpTierReward? tierReward;
    /// <summary>The seasons by their numbers.</summary>
    public Dictionary<string, SeasonDataDto>? seasonData;
}

public class PvpSeasonStateDto
{
    public int season;
}

public class PvpStatsDto
{
    public int highestRating;
}

public class SeasonDataDto
{
    /// <summary>
    /// Replaces the number that the client has counted itself.
    /// </summary>
    public int wins;
    public int leagueIndex;
    /// <summary>
    /// Used only while the client's season has no position; null and negative values are skipped.
    /// </summary>
    public int? playerPosition;
    public long seasonStartedOn;
    public long seasonEndOn;
    /// <summary>
    /// From this moment on, Season.DidSeasonToggleYet is true for this season, whether or not
    /// seasonEndOn has been reached.
    /// </summary>
    public long seasonTogglesOn;
    public long nextSeasonStartOn;
    public PvpLeagueDto? leagueConfig;
}

public class PvpLeagueDto
{
    /// <summary>
    /// Both values stand for a border that does not exist, so the methods below must be asked
    /// before a position is compared. The number 0 in underPositionDemoted is a real border: a new
    /// league without a value there would demote everyone behind position 0.
    /// </summary>
    public const int CANNOT_BE_PROMOTED = 0, CANNOT_BE_DEMOTED = 9999999;

    public string? leagueVisualId;
    /// <summary>Players at positions below this one are promoted.</summary>
    public int overPositionPromoted;
    /// <summary>Players at positions above this one are demoted.</summary>
    public int underPositionDemoted;
    public int idealSize;
    public List<PvpLeagueSeasonEndPosition> leagueSeasonEndPositions = [];
    /// <summary>
    /// Season adds up the victories of all tiers to get the maximum: tiers of 3 and 2 victories
    /// give 5.
    /// </summary>
    public List<PvpTierDto> tiers = [];

    /// <summary>
    /// Positions count from 0 and the border itself is excluded. With overPositionPromoted at 3,
    /// positions 0, 1 and 2 rise.
    /// </summary>
    public bool CanPlayerBePromoted() => overPositionPromoted != CANNOT_BE_PROMOTED;
    /// <summary>
    /// Here too the border itself is excluded. With underPositionDemoted at 6, position 6 stays and
    /// 7 falls.
    /// </summary>
    public bool CanPlayerBeDemoted() => underPositionDemoted != CANNOT_BE_DEMOTED;
}

public class PvpTierDto
{
    /// <summary>The number of victories that fill the tier.</summary>
    public int ratingDelta;
    public KalnPvpRewardDto? reward;
}

public class PvpLeagueSeasonEndPosition
{
    public int position;
    public int trophyPoints;
    public string? titleId;
    public string? trophyVisualId;
    public KalnPvpRewardDto? reward;
}

public class KalnPvpRewardDto
{
    public ChestId chestId;

    public override string ToString() => $"chestId: {chestId}";
}

public class EligibleForPvpTierReward
{
    public int tierIndex;
    public KalnPvpRewardDto? reward;
}

public class PvpSeasonResultResponseDto
{
    public int season;
    public int newRating;
    public int finalRating;
    public int finalTier;
    /// <summary>
    /// Becomes trophiesGained in the client's result.
    /// </summary>
    public int finalPoints;
    public int finalPosition;
    public int numPlayers;
    public string? trophyId;
    public string? finalTitleId;
    public bool titleUpgraded;
    public PvpSeasonEndReward? seasonReward;
    public int newLeagueIndex;
    public int finalLeagueIndex;
    public bool hasClaimed;
}

public class PvpSeasonEndReward
{
    public KalnPvpRewardDto? reward;
}

public class PvpEncounterDto
{
    public int ratingGain;

    /// <summary>The change of the rating after a defeat, below 0.</summary>
    public int ratingLoss;
    public int reducedRatingLoss;
    /// <summary>
    /// A missing opponent is replaced by an empty one, so the encounter stays in the list and the
    /// ids of the others don't shift.
    /// </summary>
    public PvpOpponentDto? opponent;
    public string? boardId;
    public int spawnPointsSet;
}

public class PvpOpponentDto
{
    public string? userId;
    public string? displayName;
    public string? avatar;
    public string? avatarFrameId;
    public string? pvpTitleId;
    public int rating;
    public int level;
    public UnitsDto? units;
    public ItemsDto? items;
    public int position;

    public AvatarData CreateAvatarData() => AvatarData.CreateOrDefault(avatar, avatarFrameId);
}

public class PvpPositionBuff;

public class PvpLeaderboardResponseDto
{
    /// <summary>
    /// Null means that the player has no rank and clears the stored position.
    /// </summary>
    public int? myRank;
    public int? myPoints;
    public List<PvpLeaderboardResponsePlayerDto>? topPlayersLocalGroup;
    public List<PvpLeaderboardResponsePlayerDto>? topPlayersTopGroup;
    public List<PvpLeaderboardResponsePlayerDto>? local;
    public List<PvpOpponentDto>? topPlayersOpponentData;
}

public class PvpLeaderboardResponsePlayerDto
{
    public string? userId;
    public string? displayName;
    public int rating;
    public int position;
    public string? avatarId;
    public string? avatarFrameId;
    public DamageTiebreakerDto? tiebreaker;

    public AvatarData CreateAvatarData() => AvatarData.CreateOrDefault(avatarId, avatarFrameId);
}

/// <summary>Decides the order of players with equal ratings.</summary>
public class DamageTiebreakerDto
{
    public int damageDealt;
    public int damageTaken;
    public int tiebreakerScore;

    public override string ToString() => $"damageDealt: {damageDealt}, damageTaken: {damageTaken}, tiebreakerScore: {tiebreakerScore}";
}

public class PvpTrophyLeaderboardResponseDto
{
    public int? myRank;
    /// <summary>
    /// Entries may be null; they are left out when the table is filled.
    /// </summary>
    public List<PvpTrophyLeaderboardResponsePlayerDto?>? top;
    public List<PvpTrophyLeaderboardResponsePlayerDto?>? local;
}

public class PvpTrophyLeaderboardResponsePlayerDto
{
    public string? userId;
    public string? displayName;
    public string? pvpTitleId;
    /// <summary>
    /// Becomes trophyScore in the client's row.
    /// </summary>
    public int pvpTotalPoints;
    public int position;
    public string? avatarId;
    public string? avatarFrameId;

    public AvatarData CreateAvatarData() => AvatarData.CreateOrDefault(avatarId, avatarFrameId);
}
