namespace Engine;

/// <summary>
/// Brings what pointers do to the components under them. The nearest object, at or above what was hit, that has an enabled handler
/// of the kind gets the event, and all its handlers run in the order of its components.
/// </summary>
public static class EventRouter
{
    /// <summary>The object that gets typed text.</summary>
    public static SceneObject? Selected
    {
        get => World.Current.Part<PointerState>().Selected;
        set => World.Current.Part<PointerState>().Select(value, new PointerEvent());
    }

    /// <summary>Pixels that a press moves before it becomes a drag.</summary>
    public static float DragThreshold
    {
        get => World.Current.Part<PointerState>().DragThreshold;
        set => World.Current.Part<PointerState>().DragThreshold = value;
    }

    /// <summary>Every graphic under a point of the screen, the front one first.</summary>
    public static List<Graphic> RaycastAll(Vector2 screen) => Raycast(GraphicList.Collect(World.Current), screen);

    /// <summary>A quick way to ask about many points: the answers are those of <see cref="RaycastAll"/> until something moves or changes.</summary>
    public static Func<Vector2, List<Graphic>> RaycastNow()
    {
        List<GraphicItem> all = [.. GraphicList.Collect(World.Current)];
        return screen => Raycast(all, screen);
    }

    private static List<Graphic> Raycast(List<GraphicItem> all, Vector2 screen)
    {
        var hits = new List<Graphic>();
        // The list is not reused here, because a graphic's own test may ask again.
        var candidates = new List<Graphic>();
        for (int i = all.Count - 1; i >= 0; i--)
            if (all[i].MayHit(screen))
                candidates.Add(all[i].Source);
        foreach (var g in candidates)
            if (Hits(g, screen))
                hits.Add(g);
        return hits;
    }

    /// <summary>Drops graphics that were destroyed, so that the memory of all that they refer to can be freed.</summary>
    /// <returns>How many graphics that were.</returns>
    public static int ForgetDestroyed() => World.Current.Part<GraphicList>().ForgetDestroyed();

    /// <summary>Makes fingers that are down now click nothing when they are lifted.</summary>
    public static void ForgetClicks() => World.Current.Part<PointerState>().ForgetClicks();

    /// <summary>Calls all enabled handlers of a kind on the target; false when it has none.</summary>
    public static bool Send<T>(SceneObject target, Action<T> call) where T : class => Send(target, call, static (T handler, Action<T> c) => c(handler));

    /// <summary>Calls the handlers of the nearest object at or above the given one that has any; false when there are none.</summary>
    public static bool SendUp<T>(SceneObject? from, Action<T> call) where T : class => Handler<T>(from) is { } target && Send(target, call);

    /// <summary>Presses and releases a point of the screen in one call.</summary>
    /// <param name="isFinger">Whether the tap comes from a person. The second of two quick taps then does not count if the first tap has brought what lies there now. Taps by keys always count.</param>
    public static void TapAt(Vector2 screen, bool isFinger = false)
    {
        var state = World.Current.Part<PointerState>();
        var pointer = new Pointer(int.MinValue) { IsKey = !isFinger };
        state.Press(pointer, screen);
        state.Release(pointer, screen, true);
    }

