/*
 * Builds a small real board and checks what players see and touch on it: tiles and their marks,
 * spawn points, ways, ice, scenery, camera and merged ground. The constructor sets up
 * configuration, visuals, camera and view in that order, and the tests then ask the view for tiles
 * by column and row. Where a battle is needed around the board, fakes answer the queries and lead
 * back to the tiles of this view. What changes over time is seen only after the world has been
 * stepped.
 */
using Art;
using Engine;
using KalnBattle;
using KalnBattle.Tests;
using KalnClient.Boards;

namespace KalnClient.Tests;

public sealed class BoardViewTests : IDisposable
{
    private readonly World _world = new(new(540, 960));
    private readonly KalnBoardView _view;
    private readonly BattleConfigBoardConfiguration _board;
    private readonly Camera _camera;

    public BoardViewTests()
    {
        ArtFamilies.Define();
        TileConfiguration grass = new() { Id = "Grass" }, shrub = new() { Id = "Shrub" }, rock = new() { Id = "Rock", WalkableType = WalkableType.Blocking },
            ice = new() { Id = "BrokenIce" }, gate = new() { Id = "Teleport", TriggeredAbilities = [TriggeredAbilityType.TeleportTile] };
        // The tests rely on these places: bush at 2/2, blocking rock at 3/3, ice at 0/5, gates at
        // 1/0 and 3/5, and grass elsewhere. Column 4 lies one higher than the others, and the only
        // spawn point is at 1/0.
        _board = new()
        {
            Id = "test", Width = 5, Height = 6, SpawnPointSets = [new() { SpawnPointGroups = [new() { SpawnPoints = [new() { Column = 1, Row = 0 }] }] }],
            Tiles = [.. Enumerable.Range(0, 5).Select(c => new BoardTilesConfiguration { Tile = [.. Enumerable.Range(0, 6).Select(r =>
                new BoardTileConfiguration { TileId = (c, r) == (2, 2) ? "Shrub" : (c, r) == (3, 3) ? "Rock" : (c, r) == (0, 5) ? "BrokenIce" : (c, r) is (1, 0) or (3, 5) ? "Teleport" : "Grass", Elevation = c == 4 ? 1 : 0 })] })],
        };
        var (visuals, setup) = (new KalnVisualConfiguration(), new GameViewSetup());
        // Both are filled before they are passed on, to KalnVisuals and to the view below.
        BoardSetup.Fill(visuals, setup);
        KalnVisuals.Init(visuals, []);
        _camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>();
        _view = new(
            BoardSetup.Look(_board, Theme.desert), _board,
            new(setup, new() { VisualConfiguration = visuals, Tiles = [.. BoardSetup.Tiles([grass, shrub, rock, ice, gate])] }, _camera, new ConfirmationCheckmark(visuals), new("Board"), new("Land")));
        _view.LoadTileVisuals();
        _world.Step();
    }

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// Usable lies above base. HideAdditional takes away only the upper mark, so base shows again.
    /// After HideAll there is nothing below either, and a further HideAdditional must not bring
    /// base back.
    /// </summary>
    [Fact]
    public void AMarkGivesWayToTheOneBelowIt()
    {
        var marks = new SceneObject("Marks").Add<UnitSelectionVisualization>();
        (marks.Animation, marks.ResetClip, marks.ShowBaseHexClip, marks.ShowAsUsableClip) = (marks.SceneObject.Add<ClipPlayer>(), new("reset", 1), new("base", 1), new("usable", 1));
        marks.ShowBaseHex();
        marks.ShowAsUsable();
        Assert.Equal("usable", marks.Shown.Name);
        marks.HideAdditional();
        Assert.Equal("base", marks.Shown.Name);
        marks.HideAll();
        marks.HideAdditional();
        Assert.Equal("reset", marks.Shown.Name);
    }

