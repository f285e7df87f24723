namespace KalnBattle;

/// <summary>The owner takes less damage while it has a friendly daemon.</summary>
public sealed class ScreamerInvocation_DamageReductionEffect() : BonusEffect(TriggeredAbilityType.ScreamerInvocation)
{
    protected override AbilityTrigger ActiveWhen =>
        DSL.AmountIsGreaterThanZero(DSL.UnitsWithTrait(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()) - DSL.Owner, UnitTrait.Daemon));

    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked, by: DSL.Owner);
}
