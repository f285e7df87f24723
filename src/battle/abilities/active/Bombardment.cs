/*
 * Attacks the target tile and a random choice of tiles from the two rings around it.
 * CreateBehaviour joins the three groups and makes a separate area attack for each tile, starting
 * with those nearest to the caster.
 */
namespace KalnBattle;

/// <summary>Hits a tile, and some of those around it.</summary>
public sealed class BombardmentAbility() : ADeprecatedActiveAbility(TargetingOptions.NormalAttackTileOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Reduced to one tile so that both rings have a single centre.
    /// </summary>
    public TargetsSelector TargetTile => DSL.First(DSL.Tiles(DSL.Target), 1);
    public TargetsSelector AllInnerCircleTiles => DSL.TilesAtDistance(TargetTile, DSL.One);
    public TargetsSelector AllOuterCircleTiles => DSL.TilesAtDistance(TargetTile, DSL.Two);
    public IAmountFormula InnerCircleTargetAmount => DSL.ConfigConst(Const.nrOfTilesToHit_1, Config);
    public IAmountFormula OuterCircleTargetAmount => DSL.ConfigConst(Const.nrOfTilesToHit_2, Config);
    public IAmountFormula DamageAmount(AbilityState abilityState) => DSL.ConfigVar(Var.dmg, abilityState, Config);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // Each ring has its own amount. With 3 and 2 configured, up to 6 tiles are hit, the centre
        // included.
        var tiles = TargetTile + DSL.PickRandomly(AllInnerCircleTiles, InnerCircleTargetAmount) +
            DSL.PickRandomly(AllOuterCircleTiles, OuterCircleTargetAmount);
        return DSL.Foreach(
            DSL.SortByDistance(tiles, DSL.Caster), tile => DSL.AttackAreaDamage(DSL.Caster, tile, DamageAmount(abilityState), AbilityType));
    }
}
