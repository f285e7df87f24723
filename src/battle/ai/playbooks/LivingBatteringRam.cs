
/*
 * Rates each target by the predicted main attack alone, using the average damage, the hit count
 * and a Physical profile when the ability has none.
 */
namespace KalnBattle.AI;

public sealed class LivingBatteringRamPlaybook() : Playbook<LivingBatteringRamAbility>(ActiveAbilityType.LivingBatteringRam)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // Calculated once with a default context, so the damage does not vary between the targets
        // scored below.
        int damage = Ability.GetMainAttackDamage(abilityState, isPrediction: true).CalculateAverage(default);
        return ScoreTargets(
            caster, casterPosition,
            context => CalculateUtilityFromDamageEvent(
                context, damage, Ability.GetDamageProfileOrDefault(DamageProfileType.Physical), Ability.GetMainAttackHits()),
            minUtility: 0, fromWholePosition: true);
    }
}
