namespace Engine;

/// <summary>
/// A rectangle that hangs on that of its parent. The anchors are fractions of the parent's rectangle; size and position are
/// relative to them, so that anchors and pivot can change without touching <see cref="AnchoredPosition"/> and <see cref="SizeDelta"/>.
/// </summary>
public sealed class RectTransform : Transform
{
    private static readonly Vector2 _half = new(0.5f);

    private Vector2 _anchorMin = _half, _anchorMax = _half, _pivot = _half, _anchoredPosition, _sizeDelta = new(100), _size = new(100);

    internal RectTransform() { }

    public Vector2 AnchorMin { get => _anchorMin; set => Change(ref _anchorMin, value); }
    public Vector2 AnchorMax { get => _anchorMax; set => Change(ref _anchorMax, value); }
    public Vector2 Pivot { get => _pivot; set => Change(ref _pivot, value, true); }

    /// <summary>The place of the pivot, measured from the point that the anchors give it.</summary>
    public Vector2 AnchoredPosition { get => _anchoredPosition; set => Change(ref _anchoredPosition, value); }

    /// <summary>How much larger the rectangle is than the distance between its anchors.</summary>
    public Vector2 SizeDelta { get => _sizeDelta; set => Change(ref _sizeDelta, value); }

    /// <summary>The lower left corner, measured from the lower left anchor.</summary>
    public Vector2 OffsetMin
    {
        get => _anchoredPosition - _sizeDelta * _pivot;
        set
        {
            var by = value - OffsetMin;
            _sizeDelta -= by;
            _anchoredPosition += by * (Vector2.One - _pivot);
            Place();
        }
    }

    /// <summary>The upper right corner, measured from the upper right anchor.</summary>
    public Vector2 OffsetMax
    {
        get => _anchoredPosition + _sizeDelta * (Vector2.One - _pivot);
        set
        {
            var by = value - OffsetMax;
            _sizeDelta += by;
            _anchoredPosition += by * _pivot;
            Place();
        }
    }

    /// <summary>The rectangle in its own space, with the pivot at (0, 0).</summary>
    public Rect Rect => new(-_size * _pivot, _size);

    /// <summary>Sets width or height without changing the anchors.</summary>
    public void SetSize(Axis axis, float size)
    {
        var between = Above.Size * (_anchorMax - _anchorMin);
        SizeDelta = axis == Axis.Horizontal ? new Vector2(size - between.X, _sizeDelta.Y) : new Vector2(_sizeDelta.X, size - between.Y);
    }

    /// <summary>Writes the corners in the order bottom left, top left, top right, bottom right.</summary>
    public void WorldCorners(Vector3[] four)
    {
        var r = Rect;
        var m = LocalToWorld;
        four[0] = Vector3.Transform(new Vector3(r.Min, 0), m);
        four[1] = Vector3.Transform(new Vector3(r.X, r.Max.Y, 0), m);
        four[2] = Vector3.Transform(new Vector3(r.Max, 0), m);
        four[3] = Vector3.Transform(new Vector3(r.Max.X, r.Y, 0), m);
    }

    public bool Contains(Vector2 screen, Camera? camera = null) => ScreenToLocal(screen, camera, out var local) && Rect.Contains(local);

    /// <summary>
    /// Turns a point of the screen into one of the rectangle's space. Without a camera that of the canvas is used. False where the line of sight does not meet the rectangle's plane.
    /// </summary>
    public bool ScreenToLocal(Vector2 screen, Camera? camera, out Vector2 local)
    {
        local = default;
        var canvas = Canvas.Of(this);
        var ray = Canvas.Sight(canvas, screen, camera != null ? camera : canvas?.EventCamera);
        var normal = Forward;
        float steep = Vector3.Dot(ray.Direction, normal);
        if (MathF.Abs(steep) < 1e-6f)
            return false;
        var at = ToLocal(ray.Origin + ray.Direction * (Vector3.Dot(Position - ray.Origin, normal) / steep));
        local = new Vector2(at.X, at.Y);
        return true;
    }

    internal bool LayoutDirty;

    /// <summary>Places the rectangle at a distance from the left or upper edge of its parent.</summary>
    internal void PutAlong(Axis axis, float at, float? length)
    {
        float size = length ?? Rect.Along(axis);
        if (axis == Axis.Horizontal)
        {
            (_anchorMin.X, _anchorMax.X, _sizeDelta.X) = (0, 0, size);
            _anchoredPosition.X = at + size * _pivot.X;
        }
        else
        {
            (_anchorMin.Y, _anchorMax.Y, _sizeDelta.Y) = (1, 1, size);
            _anchoredPosition.Y = -at - size * (1 - _pivot.Y);
        }
        Place();
    }

    private Rect Above => Parent is RectTransform p ? p.Rect : default;

    private void Change(ref Vector2 field, Vector2 value, bool pivotChanged = false)
    {
        if (field == value)
            return;
        field = value;
        Place(pivotChanged);
    }

    private protected override void SetPlace(Vector3 value)
    {
        if (place == value)
            return;
        _anchoredPosition += new Vector2(value.X - place.X, value.Y - place.Y);
        base.SetPlace(value);
    }

    internal override void ParentRectChanged() => Place();

    internal override void TakePlacement(Transform from)
    {
        base.TakePlacement(from);
        var r = (RectTransform)from;
        (_anchorMin, _anchorMax, _pivot, _anchoredPosition, _sizeDelta, _size) = (r._anchorMin, r._anchorMax, r._pivot, r._anchoredPosition, r._sizeDelta, r._size);
    }

    /// <summary>Computes size and position again, also of everything below, and then tells the objects whose corners have moved.</summary>
    private void Place(bool pivotChanged = false)
    {
        if (SceneObject is null)
            return;
        var resized = SceneObject.World.Rent();
        Place(Above, pivotChanged, resized);
        foreach (var o in resized)
            for (int i = 0; i < o.Components.Count; i++)
                (o.Components[i] as Behaviour)?.TellRectChanged();
        SceneObject.World.Return(resized);
    }

    private void Place(Rect above, bool pivotChanged, List<SceneObject> resized)
    {
        var newSize = above.Size * (_anchorMax - _anchorMin) + _sizeDelta;
        var at = above.Min + above.Size * (_anchorMin + (_anchorMax - _anchorMin) * _pivot) + _anchoredPosition;
        base.SetPlace(new Vector3(at, place.Z));
        bool sizeChanged = newSize != _size;
        _size = newSize;
        if (!sizeChanged && !pivotChanged)
            return;
        resized.Add(SceneObject);
        var own = Rect;
        for (int i = 0; i < Children.Count; i++)
            (Children[i] as RectTransform)?.Place(own, false, resized);
    }
}
