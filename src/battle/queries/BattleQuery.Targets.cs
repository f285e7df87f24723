/*
 * Decides what a unit can attack and from where, and which tiles it threatens. Rules about single
 * targets are asked of _attack, and searches over all movement tiles of _damagePrediction. The
 * methods here combine these answers: they choose the best tile or the main reason for failure,
 * build the zone of terror of a unit and merge those of a player. Checks for summoned units work
 * from a unit id and a tile, with the parent entity used to find enemies.
 */
using KalnCore;

namespace KalnBattle;

// Targets, tiles to attack from, zones of terror, and the reach of summoned units
public partial class BattleQuery
{
    /// <summary>
    /// Collects the targets from all movement tiles and then looks for the defender, so asking
    /// about many defenders one by one repeats the whole search.
    /// </summary>
    public bool CanBeAttackedFromAnyMovementTile(IEntity attacker, IEntity defender, ActiveAbilityType abilityType) =>
        GetAllValidTargetsFromAllPossibleMovementTiles(attacker, abilityType).AllTargets.Contains(defender);

    public IEntity? GetBestTileToAttackFrom(IEntity attacker, IEntity defender, ActiveAbilityType abilityType)
    {
        OrderedSet<IEntity> tiles;
        // For regular attacks, only the tiles with the top scores compete. For other abilities
        // there is no such preselection, and all reachable tiles do. In both cases _attack makes
        // the final choice.
        if (StaticBattleRules.ActiveAbility.IsRegularAttack(abilityType))
        {
            tiles = GetHighestAttackTilesForNormalAttack(attacker, defender, abilityType);
        }
        else
        {
            tiles = GetMovableTilesFor(attacker);
            // Staying in place must be a candidate too, even when the movement search does not
            // list the current tile.
            tiles.Add(attacker.GetMainTile(_state));
        }
        return _attack.GetBestTileToAttackFrom(attacker, tiles, defender, abilityType);
    }

    public bool CanAttackAnyUnitFromAnyTileWithAnyAbility(IEntity unit) => _damagePrediction.CanAttackAnyUnitFromAnyTileWithAnyAbility(unit);

    /// <summary>Why the target cannot be attacked from any tile that the attacker can reach. The most informative reason is chosen; a valid result means that one tile is enough.</summary>
    public IBrokenTargetingRule GetMainInvalidTargetReasonForAllMovementTiles(
        IEntity attacker, IEntity targetUnitOrTile, ActiveAbilityType activeAbilityType)
    {
        // Null means that no position has been examined yet.
        IBrokenTargetingRule? main = null;
        foreach (var position in GetMovablePositionsFor(attacker))
        {
            var reason = GetInvalidTargetReason(attacker, position, targetUnitOrTile, activeAbilityType);
            if (reason.IsValid()) return reason;
            // The first reason is always taken. A later one replaces it only when it is more
            // important, so the earlier reason wins a tie.
            if (main == null || reason.IsMoreImportantThan(main)) main = reason;
        }
        // Without any movable position the loop does not run, and callers get this instance
        // instead of null.
        return main ?? NoBrokenTargetingRule.Instance;
    }

