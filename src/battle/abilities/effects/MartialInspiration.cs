/*
 * Raises the damage of two abilities by a percentage that is multiplied by the owner's number of
 * turns with attacks.
 */
namespace KalnBattle;

/// <summary>Gives extra damage for each turn in which the owner has attacked.</summary>
public sealed class MartialInspiration_ExtraDamageEffect() : BonusEffect(ActiveAbilityType.MartialInspiration)
{
    protected override EffectBonus? AttackDamage => PercentMore(
        GetBuffPct(DSL, Variable(Var.extraDmgPct)),
        OwnerAttacks & (DSL.CurrentAbilityIs(ActiveAbilityType.MartialInspiration) | DSL.CurrentAbilityIs(TriggeredAbilityType.LegacyOfCombat)),
        by: DSL.Owner) with { AbilityOrEffect = EffectType };

    /// <summary>
    /// Gives the same figure to callers that have a configuration and a state but no effect
    /// instance.
    /// </summary>
    public static IAmountFormula GetBuffPct(DSLFactory dsl, AbilityConfiguration config, AbilityState abilityState) =>
        GetBuffPct(dsl, dsl.ConfigVar(Var.extraDmgPct, abilityState, config));

    /// <summary>
    /// With 10 percent and three such turns the result is 30; with no such turn it is 0.
    /// </summary>
    private static IAmountFormula GetBuffPct(DSLFactory dsl, IAmountFormula extraDmgPct) => dsl.Multiply(extraDmgPct, dsl.TotalTurnsWithAttacksMade(dsl.Owner));
}
