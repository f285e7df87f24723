using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>Converts touches to actions of the player. The effect of a touch depends on the present state. Each change of the state clears the marks on the board first.</summary>
public sealed class UnitSelectionFsm : IUnitSelectionFsmStateChanger, IBackButtonControlled, IDisposable
{
    private readonly SelectionServices _services;
    private readonly IBackButtonManager _backButtonManager;
    private readonly IKalnLogger _logger;

    public UnitSelectionFsm(
        IStateMachineActions actions, IMatchState state, IVisualBattleQuery visualBattleQuery, ITimeQuery? timeQuery, ITouchInformation touchInformation,
        IBackButtonManager backButtonManager, IGameModeSource gameModeSource, IKalnLogger logger)
    {
        _services = new(this, actions, state, visualBattleQuery, timeQuery, touchInformation, gameModeSource);
        (_backButtonManager, _logger) = (backButtonManager, logger);
        actions.SelectedAbilityChanged += AbilityTapped;
        actions.AbilitySelfCasted += AbilitySelfCasted;
        actions.OnEndTurnButtonTapped += EndTurn;
        backButtonManager?.Register(this);
    }

    /// <summary>The present state; null before the first transition.</summary>
    public ISelectionState? CurrentState { get; private set; }

    public bool IsPopup => false;
    public bool ShouldBeAlwaysOnTop => false;

    private IStateMachineActions Actions => _services.Actions;

    /// <summary>Whether the match is over. After a surrender some turns may still be shown, which must not change the state any more.</summary>
    private bool IsOver => CurrentState is MatchEndedState;

    /// <summary>The place and the entity of a touch that began before the player's turn. They are used if the turn begins before the finger is lifted.</summary>
    private (Vector3 At, IEntity? Entity) _touched;
    private bool _isTouching, _hasTurnBegun;

    /// <summary>The player's hero who was tapped after the turn had been announced, and before it began. He is chosen when it does.</summary>
    private (Vector3 At, IEntity Hero)? _early;

    /// <summary>The seconds for which the finger has rested on an entity; null when it has moved away.</summary>
    private float? _staysFor;
    private float _lastSeen;

    /// <summary>Whether the touch was long, so that it asks for a description.</summary>
    private bool _isReading;

    public void HandleMouseButtonDownThisFrame(Vector3 position, IEntity? entity)
    {
        (_touched, _isTouching, _hasTurnBegun) = ((position, entity), true, false);
        (_staysFor, _lastSeen, _isReading, _early) = (0, Clock.RealNow, false, null);
        CurrentState?.LetGoOfFinger(entity);
        CurrentState?.OnFingerDownThisFrame(position, entity);
    }

    public void HandleMouseButtonUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
    {
        var isMeant = !_isReading;
        // A tap during which the turn has begun belongs to this turn.
        if (isMeant && _hasTurnBegun && entityHit == _touched.Entity && !_services.TouchInformation.ShouldMoveCamera(position)) CurrentState?.OnFingerDownThisFrame(_touched.At, entityHit);
        (_isTouching, _hasTurnBegun, _isReading) = (false, false, false);
        var query = _services.VisualBattleQuery;
        if (isMeant && CurrentState is AiTurnState or AiTurn_ForbiddenCameraMovementState && query.GetCurrentPlayerEntityId() == query.PlayerIdOfHumanOnThisDevice() && query.ClickableUnit(entityHit) is { } hero && query.IsControlledByHumanPlayer(hero))
            _early = (position, hero);
        if (isMeant) CurrentState?.OnFingerUpThisFrame(position, entityHit, tileHit);
    }

    public void HandleMouseButtonHeldDown(Vector3 position, IEntity? entity)
    {
        // Without a selected hero the player may still be about to drag the board.
        if (_isReading && _services.VisualBattleQuery.SelectedUnit == null && _services.TouchInformation.ShouldMoveCamera(position)) _isReading = false;
        if (!_isReading && !TryRead(position, entity)) CurrentState?.OnFingerHeldDown(position, entity);
    }

