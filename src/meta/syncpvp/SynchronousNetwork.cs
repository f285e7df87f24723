using System.Globalization;
using System.Security.Cryptography;
using KalnBattle;
using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

/// <param name="integrityConstant">The constant with which all messages are signed. The service knows it too.</param>
public class SynchronousNetwork(IKalnLogger logger, string integrityConstant, TimeProvider? timeProvider = null) : ISynchronousNetwork, IConnectionMessageListener, IWebSocketConnectionStatusListener
{
    /// <summary>
    /// In milliseconds. During a match the game asks for new actions after each BeatTime. A player who sends nothing for MaxSilence is away. A connection without any message for ReopenTime is opened again.
    /// </summary>
    public const int BeatTime = 2_000, MaxSilence = 6_000, ReopenTime = 10_000;

    /// <summary>The number from which on the actions are asked for when only the end matters.</summary>
    private const int NoActions = 1_000_000;

    private readonly SteadyClock _time = timeProvider is null ? TimeManager.Steady : new(timeProvider);
    private IConnectionController _connectionController = null!; // set by Init
    private ITimeSource _timeSource = null!;
    private ConnectionStatus _connectionStatus;
    private string? _userId;
    /// <summary>The id of the match; null before the first search, empty during a search.</summary>
    private string? _currentMatchId;
    private string? _configVersion, _battleVersion;
    private bool _isRecovering;

    /// <summary>Whether a match is going on.</summary>
    private bool _isWatched;
    private bool _isReady, _isSilent, _hasToldSecret;
    private long _watchedAt;
    /// <summary>The milliseconds since the game last asked for new actions, and since the last message came or the connection was opened.</summary>
    private int _sinceBeat, _quiet;
    /// <summary>The milliseconds for which the game was without a connection earlier in the match.</summary>
    private int _awayFor;
    private bool _isAway;
    private bool _hasAskedForAll;
    /// <summary>How many actions of the match have come without a gap.</summary>
    private int _knownActions;

    /// <summary>The surrender that was sent. The connection may have been lost by then, so the surrender is repeated until the service reports the end.</summary>
    private SurrenderType? _surrender;

    public Action<long, string?>? OnStartGameReceived { get; set; }
    public Action<GameActionData, string?>? OnActionReceived { get; set; }
    public Action<string?>? OnAbort { get; set; }
    public Action<string?, string?>? OnMessageReceived { get; set; }
    public Action<SyncMatchDefinition>? OnCreateGameReceived { get; set; }
    public Action<string>? OnPlayGameErrorReceived { get; set; }
    public Action<GameEndedData, string?>? OnGameEndedReceived { get; set; }
    public Action? OnGameDiscrepancyReceived { get; set; }
    public Action<List<GameActionData>, GameEndedData?, string?>? OnGetGameActionsReceived { get; set; }
    public Action<bool>? OnConnectionChanged { get; set; }
    public Action<int?, string?>? OnOpponentAbsent { get; set; }
    public PlayGamePayloadDto? Offer { get; private set; }
    public int Silence { get; private set; }
    public int MillisLeft => Math.Max(0, Math.Min(MemoryMatchService.MaxLostConnection, MemoryMatchService.MaxLostInAll - _awayFor) - Silence);
    public bool IsDeviceOffline => _connectionController.IsDeviceOffline;
    public bool RemembersEnds { get; set; }
    public bool IsServiceWithinGame { get; init; }

    /// <summary>Proves that the player is the same as before. A game that begins anew has to know it again, or it cannot take its place.</summary>
    public string Secret { private get; init; } = DrawSecret();
    public static string DrawSecret() => Convert.ToHexString(RandomNumberGenerator.GetBytes(16));

    public void Init(IConnectionController connectionController, ITimeSource timeSource) =>
        (_connectionController, _timeSource) = (connectionController, timeSource);

    public void Connect(string userId)
    {
        _userId = userId;
        _connectionController.AddOnMessageReceivedListener(this);
        _connectionController.SetStatusListener(this);
        Open("Connect");
    }

    /// <summary>Takes the constant of another service that has replaced the former one.</summary>
    public void SignWith(string constant) => integrityConstant = constant;

    public void FixedUpdate()
    {
        _connectionController.Update();
        if (_isWatched) Watch();
    }

    public bool IsConnected() => _connectionStatus == ConnectionStatus.Connected && !_isSilent;

