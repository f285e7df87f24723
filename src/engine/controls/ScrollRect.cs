namespace Engine;

public enum ScrollEdge
{
    /// <summary>The content can be pulled past its ends and comes back.</summary>
    Elastic,
    Clamped,
    Free,
}

/// <summary>Shows a part of its content, which drags and the wheel move.</summary>
[NeedsRect, StepIn(Phase.Scroll)]
public class ScrollRect : Behaviour, IPotentialDrag, IBeginDrag, IDrag, IEndDrag, IScroll
{
    /// <summary>Canvas units that the wheel moves a content in a step.</summary>
    private const float WheelStep = 120;

    // Canvas units a second below which the content counts as standing still.
    private const float Slowest = 1;

    [Setting] private RectTransform? _viewport;
    private Vector2 _dragFrom, _contentFrom, _before;
    private Rect _viewBefore, _contentBefore;
    private bool _dragging;

    /// <summary>The scroll view around this one, which takes drags in the direction that this one does not scroll.</summary>
    private ScrollRect? _outer;

    public RectTransform Content { get; set; } = null!;

    /// <summary>The rectangle that shows the content; by default this object's own.</summary>
    public RectTransform Viewport { get => _viewport is { } own && own != null ? own : RectTransform; set => _viewport = value; }
    public bool Horizontal { get; set; } = true;
    public bool Vertical { get; set; } = true;

    /// <summary>Whether the content goes on moving after the finger has left.</summary>
    public bool Inertia { get; set; } = true;
    public ScrollEdge Edge { get; set; }

    /// <summary>About how many seconds the content takes to come back from beyond an end.</summary>
    public float Elasticity { get; set; } = 0.1f;

    /// <summary>The part of the speed that is left after a second.</summary>
    public float Deceleration { get; set; } = 0.135f;

    /// <summary>A factor for the usual step of the wheel.</summary>
    public float WheelSpeed { get; set; } = 1;

    /// <summary>Canvas units a second.</summary>
    [State] public Vector2 Velocity { get; set; }

    /// <summary>From 0 to 1, where 1 is the top and the right.</summary>
    [State]
    public Vector2 NormalizedPosition
    {
        get => Content == null ? default : new(Fraction(Axis.Horizontal), Fraction(Axis.Vertical));
        set
        {
            if (Content == null)
                return;
            if (Content.LayoutDirty)
                Layout.RebuildNow(Content);
            var (view, content) = (Viewport.Rect, ContentRect());
            var hidden = content.Size - view.Size;
            var by = view.Min - value * hidden - content.Min;
            // The content moves only in directions in which it is larger than the view.
            Content.AnchoredPosition += new Vector2(hidden.X > 0 ? by.X : 0, hidden.Y > 0 ? by.Y : 0);
            Velocity = default;
        }
    }

    /// <summary>Raised once in the late step of a frame in which the content moved.</summary>
    public Signal<Vector2> Changed { get; } = new();

    public virtual void OnPotentialDrag(PointerEvent e)
    {
        Velocity = default;
        Above(_ => true)?.OnPotentialDrag(e);
    }

    public virtual void OnBeginDrag(PointerEvent e)
    {
        var (x, y) = (MathF.Abs(e.Position.X - e.PressPosition.X), MathF.Abs(e.Position.Y - e.PressPosition.Y));
        _outer = !Horizontal && x > y ? Above(it => it.Horizontal) : !Vertical && y > x ? Above(it => it.Vertical) : null;
        if (_outer is not null)
        {
            _outer.OnBeginDrag(e);
            return;
        }
        if (Content == null || !ActiveAndEnabled || !Viewport.ScreenToLocal(e.Position, e.Camera, out _dragFrom))
            return;
        _contentFrom = Content.AnchoredPosition;
        _dragging = true;
    }

    public virtual void OnDrag(PointerEvent e)
    {
        _outer?.OnDrag(e);
        if (!_dragging || Content == null || !Viewport.ScreenToLocal(e.Position, e.Camera, out var at))
            return;
        var to = _contentFrom + at - _dragFrom;
        var back = Back(to - Content.AnchoredPosition);
        to += back;
        if (Edge == ScrollEdge.Elastic)
            to -= new Vector2(Stretch(back.X, Viewport.Rect.Width), Stretch(back.Y, Viewport.Rect.Height));
        MoveTo(to);
    }

    public virtual void OnEndDrag(PointerEvent e)
    {
        _dragging = false;
        _outer?.OnEndDrag(e);
        _outer = null;
    }

    public virtual void OnScroll(PointerEvent e)
    {
        if (Content == null)
            return;
        var by = e.Scroll;
        if (!Vertical && by.X == 0)
        {
            // A horizontal row leaves the wheel to the page around it.
            if (Above(it => it.Vertical) is { } page)
            {
                page.OnScroll(e);
                return;
            }
            // Turning the wheel down moves a horizontal row onwards.
            by = new(-by.Y, 0);
        }
        by *= -WheelStep * WheelSpeed;
        Velocity = default;
        MoveTo(Content.AnchoredPosition + by + Back(by));
    }

