namespace Engine;

/// <summary>Runs smoothly through its keys and never beyond the values of two neighbours. Before the first and after the last it stays level.</summary>
public sealed class Curve
{
    readonly (float Time, float Value)[] keys;
    readonly float[] slopes;

    public Curve(params (float Time, float Value)[] keys)
    {
        this.keys = [.. keys.OrderBy(k => k.Time)];
        slopes = new float[keys.Length];
        for (var i = 0; i < keys.Length; i++)
        {
            var (before, after) = (Slope(i - 1), Slope(i));
            // The harmonic mean keeps the curve between its keys; a key higher or lower than both neighbours is a level top.
            slopes[i] = i == 0 ? after : i == keys.Length - 1 ? before : before * after <= 0 ? 0 : 2 * before * after / (before + after);
        }
    }

    public int Count => keys.Length;

    /// <summary>Time of the last key.</summary>
    public float End => keys.Length == 0 ? 0 : keys[^1].Time;

    public float At(float time)
    {
        if (keys.Length == 0) return 0;
        if (!(time > keys[0].Time)) return keys[0].Value;
        if (time >= keys[^1].Time) return keys[^1].Value;
        var i = 1;
        while (keys[i].Time <= time) i++;
        var (a, b) = (keys[i - 1], keys[i]);
        var length = b.Time - a.Time;
        var t = (time - a.Time) / length;
        var (t2, t3) = (t * t, t * t * t);
        return (2 * t3 - 3 * t2 + 1) * a.Value + (t3 - 2 * t2 + t) * length * slopes[i - 1] + (3 * t2 - 2 * t3) * b.Value + (t3 - t2) * length * slopes[i];
    }

    /// <summary>Straight, over the times 0 to 1.</summary>
    public static Curve Linear(float from, float to) => new((0, from), (1, to));

    float Slope(int i) => i < 0 || i + 1 >= keys.Length || keys[i + 1].Time <= keys[i].Time ? 0 : (keys[i + 1].Value - keys[i].Value) / (keys[i + 1].Time - keys[i].Time);
}

public sealed class Gradient(params (float Time, Color Color)[] keys)
{
    internal (float Time, Color Color)[] Keys => keys;

    /// <summary>White without keys.</summary>
    public Color At(float time)
    {
        if (keys.Length == 0) return Color.White;
        for (var i = 0; i < keys.Length; i++)
            if (time < keys[i].Time)
                return i == 0 ? keys[0].Color : Color.Lerp(keys[i - 1].Color, keys[i].Color, (time - keys[i - 1].Time) / (keys[i].Time - keys[i - 1].Time));
        return keys[^1].Color;
    }
}

/// <summary>Two nodes give a line, three a quadratic curve; of four or more, the first and last are control points only.</summary>
public sealed class SplinePath
{
    const int Steps = 16;
    readonly Vector3[] nodes;

    /// <summary>Distance from the start at equal steps of the curve's own measure, so that equal fractions are equal ways.</summary>
    readonly float[] distances;

    public SplinePath(IReadOnlyList<Vector3> nodes)
    {
        this.nodes = [.. nodes];
        distances = new float[Pieces * Steps + 1];
        var last = Point(0);
        for (var i = 1; i < distances.Length; i++)
        {
            var next = Point(i / (float)Steps);
            distances[i] = distances[i - 1] + Vector3.Distance(last, next);
            last = next;
        }
    }

    public float Length => distances[^1];

    /// <summary>The point after this fraction of the way.</summary>
    public Vector3 At(float fraction)
    {
        var way = Math.Clamp(fraction, 0, 1) * Length;
        var at = Array.BinarySearch(distances, way);
        if (at >= 0) return Point(at / (float)Steps);
        at = Math.Min(~at, distances.Length - 1);
        if (at == 0) return Point(0);
        var (a, b) = (distances[at - 1], distances[at]);
        return Point((at - 1 + (b > a ? (way - a) / (b - a) : 0)) / Steps);
    }

    int Pieces => nodes.Length < 4 ? 1 : nodes.Length - 3;

    /// <summary>One unit a piece.</summary>
    Vector3 Point(float t)
    {
        switch (nodes.Length)
        {
            case 0: return Vector3.Zero;
            case 1: return nodes[0];
            case 2: return Vector3.Lerp(nodes[0], nodes[1], t);
            case 3: return (1 - t) * (1 - t) * nodes[0] + 2 * t * (1 - t) * nodes[1] + t * t * nodes[2];
        }
        var i = Math.Min((int)t, Pieces - 1);
        t -= i;
        var (a, b, c, d) = (nodes[i], nodes[i + 1], nodes[i + 2], nodes[i + 3]);
        return 0.5f * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * (t * t) + (3 * b - 3 * c + d - a) * (t * t * t));
    }
}
