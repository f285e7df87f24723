using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Provides the objects for the pages. Indices have no limits in either direction.</summary>
public interface IPoolableScrollRectContentPool
{
    SceneObject GetObject(int index);
    void ReturnObject(SceneObject it);
}

public interface IPoolableRectDataSource
{
    /// <summary>Fills the object of a page. Called when the object has its size.</summary>
    void ProvideData(SceneObject it, int index);
}

/// <summary>Pages side by side, each as wide as the view. Only the visible ones and their neighbours exist.</summary>
public sealed class InfiniteScrollRect : ScrollRect
{
    /// <summary>How far pages beyond the view are kept, as a share of its width.</summary>
    private const float Buffer = 0.6f;

    private readonly Dictionary<int, SceneObject> _elements = [];
    private IPoolableScrollRectContentPool _pool = null!;
    private IPoolableRectDataSource _dataSource = null!;
    private Vector2 _size;
    private bool _isShown;

    public static InfiniteScrollRect Create(EngineObject parent, IPoolableScrollRectContentPool pool, IPoolableRectDataSource dataSource)
    {
        var view = Shape.New<HitArea>("Pages", "", parent).Stretch().SceneObject;
        view.Add<RectMask>();
        var it = view.Add<InfiniteScrollRect>();
        (it._pool, it._dataSource, it.Vertical, it.Edge, it.WheelSpeed) = (pool, dataSource, false, ScrollEdge.Free, 0);
        it.Content = Shape.New<RectTransform>("Content", "", view).Stretch();
        return it;
    }

    public bool Interactable { get; set; } = true;

    /// <summary>The index of the last page; null for no end. With an end the first page has the index 0.</summary>
    public int? Last { get; set; }

    /// <summary>Whether the player has selected something on a page by a key. The page does not change by itself then.</summary>
    public bool IsChosen { get; internal set; }

    /// <summary>The position in pages, with fractions while the list moves.</summary>
    internal float Position
    {
        get => _size.X > 0 ? -Content.AnchoredPosition.X / _size.X : 0;
        set => Content.AnchoredPosition = new(-value * _size.X, 0);
    }

    /// <returns>The page that is nearest to the middle.</returns>
    public int CurrentIndex() => (int)MathF.Round(Position);

    /// <summary>The page on which a control stands.</summary>
    internal int PageOf(Selectable it) => Viewport.OnScreen() is var view ? (int)MathF.Round(Position + (it.RectTransform.OnScreen().Center.X - view.Center.X) / view.Width) : 0;

    public void Show(int index)
    {
        Clear();
        (_isShown, _size, Velocity) = (true, Viewport.Rect.Size, default);
        Position = index;
        Refresh();
    }

    /// <summary>Returns all pages to the pool.</summary>
    public void Clear()
    {
        foreach (var it in _elements.Values) _pool.ReturnObject(it);
        _elements.Clear();
        _isShown = false;
    }

    public override void OnBeginDrag(PointerEvent e)
    {
        if (Interactable) base.OnBeginDrag(e);
    }

    protected override void OnLateFrame()
    {
        if (!_isShown) return;
        if (_size != Viewport.Rect.Size) Show(CurrentIndex());
        else Refresh();
    }

    private void Refresh()
    {
        if (_size.X <= 0) return;
        var (first, last) = ((int)MathF.Ceiling(Position - 1 - Buffer), (int)MathF.Floor(Position + 1 + Buffer));
        if (Last is { } end) (first, last) = (Math.Max(first, 0), Math.Min(last, end));
        foreach (var (index, it) in _elements)
        {
            if (index >= first && index <= last) continue;
            _elements.Remove(index);
            _pool.ReturnObject(it);
        }
        for (var i = first; i <= last; i++)
        {
            if (_elements.ContainsKey(i)) continue;
            var it = _elements[i] = _pool.GetObject(i);
            it.Transform.SetParent(Content, false);
            var rect = it.Get<RectTransform>()!;
            rect.AnchorMin = rect.AnchorMax = rect.Pivot = new(0.5f);
            (rect.SizeDelta, rect.AnchoredPosition) = (_size, new(i * _size.X, 0));
            _dataSource.ProvideData(it, i);
        }
    }
}

/// <summary>Moves a page to the middle at the end of a swipe.</summary>
public sealed class InfiniteScrollRectSnap : Behaviour, IBeginDrag, IDrag, IEndDrag
{
    /// <summary>The least speed of a quick swipe in canvas units a second. After a slower one the nearest page is chosen.</summary>
    private const float VelocityThresholdForFlicking = 300;

