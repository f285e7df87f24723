using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Draw;

/// <summary>What the classes that talk to X directly share. Each has its own connection, beside the library's.</summary>
internal static unsafe partial class XServer
{
    internal const string X = "libX11.so.6";

    /// <summary>An error handler for <see cref="XSetErrorHandler"/> that does nothing: the usual one ends the program.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    internal static int Ignore(nint _, nint _1) => 0;

    [LibraryImport(X)] internal static partial nint XOpenDisplay(nint name);
    [LibraryImport(X)] internal static partial int XCloseDisplay(nint display);
    [LibraryImport(X)] internal static partial int XDefaultScreen(nint display);
    [LibraryImport(X)] internal static partial nint XDefaultRootWindow(nint display);
    [LibraryImport(X)] internal static partial int XPending(nint display);
    [LibraryImport(X)] internal static partial int XSync(nint display, int discard);
    [LibraryImport(X)] internal static partial int XFree(void* data);
    [LibraryImport(X)] internal static partial delegate* unmanaged[Cdecl]<nint, nint, int> XSetErrorHandler(delegate* unmanaged[Cdecl]<nint, nint, int> handler);
}
