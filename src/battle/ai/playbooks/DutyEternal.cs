/*
 * Scores target areas by how crowded they are and makes the ability likelier to be used the longer
 * it has been ready. GetUseProbability derives the chance from finished turns, while
 * EvaluateInternal has ScoreTargets rate each target with the local Score function.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers areas with many units around them, friends as well as enemies. Adjacent units count more than those two tiles away.</summary>
public sealed class DutyEternalPlaybook() : Playbook<DutyEternalAbility>(ActiveAbilityType.DutyEternal)
{
    private const int PercentPerTurn = 33;

    public override bool CanHandleNullCasterTile => true;

    protected override Fix64 GetUseProbability(IEntity unit, ICollection<UnitPosition> actionTiles)
    {
        // Zero in the first turn after the initial cooldown, negative before it.
        int turnsReady = unit.GetBaseUnitComponent()!.FinishedTurns - Ability.Config.GetNumberConstant(AbilityConstantType.initialCooldownTurns);
        // Zero turns ready gives 0.33, two give 0.99, and from three on the result exceeds 1.
        return (Fix64)(turnsReady * PercentPerTurn + PercentPerTurn) / 100;
    }

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1);

        Fix64? Score(AbilityEntities context)
        {
            int score = 1;
            // A unit near several area tiles counts once for each of them. Two adjacent units and
            // one at distance two around a single tile give 1 + 10 + 10 + 1 = 22.
            foreach (var tile in Ability.GetTargetAreaTiles(context.Target).Select(context))
                foreach (var unit in Query.GetSurroundingUnits(tile, 2))
                    score += Query.GetDistance(unit, tile) < 2 ? 10 : 1;
            return score;
        }
    }
}
