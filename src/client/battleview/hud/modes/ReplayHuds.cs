/*
 * Shows the controls of a recorded battle in three forms: a panel with several ways to play on, a
 * small bar with play, pause and next step, and a bare tap area. None of them advances the replay
 * itself. Build creates the controls and connects them to handlers, and the handlers forward to
 * the delegates that the last Show stored; before that these are null and a tap does nothing. In
 * the other direction, the owner of the replay reports its state through methods such as
 * UpdateRemainingSteps and UpdateUi.
 */
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Plays a recorded battle for developers: step by step, up to a given step, or until its course differs from the recording.</summary>
public sealed class ReplayHud : GameModeScreen
{
    private const float DisabledAlpha = 0.5f;

    internal List<SceneObject> PlayButtons = [];
    internal Button PauseButton = null!;
    internal InputField TilStepAmountInputField = null!;
    /// <summary>
    /// DivergenceButton is no Button but the CanvasGroup on the last of the PlayButtons, so that
    /// this one can be dimmed and blocked apart from the others.
    /// </summary>
    internal CanvasGroup PlayPauseButtonsCanvasGroup = null!, DivergenceButton = null!;
    /// <summary>
    /// With HidePauseButton the pause button takes turns with the play buttons. Without
    /// ShowNextSteps the texts and the counter stay untouched, but zero remaining steps still hide
    /// the buttons.
    /// </summary>
    internal bool HidePauseButton, ShowNextSteps = true;
    internal TextLabel NextStepText = null!, RemainingStepsText = null!;
    internal SceneObject NoMoreStepsText = null!;
    internal UIPunchAnimation RemainingRoundsAnimation = null!;
    internal Toggle PauseOnTurnStart = null!;
    /// <summary>
    /// The count starts at -1, which no real number of remaining steps equals, so the first update
    /// triggers the animation.
    /// </summary>
    private int _currentRemainingSteps = -1, _maxSteps;
    private Action<ReplayMode>? _onPlayPressed;
    private Action? _onPausePressed;
    private Action<bool>? _onPauseOnTurnStartToggled;
    private Action<int>? _untilStepAmount;

    /// <param name="maxStep">The number of steps in the recording.</param>
    public void Show(Action<ReplayMode> onPlayPressed, Action onPausePressed, Action<bool> onPauseOnStartTurnToggled, Action<int> untilStepAmount, int maxStep)
    {
        (_onPlayPressed, _onPausePressed, _onPauseOnTurnStartToggled, _untilStepAmount, _maxSteps) =
            (onPlayPressed, onPausePressed, onPauseOnStartTurnToggled, untilStepAmount, maxStep);
        // The delegates and _maxSteps have to be stored before this call, because it reads the
        // count and reports it through _untilStepAmount at once.
        ShowForButtons();
        DivergenceEnable(true);
    }

    /// <summary>
    /// Resets the step field and brings back the pause button. It does not activate the play
    /// buttons: after HideAllButtons they wait for SetPlayButtonVisibility(true).
    /// </summary>
    public void ShowForButtons()
    {
        SetHidden(false);
        SetPauseButtonActive(true);
        PlayPauseButtonsCanvasGroup.SceneObject.SetActive(true);
        // The field starts one below the recorded count, so 120 steps give 119. The callback is
        // then invoked directly, so that the owner holds the same number as the field.
        TilStepAmountInputField.SetSilently($"{_maxSteps - 1}");
        _untilStepAmount?.Invoke(_maxSteps - 1);
    }

    public void DivergenceEnable(bool enable) => (DivergenceButton.Interactable, DivergenceButton.BlocksRaycasts, DivergenceButton.Alpha) = (enable, enable, enable ? 1 : DisabledAlpha);
    public void SetPauseButtonActive(bool active) => PauseButton.SceneObject.SetActive(active);

    public void ShowNextStep(string stepDescription)
    {
        if (ShowNextSteps) NextStepText.Text = stepDescription;
    }

    /// <summary>
    /// Clears the description of the next step by way of UpdateNoMoreStepsText, so ShowNextStep has
    /// to be called after this method, not before it.
    /// </summary>
    public void UpdateRemainingSteps(int remainingSteps)
    {
        if (remainingSteps == 0) HideAllButtons();
        if (!ShowNextSteps) return;
        if (remainingSteps != _currentRemainingSteps) RemainingRoundsAnimation.Trigger();
        _currentRemainingSteps = remainingSteps;
        RemainingStepsText.Text = $"{remainingSteps}";
        UpdateNoMoreStepsText(remainingSteps > 0);
    }

    public void HideAllButtons()
    {
        // The order matters: with HidePauseButton the first call activates the pause button, and
        // only the second one hides it again.
        SetPlayButtonVisibility(false);
        SetPauseButtonActive(false);
    }

    /// <summary>
    /// Both texts stand in the same place of the panel, so the description is emptied whenever the
    /// other text is switched.
    /// </summary>
    public void UpdateNoMoreStepsText(bool areMoreStepsComing)
    {
        NoMoreStepsText.SetActive(!areMoreStepsComing);
        NextStepText.Text = "";
    }

