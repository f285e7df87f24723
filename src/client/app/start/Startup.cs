using System.Collections;
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Leads from the title into the game. All that needs no window is read while the player looks at the title, so that little is left to do after the tap.
/// </summary>
public sealed class Startup : Behaviour
{
    internal const int LongDelay = 7;
    private const string DelayKey = "brem.startup.initialLoadingDelay", AbilityIcons = "ALL_ABILITY_ICONS", ReadMeasurement = "Globals.InitStatic";

    /// <summary>Seconds before anything is loaded.</summary>
    internal static int Delay
    {
        get => Preferences.GetInt(DelayKey);
        set => Preferences.Set(DelayKey, value == 0 ? null : $"{value}");
    }

    private Func<Action<ContentTrials>, (GameContent Content, LocalPlayer Player)> _read = null!;
    private Task<(GameContent Content, LocalPlayer Player)>? _reading;
    private volatile ContentTrials? _trials;
    private Loader? _loader;
    private bool _asksForConsents;
    private double _playedAt;

    /// <param name="read">Runs beside the game. It tells what watches over newer content before it reads any.</param>
    /// <param name="asksForConsents">Somebody is there to answer.</param>
    public static Startup Begin(Func<Action<ContentTrials>, (GameContent Content, LocalPlayer Player)> read, bool asksForConsents = false)
    {
        var it = new SceneObject("Startup") { KeepAcrossScenes = true }.Add<Startup>();
        (it._read, it._asksForConsents) = (read, asksForConsents);
        return it;
    }

    private Task Read() => _reading = Task.Run(() =>
    {
        QMLogger.LogDebug("Globals.InitStatic()");
        LoadingTimeLogger.BeginLoad(ReadMeasurement);
        var (content, player) = _read(trials => _trials = trials);
        // Most of the player's state is worked out when somebody first asks for it.
        _ = player.Progression;
        LoadingTimeLogger.StopLoad(ReadMeasurement);
        return (content, player);
    });

    protected override void OnStarted() => Run(BeginWhenTitleIsSeen());
    protected override void OnQuit() => _trials?.Leave(_loader == null ? 0 : Clock.RealNow - _playedAt);

    /// <summary>All cores may be needed to draw it.</summary>
    private IEnumerator BeginWhenTitleIsSeen()
    {
        yield return null;
        // Whoever wants to watch it needs the time after the tap.
        if (_reading == null && Delay == 0) Read();
        _ = CompileAhead();
    }

    /// <summary>Once; beside everything else.</summary>
    public static Task CompileAhead() => Preparation.CompileAhead();

    /// <summary>The player wants to begin. Taps after the first one change nothing.</summary>
    public void Play()
    {
        if (_loader != null) return;
        QMLogger.LogDebug("Startup.LoadLoaderScene");
        (_loader, _playedAt) = (Loader.Create(), Clock.RealNow);
        _loader.ShowLoadingScreen();
        if (_asksForConsents) _loader.StartConsents();
        Run(StartSequence(_loader));
    }

    private IEnumerator StartSequence(Loader loader)
    {
        // The screen comes first, whatever is still missing.
        yield return null;
        if (Delay > 0) QMLogger.LogWarning($"SplashBackground: Waiting for {Delay} seconds before starting initial loading");
        for (var since = Clock.RealNow; Clock.RealNow < since + Delay;) yield return null;
        if (_reading == null) Read();
        yield return UntilRead();
        // Newer content that does not work is given up by the next attempt, and nobody has to hear of it.
        if (_reading!.Exception?.InnerException is { } first and not FolderInUseException && _trials is { IsRunning: true })
        {
            Log.Exception(first);
            Read();
            yield return UntilRead();
        }
        while (_reading!.Exception?.InnerException is { } fault)
        {
            if (fault is not FolderInUseException) Log.Exception(fault);
            // It says nothing about what the game would have gone by.
            else _trials?.Leave(0);
            var isAsking = true;
            StartNotice.Show(fault is FolderInUseException ? "UI/GameIsOpen" : "UI/StartFailed", () => isAsking = false);
            while (isAsking) yield return null;
            Read();
            yield return UntilRead();
        }
        var (content, player) = _reading.GetAwaiter().GetResult();
        QMLogger.LogDebug("Startup.StartSequence: BundlesForFirstLevelLoaded");
        if (!TryBuild(content, player))
        {
            // Half of the game is there, so only a new start helps. It goes by what worked before.
            StartNotice.Show("UI/StartBroken", QuitUtil.QuitApplication, "UI/QuitGamePopup_QuitButton");
            yield break;
        }
        QMLogger.LogDebug("Startup.StartSequence: BundlesInBuildLoaded");
        loader.ShowHero();
        yield return null;
        KalnViewLogger.AddBreadcrumb(LogTopic.Loading, "yield for Globals.WaitForAppStart()");
        yield return Globals.Get().WaitForAppStart();
        if (player.Settings.IsFeatureToggleEnabled(FeatureToggle.ForceUpdateOnce))
        {
            player.Settings.RemoveFeatureToggle(FeatureToggle.ForceUpdateOnce);
            Loader.LoadForceClientUpdate(ForceUpdateReason.Global, "FeatureToggle ForceUpdateOnce");
        }
        else Loader.LoadMeta();
        QMLogger.LogDebug("Startup.StartSequence: Done");
        Destroy(SceneObject);
    }

    /// <summary>No page with abilities has to wait for one of their signs then, for which all of them stay in memory. It takes seconds, so each frame makes a few.</summary>
    public static void PreloadAllAbilityIcons()
    {
        QMLogger.LogDebug("Startup.PreloadAllAbilityIcons");
        foreach (var type in Enum.GetValues<KalnBattle.TriggeredAbilityType>()) LoadIconIfExists(NamingConventions.Units.TriggeredAbilitySprite(type));
        foreach (var type in Enum.GetValues<KalnBattle.ActiveAbilityType>()) LoadIconIfExists(NamingConventions.Units.ActiveAbilitySprite(type));
        foreach (var damage in Enum.GetValues<KalnBattle.DamageProfileType>()) LoadIconIfExists(NamingConventions.Units.NormalAttackSprite(damage));
    }

    public static void LoadIconIfExists(AssetReference<Sprite> icon)
    {
        if (KalnAssets.IsAssetBundleAvailable(icon)) KalnAssets.LoadAssetAsync<Sprite>(icon, AbilityIcons, static _ => { });
    }

    private bool TryBuild(GameContent content, LocalPlayer player)
    {
        try
        {
            KalnViewLogger.AddBreadcrumb(LogTopic.Loading, "Globals.LoadScreens()");
            KalnApplication.Build(content, player).AsksForConsents = _asksForConsents;
            LoadingTimeLogger.EndLoadAndSendToTracking(ReadMeasurement, LocalPlayer.Tracking);
            KalnViewLogger.AddBreadcrumb(LogTopic.Loading, "Globals.StartRunning()");
            KalnViewLogger.AddBreadcrumb(LogTopic.Loading, "Call Startup.PreloadAllAbilityIcons()?: {0}", MemoryGameConfigToggles.preloadAllAbilityIcons);
            if (MemoryGameConfigToggles.preloadAllAbilityIcons) PreloadAllAbilityIcons();
            return true;
        }
        catch (Exception e) when (e is not OutOfMemoryException)
        {
            Log.Exception(e);
            _trials?.FailRunning();
            return false;
        }
    }

    private IEnumerator UntilRead()
    {
        if (!Pace.IsSpread) Task.WaitAny(_reading!);
        while (!_reading!.IsCompleted) yield return null;
    }
}
