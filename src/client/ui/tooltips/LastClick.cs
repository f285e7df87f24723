using Engine;

namespace KalnClient;

/// <summary>Remembers where the mouse was last pressed. While it rests there it opens no tooltip, even if the hand trembles.</summary>
internal sealed class LastClick
{
    /// <summary>The distance in pixels within which the mouse counts as resting.</summary>
    internal const float Trembling = 6;

    private Vector2? _at;

    /// <summary>Whether the mouse is still. Has to be called once a frame.</summary>
    /// <returns>True while the mouse is pressed or has not left the place since then.</returns>
    public bool IsStill()
    {
        if (Devices.Fingers.Count > 0) _at = Devices.Pointer;
        else if (_at is { } at && Vector2.Distance(at, Devices.Pointer) > Trembling) _at = null;
        return _at != null;
    }
}
