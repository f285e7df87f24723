namespace KalnBattle;

/// <summary>Pulls an enemy from two tiles away, and hits it even if it can't be pulled.</summary>
public sealed class GetOverHereAbility() : ADeprecatedActiveAbility(
    new(false, TargetingRange.CustomRange(2), RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.TargetIsAtRange),
    AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.PullUnit(DSL.Caster, DSL.Target) + Hit(DSL.Target, DmgDamage(abilityState));
}
