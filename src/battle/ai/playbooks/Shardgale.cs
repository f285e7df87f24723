/*
 * Predicts the hits on the main target, then spreads the secondary grenades evenly over the
 * possible secondary targets.
 */
using KalnCore;

namespace KalnBattle.AI;

public sealed class ShardgalePlaybook() : ComparablePlaybook<ShardgaleAbility>(ActiveAbilityType.Shardgale, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var amount = Ability.GetDamage(abilityState, isPrediction: true);
        var events = GenerateMultiHitAttackPredictions(caster, casterPosition, target, amount, Ability.GetHitsMain(), Ability.GetDamageProfile());
        // Lists every possible secondary target, because it is unknown which ones the grenades
        // will hit.
        var secondary = GetEntitiesFromSelector(Ability.GetPossibleSecondaryTargets(), caster, casterPosition, target);
        // Also guards the division below against a count of zero.
        if (secondary.Count == 0) return events;
        // The probability exceeds 1 when there are more grenades than tiles, because each tile is then hit more than once.
        var probability = (Fix64)Ability.GetNumSecondaryTargets() / secondary.Count;
        // With two grenades and four candidates, each candidate gets its hits at probability 0.5.
        events.AddRange(GenerateMultiHitAttackPredictionsOnEach(
            caster, casterPosition, secondary, amount, Ability.GetHitsAdjacent(), Ability.GetDamageProfile(), probability));
        return events;
    }
}
