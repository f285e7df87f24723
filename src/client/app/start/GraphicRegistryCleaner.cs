using System.Diagnostics;
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Does nothing, because the engine keeps no graphics of the old scene that would have to be removed.</summary>
public static class GraphicRegistryCleaner
{
    public static void CleanGraphicRegistry()
    {
        if (!MemoryGameConfigToggles.cleanGraphicRegistry) return;
        var begin = Stopwatch.GetTimestamp();
        var count = EventRouter.ForgetDestroyed();
        KalnViewLogger.Log($"[GraphicRegistry] Cleared {count} dead objects from GraphicRegistry in {Stopwatch.GetElapsedTime(begin).TotalMilliseconds:0}ms", LogTopic.UI, LogLevel.Info);
    }
}
