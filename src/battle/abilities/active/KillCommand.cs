/*
 * Boosts the attack of the summons, makes them act as a group, and kills them, in this order. The
 * chosen target only decides whether the ability may be used; the behaviour takes all the summons
 * that FriendlySummonsOnBoard finds.
 */
namespace KalnBattle;

/// <summary>Lets summoned friends act once more with more strength, and then kills them.</summary>
public sealed class KillCommandAbility() : ADeprecatedActiveAbility(
    new(
        true, TargetingRange.FromConfig, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsFriendly | TargetingRule.TargetIsSummon),
    AbilityAttackType.Others)
{
    /// <summary>The summoned friends in range, except those that an enemy's shield protects from commands.</summary>
    public TargetsSelector FriendlySummonsOnBoard()
    {
        // The range is measured from the caster's tile, and the caster itself is left out.
        var friends = DSL.Friends(DSL.Caster, DSL.SurroundingUnits(DSL.CasterTile, Constant(Const.range), unique: true, includeCenter: false));
        return DSL.UnitsWithTrait(friends - DSL.UnitsWithShield(friends, friendly: false), UnitTrait.Summon);
    }

    /// <summary>
    /// A null target breaks no rule here, because the comparison with true fails for null.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target?.HasEnemyShield() == true ? TargetingRule.TargetMatchesDynamicRule : TargetingRule.None;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // Cached because the summons may move out of range while they act, and the same units must
        // then be killed.
        var summons = DSL.Cache(FriendlySummonsOnBoard());
        return DSL.AddStaticStatModifierEffect(summons, EffectType.KillCommand_ExtraDmg, StatType.Attack, DmgDamage(abilityState))
            & DSL.PerformAIAction(summons, actAsAGroup: true, forced: true)
            & DSL.Kill(DSL.Caster, summons, KillUnitBehaviourOptions.ForDirectKill());
    }
}