    private void Open(string reason) => _connectionController.StartConnection(new() { ["channelIds"] = "sync:" + _userId }, reason);

    /// <summary>Notices when the service is silent: a connection can stay open although nobody answers.</summary>
    private void Watch()
    {
        var now = _time.Millis;
        // The time in which this game itself stood still does not count as waiting.
        var passed = (int)Math.Clamp(now - _watchedAt, 0, MemoryMatchService.LongestStep);
        (_watchedAt, _sinceBeat, _quiet, Silence) = (now, _sinceBeat + passed, _quiet + passed, Silence + passed);
        _isAway |= !IsConnected();
        if (_sinceBeat >= BeatTime)
        {
            _sinceBeat = 0;
            AskForActions(_knownActions);
        }
        if (_quiet >= MaxSilence && IsConnected())
        {
            _isSilent = true;
            OnConnectionChanged?.Invoke(false);
        }
        // Lost connections are opened again in any case.
        if (_quiet < ReopenTime || _connectionStatus is not (ConnectionStatus.Connected or ConnectionStatus.Connecting)) return;
        _quiet = 0;
        Open("Silence");
    }

    private void SetWatched(bool on)
    {
        if (on) (_watchedAt, _sinceBeat, _quiet, Silence) = (_time.Millis, 0, 0, 0);
        _isWatched = on;
        if (!on) Hear();
    }

    private void Hear()
    {
        if (_isAway) (_awayFor, _isAway) = (_awayFor + Silence, false);
        Silence = _quiet = 0;
        if (!_isSilent) return;
        _isSilent = false;
        if (IsConnected()) TellConnection();
    }

    public void GameDiscrepancyDetected() => Send(SyncMessageType.GameDiscrepancyDetected);

    public void PlayGame(string name, AvatarData avatar, List<string> units, string? machineOfWar, PlayGameConfig config)
    {
        (_configVersion, _battleVersion, _currentMatchId, _surrender, _isReady) = (config.configVersion, config.battleVersion, "", null, false);
        // The service says nothing until it has found an opponent. If that counted as silence, its next word would look like a new connection, and the search would begin again.
        _isWatched = false;
        Send(SyncMessageType.PlayGame, new PlayGamePayloadDto
        {
            matchId = "", matchToken = config.matchToken, battleVersion = config.battleVersion,
            player = new()
            {
                userId = _userId, name = name, avatar = avatar.AvatarId, avatarFrameId = avatar.FrameId, units = units, machineOfWar = machineOfWar,
                ammo = config.ammo,
            },
            configVersion = config.configVersion, multiConfigVersion = config.multiConfigVersion, category = config.category, rarityBid = config.rarityBid.ToString(),
            abort = true, overrideTurnTime = config.overrideTurnTime, overrideTimeBank = config.overrideTimeBank, overrideRuleset = config.overrideRuleset,
            overrideMapId = config.overrideMapId,
        });
    }

    public void PlayerReady()
    {
        _isReady = true;
        Send(SyncMessageType.PlayerReady);
    }

    public void CancelGame() => Send(SyncMessageType.CancelGame);
    public void EndGame(string? winnerUserId) => Send(SyncMessageType.EndGame, new EndGamePayloadDto { winnerUserId = winnerUserId });
    public void Surrender(SurrenderType surrenderType)
    {
        _surrender = surrenderType;
        Send(SyncMessageType.SurrenderGame, new SurrenderGamePayloadDto { surrenderType = surrenderType.ToString() });
    }

    public void SendMessage(string message) =>
        Send(SyncMessageType.GameActionTransient, new GameActionTransientPayloadDto { type = GameActionTransientPayloadDto.Chat, payload = message });

    public string SendAction(
        int clientActionIndex, int clientSequenceIndex, IInputMessage message, IGameActionMetaData? metaData, int turn, string hash, bool skipGameAction) =>
        ResendAction(clientActionIndex, clientSequenceIndex, message, metaData, turn, hash, skipGameAction, NewEventId());

    public string ResendAction(
        int clientActionIndex, int clientSequenceIndex, IInputMessage message, IGameActionMetaData? metaData, int turn, string hash, bool skipGameAction,
        string eventId) =>
        Send(
            SyncMessageType.GameActionPersisted,
            new GameActionPersistedPayloadDto
            {
                clientSequenceIndex = clientSequenceIndex, clientActionIndex = clientActionIndex, turn = turn, hash = hash, skipGameAction = skipGameAction,
                action = new(message), metaData = metaData == null ? null : new JRaw(JsonConvert.SerializeObject(metaData)),
            },
            eventId);

