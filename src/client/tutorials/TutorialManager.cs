using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Does nothing, for tutorials outside of battles.</summary>
public sealed class NullInputController : IInputController
{
    public void Subscribe(IMouseInputReceiver listener) { }
    public void Activate() { }
    public void Deactivate() { }
    public void Handle() { }
}

/// <summary>Blocks the menus until a step that leaves no choice is shown.</summary>
internal sealed class MenuInputController(Func<Component?> window) : IInputController
{
    private SceneObject? _cover;

    public void Subscribe(IMouseInputReceiver listener) { }
    public void Handle() { }
    public void Deactivate() => _cover = window() is { } place ? Shape.New<HitArea>("Before the lesson", "", place).Stretch().SceneObject : null;

    public void Activate()
    {
        if (_cover != null) EngineObject.Destroy(_cover);
        _cover = null;
    }
}

/// <inheritdoc cref="ITutorialManager"/>
public sealed class TutorialManager : ITutorialManager, IGuiTrackingEventReceiver
{
    private const int FramesBetweenLooks = 10;

    /// <summary>How many times the page is checked after a tap, which may have opened another page.</summary>
    private const int LooksAfterTap = 6;

    private readonly OrderedDictionary<string, Tutorial> _tutorials = [];
    private readonly List<(ScrollRect List, bool Vertical, bool Horizontal)> _heldStill = [];
    private readonly List<ICanBeHeldStill> _heldPlaces = [];
    private readonly UserProgression? _userProgression;
    private readonly SoundPlayer? _soundPlayer;
    private readonly MenuSystems _menuSystems = null!;
    private readonly ITracking _tracking;
    private readonly IInputController _nullInputController = new NullInputController();
    private readonly bool _isTouchScreen;
    private IInputController _currentInputController;
    private CameraMovement? _cameraMovement;
    private TutorialState? _tutorialState;
    private Action<int>? _begin;
    private int _currentBattleIndex;

    /// <summary>The remaining steps of a tutorial that was left by tapping another button, and how many times they are still looked for.</summary>
    private (List<Tutorial.TutorialPart> Steps, Tutorial Tutorial, int Looks)? _leftOut;

    /// <summary>The page on which the tutorial was seen last.</summary>
    private ScreenType? _pageOfLesson;
    private bool _isAside, _holdsLists;

    /// <summary>The place where a finger has touched the page beside all buttons.</summary>
    private Vector2? _groundTap;

    /// <param name="isTouchScreen">Whether hints show a finger instead of a pointer.</param>
    public TutorialManager(UserProgression? userProgression, SoundPlayer? soundPlayer, MenuSystems? menuSystems, ITracking tracking, bool isTouchScreen)
    {
        (_userProgression, _soundPlayer, _menuSystems, _tracking, _isTouchScreen) = (userProgression, soundPlayer, menuSystems!, tracking, isTouchScreen);
        _currentInputController = _nullInputController;
        GlobalEvents.onButtonClicked += OnButtonClicked;
    }

    public Action? OnTutorialStarted { get; set; }
    public Action? OnTutorialFinishedOneShot { get; set; }
    public Action? OnTutorialFinished { get; set; }
    public Action? OnTutorialFinishedPreDeploy { get; set; }

    /// <summary>The running tutorial; null without one.</summary>
    public Tutorial? Tutorial => _tutorialState?.GetTutorial();

    /// <summary>The step that waits for the player, or soon will.</summary>
    public Tutorial.TutorialPart? Step => _tutorialState?.Selected;
    private Completion? Pending => _tutorialState?.Pending?.completion;

    public bool IsBeforeDeploy => _tutorialState?.IsBeforeDeploy == true;
    public bool IsTutorialActive() => _tutorialState != null;
    public bool IsTutorialInSight() => _tutorialState is { IsWaitingForPage: false };

    /// <summary>Whether the tutorial waits for another page, so that it does not disturb the present one.</summary>
    public bool IsTutorialAside() => _isAside && !IsTutorialInSight();
    public bool TeachesEndOfTurn => _tutorialState?.IsAhead(TutorialType.IdleEndTurnButton, TutorialType.EndTurnButton) == true;

    public bool TakeBackButton()
    {
        if (Step is not { } step) return false;
        if (!step.dialog.HasValidConversation) return IsTutorialInSight() && !step.isFree;
        // A conversation also runs during the deployment, when other steps are hidden.
        if (_menuSystems.tutorialPopupDialogue.Get() is not { IsTalking: true } dialogue) return IsTutorialInSight();
        dialogue.Finish();
        return true;
    }

