/*
 * Runs the display of a live match from the events of an ISynchronousRunner. Init passes the
 * shared services to the player cards, Setup attaches the handlers to the match's runner, Show
 * fills in names, times and rules, and HideInternal detaches the handlers. Turns arrive through
 * HandleOnTurnStart but may wait in _nextOwnTurn or _nextEnemyTurn until FollowTurn reports that
 * the view has reached them. OnFrame polls what has no event here: the absence of a player and the
 * last seconds of the own turn. The emotes share a few flags that guard against taps in the same
 * frame and against sending too often.
 */
using System.Collections;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The display of a live match: both players with their time and points, their emotes and the state of the connection.</summary>
public sealed partial class SyncPvpBattleHud : GameModeScreen, IBackButtonControlled
{
    private const int MatchTokenLength = 8;
    /// <summary>
    /// In seconds of real time. The cooldown is longer than the display time, so the player's own
    /// bubble is gone 2 seconds before the next emote can be chosen.
    /// </summary>
    private const float OwnChatCooldown = 5, OwnChatDisplayTime = 3, EnemyChatDisplayTime = 3;

    internal SceneObject DebugInfoContainer = null!, ConnectivityContainer = null!, OwnSpeechBubblesContainer = null!, OwnSpeechBubblesButton = null!, OwnSpeechBubbleContainer = null!, EnemySpeechBubbleContainer = null!,
        EnemySpeechBubbleEnabled = null!, EnemySpeechBubbleDisabled = null!, DeveloperButtons = null!;
    internal TextLabel MatchTokenText = null!, ConfigIdBattleHashText = null!;
    internal Localize OwnSpeechBubbleText = null!, EnemySpeechBubbleText = null!, ConnectivityText = null!;
    /// <summary>
    /// Build replaces this empty list at its end.
    /// </summary>
    internal List<SceneObject> ThingsToDisableWhenOnlyOwnTimeShouldBeShown = [];
    internal SyncPvpBattleHudPlayerContainer FriendlyPlayer = null!, EnemyPlayer = null!;
    internal ClipPlayer FlashingBorderAnimation = null!;
    /// <summary>
    /// The border starts to blink when less than this remains of the own turn.
    /// </summary>
    internal float AmountOfSecondsToFlashTheBorders = 10;
    internal SoundEvent EmoteSentOrReceivedSound = new() { wwiseEvent = "syncPvpEmoteMessage" };
    private ISynchronousRunner? _synchronousRunner;
    private IStateMachineActions? _stateMachineActions;
    private SoundPlayer? _soundPlayer;
    private SyncPvpRuleSet _ruleSet;
    /// <summary>
    /// The first is the latest turn that the runner has started. The other two hold turns whose
    /// clocks haven't been started yet, one for each side, and are emptied when ShowNextTurn uses
    /// them.
    /// </summary>
    private TurnTimerModel? _turnTimerModel, _nextOwnTurn, _nextEnemyTurn;
    /// <summary>
    /// The side whose turn the view has reached, or null until the first FollowTurn of a match.
    /// While it is null, clocks start as soon as the runner reports a turn.
    /// </summary>
    private bool? _isOwnTurnSeen;
    /// <summary>
    /// The running waits that hide the bubbles and end the cooldown. They are kept so that a newer
    /// emote can stop the older wait.
    /// </summary>
    private Routine _ownBubble = null!, _enemyBubble = null!, _cooldown = null!;
    /// <summary>
    /// What the connection text says at the moment, so that ShowAbsence rewrites it only after a
    /// change. Null means that no absence is shown.
    /// </summary>
    private (bool IsMe, int Seconds)? _shownAbsence;
    /// <summary>
    /// _wasTappedThisFrame protects the choice of emotes from the tap that has just opened it.
    /// _chatDisabled is true during the cooldown.
    /// </summary>
    private bool _isConnected = true, _showingChatOptions, _chatDisabled, _wasTappedThisFrame, _isOpponentMuted;

    /// <summary>Called once, when the screen has been created.</summary>
    public void Init(SoundPlayer? soundPlayer)
    {
        _soundPlayer = soundPlayer;
        // The cards come from Build, so this fails if the layout hasn't been built yet.
        foreach (var player in (ReadOnlySpan<SyncPvpBattleHudPlayerContainer>)[FriendlyPlayer, EnemyPlayer]) player.Init(WidgetPool, soundPlayer);
    }

