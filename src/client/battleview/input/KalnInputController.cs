using Engine;

namespace KalnClient;

public interface IInputController
{
    void Subscribe(IMouseInputReceiver listener);
    void Activate();
    void Deactivate();

    /// <summary>Called once a frame.</summary>
    void Handle();
}

/// <summary>Converts the pointer's actions to touches of the board. Touches that begin on the interface never reach the board.</summary>
/// <param name="isMeantBehind">Whether a tap on the first object, a figure, is meant for the second one, the tile behind it. The last value tells whether the figure itself covers the tile there, and not only the margin that makes it easier to touch.</param>
public sealed class KalnInputController(int layer, Camera mainCamera, int scrollWheelSpeed, Func<Vector2, SceneObject>? findMarked = null, Func<SceneObject, SceneObject, bool, bool>? isMeantBehind = null) : IInputController
{
    /// <summary>The seconds of rest after which a mouse shows what is below it.</summary>
    internal const float Rest = 0.3f;

    /// <summary>Shares of the window's short side by which figures are larger for a touch: the line around them, and half of the area that a finger covers.</summary>
    private const float RimShare = 0.008f, FingerShare = 0.014f;
    private const float MaxDistance = 500;

    /// <summary>How far from a tile's middle, in units of the world, somebody means this tile only.</summary>
    private const float MiddleOfTile = 0.4f;

    private readonly int _layer = layer;
    private readonly Camera _mainCamera = mainCamera;
    private readonly int _scrollWheelSpeed = scrollWheelSpeed;
    private readonly List<IMouseInputReceiver> _receivers = [];
    private bool _isActive, _isFingerDownOnBoard;
    private Vector3 _last;

    /// <summary>The point where the middle button was pressed; null when it can no longer become a drag.</summary>
    private Vector3? _pressed;

    /// <summary>The object at which this touch began, or the last figure below it, with its position.</summary>
    private (SceneObject Body, Vector3 At) _touched;

    /// <summary>Whether the pointer moves without being pressed, which only a mouse can do.</summary>
    private bool _isHovering;

    /// <summary>Where the pointer was last. Whoever has not moved it since the battle opened, as with keys alone, points at nothing.</summary>
    private Vector2 _rest = Devices.Pointer;
    private double _restsSince;
    private readonly LastClick _click = new();

    public void Subscribe(IMouseInputReceiver listener)
    {
        if (!_receivers.Contains(listener)) _receivers.Add(listener);
    }

    public void Activate() => _isActive = true;
    public void Deactivate() => _isActive = false;

    public void Handle()
    {
        if (!_isActive) return;
        HandlePointer();
        HandleRest();
        if (Devices.Scroll.Y * _scrollWheelSpeed == 0 || !IsValidMousePositionThisFrame()) return;
        foreach (var receiver in _receivers) receiver.HandleMouseScroll();
    }

    /// <summary>Taps a tile without a finger. The tile itself is meant, even if a figure stands in front of it.</summary>
    /// <returns>False if a finger couldn't reach the board at the moment either.</returns>
    public bool TapGround(Vector3 place)
    {
        if (FindGround(place) is not { } ground) return false;
        var at = _mainCamera.WorldToScreen(place) with { Z = 0 };
        foreach (var receiver in _receivers) receiver.HandleMouseButtonDownThisFrame(at, ground);
        foreach (var receiver in _receivers) receiver.HandleMouseButtonUpThisFrame(at, ground);
        return true;
    }

    /// <returns>Null if a finger couldn't reach the board.</returns>
    public SceneObject? FindGround(Vector3 place)
    {
        if (!_isActive || _mainCamera is not { ActiveAndEnabled: true }) return null;
        var at = _mainCamera.WorldToScreen(place);
        return EventRouter.RaycastAll(new(at.X, at.Y)).Count == 0 && Physics.Cast(new(place + Vector3.UnitY, -Vector3.UnitY), MaxDistance, _layer, out var hit) ? hit.Collider.SceneObject : null;
    }

