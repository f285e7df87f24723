using System.Runtime.InteropServices;
using static Draw.XServer;

namespace Draw;

/// <summary>
/// What the system shows of a window that has grown until the game draws there. On Linux it is whatever was on the screen before, mostly black, unless the window has a ground.
/// Other systems do without.
/// </summary>
internal static unsafe partial class WindowGround
{
    private const int Pixels = 2, Bits = 32;

    private static nint _display, _window;

    /// <summary>Inside <see cref="Change"/>: the connection, and the window in it.</summary>
    internal static (nint Display, nint Window) Place => (_display, _window);

    /// <summary>One colour, as 0xRRGGBB, beside what the window shows already.</summary>
    public static void Fill(uint color) => Change(() =>
    {
        XSetWindowBackground(_display, _window, color);
        Keep(isKept: true);
    });

    /// <summary>A picture for all of the window.</summary>
    /// <param name="pixels">Blue, green, red and one byte more for each, from the upper left corner on.</param>
    public static void Fill(byte* pixels, int width, int height) => Change(() =>
    {
        nint root;
        int x, y;
        uint w, h, border, depth;
        if (XGetGeometry(_display, _window, &root, &x, &y, &w, &h, &border, &depth) == 0 || depth is not (24 or 32)) return;
        var picture = XCreatePixmap(_display, _window, (uint)width, (uint)height, depth);
        var brush = XCreateGC(_display, picture, 0, 0);
        var image = XCreateImage(_display, XDefaultVisual(_display, XDefaultScreen(_display)), depth, Pixels, 0, pixels, (uint)width, (uint)height, Bits, 0);
        if (image != 0)
        {
            XPutImage(_display, picture, brush, image, 0, 0, 0, 0, (uint)width, (uint)height);
            XSetWindowBackgroundPixmap(_display, _window, picture);
            Keep(isKept: false);
            XFree((void*)image);
        }
        XFreeGC(_display, brush);
        XFreePixmap(_display, picture);
    });

    /// <summary>What the window shows stays at its upper left corner when it grows, or gives way to the ground.</summary>
    private static void Keep(bool isKept)
    {
        const int gravity = 1 << 4, upperLeft = 1;
        var wishes = new Wishes { Gravity = isKept ? upperLeft : 0 };
        XChangeWindowAttributes(_display, _window, gravity, &wishes);
    }

    /// <summary>Of all attributes of a window only the one that is needed here.</summary>
    [StructLayout(LayoutKind.Explicit, Size = 128)]
    private struct Wishes
    {
        [FieldOffset(32)] public int Gravity;
    }

    /// <summary>The library does not tell which window is its own, but that is the one with the keyboard.</summary>
    /// <returns>False as long as the window cannot be told from others.</returns>
    internal static bool Change(Action change)
    {
        if (!OperatingSystem.IsLinux() || _window == 0 && !Raylib.IsWindowFocused()) return false;
        try
        {
            if (_display == 0 && (_display = XOpenDisplay(0)) == 0) return false;
            // A window that has gone meanwhile must not end the game.
            var before = XSetErrorHandler(&Ignore);
            int how;
            nint focused;
            if (_window == 0 && XGetInputFocus(_display, &focused, &how) != 0 && focused > 1) _window = focused;
            if (_window != 0) change();
            XSync(_display, 0);
            XSetErrorHandler(before);
            return _window != 0;
        }
        catch (DllNotFoundException)
        {
            return false;
        }
    }

    public static void Close()
    {
        if (_display != 0) XCloseDisplay(_display);
        (_display, _window) = (0, 0);
    }

    [LibraryImport(X)] private static partial nint XDefaultVisual(nint display, int screen);
    [LibraryImport(X)] private static partial int XGetInputFocus(nint display, nint* window, int* how);
    [LibraryImport(X)] private static partial int XGetGeometry(nint display, nint window, nint* root, int* x, int* y, uint* width, uint* height, uint* border, uint* depth);
    [LibraryImport(X)] private static partial int XChangeWindowAttributes(nint display, nint window, nuint which, Wishes* wishes);
    [LibraryImport(X)] private static partial int XSetWindowBackground(nint display, nint window, nuint color);
    [LibraryImport(X)] private static partial int XSetWindowBackgroundPixmap(nint display, nint window, nint picture);
    [LibraryImport(X)] private static partial nint XCreatePixmap(nint display, nint window, uint width, uint height, uint depth);
    [LibraryImport(X)] private static partial int XFreePixmap(nint display, nint picture);
    [LibraryImport(X)] private static partial nint XCreateGC(nint display, nint picture, nuint mask, nint values);
    [LibraryImport(X)] private static partial int XFreeGC(nint display, nint brush);
    [LibraryImport(X)] private static partial nint XCreateImage(nint display, nint visual, uint depth, int format, int offset, byte* data, uint width, uint height, int pad, int line);
    [LibraryImport(X)] private static partial int XPutImage(nint display, nint picture, nint brush, nint image, int x, int y, int toX, int toY, uint width, uint height);
}
