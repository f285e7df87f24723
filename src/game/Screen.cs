using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Kaln;

/// <summary>Makes sure that a window can open: that the system has the libraries and a display. For pictures it starts a virtual display.</summary>
public sealed partial class Screen : IDisposable
{
    private const int SigTerm = 15, PatienceInMilliseconds = 5000;

    private static readonly string[] _libraries = ["libGL.so.1", "libX11.so.6"];

    private Process? _server;

    /// <summary>Kept in a field, because the handlers only work while something refers to them.</summary>
    private PosixSignalRegistration[] _signals = [];

    /// <summary>Prepares a display. With a size it starts a virtual one that is at least as large.</summary>
    public static Screen Prepare(Size? picture)
    {
        var screen = new Screen();
        if (!OperatingSystem.IsLinux()) return screen;
        if (picture is null && Environment.GetEnvironmentVariable("DISPLAY") is null or "" && Environment.GetEnvironmentVariable("WAYLAND_DISPLAY") is null or "")
            throw new CommandException($"there is no display; './{Folders.Program} --capture /tmp/title.png' writes a picture without one");
        SetUp(picture is null ? "window" : "picture");
        if (picture is { } size) screen.Start(size);
        return screen;
    }

    /// <summary>Lets the script install what is missing: it knows the system's packages.</summary>
    private static void SetUp(string what)
    {
        // The script takes a moment, which is saved when everything is there.
        if (Array.TrueForAll(_libraries, static library => NativeLibrary.TryLoad(library, out _)) && (what == "window" || HasServer())) return;
        using var run = Process.Start(new ProcessStartInfo("bash", [Path.Combine(AppContext.BaseDirectory, "set-up.sh"), what, Folders.Program]) { RedirectStandardOutput = true })!;
        var fault = run.StandardOutput.ReadToEnd().Trim();
        run.WaitForExit();
        if (run.ExitCode != 0) throw new CommandException(fault);
    }

    private static bool HasServer() => Environment.GetEnvironmentVariable("PATH")?.Split(':').Any(static folder => File.Exists(Path.Combine(folder, "Xvfb"))) == true;

    private void Start(Size size)
    {
        // -noreset: the test for a display connects and leaves before the window opens, and the server would restart in between.
        _server = Process.Start(new ProcessStartInfo("Xvfb", ["-displayfd", "1", "-screen", "0", $"{size.Width}x{size.Height}x24", "-nolisten", "tcp", "-noreset"]) { RedirectStandardOutput = true,
            RedirectStandardError = true })!;
        // Ends the virtual display also when the program is ended from outside.
        _signals = [.. ((PosixSignal[])[PosixSignal.SIGTERM, PosixSignal.SIGHUP, PosixSignal.SIGINT]).Select(signal => PosixSignalRegistration.Create(signal, _ => Dispose()))];
        _server.ErrorDataReceived += (_, _) => { };
        _server.BeginErrorReadLine();
        if (_server.StandardOutput.ReadLine() is not { } number) { Dispose(); throw new CommandException("the virtual screen (Xvfb) does not start"); }
        // The window's native code reads the process's own environment, of which .NET only changes a copy.
        SetEnvironment("DISPLAY", ":" + number, 1);
        SetEnvironment("WAYLAND_DISPLAY", "", 1);
    }

    [LibraryImport("libc", EntryPoint = "kill")]
    private static partial int Signal(int process, int signal);

    [LibraryImport("libc", EntryPoint = "setenv", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int SetEnvironment(string name, string value, int overwrite);

    public void Dispose()
    {
        if (Interlocked.Exchange(ref _server, null) is not { } server) return;
        // It takes its socket along only if it may end by itself.
        Signal(server.Id, SigTerm);
        if (!server.WaitForExit(PatienceInMilliseconds)) server.Kill();
        server.Dispose();
        foreach (var signal in _signals) signal.Dispose();
    }
}
