/*
 * Keeps the link between a unit's feet and the tiles under them, and takes units out of play. The
 * link has two sides, the foot's TileId and the tile's ContentId, which holds the id of the foot
 * and not of the unit. Placing a unit writes both sides, while lifting it empties the tile and can
 * leave TileId as a record of where the unit stood. Removal lifts the unit that way, then updates
 * the owner's lists, the pools and the triggers, and a returning unit goes through ForgetPosition
 * before TakeTiles. In simulation mode, placing and lifting skip the remembered position, and with
 * it the territory check or the published step.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Puts a unit's feet on tiles. It publishes nothing, which is left to the operation that moves the unit.</summary>
public sealed class SetUnitPositionOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="tiles">The tiles, one for each foot.</param>
    /// <param name="resetPreviousTile">Whether the tiles that the unit leaves are emptied; false when another unit takes them.</param>
    public void Execute(IEntity unit, List<IEntity> tiles, bool resetPreviousTile)
    {
        var feet = unit.GetComponent<UnitComponent>().Feet;
        if (feet.Count != tiles.Count)
        {
            LogError("[SetUnitPositionOperation] Trying to set unit position to different feet count", StackDict.New(
                "unit", Describe(unit), "current feet", feet.Count, "set feet", tiles.Count, "InSimulationMode", State.InSimulationMode));
            return;
        }
        if (unit.HasFlag(UnitFlag.Dead))
        {
            LogError("[SetUnitPositionOperation] Trying to set unit position of a dead unit", StackDict.New(
                "unit", Describe(unit), "InSimulationMode", State.InSimulationMode));
            return;
        }

        // Read before the loop, which overwrites each TileId. Null in simulation mode, which ends
        // the method after the loop.
        var previousTiles = State.InSimulationMode ? null : unit.GetTiles(State);
        for (var i = 0; i < feet.Count; i++)
        {
            var foot = State.Get(feet[i])!.GetComponent<UnitFootComponent>();
            // A tile that the unit also takes now must not be emptied. If a unit with two feet
            // goes from tiles A and B to B and C, the first foot clears A and writes itself into
            // B; the second foot then leaves B, and clearing it would erase the first foot.
            if (resetPreviousTile && State.Get(foot.TileId) is { } previousTile && !tiles.Contains(previousTile))
                previousTile.GetComponent<TileContentComponent>().ContentId = EntityId.NO_ENTITY;
            foot.TileId = tiles[i].Id;
            tiles[i].GetComponent<TileContentComponent>().ContentId = feet[i];
        }

        if (previousTiles == null) return;
        // A unit that stood on no tile, such as one just added, has no position to remember.
        if (previousTiles.Count > 0) UnitPlacement.RememberPosition(unit, previousTiles);
        // Runs after the loop, so the check sees all the feet in their new places.
        foreach (var tile in tiles) Processor.VerifyTerritoryCapture(tile);
    }
}

/// <summary>Lifts a unit off its tiles.</summary>
public sealed class RemoveUnitFromTilesOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="removeTileFromUnit">Whether the unit forgets its tiles, too.</param>
    public void Execute(IEntity unit, bool removeTileFromUnit)
    {
        if (!State.InSimulationMode) Logger.AddBreadcrumb(LogTopic.BattleLogic, "Removing unit {0} from its tiles", unit);

        var previousTiles = State.InSimulationMode ? null : unit.GetTiles(State);
        foreach (var footId in unit.GetComponent<UnitComponent>().Feet)
        {
            var foot = State.Get(footId)!.GetComponent<UnitFootComponent>();
            // The tile is emptied only if it still holds this very foot. Another unit may have
            // taken it meanwhile, and its entry has to stay.
            if (State.Get(foot.TileId)?.GetComponent<TileContentComponent>() is { } content && content.ContentId == footId)
                content.ContentId = EntityId.NO_ENTITY;
            // Without this the foot still names a tile that no longer names the foot, so the last
            // position can be looked up later.
            if (removeTileFromUnit) foot.TileId = EntityId.NO_ENTITY;
        }

        if (previousTiles == null) return;
        UnitPlacement.RememberPosition(unit, previousTiles);
        Events.Action(StepType.RemoveUnitFromTiles, unit.Id, new() { { TagKey.Clear_Unit_Tiles, removeTileFromUnit ? 1 : 0 } });
    }

    public void Execute(List<IEntity> units, bool removeTileFromUnit)
    {
        foreach (var unit in units) Execute(unit, removeTileFromUnit);
    }
}

/// <summary>Takes a unit out of play. It stays in the match state.</summary>
public sealed class RemoveUnitOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="keepActive">Whether the unit's abilities still react to events.</param>
    public void Execute(IEntity unit, bool removeEffects, bool keepActive)
    {
        if (unit == null)
        {
            LogError("RemoveUnitOperation: Trying to remove a null unit");
            return;
        }
        if (!unit.IsUnit())
        {
            LogError("RemoveUnitOperation: Trying to remove an entity that is not a Unit");
            return;
        }
        Logger.AddBreadcrumb(LogTopic.BattleLogic, "Removing unit {0}", unit);
        // Membership in the pool makes removal a one-time step: the unit leaves AliveUnits below,
        // so a second call ends here and can't add it to RemovedUnitIds twice.
        if (!State.IsInPool(unit, EntityPool.AliveUnits))
        {
            LogError("RemoveUnitOperation: Trying to remove a unit that has already been removed", StackDict.New("entityId", unit.Id));
            return;
        }

        // The feet keep their TileId, so the place where the unit fell is still known if it
        // returns.
        Processor.RemoveUnitFromTiles(unit, removeTileFromUnit: false);
        var unitComponent = unit.GetComponent<UnitComponent>();
        // A unit without an owner is in no player's list.
        if (unit.GetOriginalOwnerEntity(State) is { } owner)
        {
            var player = owner.GetComponent<PlayerComponent>();
            player.UnitIds.Remove(unit.Id);
            player.RemovedUnitIds.Add(unit.Id);
            // Counted in turns that the original owner has started, not in turns of the whole
            // match.
            unitComponent.DefeatedTurnNumber = State.GetMatchTurn().GetAmountOfTurnsStartedByPlayer(owner.Id);
        }
        State.RemoveFromPools(unit, EntityPool.AliveUnits);
        unitComponent.IsCompletedForWave = true;
        if (!keepActive) Processor.UnregisterEntityFromTriggers(unit);

        Events.Action(StepType.RemoveUnit, unit.Id, new()
        {
            { TagKey.Unit_IsDying, unit.HasFlag(UnitFlag.Dead) ? 1 : 0 },
            { TagKey.Unit_WasOverkilled, unit.HasFlag(UnitFlag.Overkilled) ? 1 : 0 },
        });
        // Raised once the unit is off the board and out of the pool, but before its effects go, so
        // abilities that react here still find them.
        Processor.EvaluateAbilities(unit, unit, unit, EventTriggerType.UnitRemoved, null);
        if (removeEffects) Processor.RemoveEffects(unit);
        RefreshEffects(RefreshEffectTrigger.UnitsChanged);
    }
}

/// <summary>Turns a unit to face a side of its tile.</summary>
public sealed class RotateUnitOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// Changes the facing and publishes it; the feet and tiles stay as they are.
    /// </summary>
    public void Execute(IEntity unit, KalnVector direction)
    {
        unit.GetComponent<UnitComponent>().CurrentRotation = direction.Direction;
        Events.Action(StepType.RotateUnit, unit.Id, new() { { TagKey.Direction, (int)direction.Direction } });
    }
}

internal static class UnitPlacement
{
    /// <summary>
    /// Expects the tiles that the unit is leaving, so callers collect them before they change the
    /// feet.
    /// </summary>
    public static void RememberPosition(IEntity unit, List<IEntity> tiles)
    {
        var movement = unit.GetComponent<MovementComponent>();
        movement.PreviousPosition = new UnitPositionId(tiles);
        movement.PreviousPositionThisTurn = new UnitPositionId(tiles);
    }

    /// <summary>Clears a returning unit's old feet, and the tiles where it stood unless another unit is there now.</summary>
    public static void ForgetPosition(IEntity unit, IMatchState state)
    {
        var feet = unit.GetComponent<UnitComponent>().Feet;
        foreach (var footId in feet)
        {
            var foot = state.Get(footId)!.GetComponent<UnitFootComponent>();
            // Any foot of this unit counts as its own here, not just the one that names the tile.
            // A tile held by another unit's foot keeps its content.
            if (state.Get(foot.TileId)?.GetComponent<TileContentComponent>() is { } content && feet.Contains(content.ContentId))
                content.ContentId = EntityId.NO_ENTITY;
            foot.TileId = EntityId.NO_ENTITY;
        }
    }

    /// <summary>Puts a returning unit onto its tiles. Steppable units on them are killed.</summary>
    public static void TakeTiles(IEntity unit, List<IEntity> tiles, IBattleQuery query, IOperationProcessor processor)
    {
        // The steppable units must be found first, because afterwards the tiles hold the new
        // unit's feet. They are lifted before it is placed and killed after it stands there, with
        // their own feet still naming the tiles where they were.
        var steppables = query.GetSteppableUnits(tiles);
        processor.RemoveUnitsFromTiles(steppables, removeTileFromUnit: false);
        processor.SetUnitPosition(unit, tiles, resetPreviousTile: true);
        foreach (var steppable in steppables) processor.KillUnit(unit, steppable, KillUnitOperationOptions.ForSteppable);
    }
}
