/*
 * Builds real board views for the gallery without a running battle. Both pages go through
 * BoardPage.Build, which loads the content, picks the board by the sheet's index, sets up light
 * and camera and returns the loaded view. BoardPage then puts marks on its tiles, while
 * SceneryPage adds the surroundings and a match that a small behaviour marks as started after a
 * delay.
 */
using Art;
using Engine;
using KalnBattle;
using KalnClient;
using KalnClient.Boards;
using KalnMeta;

namespace Kaln;

/// <summary>Shows the boards as in a battle, a sheet for each, with every kind of mark on some tile.</summary>
internal sealed class BoardPage : GalleryPage
{
    public override string Name => "boards";
    public override int Order => 55;

    public override void Open(GallerySheet sheet)
    {
        var view = Build(sheet, null);
        // The marks sit on fixed tiles in columns 1 to 5 and rows 1 to 6, so each board shown
        // needs tiles there.
        foreach (var (column, row) in new[] { (2, 3), (3, 3), (4, 3), (3, 4), (2, 4) }) view.GetLogicalTileAt(column, row)!.ShowMove();
        // This tile already shows a move from the loop above; the confirmation comes on top of it.
        view.GetLogicalTileAt(3, 4)!.ShowConfirm(false);
        view.GetLogicalTileAt(4, 4)!.ShowFinalMovementTileVisualization();
        view.GetLogicalTileAt(3, 2)!.ShowFootprints(0, false);
        view.GetLogicalTileAt(2, 2)!.ShowFootprints(0, true);
        view.GetLogicalTileAt(1, 6)!.ShowZoneOfTerror_Attackable();
        view.GetLogicalTileAt(2, 6)!.ShowZoneOfTerror_Ability();
        view.GetLogicalTileAt(3, 6)!.VisualizeAsPossibleAbility();
        view.GetLogicalTileAt(4, 6)!.VisualizeAsInspected();
        view.GetLogicalTileAt(5, 6)!.ShowObscuredOverlayVisualization();
        view.GetLogicalTileAt(1, 1)!.ShowTerritoryEffect(TerritoryEffectState.Player);
        view.GetLogicalTileAt(5, 1)!.ShowTerritoryEffect(TerritoryEffectState.Enemy);
    }
    /// <summary>Builds a sheet for one board, in its own landscape or in a given one.</summary>
    internal static KalnBoardView Build(GallerySheet sheet, Func<string, Theme>? land)
    {
        sheet.Bare = true;
        var content = GameContent.Load(Folders.Content);
        sheet.Count = content.Boards.Count;
        // An index past the end shows the last board: with 12 boards, index 20 gives board 11. At
        // least one board must exist, or the index becomes -1.
        var board = content.Boards[Math.Min(sheet.Index, sheet.Count - 1)].GetBattleConfigVersion();
        (RenderSettings.Mood, RenderSettings.Ambient) = (Mood.Day, new(0.40f, 0.47f, 0.68f));
        var (visuals, setup) = (new KalnVisualConfiguration(), new GameViewSetup());
        BoardSetup.Fill(visuals, setup);
        KalnVisuals.Init(visuals, []);
        KalnUniverse universe = new() { VisualConfiguration = visuals, Tiles = [.. BoardSetup.Tiles(content.Tiles)] };

        var camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>();
        var rig = CameraMovement.Create(new SceneObject("Rig").Transform);
        // The rig works out its view from the board's width and height, so this comes before the
        // camera copies size, position and rotation from its proxy. They are copied once and do
        // not follow the rig later.
        rig.Init(board.Width, board.Height, false, camera, 0);
        (camera.Orthographic, camera.Size, camera.Near, camera.Far) = (true, rig.CameraProxy.OrthographicSize, 10, 220);
        (camera.Transform.Position, camera.Transform.Rotation) = (rig.CameraProxy.Transform.Position, rig.CameraProxy.Transform.Rotation);

        // Without a given landscape the sheets take five themes in turn, so index 7 gets theme 2.
        // With one, the board's id decides, or an empty text if it has none.
        KalnBoardView view = new(
            BoardSetup.Look(board, land?.Invoke(board.Id ?? "") ?? (Theme)(sheet.Index % 5)), board,
            new(setup, universe, camera, new ConfirmationCheckmark(visuals), new("Board"), new("Land")));
        view.LoadTileVisuals();
        view.LoadVignette();
        return view;
    }
}

/// <summary>Shows what moves in the air and around the boards, a sheet for each landscape. Half-way the battle begins and the birds fly off.</summary>
internal sealed class SceneryPage : GalleryPage
{
    public override string Name => "scenery";
    public override int Order => 56;

    public override void Open(GallerySheet sheet)
    {
        // The sheets are counted by boards here too, so boards that share a landscape show it
        // again.
        var view = BoardPage.Build(sheet, ContentUniverse.GetTheme);
        MatchView match = new(0);
        var air = view.LoadLevelSpecificObjects()!;
        // Guns need a battle to aim at.
        foreach (var guns in air.GetInChildren<BombardmentAmbientEffectVisuals>()) guns.SceneObject.SetActive(false);
        // The air and the Start behaviour below hold the same match, which is how the start of the
        // battle reaches the scenery.
        air.Init(null!, null!, match);
        new SceneObject("Match").Add<Start>().Match = match;
    }

    private sealed class Start : Behaviour
    {
        /// <summary>
        /// Set by Open right after the behaviour is added, and needed once the countdown ends.
        /// </summary>
        internal MatchView Match = null!;
        private float _left = 12;

        protected override void OnFrame()
        {
            // The first test lets this happen once: with 0.01 left and a frame of 0.02 the rest
            // falls to -0.01, the match starts, and later frames stop at that test.
            if (_left > 0 && (_left -= Clock.Delta) <= 0) Match.MarkMatchAsStarted();
        }
    }
}
