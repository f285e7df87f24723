
/*
 * Predicts the missile's hits on the chosen target, with hit count and damage profile from the
 * ability.
 */
namespace KalnBattle.AI;

public sealed class SeekerMissileFrequencyLockPlaybook()
    : ComparablePlaybook<SeekerMissileFrequencyLockAbility>(ActiveAbilityType.SeekerMissileFrequencyLock, UseWhen.Worthwhile)
{
    /// <summary>
    /// No selector is passed, so units around the target add nothing.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetDamage(abilityState, isPrediction: true), Ability.GetHits(), Ability.GetDamageProfile());
}
