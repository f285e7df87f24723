namespace Engine;

public enum ScrollEdge
{
    Elastic,
    Clamped,
    Free,
}

[NeedsRect]
public class ScrollRect : Behaviour, IPotentialDrag, IBeginDrag, IDrag, IEndDrag, IScroll
{
    public RectTransform Content { get => throw Missing.Member(); set => throw Missing.Member(); }
    public RectTransform Viewport { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool Horizontal { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool Vertical { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool Inertia { get => throw Missing.Member(); set => throw Missing.Member(); }
    public ScrollEdge Edge { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float Elasticity { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float Deceleration { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>Canvas units a second.</summary>
    public Vector2 Velocity { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>1 is the top and the right.</summary>
    public Vector2 NormalizedPosition { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>Once in the late step of a frame that moved the content.</summary>
    public Signal<Vector2> Changed => throw Missing.Member();

    public virtual void OnPotentialDrag(PointerEvent e) => throw Missing.Member();
    public virtual void OnBeginDrag(PointerEvent e) => throw Missing.Member();
    public virtual void OnDrag(PointerEvent e) => throw Missing.Member();
    public virtual void OnEndDrag(PointerEvent e) => throw Missing.Member();
    public virtual void OnScroll(PointerEvent e) => throw Missing.Member();
}
