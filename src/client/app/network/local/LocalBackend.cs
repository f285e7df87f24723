using System.Text;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>
/// Replaces the server when the game is played without one. It relies on the client, whose saved progress is the only copy of the player's data. It stores only data that is known nowhere else, such as the merchants' stock. So its own errors can't cost the player anything.
/// </summary>
public sealed class LocalBackend : IServerTransport
{
    public const string Scheme = "local", Address = Scheme + "://backend";
    private const string NotAvailable = "not_available", Internal = "internal", Reset = "CHEAT_RESET_HERO";
    private const string QuestChanges = "taskProgress";
    private const double SecondsBetweenCatchUps = 60;

    private static readonly Type[] _featureTypes = [.. typeof(LocalBackend).Assembly.GetTypes().Where(type => type.IsAssignableTo(typeof(ILocalFeature)) && !type.IsAbstract)];

    /// <summary>
    /// The events that are refused, because an empty answer would look like a success. They need other people, a real server, or a feature that doesn't exist yet. A feature can answer them by naming them.
    /// </summary>
    public static readonly IReadOnlyDictionary<string, string> Refused = new Dictionary<string, string>(
        """
        GET_PVP_STATE GET_PVP_LEADERBOARD_2 GET_PVP_TROPHY_LEADERBOARD GET_PLAYER_INFO GET_LEADERBOARD GET_LEADERBOARD_STATE
        START_LIVE_EVENT SELECT_CAMPAIGN_EVENT SELECT_MOW_EVENT_UNIT START_MOW_EVENT_RUN
        GET_GUILD_WAR_STATUS GET_GUILD_WAR_ACTIVITY_LOGS FETCH_GUILD_WAR_PREPARATION_DATA FETCH_GUILD_WAR_BATTLEFIELD_LEVEL_GUILD_DISTRIBUTION
        GET_GUILD_WAR_LEADERBOARD COMPLETE_GUILD_WAR_LOCATION LOAD_GUILD_WAR_LOCATION OCCUPY_GUILD_WAR_ZONE_PART
        VIEW_GUILD_2 CREATE_GUILD JOIN_GUILD EDIT_GUILD_2 APPLY_TO_GUILD GET_JOIN_GUILD_REQUESTS GUILD_CREATE_GIFT_REQUEST
        GUILD_DONATE_TO_GIFT_REQUEST FETCH_QUEST_PARTICIPANTS SEND_GUILD_CHAT_MESSAGE_2 GET_GUILD_BOSS_CONTRIBUTIONS GET_GUILD_SEASON_LEADERBOARD
        CLAIM_GUILD_BOSS_REWARD GUILD_BOSS_BOMB_USAGE
        GAME_CENTER_CONNECT GAME_CENTER_DISCONNECT GOOGLE_CONNECT GOOGLE_DISCONNECT VELLID_LOGIN VELLID_CONNECT VELLID_DISCONNECT
        TRANSFER_CODE_CONNECT PG_REGISTER PG_CONNECT FACEBOOK_CONNECT
        POST_REPLAY FETCH_REPLAY FETCH_REFERRAL REGISTER_INSTALL_REFERRER
        CHEAT_EQUIP_ITEM CHEAT_INIT_STATE_TRANSFER ADMIN_LIST_STATE_TRANSFER_USERS DEBUG_GET_UNIT_STATS CHEAT_CREATE_GUILD_WAR_EVENT
        CHEAT_CREATE_GUILD_WAR_PREP_EVENT CHEAT_END_GUILD_WAR CHEAT_UNEXHAUST_GUILD_WAR_UNITS CHEAT_SET_GUILD_WAR_ATTEMPTS
        CHEAT_RANDOMIZE_GUILD_WAR_PREP_WARZONES CHEAT_GUILD_WAR_PREP_DEPLOY_MEMBERS CHEAT_SET_GUILD_WAR_PREP_ENDED CHEAT_REVEAL_GUILD_WAR_ZONES
        CHEAT_DEFEAT_GUILD_WAR_LINEUPS
        """.Split((char[])[' ', '\n', '\r'], StringSplitOptions.RemoveEmptyEntries).Select(type => KeyValuePair.Create(type, NotAvailable)))
    {
        // After any other error the client would ask again and again.
        ["GET_GUILD_STATE"] = "not_guild_member",
    };

