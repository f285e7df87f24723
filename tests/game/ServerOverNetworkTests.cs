/*
 * Lets game and server talk over a local address and checks what outlasts lost answers, restarts,
 * forgotten accounts and half requests. Each test has its own folder and a GameServer whose hook,
 * Hear, notes what arrives and may answer in its place. Start opens a player from that folder, so
 * a second call stands for a game started anew, and RestartServer does the same for the server at
 * the same port. Until updates both by turns until a condition holds, so progress over the network
 * is awaited and never assumed right after a call.
 */
using KalnClient;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace Kaln.Tests;

/// <summary>Another address is all that it takes to play on a real server.</summary>
public sealed class ServerOverNetworkTests : IDisposable
{
    private static readonly GameContent _content = GameContent.Load(Folders.Content);

    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-net").FullName;
    private readonly List<string> _heard = [];
    private GameServer _server;
    private string? _version;

    /// <summary>An account that the server no longer has.</summary>
    private string? _forgotten;

    /// <summary>It knows by itself what players have, as those do that are no developer's own.</summary>
    private bool _believesOnlyItself;

    /// <summary>
    /// Port 0 asks for no particular port; the one in use is read from the server's Address.
    /// </summary>
    public ServerOverNetworkTests() => _server = StartServer(0);

    /// <summary>
    /// Null leaves the answer to the server itself, and any other object is sent in its place.
    /// Event types are noted in the order of their arrival, which the tests compare.
    /// </summary>
    private object? Hear(string path, string text)
    {
        // The login gets a session and nothing else, so the game learns nothing about its progress
        // from it.
        if (_believesOnlyItself && path == "/playerevents" && text.Contains("LOGIN")) return new { data = new { sessionId = "s" } };
        if (path == "/appstart") _version = (string?)JObject.Parse(text)["gameVersion"];
        if (path.StartsWith("/gameevents/")) _heard.AddRange(JObject.Parse(text)["events"]!.Select(sent => (string)sent["type"]!));
        // Only a login that names the forgotten account is refused. One for a new account does not
        // contain that id and goes through.
        return path == "/playerevents" && _forgotten is { } forgotten && text.Contains("LOGIN") && text.Contains(forgotten) ? new { error = new { errorCode = "no_such_user" } } : null;
    }

    /// <summary>
    /// The server goes first, since its own files lie in the folder that is deleted next.
    /// </summary>
    public void Dispose()
    {
        _server.Dispose();
        Directory.Delete(_folder, true);
    }

    /// <summary>
    /// The server's data lies below the test's folder, so a server started later finds what the
    /// former one has written there.
    /// </summary>
    private GameServer StartServer(int port) => new(_content, port, "constant", new NullLogger(), Path.Combine(_folder, "server")) { Instead = Hear };

    private void RestartServer()
    {
        _server.Dispose();
        // The port is taken over from the server just disposed, so players that are already
        // running find the new one at the address they know.
        _server = StartServer(new Uri(_server.Address).Port);
    }

    private LocalPlayer Start() => new(_content, _folder, new(EnvironmentData.For(_server.Address)));

    /// <summary>
    /// The condition is asked many times and once more at the end, so it must not change anything.
    /// A wait that ends without it fails here.
    /// </summary>
    private void Until(LocalPlayer player, Func<bool> isDone)
    {
        Beside.Wait(isDone, () =>
        {
            _server.Update();
            player.Update();
        });
        Assert.True(isDone());
    }

