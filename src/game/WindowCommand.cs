using System.Numerics;
using System.Runtime.InteropServices;
using Draw;
using Engine;
using Engine.Views;
using KalnClient;
using KalnCore;

namespace Kaln;

/// <summary>A command that shows something in a window, or writes its picture without a display.</summary>
public abstract class WindowCommand : Command
{
    [Option("writes the picture as a PNG file and ends; needs no display", "FILE")] public string? Capture { get; set; }
    [Option("the frame that --capture writes, each 1/30 second long", "N", Max = 100_000)] public int Frames { get; set; } = 30;
    [Option("with --capture: a picture of every Nth frame on the way, numbered beside FILE", "N", Min = 1, Max = 100_000)] public int? Every { get; set; }
    [Option("taps these buttons, each as soon as it is there, or places such as 50:75, in percent from the upper left; 'back' is the back key, 'wait' a rest of 100 frames", "NAME,NAME")] public string? Taps { get; set; }
    [Option("draws N frames and prints how long one takes, after as many to warm up; needs no display", "N", Min = 2, Max = 100_000)] public int? Measure { get; set; }
    [Option("shows all texts in this language, such as de", "CODE")] public string? Language { get; set; }
    [Option("size of the window or picture in pixels; without it a window opens as it was left", "WxH")] public Size? Size { get; set; }

    protected Size Start => Size ?? new(540, 960);

    /// <summary>Whether the command runs in fixed time steps without a display.</summary>
    protected virtual bool Hidden => Capture is not null || Measure is not null;

    /// <summary>Whether settings that are changed in the window are saved for the player.</summary>
    protected virtual bool KeepsChoices => false;

    private static string PreferencesFile => Path.Combine(PathHelper.GetPersistentDataPath(), "preferences.json");

    /// <summary>Saves settings from now on, for a tool that leads into the game.</summary>
    protected static void KeepChoices()
    {
        Preferences.KeepIn(PreferencesFile);
        Settings.IsOnlyRead = false;
    }

    /// <summary>Whether there is nothing to see yet: frames then pass faster, and --every writes none of them.</summary>
    protected bool IsWaiting { get; set; }

    /// <summary>Begins work on other threads that <see cref="Open"/> will need, while the window opens.</summary>
    protected virtual void Prepare() { }

    /// <summary>Fills the world with what is shown, before anything is drawn.</summary>
    protected abstract void Open(World world);

    /// <param name="isPossible">Whether the key may quit now: in a battle, for example, it has another use.</param>
    protected static void QuitOnEscape(World world, Func<bool>? isPossible = null) =>
        world.FrameEnded += () => { if (Devices.KeyPressed(Key.Escape) && isPossible?.Invoke() != false) world.Quit(); };

    private static IDisposable OpenWindow(World world)
    {
        try { return Window.Open(world, ActiveBuildSettings.ProductName); }
        catch (WindowException e) { throw new CommandException(e.Message); }
    }

    /// <summary>Starts the program a second time, for another command.</summary>
    private static void OpenBeside(string use)
    {
        var program = Environment.ProcessPath!;
        // During development another program, dotnet, runs the game and needs its path.
        using var begun = System.Diagnostics.Process.Start(program, Path.GetFileNameWithoutExtension(program) == "dotnet" ? [Environment.GetCommandLineArgs()[0], use] : [use]);
    }

