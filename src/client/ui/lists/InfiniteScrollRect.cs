using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Whoever has the objects of the pages. Pages are counted without end to both sides.</summary>
public interface IPoolableScrollRectContentPool
{
    SceneObject GetObject(int index);
    void ReturnObject(SceneObject it);
}

public interface IPoolableRectDataSource
{
    /// <summary>Comes when the object has its size.</summary>
    void ProvideData(SceneObject it, int index);
}

/// <summary>Pages beside each other, each as wide as the view. Only those exist that are seen, and the next to both sides.</summary>
public sealed class InfiniteScrollRect : ScrollRect
{
    /// <summary>Of the view's width, to each side.</summary>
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

    /// <summary>Where there is an end, and then also a beginning: the page 0.</summary>
    public int? Last { get; set; }

    /// <summary>How many there are until the first one comes again, where there is no end.</summary>
    public int? Round { get; set; }

    /// <summary>A key has led the player to something here, which then stays where it is.</summary>
    public bool IsChosen { get; internal set; }

    /// <summary>In pages; between two of them while it moves.</summary>
    internal float Position
    {
        get => _size.X > 0 ? -Content.AnchoredPosition.X / _size.X : 0;
        set => Content.AnchoredPosition = new(-value * _size.X, 0);
    }

    /// <returns>The page that is closest to the middle.</returns>
    public int CurrentIndex() => (int)MathF.Round(Position);

    /// <summary>On which page something stands.</summary>
    internal int PageOf(Selectable it) => Viewport.OnScreen() is var view ? (int)MathF.Round(Position + (it.RectTransform.OnScreen().Center.X - view.Center.X) / view.Width) : 0;

    public void Show(int index)
    {
        Clear();
        (_isShown, _size, Velocity) = (true, Viewport.Rect.Size, default);
        Position = index;
        Refresh();
    }

    /// <summary>Gives all pages back.</summary>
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

/// <summary>Brings the page into the middle that a swipe meant.</summary>
public sealed class InfiniteScrollRectSnap : Behaviour, IBeginDrag, IDrag, IEndDrag
{
    /// <summary>In canvas units a second; slower, and the closest page is meant.</summary>
    private const float VelocityThresholdForFlicking = 300;

    /// <summary>Share of the way that is left, a second.</summary>
    private const float SnapSpeed = 10;

    private const float Arrived = 0.001f;

    private InfiniteScrollRect _scrollRect = null!;
    private int? _target;
    private int _from;
    private float _lastDelta, _start;

    /// <summary>Whether one drag moves no further than <see cref="MaxXOffset"/>, in canvas units.</summary>
    public bool LimitedScrolling { get; set; }
    public float MaxXOffset { get; set; }

    /// <summary>From how far the page was dragged on the next one comes, however slowly.</summary>
    public float SwitchThreshold { get; set; }

    /// <summary>From the share of that way that was dragged to the one that the page goes.</summary>
    public Curve ScrollCurveLimiting { get; set; } = Curve.Linear(0, 1);

    public Action? OnBeginDragging { get; set; }

    /// <summary>Hears which page comes.</summary>
    public Action<int>? OnSnapping { get; set; }
    public Action? OnEndDragging { get; set; }
    public bool IsSnapping => _target != null;
    public bool IsDragged { get; private set; }

    public void NextScreen() => Snap((_target ?? _scrollRect.CurrentIndex()) + 1);
    public void PreviousScreen() => Snap((_target ?? _scrollRect.CurrentIndex()) - 1);

    /// <summary>The closest page is in the middle at once.</summary>
    public void Refresh() => _scrollRect.Position = _scrollRect.CurrentIndex();

    /// <summary>At once, since the next key may press what stands there.</summary>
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
        // Where there is an end, whoever has dragged a page nearer than the first one has chosen it.
        var flicked = _scrollRect.Last == null || closest == _from ? FindFlicked(_from, closest, _scrollRect.Velocity.X, _lastDelta) : null;
        if (flicked == null && LimitedScrolling && closest == _from && MathF.Abs(Dragged) >= SwitchThreshold) Snap(_from - Math.Sign(Dragged));
        else Snap(flicked ?? closest);
    }

    /// <summary>Back from where it was dragged to, or on from where it began: never two pages.</summary>
    /// <param name="velocity">In canvas units a second.</param>
    /// <param name="lastDelta">Where the finger went last.</param>
    /// <returns>None when the closest page is meant.</returns>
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
