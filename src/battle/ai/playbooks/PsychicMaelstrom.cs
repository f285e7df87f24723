/*
 * Gathers the damage events of successive strikes on one target in a single list, carrying a
 * running probability from strike to strike.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Predicts up to five attacks, each of which is less likely than the one before.</summary>
public sealed class PsychicMaelstromPlaybook()
    : ComparablePlaybook<PsychicMaelstromAbility>(ActiveAbilityType.PsychicMaelstrom, UseWhen.NormalAttackWouldNotKill)
{
    private const int MaxStrikes = 5;

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var events = new List<ProbableDamageEvent>();
        var probability = Fix64.One;
        for (int strike = 1; strike <= MaxStrikes; strike++)
        {
            // The first strike is certain. Later chances multiply: with 80 percent for the second
            // and 50 for the third, the probabilities are 1, 0.8 and 0.4.
            if (strike > 1) probability *= Ability.GetRollChanceForHitNumber(strike).Pct();
            events.AddRange(GenerateMultiHitAttackPredictions(
                caster, casterPosition, target, Ability.GetDamage(abilityState), Ability.GetNumHits(), Ability.GetDamageProfile(), probability));
        }
        return events;
    }
}
