/*
 * Builds area and line attacks as behaviours that CreateBehaviour returns to the base class. Each
 * ability selects tiles, narrows them to units and attaches a damage formula; they share no state.
 * The attacks along a line also report the tiles on their way for the danger zone. There they
 * measure from CasterTile, so that the line follows the caster tile passed in and not the caster's
 * present position.
 */
using KalnCore;

namespace KalnBattle;

// Attacks on all who are near, or in a line.

/// <summary>Hits everybody next to the caster.</summary>
public sealed class RurevaVoDazazerAbility() : ADeprecatedActiveAbility(
    new(true, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.Others)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        Hit(DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(DSL.Caster, unique: true)), DmgDamage(abilityState));
}

/// <summary>Grows with the turns that the caster has fought, and may freeze the ground.</summary>
public sealed class BlizzardAbility() : ADeprecatedActiveAbility(TargetingOptions.SelfCastIfEnemyInConfigRangeOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// The centre is left out because the caster's own tile gets its ice separately, without a
    /// roll.
    /// </summary>
    public TargetsSelector TilesInRange() => DSL.SurroundingTiles(DSL.CasterTile, includeCenter: false, Constant(Const.range));
    public TargetsSelector EnemiesInRange() => DSL.Enemies(DSL.Caster, DSL.Units(TilesInRange(), unique: true));

    /// <summary>
    /// The damage is multiplied by the rounds started: a damage of 4 in the third round gives 12.
    /// Ice on the surrounding tiles depends on chanceOfIce, while the caster's tile gets it
    /// regardless.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        HitWithAbility(EnemiesInRange(), DSL.Multiply(DSL.RoundsStarted(DSL.Caster), MinMaxDamage(abilityState)), DamageType.Magical)
        & DSL.Maybe(AddIce, TilesInRange(), Variable(Var.chanceOfIce, abilityState))
        & AddIce(DSL.CasterTile);

    private AbilityBehaviour AddIce(TargetsSelector tile) => DSL.AddEffect(EffectType.Ice, AbilityStateReference, tile);
}

/// <summary>Hurts those next to water more.</summary>
public sealed class FloodOfCrabsAbility() : ADeprecatedActiveAbility(TargetingOptions.SelfCastIfEnemyInConfigRangeOptions, AbilityAttackType.Others)
{
    public TargetsSelector TilesInRange() => DSL.SurroundingTiles(DSL.CasterTile, includeCenter: false, Constant(Const.range));
    public TargetsSelector EnemiesInRange() => DSL.Enemies(DSL.Caster, DSL.Units(TilesInRange(), unique: true));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // Subtracting this group from the first hit keeps the two groups apart, so no enemy is hit
        // twice. With a damage of 5 and an extraDmg of 3, enemies next to water take 8 and the
        // others 5.
        var wet = DSL.UnitsAdjacentToWater(EnemiesInRange());
        return HitWithAbility(EnemiesInRange() - wet, MinMaxDamage(abilityState), DamageType.Physical)
            & HitWithAbility(wet, DSL.Sum(Variable(Var.extraDmg, abilityState), MinMaxDamage(abilityState)), DamageType.Physical);
    }
}

/// <summary>Hits the enemy on each tile of a line with a damage of its own.</summary>
public sealed class Kaln_StoopingFalconAbility() : ADeprecatedActiveAbility(
    TargetingOptions.NormalAttackTileOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// The range does not count the first tile: a range of 2 gives 3 tiles, and therefore 3
    /// strikes.
    /// </summary>
    public int AmountOfAttackedUnits() => Config.GetNumberConstant(Const.range) + 1;
    public TargetsSelector GetTargetTilesSelector() => DSL.First(DSL.TilesBehindInLine(DSL.Caster, DSL.Target), AmountOfAttackedUnits());
    public TargetsSelector GetTargetUnitsSelector() => EnemiesOn(GetTargetTilesSelector());

    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;

    public override OrderedSet<IEntity> GetPossibleAdditionalTargetTilesForDangerZone(IEntity caster, IEntity? casterTile, OrderedSet<IEntity> targetTiles) =>
        GetTilesOnTheWay(() => DSL.First(DSL.TilesBehindInLine(DSL.CasterTile, DSL.Target), AmountOfAttackedUnits()), caster, casterTile, targetTiles);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var damages = Config.GetVariableArrayForLevel(Var.dmg, abilityState)!;
        var line = GetTargetTilesSelector();
        var strikes = DSL.Nothing();
        // Tiles beyond the end of the array reuse its last value: damages of 9 and 6 on four tiles
        // give 9, 6, 6, 6. The array needs at least one value, or the index would be -1.
        for (int i = 0; i < AmountOfAttackedUnits(); i++) strikes &= Hit(EnemiesOn(DSL.AtIndex(line, i)), DSL.Direct(damages[Math.Min(i, damages.Count - 1)]));
        return strikes;
    }

    private TargetsSelector EnemiesOn(TargetsSelector tiles) => DSL.Enemies(DSL.Caster, DSL.Units(tiles, unique: false));
}