    private static void MakeFolderOf(string file)
    {
        var folder = Path.GetDirectoryName(Path.GetFullPath(file))!;
        try { Directory.CreateDirectory(folder); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { throw new CommandException($"--capture can't write into {folder}: {e.Message}"); }
    }

    protected void CheckLanguage()
    {
        if (Language is null) return;
        var known = ContentTexts.ReadManifest(Folders.Content).SupportedLanguages.ConvertAll(it => it.LanguageCode);
        if (!known.Contains(Language)) throw new CommandException($"there are no texts in '{Language}', only in {string.Join(", ", known)}");
    }

    public override int Run()
    {
        if (Capture is not null && !Capture.EndsWith(".png", StringComparison.OrdinalIgnoreCase)) throw new CommandException($"--capture writes PNG files: {Path.ChangeExtension(Capture, ".png")}");
        if (Capture is not null && Measure is not null) throw new CommandException("--capture and --measure exclude each other");
        if (Every is not null && Capture is null) throw new CommandException("--every needs --capture");
        CheckLanguage();
        if (Capture is not null) MakeFolderOf(Capture);
        ReplayFiles.KeepsPlayedBattles = !Hidden;
        Pace.IsSpread = Capture is null;
        Window.Announce();
        // The window takes a while to open, so the texts are read meanwhile.
        var texts = Task.Run(() =>
        {
            ContentTexts.ReadManifest(Folders.Content);
            return ContentTexts.Read(Folders.Content);
        });
        Task.Run(Theme.ReadAhead);
        using var screen = Screen.Prepare(Hidden ? Start : null);
        using var world = new World(new(Start.Width, Start.Height));
        Texture? picture = null;
        if (Measure is { } count) world.FrameEnded += new Stopwatch(count).Tick;
        else if (!Hidden)
        {
            Rng.Seed(Environment.TickCount);
            Preferences.BeginWith(PreferencesFile);
            Settings.IsOnlyRead = true;
            if (KeepsChoices) KeepChoices();
            DebugPagesPanel.OpenGallery = () => OpenBeside("gallery");
            if (Size is null) LastWindow.Restore();
            Settings.settingsFilename = "settings.json";
            Json.DateFormatHandling = Newtonsoft.Json.DateFormatHandling.MicrosoftDateFormat;
        }
        else if (Capture is not null) world.FrameEnded += () =>
        {
            if (Every is { } step && Clock.Frame % step == 0 && !IsWaiting) File.WriteAllBytes($"{Path.ChangeExtension(Capture, null)}-{Clock.Frame:00000}.png", Display.Capture().Encode());
            if (Clock.Frame < Frames)
            {
                // Frames that are not written need not be drawn.
                var next = Clock.Frame + 1;
                Window.IsDrawn = !IsWaiting && (Every is not { } every || next % every == 0 || next >= Frames);
                return;
            }
            picture = Display.Capture();
            world.Quit();
        };
        Art.ArtFamilies.Define();
        Prepare();
        using var window = Hidden ? null : OpenWindow(world);
        // Pictures are in English unless told otherwise, so that they are the same on every device.
        KalnLocalization.Languages.Init(Folders.Content, Language ?? (Hidden ? ContentTexts.English : null), texts.GetAwaiter().GetResult());
        if (!Hidden)
        {
            TarvoLogMessageReceivedHandler.Start(world);
            ButtonSounds.Start();
            Display.SetPointer(KalnVisuals.GetCustomCursor());
            world.FrameEnded += new GoldButton().Update;
            SoundPlayer.GetOrCreate().InitSettings(new());
        }
        using var ending = Hidden ? null : new SystemEnd(world);
        Open(world);
        var finger = new Taps(Taps?.Split(',') ?? []);
        world.FrameEnded += finger.Tick;
        int status;
        try { status = Window.Run(world, ActiveBuildSettings.ProductName, Hidden ? 1 / 30f : 0); }
        catch (WindowException e) { throw new CommandException(e.Message); }
        if (!Hidden) RunMarker.End();
        if (Capture is null) return status;
        if (picture is null) throw new CommandException("the program ended before the picture was drawn");
        File.WriteAllBytes(Capture, picture.Encode());
        // The picture is written before the error, because it shows how far the taps came.
        if (finger.Awaited is { } button) throw new CommandException($"--taps waited for '{button}' to the end: it was not there, or --frames is too low");
        return status;
    }
}

/// <summary>Closes the game when the system asks for it: by logging out, shutting down or closing the terminal. Progress is saved. A second request ends it at once.</summary>
internal sealed class SystemEnd : IDisposable
{
    /// <summary>Signals within this many milliseconds count as one request: logging out and closing a terminal send several.</summary>
    private const int MsOfOneRequest = 2000;

    private readonly PosixSignalRegistration[] _signals;
    private long _askedAt;

    public SystemEnd(World world)
    {
        _signals = [.. ((PosixSignal[])[PosixSignal.SIGTERM, PosixSignal.SIGHUP, PosixSignal.SIGINT]).Select(signal => PosixSignalRegistration.Create(signal, Answer))];
        world.FrameEnded += () =>
        {
            if (Interlocked.Read(ref _askedAt) != 0) world.Quit();
        };
    }

    private void Answer(PosixSignalContext context)
    {
        var now = Environment.TickCount64;
        var first = Interlocked.CompareExchange(ref _askedAt, now, 0);
        context.Cancel = first == 0 || now - first < MsOfOneRequest;
    }

    public void Dispose()
    {
        foreach (var signal in _signals) signal.Dispose();
    }
}

/// <summary>Taps the buttons of a list one after the other.</summary>
internal sealed class Taps(string[] buttons)
{
    /// <summary>Frames to wait before a tap and after the last one, which is enough for pages to open.</summary>
    private const int Pause = 20, Rest = 100;

    private int _next, _seen;

    public string? Awaited => _next < buttons.Length ? buttons[_next] : null;

