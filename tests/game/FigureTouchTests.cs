using Engine;
using KalnBattle;
using KalnClient;

namespace Kaln.Tests;

/// <summary>A finger means what it sees, not the ground behind it.</summary>
[Trait("Category", "Slow")]
public class FigureTouchTests
{
    /// <summary>When the sides have met.</summary>
    [Theory]
    [InlineData(9), InlineData(22), InlineData(41)]
    public void ATapOnAFigureMeansItsUnit(int battle)
    {
        using var world = GameWorld.Open();
        var view = BattleScene.Open(new ContentBattleSource(1).Create(battle, new(battle), PlayerType.Human), battle, 1, autoPlay: true);
        // The computer thinks beside the game, on a busy machine for longer.
        Beside.Wait(() => HaveMet() && Idle().Count >= 5, () => world.Step(1 / 30f));
        var camera = SceneObject.FindAll<Camera>().First(c => c.SceneObject.Tag == "MainCamera");
        KalnInputController fingers = new(-1, camera, 0);
        var units = Idle();
        List<string> wrong = [];
        var (hits, covered) = (0, 0);
        foreach (var unit in units)
            foreach (var point in new[] { UnitViewPivotPoint.Head, UnitViewPivotPoint.Chest, UnitViewPivotPoint.Base })
            {
                var at = camera.WorldToScreen(unit.GetPivotPoint(point)!.Position);
                if (at.X < 0 || at.Y < 0 || at.X >= 540 || at.Y >= 960) continue;
                Devices.Simulate(new Finger(0, new(at.X, at.Y), TouchPhase.Began));
                world.Step(0);
                var tile = view.GameViews.TileByObject(fingers.GetHit(ignoreUI: true)!);
                var found = units.Find(other => other.Tiles.Any(under => under.Id == tile?.Id));
                if (found == unit) hits++;
                else if (found != null && found.Position.Z < unit.Position.Z) covered++;
                else wrong.Add($"{unit.UnitId} {point}: {found?.UnitId ?? "nobody"}");
                Devices.Simulate(new Finger(0, new(at.X, at.Y), TouchPhase.Cancelled));
                world.Step(0);
            }
        Assert.True(wrong.Count == 0 && hits > covered * 4, $"{hits} hits, {covered} covered; {string.Join(", ", wrong)}");

        List<AUnitView> Idle() => [.. view.GameViews.GetAllUnitViews().Where(unit => unit.State == UnitState.Idle && !unit.IsDead())];
        bool HaveMet() => view.Runner?.Match.GetState() is { } state && state.IsInitialized() && state.GetMatchTurn().GetAmountOfTurnsEnded(0) > 3;
    }
}
