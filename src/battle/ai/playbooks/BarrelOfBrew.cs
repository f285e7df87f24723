
/*
 * Predicts two kinds of damage from a single GenerateTargetsAndDmg result, one for the target and
 * one for those adjacent, and joins them into one list so that both count towards the ability's
 * worth.
 */
namespace KalnBattle.AI;

public sealed class BarrelOfBrewPlaybook() : ComparablePlaybook<BarrelOfBrewAbility>(ActiveAbilityType.BarrelOfBrew, UseWhen.Worthwhile)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var barrel = Ability.GenerateTargetsAndDmg(abilityState);
        return
        [
            .. GenerateAttackPredictions(caster, casterPosition, target, barrel.Target, barrel.TargetDmg),
            .. GenerateAttackPredictions(caster, casterPosition, target, barrel.AdjacentDmgTargets, barrel.AdjacentDmg),
        ];
    }
}
