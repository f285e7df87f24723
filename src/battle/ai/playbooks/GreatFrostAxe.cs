
/*
 * Predicts a multi-hit attack on the target from the minimum damage for the caster's ability
 * level, with the ability's own hit count and profile, so the forecast is a low one.
 */
namespace KalnBattle.AI;

public sealed class GreatFrostAxePlaybook() : ComparablePlaybook<GreatFrostAxeAbility>(ActiveAbilityType.GreatFrostAxe, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, DSL.Direct(Ability.Config.GetVariableForLevel(AbilityVariableType.minDmg, GetAbilityState(caster))),
            Ability.GetHits(), Ability.GetDamageProfile());
}
