/*
 * Keeps the battle on this device in step with the one on the opponent's device. Input of the
 * local player passes Block, then Listen sends it through SendAction before it takes effect.
 * Actions from the service pass Receive, which puts them in order into a queue, and
 * ExecuteActionsInOrder takes them out one by one for ExecuteGameAction, where the rules, the turn
 * timers and the integrity hash are dealt with. Init has to come before everything except Finish,
 * and Update has to run regularly, because it picks up actions that had to wait and notices a
 * service that has gone silent.
 */
using System.Globalization;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// Sends the actions of the player on this device just before the battle executes them, and executes those of the opponent. The service decides the order of all actions. Each action carries a hash of everything that the battle has reported since the last one.
/// </summary>
public class SynchronousRunner(
    ISyncPvpProgression syncPvpProgression, IKalnLogger logger, LiveEventProgressionData? liveEvent, ILogUploadManager logUploadManager) : ISynchronousRunner
{
    /// <summary>Two clocks that differ by less than this count as equal.</summary>
    private const int MaxClockDifferenceMillis = 2000;

    /// <summary>In milliseconds. If the service is still there, it decides a little earlier.</summary>
    private const int MaxSilence = MemoryMatchService.MaxLostConnection + 5_000;
    /// <summary>
    /// Turns of these types are left out of the turn number that SendAction attaches to an action.
    /// </summary>
    private static readonly PlayerType[] _playersWithoutDevice = [PlayerType.Environment, PlayerType.AI];

    private readonly SynchronousIntegrityChecker _integrityChecker = new();
    private readonly List<string> _debugData = [];
    private readonly MatchMetadata _metadata = new();
    /// <summary>
    /// Own actions enter when they are sent and the others when they are executed. The lookup by
    /// event id keeps an action that arrives again from being executed twice.
    /// </summary>
    private readonly ExecutedEvents _executedEvents = new(logger);
    /// <summary>
    /// Filled by the input buffer and emptied by ExecuteActionsInOrder. It is not cleared when the
    /// service sends the whole record again, so it can hold an action twice. The idempotence check
    /// sorts that out.
    /// </summary>
    private readonly Queue<GameActionData> _actionsInOrder = [];

    // Set by Init
    private InputMessageBuffer _inputMessageBuffer = null!;
    private ISynchronousNetwork _network = null!;
    private KalnRunner _runner = null!;
    private IMatchState _state = null!;
    private SyncPvpConfiguration _configuration = null!;
    private SynchronousRules _rules = null!;
    private TurnClock _clock = null!;

    /// <summary>
    /// The first is the number for the next action in the order shared by both players, the second
    /// counts only the actions sent from here. Example: the first own action gets 0 and 0. If the
    /// opponent's action then arrives with number 1, the next own action gets 2 and 1.
    /// </summary>
    private int _currentActionIndex, _clientSequenceIndex;
    /// <summary>
    /// The two flags about executing are set only for the duration of a call. The others are never
    /// reset, so what they guard happens once per instance.
    /// </summary>
    private bool _hasStarted, _isExecutingForOwnPlayer, _isExecuting, _hasReportedDiscrepancy, _hasUploadedLogs, _hasHandledGameEnd, _isFinished;
    /// <summary>
    /// The result that TryFinish last sent. IsHeard tells whether the connection worked at that
    /// moment. The winner may be null, so IsKnown is needed to tell such a result from none at all.
    /// </summary>
    private (bool IsKnown, bool IsHeard, string? Winner) _proposedEnd;
    /// <summary>
    /// The moment, on the match clock, at which the opponent's time to return runs out. Null while
    /// he is not reported absent.
    /// </summary>
    private long? _enemyLostAt;

    public Action<bool>? OnConnectionChanged { get; set; }
    /// <summary>
    /// The flag tells whether the player on this device has won. It is false for a match without a
    /// winner, too.
    /// </summary>
    public Action<bool, GameEndedReason>? OnGameEnded { get; set; }
    /// <summary>
    /// Raised instead of OnGameEnded when the service has gone silent but can be asked for the
    /// result later.
    /// </summary>
    public Action? OnEndUnheard { get; set; }
    public Action<int>? OnEnemyEmoteReceived { get; set; }
    public Action<long>? OnLatencyUpdate { get; set; }
    public Action<TurnTimerModel>? OnTurnStart { get; set; }

    public LiveEventProgressionData? LiveEvent => liveEvent;

    /// <summary>
    /// Fills the fields and the metadata before it subscribes, because the handlers compare match
    /// ids with the metadata and use the rules and the state.
    /// </summary>
    public void Init(ISynchronousNetwork network, KalnRunner runner, SyncPvpConfiguration syncPvpConfiguration)
    {
        (_network, _runner, _configuration, _state) = (network, runner, syncPvpConfiguration, runner.Match.GetState());
        var (me, enemy) = (syncPvpConfiguration.Me, syncPvpConfiguration.Enemy);
        (_metadata.MatchId, _metadata.MatchType) = (syncPvpConfiguration.MatchId, syncPvpConfiguration.MatchType);
        (_metadata.PlayerId, _metadata.EnemyId) = (me.PlayerId, enemy.PlayerId);
        (_metadata.PlayerUserId, _metadata.EnemyUserId) = (me.UserId, enemy.UserId);
        _inputMessageBuffer = new(logger);
        _rules = new(runner, syncPvpConfiguration, isPlayedHere: true, logger);

        // Each handler added here has to be removed in Finish, otherwise the network and the
        // progression would still call this object after the match.
        network.OnConnectionChanged += HandleConnectionChanged;
        network.OnActionReceived += HandleActionReceived;
        network.OnGetGameActionsReceived += HandleGameActionsReceived;
        network.OnMessageReceived += HandleMessageReceived;
        network.OnStartGameReceived += HandleStartGameReceived;
        network.OnGameEndedReceived += HandleGameEndReceived;
        network.OnGameDiscrepancyReceived += UploadDiscrepancy;
        network.OnAbort += HandleAbort;
        network.OnOpponentAbsent += HandleOpponentAbsent;
        syncPvpProgression.OnPlayerTimeout += HandlePlayerTimeout;
        _clock = new(network.IsServiceWithinGame);
        syncPvpProgression.InitMatch(syncPvpConfiguration, _clock);

        runner.AddPreExecutionMessageListener(this);
        runner.AddMessageBlocker(this);
        runner.Subscribe(this);
        // The match may have ended while the battle was loading. Nobody has heard that, so the service is asked again.
        network.SetPingForTimeoutDetection(true);
    }

    /// <summary>
    /// May be called twice, or before Init. The callbacks are dropped first, so that nothing that
    /// happens while the rest is taken down reaches their owners. If an action being executed leads
    /// here, the loop in ExecuteActionsInOrder stops before the next one.
    /// </summary>
    public void Finish()
    {
        if (_isFinished || _network == null) return;
        _isFinished = true;
        (OnConnectionChanged, OnGameEnded, OnEndUnheard, OnEnemyEmoteReceived, OnLatencyUpdate, OnTurnStart) = (null, null, null, null, null, null);
        _network.OnConnectionChanged -= HandleConnectionChanged;
        _network.OnActionReceived -= HandleActionReceived;
        _network.OnGetGameActionsReceived -= HandleGameActionsReceived;
        _network.OnMessageReceived -= HandleMessageReceived;
        _network.OnStartGameReceived -= HandleStartGameReceived;
        _network.OnGameEndedReceived -= HandleGameEndReceived;
        _network.OnGameDiscrepancyReceived -= UploadDiscrepancy;
        _network.OnAbort -= HandleAbort;
        _network.OnOpponentAbsent -= HandleOpponentAbsent;
        _network.SetPingForTimeoutDetection(false);
        syncPvpProgression.OnPlayerTimeout -= HandlePlayerTimeout;
        syncPvpProgression.Finish();
    }

    /// <summary>Has to be called once per fixed step. Actions of the opponent wait while the computer's players have their turn.</summary>
    public void Update()
    {
        // Actions that arrived during a turn of the computer stay in the queue, and without this
        // call they would wait for the next message from the service. The silence is checked on
        // each step, but the end is still handled once, because _hasHandledGameEnd guards both
        // ways of ending.
        if (_isFinished) return;
        ExecuteActionsInOrder();
        if (_network.Silence >= MaxSilence) EndWithoutService();
    }

    /// <summary>
    /// The own lost connection goes before the opponent's, since without it nothing new about him
    /// arrives. Example: if his time runs out at 50000 and the clock reads 42000, 8000 are left. At
    /// 51000 the result is 0, not negative.
    /// </summary>
    public (bool IsMe, int MillisLeft)? Absence => _hasHandledGameEnd ? null
        : !_network.IsConnected() ? (true, _network.MillisLeft)
        : _enemyLostAt is { } lostAt ? (false, (int)Math.Max(0, lostAt - NowMillis)) : null;

    /// <summary>
    /// Leaves the match when the service is gone. A server remembers the end, so it is asked later. After a match between two games on one machine nobody can be asked: then a result counts that was sent while the connection still worked. Otherwise nobody has won, and the player has only lost if this device itself has no network.
    /// </summary>
    private void EndWithoutService()
    {
        // This branch marks the end as handled without calling End, so a result that arrives
        // afterwards no longer raises OnGameEnded.
        if (_network.RemembersEnds)
        {
            if (_hasHandledGameEnd) return;
            _hasHandledGameEnd = true;
            OnEndUnheard?.Invoke();
        }
        else if (_proposedEnd.IsHeard) End(_proposedEnd.Winner, GameEndedReason.Default);
        else End(null, _network.IsDeviceOffline ? GameEndedReason.Disconnect : GameEndedReason.Aborted);
    }

    /// <summary>Whether the match has started and a player can act.</summary>
    public bool IsTurnUnderWay => _hasStarted && _state.IsMatchRunning() && !_rules.IsWaitingForTurn;

    /// <summary>
    /// Takes the same way as a real difference, so it also uses up the single report per match.
    /// </summary>
    public void FakeDiscrepancy() => DetectDiscrepancy();
    /// <summary>
    /// Only tells the network. The battle here goes on until the end of the match comes back
    /// through HandleGameEndReceived.
    /// </summary>
    public void TrySurrender() => _network.Surrender(SurrenderType.Surrender);
    public void TryDisconnect() => _network.Surrender(SurrenderType.Disconnect);
    public void Debug_ServerSideDisconnect() => _network.CheatForceDisconnect();
    public MatchMetadata GetMetadata() => _metadata;
    public List<string> GetDebugData() => _debugData;

    public void TryFinish(string? winnerUserId)
    {
        // Kept so that HandleConnectionChanged can send the result again after a lost connection.
        // That repeats this method, so a result first sent offline then counts as heard.
        _proposedEnd = (true, _network.IsConnected(), winnerUserId);
        _network.EndGame(winnerUserId);
    }

    public void SendEmoteMessage(int index)
    {
        // The index travels as plain text, such as "3", and HandleMessageReceived on the other
        // device reads it with the same culture. Both have to change together.
        _network.SendMessage(index.ToString(CultureInfo.InvariantCulture));
        RecordEmote(_metadata.PlayerId, index);
    }

    // What the player on this device does

    public bool Block(IInputMessage message, IMatchState state, PlayerId? currentPlayerId)
    {
        // True keeps the message from the battle. Messages in an ExternalPlayerMessage come from
        // the service and were checked by the rules, so they pass.
        switch (message)
        {
            case StartBattleMessage or ExternalPlayerMessage:
                return false;
            // Giving up is not executed in the battle, because the service has to end the match
            // for both players.
            case SurrenderMessage:
                TrySurrender();
                return true;
            // Input outside the own turn is always blocked. The second condition does not apply
            // while an own action from the service is being executed.
            default:
                // Until a turn begins, its player's input is blocked: otherwise the two devices would number the same actions differently.
                return currentPlayerId != _metadata.PlayerId || !_isExecutingForOwnPlayer && (!_hasStarted || _rules.IsWaitingForTurn);
        }
    }

    /// <summary>
    /// The hash has to be taken before the action takes effect, because the receiving battle
    /// compares it before it applies the action. Taken afterwards, it would include the action's
    /// own results and never match.
    /// </summary>
    public void Listen(IInputMessage message, IMatchState state, PlayerId? currentPlayerId)
    {
        // Leaves out whatever came from the service, either wrapped as external or executed under
        // the flag that Apply sets. Without this, such an action would be sent back as a new one.
        if (message is StartBattleMessage or StartTurnMessage or ExternalPlayerMessage || _isExecutingForOwnPlayer || currentPlayerId != _metadata.PlayerId
            || !state.IsMatchRunning()) return;
        SendAction(message, skip: false);
    }

    /// <summary>
    /// For a turn that the battle ends without an EndTurnMessage from the player, so Listen has
    /// nothing to send. The skip flag tells the other battle not to compare hashes. The opponent's
    /// turns are left to his own device.
    /// </summary>
    public void EndTurnAutomatically(PlayerId playerId)
    {
        logger.Log("[Sync] Automatic end turn detected", LogTopic.SyncPvp, LogLevel.Info);
        if (playerId == _metadata.PlayerId && !_isFinished) SendAction(new EndTurnMessage(), skip: true);
    }

    private void SendAction(IInputMessage message, bool skip)
    {
        logger.Log($"[Sync] Sending action: {_currentActionIndex} [{message}]", LogTopic.SyncPvp, LogLevel.Info);
        // Calculating the hash and stopping the turn timer happen here, so this must run exactly
        // once per action.
        GameActionData action = new()
        {
            metaData = message is EndTurnMessage ? StopOwnTurn() : null, gameMessage = message, skipGameAction = skip,
            turn = _state.GetAmountOfTurnsEndedWithoutPlayerType(_playersWithoutDevice), hash = _integrityChecker.CalculateHash(), userId = _metadata.PlayerUserId!,
            actionIndex = _currentActionIndex, clientSequenceIndex = _clientSequenceIndex,
        };
        // The network hands out the event id, so it is known only now. It has to be set before
        // ClientAdd, since the action is recognised by it when the service sends it back.
        action.eventId = _network.SendAction(
            _currentActionIndex, _clientSequenceIndex, message, action.metaData, action.turn.Value, action.hash, skip);
        AddDebugLine("Sending", action, " ");
        _executedEvents.ClientAdd(action);
        _currentActionIndex++;
        _clientSequenceIndex++;
    }

    private EndTurnMetaDataDto StopOwnTurn()
    {
        // Read once, so that the timer stops at the same moment from which the time spent is
        // calculated. Example: started at 10000 and stopped at 14500 gives 4500. Without a running
        // timer the result is 0.
        var now = NowMillis;
        return new() { millisSpent = now - (syncPvpProgression.StopTurnTimer(_metadata.PlayerUserId!, now)?.turnStartedAtMillis ?? now) };
    }

    private void HandlePlayerTimeout()
    {
        // Goes through the runner like input of the player, so that Block and Listen treat it the
        // same way: it is sent in the own turn and blocked in the opponent's.
        if (_state.IsMatchRunning()) _runner.Apply(new EndTurnMessage());
    }

    // What comes from the service

    private void HandleStartGameReceived(long turnStartedAtMillis, string? matchId)
    {
        // A repeated start is ignored. It would restart the timer and add the integrity checker as
        // a listener a second time.
        if (!IsThisMatch(matchId, "Received StartGame for another matchId.") || _hasStarted) return;
        _hasStarted = true;
        // The match begins with the turn of Player1, on whichever device he plays.
        StartTurnTimer(_configuration.Player1.UserId, turnStartedAtMillis);
        _network.SetPingForTimeoutDetection(true);
        _runner.ReplayRecorder?.MarkStarted();
        _runner.StreamCache.AddListener(_integrityChecker);
    }

    private void HandleActionReceived(GameActionData action, string? matchId)
    {
        if (!IsThisMatch(matchId, "Received game action for another matchId.")) return;
        Receive(action);
        ExecuteActionsInOrder();
    }

    /// <summary>
    /// Takes in the record that was asked for, usually after a new connection. Actions already
    /// known are sorted out later by the idempotence check. The end comes last, so that the battle
    /// can catch up before it is reported.
    /// </summary>
    private void HandleGameActionsReceived(List<GameActionData> actions, GameEndedData? gameEnded, string? matchId)
    {
        if (!IsThisMatch(matchId, "Received game actions for another matchId.")) return;
        _inputMessageBuffer.Clear();
        foreach (var action in actions) Receive(action);
        ExecuteActionsInOrder();
        if (gameEnded != null) HandleGameEndReceived(gameEnded, matchId);
    }

    /// <summary>
    /// Only queues. The callers execute afterwards, so a whole list is in order before its first
    /// action runs.
    /// </summary>
    private void Receive(GameActionData action)
    {
        if (!_executedEvents.Contains(action.eventId)) AddDebugLine("Receiving", action);
        if (_inputMessageBuffer.ExecuteOrBuffer(action, _actionsInOrder.Enqueue) > 1) UploadLogs("CLIENT:SPVP_MESSAGES_IN_BUFFER", action.eventId);
    }

    /// <summary>
    /// The turn of the computer is checked before each action and before anything is taken out, so
    /// a waiting action stays in the queue. An action that hands the turn to the computer therefore
    /// also stops the loop.
    /// </summary>
    private void ExecuteActionsInOrder()
    {
        // An action can cause further ones through its listeners. The loop below executes them afterwards.
        if (_isExecuting) return;
        _isExecuting = true;
        try
        {
            while (!_isFinished && !_rules.IsTurnOfComputer && _actionsInOrder.TryDequeue(out var action)) ExecuteGameAction(action);
        }
        finally
        {
            // Has to happen after an exception, too, otherwise no further action would ever be
            // executed.
            _isExecuting = false;
        }
    }

    /// <summary>
    /// The order matters: first the idempotence check, then the numbering, the rules, the turn
    /// times and the hash, and only then the battle. All of these need the state from before the
    /// action.
    /// </summary>
    private void ExecuteGameAction(GameActionData action)
    {
        switch (_executedEvents.CheckIdempotence(action))
        {
            // Already known, such as an own action that comes back. It must change neither the
            // timers nor the hash.
            case SyncPvpEventIdempotence.Idempotent:
                return;
            // The record can no longer be followed, so the match is given up and the action is not
            // executed.
            case SyncPvpEventIdempotence.Collision:
                logger.Log("Idempotency collision. Surrendering..", LogTopic.SyncPvp, LogLevel.Error);
                UploadLogs("CLIENT:SPVP_IDEMPOTENCY_COLISSION", action.eventId);
                TryDisconnect();
                return;
        }
        AddDebugLine("Executing", action);
        _executedEvents.ServerAdd(action);
        // Raised before the action is executed: the action may end the player's own turn, and that end gets the next number.
        _currentActionIndex = Math.Max(_currentActionIndex, action.actionIndex + 1);
        var isDone = _rules.IsDone(action);
        var isAllowed = _rules.IsAllowed(action);
        // Also for a turn that the battle has already ended by itself, since its timer still has
        // to stop. Nothing else is left to do for such an action.
        if (isAllowed) UpdateTurnTimes(action);
        logger.Log($"[Sync] Executing action: {action.actionIndex} [{action.gameMessage}]", LogTopic.SyncPvp, LogLevel.Info);
        if (isDone) return;
        // A turn that has ended by itself was reported in the middle of its last action.
        if (!action.skipGameAction) CheckIntegrity(action);
        if (isAllowed) Apply(action);
        else if (_state.IsMatchRunning())
        {
            // After the end of the match, actions may still arrive late. They are dropped without
            // a report, so this is reached only while the match runs.
            logger.Log($"Received an action that its player cannot take: {action.gameMessage}", LogTopic.SyncPvp, LogLevel.Error);
            DetectDiscrepancy();
        }
    }

    private void UpdateTurnTimes(GameActionData action)
    {
        if (action is { gameMessage: StartTurnMessage, responseData: StartTurnResponseDataDto start })
        {
            // Has to come before StartTurnTimer, which reads the time left in the bank from the
            // progression.
            syncPvpProgression.UpdateTimeBankDatas(SynchronousProtocolTranslator.GetTimeBankDataFromDto(start.TimeBankData));
            // The battle skips a player without units. The service does not know that, so the battle is asked whose turn it is.
            var current = _state.GetCurrentPlayerId();
            StartTurnTimer(
                current == _metadata.PlayerId ? _metadata.PlayerUserId! : current == _metadata.EnemyId ? _metadata.EnemyUserId! : action.userId,
                start.turnStartedTimestamp);
        }
        else if (action.gameMessage is EndTurnMessage)
        {
            // The own turn was ended by the service. Only the timer has to stop, so the time spent
            // is not used.
            if (action.userId == _metadata.PlayerUserId) StopOwnTurn();
            else
            {
                // The end of the opponent's turn is derived from the time that his device reports,
                // not from when the message arrived. Without such data, as little as 0
                // milliseconds count as spent.
                var spent = (action.metaData as EndTurnMetaDataDto)?.millisSpent ?? 0;
                syncPvpProgression.StopTurnTimer(action.userId, syncPvpProgression.GetLastTurnEndedAt(spent));
            }
        }
    }

    private void CheckIntegrity(GameActionData action)
    {
        if (string.IsNullOrEmpty(action.hash))
        {
            AddDebugLine($"{Now} Integrity check: [{action.actionIndex}] Skipped - Server Action");
            // Actions of the service carry no hash. Both battles drop what they have gathered at
            // this same action, so that their next hashes cover the same stretch.
            _integrityChecker.Clear();
            return;
        }
        var hash = _integrityChecker.CalculateHash();
        AddDebugLine($"{Now} Integrity check: [{action.actionIndex}] {hash} : {(hash == action.hash ? "Valid" : "Invalid")}");
        // A difference is only reported. The action is still executed afterwards if the rules
        // allow it.
        if (hash != action.hash) DetectDiscrepancy();
    }

    private void Apply(GameActionData action)
    {
        // Read before the action is applied, because it may end the turn. The flag lets an own
        // action from the service pass Block and keeps Listen from sending it again.
        _isExecutingForOwnPlayer = _rules.IsMyTurn;
        try
        {
            _rules.Apply(action);
        }
        finally
        {
            _isExecutingForOwnPlayer = false;
        }
    }

    private void HandleGameEndReceived(GameEndedData data, string? matchId)
    {
        if (IsThisMatch(matchId, "Received GameEnded message for another matchId.")) End(data.winnerUserId, data.endReason);
    }

    /// <summary>
    /// The first end counts, whether it comes from the service or from its silence.
    /// </summary>
    private void End(string? winnerUserId, GameEndedReason reason)
    {
        if (_hasHandledGameEnd) return;
        _hasHandledGameEnd = true;
        OnGameEnded?.Invoke(winnerUserId == _metadata.PlayerUserId, reason);
    }

    private void HandleOpponentAbsent(int? millisLeft, string? matchId)
    {
        // The remaining time is turned into a fixed moment, so that Absence can count down without
        // further messages. Null means that the opponent is no longer absent.
        if (IsThisMatch(matchId, "Received the absence of the opponent for another matchId.")) _enemyLostAt = millisLeft == null ? null : NowMillis + millisLeft;
    }

    private void HandleMessageReceived(string? message, string? matchId)
    {
        // Text that is not a whole number is ignored without a log entry.
        if (!IsThisMatch(matchId, "Received transient message for another matchId.")
            || !int.TryParse(message, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var index)) return;
        OnEnemyEmoteReceived?.Invoke(index);
        RecordEmote(_metadata.EnemyId, index);
    }

    private void HandleAbort(string? matchId) => IsThisMatch(matchId, "Received Abort message for another matchId.");

    private void HandleConnectionChanged(bool isConnected)
    {
        if (isConnected)
        {
            // Asks for the whole record from the first action on, as anything may have been missed
            // while offline.
            _network.GetGameActions(0);
            foreach (var action in _executedEvents.GetAllUnacknowledgedGameActions())
            {
                // Number, sequence and event id stay as they were at the first sending, so that an
                // action that did arrive can be recognised and does not count as a new one.
                _network.ResendAction(
                    action.actionIndex, action.clientSequenceIndex ?? 0, action.gameMessage, action.metaData, action.turn ?? 0, action.hash!, action.skipGameAction,
                    action.eventId);
            }
            if (_proposedEnd.IsKnown && !_hasHandledGameEnd) TryFinish(_proposedEnd.Winner);
        }
        OnConnectionChanged?.Invoke(isConnected);
    }

    /// <summary>
    /// Each handler of match messages asks this first, since a message can belong to another match
    /// than this one.
    /// </summary>
    private bool IsThisMatch(string? matchId, string warning)
    {
        if (matchId == _metadata.MatchId) return true;
        logger.Log(warning, LogTopic.SyncPvp, LogLevel.Warning);
        return false;
    }

    // When the two battles differ

    private void DetectDiscrepancy()
    {
        // The flag is set in UploadDiscrepancy, not here. When the service reports the difference,
        // only that method runs, so the report is not sent back to it.
        if (_hasReportedDiscrepancy) return;
        _network.GameDiscrepancyDetected();
        UploadDiscrepancy();
    }

    private void UploadDiscrepancy()
    {
        if (_hasReportedDiscrepancy) return;
        // Set before the upload, so that a further call in the meantime does nothing.
        _hasReportedDiscrepancy = true;
        UploadLogs("CLIENT:SPVP_DISCREPANCY_DETECTED", null);
        var replay = _runner.GetRecordedReplay() is { } recorded ? ReplaySerializer.SerializeReplay(recorded, optimize: false) : "";
        syncPvpProgression.MatchDiscrepancy(_metadata.MatchId!, [_metadata.PlayerUserId!, _metadata.EnemyUserId!], replay);
    }

    /// <summary>Uploads the logs for the first reason only, because that tells the most.</summary>
    private void UploadLogs(string reason, string? eventId)
    {
        if (_hasUploadedLogs) return;
        _hasUploadedLogs = true;
        logUploadManager.UploadClientLogs(reason, eventId);
    }

    /// <summary>
    /// Example with a turn of 60000 and a bank of 30000: a start 5000 ago is kept. One that is 1500
    /// ago, in the future or more than 90000 ago becomes the present moment.
    /// </summary>
    private void StartTurnTimer(string userId, long startedAtServerMillis)
    {
        var now = NowMillis;
        // Two steps: from the time of the server to that of this device, then to the match clock,
        // which all timers here are compared with.
        var startedAtMillis = _clock.Convert(TimeManager.ConvertToClientTime(startedAtServerMillis.ToDateTimeUtcFromUnixMs()).ToMillisSince1970Long());
        // A start in the future or too long ago comes from a clock that was changed, so the turn begins now. Small differences between clocks are ignored.
        if (now - startedAtMillis is var age && (age < MaxClockDifferenceMillis || age > _configuration.TurnMillis + _configuration.TimeBankMillis)) startedAtMillis = now;
        // Without data for this player, his bank counts as full.
        var bankLeft = syncPvpProgression.GetTimeBankDataForUser(userId)?.timeBankLeft ?? _configuration.TimeBankMillis;
        var startedAt = startedAtMillis.ToDateTimeUtcFromUnixMs();
        syncPvpProgression.StartTurnTimer(userId, startedAt);
        OnTurnStart?.Invoke(new(userId == _metadata.PlayerUserId, _configuration.TurnMillis, _configuration.TimeBankMillis, bankLeft, startedAt, _clock));
    }

    private void RecordEmote(PlayerId playerId, int index) =>
        _runner.ReplayRecorder?.RecordInteraction(new EmoteMessage { PlayerIndex = (int)playerId, EmoteIndex = index });

    private void AddDebugLine(string what, GameActionData action, string end = "") =>
        AddDebugLine($"{Now} {what}: [{action.actionIndex}] ({action.turn}) {action.hash} : {action.gameMessage}{end}");

    private void AddDebugLine(string line) => _debugData.Add(line);

    private static string Now => DateTime.Now.ToString("HH:mm:ss", CultureInfo.InvariantCulture);
    /// <summary>
    /// Turn times are calculated with this clock only. The time of day above is just for the debug
    /// lines.
    /// </summary>
    private long NowMillis => _clock.ReadMillis();
}
