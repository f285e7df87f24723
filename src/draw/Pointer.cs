/*
 * Turns a texture into a native pointer for the window, through Xcursor and X11 on Linux and
 * through user32 and gdi32 on Windows. Set only stores the texture; Show converts it and then
 * forgets it, so later frames cost a null check until Set is called again. Both ways take their
 * pixels from Write, which reads the stored texture. On Windows the window procedure is also
 * replaced by Answer, which needs the handles in the static fields for as long as the window gets
 * messages.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine;
using Texture = Engine.Texture;

namespace Draw;

/// <summary>
/// Replaces the mouse pointer by the game's own picture. The system moves it, so it never waits for a frame. The library only offers the system's pictures; where neither way below works, those stay.
/// </summary>
internal static unsafe partial class Pointer
{
    private const string Cursors = "libXcursor.so.1", User = "user32", Gdi = "gdi32";

    private static Texture? _wanted;
    /// <summary>
    /// The handle that Answer sets, and the window procedure that Answer replaced; zero means not
    /// replaced yet.
    /// </summary>
    private static nint _cursor, _before;

    public static void Set(Texture picture) => _wanted = picture;

    /// <summary>Called in each frame, because the window may have to be in front first.</summary>
    public static void Show()
    {
        if (_wanted == null) return;
        try
        {
            // When Change returns false the texture stays stored, so the next frame tries again.
            if (OperatingSystem.IsLinux() && !WindowGround.Change(ShowOnLinux)) return;
            if (OperatingSystem.IsWindows()) ShowOnWindows();
        }
        catch (Exception e) when (e is DllNotFoundException or EntryPointNotFoundException) { }
        // Also reached after a missing library or function, so that failure is not repeated in
        // each frame.
        _wanted = null;
    }

    private static void ShowOnLinux()
    {
        var image = XcursorImageCreate(_wanted!.Width, _wanted.Height);
        if (image == null) return;
        (image->TipX, image->TipY) = (0, 0);
        Write(new(image->Pixels, _wanted.Width * _wanted.Height), isMultiplied: true);
        var (display, window) = WindowGround.Place;
        var cursor = XcursorImageLoadCursor(display, image);
        XcursorImageDestroy(image);
        if (cursor == 0) return;
        XDefineCursor(display, window, cursor);
        // The server keeps the cursor while the window uses it; only this handle is given up.
        XFreeCursor(display, cursor);
    }

    /// <summary>The library sets its own pointer whenever the mouse moves, unless another handler has answered before.</summary>
    private static void ShowOnWindows()
    {
        const int handler = -4;
        var (width, height) = (_wanted!.Width, _wanted.Height);
        var pixels = new uint[width * height];
        Write(pixels, isMultiplied: false);
        // Each row takes a whole number of 16-bit words.
        var mask = new byte[(width + 15) / 16 * 2 * height];
        fixed (uint* p = pixels)
        fixed (byte* m = mask)
        {
            // IsIcon stays 0, which asks for a pointer, with its tip at the upper left corner. The
            // system copies both bitmaps, so they can be deleted right after.
            var wish = new IconInfo { Color = CreateBitmap(width, height, 1, 32, p), Mask = CreateBitmap(width, height, 1, 1, m) };
            var cursor = CreateIconIndirect(&wish);
            DeleteObject(wish.Color);
            DeleteObject(wish.Mask);
            if (cursor == 0) return;
            _cursor = cursor;
        }
        // Done only once: a second exchange would return Answer itself as the earlier procedure,
        // and it would call itself without end.
        if (_before == 0) _before = SetWindowLongPtrW((nint)Raylib.GetWindowHandle(), handler, (nint)(delegate* unmanaged[Stdcall]<nint, uint, nint, nint, nint>)&Answer);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvStdcall)])]
    private static nint Answer(nint window, uint message, nint first, nint second)
    {
        const uint setCursor = 0x20;
        const int inside = 1;
        // The low word of the last argument tells which part of the window the mouse is over.
        // Borders and all other messages go to the earlier procedure.
        if (message != setCursor || (second & 0xFFFF) != inside) return CallWindowProcW(_before, window, message, first, second);
        SetCursor(_cursor);
        return 1;
    }

    /// <summary>Writes the picture from the upper left corner on, as 0xAARRGGBB.</summary>
    private static void Write(Span<uint> pixels, bool isMultiplied)
    {
        var (colors, width, height) = (_wanted!.Read(), _wanted.Width, _wanted.Height);
        for (var y = 0; y < height; y++)
            for (var x = 0; x < width; x++)
            {
                // Textures have their lowest row first: with a height of 32, y = 0 reads row 31.
                var color = colors[(height - 1 - y) * width + x];
                // Xcursor expects colours multiplied by alpha, Windows plain ones: full red at
                // alpha 0.5 gives 128 or 255.
                var light = isMultiplied ? color.A : 1;
                pixels[y * width + x] = Part(color.A) << 24 | Part(color.R * light) << 16 | Part(color.G * light) << 8 | Part(color.B * light);
            }

        // Clamping keeps a share above 1 from spilling into the neighbouring channel's bits.
        static uint Part(float share) => (uint)(Math.Clamp(share, 0, 1) * 255 + 0.5f);
    }

    /// <summary>
    /// Field order and sizes must match the library's own struct, because it allocates the image
    /// and Pixels is read from it.
    /// </summary>
    [StructLayout(LayoutKind.Sequential)]
    private struct CursorImage
    {
        public uint Version, Size, Width, Height, TipX, TipY, Delay;
        public uint* Pixels;
    }

    [StructLayout(LayoutKind.Sequential)]
    private struct IconInfo
    {
        public int IsIcon, TipX, TipY;
        public nint Mask, Color;
    }

    [LibraryImport(Cursors)] private static partial CursorImage* XcursorImageCreate(int width, int height);
    [LibraryImport(Cursors)] private static partial void XcursorImageDestroy(CursorImage* image);
    [LibraryImport(Cursors)] private static partial nint XcursorImageLoadCursor(nint display, CursorImage* image);
    [LibraryImport(XServer.X)] private static partial int XDefineCursor(nint display, nint window, nint cursor);
    [LibraryImport(XServer.X)] private static partial int XFreeCursor(nint display, nint cursor);
    [LibraryImport(User)] private static partial nint CreateIconIndirect(IconInfo* icon);
    [LibraryImport(User)] private static partial nint SetCursor(nint cursor);
    [LibraryImport(User)] private static partial nint SetWindowLongPtrW(nint window, int which, nint value);
    [LibraryImport(User)] private static partial nint CallWindowProcW(nint handler, nint window, uint message, nint first, nint second);
    [LibraryImport(Gdi)] private static partial nint CreateBitmap(int width, int height, uint planes, uint bits, void* pixels);
    [LibraryImport(Gdi)] private static partial int DeleteObject(nint thing);
}
