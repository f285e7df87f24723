/*
 * Walks a unit's figure along a queue of path nodes, claims board tiles for it, and places and
 * turns it. Move fills the queue; MoveStep takes one node and StartMove records its start, offset
 * and length. Each call of UpdateMoveTween then advances that step by one fixed tick and, at its
 * end, calls MoveStep again, until the queue is empty and FinishMove runs. The tiles the unit owns
 * change with the first step, while the picture follows node by node. The container holds the
 * position and Transform the facing, so code that turns the unit also refreshes the model's
 * offset.
 */
using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

// Movement, placement and facing
public abstract partial class AUnitView
{
    /// <summary>In world units.</summary>
    public const float ONE_TILE_DISTANCE = 3.46f;

    /// <summary>The distance in tiles at which a flying unit reaches its full height.</summary>
    public const float FULL_JUMP_TILE_DISTANCE = 5;
    /// <summary>
    /// Growth for each world unit of arc height: an arc of 2 scales a flying unit to 1.2.
    /// </summary>
    public const float SCALE_BY_HEIGHT_FACTOR = 0.1f;

    /// <summary>
    /// The tiles the unit owns, with the main tile first. During a walk they can already be those
    /// of the path's end, so they don't tell where the figure is drawn.
    /// </summary>
    private protected List<TileView> _feetTiles = [];

    /// <summary>
    /// The timed turns set BlockMovementRotation, and StartMove then leaves the facing alone.
    /// PauseMovement freezes a step without losing its progress.
    /// </summary>
    public bool BlockMovementRotation, PauseMovement, AllowMovementToOccupiedTiles;

    private readonly Queue<UnitMovementPathNode> _pendingPath = [];
    /// <summary>
    /// The node queued last. It stays readable after the queue has been emptied, and steps take the
    /// end tiles and the final facing from it.
    /// </summary>
    private UnitMovementPathNode _lastOfPath;
    /// <summary>
    /// Null means that no step is under way; UpdateMoveTween, PassOthers and IsStanding rely on
    /// this.
    /// </summary>
    private List<TileView>? _tilesMovingTo;
    private List<TileView> _trodden = [];
    /// <summary>
    /// _moveTween runs from 0 to 1 within one node, not over the whole path. _tileDistance is the
    /// horizontal length of that node's step.
    /// </summary>
    private float _currentMoveDuration, _tileDistance, _moveTween, _flyingUnitArcHeight;
    private float? _forcedMoveDuration;
    private Vector3 _startingPosition, _destinationOffset;
    /// <summary>
    /// A world position to look at, not angles.
    /// </summary>
    private Vector3? _moveEndRotation;
    private Quaternion _previousRotation = Quaternion.Identity;

    /// <summary>Moves the unit. The callback comes when it stands still, or at once if it can't move.</summary>
    public void Move(List<UnitMovementPathNode> path, Action? onFinishedMovement, bool animate)
    {
        if (path.Count == 0)
        {
            onFinishedMovement?.Invoke();
            return;
        }
        // Only an animated move is refused for a dead unit; without animation it can still be put
        // elsewhere.
        if (IsDead() && animate)
        {
            KalnViewLogger.Log("UnitView.Move: Trying to move a dead unit", LogTopic.BattleVisuals, LogLevel.Warning, StackDict.New("unitId", _unitModel?.Id));
            onFinishedMovement?.Invoke();
            return;
        }
        // Registered before the idle callback below, whose branch for a dying unit calls it.
        if (onFinishedMovement != null) RegisterOnFinishedMovement(onFinishedMovement, waitForNextMovement: true);
        // A single node where the unit already stands needs no walking state, so the step starts
        // without waiting for idle.
        if (path.Count == 1 && IsCurrentlyPositionedOnTiles(path[0].FeetTiles)) animate = false;
        // Nodes are appended, so a path given while others still wait extends the queue, and
        // _lastOfPath then belongs to the newer path.
        foreach (var node in path) _pendingPath.Enqueue(_lastOfPath = node);
        if (animate)
        {
            RegisterOnIdle(_ =>
            {
                // A unit that dies before it has started must not be revived by the movement.
                if (!IsDyingOrDead)
                {
                    SetState(UnitState.StartingMove);
                    return;
                }
                // Nodes left in the queue would be walked by the next move and would keep
                // IsStanding false.
                _pendingPath.Clear();
                CallAndRemoveOnFinishedMovement();
            });
        }
        else MoveStep(isFirstStep: true);
    }