    /// <summary>The events that get an empty record, until a feature answers them.</summary>
    private static readonly Dictionary<string, Func<object>> _empty = new()
    {
        ["GET_LIVE_EVENTS"] = () => new GetLiveEventsResponseDto { liveEvents = new() { liveEvents = [] } }, ["LIST_GUILDS"] = () => new ListGuildsResponseDto { guilds = [] },
    };

    private readonly ITimeSource _time;
    private readonly LocalState _state;
    private readonly Func<UserProgressionData, UserProgression>? _createPlayer;
    private readonly ILocalFeature[] _features = [.. _featureTypes.Select(type => (ILocalFeature)Activator.CreateInstance(type)!)];
    private readonly List<LocalSocket> _sockets = [];
    private Dictionary<string, ILocalFeature>? _byEvent;
    private GameContent _content;
    private UserProgressionData _save;
    private Func<UserProgression?> _findPlayer = static () => null;
    private bool _hasBegun, _hasSession;
    private DateTime _caughtUpAt;
    private DateTime? _wakeAt;
    private long _startedOn;
    private string _userId = "";

    private Dictionary<string, ILocalFeature> ByEvent => _byEvent ??= _features.SelectMany(feature => feature.Events.Select(type => (type, feature))).ToDictionary();

    /// <param name="folder">The folder, relative to the data folder; null to save nothing.</param>
    /// <param name="save">The player's data.</param>
    public LocalBackend(string? folder, GameContent content, UserProgressionData save, ITimeSource time)
    {
        (_content, _save, _time, _state, _startedOn) = (content, save, time, new(folder), GetDeviceTime());
        Begin();
    }

    /// <summary>Creates the back end for a player on another device, whose game sends his progress with each request.</summary>
    /// <param name="createPlayer">Creates the progress for the player's data.</param>
    public LocalBackend(string? folder, GameContent content, Func<UserProgressionData, UserProgression> createPlayer, ITimeSource time)
    {
        (_content, _save, _time, _state, _createPlayer) = (content, new(), time, new(folder), createPlayer);
        _save.Reset();
    }

    /// <summary>Starts the features for the player.</summary>
    private void Begin()
    {
        _hasBegun = true;
        _state.MoveBack(ChannelType.guildchat, _time.GetServerTimeUtcAsDateTime().ToMillisSince1970Long());
        ForEachFeature((feature, context) => feature.Start(context));
        Write();
    }

    private void Hear(string progress)
    {
        // The progress may come from another version of the game.
        var save = SavedDataJson.Deserialize<UserProgressionData>(progress, static what => QMLogger.LogDebug(what, CommonLogCategory.Network)) ?? throw new FormatException("The progress is empty");
        Lazy<UserProgression> player = new(() => _createPlayer!(save));
        (_save, _findPlayer) = (save, () => player.Value);
        if (!_hasBegun) Begin();
    }

    /// <summary>Returns how a live match has ended for a player. Null if the client is believed.</summary>
    internal Func<string, string, GameEndedPayloadDto>? GetMatchEnd { private get; init; }

    public bool HasUnkeptChanges => _state.HasChanged;

    /// <param name="always">Whether the file is written even without changes.</param>
    public void Keep(bool always) => _state.Write(always);

    /// <summary>Writes the changes, unless the player's own game does so. There they are written together with his state: otherwise a good could count as sold that nobody has paid or received.</summary>
    private void Write()
    {
        if (_createPlayer is not null) _state.Write();
    }

    /// <inheritdoc cref="LocalContext.Player"/>
    internal UserProgression? Player { set => _findPlayer = () => value; }

    internal void TakeContent(GameContent content) => _content = content;