    public bool WasUiHit() => IsValidMousePositionThisFrame() && EventRouter.RaycastAll(Devices.Pointer).Count > 0;

    public bool IsValidMousePositionThisFrame()
    {
        var (at, size) = (Devices.Pointer, Display.Size);
        return at.X >= 0 && at.Y >= 0 && at.X < size.X && at.Y < size.Y;
    }

    public SceneObject? GetHit(bool ignoreUI)
    {
        if (!IsValidMousePositionThisFrame() || !ignoreUI && WasUiHit()) return null;
        if (findMarked?.Invoke(Devices.Pointer) is { } marked) return marked;
        Raycast(Devices.Pointer, out var hit);
        var found = FindFigureAround(Devices.Pointer, hit) ?? hit.Collider;
        // An object like a barrel that stands aside on the board doesn't take taps from the unit or tile behind it.
        if (found is FigureCollider figure && Raycast(Devices.Pointer, out var behind, except: found)
            && (figure.StandsAside ? behind.Collider is HexCollider or FigureCollider : behind.Collider is HexCollider && isMeantBehind?.Invoke(found.SceneObject, behind.Collider.SceneObject, found == hit.Collider) == true)) found = behind.Collider;
        return (found is FigureCollider other ? FindMiddle(Devices.Pointer, other) ?? found : found)?.SceneObject;
    }

    /// <summary>Finds the tile at whose middle somebody points, if a figure from another tile is drawn over it. Otherwise nobody could go to a tile behind a raised weapon.</summary>
    private Collider? FindMiddle(Vector2 point, FigureCollider figure) =>
        Physics.Cast<HexCollider>(_mainCamera.ScreenRay(point), MaxDistance, _layer, out var ground) && Vector3.Distance(ground.Point, ground.Collider.Transform.Position) < MiddleOfTile
            && Vector3.Distance(ground.Collider.Transform.Position, figure.Transform.Position) > MiddleOfTile ? ground.Collider : null;

    /// <param name="except">A collider that is ignored.</param>
    public bool Raycast(Vector2 screenPoint, out Hit hit, Collider? except = null)
    {
        hit = default;
        return _mainCamera is { ActiveAndEnabled: true } && Physics.Cast(_mainCamera.ScreenRay(screenPoint), MaxDistance, _layer, out hit, except);
    }

    /// <summary>Finds the figure whose rim is hit, or whose gaps between arms, legs and horns are. They are too thin to be aimed at, so the figure counts before everything behind it, other rims too.</summary>
    private Collider? FindFigureAround(Vector2 point, Hit behind)
    {
        Collider? found = null;
        var size = MathF.Min(Display.Size.X, Display.Size.Y);
        // A thin edge may lie between the point and the end of the rim.
        foreach (var share in (ReadOnlySpan<float>)[1, 0.9f, 0.5f])
            foreach (var step in (ReadOnlySpan<Vector2>)[new(1, 0), new(-1, 0), new(0, 1), new(0, -1)])
                if (FindFigure(point + step * size * RimShare * share, behind) is { } near) (found, behind) = (near.Collider, near);
        foreach (var step in (ReadOnlySpan<Vector2>)[new(1, 0), new(0, 1), new(0.7f, 0.7f), new(0.7f, -0.7f)])
        {
            var reach = step * size * FingerShare;
            if (FindFigure(point + reach, behind) is { } one && FindFigure(point - reach, behind)?.Collider == one.Collider) (found, behind) = (one.Collider, one);
        }
        return found;
    }

    private Hit? FindFigure(Vector2 point, Hit behind) =>
        Raycast(point, out var hit) && hit.Collider is FigureCollider figure && figure != behind.Collider && IsBefore(hit, behind) ? hit : null;

