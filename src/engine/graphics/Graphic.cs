namespace Engine;

public abstract class Graphic : Behaviour
{
    public Color Color { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>Belongs to button states and culling; multiplied with <see cref="Color"/>.</summary>
    public Color Tint { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Material? Material { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool RaycastTarget { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Rect? Clip { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>Whether the screen point hits this graphic.</summary>
    public virtual bool Raycast(Vector2 screen, Camera? camera) => throw Missing.Member();
    protected abstract void Fill(QuadList quads);
    public void Refill() => throw Missing.Member();
}

/// <summary>Sits beside a graphic and changes its corners after each fill.</summary>
public abstract class GraphicEffect : Behaviour
{
    public abstract void Change(Graphic graphic, QuadList quads);
}

public sealed class Outline : GraphicEffect
{
    public Color Color { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Vector2 Distance { get => throw Missing.Member(); set => throw Missing.Member(); }
    public override void Change(Graphic graphic, QuadList quads) => throw Missing.Member();
}

/// <summary>Draws nothing, is hit.</summary>
public sealed class HitArea : Graphic
{
    protected override void Fill(QuadList q) => throw Missing.Member();
}