    public float GetMoveDuration() => _forcedMoveDuration ?? _unitType.MoveDuration;

    /// <summary>Sets the seconds for each tile, which replace those of the unit's type.</summary>
    public void SetMoveDuration(float value) => _forcedMoveDuration = value;
    public void ResetMoveDuration() => _forcedMoveDuration = null;
    /// <summary>
    /// The height grows linearly up to the full distance: 2.5 tiles give half of the type's arc
    /// height, 5 or more give all of it.
    /// </summary>
    public float CalculateDistanceBasedArcHeight(float tileDistance) => Math.Clamp(tileDistance / FULL_JUMP_TILE_DISTANCE, 0, 1) * _unitType.FlyingUnitArcHeight;
    /// <summary>
    /// The limit is a squared distance, so positions within 0.00001 world units count as equal. An
    /// empty list gives NaN, for which the comparison is false.
    /// </summary>
    public bool IsCurrentlyPositionedOnTiles(List<TileView> tiles) => Vector3.DistanceSquared(Position, CalculatePositionBasedOnTiles(tiles)) < 1e-10f;

    /// <summary>
    /// The three flags are independent: a walk claims its end tiles without moving the figure, and
    /// later moves the figure without claiming again.
    /// </summary>
    public void UpdateCurrentFeetTiles(List<TileView> feetTiles, bool logically, bool updatePosition, bool playTileSounds)
    {
        if (logically) UpdateTilesLogically(feetTiles);
        if (updatePosition) UpdateVisualPositionBasedOnTiles(feetTiles);
        if (!playTileSounds) return;
        foreach (var tile in feetTiles) PlayEnterTileSound(tile);
    }

    public void UpdateTilesLogically(List<TileView> feetTiles)
    {
        // Collected before the tiles change, because NumFeet reads the current list. A differing
        // or zero count is only logged, and the change still happens.
        var count = StackDict.New("unit", UnitId, "feetAmountBefore", NumFeet, "feetAmountAfter", feetTiles.Count);
        if (NumFeet > 0 && NumFeet != feetTiles.Count) KalnViewLogger.Log("Unit is changing amount of feet", LogTopic.BattleVisuals, LogLevel.Error, count);
        if (feetTiles.Count == 0) KalnViewLogger.Log("Unit is moving to 0 feet", LogTopic.BattleVisuals, LogLevel.Error, count);
        // The old tiles are released before the new ones are claimed. In the other order, a tile
        // in both lists would lose the id it had just received.
        RemoveFromTiles(clearFeetTiles: true);
        // A copy, so later changes to the caller's list don't alter the unit's tiles.
        _feetTiles = [.. feetTiles];
        foreach (var tile in _feetTiles) tile.SetUnitId(Id);
        if (PooledView != null) ClearsView.AddTo(PooledView, isLarge: NumFeet > 1);
        UpdateTileEffects();
        UpdateSelectionUiTransform();
    }

    /// <summary>Removes the unit from its tiles, except from those that already belong to another one.</summary>
    public void RemoveFromTiles(bool clearFeetTiles)
    {
        foreach (var tile in _feetTiles)
        {
            // A unit that started to move later may have claimed this tile already, and clearing
            // it would erase that unit's id.
            if (tile.GetUnitId() == Id) tile.ClearUnitId();
        }
        // Takes a new list instead of emptying the old one, because _trodden can refer to the same
        // list and still needs its tiles to let the plants rise. Without clearing, the list stays
        // although the tiles no longer carry the id.
        if (clearFeetTiles) _feetTiles = [];
    }

