using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>The parts of the interface that are hidden while a step is shown.</summary>
[Flags]
public enum TutorialUIFlags
{
    None = 0,
    HideDefaultElementsForTutorial = 1,
    HideAdditionalElementsForDialogue = 2,
    DisableAllScrollRects = 4,
    DisableGameBoardScroll = 8,
    HideGamePauseButton = 16,
    HideConnectButton = 32,
}

/// <summary>Hides parts of the interface for the running tutorial.</summary>
public sealed class TutorialGlobalUIHelper(MenuSystems menuSystems, CameraMovement? cameraMovement, IFeatureUnlocker? featureUnlocker)
{
    private TutorialUIFlags _activeFlags;

    public void SetFlag(TutorialUIFlags flag, bool isOn) => Change(isOn ? _activeFlags | flag : _activeFlags & ~flag);
    public void ResetModalUIFlags() => Change(_activeFlags & TutorialUIFlags.HideDefaultElementsForTutorial);

    /// <summary>Shows all parts again.</summary>
    public void Clear() => Change(TutorialUIFlags.None);

    private bool Has(TutorialUIFlags flag) => (_activeFlags & flag) != 0;

    private void Change(TutorialUIFlags flags)
    {
        if (flags == _activeFlags) return;
        _activeFlags = flags;
        UpdateElements();
    }

    private void UpdateElements()
    {
        menuSystems.home.Try(home => home.HideDefaultElementsForTutorial(Has(TutorialUIFlags.HideDefaultElementsForTutorial)));
        if (cameraMovement != null) cameraMovement.ForcedInvalidMove(Has(TutorialUIFlags.DisableGameBoardScroll));
        menuSystems.BattleMenus.kalnGameHud?.Try(hud =>
        {
            hud.SetTutorialDialogueElementsVisibility(Has(TutorialUIFlags.HideAdditionalElementsForDialogue));
            hud.ShowConnectButtonWhenHidingSettingsButtonNew(featureUnlocker?.ShouldShowConnectButtonInGame() == true && !Has(TutorialUIFlags.HideConnectButton));
            hud.SetPermanentSettingsButtonVisibilityNew(true);
            hud.SetSettingsButtonVisibility(!Has(TutorialUIFlags.HideGamePauseButton));
            hud.SetSettingsButtonVisibilityNew(!Has(TutorialUIFlags.HideGamePauseButton));
        });
    }
}

/// <summary>The state of a running tutorial.</summary>
/// <param name="onFinished">Called after the last step.</param>
public sealed class TutorialState(Tutorial tutorial, List<TutorialModalState> modalStates, TutorialGlobalUIHelper globalUI, Action<string>? onStepReached, Action onFinished)
{
    private const int FramesBetweenLooks = 10;

    private readonly Queue<TutorialModalState> _queue = new(modalStates);
    private TutorialModalState? _activeModal;
    private bool _earlyComplete, _isOver, _isReached;
    private int _delay;

    public Tutorial GetTutorial() => tutorial;

    /// <summary>The selected step, which may still wait for its delay or its page.</summary>
    public Tutorial.TutorialPart? Selected => _activeModal?.Part;

    /// <summary>The step whose conditions apply now, which can be the case before it is shown.</summary>
    public Tutorial.TutorialPart? Pending => _activeModal is { IsOpen: true } modal && (modal.Part.waitsForItsMoment ? modal.IsInPlace : modal.IsActive || _delay > 0) ? modal.Part : null;
    public bool IsInPlace => _activeModal?.IsInPlace == true;
    public bool IsRead => _activeModal?.IsRead == true;
    public bool IsSeen => _activeModal?.IsSeen == true;
    public bool IsWaitingForPage => _activeModal is { IsActive: true, IsInPlace: false };

    /// <summary>Whether the open page does not have the element that the step points at.</summary>
    public bool IsElsewhere => IsWaitingForPage && Points(_activeModal!.Part) is { } arrow && !TutorialElements.IsThere(arrow.TutorialElement, arrow.TutorialElementDynamicId);

    public bool HasMoreToSay => _queue.Count > 0;

    /// <summary>Returns the later steps whose elements can't be seen now.</summary>
    public List<Tutorial.TutorialPart> FindHiddenSteps() => [.. _queue.Where(static step => !CanBeSeen(step.Part)).Select(static step => step.Part)];

