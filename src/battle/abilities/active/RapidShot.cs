/*
 * Chains shots by letting the ability use itself again after a kill. The count of shots travels in
 * TempData.Counter, and CreateBehaviour stops adding a follow-up once it reaches the configured
 * maximum.
 */
namespace KalnBattle;

/// <summary>Each shot that kills is followed by another, at any target in range.</summary>
public sealed class RapidShotAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public TargetsSelector PossibleTargets(ITargetsSelector caster) => DSL.UnitsFromTargetingOptions(caster, TargetingOptions);
    public IAmountFormula DamageAmount(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // The counter holds the shots before this one. With a maximum of 3, counters 0 and 1 may
        // lead to another shot, and counter 2 makes the third and last.
        var shots = abilityState.TempData.Counter + 1;
        var shot = DSL.AttackWithAttackDamage(DSL.Caster, DSL.Target, MinMaxDamage(abilityState), AbilityType);
        if (shots >= Config.GetNumberConstant(Const.maxTargets)) return shot;
        // The next use must carry the new count, or the chain would lose its limit.
        var next = DSL.UseActiveAbility(
            DSL.Caster, DSL.PickRandomly(PossibleTargets(DSL.Caster), 1), ActiveAbilityType.RapidShot, AbilityType,
            options: new() { SkipEndTurnFlag = true, TempData = new() { Counter = shots } });
        return shot & DSL.Kill(DSL.Caster, DSL.DeadUnits(DSL.Target)) & DSL.If(DSL.IsDead(DSL.Target), next);
    }
}
