namespace Engine;

/// <summary>A smooth curve through its keys that never leaves the range between two neighbouring values. Before the first key and after the last it stays level.</summary>
public sealed class Curve
{
    private readonly (float Time, float Value)[] _keys;
    private readonly float[] _slopes;

    public Curve(params (float Time, float Value)[] keys)
    {
        _keys = [.. keys.OrderBy(k => k.Time)];
        _slopes = new float[keys.Length];
        for (var i = 0; i < keys.Length; i++)
        {
            var (before, after) = (Slope(i - 1), Slope(i));
            // The harmonic mean keeps the curve between its keys; a key higher or lower than both neighbours is a level top.
            _slopes[i] = i == 0 ? after : i == keys.Length - 1 ? before : before * after <= 0 ? 0 : 2 * before * after / (before + after);
        }
    }

    public int Count => _keys.Length;

    /// <summary>Time of the last key.</summary>
    public float End => _keys.Length == 0 ? 0 : _keys[^1].Time;

    public float At(float time)
    {
        if (_keys.Length == 0) return 0;
        if (!(time > _keys[0].Time)) return _keys[0].Value;
        if (time >= _keys[^1].Time) return _keys[^1].Value;
        var i = 1;
        while (_keys[i].Time <= time) i++;
        var (a, b) = (_keys[i - 1], _keys[i]);
        var length = b.Time - a.Time;
        var t = (time - a.Time) / length;
        var (t2, t3) = (t * t, t * t * t);
        return (2 * t3 - 3 * t2 + 1) * a.Value + (t3 - 2 * t2 + t) * length * _slopes[i - 1] + (3 * t2 - 2 * t3) * b.Value + (t3 - t2) * length * _slopes[i];
    }

    /// <summary>A straight line over the times 0 to 1.</summary>
    public static Curve Linear(float from, float to) => new((0, from), (1, to));

    private float Slope(int i) => i < 0 || i + 1 >= _keys.Length || _keys[i + 1].Time <= _keys[i].Time ? 0 : (_keys[i + 1].Value - _keys[i].Value) / (_keys[i + 1].Time - _keys[i].Time);
}

public sealed class Gradient(params (float Time, Color Color)[] keys)
{
    internal (float Time, Color Color)[] Keys => keys;

    /// <summary>White for a gradient without keys.</summary>
    public Color At(float time)
    {
        if (keys.Length == 0) return Color.White;
        for (var i = 0; i < keys.Length; i++)
            if (time < keys[i].Time)
                return i == 0 ? keys[0].Color : Color.Lerp(keys[i - 1].Color, keys[i].Color, (time - keys[i - 1].Time) / (keys[i].Time - keys[i - 1].Time));
        return keys[^1].Color;
    }
}

/// <summary>A smooth path. Two nodes give a line, three a quadratic curve; of four or more, the first and last are control points only.</summary>
public sealed class SplinePath
{
    private const int Steps = 16;
    private readonly Vector3[] _nodes;

    /// <summary>Distances from the start at equal steps of the curve's parameter, so that equal fractions become equal distances.</summary>
    private readonly float[] _distances;

    public SplinePath(IReadOnlyList<Vector3> nodes)
    {
        _nodes = [.. nodes];
        _distances = new float[Pieces * Steps + 1];
        var last = Point(0);
        for (var i = 1; i < _distances.Length; i++)
        {
            var next = Point(i / (float)Steps);
            _distances[i] = _distances[i - 1] + Vector3.Distance(last, next);
            last = next;
        }
    }

    public float Length => _distances[^1];

    /// <summary>The point after a fraction of the path's length.</summary>
    public Vector3 At(float fraction)
    {
        var way = Math.Clamp(fraction, 0, 1) * Length;
        var at = Array.BinarySearch(_distances, way);
        if (at >= 0) return Point(at / (float)Steps);
        at = Math.Min(~at, _distances.Length - 1);
        if (at == 0) return Point(0);
        var (a, b) = (_distances[at - 1], _distances[at]);
        return Point((at - 1 + (b > a ? (way - a) / (b - a) : 0)) / Steps);
    }

    private int Pieces => _nodes.Length < 4 ? 1 : _nodes.Length - 3;

    /// <summary>A point by the curve's parameter, which grows by 1 from node to node.</summary>
    private Vector3 Point(float t)
    {
        switch (_nodes.Length)
        {
            case 0: return Vector3.Zero;
            case 1: return _nodes[0];
            case 2: return Vector3.Lerp(_nodes[0], _nodes[1], t);
            case 3: return (1 - t) * (1 - t) * _nodes[0] + 2 * t * (1 - t) * _nodes[1] + t * t * _nodes[2];
        }
        var i = Math.Min((int)t, Pieces - 1);
        t -= i;
        var (a, b, c, d) = (_nodes[i], _nodes[i + 1], _nodes[i + 2], _nodes[i + 3]);
        return 0.5f * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * (t * t) + (3 * b - 3 * c + d - a) * (t * t * t));
    }
}
