/*
 * Answers lookups about tiles, units, machines and players from dictionaries that are keyed by
 * entity id, by collider or by board coordinates. AddTile, AddMachinePlatform and AddPlayer fill
 * the lookups for tiles, platforms and local humans, while views of units and machines are
 * registered where they are created. A tap goes from the scene object that was hit through
 * TileByObject or MachinePlatformByObject to an entity of the simulation. Players and tiles have
 * to be added before the units that belong to them, because ownership and feet are looked up while
 * a unit is being added. The rest passes requests on to the board, the camera and the HUD.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// Questions about views, tiles and players, and actions that are passed on to the board
public sealed partial class KalnGameViews
{
    /// <summary>
    /// While a draft runs, the drafting player comes first; the current player is used only when
    /// there is no drafting player.
    /// </summary>
    public EntityId CurrentPlayerEntityId => _matchView.CurrentDraftingPlayerId ?? _matchView.CurrentPlayerId;
    public IEntity? CurrentPlayerEntity => _state.Get(CurrentPlayerEntityId);

    /// <summary>
    /// Looks for a tile first, then for a unit and last for a machine. No source is passed on, so a
    /// miss gives null without a log entry.
    /// </summary>
    public IBoardElementView? GetBoardElementView(EntityId id) => (IBoardElementView?)GetTileView(id) ?? GetActor(id);
    public TileView? GetTileView(EntityId id) => _tileViews.GetValueOrDefault(id);
    public TileView? GetTileViewAt(int column, int row) => _boardView?.GetLogicalTileAt(column, row);
    public TileView? GetTileViewAt(AxialCoordinate coordinate) => GetTileViewAt(coordinate.Column, coordinate.Row);
    /// <summary>
    /// Takes the column and row as they are drawn, whereas GetTileViewAt takes the logical ones.
    /// AddTemporaryUnit uses this one and then places its unit at the tile's LogicalPosition.
    /// </summary>
    public TileView? GetTileViewAtVisualPosition(int column, int row) => _boardView?.GetVisualTileAt(column, row);

    /// <summary>
    /// Keeps the length and order of position.Tiles: a tile without a PositionComponent or without
    /// a view leaves a null entry in the list, which ShowBothSides filters out with OfType. If
    /// Tiles is null, the list is empty.
    /// </summary>
    public List<TileView> GetTileViews(UnitPosition position) =>
        position.Tiles?.ConvertAll(tile => (tile.GetComponent<PositionComponent>() is { } at ? GetTileViewAt(at.Column, at.Row) : null)!) ?? [];

    /// <summary>
    /// Skips unknown ids, so the result can be shorter than the input. TryCreateUnitView relies on
    /// that and compares the two counts to notice missing tiles.
    /// </summary>
    public List<TileView> GetTileViews(IReadOnlyList<EntityId> ids)
    {
        List<TileView> views = new(ids.Count);
        foreach (var id in ids)
        {
            if (_tileViews.TryGetValue(id, out var view)) views.Add(view);
        }
        return views;
    }

    /// <summary>
    /// Hands out the dictionary's own collection, which follows later changes; GetAllTiles makes a
    /// copy that stays the same while tiles are added.
    /// </summary>
    public IReadOnlyCollection<TileView> GetAllTileViews() => _tileViews.Values;
    public List<TileView> GetAllTiles() => [.. _tileViews.Values];
    public IEntity? GetTileEntityAt(int column, int row) => _coordinatesToTile.GetValueOrDefault(new(column, row));

    /// <summary>Figures hide the tiles behind them, so a figure stands for its own tile.</summary>
    public IEntity? TileByObject(SceneObject? obj)
    {
        if (obj == null) return null;
        // A hit on the ground is answered by the collider that AddTile has registered. Only other
        // objects need the search through the bodies of units and then of placeholders.
        if (_meshToTile.TryGetValue(obj, out var tile)) return tile;
        foreach (var unit in _unitViews.Values)
            // For a moving unit the tile is the one in the simulation, not the one that it is passing.
            if (unit.PooledView?.Body == obj) return _state.Get(unit.Id)?.GetMainTile(_state) ?? (unit.MainTile is { } under ? _state.Get(under.Id) : null);
        // A placeholder is found by its stored coordinates instead of an entity id. Machines are
        // skipped because they stand on a platform and not on a tile.
        foreach (var placeholder in _placeholderUnitViews.Values)
            if (placeholder.PooledView?.Body == obj && !placeholder.IsMachineOfWar) return GetTileEntityAt(placeholder.CoordinatePosition.Column, placeholder.CoordinatePosition.Row);
        return null;
    }

    /// <summary>Finds the unit for a tap on its portrait, or on a forecast, which may hang over the head of a neighbour.</summary>
    private SceneObject? BodyBySign(Vector2 screenPoint) => _hud._status.FindPortrait(screenPoint)?.PooledView?.Body ?? _unitViews.Values.Where(unit => unit.Hud.Value?.IsForecastAt(screenPoint) == true)
        .MaxBy(unit => unit.Hud.Value!.Transform.SiblingIndex)?.PooledView?.Body;

    /// <summary>Finds the unit for a tap on the tick, which hangs over a neighbouring tile.</summary>
    private SceneObject? BodyByTick(Vector2 screenPoint, Camera camera) => _confirmationCheckmark.FindTargetOfTick(screenPoint, camera) is { } place
        ? _unitViews.Values.FirstOrDefault(unit => unit.PooledView is { } view && Vector3.Distance(view.Transform.Position, place) < 1)?.PooledView?.Body
        : null;

    /// <summary>Whether the chosen ability can be aimed at the tile, but not at whoever is drawn over it. A charge is aimed at the tile beside an enemy, and another hero who can still act is chosen by his body.</summary>
    private bool IsAimedBehind(SceneObject figure, SceneObject ground, bool isCovered)
    {
        // Needs a selected unit of the current player and a chosen ability that targets tiles. The
        // ground must be a valid target and the figure must not be one, otherwise the question
        // doesn't arise.
        if (_visualBattleQuery.SelectedUnit is not { } unit || !_visualBattleQuery.IsControlledByCurrentPlayer(unit) || _visualBattleQuery.GetOrSelectedAbility(unit) is not { ActiveAbility: { IsTileTargeting: true } active } ability
            || !CanAttack(ground) || CanAttack(figure)) return false;
        // True if nobody stands on the figure's tile. Otherwise two cases keep the tap on the
        // figure: a charge with an enemy there, or a covering figure that is another usable unit.
        // For example, a usable ally gives false when isCovered is true, but true when isCovered
        // is false.
        return TileByObject(figure)?.GetUnit(_state) is not { } other
            || !(active.IsAimedBeside && other.IsEnemy(unit, _state)) && !(isCovered && other != unit && _visualBattleQuery.GetUsableUnitsFor(CurrentPlayerEntityId).Contains(other));

        // Measured from the unit's acting position. An object that leads to no tile counts as no
        // target.
        bool CanAttack(SceneObject at) => TileByObject(at) is { } tile && _visualBattleQuery.CanAttack(unit, unit.GetActingPosition(_state), tile, ability);
    }

    public IEntity? MachinePlatformByObject(SceneObject? obj)
    {
        // Works like TileByObject, but for machines: first the platform's collider, then the
        // bodies of the machines. Either way the result is the machine's entity, not the platform.
        if (obj == null) return null;
        if (_platformToMachine.TryGetValue(obj, out var platform)) return platform;
        foreach (var machine in _machineViews.Values)
            if (machine.PooledView?.Body == obj) return _state.Get(machine.Id);
        return null;
    }

    public bool HasUnitView(EntityId id) => _unitViews.ContainsKey(id);
    /// <summary>
    /// A unit is pending from AddPendingUnit until AddUnit, AddMachine or ResurrectUnit has created
    /// its view.
    /// </summary>
    public bool HasPendingUnitView(EntityId id) => _pendingUnitViews.ContainsKey(id);
    public StepMessage? GetPendingUnitView(EntityId id) => _pendingUnitViews.GetValueOrDefault(id);
    public IReadOnlyCollection<UnitView> GetAllUnitViews() => _unitViews.Values;
    public IReadOnlyCollection<MachineView> GetAllMachineViews() => _machineViews.Values;

    /// <summary>
    /// A caller that regards a missing view as an error passes its name as sourceIfError. Even then
    /// the miss is logged only if the simulation still knows the entity and it is a unit; for an
    /// entity that is gone the result is a quiet null.
    /// </summary>
    public UnitView? GetUnitView(EntityId id, string? sourceIfError = null)
    {
        var view = _unitViews.GetValueOrDefault(id);
        if (view == null && sourceIfError != null && _state.Get(id) is { } unit && unit.IsUnit())
        {
            _logger.Log(
                "KalnGameViews.GetUnit: cannot find UnitView", LogTopic.BattleVisuals, LogLevel.Error,
                StackDict.New("source", sourceIfError, "unit", unit.ToString(), "isPending", HasPendingUnitView(id), "isBattleOver", IsBattleOver()));
        }
        return view;
    }

    public UnitView? GetUnitViewAt(int column, int row) => GetTileViewAt(column, row)?.GetUnit(this);

    public MachineView? GetMachineView(EntityId id, string? sourceIfError = null)
    {
        var view = _machineViews.GetValueOrDefault(id);
        if (view == null && sourceIfError != null && _state.Get(id) is { } machine && machine.IsMachine())
        {
            _logger.Log(
                "KalnGameViews.GetMachineView: cannot find MachineView", LogTopic.BattleVisuals, LogLevel.Error,
                StackDict.New("source", sourceIfError, "unit", machine.ToString()));
        }
        return view;
    }

    /// <summary>
    /// Asks both lookups without a source, so that a machine isn't reported as a missing unit. Only
    /// when both fail is one error logged, for whatever kind of entity has the id.
    /// </summary>
    public AUnitView? GetActor(EntityId id, string? sourceIfError = null)
    {
        var view = (AUnitView?)GetUnitView(id) ?? GetMachineView(id);
        if (view == null && sourceIfError != null && _state.Get(id) is { } actor)
        {
            _logger.Log(
                "KalnGameViews.GetActor: cannot find UnitView or MachineView", LogTopic.BattleVisuals, LogLevel.Error,
                StackDict.New("source", sourceIfError, "unit", actor.ToString(), "isBattleOver", IsBattleOver()));
        }
        return view;
    }

    // Players
    public EntityId FirstPlayerEntityIdOfHumanOnThisDevice => _humanPlayerEntityIds.Count > 0 ? _humanPlayerEntityIds[0] : EntityId.NO_ENTITY;
    /// <summary>
    /// The order is that of the AddPlayer calls, and the first entry is the one that
    /// FirstPlayerEntityIdOfHumanOnThisDevice returns.
    /// </summary>
    public IReadOnlyList<EntityId> PlayerEntityIdsOfHumansOnThisDevice => _humanPlayerEntityIds;
    public bool IsCurrentPlayerAiControlled => IsPlayerAiControlled(CurrentPlayerEntity);
    public bool IsPlayerAiControlled(EntityId playerEntityId) => IsPlayerAiControlled(_state.Get(playerEntityId));

    /// <summary>
    /// The order of the checks matters. PreventAIControl overrules everything after it, even for
    /// the environment, and an entity without a player component counts as not controlled by the
    /// AI.
    /// </summary>
    public bool IsPlayerAiControlled(IEntity? playerEntity)
    {
        if (playerEntity?.GetPlayerComponent() is not { } player || _gameModeSource.PreventAIControl(player.PlayerId)) return false;
        if (player.Type == PlayerType.Environment) return true;
        // Without auto play a human on this device isn't settled here but falls through to the
        // configuration below. The feature toggle concerns only players who aren't in the list.
        if (_humanPlayerEntityIds.Contains(playerEntity.Id))
        {
            if (IsAutoPlayActive) return true;
        }
        else if (_settings.IsFeatureToggleEnabled(FeatureToggle.ControlsEnemyUnits))
        {
            return false;
        }
        // The player has to be in the configuration, as AI there or as HumanAI in the simulation.
        // A local human of type HumanAI is thus AI controlled even with auto play off; a player
        // who isn't configured is not.
        return _configuration.Player.Players.TryGetValue(player.PlayerId, out var configured)
            && (configured.PlayerType == PlayerType.AI || player.Type == PlayerType.HumanAI);
    }

    /// <summary>
    /// Not just the opposite of IsPlayerAiControlled: for an id without an entity both are false,
    /// and PreventHumanControl can also make both false.
    /// </summary>
    public bool IsPlayerHumanControlled(EntityId playerEntityId) =>
        _state.Get(playerEntityId) is { } player && !(player.GetPlayerComponent() is { } component && _gameModeSource.PreventHumanControl(component.PlayerId))
        && !IsPlayerAiControlled(player);

    public bool IsPlayerEnvironment(EntityId playerEntityId) => _state.Get(playerEntityId)?.GetPlayerComponent()?.Type == PlayerType.Environment;

    /// <summary>
    /// Leaves out the player himself, so with one human on this device the question about that
    /// human gives false. Only another local human who is his friend makes it true.
    /// </summary>
    public bool IsPlayerAlliedToHuman(EntityId playerEntityId)
    {
        foreach (var human in _humanPlayerEntityIds)
        {
            if (human != playerEntityId && _state.Get(human).IsFriend(_state.Get(playerEntityId), _state)) return true;
        }
        return false;
    }

    /// <summary>
    /// A player without a team is treated as part of the environment here, while GetPlayerInfo
    /// falls back to Team1_Default.
    /// </summary>
    public bool IsPlayerFriendOfDeviceOwner(PlayerId playerId) => IsPlayerFriendOfDeviceOwner(playerId, _state.GetTeam(playerId)?.TeamId ?? TeamId.Environment);
    public bool IsPlayerFriendOfDeviceOwner(PlayerId playerId, TeamId teamId) => _gameModeSource.IsPlayerIndexFriend(playerId, teamId);

    /// <summary>
    /// Always gives a complete answer: without an entity the player id is the default value and the
    /// team is Team1_Default, and the friend flag is worked out from those two.
    /// </summary>
    public (PlayerId PlayerId, TeamId TeamId, bool IsFriend) GetPlayerInfo(EntityId playerEntityId)
    {
        var player = playerEntityId == EntityId.NO_ENTITY ? null : _state.Get(playerEntityId);
        var playerId = player.GetPlayerComponent()?.PlayerId ?? default;
        var teamId = player == null ? TeamId.Team1_Default : _state.GetTeam(player)?.TeamId ?? TeamId.Team1_Default;
        return (playerId, teamId, IsPlayerFriendOfDeviceOwner(playerId, teamId));
    }

    // Entities that the stream adds to the board
    public void AddPlayer(EntityId playerEntityId, PlayerId playerId)
    {
        // Has to happen before the player's units are added, because AddUnit and AddMachine treat
        // units of owners who aren't in this list as those of an enemy.
        if (_configuration.Player.Players.TryGetValue(playerId, out var player) && player.PlayerType == PlayerType.Human) _humanPlayerEntityIds.Add(playerEntityId);
    }

    /// <summary>
    /// Binds a tile that the board already has to its entity. The board, the tile at these
    /// coordinates and the entity in the simulation must exist by now.
    /// </summary>
    public void AddTile(EntityId tileId, int column, int row, bool isTerritory)
    {
        var view = _boardView!.GetLogicalTileAt(column, row)!;
        view.Id = tileId;
        if (_settings.IsFeatureToggleEnabled(FeatureToggle.ShowBoardInfo)) view.ShowDebugInfo();
        if (isTerritory) view.ShowTerritoryEffect(TerritoryEffectState.Neutral);
        _tileViews[tileId] = view;
        var tile = _state.Get(tileId)!;
        _meshToTile[view.HexCollider] = tile;
        _coordinatesToTile[new(column, row)] = tile;
        // The calls that hide marks reach only tiles that are registered at that time, so a tile
        // that comes later has to be hidden here.
        if (AreMarksHidden) view.ForceHideAllOverlaysVisibility(true);
    }

    /// <summary>
    /// Does nothing if the board has no such platform or the simulation doesn't know the entity.
    /// Otherwise the platform's collider leads taps to the machine, even while the platform is
    /// still empty.
    /// </summary>
    public void AddMachinePlatform(EntityId id, MachineOfWarPosition position)
    {
        if (_boardView?.GetMachinePlatform(position) is not { } platform || _state.Get(id) is not { } entity) return;
        platform.Setup(id);
        _platformToMachine[platform.Collider] = entity;
        if (HasMachinesOfWar && _cameraMovement != null) _cameraMovement.Reach(platform.GetPosition(), isTaken: false);
    }

    public void AddPendingUnit(EntityId id, StepMessage addMessage) => _pendingUnitViews[id] = addMessage;
    public void AddGlobalVisual(AbilityVisualsActions visual) => _globalVisuals.Add(visual);
    public void RemoveGlobalVisual(AbilityVisualsActions visual) => _globalVisuals.Remove(visual);

    /// <summary>
    /// Needs two passes, because the largest value must be known before the units refresh. With
    /// armour of 3, 8 and 5 the match view gets 8, and then all three are updated; without units it
    /// gets 0.
    /// </summary>
    public void UpdateFixedArmorScaleValue()
    {
        var largest = 0;
        foreach (var view in _unitViews.Values) largest = Math.Max(largest, view.FixedArmor);
        _matchView.UpdateMaxFixedArmorInBattle(largest);
        foreach (var view in _unitViews.Values) view.UpdateFixedArmor();
    }

    public void SpotlightUnit(EntityId unitId)
    {
        if (GetUnitView(unitId) is { } view && _look.Setup.UnitSpotlightPrefab is { } template)
            _widgetPool.GetInstance(GuiId.GameHud, template, _unitSpotlightHolder.Transform).Show(view.Position);
    }

    public void HandleUnitHealthChanged(EntityId unitId, int remainingHp) => _hud.HandleUnitHealthChanged(unitId, remainingHp);

    // The battle as a whole
    public bool IsInspectOnly => _gameModeSource.Options.OnlyAllowInspection;
    public bool HideBossHealthInUnitBar => _gameModeSource.Options.HideBossHealthInUnitBar;
    public bool UseSyncPvpEnemyTurnInputState => _gameModeSource.Options.UseSyncPvpEnemyTurnInputState;
    /// <summary>
    /// Without a query the battle counts as over.
    /// </summary>
    public bool IsBattleOver() => _visualBattleQuery?.IsBattleFinishedInVisuals() ?? true;
    public void CheatFinishBattle(BattleEndReason reason) => CheatFinishBattleAction?.Invoke(reason);
    public Replay? GetRecordedReplay() => _replayProvider?.GetRecordedReplay();
    public void SaveTempReplayToFile() => _replayProvider?.SaveTempReplayToFile();

    // The board
    public void ShowTreasureBeachWave(GroupMessage group, Action onFinished) => _boardView!.ShowTreasureBeachWave(group, onFinished);
    public void ShowRarityCapTransformation(GroupMessage group, Action onFinished) => _boardView!.ShowRarityCapTransformation(group, onFinished);
    public void ShowPickUnit(GroupMessage group, Action onFinished) => _boardView!.ShowPickUnit(group, onFinished);
    public Vector3[] GetBoardCorners() => _boardView!.GetBoardCorners();
    public Rect GetBoardRect() => _boardView!.GetBoardRect();
    public Vector3 GetBoardWorldPoint(Vector2 normalizedPosition, float y = 0, float worldSpaceExpandRect = 0) =>
        _boardView!.GetBoardWorldPoint(normalizedPosition, y, worldSpaceExpandRect);
    /// <summary>
    /// Gives null without a board, unlike the calls above, which need one.
    /// </summary>
    public MachinePlatformView? GetMachineOfWarPlatform(TeamId teamId) => _boardView?.GetMachinePlatform(teamId);

    /// <summary>Makes room for a panel at the lower edge, if the board's settings want that.</summary>
    public void SetDeploymentCameraBottomOffset(float screenHeightPercentage, bool scrollToAdjust)
    {
        // An index outside the list gives no set, and then no camera position is forced.
        var set = _boardConfig.SpawnPointSets.ElementAtOrDefault(_configuration.SpawnPointSetIndex);
        SetCameraBottomOffset(screenHeightPercentage, scrollToAdjust, set is { OverrideDeploymentCameraZ: true } ? set.DeploymentCameraZ : null);
    }

    /// <summary>Shows all units and the places for heroes during the preparation, unless the board's settings want another view. Some units may not be visible yet.</summary>
    /// <param name="showsFarEnd">Whether the far end of the board has to be visible, because waves come from there.</param>
    public void ShowBothSides(float coveredBelow, float coveredAbove, bool showsFarEnd = false)
    {
        if (_cameraMovement == null || _boardConfig.SpawnPointSets.ElementAtOrDefault(_configuration.SpawnPointSetIndex) is { OverrideDeploymentCameraZ: true }) return;
        // Collects the depth of the first player's spawn points and of the tiles below all units.
        // Units are taken from the simulation, so those without a view count too; tiles without a
        // view are dropped.
        var places = _visualBattleQuery.GetSpawnPointsForPlayer(TeamWithPlayerIndex.Team1Player1).Select(point => GetTileViewAt(point.SpawnPoint.Column, point.SpawnPoint.Row))
            .Concat(_state.GetAllWith<UnitComponent>().SelectMany(unit => GetTileViews(unit.GetTiles(_state)))).OfType<TileView>().Select(tile => tile.Position.Z).ToList();
        // The player may have to place a machine there.
        if (HasMachinesOfWar && _boardView?.GetMachinePlatform(TeamId.Team1_Default) is { } platform) places.Add(platform.GetPosition().Z);
        if (showsFarEnd && _tileViews.Count > 0) places.Add(_tileViews.Values.Max(tile => tile.Position.Z));
        // Only the nearest and the farthest row matter: depths of 2, 5 and 9 show the rows from 2
        // to 9. Min and Max would throw on an empty list.
        if (places.Count > 0) _cameraMovement.ShowRows(places.Min(), places.Max(), coveredBelow, coveredAbove);
    }

    public void SetCameraBottomOffset(float screenHeightPercentage, bool scrollToAdjust, int? cameraZ = null)
    {
        if (_cameraMovement != null) _cameraMovement.SetBottomOffset(screenHeightPercentage, scrollToAdjust, cameraZ);
    }

    public void ShowOrHideVignette(bool show)
    {
        if (show) _boardView?.ShowVignette();
        else _boardView?.HideVignette();
    }

    /// <summary>Hides the marks on the tiles. The edges of tiles belong to the ground and stay.</summary>
    public void ForceHideGridOverlay(bool hidden)
    {
        // The grid gets the flag as it is, whereas the options can override it for the other
        // overlays in the call below.
        foreach (var tile in _tileViews.Values) tile.ForceHideGridOverlay(hidden);
        ForceHideAllTileAndUnitAndSelectionOverlays(hidden);
    }

    public void ForceHideAllTileAndUnitAndSelectionOverlays(bool hidden)
    {
        // The options win over the caller: with hidden false and one option on, the overlays stay
        // hidden. Views that are added later hide themselves when they are added.
        hidden |= AreMarksHidden;
        foreach (var tile in _tileViews.Values) tile.ForceHideAllOverlaysVisibility(hidden);
        foreach (var unit in _unitViews.Values) unit.ForceHideAllOverlaysVisibility(hidden);
        _boardView?.ForceHideConfirmationCheckmarkVisibility(hidden);
    }

    private bool HasMachinesOfWar => _gameModeSource.SupportsMachinesOfWar && _gameModeSource.HasUnlockedMachinesOfWar;
    /// <summary>Each of two options hides the marks.</summary>
    private bool AreMarksHidden => _settings.IsFeatureToggleEnabled(FeatureToggle.BattleUI_HideGridOverlay) || _settings.IsFeatureToggleEnabled(FeatureToggle.BattleUI_HideTileAndUnitAndSelectionOverlays);
}
