using System.Globalization;
using KalnBattle;
using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

/// <summary>Sets up new matches for the match service.</summary>
public interface IMatchMaker
{
    /// <param name="player1">The player who searched first.</param>
    /// <returns>The match, whose id is still missing.</returns>
    /// <exception cref="NotSupportedException">There is no such match.</exception>
    CreateGamePayloadDto CreateGame(PlayGamePayloadDto player1, PlayGamePayloadDto player2);

    /// <summary>Sets up the battle of a match once more, for the service itself.</summary>
    MatchBoard CreateBoard(CreateGamePayloadDto match, GameCategory category);
}

/// <summary>
/// The match service for players in one process. Like a server, it brings two players together who search for the same match, numbers their actions, begins their turns and alone decides how the match ends.
/// </summary>
/// <param name="integrityConstant">The constant with which the players' <see cref="SynchronousNetwork"/> signs messages.</param>
/// <param name="book">Where the ends of matches are kept; null to forget them with the service.</param>
public sealed class MemoryMatchService(IMatchMaker matchMaker, IKalnLogger logger, string integrityConstant, TimeProvider? timeProvider = null, MatchBook? book = null)
{
    private sealed class Match
    {
        public required CreateGamePayloadDto Definition;
        public required GameCategory Category;
        public readonly HashSet<string> Ready = [];
        public readonly List<SyncMessageDto> Actions = [];
        public readonly Dictionary<string, SyncMessageDto> ActionsById = [];
        /// <summary>How long the actions of each player are together, in letters.</summary>
        public readonly Dictionary<string, int> Letters = [];
        public readonly Dictionary<string, long> TimeBanks = [];
        public readonly Dictionary<string, string?> Proposals = [];
        /// <summary>When each player's game last sent a message about this match.</summary>
        public readonly Dictionary<string, long> HeardAt = [];
        /// <summary>For how long each player was away before.</summary>
        public readonly Dictionary<string, long> AwayFor = [];
        /// <summary>When a player who was away came back.</summary>
        public readonly Dictionary<string, long> BackAt = [];
        /// <summary>The players who are away, for whom their opponents have been told to wait.</summary>
        public readonly HashSet<string> Away = [];
        public long? StartedAt;
        public long TurnStartedAt, FirstProposalAt, CreatedAt;
        /// <summary>The player whose turn it is.</summary>
        public required string UserId;
        public GameEndedPayloadDto? End;

        /// <summary>The service's own battle, once it was needed.</summary>
        public MatchBoard? Board;
        /// <summary>What happens if the battle on the board still goes on. Null while nobody asks the board.</summary>
        public Action? Otherwise;
        /// <summary>Actions that have come while the board was asked.</summary>
        public readonly Queue<(string UserId, SyncMessageDto Message)> Waiting = [];

        public string Id => Definition.matchId!;
        public IEnumerable<string> UserIds => Definition.players!.Select(player => player.userId!);
        public string OpponentOf(string userId) => UserIds.First(id => id != userId);
    }

    /// <summary>Limits of time, in milliseconds. A player has lost who is away for MaxLostConnection in a row, or for MaxLostInAll in the whole match.</summary>
    public const int MaxLostConnection = 30_000, MaxLostInAll = 60_000, MaxPreparation = 60_000, TurnGrace = 5_000, MaxUncertainEnd = 60_000, MaxAbsence = 600_000;

    /// <summary>How long the service's own battle may take in each update. Other matches wait for so long.</summary>
    private static readonly TimeSpan _thinkingTime = TimeSpan.FromMilliseconds(8);

    /// <summary>Limits for what players send. It is kept in memory, for a while or for the whole match, and no game sends more than this.</summary>
    public const int LongestMessage = 8192, MostRemembered = 200;

    /// <summary>The most letters of what a player does in a match. Whoever comes back gets all actions in one message, which has to fit through his line.</summary>
    private const int MostLetters = 400_000;

    /// <summary>In milliseconds. If the service is updated less often, it has stood still, and the players could not reach it.</summary>
    public const int LongestStep = 1_000;

