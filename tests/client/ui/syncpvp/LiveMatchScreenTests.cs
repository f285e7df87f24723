/*
 * Checks the screens before, during and after a live match without any server. Create builds a
 * screen with the shared menus, and Answers or Events supply the services it talks to. Events also
 * keeps the callbacks that a screen hangs on a service, so a test can call them as the other
 * device or the server would, and counts what was asked. Time passes by Wait, which steps the
 * world frame by frame, so sequences and cooldowns run in the same steps each time. Smaller tests
 * cover news texts, the line-up button, the list of heroes and the redemption buttons.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class LiveMatchScreenTests : IDisposable
{
    private const float Frame = 1 / 30f;
    private static readonly AvatarData _avatar = AvatarData.CreateDefault();

    private readonly World _world = new(new(1080, 1920));
    /// <summary>
    /// Shared by all screens of one test. The tooltip and flyout managers are mere answers, so
    /// these tests read labels and states instead of flyouts.
    /// </summary>
    private readonly MenuSystems _menus = new() { WidgetPool = new WidgetPool(), TooltipManager = Answers.Create<ITooltipManager>(), FlyoutManager = Answers.Create<IFlyoutManager>() };

    public void Dispose() => _world.Dispose();

    /// <summary>Keeps its events and counts its calls.</summary>
    private static (T Service, Dictionary<string, int> Calls) Events<T>(Func<string, object?[], object?>? answer = null) where T : class
    {
        // Values are kept under the property's name without its prefix: set_OnTurnStart stores
        // under OnTurnStart, where get_OnTurnStart finds it. This is how a test gets hold of a
        // handler that the screen has assigned.
        Dictionary<string, object?> kept = [];
        Dictionary<string, int> calls = [];
        return (Answers.Create<T>((question, arguments) =>
        {
            // Getters and setters are counted too, under their prefixed names. A method that was
            // never called has no entry at all, so indexing it throws while GetValueOrDefault
            // gives 0.
            calls[question] = calls.GetValueOrDefault(question) + 1;
            if (question.StartsWith("set_", StringComparison.Ordinal)) kept[question[4..]] = arguments[0];
            // A kept value wins over the given answer, even when it is null. A handler that was
            // taken away is therefore read as null and is not answered anew.
            return question.StartsWith("get_", StringComparison.Ordinal) && kept.TryGetValue(question[4..], out var value) ? value : answer?.Invoke(question, arguments);
        }), calls);
    }

    private T Create<T>() where T : Screen
    {
        // The object needs its RectTransform from the start, and Init hands over the menus before
        // a test shows anything.
        var screen = new SceneObject(typeof(T).Name, typeof(RectTransform)).Add<T>();
        screen.Init(_menus);
        return screen;
    }

    private void Wait(float seconds)
    {
        // Steps whole frames until the time is reached, so a wait is rounded up. Wait(Frame) is
        // exactly one step, and zero is none.
        for (var time = 0f; time < seconds; time += Frame) _world.Step(Frame);
    }

    /// <summary>Whoever was not there any more reads why he has lost or won.</summary>
    [Theory]
    [InlineData(false, GameEndedReason.Disconnect, ": you were gone for too long, so you have lost."), InlineData(false, GameEndedReason.Disconnect, ": the game was closed in the middle of it, so you have lost.", SyncPvpMatchType.Ranked, true)]
    [InlineData(true, GameEndedReason.Disconnect, ": your opponent was gone for too long, so you have won.")]
    [InlineData(false, GameEndedReason.Surrender, ": you have given up, so you have lost."), InlineData(true, GameEndedReason.Surrender, ": your opponent has given up, so you have won.")]
    [InlineData(false, GameEndedReason.Default, ": you have lost."), InlineData(true, GameEndedReason.Default, ": you have won.")]
    [InlineData(false, GameEndedReason.Aborted, "and what it cost you is back."), InlineData(false, GameEndedReason.Aborted, "Nobody has lost.", SyncPvpMatchType.Unranked)]
    public void LateNewsOfAMatchTellsTheReason(bool hasWon, GameEndedReason reason, string end, SyncPvpMatchType type = SyncPvpMatchType.Ranked, bool wasClosed = false)
    {
        // Loads the texts of the real content, from the folder that holds "game", because the
        // expected ends are the words players read and not terms.
        Terms.Start(ContentTexts.Read(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!));
        // The term that GetNews chooses must exist in the content. Whether the match was closed
        // changes the words of a lost disconnect, and the type changes those of an aborted match.
        Assert.True(Terms.TryGet(UndecidedMatches.GetNews(new() { matchType = type, wasClosed = wasClosed }, hasWon, reason), out var news));
        // Compares just the end, since the beginning of the sentence is not what these rows are
        // about.
        Assert.EndsWith(end, news);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ThePlayersLeaveTheBoardOnceBothDevicesAreReady(bool startCountsFirst)
    {
        var screen = Create<SyncPvpOpeningSequence>();
        var (network, calls) = Events<ISynchronousNetwork>();
        var isOver = false;
        // The command stands between screen and network: it tells the network when this device is
        // ready and calls the last delegate once the match starts.
        ShowSyncPvpOpeningSequenceCommand command = new(new TestMenu<SyncPvpOpeningSequence>(screen), network);
        command.Execute("Me", _avatar, "Other", _avatar, iAmStarting: false, SyncPvpMatchType.Unranked, SyncPvpRuleSet.Boosts, UnitRarity.Rare, () => isOver = true, false, false);
        // With iAmStarting false it is the other player who stands at the bottom and has the coin.
        Assert.Equal(PlayerText.Of("Other"), screen.BottomPlayer.NameText.Text);
        Assert.True(screen.BottomPlayer.Coin.ActiveSelf);
        // Readiness needs two things in either order: the sequence has played, and
        // GameStartCompleted was called. One row calls it before the sequence has run, the other
        // after.
        if (startCountsFirst) command.GameStartCompleted();
        // Right after Execute nothing may be reported, even if the start is completed already,
        // because the sequence has not been seen yet.
        Assert.DoesNotContain(nameof(ISynchronousNetwork.PlayerReady), calls.Keys);
        Wait(5);
        if (!startCountsFirst)
        {
            // Five seconds are enough for the sequence, so what is still missing here is the
            // completed start.
            Assert.DoesNotContain(nameof(ISynchronousNetwork.PlayerReady), calls.Keys);
            command.GameStartCompleted();
        }
        // Exactly one report, whichever of the two conditions came last.
        Assert.Equal(1, calls[nameof(ISynchronousNetwork.PlayerReady)]);
        // Being ready is not the beginning. The delegate runs when the network announces the
        // start, as both devices have to be ready.
        Assert.False(isOver);
        network.OnStartGameReceived!(0, "match");
        Assert.True(isOver);
        // The screen gets a moment to leave before it must be inactive.
        Wait(1);
        Assert.False(screen.SceneObject.ActiveSelf);
    }

    /// <summary>Practice brings no stars, and without any nobody is in the ranking. Where no answer comes, nothing turns for ever.</summary>
    [Theory, InlineData(0, "UI/LiveEventLeaderboard_YourPosition_Unranked"), InlineData(12, "UI/BattleEndScreen_Pvp_NewPosition"), InlineData(null, "UI/SyncPvp_BES_Later")]
    public void WhoeverHasNoStarsHasNoPlace(int? stars, string expected)
    {
        var widget = SyncPvpEventBattleEndScreen_LeaderboardChangeWidget.Create(Pieces.Stack(new SceneObject("Place", typeof(RectTransform))), 900);
        widget.Init(default, _menus.WidgetPool, _menus.TooltipManager);
        // The place is 49 in all answers, so it cannot be what decides: with 0 stars the player is
        // still unranked, with 12 the place is shown. Scores before and after are equal, which is
        // why the change reads as none.
        FinishSyncPvpEventLocationLeaderboardUpdateResponseDto answer = new() { previousPosition = 49, currentPosition = 49, previousScore = stars ?? 0, currentScore = stars ?? 0 };
        // A cancelled task plays the part of an answer that never comes. FromCanceled demands a
        // token that is cancelled already, hence the true.
        widget.Show(isEventStillRunning: true, stars == null ? Task.FromCanceled<FinishSyncPvpEventLocationLeaderboardUpdateResponseDto>(new(true)) : Task.FromResult(answer), SyncPvpMatchType.Unranked, didWin: true);
        // LaterText replaces the place when there was no answer, so whichever of the two is
        // visible is compared.
        Assert.Equal(expected, (widget.LaterText.SceneObject.ActiveInHierarchy ? widget.LaterText : widget.NewPositionText).Term);
        // Holds for all three rows: the loading view must also end when the task was cancelled.
        Assert.False(widget.LoadingViewManager.IsLoading);
        if (stars != null) Assert.Equal(("UI/SyncPvp_BES_Points_None", true), (widget.RatingChangeText.Term, widget.Arrow.ActiveSelf));
    }

    /// <summary>The other one may be gone before the match has begun, also after this device was ready.</summary>
    [Theory, InlineData(1), InlineData(5)]
    public void NothingLiesOverTheResultOfAMatchThatNeverBegan(float seconds)
    {
        var screen = Create<SyncPvpOpeningSequence>();
        var (network, calls) = Events<ISynchronousNetwork>();
        ShowSyncPvpOpeningSequenceCommand command = new(new TestMenu<SyncPvpOpeningSequence>(screen), network);
        // The delegate that begins the match fails the test, so any path that still reaches it
        // after the cancel is noticed.
        command.Execute("Me", _avatar, "Other", _avatar, iAmStarting: true, SyncPvpMatchType.Unranked, SyncPvpRuleSet.Boosts, UnitRarity.Rare, () => Assert.Fail("It did not begin."), false, false);
        command.GameStartCompleted();
        Wait(seconds);
        // The short wait ends before the sequence has played and the long one after it. The count
        // is remembered instead of fixed, as readiness may or may not have been told by then.
        var told = calls.GetValueOrDefault(nameof(ISynchronousNetwork.PlayerReady));
        command.Cancel();
        Assert.False(screen.SceneObject.ActiveSelf);
        // Messages may still arrive after the cancel. The handler may be gone, so it is called
        // only if there is one.
        network.OnStartGameReceived?.Invoke(0, "match");
        command.GameStartCompleted();
        Wait(5);
        // Neither the late messages nor the rest of the sequence may report readiness again.
        Assert.Equal(told, calls.GetValueOrDefault(nameof(ISynchronousNetwork.PlayerReady)));
    }

    [Fact]
    public void TheDisplayFollowsTurnsCallsAndPoints()
    {
        var hud = Create<SyncPvpBattleHud>();
        hud.Init(SoundPlayer.GetOrCreate());
        // The runner keeps the handlers that Setup and Show hang on it. The test calls them below
        // in place of a running battle.
        var (runner, calls) = Events<ISynchronousRunner>();
        hud.Setup(runner, Answers.Create<IStateMachineActions>());
        hud.Show("Me", _avatar, "Other", _avatar, 60_000, 60_000, SyncPvpRuleSet.Boosts, "12345678-9", null, null);
        // The match id is cut at the hyphen, from 12345678-9 to 12345678, and without a config the
        // technical line stays empty.
        Assert.Equal(("12345678", ""), (hud.MatchTokenText.Text, hud.ConfigIdBattleHashText.Text));
        hud.Show("Me", _avatar, "Other", _avatar, 60_000, 60_000, SyncPvpRuleSet.Boosts, "12345678-9", "abc", null);
        // With a config the line appears, and a battle hash that is null leaves its place blank.
        Assert.Equal("MatchId: 12345678 | Config: abc | BattleHash: ", hud.ConfigIdBattleHashText.Text);

        var now = TimeManager.Steady.UtcNow;
        // The turn began 70 seconds ago and lasts 60, so 10 seconds have come out of the bank of
        // 60: 0:50 is left.
        runner.OnTurnStart!(new(true, 60_000, 60_000, 60_000, now.AddSeconds(-70)));
        Assert.Equal("0:50", hud.FriendlyPlayer.ProgressBarBankText.Text);
        Wait(0.1f);
        // The border flashes while the player lives off the bank, and it must stop when the turn
        // passes to the enemy.
        Assert.True(hud.FlashingBorderAnimation.SceneObject.ActiveSelf);
        runner.OnTurnStart!(new(false, 60_000, 60_000, 60_000, now));
        // The friendly clock is full again as soon as the enemy's turn begins: 60,000
        // milliseconds, written as 1:00.
        Assert.Equal((60_000f, "1:00"), (hud.FriendlyPlayer.ProgressBarTurn.CurrentProgress, hud.FriendlyPlayer.ProgressBarTurnText.Text));
        Assert.False(hud.FlashingBorderAnimation.SceneObject.ActiveSelf);
        // While the enemy's last blows are still seen, the clocks stay on that side.
        hud.FollowTurn(isMe: false);
        // The runner announces the player's turn, but the display was told to follow the enemy and
        // stays there until FollowTurn moves it on.
        runner.OnTurnStart!(new(true, 60_000, 60_000, 60_000, now));
        Assert.True(hud.EnemyPlayer.YourTurnIndicator.ActiveSelf);
        hud.FollowTurn(isMe: true);
        Assert.Equal((true, false), (hud.FriendlyPlayer.YourTurnIndicator.ActiveSelf, hud.EnemyPlayer.YourTurnIndicator.ActiveSelf));
        // Whoever ends his turn in its last seconds hears no clock through the other's.
        runner.OnTurnStart!(new(true, 60_000, 60_000, 60_000, now.AddSeconds(-55)));
        // The turn began 55 seconds ago, so 5 of its 60 are left and the warning sound has to
        // play.
        Wait(0.1f);
        Assert.NotNull(hud.FriendlyPlayer.TurnTimeRunningOutSound.Playing);
        runner.OnTurnStart!(new(false, 60_000, 60_000, 60_000, now));
        hud.FollowTurn(isMe: false);
        // The sound belongs to the turn that has ended, so it must be silent once the display has
        // moved to the enemy's side.
        Assert.Null(hud.FriendlyPlayer.TurnTimeRunningOutSound.Playing);
        runner.OnTurnStart!(new(true, 60_000, 60_000, 60_000, now));
        hud.FollowTurn(isMe: true);
        // The battle is rounds ahead: no clock runs on through the turns of the other side.
        foreach (var isMe in (bool[])[false, true, false, true, false]) runner.OnTurnStart!(new(isMe, 60_000, 60_000, 60_000, now));
        // Five turns were announced at once above. Each FollowTurn must show its own side, in the
        // order of the announcements, and not jump to the newest turn.
        foreach (var isMe in (bool[])[false, true, false, true, false])
        {
            hud.FollowTurn(isMe);
            Assert.Equal(!isMe, hud.EnemyPlayer.YourTurnIndicator.ActiveSelf);
        }

        // The first tap on the own portrait opens the choice, and tapping a bubble sends it as one
        // message.
        hud.HandleOnFriendlyPortraitTapped();
        hud.HandleOnSpeechBubbleTapped(2);
        Assert.Equal(1, calls[nameof(ISynchronousRunner.SendEmoteMessage)]);
        // Right after a message the choice does not open again, which keeps a player from sending
        // one after the other.
        hud.HandleOnFriendlyPortraitTapped();
        Assert.False(hud.OwnSpeechBubblesContainer.ActiveSelf);
        // After 4 seconds the bubble has gone but the button is still held back. It returns within
        // the next 1.5 seconds, so the pause outlasts the bubble.
        Wait(4);
        Assert.False(hud.OwnSpeechBubbleContainer.ActiveSelf);
        Assert.False(hud.OwnSpeechBubblesButton.ActiveSelf);
        Wait(1.5f);
        Assert.True(hud.OwnSpeechBubblesButton.ActiveSelf);
        // The back key closes the choice before it reaches the battle.
        hud.HandleOnFriendlyPortraitTapped();
        // The choice must be open here, or the back key below would have nothing to close and the
        // test would prove nothing.
        Assert.True(hud.OwnSpeechBubblesContainer.ActiveSelf);
        ((BackButtonManager)_menus.BackButtonManager).HandleOnBackButtonDown();
        Assert.False(hud.OwnSpeechBubblesContainer.ActiveSelf);

        // A tap on the enemy's portrait mutes the enemy, and the second tap below lifts this
        // again.
        hud.HandleOnEnemyPortraitTapped();
        runner.OnEnemyEmoteReceived!(1);
        Assert.False(hud.EnemySpeechBubbleContainer.ActiveSelf);
        hud.HandleOnEnemyPortraitTapped();
        // 99 is no known message. It must show nothing and not throw, as the number comes from the
        // other device; 1 is shown right after, so the mute is really off.
        runner.OnEnemyEmoteReceived!(99);
        Assert.False(hud.EnemySpeechBubbleContainer.ActiveSelf);
        runner.OnEnemyEmoteReceived!(1);
        Assert.True(hud.EnemySpeechBubbleContainer.ActiveSelf);

        hud.UpdateFriendlyVictoryPoints(5, 5);
        // At 5 and 5 the last point takes the final sprite for an even score.
        Assert.Same(hud.FriendlyPlayer.FinalVictoryPointSpriteEven, hud.FriendlyPlayer.VictoryPointWidgets[^1].VictoryPointImage.Sprite);
        hud.Hide();
        // Hide must take its handler off the runner, or turns would go on reaching a display that
        // is no longer shown.
        Assert.Null(runner.OnTurnStart);
    }

    [Fact]
    public void WhatBelongsToACanvasGoesAndComesWithIt()
    {
        var canvas = new SceneObject("Canvas", typeof(Canvas)).Get<Canvas>()!;
        // The light is not placed under the canvas, so nothing but the component can switch it
        // along.
        SceneObject place = new("Place", typeof(RectTransform)), light = new("Light");
        place.Transform.SetParent(canvas.Transform, false);
        place.Add<ToggleOnCanvasVisibility>().objectsToToggle.Add(light);
        // Off comes first because the light starts active. Both directions are tested that way,
        // each within one frame.
        foreach (var isOn in (bool[])[false, true])
        {
            canvas.Enabled = isOn;
            Wait(Frame);
            Assert.Equal(isOn, light.ActiveSelf);
        }
    }

    /// <summary>What a line-up lacks stands on the button that begins the match.</summary>
    [Theory]
    [InlineData("a", "HEROES NEEDED: 2"), InlineData("a b", "2 OF 2, NO MACHINE"), InlineData("a b machine", "FIND AN OPPONENT"), InlineData("a b", "2 OF 2, NO MACHINE", "a b")]
    public void TheButtonTellsWhoIsMissing(string lineup, string words, string owned = "a b machine")
    {
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        var popup = Create<SyncPvpBattlePreviewPopup>();
        popup.Init(Answers.Create<ISyncPvpProgression>());
        // What the player owns is given apart from the line-up. In the last row no machine is
        // owned, and the button still names the missing machine.
        List<SyncPvpBattlePreviewPopup.SyncPvpUnit> units = [.. owned.Split(' ').Select(id => new SyncPvpBattlePreviewPopup.SyncPvpUnit(Unit(id), 0.5f))];
        // Two heroes are needed. One hero alone gives the call for heroes, both give the hint
        // about the machine, and with the machine as a third the button offers to find an
        // opponent.
        popup.Show(
            new(_ => units), lineup.Split(' '), 2, 5, 60, 60, (_, _, _) => default, null, SyncPvpMatchType.Unranked, SyncPvpRuleSet.Boosts, UnitRarity.Rare, UnitRarity.Epic, supportsMachinesOfWar: true,
            isFactionWar: false);
        // Takes the first label inside the button, even an inactive one, and reads the finished
        // words instead of a term.
        Assert.Equal(words, popup.StartButton.GetInChildren<TextLabel>(inactive: true)[0].Text);
    }

    /// <summary>They come a few in each frame, and another popup may take the place of this one meanwhile.</summary>
    [Fact]
    public void AllHeroesAreListedAfterAnInterruption()
    {
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        var popup = Create<SyncPvpBattlePreviewPopup>();
        popup.Init(Answers.Create<ISyncPvpProgression>());
        // Thirty heroes are more than one frame lists, so the interruption falls into the middle
        // of the work.
        List<SyncPvpBattlePreviewPopup.SyncPvpUnit> units = [.. Enumerable.Range(0, 30).Select(i => new SyncPvpBattlePreviewPopup.SyncPvpUnit(Unit($"hero{i}"), 0.5f))];
        popup.Show(
            new(_ => units), [], 2, 5, 60, 60, (_, _, _) => default, null, SyncPvpMatchType.Unranked, SyncPvpRuleSet.Boosts, UnitRarity.Rare, UnitRarity.Epic, supportsMachinesOfWar: true,
            isFactionWar: false);
        // Hides the popup before any frame has run, lets a second pass, then shows it again
        // without another call to Show. The list has to go on by itself.
        foreach (var isSeen in (bool[])[false, true])
        {
            popup.SceneObject.SetActive(isSeen);
            Wait(1);
        }
        // An equal count rules out both heroes that were lost and heroes that were listed twice.
        Assert.Equal(units.Count, popup.HeroContainer.GetInChildren<HeroWidget>().Length);
    }

    /// <summary>
    /// A unit that knows just what the popup asks for. Properties are asked by their accessor name,
    /// such as get_Id, and methods by their plain name. The id "machine" alone makes a machine of
    /// war, and other questions get null.
    /// </summary>
    private static IUnitModel Unit(string id) => Answers.Create<IUnitModel>((question, _) => question switch
    {
        "get_" + nameof(IUnitModel.Id) or "get_" + nameof(IUnitModel.VisualId) => id, "get_" + nameof(IUnitModel.UnitId) => new UnitConfigId(id, 1, false),
        nameof(IUnitModel.GetXp) => new UnitXp { MaxXpForLevel = 1 }, nameof(IUnitModel.GetProperties) => new UnitProperties(), nameof(IUnitModel.IsMachineOfWar) => id == "machine", _ => null,
    });

    /// <summary>
    /// The rows run from the strongest obstacle to none: too few units, nothing left to refill
    /// with, offline, no machine, all fine. The first two are offline as well but name the earlier
    /// obstacle, which fixes the order of the checks.
    /// </summary>
    [Theory]
    [InlineData(3, false, false, false, SyncPvpRedemptionAdButton.State.MinUnitsToBringNotReached, SyncPvpRedemptionGemsButton.State.MinUnitsToBringNotReached)]
    [InlineData(5, false, false, false, SyncPvpRedemptionAdButton.State.ExhaustedGlobalAdPool, SyncPvpRedemptionGemsButton.State.ExhaustedRedemptionGemRefillPool)]
    [InlineData(5, true, true, false, SyncPvpRedemptionAdButton.State.Offline, SyncPvpRedemptionGemsButton.State.Offline)]
    [InlineData(5, true, true, true, SyncPvpRedemptionAdButton.State.OkWithoutMachineOfWar, SyncPvpRedemptionGemsButton.State.OkWithoutMachineOfWar)]
    [InlineData(6, true, true, true, SyncPvpRedemptionAdButton.State.Ok, SyncPvpRedemptionGemsButton.State.Ok)]
    public void RedemptionButtonsTellWhatMattersMost(
        int units, bool hasMeans, bool mayRefill, bool isOnline, SyncPvpRedemptionAdButton.State adState, SyncPvpRedemptionGemsButton.State gemsState)
    {
        TimeSource time = new();
        TimeScheduler scheduler = new(time);
        // The answer below reads this variable each time it is asked, so changing it later changes
        // what the progression says.
        var price = 50;
        var progression = Answers.Create<ISyncPvpProgression>((question, _) => question switch
        {
            nameof(ISyncPvpProgression.TryGetActiveLiveEvent) => true,
            nameof(ISyncPvpProgression.IsAllowedToWatchAdToRefillRedemptionToken) or nameof(ISyncPvpProgression.IsAllowedToUseGemsToRefillRedemptionToken) => mayRefill,
            nameof(ISyncPvpProgression.GetRedemptionGemCost) => price, _ => null,
        });
        // Gives the same answer to whatever question is asked of the connection.
        var online = Answers.Create<IConnectionService>((_, _) => isOnline);
        var tokens = Answers.Create<IAdsTokenProgression>((question, _) => question == nameof(IAdsTokenProgression.CanSpendDefaultAmount) ? hasMeans : null);
        var started = 0;
        var canvas = new SceneObject("Canvas", typeof(Canvas));
        var ad = Place<SyncPvpRedemptionAdButton>();
        ad.Init(time, scheduler, progression,
            Answers.Create<IAdsProgression>((question, _) => question == nameof(IAdsProgression.GetAdsTokenProgression) ? tokens : question == nameof(IAdsProgression.IsAdAvailable) ? true : null), online,
            _menus.FlyoutManager);
        // Both buttons share the counter, so the sum at the end tells how many of them really
        // started something.
        ad.Show(5, units, () => started++, supportsMachinesOfWar: true, hasMachineOfWarSelected: false);
        var gems = Place<SyncPvpRedemptionGemsButton>();
        gems.Init(time, scheduler, progression, online, _menus.FlyoutManager, Answers.Create<IResourceProgression>((question, _) => question == nameof(IResourceProgression.HasResourceAmount) ? hasMeans : null),
            TestDouble.New<TestViewCommandExecutor>().Object);
        gems.Show(5, units, () => started++, supportsMachinesOfWar: true, hasMachineOfWarSelected: false);
        Assert.Equal((adState, gemsState), (ad.CurrentState, gems.CurrentState));
        Assert.Equal("50", gems.GemsCostText.Text);
        if (gemsState == SyncPvpRedemptionGemsButton.State.OkWithoutMachineOfWar) Assert.Equal("UI/StartBattleButton_MoW_MaxUnitsNotReached", gems.UnitsToBringText.Term);
        // Each half day begins with the cheapest.
        price = 20;
        // The button must notice the new price through the scheduler, without being shown again.
        scheduler.Update();
        Assert.Equal("20", gems.GemsCostText.Text);
        ad.HandleOnButtonTapped();
        gems.HandleOnButtonTapped();
        // The rows that are online are the two Ok states, so a missing machine does not keep a tap
        // from starting. In the other rows neither button may act.
        Assert.Equal(isOnline ? 2 : 0, started);
        // In a faction war nobody is chosen one by one.
        gems.Show(5, 0, null, supportsMachinesOfWar: false, hasMachineOfWarSelected: false, isFactionWar: true);
        // With no heroes to count, the hint asks for a faction instead of units.
        Assert.Equal("UI/SyncPvP_SelectFaction_NoFactionSelected", gems.UnitsToBringText.Term);

        // The parent is set before the component is added, so the button is within the canvas from
        // its first moment.
        T Place<T>() where T : Component
        {
            SceneObject place = new("Place", typeof(RectTransform));
            place.Transform.SetParent(canvas.Transform, false);
            return place.Add<T>();
        }
    }
}
