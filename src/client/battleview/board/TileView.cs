#nullable disable annotations // a tile need not have every kind of overlay
using Engine;
using KalnBattle;
using KalnClient.Boards;

namespace KalnClient;

public enum TerritoryEffectState { Neutral = 0, Player = 1, Enemy = 2 }

/// <summary>An effect that lies on a tile.</summary>
public sealed class TileEffectState
{
    public EffectType Type;
    public int? RemainingTurns;
    public int? CurrentLevel;
    public AbilityType? SourceAbility;
}

/// <summary>One tile of the board: its model, and what is shown on it.</summary>
public sealed partial class TileView(
    AxialCoordinate visualPosition, int elevation, SceneObject model, Theme theme, int style, int variation, float bridgeElevation, Camera gameCamera,
    SceneObject hexCollider, SceneObject footprintPrefab, SceneObject wingFootprintPrefab, IKalnTileViews tileViews,
    TileSelectionVisualization tileSelectionVisualization, KalnVisualTileConfiguration tileConfig, int bridgeRotation,
    Dictionary<TileAddOnType, SceneObject> addOns, SceneObject neutralTerritoryEffectPrefab, SceneObject playerTerritoryEffectPrefab,
    SceneObject enemyTerritoryEffectPrefab, SoundEvent someoneCapturedTerritorySoundEvent) : IBoardElementView, IViewEntity
{
    public const float TINY_UNIT_SHRUB_OFFSET = 1;

    private readonly IKalnTileViews _tileViews = tileViews;
    private readonly TileSelectionVisualization _selectVisuals = tileSelectionVisualization;
    private readonly KalnVisualTileConfiguration _tileConfig = tileConfig;
    private readonly Theme _theme = theme;
    private readonly SceneObject _footprintPrefab = footprintPrefab, _wingFootprintPrefab = wingFootprintPrefab;
    private readonly Camera _gameCamera = gameCamera;
    private readonly Dictionary<TileAddOnType, SceneObject> _addOns = addOns;
    private readonly SoundEvent _someoneCapturedTerritorySoundEvent = someoneCapturedTerritorySoundEvent;
    private readonly Dictionary<TerritoryEffectState, SceneObject> _territoryEffectPrefabs = new()
    {
        [TerritoryEffectState.Neutral] = neutralTerritoryEffectPrefab,
        [TerritoryEffectState.Player] = playerTerritoryEffectPrefab,
        [TerritoryEffectState.Enemy] = enemyTerritoryEffectPrefab,
    };
    private EntityId? _unitIdOnTile;

    /// <summary>Set once the battle has the tile.</summary>
    public EntityId Id { get; set; }
    public EntityId EntityId => Id;
    public int Style { get; } = style;
    public int Variation { get; } = variation;
    public int BridgeRotation { get; } = bridgeRotation;
    public float BridgeElevation { get; } = bridgeElevation;
    public int Elevation { get; } = elevation;

    /// <summary>By the effect's entity.</summary>
    public OrderedDictionary<EntityId, TileEffectState> Effects { get; } = [];

    /// <summary>In the grid of everything that is shown.</summary>
    public AxialCoordinate VisualPosition { get; } = visualPosition;

    /// <summary>On the board of the battle; only playable tiles have one.</summary>
    public AxialCoordinate LogicalPosition { get; private set; }
    public SceneObject HexCollider { get; } = hexCollider;
    public SceneObject Model { get; } = model;
    public Transform Transform => Model.Transform;
    public Transform HexTransform => HexCollider.Transform;
    public Vector3 Position => HexTransform.Position;
    public string TypeId => _tileConfig.Id;
    public string IdWithVariation => $"{TypeId}_{Variation + 1:00}";

    public float HeightOffset() => 0;

    /// <summary>Where projectiles and effects aim.</summary>
    public Vector3 PositionWithOffset => Position + new Vector3(0, HeightOffset(), 0);

    /// <summary>Where units stand.</summary>
    public Vector3 UnitPositionWithOffset(bool applyTinyUnitOffset) => PositionWithOffset;
    public Vector3 GetRandomPositionOnTile() => PositionWithOffset;
    public Vector3 GetNextRandomPositionOnTile() => PositionWithOffset;
    public void SetLogicalPosition(AxialCoordinate coordinate) => LogicalPosition = coordinate;
    public bool IsTeleportTile() => false;
    public SceneObject GetAddOn(TileAddOnType type) => _addOns[type];
    public override string ToString() =>
        $"[TileView {Id} @ Visual: {VisualPosition.Column}/{VisualPosition.Row}, Logical: {LogicalPosition.Column}/{LogicalPosition.Row}]";

    // Overlays: several can show at once
    public void ShowPlayable() { }
    public void ShowNonPlayable() { }
    public void ForceHideGridOverlay(bool isHidden) { }
    public void ForceHideAllOverlaysVisibility(bool isHidden) { }
    public void ShowMove() { }
    public void ShowOverlay(Material material) { }
    public void HideMovementAndConfirmationVisualization() { }
    public void ShowConfirm(bool showAsAbility) { }
    public void ShowObscuredOverlayVisualization() { }
    public void HideObscuredOverlayVisualization() { }
    public void ShowFinalMovementTileVisualization() { }
    public void HideFinalMovementTileVisualization() { }
    public void VisualizeAsPossibleAbility() { }
    public void VisualizeAsAbilityActivable() { }
    public void VisualizeAsInspected() { }
    public void HideAdditionalSelectionVisualizations() { }
    public void ShowZoneOfTerror_Attackable() { }
    public void ShowZoneOfTerror_Ability() { }
    public void HideZoneOfTerror() { }

    /// <param name="direction">The edge of the tile that they lead to.</param>
    public void ShowFootprints(int direction, bool isFlying) { }
    public void HideFootprints() { }
    public void ShowAsLocked() { }
    public void ShowAsUnlocked() { }
    public void ShowSpawnPoint(SceneObject spawnPoint) { }
    public void RemoveSpawnPoint() { }
    public void ShowTerritoryEffect(TerritoryEffectState state) { }
    public void RemoveTerritoryEffect() { }
    public void ShowDebugInfo() { }
    public void HideDebugLogic() { }

    // Effects on the tile
    public void AddEffect(
        EntityId effectId, EffectType effectType, int? remainingTurns = null, int? currentLevel = null, EntityId? bondedEntityId = null,
        EntityId? sourceEntityId = null, AbilityType? sourceAbility = null) { }
    public void RemoveEffect(EntityId effectId) { }
    public void UpdateEffectTurns(EntityId effectId, int? remainingTurns) { }
    public void UpdateEffectLevel(EntityId effectId, int? currentLevel) { }
    public bool HasEffect(EffectType effectType) => GetEffectState(effectType) != null;
    public TileEffectState GetEffectState(EffectType effectType) => null;

    // The unit on the tile
    public void SetUnitId(EntityId unitId) => _unitIdOnTile = unitId;
    public void ClearUnitId() => _unitIdOnTile = null;
    public bool HasUnitId() => _unitIdOnTile != null;

    /// <summary>0 when the tile is free.</summary>
    public EntityId GetUnitId() => _unitIdOnTile.GetValueOrDefault();
    public UnitView GetUnit(IKalnGameViews views) => _unitIdOnTile is { } id ? views.GetUnitView(id) : null;

    public SceneObject FlyoutPrefabIfSteppedOn() => _tileConfig.FlyoutTextIfUnitStepsOn;
    public bool ShouldShowFlyoutIfSteppedOn(UnitView unit) => false;

    public void Dispose() { }
}