    private readonly SteadyClock _time = timeProvider is null ? TimeManager.Steady : new(timeProvider);
    /// <summary>All open connections. Some may still have to prove whose they are.</summary>
    private readonly HashSet<Connection> _open = [];
    /// <summary>The connection that has each player's place.</summary>
    private readonly Dictionary<string, Connection> _connections = [];
    /// <summary>The sealed secrets of the players.</summary>
    private readonly Dictionary<string, string> _secrets = [];
    private readonly Dictionary<string, (PlayGamePayloadDto Search, long Since)> _searches = [];
    /// <summary>The last match of each player.</summary>
    private readonly Dictionary<string, Match> _matches = [];
    /// <summary>The matches that have not ended, also those that both players have left.</summary>
    private readonly List<Match> _running = [];
    private readonly MatchBook _book = book ?? new(logger, timeProvider: timeProvider);

    private PlayGamePayloadDto? _offer;
    private long? _updatedAt;

    /// <summary>The time in milliseconds, without the time in which players could not reach the service. Nobody is blamed for that time.</summary>
    private long Now { get; set; }

    /// <summary>Whether all players are in this process, so that they stand still together with the service.</summary>
    public bool IsWithinGame { private get; init; }

    /// <summary>Creates a player's connection to the service.</summary>
    public MemoryConnection CreateConnection() => new Connection(this);

    /// <summary>Returns how a match has ended for a player. One that is unknown was called off.</summary>
    public GameEndedPayloadDto GetEnd(string matchId, string userId) => _book.GetEnd(matchId, userId);

    /// <returns>A search that has found no opponent for this long; null when there is none.</returns>
    public PlayGamePayloadDto? FindLonelySearch(int millis) => _searches.Values.FirstOrDefault(search => Now - search.Since >= millis).Search;

    /// <summary>Tells all players which match somebody would like to play.</summary>
    public void Offer(PlayGamePayloadDto offer) => _offer = offer;

    /// <summary>Ends turns and matches for which nobody waits any longer. Has to be called regularly.</summary>
    public void Update()
    {
        var millis = _time.Millis;
        var passed = millis - (_updatedAt ?? millis);
        (_updatedAt, Now) = (millis, Now + Math.Min(passed, LongestStep));
        foreach (var match in _running.ToList())
        {
            // After so long a standstill, the players have left the match.
            if (passed >= MaxLostConnection && !IsWithinGame) End(match, GameEndedReason.Aborted, null);
            else if (match.Otherwise != null) AskBoard(match);
            else CheckTimes(match);
        }
        foreach (var connection in _open.Where(it => it.KnownOffer != _offer))
        {
            connection.KnownOffer = _offer;
            connection.Deliver(SyncMessageFormat.Write(CreateMessage(null, SyncMessageType.PlayGame, _offer!)));
        }
        var now = Now;
        foreach (var userId in _connections.Where(it => now - it.Value.LostAt >= MaxAbsence).Select(it => it.Key).ToList())
        {
            _connections.Remove(userId);
            _secrets.Remove(userId);
            _searches.Remove(userId);
            _matches.Remove(userId);
        }
    }

