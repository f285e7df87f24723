/*
 * Answers, for a caster and a set of targeting options, which targets are valid, why a target or
 * caster is refused, and which tiles are obscured. Several queries take the caster's tile or
 * position as a separate argument, so a caller can ask about a place other than the current one.
 * Refusals come back as an IBrokenTargetingRule.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Finds the targets that the options of an ability allow.</summary>
public interface ITargetingQuery
{
    /// <summary>
    /// Supplies the other queries, the match state and the configuration, so it has to run before
    /// any query that uses them.
    /// </summary>
    void Init(IAttackQuery attackQuery, IBattleQuery battleQuery, IMovementQuery movementQuery, IMatchState state, TargetingConfiguration config);
    ValidTargets GetValidTargets(IEntity caster, UnitPosition casterPosition, TargetingOptions options, bool onlySendFirst);
    ValidTargets GetValidTargets(IEntity caster, IEntity? casterTile, TargetingOptions options, bool onlySendFirst);
    IBrokenTargetingRule GetInvalidTargetReason(IEntity caster, List<IEntity>? casterTiles, IEntity targetUnitOrTile, TargetingOptions options);
    IBrokenTargetingRule GetInvalidCasterReason(IEntity caster, IEntity? casterTile, TargetingOptions options);
    OrderedSet<IEntity> GetPossibleTargetTiles(IEntity caster, IEntity? casterTile, TargetingOptions options);
    IEntity? GetActualTarget(TargetingOptions options, IEntity caster, IEntity? target);
    bool HasTilesObscuringTerrain(IEntity caster, IEntity? casterTile, IEntity target, TargetingOptions options);
    OrderedSet<IEntity> GetAllObscuredTiles(IEntity caster, IEntity casterTile, TargetingOptions options);
    OrderedSet<IEntity> GetObscuredTileReasons(IEntity caster, IEntity casterTile, TargetingOptions options);
    bool IsTargetTileObscured(IEntity from, IEntity target);
    bool IsGuaranteedToHaveNoValidTargetsOnBoard(IEntity caster, TargetingOptions targetingOptions);
    int GetRangeValue(IEntity caster, List<IEntity> casterTiles, TargetingOptions options);
}
