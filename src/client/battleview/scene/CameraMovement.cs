using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>The camera's position for boards of one size.</summary>
public sealed class CameraPosition
{
    /// <summary>The number of columns and rows, such as "7x9".</summary>
    public string key = null!;

    /// <summary>The local position of the movement container, which is the point on the ground that the camera looks at.</summary>
    public float X, Y, Z;

    /// <summary>Half of the visible height in world units.</summary>
    public float OrthographicSize = 21;
    public float OutlineMultiplier = 1;

    /// <summary>The position and the size of the projector for the lightmap.</summary>
    public float ProjectionX, ProjectionY, ProjectionZ, ProjectionOrthographicSize = 21;
    public float OrigMayaX, OrigMayaY, OrigMayaZ;

    /// <summary>The limits between which the view comes to rest.</summary>
    public float ScrollMinZ, ScrollMaxZ;

    /// <summary>The limits that a drag can reach against a growing resistance.</summary>
    public float RubberMinZ, RubberMaxZ;
}

/// <summary>Moves the battle's camera. The player scrolls it along the board. It keeps sliding for a while, and springs back from beyond the ends.</summary>
public sealed class CameraMovement : Behaviour
{
    /// <summary>The camera's distance from the board, and its angles in degrees. A flatter view shows faces instead of helmets. In an upright window units stand right behind each other, and would cover each other's signs in it.</summary>
    private const float Distance = 97, TiltIfWide = 52, TiltIfUpright = 56;

    /// <summary>The shares of the screen's height that the interface covers during a battle: the portraits at the top, and the panel with the abilities of a selected hero at the bottom.</summary>
    internal const float CoveredAbove = 0.115f;
    private const float CoveredBelow = 0.225f, Covered = CoveredAbove + CoveredBelow, FurtherAway = 1.2f;

    /// <summary>The greatest factor by which the camera moves away to make room for a mode's display above the board.</summary>
    private const float FurtherAwayForModes = 1.4f;

    /// <summary>The covered height below the board in a wide window, in units of the interface.</summary>
    private const float BelowWide = BattleShape.PanelHeight + 2 * BattleShape.Margin;

    /// <summary>How far units and their bars reach above and below the middle of their tile, as a height in the picture.</summary>
    private const float AboveTile = 3, BelowTile = 2;
    /// <summary>How far the tallest units with raised weapons reach above the middle of their tile. They must not be cut off in the farthest row of a wide window.</summary>
    private const float AboveFurthest = 3.15f;

    /// <summary>The height of a tile's side, and the width of the land that is visible beside the ends of the board in a wide window.</summary>
    private const float Edge = 0.8f, BesideBoard = 0.6f;

    /// <summary>The space that has to be visible around a place beyond the tiles.</summary>
    private const float AroundPlace = 4, BesidePlace = 2.8f;

    /// <summary>The greatest factor for the camera's distance. Beyond it units would be too small to recognise and to tap.</summary>
    private const float FurthestAway = 1.7f;
    private const float SecondsToGatherSpeed = 0.25f;

    /// <summary>A difference that is too small to be seen.</summary>
    private const float NearlyThere = 0.04f;
    private const float AspectOfReference = 0.5625f;

    /// <summary>Half of the visible height: the smallest value for small boards, and the value for which outlines are made.</summary>
    private const float Nearest = 14, SizeOfOutlines = 21;

    /// <summary>The space that an upright window shows beyond the outermost columns and rows, and how much further a drag can go.</summary>
    private const float BesideColumns = 5.5f, BesideRows = 6, Rubber = 6;
    private const float HeightOfProjector = 50;

    /// <summary>The angle between the camera's view and the ground in degrees.</summary>
    // In a nearly square window the flatter view would leave too little of it to the board.
    internal static float Tilt => BattleShape.IsWide && Display.Size.X > 1.2f * Display.Size.Y ? TiltIfWide : TiltIfUpright;

    /// <summary>The factor by which depth on the ground appears as height in the picture.</summary>
    private static float Slope => MathF.Sin(Tilt * MathF.PI / 180);