    public bool TakeEnterKey()
    {
        if (!IsTutorialInSight() || Step is not { waitsForItsMoment: true, dialog.HasValidConversation: false } || Pending is not { PressButton.Enable: false }) return false;
        if (_tutorialState!.IsSeen) CompleteStep();
        return true;
    }

    public Button? FindAskedButton() => IsTutorialInSight() && Pending?.PressButton is { Enable: true } press ? TutorialElements.Find(press.TypeId, press.DynamicId)?.Get<Button>() : null;

    public (Tutorial.TutorialPart Step, TutorialElement Element)? FindAsked() =>
        IsTutorialInSight() && Step is { } step && step.dialog.arrows.Find(static it => it.PositionType == TutorialPositionType.TutorialElement) is { } arrow
            && TutorialElements.Find(arrow.TutorialElement, arrow.TutorialElementDynamicId) is { } element ? (step, element) : null;

    public bool ShowPowerLevelSequence() => _tutorialState?.GetTutorial().specialBehaviour == SpecialBehaviour.ShowPowerLevelSequence;
    public bool HasForceMove() => Pending?.ForcedAction.Enable == true;
    public bool LeavesChoice() => Pending is not { ForcedAction: { Enable: true, IsAny: false } } && (Pending?.SelectUnit.Enable != true || Step is { isFree: true });
    public bool IsValidAction(int fromCol, int fromRow, int toCol, int toRow) => Pending is not { ForcedAction: { Enable: true } forced } || forced.Allows(fromCol, fromRow, toCol, toRow);
    /// <summary>A step that leaves the board free only ends after there was time to read it.</summary>
    public bool HasForceSelectUnit() => Pending?.SelectUnit.Enable == true && (Step is not { waitsForItsMoment: true } || _tutorialState!.IsRead);
    public bool HasForceAttackUnit() => Pending?.AttackUnit.Enable == true;
    public bool HasFinishBattleCompletion() => Pending?.FinishBattle.Enable == true;
    public bool HasResetForcedUnitSelection() => _tutorialState?.Pending?.beforeStart?.Contains(TutorialAction.ResetForceSelectedUnit) == true;
    public bool HasPreventTileInspection() => _tutorialState?.Pending?.beforeStart?.Contains(TutorialAction.PreventTileInspection) == true;
    public bool AsksToMeetEnemy() => IsTutorialInSight() && Pending?.GuiEvent is { Enable: true, GuiElementId: nameof(KalnUnitInfoBarHud) };
    public void CompleteStep() => _tutorialState?.StepNextModal();

    /// <summary>This also works while the tutorial can't point at anything, such as in the enemies' turn.</summary>
    public void CheckForNumberOfTurnStarts(int turns)
    {
        if (Step?.completion is { NrOfTurnStarts: { Enable: true } starts } && starts.TurnStarts == turns) CompleteStep();
    }

    /// <summary>Sets the tutorials. If two have the same id, the first one is used.</summary>
    public void SetTutorials(List<Tutorial> tutorials)
    {
        _tutorials.Clear();
        AddTutorials(tutorials);
    }

    /// <inheritdoc cref="SetTutorials"/>
    public void AddTutorials(List<Tutorial>? tutorials)
    {
        foreach (var tutorial in tutorials ?? []) _tutorials.TryAdd(tutorial.id, tutorial);
    }

    internal IReadOnlyList<Tutorial> All => [.. _tutorials.Values];
    public Tutorial? GetTutorial(string id) => _tutorials.GetValueOrDefault(id);
    public void InitializeBattle(CameraMovement cameraMovement) => _cameraMovement = cameraMovement;

