using KalnCore;

namespace KalnBattle;

// Selectors of tiles by their type and content, by the view from them and possible attacks, and of tiles stored by units.

/// <summary>Base of selectors that filter the tiles of another one.</summary>
public abstract class TileFilterSelector(IMatchState state, ITargetsSelector selector) : CollectingSelector(state)
{
    public override void Collect(List<IEntity> selected, in AbilityEntities entities)
    {
        int start = selected.Count, end = start;
        selector.CollectTiles(selected, entities);
        for (int i = start; i < selected.Count; i++)
            if (Keeps(selected[i]))
                selected[end++] = selected[i];
        selected.Truncate(end);
    }

    protected abstract bool Keeps(IEntity tile);
}

public sealed class EmptyTilesSelector(IMatchState state, ITargetsSelector selector) : TileFilterSelector(state, selector)
{
    protected override bool Keeps(IEntity tile) => tile.IsEmpty();
}

public sealed class EmptyOrHasSteppableUnitTilesSelector(IMatchState state, ITargetsSelector selector) : TileFilterSelector(state, selector)
{
    protected override bool Keeps(IEntity tile) => tile.IsEmptyOrSteppable(State);
}

/// <summary>The tiles of a walkable type. Temporary tiles do not count as walkable.</summary>
public sealed class WalkableTilesSelector(IMatchState state, ITargetsSelector selector, WalkableType walkableType) : TileFilterSelector(state, selector)
{
    protected override bool Keeps(IEntity tile) =>
        tile.GetComponent<TileMovementComponent>().WalkableType == walkableType && (walkableType != WalkableType.Walkable || !tile.IsTemporary());
}

public sealed class WaterTilesSelector(IMatchState state, ITargetsSelector selector) : TileFilterSelector(state, selector)
{
    protected override bool Keeps(IEntity tile) => tile.IsWater();
}

public sealed class TilesWithTriggeredAbilitySelector(IMatchState state, ITargetsSelector tiles, TriggeredAbilityType triggeredAbilityType)
    : TileFilterSelector(state, tiles)
{
    protected override bool Keeps(IEntity tile) => tile.HasTriggeredAbility(triggeredAbilityType);
}

/// <summary>The tiles on which an ability can spawn a unit.</summary>
/// <param name="isSteppable">Whether the new unit is steppable. Only other units can be placed on a steppable unit's tile.</param>
public sealed class CanAddUnitTileSelector(IMatchState state, ITargetsSelector selector, IAbilityTrigger isSteppable) : TargetsSelector(state)
{
    public override bool ReturnsOnlyTiles => true;

    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        bool allowSteppable = !isSteppable.ShouldTrigger(entities, EventTriggerType.Custom);
        var tiles = new List<IEntity>();
        foreach (var tile in selector.SelectTiles(entities))
            if (tile.CanAddUnitFromAbility(State, allowSteppable))
                tiles.Add(tile);
        return tiles;
    }
}

/// <summary>All entities except power-ups and tiles that hold one.</summary>
public sealed class TilesWithoutPowerUpsSelector(IMatchState state, ITargetsSelector selector) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        selector.Select(entities).FindAll(entity => entity.GetUnit(State)?.IsPowerUp() != true);
}

/// <summary>The targets that are visible from any of the tiles.</summary>
public sealed class UnobscuredTilesSelector(IMatchState state, IMovementQuery movementQuery, ITargetsSelector fromTile, ITargetsSelector targetTiles)
    : TargetsSelector(state)
{
    private const int BlockingElevationDifference = 2;

    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var targets = targetTiles.Select(entities);
        var sources = fromTile.SelectTiles(entities);
        var visible = new List<IEntity>();
        foreach (var target in targets)
            foreach (var source in sources)
            {
                if (movementQuery.GetTilesObscuringTerrain(source, target, BlockingElevationDifference).Count > 0) continue;
                visible.Add(target);
                break;
            }
        return visible;
    }
}

