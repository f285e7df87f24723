
/*
 * Deals no damage itself: it marks the tiles of a cone with one effect and gives the caster
 * another for the pending attack. The targeting check and the execution build the cone with the
 * same helper, so the tiles that are checked for enemies are those that get marked.
 */
namespace KalnBattle;

/// <summary>Marks a cone of tiles that is attacked later.</summary>
public sealed class NeedsMorePokkaAbility() : AActiveAbility(
    new(
        false, TargetingRange.CustomRange(2), RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsTile | TargetingRule.CasterHas3Tiles),
    AbilityAttackType.Others)
{
    public TargetsSelector GetTilesForConeFromTile() => GetTilesForConeFromTile(DSL.Target);
    public TargetsSelector GetTilesForConeFromTile(ITargetsSelector targetTile) => GetCone(DSL.CasterTiles, targetTile);

    private TargetsSelector GetCone(ITargetsSelector casterTiles, ITargetsSelector targetTile) =>
        DSL.TilesInConeShapeForBossWide(casterTiles, targetTile, Config.GetNumberConstant(Const.range));

    /// <summary>A cone begins in front of two of the caster's tiles, and must contain an enemy.</summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        // Exactly two of the caster's tiles must touch the target tile; one or three will not do.
        var isInFront = casterTiles.FindAll(tile => BattleQuery.AreEntitiesAdjacent(tile, target)).Count == 2;
        // The cone is only worked out when the tile is in front. None means that the target is
        // allowed.
        return isInFront && HasEnemiesInArea(caster, target, casterTiles, GetCone(DSL.Get(casterTiles), DSL.Get(target)).SelectTiles())
            ? TargetingRule.None
            : TargetingRule.TargetMatchesDynamicRule;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        AddEffect(EffectType.NeedsMorePokka_PendingTarget, GetTilesForConeFromTile()) & AddEffect(EffectType.NeedsMorePokka_PendingAttack, DSL.Owner), entities);
}
