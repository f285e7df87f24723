namespace Engine;

/// <summary>A component whose settings matter for the layout: each change has it computed again.</summary>
public abstract class LayoutPart : Behaviour
{
    internal override void EngineEnabled() => Layout.MarkDirty(RectTransform);
    internal override void EngineDisabled() => Layout.MarkDirty(RectTransform);

    private protected void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        if (SceneObject is not null)
            Layout.MarkDirty(RectTransform);
    }
}

/// <summary>Places its children; subclass it for a layout of your own. While disabled it leaves them where they are.</summary>
[NeedsRect]
public abstract class LayoutGroup : LayoutPart
{
    private readonly List<RectTransform> _children = [];
    private readonly SizeRange[] _measured = new SizeRange[2];

    public Edges Padding { get; set => Set(ref field, value); }
    public Align ChildAlignment { get; set => Set(ref field, value); }

    /// <summary>The children that take part: active ones that are not ignored.</summary>
    protected List<RectTransform> Children => _children;

    /// <summary>The least and the preferred size of the group.</summary>
    protected virtual Vector2 Measure(Axis axis) => new(Around(axis));

    /// <summary>Places the children along an axis, horizontally first. The group's own size is final by then.</summary>
    protected virtual void Arrange(Axis axis) { }

    /// <summary>The group's share in the room that is left over; asked after <see cref="Measure"/>.</summary>
    private protected virtual float Flexible(Axis axis) => 0;

    /// <summary>Places a child at a distance from the left or upper edge. Without a size it keeps its own.</summary>
    protected static void Put(RectTransform child, Axis axis, float at, float? size = null) => child.PutAlong(axis, at, size);

    /// <summary>Where content of a certain size begins, given padding and alignment.</summary>
    protected float StartOf(Axis axis, float content) =>
        (axis == Axis.Horizontal ? Padding.Left : Padding.Top) + (RectTransform.Rect.Along(axis) - content - Around(axis)) * AlignmentOn(axis);

    /// <summary>The alignment from 0 to 1, from left to right or from top to bottom.</summary>
    protected float AlignmentOn(Axis axis) => (axis == Axis.Horizontal ? (int)ChildAlignment % 3 : (int)ChildAlignment / 3) * 0.5f;

    /// <summary>The padding of both sides together.</summary>
    protected float Around(Axis axis) => axis == Axis.Horizontal ? Padding.Horizontal : Padding.Vertical;

    internal SizeRange Measured(Axis axis) => _measured[(int)axis];

    internal void TellMeasure(Axis axis)
    {
        var size = Measure(axis);
        _measured[(int)axis] = new SizeRange(size.X, MathF.Max(size.X, size.Y), Flexible(axis));
    }

    internal void TellArrange(Axis axis) => Arrange(axis);

    internal void Gather()
    {
        _children.Clear();
        var all = Transform.Children;
        for (int i = 0; i < all.Count; i++)
            if (all[i] is RectTransform child && child.SceneObject.ActiveSelf && child.SceneObject.Get<LayoutElement>() is not { Enabled: true, Ignore: true })
                _children.Add(child);
    }

    internal override void EngineRectChanged() => LayoutQueue.Resized(RectTransform);
}

/// <summary>Tells groups how large its object wants to be. Sizes left null come from the object's other components.</summary>
[NeedsRect]
public sealed class LayoutElement : LayoutPart
{
    /// <summary>Whether the group around the object leaves it alone.</summary>
    public bool Ignore { get; set => Set(ref field, value); }
    public float? MinWidth { get; set => Set(ref field, value); }
    public float? MinHeight { get; set => Set(ref field, value); }
    public float? PreferredWidth { get; set => Set(ref field, value); }
    public float? PreferredHeight { get; set => Set(ref field, value); }

    /// <summary>The object's share in the room that is left over.</summary>
    public float? FlexibleWidth { get; set => Set(ref field, value); }
    public float? FlexibleHeight { get; set => Set(ref field, value); }
}

/// <summary>Gives its own object the size that the layout prefers.</summary>
[NeedsRect]
public sealed class FitContent : LayoutPart
{
    public bool Width { get; set => Set(ref field, value); }
    public bool Height { get; set => Set(ref field, value); }
}
