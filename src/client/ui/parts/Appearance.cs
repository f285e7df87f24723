using Engine;

namespace KalnClient;

/// <summary>When something came into sight. A frame that takes long shows no more than a short one, and taps made meanwhile come with the next.</summary>
internal readonly record struct Appearance(float At, int Frame)
{
    /// <summary>A question is read. Until then the second of two quick taps is no answer.</summary>
    private const float SecondsToRead = 0.5f;

    private const float SecondsBetweenTaps = 0.4f;

    /// <summary>A tap that was made before the first frame was seen arrives up to two frames later, and is let go in the one after. More would lose answers on a slow machine.</summary>
    private const int LeastFrames = 4;

    public static Appearance Now => new(Clock.RealNow, Clock.Frame);
    public bool IsRead => HasLasted(SecondsToRead);

    /// <summary>Whoever taps now means what is there by now. Before, it may be the second of two quick taps that meant one step.</summary>
    public bool IsMeant => HasLasted(SecondsBetweenTaps);

    public bool HasLasted(float seconds) => Clock.RealNow >= At + seconds && Clock.Frame >= Frame + LeastFrames;
}
