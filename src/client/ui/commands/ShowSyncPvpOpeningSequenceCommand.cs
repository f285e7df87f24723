/*
 * Plays the opening of a match as a handshake between two devices. Execute places the players
 * outside the screen and runs AnimateShow, while the caller reports through GameStartCompleted
 * that the game is set up. Whichever of the two finishes last sends the ready signal, and the
 * network's start event then runs Hide. Two flags hold this state, and Execute clears them, so
 * GameStartCompleted has to come after it. Cancel ends the sequence at any point before Hide.
 */
using System.Collections;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Shows both players flying in before a match, and then reports that this device is ready. When the other device is ready as well, the players fly out again.</summary>
public sealed class ShowSyncPvpOpeningSequenceCommand(IMenu<SyncPvpOpeningSequence> menu, ISynchronousNetwork synchronousNetwork, BlurredBackground? blurredBackground = null)
{
    private Action? _onFinishedHiding;
    /// <summary>
    /// Stays set after the routine has ended, until Hide or Cancel clears it, so that Cancel also
    /// works while the other device is awaited.
    /// </summary>
    private Routine? _showing;
    private bool _flyInFinished, _gameStartExecuted;

    public void Execute(
        string? friendlyName, AvatarData friendlyAvatar, string? enemyName, AvatarData enemyAvatar, bool iAmStarting, SyncPvpMatchType matchType, SyncPvpRuleSet ruleSet, UnitRarity rarity,
        Action? onFinishedHiding, bool supportsMachinesOfWar, bool isFactionWar)
    {
        _onFinishedHiding = onFinishedHiding;
        // Clears what an earlier match may have left unfinished.
        (_flyInFinished, _gameStartExecuted) = (false, false);
        synchronousNetwork.OnStartGameReceived -= Hide;
        var screen = menu.Get()!;
        screen.Show(friendlyName, friendlyAvatar, enemyName, enemyAvatar, iAmStarting, matchType, ruleSet, rarity, supportsMachinesOfWar, isFactionWar);
        screen.CanvasGroup.Alpha = 0;
        _showing = screen.Run(AnimateShow(screen));
    }

    /// <summary>Ends the sequence when the match ended before it began, so that nothing covers the result.</summary>
    public void Cancel()
    {
        if (_showing == null) return;
        // The callback is dropped without being called, and a late start event no longer reaches
        // Hide.
        synchronousNetwork.OnStartGameReceived -= Hide;
        (_onFinishedHiding, _flyInFinished, _gameStartExecuted) = (null, false, false);
        menu.Try(screen =>
        {
            // A routine left running could show the blurred background again and later set
            // _flyInFinished for a match that is over.
            screen.Stop(_showing);
            blurredBackground?.HideBlurredBackground(screen);
            screen.Hide();
        });
        _showing = null;
    }

    public void GameStartCompleted()
    {
        _gameStartExecuted = true;
        SendPlayerReadyIfReady();
    }

    private IEnumerator AnimateShow(SyncPvpOpeningSequence screen)
    {
        var config = screen.AnimationConfig;
        // The players begin outside the screen, even before the sequence becomes visible.
        var (below, above) = (screen.BottomPlayer.RectTransform, screen.TopPlayer.RectTransform);
        // Shifts by the part of the width left of the pivot. With a width of 400 and a pivot of
        // 0.5, the panel moves 200 to the left and its right edge lies on the start position.
        below.AnchoredPosition = config.FriendlyPlayerStartPosition.AnchoredPosition - new Vector2(below.Rect.Size.X * below.Pivot.X, 0);
        above.AnchoredPosition = config.EnemyPlayerStartPosition.AnchoredPosition + new Vector2(above.Rect.Size.X * above.Pivot.X, 0);
        foreach (var words in screen.WhoGoesFirstCanvasGroups) words.Alpha = 0;
        yield return new WaitSeconds(config.SecondsToWaitInitially, realTime: true);

        blurredBackground?.ShowBlurredBackground(screen);
        Fade(screen.CanvasGroup, 1, config.SecondsToFadeIn, config.FadeInType);
        // The flight lasts through the fade and the showing time: 0.5 and 2 seconds give 2.5.
        var seconds = config.SecondsToFadeIn + config.SecondsToShow;
        Move(below, config.FriendlyPlayerCenterPosition.AnchoredPosition, seconds).Curve = config.FlyinAnimationCurve;
        Move(above, config.EnemyPlayerCenterPosition.AnchoredPosition, seconds).Curve = config.FlyinAnimationCurve;
        yield return new WaitSeconds(config.FadeInCoinTextDelay, realTime: true);
        foreach (var words in screen.WhoGoesFirstCanvasGroups) Fade(words, 1, config.FadeInCoinTextDuration, config.FadeInCoinType);
        // Waits for the rest of the flight: 2.5 seconds with a text delay of 1 leave 1.5. A delay
        // longer than the flight leaves 0 instead of a negative time.
        yield return new WaitSeconds(MathF.Max(0, seconds - config.FadeInCoinTextDelay), realTime: true);
        _flyInFinished = true;
        SendPlayerReadyIfReady();
    }

    private void SendPlayerReadyIfReady()
    {
        // Called from both sides; the first call returns here and the second one goes on.
        if (!_flyInFinished || !_gameStartExecuted) return;
        // Subscribed before the signal is sent, as the start event may follow at once.
        synchronousNetwork.OnStartGameReceived += Hide;
        synchronousNetwork.PlayerReady();
    }

    private void Hide(long turnStartedAt, string? matchId)
    {
        synchronousNetwork.OnStartGameReceived -= Hide;
        (_flyInFinished, _gameStartExecuted, _showing) = (false, false, null);
        menu.Try(screen =>
        {
            var config = screen.AnimationConfig;
            var (below, above) = (screen.BottomPlayer.RectTransform, screen.TopPlayer.RectTransform);
            Move(below, config.FriendlyPlayerEndPosition.AnchoredPosition - new Vector2(0, below.Rect.Size.Y * below.Pivot.Y), config.SecondsToFlyOut).Ease = config.FlyOutType;
            Move(above, config.EnemyPlayerEndPosition.AnchoredPosition + new Vector2(0, above.Rect.Size.Y * above.Pivot.Y), config.SecondsToFlyOut).Ease = config.FlyOutType;
            // The screen is hidden only when the fade is done, so that the flight out stays
            // visible.
            Fade(screen.CanvasGroup, 0, config.SecondsToFadeOut, config.FadeOutType).OnDone(screen.Hide);
            blurredBackground?.HideCurrentBlurredBackgroundAnimated(config.SecondsToFadeOut, config.FadeOutType);
        });
        var next = _onFinishedHiding;
        // Cleared before the call, as the callback may run Execute again and set a new one. It
        // runs when the flight out begins, not when it ends.
        _onFinishedHiding = null;
        next?.Invoke();
    }

    private static Tween Fade(CanvasGroup group, float to, float seconds, Ease ease) => Calm(Tween.To(group, () => group.Alpha, alpha => group.Alpha = alpha, to, seconds, ease));
    private static Tween Move(RectTransform it, Vector2 to, float seconds) => Calm(Tween.To(it, () => it.AnchoredPosition, place => it.AnchoredPosition = place, to, seconds));

    /// <summary>Runs a tween at a calm pace even when the game is fast, as the player has to read the names and the rules.</summary>
    private static Tween Calm(Tween it)
    {
        it.Delta = static () => Clock.ReadingDelta;
        return it;
    }
}
