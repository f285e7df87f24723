
/*
 * Predicts the hits on one target from the ability's own damage range, hit count and profile,
 * asking for the range with random: false so that the forecast involves no roll.
 */
namespace KalnBattle.AI;

public sealed class IncendiaryShellsPlaybook()
    : ComparablePlaybook<IncendiaryShellsAbility>(ActiveAbilityType.IncendiaryShells, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetDamageRange(abilityState, random: false), Ability.GetNumberOfHits(), Ability.GetDamageProfile());
}
