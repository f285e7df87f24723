using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>For tutorials outside battles.</summary>
public sealed class NullInputController : IInputController
{
    public void Subscribe(IMouseInputReceiver listener) { }
    public void Activate() { }
    public void Deactivate() { }
    public void Handle() { }
}

/// <summary>Nobody taps on in the menus before a step is seen that leaves no choice.</summary>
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

    /// <summary>Until then a page is open that somebody has gone to.</summary>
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

    /// <summary>Steps of a lesson that has just given way to another button, and how often they are still looked for.</summary>
    private (List<Tutorial.TutorialPart> Steps, Tutorial Tutorial, int Looks)? _leftOut;

    /// <summary>The page on which the lesson was seen last.</summary>
    private ScreenType? _pageOfLesson;
    private bool _isAside, _holdsLists;

    /// <summary>Where a finger has come down beside all buttons.</summary>
    private Vector2? _groundTap;

    /// <param name="isTouchScreen">Hints show a finger in place of a pointer.</param>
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

    /// <summary>None while nobody is taught.</summary>
    public Tutorial? Tutorial => _tutorialState?.GetTutorial();

    /// <summary>The step that waits for the player, or soon will.</summary>
    public Tutorial.TutorialPart? Step => _tutorialState?.Selected;
    private Completion? Pending => _tutorialState?.Pending?.completion;

    public bool IsBeforeDeploy => _tutorialState?.IsBeforeDeploy == true;
    public bool IsTutorialActive() => _tutorialState != null;
    public bool IsTutorialInSight() => _tutorialState is { IsWaitingForPage: false };

    /// <summary>It waits for another page than the one where the player is, and holds nothing up there.</summary>
    public bool IsTutorialAside() => _isAside && !IsTutorialInSight();
    public bool TeachesEndOfTurn => _tutorialState?.IsAhead(TutorialType.IdleEndTurnButton, TutorialType.EndTurnButton) == true;

    public bool TakeBackButton()
    {
        if (Step is not { } step) return false;
        if (!step.dialog.HasValidConversation) return IsTutorialInSight() && !step.isFree;
        // A talk is also heard while heroes take their places, when other steps wait out of sight.
        if (_menuSystems.tutorialPopupDialogue.Get() is not { IsTalking: true } dialogue) return IsTutorialInSight();
        dialogue.Finish();
        return true;
    }

    public Button? FindAskedButton() => IsTutorialInSight() && Pending?.PressButton is { Enable: true } press ? TutorialElements.Find(press.TypeId, press.DynamicId)?.Get<Button>() : null;

    public bool ShowPowerLevelSequence() => _tutorialState?.GetTutorial().specialBehaviour == SpecialBehaviour.ShowPowerLevelSequence;
    public bool HasForceMove() => Pending?.ForcedAction.Enable == true;
    public bool LeavesChoice() => Pending is not { ForcedAction: { Enable: true, IsAny: false } };
    public bool IsValidAction(int fromCol, int fromRow, int toCol, int toRow) => Pending is not { ForcedAction: { Enable: true } forced } || forced.Allows(fromCol, fromRow, toCol, toRow);
    /// <summary>Words that leave the board free also want to be read.</summary>
    public bool HasForceSelectUnit() => Pending?.SelectUnit.Enable == true && (Step is not { waitsForItsMoment: true } || _tutorialState!.IsRead);
    public bool HasForceAttackUnit() => Pending?.AttackUnit.Enable == true;
    public bool HasFinishBattleCompletion() => Pending?.FinishBattle.Enable == true;
    public bool HasResetForcedUnitSelection() => _tutorialState?.Pending?.beforeStart?.Contains(TutorialAction.ResetForceSelectedUnit) == true;
    public bool HasPreventTileInspection() => _tutorialState?.Pending?.beforeStart?.Contains(TutorialAction.PreventTileInspection) == true;
    public bool AsksToMeetEnemy() => IsTutorialInSight() && Pending?.GuiEvent is { Enable: true, GuiElementId: nameof(KalnUnitInfoBarHud) };
    public void CompleteStep() => _tutorialState?.StepNextModal();

    /// <summary>Also while nothing can be pointed at, such as in the enemies' turn.</summary>
    public void CheckForNumberOfTurnStarts(int turns)
    {
        if (Step?.completion is { NrOfTurnStarts: { Enable: true } starts } && starts.TurnStarts == turns) CompleteStep();
    }

    /// <summary>The first one of an id counts.</summary>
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
        // Two at once would cover each other, and one without steps could not end.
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

    /// <summary>The player does without the rest of it, and is not asked again. Whoever waits for its end goes on.</summary>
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

    /// <summary>Called once a frame.</summary>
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
        // Whoever has gone back from its page has something else in mind.
        if (_isAside && !lesson.comesBack && state.Selected is { isFree: true } && _pageOfLesson is { } page && CurrentPage is ScreenType.Home or ScreenType.BattleCampaign && CurrentPage != page)
            LeaveTutorial();
    }

    /// <summary>The other button has led to where the lesson leads, too.</summary>
    private void TakeUpAgain()
    {
        if (_leftOut is not var (steps, tutorial, looks)) return;
        _leftOut = looks > 1 ? (steps, tutorial, looks - 1) : null;
        if (steps.Find(TutorialState.CanBeSeen) is { } next) _begin?.Invoke(tutorial.modals.IndexOf(next));
    }

    /// <summary>Called in each fixed step.</summary>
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
            // Who has not joined yet is only looked at.
            if (button.Get<HeroWidget>()?.UnitModel?.IsLocked() != true) CompleteStep();
        }
        else if (button.GetInParents<KalnTutorialHud>() == null) GiveWay(step);
    }

    /// <summary>The player has something else in mind. It comes again another time, or goes on at once where that leads to a later step.</summary>
    private void GiveWay(Tutorial.TutorialPart step)
    {
        if (!step.isFree || _tutorialState is not { IsInPlace: true } state || state.GetTutorial().comesBack) return;
        // In a battle nothing leads away from what is still to be taught, and it does not come again.
        if (step.waitsForItsMoment && state.HasMoreToSay) return;
        var steps = state.FindHiddenSteps();
        LeaveTutorial();
        if (_tutorialState == null && steps.Count > 0) _leftOut = (steps, state.GetTutorial(), LooksAfterTap);
    }

    /// <summary>Whoever taps the page beside all buttons wants the words out of the way. Boards are tapped for other reasons.</summary>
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

    /// <summary>Only where the step is seen: it may wait for its page, and others can be used meanwhile.</summary>
    private void HoldListsInSight()
    {
        if (!_holdsLists || _tutorialState is not { } state) return;
        if (!state.IsInPlace) LetScroll();
        else if (_heldStill.Count + _heldPlaces.Count == 0) HoldStill(SceneObject.FindAll<ScrollRect>(), SceneObject.FindAll<ICanBeHeldStill>());
    }

    /// <summary>What a step points at stays where it is, at the top of its page.</summary>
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
