/*
 * Checks what a finger on the battlefield means by asking KalnInputController what it hits at
 * points computed from the figures' own places. Each test opens a battle without computer play and
 * lets it run 200 frames before it measures anything. The first two touch figures and their rims
 * and compare the tile found with the unit's own; the third moves a hero behind and before a boss
 * and reads how far the boss fades. Steps of zero length take in a touch while no time passes.
 */
using System.Numerics;
using Engine;
using KalnBattle;
using KalnClient;

namespace Kaln.Tests;

/// <summary>A finger means what it sees, not the ground behind it.</summary>
[Trait("Category", "Slow")]
public class FigureTouchTests
{
    /// <summary>In a pile where nobody moves: who acts covers others in ways of his own.</summary>
    [Theory]
    [InlineData(9, 540, 960), InlineData(22, 540, 960), InlineData(41, 540, 960), InlineData(9, 1280, 720), InlineData(22, 1280, 720), InlineData(41, 1280, 720)]
    public void ATapOnAFigureMeansItsUnit(int battle, int width, int height)
    {
        using var world = GameWorld.Open(width, height);
        var configuration = new ContentBattleSource(1).Create(battle, new(battle), PlayerType.Human);
        BattleCommand.Pile(configuration, onSteps: true);
        var view = BattleScene.Open(configuration, battle, 1, autoPlay: false);
        for (var i = 0; i < 200; i++) world.Step(1 / 30f);
        var camera = SceneObject.FindAll<Camera>().First(c => c.SceneObject.Tag == "MainCamera");
        KalnInputController fingers = new(-1, camera, 0);
        var units = view.GameViews.GetAllUnitViews().ToList();
        // Three points on each of eight units make at least 24 samples, enough for the ratio at
        // the end to mean something.
        Assert.True(units.Count >= 8);
        List<string> wrong = [];
        var (hits, covered) = (0, 0);
        foreach (var unit in units)
            foreach (var point in new[] { UnitViewPivotPoint.Head, UnitViewPivotPoint.Chest, UnitViewPivotPoint.Base })
            {
                var at = camera.WorldToScreen(unit.GetPivotPoint(point).Position);
                Devices.Simulate(new Finger(0, new(at.X, at.Y), TouchPhase.Began));
                world.Step(0);
                var tile = view.GameViews.TileByObject(fingers.GetHit(ignoreUI: true));
                // A hit gives a tile, not a unit, so the unit is found by the tiles it stands on;
                // a large one has several.
                var found = units.Find(other => other.Tiles.Any(under => under.Id == tile?.Id));
                // Another unit is accepted only if it stands nearer to the camera than the one
                // aimed at. Somebody further back, or nobody, is wrong.
                if (found == unit) hits++;
                else if (found != null && Depth(found) < Depth(unit)) covered++;
                else wrong.Add($"{unit.UnitId} {point}: {found?.UnitId ?? "nobody"}");
                // The touch is withdrawn before finger 0 comes down at the next point.
                Devices.Simulate(new Finger(0, new(at.X, at.Y), TouchPhase.Cancelled));
                world.Step(0);
            }
        // With 24 points, 20 hits and 4 covered pass, since 20 > 16; 19 and 5 do not.
        Assert.True(wrong.Count == 0 && hits > covered * 4, $"{hits} hits, {covered} covered; {string.Join(", ", wrong)}");

        // Distance along the camera's line of sight, not the straight distance, so that figures at
        // the edge of the picture compare fairly.
        float Depth(AUnitView unit) => Vector3.Dot(unit.Position - camera.Transform.Position, camera.Transform.Forward);
    }

