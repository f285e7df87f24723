
/*
 * Spawns one configured unit on the target tile, with stats that depend on the level and the
 * variable multiplier of the ability state. The fixed rules check the tile, and
 * GetDynamicInvalidTargetReason adds one that depends on who stands there.
 */
namespace KalnBattle;

/// <summary>Places a mine on any tile that is not next to an enemy.</summary>
public sealed class SporeMineLauncherAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree | TargetingRule.AllowObscuredTarget
        | TargetingRule.AllowNullCasterTile | TargetingRule.TargetIsNotAdjacentToEnemy),
    AbilityAttackType.Others)
{
    public string GetSummonId() => Config.GetStringConstant(Const.unitId);

    /// <summary>
    /// Returns the rule that is broken, or None if this check has no objection. A null target or
    /// one without a steppable unit passes, and so does a steppable unit that is no enemy of the
    /// caster.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target != null && target.GetSteppableUnit(State, out var unit) && unit.IsEnemy(caster, State)
            ? TargetingRule.TargetMatchesDynamicRule : TargetingRule.None;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var options = SpawnUnitOptions.WithStatsFromConfig(
            Config, abilityState, DSL.Direct(abilityState.Level.GetValue()), DSL.Direct(abilityState.VariableMultiplierPercentage));
        Execute(DSL.Spawn(DSL.Caster, DSL.Target, GetSummonId(), options), entities);
    }
}
