using System.Runtime.InteropServices;
using System.Text;
using static Draw.XServer;

namespace Draw;

/// <summary>
/// The system's clipboard. Under X a copied text stays in the program that it was copied in. The library waits for that program without end, and the game would hang
/// with it. So the game asks over a connection of its own, and gives up after a moment.
/// </summary>
internal static unsafe partial class Clipboard
{
    private const int Patience = 1000, Latin = 31;
    private const int PropertyChanged = 28, SelectionAnswered = 31, HearProperties = 1 << 22;

    /// <summary>The text that was copied in this game, and the library's window that other programs get it from.</summary>
    private static (string Text, nint Owner) _copied = ("", 0);

    /// <summary>The copied text; empty where there is none, or when the program that has it does not answer.</summary>
    public static string Text
    {
        get => OperatingSystem.IsLinux() ? Connect(Read) ?? "" : Raylib.GetClipboardText_() ?? "";
        set
        {
            Raylib.SetClipboardText(value);
            if (OperatingSystem.IsLinux()) _copied = (value, Connect(display => XGetSelectionOwner(display, Name(display, "CLIPBOARD"))));
        }
    }

    /// <summary>When the window closes, the library hands the copied text to the system's clipboard manager and waits for its answer without end. This limits the wait.</summary>
    /// <returns>To be disposed of once the window is closed.</returns>
    public static IDisposable? LimitClosing()
    {
        if (_copied.Owner == 0) return null;
        var (isClosed, owner) = (new ManualResetEventSlim(), _copied.Owner);
        _copied = ("", 0);
        Thread watch = new(() =>
        {
            if (!isClosed.Wait(Patience)) Connect(display => Answer(display, owner, Name(display, "CLIPBOARD_MANAGER"), Name(display, "SAVE_TARGETS")));
        }) { IsBackground = true, Name = "clipboard" };
        watch.Start();
        return new Closing(isClosed, watch);
    }

    private sealed record Closing(ManualResetEventSlim IsClosed, Thread Watch) : IDisposable
    {
        public void Dispose()
        {
            IsClosed.Set();
            Watch.Join();
        }
    }

    private static T? Connect<T>(Func<nint, T> ask)
    {
        if (XOpenDisplay(0) is not (not 0 and var display)) return default;
        var before = XSetErrorHandler(&Ignore);
        try { return ask(display); }
        finally
        {
            XCloseDisplay(display);
            XSetErrorHandler(before);
        }
    }

    private static nint Name(nint display, string name) => XInternAtom(display, name, 0);

    private static string? Read(nint display)
    {
        nint clipboard = Name(display, "CLIPBOARD"), place = Name(display, "KALN_CLIPBOARD"), owner = XGetSelectionOwner(display, clipboard);
        if (owner == 0) return null;
        if (owner == _copied.Owner) return _copied.Text;
        var window = XCreateSimpleWindow(display, XDefaultRootWindow(display), 0, 0, 1, 1, 0, 0, 0);
        XSelectInput(display, window, HearProperties);
        foreach (var (kind, encoding) in ((nint, Encoding)[])[(Name(display, "UTF8_STRING"), Encoding.UTF8), (Latin, Encoding.Latin1)])
        {
            XConvertSelection(display, clipboard, kind, place, window, 0);
            if (Hear(display, e => e.Type == SelectionAnswered) is not { } answer) return null;
            if (answer.Place == 0) continue;
            using MemoryStream text = new();
            if (!Take(display, window, place, text)) return encoding.GetString(text.ToArray());
            // A long text comes in parts: the next one is sent when the last was taken, and an empty part ends it.
            for (var length = -1L; length != text.Length;)
            {
                length = text.Length;
                if (Hear(display, e => e.Type == PropertyChanged && e.Kind == place && (int)e.Place == 0) == null) return null;
                Take(display, window, place, text);
            }
            return encoding.GetString(text.ToArray());
        }
        return null;
    }

    /// <returns>Whether the text comes in parts.</returns>
    private static bool Take(nint display, nint window, nint place, MemoryStream to)
    {
        nint kind, count, left;
        int bits;
        byte* data = null;
        if (XGetWindowProperty(display, window, place, 0, int.MaxValue, 1, 0, &kind, &bits, &count, &left, &data) != 0 || data == null) return false;
        var comesInParts = kind == Name(display, "INCR");
        if (!comesInParts && bits == 8) to.Write(new(data, (int)count));
        XFree(data);
        return comesInParts;
    }

    private static Event? Hear(nint display, Func<Event, bool> isAwaited)
    {
        for (var until = Environment.TickCount64 + Patience; Environment.TickCount64 < until;)
        {
            if (XPending(display) == 0)
            {
                Thread.Sleep(1);
                continue;
            }
            Event e;
            XNextEvent(display, &e);
            if (isAwaited(e)) return e;
        }
        return null;
    }

    /// <summary>Answers in the name of a program that does not answer itself.</summary>
    private static bool Answer(nint display, nint to, nint selection, nint target)
    {
        Event e = new() { Type = SelectionAnswered, Display = display, Window = to, Kind = selection, Target = target };
        XSendEvent(display, to, 0, 0, &e);
        return XSync(display, 0) != 0;
    }

    /// <summary>An answer, or a change of the property whose name is <see cref="Kind"/>. All events share this size.</summary>
    [StructLayout(LayoutKind.Sequential, Size = 192)]
    private struct Event { public int Type; public nint Serial; public int Sent; public nint Display, Window, Kind, Target, Place; }

    [LibraryImport(X, StringMarshalling = StringMarshalling.Utf8)] private static partial nint XInternAtom(nint display, string name, int onlyKnown);
    [LibraryImport(X)] private static partial nint XGetSelectionOwner(nint display, nint selection);
    [LibraryImport(X)] private static partial nint XCreateSimpleWindow(nint display, nint parent, int x, int y, uint width, uint height, uint border, nuint edge, nuint ground);
    [LibraryImport(X)] private static partial int XSelectInput(nint display, nint window, nint kinds);
    [LibraryImport(X)] private static partial int XConvertSelection(nint display, nint selection, nint target, nint property, nint window, nint time);
    [LibraryImport(X)] private static partial int XGetWindowProperty(
        nint display, nint window, nint property, nint from, nint most, int isDeleted, nint wanted, nint* kind, int* bits, nint* count, nint* left, byte** data);
    [LibraryImport(X)] private static partial int XNextEvent(nint display, Event* to);
    [LibraryImport(X)] private static partial int XSendEvent(nint display, nint window, int isPassedOn, nint kinds, Event* e);
}
