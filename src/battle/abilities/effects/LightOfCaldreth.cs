namespace KalnBattle;

/// <summary>A blinded unit deals less damage, and even less to wounded targets.</summary>
public sealed class LightOfCaldreth_DamageReductionEffect() : BonusEffect(ActiveAbilityType.LightOfCaldreth, UnitEffectType.Negative)
{
    protected override EffectBonus? AttackDamage => PercentLess(
        DSL.If(
            DSL.AmountIsGreater(DSL.StatAmount(DSL.Target, StatType.Health, StatPart.CurrentPct), Constant(Const.healthPct)),
            Variable(Var.dmgReductionPct), DSL.Double(Variable(Var.dmgReductionPct))),
        OwnerAttacks, by: DSL.Owner);
}
