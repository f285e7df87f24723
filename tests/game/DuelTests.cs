/*
 * Plays live matches between two players, partly through the whole client in a game world and
 * partly against LocalMatches directly. The scene tests open a world, then the scene, and from
 * there on find everything through static lookups such as SceneObject.FindAll and Globals. No
 * frame passes there by itself: a loop updates the player, steps the world and looks at the error
 * list until a condition holds or time runs out. The other tests create LocalMatches themselves
 * and compare what CreateGame returns, or step host, matches and two networks in turn so that
 * their messages arrive.
 */
using System.Diagnostics;
using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

[Trait("Category", "Slow")]
public sealed class DuelTests : IDisposable
{
    /// <summary>
    /// xUnit builds a new instance for each test case, so no two share a folder, and Dispose
    /// removes it with all that was put inside.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-duel").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    /// <summary>From the choice of rules through the match and back. The event that runs meanwhile has rules for its own matches only.</summary>
    [Fact]
    public void ADeveloperFightsALiveMatchAndComesBack()
    {
        using var world = GameWorld.Open();
        var errors = GameWorld.ListErrors(world);
        var content = new ContentBattleSource().Content;
        LocalPlayer player = new(content, null);
        MadeUpPlayer.BeginLiveEvent(player, "rivals");
        BattleScene.Open(KalnScene.KalnSyncPvp, content, player.Progression);
        LiveMatchServices.Of(Globals.Get()!).IsWatching = true;

        // A search that leads to nothing is not the last one.
        PlayUntil(() => SceneObject.FindAll<SyncPvpFindMatchPopup>().Length > 0);
        // The handler is called by hand, as if the service had refused the search. The wait for
        // the battle that follows succeeds only if the client goes on to a match after that.
        LiveMatchServices.Of(Globals.Get()!).SynchronousNetwork.OnPlayGameErrorReceived!("there is no such board");
        PlayUntil(() => SceneObject.FindAll<SyncPvpBattleHud>().Length > 0);
        PlayUntil(() => SceneObject.FindAll<SyncPvpBattleEndScreen>().Length > 0);
        // The log hangs on the battle's main view, so it has to be read before going back: without
        // a view Actions returns an empty list, and this check would pass without having seen
        // anything.
        Assert.DoesNotContain(Actions(), line => line.EndsWith("Invalid"));
        SceneObject.FindAll<SyncPvpBattleEndScreen>()[0].HandleOnBackToMapTapped();
        PlayUntil(() => SceneObject.FindAll<SyncPvpScreen>().Length > 0);
        Assert.Empty(SceneObject.FindAll<KalnMainView>());

        // The next match is given up.
        PlayUntil(() => SceneObject.FindAll<SyncPvpBattleHud>().Length > 0 && SceneObject.FindAll<SyncPvpOpeningSequence>().Length == 0);
        SceneObject.FindAll<SyncPvpBattleHud>()[0].HandleOnSettingsButtonTapped();
        // Single also demands that exactly one button of the menu has this in its name.
        var surrender = SceneObject.FindAll<BattlePauseMenu>()[0].GetInChildren<Button>().Single(button => button.SceneObject.Name.Contains("Surrender"));
        surrender.Clicked.Send();
        Step(60);
        // One tap must not end the match: after 60 frames, two seconds of game time, there is
        // still no end screen. The second tap on the same button has to bring it within 300
        // frames.
        Assert.Empty(SceneObject.FindAll<SyncPvpBattleEndScreen>());
        surrender.Clicked.Send();
        Step(300);
        Assert.NotEmpty(SceneObject.FindAll<SyncPvpBattleEndScreen>());

        void Step(int frames)
        {
            // The condition is asked before each frame and counts down as it is asked. With 60 it
            // is false 60 times, so 60 frames pass, and the 61st question ends the wait.
            var end = frames;
            PlayUntil(() => end-- == 0);
        }

        void PlayUntil(Func<bool> isDone)
        {
            // The limit is real time and starts anew with each wait, so a long match does not use
            // up the time of the next step.
            var limit = DateTime.UtcNow.AddSeconds(200);
            while (!isDone())
            {
                Assert.True(DateTime.UtcNow < limit, "It does not go on");
                player.Update();
                AutoBotUtils.TakeFirstOffer();
                world.Step(1 / 30f);
                // Looking after each frame stops the test at the frame that went wrong and shows
                // the messages, instead of a timeout much later.
                Assert.True(errors.Count == 0, string.Join('\n', errors));
            }
        }
    }