    [Fact]
    public void TheSameGameIsPlayedOnAServer()
    {
        var player = Start();
        var quests = player.Progression.questProgression;
        // Nobody has answered yet, and the game goes on.
        player.EndBattle(1, 3, false, [], Placeholder.Of<KalnBattle.IBattleStatisticQuery>());
        player.Update();
        Assert.Empty(quests.GetRegularQuestModels());
        // Keep is not called before this second start, so the battle won without a connection has
        // to be in the folder already.
        player = Start();
        quests = player.Progression.questProgression;
        // A connection alone is not enough, as events may still be on their way; the state Ok is
        // awaited as well.
        Until(player, () => player.Services.IsConnected() && player.Services.GetSyncStatus() == SyncStatus.Ok);
        Assert.Equal(4, quests.GetRegularQuestModels().Count);
        Assert.Equal(2, player.NextBattle);
        // By it a server decides who has to update. Only a repository has a number.
        Assert.Matches(BuildOrigin.Current.Commit == "" ? @"^\d+\.\d+\.\d+\.\d+$" : @"^\d+\.\d+\.\d+\.[1-9]\d*$", _version);
        // What was won before there was a connection comes first, and once.
        Assert.Equal(1, _heard.Count(type => type == "COMPLETE_LOCATION"));
        // The last fetch of quests has to come after the battle, so that the quests are those of a
        // player who has won it.
        Assert.True(_heard.IndexOf("COMPLETE_LOCATION") < _heard.LastIndexOf("FETCH_QUESTS"));
        // A player without the server's address begins at battle 1 in the same folder, so the two
        // kinds of progress are kept apart.
        Assert.Equal(1, new LocalPlayer(_content, _folder).NextBattle);

        List<string?> pushed = [];
        // The type is noted before the handler throws, so both names are expected in the list.
        // "Hello" shows that a failing listener does not hold up the next message.
        var handler = KalnClient.Answers.Create<IChannelEventHandler>((_, arguments) =>
        {
            pushed.Add(((EventDto)arguments[0]).type);
            return pushed[^1] != "Broken" ? true : throw new InvalidOperationException();
        });
        player.Services.ChannelManager.AddChannelEventListener(ChannelType.test, handler);
        player.Services.ChannelManager.UpdateChannels([new(ChannelType.test, "x", 0)], forceReconnect: true);
        // Also what is said before the line is open.
        foreach (var type in (string[])["Broken", "Hello"]) _server.Of(player.Services.GetUserId()).Push(ChannelType.test, type);
        Until(player, () => pushed.Count > 1);
        Assert.Equal(["Broken", "Hello"], pushed);
    }

    /// <summary>Developers' servers keep nothing of what players have, and yet give everything once, also after they were started anew.</summary>
    [Fact]
    public void NothingIsMissingThatIsThereWithoutAServer()
    {
        var player = Start();
        for (var battle = 1; battle <= 12; battle++) player.EndBattle(battle, 3, false, [], Placeholder.Of<KalnBattle.IBattleStatisticQuery>());
        MadeUpPlayer.GoOn(player);
        UntilAnswered();
        // The test needs live events and at least two letters to have something to lose, and both
        // come only with the server's answers.
        Until(player, () => player.Data.liveEvents.liveEvents.Count > 0 && GetLetters().Count > 1);
        var taken = GetLetters();
        foreach (var letter in taken)
        {
            player.Progression.InboxProgression.ClaimInboxItem(letter);
            player.Progression.InboxProgression.DeleteInboxItem(letter);
        }
        Assert.NotNull(player.Progression.questProgression.ClaimDailyLoginBonus(out _));
        // The hero must have experience, a rank or upgrades, otherwise a reset would have nothing
        // to give back.
        var hero = player.Data.units.GetUnits().First(unit => unit.xp > 0 || unit.rank > 0 || unit.upgrades.Count > 0).unitId;
        player.Progression.resourceProgression.AddResourceLocally(ResourceType.unitResetToken, 1);
        List<RewardDto>? shown = null;
        DelayedRewardsInboxItem? given = null;
        // The preview is kept as the measure for what the reset really gives after the server's
        // restart.
        player.Progression.UnitProgression.FetchResetUnitPreview(hero, (rewards, _) => shown = rewards);
        Until(player, () => shown != null);
        // The hero learns something new before anybody answers.
        RestartServer();
        player.Progression.UnitProgression.ResetUnit(hero, item => given = item, null);
        player.Data.units.GetUnit(hero).AddXp(1);
        Until(player, () => given != null);
        // The lists are compared as text, so their order counts too. The experience added after
        // the request must not change the rewards.
        Assert.Equal($"{string.Join(", ", shown!)}", string.Join(", ", given!.rewards!));
        player.Progression.productsProgression.ClaimDelayedRewards(new(given));
        // The battles go on from 13 until guilds are open, so their number follows from the
        // content and not from this test.
        for (var battle = 13; !player.Progression.FeatureUnlocker.HasUnlockedGuilds(); battle++)
        {
            player.EndBattle(battle, 3, false, [], Placeholder.Of<KalnBattle.IBattleStatisticQuery>());
            MadeUpPlayer.GoOn(player);
        }
        player.Progression.guildProgression.JoinGuild("lanternmarch", null);
        Until(player, player.Progression.guildProgression.HasGuildState);
        UntilAnswered();
        // The game's state is written before both sides start anew, because the next player knows
        // only what the folder holds.
        player.Keep();

        RestartServer();
        player = Start();
        UntilAnswered();
        UntilAnswered();
        // New letters may have come, but none of those that were claimed and deleted may be back.
        Assert.Empty(GetLetters().Intersect(taken));
        Assert.Equal((4, false), (player.Progression.questProgression.GetRegularQuestModels().Count, player.Progression.questProgression.CanDailyLoginBonusBeClaimedToday()));
        Assert.Equal("lanternmarch", player.Progression.guildProgression.GetCurrentGuildId());

        // Whoever looks for others is not bothered because the server was started anew.
        RestartServer();
        (Error? Error, int Guilds)? found = null;
        // If there is no answer or no list, zero guilds are noted, which the last check refuses.
        player.Services.playerEventService.ListGuilds(0, true, true, "", false, (answer, error) => found = (error, answer?.guilds?.Count ?? 0), "");
        Until(player, () => found != null);
        Assert.Null(found!.Value.Error);
        Assert.NotEqual(0, found.Value.Guilds);

        // These functions use the variable and not the object it first held, so after the restart
        // they ask the new player.
        List<InboxItemGUID> GetLetters() => [.. player.Progression.InboxProgression.GetInboxItems().Select(item => item.id)];
        void UntilAnswered() => Until(player, () => player.Services.IsConnected() && player.Services.GetSyncStatus() == SyncStatus.Ok);
    }

