
/*
 * Predicts the damage to one target as a run of equal hits. Their number is the average of the
 * ability's hit formula, worked out with the caster as actor and owner too.
 */
namespace KalnBattle.AI;

public sealed class BrazierOfHolyFirePlaybook() : ComparablePlaybook<BrazierOfHolyFireAbility>(ActiveAbilityType.BrazierOfHolyFire)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        int hits = Ability.GetNumberOfHits(DSL.Entity(target)).CalculateAverage(new AbilityEntities(caster: caster, actor: caster, owner: caster, target: target));
        return GenerateMultiHitAttackPredictions(caster, casterPosition, target, Ability.GetDamage(abilityState), hits, Ability.GetDamageProfile());
    }
}
