namespace Engine;

/// <summary>What takes long to make or to draw may come some frames after it was asked for, so that the game goes on meanwhile.</summary>
public static class Pace
{
    /// <summary>Off where single frames are looked at: all is there in the frame that asks for it.</summary>
    public static bool IsSpread { get; set; }

    /// <summary>What is drawn is not seen yet: a loading screen lies before it.</summary>
    public static bool IsCovered { get; set; }

    /// <summary>Longer than that nobody waits for a picture.</summary>
    private const double MostSeconds = 4;

    private static int _owed = int.MinValue;
    private static int _lastHeld = int.MinValue / 2;
    private static double _heldSince = -1;

    /// <summary>Another page opens: the picture of the one before stays until all of the new one is there.</summary>
    public static void Hold()
    {
        if (IsSpread && !IsCovered && _heldSince < 0)
            (_heldSince, HeldFrom) = (Clock.RealNow, Clock.Frame);
    }

    /// <summary>Nobody has seen what came since then when he presses something in a frame that <see cref="IsHeld"/>.</summary>
    internal static int HeldFrom { get; private set; }

    /// <summary>A press that is heard now was made while the picture stayed.</summary>
    internal static bool IsHeld => IsHolding || Clock.Frame - _lastHeld is 0 or 1;

    /// <summary>The picture of the page before is still seen.</summary>
    public static bool IsHolding => _heldSince >= 0;

    /// <summary>Nobody sees what is drawn now, so that more of a frame can go into it.</summary>
    public static bool IsUnseen => IsCovered || _heldSince >= 0;

    /// <summary>Whether the last picture stays for another frame. To be asked once, when all has been drawn.</summary>
    public static bool KeepsPicture()
    {
        if (_heldSince >= 0)
            _lastHeld = Clock.Frame;
        if (_heldSince >= 0 && (_owed != Clock.Frame || Clock.RealNow > _heldSince + MostSeconds))
            _heldSince = -1;
        return _heldSince >= 0;
    }

    /// <summary>This frame is not the one for which the picture waits.</summary>
    public static bool IsOwed => _owed == Clock.Frame;

    /// <summary>Said in each frame by whoever has not yet made or drawn all that was asked for.</summary>
    public static void Owe() => _owed = Clock.Frame;

    /// <summary>Something of what is seen is still to come.</summary>
    public static bool IsOwing => Clock.Frame - _owed is 0 or 1;
}
