/*
 * Scores a target by how many tiles the summons could fill when they spread out from its starting
 * tile. The walk over neighbouring tiles is recursive, shares one set of found tiles and ends once
 * that set holds the maximum.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Summons skitterlings where at least half of them have room.</summary>
public sealed class SpawnSkitterlingsPlaybook(ActiveAbilityType activeAbilityType) : ABossSummonAbilityPlaybook<SpawnSkitterlingsAbility>(activeAbilityType)
{
    protected override int GetMaxSummons() => Ability.GetMaxSummons();

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int max = GetMaxSummons();
        // A maximum of 5 needs 2 tiles, as the division rounds down. A maximum of 1 still needs 1,
        // not 0.
        return ScoreTargets(
            caster, casterPosition, context => GetNumPossibleSummonsFromTile(Ability.GetStartingTileSelector().SelectTile(context), max),
            Math.Max(max / 2, 1), fromWholePosition: true);
    }

    private int GetNumPossibleSummonsFromTile(IEntity? start, int max)
    {
        if (start == null) return 0;
        OrderedSet<IEntity> found = [];
        FindPossibleSpawnTiles(found, start, 0, max);
        return found.Count;
    }

    private void FindPossibleSpawnTiles(OrderedSet<IEntity> found, IEntity tile, int depth, int max)
    {
        // The starting tile is tested here too, because the adjacency query filters only the
        // neighbours.
        if (depth > max || found.Count >= max || !tile.IsEmptyOrSteppable(State)) return;
        found.Add(tile);
        if (found.Count >= max) return;
        foreach (var next in Query.GetAdjacentTiles(tile, onlyEmptyOrSteppable: true))
            if (!found.Contains(next)) FindPossibleSpawnTiles(found, next, depth + 1, max);
    }
}
