/*
 * Gives the server's answers, and the bodies of a few requests, a shape that Json.NET can read and
 * write. An EventBatchResponseDto holds the states and the results of a batch; the data of a
 * GameEventResult is then read into one of the response classes. The fields carry the JSON names,
 * so renaming one breaks the exchange with the server. Apart from GetFeeds and a few ToString
 * methods there is no behaviour: nullable members stay null when the JSON lacks them, and plain
 * numbers stay 0.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

// Members of type JRaw ignore a null in the JSON, which would otherwise be read as the text "null".

/// <summary>The server's answer to a batch of events.</summary>
public class EventBatchResponseDto
{
    public PlayerStateDto? player;
    public EventBatchResponseStateDto? state;
    public List<EventBatchResponseEventDto>? events;
    /// <summary>One result for each event of the batch.</summary>
    public List<GameEventResult>? results;
    /// <summary>Why the server refused the batch as a whole.</summary>
    public string? errorCode;
}

/// <summary>The server's answer to one event of a batch.</summary>
public sealed class GameEventResult
{
    public const string Ok = "ok", Failed = "error";

    public string? id;
    /// <summary>
    /// Kept as text, so a value other than Ok and Failed can still be read.
    /// </summary>
    public string? status;
    /// <summary>The answer as JSON, read into the class that the sender of the event expects.</summary>
    public JToken? data;
    public Error? error;
    /// <summary>True when the client need not upload its log after this error.</summary>
    public bool skipLogUpload;
}

public class EventBatchResponseStateDto
{
    public GameConfigStateDto? gameConfig;
    public GlobalGameConfigStateDto? globalGameConfigState;
    /// <summary>
    /// Read as a JSON object whose properties become the entries, because its class derives from
    /// Dictionary.
    /// </summary>
    public EventBatchResponseStateNewsfeedDto? newsfeed;
    /// <summary>
    /// JRaw keeps the JSON text unparsed and leaves it to the reader to choose a class for it.
    /// </summary>
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)] public JRaw? assetManifestUpgrade;
}

/// <summary>The hash of each newsfeed's manifest, by the name of the newsfeed.</summary>
public class EventBatchResponseStateNewsfeedDto : Dictionary<string, string>
{
    /// <summary>The newsfeeds that this version of the client knows; unknown names are skipped.</summary>
    public IEnumerable<(NewsfeedType Type, string ManifestHash)> GetFeeds()
    {
        // Runs while the caller iterates, not when GetFeeds is called, so adding entries in the
        // middle of the loop makes it throw.
        foreach (var (key, hash) in this)
        {
            if (NewsfeedTypeExtensions.TryParse(key) is { } type) yield return (type, hash);
        }
    }
}

/// <summary>
/// eventData stays raw JSON, so an event of an unfamiliar type does not stop the batch from being
/// read.
/// </summary>
public class EventBatchResponseEventDto
{
    public string? eventType;
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)] public JRaw? eventData;
}

public class GetLiveEventsResponseDto
{
    public LiveEventsPlayerStateDto? liveEvents;
}

/// <summary>
/// Has no members, so nothing from the answer is kept; the type only tells which answer was
/// expected.
/// </summary>
public class ListLiveEventsResponseDto;

public class LiveEventDetail
{
    public string? liveEventId;
    public string? type;
}

public class LiveEventSchedulerDetail
{
    public string? eventConfigGroupIds;
    public string? startDate;
}

public class StartLiveEventResponseDto
{
    // A null means that the amount did not change.
    public int? legendaryEventShards;
    /// <summary>
    /// Null means unchanged here as well, which a plain int could not tell apart from a new amount
    /// of 0.
    /// </summary>
    public int? legendaryEventCurrency;
}

public class GetAllOffersResponseDto;
public class GetCurrentLockConfigGroupsResponseDto;
public class GetDynamicProductsResponseDto;
public class PurchaseProductResponseDto;
public class UnlockProductResponseDto;

public class GetMerchantProductsResponseDto
{
    public string? merchantId;
    public MerchantStateDto? merchantDTO;
    /// <summary>
    /// Has the same shape as merchantDTO, so the same code can handle both.
    /// </summary>
    public MerchantStateDto? tomorrowsMerchant;
}

public class ClaimPvpTierUpRewardResponseDto;

public class FinishPvpLocationResponseDto
{
    public PvpDto? pvp;
}

public class PvpDto
{
    public int newPosition;
}

public class RefreshStateResponseDto
{
    public long? nextRefreshTime;
}

public class ClaimScheduledRewardResponseDto;
public class GetRewardScheduleResponseDto;
public class ListBattleRunnerConfigsResponseDto;

/// <summary>
/// The lists are null, not empty, when the JSON leaves them out, so they need a test before a loop.
/// </summary>
public class BattleRunnerBattleConfigDto
{
    public string? gameMode;
    public string? eventId;
    public List<string>? boardIds;
    public int spawnPointSetIndex;
    public string? ruleSet;
    public List<string>? enemies;
    public string? enemyMow;
    public string? bossId;
    public BattleRunnerEnvironmentAbilitiesConfigDto? environmentAbilities;
    public List<BattleSetWaveConfigDto>? waves;
    public string? featuredHero;
    public List<string>? disallowedFactions;
    public List<string>? requiredUnits;
}

public class BattleRunnerEnvironmentAbilitiesConfigDto
{
    public List<string>? availableAbilities;
}

public class CheatListQuestNamesResponseDto;

/// <summary>
/// This and the next three quest answers carry the same kind of quest state, so a reader can apply
/// it in one way.
/// </summary>
public class ClaimDailyLoginBonusResponseDto
{
    public QuestProgressionPlayerStateDto? quests;
}

public class ClaimQuestResponseDto
{
    public QuestProgressionPlayerStateDto? quests;
}

public class FetchQuestsResponseDto
{
    public QuestProgressionPlayerStateDto? quests;
}

public class ReplaceQuestResponseDto
{
    public QuestProgressionPlayerStateDto? quests;
}

public class ListStateTransferUsersResponseDto
{
    public List<PrivilegedUser>? privilegedUsers;
}

public class PrivilegedUser
{
    public string? userId;
    public string? role;
    public string? description;
}

public class ClaimLeaderboardRewardResponseDto;

public class FinishLocationLeaderboardUpdatesResponseDto
{
    public Dictionary<string, FinishLocationLeaderboardUpdateResponseDto>? leaderboardUpdates;
}

public class FinishLocationLeaderboardUpdateResponseDto
{
    /// <summary>
    /// Earlier and current values come together, so a change can be computed without a stored
    /// state: scores of 40 and 65 mean a gain of 25.
    /// </summary>
    public int previousPosition;
    public int currentPosition;
    public int previousScore;
    public int currentScore;
}

public class GetLeaderboardStateResponseDto
{
    public LeaderboardPlayerStateDto? leaderboard;
}

public class FetchInboxResponseDto
{
    public InboxPlayerStateDto? inboxDTO;
}

public class RedeemPromoCodeResponseDto
{
    public RedeemPromoCodeResult result;
    public PromoCodeUserInboxItem? inboxItem;
}

public class FetchReferralResponseDto
{
    public ReferralStateDto? referralDTO;
}

public class RegisterInstallReferrerResponseDto
{
    public ReferralStateDto? referralDTO;
}

public class ClaimTieredProgressRewardResponseDto
{
    /// <summary>
    /// Typed by an interface, which Json.NET can't create by itself; reading it needs a converter
    /// or type information that picks the class.
    /// </summary>
    public IInboxItem? inboxItem;

    /// <summary>
    /// Writes the word null for a missing item, where interpolation alone would leave a gap.
    /// </summary>
    public override string ToString() => $"ClaimTieredProgressRewardResponseDto(inboxItem: {inboxItem?.ToString() ?? "null"})";
}

public class DelayedItemAscensionDraftResponseDto
{
    public DelayedItemAscensionDraftInboxItem? inboxItem;
}

public class DelayedRewardResponseDto
{
    public DelayedRewardsInboxItem? inboxItem;

    public override string ToString() => $"DelayedRewardResponseDto(inboxItem: {inboxItem?.ToString() ?? "null"})";
}

public class DelayedUnitResetResponseDto
{
    public DelayedRewardsInboxItem? inboxItem;
}

public class UnitResetPreviewResponseDto
{
    public List<RewardDto>? rewards;
    public IDelayedRewardsInboxItemContext? context;
}

/// <summary>Tells whether an identity was linked to the player's account, or is linked to another account already.</summary>
public abstract class AccountConnectResponseDto
{
    public string? status;
    public string? newUserId;
    /// <summary>
    /// Kept as raw JSON, so the connect answer can be read without building the player's state.
    /// </summary>
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)] public JRaw? player;
}

/// <summary>
/// This class and the next three add no members to the base class and differ only by type.
/// </summary>
public class GameCenterConnectResponseDto : AccountConnectResponseDto;
public class GoogleConnectResponseDto : AccountConnectResponseDto;
public class VellIdConnectResponseDto : AccountConnectResponseDto;
public class TransferCodeConnectResponseDto : AccountConnectResponseDto;

public class GetTransferCodeResponseDto
{
    public string? code;
}

public class VellIdLoginResponseDto;
public class EmptyDto;

/// <summary>
/// The parameters have the names of the fields, which lets Json.NET match them when it reads the
/// class through this constructor. In the initialisers the name on the right means the parameter.
/// The lists are stored by reference, so changing them before sending changes the request.
/// </summary>
public class RaidLocationRequestDto(
    int locationIndex, int seed, List<QuestChangeDto>? taskProgress, List<TrackerChangeDto>? trackerChanges, bool whereToFind, string? campaignType,
    List<Reward>? rewards, string? campaignId, int difficultyIndex)
{
    public int locationIndex = locationIndex;
    public int seed = seed;
    public List<QuestChangeDto>? taskProgress = taskProgress;
    public List<TrackerChangeDto>? trackerChanges = trackerChanges;
    public bool whereToFind = whereToFind;
    public string? campaignType = campaignType;
    public List<Reward>? rewards = rewards;
    public string? campaignId = campaignId;
    public int difficultyIndex = difficultyIndex;
}

public class ClaimCampaignStarsChestRequestDto(string? campaignType, int partIndex, int seed, string? campaignId, List<QuestChangeDto>? taskProgress)
{
    public string? campaignType = campaignType;
    public int partIndex = partIndex;
    public int seed = seed;
    public string? campaignId = campaignId;
    public List<QuestChangeDto>? taskProgress = taskProgress;
}

public class ReimburseSyncPvpLocationCostRequestDto(string? matchId, LiveEventId? liveEventId, int battleId)
{
    public string? matchId = matchId;
    public LiveEventId? liveEventId = liveEventId;
    public int battleId = battleId;
}

public class LegendaryEventProgressUpdateDto
{
    public int extraEncounterPoints;
    public int extraHighscorePoints;
    public int extraObjectivesPoints;
    /// <summary>
    /// Null when the JSON leaves it out, while an empty list is possible too, so a reader has to
    /// handle both.
    /// </summary>
    public List<int>? newlyFinishedObjectives;
}

/// <summary>The answer to a request that returns no data, only that the request succeeded.</summary>
public class NoDataResponseDto;
