using Engine;

namespace Draw;

/// <summary>Tells the game when the device runs short of memory, once each time.</summary>
internal static class MemoryWatch
{
    private const double Seconds = 5;

    private static double _next;
    private static bool _isShort;

    public static void Look(World world, double now)
    {
        if (now < _next) return;
        _next = now + Seconds;
        var memory = GC.GetGCMemoryInfo();
        var wasShort = _isShort;
        _isShort = memory.MemoryLoadBytes >= memory.HighMemoryLoadThresholdBytes;
        if (_isShort && !wasShort) world.RaiseLowMemory();
    }
}
