namespace Engine;

/// <summary>What takes long to make or to draw may come some frames after it was asked for, so that the game goes on meanwhile.</summary>
public static class Pace
{
    /// <summary>Off where single frames are looked at: all is there in the frame that asks for it.</summary>
    public static bool IsSpread { get; set; }

    /// <summary>What is drawn is not seen yet: a loading screen lies before it.</summary>
    public static bool IsCovered { get; set; }

    /// <summary>Longer than that nobody waits for a picture.</summary>
    const double MostSeconds = 4;

    static int owed = int.MinValue;
    static int lastHeld = int.MinValue / 2;
    static double heldSince = -1;

    /// <summary>Another page opens: the picture of the one before stays until all of the new one is there.</summary>
    public static void Hold()
    {
        if (IsSpread && !IsCovered && heldSince < 0)
            (heldSince, HeldFrom) = (Clock.RealNow, Clock.Frame);
    }

    /// <summary>Nobody has seen what came since then when he presses something in a frame that <see cref="IsHeld"/>.</summary>
    internal static int HeldFrom { get; private set; }

    /// <summary>A press that is heard now was made while the picture stayed.</summary>
    internal static bool IsHeld => IsHolding || Clock.Frame - lastHeld is 0 or 1;

    /// <summary>The picture of the page before is still seen.</summary>
    public static bool IsHolding => heldSince >= 0;

    /// <summary>Nobody sees what is drawn now, so that more of a frame can go into it.</summary>
    public static bool IsUnseen => IsCovered || heldSince >= 0;

    /// <summary>Whether the last picture stays for another frame. To be asked once, when all has been drawn.</summary>
    public static bool KeepsPicture()
    {
        if (heldSince >= 0)
            lastHeld = Clock.Frame;
        if (heldSince >= 0 && (owed != Clock.Frame || Clock.RealNow > heldSince + MostSeconds))
            heldSince = -1;
        return heldSince >= 0;
    }

    /// <summary>This frame is not the one for which the picture waits.</summary>
    public static bool IsOwed => owed == Clock.Frame;

    /// <summary>Said in each frame by whoever has not yet made or drawn all that was asked for.</summary>
    public static void Owe() => owed = Clock.Frame;

    /// <summary>Something of what is seen is still to come.</summary>
    public static bool IsOwing => Clock.Frame - owed is 0 or 1;
}
