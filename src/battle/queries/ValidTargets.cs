#nullable disable annotations // the tile may be absent
using KalnCore;

namespace KalnBattle;

/// <summary>Whom an ability can target, in the order found, and from where.</summary>
public sealed class ValidTargets
{
    public readonly OrderedSet<IEntity> AllTargets = [];
    public readonly OrderedDictionary<UnitPosition, OrderedSet<IEntity>> TargetsByPosition = [];

    public static ValidTargets Empty => new();

    public ValidTargets() { }

    /// <summary>An independent copy.</summary>
    public ValidTargets(ValidTargets other)
    {
        AllTargets.AddRange(other.AllTargets);
        foreach (var (position, targets) in other.TargetsByPosition) TargetsByPosition.Add(position, new(targets));
    }

    /// <summary>Keeps the set itself for the position.</summary>
    public ValidTargets(IEntity tile, OrderedSet<IEntity> targets) : this(new UnitPosition(tile), targets) { }

    /// <inheritdoc cref="ValidTargets(IEntity, OrderedSet{IEntity})"/>
    public ValidTargets(UnitPosition position, OrderedSet<IEntity> targets)
    {
        AllTargets.AddRange(targets);
        if (position.MainTile != null) TargetsByPosition.Add(position, targets);
    }

    /// <summary>Adds what was found for other positions.</summary>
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

    /// <returns>An empty set when nothing was found for the position.</returns>
    public OrderedSet<IEntity> GetTargetsByPosition(UnitPosition position) => TargetsByPosition.TryGetValue(position, out var targets) ? targets : [];
}
