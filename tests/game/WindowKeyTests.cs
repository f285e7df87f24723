using System.Runtime.InteropServices;
using Engine;

namespace Kaln.Tests;

/// <summary>Types into the real window, faster than it draws.</summary>
[Trait("Category", "Slow")]
public partial class WindowKeyTests
{
    private const string X = "libX11.so.6";
    /// <summary>Up to here they are no windows, but mean nobody or whoever is under the pointer.</summary>
    private const nint Nobody = 1;
    private const int Pressed = 2, Released = 3, AnyKey = 3;
    private const nint Escape = 0xff1b, Control = 0xffe3, V = 0x76;

    /// <summary>The union of all events is 24 words long.</summary>
    [StructLayout(LayoutKind.Sequential, Size = 192)]
    private struct KeyEvent { public int Type; public nint Serial; public int Sent; public nint Display, Window, Root, Child, Time; public int X, Y, RootX, RootY; public uint State, Code; public int SameScreen; }

    /// <summary>Whether a key went down, up, or down again between two frames, each press arrives, and with the keys that were held beside it.</summary>
    [Fact]
    public void EveryPressArrivesHoweverShortItIs()
    {
        // A window that was never shown, as those of pictures are, leaves nothing behind for the next.
        CanvasPaintingTests.Shoot("hidden", 300, 300, static _ => { });
        using var screen = Screen.Prepare(new Size(300, 300));
        using var world = new World(new(300, 300));
        var display = XOpenDisplay(0);
        Assert.NotEqual(0, display);
        // Each list is sent within one frame.
        (nint, bool)[][] sent =
        [
            [(Escape, true), (Escape, false)], [(Escape, true), (Escape, false), (Escape, true), (Escape, false)],
            [(Escape, true)], [(Escape, false), (Escape, true)], [(Escape, false), (Escape, true), (Escape, false)],
            [(Control, true), (V, true), (V, false), (Control, false)],
        ];
        var (escapes, pasted, time, start) = (0, 0, 1000, int.MaxValue);
        var waited = System.Diagnostics.Stopwatch.StartNew();
        world.FrameEnded += () =>
        {
            if (Devices.KeyPressed(Key.Escape)) escapes++;
            if (Devices.KeyPressed(Key.V) && Devices.KeyHeld(Key.LeftControl)) pasted++;
            // The screen gives the keyboard to the window some time after it is there.
            if (start == int.MaxValue && HasKeyboard()) start = Clock.Frame + 10;
            if (start == int.MaxValue && waited.Elapsed.TotalSeconds > 60) world.Quit();
            var turn = Clock.Frame - start;
            if (turn >= 0 && turn % 4 == 0 && turn / 4 < sent.Length) foreach (var (key, isDown) in sent[turn / 4]) Send(key, isDown);
            if (turn > sent.Length * 4 + 10) world.Quit();
        };
        Window.Run(world, "keys");
        XCloseDisplay(display);
        Assert.Equal((6, 1), (escapes, pasted));

        bool HasKeyboard()
        {
            XGetInputFocus(display, out var window, out _);
            return window > Nobody && window != XDefaultRootWindow(display);
        }

        void Send(nint key, bool isDown)
        {
            XGetInputFocus(display, out var window, out _);
            KeyEvent it = new() { Type = isDown ? Pressed : Released, Display = display, Window = window, Root = XDefaultRootWindow(display), Time = time += 5, Code = XKeysymToKeycode(display, key), SameScreen = 1 };
            XSendEvent(display, window, 1, AnyKey, ref it);
            XSync(display, 0);
        }
    }

    /// <summary>Clicks that the library did not see, before one that it sees, while it still holds the button down, and as that is let go.</summary>
    [Theory, InlineData(false, 1, false), InlineData(false, 1, true), InlineData(true, 1, true), InlineData(true, 2, false), InlineData(false, 0, true)]
    public void EveryClickBeginsAnewHoweverShortItIs(bool wasDown, int missed, bool isDown)
    {
        using var world = new World(new(300, 300));
        if (wasDown) Devices.Simulate(new Finger(Finger.LeftButton, default, TouchPhase.Began));
        world.Step();
        foreach (var phase in ShortClicks.Complete(wasDown, missed, isDown)) Devices.Simulate(new Finger(Finger.LeftButton, default, phase));
        var begun = 0;
        for (var i = 0; i < 10; i++)
        {
            world.Step();
            begun += Devices.Fingers.Count(it => it.Phase == TouchPhase.Began);
        }
        Assert.Equal((missed + (isDown && !wasDown ? 1 : 0), isDown), (begun, Devices.Fingers.Count > 0));
    }

    /// <summary>Of each frame: what the window system has told of until then, and whether the library knows of a press.</summary>
    [Theory]
    [InlineData("0 1 1 1 1", "     ", 1)]
    [InlineData("0 1 1 1 1", " x   ", 0)]
    [InlineData("0 1 1 1 1", "  x  ", 0)]
    [InlineData("0 0 0 0 1 1 1", " x     ", 0)] // a machine with much to do
    [InlineData("0 0 0 2 2 2", " x    ", 1)]
    public void NoClickIsLostOrCountsTwiceWhoeverTellsOfItFirst(string told, string known, int missed)
    {
        Presses presses = new();
        Assert.Equal(missed, told.Split(' ').Select((count, i) => presses.Take(int.Parse(count, null), known[i] == 'x', true, i * 50)).Sum());
    }

    [LibraryImport(X)] private static partial nint XOpenDisplay(nint name);
    [LibraryImport(X)] private static partial int XCloseDisplay(nint display);
    [LibraryImport(X)] private static partial nint XDefaultRootWindow(nint display);
    [LibraryImport(X)] private static partial int XGetInputFocus(nint display, out nint window, out int revert);
    [LibraryImport(X)] private static partial byte XKeysymToKeycode(nint display, nint key);
    [LibraryImport(X)] private static partial int XSendEvent(nint display, nint window, int propagate, nint mask, ref KeyEvent it);
    [LibraryImport(X)] private static partial int XSync(nint display, int discard);
}
