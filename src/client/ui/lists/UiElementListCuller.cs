using Engine;

namespace KalnClient;

/// <summary>Gives widgets to the entries that are seen, and takes those of the others back, whenever the list around it has moved.</summary>
public sealed class UiElementListCuller : Behaviour, IVirtualWidgetHolder
{
    /// <summary>Ready a little before they come, in canvas units.</summary>
    private const float Ahead = 120;

    private readonly List<VirtualPlaceholderWidget> _elements = [];
    private ScrollRect? _scrollRect;

    /// <summary>What counts as seen. Mostly the view of the list that it lies in.</summary>
    public RectTransform? VisibleArea { get; set; }

    public void AddVirtualElement(VirtualPlaceholderWidget element) => _elements.Add(element);
    public void ClearVirtualElements() => _elements.Clear();

    public void CullElements()
    {
        if (_elements.Count == 0 || (VisibleArea ?? _scrollRect?.Viewport) is not { } area) return;
        // Compared in the list's own space there is one change of space for all of them.
        var (min, max) = (RectTransform.ToLocal(area.ToWorld(new(area.Rect.Min, 0))), RectTransform.ToLocal(area.ToWorld(new(area.Rect.Max, 0))));
        Vector2 corner = new(RectTransform.Rect.Min.X, RectTransform.Rect.Max.Y), ahead = new(Ahead);
        var seen = Rect.MinMax(new Vector2(min.X, min.Y) - corner - ahead, new Vector2(max.X, max.Y) - corner + ahead);
        // What goes back first can be lent again at once.
        foreach (var element in _elements)
            if (element.Widget != null && !Overlaps(element)) element.ChangeVisible(false);
        foreach (var element in _elements)
            if (element.Widget == null && Overlaps(element)) element.ChangeVisible(true);

        bool Overlaps(VirtualPlaceholderWidget element)
        {
            var rect = element.PositionData.Rect;
            return rect.Max.X > seen.Min.X && rect.Min.X < seen.Max.X && rect.Max.Y > seen.Min.Y && rect.Min.Y < seen.Max.Y;
        }
    }

    protected override void OnEnabled()
    {
        // Widgets of the pool come to another page with all that they have.
        var scrollRect = this.GetInParents<ScrollRect>(true);
        if (scrollRect == _scrollRect) return;
        if (_scrollRect != null) _scrollRect.Changed.Remove(OnScrolled);
        _scrollRect = scrollRect;
        _scrollRect?.Changed.Add(OnScrolled);
    }

    protected override void OnDestroyed()
    {
        if (_scrollRect != null) _scrollRect.Changed.Remove(OnScrolled);
    }

    private void OnScrolled(Vector2 position) => CullElements();
}