    /// <summary>Whether a step that is not over yet points at one of these elements.</summary>
    public bool IsAhead(params TutorialType[] elements) =>
        modalStates.Exists(step => step.IsOpen && (step == _activeModal || _queue.Contains(step)) && step.Part.dialog.arrows.Exists(arrow => elements.Contains(arrow.TutorialElement)));

    public bool IsBeforeDeploy => _activeModal is { IsOpen: true } modal && modal.Part.isBeforeDeploy;

    public void OnStart()
    {
        globalUI.SetFlag(TutorialUIFlags.HideDefaultElementsForTutorial, true);
        TryShowModal();
    }

    /// <summary>Shows the next step, unless one is waiting for the player.</summary>
    public void TryShowModal()
    {
        if (_activeModal is not { IsOpen: true }) ShowNextModal();
    }

    /// <summary>Ends the tutorial without its remaining steps.</summary>
    public void Finish()
    {
        if (_isOver) return;
        globalUI.ResetModalUIFlags();
        _isOver = true;
        onFinished();
    }

    public void Update()
    {
        foreach (var modal in modalStates) modal.Update();
        if (IsInPlace) CountAsReached();
        if (IsWaitingForPage && Clock.Frame % FramesBetweenLooks == 0) GiveWay();
    }

    /// <summary>Whether the element of the first step can be seen again, so that the tutorial can start from there.</summary>
    public bool CanBeginAnew => _activeModal != modalStates[0] && CanBeSeen(modalStates[0].Part);

    public static bool CanBeSeen(Tutorial.TutorialPart step) => Points(step) is { } arrow && TutorialElements.Find(arrow.TutorialElement, arrow.TutorialElementDynamicId) != null;
    private static TutorialArrow? Points(Tutorial.TutorialPart step) => step.dialog.arrows is [{ PositionType: TutorialPositionType.TutorialElement } arrow, ..] ? arrow : null;

    /// <summary>Reports the step as reached. This waits until it is seen or over, as a step can wait for its page.</summary>
    private void CountAsReached()
    {
        if (_isReached) return;
        _isReached = true;
        onStepReached?.Invoke(_activeModal!.Part.name);
    }

    /// <summary>Goes on to a later step that can be seen, as the player was quicker or did something else.</summary>
    private void GiveWay()
    {
        var later = _queue.ToList().FindIndex(static step => CanBeSeen(step.Part));
        if (later < 0) return;
        for (; later > 0; later--) onStepReached?.Invoke(_queue.Dequeue().Part.name);
        StepNextModal();
    }

    public void FixedUpdate()
    {
        if (_isOver) return;
        if (_delay > 0)
        {
            if (--_delay > 0 || _activeModal == null) return;
            if (!_earlyComplete)
            {
                _activeModal.SetBlockInput(false);
                _activeModal.Show(ShowNextModal);
            }
            _earlyComplete = false;
        }
        // A step that was over before it was shown is not reported.
        else TryShowModal();
    }

    /// <summary>Ends the selected step after its condition was met, and goes on to the next one.</summary>
    public void StepNextModal()
    {
        if (_activeModal is not { } modal || !modal.IsOpen) return;
        CountAsReached();
        _earlyComplete = !modal.IsActive && _delay > 0;
        globalUI.ResetModalUIFlags();
        modal.Close();
    }

    /// <summary>Removes everything that the tutorial shows.</summary>
    public void Destroy()
    {
        _isOver = true;
        _activeModal?.SetBlockInput(false);
        foreach (var modal in modalStates) modal.Destroy();
        globalUI.Clear();
    }

    private void ShowNextModal()
    {
        if (_isOver) return;
        globalUI.ResetModalUIFlags();
        if (_queue.TryDequeue(out var next)) ShowModal(next);
        else Finish();
    }

