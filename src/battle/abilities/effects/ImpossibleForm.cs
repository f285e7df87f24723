namespace KalnBattle;

/// <summary>The owner takes less damage from every ninth attack outside its own turn.</summary>
public sealed class ImpossibleFormEffect() : BonusEffect(TriggeredAbilityType.ImpossibleForm)
{
    protected override AbilityTrigger ActiveWhen
    {
        get
        {
            var nextAttack = DSL.Sum(DSL.TimesReceivedAttackedThisTurn(DSL.Owner), DSL.One);
            return !DSL.IsOwnersTurn() & DSL.AmountIsGreater(nextAttack, DSL.One) & DSL.Modulo(nextAttack, DSL.Direct(9), DSL.Zero);
        }
    }

    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked);
}
