using Engine;

namespace KalnClient;

/// <summary>
/// Places the entries of a long list by arithmetic, whether they have widgets or not, and is as large as all of them. Where everything has a widget the
/// layouts of the engine are the simpler way.
/// </summary>
public abstract class CalculatedLayout : Behaviour, IVirtualWidgetHolder
{
    private readonly List<VirtualPlaceholderWidget> _virtualElements = [];
    private LayoutElement _layoutElement = null!;
    private Vector2 _size;
    private bool _recalculateLayout;

    public Edges Padding { get; set; }
    public Vector2 Spacing { get; set; }

    protected IReadOnlyList<VirtualPlaceholderWidget> Elements => _virtualElements;

    public void AddVirtualElement(VirtualPlaceholderWidget element) => _virtualElements.Add(element);
    public void ClearVirtualElements() => _virtualElements.Clear();

    /// <summary>To be called when the entries have changed. As long as the list has no size it waits for one.</summary>
    public void CalculateVirtualLayout()
    {
        _size = RectTransform.Rect.Size;
        _recalculateLayout = !HasSize(_size);
        if (_recalculateLayout) return;
        CalculateLayoutInternal();
        foreach (var element in _virtualElements) element.UpdateWidgetPosition();
    }

    protected abstract bool HasSize(Vector2 size);

    /// <summary>Writes where each entry lies, and calls <see cref="SetContainerSize"/>.</summary>
    protected abstract void CalculateLayoutInternal();

    protected void SetContainerSize(Axis axis, float size)
    {
        if (axis == Axis.Horizontal) (_layoutElement.MinWidth, _layoutElement.PreferredWidth) = (size, size);
        else (_layoutElement.MinHeight, _layoutElement.PreferredHeight) = (size, size);
        RectTransform.SizeDelta = axis == Axis.Horizontal ? new(size, RectTransform.SizeDelta.Y) : new(RectTransform.SizeDelta.X, size);
    }

    protected override void OnCreated() => _layoutElement = Get<LayoutElement>() ?? SceneObject.Add<LayoutElement>();

    protected override void OnRectChanged()
    {
        if (_layoutElement != null && (_recalculateLayout || HasOtherRoom(_size, RectTransform.Rect.Size))) CalculateVirtualLayout();
    }

    /// <summary>What it has given itself does not count.</summary>
    protected abstract bool HasOtherRoom(Vector2 before, Vector2 now);
}

/// <summary>Cells of one size in rows, as many as there is room for. Rows share what is left over.</summary>
public sealed class CalculatedGridLayout : CalculatedLayout
{
    /// <summary>Wider cells than this share the room that is left over, as the columns of other pages do.</summary>
    public Vector2 CellSize { get; set; }
    public bool StretchesCells { get; set; } = true;

    /// <summary>Where a row stands that is not full.</summary>
    public GridAlignment Alignment { get; set; }
    public int? MaxElementsPerRow { get; set; }

    protected override bool HasSize(Vector2 size) => size.X > 0;
    protected override bool HasOtherRoom(Vector2 before, Vector2 now) => before.X != now.X;

    protected override void CalculateLayoutInternal()
    {
        var width = RectTransform.Rect.Width - Padding.Horizontal;
        var columns = Math.Max(1, Math.Min(MaxElementsPerRow ?? int.MaxValue, (int)((width + Spacing.X) / (CellSize.X + Spacing.X))));
        var cell = StretchesCells ? new((width + Spacing.X) / columns - Spacing.X, CellSize.Y) : CellSize;
        var (step, count) = (cell + Spacing, Elements.Count);
        for (var i = 0; i < count; i++)
        {
            var (row, column) = Math.DivRem(i, columns);
            var free = width + Spacing.X - Math.Min(columns, count - row * columns) * step.X;
            Elements[i].PositionData = new()
            {
                sizeDelta = cell, anchoredPosition = new(Padding.Left + free * (int)Alignment / 2 + column * step.X + cell.X / 2, -(Padding.Top + row * step.Y + cell.Y / 2)),
            };
        }
        var rows = (count + columns - 1) / columns;
        SetContainerSize(Axis.Vertical, Padding.Vertical + (rows == 0 ? 0 : rows * step.Y - Spacing.Y));
    }
}

public enum GridAlignment { Left = 0, Center = 1, Right = 2 }

/// <summary>Entries of any size, one after the other.</summary>
public abstract class CalculatedLineLayout(Axis axis) : CalculatedLayout
{
    protected override bool HasSize(Vector2 size) => (axis == Axis.Vertical ? size.X : size.Y) > 0;
    protected override bool HasOtherRoom(Vector2 before, Vector2 now) => axis == Axis.Vertical ? before.X != now.X : before.Y != now.Y;

    protected override void CalculateLayoutInternal()
    {
        var (isDown, room) = (axis == Axis.Vertical, RectTransform.Rect.Size - new Vector2(Padding.Horizontal, Padding.Vertical));
        var (at, spacing) = isDown ? (Padding.Top, Spacing.Y) : (Padding.Left, Spacing.X);
        foreach (var element in Elements)
        {
            // Across it fills the list.
            var size = element.PositionData.sizeDelta = isDown ? new(room.X, element.PositionData.sizeDelta.Y) : new(element.PositionData.sizeDelta.X, room.Y);
            element.PositionData.anchoredPosition = isDown ? new(Padding.Left + size.X / 2, -(at + size.Y / 2)) : new(at + size.X / 2, -(Padding.Top + size.Y / 2));
            at += (isDown ? size.Y : size.X) + spacing;
        }
        SetContainerSize(axis, at - (Elements.Count > 0 ? spacing : 0) + (isDown ? Padding.Bottom : Padding.Right));
    }
}

public sealed class CalculatedVerticalLayout() : CalculatedLineLayout(Axis.Vertical);
public sealed class CalculatedHorizontalLayout() : CalculatedLineLayout(Axis.Horizontal);
