/*
 * Splits a fixed number of shells into three groups and scatters each over its own tiles: those of
 * the target, those plus the ring around them, and the ring at distance two. The counts build on
 * each other, as misses are worked out from the sure shells, and the uncertain ones fill up the
 * total. ExecuteBehaviour draws the tiles, strikes them and triggers suppressive fire against the
 * units there.
 */
namespace KalnBattle;

/// <summary>Fires a volley of shells that scatter around the target. With every turn of the caster one more shell is sure to hit.</summary>
public sealed class BasiliskBarrageAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.CasterHasNotMoved | TargetingRule.TargetIsTile | TargetingRule.TargetTileHasEnemyUnit),
    AbilityAttackType.DirectTargetAttack)
{
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;

    public ITargetsSelector GetPossibleTargetTileGuaranteed() => DSL.TargetTiles;
    public ITargetsSelector GetPossibleTargetTilesMaybe() => DSL.TargetTiles + DSL.TilesAtDistance(DSL.Target, DSL.One);
    public ITargetsSelector GetPossibleTargetTilesMiss() => DSL.TilesAtDistance(DSL.Target, DSL.Two);

    public IAmountFormula GetNumShellsTotal() => Constant(Const.nrOfProjectiles);

    /// <summary>
    /// The first turn gives 0 sure shells and the third gives 2, never more than the total.
    /// </summary>
    public IAmountFormula GetNumShellsGuaranteed() => DSL.Min(
        GetNumShellsTotal(), DSL.Max(DSL.Zero, DSL.Difference(DSL.StatAmount(DSL.Caster, StatType.TurnsStarted), DSL.One)));

    /// <summary>
    /// Sure shells replace misses first. With 6 shells in total and nrOfProjectiles_2 at 4, the
    /// first turn has 2 misses, the second 1 and the third none. The uncertain shells stay at 4
    /// until then, and only shrink from the fourth turn on.
    /// </summary>
    public IAmountFormula GetNumShellsMiss() => DSL.Max(
        DSL.Zero, DSL.Difference(DSL.Difference(GetNumShellsTotal(), Constant(Const.nrOfProjectiles_2)), GetNumShellsGuaranteed()));

    public IAmountFormula GetNumShellsMaybe() =>
        DSL.Max(DSL.Zero, DSL.Difference(GetNumShellsTotal(), DSL.Sum(GetNumShellsGuaranteed(), GetNumShellsMiss())));

    public IAmountFormula GetDamagePerShell(AbilityState abilityState) => MinMaxDamageAverage(abilityState);
    public int GetHitsPerShell() => GetHits();

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var shells = Scatter(GetPossibleTargetTilesMiss(), GetNumShellsMiss())
            + Scatter(GetPossibleTargetTilesMaybe(), GetNumShellsMaybe())
            + Scatter(GetPossibleTargetTileGuaranteed(), GetNumShellsGuaranteed());
        // A unit struck by several shells still triggers this once, because the units are taken as
        // unique.
        var suppress = DSL.Foreach(
            DSL.Units(shells, unique: true), unit => DSL.TriggerAbility(DSL.Owner, TriggeredAbilityType.SuppressiveFire, DSL.Owner, DSL.Owner, unit));
        Execute(DSL.AtomicGroup(GroupType.BasiliskBarrage, StrikeWithAbility(shells, MinMaxDamage(abilityState)) & suppress), entities);
    }

    /// <summary>
    /// Duplicates are needed because several sure shells may have to land on a single target tile.
    /// The draw is cached since both the strike and the suppressive fire read it and must see the
    /// same tiles.
    /// </summary>
    private TargetsSelector Scatter(ITargetsSelector tiles, IAmountFormula shells) =>
        DSL.Cache(DSL.PickRandomly(tiles, shells, allowDuplicates: true), matchAbilityEntities: false);

    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        new() { { AbilityLocaParamType.nrOfProjectilesCurrent, GetNumShellsGuaranteed().Calculate(entities) } };
}
