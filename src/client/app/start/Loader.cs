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

/// <summary>Whose scene is loaded.</summary>
public enum Module { Unknown = 0, Battle = 1, Meta = 2, Download = 3, DiskFull = 4, Suspended = 5, AutomaticTesting = 6 }

/// <summary>
/// Leads from one scene to the next behind a loading screen, which answers at once. There is one for as long as the application runs; without it, as for
/// developers' scenes, the next scene simply takes over.
/// </summary>
public sealed partial class Loader : Behaviour
{
    private const float FadeSeconds = 0.2f;
    private const string FirstLoad = "Loader.FirstLoad", FirstLoadToGame = "Loader.FirstLoadToGame", InitialSession = FirstLoadToGame + ".InitialSession";

    /// <summary>A new scene sets itself up in its first frame, which must not be seen.</summary>
    private const int FramesBehindScreen = 2;

    /// <summary>No longer than what is covered anyway.</summary>
    private const float SecondsToFull = 0.03f;

    /// <summary>Nobody waits any longer for what is still to be drawn.</summary>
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

    /// <summary>Whether the application has one.</summary>
    public static bool Started() => _loader != null;
    public static bool IsLoading() => _loader != null && _loader._loadingScreen != null;

    /// <summary>What loads can be seen already, or it is a battle, which must not go on against the player's will.</summary>
    internal static bool IsPressMeantForNext => _loader != null && (_loader._currentModule == Module.Battle || _loader._loadingStep >= LoadingStep.FadeOut);

    public static Loader Create()
    {
        foreach (var measurement in (ReadOnlySpan<string>)[FirstLoad, InitialSession, FirstLoadToGame]) LoadingTimeLogger.BeginLoad(measurement);
        return _loader = new SceneObject("Loader") { KeepAcrossScenes = true }.Add<Loader>();
    }

    /// <summary>From the wish to play to the first page; 0 until then.</summary>
    public static long GetAppStartDurationMs() => _loader?._appStartDurationMs ?? 0;

    /// <summary>From now on scenes can be loaded.</summary>
    public void Init(MenuSystems menus, UserProgression player)
    {
        (_player, _menus) = (player, menus);
        (_loaderStrategies[Module.Meta], _loaderStrategies[Module.Battle], _closed) = (new MetaStrategy(menus, player), new BattleStrategy(menus), new ClosedStrategy(menus));
        // Whoever has no account yet waits for more than others.
        _isInitialSession = Globals.Get()?.gameServices?.HasNoUser() == true;
        LoadingTimeLogger.CancelLoad(_isInitialSession ? FirstLoadToGame : InitialSession);
    }

    /// <summary>Covers what is there while the application is being set up.</summary>
    public LoadingScreen ShowLoadingScreen()
    {
        if (_loadingScreen == null) _loadingScreen = LoadingScreen.Create();
        _loadingScreen.Init(Module.Meta, _picture);
        return _loadingScreen;
    }

    /// <summary>As soon as the player's heroes are known, one of them takes the title's place.</summary>
    public void ShowHero()
    {
        _picture.Prepare(_player!.UnitProgression, withPlaces: false);
        _picture.Turn();
        _loadingScreen?.Show(_picture);
    }

    internal static Loader Get() => _loader!;

    /// <summary>To the menus, or into the next of the battles that teach the game: whoever is new sees those first.</summary>
    /// <param name="isPostDownload">With what has just been brought, which may take longer.</param>
    public static void LoadMeta(bool isPostDownload = false)
    {
        Globals.Get()?.userProgression?.campaignProgressions.MarkAllPendingLocationsAsReached();
        // What stays across scenes shows from the first moment on how things are now.
        GlobalEvents.GameStateUpdatedOncePerFrame([UserProgressionSaveType.All]);
        // In the first battle there is enough to see, and the line has other things to bring.
        if (Globals.Get() is { userProgression.NewsfeedManager: var news } globals && globals.HasCompletedFirstLevel() && !news.IsEnabled()) news.Enable();
        if (IsRefused(KalnScene.KalnMeta)) return;
        KalnMainView.SetBattleNotRunning();
        if (!Started() || !_loader!.TryLoadTutorialBattle()) Load(KalnScene.KalnMeta, Module.Meta, isPostDownload: isPostDownload);
    }

