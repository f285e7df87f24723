/*
 * Creates, registers and disposes the views of units, machines and placeholders. AddUnit and
 * ResurrectUnit go through TryCreateUnitView, which gathers the parts with TryGetModel, checks the
 * feet and calls Init; AddMachine does the same with a platform in place of tiles. Placeholders
 * stand for units that have no entity yet and are kept by unit id. When a local player's real unit
 * arrives, GetNewPooledUnitView takes over the placeholder's model. If a view can't be created,
 * the error is reported by calling onFinished with null.
 */
using System.Diagnostics.CodeAnalysis;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// Adding and removing units, machines and placeholders
public sealed partial class KalnGameViews
{
    /// <summary>
    /// Directions count in steps of a sixth of a turn, so direction 4 is 240 degrees and the
    /// default for a boss equals direction 3.
    /// </summary>
    private const int DegreesPerDirection = 60, DefaultBossRotation = 180;

    /// <summary>
    /// The view is returned and also written to the out parameter, which is set before the spawn
    /// timeline starts, so the caller can already read it when onFinished runs. On failure both are
    /// null and onFinished gets null at once.
    /// </summary>
    public UnitView? AddUnit(
        EntityId unitEntityId, EntityId playerEntityId, EntityId parentId, List<EntityId> unitFeetTileIds, AddUnitOptions options,
        Action<AUnitView?>? onFinished, out UnitView? unitView)
    {
        // Chooses which unit model is asked for in GetUnitModel. Summoned units are never counted
        // as enemy units here, whoever owns them.
        var isPvpEnemyUnit = !_humanPlayerEntityIds.Contains(playerEntityId) && !options.IsSummoned;
        if (!TryCreateUnitView("AddUnit", unitEntityId, playerEntityId, parentId, unitFeetTileIds, isPvpEnemyUnit, options.IsBoss, out unitView, out var model, out var feet))
        {
            onFinished?.Invoke(null);
            return null;
        }
        KalnViewLogger.AddBreadcrumb(LogTopic.BattleVisuals, "Adding unit view of {0} to {1}", unitEntityId, string.Join(", ", unitFeetTileIds));
        // Comes only after the view exists, so a failed attempt leaves the unit pending.
        _pendingUnitViews.Remove(unitEntityId);
        _unitViews[unitEntityId] = unitView;
        if (model.Configuration.PassiveAbilities.Contains(TriggeredAbilityType.FlarretsStrike))
        {
            unitView.PlayTemporaryFade(null, 0.01f);
            unitView.Hud.Value?.HideHealthAndArmorBar(1);
        }
        // The count has to be checked first, since GetDefaultRotationOfUnitAt reads the first
        // foot. An empty list of tile ids gets this far, because no tile is missing from it.
        unitView.Place(feet, model.Visual.FixedSpawn || feet.Count == 0 ? null : GetDefaultRotationOfUnitAt(feet, options.IsBoss, model.Entity));
        unitView.SetAnimatorParameter("IsSummon", options.IsSummoned);
        FinishAdding(unitView, model.Visual, options, onFinished);
        return unitView;
    }

    /// <summary>
    /// Follows the same steps as AddUnit, but the place comes from the team's platform and the view
    /// is kept in _machineViews. Needs the board.
    /// </summary>
    public MachineView? AddMachine(
        EntityId unitEntityId, EntityId playerEntityId, TeamId teamId, AddUnitOptions options, Action<AUnitView?>? onFinished, out MachineView? machineView)
    {
        // Assigned before the first exit, because the local function Fail can't use an out
        // parameter.
        machineView = null;
        if (!TryGetModel("AddMachine", unitEntityId, out var model)) return Fail();
        if (_boardView!.GetMachinePlatform(teamId) is not { } platform)
        {
            LogError("AddMachine: cannot find platform", StackDict.New("team", teamId.ToString()));
            return Fail();
        }
        // Unlike for units, being summoned makes no difference: a machine whose owner isn't a
        // human on this device counts as an enemy's.
        var isHuman = _humanPlayerEntityIds.Contains(playerEntityId);
        machineView = new(
            _pool, GetUnitModel(model.UnitId, !isHuman), GameCamera.MainCamera, _look.Setup, _soundPlayer, _effects, OutlineMultiplier, _stateMachineActions,
            _confirmationCheckmark, _widgetPool, this, _matchView, false, EntityId.NO_ENTITY, platform.MachineOfWarPosition, !isHuman);
        Init(machineView, model, unitEntityId, playerEntityId);
        KalnViewLogger.AddBreadcrumb(LogTopic.BattleVisuals, "Adding machine view of {0}", unitEntityId);
        _pendingUnitViews.Remove(unitEntityId);
        _machineViews[unitEntityId] = machineView;
        machineView.PlaceMachine(platform);
        // Has to follow PlaceMachine, since it reads the position that the machine has on its
        // platform.
        if (_cameraMovement != null) _cameraMovement.Reach(machineView.Position);
        FinishAdding(machineView, model.Visual, options, onFinished);
        return machineView;

        MachineView? Fail()
        {
            onFinished?.Invoke(null);
            return null;
        }
    }

