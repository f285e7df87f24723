namespace KalnBattle.AI;

/// <summary>Chooses the best position that a unit can move to.</summary>
public sealed class MovementActionGenerator(AiServices services) : IActionGenerator
{
    private static readonly UtilityDefinition _movement = new(UtilityType.UnitMovement);
    private static readonly UtilityDefinition _movementFromTemporary = new(UtilityType.UnitMovementFromTemporary);

    private readonly UtilityDecider _utilityDecider = new(services.UtilitiesDatabase);

    public IEnumerator<UnitAction?> GenerateActions(
        IEntity unit, UnitPosition startPosition, List<UnitPosition> positions, UtilityDefinition? overrideUtility) =>
        startPosition.Tiles is [var tile]
            ? Choose(unit, startPosition, positions, overrideUtility ?? (tile.IsTemporary() ? _movementFromTemporary : _movement))
            : GenerateActionsMultiTileUnit(unit, startPosition, positions, overrideUtility);

    /// <summary>Chooses the position of a unit with several tiles.</summary>
    public IEnumerator<UnitAction?> GenerateActionsMultiTileUnit(
        IEntity unit, UnitPosition unitPosition, List<UnitPosition> possiblePositions, UtilityDefinition? overrideUtility) =>
        Choose(unit, unitPosition, possiblePositions, overrideUtility ?? _movement);

    private IEnumerator<UnitAction?> Choose(IEntity unit, UnitPosition startPosition, List<UnitPosition> positions, UtilityDefinition definition)
    {
        if (startPosition.IsEmpty()) yield break;
        IEntity? closestEnemy = null;
        using var search = FindClosestEnemy(unit, startPosition);
        while (search.MoveNext())
        {
            closestEnemy = search.Current;
            yield return null;
        }
        var chosen = default(UtilityMovementCase);
        using var steps = _utilityDecider.Decide(
            positions.ConvertAll(position => new UtilityMovementCase(unit, position, closestEnemy, null, null)), definition);
        while (steps.MoveNext())
        {
            chosen = steps.Current;
            yield return null;
        }
        yield return chosen.MovementPosition.IsEmpty() ? null : new UnitAction(chosen.MovementPosition, null, ActiveAbilityType.None);
    }

    /// <summary>The nearest of the enemies that the unit could attack, and the first one among equals. The last value of the enumerator is the answer.</summary>
    public IEnumerator<IEntity?> FindClosestEnemy(IEntity unit, UnitPosition unitPosition)
    {
        var onlyTargets = unit.GetOnlyTargets();
        IEntity? closest = null;
        int shortest = int.MaxValue;
        foreach (var enemy in services.State.GetAllEnemyUnitsOfUnit(unit))
        {
            if (enemy.CurrentOwnerIsEnvironment(services.State) || !enemy.IsTargetable() || enemy.IsIrrelevantObject() || enemy.IsDead(services.State)) continue;
            if (onlyTargets.Count > 0 && !onlyTargets.Contains(enemy.Id)) continue;
            yield return null;
            if (GetDistanceToEnemy(unit, unitPosition, enemy) is not (> 0 and var distance) || distance >= shortest) continue;
            (closest, shortest) = (enemy, distance);
        }
        yield return closest;
    }

    /// <summary>The number of tiles on the path, including both ends; for a unit with several tiles, the number of steps in between. Null when there is no path.</summary>
    public int? GetDistanceToEnemy(IEntity unit, UnitPosition unitPosition, IEntity enemy)
    {
        if (unitPosition.Tiles is not [var tile]) return services.Movement.GetDistance(unitPosition.Tiles, enemy.GetTiles(services.State));
        var type = services.Movement.GetPathfinderTypeForUnit(unit) == PathfinderType.Fly ? PathfinderType.Beeline : PathfinderType.IgnoreTerrain;
        return services.Pathfinders.GetPath(type, unit, tile, enemy.GetMainTile(services.State))?.Count;
    }
}