    /// <summary>Describes the touched entity after a long touch, and ignores the release. While a hero is selected, a short tap would aim at a unit or move him to a tile.</summary>
    private bool TryRead(Vector3 position, IEntity? entity)
    {
        // The seconds of a long touch, whatever the speed of the battle. Longer frames count only partly, because the finger may have been lifted meanwhile.
        const float LongPress = 0.5f, LongestFrame = 0.1f;
        if (entity == null || entity != _touched.Entity || _services.TouchInformation.ShouldMoveCamera(position)) _staysFor = null;
        var now = Clock.RealNow;
        _staysFor += MathF.Min(now - _lastSeen, LongestFrame);
        _lastSeen = now;
        var (query, state) = (_services.VisualBattleQuery, _services.State);
        if (entity == null || !(_staysFor >= LongPress) || query.HasForceAttackUnit()) return false;
        // An object on a tile is described together with the tile.
        var tile = entity.IsTile() ? entity : entity.IsSteppable() ? entity.GetMainTile(state) : null;
        if (tile == null ? !entity.IsUnit() : !tile.IsEmptyOrSteppable(state)) return false;
        if (query.SelectedUnit is { } chosen && query.IsControlledByCurrentPlayer(chosen))
        {
            if (chosen == entity || query.IsTutorialExpectingAction(chosen.GetMainTile(state), tile ?? entity.GetMainTile(state))) return false;
            if (tile != null) Actions.ShowTileInfoHud(tile);
            else Actions.ShowUnitInfoBar(entity);
        }
        else if (tile != null && CurrentState is NothingSelected.NormalState or InspectionState && !query.HasPreventTileInspection()) InspectTile(tile);
        else return false;
        return _isReading = true;
    }

    public void HandleMouseScroll() => CurrentState?.OnMouseScroll();

    /// <summary>Describes the entity below a resting mouse like a tap would do. Its reach is marked only while nothing is selected.</summary>
    public void HandlePointerRest(IEntity? entity) => Actions.Glance(entity, hasMarks: CurrentState?.GetType() == typeof(NothingSelected.NormalState));
    public void HandleOnBackButtonPressed() => CurrentState?.HandleOnBackButtonPressed();
    public bool WouldUnregisterFromManagerIfBackButtonWerePressed() => false;

    public void Dispose()
    {
        Actions.SelectedAbilityChanged -= AbilityTapped;
        Actions.AbilitySelfCasted -= AbilitySelfCasted;
        Actions.OnEndTurnButtonTapped -= EndTurn;
        _backButtonManager?.Unregister(this);
    }

    // Turns and the match
    public void UnitDeployment() => ChangeTo(new UnitDeployment.UnitDeploymentState(_services)).Enter();
    public void PlayerTurn()
    {
        ChangeTo(new PlayerTurnState(_services)).Enter();
        _hasTurnBegun = _isTouching;
    }

    public void WaitForPlayerTurnToVisuallyEnd()
    {
        if (!IsOver) ChangeTo(new WaitingForPlayerTurnToEndVisuallyState(_services)).Enter();
    }

    public void NothingSelectedOrWaitForPlayerTurnToVisuallyEnd()
    {
        if (IsOver) return;
        if (IsTurnShown) ChangeTo(new NothingSelected.NormalState(_services)).Enter();
        else WaitForPlayerTurnToVisuallyEnd();
    }

    /// <summary>Whether the board shows the current turn of the battle, which may be further.</summary>
    private bool IsTurnShown => _services is { VisualBattleQuery: var query, State: var state }
        && query.GetCurrentPlayerEntityId() == state.GetCurrentPlayerEntityId() && query.AmountOfTurnsStartedByCurrentPlayer == state.TurnsStartedByCurrentPlayer();

    public void StartTurn(bool isCurrentPlayerHumanControlled, bool useSyncPvpEnemyTurnInputState)
    {
        if (IsOver) return;
        var early = _early;
        _early = null;
        if (isCurrentPlayerHumanControlled && _services.GameModeSource?.Options.OnlyAllowInspection == true) OnlyInspect();
        else if (isCurrentPlayerHumanControlled)
        {
            PlayerTurn();
            if (early is not { } tap) return;
            CurrentState?.OnFingerDownThisFrame(tap.At, tap.Hero);
            CurrentState?.OnFingerUpThisFrame(tap.At, tap.Hero, tap.Hero.GetMainTile(_services.State));
        }
        else if (useSyncPvpEnemyTurnInputState) NothingSelected_SyncPvp();
        else AiTurn();
    }

    public void StartMatch(bool skipUnitDeployment) => ChangeTo(new StartingBattleState(_services)).Enter(skipUnitDeployment);

    public void FinishMatch()
    {
        _services.VisualBattleQuery.CompleteFinishBattleTutorial();
        ChangeTo(new MatchEndedState(_services)).Enter();
    }