    /// <summary>Allocates nothing when the callback is static.</summary>
    internal static bool Send<T, A>(SceneObject? target, A argument, Action<T, A> call) where T : class
    {
        if (target == null || !target.ActiveInHierarchy)
            return false;
        bool found = false;
        for (int i = 0; i < target.Components.Count; i++)
        {
            if (target.Components[i] is not T handler || handler is Behaviour { ActiveAndEnabled: false })
                continue;
            found = true;
            try
            {
                call(handler, argument);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
        return found;
    }

    internal static SceneObject? Handler<T>(SceneObject? from) where T : class
    {
        if (from == null)
            return null;
        for (var t = from.Transform; t is not null; t = t.Parent)
            if (t.SceneObject.ActiveInHierarchy && Handles<T>(t.SceneObject))
                return t.SceneObject;
        return null;
    }

    internal static bool Hits(Graphic g, Vector2 screen)
    {
        try
        {
            return g.Raycast(screen, Canvas.Of(g.Transform)?.EventCamera);
        }
        catch (Exception e)
        {
            Log.Exception(e);
            return false;
        }
    }

    private static bool Handles<T>(SceneObject o) where T : class
    {
        for (int i = 0; i < o.Components.Count; i++)
            if (o.Components[i] is T and not Behaviour { ActiveAndEnabled: false })
                return true;
        return false;
    }
}

/// <summary>A finger or mouse button from its press to its release.</summary>
internal sealed class Pointer(int id)
{
    public readonly PointerEvent Event = new() { Id = id };

    /// <summary>Objects that have been told that the pointer is over them.</summary>
    public readonly List<SceneObject> Entered = [];

    /// <summary>The object that gets the click if the pointer is released over it, and the one that gets the drag.</summary>
    public SceneObject? Clicked, Dragged;
    public bool Down, IsKey;
}

internal sealed class PointerState : IPhased
{
    private readonly List<Pointer> _pointers = [];
    private readonly Pointer _wheel = new(Finger.LeftButton);
    private Vector2 _hoveredAt;

    /// <summary>
    /// The time within which a second tap counts as part of a double tap. A long frame delays the second tap, so frames are counted too: a tap that began and ended within the long frame is handled two frames after it and released in the next.
    /// </summary>
    private const float SecondsOfDoubleTap = 0.3f;
    private const int FramesOfDoubleTap = 4;

    /// <summary>The frame of the last click.</summary>
    private int _clickedAt = int.MinValue / 2;
    private (object Meant, Vector2 Place, float Time)? _lastClick;

    public float DragThreshold = 10;
    public SceneObject? Selected { get; private set; }
    public Phase Phase => Phase.Pointer;

    public void Step()
    {
        if (Selected is not null && (Selected == null || !Selected.ActiveInHierarchy))
            Select(null, _wheel.Event);
        var fingers = Devices.Fingers;
        bool touched = false;
        for (int i = 0; i < fingers.Count; i++)
        {
            var f = fingers[i];
            if (f.Id == Finger.MiddleButton)
                continue;
            touched = true;
            var pointer = PointerOf(f.Id);
            if (f.Phase == TouchPhase.Began)
                Press(pointer, f.Position, seenOnly: true);
            else if (f.Phase is TouchPhase.Ended or TouchPhase.Cancelled)
                Release(pointer, f.Position, f.Phase == TouchPhase.Ended);
            else
                Move(pointer, f.Position);
        }
        if (!touched)
            Hover(Devices.Pointer);
        if (Devices.Scroll != default)
            Scroll(Devices.Pointer, Devices.Scroll);
    }

    public void Select(SceneObject? o, PointerEvent e)
    {
        o = o == null ? null : o;
        if (ReferenceEquals(o, Selected))
            return;
        var before = Selected;
        Selected = o;
        EventRouter.Send(before, e, static (IDeselect h, PointerEvent e) => h.OnDeselect(e));
        EventRouter.Send(o, e, static (ISelect h, PointerEvent e) => h.OnSelect(e));
    }

    /// <param name="seenOnly">Whether to ignore something that appeared in this very frame, because nobody can have aimed at it. The press then goes to what lies behind it. This does not apply to the second of two quick taps, whose first tap has brought the new thing.</param>
    public void Press(Pointer p, Vector2 at, bool seenOnly = false)
    {
        var e = p.Event;
        (p.Down, e.Position, e.PressPosition, e.Delta, e.Dragging, e.Used) = (true, at, at, default, false, false);
        Over(p, at, seenOnly);
        // Pressing something else takes the focus from the selected object.
        if (Selected is not null && !ReferenceEquals(EventRouter.Handler<ISelect>(e.Hit), Selected))
            Select(null, e);
        p.Clicked = EventRouter.Handler<IPointerClick>(e.Hit);
        e.Pressed = EventRouter.Handler<IPointerDown>(e.Hit);
        EventRouter.Send(e.Pressed, e, static (IPointerDown h, PointerEvent e) => h.OnPointerDown(e));
        e.Pressed ??= p.Clicked;
        p.Dragged = EventRouter.Handler<IDrag>(e.Hit) ?? EventRouter.Handler<IBeginDrag>(e.Hit);
        EventRouter.Send(p.Dragged, e, static (IPotentialDrag h, PointerEvent e) => h.OnPotentialDrag(e));
    }

    public void Move(Pointer p, Vector2 at)
    {
        var e = p.Event;
        if (!p.Down || at == e.Position)
            return;
        e.Delta = at - e.Position;
        e.Position = at;
        Over(p, at);
        if (p.Dragged == null)
            return;
        if (!e.Dragging)
        {
            if (Vector2.Distance(at, e.PressPosition) < DragThreshold)
                return;
            e.Dragging = true;
            // The button that the finger began on is released when the finger drags the list around it.
            if (!ReferenceEquals(p.Dragged, e.Pressed))
            {
                EventRouter.Send(e.Pressed, e, static (IPointerUp h, PointerEvent e) => h.OnPointerUp(e));
                e.Pressed = p.Clicked = null;
            }
            EventRouter.Send(p.Dragged, e, static (IBeginDrag h, PointerEvent e) => h.OnBeginDrag(e));
        }
        EventRouter.Send(p.Dragged, e, static (IDrag h, PointerEvent e) => h.OnDrag(e));
    }

    public void Release(Pointer p, Vector2 at, bool click)
    {
        if (!p.Down)
            return;
        if (click)
            Move(p, at);
        var e = p.Event;
        p.Down = false;
        e.Delta = default;
        EventRouter.Send(e.Pressed, e, static (IPointerUp h, PointerEvent e) => h.OnPointerUp(e));
        // Clicks come before the end of the drag: a button that passes drags on decides by the length of the drag whether it was clicked.
        if (click && p.Clicked is not null && (ReferenceEquals(EventRouter.Handler<IPointerClick>(e.Hit), p.Clicked) || IsStill(e)) && (p.IsKey || !IsMeantForLast(p.Clicked, e.PressPosition)))
        {
            (_clickedAt, _lastClick) = (Clock.Frame, (MeantBy(p.Clicked), e.PressPosition, Clock.RealNow));
            EventRouter.Send(p.Clicked, e, static (IPointerClick h, PointerEvent e) => h.OnPointerClick(e));
        }
        if (e.Dragging)
            EventRouter.Send(p.Dragged, e, static (IEndDrag h, PointerEvent e) => h.OnEndDrag(e));
        e.Dragging = false;
        e.Pressed = p.Clicked = p.Dragged = null;
        if (e.Id != Finger.LeftButton)
            Enter(p, null);
    }

    public void ForgetClicks()
    {
        foreach (var p in _pointers)
            p.Clicked = null;
    }

    /// <summary>Whether a finger has hardly moved. It then clicks what it came down on, even if that has slid away meanwhile or something has come to lie over it.</summary>
    private bool IsStill(PointerEvent e) => !e.Dragging && Vector2.Distance(e.Position, e.PressPosition) < DragThreshold;

    /// <summary>Whether a click is the second of two quick taps that fell on something which the first tap has just brought there: nobody can have aimed at it.</summary>
    private bool IsMeantForLast(SceneObject clicked, Vector2 at) => _lastClick is { } last && !IsSameAsLast(clicked) && Vector2.Distance(at, last.Place) < DragThreshold
        && (Clock.RealNow < last.Time + SecondsOfDoubleTap || Clock.Frame < _clickedAt + FramesOfDoubleTap);

    private bool IsSameAsLast(SceneObject clicked) => ReferenceEquals(MeantBy(clicked), _lastClick?.Meant);

    private static object MeantBy(SceneObject clicked) => clicked.Get<Button>()?.Role ?? clicked;

    private void Hover(Vector2 at)
    {
        var p = PointerOf(Finger.LeftButton);
        if (at == _hoveredAt)
            return;
        _hoveredAt = at;
        p.Event.Delta = at - p.Event.Position;
        p.Event.Position = at;
        Over(p, at);
    }

    private void Scroll(Vector2 at, Vector2 by)
    {
        // Turning the wheel ends the double tap: what now comes to lie under the resting pointer was moved there on purpose.
        _lastClick = null;
        var e = _wheel.Event;
        (e.Position, e.Scroll) = (at, by);
        e.Hit = First(at, e);
        EventRouter.Send(EventRouter.Handler<IScroll>(e.Hit), e, static (IScroll h, PointerEvent e) => h.OnScroll(e));
    }

    private void Over(Pointer p, Vector2 at, bool seenOnly = false)
    {
        p.Event.Hit = First(at, p.Event, seenOnly);
        Enter(p, p.Event.Hit);
    }

    private SceneObject? First(Vector2 at, PointerEvent e, bool seenOnly = false)
    {
        var all = GraphicList.Collect(World.Current);
        for (int i = all.Count - 1; i >= 0; i--)
        {
            // A graphic's own test may have built the list anew, so its length is checked again.
            if (i >= all.Count || !all[i].MayHit(at))
                continue;
            var g = all[i].Source;
            if (!EventRouter.Hits(g, at))
                continue;
            if (seenOnly && !all[i].Canvas.WasSeen)
            {
                if (all[i].Canvas.SceneObject.ActiveSince - _clickedAt is not (0 or 1))
                    continue;
                if (EventRouter.Handler<IPointerClick>(g.SceneObject) is not { } next || !IsSameAsLast(next))
                    break;
            }
            e.Camera = Canvas.Of(g.Transform)?.EventCamera;
            return g.SceneObject;
        }
        e.Camera = null;
        return null;
    }

    private static void Enter(Pointer p, SceneObject? hit)
    {
        for (int i = p.Entered.Count - 1; i >= 0; i--)
        {
            var o = p.Entered[i];
            if (o != null && hit is not null && IsAtOrAbove(o.Transform, hit.Transform))
                continue;
            p.Entered.RemoveAt(i);
            EventRouter.Send(o, p.Event, static (IPointerExit h, PointerEvent e) => h.OnPointerExit(e));
        }
        for (var t = hit?.Transform; t is not null; t = t.Parent)
            if (!p.Entered.Contains(t.SceneObject))
            {
                p.Entered.Add(t.SceneObject);
                EventRouter.Send(t.SceneObject, p.Event, static (IPointerEnter h, PointerEvent e) => h.OnPointerEnter(e));
            }
    }

    private static bool IsAtOrAbove(Transform above, Transform t)
    {
        for (Transform? at = t; at is not null; at = at.Parent)
            if (ReferenceEquals(at, above))
                return true;
        return false;
    }

    private Pointer PointerOf(int id)
    {
        foreach (var p in _pointers)
            if (p.Event.Id == id)
                return p;
        var added = new Pointer(id);
        _pointers.Add(added);
        return added;
    }
}