    public void UpdateVisualPositionBasedOnTiles(List<TileView> tiles) => UpdatePosition(CalculatePositionBasedOnTiles(tiles));
    public Vector3 CalculatePositionBasedOnTile(TileView tile) => tile.UnitPositionWithOffset(_unitType.ElevateInBushes);
    public Vector3 CalculatePositionBasedOnTiles(List<TileView> tiles) => CalculateMidpoint(tiles.ConvertAll(CalculatePositionBasedOnTile));
    public Vector3 CalculatePositionBasedOnCurrentTiles() => CalculatePositionBasedOnTiles(_feetTiles);

    /// <summary>
    /// No points give 0 / 0, thus NaN in each coordinate; UpdatePosition ignores such a result.
    /// </summary>
    public static Vector3 CalculateMidpoint(IReadOnlyCollection<Vector3> points)
    {
        var sum = Vector3.Zero;
        foreach (var point in points) sum += point;
        return sum / points.Count;
    }

    public void UpdatePosition(Vector3 position)
    {
        // The sum is NaN as soon as one coordinate is, so the unit keeps its last valid position.
        if (!float.IsNaN(position.X + position.Y + position.Z)) ContainerTransform.Position = position;
    }

    private const float LargeScale = 1.8f;

    public void UpdateScale(float scale) => Transform.LocalScale = new(scale);

    public void UpdateRotation(Quaternion rotation)
    {
        Transform.LocalRotation = rotation;
        RefreshLocalPosition();
    }

    protected virtual void RefreshLocalPosition()
    {
        // The offset is read in the container's space and written as a world position, which is
        // why callers repeat this after turning the unit.
        if (_unitType.UseLocalOffset) ObjectTransform.Position = ContainerTransform.ToWorld(_unitType.LocalOffset);
    }

    /// <param name="rotation">The rotation in degrees; null leaves the view as it is.</param>
    public void Place(List<TileView> unitFeetTiles, int? rotation)
    {
        if (_isDisposed) return;
        PooledView.SelectionVisualization.SetNumFeet(unitFeetTiles.Count);
        // A unit on three tiles has to look larger than heroes.
        ObjectTransform.LocalScale = new(unitFeetTiles.Count > 2 ? LargeScale : 1);
        // The position has to be set before the facing, since LookAt measures the direction from
        // it.
        UpdateCurrentFeetTiles(unitFeetTiles, logically: true, updatePosition: true, playTileSounds: false);
        // A given rotation wins. Otherwise a boss looks from the midpoint of its tiles towards the
        // first one, and other units get the neutral rotation.
        if (rotation is { } degrees) UpdateRotation(Turn.About(Vector3.UnitY, degrees));
        else if (IsBoss && unitFeetTiles.Count > 0) LookAt(unitFeetTiles[0]);
        else UpdateRotation(Quaternion.Identity);
    }

    /// <summary>
    /// A machine takes its position and facing from the platform and claims no tiles, so the ring
    /// is told one foot here instead of reading NumFeet.
    /// </summary>
    public void PlaceMachine(MachinePlatformView platform)
    {
        PooledView.SelectionVisualization.SetNumFeet(1);
        PooledView.SelectionVisualization.SetMachine();
        PooledView.Body.Get<FigureCollider>()!.StandsAside = true;
        UpdatePosition(platform.GetPosition());
        UpdateRotation(platform.GetRotation());
    }

    public void PlayEnterTileSound(TileView tile) => _soundPlayer.OnEnterTile(_unitType.MovementType, tile.Style, tile.Variation, tile.TypeId);

    public TileView? MainTile => _feetTiles.Count > 0 ? _feetTiles[0] : null;
    public List<TileView> Tiles => _feetTiles;
    public bool IsMultiTile => NumFeet > 1;
    public int NumFeet => _feetTiles?.Count ?? 0;
    /// <summary>
    /// The coordinates -10, -10 stand for a unit without tiles. Check MainTile before using them
    /// for distances.
    /// </summary>
    public override AxialCoordinate LogicalPosition => MainTile?.LogicalPosition ?? new(-10, -10);
    public override AxialCoordinate VisualPosition => MainTile?.VisualPosition ?? new(-10, -10, HexLayout.OddQ);
    public override Vector3 Position => ContainerTransform.Position;

    /// <summary>The node with the direction and the scale of the unit.</summary>
    public override Transform Transform => PooledView?.Transform!;

