using System.Collections.Concurrent;
using System.Diagnostics;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static class Constants
{
    /// <summary>The names under which loading times appear in the statistics.</summary>
    public static class LoadingTimeTracker
    {
        /// <param name="isPostDownload">Whether this is the first loading with new content, which has its own name.</param>
        public static string ForScene(KalnScene scene, bool isPostDownload) => $"Loader.Scene.{(isPostDownload ? "PostDownload." : "")}{scene}";
    }
}

/// <summary>Measures the steps of loading. It has to be used on the main thread.</summary>
public static class LoadingTimeLogger
{
    private static readonly ConcurrentDictionary<string, Stopwatch> _loads = new();

    /// <summary>Starts a timer. One that is already running under this name continues.</summary>
    public static void BeginLoad(string message) => _loads.TryAdd(message, Stopwatch.StartNew());

    public static void CancelLoad(string message) => _loads.TryRemove(message, out _);

    /// <summary>Stops a timer. Its time is kept until there is a service to report it.</summary>
    public static void StopLoad(string message)
    {
        if (_loads.TryGetValue(message, out var watch)) watch.Stop();
    }

    public static void EndLoad(string message) => EndLoadAndSendToTracking(message, null);

    public static void EndLoadAndSendToTracking(string message, ITracking? tracking)
    {
        if (!_loads.TryRemove(message, out var watch)) return;
        var elapsed = watch.ElapsedMilliseconds;
        QMLogger.LogDebug($"[LoadingTimeTracker] Loading of \"{message}\" finished in {elapsed} ms.", CommonLogCategory.Performance);
        tracking?.LoadingTime(message, new Time<Milliseconds>(elapsed));
    }
}
