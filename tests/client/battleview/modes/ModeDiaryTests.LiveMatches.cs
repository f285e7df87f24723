/*
 * Plays live matches between two players without a second player or a real service. The tests
 * raise the network's own events by hand: Meet announces a match made by CreateMatch, the start
 * event opens the battle, and the end event names reason and winner. What the screens say and what
 * the player gains go through Tell and Compare into the diary, and deviations are gathered in
 * _faults until the end of a test. Other tests break the line, let the server refuse or load the
 * player again from disk, and assert the outcome directly.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient.Tests;

public sealed partial class ModeDiaryTests
{
    /// <summary>
    /// The user id of the other side. It is the second player of a made-up match and the winner in
    /// the end events of matches that are lost.
    /// </summary>
    private const string Opponent = "una";

    /// <summary>The last one could not be fought out.</summary>
    private static readonly (SyncPvpMatchType Type, bool IsWon, GameEndedReason Reason)[] _matches =
    [
        (SyncPvpMatchType.Ranked, true, GameEndedReason.Default), (SyncPvpMatchType.Ranked, false, GameEndedReason.Default), (SyncPvpMatchType.Redemption, true, GameEndedReason.Surrender),
        (SyncPvpMatchType.Ranked, false, GameEndedReason.Surrender), (SyncPvpMatchType.Redemption, false, GameEndedReason.Disconnect), (SyncPvpMatchType.Unranked, true, GameEndedReason.Disconnect),
        (SyncPvpMatchType.Ranked, false, GameEndedReason.Aborted),
    ];

    /// <summary>A service far away brings the players together, and says when a match begins and how it has ended.</summary>
    [Fact]
    public void EachEndOfALiveMatchIsAsItsLinesSay()
    {
        Open("LiveMatch", "duels");
        Assert.True(Menus.BattleMenus.TryOpenLiveMatches());
        var network = LiveMatchServices.Of(Globals.Get()).SynchronousNetwork;
        Pass(5);
        // The result is dropped on purpose: the call sets the starting point, so that the first
        // match tells only what it has changed itself.
        Compare();
        foreach (var (number, (type, isWon, reason)) in _matches.Index())
        {
            // The first entry gives "LiveMatch: Ranked won by Default", which is also the key of
            // its lines in the diary.
            var name = $"LiveMatch: {type} {(isWon ? "won" : "lost")} by {reason}";
            var heroes = P.UnitProgression.GetStrongestPlayerUnits(SyncPvpProgression.AMOUNT_OF_UNITS_TO_BRING);
            Menus.viewCommandExecutor.ShowFindSyncPvpEventMatchPopup(heroes.ConvertAll(P.UnitProgression.GetUnit), null, "", false, type, UnitRarity.Rare, false, false);
            Pass(5);
            // The steps on the way into a battle are told for the first match alone, as the later
            // ones pass through the same screens.
            if (number == 0) Tell("LiveMatch: search", Diary.ReadUnrolled(_world), mayMove: true);
            // The id differs from match to match, and the start and end events below have to carry
            // the same one.
            var match = CreateMatch($"match{number}", heroes);
            Meet(match);
            if (number == 0) Tell("LiveMatch: players");
            network.OnStartGameReceived!(0, match.matchId);
            Pass(10);
            if (number == 0)
            {
                Tell("LiveMatch: turn");
                TellColours("LiveMatch: turn");
                TapSigns<Screen>("LiveMatch: turn");
            }
            var view = SceneObject.FindAll<KalnMainView>()[0];
            var (own, enemy) = (view.GameViews.GetAllUnitViews().First(it => it.IsFriend), view.GameViews.GetAllUnitViews().First(it => !it.IsFriend));
            view.Runner.Apply(new AbilityDamageMessage { CasterId = own.Id, TargetId = enemy.Id, Damage = 5000, Hits = 1, DamageProfile = DamageProfileType.Physical });
            Pass(20);
            // Whoever has the menu open reads the news as well, and gives up nothing that is over.
            SceneObject.FindAll<KalnGameHud>()[0].ShowPauseMenu(animate: true);
            Pass(5);
            // The menu must really be open with its button to give up before the end is announced,
            // or the lines after it would prove nothing about an open menu.
            Assert.NotNull(Find(GiveUp));
            // The winner is given as a user id, so a lost match names the opponent, also where the
            // reason is that the match was aborted.
            network.OnGameEndedReceived!(new() { endReason = reason, winnerUserId = isWon ? match.Player1.userId : Opponent }, match.matchId);
            Pass(10);
            // Some ends bring news that has to be confirmed first. It is told under a name of its
            // own, and the result is read after it has been dismissed.
            if (Find(_refused) != null)
            {
                Tell($"{name}, news");
                Tap(_refused);
            }
            Pass(60);
            Tell(name, Compare());
            // The first two matches are one won and one lost in the ordinary way, which is enough
            // for the colours and signs of both results.
            if (number < 2) TellColours(name);
            if (number < 2) TapSigns<Screen>(name);
            // Leads back to the menus, where the next round opens its search.
            Leave(name);
        }
        Assert.True(_faults.Count == 0, string.Join('\n', _faults));
    }

    /// <summary>Some are only for whole peoples, and in others heroes are chosen in turn. Whoever gives up is told so, also while the line is down, or when it was dead before anybody knew.</summary>
    [Theory, InlineData("rivals", SyncPvpRuleSet.Boosts), InlineData("draft", SyncPvpRuleSet.Draft)]
    public void MatchesWithRulesOfTheirOwnAreAsTheirLinesSay(string liveEvent, SyncPvpRuleSet rules)
    {
        Open("LiveMatch", liveEvent);
        Assert.True(Menus.BattleMenus.TryOpenLiveMatches());
        var network = LiveMatchServices.Of(Globals.Get()).SynchronousNetwork;
        // Starts from what the menu already shows, so that the first note holds just what the
        // popup adds.
        List<string> known = [.. Diary.Read()];
        Menus.viewCommandExecutor.ShowSyncPvpBattlePreviewPopup("", false);
        Pass(10);
        var name = $"LiveMatch: {liveEvent}";
        Note("heroes");
        TapSigns<SyncPvpBattlePreviewPopup>($"{name}, heroes");
        // All of a people come together. Otherwise somebody has just sent all home.
        var amount = P.SyncPvpProgression.GetRequiredUnitAmount(rules);
        // If there are widgets for whole peoples, the first label of the last one is tapped and
        // chooses everybody at once. Otherwise as many hero cards of this popup are tapped as the
        // rules demand.
        Component[] cards = SceneObject.FindAll<SyncPvpFactionWidget>() is [.., var people] ? [people.GetInChildren<Localize>()[0]] : [.. SceneObject.FindAll<HeroWidget>().Where(it => it.GetInParents<SyncPvpBattlePreviewPopup>() != null).Take(amount)];
        foreach (var card in cards) EventRouter.TapAt(card.RectTransform.OnScreen().Center);
        Pass(3);
        Note("chosen");
        Tap("Start");
        Pass(5);
        Note("search");
        // The made-up match gets the amount of heroes that these rules ask for, and its rules are
        // then set over the defaults of CreateMatch before it is announced.
        var match = CreateMatch(liveEvent, P.UnitProgression.GetStrongestPlayerUnits(amount));
        (match.ruleset, match.isFactionWar) = (rules, P.SyncPvpProgression.IsFactionWar());
        Meet(match);
        network.OnStartGameReceived!(0, match.matchId);
        Pass(20);
        Note("battle");
        // What both say to each other, until one has heard enough.
        var portraits = SceneObject.FindAll<Button>().Where(it => it.SceneObject.Name == "Touch" && it.GetInParents<SyncPvpBattleHud>() != null).ToList();
        (string, Action) lineBreaks = ("line is down", () => ((SynchronousNetwork)network).HandleOnConnectionStatusChanged(ConnectionStatus.NotConnected));
        // The steps build on each other: choices are opened before something is said, the other
        // side is muted before its second message, and ending the turn and giving up take two taps
        // each. The spread puts the broken line before the pause for Draft, and after giving up
        // for the other rules, so both orders are covered by one list.
        foreach (var (what, act) in ((string, Action)[])
            [
                ("choices", () => Press(portraits[0])), ("said", () => Tap("Emote2")), ("heard", () => network.OnMessageReceived!("3", match.matchId)), ("muted", () => Press(portraits[1])),
                ("heard no more", () => network.OnMessageReceived!("1", match.matchId)), ("turn asks", () => Tap("EndTurnButton")), ("turn ends", () => Tap("EndTurnButton")), .. rules == SyncPvpRuleSet.Draft ? [lineBreaks] : ((string, Action)[])[],
                ("pause", () => PressKey(Key.Escape)), ("gives up", () => Tap(GiveUp)), ("has given up", () => Tap(GiveUp)), .. rules == SyncPvpRuleSet.Draft ? ((string, Action)[])[] : [lineBreaks],
            ])
        {
            act();
            // The two steps that can end the match get 20 frames, the others 5.
            Pass(what is "has given up" or "line is down" ? 20 : 5);
            Note(what, isFighting: true);
            // Saying something must also reach the replay as a message, with the index of the
            // button that was tapped.
            if (what == "said") Assert.Contains(SceneObject.FindAll<KalnMainView>()[0].Runner.ReplayRecorder!.GetReplay().Interactions, it => it.InteractionMessage is EmoteMessage { EmoteIndex: 2 });
        }
        Assert.True(_faults.Count == 0, string.Join('\n', _faults));

        void Note(string when, bool isFighting = false)
        {
            List<string> now = [.. Diary.Read()];
            // During the battle vanished lines count as well: a line "x" that was there before and
            // is gone now is told as "no x". So a step that merely closes something still leaves a
            // trace.
            if (_diary.FindFault($"{name}, {when}", [.. Diary.Except(now, known), .. isFighting ? Diary.Except(known, now).Select(it => $"no {it}") : []]) is { } fault) _faults.Add(fault);
            known = now;
        }

        void PressKey(Key key)
        {
            // The key goes down and up in separate frames, so that both changes are seen.
            foreach (var isDown in (bool[])[true, false])
            {
                Devices.Simulate(key, isDown);
                Pass(1);
            }
        }

        // Both portraits have the same object name, so Find could not tell them apart and they are
        // tapped by their place.
        static void Press(Button button) => EventRouter.TapAt(button.RectTransform.OnScreen().Center);
    }

    /// <summary>What the service was told counts as it was played. Otherwise nobody decides any more, but a server, which is asked later.</summary>
    [Theory, InlineData(true, false, "UI/BattleEndScreen_Victory"), InlineData(false, false, "UI/SyncPvp_StatusMessage_CalledOff"), InlineData(true, true, "UI/SyncPvp_StatusMessage_Undecided")]
    public void AMatchThatIsPlayedToItsEndDoesNotWaitForADeadLine(bool wasTold, bool isServer, string result)
    {
        Open("LiveMatch", "duels");
        var network = (SynchronousNetwork)LiveMatchServices.Of(Globals.Get()).SynchronousNetwork;
        network.RemembersEnds = isServer;
        // Read before the match is entered, because the last assertion expects that one token has
        // been spent on it.
        var tokens = P.SyncPvpProgression.GetStaminaProgression()!.GetCurrentAmount();
        FindRankedMatch();
        // The computer would join.
        network.CancelGame();
        // The order of these two is what the cases differ in: the line breaks either before the
        // result is captured, so that the service hears nothing of it, or a few frames after it
        // was told.
        if (!wasTold) BreakLine();
        Assert.True(SceneObject.FindAll<KalnMainView>()[0].Initialization.StartingGameMode!.TryCaptureNormalFinish(BattleEndReason.PlayerWon));
        Pass(5);
        if (wasTold) BreakLine();
        Wait(30);
        // After 30 seconds nothing may have been decided yet. The result has to appear within the
        // 10 seconds and 40 frames that follow.
        Assert.DoesNotContain(result, Said());
        Wait(10);
        Pass(40);
        Assert.Contains(result, Said());
        // Neither won nor lost nor given back.
        if (isServer) Assert.Equal((1, 0, tokens - 1), (P.SyncPvpProgression.GetUndecidedMatches().Count, P.SyncPvpProgression.TryGetActiveLiveEvent(out _, out var module, out _) ? module!.nrPlayedGames : -1, P.SyncPvpProgression.GetStaminaProgression()!.GetCurrentAmount()));

        void Wait(int seconds)
        {
            // The clock stands still by itself, so each second is added by hand and followed by
            // one frame in which the game can react to it.
            for (var i = 0; i < seconds; i++)
            {
                _clock.Passed += TimeSpan.FromSeconds(1);
                Pass(1);
            }
        }

        void BreakLine() => network.HandleOnConnectionStatusChanged(ConnectionStatus.NotConnected);
        // Compares the keys of the visible labels and not their text, so the language plays no
        // part.
        static IEnumerable<string?> Said() => SceneObject.FindAll<Localize>().Where(it => it.ActiveAndEnabled).Select(it => it.Term);
    }

    /// <summary>A server decides the match later, and by then they have learned something.</summary>
    [Fact]
    public void HeroesLearnFromAMatchInWhichPowerFailed()
    {
        // The player is saved in a folder of its own, from which a second one is loaded below.
        var folder = System.IO.Directory.CreateTempSubdirectory("kaln-match").FullName;
        try
        {
            Open("LiveMatch", "duels", folder);
            ((SynchronousNetwork)LiveMatchServices.Of(Globals.Get()).SynchronousNetwork).RemembersEnds = true;
            // Heroes without a next level are left out, as the test needs some who can still gain
            // experience.
            FindRankedMatch([.. P.UnitProgression.GetUnlockedUnits().Where(it => it.GetXp().HasNextLevel).Take(SyncPvpProgression.AMOUNT_OF_UNITS_TO_BRING).Select(it => it.Id)]);
            var view = SceneObject.FindAll<KalnMainView>()[0];
            var hero = view.GameViews.GetAllUnitViews().First(it => it.IsFriend);
            Strike(view, hero, view.GameViews.GetAllUnitViews().First(it => !it.IsFriend));
            view.Runner.Apply(new EndTurnMessage());
            Pass(40);
            // Saves while the match is still going on, just as if the game ended here without any
            // farewell.
            _player.Keep();

            // The player is replaced by one loaded from the folder. P reads _player anew at each
            // use, so from here on it means the loaded one, as units does.
            var units = (_player = new(_content, folder)).Progression.UnitProgression;
            var match = Assert.Single(P.SyncPvpProgression.GetUndecidedMatches());
            // The hero with the largest share in the match is compared, since for that one a
            // change is the surest to show.
            var before = units.GetXpForUnit(match.xp.MaxBy(it => it.Value).Key);
            P.SyncPvpProgression.Decide(match, hasWon: false, GameEndedReason.Disconnect);
            Assert.NotEqual(before, units.GetXpForUnit(match.xp.MaxBy(it => it.Value).Key));
        }
        finally
        {
            System.IO.Directory.Delete(folder, true);
        }
    }

    /// <summary>Nothing would close the news, which leads out of the battle.</summary>
    [Fact]
    public void WhoeverHasLeftAMatchIsNotToldThatItCouldNotBegin()
    {
        Open("LiveMatch", "duels");
        var server = new MadeUpServer { Mood = ServerMood.IsSilent, Events = ["START_SYNC_PVP_LOCATION"] };
        // The sender belongs to the player that Open has made, so it can be redirected only now,
        // but it must happen before the start of the match is reported.
        _player.Services.webSender.Line = server.Stand;
        var match = FindRankedMatch();
        LiveMatchServices.Of(Globals.Get()).SynchronousNetwork.OnGameEndedReceived!(new() { endReason = GameEndedReason.Surrender, winnerUserId = Opponent }, match.matchId);
        Pass(20);
        Leave();
        // The server was silent until now, so the report of the start is still waiting. Its
        // refusal thus arrives when the battle has already been left.
        server.Mood = ServerMood.Refuses;
        for (var i = 0; i < 5; i++)
        {
            // Without this reset the next attempt would wait for its timer, which these few frames
            // do not outlast.
            _player.Services.clientApi.ResetGameEventRetryTimer();
            _player.Services.Settle();
            Pass(5);
        }
        // The empty queue shows that the report has been dealt with. Otherwise the missing message
        // below could just mean that no refusal had come yet.
        Assert.Equal((false, 0), (RunningBattle.IsActive, _player.Services.clientApi.GetGameEventQueueSize()));
        Assert.DoesNotContain(SceneObject.FindAll<Localize>(), it => it.ActiveAndEnabled && it.Term == Pieces.TermOf(KalnLocalization.SyncPvp.SyncPvp_Error_FailedToStartGame));
    }

    /// <summary>Until it has begun.</summary>
    private SyncMatchDefinition FindRankedMatch(List<string>? heroes = null)
    {
        Assert.True(Menus.BattleMenus.TryOpenLiveMatches());
        // Callers may name their heroes; without a list the strongest are taken. The returned
        // match carries the id that later events must repeat.
        heroes ??= P.UnitProgression.GetStrongestPlayerUnits(SyncPvpProgression.AMOUNT_OF_UNITS_TO_BRING);
        Menus.viewCommandExecutor.ShowFindSyncPvpEventMatchPopup(heroes.ConvertAll(P.UnitProgression.GetUnit), null, "", false, SyncPvpMatchType.Ranked, UnitRarity.Rare, false, false);
        Pass(5);
        var match = CreateMatch("match", heroes);
        Meet(match);
        LiveMatchServices.Of(Globals.Get()).SynchronousNetwork.OnStartGameReceived!(0, match.matchId);
        Pass(10);
        return match;
    }

    /// <summary>Until the board can be seen.</summary>
    private void Meet(SyncMatchDefinition match)
    {
        LiveMatchServices.Of(Globals.Get()).SynchronousNetwork.OnCreateGameReceived!(match);
        Pass(1);
        // The opening sequence shows that the match has been taken up, and the 40 frames after it
        // let the board come into view.
        Await(() => SceneObject.FindAll<SyncPvpOpeningSequence>().Any(it => it.ActiveAndEnabled));
        Pass(40);
    }

    private SyncMatchDefinition CreateMatch(string id, List<string> heroes)
    {
        var units = P.UnitProgression;
        // The other side gets as many units as the player brings, in ordinal order of their ids
        // and without machines, so the line-up is the same in each run.
        var others = _content.Config.units.lineup.Keys.Where(it => !units.IsMachineOfWar(it)).Order(StringComparer.Ordinal).Take(heroes.Count);
        // Seed, board and side are fixed, so that the diary can repeat word for word. The player
        // of this device comes first and is player 1.
        return new()
        {
            matchId = id, mapId = _content.Config.battles.syncPvpBoards![0].BoardId!, seed = 1, youArePlayer1 = true, turnSeconds = 60, timeBankSeconds = 120, rarityCap = UnitRarity.Rare,
            ruleset = SyncPvpRuleSet.Territories, players = [Create(LiveMatchServices.Of(Globals.Get()).UserId, "Me", heroes), Create(Opponent, "Una", others)],
        };

        SyncPlayerDefinition Create(string userId, string name, IEnumerable<string> of) =>
            new() { userId = userId, name = name, ammo = 2, unitDetails = new() { units = [.. of.Select(it => new UnitDto(new HotseatUnitModel(it, units, UnitRarity.Rare)))] } };
    }
}
