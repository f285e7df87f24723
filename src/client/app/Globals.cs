using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The root of the application's services.</summary>
public sealed partial class Globals : Behaviour
{
    private static Globals? _instance;

    public BaseCamera? baseCamera;
    public KalnUniverse currentKalnUniverse = null!;
    public GameViewSetup currentGameViewSetup = null!;
    public IKalnLogger logger = null!;
    public Settings settings = null!;
    public SoundPlayer soundPlayer = null!;
    public MenuSystems menuSystems = null!;
    public ITutorialManager tutorialManager = null!;
    public ITutorialStatus? tutorialStatus;
    public IAchievementProgression achievementProgression = null!;
    public UserProgression userProgression = null!;
    public IUnitProgression unitProgression = null!;
    public GameConfigData gameConfigData = null!;
    public GlobalConfigData globalConfigData = null!;
    public GlobalValuesDTO globalValues = new();

    /// <summary>The time in milliseconds that the computer may use for its decisions in a frame.</summary>
    public int MaxAITimePerFrame { get => _maxAITimePerFrame ?? globalValues.maxAITimePerFrameInMs; set => _maxAITimePerFrame = value; }
    private int? _maxAITimePerFrame;

    /// <summary>The services of the server, or of the part of the game that replaces it.</summary>
    public GameServices gameServices = null!;

    internal ServerNotice serverNotice = null!;

    /// <summary>The layers of the board that a touch can hit, with one bit for each.</summary>
    public int raycastableLayers = -1;

    /// <summary>Null before the player is loaded.</summary>
    public SuspensionDetector? suspensionDetector;
    public LocalNotificationManager? reminders;

    /// <summary>Runs the routines for a battle's views.</summary>
    public Behaviour gameViewsRoutineStarter = null!;

    /// <summary>Leaves the battle and returns to the menus.</summary>
    public Action<KalnMainView>? LeaveBattle;

    /// <summary>The services; null before the application has started.</summary>
    public static Globals Get() => (_instance == null ? null : _instance)!;

    /// <inheritdoc cref="Get"/>
    public static Globals? GetDontCreate() => Get();

    public static bool IsCreated() => Get() != null;

    /// <summary>The player's ID; empty before he has an account.</summary>
    public string GetUserId() => gameServices?.GetUserId() ?? "";
    public static string GetVersionWithVersionCode() => new ActiveBuildSettings().VersionWithVersionCode;

    /// <summary>The configuration of the shop's views.</summary>
    public ViewsConfig GetViewsConfig() => (ViewsConfig)userProgression.ViewsConfig;
    public ProductViewsConfig GetProductViewConfigManager() => GetViewsConfig().ProductViewsConfig;

    /// <summary>Whether the player has completed his first battle.</summary>
    public bool HasCompletedFirstLevel() => userProgression.campaignProgressions.GetFunnelCampaign().IsLocationReached(1);

    /// <summary>Shows what was saved, for developers who look for unnecessary saves.</summary>
    public static void ShowSaveNotification(string message)
    {
        if (Get()?.menuSystems is { } menus && menus.Settings.IsShowSaveNotifications()) menus.viewCommandExecutor.ShowDevInfoNotification(message);
    }

    private readonly GlobalInput _globalInput = new();

    /// <inheritdoc cref="GlobalInput"/>
    public bool IsKeyboardInputEnabled() => _globalInput.IsKeyboardInputEnabled();

    /// <summary>Ignores keyboard shortcuts in the next frame.</summary>
    public void DisableKeyboardInput() => _globalInput.DisableKeyboardInput();

    private static World? _ended;

    /// <summary>Whether the application is ending, so that nothing needs to be cleaned up. It doesn't apply to a world that is opened later.</summary>
    public static bool ApplicationQuit { get => _ended == World.Current; internal set => _ended = value ? World.Current : null; }

    /// <summary>The session handler, which exists from the start on.</summary>
    public IClientSessionHandler clientSessionHandler { get; private set; } = null!;

    protected override void OnCreated() => (_instance, ApplicationQuit, clientSessionHandler) = (this, false, new ClientSessionHandler(Clock.RealNow));

