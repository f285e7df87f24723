namespace KalnBattle;

/// <summary>Pushes the target, and takes a limited share of its health past its armour.</summary>
public sealed class HolyBoltAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var most = DSL.PercentageOf(DSL.StatAmount(DSL.Target, StatType.Health), Constant(Const.hpPct));
        return DSL.PushUnit(DSL.Caster, DSL.Target)
            & Hit(DSL.Target, Variable(Var.maxDmg, abilityState), new() { BypassArmor = true, CappedAmountFormula = most });
    }
}