    private void CheckTimes(Match match)
    {
        var now = Now;
        foreach (var id in match.UserIds) CheckPresence(match, id);
        var lost = match.UserIds.Where(id => GetMillisLeft(match, id) <= 0).ToList();
        if (lost.Count > 1) End(match, GameEndedReason.Aborted, null);
        // While both players are away, nobody has lost yet.
        else if (lost is [var gone] && match.OpponentOf(gone) is var left && !match.Away.Contains(left))
        {
            // A player who has reported a defeat does not win because the opponent has left.
            if (match.Proposals.TryGetValue(left, out var winner) && winner == gone) End(match, GameEndedReason.Default, winner);
            else Leave(match, gone);
        }
        else if (match.StartedAt == null)
        {
            if (now - match.CreatedAt >= MaxPreparation) End(match, GameEndedReason.Aborted, null);
        }
        // Only one of the two has reported the end. If the battle goes on, a player is still believed who says that he himself has lost.
        else if (match.Proposals.Count > 0 && now - match.FirstProposalAt >= MaxUncertainEnd)
        {
            var believed = match.Proposals.FirstOrDefault(proposal => proposal.Value == match.OpponentOf(proposal.Key)).Value;
            AskBoard(match, believed == null ? match.Proposals.Clear : () => End(match, GameEndedReason.Default, believed));
        }
        // A player who has just come back is not late yet: actions from the time without a connection are still arriving. Coming back again and again helps nobody.
        else if (!match.Away.Contains(match.UserId) && now - match.TurnStartedAt - match.Definition.turnSeconds * 1000L - match.TimeBanks[match.UserId] - TurnGrace is >= 0 and var late
            && (late >= MaxLostInAll || now - match.BackAt.GetValueOrDefault(match.UserId) >= TurnGrace))
        {
            if (match.Proposals.Count > 0 || match.Board != null) AskBoard(match, () => EndTurn(match));
            else EndTurn(match);
        }
    }

    /// <summary>Ends the turn of a player who takes too long.</summary>
    private void EndTurn(Match match)
    {
        Add(match, SyncMessageFormat.Create(
            SyncMessageType.GameActionPersisted, new GameActionPersistedPayloadDto { action = new(new EndTurnMessage()), metaData = ToRaw(new EndTurnMetaDataDto { millisSpent = Now - match.TurnStartedAt }) },
            match.UserId, match.Id, _time.UtcNow, Guid.NewGuid().ToString(), integrityConstant));
        StartNextTurn(match);
    }

    /// <summary>Tells the opponent when a player is away and for how long the match waits.</summary>
    private void CheckPresence(Match match, string userId)
    {
        var silence = Now - match.HeardAt[userId];
        var isAway = silence >= SynchronousNetwork.MaxSilence || _connections.GetValueOrDefault(userId)?.IsOpen != true;
        if (isAway ? !match.Away.Add(userId) : !match.Away.Remove(userId)) return;
        if (!isAway) match.BackAt[userId] = Now;
        TellAbsence(match, userId);
    }

    private void TellAbsence(Match match, string userId) => Send(match.OpponentOf(userId), CreateMessage(
        match, SyncMessageType.GameActionTransient, new GameActionTransientPayloadDto
        {
            type = GameActionTransientPayloadDto.Absence,
            payload = match.Away.Contains(userId) ? Math.Max(0, GetMillisLeft(match, userId)).ToString(CultureInfo.InvariantCulture) : null,
        }));

    /// <summary>Returns for how long the match still waits for a player.</summary>
    private long GetMillisLeft(Match match, string userId)
    {
        var silence = Now - match.HeardAt[userId];
        return Math.Min(MaxLostConnection, match.Away.Contains(userId) ? MaxLostInAll - match.AwayFor.GetValueOrDefault(userId) : MaxLostConnection) - silence;
    }

    private void Receive(Connection connection, string json)
    {
        Try(connection.UserId, () =>
        {
            if (json.Length > LongestMessage) throw new FormatException("It is too long");
            var message = SyncMessageFormat.Read<SyncMessageDto>(json);
            if (message == null || message.userId != connection.UserId || !message.IsSignedWith(integrityConstant) || !Enum.TryParse<SyncMessageType>(message.type, out var type))
                throw new FormatException("Nobody may send this");
            TakePlace(connection, message.userId!, message.secret);
            // Some messages go on to the opponent.
            message.secret = null;
            // Repeated actions are handled later, because their sender needs an answer.
            if (type != SyncMessageType.GameActionPersisted && !connection.IsNew(message.eventId ?? "")) return;
            Handle(connection, connection.UserId!, type, message);
        });
    }

    private void Try(string? userId, Action handle)
    {
        try
        {
            handle();
        }
        catch (Exception e)
        {
            // Reading a bad message can throw any kind of exception, which must not stop the matches of other players.
            logger.Log($"The match service refused a message of {userId}: {e.Message}", LogTopic.SyncPvp, LogLevel.Warning);
        }
    }

