using Engine;

namespace KalnClient;

/// <summary>Gives widgets to the entries that have come into view, and takes back those of entries that have left it.</summary>
public sealed class UiElementListCuller : Behaviour, IVirtualWidgetHolder
{
    /// <summary>Ready a little before they come, in canvas units.</summary>
    private const float Ahead = 120;

    private readonly List<VirtualPlaceholderWidget> _elements = [];
    private ScrollRect? _scrollRect;
    private bool _allowReturningToPool = true;

    /// <summary>None for new entries, whose list may get its place later than they come.</summary>
    private Rect? _seen;

    /// <summary>What counts as seen. Mostly the view of the list that it lies in.</summary>
    public RectTransform? VisibleArea { get; set; }

    public void AddVirtualElement(VirtualPlaceholderWidget element) => _elements.Add(element);
    public void RemoveVirtualElement(VirtualPlaceholderWidget element) => _elements.Remove(element);

    /// <summary>Whether entries that have left the view give their widgets back.</summary>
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
        // What goes back first can be lent again at once.
        foreach (var element in _elements)
            if (_allowReturningToPool && element.Widget != null && !Overlaps(element)) element.ChangeVisible(false);
        foreach (var element in _elements)
            if (element.Widget == null && Overlaps(element)) element.ChangeVisible(true);

        bool Overlaps(VirtualPlaceholderWidget element)
        {
            // What has gone with its layout is not seen.
            if (element.FillsParent && element.Parent == null) return false;
            var rect = element.FillsParent ? FromCorner(element.Parent, default) : element.PositionData.Rect;
            return rect.Max.X > seen.Min.X && rect.Min.X < seen.Max.X && rect.Max.Y > seen.Min.Y && rect.Min.Y < seen.Max.Y;
        }
    }

    // Widgets of the pool come to another page with all that they have.
    protected override void OnEnabled() => _scrollRect = this.GetInParents<ScrollRect>(true);

    protected override void OnLateFrame()
    {
        if (_elements.Count == 0) return;
        if (_seen == null) Canvas.LayoutAll();
        // Not only scrolling moves a list, its page may also get another shape.
        if (Seen() != _seen) CullElements();
    }

    /// <summary>From the list's upper left corner. In its own space, so that there is one change of space for all entries.</summary>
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
