/*
 * Reduces a test ability to its CreateAttack method, whose result becomes the ability's behaviour,
 * and supplies helpers that strike with physical damage.
 */
namespace KalnBattle;

/// <param name="rangeType">The range type; null for the configured one.</param>
public abstract class TestAttack(TargetingOptions targetingOptions, AttackRangeType? rangeType = null)
    : ADeprecatedActiveAbility(targetingOptions, AbilityAttackType.DirectTargetAttack)
{
    protected IAmountFormula Ten => DSL.Direct(10);

    public override AttackRangeType GetAttackRangeType() => rangeType ?? base.GetAttackRangeType();
    protected abstract AbilityBehaviour CreateAttack();
    /// <summary>
    /// The ability state is not handed to CreateAttack, so attacks cannot depend on it.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => CreateAttack();

    /// <summary>
    /// Four arguments select the inherited overload, so this does not call itself. Null hits are
    /// handed on as null.
    /// </summary>
    protected AbilityBehaviour Strike(ITargetsSelector targets, IAmountFormula damage, IAmountFormula? hits = null) =>
        Strike(targets, damage, hits, DamageProfileType.Physical);

    protected AbilityBehaviour StrikeWithAbility(ITargetsSelector targets, IAmountFormula damage, IAmountFormula hits) =>
        StrikeWithAbility(targets, damage, hits, DamageProfileType.Physical);
}
