/*
 * Derives entity lists from the results of inner selectors: by distance, at random, by position,
 * by list length or by board layout. Select passes the context it receives on to the inner
 * selectors, then builds its answer from their lists, so selectors can be nested in one another.
 * The classes here keep no results between calls. The random ones do advance the generator they
 * were given, so the number and order of their draws affect what it yields next. Where entries are
 * removed or shuffled, this is done on a copy of the inner list.
 */
using KalnCore;

namespace KalnBattle;

// Selectors that pick some of the entities of another one. Random picks draw a fixed number of numbers in a fixed order.

/// <summary>All entities at the smallest distance from a reference.</summary>
/// <param name="pathfindingUnit">The unit whose path is measured when distances are path lengths.</param>
public sealed class NearestSelector(
    IMatchState state, IKalnLogger logger, IBattleQuery query, ITargetsSelector entities, ITargetsSelector target, ITargetsSelector? pathfindingUnit = null,
    DistanceType distanceType = DistanceType.Simple, IAmountFormula? maxDistance = null) : TargetsSelector(state)
{
    /// <summary>
    /// Compares every candidate with every reference. Without a maxDistance the limit is
    /// int.MaxValue. When path lengths are asked for but no pathfinding unit is found, an error is
    /// logged and the candidates come back unfiltered.
    /// </summary>
    public override List<IEntity> Select(in AbilityEntities context = default)
    {
        var candidates = entities.Select(context);
        var references = target.Select(context);
        int limit = maxDistance?.Calculate(context) ?? int.MaxValue;
        var pathfinder = pathfindingUnit?.SelectUnit(context);
        if (pathfinder == null && distanceType == DistanceType.PathLength)
        {
            logger.Log(
                "NearestSelector: Can't calculate nearest by PathLength because no unit for pathfinding provided", LogTopic.BattleLogic, LogLevel.Error);
            return candidates;
        }

        int best = int.MaxValue;
        // A set, because a candidate equally near to two references is added twice but must appear
        // once.
        var nearest = new OrderedSet<IEntity>();
        foreach (var candidate in candidates)
            foreach (var reference in references)
            {
                int distance = distanceType == DistanceType.Simple ? query.GetDistance(candidate, reference) : GetPathLength(pathfinder, candidate, reference);
                // Equal distances pass, so ties are kept together. With A at 3, B at 2 and C at 2,
                // A is added first, B clears the set and lowers best to 2, and C joins B. A limit
                // of 1 would leave the result empty.
                if (distance > best || distance > limit) continue;
                if (distance < best) nearest.Clear();
                nearest.Add(candidate);
                best = distance;
            }
        return nearest;
    }

    /// <summary>
    /// Measures from the reference's main tile towards the candidate, using the pathfinder's
    /// movement. Adjacent entities get 1 without a path search. A missing pathfinder or main tile
    /// gives int.MaxValue, which any lower limit rejects.
    /// </summary>
    private int GetPathLength(IEntity? pathfinder, IEntity candidate, IEntity reference)
    {
        if (query.AreEntitiesAdjacent(candidate, reference)) return 1;
        if (pathfinder == null || reference.GetMainTile(State) is not { } from) return int.MaxValue;
        // The path to a unit ends on a free tile beside it, while the path to anything else ends
        // on the entity itself. Subtracting 1 drops that last step, so both lengths are
        // comparable.
        return candidate.IsUnit()
            ? query.GetMinPathLength(pathfinder, from, query.GetFreeAdjacentTiles(candidate))
            : query.GetMinPathLength(pathfinder, from, [candidate]) - 1;
    }
}