    public CameraProxy CameraProxy = null!;
    public Transform HeightContainer = null!, RotationContainer = null!, MovementContainer = null!, ZeroOffsetContainer = null!, CameraContainerBeforePlacingRotationContainer = null!,
        CameraContainerAfterPlacingRotationContainer = null!;

    /// <summary>The speed at which the view springs back, per second.</summary>
    public float RubberSmooth = 8;
    public List<CameraPosition> PositionPerSize = [];
    public float inertiaDuration = 0.3f;

    private readonly Vector3[] _lastValid = new Vector3[8];
    private bool _isMoving, _isRubbering, _forcedInvalidMove, _isInBoardEditor;
    private float _frustumHeight, _screenHeight, _scrollMinZ, _scrollMaxZ, _rubberMinZ, _rubberMaxZ, _originalScrollMinZ, _originalRubberMinZ,
        _tilt, _currentPitch, _currentZoom, _initialZoom, _stepBack, _wantedStepBack, _coveredByMode;

    /// <summary>The factor for <see cref="RubberSmooth"/>. After a panel was closed the way is long, so the movement begins gently.</summary>
    private float _speed = 1;
    private Vector2 _scrollVelocity, _fitted;
    private int _width, _height;
    private readonly List<(Vector3 Place, bool IsTaken)> _reached = [];

    /// <summary>The share of a wide window that a panel covers, and the distance that the view still has to move after the panel was closed.</summary>
    private float _coveredBelow, _aside;

    /// <summary>Returns the height of the mode's display above the board in a wide window, in units of the interface.</summary>
    private Func<float>? _heightOfMode;
    private Camera _baseCamera = null!;
    private int _scrollWheelSpeed;

    public CameraPosition? PositionForSize { get; private set; }

    /// <summary>Whether the player can't scroll, because everything important is already visible above a panel.</summary>
    public bool IsHeld { get; private set; }

    /// <summary>Whether the view is moving by itself. The player can't aim then, because his target would have moved by the time of the tap.</summary>
    public bool IsSettling => IsComingNearer || _isRubbering;
    private bool IsComingNearer => _stepBack != _wantedStepBack || _aside != 0;

    private float Z
    {
        get => MovementContainer.LocalPosition.Z;
        set => MovementContainer.LocalPosition = MovementContainer.LocalPosition with { Z = value };
    }

    /// <summary>Creates the camera's objects with a proxy, which is not enabled yet.</summary>
    public static CameraMovement Create(Transform parent)
    {
        Transform Part(string name, Transform below)
        {
            var part = new SceneObject(name).Transform;
            part.SetParent(below, false);
            return part;
        }
        var root = Part("Camera movement", parent);
        var rig = root.SceneObject.Add<CameraMovement>();
        rig.HeightContainer = Part("Height", root);
        rig.MovementContainer = Part("Movement", rig.HeightContainer);
        rig.ZeroOffsetContainer = Part("Zero offset", rig.MovementContainer);
        rig.RotationContainer = Part("Rotation", rig.ZeroOffsetContainer);
        rig.CameraContainerAfterPlacingRotationContainer = Part("Camera after placing", rig.RotationContainer);
        var before = rig.CameraContainerBeforePlacingRotationContainer = Part("Camera before placing", rig.MovementContainer);
        rig.CameraProxy = Part("Proxy", before).SceneObject.Add<CameraProxy>();
        (rig.CameraProxy.orthographic, rig.CameraProxy.nearClipPlane, rig.CameraProxy.farClipPlane) = (true, 10, 220);
        (rig.CameraProxy.syncTransform, rig.CameraProxy.CullingMask, rig.CameraProxy.renderer) = (true, -1, 1);
        root.SceneObject.Add<MarketingCameraMovement>().Camera = rig;
        return rig;
    }

    /// <param name="width">The width of the board in tiles.</param>
    public void Init(int width, int height, bool isInBoardEditor, Camera mainCamera, int scrollWheelSpeed)
    {
        (_baseCamera, _scrollWheelSpeed) = (mainCamera, scrollWheelSpeed);
        ChangeCameraHorizontalOffset(0);
        ChangeCameraVerticalOffset(0);
        ChangeCameraPitch(0);
        (_stepBack, _wantedStepBack, _aside, _speed, _coveredBelow) = (0, 0, 0, 1, 0);
        ChangeCameraZoom(0);
        _isInBoardEditor = isInBoardEditor;

        (_width, _height, _coveredByMode, _heightOfMode, IsHeld) = (width, height, 0, null, false);
        _reached.Clear();
        _isMoving = _isRubbering = _forcedInvalidMove = false;
        _scrollVelocity = default;
        _tilt = 0;
        Fit(isNew: true);
    }

