namespace Engine;

public static class Clock
{
    public static float Scale { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>Game seconds of a fixed step.</summary>
    public static float FixedStep { get => throw Missing.Member(); set => throw Missing.Member(); }

    public static float Now => throw Missing.Member();
    public static float Delta => throw Missing.Member();
    public static float SmoothDelta => throw Missing.Member();
    public static float RealNow => throw Missing.Member();
    public static float RealDelta => throw Missing.Member();
    public static int Frame => throw Missing.Member();

    /// <summary>Moved by <see cref="World.Step"/>, until a window puts the system's clock here.</summary>
    public static TimeProvider Device { get => throw Missing.Member(); set => throw Missing.Member(); }
    public static Task Delay(float realSeconds) => throw Missing.Member();
}
