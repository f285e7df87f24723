using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>Lists all objects that are still in memory between two scenes, with a screenshot. Objects whose number grows each time are never released. Caches are full by the fifth time.</summary>
public static class MemoryProfilingUtils
{
    private const int First = 5, Last = 10;

    private static int _loopCount;

    public static string AbsoluteMemorySnapshotStoragePath => Path.Combine(PathHelper.GetCacheDataPath(), "AutoMemorySnapshots");

    /// <param name="onComplete">Called even if no list is written.</param>
    /// <returns>Whether it was the last list.</returns>
    public static bool CreateSnapshot(Action onComplete)
    {
        _loopCount++;
        if (_loopCount is First or Last) Write(Path.Combine(AbsoluteMemorySnapshotStoragePath, $"Snapshot-{_loopCount:00}-{DateTime.Now.Ticks}.snap"));
        onComplete();
        return _loopCount == Last;
    }

    public static void ResetLoopCount() => _loopCount = 0;

    private static void Write(string path)
    {
        var kinds = SceneObject.FindAll<Component>(inactive: true).CountBy(static it => it.GetType().Name).OrderByDescending(static it => it.Value).ThenBy(static it => it.Key, StringComparer.Ordinal);
        try
        {
            QMFileUtil.CreateDirectoryForFile(path);
            File.WriteAllLines(path,
            [
                $"Process {Performance.GetProcessMb()} MB", $"Objects {Performance.GetManagedHeapUsedMb()} MB of {Performance.GetManagedHeapReservedMb()} MB",
                .. kinds.Select(static it => $"{it.Value} {it.Key}"),
            ]);
            File.WriteAllBytes(Path.ChangeExtension(path, "png"), Display.Capture().Encode());
            QMLogger.LogDebug($"What memory holds is in {path}");
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogError($"What memory holds could not be written: {e.Message}");
        }
    }
}