/// <summary>Whom a barrel hits where, and how hard.</summary>
/// <param name="Target">Where it breaks.</param>
/// <param name="AdjacentDrunkTargets">Take no damage.</param>
public readonly record struct BarrelOfBrewTargets(
    TargetsSelector Target, TargetsSelector AdjacentDmgTargets, TargetsSelector AdjacentDrunkTargets, IAmountFormula TargetDmg, IAmountFormula AdjacentDmg,
    IAmountFormula AdjacentDrunkIncrease);

/// <summary>Rolls a barrel ahead until something stops it. The drunk do not mind when it breaks.</summary>
public sealed class BarrelOfBrewAbility() : ADeprecatedActiveAbility(
    new(
        false, TargetingRange.AdjacentOnly, RangedBool.False,
        TargetingRule.CasterHasNotMoved | TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFreeOrEnemy),
    AbilityAttackType.Others)
{
    public override OrderedSet<IEntity> GetPossibleAdditionalTargetTilesForDangerZone(IEntity caster, IEntity? casterTile, OrderedSet<IEntity> targetTiles) =>
        GetTilesOnTheWay(() => DSL.First(DSL.TilesBehindInLine(DSL.CasterTile, DSL.Target), Constant(Const.range)), caster, casterTile, targetTiles);

    /// <summary>
    /// Amounts are averages and not rolls, so whoever reads this record sees the same numbers that
    /// CreateBehaviour deals. The target and its surroundings are cached selections, which lets the
    /// later selectors build on one fixed breaking point.
    /// </summary>
    public BarrelOfBrewTargets GenerateTargetsAndDmg(AbilityState abilityState)
    {
        var target = CreateTargetTile();
        var around = CreateTargetAdjacentTiles(target);
        // Splitting by tile puts each neighbour in one group: tiles with drunk units are
        // subtracted from the ring before the units to damage are read.
        var drunkTiles = DSL.Tiles(DSL.UnitsWithTrait(around, UnitTrait.Drunk));
        return new(
            target, DSL.Cache(DSL.Units(around - drunkTiles, unique: false)), DSL.Cache(DSL.Units(drunkTiles, unique: false)),
            MinMaxDamageAverage(abilityState), MinMaxAdjacentDamageAverage(abilityState), Constant(Const.drunkIncreasePct));
    }

    /// <summary>Where units, water, walls, steps and gaps stop it, or the end of its way.</summary>
    public TargetsSelector CreateTargetTile()
    {
        var line = DSL.First(DSL.TilesBehindInLine(DSL.Caster, DSL.Target), Constant(Const.range));
        // The caster comes first so that a change of height between its own tile and the first
        // tile of the line is noticed too.
        var way = DSL.Caster + line;
        // Gathers all possible stopping points; the nearest one wins below. Units, water and a
        // change of -2 stop the barrel on their own tile, whereas other blockers, a change of 2
        // and blocking bridges stop it one tile earlier. Water is subtracted from the blockers, or
        // the barrel would stop in front of it. The last tile is added so that a clear way also
        // has an end. Example: with a wall on the third tile and a unit on the fourth, the barrel
        // breaks on the second.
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
        // Generated once, so that both hits refer to the same breaking point.
        var targets = GenerateTargetsAndDmg(abilityState);
        return DSL.AbilityAreaDamage(DSL.Caster, targets.Target, targets.TargetDmg, AbilityType, DamageType.Physical)
            & DSL.AbilityAreaDamage(DSL.Caster, targets.AdjacentDmgTargets, targets.AdjacentDmg, AbilityType, DamageType.Physical);
    }
}
