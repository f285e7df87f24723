namespace Engine;

/// <summary>
/// A rectangle that hangs on that of its parent. The anchors are fractions of the parent's rectangle; size and position are
/// relative to them, so that anchors and pivot can change without touching <see cref="AnchoredPosition"/> and <see cref="SizeDelta"/>.
/// </summary>
public sealed class RectTransform : Transform
{
    static readonly Vector2 Half = new(0.5f);

    Vector2 anchorMin = Half, anchorMax = Half, pivot = Half, anchoredPosition, sizeDelta = new(100), size = new(100);

    internal RectTransform() { }

    public Vector2 AnchorMin { get => anchorMin; set => Change(ref anchorMin, value); }
    public Vector2 AnchorMax { get => anchorMax; set => Change(ref anchorMax, value); }
    public Vector2 Pivot { get => pivot; set => Change(ref pivot, value, true); }

    /// <summary>The pivot, seen from where the anchors put it.</summary>
    public Vector2 AnchoredPosition { get => anchoredPosition; set => Change(ref anchoredPosition, value); }

    /// <summary>What the size exceeds that between the anchors by.</summary>
    public Vector2 SizeDelta { get => sizeDelta; set => Change(ref sizeDelta, value); }

    /// <summary>Lower left corner, seen from the lower left anchor.</summary>
    public Vector2 OffsetMin
    {
        get => anchoredPosition - sizeDelta * pivot;
        set
        {
            var by = value - OffsetMin;
            sizeDelta -= by;
            anchoredPosition += by * (Vector2.One - pivot);
            Place();
        }
    }

    /// <summary>Upper right corner, seen from the upper right anchor.</summary>
    public Vector2 OffsetMax
    {
        get => anchoredPosition + sizeDelta * (Vector2.One - pivot);
        set
        {
            var by = value - OffsetMax;
            sizeDelta += by;
            anchoredPosition += by * pivot;
            Place();
        }
    }

    /// <summary>In its own space, with the pivot at (0, 0).</summary>
    public Rect Rect => new(-size * pivot, size);

    /// <summary>Keeps the anchors.</summary>
    public void SetSize(Axis axis, float size)
    {
        var between = Above.Size * (anchorMax - anchorMin);
        SizeDelta = axis == Axis.Horizontal ? new Vector2(size - between.X, sizeDelta.Y) : new Vector2(sizeDelta.X, size - between.Y);
    }

    /// <summary>Bottom left, top left, top right, bottom right.</summary>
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

    /// <summary>Without a camera, that of the canvas counts. False where the line of sight does not meet the rectangle's plane.</summary>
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

    /// <summary>Hangs it on the upper left corner, that many units behind the edge.</summary>
    internal void PutAlong(Axis axis, float at, float? length)
    {
        float size = length ?? Rect.Along(axis);
        if (axis == Axis.Horizontal)
        {
            (anchorMin.X, anchorMax.X, sizeDelta.X) = (0, 0, size);
            anchoredPosition.X = at + size * pivot.X;
        }
        else
        {
            (anchorMin.Y, anchorMax.Y, sizeDelta.Y) = (1, 1, size);
            anchoredPosition.Y = -at - size * (1 - pivot.Y);
        }
        Place();
    }

    Rect Above => Parent is RectTransform p ? p.Rect : default;

    void Change(ref Vector2 field, Vector2 value, bool pivotChanged = false)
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
        anchoredPosition += new Vector2(value.X - place.X, value.Y - place.Y);
        base.SetPlace(value);
    }

    internal override void ParentRectChanged() => Place();

    internal override void TakePlacement(Transform from)
    {
        base.TakePlacement(from);
        var r = (RectTransform)from;
        (anchorMin, anchorMax, pivot, anchoredPosition, sizeDelta, size) = (r.anchorMin, r.anchorMax, r.pivot, r.anchoredPosition, r.sizeDelta, r.size);
    }

    /// <summary>Finds size and position anew, also of what hangs on them, and then tells those whose corners are elsewhere, seen from their pivot.</summary>
    void Place(bool pivotChanged = false)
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

    void Place(Rect above, bool pivotChanged, List<SceneObject> resized)
    {
        var newSize = above.Size * (anchorMax - anchorMin) + sizeDelta;
        var at = above.Min + above.Size * (anchorMin + (anchorMax - anchorMin) * pivot) + anchoredPosition;
        base.SetPlace(new Vector3(at, place.Z));
        bool sizeChanged = newSize != size;
        size = newSize;
        if (!sizeChanged && !pivotChanged)
            return;
        resized.Add(SceneObject);
        var own = Rect;
        for (int i = 0; i < Children.Count; i++)
            (Children[i] as RectTransform)?.Place(own, false, resized);
    }
}