    private bool TryLoadTutorialBattle()
    {
        if (_player is not { } player || _forceLoadScene != null) return false;
        // What the server wants to be there first is fetched from the menus.
        if (Globals.Get()?.gameServices?.Content?.Packages is { IsForced: true, TotalSize: > 0 })
        {
            KalnViewLogger.AddBreadcrumb(LogTopic.Loading, "Loading meta and must download bundles for manifest upgrade");
            QMLogger.LogDebug("DLC files pending download");
            return false;
        }
        // Whoever has no energy left for another try waits for it at home.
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

    /// <summary>Nobody has to wait for it.</summary>
    private static void TellWhatIsDownloaded(UserProgression player)
    {
        var globals = Globals.Get();
        var isPending = globals?.gameServices?.Content?.Packages is { TotalSize: > 0 };
        // Otherwise players who have everything would seem to have left before the download.
        if (!isPending && player.FeatureUnlocker.IsAtFirstLevelAfterLastCampaignLevelIncludedInClient() && globals?.globalValues?.assetBundleDownloadFtueTracking is { } steps)
            foreach (var step in (ReadOnlySpan<string?>)[steps.downloadStarted, steps.downloadFinished, steps.downloadScreenClosed]) AddFunnelStep(player, step);
        QMLogger.LogDebug(isPending ? "There is DLC to download but foreground is not required" : "All DLC already downloaded");
    }

    /// <summary>From a battle to the menus, or to where it was put together.</summary>
    /// <param name="battle">Is let go as soon as nobody sees it any more.</param>
    public static void LoadBackToMeta(KalnMainView battle)
    {
        if (_loader != null) _loader._currentDisposable = battle;
        // One that leads to the scene of battles begins anew there.
        if (battle.Initialization?.OverrideMetaScene is { } scene and not KalnScene.KalnMeta) Load(scene, Module.Unknown, scene == KalnScene.KalnBattle ? battle.Initialization : null);
        else LoadMeta();
    }

    /// <returns>False while another scene is loaded. Nothing has been paid for it then.</returns>
    public static bool LoadBattle(KalnMainInitialization battle)
    {
        if (IsRefused(KalnScene.KalnBattle)) return false;
        // Who opens a battle has seen it.
        Globals.Get()?.userProgression?.campaignProgressions.MarkAllPendingLocationsAsReached();
        KalnMainView.SetBattleLoading(battle);
        Load(KalnScene.KalnBattle, Module.Battle, battle);
        return true;
    }

    /// <summary>To a scene that only developers know. Battles that begin there lead back to it, and the player's own game goes on afterwards.</summary>
    internal static void LoadTools(KalnScene scene) => Load(scene, Module.Unknown);

    /// <summary>There are no rules to play by. The player can try again.</summary>
    public static void LoadMaintenance() => Load(KalnScene.Maintenance, Module.Unknown);

    /// <summary>This version may not be played any more.</summary>
    /// <param name="version">The newer one.</param>
    public static void LoadForceClientUpdate(ForceUpdateReason reason, string? version)
    {
        (ForceUpdateContainer.Reason, ForceUpdateContainer.Version) = (reason, version);
        LoadForcedScene(KalnScene.ForceClientUpdate, Module.Unknown);
    }

    /// <summary>What is won now would be lost. The game goes on as soon as there is room to save it.</summary>
    /// <param name="forContent">Only newer content has no room.</param>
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

    /// <summary>The player may not play, until <see cref="AllowNonSuspensionScenes"/>.</summary>
    public static void LoadSuspended() => LoadForcedScene(KalnScene.Suspended, Module.Suspended);

    public static void AllowNonSuspensionScenes()
    {
        if (_loader?._forceLoadScene?.Scene == KalnScene.Suspended) _loader._forceLoadScene = null;
    }

    /// <summary>From now on every way leads there. A battle that is fought ends first.</summary>
    private static void LoadForcedScene(KalnScene scene, Module module)
    {
        if (_loader == null) return;
        _loader._forceLoadScene = (scene, module);
        if (_loader._loadingStep == LoadingStep.Idle && _loader._currentModule != Module.Battle) _loader.LoadScene(scene, module);
    }

    /// <summary>For menus that open without a loading screen.</summary>
    internal void OpenMetaIfNothingCoversIt()
    {
        if (_loadingStep != LoadingStep.Idle) return;
        (_currentModule, _isInitialLoad) = (Module.Meta, false);
        _loaderStrategies[Module.Meta].OnLoaderStartedFadingOut(isInitialAppLoad: true, isStartOfSession: false);
        _loaderStrategies[Module.Meta].OnLoaderFinishedFadingOut();
    }

    protected override void OnFrame()
    {
        // Steps that need no time follow each other at once.
        while (_loadingStep != LoadingStep.Idle && IsStepDone()) SetStep(_loadingStep == LoadingStep.Finished ? LoadingStep.Idle : _loadingStep + 1);
    }

    protected override void OnDestroyed()
    {
        _picture.Dispose();
        if (!ReferenceEquals(_loader, this)) return;
        // What it was loading holds no later one up.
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

    /// <summary>To be asked before anything changes: the scene that is on its way goes on as if nobody had wanted another one.</summary>
    private static bool IsRefused(KalnScene scene)
    {
        if (_loader is not { _loadingStep: > LoadingStep.Idle and < LoadingStep.ShowBonusFrames } loader) return false;
        // Whoever may play again by now does not stay there.
        if (loader._scene == KalnScene.Suspended && loader._forceLoadScene == null) return false;
        // Where every way leads there, nothing is wrong.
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
            // A scene that cannot begin leaves before it has been shown.
            _nextLoad = (scene, module, battle);
            return;
        }
        if (module != _currentModule) GetStrategy()?.OnModuleChange();
        SoundPlayer.Instance?.OnEnterContext(SoundContext.Loading);
        QMLogger.LogDebug($"Loading scene: {scene}");
        if (QMLogger.GetLogger() is not null) KalnViewLogger.AddBreadcrumb(LogTopic.Loading, "LoadScene: {0} from\n{1}", scene, Environment.StackTrace);
        _measurement = Constants.LoadingTimeTracker.ForScene(scene, isPostDownload);
        // The start is measured as a whole.
        if (!_isInitialLoad) LoadingTimeLogger.BeginLoad(_measurement);
        (_scene, _currentModule, _battle, _fade) = (scene, module, battle, _isInitialLoad && _loadingScreen != null ? 1 : 0);
        _loadingScreen ??= LoadingScreen.Create();
        _picture.Turn();
        _loadingScreen.Init(module, _picture);
        // Not at the start: first somebody has to have something that could be lost.
        if (!_isInitialLoad && Globals.Get()?.gameServices?.vellIdService is { } account && !account.IsConnected()) _loadingScreen.ShowConnectHint();
        TimeScaler.SetTimeScale(1);
        SetStep(LoadingStep.FadeIn);
        LoadingTimeLogger.EndLoadAndSendToTracking(FirstLoad, LocalPlayer.Tracking);
    }

    /// <summary>Nothing is kept for lists and pages of the scene that has gone.</summary>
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
                // The old scene goes before the new one comes: the device need not hold both.
                KalnViewLogger.AddBreadcrumb(LogTopic.Loading, "Loading empty scene synchronously");
                SceneLoader.LoadScene(KalnApplication.EmptyScene);
                _loadingScreen!.ApproachProgressOverTime(0.75f, 1.2f);
                break;
            case LoadingStep.Cleanup:
                if (!_isInitialLoad) KalnViewLogger.AddBreadcrumb(LogTopic.Loading, "Cleaning pools and graphic registry");
                CleanWidgets();
                break;
            case LoadingStep.GarbageCollect:
                // Battles do so by themselves, when they know what they need.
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
                // The way into a battle should not have to wait for it.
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

    /// <summary>For developers who look for what is never let go.</summary>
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
                // The first page opens now, and its stage takes some frames to draw.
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
        // The first one is there already.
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
