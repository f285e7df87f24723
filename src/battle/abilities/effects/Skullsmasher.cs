/*
 * Counts how many full steps of hpPct percent the owner's missing health makes, and adds extraDmg
 * for each; the same formula feeds the text shown to the player.
 */
namespace KalnBattle;

/// <summary>Gives extra damage that grows with the health that the owner has lost.</summary>
public sealed class Skullsmasher_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.Skullsmasher)
{
    protected override AbilityTrigger ActiveWhen => DSL.AmountIsGreaterThanZero(Steps);
    protected override EffectBonus? AttackDamage => Plus(GetExtraDamage(Variable(Var.extraDmg)), OwnerAttacks);

    /// <summary>
    /// With 28 of 80 health missing, that is 35 percent, and hpPct at 10, Floor gives 3 steps;
    /// extraDmg 4 then adds 12. hpPct must not be 0.
    /// </summary>
    private IAmountFormula Steps => DSL.Divide(
        DSL.Percent(DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.Missing), DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.Maximum)),
        Constant(Const.hpPct), RoundingRule.Floor);

    private IAmountFormula GetExtraDamage(IAmountFormula extraDmg) => DSL.Max(DSL.Zero, DSL.Multiply(Steps, extraDmg));

    protected override Dictionary<AbilityParam, int> GetLocalizationDataInternal(AbilityState abilityState, AbilityEntities entities) =>
        new() { [AbilityLocaParamType.extraDmgCurrent] = GetExtraDamage(DSL.ConfigVar(Var.extraDmg, abilityState, Config)).Calculate(entities) };
}