    /// <summary>The node with the position on the board.</summary>
    public Transform ContainerTransform => PooledView?.ContainerTransform!;

    /// <summary>The node of the model itself.</summary>
    public Transform ObjectTransform => PooledView?.ObjectTransform!;
    /// <summary>
    /// Counts hex steps from the main tile alone, also for a unit on several tiles.
    /// </summary>
    public int Distance(AxialCoordinate other) => VisualPosition.ToCubeCoordinate().Distance(other.ToCubeCoordinate());

    // Turning at once about the vertical axis
    public void LookAt(IBoardElementView other) => LookAt(other.Transform!.Position);
    public void LookAt(Vector3 targetPosition) => Face(targetPosition - Transform.Position);

    /// <summary>
    /// A null or empty list leaves the facing unchanged.
    /// </summary>
    public void LookAt(List<TileView> tiles)
    {
        if (tiles is { Count: > 0 }) LookAt(AveragePosition(tiles));
    }

    public void LookAwayFrom(IBoardElementView other) => Face(Transform.Position - other.Transform!.Position);

    /// <summary>
    /// Sets the world rotation and remembers the one before, whereas UpdateRotation sets the local
    /// rotation and remembers nothing.
    /// </summary>
    public void SetRotation(float rotation)
    {
        if (_isDisposed) return;
        _previousRotation = Transform.Rotation;
        Transform.Rotation = Turn.About(Vector3.UnitY, rotation);
        RefreshLocalPosition();
    }

    // Turning over time
    public IEnumerator LookAt(IBoardElementView boardElementView, float speed, bool correctForHandedness = false) =>
        LookAt(boardElementView.Transform!.Position, speed, correctForHandedness);

    /// <summary>
    /// The goal is computed when this is called, not when the enumerator first runs, so a target
    /// that moves afterwards is not followed.
    /// </summary>
    public IEnumerator LookAt(Vector3 targetPosition, float speed, bool correctForHandedness = false) =>
        AnimateRotation(Correct(Towards(targetPosition - Transform.Position), correctForHandedness), speed);

    public IEnumerator LookAt(List<TileView> tiles, float speed, bool correctForHandedness = false)
    {
        if (tiles is { Count: > 0 }) yield return LookAt(AveragePosition(tiles), speed, correctForHandedness);
    }

    public IEnumerator LookAwayFrom(IBoardElementView boardElementView, float speed)
    {
        _previousRotation = Transform.Rotation;
        return AnimateRotation(Towards(Transform.Position - boardElementView.Transform!.Position), speed);
    }

    /// <summary>
    /// The offset is joined to the direction first, and the handedness angle is then added to the
    /// combined rotation.
    /// </summary>
    public IEnumerator LookAt(
        Transform transformToRotate, Vector3 targetPosition, float duration, Curve? speedCurve = null, bool correctForHandedness = false,
        Quaternion? offsetRotation = null) =>
        AnimateRotationOverTime(
            transformToRotate, Correct(Towards(targetPosition - transformToRotate.Position) * (offsetRotation ?? Quaternion.Identity), correctForHandedness), duration, speedCurve);

    /// <summary>
    /// The angle is absolute about the vertical axis, not added to the present facing.
    /// </summary>
    public IEnumerator LookAt(
        Transform transformToRotate, float angleInDegrees, float duration, Curve? speedCurve = null, bool correctForHandedness = false,
        Quaternion? offsetRotation = null) =>
        AnimateRotationOverTime(
            transformToRotate, Correct(Turn.About(Vector3.UnitY, angleInDegrees) * (offsetRotation ?? Quaternion.Identity), correctForHandedness), duration, speedCurve);

