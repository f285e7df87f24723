using KalnBattle;
using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

// The members have the names and the order of the fields in the messages.

public enum SyncMessageType
{
    Unknown = 0, PlayGame = 1, CancelGame = 2, CreateGame = 3, PlayerReady = 4, StartGame = 5, GameActionPersisted = 6, GameActionTransient = 7, EndGame = 8,
    AbortGame = 9, SurrenderGame = 10, GameEnded = 11, PlayGameError = 12, GameDiscrepancyDetected = 13, GetGameActions = 14, GameAborted = 15,
    CheatForceDisconnect = 16,
}

/// <summary>A message between a player and the match service, in either direction.</summary>
public class SyncMessageDto
{
    /// <summary>The name of a <see cref="SyncMessageType"/>.</summary>
    public string? type;
    public JRaw? payload;
    /// <summary>The id of the sender.</summary>
    public string? userId;
    public string? matchId;
    /// <summary>The time in ticks since the year 1, by the server's clock.</summary>
    public long timestamp;
    public string? eventId;
    /// <summary>The signature of the message.</summary>
    public string? g;
    /// <summary>The player's secret, by which the service knows him again. Only the first message of each connection has it.</summary>
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)] public string? secret;
}

public class UnitDto
{
    public string id = "";
    public int rank;
    public int progressionIndex;
    public Level activeAbilityLevel;
    public Level passiveAbilityLevel;
    public UnitStats stats;

    public UnitDto() { }

    public UnitDto(IUnitModel unit) => (id, rank, progressionIndex, activeAbilityLevel, passiveAbilityLevel, stats) = (
        unit.Id, unit.GetRank(), unit.GetCurrentProgressionLevel(), unit.GetKeptLevel(unit.GetPrimaryAbility()), unit.GetKeptLevel(unit.GetSecondaryAbility()), unit.GetStats());
}

public class UnitDetailsDto
{
    public List<UnitDto> units = [];
    public UnitDto? machineOfWar;
}

public class PlayerDefinitionDto
{
    public string? userId;
    public string? name;
    public string? avatar;
    public string? avatarFrameId;
    public List<string>? units;
    public string? machineOfWar;
    public UnitDetailsDto? unitDetails;
    public int ammo;
}

public class PlayGamePayloadDto
{
    public string? matchId;
    public string? matchToken;
    public string? battleVersion;
    public PlayerDefinitionDto? player;
    public string? configVersion;
    public string? multiConfigVersion;
    public GameCategory category;
    /// <summary>The name of a <see cref="UnitRarity"/>.</summary>
    public string? rarityBid;
    public bool abort;
    public int startActionIndex;
    public int? overrideTurnTime;
    public int? overrideTimeBank;
    public SyncPvpRuleSet? overrideRuleset;
    public string? overrideMapId;
}

public class CreateGamePayloadDto
{
    public string? matchId;
    /// <summary>The player who begins comes first.</summary>
    public List<PlayerDefinitionDto>? players;
    public int seed;
    public string? mapId;
    public int spawnPointIndex;
    /// <summary>The name of a <see cref="UnitRarity"/>.</summary>
    public string? rarityCap;
    public List<ReplayMessageDto>? actions;
    public int turnSeconds;
    public int timeBankSeconds;
    public SyncPvpRuleSet ruleset;
    public bool supportsMachinesOfWar;
    public bool factionWar;
}

public class StartGamePayloadDto
{
    /// <summary>Milliseconds since 1970.</summary>
    public long turnStartedTimestamp;
}

public class GameActionPersistedPayloadDto
{
    /// <summary>Set by the service.</summary>
    public int actionIndex;
    public int? clientSequenceIndex;
    public int? clientActionIndex;
    public int? turn;
    public string? hash;
    public bool skipGameAction;
    public ReplayMessageDto? action;
    public JRaw? metaData;
    public JRaw? responseData;

    /// <summary>Null unless the action ends a turn.</summary>
    public EndTurnMetaDataDto? GetMetaDataMessage() => action?.MessageType == ReplayMessageType.EndTurn ? Read<EndTurnMetaDataDto>(metaData) : null;

