
/*
 * Builds one attack series from two target groups that share a damage range and a profile but
 * differ in their number of hits. The whole series is executed as one atomic group.
 */
namespace KalnBattle;

/// <summary>Hits the unit on a tile, and the units around the tile. A big unit that counts as both is hit twice.</summary>
public sealed class FragBombAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsTile | TargetingRule.TargetTileHasEnemyUnit),
    AbilityAttackType.DirectTargetAttack)
{
    public int GetNumHitsToTarget() => GetHits();
    public int GetNumHitsToAdjacent() => GetHits2();
    /// <summary>
    /// Only the caster is taken out, so friends next to the tile are caught in the blast too.
    /// Duplicates are not removed.
    /// </summary>
    public TargetsSelector GetAdjacentTargets() => DSL.AdjacentUnits(DSL.Target, unique: false) - DSL.Caster;
    /// <summary>
    /// An average, while the explosion itself works with the full range from MinMaxDamage.
    /// </summary>
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // With 3 hits for the target and 1 for the neighbours, the two calls of Explosion differ
        // in just that number; ActiveTarget stands for the unit being hit.
        ExecuteAtomic(
            DSL.SortedAttackSeries(
                DSL.Caster, DSL.Units(DSL.Target, unique: true), Explosion(GetNumHitsToTarget()), GetAdjacentTargets(), Explosion(GetNumHitsToAdjacent())),
            entities, GroupType.FragBomb_Damage);

        AbilityBehaviour Explosion(int hits) => DSL.AttackDamage(
            DSL.Caster, DSL.ActiveTarget, MinMaxDamage(abilityState), DSL.Direct(GetDamageProfile()), DSL.Direct(hits), AbilityType);
    }
}