    public IBrokenTargetingRule GetInvalidTargetReason(
        IEntity attacker, IEntity? attackerTile, IEntity? targetUnitOrTile, ActiveAbilityType activeAbilityType) =>
        _attack.GetInvalidTargetReason(attacker, attackerTile, targetUnitOrTile, activeAbilityType);
    public IBrokenTargetingRule GetInvalidTargetReason(
        IEntity attacker, List<IEntity> attackerTiles, IEntity targetUnitOrTile, ActiveAbilityType activeAbilityType) =>
        _attack.GetInvalidTargetReason(attacker, attackerTiles, targetUnitOrTile, activeAbilityType);
    public IBrokenTargetingRule GetInvalidTargetReason(
        IEntity attacker, UnitPosition attackerPosition, IEntity? targetUnitOrTile, ActiveAbilityType activeAbilityType) =>
        _attack.GetInvalidTargetReason(attacker, attackerPosition, targetUnitOrTile, activeAbilityType);
    public IBrokenTargetingRule GetInvalidCasterReason(IEntity attacker, IEntity? attackerTile, ActiveAbilityType activeAbilityType) =>
        _attack.GetInvalidCasterReason(attacker, attackerTile, activeAbilityType);
    public bool HasValidTargets(IEntity attacker, UnitPosition attackerPosition, ActiveAbilityType abilityType) =>
        _attack.HasValidTargets(attacker, attackerPosition, abilityType);
    public bool IsValidTarget(IEntity attacker, UnitPosition attackerPosition, IEntity target, ActiveAbilityType abilityType) =>
        _attack.IsValidTarget(attacker, attackerPosition, target, abilityType);
    public ValidTargets GetValidTargets(IEntity unit, UnitPosition from, ActiveAbilityType abilityType) => _attack.GetValidTargets(unit, from, abilityType);
    /// <summary>
    /// The position is built from this one tile only. Callers that have a full position should use
    /// the overload above.
    /// </summary>
    public ValidTargets GetValidTargets(IEntity unit, IEntity from, ActiveAbilityType abilityType) =>
        GetValidTargets(unit, new UnitPosition(from), abilityType);
    public bool IsGuaranteedToHaveNoValidTargetsOnBoard(IEntity unit, ActiveAbilityType abilityType) =>
        _attack.IsGuaranteedToHaveNoValidTargetsOnBoard(unit, abilityType);
    public ValidTargets GetAllValidTargetsFromAllPossibleMovementTiles(IEntity unit, ActiveAbilityType abilityType, bool ignoreMovementFlag = false) =>
        _damagePrediction.GetAllValidTargetsFromAllPossibleMovementTiles(unit, abilityType, ignoreMovementFlag);
    /// <summary>
    /// Does the search through an enumerator that the caller has to advance. Its items can be null,
    /// and movement flags are respected.
    /// </summary>
    public IEnumerator<ValidTargets?> GetAllValidTargetsFromAllPossibleMovementTilesInSteps(IEntity unit, ActiveAbilityType abilityType) =>
        _damagePrediction.GetAllValidTargetsFromAllPossibleMovementTilesInSteps(unit, abilityType, ignoreMovementFlag: false);

    public ZoneOfTerror GetZoneOfTerror(IEntity unit)
    {
        // A stationary unit threatens only what it reaches from its present position. This is
        // checked before the number of tiles, so stationary units with several tiles still get a
        // zone.
        if (unit.HasTrait(UnitTrait.Stationary))
            return new() { Unit = unit, AttackableTilesNormal = _attack.GetAllTilesInNormalAttackRange(unit, unit.GetUnitPosition(_state)) };
        if (unit.IsMultiTileUnit())
        {
            _logger.Log("BattleQuery: Trying to get ZoneOfTerror for a multi-tile unit (not supported)", LogTopic.BattleLogic, LogLevel.Error);
            return new();
        }
        if (unit.IsMachine()) return GetMachineZoneOfTerror(unit);

        // These tiles disregard movement flags and bonus conditions. Special movement is also left
        // out for units that are not ranged, unless they have the teleporting effect, whether it
        // is active or not.
        var tiles = GetTilesToStrikeFrom(unit);
        // The unit can also strike without moving. The tile has to be added before the range
        // queries, which start from this set.
        tiles.Add(unit.GetMainTile(_state));
        // Both range queries receive this same object, and it is then kept in the zone.
        Footholds footholds = new(unit, _state);
        return new()
        {
            Unit = unit,
            AttackableTilesNormal = _attack.GetAllTilesInNormalAttackRange(unit, tiles, footholds),
            AttackableTilesSpecial = _attack.GetAllTilesInAbilityRange(unit, tiles, includeNormalAttack: false, footholds),
            MovableTiles = tiles,
            Footholds = footholds,
        };
    }

    /// <param name="range">Replaces the unit's movement range.</param>
    internal OrderedSet<IEntity> GetTilesToStrikeFrom(IEntity unit, int? range = null) => GetMovableTilesFor(unit, ignoreFlags: true, new MovementOptions
    {
        OverrideRange = range,
        IsDangerZone = true,
        IgnoreBonusConditions = true,
        IgnoreSpecialMovement = !unit.IsRanged() && !unit.HasEffect(_state, EffectType.FlarretsStrike_TeleportingIn, onlyActive: false),
    });

    /// <summary>
    /// Machines get only special tiles, without normal or movable ones, so these sets stay unset
    /// for the merge to deal with.
    /// </summary>
    public ZoneOfTerror GetMachineZoneOfTerror(IEntity machine) =>
        new() { Unit = machine, AttackableTilesSpecial = _attack.GetAllTilesInAbilityRange(machine, includeNormalAttack: false) };

