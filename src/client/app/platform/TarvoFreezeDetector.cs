using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public sealed partial class ViewCommandExecutor
{
    private const int FreezeSeconds = 10;

    public void UseMainThreadFreezeDetectorInBattleIfNecessary(bool enable) => WatchFreezes(menus.Player.FeatureUnlocker.HasTarvoFreezeDetectorInBattleEnabled(), enable);
    public void UseMainThreadFreezeDetectorInMetaIfNecessary(bool enable) => WatchFreezes(menus.Player.FeatureUnlocker.HasTarvoFreezeDetectorInMetaEnabled(), enable);

    private void WatchFreezes(bool isWanted, bool enable)
    {
        if (!isWanted) return;
        if (enable) TarvoFreezeDetector.GetSingleton().InitAndEnable(TimeSpan.FromSeconds(FreezeSeconds), menus.Player.FeatureUnlocker.GetTarvoFreezeDetectedBehaviour());
        else TarvoFreezeDetector.GetSingleton().Disable();
    }
}

public interface ITarvoFreezeDetector
{
    /// <param name="timeout">The time for which the game may stand still.</param>
    void InitAndEnable(TimeSpan timeout, TarvoFreezeDetectedBehavior behavior);
    void Disable();
}

/// <summary>Reports when the game stands still for too long. It is reported once, because later cases have the same reason.</summary>
public sealed class TarvoFreezeDetector : Behaviour, ITarvoFreezeDetector
{
    private const string Title = "TarvoMainThreadTimeout";
    private static TarvoFreezeDetector? _singleton;

    // Read by the watching thread
    private long _lastFrame;
    private volatile bool _isPaused;
    private int _reports;
    private volatile bool _mustTell;
    private Timer? _watch;

    /// <summary>Starts watching across all scenes at the first call.</summary>
    public static TarvoFreezeDetector GetSingleton() =>
        _singleton != null ? _singleton : _singleton = new SceneObject(nameof(TarvoFreezeDetector)) { KeepAcrossScenes = true }.Add<TarvoFreezeDetector>();

    public void InitAndEnable(TimeSpan timeout, TarvoFreezeDetectedBehavior behavior)
    {
        Disable();
        KalnViewLogger.Log("Enabling the tarvo freeze detector", LogTopic.EngineFreezeDetector, LogLevel.Info, StackDict.New("_timeout", timeout, "_updateInterval", timeout / 4));
        Ping();
        _watch = new(_ => Check(timeout, behavior), null, timeout / 4, timeout / 4);
    }

    public void Disable()
    {
        if (_watch == null) return;
        KalnViewLogger.Log("Disabling the tarvo freeze detector", LogTopic.EngineFreezeDetector, LogLevel.Info);
        _watch.Dispose();
        _watch = null;
    }

    /// <summary>Reports that the game is running.</summary>
    private void Ping() => Volatile.Write(ref _lastFrame, Environment.TickCount64);

    protected override void OnFrame()
    {
        Ping();
        if (!_mustTell) return;
        _mustTell = false;
        LocalPlayer.Tracking.OnCrash(Title);
        Globals.Get()?.gameServices?.logAutoUploadManager?.UploadClientLogs(Title);
    }

    protected override void OnDestroyed() => Disable();
    protected override void OnFocused(bool focused) => OnPaused(!focused);

    protected override void OnPaused(bool paused)
    {
        Ping();
        _isPaused = paused;
    }

    private void Check(TimeSpan timeout, TarvoFreezeDetectedBehavior behavior)
    {
        var (last, now) = (Volatile.Read(ref _lastFrame), Environment.TickCount64);
        // The time is updated, so that the next report comes only after the same time.
        if (_isPaused || now - last <= timeout.TotalMilliseconds || Interlocked.CompareExchange(ref _lastFrame, now, last) != last) return;
        if (Interlocked.Increment(ref _reports) > 1)
        {
            Log.Write(LogKind.Error, "[TarvoFreezeDetector] Freeze detected again, will do nothing");
            return;
        }
        var report = $"[TarvoFreezeDetector] Freeze detected, will use behavior: {behavior}";
        // The log gets the report only when the game continues, so it is also written to the console.
        Console.Error.WriteLine(report);
        Log.Write(LogKind.Error, report);
        RunMarker.Note(report);
        if (behavior == TarvoFreezeDetectedBehavior.ReportException)
        {
            OutsideServices.Current.AnalyticsQueue?.LogException(new KalnCrashReportError(Title, nameof(TarvoFreezeDetector), null, null));
            _mustTell = true;
        }
        // The crash report of the system then shows the state of the frozen thread.
        if (behavior == TarvoFreezeDetectedBehavior.NativeCrash) Environment.FailFast(report);
    }
}
