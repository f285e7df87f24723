
namespace KalnBattle.AI;

public sealed class CrushingClawsPlaybook() : ComparablePlaybook<CrushingClawsAbility>(ActiveAbilityType.CrushingClaws, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var amount = Ability.GetDamage(abilityState);
        var adjacent = GetEntitiesFromSelector(Ability.GetAdjacentDamageTargetsUnits(), caster, casterPosition, target);
        return
        [
            .. GenerateMultiHitAttackPredictions(caster, casterPosition, target, amount, Ability.GetHitsMain()),
            .. GenerateMultiHitAttackPredictionsOnEach(caster, casterPosition, adjacent, amount, Ability.GetHitsAdjacent()),
        ];
    }
}