    /// <summary>Tilts the camera as it suits the window's shape. The point on the ground that it looks at becomes the one around which it turns.</summary>
    private void Aim()
    {
        var (before, proxy) = (CameraContainerBeforePlacingRotationContainer, CameraProxy.Transform);
        _tilt = Tilt;
        before.LocalAngles = new(_tilt, 0, 0);
        before.LocalPosition = Vector3.Transform(-Vector3.UnitZ * Distance, before.LocalRotation);
        ZeroOffsetContainer.LocalPosition = default;
        proxy.SetParent(before, false);
        (proxy.LocalPosition, proxy.LocalAngles) = (default, default);
        var forward = proxy.Forward;
        var distance = MathF.Abs(forward.Y) < 1e-6f ? 0 : -proxy.Position.Y / forward.Y;
        ZeroOffsetContainer.Position = proxy.Position + forward * distance;
        proxy.SetParent(CameraContainerAfterPlacingRotationContainer);
    }

    /// <summary>Fits the view to the board and to the shape of the window.</summary>
    /// <param name="isNew">Whether the board is new. If not, the view stays where the player has scrolled it, as far as possible.</param>
    private void Fit(bool isNew)
    {
        _fitted = Display.Size;
        var key = $"{_width}x{_height}";
        CameraPosition position;
        if (BattleShape.IsWide) (position, BattleShape.AroundBoard) = ComputeAcross(key);
        else position = PositionPerSize.FindLast(entry => entry.key == key) ?? Compute(key);
        _initialZoom = position.OrthographicSize;
        // Narrow screens show as much of the board's width as others.
        if (_fitted.X / _fitted.Y is > 0 and < AspectOfReference and var aspect) _initialZoom /= aspect / AspectOfReference;
        (_frustumHeight, _screenHeight) = (2 * position.OrthographicSize, _fitted.Y);
        (_scrollMinZ, _scrollMaxZ) = _isInBoardEditor ? (position.RubberMinZ, position.RubberMaxZ) : (position.ScrollMinZ, position.ScrollMaxZ);
        (_rubberMinZ, _rubberMaxZ) = (position.RubberMinZ, position.RubberMaxZ);
        (_originalScrollMinZ, _originalRubberMinZ) = (_scrollMinZ, _rubberMinZ);
        PositionForSize = position;
        if (!BattleShape.IsWide) foreach (var (place, _) in _reached) ScrollTo(place);
        MovementContainer.LocalPosition = new(position.X, position.Y, isNew ? position.Z : Math.Clamp(Z, _scrollMinZ, MathF.Max(_scrollMinZ, _scrollMaxZ)));
        MovementContainer.LocalAngles = new(0, BattleShape.Turn, 0);
        if (!isNew) (_stepBack, _wantedStepBack, _aside) = (0, 0, 0);
        if (_tilt != Tilt) Aim();
        ApplyZoom();
    }

    /// <summary>Moves the board down to make room for a mode's display over its far end.</summary>
    /// <param name="covered">The share of an upright screen's height that the mode covers in addition to the usual interface.</param>
    /// <param name="heightInWide">Returns the height of the mode's display in a wide window, in units of the interface. It may change with the window's shape.</param>
    public void MakeRoomForMode(float covered, Func<float> heightInWide)
    {
        if (_coveredByMode == covered && (_heightOfMode?.Invoke() ?? 0) == heightInWide() || _width == 0) return;
        (_coveredByMode, _heightOfMode) = (covered, heightInWide);
        Fit(isNew: true);
    }