    public void StartTutorial(Tutorial tutorial, int battleIndex, out bool didForceScreen, IInputController? inputController, Action<string>? handleStepReached)
    {
        didForceScreen = false;
        // Two tutorials would cover each other, and one without steps would never end.
        if (_tutorialState != null || tutorial.modals.Count == 0) return;
        KalnViewLogger.Log($"[Tutorial] Start tutorial: {tutorial.id}", LogTopic.Tutorial, LogLevel.Debug);
        (_currentBattleIndex, _currentInputController) = (battleIndex, inputController ?? _nullInputController);
        TutorialGlobalUIHelper globalUI = new(_menuSystems, _cameraMovement, _userProgression?.FeatureUnlocker);
        _begin = first =>
        {
            (_leftOut, _pageOfLesson, _isAside) = (null, null, false);
            foreach (var passed in tutorial.modals.Take(first)) handleStepReached?.Invoke(passed.name);
            _tutorialState = new(tutorial, [.. tutorial.modals.Skip(first).Select(CreateStep)], globalUI, handleStepReached, HandleTutorialFinished);
            _tutorialState.OnStart();
            HoldListsInSight();
        };
        _begin(0);
        if (tutorial.initialScreen == InitialScreen.Campaign)
        {
            didForceScreen = true;
            _menuSystems.navigation.ToCampaign(CampaignType.Standard);
        }
        _tracking.TutorialBegin(tutorial.id);
        OnTutorialStarted?.Invoke();
    }

    public void TriggerTutorials(TutorialTriggerType triggerType, string? triggerData, int battleIndex, IInputController? inputController, Action<string>? handleStepReached)
    {
        if (_tutorials.Values.FirstOrDefault(it => it.TriggerType == triggerType && it.TriggerData == triggerData) is { } tutorial)
            StartTutorial(tutorial, battleIndex, out _, inputController, handleStepReached);
    }

    public void TriggerTutorials(TutorialTriggerType triggerType, string? triggerData) => TriggerTutorials(triggerType, triggerData, _currentBattleIndex, _currentInputController, null);

    public void CancelTutorial()
    {
        var finished = OnTutorialFinishedOneShot;
        OnTutorialFinishedOneShot = null;
        finished?.Invoke();
        OnTutorialFinished?.Invoke();
    }

    public void Destroy()
    {
        var state = _tutorialState;
        (_tutorialState, _leftOut, _holdsLists) = (null, null, false);
        LetScroll();
        state?.Destroy();
    }

    public Action? PutAside()
    {
        if (_tutorialState is not { Selected: { } step } state || _begin is not { } begin) return null;
        var (tutorial, finished) = (state.GetTutorial(), OnTutorialFinishedOneShot);
        OnTutorialFinishedOneShot = null;
        Destroy();
        return () =>
        {
            if (_tutorialState != null) return;
            OnTutorialFinishedOneShot = finished;
            begin(tutorial.modals.IndexOf(step));
        };
    }

    /// <summary>Ends the tutorial for good, as the player does not want it. Callers that wait for its end are called.</summary>
    public void SkipTutorial()
    {
        if (_tutorialState?.GetTutorial() is not { } tutorial) return;
        _userProgression?.FeatureUnlocker.MarkTutorialAsSeen(tutorial.id);
        LeaveTutorial();
    }

    private void LeaveTutorial()
    {
        Destroy();
        CancelTutorial();
    }

    public void FollowTime(CallbackGameObject beat)
    {
        beat.OnUpdate += Update;
        beat.OnFixedUpdate += FixedUpdate;
    }

    /// <summary>Has to be called once a frame.</summary>
    public void Update()
    {
        if (_tutorialState is { } state) UpdateTutorialState(state);
        HoldListsInSight();
        foreach (var finger in Devices.Fingers) FollowTap(finger);
        if (Clock.Frame % FramesBetweenLooks != 0 || Loader.IsLoading()) return;
        if (_tutorialState == null) TakeUpAgain();
        else if (_tutorialState.IsWaitingForPage) LookForPage(_tutorialState);
        else (_isAside, _pageOfLesson) = (false, CurrentPage);
    }

    private ScreenType? CurrentPage => RunningBattle.IsActive ? null : Globals.Get()?.menuSystems?.navigation.GetCurrentScreen();

    private void LookForPage(TutorialState state)
    {
        var lesson = state.GetTutorial();
        if (lesson.comesBack && state.CanBeginAnew)
        {
            Destroy();
            _begin?.Invoke(0);
            return;
        }
        if (RunningBattle.IsActive || _menuSystems.IsPopupOpen) return;
        _isAside = state.IsElsewhere;
        // A player who has left the page of the tutorial and gone back does not want it now.
        if (_isAside && !lesson.comesBack && state.Selected is { isFree: true } && _pageOfLesson is { } page && CurrentPage is ScreenType.Home or ScreenType.BattleCampaign && CurrentPage != page)
            LeaveTutorial();
    }

