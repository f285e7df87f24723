namespace KalnBattle;

/// <summary>The owner and its friends around take less damage.</summary>
public sealed class UnbreakableDuty_DamageReductionEffect() : BonusEffect(ActiveAbilityType.UnbreakableDuty)
{
    protected override TargetsSelector Targets => DSL.Owner + DSL.SurroundingFriends(DSL.Owner, Constant(Const.range), unique: true);
    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgReductionPct), when: OwnerIsAttacked);
}
