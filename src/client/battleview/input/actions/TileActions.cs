/*
 * Puts temporary marks on the tiles, units and platforms of the battle view while a player plans a
 * move, an attack, an ability or a deployment. The classes don't call one another. Where rules
 * matter they ask the query what to mark, then fetch the matching view and tell it to change its
 * look. Each class remembers the views, entities or ids it has marked, because its Hide methods
 * work from that record and not from a new query. A lookup that finds no view just leaves that
 * mark out.
 */
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>Raises the bars of a target so that the finger doesn't hide them during a drag.</summary>
public sealed class AttackableTarget(IKalnGameViews views)
{
    private AUnitView? _unitView;

    public void ShowSwipeAttackTarget(IEntity target)
    {
        // The previous unit's bars must go down first: the next line overwrites the only reference
        // to it, and its bars would stay raised.
        HideSwipeAttackTarget();
        _unitView = views.GetUnitView(target.Id);
        _unitView?.DisplayHealthAndArmorBarAboveHead();
    }

    public void HideSwipeAttackTarget()
    {
        _unitView?.DisplayHealthAndArmorBarAtFeet();
        _unitView = null;
    }
}

/// <summary>Marks the target that a second tap will attack.</summary>
public sealed class AttackableTiles(IVisualBattleQuery query, IKalnGameViews views)
{
    /// <summary>
    /// After a call to ShowAttackConfirmation at most one of these two is set: the actor if the
    /// target has one, otherwise the tile.
    /// </summary>
    private AUnitView? _actorView;
    private TileView? _tileView;

    public void ShowAttackConfirmation(IEntity attacker, IEntity target)
    {
        HideAttackConfirmations();
        // A mark on the tile would be hidden by the unit on it, so the unit is marked.
        _actorView = views.GetActor((query.ClickableUnit(target) ?? target).Id);
        if (_actorView != null)
        {
            _actorView.ShowConfirmationCheckmark(query.GetOrSelectedAbility(attacker));
            _actorView.DisplayHealthAndArmorBarInFront();
            return;
        }
        // Reached only when no actor was found. The lookup uses the target itself, not the
        // clickable unit that was tried above.
        _tileView = views.GetTileView(target.Id);
        _tileView?.ShowConfirm(showAsAbility: true);
    }

    public void HideAttackConfirmations()
    {
        // Covers both cases without asking which was shown, since the unused field is null. It can
        // therefore be called when nothing is marked.
        _actorView?.HideConfirmationCheckmark();
        _actorView?.DisplayHealthAndArmorBarAtFeet();
        _tileView?.HideMovementAndConfirmationVisualization();
        (_actorView, _tileView) = (null, null);
    }
}

/// <summary>Marks the tiles to which a unit can move, the way there, and the chosen tile.</summary>
public sealed class MovableTiles(IVisualBattleQuery query, IKalnGameViews views)
{
    /// <summary>
    /// _range holds the tiles within reach, _footprints those on the way. They are separate so that
    /// the way can change while the range stays visible.
    /// </summary>
    private readonly List<TileView> _range = [], _footprints = [];
    /// <summary>
    /// Set only while a chosen tile carries the confirmation mark; null when just the way is shown.
    /// The early returns below use this to tell the two states apart.
    /// </summary>
    private TileView? _destination;
    /// <summary>
    /// _rangeUnit belongs to the range, _unit and _target to the way. _target is the tile passed as
    /// the end of the way, not the target parameter of the methods below.
    /// </summary>
    private IEntity? _rangeUnit, _unit, _target;
    private bool _isAbilityStyle;

    public void ShowMovementTiles(IEntity unit)
    {
        // The range isn't queried again for the same unit. If its reachable tiles may have
        // changed, HideMovementTiles has to be called first, as that clears _rangeUnit.
        if (unit == _rangeUnit) return;
        HideMovementTiles();
        foreach (var tile in query.GetMovableTilesFor(unit))
        {
            if (views.GetTileView(tile.Id) is not { } view) continue;
            view.ShowMove();
            _range.Add(view);
        }
        _rangeUnit = unit;
    }