    private void ShowModal(TutorialModalState modal)
    {
        var part = modal.Part;
        (_activeModal, _isReached) = (modal, false);
        tutorial.SetCurrentModal(part);
        bool Has(TutorialAction action) => part.beforeStart?.Contains(action) == true;
        globalUI.SetFlag(TutorialUIFlags.DisableGameBoardScroll, !Has(TutorialAction.EnableGameBoardScroll));
        globalUI.SetFlag(TutorialUIFlags.HideGamePauseButton, !Has(TutorialAction.EnableGamePauseMenu));
        globalUI.SetFlag(TutorialUIFlags.HideConnectButton, Has(TutorialAction.HideConnectButton));
        if (part.dialog.HasValidConversation) globalUI.SetFlag(TutorialUIFlags.HideAdditionalElementsForDialogue, true);
        else if (part.delay < 1)
        {
            modal.Show(ShowNextModal);
            if (IsInPlace) CountAsReached();
            return;
        }
        _delay = Math.Max(1, part.delay);
        modal.SetBlockInput(part.blockInputDuringDelay);
    }
}

/// <summary>One step of a running tutorial, with its display.</summary>
/// <param name="createPopup">Called when the step is first shown.</param>
/// <param name="beforeStart">Does the step's actions before it is shown.</param>
/// <param name="addFunnelStep">Called for each step and line that has ended and has a tracking name.</param>
public sealed class TutorialModalState(
    Tutorial.TutorialPart tutorialPart, Func<TutorialPopup?> createPopup, Action<Tutorial.TutorialPart> beforeStart, Action<string?> addFunnelStep, IInputController inputController,
    SoundPlayer? soundPlayer)
{
    /// <summary>The seconds until the player can close the step, so that quick taps do not close it unread.</summary>
    private const float TimeToRead = 3;

    /// <summary>The seconds until a key can be meant for the text.</summary>
    private const float TimeToSee = 1;

    private TutorialPopup? _tutorialPopup;
    private Action? _onClose;
    private float _buttonDelay = TimeToRead;
    private bool _isInputBlocked, _isHeard;

    public Tutorial.TutorialPart Part => tutorialPart;

    /// <summary>Whether the step is being shown.</summary>
    public bool IsActive { get; private set; }

    /// <summary>Whether the player can see the element that the step points at.</summary>
    public bool IsInPlace => IsActive && _tutorialPopup != null && !_tutorialPopup.IsOutOfPlace;

    /// <summary>Whether there was enough time to read the text.</summary>
    public bool IsRead => _buttonDelay <= 0;

    /// <summary>Whether the text has been there long enough to be noticed.</summary>
    public bool IsSeen => _buttonDelay <= TimeToRead - TimeToSee;

    /// <summary>Whether the step is not over.</summary>
    public bool IsOpen { get; private set; } = true;

    public void Show(Action onClose)
    {
        beforeStart(tutorialPart);
        (_onClose, IsActive) = (onClose, true);
        Appear();
    }

    private void Appear()
    {
        _tutorialPopup = createPopup();
        if (_tutorialPopup != null) _tutorialPopup.Show(Close, line => addFunnelStep(line.trackingStepName));
    }

    public void Update()
    {
        if (!IsActive) return;
        // A step that was removed together with its scene is shown again in the next one, unless that has tutorials of its own.
        if (!Loader.IsLoading())
        {
            if (_tutorialPopup == null) Appear();
            else if (_tutorialPopup.IsCutShort)
            {
                Close();
                return;
            }
        }
        if (!_isHeard && IsInPlace)
        {
            // The sound is played when the text is first seen. A conversation has a sound of its own.
            _isHeard = true;
            if (!tutorialPart.dialog.HasValidConversation) soundPlayer?.OnTutorialPopup();
        }
        if (_buttonDelay > 0 && (!tutorialPart.waitsForItsMoment || IsInPlace)) _buttonDelay -= Clock.RealDelta;
        if (_tutorialPopup != null) _tutorialPopup.EnableCloseButton(_buttonDelay <= 0);
    }

    public void SetBlockInput(bool block)
    {
        if (block == _isInputBlocked) return;
        _isInputBlocked = block;
        if (block) inputController.Deactivate();
        else inputController.Activate();
    }

    public void Close()
    {
        if (!IsOpen) return;
        var wasActive = IsActive;
        (IsOpen, IsActive) = (false, false);
        SetBlockInput(false);
        if (_tutorialPopup != null) _tutorialPopup.Hide();
        if (wasActive) _onClose?.Invoke();
        addFunnelStep(tutorialPart.trackingStepName);
    }

    public void Destroy()
    {
        if (_tutorialPopup != null) _tutorialPopup.Leave();
        _tutorialPopup = null;
    }
}
