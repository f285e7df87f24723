/*
 * Attacks an enemy machine anywhere on the board, with the number of hits and the chance read from
 * the ability's variables.
 */
namespace KalnBattle;

/// <summary>Hits a machine, and may destroy it.</summary>
public sealed class TestDamageMachineAbility() : ADeprecatedActiveAbility(
    new(false, TargetingRange.WholeBoard, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.TargetIsMachine),
    AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// The number of earlier uses does not matter.
    /// </summary>
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => true;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AttackMachine(DSL.Caster, DSL.Target, Variable(Var.nrOfHits, abilityState), Variable(Var.chance, abilityState), AbilityType);
}