    /// <summary>
    /// Lets a connection speak for its player. Opponents know each other's id, so the first message has to prove it by the player's secret; then it replaces a former connection, which may be dead without anybody knowing.
    /// </summary>
    private void TakePlace(Connection connection, string userId, string? secret)
    {
        var (holder, known) = (_connections.GetValueOrDefault(userId), GetSecret(userId));
        var isKnown = secret != null && MatchBook.Seal(secret) == known;
        if (holder != connection)
        {
            if (known != null ? !isKnown : holder?.IsOpen == true)
            {
                connection.Lose();
                throw new FormatException("Somebody else plays under this name");
            }
            _connections[userId] = connection;
            holder?.Lose();
        }
        if (known == null && secret != null) _secrets[userId] = MatchBook.Seal(secret);
    }

    private string? GetSecret(string userId) => _secrets.GetValueOrDefault(userId) ?? _book.GetSecret(userId);

    private void Handle(Connection connection, string userId, SyncMessageType type, SyncMessageDto message)
    {
        switch (type)
        {
            case SyncMessageType.PlayGame:
                Search(userId, Payload<PlayGamePayloadDto>(message));
                return;
            case SyncMessageType.CancelGame:
                _searches.Remove(userId);
                return;
            case SyncMessageType.CheatForceDisconnect:
                connection.Lose();
                return;
        }
        if (_matches.GetValueOrDefault(userId) is not { } match || match.Id != message.matchId)
        {
            if (type != SyncMessageType.GetGameActions || string.IsNullOrEmpty(message.matchId)) throw new FormatException("It is about a match of others");
            // The player has left a match that is not decided yet, and will ask again.
            if (_running.Exists(it => it.Id == message.matchId)) return;
            Send(userId, SyncMessageFormat.Create(
                SyncMessageType.GameEnded, _book.GetEnd(message.matchId, userId), null, message.matchId, _time.UtcNow, Guid.NewGuid().ToString(), integrityConstant));
            return;
        }
        if (match.Away.Contains(userId)) match.AwayFor[userId] = match.AwayFor.GetValueOrDefault(userId) + Now - match.HeardAt[userId];
        match.HeardAt[userId] = Now;
        if (type == SyncMessageType.GetGameActions)
        {
            SendActions(match, userId, Payload<GetGameActionsPayloadDto>(message).fromActionIndex);
            return;
        }
        if (match.End != null) return;
        switch (type)
        {
            case SyncMessageType.PlayerReady:
                if (!match.Ready.Add(userId) || match.Ready.Count < 2) return;
                (match.StartedAt, match.TurnStartedAt) = (_time.Millis, Now);
                SendToBoth(match, SyncMessageType.StartGame, new StartGamePayloadDto { turnStartedTimestamp = match.StartedAt.Value });
                return;
            case SyncMessageType.GameActionPersisted:
                if (match.Otherwise == null) Persist(match, userId, message);
                else if (match.Waiting.Count < MostRemembered) match.Waiting.Enqueue((userId, message));
                return;
            case SyncMessageType.GameActionTransient or SyncMessageType.GameDiscrepancyDetected:
                Send(match.OpponentOf(userId), message);
                return;
            case SyncMessageType.SurrenderGame:
                if (Payload<SurrenderGamePayloadDto>(message).surrenderType == nameof(SurrenderType.Disconnect)) Leave(match, userId);
                else End(match, GameEndedReason.Surrender, match.OpponentOf(userId));
                return;
            case SyncMessageType.EndGame:
                Propose(match, userId, Payload<EndGamePayloadDto>(message).winnerUserId);
                return;
            default: throw new FormatException($"Players do not send {type}");
        }
    }

    // Matches

