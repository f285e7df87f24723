/*
 * Splits the area around the target into tiles with units, which are hit, and the other tiles, on
 * which two kinds of units are spawned.
 */
namespace KalnBattle;

/// <summary>Throws the caught animals onto all tiles around the target, half of them big ones, and hits the units there.</summary>
public sealed class EmptyTheNetAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    private TargetsSelector Area => DSL.SurroundingTiles(DSL.Target, includeCenter: true);

    /// <summary>
    /// There is no filter for enemies, so friends in the area are hit as well; just the caster is
    /// spared.
    /// </summary>
    public TargetsSelector DamageTargets() => DSL.Units(Area, unique: true) - DSL.Caster;
    public TargetsSelector TilesToSpawnOwn() => Area - DSL.Tiles(DamageTargets()) - DSL.CasterTile;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var victims = DSL.Cache(DamageTargets());
        var tiles = DSL.Cache(TilesToSpawnOwn());
        // A random amount, so the share of big units varies: of four tiles, three may get a big
        // unit and one a small one.
        var tilesOfBigOnes = DSL.Cache(DSL.PickRandomAmount(tiles));
        StatModifier[] levels = [.. PassiveLevel(abilityState), .. ActiveLevel(abilityState)];
        // The victims are fixed first, or the units spawned next would stand in the area and be
        // hit too.
        return DSL.SetCache(victims)
            & DSL.Spawn(
                DSL.Owner, tilesOfBigOnes, Config.GetStringConstant(Const.unitId_2), new() { OverrideStats = [.. AttackAndHealth(abilityState), .. levels] })
            & DSL.Spawn(DSL.Owner, tiles - tilesOfBigOnes, Config.GetStringConstant(Const.unitId), new() { OverrideStats = [.. levels] })
            & Hit(victims, DmgDamage(abilityState));
    }
}
