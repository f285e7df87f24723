using Engine;

namespace KalnClient;

/// <summary>A mouse that stays where it has clicked asks for nothing, though the hand on it trembles.</summary>
internal sealed class LastClick
{
    /// <summary>In pixels.</summary>
    internal const float Trembling = 6;

    private Vector2? _at;

    /// <summary>To be asked once a frame.</summary>
    /// <returns>Whether the mouse is pressed, or has not left the place since.</returns>
    public bool IsStill()
    {
        if (Devices.Fingers.Count > 0) _at = Devices.Pointer;
        else if (_at is { } at && Vector2.Distance(at, Devices.Pointer) > Trembling) _at = null;
        return _at != null;
    }
}
