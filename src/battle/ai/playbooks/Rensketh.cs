
/*
 * Joins the hits on the target with those on the units around it. The two parts differ in damage,
 * but share the hit count and the HeavyRound profile.
 */
namespace KalnBattle.AI;

public sealed class RenskethPlaybook() : ComparablePlaybook<RenskethAbility>(ActiveAbilityType.Rensketh)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // The average is taken once, so both parts assume the same number of hits.
        int hits = Ability.GetHits().CalculateAverage(new AbilityEntities(caster: caster));
        return
        [
            .. GenerateMultiHitAttackPredictions(
                caster, casterPosition, target, Ability.GetInitialDamageAmount(abilityState), hits, DamageProfileType.HeavyRound),
            .. GenerateMultiHitAttackPredictions(
                caster, casterPosition, target, Ability.GetSurroundingUnits(), Ability.GetSurroundingDamageAmount(abilityState), hits,
                DamageProfileType.HeavyRound),
        ];
    }
}