    /// <summary>Nobody has to do something else first.</summary>
    [Fact]
    public void TheRankingKnowsTheMatchThatHasJustEnded()
    {
        var player = Start();
        Until(player, () => player.Services.IsConnected() && player.Services.GetSyncStatus() == SyncStatus.Ok);
        // The event begins on the server alone; the game learns of it by the fetch that follows.
        _server.Of(player.Services.GetUserId()).BeginLiveEvent("hill", DateTime.UtcNow.Date);
        player.Progression.LiveEventsProgression.FetchAllLiveEvents();
        Until(player, () => FindMatches() != null && player.Services.GetSyncStatus() == SyncStatus.Ok);
        // The points are set in the game's data only, and no event is sent for them. The 9 in the
        // ranking shows that asking for the places is enough.
        FindMatches()!.points = 9;
        var places = player.Progression.SyncPvpProgression.GetLeaderboardAsync();
        Until(player, () => places.IsCompleted);
        Assert.Equal(9, places.Result.Data?.heroRating);

        // Null means that no such module is visible yet, and the wait above relies on it.
        SyncPvpEventModuleData? FindMatches() => player.Progression.LiveEventsProgression.GetAllCurrentlyVisibleModulesOfType<SyncPvpEventModuleData>().FirstOrDefault();
    }

