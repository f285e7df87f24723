/*
 * Heals an adjacent friend by one of two amounts, chosen by whether its active ability is used up,
 * and gives a used ability back.
 */
namespace KalnBattle;

/// <summary>Heals a friend, and resets its active ability if that is used up.</summary>
public sealed class RejuvenationAbility() : ADeprecatedActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsFriendly | TargetingRule.TargetMatchesDynamicRule),
    AbilityAttackType.Others)
{
    /// <summary>
    /// One benefit is enough: a unit in full health is still valid if its ability can be reset. No
    /// target is refused.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target != null && (AttackQuery.EntityCanBeHealed(target, HealScope.Unit, removeEffects: true) || AttackQuery.EntityCanHaveActiveAbilityReset(target))
            ? TargetingRule.None
            : TargetingRule.TargetMatchesDynamicRule;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // This holds either the target or nobody, so only one of the two heals finds a unit. The
        // reset stands last because it ends the state this selection is based on.
        var exhausted = DSL.UnitsWithUsedAbility(DSL.Target);
        return DSL.Heal(DSL.Caster, DSL.Target - exhausted, Variable(Var.hpToHeal_2, abilityState))
            & DSL.Heal(DSL.Caster, exhausted, Variable(Var.hpToHeal_1, abilityState)) & DSL.ResetActiveAbility(exhausted);
    }
}
