using System.Globalization;
using Engine;

namespace Draw;

/// <summary>A window opens as the player left it; the first one in the shape that suits the screen.</summary>
public static class LastWindow
{
    private const string Size = "window", Filled = "window.full";

    /// <summary>Seconds: while somebody pulls at its edge, it has another size in each frame.</summary>
    private const double Rest = 0.5;

    /// <summary>Of the screen's height, for the first window: the system's own bars need some of it.</summary>
    private const float FirstShare = 0.8f;

    private const float WideAspect = 16 / 9f, UprightAspect = 9 / 16f;

    /// <summary>No screen is larger, and a window that cannot open would keep the game from ever starting again.</summary>
    private const int Most = 8192;

    private static bool _isRestored, _isFirst;
    private static Vector2 _seen;
    private static double _since;

    internal static bool FilledScreen => _isRestored && Preferences.GetInt(Filled) != 0;

    /// <summary>Before it opens.</summary>
    public static void Restore()
    {
        _isRestored = true;
        if (Read(Preferences.Get(Size)) is { } size) Display.Size = size;
        else _isFirst = true;
    }

    internal static Vector2? Read(string? kept) =>
        kept?.Split('x') is [var x, var y] && int.TryParse(x, CultureInfo.InvariantCulture, out var width) && int.TryParse(y, CultureInfo.InvariantCulture, out var height)
        && Math.Max(width, height) <= Most ? new(Math.Max(width, Window.Least), Math.Max(height, Window.Least)) : null;

    /// <summary>The screen may have become smaller. How large it is at all is known only now.</summary>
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