    [Fact]
    public void EveryTileOfTheBattleHasItsPlaceAndNeighboursTouch()
    {
        for (var column = 0; column < _board.Width; column++)
            for (var row = 0; row < _board.Height; row++)
            {
                var at = _view.GetLogicalTileAt(column, row)!;
                // At the rim some neighbours do not exist. The view answers null for them and they
                // are passed over.
                foreach (var edge in Enum.GetValues<Edge>())
                    if (at.LogicalPosition.NeighbourAt(edge) is var next && _view.GetLogicalTileAt(next.Column, next.Row) is { } neighbour)
                        Assert.Equal(TileArt.Row, Vector2.Distance(new(at.Position.X, at.Position.Z), new(neighbour.Position.X, neighbour.Position.Z)), 2);
            }
        Assert.Null(_view.GetLogicalTileAt(-1, 0));
        // Columns run from 0 to 4, so 5 is the first one outside.
        Assert.Null(_view.GetLogicalTileAt(5, 0));
        Assert.Equal(1, _view.GetLogicalTileAt(4, 0)!.Position.Y);
        Assert.NotNull(_view.GetSpawnPointDefinedForPosition(1, 0));
        Assert.Null(_view.GetSpawnPointDefinedForPosition(0, 0));
    }

    [Theory, InlineData(true, false), InlineData(false, true)]
    public void OnlyPlacesThatAreFreeAreOffered(bool onlyUnused, bool isTakenShown)
    {
        // The spawn points are put on the real tiles of this board, where IsOffered looks for
        // them.
        var views = Fake<IKalnGameViews>.New().On("GetTileViewAt", at => _view.GetLogicalTileAt((int)at[0]!, (int)at[1]!));
        // The flag says that a point is taken: column 1 is, column 2 is free. The free one is
        // shown in both cases, the taken one only if onlyUnused is false.
        var query = Fake<IVisualBattleQuery>.New().On(
            "GetSpawnPointsForPlayer", _ => new List<(SpawnPointConfiguration, bool)> { (new() { Column = 1, Row = 1 }, true), (new() { Column = 2, Row = 1 }, false) });
        new SpawnPoints(views.Object, BoardSetup.SpawnPoint(false), query.Object, Fake<IGameModeSource>.New().Object, null)
            .ShowSpawnPoints(TeamWithPlayerIndex.Team1Player1, showSpecificPlayerColor: false, onlyUnused, SpawnpointVisibility.Normal);
        Assert.Equal((isTakenShown, true), (IsOffered(1), IsOffered(2)));

        bool IsOffered(int column) => _view.GetLogicalTileAt(column, 1)!.HexTransform.GetInChildren<SpawnPointViewDefinition>().Any();
    }

    [Fact]
    public void UnitsStandHigherInBushesAndWhatComesToOneTileSpreads()
    {
        var (plain, shrub) = (_view.GetLogicalTileAt(0, 0)!, _view.GetLogicalTileAt(2, 2)!);
        // The argument asks for the offset of the ground. It lifts a unit by 1 in the bush and
        // changes nothing on grass.
        Assert.Equal(1, shrub.UnitPositionWithOffset(true).Y - shrub.UnitPositionWithOffset(false).Y);
        Assert.Equal(plain.UnitPositionWithOffset(true), plain.UnitPositionWithOffset(false));
        // Six calls in a row have to give six different places, so that things arriving together
        // do not lie in one another.
        Assert.Equal(6, Enumerable.Range(0, 6).Select(_ => plain.GetNextRandomPositionOnTile()).Distinct().Count());
    }

    [Fact]
    public void IceBreaksAndClosesAlsoWhereTheGroundIsDrawnAsOne()
    {
        // Merging replaces the drawing of single tiles, but the ice has to keep a renderer of its
        // own. Were it merged into the ground, Melt could no longer hide it.
        _view.MergeTiles();
        _world.Step();
        var ice = _view.GetLogicalTileAt(0, 5)!.GetAddOn(TileAddOnType.BrokenIce)!.Get<IceTileEffect>()!;
        var sheet = ice.Ice!.Get<MeshRenderer>()!;
        Assert.True(sheet.Enabled && sheet.SceneObject.ActiveInHierarchy);
        ice.Melt();
        Assert.False(sheet.SceneObject.ActiveInHierarchy);
        ice.Freeze();
        Assert.True(sheet.SceneObject.ActiveInHierarchy);
    }

