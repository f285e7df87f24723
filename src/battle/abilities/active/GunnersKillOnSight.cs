/*
 * Marks tiles and puts an effect on the owner, both for one round, and deals no damage itself.
 * GetTargetTiles serves the check of the caster as well as the marking, so both work with the same
 * area.
 */
namespace KalnBattle;

/// <summary>Watches a diamond of tiles in front of the caster, and shoots at enemies that move there.</summary>
public sealed class GunnersKillOnSightAbility() : AActiveAbility(
    new(true, TargetingRange.CustomRange(0), RangedBool.False, TargetingRule.AddCaster | TargetingRule.CasterMatchesDynamicRule), AbilityAttackType.Others)
{
    private const int SideLength = 4;
    private const int LeastTiles = 10;

    public TargetsSelector GetTargetTiles() =>
        DSL.TilesInDiamondShape(DSL.MainTileOfUnits(DSL.Caster), DSL.UnitCurrentDirection(DSL.Caster), DSL.Direct(SideLength)) - DSL.CasterTiles;

    /// <summary>
    /// The selector is counted for the given caster and tiles, without the caster's own. Nine tiles
    /// give ValidRequest, while ten leave the answer to the base class.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidCasterReason(IEntity caster, List<IEntity> casterTiles) =>
        GetTargetTiles().Count(new(caster: caster, casterTiles: casterTiles)) < LeastTiles
            ? TargetingRule.ValidRequest
            : base.GetDynamicInvalidCasterReason(caster, casterTiles);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.AddEffect(EffectType.GunnersKillOnSight_MarkedTile, AbilityStateReference, DSL.Owner, GetTargetTiles(), DSL.TurnsFromRounds(1))
        + DSL.AddEffect(EffectType.GunnersKillOnSight, AbilityStateReference, DSL.Owner, DSL.TurnsFromRounds(1)),
        entities);
}
