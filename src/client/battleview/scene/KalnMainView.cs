/*
 * Builds a battle from a configuration and drives it frame by frame. OnStarted takes the game mode
 * from Initialization and lets Flow load the battle; StartBattle then clears the previous battle,
 * creates the runner, the queries and the views, and starts a tutorial if there is one. Until
 * EnableBattle sets _isInitialized, the frame callbacks only refresh the board. StartMatch passes
 * through the game mode to ContinueStartMatch, which turns the placed placeholders into units. The
 * game mode outlives the single battle, while Clear drops the runner and the views before each new
 * one. RunningBattle and _latest are static and thus shared with a view that is being replaced.
 */
using Engine;
using KalnBattle;
using KalnBattle.AI;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The root of the battle scene. It gets a battle from a game mode, creates all parts that the battle needs, runs it, and ends, repeats or leaves it.</summary>
public sealed partial class KalnMainView : Behaviour, IStartMatchHandler, IStartTutorialManager, IReplayProvider, IBremDisposable,
    IBattleEndMainViewActions
{
    /// <summary>The unit whose model stands in for those that cannot be loaded.</summary>
    public const string PLACEHOLDER_UNIT_ID = "placeholder";

    /// <summary>
    /// Assets loaded here belong to this group, so that Dispose and OnDestroyed can release them
    /// together.
    /// </summary>
    internal const string AssetBundleGroup = "battle";
    /// <summary>
    /// Width divided by height, above which a screen counts as wide: 9 to 16 (0.5625) lies below
    /// it, 3 to 4 (0.75) above.
    /// </summary>
    private const float WideScreen = 0.625f;

    /// <summary>The settings for the start of the scene.</summary>
    public KalnMainInitialization Initialization { get; set; } = null!;

    /// <summary>The view whose battle began last.</summary>
    private static KalnMainView? _latest;

    // Permanent objects of the scene
    public SceneObject Board = null!, VignetteContainer = null!, GlobalFxContainer = null!, TreasureBeachWaveContainer = null!;
    public Projector LightmapProjector = null!;
    public CameraMovement CameraMovement = null!;
    public CameraTimelines CameraTimelines = null!;
    public GameCamera GameCamera = null!;

    /// <summary>
    /// Kept across battles, because each battle has a new runner to which ShowBattle must attach
    /// them again.
    /// </summary>
    private readonly List<IAILogger> _aiLoggers = [];
    private Globals _globals = null!;
    private IKalnLogger _logger = null!;
    /// <summary>
    /// Null from Clear until StartBattle creates the next one, as are _gameViews and _timeQuery.
    /// </summary>
    private KalnRunner _runner = null!;
    private KalnGameViews _gameViews = null!;
    private MatchView _matchView = null!;
    private VisualBattleQuery _visualBattleQuery = null!;
    private FrameTimeQuery? _timeQuery;
    private UnitIdToPrefabDictionary _unitIdToPrefab = null!;
    private KalnAbilityVisualBundleConfiguration _abilityVisualsBundled = null!;
    /// <summary>
    /// Clear leaves it alone, so that RestartLastBattle can tell whether there is a battle to
    /// repeat.
    /// </summary>
    private BattleConfiguration _currentBattle = null!;
    private KalnBoardType? _currentBoardView;
    private IGameModeSource _activeGameSource = null!;
    /// <summary>
    /// StartBattle resets _lastMatchSurrendered and _isReported for each battle. _isInitialized is
    /// true from EnableBattle until the next start or Dispose. _isLeaving is set by
    /// EndBattleAndGoToMeta and not reset by StartBattle, so a view that is being left stays out of
    /// OnFrame.
    /// </summary>
    private bool _skipUnitDeployment, _lastMatchSurrendered, _isReported, _hasAgreedToClose, _isInitialized, _isLeaving;

    public KalnUniverse Universe => _globals.currentKalnUniverse;

    /// <summary>Null without a battle.</summary>
    public KalnGameViews GameViews => _gameViews;

    /// <inheritdoc cref="GameViews"/>
    public KalnRunner Runner => _runner;

    /// <inheritdoc cref="GameViews"/>
    public IVisualBattleQuery Query => _visualBattleQuery;

    /// <summary>
    /// Announces a battle before its view exists. With _latest set to null, the old view's
    /// OnDestroyed no longer resets the flags that are set here for the new battle.
    /// </summary>
    public static void SetBattleLoading(KalnMainInitialization battle)
    {
        // The previous view may still exist, but is no longer the latest one.
        (RunningBattle.IsActive, RunningBattle.Mode, _latest) = (true, battle.StartingGameMode?.Name, null);
        battle.StartingGameMode?.HandleBattleStartedLoading();
    }

    public static void SetBattleNotRunning() => RunningBattle.IsActive = RunningBattle.IsBattleActive = false;

    /// <summary>
    /// False before the first battle. Clear keeps the query, so between two battles the answer is
    /// still that of the last one.
    /// </summary>
    public bool IsBattleOver() => _visualBattleQuery?.IsBattleFinishedInVisuals() ?? false;

    /// <summary>
    /// Replaces the current battle with the given one. The order matters: the old battle is cleared
    /// before the game mode starts again, the mode gets the runner and queries in Init before
    /// anything is shown, and the tutorial is chosen before the battle is enabled. Without a
    /// configuration, a board or its visuals the player goes back to the menus.
    /// </summary>
    public void StartBattle(BattleConfiguration? battleConfig, bool skipUnitDeployment)
    {
        if (battleConfig?.Board == null)
        {
            // The text names what is missing: "battleConfig is null" or "battleConfig Board is
            // null".
            _logger.Log($"KalnMainView.StartBattle: battleConfig {(battleConfig == null ? "" : "Board ")}is null", LogTopic.BattleSetup, LogLevel.Error);
            Run(EndBattleGoToMetaLater());
            return;
        }
        var boardId = battleConfig.Board.Id;
        // Other modes get a reporter too, so that the calls below need no check for null.
        var reporter = (_activeGameSource as ATestGameModeSource)?.AutomaticBattleReporter ?? new NullBattleDataReporter();
        _logger.SetCustomKey(KalnLoggerCustomKey.Battle_Map, boardId);
        _logger.SetCustomKey(KalnLoggerCustomKey.Battle_GameMode, _activeGameSource.Name);
        // Clear also disposes the game mode, so it has to come before
        // _activeGameSource.StartBattle().
        Clear();

        _currentBoardView = KalnAssets.LoadAsset<KalnBoardType>(
            NamingConventions.Board.BoardBundleName(boardId), NamingConventions.Board.BoardVisualAssetName(boardId, false), AssetBundleGroup);
        // The old battle is already cleared here, so there is nothing to return to but the menus.
        if (_currentBoardView == null)
        {
            _logger.Log("KalnMainView.StartBattle: boardView is null", LogTopic.BattleSetup, LogLevel.Error);
            EndBattleAndGoToMeta();
            return;
        }
        _lastMatchSurrendered = _isReported = false;
        KalnGameViews.ListenToKeys();
        _activeGameSource.StartBattle();
        reporter.AddData("BattleMap", boardId ?? "");
        reporter.AddData("BattleGameMode", _activeGameSource.BattleGameMode.ToString());
        (_currentBattle, RunningBattle.IsBattleActive, _latest, _skipUnitDeployment) = (battleConfig, true, this, skipUnitDeployment);

        (RunningBattle.Enemies, RunningBattle.Fallen) = (GetEnemies(battleConfig), new HashSet<string>());
        // The runner is only created here. ShowBattle initializes it, unless the game mode
        // controls it.
        _runner = new(
            battleConfig, recordBattleQuerySimulationRequests: _activeGameSource.ShouldRecordSimulationRequests && FeaturePartsToggles.IsFeaturePartEnabled("record_simulation_request_for_replay"));
        var state = _runner.Match.GetState();
        _matchView = new(_globals.unitProgression.GetMaxFixedArmorInPlayerCollection());
        // Stays obscured until ShowBattle has set up the match and the mode has reacted to it.
        _matchView.SetObscured();
        // This query accompanies the whole battle and works without a cache, unlike those that
        // CreateStatisticQuery makes for a result.
        BattleStatisticQuery statisticQuery = new(state, _runner, _logger, _activeGameSource.BattleGameMode, useCache: false);
        _timeQuery = new();
        var visuals = Universe.VisualConfiguration;
        LockTileConfiguration lockTile = new()
        {
            SecondsToLockTile = visuals.SecondsToLockTileWhenSwiping, SecondsToUnlockTile = visuals.SecondsToUnlockTileWhenSwiping,
        };
        // The last places are offered only for the same game mode on the same board. After a
        // change of either one LastPlaces is null.
        _visualBattleQuery = new(
            _runner.BattleQuery, state, lockTile, _matchView, _globals.tutorialManager, battleConfig, _activeGameSource, _globals.MaxAITimePerFrame,
            _runner.AbilitiesDatabase, skipUnitDeployment) { Places = new(_runner), Forecast = _runner.Forecast, LastPlaces = _lastPlaces.Source == _activeGameSource && _lastPlaces.Board == boardId ? _lastPlaces.Places : null };
        // Needs _currentBoardView, whose theme decides on music and ambience.
        EnterSoundContexts();
        _activeGameSource.Init(_runner, state, _matchView, statisticQuery, _visualBattleQuery, this);

        var start = Clock.RealNow;
        KalnViewLogger.AddBreadcrumb(LogTopic.BattleVisuals, "Start battle: {0} {1}", _activeGameSource.Name, boardId);
        // If the asset is missing, an empty configuration takes its place and the battle still
        // starts.
        _abilityVisualsBundled = KalnAssets.LoadAsset<KalnAbilityVisualBundleConfiguration>("", "AbilityVisualBundles", AssetBundleGroup) ?? new();
        if (_globals.baseCamera?.Camera is { } camera) camera.Background = visuals.ThemeSpecificBattleBackgroundColor(_currentBoardView.Theme);
        RegisterUnitModels(battleConfig);
        Preparation.MakeArt(battleConfig);
        _logger.Log(
            "Battle assets loaded successfully", LogTopic.AssetBundles, LogLevel.Debug,
            StackDict.New("time", (Clock.RealNow - start).ToString(System.Globalization.CultureInfo.InvariantCulture)));

        ShowBattle(statisticQuery, reporter);
        _gameViews.Continue();
        // Has to come before EnableBattleAfterTutorial, which looks at the active tutorial to
        // decide whether the battle must wait.
        TryTriggerStartTutorial();
        EnableBattleAfterTutorial();
    }

    public void StartBattleOfActiveGameSource(bool skipUnitDeployment) => StartBattle(_activeGameSource.LoadBattle(), skipUnitDeployment);

    private void StartNextBattle()
    {
        // Without this reset EnableBattle would return at once, and OnFrame would treat the new
        // battle as running during its set-up.
        _isInitialized = false;
        StartBattle(_activeGameSource.LoadBattle(), _skipUnitDeployment);
    }

    /// <summary>
    /// Loads the battle anew from the game mode with isRestart, and keeps the earlier choice about
    /// the deployment. Does nothing if there was no battle. If the mode returns null, StartBattle
    /// logs it and leaves for the menus.
    /// </summary>
    public void RestartLastBattle()
    {
        if (_currentBattle == null) return;
        _currentBattle = _activeGameSource.LoadBattle(isRestart: true)!;
        _isInitialized = false;
        StartBattle(_currentBattle, _skipUnitDeployment);
    }

    /// <summary>
    /// The game mode receives the actual start as a callback, so it can do its own work around it.
    /// If the event is gone, the match doesn't start.
    /// </summary>
    public void StartMatch()
    {
        if (!LeaveIfEventIsGone()) _activeGameSource.HandleStartMatch(ContinueStartMatch);
    }

    /// <summary>
    /// Null while there is no runner, so callers such as the logger may ask at any time.
    /// </summary>
    public Replay? GetRecordedReplay() => _runner?.GetRecordedReplay();

    /// <summary>Called when the player returns to the menus.</summary>
    public void Dispose()
    {
        // Reset before Clear drops the runner, because UnregisterAiLogger takes this flag as the
        // sign that there is one.
        _isInitialized = false;
        _globals.menuSystems?.CancelRunningCommands();
        Clear();
        KalnAssets.UnloadAssetBundleGroup(AssetBundleGroup);
    }

    /// <summary>
    /// A logger may come before the battle. It then waits in the list until ShowBattle attaches it;
    /// in an enabled battle it is attached at once. Adding the same logger twice has no effect.
    /// </summary>
    public void RegisterAiLogger(IAILogger logger)
    {
        if (_aiLoggers.Contains(logger)) return;
        _aiLoggers.Add(logger);
        if (_isInitialized) Attach(logger);
    }

    public void UnregisterAiLogger(IAILogger logger)
    {
        if (_aiLoggers.Remove(logger) && _isInitialized) _runner.UnregisterAiLogger(logger);
    }

    protected override void OnCreated()
    {
        Preparation.CompileRules();
        // OnStarted and StartBattle rely on the globals and the logger that are set here.
        _globals = Globals.Get();
        _logger = _globals.logger;
        if (_globals.baseCamera != null) GameCamera.MainCamera = _globals.baseCamera.Camera;
    }

    protected override void OnStarted()
    {
        var request = Initialization;
        _unitIdToPrefab = new(_logger);
        _activeGameSource = request.StartingGameMode!;
        // A battle from a tool is taken as it is, and the mode's HandleLoadBattle is left out.
        // Such a battle also skips the deployment.
        if (request.ProvidedBattle) _currentBattle = request.StartingBattle!;
        else _activeGameSource?.HandleLoadBattle();
        // Flow must know the game mode before it is asked to load a battle.
        Flow.SetGameModeSource(_activeGameSource);
        Flow.LoadBattle(isRestart: false, skipUnitDeployment: request.ProvidedBattle);
        Run(Preparation.FreeMemory());
    }

    /// <summary>
    /// There are three cases: a running battle is updated completely, one that is still being set
    /// up only refreshes its board, and one that the player is leaving gets no update.
    /// </summary>
    protected override void OnFrame()
    {
        Preparation.KeepMemorySmall();
        if (IsRunning)
        {
            GiveTutorialToWhoeverPlays();
            _gameViews.Update();
            ListenForArrows();
        }
        else if (!_isInitialized) _gameViews?.UpdateBoardView();
    }

    protected override void OnFixedStep()
    {
        if (IsRunning) _gameViews.FixedUpdate();
    }

    protected override void OnPaused(bool paused)
    {
        if (!IsRunning) return;
        // The views hear of both the pause and the return, whereas the settings open only on the
        // way out.
        _gameViews.OnApplicationPause(paused);
        if (paused && WouldMissSomething()) _gameViews.Hud.ShowSettingsIfButtonVisible();
    }

    /// <summary>Whether the player would miss something of the battle while the window is in the background. If the computer plays for him, the battle goes on.</summary>
    private bool WouldMissSomething() =>
        _activeGameSource.PausesWhenEnteringBackground && !_gameViews.IsBattleOver() && !_gameViews.IsAutoPlayActive && !_gameViews.Hud.IsUnitDeploymentVisible()
        && _globals.tutorialManager?.IsTutorialActive() != true && !_globals.settings.IsCheatModeEnabled();

    protected override void OnDestroyed()
    {
        // The next battle's view may exist already, or be on its way.
        if (ReferenceEquals(_latest, this))
        {
            SetBattleNotRunning();
            _latest = null;
        }
        // Dispose may have cleared the battle already; Clear copes with runner and views that are
        // null.
        Clear();
        KalnAssets.UnloadAssetBundleGroup(AssetBundleGroup);
    }

    /// <summary>
    /// Remains true after the last turn while the result is shown, so whoever needs to know about
    /// the end must also ask IsBattleOver or _isReported.
    /// </summary>
    private bool IsRunning => _isInitialized && !_isLeaving && _gameViews != null;

    /// <summary>Null for modes without sounds of their own.</summary>
    private SoundContext? ModeSoundContext => _activeGameSource?.BattleGameMode switch
    {
        GameMode.LegendaryEvent => SoundContext.LegendaryEventBattle,
        GameMode.TreasureBeach => SoundContext.SalvageRunBattle,
        GameMode.Waves => SoundContext.OnslaughtBattle,
        _ => null,
    };

    /// <summary>
    /// The counterpart is LeaveSoundContexts. A context that is added here must be left there, or
    /// it would last into the menus.
    /// </summary>
    private void EnterSoundContexts()
    {
        var sounds = _globals.soundPlayer;
        sounds.OnEnterContext(SoundContext.Battle);
        if (ModeSoundContext is { } context) sounds.OnEnterContext(context);
        sounds.SetCurrentTheme(_currentBoardView!.Theme);
        sounds.PlayAmbience(SoundThemeSetup.Default.GetAmbience(_currentBoardView));
        // Music of the game mode takes precedence over that of the board's theme.
        sounds.PlayMusic(_activeGameSource.GetGameModeSpecificMusic() ?? SoundThemeSetup.Default.GetMusic(_currentBoardView.Theme));
        // A wide screen shows the whole board, so the echo depends on all its columns.
        var (board, isWide) = (_currentBoardView, Display.Size.X / Display.Size.Y > WideScreen);
        // On a narrow screen one column is added on each side of the playable ones: columns 3 to 9
        // give 2 to 10. On a wide screen a board of width 13 gives 0 to 12.
        sounds.SetReverbState(SoundThemeSetup.Default.GetReverb(board, isWide ? 0 : board.PlayableMinCol - 1, isWide ? board.Width - 1 : board.PlayableMaxCol + 1));
    }

    private void LeaveSoundContexts()
    {
        var sounds = _globals.soundPlayer;
        sounds.OnExitContext(SoundContext.Battle);
        // ContinueStartMatch enters this context, but it is left here even if the match has not
        // started.
        sounds.OnExitContext(SoundContext.ActiveBattle);
        if (ModeSoundContext is { } context) sounds.OnExitContext(context);
        sounds.StopPlaying(SoundCategory.Music);
        sounds.StopPlaying(SoundCategory.Ambience);
        // The menus must not have the echo of the board.
        sounds.SetDefaultReverbState();
    }

    /// <summary>
    /// Collects the universe ids of the predefined units and the boss that are not on the human
    /// player's team. With the human in team 1, sides of team 2 count and other sides of team 1
    /// don't. As it is a set, a unit that appears three times is listed once.
    /// </summary>
    private static HashSet<string> GetEnemies(BattleConfiguration battle)
    {
        var own = battle.Player.FindHumanPlayerConfig(useAiAsBackup: true)?.Configuration.TeamId;
        HashSet<string> enemies = [.. battle.PredefinedUnits.Where(side => IsOther(side.Id)).SelectMany(side => side.Units).Select(unit => UnitNamingConventions.GetUnitIdForUniverse(unit.UnitId))];
        if (battle.BossUnit is { } boss && IsOther(boss.Id)) enemies.Add(UnitNamingConventions.GetUnitIdForUniverse(boss.UnitId));
        return enemies;

        // A player who is missing from the configuration has no team, and so counts as an enemy as
        // long as the human's team is known.
        bool IsOther(PlayerId player) => battle.Player.Players.GetValueOrDefault(player)?.TeamId != own;
    }

    /// <summary>Registers the models, which are loaded when the first unit needs them.</summary>
    private void RegisterUnitModels(BattleConfiguration battle)
    {
        _unitIdToPrefab.Clear();
        foreach (var unit in battle.Units)
        {
            // Several units may share an id; one entry serves them all.
            if (_unitIdToPrefab.HasPrefabForUnitId(unit.Id)) continue;
            var universeId = _globals.unitProgression.GetVisualUnitId(UnitNamingConventions.GetUnitIdForUniverse(unit.Id));
            if (!Universe.TryGetUnitVisualConfig(universeId, out var visual))
            {
                _logger.Log(
                    $"KalnMainView.StartBattle: Cannot find unit in Universe ({universeId})", LogTopic.Units, LogLevel.Error,
                    StackDict.New("unitId", unit.Id, "unitIdForUniverse", universeId));
                // A unit that the universe doesn't know gets no entry at all, not even the
                // placeholder.
                continue;
            }
            // This is only logged. The unit is registered nevertheless, because LoadUnitModel can
            // fall back on the placeholder.
            if (!KalnAssets.IsAssetBundleAvailable(visual.Prefab))
            {
                _logger.Log(
                    "KalnMainView.StartBattle: Cannot find asset bundle for unit", LogTopic.AssetBundles, LogLevel.Info,
                    StackDict.New("unitId", unit.Id, "assetBundle", visual.Prefab?.ToString()));
            }
            _unitIdToPrefab.Add(unit.Id, new(() => LoadUnitModel(unit.Id, visual)));
        }
    }

    /// <summary>
    /// Runs when the model is first needed, and prepares its effects at the same time. If the model
    /// can't be loaded, the placeholder is used; if that is missing too, the result is null.
    /// </summary>
    private SceneObject? LoadUnitModel(string unitId, KalnUnitType visual)
    {
        var template = KalnAssets.LoadAsset<SceneObject>(visual.Prefab, AssetBundleGroup);
        if (template == null)
        {
            _logger.Log(
                "KalnMainView.StartBattle: Cannot load prefab for unit", LogTopic.Units, LogLevel.Info,
                StackDict.New("unitId", unitId, "assetBundle", visual.Prefab?.ToString()));
            template = Universe.TryGetUnitVisualConfig(PLACEHOLDER_UNIT_ID, out var placeholder) ? KalnAssets.LoadAsset<SceneObject>(placeholder.Prefab, AssetBundleGroup) : null;
        }
        // Without a template or a preloader the list is empty and nothing is prepared.
        foreach (var effect in template?.Get<EffectsPreloader>()?.EffectsToPrewarm ?? []) EffectPool.Prewarm(effect.EffectPrefab, effect.Amount);
        return template;
    }

    /// <summary>The views are created first, because they also show the set-up of the battle.</summary>
    private void ShowBattle(BattleStatisticQuery statisticQuery, IBattleDataReporter reporter)
    {
        var menus = _globals.menuSystems;
        var hud = menus!.BattleMenus.kalnGameHud.Get()!;
        _gameViews = new(
            this, new(_runner, _currentBattle, _activeGameSource, _visualBattleQuery, statisticQuery, _timeQuery, _matchView),
            new(Board, VignetteContainer, GlobalFxContainer, TreasureBeachWaveContainer, LightmapProjector, GameCamera, CameraMovement, CameraTimelines),
            new(_globals.currentGameViewSetup, Universe, _unitIdToPrefab, _abilityVisualsBundled, _globals.unitProgression),
            new(
                hud, menus!.BattleMenus.kalnUnitHudsContainer.Get()!, menus.FlyoutManager, menus.TooltipManager, menus.WidgetPool, menus.BackButtonManager,
                menus.VisibilityManager, _globals.tutorialManager),
            new(
                _globals.soundPlayer, _globals.settings, _globals.gameViewsRoutineStarter, _logger, _globals.raycastableLayers, GetMouseWheelScrollSpeed()));
        _gameViews.Initialize(_currentBoardView, _currentBattle.Board);
        _gameViews.CheatFinishBattleAction = CheatFinishBattle;

        // Reports of errors during the set-up also need the recording.
        (_logger as KalnLogger)?.SetReplayOwner(GetRecordedReplay);
        // A mode that controls the runner also takes care of its seed and recording.
        // ContinueStartMatch makes the same distinction.
        if (!_activeGameSource.ControlsRunner)
        {
            // The mode's own seed comes first, even if it is 0 or randomness is disabled: a custom
            // seed of 7 stays 7. Without one, a battle without randomness gets 0 and any other a
            // new seed.
            var seed = _activeGameSource.CustomSeed ?? (_currentBattle.DisableRandomness ? 0 : Seeds.Next());
            var options = _activeGameSource.Options;
            _runner.Initialize(
                _currentBattle, seed, _globals.userProgression?.TimeSource ?? new TimeSource(),
                new()
                {
                    ReplayBugFinderModes = options.FindReplayBugs ? ReplayBugFinderModes.All : ReplayBugFinderModes.None,
                    AddInputInterceptor = options.AddInputInterceptorToRunner,
                },
                _logger, reporter);
            _runner.ReplayRecorder?.MarkStarted();
            _runner.SetReplayMetaData(Sign(_activeGameSource.GetReplayMetaData()));
        }
        _activeGameSource.HandleShowBattle();
        _matchView.ResetObscured();
        foreach (var logger in _aiLoggers) Attach(logger);

        // The delegate is static and asks _latest, so it doesn't hold on to this view. Without a
        // latest view there is no question and the game may close.
        World.Current.AskBeforeClosing = static () => _latest?.AskBeforeClosing() == true;
        // The handlers are assigned, not added, so that a restarted battle replaces those of the
        // one before instead of being called along with them.
        hud.BattleEndCloseHandler = EndBattleAndGoToMeta;
        hud.BattleSurrenderHandler = OnBattleSurrender;
        hud.FinishBattleHandler = OnFinishBattle;
        hud.BattleRetryAfterPauseHandler = OnGameHudBattleRetryAfterPause;
        hud.BattleSpeedChangedHandler = _gameViews.UpdateSpeed;
        hud.MoveArrowTapped = side => (side == ArrowPosition.Left ? Flow.OnArrowLeftPressed : (Action)Flow.OnArrowRightPressed)();
        hud.SetupBattle(_activeGameSource, _currentBattle.Abilities, _currentBattle.Effect, _currentBattle.Damage);
        hud.SetRunner(_runner);
        hud.SetVisualBattleQuery(_visualBattleQuery);
        hud.Show();
        hud.StartLevel(_gameViews, this);
        hud.Prewarm();
        hud.SetCheating(_globals.settings.IsCheatModeEnabled());
        // The mode gets its turn last, when the HUD already has its runner, query and level.
        _activeGameSource.SetupHud(_gameViews.StateMachineActions);
        _activeGameSource.SetupGameViews(_gameViews);
    }

    /// <summary>Adds the versions of the game and its rules to the recording. A replay keeps its own.</summary>
    private static ReplayMetaData? Sign(ReplayMetaData? data)
    {
        // Returns at once if there is no data or if it already carries a battle version; only
        // unsigned data is filled in.
        if (data is not { BattleVersion: null }) return data;
        ActiveBuildSettings own = new();
        (data.GameVersion, data.BattleVersion, data.MetaVersion) = (own.VersionWithVersionCode, own.GetBattleVersion(ignore: false), own.GetMetaVersion(ignore: false));
        (data.Commit, data.UserId) = (own.origin.Commit, Globals.Get()?.gameServices?.GetUserId());
        return data;
    }

    private void EnableBattle()
    {
        // Two tutorial events may both lead here, but the battle must be enabled only once.
        if (_isInitialized) return;
        _isInitialized = true;
        // With _isInitialized set, OnFrame updates the views completely from now on.
        _gameViews.Enable(_skipUnitDeployment);
        if (_globals.settings.IsFeatureToggleEnabled(KalnMeta.FeatureToggle.BattleUI_HideTileAndUnitAndSelectionOverlays)) _gameViews.ForceHideAllTileAndUnitAndSelectionOverlays(true);
        Initialization.OnBattleInitialized?.Invoke(this);
    }

    /// <summary>The places of the heroes in the last battle, for a new attempt.</summary>
    private (IGameModeSource Source, string? Board, Dictionary<string, AxialCoordinate> Places) _lastPlaces;

    /// <summary>
    /// Starts the match with the units as they were placed. Returns the number of units that could
    /// take part, the ids of the human player's living units and the id of his machine of war, if
    /// any. The result is empty if the application is closing or the mode controls the runner; in
    /// the latter case the start button and the sounds have still been changed.
    /// </summary>
    private (int, List<string>, string?) ContinueStartMatch()
    {
        if (Globals.ApplicationQuit) return (0, [], null);
        _gameViews.Hud.UnitDeployment_HideStartButton();
        _globals.soundPlayer.OnEnterContext(SoundContext.ActiveBattle);
        if (_activeGameSource.ControlsRunner) return (0, [], null);
        // Remembered for the next StartBattle. Machines of war are left out. The unit id is the
        // key, and ToDictionary throws if an id occurs twice.
        _lastPlaces = (_activeGameSource, _currentBattle.Board.Id, _gameViews.GetPlaceholderUnitViews().Where(it => !it.IsMachineOfWar).ToDictionary(it => it.UnitId, it => it.CoordinatePosition));
        foreach (var placeholder in _gameViews.GetPlaceholderUnitViews())
        {
            var at = placeholder.CoordinatePosition;
            KalnViewLogger.AddBreadcrumb(
                LogTopic.BattleVisuals, "Adding unit {0} of {1} from placeholder at {2}/{3}", placeholder.UnitId, placeholder.PlayerId, at.Column, at.Row);
            // A machine of war is added without a position, a unit with the column and row of its
            // placeholder.
            if (placeholder.IsMachineOfWar) _runner.Apply(new AddMachineMessage(placeholder.UnitId, placeholder.PlayerId));
            else _runner.Apply(new AddUnitMessage(placeholder.UnitId, placeholder.PlayerId, at.Column, at.Row) { SpawnSource = SpawnSource.Deployment });
        }
        // All placeholders must have become units by now, since the lists below are read from the
        // started match.
        _runner.StartMatch();

        var state = _runner.Match.GetState();
        var human = _visualBattleQuery.PlayerIdOfHumanOnThisDevice();
        var units = state.GetAllCurrentUnitsOfPlayer(human, onlyAlive: true).ConvertAll(unit => unit.GetUnitId());
        // Without a deployment the number is fixed at 1, otherwise the query provides the limit.
        return (_skipUnitDeployment ? 1 : _visualBattleQuery.MaxUnitsPossibleToStartBattle(), units, state.GetCurrentMachineOfWarUnitOfPlayer(human)?.GetUnitId());
    }

    private void Attach(IAILogger logger)
    {
        // The logger gets the state before the runner can report anything to it.
        logger.SetState(_runner.Match.GetState());
        _runner.RegisterAiLogger(logger);
    }

    private int GetMouseWheelScrollSpeed() =>
        OperatingSystem.IsMacOS() ? _globals.globalValues.inGameScrollWheelSpeedMac : _globals.globalValues.inGameScrollWheelSpeedWin;

    /// <summary>
    /// Takes down the current battle; StartBattle, Dispose and OnDestroyed use it. It also runs
    /// before the first battle, hence the checks for null. The views go before the runner on which
    /// they were built. The game mode is disposed but stays referenced, because the next
    /// StartBattle uses it again, and _currentBattle and _lastPlaces are kept for a new attempt.
    /// </summary>
    private void Clear()
    {
        _gameViews?.Dispose();
        _runner?.Clear();
        _timeQuery?.Dispose();
        (_gameViews, _runner, _timeQuery) = (null!, null!, null!);
        _globals.tutorialStatus?.ResetDisabledTutorials();
        // Otherwise a tutorial that ends later could enable or continue a battle that is gone.
        if (_globals.tutorialManager is { } tutorials) tutorials.OnTutorialFinishedOneShot = null;
        _activeGameSource?.Dispose();
        if (_globals.baseCamera != null) _globals.baseCamera.ResetBackgroundColor();
    }
}
