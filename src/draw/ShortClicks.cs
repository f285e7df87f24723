using System.Runtime.InteropServices;
using Engine;
using static Draw.XServer;

namespace Draw;

/// <summary>
/// Where buttons were pressed, and clicks that begin and end between two frames, as the taps of a touchpad do. The library beneath only tells where the pointer is
/// now and whether a button is down: a quick drag would seem to begin on its way, and a tap to end where the pointer went afterwards. So buttons are heard from the window system as they happen. Elsewhere than under X
/// nothing is heard, and the library has to do.
/// </summary>
internal sealed unsafe partial class ShortClicks
{
    private const string Xi = "libXi.so.6";
    private const int AllPointers = 1, Pressed = 15, Released = 16, Special = 35, MostButtons = 4, Kept = 8, Patience = 30;

    private readonly int[] _told = new int[MostButtons];
    private readonly Presses[] _presses = [new(), new(), new(), new()];

    /// <summary>Written by the thread that listens: how often each button was pressed, and where on the screen its last presses began and ended.</summary>
    private readonly int[] _heard = new int[MostButtons];
    private readonly (Vector2 Begin, Vector2? End)[] _places = new (Vector2, Vector2?)[MostButtons * Kept];
    private readonly Thread? _listener;
    private volatile bool _isClosed;

    [StructLayout(LayoutKind.Sequential)]
    private struct Wish { public int Device, Length; public byte* Kinds; }

    /// <summary>All kinds of events share this size; the union is 24 words long.</summary>
    [StructLayout(LayoutKind.Sequential, Size = 192)]
    private struct Event { public int Type; public nint Serial; public int Sent; public nint Display; public int Extension, Kind; public uint Cookie; public Detail* Data; }

    [StructLayout(LayoutKind.Sequential)]
    private struct Detail { public int Type; public nint Serial; public int Sent; public nint Display; public int Extension, Kind; public nint Time; public int Device, Source, Button; }

    [StructLayout(LayoutKind.Sequential)]
    private struct Line { public int File; public short Wanted, Come; }

    public ShortClicks()
    {
        if (!OperatingSystem.IsLinux()) return;
        _listener = new(Listen) { IsBackground = true, Name = "clicks" };
        _listener.Start();
    }

    private void Listen()
    {
        nint display = 0;
        try
        {
            // From version 2.1 of the extension on, releases are heard too; before, the window keeps them for itself.
            int number, major = 2, minor = 1;
            display = XOpenDisplay(0);
            if (display == 0) return;
            var kinds = stackalloc byte[] { 0, 1 << (Pressed - 8), 1 << (Released - 16), 0 };
            Wish wish = new() { Device = AllPointers, Length = 4, Kinds = kinds };
            var root = XDefaultRootWindow(display);
            if (XQueryExtension(display, "XInputExtension", &number, &number, &number) == 0 || XIQueryVersion(display, &major, &minor) != 0 || XISelectEvents(display, root, &wish, 1) != 0) return;
            XFlush(display);
            Line line = new() { File = XConnectionNumber(display), Wanted = 1 };
            while (!_isClosed)
            {
                if (XPending(display) == 0)
                {
                    _ = Poll(&line, 1, Patience);
                    continue;
                }
                Event e;
                XNextEvent(display, &e);
                if (e.Type != Special || XGetEventData(display, &e) == 0) continue;
                if (e.Kind is Pressed or Released && e.Data->Button is > 0 and < MostButtons and var button)
                {
                    nint top, child;
                    int x, y, inX, inY;
                    uint held;
                    _ = XQueryPointer(display, root, &top, &child, &x, &y, &inX, &inY, &held);
                    lock (_heard) Note(button, e.Kind == Pressed, new(x, y));
                }
                XFreeEventData(display, &e);
            }
        }
        catch (DllNotFoundException) { }
        finally
        {
            if (display != 0) XCloseDisplay(display);
        }
    }

    private void Note(int button, bool isPressed, Vector2 at)
    {
        if (isPressed) _places[button * Kept + _heard[button]++ % Kept] = (at, null);
        else if (_heard[button] > 0) _places[button * Kept + (_heard[button] - 1) % Kept].End = at;
    }