    internal override void EngineDisabled()
    {
        _dragging = false;
        Velocity = default;
    }

    internal override void EngineStep()
    {
        if (Content == null)
            return;
        // The list moves in real time, even when the game runs faster.
        float seconds = Clock.RealDelta;
        if (seconds > 0)
        {
            if (!_dragging)
                Glide(seconds);
            else if (Inertia)
                Velocity = Vector2.Lerp(Velocity, (Content.AnchoredPosition - _before) / seconds, Math.Min(1, seconds * 10));
        }
        var (at, view, content) = (Content.AnchoredPosition, Viewport.Rect, ContentRect());
        bool changed = at != _before || view != _viewBefore || content != _contentBefore;
        (_before, _viewBefore, _contentBefore) = (at, view, content);
        if (changed)
            Changed.Send(NormalizedPosition);
    }

    private ScrollRect? Above(Predicate<ScrollRect> condition)
    {
        for (var t = Transform.Parent; t is not null; t = t.Parent)
            if (t.Get<ScrollRect>() is { ActiveAndEnabled: true } found && condition(found))
                return found;
        return null;
    }

    private void Glide(float seconds)
    {
        var back = Back(default);
        if (back == default && Velocity == default)
            return;
        var (to, speed) = (Content.AnchoredPosition, Velocity);
        (to.X, speed.X) = Glide(to.X, back.X, speed.X, seconds);
        (to.Y, speed.Y) = Glide(to.Y, back.Y, speed.Y, seconds);
        Velocity = speed;
        if (Edge == ScrollEdge.Clamped)
            to += Back(to - Content.AnchoredPosition);
        MoveTo(to);
    }

    private (float, float) Glide(float at, float back, float speed, float seconds)
    {
        if (Edge == ScrollEdge.Elastic && back != 0)
        {
            float to = Maths.Damp(at, at + back, ref speed, Elasticity, float.PositiveInfinity, seconds);
            return MathF.Abs(at + back - to) < 0.1f && MathF.Abs(speed) < Slowest * 10 ? (at + back, 0) : (to, speed);
        }
        speed = Inertia ? speed * MathF.Pow(Deceleration, seconds) : 0;
        return MathF.Abs(speed) < Slowest ? (at, 0) : (at + speed * seconds, speed);
    }

    private void MoveTo(Vector2 to)
    {
        var now = Content.AnchoredPosition;
        Content.AnchoredPosition = new(Horizontal ? to.X : now.X, Vertical ? to.Y : now.Y);
    }

    /// <summary>The way from beyond an end back to it, if the content were moved this far.</summary>
    private Vector2 Back(Vector2 after)
    {
        if (Edge == ScrollEdge.Free)
            return default;
        var (view, content) = (Viewport.Rect, ContentRect());
        var (min, max) = (view.Min - content.Min - after, view.Max - content.Max - after);
        return new(Horizontal ? Back(min.X, max.X) : 0, Vertical ? Back(min.Y, max.Y) : 0);
    }

    private static float Back(float toMin, float toMax) => toMax > 0.001f ? toMax : toMin < -0.001f ? toMin : 0;

    /// <summary>How far the content really moves when it is pulled beyond its end: ever less, and never a whole view.</summary>
    private static float Stretch(float over, float view) => view <= 0 ? 0 : over * view / (MathF.Abs(over) + view / 0.55f);

    private float Fraction(Axis axis)
    {
        var (view, content) = (Viewport.Rect, ContentRect());
        float hidden = content.Along(axis) - view.Along(axis), past = axis == Axis.Horizontal ? view.X - content.X : view.Y - content.Y;
        return hidden > 0.001f ? past / hidden : past > 0.001f ? 1 : 0;
    }

    /// <summary>The content's rectangle in the viewport's space. Content smaller than the viewport counts as equally large, so that its pivot decides where it rests.</summary>
    private Rect ContentRect()
    {
        var rect = Content.Rect;
        var (min, max) = (rect.Min, rect.Max);
        if (ReferenceEquals(Content.Parent, Viewport))
        {
            var scale = new Vector2(Content.LocalScale.X, Content.LocalScale.Y);
            var at = new Vector2(Content.LocalPosition.X, Content.LocalPosition.Y);
            (min, max) = (min * scale + at, max * scale + at);
        }
        else
        {
            var (a, b) = (Viewport.ToLocal(Content.ToWorld(new(min, 0))), Viewport.ToLocal(Content.ToWorld(new(max, 0))));
            (min, max) = (new(a.X, a.Y), new(b.X, b.Y));
        }
        var missing = Vector2.Max(default, Viewport.Rect.Size - (max - min));
        return Rect.MinMax(min - missing * Content.Pivot, max + missing * (Vector2.One - Content.Pivot));
    }
}