    public void HideMovementTiles()
    {
        foreach (var view in _range) view.HideMovementAndConfirmationVisualization();
        _range.Clear();
        _rangeUnit = null;
    }

    public void ShowMovementTarget(IEntity unit, IEntity tile, IEntity? target, bool showAsAbilityConfirmation)
    {
        // Style and mark are compared too, so a way already shown without confirmation still gets
        // its mark, and a change of style is still drawn.
        if (unit == _unit && tile == _target && showAsAbilityConfirmation == _isAbilityStyle && _destination != null) return;
        if (_destination == null) HideMovementTarget();
        ShowMovementTargetWithoutConfirmation(unit, tile, target);
        _isAbilityStyle = showAsAbilityConfirmation;
        _destination = views.GetTileView(tile.Id);
        _destination?.ShowConfirm(showAsAbilityConfirmation);
    }

    /// <summary>Marks the tile from which the next target will be attacked. It gets no tick, because a tap on the tile itself would do nothing.</summary>
    public void ShowPlaceToActFrom(IEntity unit, IEntity tile)
    {
        // A null _destination means that the way is already shown without a mark. If the tile does
        // have one, the call goes on to remove it.
        if (unit == _unit && tile == _target && _destination == null) return;
        // Also clears _unit and _target; otherwise the next call would see the same unit and tile
        // and return without drawing. Passing the tile as its own target makes the way include it
        // and highlight it.
        HideMovementTarget();
        ShowMovementTargetWithoutConfirmation(unit, tile, tile);
    }

    /// <summary>Shows the way to the tile. With a target it ends at the tile from which the unit attacks, which is marked.</summary>
    public void ShowMovementTargetWithoutConfirmation(IEntity unit, IEntity? tile, IEntity? target)
    {
        // Without a tile, whatever is shown stays as it is.
        if (tile == null || unit == _unit && tile == _target) return;
        HideFootprints();
        var path = query.GetVisualPathTo(unit, tile);
        var (isTeleporting, isFlying) = (query.IsTeleporting(unit), unit.IsLikeFlying());
        // Index 0 gets no footprints and only gives the direction for index 1. For a path of four
        // tiles the loop covers 1 to 3 with a target, but 1 and 2 without, leaving the last tile
        // free of footprints. Paths of one tile or none draw nothing.
        var last = path.Count - (target != null ? 1 : 2);
        for (var i = 1; i <= last; i++)
        {
            // A skipped tile still serves as path[i - 1], so the next footprints keep their
            // direction.
            if (!path[i].IsWalkable() || path[i].IsWater()) continue;
            var isFinal = target != null && i == last;
            // A teleporting unit doesn't walk the tiles between, so it leaves footprints only on
            // the final one, and none at all without a target.
            if (!isTeleporting || isFinal) ShowFootsteps(path[i], path[i - 1], fromDirectionTile: true, isFlying);
            if (isFinal) ShowFinalMovementTileHighlight(path[i]);
        }
        (_unit, _target) = (unit, tile);
    }

    public void HideMovementTarget()
    {
        _destination?.HideMovementAndConfirmationVisualization();
        HideFootprints();
        // The destination's mark has replaced that of the range, which is restored.
        if (_destination != null && _range.Contains(_destination)) _destination.ShowMove();
        (_destination, _unit, _target) = (null, null, null);
    }

    private void HideFootprints()
    {
        foreach (var view in _footprints)
        {
            view.HideFootprints();
            view.HideFinalMovementTileVisualization();
        }
        _footprints.Clear();
    }

