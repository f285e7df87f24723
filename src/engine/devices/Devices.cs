using System.Runtime.InteropServices;

namespace Engine;

public enum TouchPhase
{
    Began,
    Moved,
    Stationary,
    Ended,
    Cancelled,
}

/// <summary>The left and middle mouse buttons are the fingers <see cref="LeftButton"/> and <see cref="MiddleButton"/>.</summary>
public readonly record struct Finger(int Id, Vector2 Position, TouchPhase Phase)
{
    public const int LeftButton = -1, MiddleButton = -2;
}

/// <summary>
/// Touches, keys and data about the machine. The window provides them, or a test by <c>Simulate</c>; both show from the next frame on. When a finger or key is pressed and released within one frame, the release shows one frame later.
/// </summary>
public static class Devices
{
    private static DeviceState Now => World.Current.Part<DeviceState>();

    public static IReadOnlyList<Finger> Fingers => Now.Fingers;

    /// <summary>The mouse, or the finger that moved last, in pixels from the lower left corner of the screen.</summary>
    public static Vector2 Pointer => Now.Pointer;

    /// <summary>How far the wheel turned in this frame; up and right are positive.</summary>
    public static Vector2 Scroll => Now.Scroll;

    /// <summary>The characters that were typed in this frame.</summary>
    public static string Typed => Now.Typed;

    public static bool KeyHeld(Key key) => Now.Held.ContainsKey(key);
    public static bool KeyPressed(Key key) => Now.Pressed.Contains(key);
    public static bool KeyReleased(Key key) => Now.Released.Contains(key);

    /// <summary>Whether the key was pressed, or held so long that it repeats, as in text fields.</summary>
    public static bool KeyTyped(Key key) => Now.Pressed.Contains(key) || Now.Repeated.Contains(key);

    /// <summary>Takes a key press: whoever asks for it later in this frame no longer sees it.</summary>
    internal static void Take(Key key) => Now.Pressed.Remove(key);

    public static void Simulate(Finger finger) => Now.Coming.Add(finger);
    public static void Simulate(Key key, bool down) => Now.ComingKeys.Add((key, down));
    public static void Simulate(string typed) => Now.ComingText += typed;
    public static void MovePointer(Vector2 to) => Now.ComingPointer = to;
    public static void Turn(Vector2 wheel) => Now.ComingScroll += wheel;

    public static string Clipboard
    {
        get => Host.Current.Clipboard;
        set => Host.Current.Clipboard = value ?? "";
    }

    /// <summary>The battery's charge from 0 to 1; -1 without a battery or where the system doesn't tell.</summary>
    public static float Battery => int.TryParse(FirstLine("/sys/class/power_supply/BAT0/capacity", ""), out var percent) ? percent / 100f : -1;
    public static int MemoryMb { get; } = (int)Math.Min(int.MaxValue, GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);
    public static int Cores => Environment.ProcessorCount;
    public static string Model { get; } = FirstLine("/sys/devices/virtual/dmi/id/product_name", "") ?? "Desktop";

    /// <summary>The machine's maker; empty where the system doesn't tell.</summary>
    public static string Manufacturer { get; } = FirstLine("/sys/devices/virtual/dmi/id/sys_vendor", "") ?? "";
    public static string Processor { get; } = FirstLine("/proc/cpuinfo", "model name") ?? RuntimeInformation.ProcessArchitecture.ToString();
    public static string GraphicsInterface => Host.Current.GraphicsInterface;
    public static string GraphicsCard => Host.Current.GraphicsCard;

    /// <summary>The version of the graphics driver, on which much depends with old machines.</summary>
    public static string GraphicsDriver => Host.Current.GraphicsDriver;
    public static string OperatingSystem => RuntimeInformation.OSDescription;

    private static string? FirstLine(string file, string start)
    {
        try
        {
            var line = File.ReadLines(file).FirstOrDefault(l => l.StartsWith(start, StringComparison.Ordinal));
            return line?[(line.IndexOf(':') + 1)..].Trim() is { Length: > 0 } text ? text : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }
}

internal sealed class DeviceState : IPhased
{
    private const float RepeatAfter = 0.45f, RepeatEach = 0.04f;

    public readonly List<Finger> Fingers = [], Coming = [];
    public readonly List<(Key Key, bool Down)> ComingKeys = [];
    public readonly HashSet<Key> Pressed = [], Released = [], Repeated = [];

    /// <summary>The keys that are held down, each with the real time at which it next repeats.</summary>
    public readonly Dictionary<Key, double> Held = [];
    public Vector2 Pointer, Scroll, ComingScroll;
    public Vector2? ComingPointer;
    public string Typed = "", ComingText = "";

    public Phase Phase => Phase.Devices;

    public void Step()
    {
        (Scroll, ComingScroll) = (ComingScroll, default);
        // Touches are handled before the mouse's new place: a tap may have been elsewhere than the pointer is by now.
        if (Coming.Count == 0)
        {
            Pointer = ComingPointer ?? Pointer;
            ComingPointer = null;
        }
        MoveFingers();
        // Typed text waits while a click is handled, so that a field which the click opens gets the first letter too.
        bool isClicked = Coming.Count > 0 || Fingers.Exists(f => f.Phase == TouchPhase.Ended);
        Typed = isClicked ? "" : ComingText;
        if (!isClicked)
            ComingText = "";
        MoveKeys(isClicked && ComingText.Length > 0);
    }

    private void MoveFingers()
    {
        Fingers.RemoveAll(f => f.Phase is TouchPhase.Ended or TouchPhase.Cancelled);
        for (int i = 0; i < Fingers.Count; i++)
            Fingers[i] = Fingers[i] with { Phase = TouchPhase.Stationary };
        int kept = 0;
        for (int i = 0; i < Coming.Count; i++)
        {
            var next = Coming[i];
            int at = Fingers.Count - 1;
            while (at >= 0 && Fingers[at].Id != next.Id)
                at--;
            if (at < 0)
            {
                // A finger that has not come down can neither move nor lift.
                if (next.Phase != TouchPhase.Began)
                    continue;
                Fingers.Add(next);
            }
            else if (Fingers[at].Phase == TouchPhase.Stationary || Fingers[at].Phase == TouchPhase.Moved && next.Phase is TouchPhase.Moved or TouchPhase.Stationary)
                Fingers[at] = next.Phase == TouchPhase.Began ? next with { Phase = TouchPhase.Moved } : next;
            else
            {
                // Each finger changes once a frame; further changes wait, in order.
                Coming[kept++] = next;
                continue;
            }
            Pointer = next.Position;
        }
        Coming.RemoveRange(kept, Coming.Count - kept);
    }

    /// <param name="wait">Whether key presses have to wait too, because typed text that came before them waits.</param>
    private void MoveKeys(bool wait)
    {
        Pressed.Clear();
        Released.Clear();
        Repeated.Clear();
        double now = World.Current.RealNow;
        foreach (var (key, due) in Held)
            if (due <= now)
                Repeated.Add(key);
        foreach (var key in Repeated)
            Held[key] = now + RepeatEach;
        int taken = 0;
        for (; !wait && taken < ComingKeys.Count; taken++)
        {
            var (key, down) = ComingKeys[taken];
            // Each key changes once a frame. What follows waits with it: otherwise keys held beside it, such as shift, would be released too early.
            if (Pressed.Contains(key) || Released.Contains(key))
                break;
            if (down)
            {
                if (Held.TryAdd(key, now + RepeatAfter))
                    Pressed.Add(key);
            }
            else if (Held.Remove(key))
                Released.Add(key);
        }
        ComingKeys.RemoveRange(0, taken);
    }
}
