using Engine;

namespace KalnClient;

/// <summary>Cards that scroll one way. Whoever draws one across it or out of the list means the card, and where nothing scrolls, any way will do.</summary>
public sealed class PullableList : ScrollRect
{
    private HeroWidget? _touched;
    private Vector2 _home;
    private bool _isPulled;

    /// <summary>Tells whether the card goes along.</summary>
    internal Func<HeroWidget, bool> TryPull = _ => false;

    public override void OnPotentialDrag(PointerEvent e)
    {
        (_touched, _isPulled, _home) = (e.Hit?.GetInParents<HeroWidget>(), false, Content.AnchoredPosition);
        base.OnPotentialDrag(e);
    }

    public override void OnBeginDrag(PointerEvent e)
    {
        var along = Horizontal ? Axis.Horizontal : Axis.Vertical;
        if (!Pull(e, IsAcross(e) || Content.Rect.Along(along) <= Viewport.Rect.Along(along) + 1)) base.OnBeginDrag(e);
    }

    public override void OnDrag(PointerEvent e)
    {
        if (_isPulled) return;
        if (!Pull(e, IsAcross(e)))
        {
            base.OnDrag(e);
            return;
        }
        // The others stay where the player saw them.
        base.OnEndDrag(e);
        (Content.AnchoredPosition, Velocity) = (_home, default);
    }

    public override void OnEndDrag(PointerEvent e)
    {
        if (!_isPulled) base.OnEndDrag(e);
        _touched = null;
    }

    /// <summary>Few draw a card straight across, as the tile that they want lies aslant. Whoever scrolls keeps to the row.</summary>
    private bool IsAcross(PointerEvent e)
    {
        var way = e.Position - e.PressPosition;
        var (along, across) = Horizontal ? (way.X, way.Y) : (way.Y, way.X);
        return MathF.Abs(across) * 2 > MathF.Abs(along);
    }

    private bool Pull(PointerEvent e, bool isMeant)
    {
        if (_touched is not { } card || !isMeant && Viewport.ScreenToLocal(e.Position, e.Camera, out var at) && Viewport.Rect.Contains(at)) return false;
        // One that may not come along says so once.
        _touched = null;
        return _isPulled = TryPull(card);
    }
}