    /// <param name="fromDirectionTile">Whether the footprints lead away from that tile instead of towards it.</param>
    public void ShowFootsteps(IEntity tile, IEntity directionTile, bool fromDirectionTile, bool isFlying)
    {
        if (views.GetTileView(tile.Id) is not { } view || views.GetTileView(directionTile.Id) is not { } other) return;
        // The view is always the tile that receives the footprints; the flag only decides in which
        // direction the edge is read. For a step from path[1] to path[2], the footprints go on
        // path[2], with the edge from path[1] to path[2].
        var (from, to) = fromDirectionTile ? (other, view) : (view, other);
        // A unit that leaves a tunnel has no direction, and darkness may lead to distant tiles.
        Edge? edge = view == other || view.IsTeleportTile() && other.IsTeleportTile() ? Edge.North
            : from.LogicalPosition.ConnectingEdge(to.LogicalPosition) ?? (view.HasEffect(EffectType.Darkness) && other.HasEffect(EffectType.Darkness) ? Edge.North : null);
        // North stands in where no real direction exists. A null edge means that the tiles aren't
        // connected and no such exception applies: no footprints are drawn, and this is logged
        // only for units that don't fly.
        if (edge is { } direction)
        {
            view.ShowFootprints((int)direction, isFlying);
            _footprints.Add(view);
        }
        else if (!isFlying)
        {
            Log.Write(LogKind.Error, $"No connecting edge between tiles at {view.LogicalPosition} and {other.LogicalPosition}");
        }
    }

    /// <summary>Marks the tile from which the unit attacks.</summary>
    public void ShowFinalMovementTileHighlight(IEntity tile)
    {
        if (views.GetTileView(tile.Id) is not { } view) return;
        view.ShowFinalMovementTileVisualization();
        // ShowFootsteps has usually added the view already, but not when it found no edge. The
        // view must be listed either way, or HideFootprints would leave the highlight behind.
        if (!_footprints.Contains(view)) _footprints.Add(view);
    }
}

/// <summary>Marks the tiles that an ability can't reach, with the reason.</summary>
public sealed class ObscuredTiles(IVisualBattleQuery query, IKalnGameViews views, IMatchState state)
{
    private readonly OrderedSet<TileView> _overlays = [];
    /// <summary>
    /// Holds ids instead of views, so the view is looked up again when the effect is removed, and a
    /// unit whose view is gone by then is skipped.
    /// </summary>
    private readonly OrderedSet<EntityId> _units = [];
    private IEntity _unit = null!, _tile = null!;

    public void ShowObscuredTerrainEffectOnTileContent(IEntity unit, IEntity tile) => Show(unit, tile, overlays: null);
    public void ShowObscuredTiles(IEntity unit, IEntity tile) => Show(unit, tile, query.GetObscuredTilesFor);
    public void ShowObscuringReason(IEntity unit, IEntity unitTile) => Show(unit, unitTile, query.GetObscuredTileReasons);

    public void HideObscuredTiles()
    {
        foreach (var view in _overlays) view.HideObscuredOverlayVisualization();
        _overlays.Clear();
        (_unit, _tile) = (null!, null!);
        HideAllObscuredTileEffectsFromUnits();
    }

    public void HideAllObscuredTileEffectsFromUnits()
    {
        foreach (var id in _units) views.GetUnitView(id)?.RemoveViewEffect(ViewEffectType.ObscuredByTerrain);
        _units.Clear();
    }

    private void Show(IEntity unit, IEntity tile, Func<IEntity, IEntity, OrderedSet<IEntity>>? overlays)
    {
        if (unit == _unit && tile == _tile) return;
        HideObscuredTiles();
        (_unit, _tile) = (unit, tile);
        // The units to mark always come from the obscured tiles, even when the overlays show the
        // reasons instead. Tiles without a unit, steppable units and units without a view are
        // passed over.
        foreach (var obscured in query.GetObscuredTilesFor(unit, tile))
        {
            if (obscured.GetUnit(state) is not { } hidden || hidden.IsSteppable() || views.GetUnitView(hidden.Id) is not { } view) continue;
            view.AddViewEffect(ViewEffectType.ObscuredByTerrain);
            _units.Add(hidden.Id);
        }
        // Null comes from ShowObscuredTerrainEffectOnTileContent, which marks the units but no
        // tiles.
        if (overlays == null) return;
        foreach (var shown in overlays(unit, tile))
        {
            if (views.GetTileView(shown.Id) is not { } view) continue;
            view.ShowObscuredOverlayVisualization();
            _overlays.Add(view);
        }
    }
}

