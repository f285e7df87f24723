/*
 * Adds to an attack's utility the value of the best follow-up attack from the same position. It
 * returns 0 as soon as a condition for the second attack fails, and otherwise scores each
 * remaining target and keeps the maximum.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Adds the second attack that the owner has if it does not move.</summary>
public sealed class RapidFirePlaybook() : StrikingPassivePlaybook<RapidFireAbility>(TriggeredAbilityType.RapidFire)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        var (caster, position, target) = (utilityCase.Caster, utilityCase.CasterPosition, utilityCase.Target);
        // The attack must start from the tile where the caster stands now; a missing caster tile
        // also gives 0.
        if (utilityCase.CasterTile?.Equals(caster.GetMainTile(State)) != true || !IsRegularAttack(utilityCase) || caster.HasFlag(UnitFlag.Moved)) return 0;
        var targets = Query.GetValidTargets(caster, position, caster.GetNormalAttackType()).AllTargets;
        // A target that surely dies from the first attack cannot take the second.
        if (utilityCase.DamagePrediction is { WillBeKill: true }) targets.Remove(target);
        if (targets.Count == 0) return 0;
        var prediction = Query.GetNormalAttackPrediction(caster, target, position);
        var best = Fix64.Zero;
        foreach (var next in targets)
        {
            // The first target counts half if it might already be dead by then; other targets
            // count fully.
            var probability = next.Equals(target) && utilityCase.DamagePrediction is { MightBeKill: true } ? Fix64.Half : Fix64.One;
            best = Fix64.Max(best, Score(caster, position, next, prediction, probability));
        }
        return best;
    }
}
