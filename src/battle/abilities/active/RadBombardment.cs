/*
 * Derives one line of tiles from the caster's tile and the chosen target tile, and lets targeting,
 * danger zone and strike share it so that they agree. The public GetAffectedTiles only describes
 * the line; the private overload resolves it against a context built by hand, for checks made
 * before the ability runs. ExecuteBehaviour passes the unresolved selector on, to be resolved with
 * the entities of the actual use.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Hits and poisons a line of tiles. The line gets longer with every round and every repair by the caster's mechanics.</summary>
public sealed class RadBombardmentAbility() : AActiveAbility(
    new(
        false, TargetingRange.CustomRange(1), RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsTile | TargetingRule.AllowUntargetableTarget | TargetingRule.AllowUnwalkableTargetTile),
    AbilityAttackType.Others)
{
    /// <summary>
    /// With two rounds started and one repair by a friendly mechanic, the line is 1 + 2 + 1 = 4
    /// tiles long.
    /// </summary>
    private IAmountFormula LineLength => DSL.Sum(
        DSL.One, DSL.RoundsStarted(DSL.Caster),
        DSL.TotalRepairActionsAmount(DSL.UnitsWithTrait(DSL.Friends(DSL.Caster, DSL.AllAliveUnits()), UnitTrait.Mechanic)));

    /// <summary>The tiles of the line, the farthest first.</summary>
    public TargetsSelector GetAffectedTiles()
    {
        // A blocker does not end the line. Blocking tiles are only taken out afterwards, so those
        // beyond them stay in.
        var line = DSL.TilesBehindInLine(DSL.CasterTile, DSL.TargetTiles, new(untilBlocker: false, changePositionPerTile: true), LineLength);
        return DSL.SortReverse(line) - DSL.Blocking(line);
    }

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        // The count is tested first because casterTiles[0] would throw on an empty list.
        if (casterTiles.Count == 0 || casterTiles[0].Equals(target)) return TargetingRule.ValidRequest;
        return GetAffectedTiles(caster, casterTiles[0], targetTiles).Count > 0 ? TargetingRule.None : TargetingRule.TargetMatchesDynamicRule;
    }

    public override OrderedSet<IEntity> GetPossibleAdditionalTargetTilesForDangerZone(IEntity caster, IEntity? casterTile, OrderedSet<IEntity> targetTiles)
    {
        var tiles = new OrderedSet<IEntity>();
        // Each candidate is tried as the sole target, since the line depends on it; the set drops
        // tiles that several lines share.
        foreach (var tile in targetTiles) tiles.AddRange(GetAffectedTiles(caster, casterTile, [tile]));
        return tiles;
    }

    private List<IEntity> GetAffectedTiles(IEntity caster, IEntity? casterTile, List<IEntity> targetTiles) => GetAffectedTiles().SelectTiles(
        new(caster: caster, actor: caster, owner: caster, casterTile: casterTile, casterTiles: [casterTile!], targetTiles: targetTiles));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var tiles = GetAffectedTiles();
        // The strike takes all these units, friends included, while only the owner's enemies among
        // them are pinned.
        var units = DSL.Units(tiles, unique: false);
        Execute(
            StrikeWithAbility(units, MinMaxDamage(abilityState))
            + AddEffect(EffectType.Pinned, DSL.Enemies(DSL.Owner, units))
            + DSL.AddEffect(EffectType.Contaminated, AbilityStateReference, tiles),
            entities);
    }

    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        new() { { AbilityLocaParamType.nrOfTilesCurrent, LineLength.Calculate(entities) } };
}