    /// <summary>Continues a tutorial that was left, if the other button has led to one of its later steps.</summary>
    private void TakeUpAgain()
    {
        if (_leftOut is not var (steps, tutorial, looks)) return;
        _leftOut = looks > 1 ? (steps, tutorial, looks - 1) : null;
        if (steps.Find(TutorialState.CanBeSeen) is { } next) _begin?.Invoke(tutorial.modals.IndexOf(next));
    }

    /// <summary>Has to be called in each fixed step.</summary>
    public void FixedUpdate()
    {
        if (_tutorialState is { } state) FixedUpdateTutorialState(state);
    }

    public void UpdateTutorialState(TutorialState state) => state.Update();
    public void FixedUpdateTutorialState(TutorialState state) => state.FixedUpdate();

    public void OnButtonInteraction(GuiId guiId, ButtonGuiElementId buttonGuiElementId, ActionTypeId actionTypeId) { }

    public void OnGenericGuiInteraction(GuiId guiId, string? elementId, ActionTypeId actionTypeId)
    {
        if (_tutorialState?.Selected?.completion.GetEnabledGuiEvents().Any(it => it.IsMetBy(guiId, elementId, actionTypeId)) == true) CompleteStep();
    }

    private void OnButtonClicked(Button button)
    {
        if (_tutorialState?.Selected is not { completion.PressButton: { Enable: true } press } step) return;
        if (press.IsMetBy(TutorialElements.Of(button.SceneObject)))
        {
            // A tap on a locked hero only opens the details, so it does not end the step.
            if (button.Get<HeroWidget>()?.UnitModel?.IsLocked() != true) CompleteStep();
        }
        else if (button.GetInParents<KalnTutorialHud>() == null) GiveWay(step);
    }

    /// <summary>Leaves the tutorial, because the player has tapped something else. The tutorial comes again another time, or continues at once if the tapped button leads to a later step.</summary>
    private void GiveWay(Tutorial.TutorialPart step)
    {
        if (!step.isFree || _tutorialState is not { IsInPlace: true } state || state.GetTutorial().comesBack) return;
        // In a battle the tutorial goes on as long as it has further steps, as it would not come again.
        if (step.waitsForItsMoment && state.HasMoreToSay) return;
        var steps = state.FindHiddenSteps();
        LeaveTutorial();
        if (_tutorialState == null && steps.Count > 0) _leftOut = (steps, state.GetTutorial(), LooksAfterTap);
    }

    /// <summary>A tap beside all buttons of a page closes the tutorial's text. Boards are tapped for other reasons.</summary>
    private void FollowTap(Finger finger)
    {
        if (_tutorialState?.Selected is not { waitsForItsMoment: false, completion.PressButton.Enable: true } step) return;
        if (finger.Phase == TouchPhase.Began) _groundTap = IsGround(finger.Position) ? finger.Position : null;
        if (_groundTap is not { } began || finger.Phase != TouchPhase.Ended) return;
        _groundTap = null;
        if (Vector2.Distance(began, finger.Position) <= EventRouter.DragThreshold) GiveWay(step);

        static bool IsGround(Vector2 at) =>
            EventRouter.RaycastAll(at).Find(it => IsControl(it) || it.SceneObject.GetInParents<KalnTutorialHud>() == null) is not { } top || !IsControl(top);
        static bool IsControl(Graphic it) => it.SceneObject.GetInParents<Selectable>() != null;
    }

    private TutorialModalState CreateStep(Tutorial.TutorialPart part) => new(
        part, () => CreatePopup(part), BeforeStart, AddFunnelStep,
        _currentInputController == _nullInputController && !part.isFree ? new MenuInputController(() => _menuSystems.kalnTutorialHud.Get()) : _currentInputController, _soundPlayer);

    private TutorialPopup? CreatePopup(Tutorial.TutorialPart part)
    {
        var dialogue = part.dialog.HasValidConversation ? _menuSystems.tutorialPopupDialogue.Get() : null;
        if (dialogue != null) dialogue.OnSkipped = SkipTutorial;
        return TutorialPopup.Create(_menuSystems.kalnTutorialHud.Get()!, part, dialogue, _isTouchScreen && _userProgression?.FeatureUnlocker.IsFeatureToggleEnabled(FeatureToggle.ForceDesktopTutorials) != true, SkipTutorial);
    }

