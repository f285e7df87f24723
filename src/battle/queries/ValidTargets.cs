using KalnCore;

namespace KalnBattle;

/// <summary>The targets of an ability, in the order of the search, and the positions from which they are valid.</summary>
public sealed class ValidTargets
{
    public readonly OrderedSet<IEntity> AllTargets = [];

    // Most answers are for one position, and most callers need only the targets, so the dictionary is created on demand.
    private readonly UnitPosition _firstPosition;
    private readonly OrderedSet<IEntity>? _firstTargets;
    private OrderedDictionary<UnitPosition, OrderedSet<IEntity>>? _targetsByPosition;

    public OrderedDictionary<UnitPosition, OrderedSet<IEntity>> TargetsByPosition =>
        _targetsByPosition ??= _firstTargets == null ? [] : new() { { _firstPosition, _firstTargets } };

    public static ValidTargets Empty => new();

    public ValidTargets() { }

    /// <summary>Creates an independent copy.</summary>
    public ValidTargets(ValidTargets other)
    {
        AllTargets.AddRange(other.AllTargets);
        if (other._targetsByPosition == null)
        {
            _firstPosition = other._firstPosition;
            _firstTargets = other._firstTargets == null ? null : new(other._firstTargets);
            return;
        }
        foreach (var (position, targets) in other._targetsByPosition) TargetsByPosition.Add(position, new(targets));
    }

    /// <summary>Uses the given set for the position without copying it.</summary>
    public ValidTargets(IEntity? tile, OrderedSet<IEntity> targets) : this(new UnitPosition(tile), targets) { }

    /// <inheritdoc cref="ValidTargets(IEntity, OrderedSet{IEntity})"/>
    public ValidTargets(UnitPosition position, OrderedSet<IEntity> targets)
    {
        AllTargets.AddRange(targets);
        if (position.MainTile != null) (_firstPosition, _firstTargets) = (position, targets);
    }

    /// <summary>Adds the targets from other positions.</summary>
    public void Merge(ValidTargets other)
    {
        AllTargets.AddRange(other.AllTargets);
        foreach (var (position, targets) in other.TargetsByPosition) TargetsByPosition.TryAdd(position, targets);
    }

    public void Remove(IEntity possibleTarget)
    {
        AllTargets.Remove(possibleTarget);
        foreach (var (_, targets) in TargetsByPosition) targets.Remove(possibleTarget);
    }

    /// <returns>The targets from this position; an empty set when there are none.</returns>
    public OrderedSet<IEntity> GetTargetsByPosition(UnitPosition position) => TargetsByPosition.TryGetValue(position, out var targets) ? targets : [];
}
