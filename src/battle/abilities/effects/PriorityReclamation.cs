namespace KalnBattle;

/// <summary>The owner takes less damage while a unit with the configured id is on the board, on either side.</summary>
public sealed class PriorityReclamationEffect() : BonusEffect(TriggeredAbilityType.PriorityReclamation)
{
    protected override AbilityTrigger ActiveWhen =>
        DSL.AmountIsGreaterThanZero(DSL.UnitsWithId(DSL.AllAliveUnits(), Config.GetStringConstant(Const.unitId)));

    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked, by: DSL.Effect);
}
