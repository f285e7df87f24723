namespace Engine;

/// <summary>The time of the current world. All values are seconds.</summary>
public static class Clock
{
    /// <summary>Game seconds that pass in a second.</summary>
    public static float Scale
    {
        get => World.CurrentOrNone?.TimeScale ?? 1;
        set => World.Current.TimeScale = Math.Max(0, value);
    }

    /// <summary>Lets the game nearly stand still for so many of its own seconds: a faster game is held for a shorter time.</summary>
    public static void Hold(float seconds) => World.Current.Held = MathF.Max(World.Current.Held, seconds);

    /// <summary>What <see cref="Delta"/> would be if nothing were held.</summary>
    public static float Flow => RealDelta * Scale;

    /// <summary>Game seconds of a fixed step.</summary>
    public static float FixedStep
    {
        get => World.CurrentOrNone?.FixedStep ?? 1 / 60f;
        set => World.Current.FixedStep = value;
    }

    public static float Now => (float)(World.CurrentOrNone?.Now ?? 0);
    public static float Delta => World.CurrentOrNone?.Delta ?? 0;
    public static float SmoothDelta => World.CurrentOrNone?.SmoothDelta ?? 0;
    /// <summary>For whatever is read: a faster game is not read faster.</summary>
    public static float ReadingDelta => MathF.Min(Delta, RealDelta);

    public static float RealNow => (float)(World.CurrentOrNone?.RealNow ?? 0);
    public static float RealDelta => World.CurrentOrNone?.RealDelta ?? 0;
    public static int Frame => World.CurrentOrNone?.Frame ?? 0;

    /// <summary>Moved by <see cref="World.Step(float)"/>, until a window puts the system's clock here.</summary>
    public static TimeProvider Device
    {
        get => World.CurrentOrNone?.Device ?? TimeProvider.System;
        set => World.Current.Device = value;
    }

    public static Task Delay(float realSeconds) =>
        World.Nearest?.Delay(realSeconds) ?? Task.Delay(TimeSpan.FromSeconds(Math.Max(0, realSeconds)));
}
