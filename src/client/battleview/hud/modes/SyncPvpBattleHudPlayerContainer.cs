/*
 * Runs one player's panel in a live match: clocks with warning sounds, avatar and victory points.
 * Init has to come before Show, because Show takes the avatar from the pool. StartTurn stores the
 * turn's timer model, and while it is stored OnFrame passes it to UpdateTimes, which redraws the
 * clocks and decides which sounds are due. EndTurn, Show and HideInternal drop the model and so
 * stop these updates. ShowVictoryPoints works apart from the turns: it compares the new amount
 * with the last one and tells each widget whether it is filled.
 */
using System.Collections;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A player in a live match: the name, the time that is left and the points.</summary>
public sealed partial class SyncPvpBattleHudPlayerContainer : Behaviour
{
    /// <summary>A sound that is played once in a turn.</summary>
    internal class Sound
    {
        public SoundEvent? SoundEvent;
        /// <summary>
        /// Set when the sound starts and cleared by ResetSounds, so UpdateTimes can ask for the
        /// sound in every frame without repeating it.
        /// </summary>
        public bool WasAlreadyPlayed;
    }

    internal class SoundWithDelay : Sound
    {
        /// <summary>The sound is played when fewer seconds than this are left.</summary>
        public float DelayInSeconds;
    }

    internal sealed class LoopingSoundWithDelay : SoundWithDelay
    {
        public float LoopDelayInSeconds;
        /// <summary>
        /// The running Tick loop, kept so that StopRunningOut can end it; null while nothing ticks.
        /// </summary>
        public Routine? Playing;
    }

    internal PlayerAvatarWidget AvatarPrefab = null!;
    internal RectTransform AvatarContainer = null!;
    internal RectProgressBar ProgressBarTurn = null!, ProgressBarBank = null!;
    internal TextLabel ProgressBarTurnText = null!, ProgressBarBankText = null!, NameText = null!;
    internal Sound TurnStartedSound = new() { SoundEvent = new() { wwiseEvent = "syncPvpTurnAlert" } }, TimeBankStartedSound = new() { SoundEvent = new() { wwiseEvent = "syncPvpTimeBankAlert" } };
    /// <summary>
    /// Measured against turn and bank together, so it comes when less than 3000 ms are left in all,
    /// not at zero.
    /// </summary>
    internal SoundWithDelay CompletelyOutOfTimeSound = new() { SoundEvent = new() { wwiseEvent = "syncPvpOutOfTimeDenied" }, DelayInSeconds = 3 };
    internal LoopingSoundWithDelay TurnTimeRunningOutSound = new() { SoundEvent = new() { wwiseEvent = "syncPvpClockTap" }, DelayInSeconds = 10, LoopDelayInSeconds = 1 };
    internal SoundEvent GainedVictoryPointSoundEvent = new() { wwiseEvent = "victoryPointGainedStar" }, LostVictoryPointSoundEvent = new() { wwiseEvent = "victoryPointLostHit" };
    internal UIPunchAnimation VictoryPointTimeline = null!;
    internal ClipPlayer VictoryPointLostTimeline = null!;
    internal List<SyncPvpVictoryPointWidget> VictoryPointWidgets = [];
    internal SceneObject YourTurnIndicator = null!;
    internal ImageDisabler ImageDisabler = null!;
    internal SceneObject[] ToShowWhenAllTimersHitZero = null!, ToHideWhenAllTimersHitZero = null!;
    internal Color FinalVictoryPointColor = Theme.Color("gold");
    internal Sprite? FinalVictoryPointSprite = Theme.Icon("trophy"), FinalVictoryPointSpriteEven = Theme.Icon("balance");
    private PlayerAvatarWidget? _currentAvatar;
    private TurnTimerModel? _turnTimerModel;
    private IWidgetPool _widgetPool = null!;
    private SoundPlayer? _soundPlayer;
    private Action? _onTap;
    private int _currentlyShownVictoryPointAmount;
    /// <summary>
    /// The seconds each label shows now. No remaining time rounds to -1, so the first call of
    /// ShowTime writes the text.
    /// </summary>
    private long _shownTurnSeconds = -1, _shownBankSeconds = -1;

