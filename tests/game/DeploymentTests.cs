using System.Numerics;
using Engine;
using KalnClient;
using KalnCore;

namespace Kaln.Tests;

/// <summary>A person chooses who fights, by taps alone.</summary>
[Collection("window")]
public class DeploymentTests
{
    [Fact]
    public void HeroesAreSwappedOnTheBoardAndThoseThatStandThereFight()
    {
        using var world = GameWorld.Open(1080, 1920);
        var (battle, deployment) = new ContentBattleSource(1).CreateToPlay(10);
        var view = BattleScene.Open(battle, 5, 1, autoPlay: false, null, deployment);
        Step(40);
        var hud = Assert.Single(SceneObject.FindAll<UnitDeploymentHud>());
        var placed = Placed();
        Assert.Equal(5, placed.Count);

        // The strongest of those who are not on the board goes into the hand, and from there into the place of another hero.
        var card = SceneObject.FindAll<HeroWidget>().Where(card => card.UnitModel != null && !placed.ContainsKey(card.UnitModel.Id)).MaxBy(card => card.UnitModel!.GetPower())!;
        Tap(ScreenOf(card.RectTransform));
        Assert.Equal(card.UnitModel!.Id, hud.UnitInHand);
        var (old, at) = placed.First();
        Tap(view.GameViews.GetAllTiles().First(tile => tile.LogicalPosition == at).Position);
        Assert.Equal(at, Placed()[card.UnitModel.Id]);
        Assert.Equal(old, hud.UnitInHand);

        Tap(ScreenOf(hud.GetInChildren<Button>().First(button => button.SceneObject.Name == "StartBattle").RectTransform));
        Step(200);
        Assert.True(hud.IsHidden());
        Assert.Equal([.. placed.Keys.Where(id => id != old), card.UnitModel.Id], view.GameViews.GetAllUnitViews().Where(unit => unit.IsFriend).Select(unit => unit.UnitId).ToHashSet());

        Dictionary<string, KalnBattle.AxialCoordinate> Placed() => view.GameViews.GetPlaceholderUnitViews().ToDictionary(unit => unit.UnitId, unit => unit.CoordinatePosition);

        void Tap(object place)
        {
            var at = place is Vector2 screen ? screen : SceneObject.FindAll<Camera>().First(c => c.SceneObject.Tag == "MainCamera").WorldToScreen((Vector3)place) is var seen ? new(seen.X, seen.Y) : default;
            Devices.Simulate(new Finger(0, at, TouchPhase.Began));
            Step(2);
            Devices.Simulate(new Finger(0, at, TouchPhase.Ended));
            Step(3);
        }

        void Step(int frames)
        {
            for (var i = 0; i < frames; i++) world.Step(1 / 30f);
        }
    }

    static Vector2 ScreenOf(RectTransform it)
    {
        var corners = new Vector3[4];
        it.WorldCorners(corners);
        var (root, middle) = (it.GetInParents<Canvas>()!.Root.RectTransform, (corners[0] + corners[2]) / 2);
        var at = root.ToLocal(middle);
        return (new Vector2(at.X, at.Y) - root.Rect.Min) * it.GetInParents<Canvas>()!.Root.ScaleFactor;
    }
}
