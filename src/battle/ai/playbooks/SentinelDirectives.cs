
/*
 * Rates each target by the utility of the damage that it would take, on top of a fixed base.
 */
namespace KalnBattle.AI;

public sealed class SentinelDirectivesPlaybook() : Playbook<SentinelDirectivesAbility>(ActiveAbilityType.SentinelDirectives)
{
    /// <summary>
    /// The added 1 equals minUtility, so a target with no damage utility still qualifies.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => 1 + CalculateUtilityFromDamageEvent(
            context, Ability.Config.GetVariableForLevel(AbilityVariableType.minDmg, abilityState),
            Ability.GetDamageProfileOrDefault(DamageProfileType.None), Ability.GetHits()),
        minUtility: 1, fromWholePosition: true);
}
