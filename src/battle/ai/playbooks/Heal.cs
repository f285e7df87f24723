/*
 * Lets the base playbook judge a heal by its predicted effect on the target. The added condition
 * only narrows the base check: a boss can still heal others, and a caster that is no boss can heal
 * itself.
 */
using KalnCore;

namespace KalnBattle.AI;

public sealed class HealPlaybook() : ComparablePlaybook<HealAbility>(ActiveAbilityType.Heal, UseWhen.Positive)
{
    /// <summary>A boss does not heal itself.</summary>
    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) =>
        base.ShouldExecute(caster, casterPosition, target, attackHealUtility) && !(caster.IsBoss() && target.Equals(caster));

    protected override List<ProbableHealEvent> MakeHealPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        GenerateHealPredictions(caster, casterTile, target, DSL.Target, HealAbility.HealAmount(DSL));
}
