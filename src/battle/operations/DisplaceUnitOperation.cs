/*
 * Moves a unit by force, or hurts it when the way is blocked. Execute first finds one destination
 * tile with the finder for the given direction, then checks height, steppables, occupants and
 * temporary tiles, and only then moves the target. A swap takes its own path, since it has two
 * units to move and no tile to search for. Both paths end in EventAndAbilitiesAndEffects, which
 * runs after the positions have changed, so abilities react to the finished move.
 */
namespace KalnBattle;

/// <summary>Pushes, pulls, places or swaps a unit. An obstacle in the way causes knockback damage instead.</summary>
public sealed class DisplaceUnitOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="elevationDifferenceForKnockback">The smallest difference in height that hurts the target.</param>
    /// <param name="vector">The direction and distance, used only for <see cref="DisplaceDirection.AdjacentVector"/>.</param>
    public void Execute(
        IEntity caster, IEntity target, DisplaceDirection direction, int? elevationDifferenceForKnockback, List<IEntity>? tileList, bool applyKnockback,
        KalnVector? vector)
    {
        // A target that can't be displaced takes no knockback either.
        if (!target.IsDisplaceable()) return;
        // Steppables are destroyed instead of moved, whatever the direction.
        if (target.IsSteppable())
        {
            Processor.KillUnit(caster, target, KillUnitOperationOptions.ForSteppable);
            return;
        }
        if (direction == DisplaceDirection.Switch)
        {
            SwitchPosition(caster, target);
            return;
        }

        // The meaning of tileList depends on the direction: tiles to avoid for PushFromBlacklist,
        // candidates in order of preference for PushToPrioritizedTile, and the destination as
        // first entry for Direct. AdjacentVector needs a vector and throws without one.
        var destination = direction switch
        {
            DisplaceDirection.Pull => FindTileToPull(caster, target),
            DisplaceDirection.Push => FindTileToPush(caster, target),
            DisplaceDirection.PushFromBlacklist => FindTileToPushFromBlacklist(target, tileList),
            DisplaceDirection.PushToPrioritizedTile => FindTileToPushToPrioritizedTiles(tileList),
            DisplaceDirection.AdjacentVector => FindTileWithVector(target, vector!.Value),
            DisplaceDirection.Direct => tileList is { Count: > 0 } ? tileList[0] : null,
            DisplaceDirection.PullOnce => FindTileToPullOnce(caster, target),
            _ => throw new ArgumentOutOfRangeException(nameof(direction), direction, null),
        };
        // Finding no tile counts as hitting an obstacle.
        if (destination == null)
        {
            if (applyKnockback) ApplyKnockbackTo(caster, target);
            return;
        }

        // The limit itself already hurts: with 2, a difference of 2 deals damage and 1 doesn't. A
        // null limit turns the check off. The move goes on after this damage.
        if (applyKnockback && elevationDifferenceForKnockback is { } difference
            && destination.GetElevationDifference(target.GetMainTile(State)!) >= difference)
            ApplyKnockbackTo(caster, target);

        // The target crushes a steppable on its destination and is passed as the killer. This must
        // come before the check for an empty tile, or the steppable would block the move.
        if (destination.GetSteppableUnit(State, out var steppable)) Processor.KillUnit(target, steppable, KillUnitOperationOptions.ForSteppable);

        // The target stays where it is. The unit it bumps into is hurt as well, but only if it is
        // the caster's enemy, so pushing a foe into the caster's ally harms just the foe.
        if (!destination.IsEmpty())
        {
            if (!applyKnockback) return;
            ApplyKnockbackTo(caster, target);
            var inTheWay = destination.GetUnit(State);
            if (inTheWay.IsEnemy(caster, State)) ApplyKnockbackTo(caster, inTheWay);
            return;
        }
        // Temporary tiles can be found as a destination, for instance by
        // FindTileToPushFromBlacklist, but they stop the unit like an obstacle.
        if (destination.IsTemporary())
        {
            if (applyKnockback) ApplyKnockbackTo(caster, target);
            return;
        }

        // Must be read before the move, as the triggers need the tiles the unit came from.
        var previousTiles = target.GetTiles(State);
        Processor.SetUnitPosition(target, destination, resetPreviousTile: true);
        EventAndAbilitiesAndEffects(caster, target, previousTiles, destination, isSwitch: false);
    }

    /// <summary>
    /// The amount depends on the victim alone. With no override in the source, a kill is credited
    /// to the caster, and with no ability in it, IsFromAnyAbility is false.
    /// </summary>
    private void ApplyKnockbackTo(IEntity caster, IEntity victim)
    {
        if (!victim.IsTargetable()) return;
        Processor.DealDamage(caster, victim, new DealDamageInfo
        {
            Damage = DamagePrediction.GetKnockback(victim),
            DamageType = DamageType.Physical,
            DamageProfileType = DamageProfileType.Physical,
            IsOutsideAttack = true,
            Source = new DamageSource(caster.Id, null, DamageReason.Knockback, null),
        });
    }

    /// <summary>
    /// A dead unit isn't moved, so the swap becomes a one-way move of the survivor. A multi-tile
    /// caster can't swap, and a temporary tile on either side allows the swap only between friends.
    /// </summary>
    private void SwitchPosition(IEntity caster, IEntity target)
    {
        if (caster.IsMultiTileUnitNoTypeCheck()) return;
        var casterLives = !caster.HasFlag(UnitFlag.Dead);
        var targetLives = !target.HasFlag(UnitFlag.Dead);
        // Both tiles are fetched up front, because after the first move the target's main tile is
        // no longer the one the caster has to go to.
        var casterTile = caster.GetMainTile(State)!;
        var targetTile = target.GetMainTile(State)!;
        if ((casterTile.IsTemporary() || targetTile.IsTemporary()) && !BattleQuery.AreFriends(caster, target, UnitTeamSelectionType.ByCurrentTeam)) return;

        // The units swap tiles. The tile that a dead unit would take is left empty.
        if (targetLives) Processor.SetUnitPosition(target, casterTile, resetPreviousTile: !casterLives);
        // When both live, the caster's old tile already holds the target by now, so it must not be
        // reset. If the target is dead nobody took that tile, and it is cleared.
        if (casterLives) Processor.SetUnitPosition(caster, targetTile, resetPreviousTile: !targetLives);
        // Events wait until both units have moved, so no ability sees a half-finished swap.
        if (targetLives) EventAndAbilitiesAndEffects(caster, target, [targetTile], casterTile, isSwitch: true);
        if (casterLives) EventAndAbilitiesAndEffects(caster, caster, [casterTile], targetTile, isSwitch: true);
    }

    /// <summary>
    /// The position event goes out before any ability reacts. UnitDisplaced is evaluated between
    /// the two general position triggers, and effects are refreshed last, when the reactions are
    /// done.
    /// </summary>
    private void EventAndAbilitiesAndEffects(IEntity caster, IEntity moved, List<IEntity> previousTiles, IEntity newTile, bool isSwitch)
    {
        Events.Action(StepType.ChangePosition, moved.Id, new()
        {
            { TagKey.Unit_Foot_Tile_Id_1, newTile.Id.Int() },
            { TagKey.Is_Last_Tile, 1 },
            { TagKey.Is_Switch, isSwitch ? 1 : 0 },
        });
        List<IEntity> newTiles = [newTile];
        Evaluate(EventTriggerType.UnitPositionChanged_1);
        Evaluate(EventTriggerType.UnitDisplaced);
        Evaluate(EventTriggerType.UnitPositionChanged_2);
        RefreshEffects(RefreshEffectTrigger.UnitPositionChanged);

        void Evaluate(EventTriggerType trigger) =>
            Processor.EvaluateAbilities(caster, caster, moved, previousTiles, newTiles, trigger, null, wasCrit: false);
    }

    /// <summary>
    /// Unlike a push, this gives no preference to free tiles.
    /// </summary>
    private IEntity? FindTileToPull(IEntity caster, IEntity target) => PickAny(BattleQuery.GetPullTiles(caster, target));

    /// <summary>
    /// Only tiles that touch the target qualify. With three of them and one occupied, the draw is
    /// between the two free ones; with all three occupied, one of them is drawn and Execute turns
    /// the push into knockback.
    /// </summary>
    private IEntity? FindTileToPush(IEntity caster, IEntity target)
    {
        var behind = BattleQuery.GetMinimumTiles180Behind(caster, target);
        return PickFreeFirst(behind.FindAll(tile => BattleQuery.AreEntitiesAdjacent(tile, target)));
    }

    private IEntity? FindTileToPullOnce(IEntity caster, IEntity target) =>
        PickFreeFirst(BattleQuery.GetMinimumTiles180Front(caster, target, isReachable: false));

    /// <summary>
    /// Occupied tiles are left out, so a surrounded target yields null and takes knockback without
    /// hurting a neighbour. A null blacklist excludes nothing.
    /// </summary>
    private IEntity? FindTileToPushFromBlacklist(IEntity target, List<IEntity>? blacklist)
    {
        var tiles = BattleQuery.GetAdjacentTiles(target.GetMainTile(State), onlyEmptyOrSteppable: true, onlyWalkableTiles: true, allowTemporary: true);
        return PickAny(blacklist == null ? tiles : tiles.FindAll(tile => !blacklist.Contains(tile)));
    }

    /// <summary>
    /// A single tile is taken even if occupied, which leads to a collision. Among several, the
    /// first free one in list order wins, and null is returned if none is free.
    /// </summary>
    private IEntity? FindTileToPushToPrioritizedTiles(List<IEntity>? tiles) => tiles switch
    {
        null or [] => null,
        [var only] => only,
        _ => tiles.Find(tile => tile.IsEmptyOrSteppable(State)),
    };

    /// <summary>
    /// A vector that leads beyond the neighbouring tiles gives null and so counts as blocked.
    /// Occupancy isn't checked here but in Execute.
    /// </summary>
    private IEntity? FindTileWithVector(IEntity target, KalnVector vector)
    {
        var mainTile = target.GetMainTile(State);
        var tile = BattleQuery.GetTileInDirection(mainTile, vector);
        return tile != null && BattleQuery.IsWalkableTile(tile) && BattleQuery.AreEntitiesAdjacent(tile, mainTile) ? tile : null;
    }

    /// <summary>Picks a tile, a free one if possible. A single tile is taken even if it is occupied.</summary>
    private IEntity? PickFreeFirst(List<IEntity> tiles)
    {
        // With two or more tiles a random number is used even if just one of them is free.
        if (tiles.Count < 2) return PickAny(tiles);
        var free = tiles.FindAll(tile => tile.IsEmptyOrSteppable(State));
        return Draw(free.Count > 0 ? free : tiles);
    }

    /// <summary>Picks a random tile. It draws a number only when there is a choice.</summary>
    private IEntity? PickAny(List<IEntity> tiles) => tiles.Count switch
    {
        0 => null,
        1 => tiles[0],
        _ => Draw(tiles),
    };

    /// <summary>
    /// The list must not be empty. For three tiles the index runs from 0 to 2.
    /// </summary>
    private IEntity Draw(List<IEntity> tiles) => tiles[Random.Next(0, tiles.Count)];
}
