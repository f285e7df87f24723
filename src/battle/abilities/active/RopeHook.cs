/*
 * Strikes an enemy at range and then pulls it to the caster.
 */
namespace KalnBattle;

public sealed class RopeHookAbility() : ADeprecatedActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.TargetIsAtRange),
    AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // The tiles are cached because the attack and the pull both start from them; a unit on
        // several tiles counts once.
        var units = DSL.Units(DSL.Cache(DSL.Tiles(DSL.Target)), unique: true);
        return DSL.AttackWithAttackDamage(DSL.Caster, units, DmgDamage(abilityState), AbilityType) + DSL.PullUnit(DSL.Caster, units);
    }
}
