/*
 * Runs one chain of behaviours: an optional triggered ability of the caster, a hidden attack
 * override on its neighbours, their forced AI action, and the removal of the override. Heroes are
 * excluded twice, when a target is validated and when the acting units are selected, so the two
 * checks must change together.
 */
namespace KalnBattle;

/// <summary>Lets all friends next to the caster except heroes act at once, with the ability's damage in place of their own.</summary>
public sealed class AdaptiveStrategyAbility() : AActiveAbility(
    new(true, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsFriendly | TargetingRule.TargetMatchesDynamicRule), AbilityAttackType.Others)
{
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target.HasTrait(UnitTrait.Hero) ? TargetingRule.TargetMatchesDynamicRule : TargetingRule.None;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var adjacent = NonHeroFriends(DSL.AdjacentUnits(DSL.Caster, unique: true));
        // The override has to be in place before the AI action and is taken off after it. The
        // removal selects from the whole board, because a unit may have moved away from the caster
        // while acting.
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
