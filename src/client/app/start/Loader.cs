using System.Collections;
using System.Diagnostics;
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public enum LoadingStep
{
    Idle = 0, FadeIn = 1, PrepareMemorySnapshotWindow = 2, MemorySnapshotWindow = 3, PrepareLoading = 4, LoadEmpty = 5, Cleanup = 6, GarbageCollect = 7,
    PreloadBundles = 8, StartLoadingScenes = 9, LoadingScenesStarted = 10, ShowBonusFrames = 11, FadeOut = 12, Finished = 13,
}

/// <summary>The part of the game to which a scene belongs.</summary>
public enum Module { Unknown = 0, Battle = 1, Meta = 2, Download = 3, DiskFull = 4, Suspended = 5, AutomaticTesting = 6 }

/// <summary>
/// Changes scenes behind a loading screen, which appears at once. There is one loader while the application is running. Without it, as in developers' scenes, the next scene simply replaces the present one.
/// </summary>
public sealed partial class Loader : Behaviour
{
    private const float FadeSeconds = 0.2f;
    private const string FirstLoad = "Loader.FirstLoad", FirstLoadToGame = "Loader.FirstLoadToGame", InitialSession = FirstLoadToGame + ".InitialSession";

    /// <summary>The number of frames behind the screen in which a new scene is set up.</summary>
    private const int FramesBehindScreen = 2;

    /// <summary>The time in which the bar reaches its end, which is covered anyway.</summary>
    private const float SecondsToFull = 0.03f;

    /// <summary>The longest time in seconds to wait for a scene's pictures.</summary>
    private const float MostSecondsBehindScreen = 8;

    private static Loader? _loader;

    private readonly Dictionary<Module, ILoaderStrategy> _loaderStrategies = [];
    private readonly LoadingPicture _picture = new();
    private ILoaderStrategy? _closed;
    private LoadingScreen? _loadingScreen;
    private LoadingStep _loadingStep;
    private Module _currentModule;
    private IBremDisposable? _currentDisposable;
    private UserProgression? _player;
    private SceneLoad? _sceneLoading;
    private IGameSession? _currentSession;
    private (KalnScene Scene, Module Module)? _forceLoadScene;
    private (KalnScene Scene, Module Module, KalnMainInitialization? Battle)? _nextLoad;
    private KalnMainInitialization? _battle;
    private KalnScene _scene;
    private string _measurement = "";
    private float _fade, _since, _snapshotWindowTime;
    private bool _quitAfterSnapshotWindow;
    private int _bonusFramesLeft;
    private IEnumerator? _untilFull;
    private bool _isInitialLoad = true, _isInitialSession;
    private readonly DateTime _appStartTime = DateTime.Now;
    private long _appStartDurationMs;

    /// <summary>Whether the application has a loader.</summary>
    public static bool Started() => _loader != null;
    public static bool IsLoading() => _loader != null && _loader._loadingScreen != null;

    /// <summary>Whether a key press is meant for the next scene: it is already visible, or it is a battle, which must not start without the player's will.</summary>
    internal static bool IsPressMeantForNext => _loader != null && (_loader._currentModule == Module.Battle || _loader._loadingStep >= LoadingStep.FadeOut);

    public static Loader Create()
    {
        foreach (var measurement in (ReadOnlySpan<string>)[FirstLoad, InitialSession, FirstLoadToGame]) LoadingTimeLogger.BeginLoad(measurement);
        return _loader = new SceneObject("Loader") { KeepAcrossScenes = true }.Add<Loader>();
    }

    /// <summary>The time from the start to the first page in milliseconds; 0 before that.</summary>
    public static long GetAppStartDurationMs() => _loader?._appStartDurationMs ?? 0;

    /// <summary>Allows scenes to be loaded.</summary>
    public void Init(MenuSystems menus, UserProgression player)
    {
        (_player, _menus) = (player, menus);
        (_loaderStrategies[Module.Meta], _loaderStrategies[Module.Battle], _closed) = (new MetaStrategy(menus, player), new BattleStrategy(menus), new ClosedStrategy(menus));
        // A player without an account has to wait longer.
        _isInitialSession = Globals.Get()?.gameServices?.HasNoUser() == true;
        LoadingTimeLogger.CancelLoad(_isInitialSession ? FirstLoadToGame : InitialSession);
    }