    public void SetPlayButtonVisibility(bool visible)
    {
        PlayButtons.SetActive(visible);
        if (HidePauseButton) SetPauseButtonActive(!visible);
    }

    public void SetButtonsEnabled(bool enabled)
    {
        // OfType drops a null, so a play button without a Button component is skipped. The
        // CanvasGroup of the divergence button is not touched here; DivergenceEnable alone
        // controls it.
        foreach (var button in PlayButtons.Select(it => it.Get<Button>()).Append(PauseButton).OfType<Button>()) button.Interactable = enabled;
        PlayPauseButtonsCanvasGroup.Alpha = enabled ? 1 : DisabledAlpha;
    }

    public void OnPlayNextStepPressed() => _onPlayPressed?.Invoke(ReplayMode.StepByStep);
    public void OnPlayTilEndPressed() => _onPlayPressed?.Invoke(ReplayMode.UntilEnd);
    public void OnPlayTilStepPressed() => _onPlayPressed?.Invoke(ReplayMode.UntilStep);
    public void OnPlayTilDivergencePressed() => _onPlayPressed?.Invoke(ReplayMode.UntilDivergence);
    public void OnPausePressed() => _onPausePressed?.Invoke();
    public void OnPauseOnTurnStartToggled() => _onPauseOnTurnStartToggled?.Invoke(PauseOnTurnStart.On);

    /// <summary>A text that is no number is ignored.</summary>
    public void OnPlayTilStepAmountChanged(string value)
    {
        // The argument is ignored and the field itself is read. After a failed parse the owner
        // keeps the last number that was valid.
        if (!int.TryParse(TilStepAmountInputField.Text, out var step)) return;
        // Only the upper end is limited: with 120 steps an entry of 500 becomes 120, and the
        // corrected number is written back into the field.
        step = Math.Min(step, _maxSteps);
        TilStepAmountInputField.SetSilently($"{step}");
        _untilStepAmount?.Invoke(step);
    }

    public void SetTemporaryVisibility(bool visible) => Fade(visible);

    protected override void Build()
    {
        var panel = Panel("card", Place, Align.UpperCenter, 0, Top, 1032, 250);
        NextStepText = Text("", "caption", panel, Align.UpperLeft, 20, -10, 820, 62);
        RemainingStepsText = Text("", "number.center", panel, Align.UpperRight, -16, -14, 150, 50, Align.MiddleCenter);
        RemainingRoundsAnimation = RemainingStepsText.SceneObject.Add<UIPunchAnimation>();
        NoMoreStepsText = Text(HudTexts.Get("UI/Replay_NoMoreSteps"), "body", panel, Align.UpperLeft, 20, -10, 820, 60).SceneObject;
        var buttons = At(Shape.New<RectTransform>("Buttons", "", panel), Align.LowerCenter, 0, 62, 1000, 100);
        PlayPauseButtonsCanvasGroup = buttons.SceneObject.Add<CanvasGroup>();
        // The number of buttons so far is read before the new one is added, so these four get the
        // places 0 to 3. The order also decides which one becomes the divergence button.
        foreach (var (sign, press) in ((string, Action)[])[("right", OnPlayNextStepPressed), ("fast", OnPlayTilEndPressed), ("flag", OnPlayTilStepPressed), ("broken", OnPlayTilDivergencePressed)])
            PlayButtons.Add(Add(sign, PlayButtons.Count, press).SceneObject);
        // Takes the last entry, so a play button added after "broken" would be dimmed in its
        // stead.
        DivergenceButton = PlayButtons[^1].Add<CanvasGroup>();
        PauseButton = Add("pause", 4, OnPausePressed);
        TilStepAmountInputField = At(Shape.New<InputField>("UntilStep", "", buttons).Hint("Until step"), Align.MiddleRight, 0, 0, 230, 92);
        TilStepAmountInputField.Changed.Add(OnPlayTilStepAmountChanged);
        PauseOnTurnStart = At(Shape.New<Toggle>("PauseOnTurnStart", "", panel), Align.LowerLeft, 18, 8, 50, 50);
        // The new value is dropped here because the handler reads the state from the toggle.
        PauseOnTurnStart.Changed.Add(_ => OnPauseOnTurnStartToggled());
        Text(HudTexts.Get("UI/Replay_PauseOnTurnStart"), "caption", panel, Align.LowerLeft, 84, 8, 600, 50);

        Button Add(string sign, int place, Action press)
        {
            // Places are 146 apart and buttons 136 wide, which leaves gaps of 10. Place 4, the
            // pause button, ends at 584 + 136 = 720, left of the step field, which begins at 1000
            // - 230 = 770.
            var button = At(Shape.New<Button>(sign, place == 4 ? "button.info" : "button", buttons), Align.MiddleLeft, place * 146, 0, 136, 96);
            Sign(sign, "text", button, Align.MiddleCenter, 0, 3, 54);
            button.Clicked.Add(press);
            return button;
        }
    }
}

