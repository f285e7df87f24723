using System.Globalization;
using Engine;

namespace Draw;

/// <summary>A window opens as the player left it.</summary>
public static class LastWindow
{
    const string Size = "window", Filled = "window.full";

    /// <summary>Seconds: while somebody pulls at its edge, it has another size in each frame.</summary>
    const double Rest = 0.5;

    static bool _isRestored;
    static Vector2 _seen;
    static double _since;

    internal static bool FilledScreen => _isRestored && Preferences.GetInt(Filled) != 0;

    /// <summary>Before it opens.</summary>
    public static void Restore()
    {
        _isRestored = true;
        if (Preferences.Get(Size)?.Split('x') is [var x, var y] && int.TryParse(x, CultureInfo.InvariantCulture, out var width) && int.TryParse(y, CultureInfo.InvariantCulture, out var height))
            Display.Size = new(Math.Max(width, Window.Least), Math.Max(height, Window.Least));
    }

    /// <summary>The screen may have become smaller.</summary>
    internal static void FitScreen(World world)
    {
        var monitor = Raylib.GetCurrentMonitor();
        Vector2 screen = new(Raylib.GetMonitorWidth(monitor), Raylib.GetMonitorHeight(monitor));
        if (!_isRestored || screen.X < Window.Least || screen.Y < Window.Least || Vector2.Min(screen, world.ScreenSize) == world.ScreenSize) return;
        world.ScreenSize = Vector2.Min(screen, world.ScreenSize);
        Raylib.SetWindowSize((int)world.ScreenSize.X, (int)world.ScreenSize.Y);
    }

    /// <summary>In each frame; written soon, as a program can end in many ways.</summary>
    internal static void Keep(World world, double now)
    {
        if (world.ScreenSize != _seen) (_seen, _since) = (world.ScreenSize, now);
        if (_since < 0 || now < _since + Rest || Raylib.IsWindowMinimized()) return;
        _since = -1;
        var isFull = Raylib.IsWindowState(ConfigFlags.BorderlessWindowMode);
        Preferences.Set(Filled, isFull ? "1" : null);
        if (!isFull) Preferences.Set(Size, string.Create(CultureInfo.InvariantCulture, $"{(int)_seen.X}x{(int)_seen.Y}"));
        Preferences.Save();
    }
}
