/*
 * Predicts the damage of abilities that strike a target and those beside it. Both groups take the
 * same amount per hit, but GetHitsMain and GetHitsAdjacent set their number of hits separately,
 * and adjacency is worked out from the planned caster position.
 */
using KalnCore;

namespace KalnBattle.AI;

public abstract class AStrikesBeside<T>(ActiveAbilityType type) : ComparablePlaybook<T>(type, UseWhen.NormalAttackWouldNotKill) where T : AActiveAbility, IStrikesBeside
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var amount = Ability.GetDamage(abilityState);
        var adjacent = GetEntitiesFromSelector(Ability.GetAdjacentDamageTargetsUnits(), caster, casterPosition, target);
        return
        [
            .. GenerateMultiHitAttackPredictions(caster, casterPosition, target, amount, Ability.GetHitsMain()),
            .. GenerateMultiHitAttackPredictionsOnEach(caster, casterPosition, adjacent, amount, Ability.GetHitsAdjacent()),
        ];
    }
}
