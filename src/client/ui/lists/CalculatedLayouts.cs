using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>
/// Computes the places of a long list's entries, also of those that have no widget, and makes the list as large as all of them. When every entry has a widget, the engine's layouts are simpler.
/// </summary>
public abstract class CalculatedLayout : Behaviour, IVirtualWidgetHolder
{
    private readonly List<VirtualPlaceholderWidget> _virtualElements = [];

    /// <summary>The places of the list's own children; null for entries that only get widgets while they are visible.</summary>
    private PositionData[]? _places;
    private LogTopic? _logTopic;
    private LayoutElement _layoutElement = null!;
    private Vector2 _size;
    private bool _recalculateLayout;

    public Edges Padding { get; set; }
    public Vector2 Spacing { get; set; }

    /// <summary>Children that the layout does not move.</summary>
    public List<RectTransform> IgnoredTransforms { get; } = [];

    /// <summary>Whether hidden children keep their place.</summary>
    public bool UseInactiveChildren { get; set; } = true;

    protected int Count => _places?.Length ?? _virtualElements.Count;

    public void AddVirtualElement(VirtualPlaceholderWidget element)
    {
        if (!_virtualElements.Contains(element)) _virtualElements.Add(element);
    }

    public void RemoveVirtualElement(VirtualPlaceholderWidget element) => _virtualElements.Remove(element);
    public void ClearVirtualElements() => _virtualElements.Clear();

    public void EnableLogging(LogTopic topic) => _logTopic = topic;
    public void DisableLogging() => _logTopic = null;

    /// <summary>Computes the places of the entries. Has to be called when they have changed. A list without a size waits until it has one.</summary>
    public void CalculateVirtualLayout()
    {
        _places = null;
        CalculateLayout();
    }

    /// <summary>Computes the places of the list's own children in the same way.</summary>
    public void CalculateRealLayout()
    {
        _places = [];
        CalculateLayout();
    }

    private void CalculateLayout()
    {
        _size = RectTransform.Rect.Size;
        _recalculateLayout = !HasSize(_size);
        if (_recalculateLayout)
        {
            Tell("CalculateLayout - but doesn't have size yet (_recalculateLayout = true)", "childCount", Count);
            return;
        }
        List<RectTransform> children = _places == null ? [] : [.. Transform.OfType<RectTransform>().Where(it => (UseInactiveChildren || it.SceneObject.ActiveSelf) && !IgnoredTransforms.Contains(it))];
        if (_places != null) _places = [.. children.Select(it => new PositionData { sizeDelta = it.SizeDelta })];
        Tell("CalculateLayout - Has size, recalculating (_recalculateLayout = false)", "childCount", Count);
        CalculateLayoutInternal();
        foreach (var (i, child) in children.Index()) _places![i].Lay(child);
        if (_places == null)
            foreach (var element in _virtualElements) element.UpdateWidgetPosition();
    }

    private void Tell(string what, string name, float value)
    {
        if (_logTopic is { } topic) KalnViewLogger.Log(what, topic, LogLevel.Info, StackDict.New(name, value));
    }

    protected abstract bool HasSize(Vector2 size);

    /// <summary>The place of the entry or child with this index.</summary>
    protected ref PositionData PlaceOf(int index) => ref (_places != null ? ref _places[index] : ref _virtualElements[index].PositionData);

    /// <summary>Computes the place of each entry and calls <see cref="SetContainerSize"/>.</summary>
    protected abstract void CalculateLayoutInternal();

    protected void SetContainerSize(Axis axis, float size)
    {
        Tell(axis == Axis.Horizontal ? "SetContainerWidth" : "SetContainerHeight", axis == Axis.Horizontal ? "containerWidth" : "containerHeight", size);
        if (axis == Axis.Horizontal) (_layoutElement.MinWidth, _layoutElement.PreferredWidth) = (size, size);
        else (_layoutElement.MinHeight, _layoutElement.PreferredHeight) = (size, size);
        RectTransform.SizeDelta = axis == Axis.Horizontal ? new(size, RectTransform.SizeDelta.Y) : new(RectTransform.SizeDelta.X, size);
    }

    protected override void OnCreated() => _layoutElement = GetOrAddComponent<LayoutElement>();

    /// <summary>While it was disabled, the layout has missed changes of its size and its children.</summary>
    protected override void OnEnabled()
    {
        if (_size != default) CalculateLayout();
    }

    protected override void OnRectChanged()
    {
        if (_layoutElement != null && (_recalculateLayout || HasOtherRoom(_size, RectTransform.Rect.Size))) CalculateLayout();
    }

