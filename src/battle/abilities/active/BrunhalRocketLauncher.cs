/*
 * Deals no damage when used, but places effects on the aimed tile and around it, most of them
 * bonds to the caster.
 */
namespace KalnBattle;

/// <summary>Aims rockets at a tile, and marks it and its neighbours, where stray rockets may hit.</summary>
public sealed class BrunhalRocketLauncherAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetIsTile | TargetingRule.AllowNullCasterTile | TargetingRule.CasterHas2TurnsLeft),
    AbilityAttackType.Others)
{
    public TargetsSelector GetAdditionalTargets() => DSL.AdjacentUnits(DSL.Target, unique: true);

    /// <summary>
    /// PendingTarget covers the aimed tile and its neighbours, while the other two effects go on
    /// the aimed tile alone.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.Inform(TagKey.Team_Index, DSL.UnitsTeamId(DSL.Owner))
        + AddBondToCaster(EffectType.BrunhalRocketLauncher, DSL.Target)
        + AddBondToCaster(EffectType.BrunhalRocketLauncher_PendingTarget, DSL.Target + DSL.AdjacentTiles(DSL.Target))
        + AddEffect(EffectType.BrunhalRocketLauncher_SpottedTarget, DSL.Target),
        entities);
}
