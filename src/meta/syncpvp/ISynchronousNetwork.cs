using KalnBattle;

namespace KalnMeta;

public enum SurrenderType { Surrender = 0, Disconnect = 1 }

public enum GameCategory { Tournament = 0, Sandbox = 1 }

/// <summary>The kind of match for which a player searches.</summary>
public class PlayGameConfig
{
    /// <summary>Only players with the same token can become opponents.</summary>
    public string? matchToken;
    /// <summary>The time for a turn, in seconds; null for the usual one.</summary>
    public int? overrideTurnTime;
    /// <summary>The time bank in seconds; null for the usual one.</summary>
    public int? overrideTimeBank;
    public bool? overrideFactionWar;
    public string? overrideMapId;
    public SyncPvpRuleSet? overrideRuleset;
    public string? battleVersion;
    public string? configVersion;
    public string? multiConfigVersion;
    public GameCategory category;
    public SyncPvpMatchType matchType;
    public UnitRarity rarityBid;
    /// <summary>The player's ammunition for the machine of war.</summary>
    public int ammo;
}

public class SyncPlayerDefinition
{
    public string userId = "";
    public string? name;
    public string? avatar;
    public string? avatarFrameId;
    public int ammo;
    public UnitDetailsDto? unitDetails;
}

/// <summary>A match that was found.</summary>
public class SyncMatchDefinition
{
    public string matchId = "";
    public string? config;
    public string? battleHash;
    public string mapId = "";
    public int spawnPointIndex;
    public int seed;
    public bool youArePlayer1;
    public int turnSeconds;
    public int timeBankSeconds;
    public UnitRarity rarityCap;
    public SyncPvpRuleSet ruleset;
    public bool supportsMachinesOfWar;
    public bool isFactionWar;
    public List<SyncPlayerDefinition> players = [];
    /// <summary>The actions that have been played already.</summary>
    public List<IInputMessage> actions = [];

    public SyncPlayerDefinition Player1 => players[0];
    public SyncPlayerDefinition Player2 => players[1];

    /// <param name="userId">The player for whom the match is described.</param>
    /// <exception cref="FormatException">The service has left something out.</exception>
    public static SyncMatchDefinition Read(CreateGamePayloadDto payload, string? userId)
    {
        if (payload is not { matchId: { } matchId, mapId: { } mapId, players: [{ userId: { } player1 }, { userId: not null }] players })
            throw new FormatException("The match is incomplete");
        if (players.Exists(player => player.unitDetails?.units.Count > SyncPvpProgression.AMOUNT_OF_UNITS_TO_BRING_DRAFT)) throw new FormatException("Nobody may bring so many units");
        return new()
        {
            matchId = matchId, mapId = mapId, spawnPointIndex = payload.spawnPointIndex, seed = payload.seed, youArePlayer1 = player1 == userId, turnSeconds = payload.turnSeconds,
            timeBankSeconds = payload.timeBankSeconds, rarityCap = Enum.TryParse<UnitRarity>(payload.rarityCap, ignoreCase: true, out var rarity) ? rarity : UnitRarity.Common,
            ruleset = payload.ruleset, supportsMachinesOfWar = payload.supportsMachinesOfWar, isFactionWar = payload.factionWar,
            players = players.ConvertAll(player => new SyncPlayerDefinition
            {
                userId = player.userId ?? "", name = player.name, avatar = player.avatar, avatarFrameId = player.avatarFrameId, ammo = player.ammo,
                unitDetails = player.unitDetails,
            }),
            actions = (payload.actions ?? []).ConvertAll(action => action.GetInputMessage()),
        };
    }

    /// <summary>Takes the units with the values that the service sent. Only the player's own units show their experience.</summary>
    public SyncPvpConfiguration ToSyncPvpConfiguration(SyncPvpMatchType matchType, IUnitProgression unitProgression)
    {
        return ToSyncPvpConfiguration(
            matchType, GetUnits(Player1, youArePlayer1), GetMachineOfWar(Player1, youArePlayer1), GetUnits(Player2, !youArePlayer1), GetMachineOfWar(Player2, !youArePlayer1));

        List<IUnitModel> GetUnits(SyncPlayerDefinition player, bool isMe) => [.. (player.unitDetails?.units ?? []).Select(unit => ToModel(unit, isMe))];
        IUnitModel? GetMachineOfWar(SyncPlayerDefinition player, bool isMe) => player.unitDetails?.machineOfWar is { } machine ? ToModel(machine, isMe) : null;
        IUnitModel ToModel(UnitDto unit, bool isMe) => new CalculatedStatsUnitModel(
            unit.id, unit.rank, unit.progressionIndex, unit.activeAbilityLevel, unit.passiveAbilityLevel, unit.stats, isMe && unitProgression.HasUnitUnlocked(unit.id) ? GetXp(unit) : default, unitProgression);
        UnitXp GetXp(UnitDto unit)
        {
            var (xp, highest) = (unitProgression.GetXpForUnit(unit.id), unitProgression.GetMaxXpLevelForProgressionIndex(unit.progressionIndex, unit.id));
            if (xp.CurrentLevel > highest) xp.CurrentLevel = highest;
            return xp;
        }
    }

