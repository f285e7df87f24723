
/*
 * Predicts separate multi-hit attacks on the target and on the units around it, sharing one damage
 * amount but not the number of hits.
 */
namespace KalnBattle.AI;

public sealed class FragBombPlaybook() : ComparablePlaybook<FragBombAbility>(ActiveAbilityType.FragBomb, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var amount = Ability.GetDamage(abilityState);
        // A unit with several adjacent tiles is hit once for each of them.
        var adjacent = Ability.GetAdjacentTargets().SelectAllUnits(new AbilityEntities(caster: caster, target: target));
        // The list of adjacent units keeps its duplicates, so a unit listed twice gets two sets of
        // predicted hits.
        return
        [
            .. GenerateMultiHitAttackPredictions(caster, casterPosition, target, amount, Ability.GetNumHitsToTarget()),
            .. GenerateMultiHitAttackPredictionsOnEach(caster, casterPosition, adjacent, amount, Ability.GetNumHitsToAdjacent()),
        ];
    }
}
