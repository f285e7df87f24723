using Engine;

namespace Draw;

/// <summary>Tells the game when the device runs short of memory, once each time.</summary>
static class MemoryWatch
{
    const double Seconds = 5;

    static double _next;
    static bool _isShort;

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
