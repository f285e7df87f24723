
namespace KalnBattle.AI;

/// <summary>Predicts the damage to the target and to some random units behind it.</summary>
public sealed class PlasmaCannonPlaybook() : ComparablePlaybook<PlasmaCannonAbility>(ActiveAbilityType.PlasmaCannon, UseWhen.Worthwhile)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMainAndSecondaryAttackPredictions(
            caster, casterPosition, target, Ability.GetValidSecondaryTargetsSelector(), Ability.GetMaxSecondaryTargets(),
            Ability.GetDamageFormula(abilityState), Ability.GetAttackHits(), Ability.GetDamageProfile());
}
