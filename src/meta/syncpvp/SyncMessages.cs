using KalnBattle;
using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

// The names of the members and their order are those of the messages.

public enum SyncMessageType
{
    Unknown = 0, PlayGame = 1, CancelGame = 2, CreateGame = 3, PlayerReady = 4, StartGame = 5, GameActionPersisted = 6, GameActionTransient = 7, EndGame = 8,
    AbortGame = 9, SurrenderGame = 10, GameEnded = 11, PlayGameError = 12, GameDiscrepancyDetected = 13, GetGameActions = 14, GameAborted = 15,
    CheatForceDisconnect = 16,
}

/// <summary>What goes over the line, in both directions.</summary>
public class SyncMessageDto
{
    /// <summary>The name of a <see cref="SyncMessageType"/>.</summary>
    public string? type;
    public JRaw? payload;
    /// <summary>Who sends it.</summary>
    public string? userId;
    public string? matchId;
    /// <summary>Ticks since the year 1, on the server's clock.</summary>
    public long timestamp;
    public string? eventId;
    /// <summary>The signature.</summary>
    public string? g;
}

public class UnitDto
{
    public string id = "";
    public int rank;
    public int progressionIndex;
    public Level activeAbilityLevel;
    public Level passiveAbilityLevel;
    public UnitStats stats;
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
    /// <summary>Who begins comes first.</summary>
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
    /// <summary>Given by the service.</summary>
    public int actionIndex;
    public int? clientSequenceIndex;
    public int? clientActionIndex;
    public int? turn;
    public string? hash;
    public bool skipGameAction;
    public ReplayMessageDto? action;
    public JRaw? metaData;
    public JRaw? responseData;

    /// <summary>Only the end of a turn has one.</summary>
    public EndTurnMetaDataDto? GetMetaDataMessage() => action?.MessageType == ReplayMessageType.EndTurn ? Read<EndTurnMetaDataDto>(metaData) : null;

    /// <summary>Only the start of a turn has one.</summary>
    public StartTurnResponseDataDto? GetResponseData() =>
        action?.MessageType == ReplayMessageType.StartTurn ? Read<StartTurnResponseDataDto>(responseData) : null;

    private static T? Read<T>(JRaw? json) where T : class => json == null ? null : JsonConvert.DeserializeObject<T>(json.ToString());
}

public class EndTurnMetaDataDto : IGameActionMetaData
{
    /// <summary>How long the turn was.</summary>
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
    public string? type;
    public string? payload;
}

public class EndGamePayloadDto
{
    /// <summary>None when nobody won.</summary>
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
    /// <summary>None while the match goes on.</summary>
    public GameEndedPayloadDto? gameEnded;
}
