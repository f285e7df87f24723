using System.Globalization;
using Engine;

namespace Draw;

/// <summary>A window opens as the player left it; the first one in the shape that suits the screen.</summary>
public static class LastWindow
{
    private const string Size = "window", Filled = "window.full";

    /// <summary>Seconds without a change before the size is kept: while somebody pulls at the window's edge, the size changes in each frame.</summary>
    private const double Rest = 0.5;

    /// <summary>The first window's height as a share of the screen's: the system's own bars need some room.</summary>
    private const float FirstShare = 0.8f;

    private const float WideAspect = 16 / 9f, UprightAspect = 9 / 16f;

    /// <summary>The largest size that is believed, in pixels. A window that cannot open would keep the game from ever starting again.</summary>
    private const int Most = 8192;

    private static bool _isRestored, _isFirst;
    private static Vector2 _seen;
    private static double _since;

    internal static bool FilledScreen => _isRestored && Preferences.GetInt(Filled) != 0;

    /// <summary>Gives the window the size that the player left it in. Called before it opens.</summary>
    public static void Restore()
    {
        _isRestored = true;
        if (Read(Preferences.Get(Size)) is { } size) Display.Size = size;
        else _isFirst = true;
    }

    internal static Vector2? Read(string? kept) =>
        kept?.Split('x') is [var x, var y] && int.TryParse(x, CultureInfo.InvariantCulture, out var width) && int.TryParse(y, CultureInfo.InvariantCulture, out var height)
        && Math.Max(width, height) <= Most ? new(Math.Max(width, Window.Least), Math.Max(height, Window.Least)) : null;

    /// <summary>Makes the window fit the screen, which may have become smaller since the last time. The screen's size is known only once the window is open.</summary>
    internal static void FitScreen(World world)
    {
        var monitor = Raylib.GetCurrentMonitor();
        Vector2 screen = new(Raylib.GetMonitorWidth(monitor), Raylib.GetMonitorHeight(monitor));
        if (!_isRestored || screen.X < Window.Least || screen.Y < Window.Least) return;
        var size = Vector2.Min(screen, _isFirst ? ChooseFirst(screen) : world.ScreenSize);
        if (size == world.ScreenSize) return;
        world.ScreenSize = size;
        Raylib.SetWindowSize((int)size.X, (int)size.Y);
        if (!_isFirst) return;
        var corner = Raylib.GetMonitorPosition(monitor);
        Raylib.SetWindowPosition((int)(corner.X + (screen.X - size.X) / 2), (int)(corner.Y + (screen.Y - size.Y) / 2));
    }

    /// <summary>Wide on a wide screen, upright on one that stands on end.</summary>
    internal static Vector2 ChooseFirst(Vector2 screen)
    {
        var aspect = screen.X >= screen.Y ? WideAspect : UprightAspect;
        var height = MathF.Min(screen.Y, screen.X / aspect) * FirstShare;
        return new(MathF.Round(height * aspect), MathF.Round(height));
    }

    /// <summary>Called in each frame. The size is saved soon after it changes, because a program can end without notice.</summary>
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
