/*
 * Strikes the target and the enemies that stand next to both it and the caster, in one atomic
 * group. The two strikes share the damage formula but start from different hit counts, GetHits and
 * GetHits2, which GetHitsFormula doubles for summoned units.
 */
namespace KalnBattle;

/// <summary>Also hits the enemies next to both target and caster. Summoned units are hit twice as often.</summary>
public sealed class ReapingTalonsAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// The overlap of both neighbourhoods holds neither the target nor the caster, so the target is
    /// not struck twice.
    /// </summary>
    public TargetsSelector GetAdjacentTargets() =>
        DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(DSL.CasterTile, unique: true) & DSL.AdjacentUnits(DSL.Target, unique: true));

    public IAmountFormula GetHitsMain() => GetHitsFormula(GetHits());
    public IAmountFormula GetHitsAdjacent() => GetHitsFormula(GetHits2());
    public IAmountFormula GetAverageDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    private IAmountFormula GetRandomDamage(AbilityState abilityState) => MinMaxDamage(abilityState);

    /// <summary>
    /// Asks ActiveTarget, so the doubling is decided for each unit struck: from 3 basic hits, a
    /// summoned neighbour takes 6 and another beside it 3.
    /// </summary>
    private IAmountFormula GetHitsFormula(int baseHits) => DSL.ConditionalAmount(DSL.HasTrait(DSL.ActiveTarget, UnitTrait.Summon), 2 * baseHits, baseHits);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => ExecuteAtomic(
        Strike(DSL.Target, GetRandomDamage(abilityState), GetHitsMain()) & Strike(GetAdjacentTargets(), GetRandomDamage(abilityState), GetHitsAdjacent()),
        entities, GroupType.ReapingTalons_AtomicGroup);
}
