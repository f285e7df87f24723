
namespace KalnBattle.AI;

/// <summary>Predicts the damage to the target and to some random units next to it.</summary>
public sealed class BlightGrenadesPlaybook() : ComparablePlaybook<BlightGrenadesAbility>(ActiveAbilityType.BlightGrenades, UseWhen.Worthwhile)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMainAndSecondaryAttackPredictions(
            caster, casterPosition, target, Ability.GetValidSecondaryTargetsSelector(), Ability.GetMaxSecondaryTargets(),
            Ability.GetDamageFormula(abilityState), Ability.GetAttackHits(), Ability.GetDamageProfile());
}