    /// <summary>The match is over while its battle is still loading, or while both players are shown.</summary>
    [Theory, InlineData(0), InlineData(5), InlineData(60), InlineData(150)]
    public void NoPageStaysWhenAMatchEndsBeforeItBegins(int frames)
    {
        using var world = GameWorld.Open();
        var errors = GameWorld.ListErrors(world);
        var (player, services) = OpenLiveMatches();
        var isFound = false;
        // Added before watching begins, so that the match cannot be found unnoticed, and with +=
        // so that handlers already there keep working.
        services.SynchronousNetwork.OnCreateGameReceived += _ => isFound = true;
        services.IsWatching = true;
        PlayUntil(() => isFound);
        // Counts the parameter itself down. With 0 the first question is already answered with
        // yes, and with 5 the sixth is, which moves the end of the match to different moments of
        // its beginning.
        PlayUntil(() => frames-- <= 0);
        services.SynchronousNetwork.Surrender(SurrenderType.Disconnect);
        PlayUntil(() => SceneObject.FindAll<MessagePopup>().Length > 0);
        // The message is still open here. The opening sequence has to go away without anybody
        // confirming, and only then does the test press OK to get to the end screen.
        PlayUntil(() => SceneObject.FindAll<SyncPvpOpeningSequence>().Length == 0);
        SceneObject.FindAll<MessagePopup>()[0].OnOk();
        PlayUntil(() => SceneObject.FindAll<SyncPvpBattleEndScreen>().Length > 0);
        SceneObject.FindAll<SyncPvpBattleEndScreen>()[0].HandleOnBackToMapTapped();
        PlayUntil(() => SceneObject.FindAll<SyncPvpScreen>().Length > 0);

        void PlayUntil(Func<bool> isDone) => Beside.Wait(isDone, () =>
        {
            player.Update();
            world.Step(1 / 30f);
            Assert.True(errors.Count == 0, string.Join('\n', errors));
        });
    }

    /// <summary>As far as the rarity allows; the computer has no better ones. Between people all are alike.</summary>
    [Fact]
    public void HeroesFightAsThePlayerHasRaisedThem()
    {
        var content = new ContentBattleSource().Content;
        LocalPlayer player = new(content, null);
        MadeUpPlayer.WinBattles(player, 20);
        var units = player.Progression.UnitProgression;
        // The third argument throws as soon as it is called. This test compares what the match
        // brings along and lets nobody play, so any call to it is a failure.
        LocalMatches matches = new(content.Config, units, () => throw new InvalidOperationException("nobody fights"), new TimeSource(), new NullLogger(), Placeholder.Of<ILogUploadManager>());
        List<string> own = [.. units.GetUnlockedUnits().OrderBy(hero => hero.GetPower()).Take(5).Select(hero => hero.Id)];
        // The same cap as the bid in Search, so this model gives the values the player's hero
        // should have in the match. It is the weakest hero, own[0], which Meet finds again as
        // units[0].
        UnitModelCappedAtProgressionIndex weakest = new(units, units.GetUnit(own[0]), Rarity.Rare);

        var (me, computer) = Meet("computer");
        Assert.Equal((weakest.GetStats().Health, weakest.GetRank()), (me.stats.Health, me.rank));
        Assert.Equal((me.rank, me.progressionIndex), (computer.rank, computer.progressionIndex));
        var (first, second) = Meet("somebody");
        // Both searches are the same as before but for the opponent's name. Against "computer" the
        // hero keeps the rank the player has reached under the cap, against anybody else he gets a
        // higher one, the same health on both sides.
        Assert.True(first.rank > me.rank);
        Assert.Equal(first.stats.Health, second.stats.Health);

        (UnitDto, UnitDto) Meet(string opponent)
        {
            var players = matches.CreateGame(Search("me"), Search(opponent)).players!;
            // Players are looked up by name because their order in the match is not part of what
            // is tested. The order of the heroes is: the first one has to be the first of the
            // search.
            return (players.Find(it => it.userId == "me")!.unitDetails!.units[0], players.Find(it => it.userId == opponent)!.unitDetails!.units[0]);
        }

        PlayGamePayloadDto Search(string userId) => new() { player = new() { userId = userId, units = own }, rarityBid = nameof(UnitRarity.Rare) };
    }