    [Fact]
    public void TheFirstBlowScaresTheBirdsOffUntilItIsQuietAgain()
    {
        MatchView match = new(0);
        var air = _view.LoadLevelSpecificObjects()!;
        air.Init(null!, null!, match);
        // Single also makes sure that the board has exactly one flock.
        var flock = air.GetInChildren<BoidController>().Single();
        Wait(10);
        Assert.True(Nearest() < 25);
        // The start of the match is what scares the birds. They are more than 35 away after 8
        // seconds and back within 25 after 33, measured from tile 2/3 to the nearest bird.
        match.MarkMatchAsStarted();
        Wait(8);
        Assert.True(Nearest() > 35);
        Wait(25);
        Assert.True(Nearest() < 25);
        // The wind never rests.
        Assert.Contains(air.GetInChildren<ParticleSystem>(), system => system.Count > 0);
        // All birds go with their board.
        _view.Dispose();
        _world.Step();
        Assert.Empty(SceneObject.FindAll<BoidBehaviour>());

        float Nearest() => flock.Boids.Min(bird => Vector3.Distance(bird.Transform.Position, _view.GetLogicalTileAt(2, 3)!.Position));
        void Wait(float seconds)
        {
            // Small frames let the birds fly as in a game. Wait(8) makes 240 of them.
            for (var i = 0; i < 30 * seconds; i++) _world.Step(1 / 30f);
        }
    }

    /// <summary>Weather stays, for less. Players choose during the battle, too, even while the birds are scared.</summary>
    [Fact]
    public void PlainGraphicsHaveNoScenery()
    {
        List<string> errors = [];
        // Listens before the scenery is loaded, so that errors from loading and from the later
        // changes of quality are all collected.
        _world.Logged += (kind, text, _) => { if (kind is LogKind.Error or LogKind.Exception) errors.Add(text); };
        RenderSettings.Quality = 0;
        MatchView match = new(0);
        _view.LoadLevelSpecificObjects()!.Init(null!, null!, match);
        // At quality 0 there are neither moving bodies nor birds. See itself still requires some
        // particles, which is the weather that stays.
        Assert.Equal((0, 0), See());
        var rate = Rate();
        RenderSettings.Quality = 2;
        var (bodies, birds) = See();
        // Quality 2 brings bodies and birds, and particles at exactly twice the rate of quality 0.
        Assert.Equal((true, true, rate * 2), (bodies > 0, birds > 0, Rate()));
        // From here on the birds are scared. Quality is lowered and raised in that state, which
        // removes the flock and makes it anew.
        match.MarkMatchAsStarted();
        RenderSettings.Quality = 0;
        Assert.Equal((0, 0), See());
        RenderSettings.Quality = 1;
        // Quality 1 has as many bodies and birds as quality 2.
        Assert.Equal((bodies, birds), See());
        // The new flock must have targets near the ground, between 0 and 5 high, although it was
        // made after the match had started.
        Assert.All(SceneObject.FindAll<BoidController>().Single().Targets, target => Assert.InRange(target.Position.Y, 0, 5));
        Assert.Empty(errors);

        float Rate() => SceneObject.FindAll<ParticlesOverBoard>().Max(it => it.Get<ParticleSystem>()!.Rate.Max);
        (int, int) See()
        {
            // Changes of quality get a second to take effect before anything is counted.
            for (var i = 0; i < 30; i++) _world.Step(1 / 30f);
            Assert.Contains(SceneObject.FindAll<ParticleSystem>(), system => system.Count > 0);
            return (SceneObject.FindAll<SkinnedMeshRenderer>().Length, SceneObject.FindAll<BoidBehaviour>().Length);
        }
    }

    /// <summary>A way that leaps from any other tile is a fault of the battle, and has to be found.</summary>
    [Theory, InlineData(1, 0, true), InlineData(0, 1, false)]
    public void OnlyTheWayThroughAGateLeapsWithoutAnError(int column, int row, bool isGate)
    {
        // The battle supplies the entities for unit and tiles, while their looks come from the
        // board of this class. Both use the same columns and rows.
        Battle battle = new();
        var unit = battle.Add(Battle.You, 0, 0);
        battle.Start();
        List<string> errors = [];
        _world.Logged += (kind, text, _) => { if (kind == LogKind.Error) errors.Add(text); };
        Assert.Equal((isGate, true), (_view.GetLogicalTileAt(column, row)!.IsTeleportTile(), _view.GetLogicalTileAt(3, 5)!.IsTeleportTile()));
        // The way leaps from the second tile to 3/5. From the gate at 1/0 that is allowed; from
        // the grass at 0/1 it logs one error, and 3/5 gets no footprint.
        List<IEntity> path = [battle.Tile(0, 0), battle.Tile(column, row), battle.Tile(3, 5), battle.Tile(4, 5)];
        MovableTiles tiles = new(
            Fake<IVisualBattleQuery>.New().On("GetVisualPathTo", _ => path).Object,
            Fake<IKalnGameViews>.New().On("GetTileView", arguments => path.Find(tile => arguments[0]!.Equals(tile.Id)) is { } tile
                && tile.GetCoordinates() is var at ? _view.GetLogicalTileAt(at.Column, at.Row) : null).Object);
        tiles.ShowMovementTargetWithoutConfirmation(unit.Entity, path[^1], null);
        Assert.Equal(isGate, _view.GetLogicalTileAt(3, 5)!.Model.Transform.Find("Footprint") != null);
        Assert.Equal(isGate ? 0 : 1, errors.Count);
    }

