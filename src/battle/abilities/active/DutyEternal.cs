/*
 * Removes the machine and spawns a stationary unit on a triangle of three tiles at the target.
 * GetArea searches for that triangle both when a target is checked and when the ability runs, so a
 * target without a fitting triangle is refused beforehand.
 */
namespace KalnBattle;

/// <summary>Replaces a machine by a unit that covers three tiles of the board.</summary>
public sealed class DutyEternalAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsTile | TargetingRule.AllowNullCasterTile | TargetingRule.CasterIsMachine),
    AbilityAttackType.Others)
{
    private static readonly Corner[] _corners = [Corner.NorthEast, Corner.NorthWest, Corner.SouthEast, Corner.SouthWest, Corner.East, Corner.West];

    public TargetsSelector GetTargetAreaTiles(IEntity target) => DSL.Get(GetArea(target));

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target == null || GetArea(target).Count == 0 ? TargetingRule.TargetMatchesDynamicRule : TargetingRule.None;

    /// <summary>
    /// The tiles are determined while the behaviour is built, when the machine has not been removed
    /// yet.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.RemoveMachine(DSL.Caster)
        & DSL.Spawn(DSL.Caster, GetTargetAreaTiles(entities.Target), Config.GetStringConstant(Const.unitId), SummonOptions(abilityState) with
        {
            Behaviour = DSL.AddTrait(DSL.ActiveTarget, UnitTrait.Stationary, isTemporary: false),
            QuestId = entities.Caster.GetQuestUnitId(),
            IsMultiTileUnit = true,
        }),
        entities);

    private List<IEntity> GetArea(IEntity target)
    {
        // The first corner that fits wins, so the order of _corners decides between several
        // possible areas. The empty list at the end makes the dynamic rule refuse the target.
        foreach (var corner in _corners)
            if (BattleQuery.GetTilesInTriangleShape(target, corner) is var area && IsCorrect(area))
                return area;
        return [];
    }

    /// <summary>
    /// Needs exactly three tiles without powerups that can take the unit, with each pair adjacent
    /// and level: elevations 1, 1 and 2 fail.
    /// </summary>
    private bool IsCorrect(List<IEntity> area) => area.Count == 3 && area.TrueForAll(tile =>
        !tile.HasPowerup(State) && tile.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false) &&
        area.TrueForAll(other => other == tile || tile.IsNeighbourOf(other) && tile.GetElevationDifference(other) == 0));
}
