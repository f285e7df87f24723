namespace KalnBattle;

// Distances, rows and directions on the board.

/// <summary>The smallest distance between the two selections; the greatest number there is when one of them has no tile.</summary>
public sealed class MinDistanceFormula(ITargetsSelector from, ITargetsSelector to) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        var starts = from.SelectTiles(entities);
        var ends = to.SelectTiles(entities);
        int least = int.MaxValue;
        foreach (var start in starts)
        {
            var position = start.GetComponent<PositionComponent>();
            foreach (var end in ends) least = Math.Min(least, position.Distance(end.GetComponent<PositionComponent>()));
        }
        return least;
    }
}

/// <summary>The number of steps that the unit needs; the greatest number there is when there is no path.</summary>
public sealed class MinPathLengthFormula(IBattleQuery battleQuery, ITargetsSelector unit, ITargetsSelector from, ITargetsSelector to) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        IEntity? walker = unit.SelectUnit(entities), start = from.SelectTile(entities);
        var ends = to.SelectTiles(entities);
        return walker != null && start != null ? battleQuery.GetMinPathLength(walker, start, ends) : int.MaxValue;
    }
}

/// <summary>The average distance between the two selections; 10000 when one of them has no tile.</summary>
public sealed class AverageDistanceFormula(IBattleQuery battleQuery, ITargetsSelector from, ITargetsSelector to) : ASimpleAmountFormula
{
    private const int Unreachable = 10000;

    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        battleQuery.GetAverageDistance(from.SelectTiles(entities), to.SelectTiles(entities), Unreachable);
}

public sealed class UnitRowFormula(IMatchState state, ITargetsSelector unitSelector) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        unitSelector.SelectFirst(entities).GetMainTile(state)?.GetCoordinates().Row ?? 0;
}

/// <summary>The row with the most units. Among equal rows the last one found counts.</summary>
/// <param name="unit">The unit whose enemies are counted.</param>
public sealed class RowWithMostUnits(IMatchState state, IBattleQuery battleQuery, ITargetsSelector unit, bool enemiesOnly) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        var reference = unit.SelectFirst(entities);
        var units = reference != null && enemiesOnly
            ? battleQuery.GetAllEnemiesOf(reference.GetCurrentOwnerEntityId())
            : battleQuery.GetAllAliveUnits();
        var counts = new OrderedDictionary<int, int>();
        foreach (var counted in units)
        {
            if (counted.GetMainTile(state)?.GetCoordinates().Row is not { } row) continue;
            counts[row] = counts.GetValueOrDefault(row) + 1;
        }
        int best = 0, most = 0;
        foreach (var (row, count) in counts)
            if (count >= most)
                (best, most) = (row, count);
        return best;
    }
}

public sealed class TeamIdFormula(IMatchState state, ITargetsSelector unitSelector) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        (int)unitSelector.SelectFirst(entities).GetCurrentTeamId(state);
}

/// <summary>The edge that points best from one tile to the other, at any distance.</summary>
public sealed class DirectionToFormula(ITargetsSelector fromSelector, ITargetsSelector toSelector, IMatchState state) : IVectorFormula
{
    public KalnVector? Calculate(in AbilityEntities entities)
    {
        IEntity? from = fromSelector.SelectFirst(entities).GetMainTile(state), to = toSelector.SelectFirst(entities).GetMainTile(state);
        return from != null && to != null && from.GetCoordinates().DirectionTo(to.GetCoordinates()) is { } direction ? new KalnVector(direction, 1) : null;
    }
}

/// <summary>The direction to an adjacent tile; north when the tiles are not adjacent.</summary>
public sealed class FromToVectorFormula(ITargetsSelector from, ITargetsSelector to, IBattleQuery query, int length) : IVectorFormula
{
    public KalnVector? Calculate(in AbilityEntities entities)
    {
        IEntity? start = from.SelectTile(entities), end = to.SelectTile(entities);
        return start != null && end != null ? new KalnVector(query.GetVector(start, end).Direction, length) : KalnVector.ZERO;
    }
}

public sealed class RotateVectorFormula(IVectorFormula vector, RelativeDirection rotateBy) : IVectorFormula
{
    public KalnVector? Calculate(in AbilityEntities entities) =>
        vector.Calculate(entities) is { } rotated ? rotated with { Direction = rotated.Direction.Rotate(rotateBy) } : null;
}

/// <summary>The direction that the unit faces; null when it has none.</summary>
public sealed class UnitCurrentDirectionFormula(ITargetsSelector unitSelector) : IVectorFormula
{
    public KalnVector? Calculate(in AbilityEntities entities) =>
        unitSelector.SelectUnit(entities)?.GetComponent<UnitComponent>().CurrentRotation is { } rotation ? new KalnVector(rotation, 1) : null;
}
