using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Kaln;

/// <summary>Makes sure that a window can open: the system's libraries, and a display or a virtual one for pictures.</summary>
public sealed partial class Screen : IDisposable
{
    private static readonly string[] _libraries = ["libGL.so.1", "libX11.so.6"];

    private Process? _server;

    /// <summary>They hold as long as somebody knows them.</summary>
    private PosixSignalRegistration[] _signals = [];

    /// <summary>With a size, opens a virtual screen that is at least as large.</summary>
    public static Screen Prepare(Size? picture)
    {
        var screen = new Screen();
        if (!OperatingSystem.IsLinux()) return screen;
        if (picture is null && Environment.GetEnvironmentVariable("DISPLAY") is null or "" && Environment.GetEnvironmentVariable("WAYLAND_DISPLAY") is null or "")
            throw new CommandException($"there is no display; './{Folders.Program} --capture title.png' writes a picture without one");
        SetUp(picture is null ? "window" : "picture");
        if (picture is { } size) screen.Start(size);
        return screen;
    }

    /// <summary>A script beside the program knows the system's packages, and installs them where it may.</summary>
    private static void SetUp(string what)
    {
        // Asking them takes a moment, which a window that opens each day need not wait for.
        if (Array.TrueForAll(_libraries, static library => NativeLibrary.TryLoad(library, out _)) && (what == "window" || HasServer())) return;
        using var run = Process.Start(new ProcessStartInfo("bash", [Path.Combine(AppContext.BaseDirectory, "set-up.sh"), what]) { RedirectStandardOutput = true })!;
        var fault = run.StandardOutput.ReadToEnd().Trim();
        run.WaitForExit();
        if (run.ExitCode != 0) throw new CommandException(fault);
    }

    private static bool HasServer() => Environment.GetEnvironmentVariable("PATH")?.Split(':').Any(static folder => File.Exists(Path.Combine(folder, "Xvfb"))) == true;

    private void Start(Size size)
    {
        // The look whether a window can open comes first and goes; a server that then starts anew would miss the window itself.
        _server = Process.Start(new ProcessStartInfo("Xvfb", ["-displayfd", "1", "-screen", "0", $"{size.Width}x{size.Height}x24", "-nolisten", "tcp", "-noreset"]) { RedirectStandardOutput = true,
            RedirectStandardError = true })!;
        // Whoever ends the program from outside would leave the screen behind.
        _signals = [.. ((PosixSignal[])[PosixSignal.SIGTERM, PosixSignal.SIGHUP, PosixSignal.SIGINT]).Select(signal => PosixSignalRegistration.Create(signal, _ => Dispose()))];
        _server.ErrorDataReceived += (_, _) => { };
        _server.BeginErrorReadLine();
        if (_server.StandardOutput.ReadLine() is not { } number) { Dispose(); throw new CommandException("the virtual screen (Xvfb) does not start"); }
        // The window's native code reads the process's own environment, which .NET only copies.
        SetEnvironment("DISPLAY", ":" + number, 1);
        SetEnvironment("WAYLAND_DISPLAY", "", 1);
    }

    [LibraryImport("libc", EntryPoint = "setenv", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int SetEnvironment(string name, string value, int overwrite);

    public void Dispose()
    {
        if (Interlocked.Exchange(ref _server, null) is not { } server) return;
        server.Kill();
        server.WaitForExit();
        server.Dispose();
        foreach (var signal in _signals) signal.Dispose();
    }
}
