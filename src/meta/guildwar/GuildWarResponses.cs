/*
 * Plain data shapes for the server's answers about a guild war: the state of members, activity
 * logs, preparation, battlefield levels and the outcome of a battle. Newtonsoft.Json fills the
 * public fields by name, so renaming one breaks the link to its JSON property. Reference fields
 * are nullable, because an answer may omit them, and readers must check before use.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

public class GetGuildWarStatusResponseDto
{
    /// <summary>
    /// When this is null, FetchGuildWarStatus reports null to its caller, just as it does for an
    /// error.
    /// </summary>
    public GuildWarStatusDto? guildWarStatus;
}

public class GuildWarStatusDto
{
    /// <summary>
    /// A null list is turned into an empty one when GuildWarSharedProgression describes the status.
    /// </summary>
    public List<GuildWarMemberStatusDto>? members;
    public PowerRatioDto? enemyPowerRatio;
    public PowerRatioDto? friendlyPowerRatio;
}

/// <summary>The power that is left, compared with the full one.</summary>
public class PowerRatioDto
{
    /// <summary>
    /// With 30 of 120 left, Ratio gives 25. The cast to float comes before the division, as whole
    /// numbers would give 0 here.
    /// </summary>
    public int current;
    public int total;

    /// <summary>In percent.</summary>
    [JsonIgnore] public float Ratio => total == 0 ? 0 : (float)current / total * 100;
}

public class GuildWarMemberStatusDto
{
    public string? userId;
    public string? displayName;
    /// <summary>
    /// Arrives as text and becomes a role through GuildMemberRoleExtensions.Parse.
    /// </summary>
    public string? role;
    /// <summary>Milliseconds since 1970.</summary>
    public long lastActivityOn;
    public int totalAttemptsLeft;
    public bool optedIn;
    public int claimedPowerLevel;
    /// <summary>
    /// Subtracted from totalUnits to get the units that can still fight: 12 in total with 5
    /// exhausted leaves 7.
    /// </summary>
    public int numExhaustedUnits;
    public int totalUnits;
    public bool leftWar;
    public string? avatarUnitId;
    public string? avatarFrameId;
    public int score;

    public AvatarData CreateAvatarData() => AvatarData.CreateOrDefault(avatarUnitId, avatarFrameId);
}

public class GetGuildWarActivityLogsResponseDto
{
    public List<AGuildWarActivityLogEntryDto>? activityLogs;
    public List<GuildWarActivityLogPlayerDataDto>? playerData;
    public List<GuildWarActivityLogGuildDataDto>? guildData;
}

/// <summary>A player who is named in an activity log.</summary>
public class GuildWarActivityLogPlayerDataDto
{
    public string? userId;
    public string? displayName;
    public string? avatarUnitId;
    public string? avatarFrameId;

    public AvatarData CreateAvatarData() => AvatarData.CreateOrDefault(avatarUnitId, avatarFrameId);
}

public class GuildWarActivityLogGuildDataDto
{
    public string? guildId;
    public int teamIndex;
    public string? name;
    public string? icon;
    /// <summary>
    /// The attribute passes ACTIVE to the converter's constructor.
    /// </summary>
    [JsonConverter(typeof(DefaultEnumJsonParser), GuildStatus.ACTIVE)] public GuildStatus guildStatus;
}

public class FetchGuildWarPreparationDataResponseDto
{
    public GuildWarTeamDto? team;
    public long lastGuildWarEventId;
    public int battlefieldLevel;
}

public class FetchGuildWarBattlefieldLevelGuildDistributionResponseDto
{
    /// <summary>
    /// Handed to the caller unchanged, so null here looks the same as a failed request.
    /// </summary>
    public List<GuildDistributionDto>? levels;
}

/// <summary>How many guilds fight on a battlefield level.</summary>
public class GuildDistributionDto
{
    public int battlefieldLevel;
    public int numGuilds;
}

public class CompleteGuildWarLocationResponseDto
{
    public GuildWarBattleScoreBreakdownDto? scores;
    public bool participated;
    public bool participatedBattle;
    public GuildWarCurrencyBreakdownDto? currencyReward;
}

public class GuildWarBattleScoreBreakdownDto
{
    /// <summary>The score of this battle.</summary>
    public int score;
    public int totalTeamScore;
    /// <summary>
    /// This breakdown and the three after it can each be null, so test each one before reading its
    /// score.
    /// </summary>
    public WarZoneEliminationScoreDto? warZoneElimination;
    public LineupEliminationScoreDto? lineupElimination;
    public EnemyEliminationScoreDto? enemyElimination;
    public FirstLineupEliminationScoreDto? firstLineupElimination;
}

public class WarZoneEliminationScoreDto
{
    public int score;
}

public class LineupEliminationScoreDto
{
    public int score;
    public int attempt;
    public int unitsLost;
}

public class EnemyEliminationScoreDto
{
    public int score;
    public int enemiesKilled;
}

public class FirstLineupEliminationScoreDto
{
    public int score;
}

public class GuildWarCurrencyBreakdownDto
{
    public int amount;
    public int participationAmount;
    public EnemyEliminationCurrencyDto? enemyElimination;
}

public class EnemyEliminationCurrencyDto
{
    public int amount;
    public int enemiesKilled;
}
