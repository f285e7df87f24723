/*
 * Steals a fixed amount of health, set by the ability's level, and passes it to a list of
 * receivers. The skeletons stand before the caster in that list, and this order is what gives them
 * the first claim.
 */
namespace KalnBattle;

/// <summary>Takes health from the target and gives it to the caster's skeletons. The caster gets what they can't take.</summary>
public sealed class LifeStealAbility() : ADeprecatedActiveAbility(
    TargetingOptions.CustomKalnNormalAttackOptions(TargetingRule.TargetMatchesDynamicRule), AbilityAttackType.Others)
{
    public int HpToSteal(AbilityState abilityState) => Config.GetVariableForLevel(Var.hpToSteal, abilityState);

    /// <summary>
    /// Skeletons are recognised by the unit ids in the configuration; without such ids the selector
    /// is empty and only the caster is left to receive health.
    /// </summary>
    public TargetsSelector FriendlySkeletons() =>
        DSL.UnitsWithIds(DSL.Cache(DSL.Friends(DSL.Caster, DSL.AllAliveUnits())), Config.GetStringArrayConstant(Const.unitId) ?? []);

    /// <summary>
    /// A missing target breaks no rule.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target == null || AttackQuery.EntityCanBeStolenFrom(target) ? TargetingRule.None : TargetingRule.TargetMatchesDynamicRule;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => DSL.StealHealth(
        DSL.Caster, [FriendlySkeletons(), DSL.Caster], DSL.Target, StatAddMode.FillUp, DSL.Direct(HpToSteal(abilityState)), ActiveAbilityType.LifeSteal);
}
