
/*
 * Predicts a cast as two strikes, one on the target and one on the secondary targets.
 */
namespace KalnBattle.AI;

public sealed class StaffOfStarsPlaybook() : ComparablePlaybook<StaffOfStarsAbility>(ActiveAbilityType.StaffOfStars, UseWhen.Worthwhile)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        return [.. Strike(DSL.Target), .. Strike(Ability.GetSecondaryTargetsSelector())];

        // Both calls share the main target, damage, hits and profile, and differ only in the
        // selector.
        List<ProbableDamageEvent> Strike(ITargetsSelector targets) => GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, targets, Ability.GetDamage(abilityState, isPrediction: true), Ability.GetHits(), Ability.GetDamageProfile());
    }
}