    private void AddFunnelStep(string? name)
    {
        if (!string.IsNullOrEmpty(name)) _userProgression?.userFunnelProgression.AddFunnelStep(name, _currentBattleIndex, CampaignType.Standard);
    }

    private void BeforeStart(Tutorial.TutorialPart part)
    {
        LetScroll();
        _holdsLists = false;
        foreach (var action in part.beforeStart ?? [])
        {
            switch (action)
            {
                case TutorialAction.PrepareHeroCollectionScreenForTutorial:
                    _menuSystems.heroCollection.Get()!.PrepareForTutorial();
                    HoldStill(_menuSystems.heroCollection.Get()!);
                    break;
                case TutorialAction.PrepareShopForTutorial: HoldStill(_menuSystems.shop.Get()!); break;
                case TutorialAction.PrepareCampaignScreenForTutorial: HoldStill(_menuSystems.campaignScreen.Get()!); break;
                case TutorialAction.PrepareGuildBossScreenForTutorial: HoldStill(_menuSystems.guildBossScreen.Get()!); break;
                case TutorialAction.PrepareLegendaryEventScreenForTutorial: HoldStill(_menuSystems.legendaryEventScreen.Get()!); break;
                case TutorialAction.PrepareSeasonalEventScreenForTutorial: HoldStill(_menuSystems.seasonalEventScreen.Get()!); break;
                case TutorialAction.PrepareGameModesScreenForTutorial: _menuSystems.gameModes.Get()!.PrepareForTutorial(); break;
                case TutorialAction.DisableScrollRects: _holdsLists = true; break;
                case TutorialAction.EnableScrollRects:
                    LetScroll();
                    _holdsLists = false;
                    break;
                case TutorialAction.ShowReferralInterstitial when _userProgression?.FeatureUnlocker.IsReferAFriendCompletelyDisabled() != true: _menuSystems.playerReferralInterstitialPopup.Get()!.Show(); break;
                case TutorialAction.FinishPreDeployPhase: OnTutorialFinishedPreDeploy?.Invoke(); break;
                default: break;
            }
            GlobalEvents.onTutorialAction?.Invoke(action);
        }
    }

    /// <summary>Stops lists from scrolling, but only while the step is shown. Other pages can be used as usual.</summary>
    private void HoldListsInSight()
    {
        if (!_holdsLists || _tutorialState is not { } state) return;
        if (!state.IsInPlace) LetScroll();
        else if (_heldStill.Count + _heldPlaces.Count == 0) HoldStill(SceneObject.FindAll<ScrollRect>(), SceneObject.FindAll<ICanBeHeldStill>());
    }

    /// <summary>Scrolls a page to its top and holds it there, so that the step's element stays in its place.</summary>
    private void HoldStill(Component page)
    {
        var lists = page.GetInChildren<ScrollRect>();
        foreach (var list in lists) list.NormalizedPosition = Vector2.One;
        HoldStill(lists, page.GetInChildren<ICanBeHeldStill>());
    }

    private void HoldStill(IEnumerable<ScrollRect> lists, IEnumerable<ICanBeHeldStill> maps)
    {
        foreach (var map in maps)
        {
            _heldPlaces.Add(map);
            map.IsHeldStill = true;
        }
        foreach (var list in lists)
        {
            _heldStill.Add((list, list.Vertical, list.Horizontal));
            list.Vertical = list.Horizontal = false;
        }
    }

    private void LetScroll()
    {
        foreach (var (list, vertical, horizontal) in Enumerable.Reverse(_heldStill))
            if (list != null) (list.Vertical, list.Horizontal) = (vertical, horizontal);
        _heldStill.Clear();
        foreach (var place in _heldPlaces) place.IsHeldStill = false;
        _heldPlaces.Clear();
    }

    private void HandleTutorialFinished()
    {
        if (_tutorialState?.GetTutorial() is not { } tutorial)
        {
            KalnViewLogger.Log("[Tutorial] Trying to finish current tutorial but there isn't one.", LogTopic.Tutorial, LogLevel.Warning);
            return;
        }
        KalnViewLogger.Log($"[Tutorial] Finished tutorial: {tutorial.id}", LogTopic.Tutorial, LogLevel.Debug);
        _tracking.TutorialComplete(tutorial.id);
        LeaveTutorial();
        TriggerTutorials(TutorialTriggerType.FinishTutorial, tutorial.id);
    }
}
