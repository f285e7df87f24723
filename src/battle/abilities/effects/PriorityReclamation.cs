namespace KalnBattle;

/// <summary>While a unit of one kind is left, of either side.</summary>
public sealed class PriorityReclamationEffect() : BonusEffect(TriggeredAbilityType.PriorityReclamation)
{
    protected override AbilityTrigger ActiveWhen =>
        DSL.AmountIsGreaterThanZero(DSL.UnitsWithId(DSL.AllAliveUnits(), Config.GetStringConstant(Const.unitId)));

    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked, by: DSL.Effect);
}
