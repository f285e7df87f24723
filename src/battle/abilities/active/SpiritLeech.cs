/*
 * Builds one strike on the target and a heal whose size follows from it. ExecuteBehaviour strikes,
 * stores the heal amount, pins the target and only then heals. GetHealAmountForExecution reads the
 * damage really dealt, while GetHealAmountForPrediction has to estimate it, as no strike has been
 * made yet. Both end in GetHealAmountFromDamageAmount, so they share one rule for percentage and
 * rounding.
 */
namespace KalnBattle;

/// <summary>Hits the target, with extra damage if it is pinned, and pins it. A share of the damage heals the caster and nearby friends of its kind.</summary>
public sealed class SpiritLeechAbility() : AActiveAbility(TargetingOptions.DefaultAbilityDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;

    public IAmountFormula GetAttackDamage(AbilityState abilityState, bool isPrediction)
    {
        var damage = MinMaxDamage(abilityState, isPrediction);
        // A target that is pinned already takes the sum: with damage 10 and extra 4 that is 14,
        // otherwise 10.
        return DSL.ConditionalAmount(GetSuppressCondition(), DSL.Sum(damage, Variable(Var.extraDmg, abilityState)), damage);
    }

    public DamageProfileType GetAttackDamageProfile() => GetDamageProfileOrDefault(DamageProfileType.Psychic);
    public int GetAttackHits() => GetHits();

    /// <summary>
    /// The caster is added apart from the faction filter, so it is healed whatever its own faction.
    /// </summary>
    public TargetsSelector GetHealTargets() =>
        DSL.Caster + DSL.UnitsFromFaction(DSL.AdjacentFriends(DSL.Caster, DSL.CasterTile, unique: true), UnitFaction.Vharrids);

    public IAmountFormula GetHealAmountForExecution(AbilityState abilityState) =>
        GetHealAmountFromDamageAmount(DSL.LastAttackDamageMade(DSL.Caster), abilityState);

    public IAmountFormula GetHealAmountForPrediction(ITargetsSelector target, AbilityState abilityState) => GetHealAmountFromDamageAmount(
        DSL.DamagePredictionFormula(
            DSL.Caster, target, DSL.Direct(AbilityType), GetAttackDamage(abilityState, isPrediction: true), DSL.Direct(GetAttackHits()),
            GetAttackDamageProfile(), prioritizeKills: false),
        abilityState);

    private AbilityTrigger GetSuppressCondition() => DSL.Cache(DSL.HasEffect(DSL.Target, EffectType.Pinned));

    /// <summary>
    /// Rounds up: 25 percent of 14 is 3.5 and heals 4.
    /// </summary>
    private IAmountFormula GetHealAmountFromDamageAmount(IAmountFormula finalDamage, AbilityState abilityState) =>
        DSL.PercentageOf(finalDamage, Variable(Var.hpToHealPct, abilityState), RoundingRule.Ceil);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var damage = DSL.DrawnOnce(GetAttackDamage(abilityState, isPrediction: false), entities);
        var healAmount = DSL.Cache(GetHealAmountForExecution(abilityState));
        // SetCache must stand after the strike, since the amount comes from the last attack damage
        // that the caster made.
        Execute(
            StrikeWithAbility(DSL.Target, damage, profile: GetAttackDamageProfile())
            + DSL.SetCache(healAmount)
            + AddEffect(EffectType.Pinned, DSL.Target)
            + DSL.Heal(DSL.Caster, GetHealTargets(), healAmount),
            entities);
    }
}