    /// <summary>Shows the loading screen while the application is being set up.</summary>
    public LoadingScreen ShowLoadingScreen()
    {
        if (_loadingScreen == null) _loadingScreen = LoadingScreen.Create();
        _loadingScreen.Init(Module.Meta, _picture);
        return _loadingScreen;
    }

    /// <summary>Replaces the title by one of the player's heroes as soon as they are known.</summary>
    public void ShowHero()
    {
        _picture.Prepare(_player!.UnitProgression, withPlaces: false);
        _picture.Turn();
        _loadingScreen?.Show(_picture);
    }

    internal static Loader Get() => _loader!;

    /// <summary>Loads the menus, or the next tutorial battle for a new player.</summary>
    /// <param name="isPostDownload">Whether there is newly downloaded content, which can take longer.</param>
    public static void LoadMeta(bool isPostDownload = false)
    {
        Globals.Get()?.userProgression?.campaignProgressions.MarkAllPendingLocationsAsReached();
        // Objects that exist in all scenes are updated first.
        GlobalEvents.GameStateUpdatedOncePerFrame([UserProgressionSaveType.All]);
        // The news are loaded after the first battle, because the connection is needed for other data before that.
        if (Globals.Get() is { userProgression.NewsfeedManager: var news } globals && globals.HasCompletedFirstLevel() && !news.IsEnabled()) news.Enable();
        if (IsRefused(KalnScene.KalnMeta)) return;
        KalnMainView.SetBattleNotRunning();
        if (!Started() || !_loader!.TryLoadTutorialBattle()) Load(KalnScene.KalnMeta, Module.Meta, isPostDownload: isPostDownload);
    }

    private bool TryLoadTutorialBattle()
    {
        if (_player is not { } player || _forceLoadScene != null) return false;
        // Content that the server demands is downloaded from the menus.
        if (Globals.Get()?.gameServices?.Content?.Packages is { IsForced: true, TotalSize: > 0 })
        {
            KalnViewLogger.AddBreadcrumb(LogTopic.Loading, "Loading meta and must download bundles for manifest upgrade");
            QMLogger.LogDebug("DLC files pending download");
            return false;
        }
        // Without enough energy for another attempt the player returns to the menus.
        if (player.campaignProgressions.GetFunnelCampaign() is not { } campaign || !campaign.IsInCampaignTutorial() || !campaign.HasStaminaToPlayCampaignBattle(campaign.GetLastLocationIndexReached()))
        {
            var canDownload = player.FeatureUnlocker.CanDownloadDLC();
            KalnViewLogger.AddBreadcrumb(LogTopic.Loading, canDownload ? "Loading meta and can download DLC" : "Loading meta before DLC not in campaign tutorial (appStart:{0})", _isInitialLoad);
            if (canDownload) TellWhatIsDownloaded(player);
            return false;
        }
        KalnViewLogger.AddBreadcrumb(LogTopic.Loading, "Loading meta while in campaign tutorial (appStart:{0})", _isInitialLoad);
        player.UnitProgression.UnlockAllPendingUnits();
        Globals.Get()!.LoadGameConfigIfUpdated("ftue_battle");
        _menus.Battles!.StartCampaignMatch(campaign.CampaignId, campaign.GetLastLocationIndexReached(), campaign.CampaignType);
        return true;
    }

    /// <summary>Reports the downloaded content without delaying the player.</summary>
    private static void TellWhatIsDownloaded(UserProgression player)
    {
        var globals = Globals.Get();
        var isPending = globals?.gameServices?.Content?.Packages is { TotalSize: > 0 };
        // The download is also reported for players who need none. Otherwise they would seem to have left before it.
        if (!isPending && player.FeatureUnlocker.IsAtFirstLevelAfterLastCampaignLevelIncludedInClient() && globals?.globalValues?.assetBundleDownloadFtueTracking is { } steps)
            foreach (var step in (ReadOnlySpan<string?>)[steps.downloadStarted, steps.downloadFinished, steps.downloadScreenClosed]) AddFunnelStep(player, step);
        QMLogger.LogDebug(isPending ? "There is DLC to download but foreground is not required" : "All DLC already downloaded");
    }

