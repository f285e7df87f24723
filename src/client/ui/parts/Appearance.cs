using Engine;

namespace KalnClient;

/// <summary>
/// The time at which something appeared, to ignore taps that were meant for what was there before. Frames are counted as well: a slow frame shows no more than a quick one, and taps that were made during it come with the next.
/// </summary>
internal readonly record struct Appearance(float At, int Frame)
{
    /// <summary>The time to read a question. Until then the second of two quick taps is no answer.</summary>
    private const float SecondsToRead = 0.5f;

    /// <summary>The time to read a question that a key has asked. The same key does many other things, so the question may come unexpectedly.</summary>
    private const float SecondsToUnderstand = 1;

    private const float SecondsBetweenTaps = 0.4f;

    /// <summary>
    /// The least number of frames. A tap from before the first visible frame arrives up to two frames later and is released in the one after. With more frames, answers would be lost on a slow machine.
    /// </summary>
    private const int LeastFrames = 4;

    public static Appearance Now => new(Clock.RealNow, Clock.Frame);
    public bool IsRead => HasLasted(SecondsToRead);
    public bool IsUnderstood => HasLasted(SecondsToUnderstand);

    /// <summary>Whether a tap was meant for what is visible now. Earlier it may be the second of two quick taps.</summary>
    public bool IsMeant => HasLasted(SecondsBetweenTaps);

    public bool HasLasted(float seconds) => Clock.RealNow >= At + seconds && Clock.Frame >= Frame + LeastFrames;
}
