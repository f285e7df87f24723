/*
 * Runs the game's real services against AccountServer and checks how accounts are linked, renewed,
 * switched and ended. Time is a number that only Step moves on, together with updates of the
 * current game. Start stands for a restart: it builds new services on the same folder, so whatever
 * is still known afterwards was stored. Log lines, outcomes and the server's lists are gathered
 * along the way, and AssertNothingIsSecret searches them for anything private. Several settings
 * touched here are static, so Dispose puts them back.
 */
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>The player account, over a line and with a login page of the test.</summary>
public sealed class AccountTests : IDisposable, ILogAppender
{
    /// <summary>
    /// Loaded once and shared by the tests of this class, so none may change it.
    /// </summary>
    private static readonly GameContent _content = GameContent.Load(Path.GetDirectoryName(ContentFolder.Of("game"))!);

    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-account").FullName;
    private readonly AccountServer _server = new();
    private readonly UserProgressionData _data = new();
    private readonly List<string> _log = [];
    /// <summary>
    /// One list for all attempts of a test; Connect empties it first.
    /// </summary>
    private readonly List<ConnectOutcome> _outcomes = [];
    private double _now;
    /// <summary>
    /// Replaced by each Start. Anything that holds on to an older one talks to a game that is no
    /// longer updated.
    /// </summary>
    private GameServices _game;
    private KalnTracking? _tracking;

    public AccountTests()
    {
        Logger logger = new();
        // Sends all messages of the game's logger into _log, where the search for secrets finds
        // them.
        logger.AddLogAppender(this, "test");
        QMLogger.SetLogger(logger);
        // Has to be in place before Start, which builds the services that use these values.
        BuildSettings.Current = new() { vellIdApplicationId = "game-1", vellIdBaseUrl = AccountServer.LoginAddress + "/", tracking = true };
        _game = Start();
    }

    public void Dispose()
    {
        // Tracking is static and outlives the test; without this the next one would report through
        // services of this one.
        LocalPlayer.Tracking.Unsubscribe(_tracking);
        (BuildSettings.Current, OutsideServices.Current) = (new(), new());
        QMLogger.SetLogger(null);
        Directory.Delete(_folder, true);
    }

    /// <summary>
    /// Only the message is kept; stack trace, category and topic are not searched.
    /// </summary>
    void ILogAppender.Log(string message, string stackTrace, QMLogType type, string? category, string? topic) => _log.Add(message);

    private VellIdService Account => _game.vellIdService!;
    private UserData User => _game.clientSaveData.GetUserData();

    private GameServices Start()
    {
        // Clears what is in memory, so the new run cannot live on what the old one left there.
        _data.Reset();
        GameServices game = new(EnvironmentData.For(AccountServer.Address), _folder, _content, _data, new MockUserProgressionSave(), new TimeSource(), new NullLogger(), () => _now);
        // From here on requests go to the test's server instead of the network.
        game.webSender.Line = _ => _server;
        game.cognitoAuthenticationService!.OpenUrl = _server.Open;
        // Set already here because Step updates the game in this field.
        _game = game;
        // The former run must stop listening, or each event would be reported twice.
        LocalPlayer.Tracking.Unsubscribe(_tracking);
        // Nothing is told here for which it has to know the player.
        LocalPlayer.Tracking.Subscribe(_tracking = new(game.trackingService, game.commonTrackingEventsService, () => null, null!));
        Step();
        // All tests rely on this: when Start returns, the game is connected.
        Assert.True(game.IsConnected());
        return game;
    }

    private void Step(int steps = 60)
    {
        for (var i = 0; i < steps; i++)
        {
            // Half a unit of the game's clock per step, so the usual 60 steps make 30. No real
            // time passes.
            _now += 0.5;
            _game.Update();
        }
    }

    private ConnectOutcome? Connect()
    {
        _outcomes.Clear();
        Account.AuthenticateWithVellIdAndConnect(_outcomes.Add);
        Step();
        // Gives null if no outcome has come within those steps, and throws if more than one has.
        return _outcomes.SingleOrDefault();
    }

