/*
 * Adds a flat extraDmg to what the owner deals once the target lacks a single point of health,
 * however deep the wound is.
 */
namespace KalnBattle;

public sealed class SmellFearDamagedExtraDmgEffect() : BonusEffect(TriggeredAbilityType.SmellFear)
{
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), SmellsFear(DSL));

    /// <summary>Whether the owner attacks a wounded target.</summary>
    internal static AbilityTrigger SmellsFear(DSLFactory dsl) =>
        dsl.OwnerIsCaster & dsl.AmountIsEqualOrGreater(dsl.StatAmount(dsl.Target, StatType.Health, StatPart.Missing), dsl.One);
}
