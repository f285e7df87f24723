/*
 * Lines up children along the axis given by the subclass and fits each one separately across it.
 * Measure adds sizes up along the line, takes the largest across it, and leaves the flexible total
 * in a field for Flexible to read. Arrange needs those totals for the same axis; along the line it
 * shrinks the children, shares out the surplus or shifts the whole row.
 */
namespace Engine;

/// <summary>Places its children in a row or column. When there is too little room, they shrink from their preferred towards their least sizes.</summary>
public abstract class LineLayout(Axis along) : LayoutGroup
{
    private readonly float[] _flexible = new float[2];

    public float Spacing { get; set => Set(ref field, value); }

    /// <summary>Whether the layout sets the widths of the children; otherwise they keep their own. The same goes for heights.</summary>
    public bool ControlWidth { get; set => Set(ref field, value); } = true;
    public bool ControlHeight { get; set => Set(ref field, value); } = true;

    /// <summary>Whether all children share the room that is left over.</summary>
    public bool ExpandWidth { get; set => Set(ref field, value); }
    public bool ExpandHeight { get; set => Set(ref field, value); }

    protected override Vector2 Measure(Axis axis)
    {
        SizeRange total = default;
        foreach (var child in Children)
        {
            var s = SizeOf(child, axis);
            total = axis == along
                ? new SizeRange(total.Min + s.Min, total.Preferred + s.Preferred, total.Flexible + s.Flexible)
                : new SizeRange(MathF.Max(total.Min, s.Min), MathF.Max(total.Preferred, s.Preferred), MathF.Max(total.Flexible, s.Flexible));
        }
        // Measure returns only two numbers, so the third waits here until TellMeasure asks
        // Flexible for it.
        _flexible[(int)axis] = total.Flexible;
        float around = Around(axis) + (axis == along ? Gaps : 0);
        return new Vector2(total.Min + around, total.Preferred + around);
    }

    protected override void Arrange(Axis axis)
    {
        bool control = axis == Axis.Horizontal ? ControlWidth : ControlHeight;
        float room = RectTransform.Rect.Along(axis), inner = room - Around(axis);
        if (axis != along)
        {
            foreach (var child in Children)
            {
                var s = SizeOf(child, axis);
                // With an inner room of 80, a child of 20 to 50 gets 50, or 80 if flexible; with
                // 10 it gets 20 and sticks out. The inner Max keeps Math.Clamp from throwing on an
                // upper bound below the lower.
                float size = Math.Clamp(inner, s.Min, MathF.Max(s.Min, s.Flexible > 0 ? inner : s.Preferred));
                Put(child, axis, StartOf(axis, size) + (control ? 0 : (size - s.Preferred) * AlignmentOn(axis)), control ? size : null);
            }
            return;
        }
        var total = Measured(axis);
        float at = axis == Axis.Horizontal ? Padding.Left : Padding.Top;
        float surplus = room - total.Preferred, perShare = 0;
        if (surplus > 0 && total.Flexible > 0)
            perShare = surplus / total.Flexible;
        else if (surplus > 0)
            at = StartOf(axis, total.Preferred - Around(axis));
        float range = total.Preferred - total.Min;
        // Room 150 between totals of 100 and 200 gives 0.5, so a child of 20 to 60 gets 40.
        // Without a range, 1 avoids dividing by zero.
        float between = range > 0 ? Math.Clamp((room - total.Min) / range, 0, 1) : 1;
        foreach (var child in Children)
        {
            var s = SizeOf(child, axis);
            float size = s.Min + (s.Preferred - s.Min) * between + s.Flexible * perShare;
            // An uncontrolled child is only aligned in its slot: 60 wide in a centred slot of 100,
            // it moves by 20.
            if (control)
                Put(child, axis, at, size);
            else
                Put(child, axis, at + (size - s.Preferred) * AlignmentOn(axis));
            at += size + Spacing;
        }
    }

    private protected override float Flexible(Axis axis) => _flexible[(int)axis];

    private float Gaps => Spacing * Math.Max(0, Children.Count - 1);

    private SizeRange SizeOf(RectTransform child, Axis axis)
    {
        var (control, expand) = axis == Axis.Horizontal ? (ControlWidth, ExpandWidth) : (ControlHeight, ExpandHeight);
        float own = child.Rect.Along(axis);
        var s = control ? LayoutQueue.SizeOf(child, axis) : new SizeRange(own, own, 0);
        // Expanding guarantees one share but keeps a larger one, so a child with 3 still gains
        // three times as much as one with 1.
        return expand ? s with { Flexible = MathF.Max(1, s.Flexible) } : s;
    }
}

public sealed class HorizontalLayout() : LineLayout(Axis.Horizontal);

public sealed class VerticalLayout() : LineLayout(Axis.Vertical);