    /// <summary>Game and server end together, before the game hears what its last match has brought. The server may have answered already.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void AWonMatchBringsItsPointsOnceThoughTheAnswerIsLost(bool isAnswered)
    {
        var player = Start();
        UntilAnswered();
        _server.Of(player.Services.GetUserId()).BeginLiveEvent("hill", DateTime.UtcNow.Date);
        player.Progression.LiveEventsProgression.FetchAllLiveEvents();
        UntilAnswered();
        // The match is written into a file in the server's folder, and the restart after it lets
        // the new server begin with that file.
        MatchBook book = new(new NullLogger(), Path.Combine(_folder, "server", "matches.json"));
        book.Begin("m", new() { [player.Services.GetUserId()] = null });
        book.End("m", new() { winnerUserId = player.Services.GetUserId() });
        RestartServer();
        // This stays with the first player and is used below only to work out the points of a win;
        // GetPoints asks the player of the moment.
        var matches = player.Progression.SyncPvpProgression;
        Assert.True(matches.TryGetActiveLiveEvent(out var liveEvent, out _, out _));
        TempBattleData battle = new() { BattleId = 7 };
        matches.StartSyncPvpBattle(battle, [], null, "m", SyncPvpMatchType.Ranked, liveEvent!.liveEventId, null, "Una");
        UntilAnswered();
        matches.CompleteSyncPvpBattle(new(battle, Placeholder.Of<KalnBattle.IBattleStatisticQuery>(), [], [], []), "m", liveEvent.liveEventId, SyncPvpMatchType.Ranked);
        // The player is updated before the server here, unlike in Until, so the wait can end when
        // the server has heard of the match and the player has not yet taken the answer.
        Beside.Wait(() => !isAnswered || _heard.Contains("COMPLETE_SYNC_PVP_LOCATION"), () =>
        {
            player.Update();
            _server.Update();
        });

        // The first start has 0 points until the server answers and then those of one win. The
        // second has them from the beginning and must not get them again.
        for (var start = 0; start < 2; start++)
        {
            RestartServer();
            player = Start();
            Assert.Equal(start == 0 ? 0 : matches.GetMaxPossiblePointsForWin(KalnBattle.UnitRarity.Common), GetPoints());
            UntilAnswered();
            Assert.Equal(matches.GetMaxPossiblePointsForWin(KalnBattle.UnitRarity.Common), GetPoints());
            // The report is dropped once it has been answered; if it stayed, later starts would
            // send it again.
            Assert.Empty(player.Data.syncPvp.reportedMatches);
        }

        // Without an active event the result is -1, so it cannot be mistaken for a player with 0
        // points.
        int GetPoints() => player.Progression.SyncPvpProgression.TryGetActiveLiveEvent(out _, out var module, out _) ? module!.points : -1;
        void UntilAnswered() => Until(player, () => player.Services.IsConnected() && player.Services.GetSyncStatus() == SyncStatus.Ok);
    }

    /// <summary>Those know nothing of what this server asks of them.</summary>
    [Fact]
    public async Task HalfARequestKeepsNobodyWaiting()
    {
        using System.Net.Sockets.TcpClient visitor = new("localhost", new Uri(_server.Address).Port);
        // The header promises 1000 bytes and one is sent. The visitor stays connected until the
        // test ends, so the rest never comes.
        visitor.GetStream().Write("POST /playerevents HTTP/1.1\r\nHost: localhost\r\nContent-Length: 1000\r\n\r\n{"u8);
        var player = Start();
        // Until blocks its thread, so it runs in a task of its own, and the limit of three minutes
        // can end the test if the server hangs.
        await Task.Run(() => Until(player, player.Services.IsConnected)).WaitAsync(TimeSpan.FromMinutes(3));
    }

    [Fact]
    public void OlderGamesAreAnsweredWithoutTheirProgress()
    {
        Ask("playerevents", new { type = "LOGIN", userId = "old", data = new { } });
        // The request names events and asks for the player, but carries no progress of its own.
        var answer = Ask("gameevents/old/session", new { events = new[] { new { id = "1", type = "FETCH_QUESTS", data = new { } } }, getPlayer = true });
        Assert.Equal("ok", (string?)answer.SelectToken("results[0].status"));

        // This goes to the server's object for the player and not over the network, so the answer
        // has to be there without any update.
        JObject Ask(string path, object body) => JObject.Parse(System.Text.Encoding.UTF8.GetString(
            _server.Of("old").Send(new("POST", $"{LocalBackend.Address}/{path}", new Dictionary<string, string>(), System.Text.Encoding.UTF8.GetBytes(ServerJson.ToText(body)), 0)).TakeAnswer()!.Body));
    }

