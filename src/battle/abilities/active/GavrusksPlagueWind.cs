/*
 * Wraps the three damage formulas of PlagueWind in a condition and passes them to the inherited
 * ExecuteRings, which carries out the attack.
 */
namespace KalnBattle;

/// <summary>Deals double damage to summoned units.</summary>
public sealed class GavrusksPlagueWindAbility() : PlagueWind(
    GroupType.GavrusksPlagueWind_Attack, GroupType.GavrusksPlagueWind_Attack1, GroupType.GavrusksPlagueWind_Attack2, GroupType.GavrusksPlagueWind_Attack3)
{
    public override IAmountFormula GetDamage1(AbilityState abilityState) => DoubledForSummons(base.GetDamage1(abilityState));
    public override IAmountFormula GetDamage2(AbilityState abilityState) => DoubledForSummons(base.GetDamage2(abilityState));
    public override IAmountFormula GetDamage3(AbilityState abilityState) => DoubledForSummons(base.GetDamage3(abilityState));

    /// <summary>
    /// The trait is looked up when the amount is calculated, not when the formula is built. A
    /// damage of 20 becomes 40 if DSL.Target has the Summon trait and stays 20 otherwise.
    /// </summary>
    private IAmountFormula DoubledForSummons(IAmountFormula damage) =>
        DSL.ConditionalAmount(DSL.HasTrait(DSL.Target, UnitTrait.Summon), DSL.Double(damage), damage);

    /// <summary>
    /// The overrides are called here, so the rings get the doubled formulas.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        ExecuteRings(entities, GetDamage1(abilityState), GetDamage2(abilityState), GetDamage3(abilityState));
}