    /// <summary>Nobody sits through hours, nor in an event through what a stranger has chosen.</summary>
    [Fact]
    public void WhoeverLookedFirstChoosesTheBattlefieldAndTheTimes()
    {
        var content = new ContentBattleSource().Content;
        var units = ContentBattles.CreateUnitProgression(content, new UnitProgressionData());
        LocalMatches matches = new(content.Config, units, () => throw new InvalidOperationException("nobody fights"), new TimeSource(), new NullLogger(), Placeholder.Of<ILogUploadManager>());
        var (boards, values) = (content.Config.battles.syncPvpBoards!.ConvertAll(it => it.BoardId), content.Config.globalValues);
        // The second search asks for the last board and 55 seconds each time, so these values can
        // only come from the first. A time bank of 0 is a choice like any other and is not
        // replaced by the usual one.
        foreach (var board in boards) Assert.Equal((board, 41, 0), Begin(board, 41, 0));
        // Times out of range, whether too long or negative, give way to those of the
        // configuration, while the board chosen along with them stays.
        Assert.Equal((boards[0], values.syncPvpTurnSeconds, values.syncPvpTimeBankSeconds), Begin(boards[0], 1_000_000, -1));
        // Without a wish the board may differ from call to call, hence twenty tries, each of which
        // has to give a configured one.
        Assert.All(Enumerable.Range(0, 20), _ => Assert.Contains(Begin(null, null, null).Board, boards));
        // A host need not hurry.
        matches.HostUserId = "second";
        Assert.Equal((boards[^1], 55, 55), Begin(boards[0], 41, 0));
        // In a tournament neither 41 and 0 nor the host's 55 and 55 count: both times are the
        // configured ones.
        var (_, usualTurn, usualBank) = Begin(boards[0], 41, 0, GameCategory.Tournament);
        Assert.Equal((values.syncPvpTurnSeconds, values.syncPvpTimeBankSeconds), (usualTurn, usualBank));

        (string? Board, int Turn, int Bank) Begin(string? board, int? turn, int? bank, GameCategory category = GameCategory.Sandbox)
        {
            var match = matches.CreateGame(Search("first", board, turn, bank, category), Search("second", boards[^1], 55, 55, category));
            return (match.mapId, match.turnSeconds, match.timeBankSeconds);
        }

        PlayGamePayloadDto Search(string userId, string? board, int? turn, int? bank, GameCategory category) => new()
        {
            player = new() { userId = userId, units = [.. content.Config.units.lineup.Keys.Where(id => !units.IsMachineOfWar(id)).Take(5)] }, rarityBid = nameof(UnitRarity.Rare),
            overrideMapId = board, overrideTurnTime = turn, overrideTimeBank = bank, category = category,
        };
    }

