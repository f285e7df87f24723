#nullable disable annotations // nothing found is null
namespace KalnBattle;

// Selectors that take some of what another selects.

/// <summary>Draws from the selection, one number for each pick.</summary>
/// <param name="maxDuplicatesAllowed">How often one entity can be picked, where duplicates are allowed.</param>
/// <param name="includeTaunt">First come, without a draw, those that the caster is forced to attack.</param>
public sealed class PickRandomAmountSelector(
    IMatchState state, ITargetsSelector selector, IAmountFormula requestedAmount, IPseudoRNG random, bool allowDuplicates = false,
    int maxDuplicatesAllowed = int.MaxValue, bool includeTaunt = false) : TargetsSelector(state)
{
    public PickRandomAmountSelector(
        IMatchState state, ITargetsSelector selector, int requestedAmount, IPseudoRNG random, bool allowDuplicates = false,
        int maxDuplicatesAllowed = int.MaxValue, bool includeTaunt = false)
        : this(state, selector, new DirectAmount(requestedAmount), random, allowDuplicates, maxDuplicatesAllowed, includeTaunt) { }

    public override bool ReturnsOnlyTiles => selector.ReturnsOnlyTiles;

    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var pool = new List<IEntity>(selector.Select(entities));
        var requested = requestedAmount.Calculate(entities);
        var picked = new List<IEntity>();
        if (includeTaunt && entities.Caster?.GetOnlyTargets() is { Count: > 0 } forced)
        {
            for (var i = pool.Count - 1; i >= 0 && picked.Count < requested; i--)
            {
                if (pool[i] == null || !forced.Contains(pool[i].Id)) continue;
                picked.Add(pool[i]);
                if (!allowDuplicates) pool.RemoveAt(i);
            }
        }
        while (picked.Count < requested && pool.Count > 0)
        {
            var index = random.Next(0, pool.Count);
            var pick = pool[index];
            picked.Add(pick);
            if (!allowDuplicates || Count(picked, pick) == maxDuplicatesAllowed) pool.RemoveAt(index);
        }
        return picked;
    }

    static int Count(List<IEntity> entities, IEntity entity)
    {
        var count = 0;
        foreach (var other in entities)
            if (other?.Id == entity?.Id)
                count++;
        return count;
    }
}