/// <summary>Marks the places where units can be deployed.</summary>
public sealed class SpawnPoints(
    IKalnGameViews views, SpawnPointViewDefinition? template, IVisualBattleQuery query, IGameModeSource gameModeSource, SpawnPointViewDefinition? machineTemplate)
{
    private readonly List<TileView> _tiles = [];
    private MachinePlatformView? _platform;

    public void ShowSpawnPoints(TeamWithPlayerIndex player, bool showSpecificPlayerColor, bool onlyUnused, SpawnpointVisibility visibility)
    {
        // Adds to the markers already shown and hides none. The machine's marker is left out when
        // only unused points are wanted.
        foreach (var (point, used) in query.GetSpawnPointsForPlayer(player))
        {
            if (!onlyUnused || !used) ShowSpawnPoint(point.Column, point.Row, showSpecificPlayerColor ? player : null, visibility);
        }
        if (!onlyUnused) ShowMachineOfWarSpawnPoint(player.Unfold().TeamId);
    }

    public void ShowSpawnPoint(int column, int row, TeamWithPlayerIndex? player, SpawnpointVisibility visibility)
    {
        if (template == null || views.GetTileViewAt(column, row) is not { } tile) return;
        // Each tile is handed a marker of its own, so the template is cloned and stays unchanged.
        var marker = EngineObject.Clone(template);
        if (player is { } slot) marker.Show(gameModeSource.GetTeamToShowSpawnpointFor(slot), visibility);
        else marker.ShowDefaultSinglePlayer();
        tile.ShowSpawnPoint(marker.SceneObject);
        _tiles.Add(tile);
    }

    public void ShowMachineOfWarSpawnPoint(TeamId team)
    {
        if (machineTemplate == null || views.GetMachineOfWarPlatform(team) is not { CanShowSpawnPoint: true } platform) return;
        var marker = EngineObject.Clone(machineTemplate);
        marker.ShowDefaultSinglePlayer();
        platform.ShowSpawnPoint(marker.SceneObject);
        _platform = platform;
    }

    public void HideSpawnPoint(int column, int row)
    {
        if (views.GetTileViewAt(column, row) is not { } tile) return;
        tile.RemoveSpawnPoint();
        // The list may hold a tile more than once if its point was shown repeatedly, hence
        // RemoveAll.
        _tiles.RemoveAll(shown => shown == tile);
    }

    public void HideSpawnPoints()
    {
        foreach (var tile in _tiles) tile.RemoveSpawnPoint();
        _tiles.Clear();
        HideMachineOfWarSpawnPoint();
    }

    public void HideMachineOfWarSpawnPoint()
    {
        _platform?.RemoveSpawnPoint();
        _platform = null;
    }
}

/// <summary>Marks the inspected tile, and the tiles at which an ability can be aimed.</summary>
public sealed class TileSelection(IKalnGameViews views, IMatchState state, IVisualBattleQuery query)
{
    /// <summary>
    /// Keyed by the attacker, so that the marks of one unit can be hidden while those of others
    /// remain.
    /// </summary>
    private readonly Dictionary<EntityId, List<IEntity>> _targets = [];
    private readonly List<IEntity> _inspected = [];
    private List<IEntity> _possibleTargets = [];

    public void ShowAsInspected(IEntity? tile) => ShowAimedAt([tile!]);

    /// <summary>Marks all tiles that the inspected unit will hit with its announced attack.</summary>
    public void ShowAimedAt(IEnumerable<IEntity> tiles)
    {
        ResetShowAsInspected();
        // Copied first, so the sequence is enumerated only once and the same tiles can be reset
        // later.
        _inspected.AddRange(tiles);
        foreach (var tile in _inspected) views.GetTileView(tile.Id)?.VisualizeAsInspected();
    }