    /// <summary>
    /// Builds a new view for a unit that may still have an old one. It fades in instead of playing
    /// the spawn timeline, and onFinished gets the view when the fade ends.
    /// </summary>
    public UnitView? ResurrectUnit(
        EntityId unitEntityId, EntityId playerEntityId, List<EntityId> unitFeetTileIds, bool isSummoned, int aliveMembers, Action<AUnitView?>? onFinished,
        int visualVariant, out UnitView? unitView)
    {
        var isPvpEnemyUnit = !isSummoned && !_humanPlayerEntityIds.Contains(playerEntityId);
        if (!TryCreateUnitView(
            "ResurrectUnit", unitEntityId, playerEntityId, EntityId.NO_ENTITY, unitFeetTileIds, isPvpEnemyUnit, false, out unitView, out var model, out var feet))
        {
            onFinished?.Invoke(null);
            return null;
        }
        KalnViewLogger.AddBreadcrumb(LogTopic.BattleVisuals, "Adding (resurrected) unit view of {0} to {1}", unitEntityId, string.Join(", ", unitFeetTileIds));
        // The old view goes only after the new one could be created, so a failure leaves it in
        // place. It must also go before the new one is registered, or this call would find and
        // dispose the new view.
        DisposeUnit(unitEntityId);
        _pendingUnitViews.Remove(unitEntityId);
        var view = _unitViews[unitEntityId] = unitView;
        view.Place(feet, model.Visual.FixedSpawn || feet.Count == 0 ? null : GetDefaultRotationOfUnitAt(feet, false, model.Entity));
        view.SetAnimatorParameter("IsSummon", isSummoned);
        view.SetAliveMembers(aliveMembers);
        view.PlayReviveEffect(visualVariant);
        view.PlayFadeIn(() => onFinished?.Invoke(view));
        // Repeated here because this path doesn't go through FinishAdding.
        if (AreMarksHidden) view.ForceHideAllOverlaysVisibility(true);
        view.UpdateActionsAvailableUI();
        return view;
    }

    /// <summary>
    /// Does nothing if the unit has no view.
    /// </summary>
    public void DisposeUnit(EntityId unitId)
    {
        if (GetUnitView(unitId) is { } view) DisposeUnit(unitId, view);
    }

