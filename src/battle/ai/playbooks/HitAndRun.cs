/*
 * Forecasts the damage of a normal attack from the same position, and adds a constant custom
 * utility of 10, which is what sets the ability apart from that attack.
 */
using KalnCore;

namespace KalnBattle.AI;

public sealed class HitAndRunPlaybook() : ComparablePlaybook<HitAndRunAbility>(ActiveAbilityType.HitAndRun, UseWhen.Positive)
{
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) => 10;

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        [new(target, Query.GetNormalAttackPrediction(caster, target, casterPosition))];
}
