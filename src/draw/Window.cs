using System.Runtime.InteropServices;
using Engine;
using Texture = Engine.Texture;

namespace Draw;

/// <summary>The window could not be opened; the message is for the player.</summary>
public sealed class WindowException(string message) : Exception(message);

public static class Window
{
    /// <summary>The longest frame, in seconds. After a longer pause the game goes on from where it was, instead of catching up.</summary>
    private const float LongestFrame = 0.35f;

    internal const int Least = 270;

    /// <summary>The colour that new parts of the window show at first when the window is made larger. It is as dark as the menus.</summary>
    private const uint Ground = 0x141C33;

    /// <summary>The window's size before it filled the screen.</summary>
    private static Vector2 _before;

    /// <summary>False while a test or command wants no picture: frames then pass faster.</summary>
    public static bool IsDrawn { get; set; } = true;

    /// <summary>
    /// Shows a world until it quits or the window is closed, and returns its exit code.
    /// Above 0, each frame takes <paramref name="fixedSeconds"/> and nothing is shown: for captures.
    /// </summary>
    public static int Run(World world, string title, float fixedSeconds = 0)
    {
        using var window = Raylib.IsWindowReady() ? null : Open(world, title, fixedSeconds > 0);
        try
        {
            CardMemory.OpenWindow();
            Raylib.SetExitKey(KeyboardKey.Null);
            Raylib.SetWindowMinSize(Least, Least);
            var painter = new Painter(world);
            Host.Current = new WindowHost(painter);
            world.Paint = () =>
            {
                if (IsDrawn) painter.Paint();
            };
            PerWorld<Engine.Camera.Hand>.Current.Render = painter.Draw;
            world.BeforeRender += new EntryBar().Update;
            if (fixedSeconds > 0) while (!world.HasQuit) world.Step(fixedSeconds);
            else Play(world, painter);
            return world.ExitCode;
        }
        finally
        {
            if (fixedSeconds <= 0) SoundOutput.Close();
            world.Paint = null;
            PerWorld<Engine.Camera.Hand>.Current.Render = null;
            Host.Current = new();
        }
    }

    /// <summary>Announces that a window will open, so that meshes made from now on are prepared for drawing before it is open.</summary>
    public static void Announce() => Engine.Mesh.IsSeen = true;

    /// <summary>Opens the window before <see cref="Run"/>, so that other threads can prepare the game meanwhile.</summary>
    /// <returns>An object that closes the window when it is disposed.</returns>
    public static IDisposable Open(World world, string title, bool hidden = false)
    {
        Announce();
        if (Probe.Fault() is { } fault) throw new WindowException($"the window cannot open: {fault}");
        WindowHost.KeepHeapSmall();
        Raylib.SetTraceLogLevel(TraceLogLevel.None);
        Raylib.SetConfigFlags(hidden ? ConfigFlags.HiddenWindow : ConfigFlags.ResizableWindow | ConfigFlags.VSyncHint);
        Raylib.InitWindow((int)world.ScreenSize.X, (int)world.ScreenSize.Y, title);
        Probe.End();
        if (!Raylib.IsWindowReady()) throw new WindowException("the window cannot open");
        // The library keeps the flags of earlier windows, so the unwanted one is cleared.
        if (!hidden)
        {
            Raylib.ClearWindowState(ConfigFlags.HiddenWindow);
            LastWindow.FitScreen(world);
        }
        return new Opened();
    }

    private sealed class Opened : IDisposable
    {
        public void Dispose()
        {
            using (Clipboard.LimitClosing()) if (Raylib.IsWindowReady()) Raylib.CloseWindow();
            Engine.Mesh.IsSeen = false;
        }
    }

    private static void Play(World world, Painter painter)
    {
        Clock.Device = TimeProvider.System;
        SoundOutput.Open(world);
        var (input, last, focused, shown, hasGround) = (new Input(), Raylib.GetTime(), true, true, false);
        // Filling the screen waits for the third frame: a window that has not drawn yet would keep its smaller picture.
        var fills = LastWindow.FilledScreen ? 3 : 0;
        try
        {
            while (!world.HasQuit)
            {
                FrameEnd.Rate = RenderSettings.TargetRate;
                if (Raylib.WindowShouldClose()) world.Close();
                if (Raylib.IsWindowResized())
                {
                    world.ScreenSize = new(Raylib.GetScreenWidth(), Raylib.GetScreenHeight());
                    painter.ShowLast(Raylib.GetScreenWidth(), Raylib.GetScreenHeight());
                    hasGround = false;
                    last = Settle(world, last);
                }
                if (!hasGround && Raylib.IsWindowFocused())
                {
                    WindowGround.Fill(Ground);
                    hasGround = true;
                }
                Pointer.Show();
                if (Raylib.IsWindowFocused() != focused) world.Tell(Notice.Focused, focused = !focused);
                if (Raylib.IsWindowMinimized() == shown) world.Tell(Notice.Paused, !(shown = !shown));
                input.Read(world.ScreenSize.Y);
                var now = Raylib.GetTime();
                LastWindow.Keep(world, now);
                world.Step((float)Math.Min(now - last, LongestFrame), now - last);
                last = now;
                MemoryWatch.Look(world, now);
                if (fills > 0 && --fills == 0 || Devices.KeyPressed(Key.F11) || Devices.KeyPressed(Key.Enter) && (Devices.KeyHeld(Key.LeftAlt) || Devices.KeyHeld(Key.RightAlt))) FillScreen(world, painter, input);
            }
        }
        finally
        {
            input.Close();
            WindowGround.Close();
        }
    }