    /// <summary>Whether the list's available size has changed. Sizes that the layout has set itself don't count.</summary>
    protected abstract bool HasOtherRoom(Vector2 before, Vector2 now);
}

/// <summary>Places cells of one size in rows. Each row has as many as there is room for.</summary>
public sealed class CalculatedGridLayout : CalculatedLayout
{
    /// <summary>The size of the cells, which may become wider to fill the row, like the columns of other pages.</summary>
    public Vector2 CellSize { get; set; }
    public bool StretchesCells { get; set; } = true;

    /// <summary>The alignment of a row that is not full.</summary>
    public GridAlignment Alignment { get; set; }
    public int? MaxElementsPerRow { get; set; }

    protected override bool HasSize(Vector2 size) => size.X > 0;
    protected override bool HasOtherRoom(Vector2 before, Vector2 now) => before.X != now.X;

    protected override void CalculateLayoutInternal()
    {
        var width = RectTransform.Rect.Width - Padding.Horizontal;
        var columns = Math.Max(1, Math.Min(MaxElementsPerRow ?? int.MaxValue, (int)((width + Spacing.X) / (CellSize.X + Spacing.X))));
        if (!StretchesCells && CellSize.X > width)
            KalnViewLogger.Log(
                "CalculatedGridLayout failed to calculate the layout. This might be because the elements are wider than the container, and your elements might look like crap.",
                KalnCore.LogTopic.UI, KalnCore.LogLevel.Warning);
        var cell = StretchesCells ? new((width + Spacing.X) / columns - Spacing.X, CellSize.Y) : CellSize;
        var (step, count) = (cell + Spacing, Count);
        for (var i = 0; i < count; i++)
        {
            var (row, column) = Math.DivRem(i, columns);
            var free = width + Spacing.X - Math.Min(columns, count - row * columns) * step.X;
            PlaceOf(i) = new()
            {
                sizeDelta = cell, anchoredPosition = new(Padding.Left + free * (int)Alignment / 2 + column * step.X + cell.X / 2, -(Padding.Top + row * step.Y + cell.Y / 2)),
            };
        }
        var rows = (count + columns - 1) / columns;
        SetContainerSize(Axis.Vertical, Math.Max(0, Padding.Vertical + rows * step.Y - Spacing.Y));
    }
}

public enum GridAlignment { Left = 0, Center = 1, Right = 2 }

/// <summary>Places entries of any size one after the other.</summary>
public abstract class CalculatedLineLayout(Axis axis) : CalculatedLayout
{
    protected override bool HasSize(Vector2 size) => (axis == Axis.Vertical ? size.X : size.Y) > 0;
    protected override bool HasOtherRoom(Vector2 before, Vector2 now) => axis == Axis.Vertical ? before.X != now.X : before.Y != now.Y;

    protected override void CalculateLayoutInternal()
    {
        var (isDown, room) = (axis == Axis.Vertical, RectTransform.Rect.Size - new Vector2(Padding.Horizontal, Padding.Vertical));
        var (at, spacing) = isDown ? (Padding.Top, Spacing.Y) : (Padding.Left, Spacing.X);
        for (var i = 0; i < Count; i++)
        {
            ref var place = ref PlaceOf(i);
            // Each entry is as wide as the list, or as high in a horizontal one.
            var size = place.sizeDelta = isDown ? new(room.X, place.sizeDelta.Y) : new(place.sizeDelta.X, room.Y);
            place.anchoredPosition = isDown ? new(Padding.Left + size.X / 2, -(at + size.Y / 2)) : new(at + size.X / 2, -(Padding.Top + size.Y / 2));
            at += (isDown ? size.Y : size.X) + spacing;
        }
        SetContainerSize(axis, Math.Max(0, at - spacing + (isDown ? Padding.Bottom : Padding.Right)));
    }
}

public sealed class CalculatedVerticalLayout() : CalculatedLineLayout(Axis.Vertical);
public sealed class CalculatedHorizontalLayout() : CalculatedLineLayout(Axis.Horizontal);

public static class RectTransformExtensions
{
    /// <summary>Gives the target the same anchors, position and size within its parent as the source has in its own.</summary>
    public static void CopyRectTransformTo(this RectTransform source, RectTransform target)
    {
        (target.Pivot, target.AnchorMin, target.AnchorMax) = (source.Pivot, source.AnchorMin, source.AnchorMax);
        (target.SizeDelta, target.AnchoredPosition) = (source.SizeDelta, source.AnchoredPosition);
        target.LocalPosition = target.LocalPosition with { Z = source.LocalPosition.Z };
    }
}