    /// <summary>Returns from a battle to the menus, or to the tool that has started it.</summary>
    /// <param name="battle">The battle, which is disposed of as soon as it is invisible.</param>
    public static void LoadBackToMeta(KalnMainView battle)
    {
        if (_loader != null) _loader._currentDisposable = battle;
        // If the battle returns to the scene of battles, that scene starts again.
        if (battle.Initialization?.OverrideMetaScene is { } scene and not KalnScene.KalnMeta) Load(scene, Module.Unknown, scene == KalnScene.KalnBattle ? battle.Initialization : null);
        else LoadMeta();
    }

    /// <returns>False if another scene is being loaded. Then the battle has not been paid for.</returns>
    public static bool LoadBattle(KalnMainInitialization battle)
    {
        if (IsRefused(KalnScene.KalnBattle)) return false;
        // A player who starts a battle has seen that it is available.
        Globals.Get()?.userProgression?.campaignProgressions.MarkAllPendingLocationsAsReached();
        KalnMainView.SetBattleLoading(battle);
        Load(KalnScene.KalnBattle, Module.Battle, battle);
        return true;
    }

    /// <summary>Loads a scene for developers. Battles that start there return to it, and the player's own game continues afterwards.</summary>
    internal static void LoadTools(KalnScene scene) => Load(scene, Module.Unknown);

    /// <summary>Shows that there are no usable rules. The player can try again.</summary>
    public static void LoadMaintenance() => Load(KalnScene.Maintenance, Module.Unknown);

    /// <summary>Shows that this version can't be used any more.</summary>
    /// <param name="version">The newer version.</param>
    public static void LoadForceClientUpdate(ForceUpdateReason reason, string? version)
    {
        (ForceUpdateContainer.Reason, ForceUpdateContainer.Version) = (reason, version);
        LoadForcedScene(KalnScene.ForceClientUpdate, Module.Unknown);
    }

    /// <summary>Shows that the disk is full, because new progress would be lost. The game continues as soon as it can be saved.</summary>
    /// <param name="forContent">Whether there is only too little space for newer content.</param>
    public static void LoadDiskFull(bool forContent = false)
    {
        if (_loader?._forceLoadScene != null) return;
        ClosedScenes.LacksRoomForContent = forContent;
        LoadForcedScene(KalnScene.DiskFull, Module.DiskFull);
    }

    internal static void GoOnAfterDiskFull()
    {
        if (_loader?._forceLoadScene?.Scene != KalnScene.DiskFull) return;
        _loader._forceLoadScene = null;
        LoadMeta();
    }

    /// <summary>Shows that the player is suspended. He stays there until <see cref="AllowNonSuspensionScenes"/>.</summary>
    public static void LoadSuspended() => LoadForcedScene(KalnScene.Suspended, Module.Suspended);

    public static void AllowNonSuspensionScenes()
    {
        if (_loader?._forceLoadScene?.Scene == KalnScene.Suspended) _loader._forceLoadScene = null;
    }

    /// <summary>Loads a scene that replaces all others from now on. A running battle ends first.</summary>
    private static void LoadForcedScene(KalnScene scene, Module module)
    {
        if (_loader == null) return;
        _loader._forceLoadScene = (scene, module);
        if (_loader._loadingStep == LoadingStep.Idle && _loader._currentModule != Module.Battle) _loader.LoadScene(scene, module);
    }

    /// <summary>Calls the usual steps for menus that open without a loading screen.</summary>
    internal void OpenMetaIfNothingCoversIt()
    {
        if (_loadingStep != LoadingStep.Idle) return;
        (_currentModule, _isInitialLoad) = (Module.Meta, false);
        _loaderStrategies[Module.Meta].OnLoaderStartedFadingOut(isInitialAppLoad: true, isStartOfSession: false);
        _loaderStrategies[Module.Meta].OnLoaderFinishedFadingOut();
    }

