/*
 * Gives the server's answers about guilds, guild bosses, leaderboards, replays and other players a
 * typed form. A response class wraps the classes nested in it, and the data sits in public fields
 * without checks of their own, so code that reads a nullable field has to expect null. The few
 * methods read fields and change nothing. GuildStateDto and GuildJoinRequestDto have namesakes in
 * KalnMeta.PlayerState that hold the player's side; inside KalnMeta the plain names mean the
 * classes here.
 */
using KalnCore;

namespace KalnMeta;

public class GetGuildStateResponseDto
{
    public GuildStateDto? guild;
    public long lastGuildEventId;
    public GuildExtensionsDto? extension;
    public GuildEventsStateDto? guildEventsState;

    /// <summary>
    /// Prefers the id in guildEventsState and falls back to the outer field when that object is
    /// missing. With 7 outside and 9 inside the result is 9, and without the inner object it is 7.
    /// An inner id of 0 is still taken, since only null leads to the fallback.
    /// </summary>
    public long GetLastGuildEventId() => guildEventsState?.lastGuildEventId ?? lastGuildEventId;
}

public class ViewGuildResponseDto
{
    public GuildStateDto? guild;
    public GuildExtensionsDto? extension;
}

/// <summary>
/// The two last ids are plain numbers, so one that the server left out reads as 0. guildChatEventId
/// can be null and so shows whether an id was sent.
/// </summary>
public class GuildEventsStateDto
{
    public long? guildChatEventId;
    public long lastGuildEventId;
    public long lastGuildChatEventId;
}

public class SendGuildChatMessageResponseDto
{
    public GuildEventsStateDto? guildEventsState;

    /// <summary>
    /// Null has two causes that the caller cannot tell apart here: no guildEventsState at all, or
    /// one without a chat event id.
    /// </summary>
    public long? GetEventId() => guildEventsState?.guildChatEventId;
}

/// <summary>A guild with its members.</summary>
public class GuildStateDto
{
    public string? guildId;
    public string? name;
    public int numNameChanges;
    public string? guildTag;
    public string? description;
    public string? icon;
    public string? language;
    public int xp;
    /// <summary>
    /// Starts at 1, so a guild whose level is not sent counts as level 1.
    /// </summary>
    public Level level = new(1);
    public List<GuildLevelUpDto>? guildLevelUps;
    public string? countryCode;
    public List<GuildMemberDto>? members;
    public GuildSettingsDto? guildSettings;
    /// <summary>
    /// GetGuildStateResponseDto and ViewGuildResponseDto have a field of this type beside the guild
    /// as well. Nothing here copies one into the other, so a reader has to know which of the two is
    /// filled.
    /// </summary>
    public GuildExtensionsDto? extension;
    public List<GuildJoinRequestDto>? joinRequests;
    public GuildStatus guildStatus;
    public GuildSuspendedDto? suspension;
}

public class GuildSuspendedDto
{
    public string? message;
    public long createdOn;
}

public class GuildLevelUpDto
{
    public Level level;
    public GuildLevelUpRewardDto? rewards;
}

public class GuildLevelUpRewardDto
{
    public List<RewardDto>? rewards;
}

public class GuildMemberDto
{
    public string? userId;
    public string? displayName;
    public string? avatarUnitId;
    public string? avatarFrameId;
    public string? role;
    public int level;
    /// <summary>
    /// A text, unlike the times of join requests and donations, which are numbers; it must be
    /// converted before the two can be compared.
    /// </summary>
    public string? lastActivityOn;

    /// <summary>
    /// Passes both ids on even when they are null and leaves the choice of a default to
    /// CreateOrDefault.
    /// </summary>
    public AvatarData CreateAvatarData() => AvatarData.CreateOrDefault(avatarUnitId, avatarFrameId);
}

public class GuildSettingsDto
{
    public GuildJoinType guildJoinType;
    public int minLevelCriteria;
    public int maxNumMembers;
}

/// <summary>
/// A request as the guild sees it: userId names the applicant. The class of the same name in
/// KalnMeta.PlayerState names the guild instead. rejectedOn can be null, so a request without a
/// rejection needs no special number.
/// </summary>
public class GuildJoinRequestDto
{
    public string? userId;
    public long appliedOn;
    public long? rejectedOn;
}

public class GetJoinGuildRequestResponseDto
{
    public List<JoinGuildRequestEntryDto>? joinRequests;
}

/// <summary>
/// Brings the applicant's name, level and avatar along, so a list can be shown without looking up
/// each player. GuildJoinRequestDto has just the user's id and the times.
/// </summary>
public class JoinGuildRequestEntryDto
{
    public string? userId;
    public long createdOn;
    public int level;
    public string? displayName;
    public string? avatar;
    public string? avatarFrameId;
}

