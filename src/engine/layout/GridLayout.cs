namespace Engine;

/// <summary>Places its children in cells of one size.</summary>
public sealed class GridLayout : LayoutGroup
{
    public Vector2 CellSize { get; set => Set(ref field, value); } = new(100);
    public Vector2 Spacing { get; set => Set(ref field, value); }

    /// <summary>The corner in which the first child stands.</summary>
    public Corner Start { get; set => Set(ref field, value); }

    /// <summary>The direction in which the second child follows the first.</summary>
    public Axis StartAxis { get; set => Set(ref field, value); }

    /// <summary>The number of columns; 0 for as many as fit. The same goes for <see cref="Rows"/>.</summary>
    public int Columns { get; set => Set(ref field, Math.Max(0, value)); }
    public int Rows { get; set => Set(ref field, Math.Max(0, value)); }

    /// <summary>The number of columns or rows, whichever is set.</summary>
    public int FixedCount
    {
        get => Columns > 0 ? Columns : Rows;
        set
        {
            if (Columns == 0 && Rows > 0)
                Rows = Math.Max(1, value);
            else
                Columns = Math.Max(1, value);
        }
    }

    protected override Vector2 Measure(Axis axis)
    {
        int count = Children.Count, least, most;
        if (axis == Axis.Horizontal)
        {
            least = most = Columns > 0 ? Columns : Rows > 0 ? Up(count, Rows) : 0;
            if (least == 0)
                (least, most) = (1, (int)MathF.Ceiling(MathF.Sqrt(count)));
        }
        else
            least = most = Columns > 0 ? Up(count, Columns) : Rows > 0 ? Rows : Up(count, Fitting(Axis.Horizontal));
        return new Vector2(Length(axis, least), Length(axis, most)) + new Vector2(Around(axis));
    }

    protected override void Arrange(Axis axis)
    {
        if (Children.Count == 0)
            return;
        Place(axis);
        // Only now is the height known, which tells how many children fit below each other.
        if (axis == Axis.Vertical && StartAxis == Axis.Vertical && Columns == 0 && Rows == 0)
            Place(Axis.Horizontal);
    }

    private void Place(Axis axis)
    {
        int count = Children.Count;
        int columns = Columns > 0 ? Columns : Rows > 0 ? Up(count, Rows) : Fitting(Axis.Horizontal);
        int rows = Columns > 0 ? Up(count, Columns) : Rows > 0 ? Rows : Fitting(Axis.Vertical);
        bool across = StartAxis == Axis.Horizontal;
        int perLine = across ? columns : rows;
        // Counts only the lines that are used, so that a half-filled grid is aligned by what it shows.
        int used = across == (axis == Axis.Horizontal) ? Math.Clamp(perLine, 1, count) : Math.Clamp(across ? rows : columns, 1, Up(count, perLine));
        float start = StartOf(axis, Length(axis, used));
        float cell = axis == Axis.Horizontal ? CellSize.X : CellSize.Y, step = cell + (axis == Axis.Horizontal ? Spacing.X : Spacing.Y);
        bool fromEnd = axis == Axis.Horizontal ? Start is Corner.UpperRight or Corner.LowerRight : Start is Corner.LowerLeft or Corner.LowerRight;
        for (int i = 0; i < count; i++)
        {
            int place = across == (axis == Axis.Horizontal) ? i % perLine : i / perLine;
            Put(Children[i], axis, start + step * (fromEnd ? used - 1 - place : place), cell);
        }
    }

    private float Length(Axis axis, int cells) =>
        axis == Axis.Horizontal ? (CellSize.X + Spacing.X) * cells - Spacing.X : (CellSize.Y + Spacing.Y) * cells - Spacing.Y;

    private int Fitting(Axis axis)
    {
        float gap = axis == Axis.Horizontal ? Spacing.X : Spacing.Y, step = gap + (axis == Axis.Horizontal ? CellSize.X : CellSize.Y);
        return step <= 0 ? int.MaxValue : Math.Max(1, (int)((RectTransform.Rect.Along(axis) - Around(axis) + gap + 0.001f) / step));
    }

    private static int Up(int count, int by) => count == 0 ? 0 : (count - 1) / by + 1;
}
