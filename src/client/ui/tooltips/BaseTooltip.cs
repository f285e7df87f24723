using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>The edge of a tooltip that points to the explained object. With Up the tooltip lies below the object.</summary>
public enum ArrowPosition { Up = 0, Down = 1, Left = 2, Right = 3 }

/// <summary>A tooltip beside an object. It always stays completely within the window, and follows the object and changes of the window.</summary>
public abstract class BaseTooltip : Behaviour
{
    private const float Margin = 16, Gap = 34, ArrowSize = 50, Least = 260;

    /// <summary>The other sides to try when there is no room on the wanted one, in their order.</summary>
    private static readonly Dictionary<ArrowPosition, ArrowPosition[]> _favorablePositions = new()
    {
        [ArrowPosition.Up] = [ArrowPosition.Up, ArrowPosition.Down, ArrowPosition.Left, ArrowPosition.Right],
        [ArrowPosition.Down] = [ArrowPosition.Down, ArrowPosition.Up, ArrowPosition.Left, ArrowPosition.Right],
        [ArrowPosition.Left] = [ArrowPosition.Left, ArrowPosition.Right, ArrowPosition.Down, ArrowPosition.Up],
        [ArrowPosition.Right] = [ArrowPosition.Right, ArrowPosition.Left, ArrowPosition.Down, ArrowPosition.Up],
    };

    private Image _arrow = null!;
    private RectTransform? _source;
    private Rect _place;
    private Vector2 _window;
    private ArrowPosition _wanted;

    /// <summary>The visible card without the arrow.</summary>
    protected Image ContentContainer { get; private set; } = null!;

    /// <summary>The size of the content when there is enough room.</summary>
    protected abstract Vector2 ContentSize { get; }

    /// <summary>Whether the whole card catches taps. Otherwise only its links do, and other taps reach what lies below.</summary>
    internal bool IsSolid { set => ContentContainer.RaycastTarget = value; }

    internal bool TakesTaps { set => GetOrAddComponent<CanvasGroup>().BlocksRaycasts = value; }

    /// <summary>Whether the end of a touch must not close the tooltip, as the player has scrolled its rows.</summary>
    internal bool PreventMouseUpFromClosing(Vector2 pressed, Vector2 released) => Vector2.Distance(pressed, released) > EventRouter.DragThreshold && Covers(pressed);

    internal bool Covers(Vector2 screen) => ContentContainer.RectTransform.OnScreen().Contains(screen);

    /// <summary>Whether a position is on the tooltip or between it and the explained object.</summary>
    internal bool IsNear(Vector2 screen)
    {
        var (place, way) = (ContentContainer.RectTransform.OnScreen(), new Vector2(Gap * Display.Size.X / ((RectTransform)Transform.Parent!).Rect.Width));
        return Rect.MinMax(place.Min - way, place.Max + way).Contains(screen);
    }

    /// <param name="source">The object that the tooltip follows; null for a fixed place.</param>
    /// <param name="place">The rectangle of the object in pixels.</param>
    internal void Show(RectTransform? source, Rect place, ArrowPosition arrowPosition)
    {
        (_source, _place, _wanted, _window) = (source, place, arrowPosition, Display.Size);
        UpdatePosition();
    }

    protected void BuildCard()
    {
        RectTransform.Place(Align.LowerLeft, 0, 0);
        ContentContainer = Pieces.Panel("hint", this, Align.LowerLeft, 0, 0, 0, 0);
        ContentContainer.RaycastTarget = true;
        // The rim of the arrow continues that of the card.
        _arrow = Pieces.Sign("play", "gold", this, Align.LowerLeft, 0, 0, ArrowSize);
        Pieces.Sign("play", "ink+2", _arrow, Align.MiddleCenter, -7, 0, ArrowSize);
    }

    protected override void OnLateFrame()
    {
        // An object in a pool has no place on the screen, so that the last one is kept.
        var place = _source != null && _source.SceneObject.ActiveInHierarchy && _source.SceneObject.GetInParents<Canvas>() != null ? _source.OnScreen() : _place;
        if (place == _place && _window == Display.Size) return;
        (_place, _window) = (place, Display.Size);
        UpdatePosition();
    }

    private void UpdatePosition()
    {
        var room = ((RectTransform)Transform.Parent!).Rect.Size;
        var scale = room / Display.Size;
        // If the object reaches out of the window, the arrow points to its visible part.
        var (low, high) = (Vector2.Clamp(_place.Min * scale, default, room), Vector2.Clamp(_place.Max * scale, default, room));
        var (size, middle) = (ContentSize, (low + high) / 2);
        // At the sides a high tooltip can use the whole height of the window, in which it scrolls.
        var sides = _favorablePositions[_wanted];
        var side = Array.Find(sides, side => RoomOn(side) >= (IsUpright(side) ? size.Y : size.X));
        // If no side has enough room, the larger one of above and below is used.
        if (RoomOn(side) < (IsUpright(side) ? size.Y : size.X)) side = sides.Where(IsUpright).MaxBy(RoomOn);
        size = Vector2.Min(size, new(room.X - 2 * Margin, IsUpright(side) ? MathF.Max(RoomOn(side), Least) : room.Y - 2 * Margin));
        var at = side switch
        {
            ArrowPosition.Up => new Vector2(middle.X - size.X / 2, low.Y - Gap - size.Y),
            ArrowPosition.Down => new(middle.X - size.X / 2, high.Y + Gap),
            ArrowPosition.Left => new(high.X + Gap, middle.Y - size.Y / 2),
            _ => new(low.X - Gap - size.X, middle.Y - size.Y / 2),
        };
        at = Vector2.Clamp(at, new(Margin), room - size - new Vector2(Margin));
        (ContentContainer.RectTransform.AnchoredPosition, ContentContainer.RectTransform.SizeDelta) = (at, size);
        var (end, into) = (at + size, ArrowSize * 0.3f);
        _arrow.RectTransform.LocalAngles = new(0, 0, side switch { ArrowPosition.Up => 90, ArrowPosition.Down => -90, ArrowPosition.Left => 180, _ => 0 });
        _arrow.RectTransform.AnchoredPosition = side switch
        {
            ArrowPosition.Up => new Vector2(Along(middle.X, at.X, end.X), end.Y + into),
            ArrowPosition.Down => new(Along(middle.X, at.X, end.X), at.Y - into),
            ArrowPosition.Left => new(at.X - into, Along(middle.Y, at.Y, end.Y)),
            _ => new(end.X + into, Along(middle.Y, at.Y, end.Y)),
        };

        float RoomOn(ArrowPosition side) => side switch
        {
            ArrowPosition.Up => low.Y,
            ArrowPosition.Down => room.Y - high.Y,
            ArrowPosition.Left => room.X - high.X,
            _ => low.X,
        } - Gap - Margin;

        // The arrow keeps away from the rounded corners.
        static float Along(float wanted, float from, float to) => Math.Clamp(wanted, from + ArrowSize / 2, MathF.Max(from + ArrowSize / 2, to - ArrowSize / 2));
    }

    private static bool IsUpright(ArrowPosition side) => side is ArrowPosition.Up or ArrowPosition.Down;
}
