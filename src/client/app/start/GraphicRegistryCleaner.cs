using System.Diagnostics;
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Between two scenes nothing is drawn that would make the engine forget the graphics of the old one.</summary>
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
