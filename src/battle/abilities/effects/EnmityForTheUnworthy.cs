/*
 * Scales the owner's attack damage with the number of units next to it, once as a flat amount and
 * once in percent. In both effects one count decides whether the effect is active and also
 * multiplies the configured variable. The same product fills the ability's text, so the text and
 * the bonus agree.
 */
namespace KalnBattle;

/// <summary>Gives extra damage for each adjacent friend of the Umbrathi faction.</summary>
public sealed class EnmityForTheUnworthy_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.EnmityForTheUnworthy)
{
    protected override AbilityTrigger ActiveWhen => DSL.AmountIsGreaterThanZero(AdjacentFriendlyUmbratUnitsAmount());
    /// <summary>
    /// The bonus is linear in the count: a variable of 2 with 3 matching neighbours adds 6.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(CurrentDamage(Variable(Var.extraDmg)), OwnerAttacks, by: DSL.Owner);

    /// <summary>
    /// Takes the variable from the given ability state, for use outside an attack, and shares the
    /// multiplication with the bonus through the private overload.
    /// </summary>
    public IAmountFormula CurrentDamage(AbilityState abilityState) => CurrentDamage(DSL.ConfigVar(Var.extraDmg, abilityState, Config));
    private IAmountFormula CurrentDamage(IAmountFormula extraDmg) => DSL.Multiply(extraDmg, AdjacentFriendlyUmbratUnitsAmount());

    public IAmountFormula AdjacentFriendlyUmbratUnitsAmount() =>
        DSL.Count(DSL.NonSteppableOrObjectUnits(DSL.UnitsFromFaction(AdjacentFriends, UnitFaction.Umbrathi)));

    /// <summary>
    /// Calculated for the given entities at the time of the call, so the number follows the
    /// neighbours as they change.
    /// </summary>
    protected override Dictionary<AbilityParam, int> GetLocalizationDataInternal(AbilityState abilityState, AbilityEntities entities) =>
        new() { [AbilityLocaParamType.extraDmgCurrent] = CurrentDamage(abilityState).Calculate(entities) };
}

/// <summary>Gives extra damage, in percent, for each adjacent unit of either side.</summary>
public sealed class EnmityForTheUnworthy_ExtraDamagePctEffect() : BonusEffect(TriggeredAbilityType.EnmityForTheUnworthy)
{
    protected override AbilityTrigger ActiveWhen => DSL.AmountIsGreaterThanZero(AdjacentUnitsAmount());
    protected override EffectBonus? AttackDamage => PercentMore(CurrentDamagePct(Variable(Var.extraDmgPct)), OwnerAttacks, by: DSL.Owner);

    public IAmountFormula CurrentDamagePct(AbilityState abilityState) => CurrentDamagePct(DSL.ConfigVar(Var.extraDmgPct, abilityState, Config));
    private IAmountFormula CurrentDamagePct(IAmountFormula extraDmgPct) => DSL.Multiply(extraDmgPct, AdjacentUnitsAmount());
    /// <summary>
    /// Unlike the flat bonus, this tests neither side nor faction, so an adjacent enemy raises the
    /// percentage and an Umbrathi friend can count for both effects.
    /// </summary>
    public IAmountFormula AdjacentUnitsAmount() => DSL.Count(DSL.NonSteppableOrObjectUnits(DSL.AdjacentUnits(DSL.Owner, unique: true)));

    protected override Dictionary<AbilityParam, int> GetLocalizationDataInternal(AbilityState abilityState, AbilityEntities entities) =>
        new() { [AbilityLocaParamType.extraDmgPctCurrent] = CurrentDamagePct(abilityState).Calculate(entities) };
}
