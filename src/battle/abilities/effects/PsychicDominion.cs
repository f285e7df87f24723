/*
 * Puts both bonuses into one defence-damage percentage, whose amount depends on which side of the
 * attack the owner is on.
 */
namespace KalnBattle;

/// <summary>The owner takes less psychic damage, and deals more damage to thessiks.</summary>
public sealed class PsychicDominionEffect() : BonusEffect(TriggeredAbilityType.PsychicDominion)
{
    protected override EffectBonus? DefenceDamage
    {
        get
        {
            var isStruckByMind = OwnerIsAttacked & DSL.DamageProfileIs(DamageProfileType.Psychic);
            var strikesThessik = OwnerAttacks & TargetHas(UnitTrait.Thessik);
            // A negative reduction raises damage: a dmgPct of 20 enters as -20. The psychic case
            // is tested first.
            return PercentLess(
                DSL.If(
                    isStruckByMind, Variable(Var.dmgReductionPct),
                    DSL.If(strikesThessik, DSL.Negative(Variable(Var.dmgPct)), DSL.Zero)),
                isStruckByMind | strikesThessik);
        }
    }
}