    /// <summary>Whether the event can change anything here. All others only request data or report what the client has already done.</summary>
    public bool DependsOn(GameEvent sent) =>
        ByEvent.ContainsKey(sent.type) && !sent.type.StartsWith("FETCH_", StringComparison.Ordinal) || sent.data?[QuestChanges]?.Any(change => (string?)change["owner"] == nameof(QuestOwnerType.Guild)) == true;

    /// <summary>The request is handled when the answer is taken. An earlier answer could undo the player's actions in between.</summary>
    public ITransportCall Send(TransportRequest request) => new Call(this, request);

    public IMessageSocket OpenSocket(string url, IReadOnlyDictionary<string, string> headers)
    {
        LocalSocket socket = new(this, url.EndsWith("/channels", StringComparison.Ordinal), headers);
        _sockets.Add(socket);
        return socket;
    }

    private sealed class Call(LocalBackend backend, TransportRequest request) : ITransportCall
    {
        private bool _isOver;

        public TransportAnswer TakeAnswer() => _isOver ? TransportAnswer.Late : backend.Answer(request);
        public void ForceTimeout() => _isOver = true;
    }

    private TransportAnswer Answer(TransportRequest request)
    {
        var path = request.Url[Address.Length..].Trim('/').Split('/');
        var text = request.Body is null ? "" : request.Headers.GetValueOrDefault("Content-Encoding") == "gzip" ? ZipUtil.GzipDecompress(request.Body) : Encoding.UTF8.GetString(request.Body);
        object? answer = path[0] switch
        {
            "appstart" => new AppStartResponseDto { status = "ok", serverTime = GetDeviceTime() },
            "playerevents" => AnswerPlayerEvent(JObject.Parse(text)),
            "gameevents" => AnswerBatch(path[1], JObject.Parse(text)),
            "tracking" or "logs" => new { },
            _ => null,
        };
        return answer is null ? new(404, []) : new(200, Encoding.UTF8.GetBytes(ServerJson.ToText(answer)));
    }

    private static long GetDeviceTime() => TimeManager.CurrentClientTimeUtcNoTimeTravel().ToMillisSince1970Long();

    private object AnswerPlayerEvent(JObject request)
    {
        var type = (string?)request["type"] ?? "";
        _userId = (string?)request["userId"] ?? _userId;
        var id = (string?)request["id"];
        if (_hasBegun && type != "LOGIN" && (string?)request["data"]?["progress"] is { } progress) Hear(progress);
        var context = NewContext([]);
        var result = (id is null ? null : _state.GetSeen(id)) ?? type switch
        {
            "REGISTER_USER" => new() { data = new JObject { ["userId"] = Guid.NewGuid().ToString() } },
            // This folder belongs to a single player, even if its state was deleted.
            "LOGIN" => Login(request["data"], isRenewed: (string?)request["sessionId"] is { Length: > 0 }),
            // The player hasn't logged in since this server was started.
            _ when !_hasBegun && !_hasSession => new() { error = new() { errorCode = PlayerEventSender.InvalidSession } },
            _ => AnswerEvent(type, request["data"] as JObject ?? [], context),
        };
        if (id is not null && context is { HasChanges: true, CanAnswerAgain: false })
        {
            result.id = id;
            _state.Remember(result);
        }
        Write();
        return new { result.data, result.error };
    }

    /// <param name="isRenewed">Whether the same run of the game continues, so that its earlier requests are still valid.</param>
    private GameEventResult Login(JToken? data, bool isRenewed)
    {
        if (_createPlayer is not null) (_hasBegun, _hasSession, _startedOn) = (false, true, isRenewed ? _startedOn : GetDeviceTime());
        if ((string?)data?["progress"] is { } progress) Hear(progress);
        return new() { data = ServerJson.ToToken(new LoginResponseDto { sessionId = Guid.NewGuid().ToString(), wantsProgress = _createPlayer is not null }) };
    }

