/*
 * Runs two normal attacks on the same adjacent enemy inside one atomic group.
 */
namespace KalnBattle;

/// <summary>Attacks twice with the regular attack.</summary>
public sealed class StormOfFlensingBladesAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.CasterHasNotMoved | TargetingRule.TargetIsEnemy),
    AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Only the second attack may end the turn; if the first did so, the turn would be over before
    /// the second.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.AtomicGroup(GroupType.StormOfFlensingBlades_Attacks, UseNormalAttack(skipEndTurn: true) + UseNormalAttack(skipEndTurn: false)), entities);

    private AbilityBehaviour UseNormalAttack(bool skipEndTurn) =>
        DSL.UseNormalAttack(DSL.Caster, DSL.Target, AbilityType, options: new() { SkipEndTurnFlag = skipEndTurn, SkipAtomicCheck = true });
}