    /// <summary>Hands the player's turn over to the computer, or back to him. His selection is cleared.</summary>
    public void ChangeLeader(bool isComputer)
    {
        if (IsOver || CurrentState is null or KalnClient.UnitDeployment.UnitDraftingState) return;
        LetGo();
        if (!isComputer)
        {
            // The turn may have begun while the computer was playing, when the marks are hidden.
            if (CurrentState is not WaitingForPlayerTurnToEndVisuallyState) Actions.ShowTemporarilyHiddenZoneOfTerror();
            return;
        }
        Actions.TemporarilyHideZoneOfTerror();
        ChangeTo(new AiTurnState(_services));
        Actions.HighlightAllCurrentPlayerUnitsAsAiTurn();
    }

    public void AiTurn() => ChangeTo(new AiTurnState(_services)).Enter();
    public void AiTurn_ForbiddenCameraMovement() => ChangeTo(new AiTurn_ForbiddenCameraMovementState(_services)).Enter();

    // States without a selection, or with an inspected unit
    public void NothingSelected_ForbiddenCameraMovement(IEntity? entityHit) => ChangeTo(new NothingSelected.Swipe_ForbiddenCameraMovement(_services)).Enter(entityHit);
    public void NothingSelected_MoveCamera(Vector3 position) => ChangeTo(new NothingSelected.Swipe_MovingCamera(_services)).Enter(position);
    public void NothingSelected_MoveCameraWithScrollWheel() => ChangeTo(new NothingSelected.Swipe_MovingCamera(_services)).EnterWithScrollWheel();
    public void InspectEnemy(IEntity unit) => ChangeTo(new InspectEnemyState(_services)).Enter(unit);
    public void InspectMachine(IEntity machine) => ChangeTo(new InspectMachineState(_services)).Enter(machine);
    public void InspectTile(IEntity? tile) => ChangeTo(new InspectTileState(_services)).Enter(tile);
    public void OnlyInspect() => ChangeTo(new OnlyInspectState(_services)).Enter();
    public void OnlyInspect_InspectUnit(IEntity unit) => ChangeTo(new OnlyInspectState_InspectUnit(_services)).Enter(unit);
    public void OnlyInspect_InspectTile(IEntity tile) => ChangeTo(new OnlyInspectState_InspectTile(_services)).Enter(tile);
    public void InspectUnit_SyncPvp(IEntity unit) => ChangeTo(new SyncPvpEnemyTurn_InspectUnitState(_services)).Enter(unit);
    public void InspectMachine_SyncPvp(IEntity machine) => ChangeTo(new SyncPvpEnemyTurn_InspectMachineState(_services)).Enter(machine);
    public void NothingSelected_SyncPvp(IEntity? inspected = null) => ChangeTo(new SyncPvpEnemyTurnState(_services)).Enter(inspected);

    // Own units
    public void OwnUnit_DidntMove_DidntAttack_FingerDownFirstTime(IEntity unit) => EnterOwn(unit, new OwnUnit_didntMove_didntAttack.FingerDownOnUnitForFirstTime(_services));
    public void OwnUnit_DidntMove_DidntAttack_UnitSelected(IEntity unit, bool forceStaySelected) =>
        EnterOwn(unit, new OwnUnit_didntMove_didntAttack.UnitNormallySelected(_services, forceStaySelected));
    public void OwnUnit_DidntMove_DidntAttack_FingerDownSecondTime(IEntity unit) => EnterOwn(unit, new OwnUnit_didntMove_didntAttack.FingerDownOnUnitForSecondTime(_services));
    public void OwnUnit_Moved_DidntAttack_FingerDownFirstTime(IEntity unit) => EnterOwn(unit, new OwnUnit_moved_didntAttack.FingerDownOnUnitForFirstTime(_services));
    public void OwnUnit_Moved_DidntAttack_UnitSelected(IEntity unit, bool forceStaySelected, bool hasJustMoved = false) =>
        EnterOwn(unit, new OwnUnit_moved_didntAttack.UnitNormallySelected(_services, forceStaySelected, hasJustMoved));
    public void OwnUnit_Moved_DidntAttack_FingerDownSecondTime(IEntity unit) => EnterOwn(unit, new OwnUnit_moved_didntAttack.FingerDownOnUnitForSecondTime(_services));
    public void OwnUnit_DidntMove_DidAttack_FingerDownFirstTime(IEntity unit) => EnterOwn(unit, new OwnUnit_didntMove_didAttack.FingerDownOnUnitForFirstTime(_services));
    public void OwnUnit_DidntMove_DidAttack_UnitSelected(IEntity unit, bool forceStaySelected) => EnterOwn(unit, new OwnUnit_didntMove_didAttack.UnitNormallySelected(_services));
    public void OwnUnit_DidntMove_DidAttack_FingerDownSecondTime(IEntity unit) => EnterOwn(unit, new OwnUnit_didntMove_didAttack.FingerDownOnUnitForSecondTime(_services));
    public void OwnUnitWhichDidMoveAndDidAttack(IEntity unit) => ChangeTo(new OwnUnit_moved_and_attacked(_services)).Enter(unit);