    private bool IsBefore(Hit one, Hit other) =>
        other.Collider is not FigureCollider || Vector3.Dot(other.Collider.Transform.Position - one.Collider.Transform.Position, _mainCamera.Transform.Forward) > 0;

    /// <summary>Reports a resting mouse. One that only passes over the board on its way to the interface changes nothing.</summary>
    private void HandleRest()
    {
        if (Devices.Fingers.Count > 0) _isHovering = false;
        if (_click.IsStill()) _rest = Devices.Pointer;
        if (Devices.Pointer != _rest) (_isHovering, _restsSince) = (true, Clock.RealNow);
        _rest = Devices.Pointer;
        if (!_isHovering || Clock.RealNow < _restsSince + Rest || !IsValidMousePositionThisFrame() || WasUiHit()) return;
        _isHovering = false;
        var hit = GetHit(ignoreUI: true);
        foreach (var receiver in _receivers) receiver.HandlePointerRest(hit);
    }

    /// <summary>Handles the pressed pointer. A touch that didn't begin on the board is ignored to its end, such as the one that closes the pause menu.</summary>
    private void HandlePointer()
    {
        if (Devices.Fingers.Count == 0) return;
        var phase = Devices.Fingers[0].Phase;
        var isLifted = phase is TouchPhase.Ended or TouchPhase.Cancelled;
        if (phase == TouchPhase.Began) _isFingerDownOnBoard = IsValidMousePositionThisFrame() && !WasUiHit();
        // A finger that leaves the screen outside of the window is lifted as well.
        var isMeant = _isFingerDownOnBoard && (isLifted || IsValidMousePositionThisFrame());
        if (isLifted) _isFingerDownOnBoard = false;
        if (!isMeant) return;
        var at = new Vector3(Devices.Pointer, 0);
        if (Devices.Fingers[0].Id == Finger.MiddleButton)
        {
            MoveView(at, phase == TouchPhase.Began, isLifted);
            return;
        }
        if (phase == TouchPhase.Began) _touched = default;
        var hit = KeepTouched(at, GetHit(ignoreUI: isLifted));
        // A quick drag may begin and end within two slow frames.
        if (isLifted && at != _last)
        {
            var passed = KeepTouched(at, GetHit(ignoreUI: false));
            foreach (var receiver in _receivers) receiver.HandleMouseButtonHeldDown(at, passed);
        }
        _last = at;
        foreach (var receiver in _receivers)
        {
            if (phase == TouchPhase.Began) receiver.HandleMouseButtonDownThisFrame(at, hit);
            else if (isLifted) receiver.HandleMouseButtonUpThisFrame(at, hit);
            else receiver.HandleMouseButtonHeldDown(at, hit);
        }
    }

    /// <summary>Drags the view with the middle button, which neither touches nor taps units.</summary>
    private void MoveView(Vector3 at, bool begins, bool isLifted)
    {
        if (begins) _pressed = at;
        if (_pressed is { } start)
        {
            if (Vector3.Distance(at, start) < KalnGameViews.SwipeThresholdInPixels) return;
            _pressed = null;
            foreach (var receiver in _receivers) receiver.HandleMouseButtonDownThisFrame(start, null);
        }
        foreach (var receiver in _receivers)
        {
            receiver.HandleMouseButtonHeldDown(at, null);
            if (isLifted) receiver.HandleMouseButtonUpThisFrame(at, null);
        }
    }

    /// <summary>Keeps the touched object while the finger stays where it is. Figures move all the time, and attacks shake the board, so the object could slip away otherwise.</summary>
    private SceneObject? KeepTouched(Vector3 at, SceneObject? hit)
    {
        const float Still = 4;
        if (hit == null) return null;
        if (_touched.Body == null || hit.Get<FigureCollider>() != null) _touched = (hit, at);
        return _touched.Body is { ActiveInHierarchy: true } body && Vector3.DistanceSquared(at, _touched.At) <= Still * Still ? body : hit;
    }
}
