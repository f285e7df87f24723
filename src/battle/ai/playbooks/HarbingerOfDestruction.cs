
/*
 * Predicts the same damage and hits for the chosen target and for the additional targets that the
 * ability derives from it, selected with random: false so that the forecast does not hang on
 * chance.
 */
namespace KalnBattle.AI;

public sealed class HarbingerOfDestructionPlaybook()
    : ComparablePlaybook<HarbingerOfDestructionAbility>(ActiveAbilityType.HarbingerOfDestruction, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var others = Ability.GetAdditionalTargets(DSL.Target, random: false).SelectUniqueUnits(new AbilityEntities(caster: caster, target: target));
        return GenerateMultiHitAttackPredictionsOnEach(caster, casterPosition, [target, .. others], Ability.GetDamage(abilityState), Ability.GetHits());
    }
}
