namespace KalnBattle;

/// <summary>The first hits of an attack deal full damage, and each further hit deals less than the one before.</summary>
public sealed class RevoltinglyResilientEffect() : BonusEffect(TriggeredAbilityType.RevoltinglyResilient)
{
    protected override EffectBonus? DefenceDamage
    {
        get
        {
            var hit = DSL.Sum(DSL.CurrentHitIndex(), DSL.One);
            var left = DSL.MultiplyPercentageRecursively(
                DSL.OneHundred, DSL.Subtract(DSL.OneHundred, Constant(Const.dmgPctReduction)), DSL.Subtract(hit, Constant(Const.nrOfHits)));
            return PercentLess(
                DSL.If(DSL.AmountIsGreater(hit, Constant(Const.nrOfHits)), DSL.Subtract(DSL.OneHundred, left), DSL.Zero), OwnerIsAttacked, by: DSL.Owner);
        }
    }
}
