
/*
 * Builds one list of probable damage events for an attack, joining the hits on the chosen target
 * with those on secondary targets.
 */
namespace KalnBattle.AI;

/// <summary>Predicts the damage to the target and the lower damage to some random units behind it.</summary>
public sealed class SuperchargePlaybook() : ComparablePlaybook<SuperchargeAbility>(ActiveAbilityType.Supercharge, UseWhen.Worthwhile)
{
    /// <summary>
    /// Damage is read from the ability state, hit counts are not; both groups share one damage
    /// profile and differ in damage and number of hits.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
    [
        .. GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetDamageToMainTarget(abilityState), Ability.GetHitsToMainTarget(), Ability.GetDamageProfile()),
        .. GenerateSecondaryAttackPredictions(
            caster, casterPosition, target, Ability.GetValidSecondaryTargetsSelector(), Ability.GetMaxSecondaryTargets(),
            Ability.GetDamageToSecondaryTargets(abilityState), Ability.GetHitsToSecondaryTargets(), Ability.GetDamageProfile()),
    ];
}