    /// <summary>Only the server's word that there is no such account ends a game; a server that is away does not.</summary>
    [Fact]
    public void WhoeverTheServerHasForgottenBeginsAnew()
    {
        var player = Start();
        Until(player, () => player.Services.IsConnected() && player.Services.GetSyncStatus() == SyncStatus.Ok);
        player.EndBattle(1, 3, false, [], Placeholder.Of<KalnBattle.IBattleStatisticQuery>());
        // The server has to know of the battle before the game is kept, so that both sides agree
        // on battle 2 before the account is lost.
        Until(player, () => player.Services.GetSyncStatus() == SyncStatus.Ok);
        player.Keep();

        player = Start();
        // The id is set before the first update, so the login of this very start is refused.
        _forgotten = player.Services.GetUserId();
        // The handler is made for its effect alone: it gets the progress and the services and is
        // not used by name afterwards.
        _ = new AppStartAndConnectionResponseHandler(player.Progression, player.Services);
        // Nobody has answered yet, so the progress must still be there.
        Assert.Equal(2, player.NextBattle);
        Until(player, () => player.Services.IsConnected());
        Assert.NotEqual(_forgotten, player.Services.GetUserId());
        Assert.Equal(1, player.NextBattle);
        player.Keep();
        // Another start from the folder finds the new game, so the old progress has been replaced
        // there too.
        Assert.Equal(1, Start().NextBattle);
    }

    [Fact, Trait("Category", "Slow")]
    public void PlayersAreMadeForTestsOfCertainDays()
    {
        using var world = GameWorld.Open();
        var (player, file, day) = (Start(), Path.Combine(_folder, "users.txt"), DateTime.Now.AddDays(3));
        var former = player.Services.GetUserId();
        try
        {
            // The work is a sequence of steps carried by a behaviour, so it advances only while
            // the world is stepped; the loop below therefore updates server, player and world.
            new Engine.SceneObject("Maker").Add<Maker>().Run(new TestUserUtils(player).CreateTestUsers(
                [new() { Year = day.Year, Month = day.Month, Day = day.Day, OutputText = "later {userId}", Segments = new() { ["group"] = "lock" } }], file));
            // The file may exist before its text does, so its length is checked as well.
            Beside.Wait(() => File.Exists(file) && new FileInfo(file).Length > 0, () =>
            {
                _server.Update();
                player.Update();
                world.Step(0.01f);
            });
            Assert.NotEqual(former, player.Services.GetUserId());
            Assert.Equal([$"later {player.Services.GetUserId()}"], File.ReadAllLines(file));
            Assert.Equal("lock", player.Progression.DebugProgression.GetSegments()["group"]);
            Assert.NotNull(player.Progression.DebugProgression.GetFrozenInTimeAt());
        }
        finally { TimeManager.SetTimeTravel(0, null); }
    }

    /// <summary>
    /// It has no behaviour of its own and only lends its Run to the steps above.
    /// </summary>
    private sealed class Maker : Engine.Behaviour;

    [Fact]
    public void TheServerForgetsAPlayerWhoBeginsAnew()
    {
        var player = Start();
        Until(player, () => player.Services.IsConnected() && player.Services.GetSyncStatus() == SyncStatus.Ok);
        player.EndBattle(1, 3, false, [], Placeholder.Of<KalnBattle.IBattleStatisticQuery>());
        Assert.Equal(2, player.NextBattle);
        var answers = new List<string?>();
        player.Reset(answers.Add);
        // The reset must not report before the server has been updated; the answer comes during
        // the wait.
        Assert.Empty(answers);
        Until(player, () => answers.Count > 0);
        // There is exactly one answer, and null in it means that no error came back.
        Assert.Null(Assert.Single(answers));
        Assert.Equal(1, player.NextBattle);
        Assert.Contains("CHEAT_RESET_HERO", _heard);
        // This is set only now, so that the reset before it was handled by the ordinary server and
        // the next login is the first to get the bare session.
        _believesOnlyItself = true;
        player.Services.clientApi.Debug_LoginExistingUser(player.Services.GetUserId(), player.Services.Debug_GetClientSecret()!);
        Until(player, () => player.Services.IsConnected());
        // The steps are made while they are enumerated, so the empty loop is what carries the
        // forwarding out.
        foreach (var _ in player.FastForward(KalnBattle.CampaignType.Standard, "campaign1", 5)) { }
        Until(player, () => _heard.Contains("CHEAT_FORWARD_CAMPAIGN_BATTLES"));
        // The server has been told, yet the game stays at battle 1: with a server that keeps the
        // progress itself, the game does not advance on its own.
        Assert.Equal(1, player.NextBattle);
    }
}