    public void GetGameActions(int fromActionIndex)
    {
        _hasAskedForAll |= fromActionIndex == 0;
        AskForActions(fromActionIndex);
    }

    private void AskForActions(int from) => Send(SyncMessageType.GetGameActions, new GetGameActionsPayloadDto { fromActionIndex = from });
    public void AskForEnd(string matchId) => Send(SyncMessageType.GetGameActions, new GetGameActionsPayloadDto { fromActionIndex = NoActions }, matchId: matchId);
    public void CheatForceDisconnect() => Send(SyncMessageType.CheatForceDisconnect);

    public void SetPingForTimeoutDetection(bool on)
    {
        SetWatched(on);
        _connectionController.SetPingForTimeoutDetection(on);
    }

    public void HandleOnConnectionStatusChanged(ConnectionStatus status)
    {
        (_connectionStatus, _hasToldSecret) = (status, false);
        // A connection that was opened again does not count as silent.
        if (status == ConnectionStatus.Connected) (_isSilent, _quiet) = (false, 0);
        TellConnection();
    }

    private void TellConnection()
    {
        OnConnectionChanged?.Invoke(IsConnected());
        if (!IsConnected()) return;
        // These messages may have been lost with the former connection.
        if (_isReady) Send(SyncMessageType.PlayerReady);
        if (_surrender is { } type) Surrender(type);
    }

    public void HandleOnMessageFromConnectionReceived(string json)
    {
        Action? tell;
        try
        {
            tell = Read(json);
        }
        catch (Exception e)
        {
            logger.Log($"Failed to deserialize object from the match service because: {e.Message}", LogTopic.SyncPvp, LogLevel.Error);
            Recover();
            return;
        }
        Hear();
        tell?.Invoke();
    }

    /// <summary>
    /// Asks for all actions again after a message that can't be read: if the message was an action, all later ones would wait for it. This is done once, because the answer may be just as bad.
    /// </summary>
    private void Recover()
    {
        if (_isRecovering || string.IsNullOrEmpty(_currentMatchId)) return;
        _isRecovering = true;
        GetGameActions(0);
    }

    /// <returns>The callback for the message; null for messages without a callback.</returns>
    private Action? Read(string json)
    {
        var message = SyncMessageFormat.Read<SyncMessageDto>(json) ?? throw new FormatException("The message is empty");
        // The name is compared again, because TryParse also accepts numbers.
        if (!Enum.TryParse<SyncMessageType>(message.type, out var type) || type.ToString() != message.type) return null;
        var matchId = message.matchId;
        switch (type)
        {
            case SyncMessageType.PlayGame:
                Offer = Payload<PlayGamePayloadDto>(message);
                return null;
            case SyncMessageType.CreateGame:
                var definition = SyncMatchDefinition.Read(Payload<CreateGamePayloadDto>(message), _userId);
                // The search was cancelled meanwhile, or has led to another match. The other player must not wait. The same match may also be announced twice.
                if (OnCreateGameReceived == null)
                    return definition.matchId == _currentMatchId ? null : () => Send(SyncMessageType.SurrenderGame, new SurrenderGamePayloadDto { surrenderType = nameof(SurrenderType.Disconnect) }, matchId: definition.matchId);
                (definition.config, definition.battleHash) = (_configVersion, _battleVersion);
                (_currentMatchId, _knownActions, _awayFor) = (definition.matchId, 0, 0);
                SetWatched(true);
                return () => OnCreateGameReceived?.Invoke(definition);
            case SyncMessageType.StartGame:
                var start = Payload<StartGamePayloadDto>(message).turnStartedTimestamp;
                if (matchId == _currentMatchId) _isReady = false;
                return () => OnStartGameReceived?.Invoke(start, matchId);
            case SyncMessageType.GameActionPersisted:
                var action = ToAction(message);
                Count(action, matchId);
                return () => OnActionReceived?.Invoke(action, matchId);
            case SyncMessageType.GameActionTransient:
                var said = Payload<GameActionTransientPayloadDto>(message);
                if (said.type != GameActionTransientPayloadDto.Absence) return () => OnMessageReceived?.Invoke(said.payload, matchId);
                // Only the service may report that a player is away. A message with a user's id comes from the opponent and is ignored.
                if (message.userId != null) return null;
                int? left = said.payload == null ? null : int.Parse(said.payload, CultureInfo.InvariantCulture);
                return () => OnOpponentAbsent?.Invoke(left, matchId);
            case SyncMessageType.AbortGame:
                return () => OnAbort?.Invoke(matchId);
            case SyncMessageType.GameEnded:
                var end = ToEnd(Payload<GameEndedPayloadDto>(message));
                if (matchId == _currentMatchId) EndMatch();
                return () => OnGameEndedReceived?.Invoke(end, matchId);
            case SyncMessageType.PlayGameError:
                var error = message.payload?.ToString() ?? "null";
                return () => OnPlayGameErrorReceived?.Invoke(error);
            case SyncMessageType.GameDiscrepancyDetected:
                return () => OnGameDiscrepancyReceived?.Invoke();
            case SyncMessageType.GetGameActions:
                var log = Payload<GetGameActionsPayloadDto>(message);
                var actions = ToActions(log.actions ?? []);
                _isRecovering = false;
                actions.ForEach(it => Count(it, matchId));
                var known = log.gameEnded == null ? null : ToEnd(log.gameEnded);
                if (known != null && matchId == _currentMatchId) EndMatch();
                if (log.fromActionIndex == NoActions && known == null)
                    return () => Send(SyncMessageType.SurrenderGame, new SurrenderGamePayloadDto { surrenderType = nameof(SurrenderType.Disconnect) }, matchId: matchId);
                if (log.fromActionIndex == 0 && _hasAskedForAll)
                {
                    _hasAskedForAll = false;
                    return () => OnGetGameActionsReceived?.Invoke(actions, known, matchId);
                }
                // Usually no action was missing.
                return () =>
                {
                    foreach (var missed in actions) OnActionReceived?.Invoke(missed, matchId);
                    if (known != null) OnGameEndedReceived?.Invoke(known, matchId);
                };
            default:
                return null;
        }
    }

