/*
 * Carries out unit moves in two phases, linked by MovementComponent.PendingPosition. Execute
 * checks the request, stores the target there, reserves its tiles and lets the PreUnitMove
 * abilities run. OverrideMovementTargetOperation can replace the stored target in that window, and
 * Execute then starts again with the new one. Otherwise Move finds the path, sets the unit down,
 * publishes the steps, kills the steppable units on the target, updates flags and counters and
 * fires the triggers that follow a move. In simulation mode only the position and the charged
 * enemies change.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>
/// Moves a unit along a path: the target is reserved, abilities may stop or redirect the move, the unit is set down, and each step is published. The operation
/// spends no movement, and the caller must know that the unit can get there.
/// </summary>
public sealed class MoveUnitOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="position">One tile for each foot, the main one first.</param>
    /// <param name="triggeringAbilityOrEffect">The ability or effect that moves the unit; null for a player's own move.</param>
    public void Execute(IEntity unit, UnitPosition position, AbilityOrEffect? triggeringAbilityOrEffect, MoveUnitOptions options)
    {
        // A position without tiles becomes an empty list, which stands for taking the unit off the
        // board.
        var target = position.Tiles ?? [];
        // The order counts: TilesAreWalkable rejects null tiles before the later checks use them.
        // A unit that already stands on the target is turned away silently, while the other
        // refusals in this condition are logged.
        if (!IsAllowedToMove(unit, options) || UnitIsOnTiles(unit, target) || !TilesAreWalkable(unit, target) || !TilesMatchUnitFeetCount(unit, target)
            || IsDisallowedEmptyPosition(unit, target, options) || IsPositionReservedForOtherUnit(unit, target)) return;
        var landsOnOthers = unit.HasTriggeredAbility(TriggeredAbilityType.FatalLandingAbility);
        if (!landsOnOthers && !TilesAreEmpty(unit, target, options.MayBeBlocked)) return;

        var start = unit.GetUnitPosition(State);
        // A unit that is off the board now but stood on it earlier this turn starts from that
        // earlier position, so its path and its charged enemies are worked out from there.
        if (start.IsEmpty() && unit.GetPreviousPositionThisTurn(State) is { } previous && !previous.IsEmpty()) start = previous;

        if (State.InSimulationMode)
        {
            Processor.SetUnitPosition(unit, target, resetPreviousTile: true);
            UpdateCharging(unit, start, position);
            return;
        }

        var movement = unit.GetComponent<MovementComponent>();
        // This must be stored before the abilities run, because they stop or redirect the move by
        // changing it.
        movement.PendingPosition = new UnitPositionId(target);
        foreach (var tile in target) tile.ReserveForUnit(unit);

        if (!options.SkipPreMoveTrigger)
        {
            Processor.EvaluateAbilities(EventTriggerType.PreUnitMove, new(
                actor: unit, caster: unit, target: unit, casterTiles: target, targetTiles: target, triggerAbilityOrEffect: triggeringAbilityOrEffect));
            // The abilities may have put something on the target in the meantime, so the tiles are
            // checked a second time.
            if (!landsOnOthers && !TilesAreEmpty(unit, target, options.MayBeBlocked))
            {
                ReleaseTiles(unit, target);
                return;
            }
        }

        // The value is read and cleared at once, so nothing is left pending when the move ends or
        // starts again. Null here means that an ability called the move off.
        var pending = movement.PendingPosition;
        movement.PendingPosition = null;
        if (pending == null || unit.IsDead(State))
        {
            ReleaseTiles(unit, target);
            return;
        }
        var redirected = pending.Value.ToUnitPosition(State);
        if (redirected != position)
        {
            ReleaseTiles(unit, target);
            // The new target goes through all the checks and gets its own reservation. For a move
            // to A redirected to B, A is released, then B is checked and reserved. Skipping the
            // trigger keeps the abilities from reacting twice and from redirecting without end.
            Execute(unit, redirected, triggeringAbilityOrEffect, options with { SkipPreMoveTrigger = true });
            return;
        }

        // Only options with AllowNullTargetPosition get this far without tiles. There is no path
        // to show, so the unit just leaves its tiles and the triggers report 0 steps.
        if (target.Count == 0)
        {
            Processor.RemoveUnitFromTiles(unit, removeTileFromUnit: true);
            EvaluateAfterMove(unit, start, target, triggeringAbilityOrEffect, movementSteps: 0);
            return;
        }
        Move(unit, start, position, triggeringAbilityOrEffect, options);
    }

    private void Move(IEntity unit, UnitPosition start, UnitPosition position, AbilityOrEffect? triggeringAbilityOrEffect, in MoveUnitOptions options)
    {
        if (position is not { Tiles: { } target, MainTile: { } targetTile }) return;
        var startTile = start.MainTile ?? targetTile;
        var isJump = unit.IsLikeFlying() || options.OverridePathfinderType == PathfinderType.Fly;
        // The paths must be found before SetUnitPosition, while the unit still stands at its
        // start.
        var (path, connectedPath) = FindPaths(unit, start, targetTile, isJump, options);
        if (path is not { Count: > 0 })
        {
            if (!options.MayBeBlocked) LogError("Trying to move unit but there is no path", StackDict.New(
                "unit", Describe(unit), "from", startTile.ToShortString(), "to", targetTile.ToShortString()));
            ReleaseTiles(unit, target);
            return;
        }

        // The steppable units are collected before the unit takes their tiles, and killed only
        // after the move has been published. The check in the loop skips those that an earlier
        // kill has already brought down.
        var steppables = BattleQuery.GetSteppableUnits(target);
        Processor.SetUnitPosition(unit, target, resetPreviousTile: true);
        AddMoveEvent(unit, path, startTile, target, options);
        foreach (var steppable in steppables)
            if (steppable.IsAlive(State)) Processor.KillUnit(unit, steppable, KillUnitOperationOptions.ForSteppable);
        UpdateCharging(unit, start, position);

        if (!options.SkipMovedFlag) unit.SetMovedFlag(State);
        var arrived = !options.SkipArrivedAtFinalTileFlag && unit.GetComponent<UnitFlagsComponent>().Add(UnitFlag.ArrivedAtFinalTile);
        if (triggeringAbilityOrEffect != null) unit.GetComponent<MovementComponent>().LastMovedBy = triggeringAbilityOrEffect;
        ReleaseTiles(unit, target);

        // The two counts differ. For a walk with three entries in both paths, start included,
        // movementSteps is 3 and tilesMoved is 2. A jump counts the distance between the ends of
        // its path instead, and a teleporting unit adds 0 tiles.
        var movementSteps = isJump ? BattleQuery.GetDistance(path[0], path[^1]) : path.Count;
        var tilesMoved = unit.IsTeleporting(State) || connectedPath is not { Count: > 0 } ? 0 : connectedPath.Count - 1;
        var unitComponent = unit.GetComponent<UnitComponent>();
        unitComponent.TilesMovedThisTurn += tilesMoved;
        unitComponent.TotalTilesMoved += tilesMoved;

        // Effects are refreshed first so that the abilities see those of the new position, and
        // again at the end because the abilities may have changed the situation.
        RefreshEffects(RefreshEffectTrigger.UnitPositionChanged);
        EvaluateAfterMove(unit, start, target, triggeringAbilityOrEffect, movementSteps);
        if (arrived) Processor.EvaluateAbilities(unit, unit, unit, EventTriggerType.ArrivedAtFinalTile, null);
        RefreshEffects(RefreshEffectTrigger.UnitPositionChanged);
    }

    /// <summary>The path that is displayed, and the path whose tiles count for the distance moved.</summary>
    private (List<IEntity>? Path, List<IEntity> ConnectedPath) FindPaths(
        IEntity unit, UnitPosition start, IEntity targetTile, bool isJump, in MoveUnitOptions options)
    {
        if (start.MainTile is not { } startTile)
        {
            // A unit that enters the board has no start, so the target stands in both places. The
            // event loop skips the first entry and publishes one step, and the connected path
            // counts as one tile moved.
            List<IEntity> entry = [targetTile, targetTile];
            return (entry, entry);
        }
        var movement = unit.GetStat(StatType.Movement, StatPart.Current);
        // With a movement of 3, a jump over 5 tiles passes a UseTeleporter of 3, while one over 3
        // tiles passes null.
        UseTeleporter? useTeleporter = isJump && BattleQuery.GetDistance(startTile, targetTile) > movement ? new(movement) : null;
        var pathfinder = options.OverridePathfinderType ?? MovementQuery.GetPathfinderTypeForUnit(unit);
        return (Pathfinders.GetPath(pathfinder, unit, startTile, targetTile, useTeleporter), BattleQuery.GetConnectedPathTo(unit, startTile, targetTile));
    }

    private void AddMoveEvent(IEntity unit, List<IEntity> path, IEntity startTile, List<IEntity> target, in MoveUnitOptions options)
    {
        var previous = startTile;
        // Index 0 is the start and needs no event, unless it is the only entry. The path A, B, C
        // gives events for B and C, and only C has Is_Last_Tile set to 1.
        for (var i = path.Count == 1 ? 0 : 1; i < path.Count; i++)
        {
            var tile = path[i];
            var tags = new OrderedDictionary<TagKey, int>
            {
                { TagKey.Unit_Foot_Tile_Id_1, tile.Id.Int() },
                { TagKey.Is_Last_Tile, i == path.Count - 1 ? 1 : 0 },
            };
            if (GetShownAbility(unit, previous, tile, startTile, options.MovementAbility) is { } ability)
            {
                // A step shown as an ability gets a group of its own, with the tile being left as
                // its source.
                Events.StartGroup(GroupType.Ability_Power, previous.Id, ability.ToString(), null);
                Events.Action(StepType.ChangePosition, unit.Id, tags);
                Events.FinishGroup();
            }
            else
            {
                if (target.Count > 1) ActorSetup.AddFootTileTags(tags, target.GetIds(), 1, 7);
                Events.Action(StepType.ChangePosition, unit.Id, tags);
            }
            previous = tile;
        }
    }

    /// <summary>
    /// The cases are tried in order. Shadewalker applies only to the first step and needs Darkness
    /// on both tiles, active or not. Burrow is enough by itself for TeleportTile; without it, both
    /// tiles must be teleportation tiles. Otherwise the ability from the options is used, and null
    /// means a plain step.
    /// </summary>
    private TriggeredAbilityType? GetShownAbility(IEntity unit, IEntity previous, IEntity tile, IEntity startTile, TriggeredAbilityType? movementAbility)
    {
        if (previous == startTile && unit.HasTrait(UnitTrait.Shadewalker)
            && previous.HasEffect(State, EffectType.Darkness, onlyActive: false) && tile.HasEffect(State, EffectType.Darkness, onlyActive: false))
            return TriggeredAbilityType.ShadewalkerAbility;
        if (unit.HasTrait(UnitTrait.Burrow) || previous.IsTeleportationTile() && tile.IsTeleportationTile()) return TriggeredAbilityType.TeleportTile;
        return movementAbility;
    }

    /// <summary>Remembers the enemies that the unit is next to now but was not before the move.</summary>
    private void UpdateCharging(IEntity unit, UnitPosition start, UnitPosition position)
    {
        // With no start, every adjacent enemy counts as new. If A and B were adjacent before and B
        // and C are now, only C is added, and only if it is not in the list yet.
        var before = start.MainTile == null ? null : BattleQuery.GetAdjacentEnemies(start, unit);
        var charged = unit.GetComponent<UnitComponent>().ChargedEntities;
        foreach (var enemy in BattleQuery.GetAdjacentEnemies(position, unit))
            if ((before == null || !before.Contains(enemy)) && !charged.Contains(enemy.Id)) charged.Add(enemy.Id);
    }

    /// <summary>
    /// The three triggers share the same entities and fire in this fixed order. The caster tiles
    /// are where the unit came from, the target tiles where it went.
    /// </summary>
    private void EvaluateAfterMove(IEntity unit, UnitPosition start, List<IEntity> target, AbilityOrEffect? triggeringAbilityOrEffect, int movementSteps)
    {
        var entities = new AbilityEntities(
            actor: unit, caster: unit, target: unit, casterTiles: start.Tiles, targetTiles: target, triggerAbilityOrEffect: triggeringAbilityOrEffect,
            movementSteps: movementSteps);
        Processor.EvaluateAbilities(EventTriggerType.UnitPositionChanged_1, entities);
        Processor.EvaluateAbilities(EventTriggerType.UnitAfterMove, entities);
        Processor.EvaluateAbilities(EventTriggerType.UnitPositionChanged_2, entities);
    }

    private static void ReleaseTiles(IEntity unit, List<IEntity> tiles)
    {
        foreach (var tile in tiles) tile.RemoveReserveForUnit(unit);
    }

    private bool IsAllowedToMove(IEntity unit, in MoveUnitOptions options)
    {
        if (options.IgnoreUnitMovementBlockers || unit.CanMove()) return true;
        LogError("Trying to move unit that is not allowed to move", StackDict.New(
            "unit", Describe(unit), "InSimulationMode", State.InSimulationMode));
        return false;
    }

    /// <summary>
    /// The order of the tiles does not matter: a unit with two feet on A and B counts as already
    /// there when sent to B and A. A foot without a tile makes the answer false.
    /// </summary>
    private bool UnitIsOnTiles(IEntity unit, List<IEntity> tiles)
    {
        var feet = unit.GetComponent<UnitComponent>().Feet;
        if (feet.Count != tiles.Count) return false;
        foreach (var foot in feet)
            if (State.Get(foot).GetMainTile(State) is not { } tile || !tiles.Contains(tile)) return false;
        return true;
    }

    private bool TilesAreWalkable(IEntity unit, List<IEntity> tiles)
    {
        foreach (var tile in tiles)
        {
            if (tile == null)
            {
                LogError("Trying to move unit to non-existing tile");
                return false;
            }
            if (BattleQuery.IsWalkableTile(tile)) continue;
            LogError("Trying to move unit to unwalkable tile", TargetData(unit, tiles));
            return false;
        }
        return true;
    }

    private bool TilesMatchUnitFeetCount(IEntity unit, List<IEntity> tiles)
    {
        var feetCount = unit.GetComponent<UnitComponent>().Feet.Count;
        // Zero tiles pass here, because IsDisallowedEmptyPosition decides about them.
        if (tiles.Count == 0 || tiles.Count == feetCount) return true;
        LogError($"Trying to move unit with {feetCount} feet to {tiles.Count} tiles", TargetData(unit, tiles));
        return false;
    }

    private bool IsDisallowedEmptyPosition(IEntity unit, List<IEntity> tiles, in MoveUnitOptions options)
    {
        if (tiles.Count > 0 || options.AllowNullTargetPosition) return false;
        LogError("Trying to move unit into 0 tiles when null target position not allowed", StackDict.New(
            "unit", Describe(unit), "InSimulationMode", State.InSimulationMode));
        return true;
    }

    private bool IsPositionReservedForOtherUnit(IEntity unit, List<IEntity> tiles)
    {
        if (!BattleQuery.IsTileReservedForAnotherUnit(tiles, unit)) return false;
        LogError("Trying to move unit to a reserved tile");
        return true;
    }

    private bool TilesAreEmpty(IEntity unit, List<IEntity> tiles, bool mayBeBlocked)
    {
        foreach (var tile in tiles)
        {
            // The unit's own tiles count as free, so a unit on A and B can shift to B and C. With
            // mayBeBlocked an occupied tile still stops the move, but without a log entry.
            if (tile.IsEmptyOrSteppable(State) || unit.Equals(tile.GetUnit(State))) continue;
            if (!mayBeBlocked) LogError("Trying to move unit to occupied tile", StackDict.New(
                "unit", Describe(unit), "tileContent", tile.GetTileContent(State), "tileIds", tiles.GetIds().ToStringIncludingContent(),
                "InSimulationMode", State.InSimulationMode));
            return false;
        }
        return true;
    }

    private StackDict<string?, string, bool, NoType, NoType> TargetData(IEntity unit, List<IEntity> tiles) => StackDict.New(
        "unit", Describe(unit), "tileIds", tiles.GetIds().ToStringIncludingContent(), "InSimulationMode", State.InSimulationMode);
}

/// <summary>Changes the target of a move that is about to happen.</summary>
public sealed class OverrideMovementTargetOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public OperationResult Execute(IEntity unit, List<IEntity> tiles)
    {
        if (unit.IsUnit())
        {
            // This takes effect only while MoveUnitOperation runs its PreUnitMove abilities; a
            // later move overwrites the value. The tiles are not checked here but when the move
            // starts again with them. Entities that are not units are ignored, and the result is
            // the same default.
            unit.GetComponent<MovementComponent>().PendingPosition = new UnitPositionId(tiles);
            var tags = new OrderedDictionary<TagKey, int>();
            ActorSetup.AddFootTileTags(tags, tiles.GetIds(), 0, 3);
            Events.Action(StepType.OverrideMovementTarget, unit.Id, tags);
        }
        return default;
    }
}