    private void Search(string userId, PlayGamePayloadDto search)
    {
        if (search.player == null) throw new FormatException("The player is missing");
        search.player.userId = userId;
        if (_matches.Remove(userId, out var match) && match.End == null) Leave(match, userId);
        var opponent = _searches.FirstOrDefault(other => other.Key != userId && Fits(other.Value.Search, search)).Key;
        if (opponent == null)
        {
            _searches[userId] = (search, Now);
            return;
        }
        _searches.Remove(userId);
        _searches.Remove(opponent, out var waiting);
        CreateGamePayloadDto definition;
        try
        {
            definition = matchMaker.CreateGame(waiting.Search, search);
        }
        catch (NotSupportedException e)
        {
            foreach (var id in (string[])[opponent, userId]) Send(id, CreateMessage(null, SyncMessageType.PlayGameError, e.Message));
            return;
        }
        definition.matchId = Guid.NewGuid().ToString();
        match = new() { Definition = definition, Category = search.category, UserId = definition.players![0].userId!, CreatedAt = Now };
        _running.Add(match);
        foreach (var id in match.UserIds)
        {
            _matches[id] = match;
            match.TimeBanks[id] = definition.timeBankSeconds * 1000L;
            match.HeardAt[id] = Now;
        }
        _book.Begin(match.Id, match.UserIds.ToDictionary(id => id, GetSecret));
        SendToBoth(match, SyncMessageType.CreateGame, definition);
    }

    private static bool Fits(PlayGamePayloadDto a, PlayGamePayloadDto b) =>
        a.matchToken == b.matchToken && a.category == b.category && a.battleVersion == b.battleVersion && a.configVersion == b.configVersion;

    /// <param name="isTurnKnown">Whether the board has just told whose turn it is.</param>
    private void Persist(Match match, string userId, SyncMessageDto message, bool isTurnKnown = false)
    {
        if (message.eventId == null) throw new FormatException("The action has no id");
        if (match.ActionsById.TryGetValue(message.eventId, out var known))
        {
            // The action has already arrived, but its sender does not know that.
            Send(userId, known);
            return;
        }
        var payload = Payload<GameActionPersistedPayloadDto>(message);
        var action = payload.action?.GetInputMessage();
        if (match.StartedAt == null || !GameActionData.IsOfPlayer(action) || string.IsNullOrEmpty(payload.hash)) throw new FormatException($"Players cannot do {action} now");
        // The sender did not know the last action yet, such as the end of the turn by the service.
        if (payload.clientActionIndex != match.Actions.Count) throw new FormatException($"Action {payload.clientActionIndex} is too late");
        if (userId != match.UserId)
        {
            if (isTurnKnown) throw new FormatException("It is the other's turn");
            match.Waiting.Enqueue((userId, message));
            AskBoard(match, static () => { });
            return;
        }
        if (match.Letters.GetValueOrDefault(userId) >= MostLetters) throw new FormatException("Nobody does so much in a match");
        // Throws if the data can't be read. On the other device, all later actions would have to wait for such an action.
        payload.GetMetaDataMessage();
        payload.responseData = null;
        Add(match, SyncMessageFormat.Create(
            SyncMessageType.GameActionPersisted, payload, userId, match.Id, _time.UtcNow, message.eventId, integrityConstant));
        if (action is EndTurnMessage) StartNextTurn(match);
    }

    private void StartNextTurn(Match match)
    {
        var now = Now;
        match.TimeBanks[match.UserId] -= Math.Clamp(now - match.TurnStartedAt - match.Definition.turnSeconds * 1000L, 0, match.TimeBanks[match.UserId]);
        (match.UserId, match.TurnStartedAt) = (match.OpponentOf(match.UserId), now);
        StartTurnResponseDataDto start = new()
        {
            TimeBankData = [.. match.TimeBanks.Select(bank => new TimeBankDataEntryDto { userId = bank.Key, timeBankLeft = bank.Value })], turnStartedTimestamp = _time.Millis,
        };
        Add(match, SyncMessageFormat.Create(
            SyncMessageType.GameActionPersisted, new GameActionPersistedPayloadDto { action = new(new StartTurnMessage()), responseData = ToRaw(start) }, match.UserId, match.Id,
            _time.UtcNow, Guid.NewGuid().ToString(), integrityConstant));
    }

