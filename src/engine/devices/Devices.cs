namespace Engine;

public enum TouchPhase
{
    Began,
    Moved,
    Stationary,
    Ended,
    Cancelled,
}

public readonly record struct Finger(int Id, Vector2 Position, TouchPhase Phase);

/// <summary>Filled by the window; tests call <c>Simulate</c>.</summary>
public static class Devices
{
    public static IReadOnlyList<Finger> Fingers => throw Missing.Member();
    public static Vector2 Pointer => throw Missing.Member();
    public static string Typed => throw Missing.Member();

    public static bool KeyHeld(Key key) => throw Missing.Member();
    public static bool KeyPressed(Key key) => throw Missing.Member();
    public static bool KeyReleased(Key key) => throw Missing.Member();
    public static void Simulate(Finger finger) => throw Missing.Member();
    public static void Simulate(Key key, bool down) => throw Missing.Member();

    public static string Clipboard { get => throw Missing.Member(); set => throw Missing.Member(); }
    public static float Brightness { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>-1 when there is none.</summary>
    public static float Battery => throw Missing.Member();
    public static int MemoryMb => throw Missing.Member();
    public static int Cores => throw Missing.Member();
    public static string Model => throw Missing.Member();
    public static string Processor => throw Missing.Member();
    public static string GraphicsCard => throw Missing.Member();
    public static string OperatingSystem => throw Missing.Member();
}
