using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability when an enemy is two tiles away. Prefers targets with many free adjacent tiles, and those two tiles from the nearest enemy.</summary>
public sealed class MasterOfTheTutelariesPlaybook() : Playbook<MasterOfTheTutelariesAbility>(ActiveAbilityType.MasterOfTheTutelaries)
{
    private const int Distance = 2, MinFreeTiles = 3, UtilityPerEnemyOrTile = 10, NearestEnemyUtility = 100;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int near = Query.GetUnitsAtDistance(caster.GetMainTile(State), Distance).Count(unit => unit.IsEnemy(caster, State));
        if (near < 1) return new();
        var nearest = Query.GetNearestEnemy(caster).GetMainTile(State);
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1);

        Fix64? Score(AbilityEntities context)
        {
            int free = Query.GetFreeAdjacentTiles(context.TargetTiles ?? []).Count;
            if (free < MinFreeTiles) return null;
            return 1 + UtilityPerEnemyOrTile * (near - 1 + free - MinFreeTiles)
                + (Query.GetDistance(nearest, context.Target) == Distance ? NearestEnemyUtility : 0);
        }
    }
}