    private void Add(Match match, SyncMessageDto action)
    {
        var payload = Payload<GameActionPersistedPayloadDto>(action);
        payload.actionIndex = match.Actions.Count;
        action = SyncMessageFormat.Create(
            SyncMessageType.GameActionPersisted, payload, action.userId, match.Id, new(action.timestamp, DateTimeKind.Utc), action.eventId!, integrityConstant);
        match.Actions.Add(action);
        match.ActionsById.Add(action.eventId!, action);
        var text = SyncMessageFormat.Write(action);
        match.Letters[action.userId!] = match.Letters.GetValueOrDefault(action.userId!) + text.Length;
        foreach (var id in match.UserIds) Deliver(id, text);
    }

    private void SendActions(Match match, string userId, int from)
    {
        // A player who was away may have missed the start of the match.
        if (match.StartedAt is { } startedAt) Send(userId, CreateMessage(match, SyncMessageType.StartGame, new StartGamePayloadDto { turnStartedTimestamp = startedAt }));
        Send(userId, CreateMessage(
            match, SyncMessageType.GetGameActions, new GetGameActionsPayloadDto { fromActionIndex = from, actions = [.. match.Actions.Skip(from)], gameEnded = match.End }));
        if (match.Away.Contains(match.OpponentOf(userId))) TellAbsence(match, match.OpponentOf(userId));
    }

    /// <summary>Notes which player has won according to one of the two. If they agree, the match is over; otherwise the board decides.</summary>
    private void Propose(Match match, string userId, string? winner)
    {
        if (winner != null && !match.UserIds.Contains(winner)) throw new FormatException("The winner does not play");
        if (match.Proposals.Count == 0) match.FirstProposalAt = Now;
        match.Proposals[userId] = winner;
        if (match.Proposals.Count < 2) return;
        if (match.Proposals.Values.Distinct().Count() > 1) AskBoard(match, match.Proposals.Clear);
        else End(match, GameEndedReason.Default, winner);
    }

    /// <summary>A player who leaves the match has lost, unless the battle was over before.</summary>
    private void Leave(Match match, string userId)
    {
        var opponent = match.OpponentOf(userId);
        if (match.Actions.Count == 0) End(match, GameEndedReason.Disconnect, opponent);
        else AskBoard(match, () => End(match, GameEndedReason.Disconnect, opponent));
    }

    /// <summary>Fights the recorded actions again. If the battle has ended, the match ends like it.</summary>
    /// <param name="otherwise">What happens if the battle has not ended.</param>
    private void AskBoard(Match match, Action otherwise)
    {
        match.Otherwise = otherwise;
        AskBoard(match);
    }

    private void AskBoard(Match match)
    {
        try
        {
            match.Board ??= matchMaker.CreateBoard(match.Definition, match.Category);
            if (!match.Board.Follow(match.Actions, _thinkingTime)) return;
        }
        catch (Exception e)
        {
            logger.Log($"The match service cannot fight {match.Id}: {e}", LogTopic.SyncPvp, LogLevel.Error);
            End(match, GameEndedReason.Aborted, null);
            return;
        }
        var otherwise = match.Otherwise!;
        match.Otherwise = null;
        if (match.Board.IsOver)
        {
            End(match, GameEndedReason.Default, match.Board.Winner);
            return;
        }
        match.UserId = match.Board.Current ?? match.UserId;
        otherwise();
        while (match is { End: null, Otherwise: null } && match.Waiting.TryDequeue(out var waiting)) Try(waiting.UserId, () => Persist(match, waiting.UserId, waiting.Message, isTurnKnown: true));
    }

    private void End(Match match, GameEndedReason reason, string? winner)
    {
        match.End = new() { endReason = reason, winnerUserId = winner };
        match.Board?.Clear();
        (match.Board, match.Otherwise) = (null, null);
        _running.Remove(match);
        // Whoever hears of the end can rely on it.
        _book.End(match.Id, match.End);
        SendToBoth(match, SyncMessageType.GameEnded, match.End);
    }

    // Messages