    protected override void OnFrame()
    {
        // Steps that need no time follow each other in the same frame.
        while (_loadingStep != LoadingStep.Idle && IsStepDone()) SetStep(_loadingStep == LoadingStep.Finished ? LoadingStep.Idle : _loadingStep + 1);
    }

    protected override void OnDestroyed()
    {
        _picture.Dispose();
        if (!ReferenceEquals(_loader, this)) return;
        // A new loader doesn't have to wait for this one's scene.
        _loader = null;
        KalnMainView.SetBattleNotRunning();
    }

    private void TellHowLongTheStartTook()
    {
        LoadingTimeLogger.EndLoadAndSendToTracking(_isInitialSession ? InitialSession : FirstLoadToGame, LocalPlayer.Tracking);
        if (_isInitialSession || _currentModule != Module.Meta) return;
        using var process = Process.GetCurrentProcess();
        LocalPlayer.Tracking.LoadingTime("App.AppStartToMeta", new Time<Milliseconds>((long)(DateTime.Now - process.StartTime).TotalMilliseconds));
    }

    private static void Load(KalnScene scene, Module module, KalnMainInitialization? battle = null, bool isPostDownload = false)
    {
        if (_loader == null) SceneLoader.LoadScene($"{scene}", battle);
        else _loader.LoadScene(scene, module, battle, isPostDownload);
    }

    /// <summary>Whether the request is refused because another scene is being loaded. It has to be checked before any change.</summary>
    private static bool IsRefused(KalnScene scene)
    {
        if (_loader is not { _loadingStep: > LoadingStep.Idle and < LoadingStep.ShowBonusFrames } loader) return false;
        // A player who is no longer suspended can leave that scene.
        if (loader._scene == KalnScene.Suspended && loader._forceLoadScene == null) return false;
        // If a forced scene is being loaded, the refusal is normal.
        if (loader._forceLoadScene?.Scene != loader._scene) KalnViewLogger.Log($"Trying to load scene: {scene} while scenes are being loaded {loader._scene}", LogTopic.Loading, LogLevel.Error);
        return true;
    }

    private void LoadScene(KalnScene scene, Module module, KalnMainInitialization? battle = null, bool isPostDownload = false)
    {
        if (IsRefused(scene)) return;
        if (_forceLoadScene is { } forced)
        {
            if (_scene == forced.Scene) return;
            (scene, module, battle) = (forced.Scene, forced.Module, null);
            KalnMainView.SetBattleNotRunning();
        }
        if (_loadingStep != LoadingStep.Idle)
        {
            // A scene that can't start is left before it becomes visible.
            _nextLoad = (scene, module, battle);
            return;
        }
        if (module != _currentModule) GetStrategy()?.OnModuleChange();
        SoundPlayer.Instance?.OnEnterContext(SoundContext.Loading);
        QMLogger.LogDebug($"Loading scene: {scene}");
        if (QMLogger.GetLogger() is not null) KalnViewLogger.AddBreadcrumb(LogTopic.Loading, "LoadScene: {0} from\n{1}", scene, Environment.StackTrace);
        _measurement = Constants.LoadingTimeTracker.ForScene(scene, isPostDownload);
        // The start of the application is measured as a whole.
        if (!_isInitialLoad) LoadingTimeLogger.BeginLoad(_measurement);
        (_scene, _currentModule, _battle, _fade) = (scene, module, battle, _isInitialLoad && _loadingScreen != null ? 1 : 0);
        _loadingScreen ??= LoadingScreen.Create();
        _picture.Turn();
        _loadingScreen.Init(module, _picture);
        // The reminder to link the account doesn't appear at the start, because the player has nothing to lose yet.
        if (!_isInitialLoad && Globals.Get()?.gameServices?.vellIdService is { } account && !account.IsConnected()) _loadingScreen.ShowConnectHint();
        TimeScaler.SetTimeScale(1);
        SetStep(LoadingStep.FadeIn);
        LoadingTimeLogger.EndLoadAndSendToTracking(FirstLoad, LocalPlayer.Tracking);
    }