    /// <summary>Null unless the action begins a turn.</summary>
    public StartTurnResponseDataDto? GetResponseData() =>
        action?.MessageType == ReplayMessageType.StartTurn ? Read<StartTurnResponseDataDto>(responseData) : null;

    private static T? Read<T>(JRaw? json) where T : class => json == null ? null : SyncMessageFormat.Read<T>(json.ToString());
}

public class EndTurnMetaDataDto : IGameActionMetaData
{
    /// <summary>The length of the turn.</summary>
    public long millisSpent;
}

public class StartTurnResponseDataDto : IGameActionResponseData
{
    public List<TimeBankDataEntryDto>? TimeBankData;
    /// <summary>Milliseconds since 1970.</summary>
    public long turnStartedTimestamp;
}

public class TimeBankDataEntryDto
{
    public string? userId;
    /// <summary>Milliseconds.</summary>
    public long timeBankLeft;
}

public class GameActionTransientPayloadDto
{
    /// <summary>
    /// The types of these messages. Chat is a text for the opponent. With Absence, the service tells that a player is away: the payload is the number of milliseconds that he has left, or null when he is back.
    /// </summary>
    public const string Chat = "Chat", Absence = "Absence";

    public string? type;
    public string? payload;
}

public class EndGamePayloadDto
{
    /// <summary>Null when nobody won.</summary>
    public string? winnerUserId;
}

public class SurrenderGamePayloadDto
{
    /// <summary>The name of a <see cref="SurrenderType"/>.</summary>
    public string? surrenderType;
}

public class GameEndedPayloadDto
{
    public GameEndedReason endReason;
    public string? winnerUserId;
}

public class GetGameActionsPayloadDto
{
    public int fromActionIndex;
    public List<SyncMessageDto>? actions;
    /// <summary>Null while the match goes on.</summary>
    public GameEndedPayloadDto? gameEnded;
}

public static class SynchronousProtocolTranslator
{
    public static List<TimeBankData>? GetTimeBankDataFromDto(List<TimeBankDataEntryDto>? timeBankDataDtos) =>
        timeBankDataDtos?.ConvertAll(entry => new TimeBankData { userId = entry.userId, timeBankLeft = entry.timeBankLeft });
}

/// <summary>How messages are written, read and signed, on the player's side and on the service's.</summary>
public static class SyncMessageFormat
{
    // Texts that look like dates must stay as they are.
    private static readonly JsonSerializerSettings _reading = new() { DateParseHandling = DateParseHandling.None };

    /// <param name="payload">Null for a message without data.</param>
    /// <param name="integrityConstant">The constant for the signature, which only the game and the service know.</param>
    public static SyncMessageDto Create(
        SyncMessageType type, object? payload, string? userId, string? matchId, DateTime serverTime, string eventId, string integrityConstant)
    {
        var payloadJson = payload == null ? null : JsonConvert.SerializeObject(payload);
        return new()
        {
            type = type.ToString(), payload = payloadJson == null ? null : new JRaw(payloadJson), userId = userId, matchId = matchId, timestamp = serverTime.Ticks,
            eventId = eventId, g = Sign(type.ToString(), payloadJson, userId, matchId, integrityConstant),
        };
    }

    public static string Write(SyncMessageDto message) => JsonConvert.SerializeObject(message);
    public static T? Read<T>(string json) => ForeignJson.Read<T>(json, _reading);
    public static T? ReadPayload<T>(this SyncMessageDto message) where T : class => message.payload == null ? null : Read<T>(message.payload.ToString());

    public static bool IsSignedWith(this SyncMessageDto message, string integrityConstant) =>
        message.g == Sign(message.type, message.payload?.ToString() is { } payload and not "null" ? payload : null, message.userId, message.matchId, integrityConstant);

    private static string Sign(string? type, string? payload, string? userId, string? matchId, string integrityConstant) =>
        Md5.CreateMd5(integrityConstant + type + userId + matchId + payload);
}