    /// <summary>Makes the part of the board visible that a panel at the bottom of the screen covers. Without a panel the view returns to its usual distance.</summary>
    /// <param name="scrollToAdjust">Whether the view scrolls to the uncovered part.</param>
    /// <param name="cameraZPosition">The position to scroll to; null for the lower end.</param>
    public void SetBottomOffset(float screenHeightPercentage, bool scrollToAdjust, int? cameraZPosition = null)
    {
        if (BattleShape.IsWide)
        {
            MakeRoom(screenHeightPercentage);
            return;
        }
        Globals.Get()?.baseCamera?.UpdateProxy();
        var (low, high) = (_baseCamera.ViewportToWorld(default), _baseCamera.ViewportToWorld(Vector3.One));
        var offset = new Vector2(high.Y - low.Y, high.Z - low.Z).Length() * screenHeightPercentage;
        if (screenHeightPercentage == 0 && _wantedStepBack != 0) (_wantedStepBack, _speed) = (0, 0);
        IsHeld = false;
        var (scroll, rubber) = (_scrollMinZ, _rubberMinZ);
        (_scrollMinZ, _rubberMinZ) = (_originalScrollMinZ - offset, _originalRubberMinZ - offset);
        if (!scrollToAdjust || scroll == _scrollMinZ && rubber == _rubberMinZ) return;
        if (screenHeightPercentage == 0)
        {
            RubberCamera();
            SlideCamera();
        }
        else
        {
            Z = cameraZPosition ?? _scrollMinZ;
        }
    }

    /// <summary>
    /// Shows the tiles between two rows in the part of the screen that the interface leaves free, from a greater distance if necessary. This ends when no panel covers the bottom any more.
    /// </summary>
    /// <param name="nearZ">The position of the row that is lowest on the screen, which is always visible.</param>
    /// <param name="coveredBelow">The covered share of the screen's height.</param>
    public void ShowRows(float nearZ, float farZ, float coveredBelow, float coveredAbove)
    {
        if (BattleShape.IsWide)
        {
            MakeRoom(coveredBelow);
            return;
        }
        var near = _initialZoom + _currentZoom;
        var free = MathF.Max(0.1f, 1 - coveredBelow - coveredAbove);
        var size = Math.Clamp(((farZ - nearZ) * Slope + AboveTile + BelowTile) / free / 2, near, near * FurthestAway);
        _stepBack = _wantedStepBack = size - near;
        ApplyZoom();
        var (lowest, highest) = (farZ + (AboveTile - size * (1 - 2 * coveredAbove)) / Slope, nearZ + (size * (1 - 2 * coveredBelow) - BelowTile) / Slope);
        Z = MathF.Min(MathF.Max(Z, lowest), highest);
        IsHeld = lowest <= highest;
        (_scrollMinZ, _rubberMinZ) = (MathF.Min(_scrollMinZ, Z), MathF.Min(_rubberMinZ, Z));
    }

    /// <summary>Fits the whole board between the panels above and below it in a wide window. When a panel was closed, the view comes nearer gradually.</summary>
    private void MakeRoom(float coveredBelow)
    {
        var isLeaving = coveredBelow == 0 && _coveredBelow > 0;
        var (size, x) = (CameraProxy.OrthographicSize, MovementContainer.LocalPosition.X);
        (_coveredBelow, IsHeld) = (coveredBelow, false);
        Fit(isNew: false);
        if (!isLeaving) return;
        (_stepBack, _aside, _speed) = (size - CameraProxy.OrthographicSize, x - MovementContainer.LocalPosition.X, 0);
        ApplyZoom();
    }

    /// <summary>Makes a place visible, which may lie beyond the tiles. In an upright window the player can scroll to it, while a wide window always shows it.</summary>
    /// <param name="isTaken">Whether there is a unit. A free place is shown in a wide window only as long as the player can place a unit there.</param>
    public void Reach(Vector3 place, bool isTaken = true)
    {
        var known = _reached.FindIndex(it => Vector3.Distance(it.Place, place) < 1);
        if (known >= 0 && (_reached[known].IsTaken || !isTaken)) return;
        if (known >= 0) _reached[known] = (place, true);
        else _reached.Add((place, isTaken));
        if (BattleShape.IsWide) Fit(isNew: true);
        else if (known < 0) ScrollTo(place);
    }

