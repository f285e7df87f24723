/*
 * Strikes the target with exactly one hit and then pushes it away from the caster, both within one
 * atomic group, so the push follows the damage.
 */
namespace KalnBattle;

/// <summary>Throws the target back.</summary>
public sealed class MortisRoundAbility() : AActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => ExecuteAtomic(
        Strike(DSL.Target, MinMaxDamage(abilityState), DSL.One) + DSL.PushUnit(DSL.Caster, DSL.Target), entities, GroupType.MortisRound_AttackAndPush);
}
