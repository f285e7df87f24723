using System.Collections;
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Leads from the title into the game. While the player looks at the title, everything that needs no window is loaded, so that little is left after the tap.</summary>
public sealed class Startup : Behaviour
{
    internal const int LongDelay = 7;
    private const string DelayKey = "brem.startup.initialLoadingDelay", AbilityIcons = "ALL_ABILITY_ICONS", ReadMeasurement = "Globals.InitStatic";

    /// <summary>The seconds before loading begins.</summary>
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

    /// <param name="read">Loads the content and the player in the background. Before that it passes on the object that tests newer content.</param>
    /// <param name="asksForConsents">Whether a player can answer questions.</param>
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
        // Most of the progress is calculated on first use, so this is done here.
        _ = player.Progression;
        LoadingTimeLogger.StopLoad(ReadMeasurement);
        return (content, player);
    });

    protected override void OnStarted() => Run(BeginWhenTitleIsSeen());
    protected override void OnQuit() => _trials?.Leave(_loader == null ? 0 : Clock.RealNow - _playedAt);

    /// <summary>Starts loading after the title was drawn, which may need all cores.</summary>
    private IEnumerator BeginWhenTitleIsSeen()
    {
        yield return null;
        // A developer may want to watch the loading after the tap.
        if (_reading == null && Delay == 0) Read();
        _ = CompileAhead();
    }

    /// <summary>Compiles code in the background, once.</summary>
    public static Task CompileAhead() => Preparation.CompileAhead();

    /// <summary>Starts the game. Only the first tap has an effect.</summary>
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
        // The loading screen appears first, whatever is still missing.
        yield return null;
        if (Delay > 0) QMLogger.LogWarning($"SplashBackground: Waiting for {Delay} seconds before starting initial loading");
        for (var since = Clock.RealNow; Clock.RealNow < since + Delay;) yield return null;
        if (_reading == null) Read();
        yield return UntilRead();
        // If newer content fails, the next attempt uses the old one, and the player isn't told.
        if (_reading!.Exception?.InnerException is { } first and not FolderInUseException && _trials is { IsRunning: true })
        {
            Log.Exception(first);
            Read();
            yield return UntilRead();
        }
        while (_reading!.Exception?.InnerException is { } fault)
        {
            if (fault is not FolderInUseException) Log.Exception(fault);
            // This error says nothing about the content.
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
            // Half of the game exists already, so only a restart helps. It uses the last good content.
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

    /// <summary>Creates all icons of abilities, so that no page has to wait for them. They stay in memory. It takes some seconds, so only a few are made in each frame.</summary>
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