    /// <summary>Destroys the pooled widgets of the old scene.</summary>
    private void CleanWidgets()
    {
        if (MemoryGameConfigToggles.cleanWidgetPool)
        {
            var begin = Stopwatch.GetTimestamp();
            (_menus.WidgetPool as WidgetPool)?.CleanupPools(MemoryGameConfigToggles.destroyAllUnusedWidgetsFromPoolsWhenLoadingScenes);
            KalnViewLogger.Log($"[WidgetPool] CleanupPools done in {Stopwatch.GetElapsedTime(begin).TotalMilliseconds:0}ms", LogTopic.UI, LogLevel.Info);
        }
        _menus.widgetManager.Cleanup();
        GraphicRegistryCleaner.CleanGraphicRegistry();
    }

    /// <returns>Whether the next step can begin.</returns>
    private bool IsStepDone()
    {
        switch (_loadingStep)
        {
            case LoadingStep.FadeIn:
                return Fade(1) && AreStartupPopupsDone();
            case LoadingStep.PrepareMemorySnapshotWindow:
                if (HasSnapshotWindow) ClearForSnapshot();
                break;
            case LoadingStep.MemorySnapshotWindow:
                return !HasSnapshotWindow || IsSnapshotWindowOver();
            case LoadingStep.LoadEmpty:
                _menus.MenuUnloadingManager.OnSceneChange();
                // The old scene is unloaded first, so that the device doesn't need memory for both.
                KalnViewLogger.AddBreadcrumb(LogTopic.Loading, "Loading empty scene synchronously");
                SceneLoader.LoadScene(KalnApplication.EmptyScene);
                _loadingScreen!.ApproachProgressOverTime(0.75f, 1.2f);
                break;
            case LoadingStep.Cleanup:
                if (!_isInitialLoad) KalnViewLogger.AddBreadcrumb(LogTopic.Loading, "Cleaning pools and graphic registry");
                CleanWidgets();
                break;
            case LoadingStep.GarbageCollect:
                // Battles do this themselves when they know what they need.
                if (_currentModule == Module.Battle || _isInitialLoad) break;
                KalnAssets.UnloadUnused();
                if (!MemoryGameConfigToggles.garbageCollectWhenLoadingScenes) break;
                KalnViewLogger.AddBreadcrumb(LogTopic.Loading, "Running GC");
                GC.Collect(GC.MaxGeneration, GCCollectionMode.Optimized, blocking: false);
                break;
            case LoadingStep.StartLoadingScenes:
                KalnViewLogger.AddBreadcrumb(LogTopic.Loading, "Loading scene {0} async. LoadSceneMode {1}", _scene, "Single");
                _sceneLoading = SceneLoader.LoadSceneAsync($"{_scene}", _battle);
                _battle = null;
                break;
            case LoadingStep.LoadingScenesStarted:
                if (!_sceneLoading!.Done) return false;
                KalnViewLogger.AddBreadcrumb(LogTopic.Loading, "Activating scenes");
                SoundPlayer.Instance?.OnExitContext(SoundContext.Loading);
                _loadingScreen!.SetProgress(0.85f);
                _bonusFramesLeft = FramesBehindScreen;
                break;
            case LoadingStep.ShowBonusFrames:
                if (_bonusFramesLeft-- > 0) return false;
                // The picture is prepared in the menus, so that the way into a battle needn't wait for it.
                if (_currentModule == Module.Meta && _player != null) _picture.Prepare(_player.UnitProgression);
                LoadingTimeLogger.EndLoadAndSendToTracking(_measurement, LocalPlayer.Tracking);
                if (_isInitialLoad) TellHowLongTheStartTook();
                _loadingScreen!.ApproachProgressOverTime(1, SecondsToFull);
                _untilFull = _loadingScreen.YieldUntilProgressIsReached(1);
                break;
            case LoadingStep.FadeOut:
                if (Pace.IsCovered && (_bonusFramesLeft-- > 0 || _untilFull?.MoveNext() == true || Pace.IsOwing && Clock.RealNow - _since < MostSecondsBehindScreen)) return false;
                Pace.IsCovered = false;
                return Fade(0);
            case LoadingStep.Finished:
                Finish();
                break;
        }
        return true;
    }

