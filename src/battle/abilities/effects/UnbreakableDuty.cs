namespace KalnBattle;

/// <summary>The owner and friends in range take less damage.</summary>
public sealed class UnbreakableDuty_DamageReductionEffect() : BonusEffect(ActiveAbilityType.UnbreakableDuty)
{
    protected override TargetsSelector Targets => DSL.Owner + DSL.SurroundingFriends(DSL.Owner, Constant(Const.range), unique: true);
    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgReductionPct), when: OwnerIsAttacked);
}