    [Fact]
    public void OneTileAsksForConfirmationAndShowsNoSteps()
    {
        var (first, second) = (_view.GetLogicalTileAt(0, 0)!, _view.GetLogicalTileAt(1, 1)!);
        first.ShowConfirm(false);
        // A tile that already asks for confirmation ignores footprints, so the two do not lie on
        // top of each other.
        first.ShowFootprints(0, false);
        Assert.Null(first.Model.Transform.Find("Footprint"));
        second.ShowFootprints(0, false);
        Assert.Equal("Steps", second.Model.Transform.Find("Footprint")!.Get<MeshFilter>()!.SharedMesh!.Name);
        second.HideFootprints();
        _world.Step();
        // The second argument chooses the mesh: Steps if false, Wings if true.
        second.ShowFootprints(0, true);
        Assert.Equal("Wings", second.Model.Transform.Find("Footprint")!.Get<MeshFilter>()!.SharedMesh!.Name);
        // Clearing the second tile must leave the confirmation on the first. Single fails if the
        // mark has gone or if there are two.
        second.HideMovementAndConfirmationVisualization();
        var mark = SceneObject.FindAll<ConfirmationCheckmarkView>().Single();
        Assert.Equal(first.Position, mark.Transform.Position);
        first.HideMovementAndConfirmationVisualization();
        Assert.Empty(SceneObject.FindAll<ConfirmationCheckmarkView>());
    }

    /// <summary>The camera stands aside in a wide window, also one that has only just become so.</summary>
    [Fact]
    public void WhatIsReadOnTheBoardTurnsWithTheWindow()
    {
        var tile = _view.GetLogicalTileAt(0, 0)!;
        tile.ShowConfirm(false);
        tile.ShowStrikers(2);
        // The world starts upright, so the first round turns the window wide and the second turns
        // it back. The marks are made once, before the loop, and have to follow both changes.
        foreach (var size in (Vector2[])[new(960, 540), new(540, 960)])
        {
            Display.Size = size;
            _world.Step();
            Assert.Equal(BattleShape.ToPlayer, SceneObject.FindAll<ConfirmationCheckmarkView>().Single().ConfirmAttackCheckMark.LocalRotation);
            Assert.Equal(BattleShape.ToPlayer, tile.Marks!.Strikers!.Transform.LocalRotation);
        }
    }

    [Fact]
    public void TheCameraSeesTheWholeWidthAndSpringsBackFromBeyondTheEnds()
    {
        var rig = CameraMovement.Create(new SceneObject("Rig").Transform);
        rig.Init(_board.Width, _board.Height, false, _camera, 1);
        (_camera.Orthographic, _camera.Size) = (true, rig.CameraProxy.OrthographicSize);
        (_camera.Transform.Position, _camera.Transform.Rotation) = (rig.CameraProxy.Transform.Position, rig.CameraProxy.Transform.Rotation);
        // The four corner tiles stand for the whole board. All must lie at least a twentieth of
        // the screen away from its edges.
        foreach (var (column, row) in new[] { (0, 0), (4, 0), (0, 5), (4, 5) })
        {
            var at = _camera.WorldToViewport(_view.GetLogicalTileAt(column, row)!.Position);
            Assert.InRange(at.X, 0.05f, 0.95f);
            Assert.InRange(at.Y, 0.05f, 0.95f);
        }
        var rest = rig.MovementContainer.LocalPosition.Z;
        // Forty pushes of 60 make 2400, yet the camera ends at most 6 beyond its rest, so the pull
        // beyond the end has to be damped.
        for (var i = 0; i < 40; i++) rig.HandleUpdate(new(0, -60));
        var beyond = rig.MovementContainer.LocalPosition.Z - rest;
        Assert.InRange(beyond, 1, 6);
        // A finger holds it, and a tap on the way does not keep it there.
        _world.Step(1 / 30f);
        rig.ReactToTouch(new QMTouch { phase = TouchPhase.Began });
        var held = rig.MovementContainer.LocalPosition.Z;
        // As long as a finger is down, the container keeps the place it had when the touch began.
        // Setting the count back to 0 lets it go on springing back.
        QMInput.touchCount = 1;
        _world.Step(1 / 30f);
        Assert.Equal(held, rig.MovementContainer.LocalPosition.Z);
        QMInput.touchCount = 0;
        // Nearly seven seconds, enough to come to rest within two decimals.
        for (var i = 0; i < 200; i++) _world.Step(1 / 30f);
        Assert.Equal(rest, rig.MovementContainer.LocalPosition.Z, 2);
    }