    /// <summary>
    /// Merges the zones of all living units and machines of the player.
    /// </summary>
    public ZoneOfTerror GetZoneOfTerror(EntityId playerId)
    {
        ZoneOfTerror zone = new();
        foreach (var unit in GetAllAliveUnits(playerId)) zone.Merge(GetZoneOfTerror(unit));
        foreach (var machine in GetAllAliveMachines(playerId)) zone.Merge(GetMachineZoneOfTerror(machine));
        // Sets that no merged zone has filled are still null, for example when the player has no
        // units left. Callers of this overload get empty sets instead.
        zone.AttackableTilesNormal ??= [];
        zone.AttackableTilesSpecial ??= [];
        zone.MovableTiles ??= [];
        return zone;
    }

    /// <summary>
    /// Tries each tile that the summoned unit could move to from the given one and stops at the
    /// first with a target in range.
    /// </summary>
    public bool HasSummonTargetInAttackRangeAndMovementRangFromTile(IEntity parent, string unitId, IEntity tile)
    {
        foreach (var movableTile in _movement.GetSummonMovableTilesFromTile(unitId, tile))
        {
            if (HasSummonTargetInAttackRangeAtTile(parent, unitId, movableTile)) return true;
        }
        return false;
    }

    /// <summary>
    /// The summoned unit is known only by its id, so the parent is used to find the enemy. Only the
    /// one nearest to the tile is tested.
    /// </summary>
    public bool HasSummonTargetInAttackRangeAtTile(IEntity parent, string unitId, IEntity tile) =>
        IsTargetInAttackRangeForSummon(parent, unitId, tile, GetNearestEnemy(parent, new UnitPosition(tile)));

    public bool IsTargetInAttackRangeForSummon(IEntity parent, string unitId, IEntity tile, IEntity? target)
    {
        if (target == null) return false;
        int range = GetUnitMaxRange(unitId);
        // With a range of 3, a target at distance 3 passes on to the next checks and one at
        // distance 4 fails.
        if (range < GetDistance(tile, target)) return false;
        // Next to an enemy, ranged units can attack only adjacent targets, too.
        if (!AreEntitiesAdjacent(tile, target) && (range == 1 || GetAdjacentEnemies(tile, parent).Count > 0)) return false;
        // Each tile of the target must be in clear view; a single obscured one is enough to fail.
        foreach (var targetTile in target.GetTiles(_state))
        {
            if (_movement.GetTilesObscuringTerrain(tile, targetTile, blockingElevationDifference: 2).Count > 0) return false;
        }
        // Longer ranges are done at this point. A range of 1 also needs a main tile to hit and an
        // elevation difference that melee attacks can overcome.
        return range != 1 || target.GetMainTile(_state) is { } foot && DamageCalculations.CanMeleeAttackOverElevationDifference(tile, foot);
    }

    /// <summary>Whether any of the unit's abilities reaches the tile; always true for units with several tiles.</summary>
    public bool IsTileInRangeOfAnyAbility(IEntity unit, IEntity tile) =>
        unit.IsMultiTileUnit()
        || _attack.GetAllTilesInAbilityRange(unit, new OrderedSet<IEntity>(unit.GetMainTile(_state)), includeNormalAttack: true).Contains(tile);

    /// <summary>The tiles with the highest score. A difference of less than one point does not matter.</summary>
    private OrderedSet<IEntity> GetHighestAttackTilesForNormalAttack(IEntity attacker, IEntity target, ActiveAbilityType abilityType)
    {
        OrderedSet<IEntity> highest = [];
        // The zero does not act as a minimum: the first tile is accepted whatever its score, even
        // a negative one, because the set is still empty.
        var best = Fix64.Zero;
        foreach (var (tile, prediction) in _damagePrediction.GetAllPredictionsToAttack(attacker, target))
        {
            // The score is the utility of the attack plus the average health damage.
            var score = _movementDamageSuggestionUtility.EvaluateAttack(
                UtilityAttackCase.ForDamagePrediction(attacker, tile, target, prediction, abilityType)) + prediction.HealthDamage.Avg;
            var lead = score - best;
            // A tile that leads by more than one point discards the tiles so far and sets a new
            // standard.
            if (highest.Count == 0 || lead > Fix64.One)
            {
                highest.Clear();
                highest.Add(tile);
                best = score;
            }
            else if (Fix64.Abs(lead) < Fix64.One)
            {
                // The best score stays that of the tile which opened the set, so close scores
                // cannot raise it bit by bit. With 5, 5.8 and 6.2, the second tile joins the
                // first, but the third leads 5 by 1.2 and replaces both.
                highest.Add(tile);
            }
        }
        return highest;
    }
}