/// <summary>A number of random entities, drawn one after the other.</summary>
/// <param name="allowDuplicates">Whether an entity may be drawn several times.</param>
/// <param name="includeTaunt">Whether entities that the caster is forced to attack are taken first.</param>
public sealed class PickRandomAmountSelector(
    IMatchState state, ITargetsSelector selector, IAmountFormula requestedAmount, IPseudoRNG random, bool allowDuplicates = false,
    int maxDuplicatesAllowed = int.MaxValue, bool includeTaunt = false) : TargetsSelector(state)
{
    /// <summary>
    /// Wraps a constant amount in a formula, so that both constructors share one implementation.
    /// </summary>
    public PickRandomAmountSelector(
        IMatchState state, ITargetsSelector selector, int requestedAmount, IPseudoRNG random, bool allowDuplicates = false,
        int maxDuplicatesAllowed = int.MaxValue, bool includeTaunt = false)
        : this(state, selector, new DirectAmount(requestedAmount), random, allowDuplicates, maxDuplicatesAllowed, includeTaunt) { }

    public override bool ReturnsOnlyTiles => selector.ReturnsOnlyTiles;

    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        // Copied because picks are removed from the pool, which must not change the inner
        // selector's list.
        var pool = new List<IEntity>(selector.Select(entities));
        int requested = requestedAmount.Calculate(entities);
        var picked = new List<IEntity>();
        // Forced targets are taken without a random draw, starting from the end of the pool. If
        // there are more of them than requested, those later in the pool win. Going backwards
        // keeps the indices still to be visited valid after RemoveAt.
        if (includeTaunt && entities.Caster?.GetOnlyTargets() is { Count: > 0 } forced)
            for (int i = pool.Count - 1; i >= 0 && picked.Count < requested; i--)
            {
                if (pool[i] == null || !forced.Contains(pool[i].Id)) continue;
                picked.Add(pool[i]);
                if (!allowDuplicates) pool.RemoveAt(i);
            }

        // One draw per pass. The result is shorter than requested when the pool runs out, and an
        // amount of zero or less draws nothing.
        while (picked.Count < requested && pool.Count > 0)
        {
            int index = random.NextIndex(pool);
            var entity = pool[index];
            picked.Add(entity);
            // Without duplicates the drawn entry leaves the pool at once. With a limit of 2, picks
            // B, A, A bring A's count to 2, and the third pick removes A. With the default limit
            // the pool never shrinks, and the loop ends only through the requested amount.
            if (!allowDuplicates || maxDuplicatesAllowed != int.MaxValue && Occurrences(picked, entity) == maxDuplicatesAllowed) pool.RemoveAt(index);
        }
        return picked;
    }

    /// <summary>
    /// Compares ids rather than references; null entries count as equal to one another.
    /// </summary>
    private static int Occurrences(List<IEntity> entities, IEntity entity)
    {
        int count = 0;
        foreach (var other in entities)
            if (other?.Id == entity?.Id)
                count++;
        return count;
    }
}

/// <summary>A random part of the entities, with one draw for each.</summary>
public sealed class PickRandomSelector(IMatchState state, ITargetsSelector selector, IPseudoRNG random) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var kept = new List<IEntity>();
        // The draw is made for rejected entities too, so the number of draws equals the number of
        // entities whatever the outcome.
        foreach (var entity in selector.Select(entities))
            if (random.Next(0, 2) == 1)
                kept.Add(entity);
        return kept;
    }
}

public sealed class PickFirstNSelector(IMatchState state, ITargetsSelector selector, IAmountFormula amount) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var selected = selector.Select(entities);
        // The clamp keeps GetRange from throwing: asking for 5 of 3 entities gives all 3, and a
        // negative amount gives none.
        return selected.GetRange(0, Math.Clamp(amount.Calculate(entities), 0, selected.Count));
    }
}

public sealed class PickLastNSelector(IMatchState state, ITargetsSelector selector, IAmountFormula amount) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var selected = selector.Select(entities);
        int count = Math.Clamp(amount.Calculate(entities), 0, selected.Count);
        // Starts count entries before the end and keeps the order: the last 2 of 5 entities are
        // those at indices 3 and 4.
        return selected.GetRange(selected.Count - count, count);
    }
}

/// <param name="index">The index, from 0.</param>
public sealed class PickAtIndexSelector(IMatchState state, ITargetsSelector selector, int index) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var selected = selector.Select(entities);
        // An index outside the list gives an empty selection instead of an exception.
        return index >= 0 && index < selected.Count ? [selected[index]] : [];
    }
}