    private void Count(GameActionData action, string? matchId)
    {
        if (matchId == _currentMatchId && action.actionIndex == _knownActions) _knownActions++;
    }

    private void EndMatch()
    {
        (_surrender, _isReady) = (null, false);
        SetWatched(false);
    }

    /// <summary>Leaves out actions that can't be read, so that the others are not lost.</summary>
    private List<GameActionData> ToActions(List<SyncMessageDto> messages)
    {
        List<GameActionData> actions = [];
        Exception? fault = null;
        foreach (var message in messages)
        {
            try
            {
                actions.Add(ToAction(message));
            }
            catch (Exception e)
            {
                fault ??= e;
            }
        }
        if (fault != null) logger.Log($"{messages.Count - actions.Count} actions of the log can't be read: {fault.Message}", LogTopic.SyncPvp, LogLevel.Error);
        return actions;
    }

    internal static GameActionData ToAction(SyncMessageDto message)
    {
        var payload = Payload<GameActionPersistedPayloadDto>(message);
        return new()
        {
            responseData = payload.GetResponseData(), metaData = payload.GetMetaDataMessage(),
            gameMessage = payload.action?.GetInputMessage() ?? throw new FormatException("The action is missing"), skipGameAction = payload.skipGameAction,
            turn = payload.turn, hash = payload.hash, userId = message.userId ?? "", eventId = message.eventId ?? throw new FormatException("The action has no id"),
            actionIndex = payload.actionIndex, clientSequenceIndex = payload.clientSequenceIndex,
        };
    }

    private static GameEndedData ToEnd(GameEndedPayloadDto payload) => new() { endReason = payload.endReason, winnerUserId = payload.winnerUserId };

    private static T Payload<T>(SyncMessageDto message) where T : class => message.ReadPayload<T>() ?? throw new FormatException($"{message.type} is empty");

    /// <param name="matchId">The match that the message is about; null for the current one.</param>
    private string Send(SyncMessageType type, object? payload = null, string? eventId = null, string? matchId = null)
    {
        eventId ??= NewEventId();
        var message = SyncMessageFormat.Create(type, payload, _userId, matchId ?? _currentMatchId, _timeSource.GetServerTimeUtcAsDateTime(), eventId, integrityConstant);
        if (!_hasToldSecret) message.secret = Secret;
        _hasToldSecret |= _connectionController.Send(SyncMessageFormat.Write(message));
        return eventId;
    }

    private static string NewEventId() => Guid.NewGuid().ToString();
}
