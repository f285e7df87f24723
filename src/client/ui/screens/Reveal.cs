using Engine;

namespace KalnClient;

/// <summary>Timelines and movements of screens that show themselves bit by bit.</summary>
internal static class Reveal
{
    private sealed class Movement(Action<float> pose) : Track
    {
        public override void Evaluate(TimelinePlayer player, object? binding, double time) => pose((float)time);
    }

    /// <summary>Plays on the object; each call goes to the method of that name on one of its components.</summary>
    public static TimelinePlayer Timeline(SceneObject on, float seconds, Action<float>? pose = null, params ReadOnlySpan<(float At, string Method)> calls)
    {
        var track = new Movement(pose ?? (_ => { }));
        foreach (var (at, method) in calls) track.Markers.Add(new CallMarker(method) { Time = at });
        Timeline timeline = new() { Duration = seconds };
        timeline.Tracks.Add(track);
        var player = on.Add<TimelinePlayer>();
        player.Timeline = timeline;
        return player;
    }

    /// <summary>Comes down to its own size, a little below it on the way.</summary>
    /// <param name="share">Of the movement's time.</param>
    public static Vector3 Pop(float share, float from)
    {
        share = Math.Clamp(share, 0, 1);
        var over = MathF.Sin(share * MathF.PI) * 0.12f * share;
        var scale = 1 + (from - 1) * (1 - share) * (1 - share) - over;
        return new(scale, scale, 1);
    }

    /// <summary>How much is there of something that comes so many seconds after the start.</summary>
    public static float Fade(float time, float start, float seconds = 0.2f) => Math.Clamp((time - start) / seconds, 0, 1);
}
