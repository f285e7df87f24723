/*
 * Joins a normal attack, the settling of deaths on the target's tiles and a computer-controlled
 * move with an amount of one. The move comes last, so it follows the attack's outcome, and
 * _pushDefinition tells it what to favour.
 */
namespace KalnBattle;

/// <summary>Attacks, and then moves the caster close to ranged enemies.</summary>
public sealed class DevoutPushAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    private readonly UtilityDefinition _pushDefinition = new(UtilityType.DevoutPush_AdjacentRangedEnemies);

    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Normal;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.UseNormalAttack(DSL.Caster, DSL.Target, AbilityType)
        + DSL.Kill(DSL.Owner, DSL.DeadUnits(DSL.TargetTiles))
        + DSL.PerformAIMovement(DSL.Caster, DSL.One, _pushDefinition),
        entities);
}