    [Fact]
    public void WhoRecordsTheGameLeadsTheCameraWithKeys()
    {
        // Without the preference the same keys do nothing. The second call builds a new rig, so
        // the preference is there from the beginning of that rig.
        Assert.Equal(0, HeightAfterKeys());
        Preferences.Set("MarketingCameraMovementControls.IsEnabled", "1");
        Assert.InRange(HeightAfterKeys(), 5, 10);

        float HeightAfterKeys()
        {
            var rig = CameraMovement.Create(new SceneObject("Rig").Transform);
            rig.Init(_board.Width, _board.Height, false, _camera, 1);
            Key[] keys = [Key.W, Key.Q, Key.C];
            foreach (var key in keys) Devices.Simulate(key, true);
            // The keys are held for one second, which gives a height between 5 and 10 if they
            // count.
            for (var i = 0; i < 30; i++) _world.Step(1 / 30f);
            var height = rig.GetCurrentCameraHeight();
            // Height, zoom and pitch move together or not at all, in line with the preference.
            Assert.Equal((height > 0, height > 0), (rig.GetCurrentCameraZoom() > 0, rig.GetCurrentCameraPitch() > 0));
            foreach (var key in keys) Devices.Simulate(key, false);
            // X sets all three back to zero. The other keys are let go before, or they would move
            // the camera again.
            Devices.Simulate(Key.X, true);
            _world.Step(1 / 30f);
            Devices.Simulate(Key.X, false);
            _world.Step(1 / 30f);
            Assert.Equal((0, 0, 0), (rig.GetCurrentCameraHeight(), rig.GetCurrentCameraZoom(), rig.GetCurrentCameraPitch()));
            return height;
        }
    }

    [Fact]
    public void NeighboursThatShowTheSameBecomeOneArea()
    {
        static Mesh ShapeOf(TileView tile) => tile.Marks!.GeneralOverlay.Get<MeshFilter>()!.SharedMesh!;
        var (first, second) = (_view.GetLogicalTileAt(1, 1)!, _view.GetLogicalTileAt(1, 2)!);
        first.ShowMove();
        var alone = ShapeOf(first);
        second.ShowMove();
        // The neighbour changes the outline of the first tile, though only the second was told to
        // show something.
        Assert.NotSame(alone, ShapeOf(first));
        second.HideMovementAndConfirmationVisualization();
        // Without the neighbour, the very same mesh comes back, not merely an equal one. Meshes
        // are thus shared by shape and must not be changed for a single tile.
        Assert.Same(alone, ShapeOf(first));
    }

    [Fact]
    public void TheGroundIsDrawnAtOnceAndTheMarksStay()
    {
        static int Drawn() => SceneObject.FindAll<MeshRenderer>().Count(renderer => renderer.Enabled);
        var before = Drawn();
        _view.MergeTiles();
        _world.Step();
        // At least two thirds of the renderers have to fall away, but something must still be
        // drawn.
        Assert.InRange(Drawn(), 1, before / 3);
        var tile = _view.GetLogicalTileAt(0, 0)!;
        tile.ShowMove();
        // Marks and collider belong to the single tile and have to outlast the merging, since
        // players still choose tiles by them.
        Assert.True(tile.Marks!.GeneralOverlay.ActiveAndEnabled);
        Assert.NotNull(tile.HexCollider);
        Assert.NotEmpty(SceneObject.FindTagged(KalnBoardView.StaticTag));
        // The tag has to be gone right after Dispose, without a step between. The renderers are
        // counted only after the next one.
        _view.Dispose();
        // Another board may be built in the same frame, and must not take over what stood on this one.
        Assert.Empty(SceneObject.FindTagged(KalnBoardView.StaticTag));
        _world.Step();
        Assert.Equal(0, Drawn());
    }