    private EventBatchResponseDto AnswerBatch(string userId, JObject request)
    {
        _userId = userId;
        if ((string?)request["progress"] is { } save) Hear(save);
        // Older versions never send their progress. They play as if they had none, and rely on their own results.
        else if (!_hasBegun && _hasSession) Begin();
        if (!_hasBegun) return new() { errorCode = PlayerEventSender.InvalidSession };
        var events = request["events"]?.ToObject<List<GameEvent>>(ServerJson.Serializer) ?? [];
        Dictionary<Type, object> shared = [];
        List<GameEventResult> results = [];
        foreach (var sent in events)
        {
            var result = _state.GetSeen(sent.id);
            if (result is null)
            {
                var isFromEarlierStart = sent.createdOn < _startedOn;
                var data = sent.data as JObject ?? [];
                var hasProgress = data[QuestChanges] is JArray { Count: > 0 } progress && HearOfQuests(progress, NewContext(shared, isFromEarlierStart));
                var context = NewContext(shared, isFromEarlierStart);
                result = AnswerEvent(sent.type, data, context);
                result.id = sent.id;
                if (hasProgress || context is { HasChanges: true, CanAnswerAgain: false }) _state.Remember(result);
            }
            results.Add(result);
        }
        var player = (bool?)request["getPlayer"] == true ? CreatePlayer() : null;
        // This comes afterwards, because the state in the answer counts as including all earlier messages.
        CatchUp();
        // The state is written before the answer, which must stay true whatever happens.
        Write();
        return new() { results = results, player = player };
    }

    private LocalContext NewContext(Dictionary<Type, object> shared, bool isFromEarlierStart = false) => new(_state.Values, _content, _save, _time)
    {
        Shared = shared, Texts = _state.Texts, UserId = _userId, FindPlayer = _findPlayer, IsFromEarlierStart = isFromEarlierStart,
        GetMatchEnd = GetMatchEnd is { } getEnd ? matchId => getEnd(matchId, _userId) : null,
    };

    /// <summary>Handles the progress of quests that comes with an event. It counts even if the event is refused, and the answer already includes it.</summary>
    /// <returns>Whether anything has changed.</returns>
    private bool HearOfQuests(JArray progress, LocalContext context)
    {
        try
        {
            var changes = progress.ToObject<List<QuestChangeDto>>(ServerJson.Serializer)!;
            foreach (var listener in _features) listener.HearOfQuests(changes, context);
        }
        catch (Exception e)
        {
            QMLogger.LogError($"The progress of quests could not be noted: {e}", CommonLogCategory.Network);
            return false;
        }
        Take(context);
        return context.HasChanges;
    }

    private GameEventResult AnswerEvent(string type, JObject data, LocalContext context)
    {
        try
        {
            ByEvent.TryGetValue(type, out var feature);
            if (feature is null && Refused.TryGetValue(type, out var code)) return Refuse(code, "");
            var answer = feature is null ? _empty.GetValueOrDefault(type)?.Invoke() : feature.Answer(type, data, context);
            Take(context);
            if (type == Reset) BeginAnew();
            return Accept(answer);
        }
        catch (LocalRefusal refusal)
        {
            return Refuse(refusal.Code, refusal.Message);
        }
        catch (Exception e)
        {
            // The other events of the batch are still answered.
            QMLogger.LogError($"{type} could not be answered: {e}", CommonLogCategory.Network);
            return Refuse(Internal, e.Message);
        }

        static GameEventResult Accept(object? answer) => new() { status = GameEventResult.Ok, data = answer is null ? new JObject() : ServerJson.ToToken(answer) };
        GameEventResult Refuse(string code, string message)
        {
            context.DropChanges();
            return new() { status = GameEventResult.Failed, error = new() { errorCode = code, message = message }, skipLogUpload = true };
        }
    }

    /// <summary>Deletes all data of the previous player, as the client has already done.</summary>
    private void BeginAnew()
    {
        _state.Forget();
        (_caughtUpAt, _wakeAt) = (default, null);
        ForEachFeature((feature, context) => feature.Start(context));
    }

