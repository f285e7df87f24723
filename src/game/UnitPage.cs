/*
 * Builds a small battle scene without a running battle and places one unit for each entry of a
 * table of states. Open creates the universe, the camera rig, the board and the pools in this
 * order, because each step takes results of the former ones. Each unit is then created, given
 * health, placed on a tile and brought into its state. A Cast component beside it passes on the
 * engine's steps and repeats the action, if the state has one.
 */
using Art;
using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;

namespace Kaln;

/// <summary>Shows the views of units on a board, each in another state or repeating an action, with their bars.</summary>
internal sealed class UnitPage : GalleryPage
{
    /// <summary>
    /// First is the column and row where the grid of units begins, which leaves row 0 to the spawn
    /// points. Damage is what one hit takes.
    /// </summary>
    private const int First = 1, Damage = 18;

    public override string Name => "unitviews";
    public override int Order => 56;

    public override void Open(GallerySheet sheet)
    {
        sheet.Bare = true;
        var battle = new ContentBattleSource(1).Create(4);
        (RenderSettings.Mood, RenderSettings.Ambient) = (Mood.Day, new(0.40f, 0.47f, 0.68f));
        // The universe gets its own tile configurations, made from the id, walkable type and edges
        // of the battle's tiles.
        var universe = ContentUniverse.Create(battle.Units, battle.Tiles.ConvertAll(tile => new TileConfiguration { Id = tile.Id, WalkableType = tile.WalkableType, Edges = tile.Edges }), []);
        GameViewSetup setup = new();
        BoardSetup.Fill(universe.VisualConfiguration, setup);
        universe.InitializeVisualization();

        var root = new SceneObject("Battle").Transform;
        var rig = CameraMovement.Create(root);
        var camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>();
        // The camera takes its size, position and rotation from the rig's proxy below, so the rig
        // must be fitted to the board first.
        rig.Init(battle.Board.Width, battle.Board.Height, false, camera, 0);
        (camera.Orthographic, camera.Size, camera.Near, camera.Far) = (true, rig.CameraProxy.OrthographicSize, 10, 220);
        (camera.Transform.Position, camera.Transform.Rotation) = (rig.CameraProxy.Transform.Position, rig.CameraProxy.Transform.Rotation);
        var gameCamera = rig.CameraProxy.SceneObject.Add<GameCamera>();
        (gameCamera.MainCamera, gameCamera.CameraProxy) = (camera, rig.CameraProxy);

        KalnBoardView board = new(
            BoardSetup.Look(battle.Board, default), battle.Board,
            new(setup, universe, camera, new ConfirmationCheckmark(universe.VisualConfiguration), new("Board"), new("Land")));
        board.LoadTileVisuals();
        board.LoadVignette();

        // Shows one spawn point for each visibility in row 0, two columns apart: the value 2
        // stands in column 2 * 2 + 1 = 5. The highlighted one is shown for the other team.
        foreach (var visibility in Enum.GetValues<SpawnpointVisibility>())
        {
            var mark = EngineObject.Clone(universe.SpawnPoint!);
            mark.Show(visibility == SpawnpointVisibility.Highlighted ? TeamWithPlayerIndex.Team2Player1 : TeamWithPlayerIndex.Team1Player1, visibility);
            board.GetLogicalTileAt((int)visibility * 2 + First, 0)!.ShowSpawnPoint(mark.SceneObject);
        }

        WidgetPool widgets = new();
        var bars = new Menu<KalnUnitHudsContainer>(container => container.Init(widgets)).Get()!;
        KalnUnitViewPool pool = new(setup, bars, gameCamera);
        var views = Answers.Create<IKalnGameViews>();
        // No battle answers the units' questions here. The scale of fixed armor is 30, and the
        // handler returns null for anything else.
        var query = Answers.Create<IVisualBattleQuery>((name, _) => name == nameof(IVisualBattleQuery.GetFixedArmorScaleValue) ? 30 : null!);
        (Action<UnitView, Cast> Prepare, Action<UnitView, Cast>? Again)[] states =
        [
            ((unit, _) => Stats(unit, (TagKey.UnitStats_FixedArmor, 24)), null),
            ((_, _) => { }, (unit, cast) => unit.Move([cast.Next()], null, true)),
            ((_, _) => { }, (unit, _) => unit.StartAttack(true)),
            ((_, _) => { }, (unit, _) => Hit(unit, unit.Health > Damage ? unit.Health - Damage : 150)),
            ((_, _) => { }, (unit, _) => { if (unit.State == UnitState.Dead) unit.PlayPreventDying(); else unit.PlayDead(); }),
            ((unit, _) => Stats(unit, (TagKey.UnitStats_MaxShield, 60), (TagKey.UnitStats_ShieldIsFriendly, 1), (TagKey.UnitStats_RemainingShield, 45)), null),
            ((unit, _) => Stats(unit, (TagKey.UnitStats_MaxShield, 60), (TagKey.UnitStats_ShieldIsFriendly, 0), (TagKey.UnitStats_RemainingShield, 60)), null),
            ((unit, _) => Stats(unit, (TagKey.UnitStats_MaxArmor, 50), (TagKey.UnitStats_RemainingArmor, 35), (TagKey.UnitStats_FixedArmor, 12), (TagKey.UnitStats_FixedArmor_Modification, 8)), null),
            ((unit, _) => Predict(unit, 30, 60), null),
            ((unit, _) => Predict(unit, 160, 190), null),
            ((unit, _) => unit.VisualizeAsInactiveOnIdle(), null),
            ((unit, _) => Affect(unit, EffectType.Fire, EffectType.Stunned, EffectType.Poisoned, EffectType.Camouflage_Evade, EffectType.Damaged, EffectType.JustSummoned), null),
        ];
        // Prepare runs once for each unit, Again after each pause. A state with null for Again
        // stays as it was prepared.
        for (var i = 0; i < states.Length; i++)
        {
            // Even units belong to the player and face 150 degrees, odd ones to the enemy and face
            // 210.
            var own = i % 2 == 0;
            // Starts over with the first type when there are fewer types than states.
            var type = universe.Units[i % universe.Units.Count]!;
            var id = type.unitId;
            var model = UnitArt.Model(UnitArt.Look(id));
            model.SetActive(false);
            UnitView unit = new(
                pool, null!, camera, setup, new(), new(null!, null!, new()), 1, Answers.Create<IStateMachineActions>(), Answers.Create<IConfirmationCheckmark>(), widgets, views,
                Answers.Create<IMatchView>(), false, EntityId.NO_ENTITY, !own);
            unit.Create(type, id, pool.Get(model, 0, id), (PlayerId)(own ? 0 : 1), own ? TeamId.Team1_Default : TeamId.Team2_DefaultEnemy);
            // Counting from 100 gives each unit an entity id of its own.
            unit.Init(default, own, (EntityId)1, (EntityId)(100 + i), id, query, query);
            unit.InitUi(i == 3 ? 4 : 1);
            // Health falls by 9 from unit to unit, so that the bars differ: the first has 150, the
            // last 150 - 99 = 51.
            Stats(unit, (TagKey.UnitStats_MaxHealth, 150), (TagKey.UnitStats_RemainingHealth, 150 - i * 9));
            var cast = new SceneObject($"Cast {i}").Add<Cast>();
            (int column, int row) = (i % 3 * 2 + First, i / 3 * 2 + First);
            // Three units share a row, and each has two tiles side by side: unit 7 gets columns 3
            // and 4 in row 5. The twelve states therefore reach up to column 6 and row 7, which
            // the board must have.
            cast.Path = [board.GetLogicalTileAt(column, row)!, board.GetLogicalTileAt(column + 1, row)!];
            unit.Place([cast.Path[0]], own ? 150 : 210);
            unit.PlayAddTimeline(true, false, null);
            // Comes after the health is set, because Predict reads it. Unit 8 has 78, so a damage
            // of 30 to 60 leaves it some; unit 9 has 69, less than the 160 to 190 predicted for
            // it.
            states[i].Prepare(unit, cast);
            (cast.Unit, cast.Again) = (unit, states[i].Again);
        }
    }

