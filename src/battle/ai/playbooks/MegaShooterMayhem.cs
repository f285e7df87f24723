
/*
 * Joins two predictions into one list: the hit on the target and the hits on the units adjacent to
 * it. Each has its own damage, reduced to its average before it is passed on as a fixed amount.
 */
namespace KalnBattle.AI;

public sealed class MegaShooterMayhemPlaybook() : ComparablePlaybook<MegaShooterMayhemAbility>(ActiveAbilityType.MegaShooterMayhem, UseWhen.Worthwhile)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
    [
        .. GenerateAttackPredictions(caster, casterPosition, target, DSL.Target, DSL.Direct(Ability.TargetDamage(caster, abilityState).CalculateAverage())),
        .. GenerateAttackPredictions(
            caster, casterPosition, target, Ability.AdjacentTargets(), DSL.Direct(Ability.AdjacentTargetsDamage(caster, abilityState).CalculateAverage())),
    ];
}
