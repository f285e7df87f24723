
/*
 * Predicts a fixed number of hits on the target, and needs both conditions in the flags: a
 * positive result and a normal attack that would not kill.
 */
namespace KalnBattle.AI;

public sealed class MultiThreatEliminatorPlaybook()
    : ComparablePlaybook<MultiThreatEliminatorAbility>(ActiveAbilityType.MultiThreatEliminator, UseWhen.Positive | UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetDefaultDamage(abilityState), MultiThreatEliminatorAbility.NUM_HITS);
}
