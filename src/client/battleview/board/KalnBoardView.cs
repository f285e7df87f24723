/*
 * Builds a board from its grid of visual tiles and keeps what has to be released with it.
 * LoadTileVisuals enters each tile view in a grid by visual position, and the playable ones also
 * in a second grid by logical position; the look-ups read these grids. The vignette has to be
 * loaded before GetMachineOfWarPlatformData, which reads its markers, and the result of that call
 * feeds LoadMachinePlatforms. Effects for the whole board are loaded once into fields and played
 * on request. Dispose takes down the ground, the vignette, the tiles, the platforms and the
 * level's own objects.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Builds and owns the view of a battle's board.</summary>
public sealed partial class KalnBoardView : IDisposable
{
    private const string Group = "battle";

    private readonly KalnBoardType _visuals = null!;
    private readonly BattleConfigBoardConfiguration _config;
    private readonly BoardPlace _place;
    private readonly BoardBattle? _battle;
    private readonly TileViews _tileViews;
    /// <summary>
    /// Both grids refer to the same view objects. A slot is null until its tile is loaded, and a
    /// logical slot stays null where no playable tile claims it.
    /// </summary>
    private readonly TileView?[,] _visualTileViews, _logicalTileViews;
    private readonly Dictionary<TeamId, MachinePlatformView> _machinePlatformViewsMappedToTeam = [];
    /// <summary>
    /// Holds each platform under its own position, while the map by team keeps just the last one
    /// entered for a team. Disposal therefore goes through this map.
    /// </summary>
    private readonly Dictionary<MachineOfWarPosition, MachinePlatformView> _machinePlatformViewsMappedToPosition = [];
    private SceneObject? _vignetteInstance, _levelSpecificObjectsContainer;
    private AbilityVisualsBase? _treasureBeachWaveInstance, _rarityCapTransformationInstance, _survivalPickUnitVisualsInstance;

    /// <param name="battle">The battle on the board; null where only the board is shown.</param>
    public KalnBoardView(KalnBoardType visuals, BattleConfigBoardConfiguration config, BoardPlace place, BoardBattle? battle = null)
    {
        (_visuals, _config, _place, _battle) = (visuals, config, place, battle);
        _tileViews = new(place.Checkmark);
        _visualTileViews = new TileView[visuals.Width, visuals.Height];
        // Both ends of the range count: playable columns 3 to 12 give 10 logical columns, indexed
        // 0 to 9.
        _logicalTileViews = new TileView[visuals.PlayableMaxCol - visuals.PlayableMinCol + 1, visuals.PlayableMaxRow - visuals.PlayableMinRow + 1];
    }

    /// <summary>
    /// Without a battle the first set of spawn points is used.
    /// </summary>
    private int SpawnPointSetIndex => _battle?.SpawnPointSetIndex ?? 0;
    private bool HasMachinesOfWar => _battle?.Mode.SupportsMachinesOfWar == true;

    // Loading, in this order

    public void LoadTileVisuals()
    {
        // Recipes are prepared before any tile is built. Deleted tiles are left out, and a tile
        // name that occurs many times is prepared once.
        if (Camera.CanRender)
        {
            foreach (var land in FindVignettes()) Recipes.Prepare("", land.guid);
            foreach (var levelObject in _visuals.ObjectsToInstantiate ?? []) Recipes.Prepare("", levelObject.AssetName);
            foreach (var name in _visuals.VisualTiles.SelectMany(column => column.Tile).Where(tile => !tile.IsDeleted).Select(tile => tile.Name).Distinct())
                if (NamingConventions.Board.BoardAssetForTheme(_visuals.Theme, name) is { } tile) Recipes.Prepare("", tile.guid);
        }
        for (var column = 0; column < _visuals.Width; column++)
            for (var row = 0; row < _visuals.Height; row++) LoadTileVisual(_visuals.VisualTiles[column].Tile[row], column, row);
        // This needs a second pass, because a tile's neighbours may be loaded after the tile
        // itself. The list keeps the order of the six edges and holds null where a neighbour lies
        // off the board.
        for (var column = 0; column < _visuals.Width; column++)
            for (var row = 0; row < _visuals.Height; row++)
                _visualTileViews[column, row]?.Marks?.SetNeighbours([.. Neighbours(column, row).Select(next => At(_visualTileViews, next.Column, next.Row)?.Marks)!]);
    }

    /// <summary>Creates the objects that come with this board. Returns the effects for the air over it, or null without any.</summary>
    public BattleAmbientEffects? LoadLevelSpecificObjects()
    {
        // A repeated call replaces the earlier objects instead of adding a second set.
        DeleteLevelSpecificObjects();
        BattleAmbientEffects? ambient = null;
        foreach (var levelObject in _visuals.ObjectsToInstantiate ?? [])
        {
            if (KalnAssets.LoadAsset<SceneObject>("fx_battle_shared", levelObject.AssetName, Group) is not { } template)
            {
                KalnViewLogger.Log("Couldn't load the asset " + levelObject.AssetName, LogTopic.BattleVisuals, LogLevel.Warning);
                continue;
            }
            // The container is created with the first object that could be loaded, so a board
            // without such objects has none.
            _levelSpecificObjectsContainer ??= new("Level specific objects");
            var copy = Place(template, _levelSpecificObjectsContainer.Transform);
            // The parameters are copied into a new list with the vignette's variant added at the
            // end, so the list in the configuration stays unchanged. An object without parameters
            // is not initialized at all, and does not receive the variant either.
            if (levelObject.Parameters is { Count: > 0 } parameters)
                foreach (var initializer in copy.GetInChildren<ILevelSpecificObjectInitializer>(true))
                    initializer.SetupFromParameters([.. parameters, new() { Key = KalnBoardObjectKey.Arrangement, Value = $"{_visuals.VignetteVariant}" }]);
            ambient = copy.GetInChildren<BattleAmbientEffects>(true).FirstOrDefault();
        }
        return ambient;
    }

    /// <summary>
    /// Creates the vignette on the first successful call and reuses it afterwards; its visibility
    /// is decided anew each time. Returns null if no candidate could be loaded.
    /// </summary>
    public SceneObject? LoadVignette()
    {
        if (_vignetteInstance == null)
        {
            var candidates = FindVignettes();
            // The query is lazy: candidates are tried in list order, those without an available
            // bundle are passed over, and loading stops at the first one that succeeds.
            var template = candidates.Where(KalnAssets.IsAssetBundleAvailable).Select(candidate => KalnAssets.LoadAsset<SceneObject>(candidate, Group)).FirstOrDefault(found => found != null);
            if (template == null)
            {
                KalnViewLogger.Log($"There is no prefab {candidates[^1].guid} or {candidates[^2].guid}", LogTopic.BattleVisuals, LogLevel.Warning);
                return null;
            }
            _vignetteInstance = EngineObject.Clone(template, _place.Land.Transform);
            _vignetteInstance.Transform.Position = BoardCenter();
        }
        if (MarketingDebugOptions.ShouldShowVignette()) ShowVignette();
        else HideVignette();
        return _vignetteInstance;
    }

    /// <summary>
    /// Without a battle the search runs with the unknown game mode and without machines of war.
    /// </summary>
    private List<AssetReference<SceneObject>> FindVignettes() =>
        NamingConventions.Board.BattleVignettes(_visuals.Theme, _battle?.Mode.BattleGameMode ?? GameMode.Unknown, HasMachinesOfWar, _config.Width, _config.Height, _visuals.VignetteVariant);

    public void ShowVignette() => _vignetteInstance?.SetActive(true);
    public void HideVignette() => _vignetteInstance?.SetActive(false);
    /// <summary>
    /// The effects are a child of GlobalFx that bears the name of the theme. If there is no such
    /// child, nothing happens.
    /// </summary>
    public void LoadGlobalEffects() => _battle?.GlobalFx.Transform.Find(_visuals.Theme.ToString())?.SceneObject.SetActive(true);
    public void LoadTreasureBeachWave() => LoadGlobalVisual<TreasureBeachBattleWave>(ref _treasureBeachWaveInstance);
    public void LoadRarityCapTransformation() => LoadGlobalVisual<RarityCapTransformationVisuals>(ref _rarityCapTransformationInstance);
    public void LoadPickUnit() => LoadGlobalVisual<SurvivalPickUnitVisuals>(ref _survivalPickUnitVisualsInstance);

    /// <summary>The data of a platform that is to be built.</summary>
    public sealed class MachineOfWarPlatformData
    {
        public TeamWithPlayerIndex TeamWithPlayerIndex;
        public MachineOfWarPosition Position;
        /// <summary>
        /// Filled in from the vignette's marker after the entry has been created. It keeps its
        /// default value if no marker has this position.
        /// </summary>
        public Vector3 WorldPosition;
        public bool CanShowSpawnPoint;
    }

    /// <summary>
    /// Joins two sources by position: the spawn point groups tell which team gets a platform, and
    /// the markers in the vignette tell where it stands in the world. The result is empty without a
    /// vignette or in a mode without machines of war.
    /// </summary>
    public Dictionary<MachineOfWarPosition, MachineOfWarPlatformData> GetMachineOfWarPlatformData()
    {
        Dictionary<MachineOfWarPosition, MachineOfWarPlatformData> platforms = [];
        if (_vignetteInstance == null || !HasMachinesOfWar) return platforms;
        var markers = _vignetteInstance.GetInChildren<MachineOfWarPositioning>(true);
        if (markers.Length == 0)
        {
            LogError($"No machine of war positioning components found vignette {_vignetteInstance.Name}. Please FIX!");
            return platforms;
        }
        // An index beyond the configured sets gives an empty list here, and so no platforms.
        var groups = _config.SpawnPointSets.ElementAtOrDefault(SpawnPointSetIndex)?.SpawnPointGroups ?? [];
        for (var i = 0; i < groups.Count; i++)
        {
            var (team, position) = (groups[i].TeamWithPlayerIndex, groups[i].MachineOfWarPosition);
            // Only the first player of each team brings a platform. The groups of other players
            // are passed over without a message.
            if (team is not (TeamWithPlayerIndex.Team1Player1 or TeamWithPlayerIndex.Team2Player1)) continue;
            var place = $"spawn point set {SpawnPointSetIndex}, spawn point group {i} detected! Please FIX!";
            // A group without a position is reported and skipped. If two groups name the same
            // position, the first keeps it and the second is only reported.
            if (position == MachineOfWarPosition.None) LogError($"'{position}' machine of war position in {place}");
            else if (!platforms.TryAdd(position, new() { TeamWithPlayerIndex = team, Position = position, CanShowSpawnPoint = _battle?.Mode.HasUnlockedMachinesOfWar == true }))
                LogError($"Multiple machine of war '{position}' positions in {place}");
        }
        foreach (var marker in markers)
        {
            // Markers for positions that no group uses are ignored.
            if (platforms.TryGetValue(marker.Position, out var platform)) platform.WorldPosition = marker.WorldPosition;
        }
        return platforms;
    }

    public void LoadMachinePlatforms(Dictionary<MachineOfWarPosition, MachineOfWarPlatformData> platformDatas)
    {
        foreach (var (position, data) in platformDatas)
        {
            if (_place.Universe.VisualConfiguration.MachinePlatformPrefab is not { } template) continue;
            var model = EngineObject.Clone(template);
            model.Transform.Position = data.WorldPosition;
            // The bottom platform is turned by 30 degrees and any other by 210, which is half a
            // turn more, so the two sides face opposite ways.
            model.Transform.Angles = new(0, position == MachineOfWarPosition.Bottom ? 30 : 210, 0);
            MachinePlatformView view = new(model, position, data.TeamWithPlayerIndex, data.CanShowSpawnPoint);
            _machinePlatformViewsMappedToTeam[data.TeamWithPlayerIndex.Unfold().TeamId] = view;
            _machinePlatformViewsMappedToPosition[position] = view;
        }
    }

    // Look-ups

    public MachinePlatformView? GetMachinePlatform(TeamId teamId) => _machinePlatformViewsMappedToTeam.GetValueOrDefault(teamId);
    public MachinePlatformView? GetMachinePlatform(MachineOfWarPosition position) => _machinePlatformViewsMappedToPosition.GetValueOrDefault(position);
    public TileView? GetVisualTileAt(int visualColumn, int visualRow) => At(_visualTileViews, visualColumn, visualRow);
    /// <summary>
    /// Expects the tile's LogicalColumn and LogicalRow, not its place in the visual grid. The
    /// result is null outside the grid and also for a cell that no tile has claimed.
    /// </summary>
    public TileView? GetLogicalTileAt(int logicalColumn, int logicalRow) => At(_logicalTileViews, logicalColumn, logicalRow);

    /// <summary>
    /// Searches the groups of the battle's spawn point set in order and returns the first match.
    /// Other sets are not considered, and an index beyond the list gives null.
    /// </summary>
    public SpawnPointConfiguration? GetSpawnPointDefinedForPosition(int col, int row)
    {
        if (SpawnPointSetIndex >= _config.SpawnPointSets.Count) return null;
        foreach (var group in _config.SpawnPointSets[SpawnPointSetIndex].SpawnPointGroups)
        {
            if (group.GetSpawnPointAt(col, row) is { } point) return point;
        }
        return null;
    }

    /// <summary>
    /// Returns the first platform that covers the tile, or null if there is none or the board has
    /// no boss platforms.
    /// </summary>
    public BossPlatform? GetBossPlatformDefinedForPosition(int col, int row) =>
        _config.BossPlatforms?.Find(platform => platform.Tiles.Exists(tile => tile.Column == col && tile.Row == row));

    /// <summary>The corners in the order near left, far left, far right, near right, starting at the first tile.</summary>
    public Vector3[] GetBoardCorners() =>
        [default, HexUtils.GetTileWorldPosition(0, _visuals.Height, 0), HexUtils.GetTileWorldPosition(_visuals.Width, _visuals.Height, 0), HexUtils.GetTileWorldPosition(_visuals.Width, 0, 0)];

    public Rect GetBoardRect()
    {
        // The rectangle lies on the ground, so its X and Y are the world's X and Z. The width runs
        // from corner 0 to corner 3 and the height from corner 0 to corner 1, which relies on the
        // order of GetBoardCorners.
        var corners = GetBoardCorners();
        return new(corners[0].X, corners[0].Z, Vector3.Distance(corners[0], corners[3]), Vector3.Distance(corners[0], corners[1]));
    }

    /// <summary>
    /// Maps a point from 0 to 1 in both directions onto the board, widened by the given margin on
    /// each side. On a board that starts at X 0 and is 20 wide, a margin of 2 turns 0 into -2, 0.5
    /// into 10 and 1 into 22.
    /// </summary>
    public Vector3 GetBoardWorldPoint(Vector2 normalizedPosition, float y = 0, float worldSpaceExpandRect = 0)
    {
        var (board, more) = (GetBoardRect(), worldSpaceExpandRect);
        // Clamping comes before the margin is applied, so no input leads beyond the widened
        // rectangle.
        var at = Vector2.Clamp(normalizedPosition, default, Vector2.One);
        return new(board.X - more + at.X * (board.Width + 2 * more), y, board.Y - more + at.Y * (board.Height + 2 * more));
    }

    // Visuals of the whole board

    public void ForceHideConfirmationCheckmarkVisibility(bool isHidden) => _tileViews.ForceHideConfirmationCheckmarkVisibility(isHidden);
    public void ShowTreasureBeachWave(GroupMessage group, Action onFinish) => Show(_treasureBeachWaveInstance, group, onFinish);
    public void ShowRarityCapTransformation(GroupMessage group, Action onFinish) => Show(_rarityCapTransformationInstance, group, onFinish);
    public void ShowPickUnit(GroupMessage group, Action onFinish) => Show(_survivalPickUnitVisualsInstance, group, onFinish);

    public void Dispose()
    {
        DisposeGround();
        if (_vignetteInstance != null)
        {
            // Hidden at once, because the destruction takes effect later and the vignette would
            // still be drawn until then.
            _vignetteInstance.SetActive(false);
            EngineObject.Destroy(_vignetteInstance);
        }
        // This includes the playable tiles.
        foreach (var tile in _visualTileViews) tile?.Dispose();
        foreach (var platform in _machinePlatformViewsMappedToPosition.Values) platform.Dispose();
        _machinePlatformViewsMappedToPosition.Clear();
        _machinePlatformViewsMappedToTeam.Clear();
        // Clears what no tile view holds, such as the ground hexagons that AddTileView puts
        // directly under the board. Counting down keeps the remaining indexes valid even if a
        // child disappears during the loop.
        for (var i = _place.Board.Transform.ChildCount - 1; i >= 0; i--) EngineObject.Destroy(_place.Board.Transform.Child(i).SceneObject);
        DeleteLevelSpecificObjects();
    }

    /// <summary>
    /// Builds one cell of the visual grid. An unknown tile type or a missing prefab is logged and
    /// replaced, so the cell still gets a view and a collider.
    /// </summary>
    private void LoadTileVisual(BoardTileVisualConfiguration tileVisual, int visualColumn, int visualRow)
    {
        // A bridge decides the tile's type, and with it its add-ons and whether it is walkable.
        // The model is still chosen by the tile's own name.
        var tileIdToLoad = tileVisual.HasBridge() ? "Bridge" : tileVisual.Configuration.TileId;
        var type = _place.Universe.Tiles.Find(tile => tile.Id == tileIdToLoad);
        if (type == null)
        {
            KalnViewLogger.Log(
                "KalnBoardView.LoadTileVisual: trying to load tile visual from universe that doesnt exist", LogLevel.Error,
                StackDict.New("tile", tileVisual.Name, "tileIdToLoad", tileIdToLoad, "visualColumn", visualColumn, "visualRow", visualRow));
            type = _place.Universe.Tiles[0];
        }
        // A deleted tile gets an empty object on purpose, so no missing prefab is reported for it.
        var model = tileVisual.IsDeleted ? new("DeletedTile") : Copy(tileVisual.Name);
        if (model == null)
        {
            KalnViewLogger.Log(
                "KalnBoardView.LoadTileVisual: trying to load tile prefab that doesnt exist", LogLevel.Error,
                StackDict.New("tileId", tileVisual.Configuration.TileId, "Style", tileVisual.Style, "Variation", tileVisual.Variation, "Theme", _visuals.Theme));
            model = new(tileVisual.Name);
        }
        var template = _place.Universe.VisualConfiguration.HexTileColliderPrefab!;
        var collider = EngineObject.Clone(template, model.Transform);
        // The copy takes the exact name of its template because MergeTiles compares names to
        // decide which parts of a tile to keep.
        collider.Name = template.Name;
        var view = AddTileView(model, visualColumn, visualRow, tileVisual, type, collider);
        _visualTileViews[visualColumn, visualRow] = view;
        if (_battle?.Settings.IsFeatureToggleEnabled(FeatureToggle.ShowBoardInfo) == true) view.ShowDebugInfo();
        model.Name = "Tile_Visual";
        if (!tileVisual.IsPlayable) return;
        // Logical positions use the EvenQ layout while AddTileView gives the visual ones OddQ, so
        // the two kinds must not be mixed.
        view.SetLogicalPosition(new(tileVisual.LogicalColumn, tileVisual.LogicalRow, HexLayout.EvenQ));
        // The first tile to claim a logical cell keeps it. A later one, or one outside the logical
        // grid, is logged and can be found by its visual position only.
        if (At(_logicalTileViews, tileVisual.LogicalColumn, tileVisual.LogicalRow) == null && IsInside(_logicalTileViews, tileVisual.LogicalColumn, tileVisual.LogicalRow))
            _logicalTileViews[tileVisual.LogicalColumn, tileVisual.LogicalRow] = view;
        else LogError($"KalnBoardView.LoadTileVisual: no place for {view}");
        // Such a tile can be found by its logical position, but it keeps the neutral name and is
        // not marked as playable.
        if (tileVisual.ForceUnplayable) return;
        model.Name = $"Tile_{tileVisual.LogicalColumn}_{tileVisual.LogicalRow}";
        if (type.Configuration.WalkableType == WalkableType.Walkable && !tileVisual.HasBridge()) view.ShowPlayable();
    }

    /// <summary>
    /// Places the model under the board, hangs the bridge, props, edges, marks and add-ons below
    /// it, and wraps everything in a view. The model has to be in position before the edges are
    /// added, since they start from its world position.
    /// </summary>
    private TileView AddTileView(
        SceneObject model, int column, int row, BoardTileVisualConfiguration tile, KalnVisualTileConfiguration type, SceneObject collider)
    {
        var (at, bridge, shared) = (model.Transform, tile.BridgeConfiguration, _place.Universe.VisualConfiguration);
        at.SetParent(_place.Board.Transform, false);
        // On a bridge the collider sits at the bridge's elevation alone. Elsewhere the model's
        // height offset, or 0 without one, is added to YOffset: 0.5 and 0.25 give 0.75.
        collider.Transform.LocalPosition = new(0, tile.HasBridge() ? bridge.Elevation : (model.Get<TileHeightOffset>()?.GetOffset(tile.Configuration.Elevation) ?? 0) + tile.Settings.YOffset, 0);
        var position = HexUtils.GetTileWorldPosition(column, row, HexUtils.GetHexVisualElevation(tile));
        // The extra ground hexagon is left out on a deleted tile and next to one, so that it
        // cannot show in the gap. Places off the board do not count as deleted, so tiles at the
        // border do get one.
        if (shared.HexMeshPrefab != null && !IsDeleted(column, row) && !Neighbours(column, row).Any(next => IsDeleted(next.Column, next.Row)))
        {
            var ground = EngineObject.Clone(shared.HexMeshPrefab, _place.Board.Transform).Transform;
            (ground.LocalPosition, ground.LocalScale) = (position with { Y = -1 }, new(1.5f));
        }
        (at.LocalPosition, at.LocalAngles) = (position, new(0, 60 * tile.Configuration.Rotation, 0));
        if (tile.HasBridge() && !tile.IsDeleted && Copy(NamingConventions.Board.HexTileName(bridge.TileId, bridge.Style, bridge.Variation)) is { } bridgeModel)
        {
            bridgeModel.Transform.SetParent(at, false);
            bridgeModel.Transform.LocalPosition = new(0, bridge.Elevation, 0);
            // This angle is set in world space, so the tile's own rotation does not add to it: a
            // bridge with rotation 2 points to 120 degrees on any tile.
            bridgeModel.Transform.Angles = new(0, 60 * bridge.Rotation, 0);
        }
        foreach (var prop in tile.HasProps() ? tile.Props : [])
        {
            // A prop without a prefab has been logged by Copy and is skipped; the tile is still
            // built.
            if (Copy(prop.Name, isProp: true) is not { } copy) continue;
            copy.Transform.SetParent(at, false);
            // Unlike the bridge, a prop turns with its tile: rotation 2 on a tile with rotation 1
            // ends at 180 degrees relative to the board.
            copy.Transform.LocalAngles = new(0, 60 * prop.Rotation, 0);
        }
        TileSelectionVisualization? selection = null;
        if (tile.IsPlayable && _place.Setup.kalnTileSelectionVisualization is { } template)
        {
            // The marks hang on the collider, so they follow its height on bridges and raised
            // tiles.
            selection = EngineObject.Clone(template, collider.Transform);
            selection.SceneObject.Name = template.SceneObject.Name;
            selection.Transform.LocalPosition = default;
            if (_visuals.Theme == Boards.Theme.arctic) selection.UseSnow();
            selection.Transform.Rotation = Quaternion.Identity; // the tile's model may be turned, but the marks of all tiles have to point the same way
        }
        foreach (var edge in tile.Edges ?? [])
            foreach (var element in edge.EdgeElements)
            {
                if (Copy(element.name) is not { } copy) continue;
                // The offsets are world distances added to the tile's position, so the tile's
                // rotation does not turn them.
                copy.Transform.Position = at.Position + new Vector3(element.XPositionOffset, element.YPositionOffset, element.ZPositionOffset);
                // A flipped waterfall is turned back by half a turn and then mirrored along Z.
                // With a YRotation of 240 it ends at 60 degrees with a Z scale of -1.
                copy.Transform.Angles = new(0, element.YRotation - (element.WaterFallFlip ? 180 : 0), 0);
                if (element.WaterFallFlip) copy.Transform.LocalScale = new(1, 1, -1);
                copy.Transform.SetParent(at);
            }
        Dictionary<TileAddOnType, SceneObject> addOns = [];
        foreach (var addOn in type.AddOns)
        {
            // An add-on without a prefab is logged and left out of the dictionary. If a type
            // occurs twice, the later copy takes the entry.
            if (addOn.Prefab == null) LogError($"Tile {type.Id}: No Prefab set for the {addOn.Type} AddOn");
            else addOns[addOn.Type] = Place(addOn.Prefab, at);
        }
        return new(
            new(new(column, row, HexLayout.OddQ), tile.Configuration.Elevation, tile.Style, tile.Variation, bridge.Elevation, bridge.Rotation),
            new(model, collider, selection, addOns), type, _visuals.Theme, shared, _place.Camera, _tileViews);
    }

    /// <summary>
    /// Yields six positions without checking them, so at the border some lie off the board. Callers
    /// pass them to At or IsDeleted, which check the bounds.
    /// </summary>
    private static IEnumerable<(int Column, int Row)> Neighbours(int column, int row)
    {
        for (var edge = 0; edge < 6; edge++) yield return Art.MarkArt.Neighbour(column, row, edge);
    }

    private bool IsDeleted(int column, int row) =>
        column >= 0 && row >= 0 && column < _visuals.Width && row < _visuals.Height && _visuals.VisualTiles[column].Tile[row].IsDeleted;

    /// <summary>
    /// Clones the theme's prefab for a name. If there is none, it logs a warning and returns null,
    /// which callers have to handle.
    /// </summary>
    private SceneObject? Copy(string? name, bool isProp = false)
    {
        if (KalnAssets.LoadAsset<SceneObject>(NamingConventions.Board.BoardAssetForTheme(_visuals.Theme, name), Group) is { } template) return EngineObject.Clone(template);
        var fault = string.IsNullOrEmpty(name) && !isProp ? "There is no prefab for that element" : $"There is no prefab {name} in theme {_visuals.Theme}";
        KalnViewLogger.Log(fault, LogTopic.BattleVisuals, LogLevel.Warning);
        return null;
    }

    /// <summary>
    /// Does nothing if the visual already exists or there is no battle, so repeated calls create no
    /// second copy. The type argument selects the template, and the copy is registered with the
    /// battle's views only if it has the expected component.
    /// </summary>
    private void LoadGlobalVisual<T>(ref AbilityVisualsBase? instance) where T : AActiveAbilityVisualsBase
    {
        if (instance != null || _battle == null) return;
        instance = EngineObject.Clone(AbilityVisualsCatalog.Get<T>().SceneObject, _battle.Waves.Transform).Get<AbilityVisualsBase>();
        if (instance != null) _battle.Views.AddGlobalVisual(instance);
    }

    private void Show(AbilityVisualsBase? instance, GroupMessage group, Action onFinish)
    {
        // With nothing to play, the callback still runs at once, so that whoever waits for the end
        // of the effect can go on.
        if (instance == null || _battle == null)
        {
            onFinish();
            return;
        }
        // The visual has to receive the group's data before it is executed.
        _battle.Prepare(instance, group);
        instance.Execute(onFinish);
    }

    private void DeleteLevelSpecificObjects()
    {
        if (_levelSpecificObjectsContainer != null)
        {
            // The objects are destroyed later. Until then their effects must not hit a board that is gone.
            _levelSpecificObjectsContainer.SetActive(false);
            EngineObject.Destroy(_levelSpecificObjectsContainer);
        }
        // Forgetting the container makes the next load create a new one instead of filling the one
        // being destroyed.
        _levelSpecificObjectsContainer = null;
    }

    private Vector3 BoardCenter()
    {
        // The last tile has the index Width - 1 and Height - 1, so a board of 10 by 8 averages the
        // positions of tiles (0, 0) and (9, 7).
        var (first, last) = (HexUtils.GetTileWorldPosition(0, 0, 0), HexUtils.GetTileWorldPosition(_visuals.Width - 1, _visuals.Height - 1, 0));
        return (first + last) / 2 + new Vector3(0, 0, Art.TileArt.Row / 4);
    }

    private static SceneObject Place(SceneObject template, Transform parent)
    {
        var copy = EngineObject.Clone(template, parent);
        // Moves the copy to its parent's origin, whatever position the template was saved with.
        copy.Transform.LocalPosition = default;
        return copy;
    }

    private static bool IsInside(TileView?[,] grid, int column, int row) => column >= 0 && row >= 0 && column < grid.GetLength(0) && row < grid.GetLength(1);
    /// <summary>
    /// Positions outside the grid, negative ones included, give null instead of an exception.
    /// </summary>
    private static TileView? At(TileView?[,] grid, int column, int row) => IsInside(grid, column, row) ? grid[column, row] : null;
    private static void LogError(string message) => KalnViewLogger.Log(message, LogTopic.BattleVisuals, LogLevel.Error);
}
