using Engine;
using KalnBattle;
using KalnClient.Boards;
using KalnCore;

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

/// <param name="Position">The position in a grid that includes the tiles around the playable ones.</param>
public sealed record TilePlace(AxialCoordinate Position, int Elevation, int Style, int Variation, float BridgeElevation, int BridgeRotation);

/// <param name="Marks">The marks over the tile; null on tiles that no unit can enter.</param>
public sealed record TileParts(SceneObject Model, SceneObject Collider, TileSelectionVisualization? Marks, Dictionary<TileAddOnType, SceneObject> AddOns);

/// <summary>The view of a board's tile: its model, and the marks and effects on it.</summary>
public sealed partial class TileView(
    TilePlace place, TileParts parts, KalnVisualTileConfiguration type, Theme theme, KalnVisualConfiguration shared, Camera gameCamera, IKalnTileViews tileViews)
    : IBoardElementView, IViewEntity
{
    public const float TINY_UNIT_SHRUB_OFFSET = 1;

    /// <summary>The part of their size that burnt plants have at once when the fire is gone, and the seconds in which they grow back.</summary>
    private const float Sprouts = 0.15f, SecondsToGrow = 0.9f;

    private readonly TileViewDefinition? _definition = parts.Model.Get<TileViewDefinition>();
    private readonly float _themeSpecificHeightOffset = KalnVisuals.ThemeSpecificUnitHeightOffset(theme);
    private Vector3[]? _randomOffsets;
    private int _currentRandomIndex, _treading, _burning;
    private readonly MeshRenderer? _plants = type.Id is "Shrub" or "DryBush" or "Swamp" ? parts.Model.Transform.Find("Standing")?.SceneObject.Get<MeshRenderer>() : null;
    private Vector3? _plantsAt;
    private float _plantsSize = 1, _grown = 1;
    private Mesh? _wholePlants;
    private Tween? _regrowth;
    private SceneObject? _footprintInstance, _battleGridOverlay, _spawnPoint, _currentTerritoryEffect;
    private HexDebugInfo? _hexDebugInfo;
    private bool _areAllOverlaysForceHidden;
    private EntityId? _unitIdOnTile;

    private Vector3[] RandomOffsets
    {
        get
        {
            if (_randomOffsets == null)
            {
                _randomOffsets = [new(0, 0, 0), new(0.5f, 0, 0.8f), new(1, 0, 0), new(0.57f, 0, -0.68f), new(-0.47f, 0, -0.71f), new(-0.39f, 0, 0.85f)];
                KalnCore.ListExtensions.Shuffle(_randomOffsets);
            }
            return _randomOffsets;
        }
    }

    /// <summary>The tile's entity, set once the battle has created it.</summary>
    public EntityId Id { get; set; }
    public EntityId EntityId => Id;
    public int Style { get; } = place.Style;
    public int Variation { get; } = place.Variation;
    public int BridgeRotation { get; } = place.BridgeRotation;
    public float BridgeElevation { get; } = place.BridgeElevation;
    public int Elevation { get; } = place.Elevation;

    /// <summary>The effects on the tile by their entities.</summary>
    public OrderedDictionary<EntityId, TileEffectState> Effects { get; } = [];

    /// <summary>The position in the grid of all visible tiles.</summary>
    public AxialCoordinate VisualPosition { get; } = place.Position;

    /// <summary>The position on the battle's board; only playable tiles have one.</summary>
    public AxialCoordinate LogicalPosition { get; private set; }
    public SceneObject HexCollider { get; } = parts.Collider;
    public SceneObject Model { get; } = parts.Model;
    internal TileSelectionVisualization? Marks => parts.Marks;
    public Transform Transform => Model.Transform;
    public Transform HexTransform => HexCollider.Transform;
    public Vector3 Position => HexTransform.Position;
    public string TypeId => type.Id;
    public string IdWithVariation => $"{TypeId}_{Variation + 1:00}";

    public float HeightOffset() => _themeSpecificHeightOffset;
    private float HeightOfBushes => TypeId is "Shrub" or "DryBush" ? TINY_UNIT_SHRUB_OFFSET : 0;

    /// <summary>The point at which projectiles and effects aim.</summary>
    public Vector3 PositionWithOffset => Position + new Vector3(0, HeightOffset(), 0);

    /// <summary>The point at which a unit stands. Tiny units are raised over bushes, which would hide them.</summary>
    public Vector3 UnitPositionWithOffset(bool applyTinyUnitOffset) =>
        PositionWithOffset + new Vector3(0, Art.TileArt.Footing(TypeId) + (applyTinyUnitOffset ? HeightOfBushes : 0), 0);

    public Vector3 GetRandomPositionOnTile() => PositionWithOffset + RandomOffsets[_currentRandomIndex];

    /// <summary>Changes with each call, so that effects that come to the tile one after another are spread over it.</summary>
    public Vector3 GetNextRandomPositionOnTile()
    {
        _currentRandomIndex = (_currentRandomIndex + 1) % RandomOffsets.Length;
        return GetRandomPositionOnTile();
    }

    public void SetLogicalPosition(AxialCoordinate coordinate) => LogicalPosition = coordinate;
    /// <summary>A picture of a kind of ground as it looks on this board; null without one.</summary>
    public Sprite? GetPicture(string tileId) => Art.GroundArt.Get(theme.ToString(), tileId);

    public bool IsTeleportTile() => HasAbility(TriggeredAbilityType.TeleportTile);
    public SceneObject? GetAddOn(TileAddOnType type) => parts.AddOns.GetValueOrDefault(type);
    public override string ToString() =>
        $"[TileView {Id} @ Visual: {VisualPosition.Column}/{VisualPosition.Row}, Logical: {LogicalPosition.Column}/{LogicalPosition.Row}]";

    // Overlays, which can be shown at the same time

    public void ShowPlayable()
    {
        if (KalnVisuals.ThemeSpecificBattleGridOverlay(theme) is not { } template) return;
        _battleGridOverlay = Place(template, HexTransform, new(0, 0.3f, 0));
        (_battleGridOverlay.Name, _battleGridOverlay.Tag) = ("Hex_Playable", "Hex_Playable");
    }

    public void ForceHideGridOverlay(bool isHidden) => _battleGridOverlay?.SetActive(!isHidden);

    public void ForceHideAllOverlaysVisibility(bool isHidden)
    {
        _areAllOverlaysForceHidden = isHidden;
        parts.Marks?.SceneObject.SetActive(!isHidden);
    }

    public void ShowMove()
    {
        if (_definition == null) KalnViewLogger.Log("Trying to show Move overlay for tile with no TileViewDefinition:" + this, LogTopic.BattleVisuals, LogLevel.Error);
        else ShowOverlay(_definition.AvailableMove);
    }

    public void ShowOverlay(Material? material) => parts.Marks?.Show(material);

    public void HideMovementAndConfirmationVisualization()
    {
        tileViews.HideConfirmationCheckmark(this);
        parts.Marks?.HideGeneralOverlay();
    }

    public void ShowConfirm(bool showAsAbility)
    {
        tileViews.ShowConfirmationCheckmark(this, showAsAbility);
        HideFootprints();
    }

    public void ShowObscuredOverlayVisualization() => parts.Marks?.ShowObscuredOverlay();
    public void HideObscuredOverlayVisualization() => parts.Marks?.HideObscuredOverlay();
    public void ShowAbilityAreaOfEffect() => parts.Marks?.ShowAbilityAreaOfEffect();
    public void HideAbilityAreaOfEffect() => parts.Marks?.HideAbilityAreaOfEffect();
    public void ShowFinalMovementTileVisualization() => parts.Marks?.ShowFinalMovementTileOverlay();
    public void HideFinalMovementTileVisualization() => parts.Marks?.HideFinalMovementTileOverlay();
    public void VisualizeAsPossibleAbility() => parts.Marks?.ShowAsPossibleAbility();
    public void VisualizeAsAbilityActivable() => parts.Marks?.ShowAsAbilityActivatable();
    public void VisualizeAsInspected() => parts.Marks?.ShowAsInspected();
    public void HideAdditionalSelectionVisualizations() => parts.Marks?.HideAdditional();

    /// <param name="isOccupied">Whether a unit stands on the tile. Then the ground below it glows.</param>
    /// <param name="isRinged">Whether the tile gets a border all around, instead of joining its neighbours.</param>
    public void ShowZoneOfTerror_Attackable(bool isOccupied = false, float strength = 1, bool isRinged = false) => parts.Marks?.ShowAttackableZoneOfTerror(isOccupied, strength, isRinged);
    /// <inheritdoc cref="ShowZoneOfTerror_Attackable"/>
    public void ShowZoneOfTerror_Ability(bool isOccupied = false, float strength = 1, bool isRinged = false) => parts.Marks?.ShowAbilityZoneOfTerror(isOccupied, strength, isRinged);

    /// <summary>Shows how many enemies can reach the tile, until <see cref="HideZoneOfTerror"/>.</summary>
    public void ShowStrikers(int enemies) => parts.Marks?.ShowStrikers(enemies, HeightOfBushes);
    public void HideZoneOfTerror() => parts.Marks?.HideZoneOfTerror();

    /// <param name="direction">The edge of the tile to which the footprints lead.</param>
    public void ShowFootprints(int direction, bool isFlying)
    {
        if (_areAllOverlaysForceHidden || tileViews.HasConfirmationCheckmark(this)) return;
        HideFootprints();
        if ((isFlying ? shared.BattleWingFootprintPrefab : shared.BattleFootprintPrefab) is not { } template) return;
        _footprintInstance = EngineObject.Clone(template, Transform);
        _footprintInstance.Name = "Footprint";
        var place = _footprintInstance.Transform;
        place.LocalScale = Vector3.One;
        place.Position = Position + new Vector3(0, 0.3f + HeightOfBushes, 0);
        place.Angles = new(0, 60 * direction, 0);
    }

    public void HideFootprints() => Remove(ref _footprintInstance);
    public void ShowAsLocked() => ShowLock();

    public void ShowAsUnlocked()
    {
        var player = ShowLock()?.GetInChildren<ClipPlayer>().FirstOrDefault();
        if (player?.Clip is not { } clip || player[clip.Name] is not { } state) return;
        (state.NormalizedTime, state.Speed) = (1, -1);
        player.Play(clip.Name);
    }

    /// <summary>Whether the tile is marked as one to which the selected unit can move.</summary>
    public bool ShowsMove => parts.Marks?.Shown is { } shown && shown == _definition?.AvailableMove;

    /// <summary>Whether the tile is chosen and waits for the second tap that confirms.</summary>
    public bool ShowsConfirm => tileViews.HasConfirmationCheckmark(this);
    public bool ShowsSpawnPoint => _spawnPoint != null;

    public void ShowSpawnPoint(SceneObject spawnPoint)
    {
        RemoveSpawnPoint();
        _spawnPoint = spawnPoint;
        spawnPoint.Transform.SetParent(HexTransform, false);
        spawnPoint.Transform.LocalPosition = default;
    }

    public void RemoveSpawnPoint() => Remove(ref _spawnPoint);

    public void ShowTerritoryEffect(TerritoryEffectState state)
    {
        RemoveTerritoryEffect();
        var effect = state switch
        {
            TerritoryEffectState.Player => shared.PlayerTerritoryEffectPrefab,
            TerritoryEffectState.Enemy => shared.EnemyTerritoryEffectPrefab,
            _ => shared.NeutralTerritoryEffectPrefab,
        };
        if (effect is { } template) _currentTerritoryEffect = Place(template, HexTransform, default);
        SoundPlayer.Instance?.PlaySfx(shared.SomeoneCapturedTerritorySoundEvent);
    }

    public void RemoveTerritoryEffect() => Remove(ref _currentTerritoryEffect);

    public bool ShowsDebugInfo => _hexDebugInfo != null;

    public void ShowDebugInfo()
    {
        if (_hexDebugInfo == null && Globals.Get()?.currentKalnUniverse?.VisualConfiguration?.HexDebugInfo is { } template)
        {
            _hexDebugInfo = Place(template, HexTransform, default).Get<HexDebugInfo>();
            _hexDebugInfo?.Init(gameCamera, this);
        }
        _hexDebugInfo?.ShowEntityText();
    }

    public void HideDebugLogic()
    {
        if (_hexDebugInfo != null) EngineObject.Destroy(_hexDebugInfo.SceneObject);
        _hexDebugInfo = null;
    }

    // Effects on the tile

    /// <summary>Adds an effect, unless it lies on the tile already.</summary>
    public void AddEffect(
        EntityId effectId, EffectType effectType, int? remainingTurns = null, int? currentLevel = null,
        AbilityType? sourceAbility = null) => Effects.TryAdd(
            effectId, new() { Type = effectType, RemainingTurns = remainingTurns, CurrentLevel = currentLevel, SourceAbility = sourceAbility });

    public void RemoveEffect(EntityId effectId) => Effects.Remove(effectId);

    public void UpdateEffectTurns(EntityId effectId, int? remainingTurns)
    {
        if (Effects.TryGetValue(effectId, out var state)) state.RemainingTurns = remainingTurns;
    }

    public void UpdateEffectLevel(EntityId effectId, int? currentLevel)
    {
        if (Effects.TryGetValue(effectId, out var state)) state.CurrentLevel = currentLevel;
    }

    public bool HasEffect(EffectType effectType) => GetEffectState(effectType) != null;

    public TileEffectState? GetEffectState(EffectType effectType)
    {
        foreach (var (_, state) in Effects)
        {
            if (state.Type == effectType) return state;
        }
        return null;
    }

    /// <summary>Chars the ground and the plants on the tile for as long as something lies there that burns. A chest or a unit stays in sight.</summary>
    public void CharPlants(SceneObject fire)
    {
        if (fire.Get<Art.Hearths>() is { } hearths)
        {
            hearths.IsCovered = () => HasUnitId() || HasAbility(TriggeredAbilityType.FirstAidHeal);
            hearths.LieOn(theme.ToString(), TypeId, Style, Variation);
        }
        // In a trench the ground burns between the walls.
        if (HasWalls) fire.Transform.Position += new Vector3(0, Art.TileArt.Footing(TypeId), 0);
        if (_plants != null) fire.Add<CharredPlants>().Tile = this;
    }

    /// <summary>Counts the fires on the plants. As long as there is one, only charred twigs are left; after the last one the plants grow back, as they cover units again.</summary>
    internal void BurnPlants(int more)
    {
        if (_plants == null) return;
        _burning += more;
        _regrowth?.Destroy();
        _grown = _burning > 0 ? 1 : Sprouts;
        LayPlants();
        if (_burning == 0) _regrowth = Tween.To(_plants, () => _grown, Grow, 1, SecondsToGrow);

        void Grow(float share)
        {
            _grown = share;
            _plants.Transform.LocalScale = new(_plantsSize * share);
        }
    }

    // The unit on the tile
    public void SetUnitId(EntityId unitId) => Occupy(unitId);
    public void ClearUnitId() => Occupy(null);

    private void Occupy(EntityId? unit)
    {
        _unitIdOnTile = unit;
        LayPlants();
    }

    /// <summary>Counts the figures that cross the tile, or stand on it until their move has ended.</summary>
    public void Tread(int more)
    {
        _treading += more;
        LayPlants();
    }

    /// <summary>A bush parts around a unit, so that it covers neither the face nor the bar. Of other plants only a few low leaves are left beside the feet.</summary>
    private void LayPlants()
    {
        if (_plants is not { Transform: var plants } || _plants.Get<MeshFilter>() is not { } shape) return;
        var isFree = _unitIdOnTile == null && _treading == 0;
        _plantsAt ??= plants.LocalPosition;
        _wholePlants ??= shape.SharedMesh;
        var parted = _burning > 0 ? Art.PlantArt.Twigs.Value : isFree ? null : Art.TileArt.Parted(theme.ToString(), type.Id);
        shape.SharedMesh = parted ?? _wholePlants;
        plants.LocalRotation = parted != null ? BattleShape.ToPlayer : Quaternion.Identity;
        plants.LocalPosition = _plantsAt.Value + (isFree || parted != null ? Vector3.Zero : Vector3.Transform(new(-1.2f, 0, -0.5f), BattleShape.ToPlayer));
        _plantsSize = isFree || parted != null ? 1 : 0.42f;
        plants.LocalScale = new(_plantsSize * _grown);
    }

    internal bool HasPlants => _plants != null;

    public bool HasUnitId() => _unitIdOnTile != null;

    /// <summary>The unit on the tile, or 0 when the tile is free.</summary>
    public EntityId GetUnitId() => _unitIdOnTile.GetValueOrDefault();
    public UnitView? GetUnit(IKalnGameViews? views) => _unitIdOnTile is { } id ? views!.GetUnitView(id) : null;

    /// <summary>The template of the text that appears when a unit enters the tile; null for ground without an effect.</summary>
    public SceneObject? FlyoutPrefabIfSteppedOn() =>
        type.FlyoutTextIfUnitStepsOn ?? (type.Configuration is { TriggeredAbilities.Count: > 0, Id: { } id } ? TileHint.For(id) : null);

    /// <summary>Whether the tile has walls, which are higher than the marks on the ground.</summary>
    public bool HasWalls => HasAbility(TriggeredAbilityType.Trench);

    private bool HasAbility(TriggeredAbilityType ability) => type.Configuration?.TriggeredAbilities?.Contains(ability) == true;

    private static readonly UnitTrait[] _neverHealed = [UnitTrait.Mechanical, UnitTrait.MendingMetal, UnitTrait.Vehicle, UnitTrait.NonHealable, UnitTrait.Immune];

    /// <summary>Whether the text for entering the tile concerns the unit. Units that the ground does not help are not told of it.</summary>
    public bool ShouldShowFlyoutIfSteppedOn(UnitView unit)
    {
        if (FlyoutPrefabIfSteppedOn() == null) return false;
        var abilities = type.Configuration.TriggeredAbilities;
        if (abilities.Contains(TriggeredAbilityType.FirstAidHeal) && _neverHealed.Any(unit.Traits.Contains)) return false;
        if (abilities.Contains(TriggeredAbilityType.LightCover) && !LightCoverAbility.IsUnitAffected(unit.Traits)) return false;
        return !abilities.Contains(TriggeredAbilityType.Trench) || TrenchAbility.IsUnitAffected(unit.Traits);
    }

    public void Dispose()
    {
        EngineObject.DestroyNow(Model);
        EngineObject.DestroyNow(HexCollider);
    }

    private SceneObject? ShowLock()
    {
        if (_definition?.TileLockedIndicatorPrefab is not { } template) return null;
        var indicator = EngineObject.Clone(template);
        indicator.Transform.Position = Position + new Vector3(0, 0.3f, 0);
        return indicator;
    }

    private static SceneObject Place(SceneObject template, Transform parent, Vector3 at)
    {
        var piece = EngineObject.Clone(template, parent);
        piece.Transform.LocalPosition = at;
        return piece;
    }

    private static void Remove(ref SceneObject? piece)
    {
        if (piece != null) EngineObject.Destroy(piece);
        piece = null;
    }
}
