using Engine;

namespace KalnClient;

/// <summary>Timelines and animations for screens that appear step by step.</summary>
internal static class Reveal
{
    private sealed class Movement(Action<float> pose) : Track
    {
        public override void Evaluate(TimelinePlayer player, object? binding, double time) => pose((float)time);
    }

    /// <summary>Plays a timeline on an object. Each call runs the method of that name on one of the object's components.</summary>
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

    /// <summary>The scale of an element that lands. It shrinks to a little below its own size, and then grows back.</summary>
    /// <param name="share">The time as a share of the animation.</param>
    public static Vector3 Pop(float share, float from)
    {
        share = Math.Clamp(share, 0, 1);
        var over = MathF.Sin(share * MathF.PI) * 0.12f * share;
        var scale = 1 + (from - 1) * (1 - share) * (1 - share) - over;
        return new(scale, scale, 1);
    }

    /// <summary>The opacity of an element that begins to appear at a certain time.</summary>
    public static float Fade(float time, float start, float seconds = 0.2f) => Math.Clamp((time - start) / seconds, 0, 1);
}