    public void Init(IWidgetPool? widgetPool, SoundPlayer? soundPlayer) => (_widgetPool, _soundPlayer) = (widgetPool!, soundPlayer);

    public void Show(string? name, AvatarData avatar, Action onTap, int timeBankMillis, int turnTimeMillis)
    {
        (_onTap, _turnTimerModel, _currentlyShownVictoryPointAmount) = (onTap, null, 0);
        SceneObject.SetActive(true);
        YourTurnIndicator.SetActive(false);
        ShowOutOfTime(false);
        if (_currentAvatar == null) _currentAvatar = _widgetPool.GetTrackedInstance(this, GuiId.SyncPvpBattleHud, AvatarPrefab, AvatarContainer);
        // The callback reads _onTap at the moment of the tap, so an avatar kept from an earlier
        // Show calls the newest action, and none after HideInternal.
        _currentAvatar.Show(avatar, onPressed: _ => _onTap?.Invoke(), isTappable: true);
        NameText.Text = PlayerText.Of(name);
        ShowBank(false);
        ShowTime(ProgressBarTurnText, turnTimeMillis, ref _shownTurnSeconds);
        // Each bar gets its time as both value and maximum, so both start full.
        foreach (var (bar, millis) in (ReadOnlySpan<(RectProgressBar, int)>)[(ProgressBarBank, timeBankMillis), (ProgressBarTurn, turnTimeMillis)]) Fill(bar, millis, millis);
        ShowVictoryPoints(0, 0, SyncPvpVictoryPointWidget.AnimationStyle.Instant);
    }

    public void StartTurn(TurnTimerModel turnTimerModel)
    {
        _turnTimerModel = turnTimerModel;
        ImageDisabler.Enable();
        YourTurnIndicator.SetActive(true);
        ResetSounds();
        Play(TurnStartedSound);
        // Draws the new times at once instead of leaving the old ones until the next frame.
        UpdateTimes(turnTimerModel);
    }

    public void EndTurn()
    {
        ImageDisabler.Disable();
        YourTurnIndicator.SetActive(false);
        ResetSounds();
        // The model is still needed here for the length of a turn: the turn's bar and label go
        // back to the full time before the field is cleared. Without a running turn they stay as
        // they are.
        if (_turnTimerModel is { } model)
        {
            Fill(ProgressBarTurn, model.turnTimeMillis, model.turnTimeMillis);
            ShowTime(ProgressBarTurnText, model.turnTimeMillis, ref _shownTurnSeconds);
        }
        _turnTimerModel = null;
        ShowBank(false);
        ShowOutOfTime(false);
    }

    public void ShowVictoryPoints(int currentAmount, int opponentAmount, SyncPvpVictoryPointWidget.AnimationStyle animationStyle)
    {
        // An instant update changes the points without timeline or sound, and so does an animated
        // one with an unchanged amount.
        if (animationStyle == SyncPvpVictoryPointWidget.AnimationStyle.Animated && currentAmount != _currentlyShownVictoryPointAmount)
        {
            var hasGained = currentAmount > _currentlyShownVictoryPointAmount;
            if (hasGained) VictoryPointTimeline.Trigger();
            else
            {
                // Stopped first, so that a second loss soon after the first starts the clip anew.
                VictoryPointLostTimeline.Stop();
                VictoryPointLostTimeline.Play();
            }
            _soundPlayer?.PlaySfx(hasGained ? GainedVictoryPointSoundEvent : LostVictoryPointSoundEvent);
        }
        _currentlyShownVictoryPointAmount = currentAmount;
        // The first currentAmount widgets are filled: with 3 widgets and an amount of 2, those at
        // 0 and 1 are filled and the last is empty. A larger amount than there are widgets fills
        // them all.
        for (var i = 0; i < VictoryPointWidgets.Count; i++)
        {
            if (i < VictoryPointWidgets.Count - 1) VictoryPointWidgets[i].Show(i < currentAmount, animationStyle);
            // The last point decides the match, unless both players have the same number.
            else VictoryPointWidgets[i].Show(i < currentAmount, animationStyle, currentAmount == opponentAmount ? FinalVictoryPointSpriteEven : FinalVictoryPointSprite, FinalVictoryPointColor);
        }
    }

