/*
 * Opens battles in a game world, gives Display.Size one shape after another, and measures on the
 * screen where tiles, bars, panels and machines end up. World positions go through the main
 * camera's WorldToScreen and panels through OnScreen, so both can be compared in pixels. After
 * each change the world must be stepped some frames before measuring, as layout and camera only
 * follow then. Tests that try several shapes gather what is wrong in a list and assert at the end,
 * so one run reports every bad shape.
 */
using System.Numerics;
using Engine;
using KalnBattle;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>People turn their phones and drag their windows in the middle of a battle.</summary>
[Trait("Category", "Slow")]
public class WindowShapeTests
{
    [Fact]
    public void BarsAndBoardFollowEveryShapeOfTheWindow()
    {
        using var world = GameWorld.Open();
        var view = BattleScene.Open(new ContentBattleSource(1).Create(9, new(9), PlayerType.Human), 9, 1, autoPlay: false);
        for (var frame = 0; frame < 200; frame++) world.Step(1 / 30f);
        var camera = SceneObject.FindAll<Camera>().First(c => c.SceneObject.Tag == "MainCamera");
        List<string> wrong = [];
        // The first shape comes again at the end, which shows that the view also finds its way
        // back after all the others.
        foreach (var (width, height) in new[] { (540, 960), (400, 900), (1280, 720), (320, 480), (450, 975), (800, 700), (2560, 1440), (1920, 400), (540, 960) })
        {
            Display.Size = new(width, height);
            for (var frame = 0; frame < 5; frame++) world.Step(1 / 30f);
            Vector2 At(Vector3 place) => camera.WorldToScreen(place) is var at ? new(at.X, at.Y) : default;
            var panel = SceneObject.FindAll<KalnInfoBarHud>().First().RectTransform.OnScreen();
            foreach (var unit in view.GameViews.GetAllUnitViews())
            {
                // Where the bars should be is worked out anew from the unit's place in the world
                // plus its Aside, then compared with where they are drawn; 2 pixels are allowed
                // between them.
                var (feet, bars) = (At(unit.Position + unit.Hud.Value!.Aside), unit.Hud.Value.Bars.OnScreen().Center);
                if (Vector2.Distance(feet, bars) > 2) wrong.Add($"{width}x{height}: the bars of {unit.UnitId} are at {bars}, it stands at {feet}");
            }
            var tiles = view.GameViews.GetAllTiles().ConvertAll(tile => At(tile.Position));
            if (tiles.Exists(tile => tile.X < 0 || tile.X > width)) wrong.Add($"{width}x{height}: columns are cut off");
            // Columns may never leave the window, but rows may in part: with 42 tiles, 42 / 4
            // gives 10, so 10 hidden centres pass and 11 fail.
            if (tiles.Count(tile => tile.Y < 0 || tile.Y > height || panel.Contains(tile)) > tiles.Count / 4) wrong.Add($"{width}x{height}: much of the board is out of sight");
        }
        Assert.Empty(wrong);
    }

    /// <summary>Also while heroes take their places.</summary>
    [Fact]
    public void TheBoardFillsWideWindowsBetweenWhatStandsAboveAndBelow()
    {
        using var world = GameWorld.Open();
        Display.Size = new(1280, 720);
        var (battle, deployment) = new ContentBattleSource(1).CreateToPlay(7);
        var view = BattleScene.Open(battle, 9, 1, autoPlay: false, null, deployment);
        for (var frame = 0; frame < 40; frame++) world.Step(1 / 30f);
        var camera = SceneObject.FindAll<Camera>().First(c => c.SceneObject.Tag == "MainCamera");
        List<string> wrong = [];
        foreach (var (width, height, least) in new[] { (800, 760, 0.45f), (900, 700, 0.48f), (1024, 768, 0.45f), (1280, 720, 0.34f), (1920, 1080, 0.34f) })
        {
            Display.Size = new(width, height);
            for (var frame = 0; frame < 8; frame++) world.Step(1 / 30f);
            // What covers the board is measured again for each shape, after the steps, because
            // these rectangles change with the window.
            var covering = new[] { SceneObject.FindAll<KalnInfoBarHud>().First().RectTransform.Parent!.Get<RectTransform>()!, SceneObject.FindAll<UnitDeploymentHud>().First().GetInChildren<ScrollRect>().First().RectTransform }.Select(part => part.OnScreen())
                .ToArray();
            var area = 0f;
            foreach (var tile in view.GameViews.GetAllTiles())
            {
                // The six corners of a tile lie 2 units from its centre, 60 degrees apart,
                // beginning on the X axis.
                var corners = Enumerable.Range(0, 6).Select(i => camera.WorldToScreen(tile.Position + 2 * new Vector3(MathF.Cos(i * MathF.PI / 3), 0, MathF.Sin(i * MathF.PI / 3)))).ToArray();
                // The shoelace formula gives the area of the tile on the screen. Its sign depends
                // on the direction of the corners, which is the same for all tiles, so the sum
                // does not cancel out and Abs is needed only once, at the end. A regular hexagon
                // with corners 20 pixels from its centre adds about 1039.
                for (var i = 0; i < 6; i++) area += (corners[i].X * corners[(i + 1) % 6].Y - corners[(i + 1) % 6].X * corners[i].Y) / 2;
                if (Array.Exists(corners, at => at.X < 0 || at.X > width || at.Y < 0 || at.Y > height || Array.Exists(covering, part => part.Contains(new(at.X, at.Y)))))
                    wrong.Add($"{width}x{height}: the tile at {tile.Position} is cut off");
            }
            // At 1280x720 the window has 921600 pixels, so a least share of 0.34 asks for about
            // 313000 of them to be board.
            if (MathF.Abs(area) / width / height is var share && share < least) wrong.Add($"{width}x{height}: the board has {share} of the window");
        }
        Assert.Empty(wrong);
    }

