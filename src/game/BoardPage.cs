using Art;
using Engine;
using KalnBattle;
using KalnClient;
using KalnClient.Boards;
using KalnMeta;

namespace Kaln;

/// <summary>The boards of the game as a battle shows them, with every mark on some tile. A sheet for each.</summary>
sealed class BoardPage : GalleryPage
{
    public override string Name => "boards";
    public override int Order => 55;

    public override void Open(GallerySheet sheet)
    {
        sheet.Bare = true;
        var content = GameContent.Load(Folders.Content);
        sheet.Count = content.Boards.Count;
        var board = content.Boards[sheet.Index].GetBattleConfigVersion();
        var theme = (Theme)(sheet.Index % 5);
        (RenderSettings.Mood, RenderSettings.Ambient) = (Mood.Day, new(0.40f, 0.47f, 0.68f));
        var (visuals, setup) = (new KalnVisualConfiguration(), new GameViewSetup());
        BoardSetup.Fill(visuals, setup);
        KalnVisuals.Init(visuals, []);
        KalnUniverse universe = new() { VisualConfiguration = visuals, Tiles = [.. BoardSetup.Tiles(content.Tiles)] };

        var camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>();
        var rig = CameraMovement.Create(new SceneObject("Rig").Transform);
        rig.Init(board.Width, board.Height, false, camera, 0);
        (camera.Orthographic, camera.Size, camera.Near, camera.Far) = (true, rig.CameraProxy.OrthographicSize, 10, 220);
        (camera.Transform.Position, camera.Transform.Rotation) = (rig.CameraProxy.Transform.Position, rig.CameraProxy.Transform.Rotation);

        KalnBoardView view = new(
            BoardSetup.Look(board, theme), board, new(), camera, setup, new ConfirmationCheckmark(visuals), universe, new("Board"), new("Land"), null!, 0, null!,
            null!, null!, null!, null!, null!, null!, null!, null!, GameMode.Unknown, false, false, null!);
        view.LoadTileVisuals();
        view.LoadVignette();
        foreach (var (column, row) in new[] { (2, 3), (3, 3), (4, 3), (3, 4), (2, 4) }) view.GetLogicalTileAt(column, row).ShowMove();
        view.GetLogicalTileAt(3, 4).ShowConfirm(false);
        view.GetLogicalTileAt(4, 4).ShowFinalMovementTileVisualization();
        view.GetLogicalTileAt(3, 2).ShowFootprints(0, false);
        view.GetLogicalTileAt(1, 6).ShowZoneOfTerror_Attackable();
        view.GetLogicalTileAt(2, 6).ShowZoneOfTerror_Ability();
        view.GetLogicalTileAt(3, 6).VisualizeAsPossibleAbility();
        view.GetLogicalTileAt(4, 6).VisualizeAsInspected();
        view.GetLogicalTileAt(5, 6).ShowObscuredOverlayVisualization();
        view.GetLogicalTileAt(1, 1).ShowTerritoryEffect(TerritoryEffectState.Player);
        view.GetLogicalTileAt(5, 1).ShowTerritoryEffect(TerritoryEffectState.Enemy);
    }
}
