/*
 * Strikes the target and then everything visible beside it in one atomic group, with a separate
 * number of hits for the surroundings.
 */
namespace KalnBattle;

/// <summary>Also hits units next to the target, even friends, and empty tiles, as far as the caster can see them.</summary>
public sealed class QuiravelMissileAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack), IStrikesBeside
{
    public int GetHitsMain() => GetHits();
    public int GetHitsAdjacent() => GetHits2();
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    public TargetsSelector GetAdjacentDamageTargetsAll()
    {
        // The caster often stands next to the target and would otherwise hit itself.
        var units = DSL.AdjacentUnits(DSL.Target, unique: true) - DSL.Caster;
        // Empty tiles are added as targets of their own, and the line of sight check covers units
        // and tiles alike.
        return DSL.Unobscured(DSL.Caster, units + DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.Target)));
    }

    /// <summary>
    /// Drops the empty tiles, for callers that need units only.
    /// </summary>
    public ITargetsSelector GetAdjacentDamageTargetsUnits() => DSL.Units(GetAdjacentDamageTargetsAll(), unique: true);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => ExecuteAtomic(
        Strike(DSL.Target, MinMaxDamage(abilityState))
        & Strike(GetAdjacentDamageTargetsAll(), MinMaxDamage(abilityState), DSL.Direct(GetHitsAdjacent())),
        entities, GroupType.QuiravelMissile_Attack);
}
