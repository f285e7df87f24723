using Engine;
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
    /// <param name="timeout">So long the game may stand still.</param>
    void InitAndEnable(TimeSpan timeout, TarvoFreezeDetectedBehavior behavior);
    void Disable();
}

/// <summary>Tells the log when the game stands still for too long. Once is enough: whatever follows has the same reason.</summary>
public sealed class TarvoFreezeDetector : Behaviour, ITarvoFreezeDetector
{
    private const string Title = "TarvoMainThreadTimeout";
    private static TarvoFreezeDetector? _singleton;

    // Read by the thread that watches
    private long _lastFrame;
    private volatile bool _isPaused;
    private int _reports;
    private volatile bool _mustTell;
    private Timer? _watch;

    /// <summary>Watches across all scenes, from the first time on that somebody asks.</summary>
    public static TarvoFreezeDetector GetSingleton() =>
        _singleton != null ? _singleton : _singleton = new SceneObject("Freeze detector") { KeepAcrossScenes = true }.Add<TarvoFreezeDetector>();

    public void InitAndEnable(TimeSpan timeout, TarvoFreezeDetectedBehavior behavior)
    {
        Disable();
        OnFrame();
        _watch = new(_ => Check(timeout, behavior), null, timeout / 4, timeout / 4);
    }

    public void Disable()
    {
        _watch?.Dispose();
        _watch = null;
    }

    protected override void OnFrame()
    {
        Volatile.Write(ref _lastFrame, Environment.TickCount64);
        if (!_mustTell) return;
        _mustTell = false;
        LocalPlayer.Tracking.OnCrash(Title);
        (Globals.Get()?.gameServices?.logUploadManager as LogUploadManager)?.UploadAutomatically(Title);
    }

    protected override void OnDestroyed() => Disable();
    protected override void OnFocused(bool focused) => OnPaused(!focused);

    protected override void OnPaused(bool paused)
    {
        OnFrame();
        _isPaused = paused;
    }

    private void Check(TimeSpan timeout, TarvoFreezeDetectedBehavior behavior)
    {
        if (_isPaused || Environment.TickCount64 - Volatile.Read(ref _lastFrame) <= timeout.TotalMilliseconds || Interlocked.Increment(ref _reports) > 1) return;
        var report = $"The game has been standing still for more than {timeout.TotalSeconds:0} seconds";
        // The log hears of it when the game goes on, which it may never do.
        Console.Error.WriteLine(report);
        Log.Write(LogKind.Error, report);
        RunMarker.Note(report);
        if (behavior == TarvoFreezeDetectedBehavior.ReportException)
        {
            OutsideServices.Current.AnalyticsQueue?.LogException(new KalnCore.KalnCrashReportError(Title, nameof(TarvoFreezeDetector), null, null));
            _mustTell = true;
        }
        // The system then keeps what the frozen thread was doing.
        if (behavior == TarvoFreezeDetectedBehavior.NativeCrash) Environment.FailFast(report);
    }
}