    /// <summary>Nobody could mend it otherwise: such a player never comes to play.</summary>
    [Fact]
    public void APlayerForWhomTheGameCannotBeginIsToldToTheMakers()
    {
        // Content of its own, because it is spoiled below and the shared one must stay whole.
        var content = GameContent.Load(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        LocalPlayer player = new(content, _folder, new(EnvironmentData.For(AccountServer.Address)));
        player.Services.webSender.Line = _ => _server;
        content.Config.units = null!;
        // The missing units make the loading of the progression fail.
        Assert.ThrowsAny<Exception>(() => player.Progression);
        // Nothing updates the services after the exception, so the report has to be out by the
        // time it arrives.
        Assert.Contains(_server.Logs, it => it.Contains("USER_PROGRESS"));
    }

    [Fact]
    public void ALoginLastsAndNothingOfItCanBeRead()
    {
        Assert.Equal(ConnectResult.Success, Connect()!.Result);
        Assert.Equal((AccountServer.Player, true), (Account.GetVellId(), Account.HasRefreshToken()));
        var token = Account.GetAccessToken();

        Start();
        // The same token after a restart shows that the session came from the folder and not from
        // a new login.
        Assert.Equal((AccountServer.Player, token), (Account.GetVellId(), Account.GetAccessToken()));
        EventCallbackResult answer = new();
        Account.Disconnect(answer.Take);
        Step();
        Assert.Equal((true, null, false, false), (answer.IsThere, answer.Error, Account.IsConnected(), Account.HasRefreshToken()));
        // The end of the link must be stored too, or the account would be back after the next
        // start.
        Start();
        Assert.False(Account.IsConnected());

        Connect();
        // The renewal is now refused with an answer that repeats the refresh token. The search at
        // the end shows whether it got into a log.
        _server.ForgetLogins();
        Account.RefreshConnected();
        Step();
        AssertNothingIsSecret();
    }

    [Fact]
    public void ALoginOfAnEarlierRunIsKeptOutOfLogsToo()
    {
        PrivateFileStore store = new(Path.Combine(_folder, "earlier.json"));
        // Lays down a stored session as if an earlier run had left it. No login happens in this
        // test, so loading alone has to make the tokens known.
        store.Set("sdm_gnbs_44.wby", """{"refreshToken":"refresh-of-yesterday","accessToken":"access-of-yesterday"}""");
        new CognitoUserSessionManager(store).Load();
        // Both tokens are replaced, though they stand in a text that has nothing to do with the
        // session.
        Assert.Equal("*** ***", LogSecrets.Hide("refresh-of-yesterday access-of-yesterday"));
    }

    /// <summary>
    /// The two results tell where it failed: ErrorConnecting for the page, the polling or the
    /// exchange of the code, ErrorConnectFailed once the game's server was asked about the link.
    /// </summary>
    [Theory]
    [InlineData("refused on the page", ConnectResult.ErrorConnecting), InlineData("refused by the game's server", ConnectResult.ErrorConnectFailed)]
    [InlineData("/longpoll", ConnectResult.ErrorConnecting), InlineData("/oauth2/token", ConnectResult.ErrorConnecting), InlineData("/playerevents", ConnectResult.ErrorConnectFailed)]
    [InlineData("unknown answer", ConnectResult.ErrorConnectFailed)]
    public void WhoeverCannotLogInIsToldSoAndCanTryAgain(string reason, ConnectResult expected)
    {
        // Kept for the second attempt below, which needs the server's usual answer.
        var link = _server.Link;
        if (reason == "refused on the page") _server.LogsIn = false;
        else if (reason == "refused by the game's server") _server.Link = new { error = new Error { errorCode = "no" } };
        else if (reason == "unknown answer") _server.Link = new { data = new { status = "perhaps" } };
        else _server.Silent = reason;
        Assert.Equal(expected, Connect()?.Result);
        Assert.False(Account.IsConnected());

        (_server.LogsIn, _server.Link, _server.Silent) = (true, link, null);
        // The second attempt runs in the same game without a restart, so the failed one must leave
        // nothing pending.
        Assert.Equal(ConnectResult.Success, Connect()?.Result);
        AssertNothingIsSecret();
    }

    /// <summary>A phone knows who plays. Whoever taps twice is not asked twice.</summary>
    [Theory]
    [InlineData("Ann", "code", "ok", ConnectResult.Success), InlineData("Ann", "", "ok", ConnectResult.ErrorAuthenticationFailed), InlineData(null, "", "ok", ConnectResult.ErrorAuthenticationFailed)]
    [InlineData("Ann", "code", "perhaps", ConnectResult.ErrorConnectFailed)]
    public void APhoneLinksTheAccountWithWhoeverPlays(string? name, string code, string status, ConnectResult expected)
    {
        // Holds the callbacks that the phone has been given. The test calls them when it wants the
        // phone to answer.
        List<Action<PlatformPlayer?, string?>> asked = [];
        OutsideServices.Current = new(Answers.Create<IPlatformGames>((_, with) =>
        {
            asked.Add((Action<PlatformPlayer?, string?>)with[0]);
            return null;
        }));
        _server.Link = new { data = new { status } };
        // The services are built anew so that they find the phone set just above.
        Start();
        for (var taps = 0; taps < 2; taps++) _game.googlePlayService.Connect(_outcomes.Add);
        // The second tap is turned down at once, while the first still waits for the phone. So
        // there is one outcome, and below one question.
        Assert.Equal(ConnectResult.ErrorConnecting, Assert.Single(_outcomes).Result);
        // No name means that the phone knows nobody. A player with an empty code fails as well,
        // without a successful link.
        Assert.Single(asked)(name == null ? null : new("phone-1", name, code), null);
        Step();
        Assert.Equal((2, expected), (_outcomes.Count, _outcomes[1].Result));

        var isLinked = expected == ConnectResult.Success;
        Start();
        // After a restart the name is known only if the server agreed to the link.
        Assert.Equal((isLinked, isLinked ? name : null), (_game.googlePlayService.IsConnected(), _game.googlePlayService.GetUsername()));
        EventCallbackResult answer = new();
        _game.googlePlayService.Connect(_outcomes.Add);
        // Whoever is linked gets an answer at once, and the phone stays at one question. Otherwise
        // it is asked a second time, and as that is not answered here, the last outcome is still
        // the old one.
        Assert.Equal((isLinked ? 1 : 2, isLinked ? ConnectResult.SuccessAlreadyConnected : expected), (asked.Count, _outcomes[^1].Result));
        if (!isLinked) return;
        PlatformPlayer? again = null;
        _game.googlePlayService.AuthenticateConnected(player => again = player, Assert.True);
        // Looking up the linked player again asks the phone once more, hence the last callback in
        // the list.
        asked[^1](new("phone-1", "Ann", code), null);
        Assert.Equal("phone-1", again?.Id);
        _game.googlePlayService.Disconnect(answer.Take);
        Step();
        Start();
        Assert.Equal((true, null, false), (answer.IsThere, answer.Error, _game.googlePlayService.IsConnected()));
    }

    /// <summary>Where no phone is at hand, developers meet the server with a made-up player, who can be forgotten again.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void DevelopersLinkTheAccountWithoutAPhone(bool isGoogle)
    {
        // No phone is set in this test, so the ordinary way has to fail and only the made-up
        // player gets through.
        Start();
        APlatformConnectService service = isGoogle ? _game.googlePlayService : _game.gameCenterService;
        service.Connect(_outcomes.Add);
        service.Cheat_Connect("Ann", _outcomes.Add);
        Step();
        Assert.Equal([ConnectResult.ErrorAuthenticationFailed, ConnectResult.Success], _outcomes.Select(it => it.Result));
        // The event must say that it is made up, so the server can tell it from a real link.
        Assert.Equal((true, "Ann"), ((bool)_server.Events.Single(it => (string)it["type"]! == (isGoogle ? "GOOGLE_CONNECT" : "GAME_CENTER_CONNECT"))["isCheat"]!, service.GetUsername()));
        service.DevDisconnect();
        // Holds at once, without a step in between, so it does not wait for the server.
        Assert.False(service.IsConnected());
    }

    /// <summary>Mails have to be read and passwords found. But nobody waits for ever.</summary>
    [Theory, InlineData(20, ConnectResult.Success), InlineData(400, ConnectResult.ErrorConnecting)]
    public void APlayerMayTakeSomeTimeToLogIn(int steps, ConnectResult expected)
    {
        _server.LogsIn = null;
        Account.AuthenticateWithVellIdAndConnect(_outcomes.Add);
        Step(steps);
        _server.LogsIn = true;
        // In the long case the login comes after the game has given up. It must not link the
        // account then, nor bring a second outcome.
        Step();
        Assert.Equal(expected, Assert.Single(_outcomes).Result);
        Assert.Equal(expected == ConnectResult.Success, Account.IsConnected());
    }

    [Fact]
    public void OnlyLinksThatAnswerALoginOfThisGameCount()
    {
        // Keeps the polling without a result, so only a link can finish this login.
        _server.LogsIn = null;
        Account.AuthenticateWithVellIdAndConnect(_outcomes.Add);
        var (login, url) = (_game.cognitoAuthenticationService!, _server.Opened[^1]);
        var (code, state) = (_server.CodeOf(url), AccountServer.StateOf(url));
        // All but the last three carry the real code, so what must stop them is the rest: a wrong
        // or missing state, other parameter names, or a host that merely contains or begins with
        // the right address.
        foreach (var forged in (string[])
        [
            $"{AccountServer.Redirect}?code={code}&state=00000000-0000-0000-0000-000000000000", $"{AccountServer.Redirect}?code={code}", $"{AccountServer.Redirect}?code_hint={code}&state_hint={state}",
            $"https://evil.example.org/?to={AccountServer.Redirect}?code={code}&state={state}", $"{AccountServer.Redirect}.evil.example.org/?code={code}&state={state}", "", "?", "kaln://shop",
        ]) login.ExchangeAuthCodeForAccessToken(forged, Assert.False);
        // A forged link must not even reach the login service, since asking would use up the code.
        Assert.DoesNotContain("/oauth2/token", _server.Asked);

        // The real link still counts with a slash before the question mark and with stray "#"
        // signs, also within the parameters.
        login.ExchangeAuthCodeForAccessToken($"{AccountServer.Redirect}/?code={code}#&state={state}#_=_");
        // The same link a second time, while the first exchange is under way, is turned down.
        login.ExchangeAuthCodeForAccessToken($"{AccountServer.Redirect}/?code={code}&state={state}#", Assert.False);
        Step();
        Assert.Equal(ConnectResult.Success, _outcomes.Single().Result);
        Assert.Single(_server.Asked, "/oauth2/token");
        AssertNothingIsSecret();
    }

    [Fact]
    public void AnOldSessionIsRenewedOnceForAllWhoAsk()
    {
        Connect();
        var old = Account.GetAccessToken();
        // Forgets the requests of the login, so that only those of the renewal are counted.
        _server.Asked.Clear();
        List<bool> answers = [];
        for (var i = 0; i < 3; i++) Account.RefreshConnected(answers.Add);
        Step();
        Assert.Equal([true, true, true], answers);
        // Three callers, three answers, one request: whoever asks while a renewal is running
        // shares its result.
        Assert.Single(_server.Asked, "/oauth2/token");
        Assert.NotEqual(old, Account.GetAccessToken());

        // A bad line ends nobody's session; the login service does.
        _server.Silent = "/oauth2";
        Account.RefreshConnected(answers.Add);
        Step();
        // The caller hears no, but the refresh token stays for a later try.
        Assert.Equal((false, true), (answers[^1], Account.HasRefreshToken()));
        _server.Silent = null;
        // Takes the session away and leaves the link. The renewal then fails, while the account
        // still counts as connected.
        Account.DevSignOutButStayConnected();
        Account.RefreshConnected(answers.Add);
        Step();
        Assert.Equal((false, false, true), (answers[^1], Account.HasRefreshToken(), Account.IsConnected()));
        // Starts as an empty text, so the null expected below proves that the callback came and
        // brought no error.
        string? refusal = "";
        Account.AuthenticateWithVellIdAndLogin(error => refusal = error);
        Step();
        Assert.Equal((null, true), (refusal, Account.HasRefreshToken()));
        // Who has logged out meanwhile stays logged out.
        Account.Disconnect(null);
        Step();
        Connect();
        Account.RefreshConnected();
        // The renewal is still on its way here. Its answer arrives in the steps that follow and
        // must not bring the session back.
        _game.cognitoAuthenticationService!.Logout();
        Step();
        Assert.False(Account.HasRefreshToken());
    }

    [Theory, InlineData(true), InlineData(false)]
    public void WhatWasDoneWithOneAccountNeverReachesAnother(bool isSwitching)
    {
        // The state that the other account would bring. claimedStartState shows whether it has
        // been taken.
        var player = new { timestamp = TimeManager.CurrentClientTimeUtcNoTimeTravel().ToMillisSince1970(), hero = new { claimedStartState = true } };
        _server.Link = new { data = new { status = "link_available", newUserId = "user-2", player } };
        var outcome = Connect()!;
        // An account that belongs to somebody else changes nothing yet; the outcome leaves it to
        // the player to decide.
        Assert.Equal((ConnectResult.OtherAccount, "user-1", false), (outcome.Result, User.userId, Account.IsConnected()));

        // Holds BEFORE back in the queue, so it is still unsent when the decision falls.
        _server.Silent = "/gameevents";
        _game.clientApi.SendGameEvent(new() { type = "BEFORE" }, GameEventSettings.None, null);
        Step();
        // The other state has been received with the offer but must wait for the decision.
        Assert.False(_data.claimedStartState);
        outcome.Decide!(isSwitching);
        Assert.Equal(isSwitching, _data.claimedStartState);
        _server.Silent = null;
        // Sent after the decision but before the restart. When switching, it still belongs to the
        // old player and must not go to the new one.
        _game.clientApi.SendGameEvent(new() { type = "AFTER" }, GameEventSettings.None, null);
        Step();
        Start();
        Assert.Equal(isSwitching ? "user-2" : "user-1", User.userId);
        // Switching drops both events. Staying delivers both, in the order in which they were
        // made.
        Assert.Equal(isSwitching ? [] : ["BEFORE", "AFTER"], _server.Events.Select(it => (string)it["type"]!).Where(it => it is "BEFORE" or "AFTER"));
        Assert.Equal(isSwitching, Account.IsConnected());
        // The device still knows whom it was left for, once, however often that happens.
        if (!isSwitching) return;
        for (var i = 0; i < 2; i++)
        {
            // Going back swaps the two. First user-1 is the former one and becomes the player,
            // then user-2, which leaves user-1 in the list. It must stay at one entry and not
            // grow.
            var former = Assert.Single(User.former!);
            Assert.Equal(i == 0 ? "user-1" : "user-2", former.userId);
            _game.clientApi.AnswerFormer(former, goesBack: true);
            Start();
        }
        Assert.Equal(("user-2", "user-1", true), (User.userId, Assert.Single(User.former!).userId, Account.IsConnected()));
    }

    /// <summary>Another device may have ended the link. A bad line says nothing about it.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void ALinkThatTheServerDeniesIsGoneAfterARestartToo(bool isDenied)
    {
        Connect();
        // Here the server says that there is no link; in the other case it says nothing at all.
        // The caller hears of an error both times, so only the stored link shows the difference.
        if (isDenied) _server.Link = new { error = new Error { errorCode = "no" } };
        else _server.Silent = "/playerevents";
        string? refusal = null;
        Account.VellIdLogin(error => refusal = error);
        Step();
        Assert.NotNull(refusal);
        _server.Silent = null;
        // The line is mended before the restart, so a missing link can only come from what was
        // stored.
        Start();
        Assert.Equal(!isDenied, Account.IsConnected());
    }

    [Theory, InlineData(false), InlineData(true)]
    public void WhoGivesUpWaitingIsNotTakenElsewhere(bool isAskingServer)
    {
        // Either the page is still open when the player gives up, or the login is done and the
        // game's server is about to be asked.
        _server.LogsIn = isAskingServer ? true : null;
        _server.Link = new { data = new { status = "link_available", newUserId = "user-2" } };
        Account.AuthenticateWithVellIdAndConnect(_outcomes.Add);
        while (isAskingServer && !_server.Asked.Contains("/oauth2/token")) _game.Update();
        // From now on answers are held back, so one is still due when the wait is cancelled.
        _server.IsHeld = true;
        Step(1);
        Account.CancelPendingConnect();
        (_server.IsHeld, _server.LogsIn) = (false, true);
        // The page would now let the player in and the held answers arrive. Neither may lead to
        // user-2 or to an outcome.
        Step();
        Assert.Empty(_outcomes);
        Assert.Equal(("user-1", false), (User.userId, Account.IsConnected()));
        _server.Link = new { data = new { status = "ok" } };
        // Giving up must not block the next attempt.
        Assert.Equal(ConnectResult.Success, Connect()?.Result);
    }

    [Fact]
    public void ALogReachesTheServerOnceHoweverLongThatTakes()
    {
        var path = Path.Combine(_folder, "report.log");
        File.WriteAllText(path, "what happened");
        _server.Silent = "/logs";
        _game.logUploadService!.TagLogForUpload(path, LogMetadata.LogCategory.UserReport, errorMessage: "REPORT", removeFileAfterConfirmedUpload: true);
        // The same file under a second category. One upload is expected for both, and it counts as
        // the first.
        _game.logUploadService!.TagLogForUpload(path, LogMetadata.LogCategory.ClientLog);
        // Steps until the log has been tried once in vain; only then does the restart test that
        // the waiting upload was stored.
        Beside.Wait(() => _server.Asked.Contains("/logs"), () => Step(1));
        _server.Silent = null;
        Start();
        Beside.Wait(() => _game.logUploadService!.Count == 0, () => Step(1));
        // The body has a first line that describes the log, then its text.
        var sent = Assert.Single(_server.Logs).Split('\n');
        // The file goes away only now that the server has confirmed it.
        Assert.Equal(("what happened", false), (sent[1], File.Exists(path)));
        Assert.Contains("REPORT", sent[0]);
        Assert.DoesNotContain(User.clientSecret, sent[0]);
        Start();
        var infos = _game.logUploadService!.UploadInfos;
        // The time of the upload outlives a restart. A user's report is entered with the crash
        // logs, and the client logs stay without one.
        Assert.Equal((true, false), (infos.crashLogs.lastUploadTime.HasValue, infos.clientLogs.lastUploadTime.HasValue));
    }

    [Theory, InlineData(200), InlineData(400), InlineData(500)]
    public void AServerThatRepeatsWhatItRefusesGivesNothingAway(int status)
    {
        Connect();
        // Status 200 is among the cases because a refusal may come inside an answer that looks
        // like a success.
        _server.Refusal = status;
        List<string> errors = [];
        _game.clientApi.SendGameEvent(new() { type = "EVENT" }, GameEventSettings.None, (_, error) => errors.Add($"{error}"));
        _game.playerEventService.GetBattleVersions((_, error) => errors.Add($"{error}"));
        // 500 units of the clock, which leaves time for repeated tries.
        Step(1000);
        _game.clientApi.onConnectCompleted += error => errors.Add($"{error}");
        _game.clientApi.Debug_LoginExistingUser(User.userId, User.clientSecret);
        Step(1000);
        // Makes sure that errors did come back, since the search below would prove little without
        // them.
        Assert.True(errors.Count > 2);
        // What callers are told is searched like the log, because it may be shown or written down.
        _log.AddRange(errors);
        _server.Refusal = null;
        AssertNothingIsSecret();
    }

    /// <summary>After a repair it was there again, and the device had forgotten its secret. Whoever does not want it is not asked a second time.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void AnAccountThatTheServerHasLostCanBeGoneBackTo(bool goesBack)
    {
        // Noted before the loss, as the game takes another user later.
        var (userId, secret) = (User.userId, User.clientSecret);
        _server.HasLostPlayers = true;
        UserData? found = null;
        // As the game does.
        void Follow()
        {
            // When the login fails this way, the game starts over with a new user. As that one
            // cannot log in either, it happens again and again until the server is mended.
            _game.clientApi.onConnectCompleted += error => { if (error?.errorCode == "no_such_user") _game.ResetUser(); };
            _game.clientApi.onFormerUserFound += former => found = former;
        }
        Follow();
        _game.clientApi.Debug_LoginExistingUser(userId, secret);
        // Done for the lost account. It must wait for that account and not go to a new user.
        _game.clientApi.SendGameEvent(new() { type = "DEED" }, GameEventSettings.None, null);
        List<Error?> answers = [];
        for (var i = 0; i < 60; i++)
        {
            Step(120);
            // isOnlineOnly asks for an answer now or an error, so there must be one per round even
            // without a login.
            _game.clientApi.SendGameEvent(new() { type = "ASK" }, GameEventSettings.isOnlineOnly, (_, error) => answers.Add(error));
        }
        Step(1);
        // Nobody who asks for something has to wait for that, and the server is not flooded with new players.
        Assert.Equal(60, answers.Count);
        // Sixty rounds take 3600 units of the clock, yet at most 8 users are registered, the first
        // start included. So the pauses between tries have to be long.
        Assert.InRange(_server.Events.Count(it => (string?)it["type"] == "REGISTER_USER"), 2, 8);

        _server.HasLostPlayers = false;
        // Leaves time for the game to find out by itself that the old account is back.
        Step(8000);
        Assert.Equal((userId, secret), (found?.userId, found?.clientSecret));
        Assert.DoesNotContain(_server.Events, it => (string?)it["type"] == "DEED");
        var next = goesBack ? userId : User.userId;
        _game.clientApi.AnswerFormer(found!, goesBack);
        // Only logins after the restart matter; the earlier ones were for several users.
        var before = _server.Events.Count;
        Start();
        // A former user who is chosen again must come back with the old secret, for the server
        // knows no other.
        Assert.Equal((next, goesBack), (User.userId, User.clientSecret == secret));
        // Exactly one login, and for the player decided on.
        Assert.Equal([next], _server.Events.Skip(before).Where(it => (string?)it["type"] == "LOGIN").Select(it => (string?)it["data"]!["userId"]));
        // What the account had done before the server could hear of it was not for the others.
        Assert.Equal(goesBack ? 1 : 0, _server.Events.Count(it => (string?)it["type"] == "DEED"));
    }

    [Theory]
    [InlineData("\"serverTime\":", "\"serverTime\":99999"), InlineData("\"results\":[", "\"results\":[null,"), InlineData("\"results\":[", "\"events\":[null],\"results\":[")]
    public void AnOddAnswerStopsNothing(string part, string odd)
    {
        // Works on the finished text. The first case puts 99999 before the digits of the time, a
        // value far past the last year a DateTime can hold. The others slip a null into a list.
        _server.Distort = text => text.Replace(part, odd);
        Start();
        // The start is left out, so the count below covers only the event.
        _server.Asked.Clear();
        List<Error?> answers = [];
        _game.clientApi.SendGameEvent(new() { type = "EVENT" }, GameEventSettings.None, (_, error) => answers.Add(error));
        Step();
        Assert.Null(Assert.Single(answers));
        // One request means that the odd answer still counted as a confirmation and the event was
        // not sent again.
        Assert.Single(_server.Asked, path => path.StartsWith("/gameevents"));
        Assert.DoesNotContain(_log, line => line.Contains("Exception"));
        // The absurd time of the first case must not have become the game's clock.
        Assert.InRange(TimeManager.ServerTimeUtc().Year, 2020, 2200);
    }

    /// <summary>Neither in the log, nor in any file, nor in what is told about the game's use.</summary>
    private void AssertNothingIsSecret()
    {
        // Gives tracking that still waits the time to go out.
        Step(100);
        // Without any tracking the search would succeed for lack of text.
        Assert.NotEmpty(_server.Tracked);
        // Besides what the server made, the device's own secret and the state of the last page
        // count. So a page must have been opened before this is called.
        string[] secrets = [.. _server.Secrets, User.clientSecret, AccountServer.StateOf(_server.Opened[^1])];
        // Files with "userdata" in their path are left out, as that is where the game keeps its
        // secret.
        foreach (var text in _log.Append(string.Join('\n', _server.Tracked)).Concat(Directory.GetFiles(_folder).Where(it => !it.Contains("userdata")).Select(File.ReadAllText)))
            Assert.DoesNotContain(secrets, secret => text.Contains(secret, StringComparison.Ordinal));
        // The player's id may stand in the log but not in what is told about the game's use.
        Assert.DoesNotContain(AccountServer.Player, string.Join('\n', _server.Tracked));
    }

    /// <summary>
    /// Keeps IsThere apart from Error, because a null error means success only if the callback has
    /// come at all.
    /// </summary>
    private sealed class EventCallbackResult
    {
        public Error? Error;
        public bool IsThere;
        public void Take(Error? error) => (Error, IsThere) = (error, true);
    }
}