    /// <summary>
    /// One player uses a network made by the matches themselves, the other reaches them through a
    /// host and a guest on the same path. Both must land in one match, on opposite sides, and see
    /// the same data.
    /// </summary>
    [Fact]
    public async Task PlayersOfTwoGamesOnOneMachineMeet()
    {
        var content = new ContentBattleSource().Content;
        var units = ContentBattles.CreateUnitProgression(content, new UnitProgressionData());
        LocalMatches matches = new(content.Config, units, () => throw new InvalidOperationException("the computer joins"), new TimeSource(), new NullLogger(),
            Placeholder.Of<ILogUploadManager>()) { IsComputerJoining = false };
        var path = Path.Combine(_folder, "line");
        if (!OperatingSystem.IsWindows())
        {
            // Nobody else gets to the table.
            File.SetUnixFileMode(_folder, (UnixFileMode)0b111_111_111);
            MatchHost.KeepToUser(_folder);
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute, File.GetUnixFileMode(_folder));
            // A link is refused even though it leads to the folder just accepted. It lies beside
            // that folder, where Dispose does not reach, so it is deleted here.
            File.CreateSymbolicLink(_folder + "-link", _folder);
            Assert.Throws<InvalidOperationException>(() => MatchHost.KeepToUser(_folder + "-link"));
            File.Delete(_folder + "-link");
            // Nor does the administrator sit down at somebody else's.
            if (Environment.IsPrivilegedProcess)
            {
                // Giving a folder to another user takes a privileged process, which is why this
                // part depends on one. The wait makes sure that the owner has changed before the
                // check.
                var other = Directory.CreateDirectory(_folder + "-other").FullName;
                Process.Start("chown", ["65534", other]).WaitForExit();
                Assert.Throws<InvalidOperationException>(() => MatchHost.KeepToUser(other));
                Directory.Delete(other);
            }
        }
        using MatchHost host = new(matches, path);
        // The first host still holds the path, so a second one on it has to fail instead of taking
        // over.
        Assert.Throws<InvalidOperationException>(() => new MatchHost(matches, path));
        // Declared before they exist because Step captures them and already runs while the guest
        // is asking.
        SynchronousNetwork? first = null, second = null;
        // The question runs on another thread, since the host answers only while this one keeps
        // stepping it.
        var asking = Task.Run(() => MatchGuest.AskForIntegrityConstant(path));
        Step(() => asking.IsCompleted);
        (first, second) = (matches.CreateNetwork(), new(new NullLogger(), (await asking)!));
        second.Init(new MatchGuest(path), new TimeSource());

        Dictionary<ISynchronousNetwork, SyncMatchDefinition> found = [];
        HashSet<ISynchronousNetwork> started = [];
        foreach (var network in (SynchronousNetwork[])[first, second])
        {
            // The handlers are set before connecting, so no message can come before there is
            // somebody to note it.
            network.OnCreateGameReceived = match => found[network] = match;
            network.OnStartGameReceived = (_, _) => started.Add(network);
            network.Connect(network == first ? "first" : "second");
            Step(network.IsConnected);
            network.PlayGame(network == first ? "Ann" : "Ben", AvatarData.CreateDefault(), [.. content.Config.units.lineup.Keys.Take(5)], null,
                new() { matchToken = "x", overrideRuleset = SyncPvpRuleSet.Territories, ammo = network == first ? 7 : 500 });
        }
        Step(() => found.Count == 2);
        Assert.Equal(found[first].matchId, found[second].matchId);
        // Each side is told from its own point of view, so exactly one of the two may be player 1.
        Assert.NotEqual(found[first].youArePlayer1, found[second].youArePlayer1);
        // Both know what either of them brings, which is no more than a match has use for.
        foreach (var match in found.Values) Assert.Equal([("first", 7), ("second", 20)], match.players.Select(player => (player.userId, player.ammo)).Order());
        Assert.Null(second.Offer);
        matches.Offer(new() { overrideMapId = "a board", overrideTurnTime = 41 });
        Step(() => second.Offer is { overrideMapId: "a board", overrideTurnTime: 41 });
        first.PlayerReady();
        second.PlayerReady();
        Step(() => started.Count == 2);

