namespace Engine;

/// <summary>What takes long to make or to draw may come some frames after it was asked for, so that the game goes on meanwhile.</summary>
public static class Pace
{
    /// <summary>Off where single frames are looked at: all is there in the frame that asks for it.</summary>
    public static bool IsSpread { get; set; }

    /// <summary>What is drawn is not seen yet: a loading screen lies before it.</summary>
    public static bool IsCovered { get; set; }

    static int owed = int.MinValue;

    /// <summary>Said in each frame by whoever has not yet made or drawn all that was asked for.</summary>
    public static void Owe() => owed = Clock.Frame;

    /// <summary>Something of what is seen is still to come.</summary>
    public static bool IsOwing => Clock.Frame - owed is 0 or 1;
}