    private void Take(LocalContext context)
    {
        _state.Take(context.Changes);
        foreach (var (channel, after, type) in context.Silenced) _state.Silence(channel, after, type);
        foreach (var (channel, pushed) in context.GetPushedInOrder()) Push(channel, pushed);
        if (context.WakeAt is { } at && !(_wakeAt < at)) _wakeAt = at;
    }

    /// <summary>Starts a live event of the content at any time. For developers.</summary>
    /// <param name="name">The name of its file.</param>
    public void BeginLiveEvent(string name, DateTime start) => Change(context => LocalLiveEvents.Begin(context, name, start));

    /// <summary>Ends a live event, so that the calendar doesn't start it again.</summary>
    public void EndLiveEvent(LiveEventId id) => Change(context => LocalLiveEvents.End(context, id));

    /// <inheritdoc cref="LocalLiveEvents.CameTooEarly"/>
    internal bool CameTooEarly(LiveEventProgressionData liveEvent) => LocalLiveEvents.CameTooEarly(NewContext([]), liveEvent);

    /// <summary>Changes the player's role in the guild without asking for permission. For developers.</summary>
    public void SetGuildRole(GuildMemberRole role) => Change(context => LocalGuilds.SetOwnRole(context, role));

    /// <summary>Lets several players apply to the player's guild. For developers.</summary>
    public void BringApplicants(int amount) => Change(context => LocalGuilds.BringApplicants(context, amount));

    /// <summary>All live events of the content, with the next start in the calendar and the configuration that describes them.</summary>
    public IEnumerable<(string Name, DateTime? NextStart, LiveEventConfigId ConfigId)> LiveEvents => _content.Server.liveEvents.Select(it =>
        (it.Key, LiveEventRun.GetNextStart(it.Value, _time.GetServerTimeUtcAsDateTime()), new LiveEventConfigId(it.Value.modules.Select(module => (string?)module["liveEventConfigId"]).FirstOrDefault(id => id != null))));

    /// <summary>Whether the two events never run at the same time, because one replaces the other or both replace a third.</summary>
    public bool AreOfOneKind(string liveEvent, string other) => KindOf(liveEvent) == KindOf(other);

    private string KindOf(string liveEvent) => _content.Server.liveEvents.GetValueOrDefault(liveEvent) is { insteadOf: { } usual, firstDay: not null } ? usual : liveEvent;

    /// <summary>Switches the calendar off, for pictures and tests that have to look the same on each day.</summary>
    public void LeaveCalendar() => Change(LocalLiveEvents.LeaveCalendar);

    private void Change(Action<LocalContext> change)
    {
        var context = NewContext([]);
        change(context);
        Take(context);
    }

    /// <summary>Sends a message that the client has not requested.</summary>
    public void Push(ChannelType channel, string type, JToken? data = null) =>
        Push(channel, new EventDto { type = type, data = data is null ? null : new JRaw(data.ToString(Newtonsoft.Json.Formatting.None)) });

    private void Push(ChannelType channel, EventDto? pushed)
    {
        if (pushed is { timestamp: 0 }) pushed.timestamp = GetDeviceTime();
        // The player may have seen more messages than are stored here.
        _state.Push(channel, pushed, channel == ChannelType.user ? _save.lastUserChannelEventId : 0);
        if (pushed is null) return;
        foreach (var socket in _sockets) socket.Push(channel, pushed);
    }

    /// <summary>Carries out the actions of others that were due.</summary>
    private void CatchUp()
    {
        var now = _time.GetServerTimeUtcAsDateTime();
        if ((now - _caughtUpAt).Duration().TotalSeconds < SecondsBetweenCatchUps && !(now >= _wakeAt)) return;
        (_caughtUpAt, _wakeAt) = (now, null);
        ForEachFeature((feature, context) => feature.CatchUp(context));
    }

    /// <summary>Carries out the actions of others at the planned time, while the player requests nothing.</summary>
    private void CatchUpInTime()
    {
        // The planned time is ignored if the clock was set back since.
        if (!_hasBegun || _time.GetServerTimeUtcAsDateTime() is var now && !(now >= _wakeAt) && now >= _caughtUpAt) return;
        CatchUp();
        Write();
    }