    /// <summary>Whether the list of remaining objects is shown, for developers who search for memory leaks.</summary>
    private static bool HasSnapshotWindow => Globals.Get()?.settings?.IsFeatureToggleEnabled(FeatureToggle.SnapshotWindowInLoader) == true;

    private void ClearForSnapshot()
    {
        SceneLoader.LoadScene(KalnApplication.EmptyScene);
        Tween.DestroyAll();
        CleanWidgets();
        KalnAssets.UnloadUnused();
        GC.Collect();
        GC.WaitForPendingFinalizers();
        GC.Collect();
        _snapshotWindowTime = 1;
    }

    private bool IsSnapshotWindowOver()
    {
        if ((_snapshotWindowTime -= Clock.RealDelta) > 0) return false;
        if (_quitAfterSnapshotWindow)
        {
            QuitUtil.QuitApplication();
            return false;
        }
        if (_currentModule != Module.Meta || !Globals.Get().settings.IsFeatureToggleEnabled(FeatureToggle.MemorySnapshotInLoader) || !MemoryProfilingUtils.CreateSnapshot(() => { })) return true;
        (_quitAfterSnapshotWindow, _snapshotWindowTime) = (true, 5);
        return false;
    }

    private void SetStep(LoadingStep step)
    {
        _loadingStep = step;
        Pace.IsCovered = step is > LoadingStep.FadeIn and <= LoadingStep.FadeOut;
        var session = Globals.Get()?.clientSessionHandler?.CurrentSession;
        var isStartOfSession = _currentSession != null && session != _currentSession;
        _currentSession = session;
        var strategy = GetStrategy();
        switch (step)
        {
            case LoadingStep.PrepareMemorySnapshotWindow when HasSnapshotWindow:
            case LoadingStep.PrepareLoading:
                var disposable = _currentDisposable;
                _currentDisposable = null;
                strategy?.OnLoaderFinishedFadingIn(disposable);
                break;
            case LoadingStep.FadeOut:
                // The first page opens now, and its pictures need some frames.
                (_bonusFramesLeft, _since) = (FramesBehindScreen, Clock.RealNow);
                strategy?.OnLoaderStartedFadingOut(_isInitialLoad, isStartOfSession);
                break;
            case LoadingStep.Finished:
                strategy?.OnLoaderFinishedFadingOut();
                break;
        }
    }

    private ILoaderStrategy? GetStrategy() => _loaderStrategies.GetValueOrDefault(_currentModule)
        ?? (_scene is KalnScene.Maintenance or KalnScene.ForceClientUpdate or KalnScene.Suspended or KalnScene.DiskFull ? _closed : null);

    private bool Fade(float to)
    {
        // The first loading screen is already visible.
        _fade = Math.Clamp(_fade + MathF.Sign(to - _fade) * Clock.RealDelta / FadeSeconds, 0, 1);
        _loadingScreen!.Alpha = _fade;
        return _fade == to;
    }

    private void Finish()
    {
        _loadingScreen!.Unload();
        (_loadingScreen, _sceneLoading, _untilFull, _isInitialLoad) = (null, null, null, false);
        if (_appStartDurationMs == 0)
        {
            _appStartDurationMs = Math.Max(1, (long)(DateTime.Now - _appStartTime).TotalMilliseconds);
            QMLogger.LogDebug($"App Start time: {_appStartDurationMs}ms");
        }
        KalnViewLogger.AddBreadcrumb(LogTopic.Loading, "Loading completed and loading screen has faded out");
        if (_forceLoadScene is { } forced && forced.Scene != _scene && _currentModule != Module.Battle) _nextLoad ??= (forced.Scene, forced.Module, null);
        if (_nextLoad is not { } next) return;
        _nextLoad = null;
        Run(LoadLater());

        IEnumerator LoadLater()
        {
            yield return null;
            LoadScene(next.Scene, next.Module, next.Battle);
        }
    }
}