    private void ScrollTo(Vector3 place)
    {
        var visible = _frustumHeight / 2 * (1 - Covered) / Slope;
        var (below, above) = (MathF.Max(0, _originalScrollMinZ - (place.Z - AroundPlace + visible)), MathF.Max(0, place.Z + AroundPlace - visible - _scrollMaxZ));
        (_scrollMinZ, _rubberMinZ) = (_scrollMinZ - below, _rubberMinZ - below);
        (_originalScrollMinZ, _originalRubberMinZ) = (_originalScrollMinZ - below, _originalRubberMinZ - below);
        (_scrollMaxZ, _rubberMaxZ) = (_scrollMaxZ + above, _rubberMaxZ + above);
    }

    public void StartMoving() => _isMoving = !IsHeld;
    public void StopMoving() => _isMoving = false;
    public void ForcedInvalidMove(bool value) => _forcedInvalidMove = value;
    public void ChangeCameraHorizontalOffset(float offset) => HeightContainer.LocalPosition = HeightContainer.LocalPosition with { X = offset };

    public void ChangeCameraVerticalOffset(float offset)
    {
        Tell("vertical offset", offset);
        HeightContainer.LocalPosition = HeightContainer.LocalPosition with { Y = offset };
    }

    public void ChangeCameraPitch(float angle)
    {
        Tell("pitch", angle);
        _currentPitch = angle;
        RotationContainer.LocalAngles = RotationContainer.LocalAngles with { X = -angle };
    }

    public void ChangeCameraZoom(float value)
    {
        Tell("zoom", value);
        _currentZoom = value;
        Resize(Size);
    }

    public void SetOrthographicSize(float size)
    {
        // During the movement the size changes in each frame, so it isn't reported.
        if (!IsComingNearer) Tell("orthographic size", size);
        Resize(size);
    }

    private float Size => _initialZoom + _currentZoom + _stepBack;
    private void Resize(float size) => CameraProxy.OrthographicSize = MathF.Max(size, 0.01f);

    public float GetCurrentCameraPitch() => _currentPitch;
    public float GetCurrentCameraZoom() => _currentZoom;
    public float GetCurrentCameraHeight() => HeightContainer.LocalPosition.Y;

    private void ApplyZoom()
    {
        SetOrthographicSize(Size);
        if (PositionForSize != null) MovementContainer.LocalPosition = MovementContainer.LocalPosition with { X = PositionForSize.X + _aside };
    }

    public void Dispose() { }

    protected override void OnFrame()
    {
        GuardPositions();
        if (PositionForSize != null && _fitted != Display.Size) Fit(isNew: false);
        _speed = MathF.Min(1, _speed + Clock.Delta / SecondsToGatherSpeed);
        if (IsComingNearer) StepNearer();
        if (_isMoving && !_forcedInvalidMove)
        {
            if (QMInput.touchCount != 1) ReactToTouch();
            else if (!_isInBoardEditor || QMInput.touches[0].fingerId == Finger.MiddleButton) ReactToTouch(QMInput.touches[0]);
        }
        if (QMInput.touchCount > 0) return;
        if (_isRubbering) RubberCamera();
        else if (_scrollVelocity.LengthSquared() >= 1e-10f) SlideCamera();
    }

    public void ReactToTouch(QMTouch touch)
    {
        // The view must not jump when one of two fingers is lifted.
        if (QMInput.oldTouchCount > 1) return;
        if (touch.phase == TouchPhase.Moved) HandleUpdate(touch.delta);
    }

    /// <summary>Moves the view by a step of the mouse wheel.</summary>
    public void ReactToTouch()
    {
        if (_scrollWheelSpeed != 0) HandleUpdate(new(0, -Devices.Scroll.Y * _scrollWheelSpeed));
    }

    /// <summary>Moves the view by a step of a drag, in pixels.</summary>
    public void HandleUpdate(Vector2 delta)
    {
        var z = Z;
        var freedom = 1f;
        if (delta.Y < 0 && z > _scrollMaxZ) freedom = Freedom(z, _scrollMaxZ, _rubberMaxZ);
        else if (delta.Y > 0 && z < _scrollMinZ) freedom = Freedom(z, _scrollMinZ, _rubberMinZ);
        z = Math.Clamp(z - freedom * delta.Y / _screenHeight * _frustumHeight, _rubberMinZ, MathF.Max(_rubberMinZ, _rubberMaxZ));
        Z = z;
        var seconds = Clock.Delta > 0 ? Clock.Delta : 1f / 60;
        _scrollVelocity = -delta / seconds;
        _isRubbering = IsOutside(z);
    }