    /// <summary>Called once a frame, before the buttons are asked for.</summary>
    public void Read()
    {
        lock (_heard) _heard.CopyTo(_told, 0);
    }

    /// <summary>Whether the window system has reported a press that the library has not reported.</summary>
    public bool AreWaiting => _told[1] > _presses[1].Seen;

    /// <param name="back">0 for the last press that <see cref="Take"/> counted, 1 for the one before.</param>
    /// <returns>The place on the screen, from its upper left corner; null when it is unknown.</returns>
    public Vector2? PlaceOf(int button, int back, bool end)
    {
        var number = _presses[button].Seen - 1 - back;
        lock (_heard)
        {
            if (number < 0 || number >= _heard[button] || number < _heard[button] - Kept) return null;
            var (began, ended) = _places[button * Kept + number % Kept];
            return end ? ended : began;
        }
    }

    /// <summary>How many presses of a button the library has missed.</summary>
    /// <param name="button">1 is the left, 2 the middle one.</param>
    /// <param name="isHere">Whether the window has the pointer and hears the buttons.</param>
    public int Take(int button, bool pressed, bool isHere) => _presses[button].Take(_told[button], pressed, isHere, Environment.TickCount64);

    /// <summary>What a button did since the last frame: each press lies between two moments in which it was up.</summary>
    internal static IEnumerable<TouchPhase> Complete(bool wasDown, int missed, bool isDown)
    {
        for (; missed > 0; missed--)
        {
            yield return wasDown ? TouchPhase.Ended : TouchPhase.Began;
            yield return wasDown ? TouchPhase.Began : TouchPhase.Ended;
        }
        if (wasDown != isDown) yield return isDown ? TouchPhase.Began : TouchPhase.Ended;
    }

    /// <summary>Closes the connection in time: one that outlives its server ends the program.</summary>
    public void Close()
    {
        _isClosed = true;
        _listener?.Join();
    }

    [LibraryImport(X, StringMarshalling = StringMarshalling.Utf8)] private static partial int XQueryExtension(nint display, string name, int* code, int* first, int* error);
    [LibraryImport(X)] private static partial int XFlush(nint display);
    [LibraryImport(X)] private static partial int XConnectionNumber(nint display);
    [LibraryImport(X)] private static partial int XQueryPointer(nint display, nint window, nint* root, nint* child, int* x, int* y, int* inX, int* inY, uint* held);
    [LibraryImport(X)] private static partial int XNextEvent(nint display, Event* to);
    [LibraryImport(X)] private static partial int XGetEventData(nint display, Event* to);
    [LibraryImport(X)] private static partial void XFreeEventData(nint display, Event* of);
    [LibraryImport("libc", EntryPoint = "poll")] private static partial int Poll(Line* lines, nuint count, int milliseconds);
    [LibraryImport(Xi)] private static partial int XIQueryVersion(nint display, int* major, int* minor);
    [LibraryImport(Xi)] private static partial int XISelectEvents(nint display, nint window, Wish* wishes, int count);
}

/// <summary>Compares how often a button was pressed as the window system tells it with what the library knows.</summary>
internal sealed class Presses
{
    /// <summary>After this many milliseconds without a press, both the window system and the library must have told of all presses.</summary>
    private const long Quiet = 1000;

    private int _before;
    private long _last;

    /// <summary>How many presses were passed on to the game.</summary>
    public int Seen { get; private set; }

    /// <summary>
    /// How many presses the library has missed. It knows of one by the frame after the window system told of it, or never. The window system may be heard late on a
    /// busy machine: a press that the library knew first must not count again then.
    /// </summary>
    public int Take(int told, bool pressed, bool isHere, long now)
    {
        if (pressed) Seen++;
        var missed = isHere ? Math.Max(0, _before - Seen) : 0;
        if (pressed || told != _before) _last = now;
        if (now - _last >= Quiet) Seen = told;
        else Seen = isHere ? Seen + missed : Math.Max(Seen, told);
        _before = told;
        return missed;
    }
}
