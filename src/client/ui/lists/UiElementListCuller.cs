using Engine;

namespace KalnClient;

/// <summary>Gives widgets to the entries that become visible, and takes those of entries that are not visible any more.</summary>
public sealed class UiElementListCuller : Behaviour, IVirtualWidgetHolder
{
    /// <summary>The distance in canvas units at which widgets are prepared before they become visible.</summary>
    private const float Ahead = 120;

    private readonly List<VirtualPlaceholderWidget> _elements = [];
    private ScrollRect? _scrollRect;
    private bool _allowReturningToPool = true;

    /// <summary>The area that was visible last; null when new entries have to be checked, as their list may get its place later.</summary>
    private Rect? _seen;

    /// <summary>The area that counts as visible. By default it is the view of the surrounding list.</summary>
    public RectTransform? VisibleArea { get; set; }

    public void AddVirtualElement(VirtualPlaceholderWidget element) => _elements.Add(element);
    public void RemoveVirtualElement(VirtualPlaceholderWidget element) => _elements.Remove(element);

    /// <summary>Sets whether entries return their widgets when they leave the view.</summary>
    public void ChangeAllowReturningToPool(bool allow) => _allowReturningToPool = allow;

    public void ClearVirtualElements()
    {
        _elements.Clear();
        _seen = null;
    }

    public void CullElements()
    {
        var seen = Seen();
        _seen = seen;
        // Widgets are returned first, so that they can be used again at once.
        foreach (var element in _elements)
            if (_allowReturningToPool && element.Widget != null && !Overlaps(element)) element.ChangeVisible(false);
        foreach (var element in _elements)
            if (element.Widget == null && Overlaps(element)) element.ChangeVisible(true);

        bool Overlaps(VirtualPlaceholderWidget element)
        {
            // An entry whose layout was destroyed is not visible.
            if (element.FillsParent && element.Parent == null) return false;
            var rect = element.FillsParent ? FromCorner(element.Parent, default) : element.PositionData.Rect;
            return rect.Max.X > seen.Min.X && rect.Min.X < seen.Max.X && rect.Max.Y > seen.Min.Y && rect.Min.Y < seen.Max.Y;
        }
    }

    // The component may come to another page together with its pooled widget, and needs that page's list.
    protected override void OnEnabled() => _scrollRect = this.GetInParents<ScrollRect>(true);

    protected override void OnLateFrame()
    {
        if (_elements.Count == 0) return;
        if (_seen == null) Canvas.LayoutAll();
        // The visible area changes not only by scrolling, but also when the page gets another shape.
        if (Seen() != _seen) CullElements();
    }

    /// <summary>The visible area from the list's upper left corner. It is converted to the list's space once, instead of converting each entry.</summary>
    private Rect Seen()
    {
        if ((VisibleArea ?? _scrollRect?.Viewport) is not { } area) return default;
        return FromCorner(area, new(Ahead));
    }

    private Rect FromCorner(RectTransform area, Vector2 around)
    {
        var (min, max) = (RectTransform.ToLocal(area.ToWorld(new(area.Rect.Min, 0))), RectTransform.ToLocal(area.ToWorld(new(area.Rect.Max, 0))));
        Vector2 corner = new(RectTransform.Rect.Min.X, RectTransform.Rect.Max.Y);
        return Rect.MinMax(new Vector2(min.X, min.Y) - corner - around, new Vector2(max.X, max.Y) - corner + around);
    }
}
