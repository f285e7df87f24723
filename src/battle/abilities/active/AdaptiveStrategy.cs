namespace KalnBattle;

/// <summary>All friends next to the caster but heroes act at once, as strong as the ability says.</summary>
public sealed class AdaptiveStrategyAbility() : AActiveAbility(
    new(true, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsFriendly | TargetingRule.TargetMatchesDynamicRule), AbilityAttackType.Others)
{
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target.HasTrait(UnitTrait.Hero) ? TargetingRule.TargetMatchesDynamicRule : TargetingRule.None;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var adjacent = NonHeroFriends(DSL.AdjacentUnits(DSL.Caster, unique: true));
        Execute(
            DSL.If(
                DSL.UnitHasTriggeredAbility(DSL.Caster, TriggeredAbilityType.RelentlessMarch),
                DSL.TriggerAbility(DSL.Caster, TriggeredAbilityType.RelentlessMarch))
            + DSL.AddStatOverrideEffect(adjacent, EffectType.AdaptiveStrategy_DmgOverride, StatType.Attack, MinMaxDamage(abilityState), isHidden: true)
            + DSL.PerformAIAction(adjacent, actAsAGroup: false, forced: true)
            + DSL.RemoveEffect(NonHeroFriends(DSL.AllAliveUnits()), EffectType.AdaptiveStrategy_DmgOverride),
            entities);
    }

    private TargetsSelector NonHeroFriends(TargetsSelector units) => DSL.Friends(DSL.Owner, units) - DSL.HeroUnits(units);
}