    /// <summary>Closes unused menus when memory gets short, and notes that for the next start.</summary>
    internal void WatchMemory(LocalPlayer player)
    {
        _lowMemory = new(player.Services.logUploadManager, player.Settings, globalValues, logger, LocalPlayer.Tracking);
        World.Current.LowMemory += OnLowMemoryWarning;
    }

    /// <summary>Removes the note about low memory. If the game ends now, it has another reason.</summary>
    internal void ForgetMemoryWarning() => _lowMemory?.OnCrash();

    private LowMemoryLogUploader? _lowMemory;
    private int _lowMemoryWarnings;

    internal void OnLowMemoryWarning()
    {
        _lowMemoryWarnings++;
        _lowMemory!.OnLowMemoryWarning();
        GC.Collect();
        logger.AddBreadcrumb("Memory warning {0}", _lowMemoryWarnings);
        logger.SetCustomKey(KalnLoggerCustomKey.NumOfLowMemoryWarnings, $"{_lowMemoryWarnings}");
        logger.Log($"LOW MEMORY WARNING RECEIVED {_lowMemoryWarnings}", LogLevel.Warning);
        LogMemoryUsage();
        menuSystems.HandleOnReceivedMemoryWarning();
    }

    /// <summary>Logs the use of memory, to find out why a game has become too large.</summary>
    public void LogMemoryUsage()
    {
        logger.SetCustomKey(KalnLoggerCustomKey.MemoryUsed, $"{Performance.GetProcessMb()}");
        logger.AddBreadcrumb(
            "Memory usage: [Process total {0}MB] [Heap {1}/{2}MB] [Graphics driver {3}MB] [Used heap {4}MB] [Total allocated {5}MB]", Performance.GetProcessMb(), Performance.GetManagedHeapUsedMb(),
            Performance.GetManagedHeapReservedMb(), Performance.GetAllocatedMemoryForGraphicsDriverMb(), Performance.GetManagedHeapSizeMb(), Performance.GetTotalAllocatedMb());
    }

    protected override void OnFrame()
    {
        QMInput.UpdateTouches();
        _globalInput.Update();
        menuSystems?.UpdateLowMemory();
        // Loading takes time on every device, so it must not lower the quality.
        if (Loader.IsLoading()) FpsStabilizer.GetSingleton().Wait();
        else FpsStabilizer.GetSingleton().StartFrame();
        FpsTracker.GetSingleton().StartFrame((long)(Clock.RealNow * 1000));
    }

    protected override void OnFocused(bool focused)
    {
        logger?.AddBreadcrumb(focused ? "Got focus" : "Lost focus");
        if (focused)
        {
            clientSessionHandler.RegisterGotFocus(Clock.RealNow);
            // A new day may have begun.
            userProgression?.questProgression.RefreshStaleStateIfNeeded();
        }
        else
        {
            clientSessionHandler.RegisterLostFocus(Clock.RealNow);
        }
        _lowMemory?.OnApplicationFocus(focused);
        if (userProgression != null) menuSystems?.viewCommandExecutor.HandleApplicationFocusChanged(focused);
        gameServices?.OnApplicationFocus(focused);
    }

    protected override void OnPaused(bool paused)
    {
        logger?.AddBreadcrumb(paused ? "Application Pause" : "Application Unpause");
        gameServices?.OnApplicationPause(paused);
        if (paused) _player?.KeepPending();
        reminders?.OnApplicationPause(paused);
        _player?.Ads.OnApplicationPause(paused);
    }

    protected override void OnDestroyed() => gameServices?.HangUp();

    protected override void OnQuit()
    {
        ApplicationQuit = true;
        (logger as KalnLogger)?.ClearReplayOwner();
        logger?.Log("Application Quit", LogLevel.Info);
        logger?.SetCustomKey(KalnLoggerCustomKey.ApplicationQuit, true);
        _lowMemory?.OnQuit();
        clientSessionHandler.RegisterApplicationQuit(Clock.RealNow);
        gameServices?.OnApplicationQuit();
        _player?.KeepPending();
        // Errors while the application is ending do no harm.
        if (globalValues.ignoreCrashesAfterApplicationQuit == 1) TarvoLogMessageReceivedHandler.Current?.IgnoreCrashes();
    }
}
