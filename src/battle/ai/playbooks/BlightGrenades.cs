
namespace KalnBattle.AI;

/// <summary>Also strikes two of those beside the target.</summary>
public sealed class BlightGrenadesPlaybook() : ComparablePlaybook<BlightGrenadesAbility>(ActiveAbilityType.BlightGrenades, UseWhen.Worthwhile)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMainAndSecondaryAttackPredictions(
            caster, casterPosition, target, Ability.GetValidSecondaryTargetsSelector(), Ability.GetMaxSecondaryTargets(),
            Ability.GetDamageFormula(abilityState), Ability.GetAttackHits(), Ability.GetDamageProfile());
}
