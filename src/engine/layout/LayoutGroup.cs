namespace Engine;

/// <summary>Places its children; subclass it for a layout of your own.</summary>
public abstract class LayoutGroup : Behaviour
{
    public Edges Padding { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Align ChildAlignment { get => throw Missing.Member(); set => throw Missing.Member(); }
    protected List<RectTransform> Children => throw Missing.Member();

    /// <summary>Minimum and preferred size.</summary>
    protected virtual Vector2 Measure(Axis axis) => throw Missing.Member();
    protected virtual void Arrange(Axis axis) => throw Missing.Member();
}

/// <summary>Sizes left null come from the object's other components.</summary>
public sealed class LayoutElement : Behaviour
{
    public bool Ignore { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float? MinWidth { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float? MinHeight { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float? PreferredWidth { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float? PreferredHeight { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float? FlexibleWidth { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float? FlexibleHeight { get => throw Missing.Member(); set => throw Missing.Member(); }
}

/// <summary>Its own size follows the preferred size.</summary>
public sealed class FitContent : Behaviour
{
    public bool Width { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool Height { get => throw Missing.Member(); set => throw Missing.Member(); }
}