    /// <summary>
    /// The speed is in whole turns per second whatever the angle, so 2 takes half a second. It must
    /// be above 0, or the loop doesn't end.
    /// </summary>
    public IEnumerator AnimateRotation(Quaternion rotation, float speed)
    {
        if (_isDisposed) yield break;
        var start = _previousRotation = Transform.Rotation;
        BlockMovementRotation = true;
        for (var elapsed = 0f; elapsed < 1;)
        {
            elapsed += speed * BattleTime.DeltaTime;
            var share = Math.Clamp(elapsed, 0, 1);
            // Eases in and out: a quarter of the time gives about 0.16 of the turn, half of it
            // gives 0.5.
            Transform.Rotation = Quaternion.Slerp(start, rotation, share * share * (3 - 2 * share));
            RefreshLocalPosition();
            yield return null;
            // The view can be disposed while the enumerator waits, and its transforms must not be
            // touched after that.
            if (_isDisposed) yield break;
        }
        EndRotation(Transform, rotation);
    }

    /// <summary>
    /// The duration is in seconds. With 0 or less the loop is skipped and the final rotation is set
    /// at once; without a curve the turn is linear.
    /// </summary>
    public IEnumerator AnimateRotationOverTime(Transform transformToRotate, Quaternion rotation, float duration, Curve? speedCurve = null)
    {
        if (_isDisposed) yield break;
        _previousRotation = transformToRotate.Rotation;
        BlockMovementRotation = true;
        for (var elapsed = 0f; elapsed < duration; elapsed += BattleTime.DeltaTime)
        {
            transformToRotate.Rotation = Quaternion.Slerp(_previousRotation, rotation, speedCurve?.At(elapsed / duration) ?? elapsed / duration);
            RefreshLocalPosition();
            yield return null;
            if (_isDisposed) yield break;
        }
        // The last pass of the loop lies before the full duration, so the exact goal is set here.
        EndRotation(transformToRotate, rotation);
    }

    /// <summary>
    /// Shifts the angle about the vertical axis against the weapon side: with a correction of 20, a
    /// facing of 90 becomes 70 for Right and 110 for Left, and stays 90 otherwise.
    /// </summary>
    public Quaternion ApplyHandednessCorrection(Quaternion rotation)
    {
        var angle = _unitType.Handedness switch
        {
            UnitHandednessType.Right => -_unitType.HandednessCorrectionEulerAngle,
            UnitHandednessType.Left => _unitType.HandednessCorrectionEulerAngle,
            _ => 0,
        };
        return Turn.By(Turn.Angles(rotation) + new Vector3(0, angle, 0));
    }

    /// <summary>
    /// Uses the plain tile positions, without the unit's offset that CalculatePositionBasedOnTiles
    /// includes.
    /// </summary>
    public static Vector3 AveragePosition(List<TileView> tiles) => CalculateMidpoint(tiles.ConvertAll(tile => tile.Position));

    private void MoveStep(bool isFirstStep)
    {
        if (!_pendingPath.TryDequeue(out var node))
        {
            FinishMove();
            return;
        }
        var animate = true;
        if (isFirstStep)
        {
            // Read before the end tiles are claimed below, which would change NumFeet. A unit that
            // had no tiles has no place to walk from and jumps to the first node.
            animate = NumFeet > 0;
            // Has to come before the claim too, because that replaces _feetTiles and the starting
            // tiles would be lost.
            Tread(_feetTiles);
            // Other units already use the tiles where this one will be.
            if (_lastOfPath.IsLastOfPath) UpdateCurrentFeetTiles(_lastOfPath.FeetTiles, logically: true, updatePosition: false, playTileSounds: false);
        }
        StartMove(node.FeetTiles, animate, _lastOfPath.LastRotateTarget);
    }

    private void StartMove(List<TileView> tiles, bool animate, TileView? endRotation)
    {
        _tilesMovingTo = tiles;
        // During the step the figure touches both the tiles it leaves and those it enters, so both
        // stay trodden until it arrives.
        Tread([.. _trodden, .. tiles]);
        _currentMoveDuration = GetMoveDuration();
        _moveEndRotation = endRotation?.Position;
        if (!BlockMovementRotation) LookAt(tiles);
        _moveTween = animate ? 0 : 1;
        _startingPosition = Position;
        _destinationOffset = CalculatePositionBasedOnTiles(tiles) - _startingPosition;
        // Height is left out, so climbing takes no extra time: 6.92 world units across the board
        // are 2 tiles.
        _tileDistance = (_destinationOffset with { Y = 0 }).Length() / ONE_TILE_DISTANCE;
        _flyingUnitArcHeight = CalculateDistanceBasedArcHeight(_tileDistance);
    }

