using System.Runtime.InteropServices;
using static Draw.XServer;

namespace Draw;

/// <summary>
/// What the system shows in the new part of a window that has just grown, until the game draws there. On Linux that is whatever was on the screen before, mostly black, unless the window has a background. Other systems do without it.
/// </summary>
internal static unsafe partial class WindowGround
{
    private const int Pixels = 2, Bits = 32;

    private static nint _display, _window;

    /// <summary>The connection and its window, for use inside <see cref="Change"/>.</summary>
    internal static (nint Display, nint Window) Place => (_display, _window);

    /// <summary>Gives the window a background of one colour, as 0xRRGGBB. What it shows already stays.</summary>
    public static void Fill(uint color) => Change(() =>
    {
        XSetWindowBackground(_display, _window, color);
        Keep(isKept: true);
    });

    /// <summary>Gives the whole window a picture as its background.</summary>
    /// <param name="pixels">Blue, green, red and an unused byte for each pixel, from the upper left corner on.</param>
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

    /// <summary>Whether a growing window keeps its picture in the upper left corner, or shows its background everywhere.</summary>
    private static void Keep(bool isKept)
    {
        const int gravity = 1 << 4, upperLeft = 1;
        var wishes = new Wishes { Gravity = isKept ? upperLeft : 0 };
        XChangeWindowAttributes(_display, _window, gravity, &wishes);
    }

    /// <summary>The attributes of a window, of which only this one is used.</summary>
    [StructLayout(LayoutKind.Explicit, Size = 128)]
    private struct Wishes
    {
        [FieldOffset(32)] public int Gravity;
    }

    /// <summary>Runs a change on the game's window. The library does not tell which one that is, but it is the one with the keyboard.</summary>
    /// <returns>False as long as the window cannot be told from others.</returns>
    internal static bool Change(Action change)
    {
        if (!OperatingSystem.IsLinux() || _window == 0 && !Raylib.IsWindowFocused()) return false;
        try
        {
            if (_display == 0 && (_display = XOpenDisplay(0)) == 0) return false;
            // By default an error, such as a window that has just closed, would end the game.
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
