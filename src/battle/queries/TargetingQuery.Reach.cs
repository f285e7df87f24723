/*
 * Finds the tiles or units within an ability's range and decides which of them terrain hides.
 * GetPossibleTargetsForOptions runs the whole chain: GetCandidates asks GetCandidatesInReach for
 * everything the range and target kind allow, narrows that to forced targets, and then line of
 * sight and the ability's own check filter what is left. Tiles and units take parallel paths
 * through GetTilesInRange and GetUnitsInRange, so a change to range handling usually has to be
 * made in both. The methods that report obscured tiles switch the line of sight filter off through
 * the rules and test visibility themselves.
 */
using KalnCore;

namespace KalnBattle;

// Range and line of sight
public partial class TargetingQuery
{
    public bool HasTilesObscuringTerrain(IEntity caster, IEntity? casterTile, IEntity target, TargetingOptions options) =>
        GetTilesObscuringTerrain(caster, casterTile, target, options).Count > 0;

    public OrderedSet<IEntity> GetTilesObscuringTerrain(IEntity caster, IEntity? casterTile, IEntity target, TargetingOptions options) =>
        GetTilesObscuringTerrain(caster, ToList(casterTile), target, options);

    /// <summary>The tiles that hide the target from all tiles of the caster. Friends are never hidden.</summary>
    public OrderedSet<IEntity> GetTilesObscuringTerrain(IEntity caster, List<IEntity>? casterTiles, IEntity target, TargetingOptions options) =>
        _config.EnableObscuringTerrain && !Holds(options, TargetingRule.AllowObscuredTarget) && !caster.HasTrait(UnitTrait.IndirectFire)
            && !target.IsFriendOrHasFriendlyUnitOnIt(caster, _state)
            ? _movementQuery.GetTilesObscuringTerrain(casterTiles, target, BlockingElevationDifference) : [];

    public OrderedSet<IEntity> GetAllObscuredTiles(IEntity caster, IEntity casterTile, TargetingOptions options)
    {
        // The options are a struct passed by value, so the caller's rules stay as they were.
        // Replacing them drops the ability's own target restrictions but keeps its range, and
        // AllowObscuredTarget keeps hidden tiles from being filtered out before the loop can test
        // them.
        options.Rules = TargetingRule.TargetIsTile | TargetingRule.AllowObscuredTarget;
        OrderedSet<IEntity> obscured = [];
        foreach (var tile in GetPossibleTargetTiles(caster, casterTile, options))
        {
            if (tile.IsFriendOrHasFriendlyUnitOnIt(caster, _state)) continue;
            // A hidden tile is added even if the unit on it can be seen on another of its tiles.
            if (tile.GetUnit(_state) is { } unit && IsTargetUnitObscured(casterTile, unit) || IsTargetTileObscured(casterTile, tile)) obscured.Add(tile);
        }
        return obscured;
    }

    public OrderedSet<IEntity> GetObscuredTileReasons(IEntity caster, IEntity casterTile, TargetingOptions options)
    {
        // Adds to the rules instead of replacing them, so only terrain hiding something the
        // ability could otherwise target is reported.
        options.Rules |= TargetingRule.AllowObscuredTarget;
        var casterTiles = ToList(casterTile);
        OrderedSet<IEntity> reasons = [];
        foreach (var candidate in GetPossibleTargetsForOptions(caster, casterTiles, options, GetRange(caster, casterTiles, options), onlyTiles: false))
        {
            if (candidate.IsFriendOrHasFriendlyUnitOnIt(caster, _state)) continue;
            reasons.AddRange(_movementQuery.GetTilesObscuringTerrain(casterTiles, candidate, BlockingElevationDifference));
        }
        return reasons;
    }

    /// <summary>Whether terrain hides the tile, regardless of the caster's abilities and traits.</summary>
    public bool IsTargetTileObscured(IEntity from, IEntity target) =>
        _movementQuery.GetTilesObscuringTerrain(from, target, BlockingElevationDifference).Count > 0;

    /// <summary>Whether terrain hides all tiles of the unit.</summary>
    public bool IsTargetUnitObscured(IEntity from, IEntity target)
    {
        // One visible tile is enough: a unit on two tiles with only one hidden gives false.
        foreach (var tile in target.GetTiles(_state))
        {
            if (!IsTargetTileObscured(from, tile)) return false;
        }
        return true;
    }

    /// <summary>The candidates that are visible and pass the check of the ability itself.</summary>
    private OrderedSet<IEntity> GetPossibleTargetsForOptions(
        IEntity caster, List<IEntity>? casterTiles, in TargetingOptions options, Range range, bool onlyTiles)
    {
        OrderedSet<IEntity> possible = [];
        foreach (var candidate in GetCandidates(caster, casterTiles, options, range, onlyTiles))
        {
            if (GetTilesObscuringTerrain(caster, casterTiles, candidate, options).Count > 0) continue;
            // The rule flag promises that the delegate is set. A template such as
            // BremNormalAttackOptions has the flag but no delegate, so using it unchanged would
            // throw here for the first visible candidate.
            if (!Holds(options, TargetingRule.TargetMatchesDynamicRule) || options.GetDynamicInvalidTargetReason!(
                caster, casterTiles ?? _nowhere, GetActualTargetForTargeting(options, candidate), candidate.GetTiles(_state)) == TargetingRule.None)
            {
                possible.Add(candidate);
            }
        }
        return possible;
    }

