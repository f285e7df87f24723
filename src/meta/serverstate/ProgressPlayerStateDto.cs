/*
 * Gives the JSON of the player's state a typed form: public fields, with no logic beyond one
 * derived date and two ToString methods. ProgressPlayerStateDto gathers the sections for
 * campaigns, quests, waves, PvP and guilds, while live events, leaderboards and guild bosses have
 * their own top classes. The discrepancy validators read live events and leaderboards from here as
 * the server's side of a comparison. Under Json.NET's defaults a field's name is its JSON key, so
 * renaming one silently drops its value. A key missing from the JSON leaves the field as
 * initialized.
 */
using KalnBattle;
using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

public class ProgressPlayerStateDto
{
    public CampaignProgressionPlayerStateDto? campaigns;
    public QuestProgressionPlayerStateDto? quests;
    public WaveProgressionPlayerStateDto? waves;
    public TreasureBeachProgressionPlayerStateDto? treasureBeach;
    public PvpPlayerStateDto? pvpState;
    public SyncPvpPlayerStateDto? syncPvpProgress;
    public PlayerState.GuildStateDto? guildState;
    public GuildWarPlayerStateDto? guildWarState;
}

/// <summary>The player's campaigns, by type and then by the id of the campaign.</summary>
public class CampaignProgressionPlayerStateDto : Dictionary<CampaignType, Dictionary<string, CampaignPlayerStateDto>>;

public class CampaignPlayerStateDto
{
    public List<CampaignLevelPlayerStateDto>? battles;
    public CampaignStarChestsDto? claimedStarChests;
}

/// <summary>
/// The Machines of War check compares levels of this type by stars and lightningVictory alone;
/// wins, losses and tokens may differ between client and server without a warning.
/// </summary>
public class CampaignLevelPlayerStateDto
{
    public int stars;
    public int timesLost;
    public int timesWon;
    public DailyAttemptsDto? tokens;
    /// <summary>
    /// Has three states. Validate treats null and false as different values, so null on the server
    /// against false on the client counts as a difference.
    /// </summary>
    public bool? lightningVictory;
}

/// <summary>How many star chests the player has claimed, by part of the campaign.</summary>
public class CampaignStarChestsDto
{
    public Dictionary<string, int> starChestsClaimedPerPart = [];
}

/// <summary>
/// Adds no fields, so its JSON has the same shape as that of a normal campaign level.
/// </summary>
public class CampaignEventLevelPlayerStateDto : CampaignLevelPlayerStateDto;

public class CampaignEventPlayerStateDto
{
    /// <summary>
    /// Both lists start empty, so they can be walked without a null check unless the JSON holds an
    /// explicit null.
    /// </summary>
    public List<CampaignEventLevelPlayerStateDto> standardBattles = [];
    public List<CampaignEventLevelPlayerStateDto> extremisBattles = [];
}

/// <summary>
/// Json.NET reads a class derived from Dictionary as a JSON object whose keys become the entries. A
/// field added here would not be filled; its key would be taken for another entry.
/// </summary>
public class CampaignEventProgressionPlayerStateDto : Dictionary<string, CampaignEventPlayerStateDto>;

public class WaveProgressionPlayerStateDto
{
    public int xp;
    /// <summary>
    /// A state without this key reads as level 1, not as the default of Level.
    /// </summary>
    public Level level = new(1);
    public List<TrackDto> tracks = [];
    public EnergyPlayerStateDto? stamina;
    public HonorYourHeroesStateDto? honorYourHeroes;

    public class TrackDto
    {
        public int currentTierIndex;
        public int currentBattleIndex;
        public List<bool> battleWavesProgress = [];
    }
}

public class HonorYourHeroesStateDto
{
    public int id;
    public int trackIndex;
    public List<UnitDto> units = [];

    public class UnitDto
    {
        public string? unitId;
        public int progressionIndex;
    }
}

public class TreasureBeachProgressionPlayerStateDto
{
    public List<TrackDto> tracks = [];
    public EnergyPlayerStateDto? stamina;

    /// <summary>
    /// Separate from the TrackDto of the waves: both have the tier and battle index, but this one
    /// holds the damage dealt to the current battle in place of flags for waves.
    /// </summary>
    public class TrackDto
    {
        public int currentTierIndex;
        public int currentBattleIndex;
        public int currentBattleDamageDealt;
    }
}

public class PvpPlayerStateDto
{
    public EnergyPlayerStateDto? stamina;
}

public class SyncPvpPlayerStateDto
{
    public List<SyncPvpMatchDto>? matches;
}

public class SyncPvpMatchDto
{
    public string? matchId;
    public bool committed;
    public SyncPvpMatchEndStateDto? matchEndState;
}

public class SyncPvpMatchEndStateDto
{
    public int reason;
    public string? userId;
}