/// <summary>The selection with the most entities; among equal ones the first. All selections are evaluated.</summary>
public sealed class MaxLengthSelector(List<ITargetsSelector> selector, IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        List<IEntity>? longest = null;
        foreach (var candidate in selector)
        {
            var selected = candidate.Select(entities);
            // The strict comparison lets the first of equal lengths win: with lengths 2, 3 and 3
            // the second list is returned.
            if (longest == null || selected.Count > longest.Count) longest = selected;
        }
        return longest ?? [];
    }
}

/// <summary>For each selected entity, the entity before it in the list of all.</summary>
public sealed class EntityBeforeSelector(IMatchState state, ITargetsSelector allSelector, ITargetsSelector targetsSelector) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var all = new List<IEntity>(allSelector.Select(entities));
        var before = new List<IEntity>();
        // A target at index 0 has no predecessor and an absent one has index -1, so both are
        // skipped. With A, B, C as the whole list and targets C and A, the result is just B.
        // IndexOf finds the first occurrence if an entity is listed twice.
        foreach (var target in targetsSelector.Select(entities))
            if (all.IndexOf(target) is > 0 and var index)
                before.Add(all[index - 1]);
        return before;
    }
}

/// <summary>Limits how often each unit is selected, by itself or by its tiles. All empty tiles together count as one unit.</summary>
public sealed class UnitDuplicationLimitSelector(IMatchState state, ITargetsSelector selector, int maxDuplicatesAllowed) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var kept = new List<IEntity>();
        var counts = new Dictionary<EntityId, int>();
        foreach (var entity in selector.Select(entities))
        {
            // Keyed by unit, so a unit and its tile share one count. With a limit of 1, whichever
            // comes first is kept. Entities without a unit share the NO_ENTITY key.
            var unitId = entity.GetUnit(State)?.Id ?? EntityId.NO_ENTITY;
            int count = counts.GetValueOrDefault(unitId);
            if (count >= maxDuplicatesAllowed) continue;
            kept.Add(entity);
            counts[unitId] = count + 1;
        }
        return kept;
    }
}

/// <summary>Two tiles for a pair of units, at a random suitable corner of the board.</summary>
public sealed class VuzarAzevEzaduZadirEraRurezSelector(
    ITargetsSelector cornerTiles, IBattleQuery query, IMatchState state, bool unoccupiedOnly, IPseudoRNG random, EffectType? withoutEffect = null)
    : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var corners = new List<IEntity>(cornerTiles.SelectTiles(entities));
        // Shuffling before any test makes the draws independent of which corners turn out to be
        // suitable. The first suitable one in shuffled order wins.
        corners.Shuffle(random);
        foreach (var corner in corners)
        {
            var pair = GetPair(corner);
            if (pair.TrueForAll(Suits)) return pair;
        }
        return [];
    }

    /// <summary>The two tiles next to the corner, or the corner and its southernmost neighbour.</summary>
    private List<IEntity> GetPair(IEntity corner)
    {
        // Occupied tiles are included on purpose, because the shape of the corner decides the
        // pair; occupancy is left to Suits.
        var adjacent = query.GetAdjacentTiles(corner, onlyEmptyOrSteppable: false, onlyWalkableTiles: true, allowTemporary: true);
        if (adjacent.Count == 2) return [.. adjacent];
        IEntity? southernmost = null;
        // The lowest Row is the southernmost, and the first tile wins a tie. Without any neighbour
        // the corner is returned alone.
        foreach (var tile in adjacent)
            if (southernmost == null || tile.GetCoordinates().Row < southernmost.GetCoordinates().Row)
                southernmost = tile;
        return southernmost != null ? [corner, southernmost] : [corner];
    }

    /// <summary>
    /// With unoccupiedOnly a tile must accept a unit and not be reserved; otherwise neither is
    /// checked. The effect rules a tile out even while inactive.
    /// </summary>
    private bool Suits(IEntity tile) =>
        (!unoccupiedOnly || tile.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: true, allowAnyUnit: false) && !tile.IsTileReserved()) &&
        (withoutEffect is not { } effect || !tile.HasEffect(State, effect, onlyActive: false));
}
