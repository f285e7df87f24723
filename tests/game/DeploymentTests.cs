using System.Numerics;
using Engine;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>A person chooses who fights, by taps alone.</summary>
[Trait("Category", "Slow")]
public class DeploymentTests
{
    /// <summary>As the lesson before says: strong armour in front, those who shoot behind.</summary>
    [Fact]
    public void ArmourIsProposedInFrontOfThoseWhoShoot()
    {
        using var world = GameWorld.Open();
        var (battle, deployment) = new ContentBattleSource(1).CreateToPlay(4);
        var view = BattleScene.Open(battle, 5, 1, autoPlay: false, null, deployment);
        for (var i = 0; i < 40; i++) world.Step(1 / 30f);
        var units = view.GameViews.GetPlaceholderUnitViews().OrderByDescending(unit => unit.Position.Z).ToList();
        Assert.Equal("sarmaAlmoric", units[0].UnitId);
        Assert.Equal("belvoraPellion", units[^1].UnitId);
        Assert.True(units[0].Position.Z > units[^1].Position.Z);
    }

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

        // Who is pulled to the place of another one changes places with him.
        var ((first, here), (second, there)) = (placed.First(), placed.Last());
        Tap(PlaceOf(here), PlaceOf(there));
        Assert.Equal((there, here), (Placed()[first], Placed()[second]));
        Assert.False(hud.HasUnitInHand);
        Tap(PlaceOf(there), PlaceOf(here));
        Assert.Equal(placed, Placed());

        // Pulled onto the cards he leaves the board, and from there onto a place he comes back.
        var cardOfFirst = ScreenOf(SceneObject.FindAll<HeroWidget>().First(it => it.UnitModel?.Id == first).RectTransform);
        Tap(PlaceOf(here), cardOfFirst);
        Assert.Equal((4, false), (Placed().Count, hud.HasUnitInHand));
        Tap(cardOfFirst, PlaceOf(here));
        Assert.Equal(placed, Placed());

        // A finger that misses a hero must not push all of them behind the cards.
        var seen = PlaceOf(here);
        Tap(new(540, 1300), new(540, 1000));
        Assert.Equal(seen, PlaceOf(here));

        // Whoever was only looked at stays, also when somebody else is looked at next.
        Tap(PlaceOf(here));
        Assert.Equal(first, hud.UnitInHand);
        Tap(new(2, 2));
        Assert.Equal(placed, Placed());
        Tap(PlaceOf(here));
        Tap(ScreenOf(SceneObject.FindAll<HeroWidget>().First(card => card.UnitModel?.Id == second).RectTransform));
        Assert.Equal(second, hud.UnitInHand);
        Assert.Equal(here, Placed()[first]);
        Tap(PlaceOf(there));

        // The strongest of those who are not on the board goes into the hand, and from there into the place of another hero.
        var card = SceneObject.FindAll<HeroWidget>().Where(card => card.UnitModel != null && !placed.ContainsKey(card.UnitModel.Id)).MaxBy(card => card.UnitModel!.GetPower())!;
        Tap(ScreenOf(card.RectTransform));
        Assert.Equal(card.UnitModel!.Id, hud.UnitInHand);
        var (old, at) = placed.First();
        Tap(PlaceOf(at));
        Assert.Equal(at, Placed()[card.UnitModel.Id]);
        Assert.False(hud.HasUnitInHand);

        // Nobody leaves heroes behind by one wrong tap.
        var start = ScreenOf(hud.GetInChildren<Button>().First(button => button.SceneObject.Name == "StartBattle").RectTransform);
        var line = Placed();
        hud.HandleOnRemoveAllHeroesPressed();
        Tap(ScreenOf(SceneObject.FindAll<HeroWidget>().First(it => it.UnitModel?.Id == first).RectTransform));
        Tap(PlaceOf(here));
        Tap(start);
        Tap(new(2, 2));
        Tap(start);
        Step(60);
        Assert.False(hud.IsHidden());
        foreach (var (hero, place) in line.Where(it => it.Key != first))
        {
            hud.PutUnitIntoHand(hero);
            Tap(PlaceOf(place));
        }

        line = Placed();
        Tap(start);
        Step(200);
        Assert.True(hud.IsHidden());
        Assert.Equal([.. placed.Keys.Where(id => id != old), card.UnitModel.Id], view.GameViews.GetAllUnitViews().Where(unit => unit.IsFriend).Select(unit => unit.UnitId).ToHashSet());

        // Whoever tries again finds them where they stood.
        view.RestartLastBattle();
        Step(40);
        Assert.Equal(line.OrderBy(it => it.Key), Placed().OrderBy(it => it.Key));

        Dictionary<string, KalnBattle.AxialCoordinate> Placed() => view.GameViews.GetPlaceholderUnitViews().ToDictionary(unit => unit.UnitId, unit => unit.CoordinatePosition);

        Vector2 PlaceOf(KalnBattle.AxialCoordinate at) =>
            SceneObject.FindAll<Camera>().First(c => c.SceneObject.Tag == "MainCamera").WorldToScreen(view.GameViews.GetTileViewAt(at).Position) is var seen ? new(seen.X, seen.Y) : default;

        void Tap(Vector2 at, Vector2? until = null)
        {
            Devices.Simulate(new Finger(0, at, TouchPhase.Began));
            Step(2);
            if (until is { } end) Devices.Simulate(new Finger(0, end, TouchPhase.Moved));
            Step(1);
            Devices.Simulate(new Finger(0, until ?? at, TouchPhase.Ended));
            Step(3);
        }

