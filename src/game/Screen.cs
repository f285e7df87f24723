using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Kaln;

/// <summary>Makes sure that a window can open: the system's libraries, and a display or a virtual one for pictures.</summary>
public sealed partial class Screen : IDisposable
{
    private static readonly string[] _libraries = ["libGL.so.1", "libX11.so.6", "libXrandr.so.2", "libXinerama.so.1", "libXcursor.so.1", "libXi.so.6"];

    private static string Script => Path.Combine(Folders.Root, "play");

    private Process? _server;

    /// <summary>They hold as long as somebody knows them.</summary>
    private PosixSignalRegistration[] _signals = [];

    /// <summary>With a size, opens a virtual screen that is at least as large.</summary>
    public static Screen Prepare(Size? picture)
    {
        var screen = new Screen();
        if (!OperatingSystem.IsLinux()) return screen;
        SetUp(picture is null ? "window" : "picture");
        if (picture is { } size) screen.Start(size);
        else if (Environment.GetEnvironmentVariable("DISPLAY") is null or "" && Environment.GetEnvironmentVariable("WAYLAND_DISPLAY") is null or "")
            throw new CommandException($"there is no display; './{(File.Exists(Script) ? "play" : Path.GetFileName(Environment.ProcessPath))} --capture title.png' writes a picture without one");
        return screen;
    }

    /// <summary>The script knows the system's packages, and installs them where it may.</summary>
    private static void SetUp(string what)
    {
        // Asking them takes a moment, which a window that opens each day need not wait for.
        if (Array.TrueForAll(_libraries, static library => NativeLibrary.TryLoad(library, out _)) && (what == "window" || HasServer())) return;
        if (!File.Exists(Script))
        {
            // The game on its own, away from its sources. What else a window lacks is told when it opens.
            if (what == "picture" && !HasServer()) throw new CommandException("a picture needs the virtual screen Xvfb; on Debian and Ubuntu it is in the package xvfb");
            return;
        }
        using var run = Process.Start(Script, ["--set-up", what]);
        run.WaitForExit();
        if (run.ExitCode != 0) throw new CommandException("the window needs these libraries");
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
