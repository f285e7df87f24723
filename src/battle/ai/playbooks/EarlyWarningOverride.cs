using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers positions that enemies cannot reach with any ability, but that are as near to them as possible.</summary>
public sealed class EarlyWarningOverridePlaybook() : Playbook<EarlyWarningOverrideAbility>(ActiveAbilityType.EarlyWarningOverride)
{
    private const int MaxDistance = 8, OutOfReachUtility = 50, CostPerTile = 10;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The score depends only on the caster's position, so all targets share it.
        var score = new Lazy<Fix64?>(() => casterPosition.MainTile is { } tile ? Score(caster, tile) : null);
        return ScoreTargets(caster, casterPosition, _ => score.Value);
    }

    private Fix64? Score(IEntity caster, IEntity tile)
    {
        if (Query.GetNearestEnemy(caster) is not { } nearest || Query.GetDistance(nearest.GetMainTile(State), caster.GetMainTile(State)) > MaxDistance) return null;
        Fix64 score = 0;
        foreach (var enemy in Query.GetAllAliveUnits())
        {
            if (!enemy.IsEnemy(caster, State)) continue;
            if (!Query.IsTileInRangeOfAnyAbility(enemy, tile)) score += OutOfReachUtility;
            int distance = Query.GetDistance(tile, enemy);
            if (distance != int.MaxValue) score -= CostPerTile * distance;
        }
        return score;
    }
}