        void Step(int frames)
        {
            for (var i = 0; i < frames; i++) world.Step(1 / 30f);
        }
    }

    [Fact]
    public void CardsScrollSidewaysAndAreStillPulledUpOntoTheBoard()
    {
        using var world = GameWorld.Open(540, 960);
        var content = GameContent.Load(Folders.Content);
        ContentBattles battles = new(content);
        List<string> ids = [.. content.Config.units.lineup.Keys.Take(12)];
        var (battle, units, power) = battles.CreateCampaignBattleToDeploy(12, ids.Select(id => id + ":5"));
        var view = BattleScene.Open(battle, 5, 1, autoPlay: false, null, new(units, ids, battles.Campaign[11].spawnpoints, power));
        Step(40);
        var hud = Assert.Single(SceneObject.FindAll<UnitDeploymentHud>());
        var cards = SceneObject.FindAll<HeroWidget>().Where(card => card.UnitModel != null).OrderBy(card => ScreenOf(card.RectTransform).X).ToList();
        Assert.True(ScreenOf(cards[^1].RectTransform).X > 540);

        var (from, place) = (ScreenOf(cards[4].RectTransform), ScreenOf(cards[0].RectTransform));
        Drag(from, place);
        Assert.False(hud.HasUnitInHand);
        Assert.True(ScreenOf(cards[4].RectTransform).X < from.X - 100);

        var free = cards.First(card => ScreenOf(card.RectTransform).X is > 60 and < 480 && view.GameViews.GetPlaceholderUnitViews().All(unit => unit.UnitId != card.UnitModel!.Id));
        var at = view.GameViews.GetPlaceholderUnitViews().First().CoordinatePosition;
        var seen = SceneObject.FindAll<Camera>().First(c => c.SceneObject.Tag == "MainCamera").WorldToScreen(view.GameViews.GetTileViewAt(at).Position);
        Drag(ScreenOf(free.RectTransform), new(seen.X, seen.Y));
        Assert.Equal(free.UnitModel!.Id, view.GameViews.GetPlaceholderUnitViews().First(unit => unit.CoordinatePosition == at).UnitId);

        void Drag(Vector2 from, Vector2 to)
        {
            Devices.Simulate(new Finger(0, from, TouchPhase.Began));
            Step(2);
            for (var i = 1; i <= 8; i++)
            {
                Devices.Simulate(new Finger(0, Vector2.Lerp(from, to, i / 8f), TouchPhase.Moved));
                Step(1);
            }
            Devices.Simulate(new Finger(0, to, TouchPhase.Ended));
            Step(30);
        }

        void Step(int frames)
        {
            for (var i = 0; i < frames; i++) world.Step(1 / 30f);
        }
    }

    /// <summary>However many heroes there are, and however wide the window is.</summary>
    [Theory]
    [InlineData(3, 540, 960), InlineData(6, 540, 960), InlineData(10, 540, 960), InlineData(12, 480, 1040), InlineData(10, 1600, 900)]
    public void BothSidesAreSeenWhileHeroesArePlacedAndFromAsNearAsEverInTheBattle(int heroes, int width, int height)
    {
        using var world = GameWorld.Open(width, height);
        var content = GameContent.Load(Folders.Content);
        ContentBattles battles = new(content);
        List<string> ids = [.. content.Config.units.lineup.Keys.Take(heroes)];
        var (battle, units, power) = battles.CreateCampaignBattleToDeploy(12, ids.Select(id => id + ":5"));
        var view = BattleScene.Open(battle, 5, 1, autoPlay: false, null, new(units, ids, battles.Campaign[11].spawnpoints, power));
        for (var i = 0; i < 40; i++) world.Step(1 / 30f);

        var hud = Assert.Single(SceneObject.FindAll<UnitDeploymentHud>());
        var camera = SceneObject.FindAll<Camera>().First(c => c.SceneObject.Tag == "MainCamera");
        // In a wide window they lie beside the board.
        var cards = width > height ? 0 : ScreenOf(hud.GetInChildren<RectTransform>().First(part => part.SceneObject.Name == "Strip"), 1).Y;
        var banner = ScreenOf((RectTransform)SceneObject.FindAll<BattleStatusHud>().Single().Transform.First(), 0).Y;
        var feet = view.GameViews.GetAllUnitViews().Select(unit => unit.Tiles[0].Position).Concat(view.GameViews.GetPlaceholderUnitViews().Select(unit => view.GameViews.GetTileViewAt(unit.CoordinatePosition).Position)).ToList();
        Assert.True(feet.Count > 5);
        // Units are about as high as a tile is deep.
        Assert.All(feet, at => Assert.InRange(camera.WorldToScreen(at).Y, cards + 10, banner - 30));

        var (size, steps) = (camera.Size, new List<float>());
        hud.GetInChildren<Button>().First(button => button.SceneObject.Name == "StartBattle").Clicked.Send();
        for (var i = 0; i < 100; i++)
        {
            world.Step(1 / 30f);
            steps.Add(size - camera.Size);
            size = camera.Size;
        }
        Assert.All(steps, step => Assert.InRange(step, 0, 1.2f));
        Assert.Equal(view.CameraMovement.PositionForSize.OrthographicSize * MathF.Max(1, 0.5625f * height / width), size, 2);
    }

    /// <param name="corner">Counts from the lower left one clockwise; none is the middle.</param>
    static Vector2 ScreenOf(RectTransform it, int? corner = null)
    {
        var corners = new Vector3[4];
        it.WorldCorners(corners);
        var (root, middle) = (it.GetInParents<Canvas>()!.Root.RectTransform, corner is { } one ? corners[one] : (corners[0] + corners[2]) / 2);
        var at = root.ToLocal(middle);
        return (new Vector2(at.X, at.Y) - root.Rect.Min) * it.GetInParents<Canvas>()!.Root.ScaleFactor;
    }
}
