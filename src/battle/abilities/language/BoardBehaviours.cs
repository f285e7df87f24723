namespace KalnBattle;

// Behaviours that kill units, move them, and take them off the board.

public struct KillUnitBehaviourOptions
{
    /// <summary>Whether the units are killed without damage.</summary>
    public bool IsDirect;

    public bool IncludeNonTargetable;
    public bool IsBlockRevive;
    public bool IsForceOverkill;

    public static KillUnitBehaviourOptions ForDirectKill() => new() { IsDirect = true, IsBlockRevive = true };

    public static KillUnitBehaviourOptions ForClearTile() =>
        new() { IsDirect = true, IncludeNonTargetable = true, IsBlockRevive = true, IsForceOverkill = true };

    public static KillUnitBehaviourOptions ForClearDeadUnits() => new() { IncludeNonTargetable = true };

    public static KillUnitBehaviourOptions ForClearDeadUnitsBlockReviveOverkill() =>
        new() { IncludeNonTargetable = true, IsBlockRevive = true, IsForceOverkill = true };
}

/// <summary>Kills the targets. The killer is selected for each target; when there is none, the remaining targets are spared.</summary>
public sealed class KillUnitBehaviour(ITargetsSelector killer, ITargetsSelector targets, KillUnitBehaviourOptions options) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        foreach (var unit in targets.SelectUniqueUnits(entities, GetUnitSelectionType()))
        {
            if (unit.HasFlag(UnitFlag.Fled) || unit.HasFlag(UnitFlag.Dead)) continue;
            if (killer.SelectUnit(entities with { ActiveTarget = unit }, UnitSelectionType.Any) is not { } killing) break;
            processor.KillUnit(killing, unit, new()
            {
                DeathReason = DamageReason.Ability,
                IsDirect = options.IsDirect,
                BlockRevive = options.IsBlockRevive,
                ForceOverkill = options.IsForceOverkill,
            });
        }
        return default;
    }

    public UnitSelectionType GetUnitSelectionType() => (options.IncludeNonTargetable, options.IsDirect) switch
    {
        (true, true) => UnitSelectionType.OnlyAlive,
        (true, false) => UnitSelectionType.Any,
        (false, true) => UnitSelectionType.OnlyAliveAndTargetable,
        (false, false) => UnitSelectionType.OnlyTargetable,
    };
}

/// <summary>How a unit is moved. The unit is the active target in the conditions.</summary>
public struct MoveUnitBehaviourOptions
{
    /// <summary>The ability with which each step is displayed.</summary>
    public TriggeredAbilityType? MovementAbility;

    /// <summary>Replaces the unit's own way of moving.</summary>
    public PathfinderType? OverridePathfinderType;

    /// <summary>Whether the unit counts as having moved; true when null.</summary>
    public IAbilityTrigger? SetMoved;

    /// <summary>Whether the unit has ended its movement; false when null.</summary>
    public IAbilityTrigger? SetArrivedAtFinalTile;

    /// <summary>Whether the unit leaves the board when no tile is selected.</summary>
    public IAbilityTrigger? AllowNullTargetPosition;

    /// <summary>Whether the unit moves even if effects prevent it.</summary>
    public IAbilityTrigger? IgnoreUnitMovementBlockers;
}

public sealed class MoveUnitBehaviour(ITargetsSelector unit, ITargetsSelector tile, MoveUnitBehaviourOptions options = default) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        if (unit.SelectUnit(entities, UnitSelectionType.OnlyAlive) is not { } mover) return default;
        var context = entities with { ActiveTarget = mover };
        var moveOptions = new MoveUnitOptions
        {
            MovementAbility = options.MovementAbility,
            OverridePathfinderType = options.OverridePathfinderType,
            AllowNullTargetPosition = Holds(options.AllowNullTargetPosition, context, false),
            SkipArrivedAtFinalTileFlag = !Holds(options.SetArrivedAtFinalTile, context, false),
            SkipMovedFlag = !Holds(options.SetMoved, context, true),
            IgnoreUnitMovementBlockers = Holds(options.IgnoreUnitMovementBlockers, context, false),
            MayBeBlocked = true,
        };
        var tiles = tile.SelectTiles(entities);
        // A unit that can't move stays, without an error: abilities need not check this.
        if (!mover.CanMove() && !moveOptions.IgnoreUnitMovementBlockers) return default;
        if (tiles.Count > 0 || moveOptions.AllowNullTargetPosition)
            processor.MoveUnit(mover, new List<IEntity>(tiles), entities.CurrentAbilityOrEffect, moveOptions);
        return default;
    }

    private static bool Holds(IAbilityTrigger? condition, in AbilityEntities entities, bool otherwise) =>
        condition?.ShouldTrigger(entities, EventTriggerType.Custom) ?? otherwise;
}

