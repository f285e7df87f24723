
/*
 * Places effects only and deals no damage itself. The damage reduction and the taunt are given one
 * round, while the pending attack and its target marker, both on the caster, get no duration here.
 */
namespace KalnBattle;

/// <summary>Forces all adjacent enemies to attack the caster, which strikes back later.</summary>
public sealed class OverwhelmingWrathAbility() : AActiveAbility(
    new(true, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        AddEffect(EffectType.OverwhelmingWrath_RangeDmgReduction, DSL.Caster, DSL.TurnsFromRounds(1))
        + AddBondToCaster(EffectType.Taunted_OnlySpecificTargets, DSL.AdjacentEnemies(DSL.Owner, unique: true), DSL.TurnsFromRounds(1))
        + AddBondToCaster(EffectType.OverwhelmingWrath_PendingAttack, DSL.Caster)
        + AddEffect(EffectType.OverwhelmingWrath_PendingTarget, DSL.Caster),
        entities);
}