    /// <summary>Between his horns an enemy is seen who stands further back. Nobody aims between them.</summary>
    [Fact]
    public void TheRimOfAFigureBelongsToIt()
    {
        const int Rim = 4;
        using var world = GameWorld.Open();
        var battle = new ContentBattleSource(1).Create(3, ["vethruQuellor"], ["vharrNpc2GnawerSwarm"], PlayerType.Human);
        BattleTouchTests.Place(battle, [(3, 3)], [(3, 4)]);
        var view = BattleScene.Open(battle, 5, 1, autoPlay: false);
        for (var i = 0; i < 200; i++) world.Step(1 / 30f);
        var camera = SceneObject.FindAll<Camera>().First(c => c.SceneObject.Tag == "MainCamera");
        KalnInputController fingers = new(-1, camera, 0);
        var hero = view.GameViews.GetUnitViewAt(3, 3)!;
        var head = camera.WorldToScreen(hero.GetPivotPoint(UnitViewPivotPoint.Head).Position);
        var (rim, wrong) = (0, 0);
        // Higher up lies the middle of the tile behind, which means that tile.
        for (var y = 0; y < 20; y += Rim)
            for (var x = -24; x < 24; x += Rim)
            {
                var at = new Vector2(head.X + x, head.Y + y);
                // A point is on the rim if it misses the hero while its neighbour 4 to the left,
                // right or below hits him. If he reaches 9 to the right, 8 is on him, 12 is rim
                // and 16 is not.
                if (IsHero(at) || !IsHero(at with { X = at.X - Rim }) && !IsHero(at with { X = at.X + Rim }) && !IsHero(at with { Y = at.Y - Rim })) continue;
                rim++;
                Devices.Simulate(new Finger(0, at, TouchPhase.Began));
                world.Step(0);
                // The plain ray misses the hero here, so GetHit has to find him by its own
                // tolerance.
                if (Find(fingers.GetHit(ignoreUI: true)) != hero.Tiles[0].Id) wrong++;
                Devices.Simulate(new Finger(0, at, TouchPhase.Cancelled));
                world.Step(0);
            }
        // Without a least number of rim points the test would also pass if none had been tried.
        Assert.True(rim > 5 && wrong == 0, $"{wrong} of {rim}");

        bool IsHero(Vector2 at) => fingers.Raycast(at, out var hit) && hit.Collider is FigureCollider && Find(hit.Collider.SceneObject) == hero.Tiles[0].Id;
        EntityId? Find(SceneObject? touched) => touched == null ? null : view.GameViews.TileByObject(touched)?.Id;
    }

    /// <summary>A boss on several tiles is wide enough to stand before somebody. Others give way only to those whom players look at.</summary>
    [Theory, InlineData(true, false, 0.5f), InlineData(false, false, 1), InlineData(false, true, 0.35f)]
    public void AFigureIsSeenThroughWhileAFaceIsBehindIt(bool isLarge, bool isChosen, float share)
    {
        using var world = GameWorld.Open();
        var battle = new ContentBattleSource(1).Create(3, ["vethruQuellor"], ["vharrNpc4Warrior"], PlayerType.Human);
        BattleTouchTests.Place(battle, [(3, 3)], [(3, 6)]);
        var view = BattleScene.Open(battle, 5, 1, autoPlay: false);
        Step(200);
        var forward = SceneObject.FindAll<Camera>().First(c => c.SceneObject.Tag == "MainCamera").Transform.Forward;
        var (hero, boss) = (view.GameViews.GetAllUnitViews().Single(it => it.IsFriend), view.GameViews.GetAllUnitViews().Single(it => !it.IsFriend));
        ClearsView.AddTo(boss.PooledView, isLarge);
        if (isChosen) hero.VisualizeAsSelected();
        else hero.HideAllSelectionVisualizations();
        var apart = Share();
        var place = hero.PooledView.ContainerTransform;
        var toBoss = Head(boss) - Head(hero);
        // The hero's head goes to the boss's head and then 3 further from the camera. The later
        // step back by 6 puts him 3 in front of it.
        place.Position += toBoss + forward * 3;
        Step(40);
        var behind = Share();
        place.Position -= forward * 6;
        Step(40);
        // The shares are compared exactly, so each fade must have ended within its 40 frames. Only
        // a hero behind may change the boss.
        Assert.Equal((1f, share, 1f), (apart, behind, Share()));

        float Share() => boss.GetFadeEffect()!.Share;
        static Vector3 Head(AUnitView unit) => unit.GetPivotPoint(UnitViewPivotPoint.Head)!.Position;
        void Step(int frames)
        {
            for (var i = 0; i < frames; i++) world.Step(1 / 30f);
        }
    }
}