    public void HideInternal()
    {
        if (_currentAvatar != null) _currentAvatar.ReturnToPool();
        (_currentAvatar, _onTap, _turnTimerModel) = (null, null, null);
        ResetSounds();
    }

    protected override void OnFrame()
    {
        if (_turnTimerModel is { } model) UpdateTimes(model);
    }

    private void UpdateTimes(TurnTimerModel model)
    {
        var (turn, bank) = (model.GetTurnTimeRemaining(), model.GetBankTimeRemaining());
        // This check stands before the one for ticking. Usually the ticking began at 10 seconds,
        // so its flag is set and it doesn't start again after being stopped here.
        if (IsDue(CompletelyOutOfTimeSound, turn + bank))
        {
            StopRunningOut();
            Play(CompletelyOutOfTimeSound);
        }
        if (IsDue(TurnTimeRunningOutSound, turn) && turn >= 1)
        {
            // The loop doesn't go through Play, so the flag is set by hand. Without it every frame
            // below 10 seconds would start another loop.
            TurnTimeRunningOutSound.WasAlreadyPlayed = true;
            TurnTimeRunningOutSound.Playing = Run(Tick());
        }
        // While at least 1 ms of the turn is left the bank isn't touched. Below that the rest of
        // the method shows the bank instead.
        if (turn >= 1)
        {
            ShowBank(false);
            Fill(ProgressBarTurn, turn, model.turnTimeMillis);
            ShowTime(ProgressBarTurnText, turn, ref _shownTurnSeconds);
            return;
        }
        ShowBank(true);
        StopRunningOut();
        // Reached in every frame on the bank, but Play lets the sound through once.
        Play(TimeBankStartedSound);
        Fill(ProgressBarTurn, 0, model.turnTimeMillis);
        Fill(ProgressBarBank, bank, model.timeBankMillis);
        ShowTime(ProgressBarBankText, bank, ref _shownBankSeconds);
        // The bank is used only after the turn's time, so an empty bank here means that both are
        // used up.
        ShowOutOfTime(bank < 1);

        // The comparison is strict: with a delay of 3, a sound is due at 2999 ms but not at 3000.
        // A sound without an event is never due.
        static bool IsDue(SoundWithDelay sound, long left) => !sound.WasAlreadyPlayed && sound.SoundEvent != null && sound.DelayInSeconds * 1000 > left;
    }

    private IEnumerator Tick()
    {
        // Has no end of its own; it runs until StopRunningOut stops the routine.
        while (true)
        {
            _soundPlayer?.PlaySfx(TurnTimeRunningOutSound.SoundEvent);
            yield return new WaitSeconds(TurnTimeRunningOutSound.LoopDelayInSeconds, realTime: true);
        }
    }

    /// <summary>
    /// Leaves WasAlreadyPlayed set, so the ticking can't start again in the same turn; only
    /// ResetSounds allows that.
    /// </summary>
    private void StopRunningOut()
    {
        Stop(TurnTimeRunningOutSound.Playing);
        TurnTimeRunningOutSound.Playing = null;
    }

    private void ResetSounds()
    {
        StopRunningOut();
        foreach (var sound in (ReadOnlySpan<Sound>)[TurnStartedSound, TimeBankStartedSound, CompletelyOutOfTimeSound, TurnTimeRunningOutSound]) sound.WasAlreadyPlayed = false;
    }

    private void Play(Sound sound)
    {
        if (sound.WasAlreadyPlayed || sound.SoundEvent == null) return;
        sound.WasAlreadyPlayed = true;
        _soundPlayer?.PlaySfx(sound.SoundEvent);
    }

