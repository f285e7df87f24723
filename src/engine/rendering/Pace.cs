namespace Engine;

/// <summary>Spreads slow work over several frames: something that takes long to make or to draw may appear a little later, so that the game runs on.</summary>
public static class Pace
{
    /// <summary>Whether work is spread at all. Off where single frames are looked at: everything is then there in the frame that asks for it.</summary>
    public static bool IsSpread { get; set; }

    /// <summary>Whether a loading screen covers the scene, so that nobody sees what is drawn.</summary>
    public static bool IsCovered { get; set; }

    /// <summary>The most seconds for which a new page may keep the old picture.</summary>
    private const double MostSeconds = 4;

    private static int _owed = int.MinValue;
    private static int _lastHeld = int.MinValue / 2;
    private static double _heldSince = -1;

    /// <summary>Called when another page opens: the old page's picture stays until all of the new one is ready.</summary>
    public static void Hold()
    {
        if (IsSpread && !IsCovered && _heldSince < 0)
            (_heldSince, HeldFrom) = (Clock.RealNow, Clock.Frame);
    }

    /// <summary>The first frame of the present or last wait. A press in a frame that <see cref="IsHeld"/> can't have been aimed at what came after it.</summary>
    internal static int HeldFrom { get; private set; }

    /// <summary>Whether a press that is handled now was made while the old picture was still shown.</summary>
    internal static bool IsHeld => IsHolding || Clock.Frame - _lastHeld is 0 or 1;

    /// <summary>Whether the old page's picture is still shown.</summary>
    public static bool IsHolding => _heldSince >= 0;

    /// <summary>Whether nobody sees what is drawn now, so that more work can be done in a frame.</summary>
    public static bool IsUnseen => IsCovered || _heldSince >= 0;

    /// <summary>Whether the old picture stays for another frame. Asked once a frame, after drawing.</summary>
    public static bool KeepsPicture()
    {
        if (_heldSince >= 0)
            _lastHeld = Clock.Frame;
        if (_heldSince >= 0 && (_owed != Clock.Frame || Clock.RealNow > _heldSince + MostSeconds))
            _heldSince = -1;
        return _heldSince >= 0;
    }

    /// <summary>Whether something is missing in this frame, so that the new picture can't be shown yet.</summary>
    public static bool IsOwed => _owed == Clock.Frame;

    /// <summary>Called in each frame by code that has not yet made or drawn all that was asked for.</summary>
    public static void Owe() => _owed = Clock.Frame;

    /// <summary>Whether something on the screen is still being made.</summary>
    public static bool IsOwing => Clock.Frame - _owed is 0 or 1;
}
