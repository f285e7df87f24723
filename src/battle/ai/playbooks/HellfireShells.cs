
/*
 * Predicts a multi-hit attack at the minimum damage for the ability's level, with extra hits on a
 * big target: 3 regular hits and a constant of 2 would make 5.
 */
namespace KalnBattle.AI;

public sealed class HellfireShellsPlaybook() : ComparablePlaybook<HellfireShellsAbility>(ActiveAbilityType.HellfireShells, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        int extraHits = target.HasTrait(UnitTrait.BigTarget) ? Ability.Config.GetNumberConstant(AbilityConstantType.extraHit) : 0;
        return GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, DSL.Direct(Ability.Config.GetVariableForLevel(AbilityVariableType.minDmg, abilityState)),
            Ability.GetHits() + extraHits);
    }
}
