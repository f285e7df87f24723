namespace Engine;

public enum WrapMode
{
    Once,
    Loop,
    PingPong,
    Hold,
}

public sealed class Clip : Asset
{
    public Clip(string name, float length)
    {
        Name = name;
        Length = length;
    }

    public float Length { get; }
    public WrapMode Wrap { get; set; }

    /// <summary>Puts the object into the clip's pose for a time.</summary>
    public Action<Transform, float>? Pose { get; set; }

    /// <summary>Methods to call on the player's object when a time is passed, in both playing directions.</summary>
    public List<(float Time, string Method, object? Argument)> Events { get; } = [];

    /// <summary>The time within the clip after this many seconds of playing.</summary>
    internal float Fold(float time, WrapMode wrap)
    {
        if (Length <= 0) return 0;
        if (wrap == WrapMode.Loop) return time - MathF.Floor(time / Length) * Length;
        if (wrap != WrapMode.PingPong) return Math.Clamp(time, 0, Length);
        time -= MathF.Floor(time / (2 * Length)) * 2 * Length;
        return time <= Length ? time : 2 * Length - time;
    }

    /// <summary>
    /// Adds the events between two times of playing, in the order in which they are passed. An event at the later time is left to the next call, except at the end of a clip that stops there. When playing starts from that end again, the event is added once more.
    /// </summary>
    internal void Passed(float from, float to, WrapMode wrap, bool first, List<(float At, string Method, object? Argument)> result)
    {
        if (Events.Count == 0) return;
        var begin = result.Count;
        var ahead = to >= from;
        if (wrap is WrapMode.Once or WrapMode.Hold || Length <= 0)
        {
            foreach (var (time, method, argument) in Events)
                if (ahead
                        ? time < Length ? time >= from && time < to : to >= Length && (from < Length || first && from <= Length)
                        : time > 0 ? time <= from && time > to : to <= 0 && (from > 0 || first && from >= 0))
                    result.Add((time, method, argument));
        }
        else
        {
            var cycle = wrap == WrapMode.Loop ? Length : 2 * Length;
            var high = Math.Max(from, to);
            for (var k = MathF.Floor(Math.Min(from, to) / cycle); k * cycle <= high; k++)
                foreach (var (time, method, argument) in Events)
                {
                    // An event at the very end still belongs to the round that ends.
                    Add(k * cycle + Math.Min(time, cycle * 0.99999f));
                    if (wrap == WrapMode.PingPong && time > 0 && time < Length) Add((k + 1) * cycle - time);

                    void Add(float at)
                    {
                        if (ahead ? at >= from && at < to : at <= from && at > to) result.Add((at, method, argument));
                    }
                }
        }
        // The events are few and nearly in order. Those of the same time keep their order.
        for (var i = begin + 1; i < result.Count; i++)
        {
            var (one, at) = (result[i], i);
            for (; at > begin && (ahead ? result[at - 1].At > one.At : result[at - 1].At < one.At); at--) result[at] = result[at - 1];
            result[at] = one;
        }
    }
}