public class ListGuildsResponseDto
{
    public List<GuildSearchResultDto>? guilds;
}

/// <summary>
/// A guild in short form, with a count of members instead of the members themselves. The entries of
/// both guild leaderboards use it too, so a change here reaches search results and rankings alike.
/// </summary>
public class GuildSearchResultDto
{
    public string? guildId;
    public string? guildTag;
    public string? name;
    public string? description;
    public string? icon;
    public string? countryCode;
    public Level guildLevel = new(1);
    public int numMembers;
    public GuildSettingsDto? guildSettings;
}

/// <summary>Data of the guild's features, such as gifting, the guild boss and quests.</summary>
public class GuildExtensionsDto
{
    public List<GiftingRequestDto>? giftingRequests;
    public GuildBossGameModeDto? guildBossGameMode;
    public int currentRank;
    public int lastGuildWarRank;
    public int totalPlayerPower;
    public List<GuildQuestDto>? quests;
}

public class GuildQuestDto
{
    public QuestDto? quest;
    public int? participationPosition;
    public List<RewardDto>? participationRewards;
    public bool participationLocked;
}

/// <summary>
/// The donations say who gave and when, but not how much, so the progress of a request has to be
/// read from receivedAmount and reward.amount.
/// </summary>
public class GiftingRequestDto
{
    public GiftingRequestRewardDto? reward;
    public int receivedAmount;
    public string? id;
    public string? recipient;
    public long createdAt;
    public List<GiftingRequestDonationDto>? donations;
}

public class GiftingRequestRewardDto
{
    public int amount;
    public string? id;
    public string? type;

    /// <summary>
    /// A constant that does not depend on the type field: the result is Upgrade even when type is
    /// null.
    /// </summary>
    public RewardType GetRewardType() => RewardType.Upgrade;
}

public class GiftingRequestDonationDto
{
    public string? userId;
    public long donatedAt;
}

public class GuildBossGameModeDto
{
    public GuildSeasonDto? season;
    public List<GuildSeasonResultsDto>? seasonResults;
    public List<GuildBossTierDto>? tiers;
    public CurrentGuildBossSetDto? currentSet;
    public long lastGuildBossActivityOn;
}

/// <summary>
/// Holds its times as typed timestamps, while GuildBossSeasonDto has the same four fields as texts,
/// so values cannot be passed from one to the other without conversion.
/// </summary>
public class GuildSeasonDto
{
    public int season;
    public GuildBossSeasonConfigId seasonConfigId;
    public Timestamp<Milliseconds, Server> seasonStartedOn;
    public Timestamp<Milliseconds, Server> seasonEndsOn;
    public Timestamp<Milliseconds, Server> seasonTogglesOn;
    public Timestamp<Milliseconds, Server> nextSeasonStartsOn;
}

public class GuildBossTierDto
{
    public int tier;
    public string? visualsId;
    public List<GuildBossSetDto>? sets;
}

public class GuildBossSetDto
{
    public int set;
    public string? bossLevelId;
}

/// <summary>
/// The set being fought, with the encounters and their hit points. GuildBossSetDto, which is listed
/// under the tiers, has a number and a level id only.
/// </summary>
public class CurrentGuildBossSetDto
{
    public TierIndex tier;
    public SetIndex set;
    public GuildBossSetId setId;
    public int minBombDamage;
    public int maxBombDamage;
    public int loopIndex;
    public string? visualsId;
    public List<GuildBossEncounterDto>? encounters;
}

public class GuildBossEncounterDto
{
    public GuildBossEncounterType type;
    public int encounterId;
    public string? levelId;
    public int enemyHp;
    public int enemyHpLeft;
    public int levelIncreasePerTurnPercent;
    public int power;
    public int enemyLevel;
    public List<GuildBossBattleContributionDto>? battleContributions;
}

public class GuildBossBattleContributionDto
{
    public string? userId;
    public string? startedOn;
    public string? completedOn;
    public int damageDealt;
    public GuildBossDamageType damageType;
    public bool reachedMaxTurnEncounters;
    public string? gameRoundId;
}

public class GuildSeasonResultsDto
{
    public int season;
    public int finalTier;
    public int totalTiers;
    public int finalSet;
    public int totalSetsInFinalTier;
    public string? levelId;
    public string? visualId;
    public int positionInLeaderboard;
    public int totalPositionsInLeaderboard;
}

/// <summary>
/// Reuses the class of the current set, so the contributions lie deep: sets, then encounters, then
/// battleContributions.
/// </summary>
public class GetGuildBossContributionsResponseDto
{
    public List<CurrentGuildBossSetDto>? sets;
}

public class GetGuildSeasonLeaderboardResponseDto
{
    public GuildLeaderboardDto? leaderboard;
    public List<GuildBossSeasonRewardConfigDto>? seasonRewards;
    public GuildBossSeasonDto? season;
    public GuildBossSeasonConfigId previousSeasonConfigId;