    public void Tick()
    {
        if (_next >= buttons.Length) return;
        var what = buttons[_next];
        var place = PlaceOf(what);
        var button = place == null ? SceneObject.FindAll<Button>().Where(it => it.SceneObject.Name == what).OrderByDescending(IsOnTop).FirstOrDefault() : null;
        if (what is not ("back" or "wait") && place == null && button == null || ++_seen < (what == "wait" ? Rest : Pause)) return;
        if (place is { } at)
        {
            Devices.Simulate(new Finger(0, at, TouchPhase.Began));
            Devices.Simulate(new Finger(0, at, TouchPhase.Ended));
        }
        else if (what == "back") (Globals.Get()?.menuSystems.BackButtonManager as BackButtonManager)?.HandleOnBackButtonDown();
        else if (button != null) EventRouter.TapAt(button.RectTransform.OnScreen().Center);
        (_next, _seen) = (_next + 1, 0);
    }

    /// <summary>Whether the button is in front: a popup may have a button of the same name as the page that it covers.</summary>
    private static bool IsOnTop(Button button) => EventRouter.RaycastAll(button.RectTransform.OnScreen().Center) is [var top, ..] && top.SceneObject.GetInParents<Button>() == button;

    private static Vector2? PlaceOf(string what) =>
        what.Split(':') is [var x, var y] && float.TryParse(x, out var left) && float.TryParse(y, out var top) ? Display.Size * new Vector2(left, 100 - top) / 100 : null;
}

/// <summary>Measures the frames of a world, after as many others in which things are made that are made only once.</summary>
internal sealed class Stopwatch(int count)
{
    private readonly double[] _times = new double[count];
    private long _last, _garbage;
    private TimeSpan _work, _own, _allOwn;
    private double _mostOwn;
    private int _frame;

    public void Tick()
    {
        var now = System.Diagnostics.Stopwatch.GetTimestamp();
        if (_frame > count)
        {
            _times[_frame - count - 1] = System.Diagnostics.Stopwatch.GetElapsedTime(_last, now).TotalMilliseconds;
            _allOwn += ThreadWork.Time - _own;
            _mostOwn = Math.Max(_mostOwn, (ThreadWork.Time - _own).TotalMilliseconds);
        }
        if (_frame == count) (_garbage, _work) = (GC.GetAllocatedBytesForCurrentThread(), Environment.CpuUsage.TotalTime);
        if (_frame++ == count + count)
        {
            _garbage = GC.GetAllocatedBytesForCurrentThread() - _garbage;
            Array.Sort(_times);
            Console.WriteLine($"{_times.Average():0.0} ms a frame ({1000 / _times.Average():0} a second), half of them below {_times[count / 2]:0.0}, a tenth below {_times[count / 10]:0.0}, the longest {_times[^1]:0.0}, with {_allOwn.TotalMilliseconds / count:0.0} of work on the game's thread, at most {_mostOwn:0.0}; {(Environment.CpuUsage.TotalTime - _work).TotalMilliseconds / count:0} ms of work on all cores; {_garbage / count} bytes of garbage a frame");
            World.Current.Quit();
        }
        (_last, _own) = (now, ThreadWork.Time);
    }
}

/// <summary>Measures the time that the current thread has worked. Unlike the clock, it hardly depends on what else the machine does.</summary>
internal static partial class ThreadWork
{
    private const int ThreadClock = 3;

    public static TimeSpan Time =>
        OperatingSystem.IsLinux() && GetTime(ThreadClock, out var time) == 0 ? new(time.Seconds * TimeSpan.TicksPerSecond + time.Nanoseconds / 100) : System.Diagnostics.Stopwatch.GetElapsedTime(0);

    private struct Moment { public nint Seconds, Nanoseconds; }

    [System.Runtime.InteropServices.LibraryImport("libc", EntryPoint = "clock_gettime")] private static partial int GetTime(int clock, out Moment time);
}

public sealed class TitleCommand : WindowCommand
{
    public override string Name => "";
    public override string Help => "opens the game";
    [Option("plays on this server, such as game.example.org, in place of this machine", "ADDRESS")] public string? Server { get; set; }
    [Option("goes on with the player of this folder, and keeps it there", "FOLDER")] public string? Player { get; set; }
    [Option("where newer content comes from, such as a folder that './play content publish' has filled; several with commas between", "HOST")] public string? Content { get; set; }
    protected override bool KeepsChoices => true;
    protected override void Prepare() => Art.TitleArt.Prepare();

    protected override void Open(World world)
    {
        // The option names folders as "content publish" prints them, or addresses.
        ContentHost.Names = Content?.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(host => Path.Combine(Folders.Root, host) is var folder && Directory.Exists(folder) ? folder : host).ToArray()
            ?? [.. BuildSettings.Current.contentHosts];
        Title.Show(Player ?? (Hidden ? null : PathHelper.GetPersistentDataPath()), Server);
        QuitOnEscape(world, Title.IsSureToLeave);
    }
}
