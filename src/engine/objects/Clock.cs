namespace Engine;

/// <summary>The time of the current world. All values are seconds.</summary>
public static class Clock
{
    /// <summary>How many seconds pass in the game while one passes in reality.</summary>
    public static float Scale
    {
        get => World.CurrentOrNone?.TimeScale ?? 1;
        set => World.Current.TimeScale = Math.Max(0, value);
    }

    /// <summary>Slows the game nearly to a standstill for some seconds of game time; in a faster game that takes less real time.</summary>
    public static void Hold(float seconds) => World.Current.Held = MathF.Max(World.Current.Held, seconds);

    /// <summary>What <see cref="Delta"/> would be without <see cref="Hold"/>.</summary>
    public static float Flow => RealDelta * Scale;

    /// <summary>The length of a fixed step in game seconds.</summary>
    public static float FixedStep
    {
        get => World.CurrentOrNone?.FixedStep ?? 1 / 60f;
        set => World.Current.FixedStep = value;
    }

    public static float Now => (float)(World.CurrentOrNone?.Now ?? 0);
    public static float Delta => World.CurrentOrNone?.Delta ?? 0;
    public static float SmoothDelta => World.CurrentOrNone?.SmoothDelta ?? 0;
    /// <summary>The time that passes for text which somebody reads: it does not run faster when the game does.</summary>
    public static float ReadingDelta => MathF.Min(Delta, RealDelta);

    public static float RealNow => (float)(World.CurrentOrNone?.RealNow ?? 0);
    public static float RealDelta => World.CurrentOrNone?.RealDelta ?? 0;
    public static int Frame => World.CurrentOrNone?.Frame ?? 0;

    /// <summary>The clock of the device. Without a window <see cref="World.Step(float)"/> moves it; a window puts the system's clock here.</summary>
    public static TimeProvider Device
    {
        get => World.CurrentOrNone?.Device ?? TimeProvider.System;
        set => World.Current.Device = value;
    }

    public static Task Delay(float realSeconds) =>
        World.Nearest?.Delay(realSeconds) ?? Task.Delay(TimeSpan.FromSeconds(Math.Max(0, realSeconds)));
}
