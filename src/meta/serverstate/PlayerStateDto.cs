/*
 * Describes the saved state as nested classes of fields, which GameStateSynchronizerLogic reads
 * section by section. The values are raw: levels are mostly plain integers and some times are
 * texts, so limits and conversions are applied when the state is taken over, not here. A nullable
 * field can tell a missing value from zero, while a plain number or bool that was not sent reads
 * as 0 or false. The field names tie the classes to the JSON unless a JsonProperty gives another
 * name, so renaming a field changes what is read.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The state of a player as the server holds it. Times are milliseconds since 1970, some of them as a text.</summary>
public class PlayerStateDto
{
    public string? timestamp;
    public HeroPlayerStateDto? hero;
}

/// <summary>The sections of the player's state. A section that is null usually leaves the client's values unchanged.</summary>
public class HeroPlayerStateDto
{
    public PlayerDto? player;
    public UpgradesDto? upgrades;
    public UnitsDto? units;
    public ItemsDto? items;
    public LootDto? loot;
    public PlayerState.ConsumablesDto? consumables;
    public List<string>? unlocks;
    public ResourcesDto? resources;
    public ProgressPlayerStateDto? progress;
    public EnergyPlayerStateDto? stamina;
    public bool claimedStartState;
    public DebugDataDto? debugData;
    public ProductsPlayerStateDto? products;
    public InboxPlayerStateDto? inbox;
    public LiveEventsPlayerStateDto? liveEvents;
    /// <summary>
    /// Null is not neutral here: the synchronizer then resets the guild that the client holds.
    /// </summary>
    public GuildInfoDto? guildInfo;
    public UserFunnelDto? userFunnel;
    public LeaderboardsPlayerStateDto? leaderboards;
    public ReferralStateDto? referralState;
    public long lastUserChannelEventId;
    /// <summary>
    /// GameStateSynchronizerLogic does not apply this or the global one below; it gets its
    /// configuration through the constructor.
    /// </summary>
    public GameConfigStateDto? gameConfigState;
    public GlobalGameConfigStateDto? globalGameConfigState;
    public ExperimentsDto? experiments;
    public SuspensionPlayerStateDto? suspension;
    public LoyaltyPlayerStateDto? loyalty;
    public long? nextRefreshTime;
    /// <summary>
    /// Copied as it is, so null overwrites the code that the client holds.
    /// </summary>
    public string? transferCode;
}

public class PlayerDto
{
    public PlayerProfileDto? profile;
    public string? name;
    public Level powerLevel;
    public Level claimedPowerLevel;
    public List<string>? seen;
    public bool hasClaimedRateUsReward;
    /// <summary>
    /// Read as a name of RtbfState, in upper or lower case. A text that fits no member becomes null
    /// on the client.
    /// </summary>
    public string? rtbfstate;
    public DailyAttemptsDto? adViews;
    public DailyAttemptsDto? staminaTier;
    public long createdAt;
    public string? languageCode;
    /// <summary>
    /// Starts as an empty dictionary, as newsPostDetails does, so a state that leaves the field out
    /// can be read without a null check.
    /// </summary>
    public Dictionary<string, List<Timestamp<Milliseconds, Server>>> reminderTimestamps = [];
    public bool beta;
    public bool resetted;
    public Dictionary<string, long>? achievementCounters;
    public Dictionary<AchievementId, int>? claimedAchievements;
    public Dictionary<string, NewsfeedEntryPlayerDto> newsPostDetails = [];
}

public class PlayerProfileDto
{
    public AvatarData? avatar;
    public string? theme;
    public string? ornament;
    public List<string>? unlockedAvatars;
    public List<string>? unlockedAvatarFrames;
    public List<string>? unlockedThemes;
    public List<string>? unlockedOrnaments;
}

public class UnitsDto
{
    public Dictionary<string, UnitPlayerStateDto>? units;
    /// <summary>
    /// Holds a list of unit ids for each game mode, while mowLineup holds a single unit id under
    /// the same kind of key.
    /// </summary>
    public Dictionary<string, List<string>>? lineup;
    public Dictionary<string, string>? mowLineup;

    /// <summary>
    /// These texts are the keys inside the saved lineups. With a changed value, lineups stored
    /// under the old key would no longer be found.
    /// </summary>
    public const string WAVES_LINEUP_KEY = "waves", PVP_LINEUP_KEY = "pvp", PUBLIC_PROFILE_LINEUP_KEY = "pp", GUILD_BOSS_LINEUP_KEY = "gb",
        TREASURE_BEACH_LINEUP_KEY = "tb", FRIENDLY_MATCH_LINEUP_KEY = "fm", LINEAR_HEAR_EVENT_LINEUP_KEY = "lhe", SYNC_PVP_LINEUP_KEY = "spvp",
        LEGENDARY_EVENT_LINEUP_KEY = "leg", SURVIVAL_LINEUP_KEY = "survival";

    /// <summary>
    /// Gives each faction a guild boss lineup of its own beside the general one: a factionId of
    /// "abc" leads to "gb_abc".
    /// </summary>
    public static string CreateGuildBossLineupKeyByFaction(string factionId) => $"{GUILD_BOSS_LINEUP_KEY}_{factionId}";

    /// <summary>
    /// Expects lineup to be set. If just the key is missing, the result is a new empty list, and
    /// adding to that list does not change the state.
    /// </summary>
    public List<string> GetPvpLineup() => lineup!.GetValueOrDefault(PVP_LINEUP_KEY) ?? [];
    /// <summary>
    /// Null both when there are no such lineups at all and when this mode has none.
    /// </summary>
    public string? GetPvpMachineOfWarLineup() => mowLineup?.GetValueOrDefault(PVP_LINEUP_KEY);
    public List<string> GetPublicProfileLineup() => lineup!.GetValueOrDefault(PUBLIC_PROFILE_LINEUP_KEY) ?? [];
    public string? GetPublicProfileMachineOfWarLineup() => mowLineup?.GetValueOrDefault(PUBLIC_PROFILE_LINEUP_KEY);
}

/// <summary>A unit that the player has. An ability of level 0 is locked.</summary>
public class UnitPlayerStateDto
{
    public int rank;
    public int progressionIndex;
    public int? progressionIndexDirectionAscension;
    public int xpLevel;
    public int xp;
    /// <summary>
    /// The JSON calls this value "active" and the next one "passive". Without the attributes both
    /// would stay 0, and the client would show the abilities as locked.
    /// </summary>
    [JsonProperty("active")] public int primaryAbility;
    [JsonProperty("passive")] public int secondaryAbility;
    public List<int>? upgrades;
    /// <summary>
    /// Refers to single pieces by their ItemUID, the type of the keys in ItemsDto.items, where a
    /// piece's itemId and level are found.
    /// </summary>
    public Dictionary<ItemSlot, ItemUID>? items;
}

public class ItemStateDto
{
    public ItemConfigId itemId;
    public int level;
}

/// <summary>
/// A number of equal items without identities of their own. Item and level together tell the stacks
/// apart, and a level below 1 is raised to 1 when applied.
/// </summary>
public class ItemInventoryStateDto
{
    public ItemConfigId itemId;
    public int level;
    public int amount;

    public override string ToString() => $"{itemId} level {level} x{amount}";
}

public class LootDto
{
    public Dictionary<string, UrnOfBallsDto>? urnOfBalls;
    public List<PendingDraftReward>? pendingDraftRewards;
    public SummoningProgressDto? summoningProgress;
    public Dictionary<string, int>? mercyMisses;
}

public class DebugDataDto
{
    public TimeTravelDto? timeTravel;
    public LiveEventDebugDataDto? liveEvent;
    public LiveEventEvaluationDto? liveEventEvaluation;
}

/// <summary>For developers: shifts the game's clock by an offset or stops it at a time.</summary>
public class TimeTravelDto
{
    /// <summary>
    /// Null counts as no shift, the same as 0.
    /// </summary>
    public long? offsetBySeconds;
    public long? frozenInTimeAt;
}

public class LiveEventDebugDataDto
{
    public Dictionary<string, string>? segments;
}

public class LiveEventEvaluationDto
{
    public bool suppressLiveEventEvaluation;
}

/// <summary>Has no members: an entry in newsPostDetails tells that the player has seen the post.</summary>
public class NewsfeedEntryPlayerDto;

public class UpgradesDto
{
    public Dictionary<string, int>? upgradeAmount;
}

public class ItemsDto
{
    public Dictionary<ItemUID, ItemStateDto>? items;
    public List<ItemInventoryStateDto>? inventory;
}

public class UrnOfBallsDto
{
    /// <summary>
    /// The count for each roll of one urn; the synchronizer sets them one by one under the urn's
    /// key.
    /// </summary>
    public Dictionary<string, int>? savedRolls;
}

public class SummoningProgressDto
{
    /// <summary>
    /// Decides whether summoning progress is applied at all: without rewards, the count in progress
    /// is ignored.
    /// </summary>
    public TieredProgressRewardsEventModuleData? rewards;
    public SummoningProgressStateDto? progress;
}

public class SummoningProgressStateDto
{
    public int currentTierSummoningCount;
}

/// <summary>The amounts of the player's resources, by category and then by resource.</summary>
public class ResourcesDto
{
    public Dictionary<string, Dictionary<string, int>>? groupedCurrencies;
}

public class UserFunnelDto
{
    public List<string>? funnelSteps;
}

/// <summary>An amount of energy, and the time since which it has been growing.</summary>
public class EnergyPlayerStateDto
{
    public int currentAmount;
    /// <summary>
    /// Read before anything is applied: a text that is no valid time makes the synchronizer refuse
    /// the whole state, not just the energy.
    /// </summary>
    public string? lastUpdatedThreshold;
}

public class GlobalGameConfigStateDto
{
    public string? globalGameConfig;
}

public class GameConfigStateDto
{
    public string? multiHashVersion;
    public string? gameConfigVersion;
    public List<string>? variations;
}

public class ExperimentsDto
{
    public List<ExperimentDto>? experiments;
}

public class ExperimentDto
{
    public string? experimentId;
    public int groupIndex;
    public bool acknowledged;
}

public class InboxPlayerStateDto
{
    /// <summary>
    /// The entries are typed by an interface, which Json.NET cannot create by itself, so reading
    /// them depends on a converter or on type information.
    /// </summary>
    public List<IInboxItem>? items;
}

public class ProductsPlayerStateDto
{
    public Dictionary<string, MerchantStateDto>? merchants;
    public Dictionary<string, MerchantStateDto>? tomorrowsMerchants;
    public List<string>? doubleValueProducts;
}

public class SuspensionPlayerStateDto
{
    public bool active;
    public string? reason;
    public string? startDate;
    public string? endDate;
}

public class LoyaltyPlayerStateDto
{
    public int tier;
    public int pointsOnTier;
    public int unclaimedPoints;
    public List<LoyaltyClaimedMilestonePlayerStateDto>? claimedMilestones;
}

public class LoyaltyClaimedMilestonePlayerStateDto
{
    public string? milestoneId;
}

public class ReferralStateDto
{
    public string? referralCode;
    public ReferralPlayerInfoDto? referringPlayer;
    public List<ReferralPlayerInfoDto>? referredPlayers;
}

/// <summary>
/// Serves both directions: the player who invited this one and the players whom this one invited.
/// gemsCollected can be null, which keeps "not sent" apart from 0 gems.
/// </summary>
public class ReferralPlayerInfoDto
{
    public string? userId;
    public long referredOn;
    public PlayerReferralMilestoneType? reachedMilestone;
    public int? gemsCollected;
}