    /// <summary>Creates the player's state in the answer. It never contains his possessions, so it can't take anything away.</summary>
    private PlayerStateDto CreatePlayer()
    {
        var data = _save;
        // These fields would count as lost if they were missing.
        HeroPlayerStateDto hero = new()
        {
            claimedStartState = true, transferCode = data.transferCode, nextRefreshTime = null,
            lastUserChannelEventId = Math.Max(data.lastUserChannelEventId, _state.GetLastNumber(ChannelType.user)),
            debugData = new()
            {
                timeTravel = new() { offsetBySeconds = data.debug.offsetBySeconds, frozenInTimeAt = data.debug.frozenInTimeAt?.ToMillisSince1970Long() },
                liveEvent = new() { segments = data.debug.segments }, liveEventEvaluation = new() { suppressLiveEventEvaluation = data.debug.suppressLiveEventEvaluation },
            },
            loyalty = new()
            {
                tier = data.loyalty.tier, pointsOnTier = data.loyalty.pointsOnTier, unclaimedPoints = data.loyalty.unclaimedPoints,
                claimedMilestones = data.loyalty.claimedMilestones?.ConvertAll(id => new LoyaltyClaimedMilestonePlayerStateDto { milestoneId = id }),
            },
        };
        ForEachFeature((feature, context) => feature.AddTo(hero, context));
        return new() { timestamp = TimeManager.CurrentClientTimeUtcNoTimeTravel().ToMillisSince1970(), hero = hero };
    }

    private void ForEachFeature(Action<ILocalFeature, LocalContext> action)
    {
        foreach (var feature in _features)
        {
            var context = NewContext([]);
            try
            {
                action(feature, context);
                Take(context);
            }
            catch (Exception e)
            {
                QMLogger.LogError($"{feature.GetType().Name} has nothing to tell: {e}", CommonLogCategory.Network);
            }
        }
    }

    /// <summary>The connection for messages that the client has not requested.</summary>
    private sealed class LocalSocket(LocalBackend backend, bool isServed, IReadOnlyDictionary<string, string> headers) : IMessageSocket
    {
        private readonly Dictionary<ChannelType, List<EventDto>> _waiting = [];
        private HashSet<ChannelType>? _channels;

        public event Action? Opened;
        public event Action<string>? Received;
        public event Action? Closed { add { } remove { } }
        public event Action<bool>? Failed;

        public void SendText(string text) { }
        public void SetPing(bool on) { }
        public void Close() => backend._sockets.Remove(this);

        public void Push(ChannelType channel, EventDto pushed)
        {
            if (_channels?.Contains(channel) != true) return;
            if (!_waiting.TryGetValue(channel, out var waiting)) _waiting[channel] = waiting = [];
            waiting.Add(pushed);
        }

        public void Update()
        {
            if (!isServed)
            {
                Close();
                Failed?.Invoke(true);
                return;
            }
            if (_channels is null)
            {
                _channels = [];
                var (ids, numbers) = (Split(ChannelManager.ChannelIds), Split(ChannelManager.ChannelSeqs));
                for (var i = 0; i < ids.Length; i++)
                {
                    if (!Enum.TryParse(ids[i].Split(':')[0], out ChannelType channel)) continue;
                    _channels.Add(channel);
                    foreach (var missed in backend._state.GetPushed(channel, long.TryParse(numbers.ElementAtOrDefault(i), out var known) ? known : 0)) Push(channel, missed);
                }
                Opened?.Invoke();
            }
            backend.CatchUpInTime();
            if (_waiting.Count == 0) return;
            ChannelMessageSequenceDto message = new() { events = new(_waiting) };
            _waiting.Clear();
            Received?.Invoke(ServerJson.ToText(message));
        }

        private string[] Split(string header) => headers.GetValueOrDefault(header)?.Split(',', StringSplitOptions.RemoveEmptyEntries) ?? [];
    }
}