    public void ResetShowAsInspected()
    {
        _inspected.ForEach(Hide);
        _inspected.Clear();
    }

    public void ShowPossibleAttackTargets(IEntity attacker, IUnitAbility? ability)
    {
        HidePossibleAttackTargets();
        // Earlier marks are gone by now, so an ability that is missing, casts on its user or
        // doesn't aim at tiles leaves none.
        if (ability?.ActiveAbility is not { IsTileTargeting: true, IsSelfCasting: false } active) return;
        _possibleTargets = [.. query.GetAllValidTargetsFromAllPossibleMovementTiles(attacker, active.Type).AllTargets];
        foreach (var target in _possibleTargets)
        {
            if (views.GetTileView(target.Id) is not { } view) continue;
            view.VisualizeAsPossibleAbility();
            // The tile now shows the weaker mark, so hiding a unit's attack targets must no longer
            // touch it. This changes only the lists in _targets, not the one being enumerated.
            RemoveTileViewFromAttackTargets(view);
        }
    }

    public void HidePossibleAttackTargets()
    {
        foreach (var target in _possibleTargets) Hide(target);
        _possibleTargets.Clear();
    }

    public void ShowAttackTargets(IEntity attacker, IUnitAbility ability) => ShowAttackTargets(attacker, attacker.GetActingPosition(state), ability);

    /// <param name="unitTileOrSelectedTile">The tile from which the unit would attack.</param>
    public void ShowAttackTargets(IEntity unit, IEntity unitTileOrSelectedTile, IUnitAbility ability) => ShowAttackTargets(unit, new UnitPosition(unitTileOrSelectedTile), ability);

    public void ShowAttackTargets(IEntity unit, UnitPosition unitPositionOrSelectedPosition, IUnitAbility ability)
    {
        HideAttackTargetsOfUnit(unit);
        if (ability?.ActiveAbility is not { } active) return;
        List<IEntity> tiles = [];
        foreach (var target in query.GetValidTargets(unit, unitPositionOrSelectedPosition, active.Type).AllTargets)
        {
            // Targets that aren't tiles are neither marked nor recorded here.
            if (!target.IsTile()) continue;
            tiles.Add(target);
            ShowAttackTarget(target);
        }
        _targets[unit.Id] = tiles;
    }

    public void ShowAttackTarget(IEntity target)
    {
        if (views.GetTileView(target.Id) is not { } view) return;
        view.VisualizeAsAbilityActivable();
        // The reverse of the step in ShowPossibleAttackTargets: if a tile was a possible target
        // and becomes an attack target, a later HidePossibleAttackTargets won't wipe its new mark.
        // Recording the tile in _targets is left to the caller, as ShowAttackTargets does.
        RemoveTileViewFromPossibleAbilityTargets(view);
    }

    public void HideAttackTargetsOfUnit(IEntity attacker)
    {
        if (_targets.Remove(attacker.Id, out var tiles)) tiles.ForEach(Hide);
    }

    public void HideAllAttackTargets()
    {
        foreach (var tiles in _targets.Values) tiles.ForEach(Hide);
        _targets.Clear();
    }

    // Called when another mark replaces that of the tile
    public void RemoveTileViewFromAttackTargets(TileView tileView)
    {
        foreach (var tiles in _targets.Values) tiles.RemoveAll(tile => tile.Id == tileView.Id);
    }

    public void RemoveTileViewFromPossibleAbilityTargets(TileView tileView) => _possibleTargets.RemoveAll(tile => tile.Id == tileView.Id);

    /// <summary>Does nothing, because the marks on tiles belong to units and are hidden together with those of the units.</summary>
    public void HideSelectedTiles() { }

    private void Hide(IEntity tile) => views.GetTileView(tile.Id)?.HideAdditionalSelectionVisualizations();
}
