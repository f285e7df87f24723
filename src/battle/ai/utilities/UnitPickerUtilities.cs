using KalnCore;

namespace KalnBattle.AI;

// Utilities that choose which unit of the computer acts next

public sealed class PreferSummonsAndObjectsUtility : BaseUtility
{
    public override Fix64 EvaluateUnit(IEntity unit) => unit.HasTrait(UnitTrait.Summon) || unit.HasTrait(UnitTrait.Object) ? OK : REJECT_IF_VALID_EXISTS;
}

public sealed class PreferNonBossUtility : BaseUtility
{
    public override Fix64 EvaluateUnit(IEntity unit) => unit.IsBoss() ? REJECT_IF_VALID_EXISTS : OK;
}

public sealed class PreferFreshlySpawnedUtility : BaseUtility
{
    public override Fix64 EvaluateUnit(IEntity unit) => unit.GetBaseUnitComponent()!.StartedTurns == 0 ? OK : REJECT_IF_VALID_EXISTS;
}

/// <summary>Scores a unit by the configured priorities of its type, its abilities and its traits.</summary>
public sealed class UnitOrderUtility : BaseUtility
{
    public override Fix64 EvaluateUnit(IEntity unit)
    {
        if (Config.Count == 0) return OK;
        var priority = GetUtilityValue(UnitNamingConventions.GetUnitIdWithoutLevel(unit.GetUnitId()));
        foreach (var ability in unit.GetComponent<ActiveAbilityComponent>().Abilities) priority += GetUtilityValue(ability.AbilityName.ToString());
        foreach (var ability in unit.GetComponent<TriggeredAbilityComponent>().Abilities) priority += GetUtilityValue(ability.Type.ToString());
        if (unit.TryGetComponent(out UnitComponent? component))
            foreach (var trait in component.Traits) priority += GetUtilityValue(trait.ToString());
        return priority;
    }
}

public sealed class LastAbilitiesUtility : BaseUtility
{
    private static readonly TriggeredAbilityType[] _abilities = [TriggeredAbilityType.RealityUnbound];

    public override Fix64 EvaluateUnit(IEntity unit) => _abilities.Any(unit.HasTriggeredAbility) ? SKIP : OK;
}

public sealed class PreferAbilitiesUtility : BaseUtility
{
    private static readonly ActiveAbilityType[] _abilities = [ActiveAbilityType.Rejuvenation, ActiveAbilityType.RoyalFanfare];

    public override Fix64 EvaluateUnit(IEntity unit) => _abilities.Any(unit.HasUnusedAbility) ? TAKE : SKIP;
}

/// <summary>Base of utilities that need several steps to answer.</summary>
public abstract class LongUnitUtility : BaseUtility
{
    public sealed override Fix64 EvaluateUnit(IEntity unit) => UtilitySteps.GetLast(EvaluateUnitInSteps(unit));
    public abstract override IEnumerator<Fix64> EvaluateUnitInSteps(IEntity unit);
}

/// <summary>Prefers units that are forced to attack certain targets; the fewer targets they have, the earlier they act.</summary>
public sealed class MinPossibleNormalAttackTargetUtility : LongUnitUtility
{
    public override IEnumerator<Fix64> EvaluateUnitInSteps(IEntity unit)
    {
        if (unit.IsBoss() || unit.GetOnlyTargets() is not { Count: > 0 })
        {
            yield return unit.IsBoss() ? OK : TAKE;
            yield break;
        }
        using var search = Query.GetAllValidTargetsFromAllPossibleMovementTilesInSteps(unit, unit.GetNormalAttackType());
        while (search.MoveNext()) yield return YIELD_NULL;
        int targets = search.Current?.AllTargets.Count ?? 0;
        yield return targets switch { 0 => SKIP, 1 => TAKE, _ => -targets };
    }
}

public sealed class ShortestPathToEnemyUtility : LongUnitUtility
{
    public override IEnumerator<Fix64> EvaluateUnitInSteps(IEntity unit)
    {
        var tile = unit.GetMainTile(State);
        int shortest = int.MaxValue;
        foreach (var enemy in State.GetAllEnemyUnitsOfUnit(unit).OrderBy(enemy => Query.GetDistance(tile, enemy.GetMainTile(State))))
        {
            yield return YIELD_NULL;
            // No path is shorter than the distance, and all further enemies are at least as far away.
            if (Query.GetDistance(tile, enemy.GetMainTile(State)) >= shortest) break;
            if (Pathfinders.GetPath(PathfinderType.IgnoreTerrain, unit, tile, enemy.GetMainTile(State)) is { } path) shortest = Math.Min(shortest, path.Count);
        }
        yield return shortest == int.MaxValue ? SKIP : -shortest;
    }
}

/// <summary>Scores all units alike, so that the first one is chosen.</summary>
public sealed class RemainingUtility : BaseUtility;

public sealed class RandomUtility : BaseUtility
{
    public override Fix64 EvaluateUnit(IEntity unit) => Random.Next(-1, 1);
}