    /// <summary>Called for each new match.</summary>
    public void Setup(ISynchronousRunner synchronousRunner, IStateMachineActions stateMachineActions)
    {
        // Must come before the new runner is stored, because it detaches the handlers from the
        // runner that is still in the field. Otherwise a previous match could keep changing this
        // display.
        Unsubscribe();
        (_synchronousRunner, _stateMachineActions, _turnTimerModel, _nextOwnTurn, _nextEnemyTurn, _isOwnTurnSeen) = (synchronousRunner, stateMachineActions, null, null, null, null);
        _showingChatOptions = _chatDisabled = _wasTappedThisFrame = false;
        MuteOpponent(false);
        synchronousRunner.OnEnemyEmoteReceived += HandleOnEnemyEmoteReceived;
        synchronousRunner.OnLatencyUpdate += HandleOnLatencyUpdate;
        synchronousRunner.OnTurnStart += HandleOnTurnStart;
        synchronousRunner.OnGameEnded += HandleOnGameEnded;
    }

    /// <param name="debugInfoMatchId">The ID of the match. As with the next values, only its beginning is shown.</param>
    /// <param name="debugInfoConfig">The ID of the configuration, for developers.</param>
    public void Show(
        string? friendlyName, AvatarData friendlyAvatar, string? enemyName, AvatarData enemyAvatar, int timeBankMillis, int turnTimeMillis, SyncPvpRuleSet ruleSet, string? debugInfoMatchId,
        string? debugInfoConfig, string? debugInfoBattleHash)
    {
        // Kept for the info button, which explains the rules only when it is used.
        _ruleSet = ruleSet;
        SceneObject.SetActive(true);
        FriendlyPlayer.Show(friendlyName, friendlyAvatar, HandleOnFriendlyPortraitTapped, timeBankMillis, turnTimeMillis);
        EnemyPlayer.Show(enemyName, enemyAvatar, HandleOnEnemyPortraitTapped, timeBankMillis, turnTimeMillis);
        OwnSpeechBubbleContainer.SetActive(false);
        EnemySpeechBubbleContainer.SetActive(false);
        FlashingBorderAnimation.SceneObject.SetActive(false);
        // Without these details the text is emptied instead of hidden, because EnableRenderingOfEverything shows all hidden parts again.
        ConfigIdBattleHashText.Text = debugInfoConfig == null && debugInfoBattleHash == null ? "" : $"MatchId: {Begin(debugInfoMatchId)} | Config: {Begin(debugInfoConfig)} | BattleHash: {Begin(debugInfoBattleHash)}";
        MatchTokenText.Text = Begin(debugInfoMatchId);
        // Also brings back the emote button, unless the cooldown is running.
        HideChatOptions();
        EnableRenderingOfEverything();
        DeveloperButtons.SetActive(Globals.Get()?.settings?.CheatMode == true);

        // Shortens a text to its first 8 characters: "abcdefghij" becomes "abcdefgh". Shorter
        // texts stay whole, and null becomes an empty text.
        static string Begin(string? text) => text is { Length: > MatchTokenLength } ? text[..MatchTokenLength] : text ?? "";
    }

    public void UpdateFriendlyVictoryPoints(int amount, int opponentAmount) => FriendlyPlayer.ShowVictoryPoints(amount, opponentAmount, SyncPvpVictoryPointWidget.AnimationStyle.Animated);
    public void UpdateEnemyVictoryPoints(int amount, int opponentAmount) => EnemyPlayer.ShowVictoryPoints(amount, opponentAmount, SyncPvpVictoryPointWidget.AnimationStyle.Animated);
    public void UpdateConnectivity(bool connected)
    {
        _isConnected = connected;
        // Forgetting the shown state makes ShowAbsence write the text again even if the absence is
        // the same as before.
        _shownAbsence = null;
        ShowAbsence();
    }