    /// <summary>All possible targets in range. If the caster is forced to attack some of them, only those are returned.</summary>
    private OrderedSet<IEntity> GetCandidates(IEntity caster, List<IEntity>? casterTiles, in TargetingOptions options, Range range, bool onlyTiles)
    {
        bool wantsTiles = onlyTiles || options.IsTileTargeting;
        var candidates = GetCandidatesInReach(caster, casterTiles ?? _nowhere, options, range, wantsTiles);
        if (!wantsTiles) candidates.RemoveWhere(_isDeadOrSteppableUnit);
        // An empty or missing forced list means no restriction. A filled one restricts even when
        // nobody on it is in reach: with A forced and only B and C as candidates, the result is
        // empty.
        if (!options.IsEnemyTargeting || Holds(options, TargetingRule.AllowIgnoreForcedAttackTarget) || caster.GetOnlyTargets() is not { Count: > 0 } forced)
            return candidates;

        OrderedSet<IEntity> forcedCandidates = [];
        foreach (var targetId in forced)
        {
            var target = _state.Get(targetId);
            // The candidates are tiles in this case, so a forced unit must be looked up by its
            // main tile.
            if (wantsTiles) target = target.GetMainTile(_state);
            if (target != null && candidates.Contains(target)) forcedCandidates.Add(target);
        }
        return forcedCandidates;
    }

    private OrderedSet<IEntity> GetCandidatesInReach(IEntity caster, List<IEntity> casterTiles, in TargetingOptions options, Range range, bool wantsTiles)
    {
        // Comes first because range has no influence when the caster is the target.
        if (Holds(options, TargetingRule.TargetIsCaster)) return wantsTiles ? new(casterTiles) : new(caster);
        OrderedSet<IEntity> candidates;
        if (options.IsMachineTargeting) candidates = wantsTiles ? [] : _battleQuery.GetAllAliveMachines();
        else if (wantsTiles) candidates = GetTilesInRange(casterTiles, options, range);
        else
        {
            candidates = GetUnitsInRange(caster, casterTiles, options, range);
            // Machines are added wherever they stand; only the units are limited by range.
            if (options.IsActorTargeting) candidates.AddRange(_battleQuery.GetAllAliveMachines());
        }
        // The caster is added after the range lookup, so it is a candidate even when the range is
        // negative and yields nothing. The set absorbs the duplicate if the lookup already
        // included it.
        if (!options.CanTargetCaster) return candidates;
        if (wantsTiles) candidates.AddRange(casterTiles);
        else candidates.Add(caster);
        return candidates;
    }

    private OrderedSet<IEntity> GetTilesInRange(List<IEntity> casterTiles, in TargetingOptions options, Range range)
    {
        bool onlyWalkable = !Holds(options, TargetingRule.AllowUnwalkableTargetTile);
        OrderedSet<IEntity> tiles;
        // The order of the checks matters: a negative range wins over the whole board, and an
        // adjacent-only range is handled before TargetIsAtRange is considered.
        if (range.Value < 0) return [];
        if (range.WholeBoard) tiles = _battleQuery.GetAllTiles();
        else if (range.Value == 0) tiles = options.CanTargetCaster ? new(casterTiles) : [];
        else if (range.OnlyAdjacent) tiles = _battleQuery.GetAdjacentTiles(casterTiles, onlyWalkableTiles: onlyWalkable);
        else if (Holds(options, TargetingRule.TargetIsAtRange)) tiles = _battleQuery.GetTilesAtDistance(casterTiles, range.Value);
        else tiles = _battleQuery.GetSurroundingTiles(casterTiles, range.Value, onlyWalkable: onlyWalkable, includeCenter: options.CanTargetCaster);
        // The whole board, distance and zero range lookups are not told to skip unwalkable tiles,
        // so they are removed here.
        if (onlyWalkable) tiles.RemoveWhere(tile => !tile.IsWalkable());
        return tiles;
    }

    private OrderedSet<IEntity> GetUnitsInRange(IEntity caster, List<IEntity> casterTiles, in TargetingOptions options, Range range)
    {
        if (range.Value < 0) return [];
        if (range.WholeBoard) return _battleQuery.GetAllAliveUnits();
        if (range.Value == 0) return options.CanTargetCaster ? new(caster) : [];
        if (range.OnlyAdjacent) return _battleQuery.GetAdjacentUnits(casterTiles);
        if (Holds(options, TargetingRule.TargetIsAtRange)) return _battleQuery.GetUnitsAtDistance(casterTiles, range.Value);
        return _battleQuery.GetSurroundingUnits(casterTiles, range.Value, includeCenter: options.CanTargetCaster);
    }

    private bool HasFreeTilesInRange(int minAmount, IEntity? casterTile, in TargetingOptions options, Range range)
    {
        foreach (var tile in GetTilesInRange(ToList(casterTile) ?? _nowhere, options, range))
        {
            // Only free tiles lower the count. With a minimum of 2, the first free tile leaves 1
            // and the second leaves 0, which ends the search early.
            if (IsFree(tile) && --minAmount <= 0) return true;
        }
        // Reached with a minimum of zero or less when no tile is free, which still counts as
        // enough.
        return minAmount <= 0;
    }
}
