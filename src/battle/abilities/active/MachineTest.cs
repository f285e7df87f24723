/*
 * Strikes an enemy anywhere on the board with a single hit, and counts as ranged at any distance.
 */
namespace KalnBattle;

/// <summary>
/// AllowNullCasterTile is among the rules, so targeting must cope with a caster that has no tile.
/// </summary>
public sealed class MachineTestAbility() : AActiveAbility(
    new(false, TargetingRange.WholeBoard, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.AllowNullCasterTile),
    AbilityAttackType.DirectTargetAttack)
{
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Ranged;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        Execute(StrikeWithAbility(DSL.Target, DmgDamage(abilityState), DSL.One, DamageProfileType.Scorv), entities);
}
