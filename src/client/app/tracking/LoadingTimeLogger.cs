using System.Collections.Concurrent;
using System.Diagnostics;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static class Constants
{
    /// <summary>Names by which whoever reads statistics finds how long something took.</summary>
    public static class LoadingTimeTracker
    {
        /// <param name="isPostDownload">The first load with new content is told apart.</param>
        public static string ForScene(KalnScene scene, bool isPostDownload) => $"Loader.Scene.{(isPostDownload ? "PostDownload." : "")}{scene}";
    }
}

/// <summary>Times the steps of loading. Belongs to the main thread.</summary>
public static class LoadingTimeLogger
{
    private static readonly ConcurrentDictionary<string, Stopwatch> _loads = new();

    /// <summary>A timer that already runs under the message keeps its start.</summary>
    public static void BeginLoad(string message) => _loads.TryAdd(message, Stopwatch.StartNew());

    public static void CancelLoad(string message) => _loads.TryRemove(message, out _);

    /// <summary>The time counts no further, but whoever collects it is not there yet.</summary>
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
