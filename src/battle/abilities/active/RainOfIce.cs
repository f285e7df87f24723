/*
 * Splits the units around the target into those to heal and those to damage, then joins four
 * behaviours: a hit on the target, a hit on the neighbours, a heal and the ice. The small selector
 * methods build on one another, from tiles to units to the two groups. Heal and neighbour damage
 * draw on the same adjacent amount, and the target alone gets the main one.
 */
namespace KalnBattle;

/// <summary>Freezes the target's tiles and all around them, and hits the units there. Friends of blue affinity are healed instead.</summary>
public sealed class RainOfIceAbility() : ADeprecatedActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.Others)
{
    /// <summary>
    /// The centre is left out so that the target, which has its own hit, is not counted among its
    /// neighbours.
    /// </summary>
    public TargetsSelector TilesInRange() => DSL.SurroundingTiles(DSL.TargetTiles, includeCenter: false);
    public TargetsSelector IceTiles() => TilesInRange() + DSL.TargetTiles;
    public TargetsSelector UnitsInRange() => DSL.Cache(DSL.Units(TilesInRange(), unique: false));
    public TargetsSelector BlueUnitsAroundTarget(ITargetsSelector unitsAroundTarget) => DSL.UnitsWithAffinity(unitsAroundTarget, UnitAffinity.Blue);
    public TargetsSelector UnitsToHeal(ITargetsSelector unitsAroundTarget) => DSL.Friends(DSL.Caster, BlueUnitsAroundTarget(unitsAroundTarget));
    /// <summary>
    /// Whoever is not healed is damaged, so friends of another affinity are hit too. Of three units
    /// around the target with one blue friend among them, one is healed and two are hurt.
    /// </summary>
    public TargetsSelector UnitsToDamage(ITargetsSelector unitsAroundTarget) => DSL.Null() + unitsAroundTarget - UnitsToHeal(unitsAroundTarget);

    public IAmountFormula Damage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);
    public IAmountFormula AdjacentDamage(AbilityState abilityState) => MinMaxAdjacentDamageAverage(abilityState);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AttackWithAbilityDamage(DSL.Caster, DSL.Target, MinMaxDamage(abilityState), AbilityType, DamageType.Magical)
        & DSL.AttackWithAbilityDamage(DSL.Caster, UnitsToDamage(UnitsInRange()), MinMaxAdjacentDamage(abilityState), AbilityType, DamageType.Magical)
        & DSL.Heal(DSL.Caster, UnitsToHeal(UnitsInRange()), MinMaxAdjacentDamage(abilityState))
        & DSL.AddEffect(EffectType.Ice, AbilityStateReference, IceTiles());
}