    /// <summary>Waits some frames after a change of size. Cameras follow bars that found their places in the frame before, so these frames show nothing that stays.</summary>
    /// <returns>When the last of these frames began.</returns>
    private static double Settle(World world, double last)
    {
        const int frames = 3;
        var paint = world.Paint;
        world.Paint = static () => { };
        for (var i = 0; i < frames && !world.HasQuit; i++)
        {
            var now = Raylib.GetTime();
            world.Step((float)Math.Min(now - last, LongestFrame), now - last);
            last = now;
        }
        world.Paint = paint;
        return last;
    }

    /// <summary>Fills the screen, or goes back. The system gives the window its new size a moment later. The game waits for it, because a frame of the old size would stand in a corner.</summary>
    private static void FillScreen(World world, Painter painter, Input input)
    {
        const int mostWaits = 50;
        var (monitor, isFull) = (Raylib.GetCurrentMonitor(), Raylib.IsWindowState(ConfigFlags.BorderlessWindowMode));
        var size = isFull ? _before : new(Raylib.GetMonitorWidth(monitor), Raylib.GetMonitorHeight(monitor));
        if (!isFull) _before = world.ScreenSize;
        painter.PrepareGround((int)size.X, (int)size.Y);
        Raylib.ToggleBorderlessWindowed();
        for (var i = 0; i < mostWaits && !Raylib.IsWindowResized(); i++)
        {
            // Reads the input during the wait, so that no press is lost.
            input.Read(world.ScreenSize.Y);
            Raylib.WaitTime(0.001);
            Raylib.PollInputEvents();
        }
    }
}

/// <summary>What the engine asks of a window.</summary>
internal sealed partial class WindowHost(Painter painter) : Host
{
    private readonly string _card = Painter.CardName(), _driver = Painter.DriverVersion();
    private System.Diagnostics.Process? _watch;

    public override string Clipboard
    {
        get => Draw.Clipboard.Text;
        set => Draw.Clipboard.Text = value;
    }

    public override string GraphicsInterface => "OpenGL";
    public override string GraphicsCard => _card;
    public override string GraphicsDriver => _driver;
    public override float Dpi => 96 * Raylib.GetWindowScaleDPI().X;

    public override void SetPointer(Texture picture) => Pointer.Set(picture);

    public override void Resize(Vector2 size)
    {
        base.Resize(size);
        Raylib.SetWindowSize((int)size.X, (int)size.Y);
    }

    public override void Open(string address)
    {
        try
        {
            using var opened = System.Diagnostics.Process.Start(new System.Diagnostics.ProcessStartInfo(address) { UseShellExecute = true });
        }
        catch (Exception e) when (e is System.ComponentModel.Win32Exception or InvalidOperationException or PlatformNotSupportedException)
        {
            // The rest of the address may sign somebody in, and the exception would repeat it in the log.
            Log.Write(LogKind.Error, $"There is no program that opens {address.Split('?')[0]} ({e.GetType().Name})");
        }
    }

    /// <summary>Windows keeps the display awake by itself when asked; other systems have a program for it, which ends with the game.</summary>
    public override void KeepAwake(bool on)
    {
        const uint untilChanged = 0x80000000, display = 2;
        if (OperatingSystem.IsWindows())
        {
            SetThreadExecutionState(on ? untilChanged | display : untilChanged);
            return;
        }
        if (on == _watch is { HasExited: false }) return;
        if (!on)
        {
            _watch!.Kill(entireProcessTree: true);
            _watch = null;
            return;
        }
        var (program, arguments) = OperatingSystem.IsMacOS()
            ? ("caffeinate", $"-d -w {Environment.ProcessId}")
            : ("systemd-inhibit", $"--what=idle --who=Kaln --why=\"A match is being played\" tail --pid={Environment.ProcessId} -f /dev/null");
        try
        {
            _watch = System.Diagnostics.Process.Start(
                new System.Diagnostics.ProcessStartInfo(program, arguments) { RedirectStandardOutput = true, RedirectStandardError = true });
        }
        // Without such a program the display falls asleep as usual.
        catch (System.ComponentModel.Win32Exception) { }
    }

    public override void FreeMemory()
    {
        CardMemory.FreeDropped();
        Scratch.Free(rest: 3);
        // The software renderer leaves gaps in the heap; this gives them back to the system.
        if (OperatingSystem.IsLinux()) try { TrimHeap(0); } catch (EntryPointNotFoundException) { }
    }

    /// <summary>
    /// Textures and buffers go back to the system as soon as they are freed; otherwise it keeps more and more for later ones. What the software renderer needs for each
    /// call stays until <see cref="FreeMemory"/>: asking the system for it anew took a third of the time in which a large scene was drawn.
    /// </summary>
    public static void KeepHeapSmall()
    {
        const int mapFrom = -3, bytes = 80 << 10, keep = -1, mostKept = 32 << 20, growBy = -2, step = 8 << 20;
        if (OperatingSystem.IsLinux()) try { SetHeap(mapFrom, bytes); SetHeap(keep, mostKept); SetHeap(growBy, step); } catch (EntryPointNotFoundException) { }
    }

    [LibraryImport("libc", EntryPoint = "mallopt")] private static partial int SetHeap(int option, int value);
    [LibraryImport("kernel32")] private static partial uint SetThreadExecutionState(uint state);
    [LibraryImport("libc", EntryPoint = "malloc_trim")] private static partial int TrimHeap(nint keep);

    public override Texture Capture() => painter.Capture();

    public override Texture? Decode(byte[] file) => Picture.Decode(file);
    public override void Send(Texture texture) => Cards.Find(texture);
    public override void Read(RenderTexture texture, byte[] pixels) => Painter.Read(texture, pixels);
}