    private void ShowBank(bool isRunning)
    {
        ProgressBarTurnText.SceneObject.SetActive(!isRunning);
        ProgressBarBankText.SceneObject.SetActive(isRunning);
    }

    private void ShowOutOfTime(bool isOut)
    {
        ToShowWhenAllTimersHitZero.SetActive(isOut);
        ToHideWhenAllTimersHitZero.SetActive(!isOut);
    }

    private static void Fill(RectProgressBar bar, long value, long max)
    {
        // The bar is set up again only when its maximum changes, such as for a turn of another
        // length; in other frames just the value moves.
        if (bar.MaxValue != max) bar.Init(max, hideText: true);
        bar.ImmediatelySetValue(value);
    }

    /// <summary>Shows the seconds, rounded up, so that 0 means that no time is left.</summary>
    private static void ShowTime(TextLabel label, long millis, ref long shownSeconds)
    {
        // For example 1 and 1000 give 1, 1001 gives 2, and 0 stays 0. The text is built only when
        // this number changes, so shownSeconds must belong to the same label in every call.
        var seconds = (millis + 999) / 1000;
        if (seconds == shownSeconds) return;
        shownSeconds = seconds;
        label.Text = KalnLocalization.Time_DaysOrHoursOrMinutesOrSecondsFormat(TimeSpan.FromSeconds(seconds));
    }
}

/// <summary>One of the points that decide a match.</summary>
public sealed class SyncPvpVictoryPointWidget : Behaviour
{
    public enum AnimationStyle { Instant = 0, Animated = 1 }

    internal CanvasGroup CanvasGroup = null!;
    internal float FadeTime = 0.4f;
    internal Image VictoryPointImage = null!, VictoryPointFxImage = null!;
    /// <summary>
    /// Null until the first Show, so that even an empty point is applied once.
    /// </summary>
    private bool? _lastFilled;
    private Tween? _fade;

    public void Show(bool filled, AnimationStyle animationStyle)
    {
        if (_lastFilled == filled) return;
        _lastFilled = filled;
        // Ends a fade that may still run, or two tweens would write Alpha at once. The new one
        // starts from the present Alpha, so a fade that turns round doesn't jump.
        _fade?.Destroy();
        _fade = null;
        var end = filled ? 1 : 0;
        if (animationStyle == AnimationStyle.Instant) CanvasGroup.Alpha = end;
        else _fade = Tween.To(CanvasGroup, () => CanvasGroup.Alpha, alpha => CanvasGroup.Alpha = alpha, end, FadeTime);
    }

    /// <summary>
    /// Sets picture and colour before the other overload, which returns early for an unchanged
    /// state. So the last point can change its sprite when the opponent draws level, even if it
    /// stays empty.
    /// </summary>
    public void Show(bool filled, AnimationStyle animationStyle, Sprite? victoryPoint, Color victoryPointFx)
    {
        (VictoryPointImage.Sprite, VictoryPointFxImage.Color) = (victoryPoint, victoryPointFx);
        Show(filled, animationStyle);
    }

    public static SyncPvpVictoryPointWidget Create(EngineObject parent, Align corner, float x, float y, float size)
    {
        var place = Panel("plate", parent, corner, x, y, size, size * 0.92f);
        var it = place.SceneObject.Add<SyncPvpVictoryPointWidget>();
        var point = Shape.New<RectTransform>("Point", "", place).Stretch();
        // The group covers only the point, so the plate behind it stays visible when the point
        // fades out.
        it.CanvasGroup = point.SceneObject.Add<CanvasGroup>();
        it.CanvasGroup.Alpha = 0;
        it.VictoryPointFxImage = Shape.New<Image>("Fx", "plate.pale", point).Stretch(2, 2, 2, 2);
        it.VictoryPointFxImage.Color = Theme.Color("gold");
        // The points are crowns, because stars are the rewards of a match.
        it.VictoryPointImage = Sign("crown", "goldText", point, Align.MiddleCenter, 0, 0, size * 0.62f);
        return it;
    }
}
