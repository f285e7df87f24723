using System.Numerics;
using Engine;
using KalnBattle;
using KalnClient;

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
        foreach (var (width, height) in new[] { (540, 960), (400, 900), (1280, 720), (320, 480), (450, 975), (800, 700), (2560, 1440), (1920, 400), (540, 960) })
        {
            Display.Size = new(width, height);
            for (var frame = 0; frame < 5; frame++) world.Step(1 / 30f);
            Vector2 At(Vector3 place) => camera.WorldToScreen(place) is var at ? new(at.X, at.Y) : default;
            var panel = SceneObject.FindAll<KalnInfoBarHud>().First().RectTransform.OnScreen();
            foreach (var unit in view.GameViews.GetAllUnitViews())
            {
                var (feet, bars) = (At(unit.Position), unit.Hud.Value!.Bars.OnScreen().Center);
                if (Vector2.Distance(feet, bars) > 2) wrong.Add($"{width}x{height}: the bars of {unit.UnitId} are at {bars}, it stands at {feet}");
            }
            var tiles = view.GameViews.GetAllTiles().ConvertAll(tile => At(tile.Position));
            if (tiles.Exists(tile => tile.X < 0 || tile.X > width)) wrong.Add($"{width}x{height}: columns are cut off");
            if (tiles.Count(tile => tile.Y < 0 || tile.Y > height || panel.Contains(tile)) > tiles.Count / 4) wrong.Add($"{width}x{height}: much of the board is out of sight");
        }
        Assert.Empty(wrong);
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
        var places = new[] { TeamId.Team1_Default, TeamId.Team2_DefaultEnemy }.Select(team => view.GameViews.GetMachineOfWarPlatform(team).GetPosition()).ToArray();
        foreach (var place in places) SceneObject.FindAll<CameraMovement>().First().Reach(place);
        for (var frame = 0; frame < 30; frame++) world.Step(1 / 30f);
        Assert.All(places, place => Assert.InRange(camera.WorldToScreen(place).Y, 40, 680));
    }
}