    public void SlideCamera()
    {
        if (_isInBoardEditor) return;
        _scrollVelocity *= MathF.Max(0, 1 - Clock.Delta * 1.3f / inertiaDuration);
        _scrollVelocity += new Vector2(_scrollVelocity.X >= 0 ? -2 : 2, _scrollVelocity.Y >= 0 ? -2 : 2);
        Z += _scrollVelocity.Y * 0.05f * Clock.Delta;
        if (_scrollVelocity.Length() < 10) _scrollVelocity = default;
        _isRubbering = IsOutside(Z);
    }

    public void RubberCamera()
    {
        _scrollVelocity = default;
        var goal = Math.Clamp(Z, _scrollMinZ, MathF.Max(_scrollMinZ, _scrollMaxZ));
        Z += (goal - Z) * SpringStep;
        if (MathF.Abs(goal - Z) < NearlyThere) Z = goal;
        if (!IsOutside(Z)) _isRubbering = false;
    }

    /// <summary>Moves the view nearer at the speed at which it springs back, so that both movements end together.</summary>
    private void StepNearer()
    {
        _stepBack += (_wantedStepBack - _stepBack) * SpringStep;
        _aside -= _aside * SpringStep;
        if (MathF.Abs(_wantedStepBack - _stepBack) + MathF.Abs(_aside) < NearlyThere) (_stepBack, _aside) = (_wantedStepBack, 0);
        ApplyZoom();
    }

    private float SpringStep => Math.Clamp(RubberSmooth * _speed * Clock.Delta, 0, 1);
    private bool IsOutside(float z) => z < _scrollMinZ || z > _scrollMaxZ;

    /// <summary>The resistance to a drag, from 1 at the end of the board to 0 at the limit.</summary>
    private static float Freedom(float z, float end, float limit)
    {
        var beyond = limit == end ? 1 : Math.Clamp((z - end) / (limit - end), 0, 1);
        return 1 - (MathF.Pow(beyond - 1, 3) + 1);
    }

    private float MiddleColumn => (_width + 1) * Art.TileArt.Column / 2;

    /// <summary>Calculates a position that shows the full width of the board, which begins behind a column of land, and as much of its length as possible.</summary>
    private CameraPosition Compute(string key)
    {
        var (wide, deep) = ((_width - 1) * Art.TileArt.Column + BesideColumns, (_height - 0.5f) * Art.TileArt.Row + BesideRows);
        // Units in the last row reach higher than its tiles.
        var middleOfBoard = (_height - 0.5f) / 2 * Art.TileArt.Row + 0.6f;
        var size = MathF.Max(wide / 2 / AspectOfReference, Nearest);
        // If the whole board fits from a slightly greater distance, that one is used. Otherwise the player has to scroll.
        var free = 1 - Covered - _coveredByMode;
        if (deep * Slope / 2 / free is var whole && whole < size * (_coveredByMode > 0 ? FurtherAwayForModes : FurtherAway)) size = MathF.Max(size, whole);
        var (middle, reach) = (middleOfBoard + (CoveredAbove - CoveredBelow + _coveredByMode) * size / Slope, MathF.Max(0, deep / 2 - size * free / Slope));
        return CreatePosition(key, MiddleColumn, middle, reach, Rubber, size);
    }