    private static void Stats(UnitView unit, params (TagKey, int)[] stats) => unit.UpdateStats(new(stats.Select(stat => KeyValuePair.Create(stat.Item1, stat.Item2))));

    private static void Affect(UnitView unit, params EffectType[] effects)
    {
        // The effect's number is also its entity id, so different effects on a unit don't share
        // one.
        foreach (var effect in effects) unit.AddEffect((EntityId)(int)effect, effect);
    }

    private static void Hit(UnitView unit, int health)
    {
        // A rise in health is no hit, so it only updates the stats. The unit that is hit begins at
        // 123 and goes down by 18 to 15; as that is not above Damage, the next call asks for 150
        // and comes through here.
        if (health > unit.Health) Stats(unit, (TagKey.UnitStats_RemainingHealth, health));
        else unit.GetHit(new(null, unit.Id, default, new([KeyValuePair.Create(TagKey.UnitStats_RemainingHealth, health)])), false, true, false);
    }

    /// <summary>
    /// Health is read at the time of the call, so a unit whose health changes later needs a new
    /// prediction.
    /// </summary>
    private static void Predict(UnitView unit, int least, int most)
    {
        MinMaxDamage damage = new(least, most);
        unit.DisplayHealthAndArmorBarAboveHead();
        unit.ShowDamagePrediction(new() { CurrentHealth = unit.Health, DefaultScenario = new(100, new(damage, default, default)), BlockScenarios = [], AccurateHealthDamage = damage });
    }

    /// <summary>Repeats a unit's action every few seconds.</summary>
    private sealed class Cast : Behaviour
    {
        private const float Pause = 2.4f;

        /// <summary>
        /// Open sets these after it has added the component. The steps below use Unit without a
        /// test for null.
        /// </summary>
        internal UnitView Unit = null!;
        internal Action<UnitView, Cast>? Again;
        internal TileView[] Path = [];
        private float _left = Pause;
        private int _at;

        /// <summary>
        /// Switches between the two tiles. The unit is placed on the first, so the first call has
        /// to lead to the second.
        /// </summary>
        internal UnitMovementPathNode Next() => new([Path[_at = 1 - _at]], true);

        /// <summary>
        /// The view is not a component itself, so its fixed step and its frame update are passed on
        /// from here.
        /// </summary>
        protected override void OnFixedStep() => Unit.FixedUpdate();

        protected override void OnFrame()
        {
            Unit.Update();
            // The unit is updated before this exit, so units without a repeated action stay
            // animated too. The time left only runs down for those that have one.
            if (Again == null || (_left -= Clock.Delta) > 0) return;
            _left = Pause;
            Again(Unit, this);
        }
    }
}