/// <summary>The tiles from which a unit could attack the target: adjacent ones, and those with a free view that are not next to the target's friends.</summary>
public sealed class AttackTilesForTargetSelector(
    IMatchState state, ITargetingQuery targetingQuery, IBattleQuery battleQuery, ITargetsSelector tiles, ITargetsSelector target) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var candidates = tiles.SelectUniqueTiles(entities);
        var attackTiles = new List<IEntity>();
        if (target.SelectUnit(entities) is not { } attacked) return attackTiles;
        var playerId = attacked.GetCurrentOwnerEntityId();
        foreach (var tile in candidates)
            if (!targetingQuery.IsTargetTileObscured(tile, attacked) &&
                (battleQuery.AreEntitiesAdjacent(tile, attacked) || battleQuery.GetAdjacentFriends(tile, playerId).Count == 0))
                attackTiles.Add(tile);
        return attackTiles;
    }
}

/// <summary>The tiles next to the target tile, and those that are next to no enemy.</summary>
public sealed class FilterTilesIfCanAttackTargetTileFromSelector(
    IMatchState state, ITargetsSelector enemyOf, ITargetsSelector targetSelector, ITargetsSelector fromTileSelector, IBattleQuery query)
    : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        IEntity? unit = enemyOf.SelectUnit(entities, UnitSelectionType.Any), target = targetSelector.SelectTile(entities);
        if (unit == null || target == null) return [];
        var tiles = new List<IEntity>();
        foreach (var tile in fromTileSelector.SelectTiles(entities))
            if (query.GetAdjacentUnits(tile, enemiesOf: unit).Count == 0 || tile.IsAdjacentTo(target))
                tiles.Add(tile);
        return tiles;
    }
}

/// <summary>The tiles from which a new unit with the id could attack the nearest enemy.</summary>
/// <param name="withMovement">Whether the unit may move first.</param>
public sealed class TilesUnitCanAttackFromSelector(
    IMatchState state, IBattleQuery battleQuery, ITargetsSelector tiles, ITargetsSelector enemyOf, string unitId, bool withMovement) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var attackTiles = new List<IEntity>();
        if (battleQuery.GetUnitConfig(unitId) == null || enemyOf.SelectActor(entities, UnitSelectionType.Any) is not { } parent ||
            battleQuery.GetUnitMaxRange(unitId) == 0)
            return attackTiles;
        foreach (var tile in tiles.SelectTiles(entities))
            if (withMovement
                ? battleQuery.HasSummonTargetInAttackRangeAndMovementRangFromTile(parent, unitId, tile)
                : battleQuery.HasSummonTargetInAttackRangeAtTile(parent, unitId, tile))
                attackTiles.Add(tile);
        return attackTiles;
    }
}

/// <summary>Base of selectors of tiles that a living unit has stored.</summary>
public abstract class RememberedTilesSelector(IMatchState state, ITargetsSelector unit) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        unit.SelectUnit(entities) is { } selected && Recall(selected.GetComponent<MovementComponent>()) is { } position ? position.ToTileList(State) : [];

    protected abstract UnitPositionId? Recall(MovementComponent movement);
}

public sealed class TurnStartTileSelector(IMatchState state, ITargetsSelector unit) : RememberedTilesSelector(state, unit)
{
    protected override UnitPositionId? Recall(MovementComponent movement) => movement.TurnStartPosition;
}

public sealed class PreviousTileSelector(IMatchState state, ITargetsSelector unit) : RememberedTilesSelector(state, unit)
{
    protected override UnitPositionId? Recall(MovementComponent movement) => movement.PreviousPosition;
}

/// <summary>The tile to which the unit is about to move.</summary>
public sealed class PendingMovingTileSelector(IMatchState state, ITargetsSelector targetsSelector) : RememberedTilesSelector(state, targetsSelector)
{
    public override bool ReturnsOnlyTiles => true;

    protected override UnitPositionId? Recall(MovementComponent movement) => movement.PendingPosition;
}

/// <summary>The unit's tile at the start of the current round.</summary>
public sealed class CurrentTurnStartTileSelector(IMatchState state, ITargetsSelector target) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        target.Select(entities) is [{ } first, ..] && first.TryGetComponent(out UnitComponent? unit) && State.Get(unit.CurrentRoundStartTileId) is { } tile
            ? [tile]
            : [];
}
