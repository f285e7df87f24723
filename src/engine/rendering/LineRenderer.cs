namespace Engine;

/// <summary>A soft ribbon along the way that the object has taken.</summary>
[StepIn(Phase.Particles)]
public sealed class TrailRenderer : QuadRenderer
{
    private const int Most = 64;

    private readonly Vector3[] _path = new Vector3[Most], _ordered = new Vector3[Most + 1];
    private readonly double[] _times = new double[Most];
    private readonly float[] _ages = new float[Most + 1];
    private int _first, _count;

    /// <summary>After how many seconds a point of the trail disappears.</summary>
    public float Time { get; set; } = 0.5f;
    public float Width { get; set; } = 1;

    /// <summary>The share of the width that is lost up to the end: 1 for a pointed tail.</summary>
    public float Taper { get; set; }

    /// <summary>The colour from the object (0) to the end of the trail (1).</summary>
    public Gradient Color { get; set; } = new((0, Engine.Color.White), (1, Engine.Color.White.WithAlpha(0)));

    public void Clear() => _count = 0;

    internal override void EngineDisabled() => Clear();

    internal override void EngineStep()
    {
        var now = SceneObject.World.Now;
        while (_count > 0 && now - _times[_first] > Time) Drop();
        var at = Transform.Position;
        // A new point is added only at some distance from the last: a few points give a curve as smooth as many.
        if (_count > 0 && (_path[(_first + _count - 1) % Most] - at).LengthSquared() < Width * Width * 0.01f) return;
        if (_count == Most) Drop();
        var next = (_first + _count++) % Most;
        (_path[next], _times[next]) = (at, now);

        void Drop() { _first = (_first + 1) % Most; _count--; }
    }

    internal override Mesh? Drawn => _count > 0 ? Something : null;

    internal override void Fill(IQuads to, in Eye eye, bool textured)
    {
        var now = SceneObject.World.Now;
        (_ordered[0], _ages[0]) = (Transform.Position, 0);
        for (var i = 0; i < _count; i++)
        {
            var from = (_first + _count - 1 - i) % Most;
            (_ordered[i + 1], _ages[i + 1]) = (_path[from], Math.Clamp((float)(now - _times[from]) / MathF.Max(Time, 1e-3f), 0, 1));
        }
        Strip(to, eye, textured, _ordered.AsSpan(0, _count + 1), _ages.AsSpan(0, _count + 1), Width, Color, Engine.Color.White, Taper);
    }
}

/// <summary>A line through points of the world.</summary>
public sealed class LineRenderer : QuadRenderer
{
    private float[] _along = [];

    /// <summary>The points of the line. They may be changed in place.</summary>
    public Vector3[] Points { get; set; } = [];
    public float Width { get; set; } = 0.1f;

    /// <summary>The share of the width that is lost up to the last point.</summary>
    public float Taper { get; set; }

    /// <summary>The colour from the first point to the last; white unless it is set.</summary>
    public Gradient? Color { get; set; }

    internal override Mesh? Drawn => Points.Length > 1 ? Something : null;

    internal override void Fill(IQuads to, in Eye eye, bool textured)
    {
        if (_along.Length != Points.Length) _along = new float[Points.Length];
        for (var i = 0; i < _along.Length; i++) _along[i] = i / (_along.Length - 1f);
        Strip(to, eye, textured, Points, _along, Width, Color, Engine.Color.White, Taper);
    }
}
