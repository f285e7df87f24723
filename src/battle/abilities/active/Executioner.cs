/*
 * Strikes the target once for each round that the caster has started, and if it dies, strikes one
 * random living enemy from beside it in the same way. The neighbours are cached before the first
 * strike, so the target's death does not change the list.
 */
namespace KalnBattle;

/// <summary>Hits more often the longer the caster has fought. If the target dies, a unit next to it is struck as well.</summary>
public sealed class ExecutionerAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Hides the inherited method instead of overriding it, so the count has to be passed to Strike
    /// explicitly.
    /// </summary>
    public new IAmountFormula GetHits() => DSL.RoundsStarted(DSL.Caster);
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    public TargetsSelector GetPotentialOtherTarget() =>
        DSL.Cache(DSL.Damageable(DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(DSL.TargetTiles, unique: true))));

    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;

    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        new() { [AbilityLocaParamType.nrOfHitsCurrent] = GetHits().Calculate(entities) };

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Each call creates a new cache, so the choice and SetCache must share this one selector.
        var others = GetPotentialOtherTarget();
        // Cached so that the strike and the tile for the visuals refer to the same unit.
        var next = DSL.Cache(DSL.PickRandomly(DSL.Alive(others), 1));
        Execute(
            DSL.SetCache(others) & Execution(DSL.Target) & DSL.If(DSL.IsDead(DSL.Target), Execution(next))
            & DSL.Inform(TagKey.Custom_Tile_Id, GetFreeAdjacentTileForVisuals(next)),
            entities);

        AbilityBehaviour Execution(TargetsSelector target) => Strike(target, MinMaxDamage(abilityState), GetHits(), DamageProfileType.Psychic);
    }

    /// <summary>
    /// The tile must be free and touch both units, so there may be none.
    /// </summary>
    private TargetsSelector GetFreeAdjacentTileForVisuals(TargetsSelector next) =>
        DSL.First(DSL.CanAddUnit(DSL.AdjacentTilesIntersection(DSL.Target, next)), 1);
}