    /// <summary>
    /// Takes the id out only if it still belongs to this very view. If the unit has got a new view
    /// in the meantime, the old one is disposed and the new one stays registered.
    /// </summary>
    public void DisposeUnit(EntityId unitId, UnitView unitView)
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.BattleVisuals, "Disposing unit view of {0}", unitId);
        if (_unitViews.GetValueOrDefault(unitId) == unitView) _unitViews.Remove(unitId);
        unitView.Dispose();
    }

    /// <summary>
    /// Keeps the same rule as DisposeUnit: a newer machine view under the id stays registered.
    /// </summary>
    public void DisposeMachine(EntityId unitId, MachineView machineView)
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.BattleVisuals, "Disposing machine view of {0}", unitId);
        if (_machineViews.GetValueOrDefault(unitId) == machineView) _machineViews.Remove(unitId);
        machineView.Dispose();
    }

    // Placeholders, which are the units that the player places before the battle
    public void AddPlaceholderUnit(string unitId, int column, int row, bool isManual, PlayerId playerId)
    {
        if (!TryGetPlaceholderModel(unitId, out var visual, out var template)) return;
        // Each unit id can have one placeholder. This and the tile are checked before
        // CreatePlaceholder, so that no model is taken from the pool for nothing.
        if (_placeholderUnitViews.ContainsKey(unitId))
        {
            LogError(
                "AddPlaceholderUnit: unit with the id has already been added",
                StackDict.New("unitId", unitId, "column", column, "row", row, "isManual", isManual, "playerId", playerId.ToString()));
            return;
        }
        if (_boardView!.GetLogicalTileAt(column, row) is not { } tile)
        {
            LogError("AddPlaceholderUnit: cannot find tile", StackDict.New("unitId", unitId, "column", column, "row", row));
            return;
        }
        var placeholder = CreatePlaceholder(unitId, visual, template, playerId, false);
        // Without an entity and without a boss only a spawn point can set the rotation: direction
        // 2 gives 120 degrees, and a tile without a spawn point gives 0.
        placeholder.Place(new(column, row), tile.PositionWithOffset, GetDefaultRotationOfUnitAt([tile], false, null) ?? 0);
        Register(unitId, placeholder, isManual);
        KalnViewLogger.AddBreadcrumb(LogTopic.BattleVisuals, "Added placeholder unit {0} to {1}", unitId, placeholder.CoordinatePosition);
    }

    /// <summary>
    /// The id must not have a placeholder yet, since Register accepts an id only once.
    /// </summary>
    public void AddPlaceholderMachine(string unitId, bool isManual, PlayerId playerId, MachineOfWarPosition position)
    {
        if (!TryGetPlaceholderModel(unitId, out var visual, out var template)) return;
        if (_boardView!.GetMachinePlatform(position) is not { } platform)
        {
            LogError("AddPlaceholderMachine: cannot find platform", StackDict.New("Position", position.ToString()));
            return;
        }
        var placeholder = CreatePlaceholder(unitId, visual, template, playerId, true);
        placeholder.PlaceMachine(platform);
        Register(unitId, placeholder, isManual);
        KalnViewLogger.AddBreadcrumb(LogTopic.BattleVisuals, "Added placeholder machine {0}", unitId);
    }

    /// <summary>
    /// The view isn't registered, so RemovePlaceholderUnits doesn't reach it and the caller has to
    /// dispose it. Column and row are the visual ones.
    /// </summary>
    public PlaceholderUnitView? AddTemporaryUnit(string unitId, int column, int row, IBoardElementView? lookAt, PlayerId playerId)
    {
        if (!TryGetPlaceholderModel(unitId, out var visual, out var template)) return null;
        if (GetTileViewAtVisualPosition(column, row) is not { } tile)
        {
            LogError("AddTemporaryUnit: cannot find tile", StackDict.New("unitId", unitId, "column", column, "row", row));
            return null;
        }
        var placeholder = CreatePlaceholder(unitId, visual, template, playerId, false);
        placeholder.Place(tile.LogicalPosition, tile.Position, 0);
        if (lookAt != null) placeholder.PooledView.LookAt(lookAt);
        KalnViewLogger.AddBreadcrumb(LogTopic.BattleVisuals, "Added temporary unit {0} to {1}", unitId, placeholder.CoordinatePosition);
        return placeholder;
    }

    /// <summary>
    /// An id without a placeholder is ignored, and then there is no sound either.
    /// </summary>
    public void RemovePlaceholderUnit(string unitId)
    {
        if (!_placeholderUnitViews.Remove(unitId, out var placeholder)) return;
        placeholder.Dispose();
        _soundPlayer.OnUnitRemoved();
    }

    /// <summary>
    /// Added to the height of the tile, so over a tile at 0.5 the unit floats at 0.75.
    /// </summary>
    private const float LiftOfUnitInHand = 0.25f;
    /// <summary>
    /// Kept from one ShowUnitInHand to the next, so that moving over the board only places it anew.
    /// It isn't among the registered placeholders.
    /// </summary>
    private PlaceholderUnitView? _unitInHand;

    public void ShowUnitInHand(string unitId, PlayerId playerId, AxialCoordinate place)
    {
        // Another unit replaces the one in hand, while the same unit is reused. With nothing in
        // hand this runs as well and forgets the marked place.
        if (_unitInHand?.UnitId != unitId) HideUnitInHand();
        // Outside the board a unit that is already in hand stays where it was last shown.
        if (_boardView!.GetLogicalTileAt(place.Column, place.Row) is not { } tile) return;
        if (_unitInHand == null)
        {
            if (!TryGetPlaceholderModel(unitId, out var visual, out var template)) return;
            _unitInHand = CreatePlaceholder(unitId, visual, template, playerId, false);
            // Taps on the unit in the player's hand are meant for the tile below it.
            _unitInHand.PooledView.Body.SetActive(false);
        }
        _unitInHand.PooledView.SelectionVisualization.SceneObject.SetActive(true);
        var at = tile.PositionWithOffset;
        _unitInHand.Place(place, at with { Y = at.Y + LiftOfUnitInHand }, GetDefaultRotationOfUnitAt([tile], false, null) ?? 0);
    }

    /// <summary>
    /// Can be called at any time: with nothing in hand it only forgets the marked place.
    /// </summary>
    public void HideUnitInHand()
    {
        ForgetMarkedPlace();
        _unitInHand?.Dispose();
        _unitInHand = null;
    }

    /// <summary>
    /// Placeholders whose model was taken over by a real unit have already left the dictionary, so
    /// their models aren't touched here.
    /// </summary>
    public void RemovePlaceholderUnits()
    {
        foreach (var placeholder in _placeholderUnitViews.Values) placeholder.Dispose();
        _placeholderUnitViews.Clear();
    }

    public string? GetPlaceholderUnitAtOrNull(int column, int row)
    {
        foreach (var (id, placeholder) in _placeholderUnitViews)
        {
            // Machines are left out because they stand on a platform and not on a tile.
            if (!placeholder.IsMachineOfWar && placeholder.CoordinatePosition is var at && at.Column == column && at.Row == row) return id;
        }
        return null;
    }

    /// <summary>
    /// Returns the first machine found, or null if there is none.
    /// </summary>
    public string? GetPlaceholderMachineOfWarUnitOrNull()
    {
        foreach (var (id, placeholder) in _placeholderUnitViews)
        {
            if (placeholder.IsMachineOfWar) return id;
        }
        return null;
    }

    public List<PlaceholderUnitView> GetPlaceholderUnitViews() => [.. _placeholderUnitViews.Values];

    /// <summary>The skin that the player has chosen for the unit.</summary>
    public KalnUnitType? GetUnitVisualConfig(string unitId)
    {
        // The id is translated twice, first to the one for the universe and then to the one of the
        // look from the progression. A look that is missing from the universe is logged here, so
        // callers needn't log it again.
        var unitIdForUniverse = _look.Progression.GetVisualUnitId(UnitNamingConventions.GetUnitIdForUniverse(unitId));
        if (_look.Universe.TryGetUnitVisualConfig(unitIdForUniverse, out var visual)) return visual;
        _logger.Log(
            "KalnGameViews: Cannot find unit in Universe", LogTopic.Units, LogLevel.Error, StackDict.New("unitId", unitId, "unitIdForUniverse", unitIdForUniverse));
        return null;
    }

    public UnitConfiguration? GetUnitConfig(string unitId) => _configuration.Units.Find(unit => unit.Id == unitId);

    /// <summary>The rotation in degrees; null leaves the view as it is.</summary>
    public int? GetDefaultRotationOfUnitAt(List<TileView> feet, bool isBoss, IEntity? unit)
    {
        // The first foot decides for the whole unit, so the list must not be empty.
        var at = feet[0].LogicalPosition;
        // A spawn point wins over everything else, for a boss too: direction 5 gives 300 degrees.
        if (_boardView!.GetSpawnPointDefinedForPosition(at.Column, at.Row) is { } spawnPoint) return spawnPoint.Direction * DegreesPerDirection;
        if (!isBoss) return null;
        // A negative direction means that the platform sets none. The boss then keeps the rotation
        // from the simulation, where edge 2 gives 120 degrees, and without that he gets the
        // default.
        if (_boardView!.GetBossPlatformDefinedForPosition(at.Column, at.Row) is { Direction: >= 0 } platform) return platform.Direction * DegreesPerDirection;
        return unit?.GetComponent<UnitComponent>()?.CurrentRotation is { } edge ? (int)edge * DegreesPerDirection : DefaultBossRotation;
    }

    /// <summary>
    /// Read when a view is created and handed to it; without a camera position for the size it is
    /// 1.
    /// </summary>
    private float OutlineMultiplier => _cameraMovement.PositionForSize?.OutlineMultiplier ?? 1;

    /// <summary>
    /// The parts that a view is built from. They are complete only if TryGetModel has returned
    /// true; otherwise the value is the default one with empty fields.
    /// </summary>
    private readonly record struct Model(string UnitId, IEntity Entity, KalnUnitType Visual, UnitConfiguration Configuration, SceneObject Template);

    /// <summary>Finds all parts of a view, or logs which one is missing.</summary>
    private bool TryGetModel(string caller, EntityId unitEntityId, out Model model)
    {
        model = default;
        var entity = _state.Get(unitEntityId);
        var unitId = entity?.GetUnitId() ?? "";
        var visual = GetUnitVisualConfig(unitId);
        // An entity that is missing from the simulation ends here too, and is then logged with an
        // empty unit id.
        if (entity == null || GetUnitConfig(unitId) is not { } configuration)
        {
            LogError(caller + ": cannot find unitConfig", StackDict.New("unitId", unitId, "configIds", string.Join(", ", _configuration.Units.ConvertAll(unit => unit.Id))));
            return false;
        }
        // A missing visual has already been logged by GetUnitVisualConfig.
        if (visual == null || _look.Models.Get(unitId).Value is not { } template) return false;
        model = new(unitId, entity, visual, configuration, template);
        return true;
    }

    /// <summary>
    /// On failure the view is null, and on success the feet match the given ids one to one. The
    /// caller still has to register and place the view.
    /// </summary>
    private bool TryCreateUnitView(
        string caller, EntityId unitEntityId, EntityId playerEntityId, EntityId parentId, List<EntityId> unitFeetTileIds, bool isPvpEnemyUnit, bool isBoss,
        [NotNullWhen(true)] out UnitView? view, out Model model, out List<TileView> feet)
    {
        (view, feet) = (null, []);
        if (!TryGetModel(caller, unitEntityId, out model)) return false;
        var unitModel = GetUnitModel(model.UnitId, isPvpEnemyUnit);
        feet = GetTileViews(unitFeetTileIds);
        // GetTileViews skips unknown ids, so three ids with only two known tiles stop here. Init
        // comes later, so no model has been taken from the pool or from a placeholder yet.
        if (feet.Count != unitFeetTileIds.Count)
        {
            LogError(
                caller + ": cannot find tiles",
                StackDict.New("unitId", model.UnitId, "unitFeetTileIds", string.Join(", ", unitFeetTileIds), "isBattleOver", IsBattleOver()));
            return false;
        }
        view = new(
            _pool, unitModel, GameCamera.MainCamera, _look.Setup, _soundPlayer, _effects, OutlineMultiplier, _stateMachineActions, _confirmationCheckmark,
            _widgetPool, this, _matchView, isBoss, parentId, isPvpEnemyUnit);
        Init(view, model, unitEntityId, playerEntityId);
        return true;
    }

    /// <summary>
    /// Besides looking up the model, this records its level and rank with the runner. Null is a
    /// valid result and is passed on to the view.
    /// </summary>
    private IUnitModel? GetUnitModel(string unitId, bool isPvpEnemyUnit)
    {
        var unitModel = _gameModeSource.GetUnitModel(unitId, isPvpEnemyUnit, isForUnitView: true);
        if (unitModel != null) _runner.AddUnitMetaData(unitId, new(unitModel.GetCurrentProgressionLevel(), unitModel.GetRank()));
        return unitModel;
    }

    /// <summary>
    /// Looked up when the first unit that isn't a friend is initialised, and then kept for the
    /// following ones.
    /// </summary>
    private string? _leader;

    private void Init(AUnitView view, in Model model, EntityId unitEntityId, EntityId playerEntityId)
    {
        // Every owner who isn't a human on this device counts as an enemy here, even an ally. Only
        // local players' units can therefore take over a placeholder's model.
        var pooled = GetNewPooledUnitView(model.UnitId, model.Visual, model.Template, !_humanPlayerEntityIds.Contains(playerEntityId));
        var (playerId, teamId, isFriend) = GetPlayerInfo(playerEntityId);
        view.Create(model.Visual, model.Configuration.Id, pooled, playerId, GetShownTeam(teamId));
        view.Init(
            playerId, isFriend, playerEntityId, unitEntityId, UnitNamingConventions.GetUnitIdWithoutLevel(model.UnitId), _visualBattleQuery, _visualBattleQuery);
        view.IsLeader = !isFriend && model.UnitId == (_leader ??= BattleLeader.Find(_configuration));
        view.InitEntityData(model.Entity);
    }

    /// <summary>The team whose colour the units have on this device. Each player sees his own units in the same colour.</summary>
    private TeamId GetShownTeam(TeamId teamId) => _gameModeSource.GetTeamToShowSpawnpointFor(teamId.GetTeamWithPlayerIndex(TeamPlayerIndex.Player1)).Unfold().TeamId;

    /// <summary>
    /// The last steps that units and machines share. The view must be registered and placed by now,
    /// because looking at a target changes the rotation that placing has set.
    /// </summary>
    private void FinishAdding(AUnitView view, KalnUnitType visual, AddUnitOptions options, Action<AUnitView?>? onFinished)
    {
        view.PlayAddTimeline(visual.PlaySpawnTimeline, visual.WaitForIdleAfterSpawn, onFinished);
        if (options.LookAt != null) view.LookAt(options.LookAt);
        if (options.LookAwayFrom != null) view.LookAwayFrom(options.LookAwayFrom);
        // A call that hid the marks earlier couldn't reach this view.
        if (AreMarksHidden) view.ForceHideAllOverlaysVisibility(true);
    }

    /// <summary>Returns the model for a unit. The player's own units keep the one of their placeholder, so that they don't flicker.</summary>
    private KalnPooledUnitView GetNewPooledUnitView(string unitId, KalnUnitType visual, SceneObject template, bool isEnemyPlayer)
    {
        // The placeholder leaves the dictionary without being disposed, because its model lives on
        // in the new view. If it stayed, RemovePlaceholderUnits would dispose a model that is in
        // use.
        if (!isEnemyPlayer && _placeholderUnitViews.Remove(unitId, out var placeholder)) return placeholder.PooledView;
        var pooled = _pool.Get(template, visual.UnitHudYOffset, UnitNamingConventions.GetUnitIdWithoutLevel(unitId));
        // Only a model fresh from the pool gets a random time; one that was taken over keeps its
        // animation running.
        if (!visual.FixedSpawn) pooled.SetRandomAnimationTime();
        return pooled;
    }

    private bool TryGetPlaceholderModel(string unitId, [NotNullWhen(true)] out KalnUnitType? visual, [NotNullWhen(true)] out SceneObject? template)
    {
        (visual, template) = (null, null);
        // Only logs. Whether the placeholder can be built is decided at the end, where both the
        // visual and the template must be there.
        if (!_look.Models.HasPrefabForUnitId(unitId))
        {
            _logger.Log("No unit prefab found for ID", LogTopic.BattleVisuals, LogLevel.Error, StackDict.New("unitId", unitId));
            Log.Write(LogKind.Warning, "Did you fiddle with your user state and forgot to remove the unit from the lineup?");
        }
        visual = GetUnitVisualConfig(unitId);
        template = _look.Models.Get(unitId).Value;
        return visual != null && template != null;
    }

    /// <summary>
    /// Uses the same colour rule and the same fallback team as Init, so the colour stays the same
    /// when the real unit takes over the model.
    /// </summary>
    private PlaceholderUnitView CreatePlaceholder(string unitId, KalnUnitType visual, SceneObject template, PlayerId playerId, bool isMachineOfWar)
    {
        PlaceholderUnitView placeholder = new();
        placeholder.Create(
            unitId, _pool, template, playerId, GetShownTeam(_state.GetTeam(playerId)?.TeamId ?? TeamId.Team1_Default), OutlineMultiplier, visual.UnitHudYOffset, isMachineOfWar);
        return placeholder;
    }

    private void Register(string unitId, PlaceholderUnitView placeholder, bool isManual)
    {
        // Add throws if the id is already there, so callers must make sure that it is new.
        _placeholderUnitViews.Add(unitId, placeholder);
        if (isManual) _soundPlayer.OnUnitDeploy();
    }

    /// <summary>
    /// Puts the class name in front, so "AddMachine: cannot find platform" is logged as
    /// "KalnGameViews.AddMachine: cannot find platform".
    /// </summary>
    private void LogError<T1, T2, T3, T4, T5>(string message, StackDict<T1, T2, T3, T4, T5> payload) =>
        _logger.Log("KalnGameViews." + message, LogTopic.BattleVisuals, LogLevel.Error, payload);
}