    public SyncPvpConfiguration ToSyncPvpConfiguration(
        SyncPvpMatchType matchType, List<IUnitModel> player1Units, IUnitModel? player1MachineOfWarUnit, List<IUnitModel> player2Units,
        IUnitModel? player2MachineOfWarUnit)
    {
        return new(youArePlayer1, ToPlayer(Player1, player1Units, player1MachineOfWarUnit), ToPlayer(Player2, player2Units, player2MachineOfWarUnit))
        {
            Seed = seed, BoardId = mapId, MatchId = matchId, Config = config, BattleHash = battleHash, SpawnPointIndex = spawnPointIndex, TurnSeconds = turnSeconds,
            TimeBankSeconds = timeBankSeconds, MatchType = matchType, RuleSet = ruleset, RarityCap = rarityCap, SupportsMachinesOfWar = supportsMachinesOfWar,
            IsFactionWar = isFactionWar,
        };

        static SyncPvpConfiguration.SyncPvpPlayer ToPlayer(SyncPlayerDefinition player, List<IUnitModel> units, IUnitModel? machineOfWar) => new()
        {
            Name = player.name, Avatar = player.avatar, AvatarFrameId = player.avatarFrameId, UserId = player.userId, Ammo = player.ammo, Units = units,
            MachineOfWarUnit = machineOfWar,
        };
    }
}

/// <summary>How a match ended.</summary>
public class GameEndedData
{
    public GameEndedReason endReason;
    /// <summary>Null when nobody won.</summary>
    public string? winnerUserId;
}

/// <summary>The player's connection to the service that joins two devices in a match. Callbacks with the id of a match can be about another match, so the listener has to compare the id.</summary>
public interface ISynchronousNetwork
{
    /// <summary>Called when the first turn has begun, with its time in milliseconds since 1970 by the server's clock, and the id of the match.</summary>
    Action<long, string?>? OnStartGameReceived { get; set; }
    Action<GameActionData, string?>? OnActionReceived { get; set; }
    Action<string?>? OnAbort { get; set; }
    /// <summary>Called with a text from the opponent, and the id of the match.</summary>
    Action<string?, string?>? OnMessageReceived { get; set; }
    Action<SyncMatchDefinition>? OnCreateGameReceived { get; set; }
    Action<string>? OnPlayGameErrorReceived { get; set; }
    /// <summary>The match that somebody at the service proposes, such as the host of a duel; null when there is none.</summary>
    PlayGamePayloadDto? Offer { get; }
    Action<GameEndedData, string?>? OnGameEndedReceived { get; set; }
    Action? OnGameDiscrepancyReceived { get; set; }
    /// <summary>Called with the requested actions, the end of the match if it has ended, and the id of the match.</summary>
    Action<List<GameActionData>, GameEndedData?, string?>? OnGetGameActionsReceived { get; set; }

    void Connect(string userId);
    /// <summary>Has to be called once per fixed step. All callbacks are called in it.</summary>
    void FixedUpdate();
    bool IsConnected();
    Action<bool>? OnConnectionChanged { get; set; }
    /// <summary>Called when the opponent is away, with the milliseconds that he has left to come back, and when he is back, with null. The text is the id of the match.</summary>
    Action<int?, string?>? OnOpponentAbsent { get; set; }
    /// <summary>For how many milliseconds the service has sent nothing during a match.</summary>
    int Silence { get; }
    /// <summary>For how many milliseconds the match still waits for this player, who has no connection.</summary>
    int MillisLeft { get; }
    /// <summary>Whether the device itself has no network.</summary>
    bool IsDeviceOffline { get; }
    /// <summary>Whether the service is a server, which can be asked for the end of a match later.</summary>
    bool RemembersEnds { get; }
    /// <summary>Whether the service is a part of this game, so that both stand still together.</summary>
    bool IsServiceWithinGame { get; }

    void GameDiscrepancyDetected();
    void PlayGame(string name, AvatarData avatar, List<string> units, string? machineOfWar, PlayGameConfig config);
    void PlayerReady();
    void CancelGame();
    /// <param name="winnerUserId">Null when nobody won.</param>
    void EndGame(string? winnerUserId);
    void Surrender(SurrenderType surrenderType);
    void SendMessage(string message);

    /// <returns>The id of the action, which the service sends back with it.</returns>
    string SendAction(
        int clientActionIndex, int clientSequenceIndex, IInputMessage message, IGameActionMetaData? metaData, int turn, string hash, bool skipGameAction);
    string ResendAction(
        int clientActionIndex, int clientSequenceIndex, IInputMessage message, IGameActionMetaData? metaData, int turn, string hash, bool skipGameAction,
        string eventId);
    void GetGameActions(int fromActionIndex);
    /// <summary>Asks how a match has ended that the player has left. The answer comes as the end of any match. If the match still goes on, the player gives it up.</summary>
    void AskForEnd(string matchId);
    void CheatForceDisconnect();
    void SetPingForTimeoutDetection(bool on);
}
