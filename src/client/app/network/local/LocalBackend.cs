using System.Text;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>
/// Answers as a server would, for those who play on their own machine. It believes the client, whose saved progress is the only copy of what the player has; what it
/// keeps itself is only what nobody else remembers, such as what merchants have in stock. So nothing that happens to it can cost the player anything.
/// </summary>
public sealed class LocalBackend : IServerTransport
{
    public const string Scheme = "local", Address = Scheme + "://backend";
    private const string NotAvailable = "not_available", Internal = "internal", Reset = "CHEAT_RESET_HERO";
    private const string QuestChanges = "taskProgress";
    private const double SecondsBetweenCatchUps = 60;

    private static readonly Type[] _featureTypes = [.. typeof(LocalBackend).Assembly.GetTypes().Where(type => type.IsAssignableTo(typeof(ILocalFeature)) && !type.IsAbstract)];

    /// <summary>
    /// Events that would look like a success if they were simply answered: what they ask for needs other people, another server, or a feature that is not there yet.
    /// A feature that names one of them answers it.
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
        // Any other reason would make the client ask again and again.
        ["GET_GUILD_STATE"] = "not_guild_member",
    };

    /// <summary>There is nothing, until a feature names them.</summary>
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

    /// <param name="folder">Relative to the data folder; without one nothing is kept.</param>
    /// <param name="save">What the player has.</param>
    public LocalBackend(string? folder, GameContent content, UserProgressionData save, ITimeSource time)
    {
        (_content, _save, _time, _state, _startedOn) = (content, save, time, new(folder), GetDeviceTime());
        Begin();
    }

    /// <summary>For somebody who plays elsewhere, and whose game tells what the player has whenever it asks for something.</summary>
    /// <param name="createPlayer">Makes all that works on it.</param>
    public LocalBackend(string? folder, GameContent content, Func<UserProgressionData, UserProgression> createPlayer, ITimeSource time)
    {
        (_content, _save, _time, _state, _createPlayer) = (content, new(), time, new(folder), createPlayer);
        _save.Reset();
    }

    /// <summary>Somebody plays from now on.</summary>
    private void Begin()
    {
        _hasBegun = true;
        _state.MoveBack(ChannelType.guildchat, _time.GetServerTimeUtcAsDateTime().ToMillisSince1970Long());
        ForEachFeature((feature, context) => feature.Start(context));
        _state.Write();
    }

    private void Hear(string progress)
    {
        // Games of other versions play here, too.
        var save = SavedDataJson.Deserialize<UserProgressionData>(progress, static what => QMLogger.LogDebug(what, CommonLogCategory.Network)) ?? throw new FormatException("The progress is empty");
        Lazy<UserProgression> player = new(() => _createPlayer!(save));
        (_save, _findPlayer) = (save, () => player.Value);
        if (!_hasBegun) Begin();
    }

    /// <inheritdoc cref="LocalContext.Player"/>
    internal UserProgression? Player { set => _findPlayer = () => value; }

    internal void TakeContent(GameContent content) => _content = content;

    /// <summary>Whether it may change anything here. All other events only ask, or tell what the client has done already.</summary>
    public bool DependsOn(GameEvent sent) =>
        ByEvent.ContainsKey(sent.type) && !sent.type.StartsWith("FETCH_", StringComparison.Ordinal) || sent.data?[QuestChanges]?.Any(change => (string?)change["owner"] == nameof(QuestOwnerType.Guild)) == true;

    /// <summary>The answer is worked out when it is taken: earlier, it could undo what the player does in between.</summary>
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
            // Whoever has this folder is the player, also when this state was deleted.
            "LOGIN" => Login(request["data"], isRenewed: (string?)request["sessionId"] is { Length: > 0 }),
            // Nothing is known of a player who has not logged in since this server was started.
            _ when !_hasBegun && !_hasSession => new() { error = new() { errorCode = PlayerEventSender.InvalidSession } },
            _ => AnswerEvent(type, request["data"] as JObject ?? [], context),
        };
        if (id is not null && context is { HasChanges: true, CanAnswerAgain: false })
        {
            result.id = id;
            _state.Remember(result);
        }
        _state.Write();
        return new { result.data, result.error };
    }

    /// <param name="isRenewed">The same run of the game goes on, so all that it asked for before still holds.</param>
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
        // Older games never tell it. They play as if they had nothing yet, and believe themselves in all that this server cannot know.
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
        // Later, since the state counts as knowing all that was pushed before.
        CatchUp();
        // What is answered must hold, whatever happens next.
        _state.Write();
        return new() { results = results, player = player };
    }

    private LocalContext NewContext(Dictionary<Type, object> shared, bool isFromEarlierStart = false) =>
        new(_state.Values, _content, _save, _time) { Shared = shared, Texts = _state.Texts, UserId = _userId, FindPlayer = _findPlayer, IsFromEarlierStart = isFromEarlierStart };

    /// <summary>What the player did for quests before the event holds, whatever becomes of the event, and the answer knows of it.</summary>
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
            // The others of the batch are no worse for it.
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

    /// <summary>Whoever played here before is forgotten. The client has done so already.</summary>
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

    /// <summary>For those who want to see a live event of the content at another time than the calendar does.</summary>
    /// <param name="name">That of its file.</param>
    public void BeginLiveEvent(string name, DateTime start) => Change(context => LocalLiveEvents.Begin(context, name, start));

    /// <summary>It is over, and the calendar does not bring it back.</summary>
    public void EndLiveEvent(LiveEventId id) => Change(context => LocalLiveEvents.End(context, id));

    /// <inheritdoc cref="LocalLiveEvents.CameTooEarly"/>
    internal bool CameTooEarly(LiveEventProgressionData liveEvent) => LocalLiveEvents.CameTooEarly(NewContext([]), liveEvent);

    /// <summary>The player gets another role in the guild, whoever would have to allow it.</summary>
    public void SetGuildRole(GuildMemberRole role) => Change(context => LocalGuilds.SetOwnRole(context, role));

    /// <summary>So many ask the player's guild to take them.</summary>
    public void BringApplicants(int amount) => Change(context => LocalGuilds.BringApplicants(context, amount));

    /// <summary>All that the content has, when the calendar brings them next, and what tells about whom they are.</summary>
    public IEnumerable<(string Name, DateTime? NextStart, LiveEventConfigId ConfigId)> LiveEvents => _content.Server.liveEvents.Select(it =>
        (it.Key, LiveEventRun.GetNextStart(it.Value, _time.GetServerTimeUtcAsDateTime()), new LiveEventConfigId(it.Value.modules.Select(module => (string?)module["liveEventConfigId"]).FirstOrDefault(id => id != null))));

    /// <summary>Whether they never run at a time, as one comes in the place of the other or both in that of a third.</summary>
    public bool AreOfOneKind(string liveEvent, string other) => KindOf(liveEvent) == KindOf(other);

    private string KindOf(string liveEvent) => _content.Server.liveEvents.GetValueOrDefault(liveEvent) is { insteadOf: { } usual, firstDay: not null } ? usual : liveEvent;

    /// <summary>For pictures and tests that must look the same on every day.</summary>
    public void LeaveCalendar() => Change(LocalLiveEvents.LeaveCalendar);

    private void Change(Action<LocalContext> change)
    {
        var context = NewContext([]);
        change(context);
        Take(context);
    }

    /// <summary>Tells the client of something that it did not ask for.</summary>
    public void Push(ChannelType channel, string type, JToken? data = null) =>
        Push(channel, new EventDto { type = type, data = data is null ? null : new JRaw(data.ToString(Newtonsoft.Json.Formatting.None)) });

    private void Push(ChannelType channel, EventDto? pushed)
    {
        if (pushed is { timestamp: 0 }) pushed.timestamp = GetDeviceTime();
        // What the player has seen may be more than what is remembered here.
        _state.Push(channel, pushed, channel == ChannelType.user ? _save.lastUserChannelEventId : 0);
        if (pushed is null) return;
        foreach (var socket in _sockets) socket.Push(channel, pushed);
    }

    /// <summary>What others would have done while nobody asked.</summary>
    private void CatchUp()
    {
        var now = _time.GetServerTimeUtcAsDateTime();
        if ((now - _caughtUpAt).Duration().TotalSeconds < SecondsBetweenCatchUps && !(now >= _wakeAt)) return;
        (_caughtUpAt, _wakeAt) = (now, null);
        ForEachFeature((feature, context) => feature.CatchUp(context));
    }

    /// <summary>Somebody has something to say while the player asks for nothing.</summary>
    private void CatchUpInTime()
    {
        // Nobody waits for the time of a clock that has been set back since.
        if (!_hasBegun || _time.GetServerTimeUtcAsDateTime() is var now && !(now >= _wakeAt) && now >= _caughtUpAt) return;
        CatchUp();
        _state.Write();
    }

    /// <summary>Never what the player has won or owns, so it cannot take anything away.</summary>
    private PlayerStateDto CreatePlayer()
    {
        var data = _save;
        // These few would count as lost if they were left out.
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

    /// <summary>The line over which the client hears of what it did not ask for.</summary>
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
