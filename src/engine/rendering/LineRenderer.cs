namespace Engine;

/// <summary>A soft ribbon along the way that the object has taken.</summary>
[StepIn(Phase.Particles)]
public sealed class TrailRenderer : QuadRenderer
{
    const int Most = 64;

    readonly Vector3[] path = new Vector3[Most], ordered = new Vector3[Most + 1];
    readonly double[] times = new double[Most];
    readonly float[] ages = new float[Most + 1];
    int first, count;

    /// <summary>Seconds until a point of the way is gone.</summary>
    public float Time { get; set; } = 0.5f;
    public float Width { get; set; } = 1;

    /// <summary>From the object, 0, to the end of the trail, 1.</summary>
    public Gradient Color { get; set; } = new((0, Engine.Color.White), (1, Engine.Color.White.WithAlpha(0)));

    public void Clear() => count = 0;

    internal override void EngineDisabled() => Clear();

    internal override void EngineStep()
    {
        var now = SceneObject.World.Now;
        while (count > 0 && now - times[first] > Time) Drop();
        var at = Transform.Position;
        // A few points bend as smoothly as many.
        if (count > 0 && (path[(first + count - 1) % Most] - at).LengthSquared() < Width * Width * 0.01f) return;
        if (count == Most) Drop();
        var next = (first + count++) % Most;
        (path[next], times[next]) = (at, now);

        void Drop() { first = (first + 1) % Most; count--; }
    }

    internal override Mesh? Drawn => count > 0 ? Something : null;

    internal override void Fill(IQuads to, in Eye eye, bool textured)
    {
        var now = SceneObject.World.Now;
        (ordered[0], ages[0]) = (Transform.Position, 0);
        for (var i = 0; i < count; i++)
        {
            var from = (first + count - 1 - i) % Most;
            (ordered[i + 1], ages[i + 1]) = (path[from], Math.Clamp((float)(now - times[from]) / MathF.Max(Time, 1e-3f), 0, 1));
        }
        Strip(to, eye, textured, ordered.AsSpan(0, count + 1), ages.AsSpan(0, count + 1), Width, Color, Engine.Color.White);
    }
}

/// <summary>A line through points of the world.</summary>
public sealed class LineRenderer : QuadRenderer
{
    float[] along = [];

    /// <summary>Points may be written in place.</summary>
    public Vector3[] Points { get; set; } = [];
    public float Width { get; set; } = 0.1f;

    /// <summary>From the first point to the last; white unless set.</summary>
    public Gradient? Color { get; set; }

    internal override Mesh? Drawn => Points.Length > 1 ? Something : null;

    internal override void Fill(IQuads to, in Eye eye, bool textured)
    {
        if (along.Length != Points.Length) along = new float[Points.Length];
        for (var i = 0; i < along.Length; i++) along[i] = i / (along.Length - 1f);
        Strip(to, eye, textured, Points, along, Width, Color, Engine.Color.White);
    }
}
