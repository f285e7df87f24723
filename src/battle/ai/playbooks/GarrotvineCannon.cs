
/*
 * Predicts one multi-hit attack on the target and another on its neighbours, each with its own
 * damage and hits but the same damage profile.
 */
namespace KalnBattle.AI;

public sealed class GarrotvineCannonPlaybook() : ComparablePlaybook<GarrotvineCannonAbility>(ActiveAbilityType.GarrotvineCannon, UseWhen.Positive)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // Each neighbour is selected once, however many adjacent tiles it covers, so it gets one
        // set of hits.
        var adjacent = Ability.GetAdjacentDamageTargets().SelectUniqueUnits(new AbilityEntities(caster: caster, target: target));
        return
        [
            .. GenerateMultiHitAttackPredictions(
                caster, casterPosition, target, Ability.GetDamageAmountMain(abilityState), Ability.GetHitsMain(), Ability.GetDamageProfile()),
            .. GenerateMultiHitAttackPredictionsOnEach(
                caster, casterPosition, adjacent, Ability.GetDamageAmountAdjacent(abilityState), Ability.GetHitsAdjacent(), Ability.GetDamageProfile()),
        ];
    }
}