        void Step(Func<bool> isDone)
        {
            // One round moves host, matches and both networks, because a message may need several
            // of them before it arrives.
            Beside.Wait(isDone, () =>
            {
                host.FixedUpdate();
                matches.FixedUpdate();
                first?.FixedUpdate();
                second?.FixedUpdate();
            });
            // The condition is asked once more after the wait, so conditions given to Step must
            // not change anything when asked.
            Assert.True(isDone());
        }
    }

    /// <summary>
    /// The seed fixes the heroes and the places tapped, so that a failing case can be tried again.
    /// Each case covers another set of rules.
    /// </summary>
    [Theory]
    [InlineData(1, SyncPvpRuleSet.Boosts), InlineData(2, SyncPvpRuleSet.Territories), InlineData(3, SyncPvpRuleSet.Draft)]
    public void WhoeverTapsAtRandomGetsToTheEndOfALiveMatch(int seed, SyncPvpRuleSet rules)
    {
        using var world = GameWorld.Open();
        var errors = GameWorld.ListErrors(world);
        var (player, services) = OpenLiveMatches();
        for (var i = 0; i < 5; i++) world.Step(1 / 30f);
        Random random = new(seed);
        var units = services.GetUnits(UnitRarity.Rare).ToArray();
        random.Shuffle(units);
        // A draft is given seven heroes to choose from, the others five. The short turn and time
        // bank keep the match moving when the random taps achieve nothing.
        services.ViewCommandExecutor.ShowFindSyncPvpEventMatchPopup(
            [.. units.Take(rules == SyncPvpRuleSet.Draft ? 7 : 5)], services.GetMachineOfWarUnits(UnitRarity.Rare)[0], "", false, SyncPvpMatchType.Unranked, UnitRarity.Rare, true, false,
            new() { OverwrittenRuleSet = rules, OverwrittenTurnTime = 4, OverwrittenBankTime = 1 });
        var limit = DateTime.UtcNow.AddSeconds(240);
        var (frames, machines) = (0, 0);
        while (SceneObject.FindAll<SyncPvpBattleEndScreen>().Length == 0)
        {
            Assert.True(DateTime.UtcNow < limit, "It does not end:\n" + string.Join('\n', Actions().TakeLast(15)));
            player.Update();
            if (SceneObject.FindAll<SyncPvpBattleHud>().Length > 0 && frames % 3 == 0)
            {
                // Not the way out.
                if (SceneObject.FindAll<BattlePauseMenu>() is [var pause]) pause.OnContinue();
                EventRouter.TapAt(new(random.Next(540), random.Next(960)));
            }
            world.Step(1 / 30f);
            frames++;
            // Views come and go during the match, so the highest number seen is kept. Before there
            // is a view it counts as 0.
            machines = Math.Max(machines, SceneObject.FindAll<KalnMainView>().FirstOrDefault()?.GameViews?.GetAllMachineViews().Count ?? 0);
            Assert.Empty(errors);
        }
        // The player's own, and the one that hits him.
        Assert.Equal(2, machines);
        // Shows that some taps became accepted actions, without which the next check would mean
        // little. Case matters here, so a line ending in "Invalid" does not count as "Valid".
        Assert.Contains(Actions(), line => line.EndsWith("Valid"));
        Assert.DoesNotContain(Actions(), line => line.EndsWith("Invalid"));
    }

    /// <summary>
    /// Needs an open world. The scene has to be opened before the services are fetched, since they
    /// are reached through the Globals it brings.
    /// </summary>
    private static (LocalPlayer Player, LiveMatchServices Services) OpenLiveMatches()
    {
        var content = new ContentBattleSource().Content;
        LocalPlayer player = new(content, null);
        BattleScene.Open(KalnScene.KalnSyncPvp, content, player.Progression);
        return (player, LiveMatchServices.Of(Globals.Get()));
    }

    /// <summary>
    /// Any missing link on the way, such as no view or another kind of game mode, gives an empty
    /// list instead of an exception.
    /// </summary>
    private static List<string> Actions() => (SceneObject.FindAll<KalnMainView>().FirstOrDefault()?.Initialization.StartingGameMode as SyncPvpGameModeSource)?.GetSynchronousRunner()?.GetDebugData() ?? [];
}
