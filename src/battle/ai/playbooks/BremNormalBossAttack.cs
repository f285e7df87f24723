using KalnCore;

namespace KalnBattle.AI;

/// <summary>Bosses do not mind explosives, but leave unimportant targets alone.</summary>
public sealed class Brem_NormalBossAttackPlaybook() : ComparablePlaybook<IActiveAbility>(ActiveAbilityType.Brem_NormalBossAttack, UseWhen.Positive)
{
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) => Fix64.One;

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        [new(target, Query.GetNormalAttackPrediction(caster, target, casterPosition))];
}