    /// <summary>Shows which player has lost the connection, and how long the other one has to wait at most.</summary>
    private void ShowAbsence()
    {
        (bool IsMe, int Seconds)? absence = _synchronousRunner?.Absence is var (isMe, left) ? (isMe, (left + 999) / 1000) : _isConnected ? null : (true, 0);
        ConnectivityContainer.SetActive(absence != null);
        // OnFrame calls this method each frame, but the rounded seconds change only once a second,
        // so most calls end here.
        if (absence == _shownAbsence) return;
        _shownAbsence = absence;
        if (absence is not var (isOwn, seconds)) return;
        // Milliseconds are rounded up, so 1 ms still counts as 1 second and 2000 ms as 2. Zero
        // therefore means that no waiting time is left, or that the connection was reported lost
        // while the runner names no absence. Then the text without a time is used.
        if (seconds == 0) ConnectivityText.Show(isOwn ? "UI/SyncPvp_Hud_ConnectionLost" : "UI/SyncPvp_Hud_EnemyConnectionLost");
        else ConnectivityText.Show(isOwn ? "UI/SyncPvp_Hud_ConnectionLost_Time" : "UI/SyncPvp_Hud_EnemyConnectionLost_Time", ("TIME", KalnLocalization.Time_DaysOrHoursOrMinutesOrSecondsFormat(TimeSpan.FromSeconds(seconds))));
    }

    /// <summary>Hides everything but the player's own time, to make room for other displays.</summary>
    public void EnableRenderingOnlyOfOwnTimeIfItsOwnTurn() => ThingsToDisableWhenOnlyOwnTimeShouldBeShown.SetActive(false);
    public void EnableRenderingOfEverything() => ThingsToDisableWhenOnlyOwnTimeShouldBeShown.SetActive(true);
    /// <summary>
    /// True hides the display and false shows it, so the argument is the reverse of what the
    /// method's name suggests.
    /// </summary>
    public void SetTemporaryVisibility(bool hidden) => Fade(!hidden);

    /// <summary>
    /// Opens the choice of emotes or closes it if it is open. During the cooldown a tap does
    /// nothing.
    /// </summary>
    public void HandleOnFriendlyPortraitTapped()
    {
        if (_showingChatOptions) HideChatOptions();
        else if (!_chatDisabled)
        {
            OwnSpeechBubblesContainer.SetActive(true);
            OwnSpeechBubblesButton.SetActive(false);
            // Without the second flag, OnLateFrame would see the finger of this same tap lifted
            // and close the choice at once.
            _showingChatOptions = _wasTappedThisFrame = true;
            BackButtonManager?.Register(this);
        }
    }

    bool IBackButtonControlled.IsPopup => true;
    bool IBackButtonControlled.ShouldBeAlwaysOnTop => false;
    /// <summary>
    /// HandleOnBackButtonPressed goes through HideChatOptions, which unregisters this screen, so
    /// the answer doesn't depend on any state.
    /// </summary>
    bool IBackButtonControlled.WouldUnregisterFromManagerIfBackButtonWerePressed() => true;

    /// <summary>The back button only closes the choice of emotes.</summary>
    void IBackButtonControlled.HandleOnBackButtonPressed() => HideChatOptions();

    public void HandleOnEnemyPortraitTapped() => MuteOpponent(!_isOpponentMuted);

    public void HandleOnSpeechBubbleTapped(int index)
    {
        OwnSpeechBubblesContainer.SetActive(false);
        _synchronousRunner?.SendEmoteMessage(index);
        ShowBubble(OwnSpeechBubbleContainer, OwnSpeechBubbleText, index, OwnChatDisplayTime, ref _ownBubble);
        // Has to be set before HideChatOptions, which would otherwise show the emote button again
        // during the cooldown.
        _chatDisabled = true;
        HideChatOptions();
        Stop(_cooldown);
        _cooldown = Run(EnableChatLater());
    }

    public void HandleOnSettingsButtonTapped() => _stateMachineActions?.ShowPauseMenu(true);
    public void HandleOnInfoButtonTapped(SceneObject button) => TooltipManager?.ShowDescription(button, ArrowPosition.Up, text => KalnLocalization.SyncPvp.RulesetExplanation_short(text, _ruleSet));

