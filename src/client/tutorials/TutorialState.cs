using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>What the interface does without while a step is shown.</summary>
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

/// <summary>Keeps the interface as the running tutorial wants it.</summary>
public sealed class TutorialGlobalUIHelper(MenuSystems menuSystems, CameraMovement? cameraMovement, IFeatureUnlocker? featureUnlocker)
{
    private TutorialUIFlags _activeFlags;

    public void SetFlag(TutorialUIFlags flag, bool isOn) => Change(isOn ? _activeFlags | flag : _activeFlags & ~flag);
    public void ResetModalUIFlags() => Change(_activeFlags & TutorialUIFlags.HideDefaultElementsForTutorial);

    /// <summary>Everything is as it was.</summary>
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

/// <summary>A tutorial that runs.</summary>
/// <param name="onFinished">No step is left.</param>
public sealed class TutorialState(Tutorial tutorial, List<TutorialModalState> modalStates, TutorialGlobalUIHelper globalUI, Action<string>? onStepReached, Action onFinished)
{
    private const int FramesBetweenLooks = 10;

    private readonly Queue<TutorialModalState> _queue = new(modalStates);
    private TutorialModalState? _activeModal;
    private bool _earlyComplete, _isOver, _isReached;
    private int _delay;

    public Tutorial GetTutorial() => tutorial;

    /// <summary>The selected step; it may still be waiting for its turn to be seen.</summary>
    public Tutorial.TutorialPart? Selected => _activeModal?.Part;

    /// <summary>What it forces holds already before it is seen.</summary>
    public Tutorial.TutorialPart? Pending => _activeModal is { IsOpen: true } modal && (modal.Part.waitsForItsMoment ? modal.IsInPlace : modal.IsActive || _delay > 0) ? modal.Part : null;
    public bool IsInPlace => _activeModal?.IsInPlace == true;
    public bool IsRead => _activeModal?.IsRead == true;
    public bool IsWaitingForPage => _activeModal is { IsActive: true, IsInPlace: false };

    /// <summary>What the step points at is not on the page that is open.</summary>
    public bool IsElsewhere => IsWaitingForPage && Points(_activeModal!.Part) is { } arrow && !TutorialElements.IsThere(arrow.TutorialElement, arrow.TutorialElementDynamicId);

    public bool HasMoreToSay => _queue.Count > 0;

    /// <summary>Those after the selected one that cannot be seen now.</summary>
    public List<Tutorial.TutorialPart> FindHiddenSteps() => [.. _queue.Where(static step => !CanBeSeen(step.Part)).Select(static step => step.Part)];

    /// <summary>A step that is not over yet points at one of these.</summary>
    public bool IsAhead(params TutorialType[] elements) =>
        modalStates.Exists(step => step.IsOpen && (step == _activeModal || _queue.Contains(step)) && step.Part.dialog.arrows.Exists(arrow => elements.Contains(arrow.TutorialElement)));

    public bool IsBeforeDeploy => _activeModal is { IsOpen: true } modal && modal.Part.isBeforeDeploy;

    public void OnStart()
    {
        globalUI.SetFlag(TutorialUIFlags.HideDefaultElementsForTutorial, true);
        TryShowModal();
    }

    /// <summary>Does nothing while a step waits for the player.</summary>
    public void TryShowModal()
    {
        if (_activeModal is not { IsOpen: true }) ShowNextModal();
    }

    /// <summary>What is left of it does not come any more.</summary>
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

    /// <summary>The player is back where it began.</summary>
    public bool CanBeginAnew => _activeModal != modalStates[0] && CanBeSeen(modalStates[0].Part);

    public static bool CanBeSeen(Tutorial.TutorialPart step) => Points(step) is { } arrow && TutorialElements.Find(arrow.TutorialElement, arrow.TutorialElementDynamicId) != null;
    private static TutorialArrow? Points(Tutorial.TutorialPart step) => step.dialog.arrows is [{ PositionType: TutorialPositionType.TutorialElement } arrow, ..] ? arrow : null;

    /// <summary>One that waits for its page has told nobody anything yet.</summary>
    private void CountAsReached()
    {
        if (_isReached) return;
        _isReached = true;
        onStepReached?.Invoke(_activeModal!.Part.name);
    }

    /// <summary>The player was quicker than the step, or did something else.</summary>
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
        // One that was over before it was seen tells nobody.
        else TryShowModal();
    }

    /// <summary>What the selected step waited for has happened.</summary>
    public void StepNextModal()
    {
        if (_activeModal is not { } modal || !modal.IsOpen) return;
        CountAsReached();
        _earlyComplete = !modal.IsActive && _delay > 0;
        globalUI.ResetModalUIFlags();
        modal.Close();
    }

    /// <summary>Nothing of it is left.</summary>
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

/// <summary>One step of a tutorial that runs, with what it shows.</summary>
/// <param name="createPopup">Called when the step is first seen.</param>
/// <param name="beforeStart">Does what the step asks for before it is seen.</param>
/// <param name="addFunnelStep">Told of each step and line that has ended and has a name for it.</param>
public sealed class TutorialModalState(
    Tutorial.TutorialPart tutorialPart, Func<TutorialPopup?> createPopup, Action<Tutorial.TutorialPart> beforeStart, Action<string?> addFunnelStep, IInputController inputController,
    SoundPlayer? soundPlayer)
{
    /// <summary>Until the player can close it: who taps on has not read it.</summary>
    private const float TimeToRead = 3;

    private TutorialPopup? _tutorialPopup;
    private Action? _onClose;
    private float _buttonDelay = TimeToRead;
    private bool _isInputBlocked, _isHeard;

    public Tutorial.TutorialPart Part => tutorialPart;

    /// <summary>It can be seen.</summary>
    public bool IsActive { get; private set; }

    /// <summary>The player sees what it points at.</summary>
    public bool IsInPlace => IsActive && _tutorialPopup != null && !_tutorialPopup.IsOutOfPlace;

    /// <summary>There was time to read it.</summary>
    public bool IsRead => _buttonDelay <= 0;

    /// <summary>It is not over.</summary>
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
        // What a scene took with it comes again in the next one, unless that has lessons of its own.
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
            // Words may wait for their page or moment. A conversation has a sound of its own.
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