    /// <summary>
    /// A null list fails its comparison just as an empty one does, so a leaderboard that has
    /// nothing but a guildPosition counts as no data. For previousWinners the outer list is
    /// counted: a single inner list is enough for true, even if it has no entries.
    /// </summary>
    public bool HasData() => leaderboard != null && (leaderboard.previousWinners?.Count > 0 || leaderboard.top?.Count > 0 || leaderboard.local?.Count > 0);
}

public class GuildBossSeasonRewardConfigDto
{
    public int position;
    public ChestId chestId;
}

public class GuildBossSeasonDto
{
    public int season;
    public string? seasonStartedOn;
    public string? seasonEndsOn;
    public string? seasonTogglesOn;
    public string? nextSeasonStartsOn;
    public GuildBossSeasonConfigId seasonConfigId;
}

public class GuildLeaderboardDto
{
    public int season;
    public string? seasonStart;
    public string? seasonEnd;
    public int guildPosition;
    public List<GuildLeaderboardEntryDto>? top;
    public List<GuildLeaderboardEntryDto>? local;
    public List<List<GuildLeaderboardEntryDto>>? previousWinners;
}

public class GuildLeaderboardEntryDto
{
    public GuildSearchResultDto? guildDetails;
    public string? country;
    public int position;
    public int loopIndex;
    public TierIndex tierReached;
    public SetIndex setReached;
    public int bossDamageDealtOnLastSet;
    public long totalDamage;
    public int crystalDamageDealtOnLastSet;
    public int numSetsOnTierReached;
    public string? tierReachedVisualsId;
}

public class GetGuildWarLeaderboardResponseDataDto
{
    public GuildWarLeaderboardDto? leaderboard;

    /// <summary>
    /// Asks just whether a leaderboard was sent. One with empty lists gives true here, unlike in
    /// GetGuildSeasonLeaderboardResponseDto.
    /// </summary>
    public bool HasData() => leaderboard != null;
}

public class GuildWarLeaderboardDto
{
    public int season;
    public int guildPosition;
    public List<GuildWarLeaderboardEntryDto>? top;
    public List<GuildWarLeaderboardEntryDto>? local;
}

/// <summary>
/// position is a long here but an int in GuildLeaderboardEntryDto, so code shared by both rankings
/// has to work with the wider type.
/// </summary>
public class GuildWarLeaderboardEntryDto
{
    public GuildSearchResultDto? guildDetails;
    public long position;
    public long score;
}

public class GetPvpEncountersResponseDto
{
    public PvpStateDto? pvpState;
}

public class GetPvpLeaderboardResponseDto
{
    public PvpLeaderboardResponseDto? leaderboard;
}

public class GetPvpTrophyLeaderboardResponseDto
{
    public PvpTrophyLeaderboardResponseDto? leaderboard;
}

public class FetchReplayResponseDto
{
    public string? replay;
}

public class PostReplayResponseDto
{
    public string? replayId;
}

/// <summary>
/// Maps one battle version to many game versions. To find the battle version of a given game
/// version, the lists have to be searched.
/// </summary>
public class GetBattleVersionsResponseDto
{
    public Dictionary<string, List<string>>? battleVersionToGameVersions;
}

/// <summary>
/// guildInfo is the full guild with its members, a different type from the guildInfo in
/// HeroPlayerStateDto.
/// </summary>
public class PlayerInfoResponseDto
{
    public HeroInfoDto? heroInfo;
    public PvpInfoDto? pvpInfo;
    public GuildStateDto? guildInfo;
    public FriendlyMatchInfoDto? friendlyMatchInfo;
    public string? userId;
}

/// <summary>
/// Uses the same units and items classes as the player's own state, so the lineup helpers of
/// UnitsDto also work for another player's profile.
/// </summary>
public class HeroInfoDto
{
    public PublicPlayerDto? player;
    public UnitsDto? units;
    public ItemsDto? items;
}

/// <summary>
/// Inherits the fields of PlayerDto, so a field added there becomes part of this public answer as
/// well.
/// </summary>
public class PublicPlayerDto : PlayerDto
{
    public int totalPower;
}

public class PvpInfoDto
{
    public int rating;
    public string? titleId;
    public int leagueIndex;
    public int? playerPosition;
    public bool ranked;
    public int trophies;
}

public class FriendlyMatchInfoDto
{
    public string? mapId;
    public int spawnPointSetId;
}

public class HeroGuildStateDto;
public class KickGuildMemberResponseDto;
public class GuildBossSeasonRewardDto;
public class ListCoPresenceResponseDto;
public class BasicPlayerInfoDto;
public class GetBattleVersionsRequestDto;
