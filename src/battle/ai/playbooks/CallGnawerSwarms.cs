
/*
 * Gives each target the same score of 1, which just meets the minimum, so nothing here prefers one
 * target to another; the ability itself sets the number of summons.
 */
namespace KalnBattle.AI;

public sealed class CallGnawerSwarmsPlaybook(ActiveAbilityType activeAbilityType) : ABossSummonAbilityPlaybook<CallGnawerSwarmsAbility>(activeAbilityType)
{
    protected override int GetMaxSummons() => Ability.GetNumSummons();

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => 1, minUtility: 1, fromWholePosition: true);
}