public class GuildBossDto
{
    /// <summary>
    /// The key is a JSON property name, so GuildBossSetId has to be convertible from text. Each
    /// value also carries a setId of its own.
    /// </summary>
    public Dictionary<GuildBossSetId, GuildBossRewardPlayerStateDto>? guildRewards;
    public List<GuildSeasonRewardPlayerStateDto>? guildSeasonRewards;
    public EnergyPlayerStateDto? attempts;
    public EnergyPlayerStateDto? bombAttempts;
}

/// <summary>
/// Shared part of boss and season rewards. The collections in GuildBossDto are declared with the
/// derived classes, so Json.NET knows which one to create without type information in the JSON.
/// </summary>
public class GuildRewardPlayerStateDto
{
    public ChestId guildBossRewardId;
    public string? guildId;
    public Level guildLevel = new(1);
    public int guildXp;
    public int heroLevel;
    public int season;
}

public class GuildBossRewardPlayerStateDto : GuildRewardPlayerStateDto
{
    public TierIndex tierIndex;
    public SetIndex setIndex;
    public GuildBossSetId setId;
    public int setCount;
    public int damageDealt;
    public string? unitBossId;
    public string? bannerId;
}

public class GuildSeasonRewardPlayerStateDto : GuildRewardPlayerStateDto
{
    public TierIndex finalTierIndex;
    public SetIndex finalSetIndex;
    public string? bannerId;
    public int finalPosition;
}

public class GuildWarPlayerStateDto
{
    public List<GuildWarSeasonDto>? seasons;
    public List<GuildWarScheduleEntryDto>? warSchedule;
    public List<GuildWarEndOfWarRewardDto>? warRewards;
    public List<GuildWarEndOfSeasonRewardDto>? seasonRewards;
    public GuildWarEligibilityDto? guildWarEligibility;
}

/// <summary>
/// Dates are Unix times in milliseconds, as the conversions in ToString show: 86400000 is 2 January
/// 1970, 00:00 UTC.
/// </summary>
public class GuildWarSeasonDto
{
    public int season;
    public long seasonStartDate;
    public long seasonEndDate;
    public long seasonResultExpectedOn;
    public string? leaderboardId;
    public List<GuildWarSeasonEndRewardConfigDto>? endOfSeasonRewards;
    public long playerFacingSeasonStartDate;

    /// <summary>
    /// Derived from seasonResultExpectedOn, not from seasonEndDate: with an end of 1000 and a
    /// result expected on 5000, the player sees 5000. JsonIgnore keeps this copy out of the written
    /// JSON, where it would be a second key for the same date.
    /// </summary>
    [JsonIgnore] public long playerFacingSeasonEndDate => seasonResultExpectedOn;

    /// <summary>
    /// Prints both pairs of dates in UTC, since the end shown to the player can lie apart from
    /// seasonEndDate.
    /// </summary>
    public override string ToString() =>
        $"GuildWarSeasonDto(season: {season}, start: {seasonStartDate.ToDateTimeUtcFromUnixMs()}, end: {seasonEndDate.ToDateTimeUtcFromUnixMs()}, " +
        $"clientStart: {playerFacingSeasonStartDate.ToDateTimeUtcFromUnixMs()}, clientEnd: {playerFacingSeasonEndDate.ToDateTimeUtcFromUnixMs()})";
}

public class GuildWarScheduleEntryDto
{
    public GuildWarsStatus type;
    public long startDate;
    public long endDate;
    public int season;
    public int phase;

    public override string ToString() =>
        $"GuildWarScheduleEntryDto(season: {season}, phase: {phase}, start: {startDate.ToDateTimeUtcFromUnixMs()}, " +
        $"end: {endDate.ToDateTimeUtcFromUnixMs()}), type: {type}";
}

public class GuildWarEligibilityDto
{
    public int minGuildLevel;
    public int minPowerLevel;
}

public class GuildWarEndOfWarRewardDto
{
    public long receivedOn;
    public string? rewardId;
    public string? currentSeasonEndRewardId;
    public int guildWarCurrency;
    public int score;
    public int finalScore;
    public int scoreFactorPercent;
    public int opponentScore;
    public long rank;
    /// <summary>
    /// Null says that no previous rank was given, which a plain number could not tell from 0.
    /// </summary>
    public long? previousRank;
    public string? yourGuildName;
    public string? yourGuildIcon;
    public string? opponentGuildName;
    public string? opponentGuildIcon;
    /// <summary>
    /// Null when no time of claiming was given, whereas a missing receivedOn reads as 0.
    /// </summary>
    public long? claimedOn;
    public bool participated;
    public bool win;
    public int phase;
    public int numWarsInSeason;
    public int season;
    public GuildWarEndOfWarRewardScoreBreakdownDto? scoreBreakdown;
}

