namespace Engine;

/// <summary>Something flat that a canvas draws and that can be hit.</summary>
[NeedsRect]
public abstract class Graphic : Behaviour
{
    private readonly QuadList _quads = new();
    private bool _filled;

    public Color Color
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Refill();
        }
    } = Color.White;

    /// <summary>A second colour, multiplied with <see cref="Color"/>. Button states and lists that hide what is out of sight use it.</summary>
    public Color Tint { get; set; } = Color.White;

    /// <summary>The material; null means the shader "UI/Default".</summary>
    public Material? Material { get; set; }
    public bool RaycastTarget { get; set; } = true;

    /// <summary>The part of the outermost canvas in which the graphic is drawn, in the canvas's space.</summary>
    public Rect? Clip { get; set; }

    /// <summary>Whether the screen point hits this graphic.</summary>
    public virtual bool Raycast(Vector2 screen, Camera? camera) => RectTransform.Contains(screen, camera);

    /// <summary>Adds the graphic's corners in its own space, with its colour.</summary>
    protected abstract void Fill(QuadList quads);

    /// <summary>Has the corners made again before the graphic is next drawn.</summary>
    public void Refill() => _filled = false;

    /// <summary>Changes each time the corners are made, so that painters can keep what they made of them.</summary>
    internal int Version { get; private set; }

    internal QuadList Quads
    {
        get
        {
            if (_filled)
                return _quads;
            _filled = true;
            Version++;
            _quads.Clear();
            Fill(_quads);
            var components = SceneObject.Components;
            for (int i = 0; i < components.Count; i++)
                if (components[i] is GraphicEffect { Enabled: true } effect)
                    effect.Change(this, _quads);
            return _quads;
        }
    }

    /// <summary>The size that a layout gives the graphic unless told otherwise.</summary>
    internal virtual float NaturalSize(Axis axis) => 0;

    /// <summary>The size that the graphic needs at least.</summary>
    internal virtual float LeastSize(Axis axis) => 0;

    internal override void EngineRectChanged() => Refill();

    /// <summary>A graphic that is off hears nothing, and may have got another size meanwhile.</summary>
    internal override void EngineEnabled() => Refill();
}

/// <summary>Sits beside a graphic and changes its corners after each fill.</summary>
[NeedsRect]
public abstract class GraphicEffect : Behaviour
{
    public abstract void Change(Graphic graphic, QuadList quads);

    internal override void EngineEnabled() => Refill();
    internal override void EngineDisabled() => Refill();

    private protected void Refill()
    {
        if (SceneObject?.Get<Graphic>() is { } graphic)
            graphic.Refill();
    }
}

/// <summary>Draws copies of the corners behind them, moved to four sides.</summary>
public sealed class Outline : GraphicEffect
{
    public Color Color { get; set { field = value; Refill(); } } = Color.Black.WithAlpha(0.5f);
    public Vector2 Distance { get; set { field = value; Refill(); } } = new(1, -1);

    public override void Change(Graphic graphic, QuadList quads)
    {
        int count = quads.Corners.Count;
        if (count == 0)
            return;
        var source = quads.Corners.ToArray();
        var runs = quads.Runs.ToArray();
        quads.Clear();
        foreach (var (x, y) in ((int, int)[])[(1, 1), (1, -1), (-1, 1), (-1, -1), (0, 0)])
        {
            var by = new Vector3(Distance * new Vector2(x, y), 0);
            bool copy = x != 0;
            int run = 0;
            for (int i = 0; i < count; i++)
            {
                if (i == 0 && (runs.Length == 0 || runs[0].First > 0))
                    quads.Use(null);
                while (run < runs.Length && runs[run].First == i)
                    quads.Use(runs[run++].Texture);
                var v = source[i];
                v.Position += by;
                if (copy)
                    v.Color = Color.WithAlpha(Color.A * v.Color.A);
                quads.Corners.Add(v);
            }
        }
    }
}

/// <summary>Draws nothing but catches pointers.</summary>
public sealed class HitArea : Graphic
{
    protected override void Fill(QuadList q) { }
}