/// <summary>Makes one unit push, pull or place others.</summary>
public sealed class DisplaceUnitBehaviour(
    DisplaceDirection direction, ITargetsSelector displacingUnit, ITargetsSelector displacedUnit, ITargetsSelector? tilesList, IVectorFormula? vector,
    bool applyKnockbackDamage, int? elevationDifferenceForKnockback, UnitSelectionType targetSelectionType = UnitSelectionType.OnlyTargetable)
    : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var tiles = tilesList?.SelectTiles(entities);
        var way = vector?.Calculate(entities) ?? KalnVector.ZERO;
        if (displacingUnit.SelectUnit(entities, UnitSelectionType.Any) is not { } displacing) return default;
        foreach (var unit in displacedUnit.SelectUniqueUnits(entities, targetSelectionType))
            processor.DisplaceUnit(
                displacing, unit, direction, applyKnockbackDamage, tiles == null ? null : [.. tiles], way, elevationDifferenceForKnockback);
        return default;
    }
}

/// <param name="trigger">The ability or effect that causes the flight.</param>
public sealed class FleeBehaviour(
    ITargetsSelector unit, ITargetsSelector triggeringUnit, ITargetsSelector defendingUnit, AbilityOrEffect? trigger,
    IDamageProfileSelector triggerDamageProfile) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var triggering = triggeringUnit.SelectUnit(entities, UnitSelectionType.Any);
        var defending = defendingUnit?.SelectUnit(entities, UnitSelectionType.Any);
        var profile = triggerDamageProfile?.Select(entities);
        AbilityOrEffect? attack = entities.TriggerAbilityType is { } ability ? ability : null;
        foreach (var fleeing in unit.SelectUniqueUnits(entities)) processor.Flee(fleeing, triggering, defending, trigger, attack, profile);
        return default;
    }
}

/// <summary>Changes the target of a unit that is moving.</summary>
public sealed class OverrideUnitMovementTargetBehaviour(ITargetsSelector unit, ITargetsSelector tile) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        if (unit.SelectUnit(entities, UnitSelectionType.OnlyAlive) is { } mover && tile.SelectTiles(entities) is { Count: > 0 } tiles)
            processor.OverrideMovementTarget(mover, tiles);
        return default;
    }
}

/// <summary>Reserves tiles for a unit, so that no other unit can be put there.</summary>
/// <param name="reverse">Whether the reservations are removed instead.</param>
public sealed class ReserveTileForUnitBehavior(ITargetsSelector unit, ITargetsSelector tile, bool reverse = false) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var owner = unit.SelectUnit(entities);
        var tiles = tile.SelectTiles(entities);
        if (owner == null) return default;
        foreach (var reserved in tiles)
        {
            if (reverse) reserved.RemoveReserveForUnit(owner);
            else reserved.ReserveForUnit(owner);
        }
        return default;
    }
}

/// <summary>Lets units move again this turn.</summary>
public sealed class ResetMovementBehavior(ITargetsSelector targets) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        foreach (var unit in targets.SelectUniqueUnits(entities, UnitSelectionType.OnlyTargetable))
        {
            var flags = unit.GetComponent<UnitFlagsComponent>();
            flags.Remove(UnitFlag.TurnFinished);
            flags.Remove(UnitFlag.ArrivedAtFinalTile);
            flags.Remove(UnitFlag.Moved);
        }
        return default;
    }
}

/// <summary>Makes units forget their previous position.</summary>
public sealed class ResetPreviousPositionBehaviour(ITargetsSelector targets) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        foreach (var unit in targets.SelectUniqueUnits(entities, UnitSelectionType.Any))
        {
            var movement = unit.GetComponent<MovementComponent>();
            movement.PreviousPosition = movement.PreviousPositionThisTurn = null;
        }
        return default;
    }
}

/// <summary>Removes units and their effects from the battle. They do not die.</summary>
public sealed class RemoveUnitBehaviour(ITargetsSelector unit) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        foreach (var removed in unit.SelectUniqueUnits(entities)) processor.RemoveUnit(removed, removeEffects: true, keepActive: false);
        return default;
    }
}

/// <summary>Removes units from their tiles.</summary>
/// <param name="removeTilesFromUnit">Whether the units forget their tiles, too.</param>
public sealed class RemoveUnitFromItsTilesBehaviour(ITargetsSelector unit, bool removeTilesFromUnit) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        foreach (var removed in unit.SelectUniqueUnits(entities)) processor.RemoveUnitFromTiles(removed, removeTilesFromUnit);
        return default;
    }
}

public sealed class RemoveMachineBehaviour(ITargetsSelector machineSelector) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        if (machineSelector.SelectMachine(entities) is { } machine) processor.RemoveMachine(machine, removeEffects: true, keepActive: false);
        return default;
    }
}

/// <summary>Lets units survive the next damage that would kill them, or ends this protection.</summary>
public sealed class PreventDeathBehaviour(ITargetsSelector selector, bool enable) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        foreach (var unit in selector.SelectAllUnits(entities, UnitSelectionType.Any)) processor.PreventDeath(unit, enable);
        return default;
    }
}
