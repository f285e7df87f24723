using Engine;

namespace KalnClient;

/// <summary>Cards that scroll one way. Whoever draws one across it or out of the list means the card, and where nothing scrolls, any way will do.</summary>
public sealed class PullableList : ScrollRect
{
    private HeroWidget? _touched;
    private bool _isPulled;

    /// <summary>Tells whether the card goes along.</summary>
    internal Func<HeroWidget, bool> TryPull = _ => false;

    public override void OnPotentialDrag(PointerEvent e)
    {
        (_touched, _isPulled) = (e.Hit?.GetInParents<HeroWidget>(), false);
        base.OnPotentialDrag(e);
    }

    public override void OnBeginDrag(PointerEvent e)
    {
        var (way, along) = (e.Position - e.PressPosition, Horizontal ? Axis.Horizontal : Axis.Vertical);
        var isAcross = MathF.Abs(way.X) > MathF.Abs(way.Y) != Horizontal;
        if (!Pull(e, isAcross || Content.Rect.Along(along) <= Viewport.Rect.Along(along) + 1)) base.OnBeginDrag(e);
    }

    public override void OnDrag(PointerEvent e)
    {
        if (_isPulled) return;
        if (Pull(e, false)) base.OnEndDrag(e);
        else base.OnDrag(e);
    }

    public override void OnEndDrag(PointerEvent e)
    {
        if (!_isPulled) base.OnEndDrag(e);
        _touched = null;
    }

    private bool Pull(PointerEvent e, bool isMeant)
    {
        if (_touched is not { } card || !isMeant && Viewport.ScreenToLocal(e.Position, e.Camera, out var at) && Viewport.Rect.Contains(at)) return false;
        // One that may not come along says so once.
        _touched = null;
        return _isPulled = TryPull(card);
    }
}
