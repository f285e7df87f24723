namespace KalnBattle;

/// <summary>Pins the enemies in an area in front of the caster. The area is attacked later.</summary>
public sealed class TheLanternAbility() : AActiveAbility(
    new(
        false, TargetingRange.CustomRange(2), RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsTile | TargetingRule.AllowSteppableUnit | TargetingRule.CasterHas7Tiles),
    AbilityAttackType.Others)
{
    /// <summary>The circle around the target tile, and the tiles between it and the caster.</summary>
    public TargetsSelector GetTilesForTargetAreaFromTargetTile()
    {
        var atCaster = DSL.SurroundingTiles(DSL.Target, includeCenter: false, 2) & DSL.SurroundingTiles(DSL.CasterTiles, includeCenter: false);
        return DSL.Unique(DSL.Tiles(DSL.Target) + DSL.SurroundingTiles(DSL.Target, includeCenter: false) + atCaster);
    }

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        IsValidCenterTileForTargetArea(casterTiles, target) ? TargetingRule.None : TargetingRule.TargetMatchesDynamicRule;

    /// <summary>Whether the tile is straight ahead of one of the caster's tiles. Then there is exactly one tile between.</summary>
    private bool IsValidCenterTileForTargetArea(List<IEntity> casterTiles, IEntity? tile)
    {
        var aroundCaster = BattleQuery.GetAdjacentTiles(casterTiles);
        return new List<IEntity>(BattleQuery.GetAdjacentTiles(tile)).FindAll(aroundCaster.Contains).Count == 1;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var area = GetTilesForTargetAreaFromTargetTile();
        Execute(
            AddEffect(EffectType.TheLantern_PendingTarget, area)
            & AddEffect(EffectType.Pinned, DSL.Enemies(DSL.Caster, DSL.Units(area, unique: true)))
            & AddEffect(EffectType.TheLantern_PendingAttack, DSL.Caster),
            entities);
    }
}