    private void UpdateMoveTween()
    {
        // A paused step keeps its tween and goes on from there.
        if (_tilesMovingTo == null || PauseMovement) return;
        if (_tileDistance > 0)
        {
            // The duration counts for each tile: 0.3 seconds over 2 tiles take 0.6 seconds, so a
            // fixed step of 0.02 adds 1/30. A duration of 0 or less ends the step at once and
            // avoids the division by zero.
            var time = _moveTween = _currentMoveDuration <= 0 ? 1 : _moveTween + Clock.FixedStep / (_currentMoveDuration * _tileDistance);
            // The curve gives the share of the way still to go, so a value of 0.25 means that 0.75
            // is done. Without a curve the movement is linear.
            var share = Math.Min(1 - (_unitType.MoveTween?.At(time) ?? 1 - time), 1);
            var arc = 0f;
            if (Traits.Contains(UnitTrait.Flying))
            {
                // A parabola that is 0 at both ends and reaches the full arc height halfway; at a
                // share of 0.75 it is 0.75 of that height. The scale therefore returns to 1 on
                // landing.
                arc = share * (1 - share) * 4 * _flyingUnitArcHeight;
                UpdateScale(1 + arc * SCALE_BY_HEIGHT_FACTOR);
            }
            UpdatePosition(_startingPosition + _destinationOffset * share + new Vector3(0, arc, 0));
        }
        if (_moveTween < 1 && _tileDistance > 0) return;
        var tiles = _tilesMovingTo;
        Tread(tiles);
        // Puts the figure exactly on the node. Ownership is left alone, since the path's end was
        // claimed with the first step.
        UpdateCurrentFeetTiles(tiles, logically: false, updatePosition: true, playTileSounds: true);
        if (_moveEndRotation is { } target) LookAt(target);
        else if (_pendingPath.Count == 0) WatchNearestEnemy();
        (_moveEndRotation, _tilesMovingTo) = (null, null);
        // Comes after the fields are reset, because MoveStep fills them again for the next node;
        // resetting them later would stop the walk.
        MoveStep(isFirstStep: false);
    }

    /// <summary>How far figures that pass each other are apart at the most, and the distance at which they begin to step aside, in tiles. Whoever only walks by keeps farther away.</summary>
    private const float WalkerAside = 0.45f, StanderAside = 0.4f, PassesWithin = 0.85f;

    /// <summary>Where the way leads over another unit's tile, both figures step aside, or they would melt into one. The one that walks passes in front.</summary>
    private void PassOthers()
    {
        if (_tilesMovingTo == null || PooledView == null) return;
        var side = Vector3.Cross(_destinationOffset with { Y = 0 }, Vector3.UnitY);
        // A step without horizontal movement has no side, and normalizing a zero vector would give
        // NaN.
        if (side.LengthSquared() < 1e-6f) return;
        // The vector is one tile long, so the constants for stepping aside can be given in tiles.
        side = Vector3.Normalize(side) * ONE_TILE_DISTANCE;
        var isInFront = Vector3.Dot(side, Vector3.Transform(Vector3.UnitZ, BattleShape.ToPlayer)) < 0;
        foreach (var unit in _views.GetAllUnitViews())
        {
            if (unit == this || unit.IsDyingOrDead || unit.PooledView == null || unit.Traits.Contains(UnitTrait.Steppable)) continue;
            // The share is 0 from 0.85 tiles on and 1 from 0.425 tiles down; 0.6375 tiles give
            // 0.5. The line after the check smooths it.
            var share = Math.Clamp(2 * (1 - Vector3.Distance(unit.Position, Position) / (PassesWithin * ONE_TILE_DISTANCE)), 0, 1);
            if (share <= 0) continue;
            share *= share * (3 - 2 * share);
            // Two that change places both keep to the same hand.
            var isMoving = unit._tilesMovingTo != null;
            PooledView.Sidestep.Step(side * (isMoving || isInFront ? WalkerAside * share : -WalkerAside * share));
            // At a full share a walker and a standing unit are 0.45 + 0.4 = 0.85 tiles apart. A
            // moving or immovable unit is not pushed from here.
            if (!isMoving && !unit.Traits.Contains(UnitTrait.Immovable)) unit.PooledView.Sidestep.Step(side * (isInFront ? -StanderAside * share : StanderAside * share));
        }
    }

