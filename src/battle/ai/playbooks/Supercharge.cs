
namespace KalnBattle.AI;

/// <summary>Also strikes two of those behind the target, with less.</summary>
public sealed class SuperchargePlaybook() : ComparablePlaybook<SuperchargeAbility>(ActiveAbilityType.Supercharge, UseWhen.Worthwhile)
{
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
