/*
 * Splits the target into one of two cases, ability used up or not, and gives each its own amount
 * of health. Only a spent target also gets the level override and the reset.
 */
namespace KalnBattle;

/// <summary>Repairs or heals a friend, and resets its active ability if that is used up.</summary>
public sealed class InspiredToGreatnessAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsFriendly),
    AbilityAttackType.Others)
{
    /// <summary>
    /// The target passes if any one of healing, repair or reset would do something for it. The
    /// caster itself, bosses and a missing target do not pass.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target != null && !target.Equals(caster) && !target.HasTrait(UnitTrait.Boss) &&
        (AttackQuery.EntityCanBeHealed(target, HealScope.Unit, removeEffects: true)
            || AttackQuery.EntityCanBeRepaired(target, HealScope.Unit, hasStatsMissing: true, removeEffects: true)
            || AttackQuery.EntityCanHaveActiveAbilityReset(target))
            ? TargetingRule.None
            : TargetingRule.ValidRequest;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var spent = DSL.UnitsWithUsedAbility(DSL.Target);
        // The lower level wins: an ability at level 2 on a friend whose own ability has level 3
        // gives 2, and on a friend with level 1 it gives 1.
        var level = DSL.Min(DSL.AbilityLevelAmount(DSL.Owner, AbilityType), DSL.PrimaryActiveAbilityLevelAmount(DSL.ActiveTarget));
        // The reset stays last because spent selects by the used-up ability, which the reset takes
        // away.
        Execute(
            RepairOrHeal(spent, Variable(Var.hpToHeal, abilityState))
            & RepairOrHeal(DSL.Target - spent, Variable(Var.hpToHeal_2, abilityState))
            & DSL.AddStatOverrideEffect(spent, EffectType.InspiredToGreatness_OverrideLevel, StatType.ActiveAbilityLevel, level)
            & DSL.ResetActiveAbility(spent),
            entities);
    }

    private AbilityBehaviour RepairOrHeal(ITargetsSelector units, IAmountFormula amount) =>
        DSL.If(DSL.IsRepairable(units), DSL.Repair(DSL.Caster, units, amount, AbilityType), DSL.Heal(DSL.Caster, units, amount));
}