    /// <summary>Below what waves show, and also while somebody is chosen to come for a fallen hero.</summary>
    [Theory, InlineData("C1_01"), InlineData("C2_10_Voyamere")]
    public void NoRowLiesBehindAPanel(string board)
    {
        using var world = GameWorld.Open();
        ContentBattleSource source = new(1);
        // Battles are counted from 1 and FindIndex from 0, hence the added 1. A board that is not
        // in the campaign would give 0.
        var number = new ContentBattles(source.Content).Campaign.ToList().FindIndex(it => it.boardId == board) + 1;
        var view = BattleScene.Open(source.Create(number, new(9), PlayerType.Human), 9, 1, autoPlay: false);
        for (var frame = 0; frame < 200; frame++) world.Step(1 / 30f);
        view.CameraMovement.MakeRoomForMode(WavesProgressHud.CoveredShare, () => WavesProgressHud.Height);
        var (hud, camera) = (SceneObject.FindAll<KalnGameHud>().First(), SceneObject.FindAll<Camera>().First(c => c.SceneObject.Tag == "MainCamera"));
        List<string> wrong = [];
        foreach (var (width, height) in new[] { (540, 960), (450, 975), (700, 900), (800, 760), (1024, 768), (1600, 900), (1920, 400) })
        {
            Display.Size = new(width, height);
            Look("at rest", SceneObject.FindAll<KalnInfoBarHud>().First().RectTransform);
            // The spawn point is the tile with the greatest Z.
            hud.UnitDrafting_ShowHud(new() { SelectedSpawnPoint = view.GameViews.GetAllTiles().MaxBy(tile => tile.Position.Z)!.LogicalPosition }, _ => { }, () => { });
            Look("with offers", SceneObject.FindAll<UnitDraftingHud>().First().GetInChildren<RectTransform>().First(part => part.SceneObject.Name == "Strip"));
            hud.UnitDrafting_HideHud();
            Look("after them", SceneObject.FindAll<KalnInfoBarHud>().First().RectTransform);
            // Only the sideways position is compared, after the 25 frames of the last Look have
            // given the camera time to return.
            if (MathF.Abs(view.CameraMovement.MovementContainer.LocalPosition.X - view.CameraMovement.PositionForSize!.X) > 0.1f) wrong.Add($"{width}x{height}: the view has not come back");

            // Steps 25 frames of 1/15 s, about 1.7 s, so that movements can end, and then checks
            // all tile corners against the given panel.
            void Look(string when, RectTransform panel)
            {
                for (var frame = 0; frame < 25; frame++) world.Step(1 / 15f);
                var corners = view.GameViews.GetAllTiles()
                    .SelectMany(tile => Enumerable.Range(0, 6).Select(i => camera.WorldToScreen(tile.Position + 2 * new Vector3(MathF.Cos(i * MathF.PI / 3), 0, MathF.Sin(i * MathF.PI / 3))).Y)).ToList();
                // Y grows upwards, so the lowest corner must not be below the panel's upper edge,
                // nor the highest above the window. With a panel up to 200 in a window 960 high,
                // corners from 210 to 950 pass and from 190 to 950 do not.
                if (corners.Min() < panel.OnScreen().Max.Y || corners.Max() > height) wrong.Add($"{width}x{height}, {when}: tiles from {corners.Min():0} to {corners.Max():0}, the panel up to {panel.OnScreen().Max.Y:0}");
            }
        }
        Assert.True(wrong.Count == 0, string.Join("\n", wrong));
    }

    /// <summary>They stand beyond the ends of the board.</summary>
    [Fact]
    public void WideWindowsShowTheMachinesOfBothSides()
    {
        using var world = GameWorld.Open();
        Display.Size = new(1280, 720);
        var view = BattleScene.Open(new ContentBattleSource(1).Create(9, new(9), PlayerType.Human), 9, 1, autoPlay: false);
        for (var frame = 0; frame < 30; frame++) world.Step(1 / 30f);
        var camera = SceneObject.FindAll<Camera>().First(c => c.SceneObject.Tag == "MainCamera");
        var places = new[] { TeamId.Team1_Default, TeamId.Team2_DefaultEnemy }.Select(team => view.GameViews.GetMachineOfWarPlatform(team)!.GetPosition()).ToArray();
        // Both places are asked for before any frame is stepped, so the camera has to fit them in
        // together, not one after the other.
        foreach (var place in places) SceneObject.FindAll<CameraMovement>().First().Reach(place);
        for (var frame = 0; frame < 30; frame++) world.Step(1 / 30f);
        // The window is 720 high, so each machine's place keeps at least 40 pixels from the upper
        // and lower edge.
        Assert.All(places, place => Assert.InRange(camera.WorldToScreen(place).Y, 40, 680));
    }
}