    /// <summary>Uploads the logs together with the ID of the match.</summary>
    public void HandleOnUploadLogs()
    {
        Globals.Get()?.gameServices?.crashLogManager?.UploadLogs("SYNC_PVP_LOGS", LogMetadata.UploadType.Manual);
        // The IDs are shared only if the runner has metadata. The upload above happens in either
        // case.
        if (_synchronousRunner?.GetMetadata() is { } match)
            ViewCommandExecutor.Share(KalnClient.ViewCommandExecutor.ShareMode.Both, $"Player Id: {match.PlayerUserId} \nEnemy Id: {match.EnemyUserId} \nMatch Id: {match.MatchId}");
    }

    public void HandleOnFakeDiscrepancy() => _synchronousRunner?.FakeDiscrepancy();

    protected override void OnFrame()
    {
        ShowAbsence();
        // The border warns only about the player's own time, so nothing blinks during the enemy's
        // turn or after the end of the match.
        if (_turnTimerModel is not { isMe: true } model) return;
        var (left, border) = (model.GetTurnTimeRemaining(), FlashingBorderAnimation);
        var flash = border.States[0];
        // The remaining time is in milliseconds, so this means that the turn has run out. The
        // first such frame switches the clip to a single run, and the check below makes later
        // frames leave it alone.
        if (left < 1)
        {
            // A border that is already blinking ends its current cycle.
            if (border.SceneObject.ActiveSelf && flash.Wrap == WrapMode.Once) return;
            border.SceneObject.SetActive(true);
            flash.Wrap = WrapMode.Once;
            border.Play();
        }
        else if (!border.SceneObject.ActiveSelf && AmountOfSecondsToFlashTheBorders > left / 1000f)
        {
            // Reached only while the border is inactive, so the blinking starts once per turn.
            // With the limit of 10, 9999 ms starts it and 10000 ms does not.
            border.SceneObject.SetActive(true);
            flash.Wrap = WrapMode.PingPong;
            border.Stop();
            border.Play();
        }
    }

    protected override void OnLateFrame()
    {
        // A tap anywhere else closes the choice of emotes.
        if (_showingChatOptions && !_wasTappedThisFrame && IsReleased()) HideChatOptions();
        // The protection lasts for one frame, so the next tap elsewhere can close the choice.
        _wasTappedThisFrame = false;
    }

    protected override void HideInternal()
    {
        FriendlyPlayer.HideInternal();
        EnemyPlayer.HideInternal();
        Unsubscribe();
        // Also takes the screen off the back button's manager, which would otherwise still call it
        // while it is hidden.
        HideChatOptions();
        SetHidden(true);
    }

    private void HandleOnTurnStart(TurnTimerModel turnTimerModel)
    {
        _turnTimerModel = turnTimerModel;
        // A newer turn of the same side replaces one that the view hasn't reached, so the clocks
        // skip to the latest.
        if (turnTimerModel.isMe) _nextOwnTurn = turnTimerModel;
        else _nextEnemyTurn = turnTimerModel;
        FlashingBorderAnimation.SceneObject.SetActive(false);
        // If the view still shows the other side, the turn stays stored until FollowTurn. For
        // example, an enemy turn that begins during the player's last attack doesn't move the
        // clocks yet.
        if (_isOwnTurnSeen == null || _isOwnTurnSeen == turnTimerModel.isMe) ShowNextTurn(turnTimerModel.isMe);
    }

    /// <summary>Switches the clocks to the other player together with the message about it. The last attacks of the previous turn may still be running.</summary>
    public void FollowTurn(bool isMe)
    {
        // Stored first, so that a turn of this side that the runner reports later starts its clock
        // at once.
        _isOwnTurnSeen = isMe;
        ShowNextTurn(isMe);
    }

    /// <summary>
    /// Ends the turn of one side and starts that of the other. A stored turn comes first, then the
    /// running one, and without either only the ending takes place.
    /// </summary>
    private void ShowNextTurn(bool isMe)
    {
        var (next, last) = isMe ? (FriendlyPlayer, EnemyPlayer) : (EnemyPlayer, FriendlyPlayer);
        last.EndTurn();
        // The turn may not have begun yet, or may be over already: if the computer plays, the battle can be some rounds ahead of the view.
        var running = _turnTimerModel?.isMe == isMe && !next.YourTurnIndicator.ActiveSelf ? _turnTimerModel : null;
        if (((isMe ? _nextOwnTurn : _nextEnemyTurn) ?? running) is not { } turn) return;
        // The used turn is removed so that a later call can't start it a second time.
        if (isMe) _nextOwnTurn = null;
        else _nextEnemyTurn = null;
        next.StartTurn(turn);
    }

