using System.Runtime.InteropServices;
using static Draw.XServer;

namespace Draw;

/// <summary>Finds out whether a window can open, because the library would crash where it can't.</summary>
internal static unsafe partial class Probe
{
    private const string Gl = "libGL.so.1";
    // Asks for OpenGL 3.3 with the core profile.
    private static readonly int[] _wanted = [0x2091, 3, 0x2092, 3, 0x9126, 1, 0];

    private static nint _display;

    /// <summary>What keeps a window from opening, as a message for the player; none when it can open. In that case call <see cref="End"/> once the window is open.</summary>
    public static string? Fault()
    {
        if (!OperatingSystem.IsLinux()) return null;
        try
        {
            var display = XOpenDisplay(0);
            if (display == 0) return $"there is no display {Environment.GetEnvironmentVariable("DISPLAY")}".TrimEnd();
            var before = XSetErrorHandler(&Ignore);
            try { return HasContext(display) ? null : "the graphics driver lacks OpenGL 3.3"; }
            finally
            {
                XSync(display, 0);
                XSetErrorHandler(before);
                _display = display;
            }
        }
        catch (DllNotFoundException e) { return e.Message.Contains(Gl) ? $"{Gl} is missing" : $"{X} is missing"; }
    }

    /// <summary>Closes the test connection only now: some display servers restart when their last client leaves, which must not happen just before the window opens.</summary>
    public static void End()
    {
        if (_display != 0) XCloseDisplay(_display);
        _display = 0;
    }

    private static bool HasContext(nint display)
    {
        int count, none = 0;
        if (glXQueryExtension(display, &count, &count) == 0) return false;
        var configs = glXChooseFBConfig(display, XDefaultScreen(display), &none, &count);
        if (configs == null || count == 0) return false;
        var make = (delegate* unmanaged<nint, nint, nint, int, int*, nint>)glXGetProcAddressARB("glXCreateContextAttribsARB");
        if (make == null) return false;
        nint context;
        fixed (int* w = _wanted) context = make(display, configs[0], 0, 1, w);
        XSync(display, 0);
        if (context != 0) glXDestroyContext(display, context);
        XFree(configs);
        return context != 0;
    }

    [LibraryImport(Gl)] private static partial int glXQueryExtension(nint display, int* error, int* events);
    [LibraryImport(Gl)] private static partial nint* glXChooseFBConfig(nint display, int screen, int* attributes, int* count);
    [LibraryImport(Gl, StringMarshalling = StringMarshalling.Utf8)] private static partial nint glXGetProcAddressARB(string name);
    [LibraryImport(Gl)] private static partial void glXDestroyContext(nint display, nint context);
}
