/*
 * Builds the added hits from ability variables, with a damage range that depends on the target.
 */
namespace KalnBattle;

/// <summary>Adds hits to the owner's attacks. The added hits deal extra damage to machines and marked targets.</summary>
public sealed class CyclicPulseBlaster_AdditionalHitsEffect() : BonusEffect(TriggeredAbilityType.CyclicPulseBlaster)
{
    protected override EffectAdditionalHits? AddedHits
    {
        get
        {
            // One of the two conditions is enough, and meeting both does not add the extra damage
            // twice.
            var isVulnerable = DSL.HasEffect(DSL.Target, EffectType.Lumivex, onlyActive: true) | TargetHas(UnitTrait.Mechanical);
            IAmountFormula min = Variable(Var.minDmg), max = Variable(Var.maxDmg), extra = Variable(Var.extraDmg);
            // Both ends move together: 3 to 5 with 2 extra becomes 5 to 7. Predictions use the
            // lower end, here 5, so they do not depend on the roll.
            IAmountFormula higherMin = DSL.Sum(min, extra), higherMax = DSL.Sum(max, extra);
            return EffectAdditionalHits.Create(
                OwnerAttacks, DSL.If(isVulnerable, DSL.RandomAmount(higherMin, higherMax), DSL.RandomAmount(min, max)),
                Config.GetDamageProfile() ?? DamageProfileType.None, Constant(Const.nrOfHits),
                predictionDamageFormula: DSL.If(isVulnerable, higherMin, min));
        }
    }
}