    /// <summary>Whether the unit stands among others, and whether it may stand aside for them.</summary>
    internal bool IsStanding => _tilesMovingTo == null && _pendingPath.Count == 0 && !IsDyingOrDead && PooledView != null && !Traits.Contains(UnitTrait.Steppable);
    /// <summary>
    /// Ask IsStanding first, because it checks that PooledView exists and this property doesn't.
    /// </summary>
    internal bool MayYield => !IsMultiTile && !Traits.Contains(UnitTrait.Object) && !PooledView.IsCaptive;

    /// <summary>Lets the figure look at its enemies after a move, even if it has stepped back from them.</summary>
    private void WatchNearestEnemy()
    {
        AUnitView? nearest = null;
        foreach (var unit in _views.GetAllUnitViews())
        {
            // Units without tiles are left out, as their substitute coordinates would give a false
            // distance. Of equally near enemies the first one found stays.
            if (unit.IsFriend != IsFriend && !unit.IsDyingOrDead && unit.MainTile != null && (nearest == null || Distance(unit.VisualPosition) < Distance(nearest.VisualPosition))) nearest = unit;
        }
        if (nearest != null) PooledView?.Face.Watch(nearest.Position);
    }

    /// <summary>Keeps the plants flat on the tiles that the figure touches while it moves, and lets those rise that it has left.</summary>
    private void Tread(List<TileView> tiles)
    {
        // Adding comes before removing, so a tile in both lists is never let go in between. The
        // given list itself is kept, so callers must not change it afterwards.
        foreach (var tile in tiles) tile.Tread(1);
        foreach (var tile in _trodden) tile.Tread(-1);
        _trodden = tiles;
    }

    private void FinishMove()
    {
        Tread([]);
        // Outside the walking states there is no finishing phase, so the callbacks run at once,
        // without shake or sound.
        if (State is not (UnitState.StartingMove or UnitState.Moving))
        {
            CallAndRemoveOnFinishedMovement();
            return;
        }
        if (_unitType.ShowCameraShakeAfterMove) _effects.PlayMinorCameraShake();
        if (_unitType.SoundAfterMove is { } sound) _soundPlayer.PlaySfx(sound);
        SetState(UnitState.FinishingMove);
    }

    private void Face(Vector3 direction)
    {
        if (_isDisposed) return;
        _previousRotation = Transform.Rotation;
        // Below 0.0001 world units of horizontal distance there is no usable direction, and the
        // facing stays.
        if ((direction with { Y = 0 }).LengthSquared() > 1e-8f) Transform.Rotation = Towards(direction);
        RefreshLocalPosition();
    }

    private void EndRotation(Transform transformToRotate, Quaternion rotation)
    {
        // Released before the check for disposal, so the flag doesn't stay set when that check
        // returns.
        BlockMovementRotation = false;
        if (_isDisposed) return;
        transformToRotate.Rotation = rotation;
        RefreshLocalPosition();
    }

    private Quaternion Correct(Quaternion rotation, bool correctForHandedness) => correctForHandedness ? ApplyHandednessCorrection(rotation) : rotation;
    /// <summary>
    /// Without a usable horizontal direction the goal is the unit's present rotation, so turning
    /// the unit to it changes nothing.
    /// </summary>
    private Quaternion Towards(Vector3 direction) => (direction with { Y = 0 }).LengthSquared() > 1e-8f ? Turn.Towards(direction with { Y = 0 }) : Transform.Rotation;
}

/// <param name="FeetTiles">The unit's tiles after this node.</param>
/// <param name="IsSwitch">Whether the unit changes places with another one.</param>
/// <param name="LastRotateTarget">The tile that the unit faces at the end; null leaves its direction as it is.</param>
public readonly record struct UnitMovementPathNode(List<TileView> FeetTiles, bool IsLastOfPath, bool IsSwitch = false, TileView? LastRotateTarget = null);
