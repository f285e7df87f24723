/*
 * Works out where something rolled from the caster comes to a stop, then deals physical damage
 * there and on the tiles beside it. CreateBehaviour gets targets and amounts from
 * GenerateTargetsAndDmg and turns them into two area damages, one for the stopping tile and one
 * for its neighbours. Both depend on CreateTargetTile, which gathers the possible stopping tiles
 * and keeps the one nearest to the caster.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Rolls a barrel ahead until something stops it and it breaks. Drunk units next to it take no damage.</summary>
public sealed class BarrelOfBrewAbility() : ADeprecatedActiveAbility(
    new(
        false, TargetingRange.AdjacentOnly, RangedBool.False,
        TargetingRule.CasterHasNotMoved | TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFreeOrEnemy),
    AbilityAttackType.Others)
{
    /// <summary>
    /// The line is cut by the range alone. The obstacles that CreateTargetTile looks for play no
    /// part here.
    /// </summary>
    public override OrderedSet<IEntity> GetPossibleAdditionalTargetTilesForDangerZone(IEntity caster, IEntity? casterTile, OrderedSet<IEntity> targetTiles) =>
        GetTilesOnTheWay(() => DSL.First(DSL.TilesBehindInLine(DSL.CasterTile, DSL.Target), Constant(Const.range)), caster, casterTile, targetTiles);

    public BarrelOfBrewTargets GenerateTargetsAndDmg(AbilityState abilityState)
    {
        var target = CreateTargetTile();
        var around = CreateTargetAdjacentTiles(target);
        // Whole tiles are subtracted below, not units, so the tiles of drunk units must be found
        // first.
        var drunkTiles = DSL.Tiles(DSL.UnitsWithTrait(around, UnitTrait.Drunk));
        return new(
            target, DSL.Cache(DSL.Units(around - drunkTiles, unique: false)), DSL.Cache(DSL.Units(drunkTiles, unique: false)),
            MinMaxDamageAverage(abilityState), MinMaxAdjacentDamageAverage(abilityState), Constant(Const.drunkIncreasePct));
    }

    /// <summary>The tile at which the barrel stops: at a unit, water, a wall, a step or a gap, or at the end of its range.</summary>
    public TargetsSelector CreateTargetTile()
    {
        var line = DSL.First(DSL.TilesBehindInLine(DSL.Caster, DSL.Target), Constant(Const.range));
        // The caster stands in front of the line so that a step between it and the first tile
        // counts too.
        var way = DSL.Caster + line;
        // Units, water and a drop stop the barrel on the tile itself, while walls, a rise and
        // blocked bridges stop it one tile earlier. Water is taken out of the blocking tiles for
        // that reason. The last tile is the fallback for a free line. With a range of 4, a unit on
        // tile 3 and a wall on tile 4, the candidates are 3, 3 and 4, and tile 3 wins.
        var stops = DSL.Tiles(DSL.Units(line, unique: false))
            + DSL.Water(line)
            + DSL.EntityBefore(line, DSL.Blocking(line) - DSL.Water(line))
            + DSL.EntityBefore(line, DSL.TilesAfterElevationChange(way, 2))
            + DSL.TilesAfterElevationChange(way, -2)
            + DSL.EntityBefore(line, DSL.BlockingBridges(line))
            + DSL.Last(line);
        return DSL.Cache(DSL.First(DSL.SortByDistance(stops, DSL.Caster), 1));
    }

    public TargetsSelector CreateTargetAdjacentTiles(ITargetsSelector targetTile) => DSL.Cache(DSL.AdjacentTiles(targetTile));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var targets = GenerateTargetsAndDmg(abilityState);
        return DSL.AbilityAreaDamage(DSL.Caster, targets.Target, targets.TargetDmg, AbilityType, DamageType.Physical)
            & DSL.AbilityAreaDamage(DSL.Caster, targets.AdjacentDmgTargets, targets.AdjacentDmg, AbilityType, DamageType.Physical);
    }
}