    /// <summary>Calculates a position that shows the whole board between the panels above and below it, with all places beyond its ends that have to be visible.</summary>
    private (CameraPosition Position, RoomAroundBoard Around) ComputeAcross(string key)
    {
        var aspect = Display.Size.X / Display.Size.Y;
        var above = BattleShape.ShareOf(BattleShape.BarHeight + (_heightOfMode?.Invoke() ?? 0));
        var below = MathF.Max(_coveredBelow, BattleShape.ShareOf(BelowWide));
        // Units in the farthest row reach higher than its tiles.
        var (low, high) = (Art.TileArt.Radius * Slope + Edge, MathF.Max(Art.TileArt.Radius * Slope, AboveFurthest));
        var tall = (_width - 1) * Art.TileArt.Column * Slope + low + high;
        var (left, right, wide) = GetEndsAcross();
        var size = MathF.Max(wide / 2 / aspect, tall / 2 / MathF.Max(0.1f, 1 - above - below));
        // The board is centred as long as all units beside it remain visible.
        var (middle, reach) = ((_height - 0.5f) * Art.TileArt.Row / 2, size * aspect);
        var (x, z) = (MiddleColumn + BattleShape.Side * ((below - above) * size - (high - low) / 2) / Slope, Math.Clamp(middle, MathF.Min(right - reach, left + reach), left + reach));
        return (CreatePosition(key, x, z, 0, 0, size), GetRoomAcross(z, size, size * (1 - above - below) - tall / 2, size * (1 + above - below) + (high - low) / 2));
    }

    /// <summary>The range along the board that has to be visible in a wide window.</summary>
    private (float Left, float Right, float Wide) GetEndsAcross()
    {
        var (left, right) = (-Art.TileArt.Row / 2 - BesideBoard, _height * Art.TileArt.Row + BesideBoard);
        // The panels in the corners stand beside the tiles, but above the places beyond them.
        var wide = (right - left) / (1 - (BattleShape.HasCorners ? 2 * BattleShape.CornerWidth * BattleShape.Unit / Display.Size.X : 0));
        foreach (var (place, isTaken) in _reached)
            if (isTaken || _coveredBelow > 0 && place.Z < 0) (left, right) = (MathF.Min(left, place.Z - BesidePlace), MathF.Max(right, place.Z + BesidePlace));
        return (left, right, MathF.Max(right - left, wide));
    }

    private RoomAroundBoard GetRoomAcross(float z, float size, float above, float middle)
    {
        var unit = Display.Size.Y / (2 * size);
        var (near, far) = (Display.Size.X / 2 - (z + Art.TileArt.Row / 2) * unit, Display.Size.X / 2 - (_height * Art.TileArt.Row - z) * unit);
        return BattleShape.IsFromFarEnd ? new(far, near, above * unit, middle * unit) : new(near, far, above * unit, middle * unit);
    }

    /// <param name="reach">The distance from the middle by which the player can scroll in both directions.</param>
    private CameraPosition CreatePosition(string key, float x, float middle, float reach, float rubber, float size) => new()
    {
        key = key, X = x, Z = middle - reach, OrthographicSize = size, OutlineMultiplier = SizeOfOutlines / size,
        ScrollMinZ = middle - reach, ScrollMaxZ = middle + reach, RubberMinZ = middle - reach - rubber, RubberMaxZ = middle + reach + rubber,
        ProjectionX = MiddleColumn, ProjectionY = HeightOfProjector, ProjectionZ = middle, ProjectionOrthographicSize = size,
    };

    private void Tell(string what, float value) => KalnViewLogger.AddBreadcrumb(LogTopic.Camera, "Set Camera {0} {1}: {2}", SceneObject.Name, what, value);

    /// <summary>Replaces positions that are no numbers. Otherwise the screen would stay empty for the rest of the battle.</summary>
    private void GuardPositions()
    {
        Guard(0, Transform);
        Guard(1, CameraProxy.Transform);
        Guard(2, CameraContainerBeforePlacingRotationContainer);
        Guard(3, CameraContainerAfterPlacingRotationContainer);
        Guard(4, ZeroOffsetContainer);
        Guard(5, RotationContainer);
        Guard(6, MovementContainer);
        Guard(7, HeightContainer);
    }

    private void Guard(int i, Transform part)
    {
        var place = part.LocalPosition;
        if (!float.IsNaN(place.X + place.Y + place.Z) || !float.IsNaN(place.X) && !float.IsNaN(place.Y) && !float.IsNaN(place.Z))
        {
            _lastValid[i] = place;
            return;
        }
        KalnViewLogger.Log($"Resetting invalid local position {place} to last known valid position {_lastValid[i]}", LogLevel.Error);
        part.LocalPosition = _lastValid[i];
    }
}
