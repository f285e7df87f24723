/*
 * Turns the messages of the battle's runner into what is seen on the board and feeds the player's
 * input back into the battle. Messages go from the runner through a generator into an execution
 * queue, whose handlers change the views kept here by entity. Input goes through an adapter to the
 * unit selection state machine, which queues presentation actions. The constructor wires these
 * services, Initialize builds the board, and Enable then starts input and deployment or the match.
 * From then on Update runs playback, input, queued actions and views in a fixed order each frame.
 * Clear empties the board so that Initialize can build another, while Dispose is final.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The root of a battle's view. It owns the services of the presentation, knows every view on the board, and updates playback, input, views and the computer's turns in each frame.</summary>
public sealed partial class KalnGameViews : IKalnGameViews, IDisposable
{
    /// <summary>
    /// Names the group of asset bundles that Clear unloads through UnloadAssetBundles.
    /// </summary>
    private const string AssetBundleGroup = "BATTLE";
    internal const int SwipeThresholdInPixels = 30;

    private readonly BattleStage _stage;
    private readonly BattleLook _look;
    private readonly KalnRunner _runner = null!;
    private readonly BattleConfiguration _configuration;
    private readonly IReplayProvider _replayProvider;
    private readonly IGameModeSource _gameModeSource = null!;
    private readonly KalnGameHud _hud;
    private readonly IWidgetPool _widgetPool;
    private readonly SoundPlayer _soundPlayer;
    private readonly Settings _settings;
    private readonly Behaviour _routineStarter;
    private readonly CameraMovement _cameraMovement;
    private readonly MatchView _matchView;
    private readonly IScreenVisibilityManager? _visibilityManager;
    private readonly IKalnLogger _logger;
    private readonly IMatchState _state;

    private readonly KalnUnitViewPool _pool;
    private readonly Effects _effects;
    private readonly ConfirmationCheckmark _confirmationCheckmark;
    private readonly StateMachineActions _stateMachineActions;
    private readonly UnitSelectionFsm _unitSelectionFsm;
    private readonly KalnInputController _input;
    private readonly StepHandlerFactory _stepHandlerFactory;
    private readonly GroupHandlerFactory _groupHandlerFactory;
    private readonly MessageExecutionQueue _messageExecutionQueue;
    private readonly MessageGenerator _messageGenerator;
    private readonly SceneObject _unitSpotlightHolder = new("UnitSpotlightHolder");

    /// <summary>In the order in which the players joined.</summary>
    private readonly List<EntityId> _humanPlayerEntityIds = [];

    // In the order in which the units came, because their animations may follow that order.
    private readonly OrderedDictionary<EntityId, UnitView> _unitViews = [];
    private readonly OrderedDictionary<EntityId, MachineView> _machineViews = [];
    private readonly OrderedDictionary<EntityId, TileView> _tileViews = [];
    private readonly OrderedDictionary<string, PlaceholderUnitView> _placeholderUnitViews = [];
    /// <summary>
    /// Step messages kept by entity id. They are dropped together with the unit views in
    /// ClearUnits, so none of them outlives the units of its battle.
    /// </summary>
    private readonly Dictionary<EntityId, StepMessage> _pendingUnitViews = [];
    /// <summary>
    /// The two maps are emptied by different steps: the tile meshes by ClearMeshToTile, the
    /// platforms by DisposeBoardView, because the platforms are loaded by the board view.
    /// </summary>
    private readonly Dictionary<SceneObject, IEntity> _meshToTile = [], _platformToMachine = [];
    private readonly Dictionary<AxialCoordinate, IEntity> _coordinatesToTile = [];
    private readonly List<AbilityVisualsActions> _globalVisuals = [];

    /// <summary>A copy of the list, because views are added and removed during the update.</summary>
    private readonly List<AUnitView> _unitsToUpdate = [];
    private readonly ElbowRoom _elbowRoom = new();

    /// <summary>
    /// Not readonly, because Dispose sets it to null as its last act. Whatever uses it afterwards
    /// must check _isDisposed first.
    /// </summary>
    private VisualBattleQuery _visualBattleQuery;
    private BattleConfigBoardConfiguration _boardConfig = null!;
    private KalnBoardView? _boardView;
    /// <summary>
    /// _isLoaded goes on with Initialize and off with Clear, so it can change several times.
    /// _isDisposed is set once and never goes back.
    /// </summary>
    private bool _isLoaded, _isDisposed;

    /// <summary>
    /// The order matters: many services take this object or one another as arguments, so each is
    /// created after those it receives. The services hold a reference to this object before it is
    /// complete, so a new field that they read must be set before the call that may read it.
    /// </summary>
    public KalnGameViews(KalnMainView mainView, BattleInView battle, BattleStage stage, BattleLook look, BattleScreens screens, BattleDevice device)
    {
        (_replayProvider, _stage, _look, _visibilityManager) = (mainView, stage, look, screens.Visibility);
        (_runner, _configuration, _gameModeSource, _visualBattleQuery, _matchView) = (battle.Runner!, battle.Configuration!, battle.Mode!, battle.Query!, battle.Match);
        (_hud, _widgetPool, _cameraMovement) = (screens.Hud, screens.Widgets, stage.Movement);
        (_soundPlayer, _settings, _routineStarter, _logger, ScrollWheelSpeed) = (device.Sounds, device.Settings!, device.Routines, device.Logger!, device.ScrollWheelSpeed);
        var (runner, hud, gameModeSource, visualBattleQuery, matchView) = (_runner, _hud, _gameModeSource, _visualBattleQuery, _matchView);
        _state = runner.Match.GetState();
        var visuals = look.Universe.VisualConfiguration;

        _effects = new(visuals.BlockedAttackParticle, stage.Timelines, _soundPlayer);
        _pool = new(look.Setup, screens.UnitHuds, stage.Camera);
        visualBattleQuery.SetKalnGameViews(this);
        screens.Flyouts.SetupBattle(stage.Camera.MainCamera);

        BoardSelection boardSelection = new();
        visualBattleQuery.SetBoardSelection(boardSelection);
        _stateMachineActions = new(
            hud, this, visualBattleQuery, _state, runner, _cameraMovement, boardSelection, matchView, _configuration, look.Universe.SpawnPoint,
            look.Universe.MachineOfWarSpawnPoint, mainView, screens.Flyouts, _effects, gameModeSource, _logger, _settings, screens.Tooltips);
        _unitSelectionFsm = new(
            _stateMachineActions, _state, visualBattleQuery, battle.Time, new TouchInformation(SwipeThresholdInPixels, ScrollWheelSpeed),
            screens.BackButton, gameModeSource, _logger);
        hud.InitAbilitySelectionHud(boardSelection);
        hud.StateMachineActions = _stateMachineActions;
        (hud.MainCamera, hud.CameraMovement) = (stage.Camera.MainCamera, _cameraMovement);
        _confirmationCheckmark = new(visuals);

        // A point on the screen is matched by BodyByTick first. BodyBySign is asked if that finds
        // nothing, and its result may be null as well, despite the null-forgiving operator.
        _input = new(device.RaycastableLayers, stage.Camera.MainCamera, ScrollWheelSpeed, point => (BodyByTick(point, stage.Camera.MainCamera) ?? BodyBySign(point))!, IsAimedBehind);
        _input.Subscribe(new InputEntityAdapter(this, _unitSelectionFsm, visualBattleQuery));
        _confirmationCheckmark.LetKeysConfirm(_input.TapGround);

        EntityToTriggeredEffectVisualsMap triggeredEffectVisuals = new();
        _stepHandlerFactory = new(
            _logger, hud, _unitSelectionFsm, this, _routineStarter, matchView, _stateMachineActions, gameModeSource, screens.Tutorials, visualBattleQuery,
            battle.Statistics, triggeredEffectVisuals);
        _groupHandlerFactory = new(
            hud, this, visualBattleQuery, _effects, _stepHandlerFactory, look.Abilities, _unitSelectionFsm, matchView, hud, _routineStarter, screens.Flyouts,
            _logger, gameModeSource, _stateMachineActions, triggeredEffectVisuals);
        // The queue calls OnLastMessageInQueueProcessed when it has run dry, which passes the
        // event on to the game mode and the presentation actions.
        _messageExecutionQueue = new(
            _logger, _groupHandlerFactory, _stepHandlerFactory, new PeekingStepHandlerFactory(_unitSelectionFsm, this), OnLastMessageInQueueProcessed,
            _configuration.DisableTimeouts);
        _messageGenerator = new(_messageExecutionQueue);
        // From here on the runner's messages reach the generator and, through it, the queue.
        // Dispose must unsubscribe the same generator, or the runner would keep it and this view
        // alive.
        runner.Subscribe(_messageGenerator);

        // The computer is already off at this point, so nothing counts as changed and the state
        // machine isn't told of a new leader. What remains is the call's other work, above all
        // setting the speed.
        SetAutoPlayEnabled(false);
        gameModeSource.Init(_messageExecutionQueue);
        // Both settings are named for hiding, hence the negation: a toggle that is on switches the
        // bars or their segments off.
        screens.UnitHuds.SetHealthBarsVisibility(!_settings.IsFeatureToggleEnabled(FeatureToggle.BattleUI_HideHealthBars));
        screens.UnitHuds.ShowSegments = !_settings.IsFeatureToggleEnabled(FeatureToggle.BattleUI_HideUnitBarSegments);
        // Undone by DisableScreenLockPrevention under the same option, so the display may sleep
        // again after Clear.
        if (gameModeSource.Options.NeverDimOrLockDisplay) Display.KeepAwake = true;
    }

    public GameCamera GameCamera => _stage.Camera;
    public IKalnGameHud Hud => _hud;
    public IInputController InputController => _input;
    public StateMachineActions StateMachineActions => _stateMachineActions;
    public SceneObject? FlashVignettePrefab => _look.Universe.VisualConfiguration.FlashVignettePrefab;
    public int ScrollWheelSpeed { get; }
    public bool IsPaused { get; private set; }
    public bool IsLogicPaused { get; private set; }

    /// <summary>Whether the computer plays for the person on this device.</summary>
    public bool IsAutoPlayActive { get; private set; }
    public Action<BattleEndReason>? CheatFinishBattleAction { get; set; }

    /// <summary>The player whose turn was shown in the last frame.</summary>
    public EntityId? PreviousUpdatePlayerEntityId { get; private set; }

    /// <summary>Builds the board.</summary>
    public void Initialize(KalnBoardType? boardVisual, BattleConfigBoardConfiguration boardConfiguration)
    {
        // A second call replaces the board. The old one has to go first, because the maps would
        // otherwise keep entries of both boards.
        if (_isLoaded) Clear();
        _boardConfig = boardConfiguration;
        // On some boards the player's side is the far one.
        var own = _gameModeSource.GetTeamToShowSpawnpointFor(TeamWithPlayerIndex.Team1Player1);
        // Null if the index is outside the sets, if no group belongs to this player, or if the
        // group has no list of points. The next line then decides by the team alone.
        var beginning = boardConfiguration.SpawnPointSets.ElementAtOrDefault(_configuration.SpawnPointSetIndex)?.SpawnPointGroups.Find(group => group.TeamWithPlayerIndex == own)?.SpawnPoints;
        // The player's side is far if his spawn points lie beyond the middle on average. With a
        // height of 10 and points in rows 7 and 8, the average of 7.5 exceeds 5, so the side is
        // far; an average of exactly 5 counts as near. Dividing by 2f keeps the half of odd
        // heights: 9 gives 4.5, not 4.
        BattleShape.IsFromFarEnd = beginning is { Count: > 0 } ? beginning.Average(point => point.Row) > boardConfiguration.Height / 2f : own == TeamWithPlayerIndex.Team2Player1;
        // Comes before LoadTiles, which reads PositionForSize from the same camera movement to
        // place the lightmap.
        _cameraMovement.Init(boardConfiguration.Width, boardConfiguration.Height, false, GameCamera.MainCamera, ScrollWheelSpeed);
        GameCamera.EnableRendering();
        _visibilityManager?.Register(GameCamera);
        LoadTiles(boardVisual);
        _isLoaded = true;
        UpdateSpeed();
    }

    public void Enable(bool skipUnitDeployment)
    {
        _input.Activate();
        _stateMachineActions.Enable();
        // Skipping wins over the query, and StartMatch learns by its argument whether deployment
        // was skipped on request or just not needed.
        if (skipUnitDeployment) _unitSelectionFsm.StartMatch(true);
        else if (_visualBattleQuery.ShouldShowUnitDeploymentHud()) _unitSelectionFsm.UnitDeployment();
        else _unitSelectionFsm.StartMatch(false);
    }

    /// <summary>Called once a frame while the battle is enabled.</summary>
    public void Update()
    {
        // Read once, before playback, and used for the whole frame. If playback moves the turn on,
        // the change is noticed in the next frame.
        var currentPlayerId = CurrentPlayerEntityId;
        if (_isDisposed) return;
        // The catch filter below calls HandleException before the stack unwinds. A handled
        // exception ends the work of this frame but still records the player, while any other
        // result lets the exception travel on to the caller.
        try
        {
            // Stands before the check for a pause, so the board goes on moving while the battle is
            // paused.
            _boardView?.Update();
            // Leaves without recording the player at the end of the method, so a change of turn is
            // still found in the first frame after the pause.
            if (IsPaused) return;
            // Runs down by real time, so the game speed doesn't shorten the moment left to take
            // heroes back. It goes on below zero, which does no harm, since SetAutoPlayEnabled
            // sets it anew rather than adding to it.
            _secondsToTakeBack -= Clock.RealDelta;
            _messageExecutionQueue.Update();
            // Fires once per turn, not once per frame. With the players A, A, none, A in four
            // frames it fires in the first and the last: the first because the previous player is
            // still null, the last because the gap was recorded as well.
            if (currentPlayerId != EntityId.NO_ENTITY && currentPlayerId != PreviousUpdatePlayerEntityId) _gameModeSource.HandleTurnStarted();
            _input.Handle();
            if (_isDisposed) return; // the player has left the battle
            // After playback and input, so that actions queued by either take effect before the
            // views update in this same frame.
            _stateMachineActions.ExecuteQueue();
            foreach (var view in GetViewsToUpdate()) view.Update();
            // Needs the units where their own updates have just put them, so it must follow the
            // loop above.
            ShareRoom();
            QueueComputerActions();
        }
        catch (Exception e) when (HandleException(e) == HandleBattleExceptionResult.Handled)
        {
        }
        PreviousUpdatePlayerEntityId = currentPlayerId;
    }

    /// <summary>Called once a fixed step while the battle is enabled.</summary>
    public void FixedUpdate()
    {
        if (IsPaused || _isDisposed) return;
        try
        {
            foreach (var view in GetViewsToUpdate()) view.FixedUpdate();
        }
        catch (Exception e) when (HandleException(e) == HandleBattleExceptionResult.Handled)
        {
        }
    }

    /// <summary>Updates the board before the battle is enabled.</summary>
    public void UpdateBoardView() => _boardView?.Update();

    public void OnApplicationPause(bool pauseStatus) => _messageExecutionQueue.OnApplicationPause(pauseStatus);

    /// <summary>Pauses the battle, while menus continue.</summary>
    public void Pause()
    {
        // Update and FixedUpdate look at this flag. The queue and the views are told separately,
        // because they also keep time of their own.
        IsPaused = true;
        _messageExecutionQueue.OnGamePause();
        SetViewsPaused(true);
    }

    public void Continue()
    {
        IsPaused = false;
        _messageExecutionQueue.OnGameContinue();
        SetViewsPaused(false);
    }

    /// <summary>
    /// Sets no more than the flag. The frame loop here looks at IsPaused instead, so playback and
    /// views go on.
    /// </summary>
    public void PauseLogic() => IsLogicPaused = true;
    public void ContinueLogic() => IsLogicPaused = false;
    public void StopMessageExecution() => _messageExecutionQueue.Stop();

    /// <summary>Whether everything that has happened was shown.</summary>
    public bool IsUpToDate => _messageExecutionQueue.IsIdle;
    public IMessage? Playing => _messageExecutionQueue.Playing;

    /// <param name="isPressed">Whether the player has pressed the button, perhaps by mistake. Then the computer waits a moment, so that he can take his heroes back.</param>
    public void SetAutoPlayEnabled(bool enabled, bool isPressed = false)
    {
        // Compared before the assignment, because afterwards the old value is gone.
        var isChanged = IsAutoPlayActive != enabled;
        IsAutoPlayActive = enabled;
        // A press starts the wait even if the mode stays the same; a call from code clears a wait
        // that is still running.
        _secondsToTakeBack = isPressed ? SecondsToTakeBack : 0;
        // The leader changes only in a running battle and during a human player's turn. At other
        // times the new flag alone is enough, since there is no selection of his to hand over.
        if (isChanged && _visualBattleQuery.IsBattleStarted() && !IsBattleOver() && _humanPlayerEntityIds.Contains(CurrentPlayerEntityId)) _unitSelectionFsm.ChangeLeader(enabled);
        foreach (var view in _unitViews.Values) view.UpdateActionsAvailableUI();
        UpdateSpeed();
    }

    public void UpdateSpeed()
    {
        // A speed set by the game mode takes precedence over the player's setting.
        var speed = _gameModeSource.CustomSpeed ?? _settings.GetGameSpeedValue();
        KalnViewLogger.AddBreadcrumb(LogTopic.BattleVisuals, "Updating Battle Speed: {0}", speed);
        TimeScaler.SetTimeScale(speed);
        // The runner gets the same speed as the time scale, so that replayed steps and their
        // animations keep pace.
        _runner.SetReplaySpeed(speed);
    }

    public HandleBattleExceptionResult HandleException(Exception e)
    {
        // The game mode decides. Update and FixedUpdate swallow the exception on Handled alone; on
        // NotHandled the logger gets its keys first, while the state of the battle can still be
        // read.
        var result = _gameModeSource.HandleBattleException(e);
        if (result == HandleBattleExceptionResult.NotHandled) _logger?.SetCustomKeysBeforeCrash();
        return result;
    }

    /// <summary>Removes everything from the board. The board itself stays for what follows the battle.</summary>
    public void ClearGrid()
    {
        _logger?.Log("KalnGameViews.ClearGrid()", LogTopic.BattleVisuals, LogLevel.Info);
        // Unlike Clear, this leaves the board view, the HUD, the camera and the input alone and
        // _isLoaded set, so a later Initialize still clears the rest.
        RunClearSteps(ClearPlaceholderUnitViews, ClearUnits, ClearTiles, ClearGlobalVisuals);
    }

    public void Clear()
    {
        _logger?.Log("KalnGameViews.Clear()", LogTopic.BattleVisuals, LogLevel.Info);
        // Units come first because that step also stops playback, which could otherwise add views
        // while the rest is taken away. The tiles go before the board view that loaded them. The
        // services and the runner's subscription stay, so that Initialize can follow; Dispose
        // removes those.
        RunClearSteps(
            ClearUnits, ClearPlaceholderUnitViews, ClearTiles, ClearGlobalVisuals, ClearHud, ClearMeshToTile, ClearCoordinatesToTile, DisposeBoardView,
            AbortAllBattleStreamHandlers, StopAllRoutines, DisposeCameraMovement, DeactivateInput, UnloadAssetBundles, DisableScreenLockPrevention);
        _isLoaded = false;
    }

    public void Dispose()
    {
        // A second call does nothing. When the application quits, nothing is cleared here at all.
        if (_isDisposed || Globals.ApplicationQuit) return;
        // Runs before the services below are disposed, because its steps still use the handlers,
        // the input and the presentation actions.
        Clear();
        _isDisposed = true;
        _confirmationCheckmark.Dispose();
        _runner.Unsubscribe(_messageGenerator);
        _visibilityManager?.Unregister(GameCamera);
        _unitSelectionFsm.Dispose();
        _stateMachineActions.QueueHideEverything();
        // Update no longer empties the queue once _isDisposed is set, so the hiding just queued
        // has to be carried out by hand, before the actions are disposed.
        _stateMachineActions.ExecuteQueue();
        _stateMachineActions.Dispose();
        _pool.Destroy();
        EngineObject.Destroy(_unitSpotlightHolder);
        _groupHandlerFactory.Dispose();
        _visualBattleQuery = null!;
    }

    private void LoadTiles(KalnBoardType? boardVisual)
    {
        var options = _gameModeSource.Options;
        // Needs both a board and a configuration id that isn't empty; otherwise the board gets no
        // surroundings.
        if (boardVisual != null && _configuration.Id is { Length: > 0 } id) Art.BoardSetup.Surround(boardVisual, id);
        _boardView = new(
            boardVisual!, _boardConfig, new(_look.Setup, _look.Universe, GameCamera.MainCamera, _confirmationCheckmark, _stage.Board, _stage.Vignette),
            new(
                _gameModeSource, _configuration.SpawnPointSetIndex, _settings, _stage.GlobalFx, _stage.Waves, this,
                (visuals, group) => visuals.Init(_stepHandlerFactory, _groupHandlerFactory, this, _visualBattleQuery, _effects, group, [], _stateMachineActions)));
        _boardView.LoadTileVisuals();
        _boardView.LoadLevelSpecificObjects()?.Init(this, _effects, _matchView);
        _boardView.LoadVignette();
        _boardView.LoadGlobalEffects();
        if (options.ShouldLoadTreasureBeachWave) _boardView.LoadTreasureBeachWave();
        if (options.ShouldLoadRarityTransformation) _boardView.LoadRarityCapTransformation();
        if (options.ShouldLoadSurvivalPickUnit) _boardView.LoadPickUnit();
        // Without a camera position for this board size no lightmap is tried and hasLight is
        // false.
        var hasLight = _cameraMovement.PositionForSize is { } position && _boardView.LoadLightmap(_stage.LightmapProjector, position);
        // Switched off in either case, and only after LoadLightmap, which is handed the projector.
        _stage.LightmapProjector.Enabled = false;
        // Tiles are merged only if the lightmap was loaded; otherwise they stay separate.
        if (hasLight) _boardView.MergeTiles();
        _boardView.LoadMachinePlatforms(_boardView.GetMachineOfWarPlatformData());
    }

    private void SetViewsPaused(bool paused)
    {
        // A scale apart from the game speed in TimeScaler. A pause sets it to 0 and the end of the
        // pause to 1, so the chosen speed survives and needn't be restored.
        BattleTime.SetTimeScale(paused ? 0 : 1);
        foreach (var view in _unitViews.Values) view.Pause(paused);
        foreach (var view in _machineViews.Values) view.Pause(paused);
    }

    /// <summary>
    /// Returns the one shared list, units before machines. The next call refills it, so a caller
    /// must not keep it, nor call this again while looping over it.
    /// </summary>
    private List<AUnitView> GetViewsToUpdate()
    {
        _unitsToUpdate.Clear();
        foreach (var view in _unitViews.Values) _unitsToUpdate.Add(view);
        foreach (var view in _machineViews.Values) _unitsToUpdate.Add(view);
        return _unitsToUpdate;
    }

    /// <summary>
    /// Collects those who take up room and then settles it in one go. Units count while they stand,
    /// and may or may not yield; placeholders always yield, and those of machines of war are left
    /// out because they don't share the units' room.
    /// </summary>
    private void ShareRoom()
    {
        foreach (var unit in _unitViews.Values)
            if (unit.IsStanding) _elbowRoom.Add(unit.PooledView, unit.MayYield);
        foreach (var placed in _placeholderUnitViews.Values)
            if (!placed.IsMachineOfWar) _elbowRoom.Add(placed.PooledView, mayYield: true);
        _elbowRoom.Share();
    }

    private void OnLastMessageInQueueProcessed()
    {
        _gameModeSource.HandleLastMessageInQueueProcessed();
        _stateMachineActions.ShowLaterZoneOfTerror();
    }

    /// <summary>Runs all steps even if some of them fail, so that nothing remains for the next battle.</summary>
    private void RunClearSteps(params ReadOnlySpan<Action> steps)
    {
        foreach (var step in steps)
        {
            try
            {
                step();
            }
            catch (Exception e)
            {
                // Logs the name of the failed step, which is why the steps are passed as methods:
                // a lambda would show a generated name here. The loop then goes on with the next
                // step.
                _logger?.Log(
                    "KalnGameViews.Clear failed at method " + step.Method.Name, LogTopic.BattleVisuals, LogLevel.Error, StackDict.New("exception", e.ToString()));
            }
        }
    }

    private void ClearUnits()
    {
        // Otherwise the playback would continue without the units.
        StopMessageExecution();
        // Most of these visuals are attached to a unit or a tile and would be destroyed with it.
        ClearGlobalVisuals();
        // The battle can end during the update of its views, so their list must not change here.
        foreach (var view in (AUnitView[])[.. _unitViews.Values, .. _machineViews.Values]) view.Dispose();
        // The maps are emptied after the loop, so a view that looks up others while it is disposed
        // still finds them.
        _unitViews.Clear();
        _machineViews.Clear();
        _pendingUnitViews.Clear();
        // The pool is static and therefore outlives this object; left filled, it would carry HUDs
        // into the next battle.
        KalnUnitHud.ClearStaticPool();
    }

    private void ClearPlaceholderUnitViews()
    {
        HideUnitInHand();
        RemovePlaceholderUnits();
    }

    private void ClearTiles()
    {
        // Whatever is deselected later would otherwise mark the enemies' reach anew, on tiles that are gone.
        _stateMachineActions.TemporarilyHideZoneOfTerror();
        foreach (var view in _tileViews.Values) view.Dispose();
        _tileViews.Clear();
    }

    private void ClearGlobalVisuals()
    {
        // Loops over a copy, so that stopping a visual may change the list. ClearUnits has often
        // emptied it already, and then this does nothing.
        foreach (var visual in _globalVisuals.ToArray())
        {
            if (visual == null)
            {
                _logger?.Log("ClearGlobalVisuals is trying to clean up visual that is already null", LogTopic.BattleVisuals, LogLevel.Warning);
                continue;
            }
            visual.Stop();
            EngineObject.Destroy(visual.SceneObject);
        }
        _globalVisuals.Clear();
    }

    private void ClearHud() => _hud?.Clear();
    private void ClearMeshToTile() => _meshToTile.Clear();
    private void ClearCoordinatesToTile() => _coordinatesToTile.Clear();

    private void DisposeBoardView()
    {
        _boardView?.Dispose();
        // Set to null so that Update and UpdateBoardView pass over the board until LoadTiles
        // creates a new one.
        _boardView = null;
        _platformToMachine.Clear();
    }

    private void AbortAllBattleStreamHandlers()
    {
        _groupHandlerFactory.AbortAllHandlers();
        _stepHandlerFactory.AbortAllHandlers();
    }

    private void StopAllRoutines()
    {
        // Ends the routines of the handler factories too, since they were given the same starter.
        _routineStarter.StopAll();
        // A stopped routine runs no further and can't clear this itself, so it is done here, lest
        // the computer's turn seem to be still under way.
        _computerTurn = null;
    }

    private void DisposeCameraMovement() => _cameraMovement.Dispose();
    private void DeactivateInput() => _input.Deactivate();
    private void UnloadAssetBundles() => KalnAssets.UnloadAssetBundleGroup(AssetBundleGroup);

    private void DisableScreenLockPrevention()
    {
        if (_gameModeSource.Options.NeverDimOrLockDisplay) Display.KeepAwake = false;
    }
}