    [Fact]
    public void MergedMeshesStayWithinTheirLimits()
    {
        // Makes one filter for each pair of depth and vertex count. The last argument, 200, is the
        // greatest extent of a chunk along Z.
        List<List<MeshFilter>> Chunks(params (float Z, int Vertices)[] parts) => MergeMeshes.ChunkMeshFilters([.. parts.Select(part =>
        {
            var filter = new SceneObject("Part").Add<MeshFilter>();
            filter.SharedMesh = new() { Vertices = new Vector3[part.Vertices] };
            filter.Transform.Position = new(0, 0, part.Z);
            return filter;
        })], 200);
        // Two parts make 64,000 vertices and fit together. A third would make 96,000 and opens a
        // new chunk.
        Assert.Equal([2, 1], Chunks((0, 32_000), (0, 32_000), (0, 32_000)).Select(chunk => chunk.Count));
        // The part at 150 is within 200 of both others, but 0 and 201 are 201 apart. All three can
        // therefore not share a chunk.
        Assert.Equal([2, 1], Chunks((201, 3), (0, 3), (150, 3)).Select(chunk => chunk.Count));
        Assert.Empty(Chunks());
    }

    /// <summary>Whoever looks at one enemy sees what he reaches, and that the tiles beyond are not safe.</summary>
    [Fact]
    public void TheReachOfOneEnemyIsNotLostAmongThatOfAll()
    {
        TileView[] tiles = [_view.GetLogicalTileAt(0, 0)!, _view.GetLogicalTileAt(1, 0)!, _view.GetLogicalTileAt(2, 0)!];
        // The ids 1 to 3 tie the tiles to their entities and differ from 9, the id of the enemy
        // player.
        for (var i = 0; i < tiles.Length; i++) tiles[i].Id = (EntityId)(i + 1);
        var entities = Array.ConvertAll(tiles, tile => Blueprints.Tile(tile.Id));
        List<EntityId> enemies = [(EntityId)9];
        // The answer depends on who is asked about. The enemy player reaches tiles 0 and 1,
        // another id gives all three, and a single entity reaches tiles 1 and 2.
        var query = Fake<IVisualBattleQuery>.New().On("GetEnemyPlayerIds", _ => enemies).On("GetZoneOfTerror", arguments => new KalnBattle.ZoneOfTerror
        {
            AttackableTilesNormal = arguments[0] switch { EntityId id when id == enemies[0] => [entities[0], entities[1]], EntityId => [.. entities], _ => [entities[1], entities[2]] },
        });
        var views = Fake<IKalnGameViews>.New().On("GetTileView", arguments => Array.Find(tiles, tile => tile.Id.Equals(arguments[0]))).On("GetAllTiles", _ => tiles.ToList());
        ZoneOfTerror zone = new(query.Object, views.Object, _ => null);

        zone.EnablePlayerZoneOfTerror();
        Assert.Equal([1, 1, 0], Marked());
        zone.ShowFor(entities[0]);
        // The single enemy reaches tiles 1 and 2, which show in full. Tile 0 is reached only by
        // the others and fades to 0.4 instead of vanishing.
        Assert.Equal([0.4f, 1, 1], Marked());
        // Hiding for a while forgets nothing: both the zone of the player and that of the single
        // enemy come back as they were.
        zone.TemporarilyHide();
        Assert.Equal([0, 0, 0], Marked());
        zone.ShowIfTemporarilyHidden();
        zone.Update();
        Assert.Equal([0.4f, 1, 1], Marked());
        // Hide ends only the view of the single enemy. The zone of the player stays on and returns
        // to full strength.
        zone.Hide();
        Assert.Equal([1, 1, 0], Marked());
        // Nobody will ever stand in a chasm.
        entities[1].GetComponent<TileMovementComponent>().WalkableType = WalkableType.Hole;
        zone.Update();
        Assert.Equal([1, 0, 0], Marked());
        zone.DisablePlayerZoneOfTerror();
        Assert.Equal([0, 0, 0], Marked());

        // Gives the opacity of the mark on each tile. A missing or inactive mark counts as 0, and
        // one without a colour of its own as white, which is 1.
        float[] Marked() => Array.ConvertAll(tiles, tile => tile.Marks!.ZoneOfTerrorAttackableOverlay is { ActiveSelf: true } mark ? ((Color)mark.Get<MeshRenderer>()!.Block.GetValueOrDefault(Shader.Id("_Color"), Color.White)).A : 0);
    }
}
