/*
 * Runs a ClientAPI against a pretend server inside the test process and checks what becomes of the
 * events it is given. Start builds a client on _folder, so a second call within a test plays a
 * restart that finds the files of the first. Send queues an event, and Step moves the clock _now
 * and lets the client work. Server notes the event types of each batch in _batches and answers as
 * the fields say, which tests change between steps to make it fail, refuse or recover. Most tests
 * step once to sign in before they begin to count.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient.Tests;

/// <summary>What players do reaches the server in order and once, however long it takes.</summary>
public sealed class GameEventQueueTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-queue").FullName;
    /// <summary>
    /// The types of each batch in order of arrival, including batches that then get a failure for
    /// an answer. While _isAway is set nothing is noted.
    /// </summary>
    private readonly List<List<string>> _batches = [];
    /// <summary>What the server does not answer when it hears of it for the first time.</summary>
    private readonly HashSet<string> _leftOut = [];
    /// <summary>
    /// Shared by all clients of one test, so Start has to reset it.
    /// </summary>
    private readonly UserProgressionData _data = new();
    /// <summary>
    /// How many of the next event batches go unanswered. App start and login still work, so
    /// int.MaxValue gives a client that is signed in but gets no event through.
    /// </summary>
    private int _failures;
    private double _now;
    /// <summary>
    /// _isAway cuts off every request, login included. _isRefusing answers each event with an
    /// error, and _tellsUnasked adds the player's state to answers that were not asked for it.
    /// </summary>
    private bool _isRefusing, _isAway, _tellsUnasked;
    /// <summary>
    /// An event type that makes the server answer the whole batch with _poisonStatus, so innocent
    /// events in the same batch fail with it.
    /// </summary>
    private string? _poison;
    private int _poisonStatus = 500;
    /// <summary>
    /// While this is null the player's state comes without a hero, and so without any resources.
    /// </summary>
    private int? _gems;
    private string _status = "ok";
    /// <summary>The server asks for the log when the game starts, or later.</summary>
    private string? _logRequest;
    /// <summary>
    /// _oldSessions is how many batches are told that their session is invalid. _logins counts
    /// requests to /playerevents only.
    /// </summary>
    private int _oldSessions, _logins;

    public void Dispose() => Directory.Delete(_folder, true);

    /// <summary>A server that takes note of what it is asked, and fails when told to.</summary>
    private sealed class Server(GameEventQueueTests test) : IServerTransport
    {
        public IMessageSocket OpenSocket(string url, IReadOnlyDictionary<string, string> headers) => throw new NotSupportedException();

        public ITransportCall Send(TransportRequest request) => Answers.Create<ITransportCall>((operation, _) =>
        {
            // The answer is made when the client takes it, not when it sends. A field changed
            // between the two already counts.
            if (operation != nameof(ITransportCall.TakeAnswer)) return null!;
            if (test._isAway) return TransportAnswer.Unreachable;
            if (request.Url.EndsWith("/appstart")) return Ok(new { status = test._status, uploadLogs = test._logRequest == "start", serverTime = TimeManager.CurrentClientTimeUtcNoTimeTravel().ToMillisSince1970Long() });
            if (request.Url.EndsWith("/playerevents"))
            {
                test._logins++;
                return Ok(new { data = new { userId = "u", sessionId = "s" } });
            }
            var sent = JObject.Parse(ZipUtil.GzipDecompress(request.Body));
            // Noted before any failure is chosen, so a test sees tries that came to nothing, too.
            test._batches.Add([.. sent["events"]!.Select(it => (string)it["type"]!)]);
            // The first check keeps the count from falling below zero. A batch that is used up
            // here does not count against _oldSessions as well.
            if (test._failures > 0 && test._failures-- > 0) return TransportAnswer.Unreachable;
            if (test._oldSessions > 0 && test._oldSessions-- > 0) return Ok(new { errorCode = "invalid_session" });
            if (test._poison is { } poison && test._batches[^1].Contains(poison)) return new TransportAnswer(test._poisonStatus, []);
            // Remove is true only the first time a left-out type is seen, so that event gets no
            // result once and a normal one when it comes again. ToList makes the filter run a
            // single time; a second pass would find the type already removed and let it through.
            return Ok(new
            {
                events = test._logRequest == "later" ? new[] { new { eventType = "CLIENT_LOG_REQUEST" } } : null,
                results = sent["events"]!.Where(it => !test._leftOut.Remove((string)it["type"]!)).ToList().Select(it => new { id = (string)it["id"]!, status = test._isRefusing ? "error" : "ok", error = test._isRefusing ? new Error { errorCode = "no" } : null }),
                // Another time would be the server's for all tests of this process.
                player = (bool)sent["getPlayer"]! || test._tellsUnasked ? new
                {
                    timestamp = TimeManager.CurrentClientTimeUtcNoTimeTravel().ToMillisSince1970(),
                    hero = test._gems is { } gems ? new { resources = new { groupedCurrencies = new { Global = new { gems } } } } : null,
                } : null,
            });
        });

        private static TransportAnswer Ok(object answer) => new(200, System.Text.Encoding.UTF8.GetBytes(ServerJson.ToText(answer)));
    }

    private ClientAPI Start()
    {
        var environment = EnvironmentData.For("game.example.org");
        WebSender sender = new() { Line = _ => new Server(this) };
        KalnServiceEndpointData endpoints = new(environment);
        ClientSaveData account = new(environment, _folder);
        _data.Reset();
        // The clock is handed over as a function that reads _now, so waits between tries pass only
        // when Step moves it.
        return new(
            environment, endpoints, sender, new(sender, endpoints, account), account,
            new(new(_data, new MockUserProgressionSave(), new GameConfigData(new NullLogger()), new NullLogger(), discrepancyValidation: false)), new(environment, _folder, _ => true), new("1"), new("1"), () => _now);
    }

    private void Step(ClientAPI client, int steps = 20)
    {
        for (var i = 0; i < steps; i++)
        {
            // The default 20 steps move the clock by 4. Tests that call Update directly let the
            // client work while no time passes.
            _now += 0.2;
            client.Update();
            // As the game does it together with the player's state.
            client.KeepEvents(always: false);
        }
    }

    /// <summary>
    /// Nothing leaves before the next Update, so several calls in a row can end up in one batch.
    /// </summary>
    private static void Send(ClientAPI client, string type, Action<JToken?, Error?>? done = null, GameEventSettings settings = GameEventSettings.None) => client.SendGameEvent(new() { type = type }, settings, done);

    [Fact]
    public void AfterFailuresFewerEventsGoAtOnce()
    {
        var client = Start();
        Step(client);
        // Drops what the start itself sent, so that the batches below are only those of the test.
        _batches.Clear();
        _failures = 2;
        for (var i = 0; i < 45; i++) Send(client, $"{i}");
        Step(client, 60);
        // The tries with 20 and 10 fail, the one with 5 gets through, and the size goes back to 20
        // at once: 5 + 20 + 20 are the 45 events.
        Assert.Equal([20, 10, 5, 20, 20], _batches.ConvertAll(batch => batch.Count));
        // The first two batches went unanswered and their events came again, so they are skipped.
        // The rest must hold each event once and in order.
        Assert.Equal(Enumerable.Range(0, 45).Select(i => $"{i}"), _batches.Skip(2).SelectMany(batch => batch));
        Assert.Equal(SyncStatus.Ok, client.GetSyncStatus());
    }

    /// <summary>Pages take an answer without an error for one that is there.</summary>
    [Theory]
    [InlineData("""{"nextRefreshTime":7}""", 7L, null), InlineData(null, null, null)]
    [InlineData("""{"nextRefreshTime":"soon"}""", null, TransportErrors.InvalidResponse), InlineData("[7]", null, TransportErrors.InvalidResponse)]
    public void AnAnswerThatCannotBeReadIsAnError(string? answer, long? time, string? expected)
    {
        var events = GameEvents.Create<IGameEventService>(Answers.Create<IEventSink>((operation, arguments) =>
        {
            // Argument 3 is the callback, called at once with the answer and no error. Any error
            // that the test sees was therefore made while reading the answer.
            if (operation == nameof(IEventSink.Send)) ((Action<JToken?, Error?>)arguments[3])(answer == null ? null : JToken.Parse(answer), null);
            return null;
        }));
        List<(long?, string?)> told = [];
        events.RefreshState((state, error) => told.Add((state?.nextRefreshTime, error?.errorCode)));
        // No answer at all is passed on as no state and no error. Text where a number belongs, or
        // a list where an object belongs, becomes InvalidResponse.
        Assert.Equal([(time, expected)], told);
    }

    [Fact]
    public void ServersGetABodyWhereTheyReadOne()
    {
        List<string?> sent = [];
        var events = GameEvents.Create<IGameEventService>(Answers.Create<IEventSink>((_, arguments) =>
        {
            sent.Add(arguments[1]?.ToString());
            return null;
        }));
        events.FetchReferralState(null);
        events.FetchQuests(null);
        // Argument 1 is the body. The first request has no content but still sends an empty
        // object, while the second sends none.
        Assert.Equal(["{}", null], sent);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void ServersKnowABattleThatADeveloperHasEnded(bool isCheat)
    {
        JObject? sent = null;
        var events = GameEvents.Create<IGameEventService>(Answers.Create<IEventSink>((_, arguments) =>
        {
            sent = (JObject)arguments[1];
            return null;
        }));
        FinishedBattle battle = new(Placeholder.Of<IMatchState>(), Placeholder.Of<IBattleStatisticQuery>(), [], [], [], 0, null, Placeholder.Of<IStartTutorialManager>(), Placeholder.Of<IBattleEndMainViewActions>(), isCheat);
        events.FailCampaignLocation(new(battle.ToEnd(new(), []), 0, null, null, null, 0), 0, CampaignType.Standard, "campaign1", null);
        // Looks for the key, not its value: a battle that was not cheated must leave it out
        // instead of saying false.
        Assert.Equal(isCheat, sent?["isCheat"] != null);
    }

    [Theory, InlineData("a"), InlineData("c"), InlineData("a b"), InlineData("a b c")]
    public void WhatTheServerLeavesOutGoesAgainAndNothingElse(string leftOut)
    {
        var client = Start();
        Step(client);
        _batches.Clear();
        _leftOut.UnionWith(leftOut.Split(' '));
        List<string> told = [];
        foreach (var type in (string[])["a", "b", "c"]) Send(client, type, (_, error) => told.Add(type + error?.errorCode));
        Step(client, 60);
        // The second batch holds only what got no result, in its old order. Sending all three
        // again would make the server see the others twice.
        Assert.Equal(["a b c", leftOut], _batches.ConvertAll(batch => string.Join(' ', batch)));
        // Each callback comes once and without an error code. They are sorted because an event
        // left out at first may be told after the later ones.
        Assert.Equal(["a", "b", "c"], told.Order());
    }

    [Fact]
    public void WhatWasNotSentGoesAfterTheNextStart()
    {
        var client = Start();
        Step(client);
        // The client stays signed in, so both events are sent and go unanswered.
        _failures = int.MaxValue;
        List<string?> told = [];
        Send(client, "first", (_, error) => told.Add(error?.errorCode));
        Send(client, "now", (_, error) => told.Add(error?.errorCode), GameEventSettings.isOnlineOnly);
        Step(client, 5);
        // Whoever wants something now hears that it did not work, and it never happens later.
        Assert.Equal(["unreachable"], told);
        Assert.Equal(SyncStatus.ErrorReachingServer, client.GetSyncStatus());

        (_failures, client) = (0, Start());
        _batches.Clear();
        // Queued before the new client has done a step, and yet "first", which comes from the
        // file, has to go ahead of it.
        Send(client, "second");
        Step(client);
        Assert.Equal(["first", "second"], _batches.SelectMany(batch => batch));
    }

    [Fact]
    public void WhatAnotherAccountDidIsNotSentInThisName()
    {
        var client = Start();
        Step(client);
        _failures = int.MaxValue;
        Send(client, "first");
        Step(client, 5);
        var file = Assert.Single(Directory.GetFiles(_folder, "gameevents_*.json"));
        var saved = JObject.Parse(File.ReadAllText(file));
        Assert.Equal("u", (string)saved["userId"]!);
        // The former client is not stepped again, so nothing writes over the changed owner before
        // the next start reads it.
        saved["userId"] = "another";
        File.WriteAllText(file, saved.ToString());

        (_failures, client) = (0, Start());
        _batches.Clear();
        Step(client);
        Assert.DoesNotContain("first", _batches.SelectMany(batch => batch));
    }

    [Fact]
    public void WhatTheFormerAccountDidIsNotSentForTheNextOne()
    {
        var client = Start();
        Step(client);
        _failures = int.MaxValue;
        Send(client, "first");
        Step(client, 5);
        client.SwitchUser("next", _ => { });

        (_failures, client) = (0, Start());
        _batches.Clear();
        Step(client);
        // The server names "u" at each login, so "next" can only come from the account that
        // SwitchUser stored.
        Assert.Equal(("next", SyncStatus.Ok), (client.GetLoginUser().userId, client.GetSyncStatus()));
        Assert.DoesNotContain("first", _batches.SelectMany(batch => batch));
    }

    /// <summary>It would take back what the player has done meanwhile.</summary>
    [Fact]
    public void AStateThatLacksTheLatestDeedIsAskedForAgain()
    {
        _gems = 5;
        var client = Start();
        Step(client);
        Assert.Equal(5, Gems());
        client.SyncGameStateFromServer();
        // One Update sends the request for the state. The answer is taken by a later one, which
        // leaves room for a deed in between.
        client.Update();
        Send(client, "meanwhile");
        _data.resources.SetResource(ResourceType.gems, 7);
        client.Update();
        // The answer says 5, but it was asked for before "meanwhile". The 7 stays, the event
        // waits, and the state is to be asked for again.
        Assert.Equal((true, 1, 7), (client.WillDoGetPlayer(), client.GetGameEventQueueSize(), Gems()));
        _gems = 8;
        Step(client);
        // Once "meanwhile" has been sent, the state includes it and its 8 may replace the 7.
        Assert.Equal((false, 0, 8), (client.WillDoGetPlayer(), client.GetGameEventQueueSize(), Gems()));

        // The same goes for one that nobody has asked for.
        (_gems, _tellsUnasked) = (9, true);
        Send(client, "first");
        client.Update();
        Send(client, "meanwhile");
        client.Update();
        // The answer to "first" brings 9 unasked while "meanwhile" is still queued, so the 8 must
        // stay.
        Assert.Equal((true, 1, 8), (client.WillDoGetPlayer(), client.GetGameEventQueueSize(), Gems()));
        Step(client);
        Send(client, "last");
        _gems = 10;
        Step(client);
        // Nothing was done after "last", so the state with 10 lacks nothing and is taken.
        Assert.Equal((false, 0, 10), (client.WillDoGetPlayer(), client.GetGameEventQueueSize(), Gems()));

        int Gems() => _data.resources.GetResourceAmount(ResourceType.gems);
    }

    /// <summary>Otherwise all that the player does after it would never arrive.</summary>
    [Fact]
    public void AnEventThatTheServerCannotTakeIsGivenUp()
    {
        var client = Start();
        Step(client);
        _poison = "bad";
        List<string> told = [];
        foreach (var type in new[] { "before", "bad", "after" }) Send(client, type, (_, error) => told.Add($"{type} {error?.errorCode}"));
        // The clock moves by 1000, since the tries lie further apart after failures.
        Step(client, 5000);
        Assert.Equal(["before ", "bad event_rejected", "after "], told);
        // The pattern matches only batches that hold "bad" alone, so failures of shared batches do
        // not count towards the ten tries after which it is given up.
        Assert.Equal((10, 0), (_batches.Count(batch => batch is ["bad"]), client.GetGameEventQueueSize()));
    }

    /// <summary>A battle that has begun must not end since somebody repairs the server.</summary>
    [Theory]
    [InlineData(429), InlineData(502), InlineData(503)]
    public void MaintenanceCostsNoEvent(int status)
    {
        var client = Start();
        Step(client);
        (_poison, _poisonStatus) = ("deed", status);
        List<string?> told = [];
        Send(client, "deed", (_, error) => told.Add(error?.errorCode));
        Step(client, 10_000);
        // More than 20 tries is over twice what ends an event answered with 500, and here it is
        // still queued.
        Assert.Equal((true, 1), (_batches.Count > 20, client.GetGameEventQueueSize()));
        Assert.Empty(told);
        _poison = null;
        // The next try may be far off after so many failures, so the clock moves by 80.
        Step(client, 400);
        Assert.Null(Assert.Single(told));
    }

    /// <summary>The first game may be played without a network, and the second may end right after the account was made.</summary>
    [Fact]
    public void WhatWasDoneBeforeThereWasAnAccountIsNotLost()
    {
        // Three starts follow: the first has no network, the second signs in but gets no event
        // through, and the third has to send what the first one queued.
        _isAway = true;
        var client = Start();
        Step(client);
        Send(client, "first");
        Step(client);
        (_isAway, _failures, client) = (false, int.MaxValue, Start());
        Step(client);
        // Without this the second start might have failed like the first, and the step from no
        // account to a new one would go untested.
        Assert.True(client.IsConnected());

        (_failures, client) = (0, Start());
        _batches.Clear();
        Step(client);
        Assert.Equal(["first"], _batches.SelectMany(batch => batch));
    }

    [Fact]
    public void WithoutAConnectionNobodyWaitsForWhatOnlyMakesSenseNow()
    {
        _isAway = true;
        var client = Start();
        Step(client, 100);
        List<string?> told = [];
        Send(client, "now", (_, error) => told.Add(error?.errorCode), GameEventSettings.isOnlineOnly);
        Step(client, 5);
        Assert.Equal(["unreachable"], told);
        _isAway = false;
        // Long enough for the next attempt to sign in, however far the failed ones have pushed it
        // away.
        Step(client, 600);
        Assert.True(client.IsConnected());
        Assert.DoesNotContain("now", _batches.SelectMany(batch => batch));
    }

    /// <summary>A server that never keeps one is not flooded with logins.</summary>
    [Theory, InlineData(1, 1, 1), InlineData(int.MaxValue, 3, 6)]
    public void AnOldSessionIsRenewedAndNothingIsLost(int times, int least, int most)
    {
        var client = Start();
        Step(client);
        (_oldSessions, _logins) = (times, 0);
        List<string?> told = [];
        Send(client, "deed", (_, error) => told.Add(error?.errorCode));
        Step(client, 100);
        // One old session costs exactly one login. If no session is ever accepted, there may be 3
        // to 6 logins while the clock moves by 20.
        Assert.InRange(_logins, least, most);
        _oldSessions = 0;
        Step(client, 200);
        Assert.Null(Assert.Single(told));
    }

    /// <summary>After some failures the next try is far away. Whoever comes back to the game, or waits for an answer, does not wait for that.</summary>
    [Theory, InlineData("", false), InlineData("comes back", true), InlineData("goes", false), InlineData("asks", true)]
    public void NobodyWhoIsThereWaitsForTheNextTry(string what, bool isTried)
    {
        var client = Start();
        Step(client);
        _failures = 4;
        Send(client, "deed");
        Step(client, 60);
        // All four failures are used up, so the next try would succeed and is only waiting for its
        // time.
        Assert.Equal(0, _failures);
        _batches.Clear();
        if (what == "asks") Send(client, "question", settings: GameEventSettings.resetRetryTimers);
        else if (what != "") client.OnApplicationFocus(what == "comes back");
        // The clock moves by 1 only, too little for the waiting try. A batch seen now was brought
        // forward.
        Step(client, 5);
        Assert.Equal(isTried, _batches.Count > 0);
    }

    [Theory, InlineData("ok", true), InlineData("recommend_client_update", true), InlineData("force_client_update", false), InlineData("User_Banned", false)]
    public void WhoeverMayNotPlayIsNotSignedIn(string status, bool isSignedIn)
    {
        _status = status;
        var client = Start();
        Step(client);
        List<string?> told = [];
        Send(client, "now", (_, error) => told.Add(error?.errorCode), GameEventSettings.isOnlineOnly);
        Step(client);
        Assert.Equal((isSignedIn, isSignedIn ? null : "unreachable"), (client.IsConnected(), Assert.Single(told)));
        // Whoever asks late what the server has said hears it, too.
        string? heard = null;
        // No step follows, so the handler has to be called while it is being added, with the
        // answer that came long before.
        client.onAppStartCompleted += (answer, _) => heard = answer?.status;
        Assert.Equal(status, heard);
    }

    [Theory, InlineData("start"), InlineData("later"), InlineData(null)]
    public void TheServerGetsTheLogThatItAsksFor(string? when)
    {
        var (client, sent) = (Start(), 0);
        client.onForceLogUploadReceived += () => sent++;
        Step(client);
        // Set after the first client has started, so "start" takes effect only with the second
        // client and "later" comes with the answer to "deed".
        _logRequest = when;
        if (when == "start")
        {
            client = Start();
            client.onForceLogUploadReceived += () => sent++;
        }
        else Send(client, "deed");
        Step(client);
        Assert.Equal(when == null ? 0 : 1, sent);
    }

    [Fact]
    public void AnAnswerThatCannotBeUsedKeepsNobodyFromHis()
    {
        var client = Start();
        Step(client);
        List<string> told = [];
        // The exception is thrown inside the client's own Update. It must neither leave it nor
        // keep "second" from its answer.
        Send(client, "first", (_, _) => throw new InvalidOperationException("broken"));
        Send(client, "second", (_, _) => told.Add("second"));
        Step(client);
        Assert.Equal(["second"], told);
    }

    [Fact]
    public void WhoeverWantsToKnowHearsWhenTheServerIsGone()
    {
        var client = Start();
        ConnectionService connection = new(client);
        List<bool> told = [];
        var listener = Answers.Create<IConnectionStatusListener>((_, arguments) =>
        {
            told.Add((bool)arguments[0]);
            return null;
        });
        connection.RegisterListener(listener);
        // Registered twice on purpose: each change must still be told once. The repeated outage
        // and the return after deregistering add nothing either.
        connection.RegisterListener(listener);
        Go(false);
        Go(true);
        Go(true);
        connection.DeregisterListener(listener);
        Go(false);
        Assert.Equal([true, false], told);

        void Go(bool isAway)
        {
            _isAway = isAway;
            // Gives the client something to ask. With no event queued it might not contact the
            // server and would not notice the change.
            client.SyncGameStateFromServer();
            Step(client, 400);
            connection.Update();
        }
    }

    [Fact]
    public void TheServerLearnsWhenADeveloperPlaysByOtherRules()
    {
        var client = Start();
        List<GameEvent> events = [new() { type = "usual" }, new() { type = "other" }];
        client.SendGameEvent(events[0], GameEventSettings.None, null);
        client.SetCheatOverrideGameConfig(true);
        client.SetCheatOverrideMultiConfig(true);
        client.SendGameEvent(events[1], GameEventSettings.None, null);
        // No step is made, so SendGameEvent itself writes the flags onto the event. The first one
        // keeps false although the settings change afterwards.
        Assert.Equal([(false, false), (client.IsOverrideGameConfig(), client.IsOverrideMultiConfig())], events.ConvertAll(it => (it.overrideGameConfig, it.overrideMultiConfig)));
        // Looks have no version that could be missing.
        Assert.Equal((true, false), (events[1].overrideGameConfig, client.UniverseMissingError()));
    }

    /// <summary>What was asked for one account must not reach the next.</summary>
    [Fact]
    public void AnAnswerForTheFormerAccountIsDropped()
    {
        var client = Start();
        Step(client);
        var told = 0;
        client.SyncGameStateFromServer();
        Send(client, "late", (_, _) => told++);
        client.Update();
        client.Debug_LoginExistingUser("other", "secret");
        // This is the Update that would otherwise take the answer under way. The callback must
        // stay silent and "late" must be gone from the queue.
        client.Update();
        Assert.Equal((0, 0), (told, client.GetGameEventQueueSize()));
        Step(client);
        Assert.Equal(("other", SyncStatus.Ok), (client.GetLoginUser().userId, client.GetSyncStatus()));
    }

    [Fact]
    public void ARefusedEventDoesNotHoldUpTheOthers()
    {
        var client = Start();
        Step(client);
        List<string?> told = [];
        _isRefusing = true;
        Send(client, "bad", (_, error) => told.Add(error?.errorCode));
        Step(client);
        _isRefusing = false;
        // A refusal is an answer, so the status is Error and not ErrorReachingServer.
        Assert.Equal((SyncStatus.Error, true), (client.GetSyncStatus(), client.WasLastGameEventError()));
        Send(client, "good", (_, error) => told.Add(error?.errorCode));
        Step(client);
        // The refused event is told once and not sent again, or "no" would be followed by a second
        // result for it.
        Assert.Equal(["no", null], told);
        Assert.Equal((SyncStatus.Ok, 0), (client.GetSyncStatus(), client.GetGameEventQueueSize()));
    }
}
