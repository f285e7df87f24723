#nullable disable annotations
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

// Movement, placement and facing
public abstract partial class AUnitView
{
    /// <summary>World units.</summary>
    public const float ONE_TILE_DISTANCE = 3.46f;

    /// <summary>The distance in tiles at which a flying unit reaches its full height.</summary>
    public const float FULL_JUMP_TILE_DISTANCE = 5;
    public const float SCALE_BY_HEIGHT_FACTOR = 0.1f;

    private protected List<TileView> _feetTiles = [];

    public bool BlockMovementRotation, PauseMovement, AllowMovementToOccupiedTiles;

    /// <summary>The callback comes when the unit stands still, or at once when it cannot move.</summary>
    public void Move(List<UnitMovementPathNode> path, Action onFinishedMovement, bool animate) => onFinishedMovement?.Invoke();
    public float GetMoveDuration() => 0;

    /// <summary>Seconds for a tile, instead of those of the unit's type.</summary>
    public void SetMoveDuration(float value) { }
    public void ResetMoveDuration() { }
    public float CalculateDistanceBasedArcHeight(float tileDistance) => 0;
    public bool IsCurrentlyPositionedOnTiles(List<TileView> tiles) => false;

    public void UpdateCurrentFeetTiles(List<TileView> feetTiles, bool logically, bool updatePosition, bool playTileSounds, bool isSwitch = false) { }
    public void UpdateTilesLogically(List<TileView> feetTiles, bool isSwitch = false) { }
    public void RemoveFromTiles(bool clearFeetTiles) { }
    public void UpdateVisualPositionBasedOnTiles(List<TileView> tiles) { }
    public Vector3 CalculatePositionBasedOnTile(TileView tile) => default;
    public Vector3 CalculatePositionBasedOnTiles(List<TileView> tiles) => default;
    public Vector3 CalculatePositionBasedOnCurrentTiles() => default;
    public static Vector3 CalculateMidpoint(IReadOnlyCollection<Vector3> points) => default;
    public void UpdatePosition(Vector3 position) { }
    public void UpdateScale(float scale) { }
    public void UpdateRotation(Quaternion rotation) { }
    protected virtual void RefreshLocalPosition() { }

    /// <param name="rotation">In degrees; none leaves the view as it stands.</param>
    public void Place(List<TileView> unitFeetTiles, int? rotation) { }
    public void PlaceMachine(MachinePlatformView platform) { }
    public void PlayEnterTileSound(TileView tile) { }

    public TileView MainTile => _feetTiles.Count > 0 ? _feetTiles[0] : null;
    public List<TileView> Tiles => _feetTiles;
    public bool IsMultiTile => NumFeet > 1;
    public int NumFeet => _feetTiles?.Count ?? 0;
    public override AxialCoordinate LogicalPosition => MainTile?.LogicalPosition ?? new(-10, -10);
    public override AxialCoordinate VisualPosition => MainTile?.VisualPosition ?? new(-10, -10, HexLayout.OddQ);
    public override Vector3 Position => ContainerTransform.Position;

    /// <summary>The node that carries the facing and the scale.</summary>
    public override Transform Transform => PooledView?.Transform;

    /// <summary>The node that carries the place on the board.</summary>
    public Transform ContainerTransform => PooledView?.ContainerTransform;

    /// <summary>The node of the model itself.</summary>
    public Transform ObjectTransform => PooledView?.ObjectTransform;
    public int Distance(AxialCoordinate other) => 0;

    // At once, about the vertical axis
    public void LookAt(IBoardElementView other) { }
    public void LookAt(Vector3 targetPosition) { }
    public void LookAt(List<TileView> tiles) { }
    public void LookAwayFrom(IBoardElementView other) { }
    public void SetRotation(float rotation) { }

    // Over time
    public IEnumerator LookAt(IBoardElementView boardElementView, float speed, bool correctForHandedness = false) { yield break; }
    public IEnumerator LookAt(Vector3 targetPosition, float speed, bool correctForHandedness = false) { yield break; }
    public IEnumerator LookAt(List<TileView> tiles, float speed, bool correctForHandedness = false) { yield break; }
    public IEnumerator LookAwayFrom(IBoardElementView boardElementView, float speed) { yield break; }
    public IEnumerator LookAt(
        Transform transformToRotate, Vector3 targetPosition, float duration, Curve speedCurve = null, bool correctForHandedness = false,
        Quaternion? offsetRotation = null) { yield break; }
    public IEnumerator LookAt(
        Transform transformToRotate, float angleInDegrees, float duration, Curve speedCurve = null, bool correctForHandedness = false,
        Quaternion? offsetRotation = null) { yield break; }
    public IEnumerator AnimateRotation(Quaternion rotation, float speed) { yield break; }
    public IEnumerator AnimateRotationOverTime(Transform transformToRotate, Quaternion rotation, float duration, Curve speedCurve = null) { yield break; }
    public Quaternion ApplyHandednessCorrection(Quaternion rotation) => rotation;
    public static Vector3 AveragePosition(List<TileView> tiles) => default;
}