public class GuildInfoDto
{
    public string? guildId;
    public long? lastGiftingRequestAt;
    public long? lastJoinedAt;
    public int freeGuildJoinCounter;
    public List<PlayerState.GuildJoinRequestDto>? joinRequests;
}

public class LiveEventsPlayerStateDto
{
    public List<LiveEventPlayerStateDto>? liveEvents;
    public List<LiveEventId>? completedOffers;
}

public class LiveEventPlayerStateDto
{
    public LiveEventId liveEventId;
    public string? liveEventConfigId;
    /// <summary>
    /// The dates of a live event are held as text, unlike the millisecond numbers of the guild war
    /// classes, so a reader has to parse them before comparing.
    /// </summary>
    public string? startsOn;
    public string? endsOn;
    public string? visibleUntil;
    public bool started;
    public bool claimed;
    public List<LiveEventModuleDto>? modules;
}

/// <summary>A module of a live event; type tells into which class the JSON in module is read.</summary>
public class LiveEventModuleDto
{
    /// <summary>
    /// Kept as text so that a type without an enum value can still be read. ParseLiveEventComponent
    /// ignores case when it turns this into a LiveEventModuleType.
    /// </summary>
    public string? type;
    /// <summary>
    /// Stays unparsed JSON because its class depends on type; LiveEventDiscrepancyValidator parses
    /// the text when it needs the uuid or the whole module. A null module is left out when this
    /// object is written.
    /// </summary>
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)] public JRaw? module;
}

public class LeaderboardsPlayerStateDto
{
    public List<LeaderboardPlayerStateDto>? leaderboards;
}

public class LeaderboardPlayerStateDto
{
    /// <summary>
    /// Pairs this leaderboard with the client's; without an id it is left out of the comparison.
    /// </summary>
    public string? leaderboardId;
    public PeriodStateDto? period;
    public List<LeaderboardRewardScheduleDto>? rewardSchedules;
}

public class PeriodStateDto
{
    public SimpleSchedulerConfigDto? scheduler;
    public List<PvpPositionRewardConfigDto>? rewards;
    public List<PeriodResultDto>? results;
    public string? positionRewardStartTime;
}

public class SimpleSchedulerConfigDto
{
    public long start;
    public long end;
    public long duration;
    public bool skipResetCooldownForNewSlot;
}

public class PvpPositionRewardConfigDto
{
    public int position;
    public string? rewardId;
}

public class PeriodResultDto
{
    public int season;
    public int leagueIndex;
    public int highestPosition;
    public string? rewardId;
    public string? endTime;
}

public class LeaderboardRewardScheduleDto
{
    public bool finalPositionFixed;
    public string? rewardScheduleId;
    public long rank;
    /// <summary>
    /// The one value of a schedule that LeaderboardDiscrepancyValidator compares, after pairing
    /// schedules by rewardScheduleId.
    /// </summary>
    public long score;
    public bool claimed;
    public long numParticipants;
    public string? lastUpdatedOn;
    public string? rewardId;
    public List<LeaderboardRewardConfigDto>? rewards;
    public string? finalPositionAvailableOn;
    public string? endsOn;
    public bool mainSchedule;
}

/// <summary>The reward of a leaderboard from positionAbsolute on, up to the position of the next entry.</summary>
public class LeaderboardRewardConfigDto
{
    public int? positionAbsolute;
    public string? rewardId;
}

public class GuildWarEndOfWarRewardScoreBreakdownDto
{
    public int defeatingUnits;
    public int eliminatingWarZones;
    public int eliminatingLineup;
    public int eliminatingFirstLineup;
    public int winnerTotalCollectionPowerBonus;
}

public class GuildWarEndOfSeasonRewardDto
{
    public int season;
    public string? rewardId;
    public long rank;
    public bool participated;
    public string? guildName;
    public string? guildIcon;
}

// Sections that the server's state may contain, but that have no members.

public class EncounterPlayerStateDto
{
    public class RaidDto;
}

/// <summary>
/// By default Json.NET skips keys that have no member, so a section read into one of these classes
/// loads whatever it contains, and its content is lost when the object is written again.
/// </summary>
public class FtuePlayerStateDto;
public class LiveEventPreviewPlayerStateDto;
public class LiveEventConfigPlayerStateDto;
public class LiveEventEncounterPlayerStateDto;
public class TeaserConfigDto;
public class LocationLockStatusPlayerStateDto;
public class ProductPlayerStateDto;
public class RewardSchedulesPlayerStateDto;
public class RewardScheduleDto;
public class RewardPeriodDto;
public class CooldownDto;
public class UnitPlayDataDto;
public class LevelPlayDataDto;
public class UserEvent;