/// <summary>Plays and pauses a recorded battle, or advances it by a step.</summary>
public sealed class UserReplayHud : GameModeScreen
{
    internal Button PlayPauseButton = null!, NextStepButton = null!;
    internal CanvasGroup PlayPauseButtonCanvasGroup = null!, NextStepButtonCanvasGroup = null!;
    internal SceneObject PlayButtonIcon = null!, PauseButtonIcon = null!, PlayStatusIcon = null!, PauseStatusIcon = null!;
    internal float PlayButtonDisabledAlpha = 0.5f;
    private Action? _playPausePressedDelegate, _nextStepPressedDelegate;

    public void Show(Action playPausePressedDelegate, Action nextStepPressedDelegate)
    {
        (_playPausePressedDelegate, _nextStepPressedDelegate) = (playPausePressedDelegate, nextStepPressedDelegate);
        SetHidden(false);
    }

    /// <summary>
    /// Sets everything from the arguments and remembers nothing, so the owner has to call it after
    /// each change. The icon on the button and the status icon are independent: the first tells
    /// what a tap will do, the second whether the replay is playing.
    /// </summary>
    public void UpdateUi(bool playButtonIsPause, bool playButtonDisabled, bool nextStepButtonDisabled, bool showPlayingStatus)
    {
        // The two icons of a pair lie on top of each other, so exactly one of them may be active.
        PlayButtonIcon.SetActive(!playButtonIsPause);
        PauseButtonIcon.SetActive(playButtonIsPause);
        (PlayPauseButton.Interactable, PlayPauseButtonCanvasGroup.Alpha) = (!playButtonDisabled, playButtonDisabled ? PlayButtonDisabledAlpha : 1);
        (NextStepButton.Interactable, NextStepButtonCanvasGroup.Alpha) = (!nextStepButtonDisabled, nextStepButtonDisabled ? PlayButtonDisabledAlpha : 1);
        PlayStatusIcon.SetActive(showPlayingStatus);
        PauseStatusIcon.SetActive(!showPlayingStatus);
    }

    public void HandleOnPlayPausePressed() => _playPausePressedDelegate?.Invoke();
    public void HandleOnNextStepPressed() => _nextStepPressedDelegate?.Invoke();

    protected override void Build()
    {
        GuiId = GuiId.ReplayHUD;
        // The controls have the place of the button that ends turns in other battles.
        var place = At(Shape.New<RectTransform>("Controls", "", this), Align.LowerCenter, 323, 34, 354, 124);
        BattleShape.AtRight(place);
        var status = Panel("well", place, Align.MiddleLeft, 0, 0, 78, 112);
        (PlayStatusIcon, PauseStatusIcon) = (Sign("play", "green", status, Align.MiddleCenter, 0, 0, 46).SceneObject, Sign("pause", "muted", status, Align.MiddleCenter, 0, 0, 46).SceneObject);
        // The 354 units hold the status panel of 78 and two buttons of 130, with two gaps of 8:
        // the play button covers 86 to 216 and the next one 224 to 354.
        PlayPauseButton = At(Shape.New<Button>("PlayPause", "button.primary", place), Align.MiddleRight, -138, 0, 130, 124);
        (PlayButtonIcon, PauseButtonIcon) = (Sign("play", "goldText", PlayPauseButton, Align.MiddleCenter, 0, 3, 64).SceneObject, Sign("pause", "goldText", PlayPauseButton, Align.MiddleCenter, 0, 3, 64).SceneObject);
        NextStepButton = At(Shape.New<Button>("NextStep", "button", place), Align.MiddleRight, 0, 0, 130, 124);
        Sign("right", "text", NextStepButton, Align.MiddleCenter, 0, 3, 64);
        (PlayPauseButtonCanvasGroup, NextStepButtonCanvasGroup) = (PlayPauseButton.SceneObject.Add<CanvasGroup>(), NextStepButton.SceneObject.Add<CanvasGroup>());
        PlayPauseButton.Clicked.Add(HandleOnPlayPausePressed);
        NextStepButton.Clicked.Add(HandleOnNextStepPressed);
    }
}

/// <summary>An invisible display that advances the replay by a step at each tap.</summary>
public sealed class InvisibleTapReplayHud : GameModeScreen
{
    private Action? _handleOnTap;

    public void Show(Action handleOnTap)
    {
        _handleOnTap = handleOnTap;
        SetHidden(false);
    }

    public void HandleOnBackgroundTap() => _handleOnTap?.Invoke();
    /// <summary>
    /// This display reports itself as shown at any time, even before Show, and its HideInternal
    /// does nothing.
    /// </summary>
    public override bool IsHidden() => false;
    protected override void HideInternal() { }

    protected override void Build()
    {
        GuiId = GuiId.ReplayHUD;
        var area = Shape.New<HitArea>("Background", "", this).Stretch();
        // The area draws nothing of its own, but it has to be a raycast target, or the button on
        // it would get no taps.
        area.RaycastTarget = true;
        var button = area.SceneObject.Add<Button>();
        button.Target = area;
        button.Clicked.Add(HandleOnBackgroundTap);
    }
}
