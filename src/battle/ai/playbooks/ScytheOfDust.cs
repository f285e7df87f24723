
/*
 * Predicts several hits on each unit that the ability's selector picks for the target.
 */
namespace KalnBattle.AI;

public sealed class ScytheOfDustPlaybook() : ComparablePlaybook<ScytheOfDustAbility>(ActiveAbilityType.ScytheOfDust, UseWhen.Worthwhile)
{
    /// <summary>
    /// Damage is requested with isPrediction set, and no weights or probabilities are added.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetTargetsSelector(), Ability.GetDamage(abilityState, isPrediction: true), Ability.GetHits(),
            Ability.GetDamageProfile());
}
