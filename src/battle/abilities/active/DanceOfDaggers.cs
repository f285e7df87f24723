/*
 * Chains itself: if the hit kills, the computer player makes the caster use this same ability
 * again, with its movement set to maxMov. Each kill can thus start another full run, and a target
 * that survives ends the chain.
 */
namespace KalnBattle;

/// <summary>Attacks another enemy after each kill.</summary>
public sealed class DanceOfDaggersAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula AttackAmount(AbilityState abilityState) => DmgDamage(abilityState);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        Hit(DSL.Target, AttackAmount(abilityState))
        & DSL.Kill(DSL.Caster, DSL.DeadUnits(DSL.Target))
        & DSL.If(
            DSL.IsDead(DSL.Target),
            DSL.PerformAIAbility(
                DSL.Caster, ActiveAbilityType.DanceOfDaggers, allowOnlyMove: false, overrideMovement: Config.GetNumberConstant(Const.maxMov)));
}
