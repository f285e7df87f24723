using KalnCore;

namespace KalnBattle.AI;

/// <summary>Considers the ability only half of the time when the normal attack has a target.</summary>
public sealed class ScarabSummonPlaybook() : Playbook<ScarabSummonAbility>(ActiveAbilityType.ScarabSummon)
{
    protected override Fix64 GetUseProbability(IEntity unit) =>
        EnemyCouldBeDamagedWithNormalAttack(unit) ? Fix64.Half : Fix64.One;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => (Fix64)3 / 2, minUtility: 1);
}