    /// <summary>Stops all clocks.</summary>
    private void HandleOnGameEnded(bool hasWon, GameEndedReason reason)
    {
        (_turnTimerModel, _nextOwnTurn, _nextEnemyTurn) = (null, null, null);
        // The stored turns are cleared above, so a FollowTurn that arrives late finds nothing to
        // start.
        FriendlyPlayer.EndTurn();
        EnemyPlayer.EndTurn();
        FlashingBorderAnimation.SceneObject.SetActive(false);
    }

    private void HandleOnEnemyEmoteReceived(int index)
    {
        // The index comes from the other player, so values outside 0 to 5 are ignored, as there is
        // no text for them here. Emotes that arrive while muted are dropped and don't appear after
        // unmuting.
        if (!_isOpponentMuted && index >= 0 && index < Emotes) ShowBubble(EnemySpeechBubbleContainer, EnemySpeechBubbleText, index, EnemyChatDisplayTime, ref _enemyBubble);
    }

    private void HandleOnLatencyUpdate(long millis) { }

    private void MuteOpponent(bool isMuted)
    {
        _isOpponentMuted = isMuted;
        EnemySpeechBubbleDisabled.SetActive(isMuted);
        EnemySpeechBubbleEnabled.SetActive(!isMuted);
    }

    /// <summary>
    /// Safe to call when nothing is open: Show and HideInternal use it to reach a known state. The
    /// emote button returns only outside the cooldown.
    /// </summary>
    private void HideChatOptions()
    {
        OwnSpeechBubblesContainer.SetActive(false);
        OwnSpeechBubblesButton.SetActive(!_chatDisabled);
        (_showingChatOptions, _wasTappedThisFrame) = (false, true);
        BackButtonManager?.Unregister(this);
    }

    private void ShowBubble(SceneObject bubble, Localize text, int index, float seconds, ref Routine showing)
    {
        KalnLocalization.SyncPvp.SpeechBubble(text, index);
        _soundPlayer?.PlaySfx(EmoteSentOrReceivedSound);
        bubble.SetActive(true);
        // Stops the wait of the previous emote, which would hide the new one too early. With a
        // second emote after 2 seconds, the bubble closes at 5 seconds instead of 3.
        Stop(showing);
        // Assigned through the ref parameter, so that one method serves both bubbles while each
        // keeps its own wait.
        showing = Run(Later());

        IEnumerator Later()
        {
            yield return new WaitSeconds(seconds, realTime: true);
            bubble.SetActive(false);
        }
    }

    private IEnumerator EnableChatLater()
    {
        yield return new WaitSeconds(OwnChatCooldown, realTime: true);
        _chatDisabled = false;
        // The button was kept hidden by _chatDisabled, and nothing else brings it back when the
        // cooldown ends.
        OwnSpeechBubblesButton.SetActive(true);
    }

    /// <summary>
    /// True in a frame in which at least one finger is lifted, wherever it was on the screen.
    /// </summary>
    private static bool IsReleased()
    {
        foreach (var finger in Devices.Fingers)
        {
            if (finger.Phase == TouchPhase.Ended) return true;
        }
        return false;
    }

    private void Unsubscribe()
    {
        // There is no runner before the first Setup. The field keeps its value afterwards, so a
        // second call removes handlers that are already gone, which does nothing for an ordinary
        // C# event.
        if (_synchronousRunner == null) return;
        _synchronousRunner.OnEnemyEmoteReceived -= HandleOnEnemyEmoteReceived;
        _synchronousRunner.OnLatencyUpdate -= HandleOnLatencyUpdate;
        _synchronousRunner.OnTurnStart -= HandleOnTurnStart;
        _synchronousRunner.OnGameEnded -= HandleOnGameEnded;
    }
}