    /// <summary>How fast the page moves to the middle, as a share of the remaining way a second.</summary>
    private const float SnapSpeed = 10;

    private const float Arrived = 0.001f;

    private InfiniteScrollRect _scrollRect = null!;
    private int? _target;
    private int _from;
    private float _lastDelta, _start;

    /// <summary>Whether a drag is limited to <see cref="MaxXOffset"/>, in canvas units.</summary>
    public bool LimitedScrolling { get; set; }
    public float MaxXOffset { get; set; }

    /// <summary>The distance of a slow drag from which on the next page is chosen.</summary>
    public float SwitchThreshold { get; set; }

    /// <summary>Maps the share of that distance that was dragged to the share that the page moves.</summary>
    public Curve ScrollCurveLimiting { get; set; } = Curve.Linear(0, 1);

    public Action? OnBeginDragging { get; set; }

    /// <summary>Called with the page that moves to the middle.</summary>
    public Action<int>? OnSnapping { get; set; }
    public Action? OnEndDragging { get; set; }
    public bool IsSnapping => _target != null;
    public bool IsDragged { get; private set; }

    public void NextScreen() => Snap((_target ?? _scrollRect.CurrentIndex()) + 1);
    public void PreviousScreen() => Snap((_target ?? _scrollRect.CurrentIndex()) - 1);

    /// <summary>Puts the nearest page into the middle without an animation.</summary>
    public void Refresh() => _scrollRect.Position = _scrollRect.CurrentIndex();

    /// <summary>Goes to a page without an animation, as the next key may already press something on it.</summary>
    public void TurnTo(int index)
    {
        Snap(index);
        _scrollRect.Position = index;
    }

    public void OnBeginDrag(PointerEvent e)
    {
        if (!_scrollRect.Interactable) return;
        OnBeginDragging?.Invoke();
        (IsDragged, _target, _from, _lastDelta, _start) = (true, null, _scrollRect.CurrentIndex(), 0, _scrollRect.Content.AnchoredPosition.X);
    }

    public void OnDrag(PointerEvent e)
    {
        if (e.Delta.X != 0) _lastDelta = e.Delta.X;
        if (!IsDragged || !LimitedScrolling) return;
        var share = Math.Clamp(Dragged / MaxXOffset, -1, 1);
        _scrollRect.Content.AnchoredPosition = new(_start + MathF.Sign(share) * MaxXOffset * ScrollCurveLimiting.At(MathF.Abs(share)), 0);
    }

    public void OnEndDrag(PointerEvent e)
    {
        if (!IsDragged) return;
        IsDragged = false;
        OnEndDragging?.Invoke();
        var closest = _scrollRect.CurrentIndex();
        // In a list with an end, a page that was dragged nearer than the first one is chosen even after a quick swipe.
        var flicked = _scrollRect.Last == null || closest == _from ? FindFlicked(_from, closest, _scrollRect.Velocity.X, _lastDelta) : null;
        if (flicked == null && LimitedScrolling && closest == _from && MathF.Abs(Dragged) >= SwitchThreshold) Snap(_from - Math.Sign(Dragged));
        else Snap(flicked ?? closest);
    }

    /// <summary>The page that a quick swipe chooses: the next one in its direction, or the first one again after a swipe back. It never moves two pages.</summary>
    /// <param name="velocity">The speed in canvas units a second.</param>
    /// <param name="lastDelta">The last movement of the finger.</param>
    /// <returns>Null when the nearest page is to be chosen.</returns>
    internal static int? FindFlicked(int from, int closest, float velocity, float lastDelta)
    {
        var to = closest - Math.Sign(lastDelta);
        return MathF.Abs(velocity) > VelocityThresholdForFlicking && (closest == from || to == from) ? to : null;
    }

    private float Dragged => _scrollRect.Content.AnchoredPosition.X - _start;

    protected override void OnCreated() => _scrollRect = Get<InfiniteScrollRect>()!;

    protected override void OnFrame()
    {
        if (_target is not { } target) return;
        var left = (target - _scrollRect.Position) * (1 - Math.Clamp(SnapSpeed * Clock.RealDelta, 0, 1));
        if (MathF.Abs(left) < Arrived) (left, _target) = (0, null);
        _scrollRect.Position = target - left;
    }

    protected override void OnDisabled()
    {
        IsDragged = false;
        if (_target is { } target) _scrollRect.Position = target;
        _target = null;
    }

    private void Snap(int index)
    {
        if (_scrollRect.Last is { } last) index = Math.Clamp(index, 0, Math.Max(last, 0));
        (_target, _scrollRect.Velocity) = (index, default);
        OnSnapping?.Invoke(index);
    }
}
