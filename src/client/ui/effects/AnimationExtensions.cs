using Engine;

namespace KalnClient;

public static class AnimationExtensions
{
    /// <summary>Shows the first frame of the clip without playing it.</summary>
    public static void SampleFirstFrameAndStop(this ClipPlayer animation)
    {
        var wasEnabled = animation.Enabled;
        animation.Enabled = true;
        animation.Stop();
        animation.Play();
        animation.Sample();
        animation.Stop();
        animation.Enabled = wasEnabled;
    }

    /// <summary>Plays the clip forwards from its present position, also after it was played backwards.</summary>
    public static void PlayForward(this ClipPlayer animation)
    {
        if (animation.Clip is not { } clip || animation[clip.Name] is not { } state) return;
        // After playing backwards, the time may lie before the clip's beginning.
        state.NormalizedTime = MathF.Max(state.NormalizedTime, 0);
        state.Speed = 1;
        animation.Play();
    }

    /// <inheritdoc cref="PlayForward"/>
    public static void PlayBackward(this ClipPlayer animation)
    {
        if (animation.Clip is not { } clip || animation[clip.Name] is not { } state) return;
        state.NormalizedTime = MathF.Min(state.NormalizedTime, 1);
        state.Speed = -1;
        animation.Play();
    }
}

public static class TimelineExtensions
{
    /// <summary>The name of tracks that were only needed while their timeline was made.</summary>
    private const string FreedTrack = "REMOVE_ME";

    /// <summary>Binds all tracks with a name to a target; null removes the binding.</summary>
    public static void SetBinding(this TimelinePlayer player, string bindingName, object? target)
    {
        foreach (var track in player.Timeline?.Tracks ?? [])
            if (track.Name == bindingName) player.SetBinding(track, target);
    }

    public static void FreeBindings(this TimelinePlayer player) => player.SetBinding(FreedTrack, null);

    public static void EvaluateLastFrameAndStop(this TimelinePlayer timeline) => EvaluateAndStop(timeline, timeline.Duration);
    public static void EvaluateFirstFrameAndStop(this TimelinePlayer timeline) => EvaluateAndStop(timeline, 0);

    private static void EvaluateAndStop(TimelinePlayer timeline, double time)
    {
        timeline.Time = time;
        timeline.Evaluate();
        timeline.Stop();
    }
}