    private SyncMessageDto CreateMessage(Match? match, SyncMessageType type, object payload) =>
        SyncMessageFormat.Create(type, payload, null, match?.Id, _time.UtcNow, Guid.NewGuid().ToString(), integrityConstant);

    private void SendToBoth(Match match, SyncMessageType type, object payload)
    {
        foreach (var id in match.UserIds) Send(id, CreateMessage(match, type, payload));
    }

    private void Send(string userId, SyncMessageDto message) => Deliver(userId, SyncMessageFormat.Write(message));
    private void Deliver(string userId, string text) => _connections.GetValueOrDefault(userId)?.Deliver(text);

    private static T Payload<T>(SyncMessageDto message) where T : class => message.ReadPayload<T>() ?? throw new FormatException($"{message.type} is empty");
    private static JRaw ToRaw(object data) => new(JsonConvert.SerializeObject(data));

    private sealed class Connection(MemoryMatchService service) : MemoryConnection
    {
        public string? UserId;
        public long LostAt = NotLost;
        public bool IsOpen => LostAt == NotLost;
        public PlayGamePayloadDto? KnownOffer;

        private const string Channel = "sync:";

        /// <summary>A time in the far future, for a connection that is not lost.</summary>
        private const long NotLost = long.MaxValue / 2;

        /// <summary>The ids of the latest messages, the newest one last.</summary>
        private readonly OrderedSet<string> _handled = new();

        /// <returns>False for a message that has come before.</returns>
        public bool IsNew(string eventId)
        {
            if (!_handled.Add(eventId)) return false;
            if (_handled.Count > MostRemembered) _handled.Remove(_handled.First());
            return true;
        }

        protected override bool TryOpen(string channels)
        {
            if (!channels.StartsWith(Channel, StringComparison.Ordinal)) return false;
            var userId = channels[Channel.Length..];
            (UserId, LostAt, KnownOffer) = (userId, NotLost, null);
            service._open.Add(this);
            return true;
        }

        protected override void Closed()
        {
            LostAt = service.Now;
            service._open.Remove(this);
        }

        protected override void Receive(string text) => service.Receive(this, text);
    }
}

/// <summary>A connection within the process. Received messages wait for <see cref="Update"/>, as on any other connection.</summary>
public abstract class MemoryConnection : AConnectionController
{
    private readonly Queue<string> _received = [];
    private Dictionary<string, string>? _headers;

    /// <summary>Whether there is a network. Without it the connection is lost, and it comes back with the network.</summary>
    public bool IsNetworkThere { get; set; } = true;

    public override void StartConnection(Dictionary<string, string> headers, string reason)
    {
        Lose();
        _headers = headers;
        SetStatus(ConnectionStatus.Connecting);
    }

    public override void StopConnection()
    {
        _headers = null;
        Lose();
    }

    /// <summary>Breaks the connection, which the next update opens again.</summary>
    public void Lose()
    {
        _received.Clear();
        if (Status != ConnectionStatus.Connected) return;
        Closed();
        SetStatus(ConnectionStatus.NotConnected);
    }

    public override bool Send(string text)
    {
        if (!IsNetworkThere || Status != ConnectionStatus.Connected) return false;
        Receive(text);
        return Status == ConnectionStatus.Connected;
    }

    public override void Update()
    {
        if (!IsNetworkThere) Lose();
        else if (Status != ConnectionStatus.Connected && _headers != null && TryOpen(_headers["channelIds"])) SetStatus(ConnectionStatus.Connected);
        // Only the present messages are handled. Answers to them wait for the next update.
        for (var left = _received.Count; left > 0 && _received.TryDequeue(out var text); left--) Tell(text);
    }

    internal void Deliver(string text)
    {
        if (IsNetworkThere && Status == ConnectionStatus.Connected) _received.Enqueue(text);
    }

    /// <param name="channels">The channel of the player, which contains the player's id.</param>
    /// <returns>False if it names no player.</returns>
    protected abstract bool TryOpen(string channels);
    protected abstract void Closed();
    protected abstract void Receive(string text);
}
