using KalnCore;

namespace KalnBattle.AI;

/// <summary>Scores the normal attack of bosses. Unlike other units, they may set off explosives, but they ignore irrelevant objects.</summary>
public sealed class Brem_NormalBossAttackPlaybook() : ComparablePlaybook<IActiveAbility>(ActiveAbilityType.Brem_NormalBossAttack, UseWhen.Positive)
{
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) => Fix64.One;

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        [new(target, Query.GetNormalAttackPrediction(caster, target, casterPosition))];
}