    // Own machines
    public void OwnMachine_HasActionLeft_FingerDownFirstTime(IEntity machine) => ChangeTo(new MachineSelection.FingerDownOnMachineForFirstTime(_services)).Enter(machine);
    public void OwnMachine_HasActionLeft_FingerDownSecondTime(IEntity machine) => ChangeTo(new MachineSelection.FingerDownOnMachineForSecondTime(_services)).Enter(machine);
    public void OwnMachine_HasActionLeft_MachineSelected(IEntity machine) => ChangeTo(new MachineSelection.MachineNormallySelected(_services)).Enter(machine);
    public void OwnMachine_HasNoActionLeft_MachineSelected(IEntity machine) => ChangeTo(new MachineSelection_NoAction.MachineSelected(_services)).Enter(machine);

    // States in which an action is being chosen
    public void SuggestMovementTile(IEntity unit, IEntity? target, IEntity? suggestedMovementTile, IEntity? chosenTile = null) =>
        ChangeTo(new MovementSuggestionState(_services, chosenTile)).Enter(unit, target, suggestedMovementTile);
    public void SelectMovementTarget(IEntity unit, IEntity tile) => ChangeTo(new MovementTargetSelectedState(_services)).Enter(unit, tile);
    public void Swipe_MovementSuggestion(IEntity unit, IEntity target) => ChangeTo(new Swipe_MovementSuggestion(_services)).Enter(unit, target);
    public void Swipe_AttackTargetSelected(IEntity unit, IEntity target) => ChangeTo(new Swipe_AttackTargetSelected(_services)).Enter(unit, target);
    public void Swipe_MovementTargetSelected(IEntity unit, IEntity tile) => ChangeTo(new Swipe_MovementTargetSelected(_services)).Enter(unit, tile);

    // Drafting
    public void UnitDrafting(
        EntityId playerId, DraftMode draftMode, TeamWithPlayerIndex player, PlayerType playerType, List<int> unitDraftingIndices,
        EntityId selectedSpawnPointId, EntityId originalSpawnPointId)
    {
        if (IsOver) return;
        ChangeTo(new UnitDeployment.UnitDraftingState(_services)).Enter(
            playerId, draftMode, player, playerType, unitDraftingIndices, selectedSpawnPointId, originalSpawnPointId);
    }

    public void UpdateDraftingState(EntityId playerId, PlayerType playerType, List<int> unitDraftingIndices) =>
        (CurrentState as UnitDeployment.UnitDraftingState)?.UpdateDraftingOptions(playerId, playerType, unitDraftingIndices);

    private void AbilityTapped(IUnitAbility ability) => CurrentState?.AbilityTapped(ability);
    private void AbilitySelfCasted(IUnitAbility ability) => CurrentState?.AbilitySelfCasted(ability);

    private void EndTurn()
    {
        Actions.HideEndTurnButton();
        if (IsTurnShown) Actions.EndTurn();
        LetGo();
    }

    private void LetGo()
    {
        Actions.DeselectTile();
        Actions.DeselectUnit();
        NothingSelectedOrWaitForPlayerTurnToVisuallyEnd();
    }

    private T ChangeTo<T>(T state) where T : ISelectionState
    {
        _logger?.AddBreadcrumb(LogTopic.BattleFSM, "Changing state to {0}", state);
        CurrentState?.Leave();
        Actions.QueueHideEverything();
        CurrentState = state;
        return state;
    }

    private void EnterOwn(IEntity unit, BaseUnitSelectionState state)
    {
        if (_services.VisualBattleQuery.IsControlledByHumanPlayer(unit) || Actions.IsControllingEnemies()) ChangeTo(state).Enter(unit);
        else _logger?.Log("Trying to select a non-human controlled unit as owned unit", LogTopic.BattleFSM, LogLevel.Warning);
    }
}
