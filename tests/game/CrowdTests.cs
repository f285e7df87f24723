using System.Numerics;
using Art;
using Engine;
using KalnBattle;
using KalnClient;

namespace Kaln.Tests;

/// <summary>In a pile of figures, too, players read who is hurt, how much, by whom, and what a blow would do.</summary>
[Trait("Category", "Slow")]
public class CrowdTests
{
    /// <summary>Of the smaller one. Words about somebody soon go again, and may touch an edge where all is full, and numbers go even sooner.</summary>
    private const float MostCovered = 0.05f, MostTouched = 0.1f, MostByNumbers = 0.25f;

    private const string State = "State", Earlier = "Earlier number";

    private sealed record Seen(string Kind, object Owner, Rect Place);

    [Theory, InlineData(12, 540, 960), InlineData(12, 1280, 720), InlineData(3, 400, 900), InlineData(6, 1920, 1080), InlineData(7, 540, 960), InlineData(10, 1280, 720)]
    public void NothingCoversWhatIsReadOfAnother(int battle, int width, int height)
    {
        using var world = GameWorld.Open(width, height);
        // Signs are made only where something draws.
        PerWorld<Camera.Hand>.Current.Render = static (_, _) => { };
        ContentTexts.Start(Folders.Content);
        var configuration = new ContentBattleSource(1).Create(battle, new(3), PlayerType.Human);
        BattleCommand.Pile(configuration, onSteps: true);
        var view = BattleScene.Open(configuration, 3, 1, autoPlay: false);
        Step(200);
        List<string> covered = [];
        var units = view.GameViews.GetAllUnitViews().ToList();
        Assert.True(units.Count >= 8);
        Look("at rest");
        // The abilities of a chosen hero have a place of their own.
        var abilities = SceneObject.FindAll<KalnGameHud>().First().GetInChildren<KalnAbilitySelectionHud>(inactive: true)[0].RectTransform.OnScreen();
        var camera = SceneObject.FindAll<Camera>().First(c => c.SceneObject.Tag == "MainCamera");
        Assert.DoesNotContain(view.GameViews.GetAllTileViews(), tile => camera.WorldToScreen(tile.Position - new Vector3(0, 0, TileArt.Row / 2)) is var edge && abilities.Contains(new(edge.X, edge.Y)));

        foreach (var unit in units) unit.ShowForecast(new(unit.Id, unit.IsFriend ? 120 : 999, 0, 120, 188, true) { OfHealth = (120, 188) }, unit.IsFriend ? PredictionReach.AtOnce : PredictionReach.AfterStep, criticalChance: 15);
        Step(1);
        Look("with forecasts");
        foreach (var unit in units) unit.HideDamagePrediction();
        // Before a blow lands, the bars have come to rest.
        Step(15);

        // A blast, a second blow at once, and the names of those who dealt them. Each blow has a number of its own, scattered by chance.
        Rng.Seed(1);
        var actions = SceneObject.FindAll<KalnGameHud>().First().StateMachineActions;
        for (var blow = 0; blow < 2; blow++)
            foreach (var unit in units) unit.ShowHpArmorFlyout(124, blow * 36, blow * 48, false, false, false);
        foreach (var unit in units.Take(2)) actions!.FlyoutAbility(unit.GetPivotPoint(UnitViewPivotPoint.Head).Position, "ScytheOfDust", true, unit.GetPivotPoint(UnitViewPivotPoint.Head));
        Step(10);
        Assert.Equal(units.Count * 2, All().Count(it => it.Kind is "Number" or Earlier));
        Look("after a blast");

        // Signs of what lasts stay for rounds.
        Step(90);
        foreach (var (i, unit) in units.Index())
            foreach (var (j, effect) in ((EffectType[])[EffectType.Taunted_OnlySpecificTargets, EffectType.Bleeding]).Index()) unit.AddEffect((EntityId)(900_000 + i * 2 + j), effect);
        Step(15);
        // Flames around a burning unit take the place of its second sign, and so does the crown or flag of an important one.
        var important = SceneObject.FindAll<KalnUnitHud>().Count(static hud => hud.GetInChildren<RectTransform>().Any(static it => it.SceneObject.Name is "crown" or "flag"));
        Assert.Equal(units.Count * 2 - important - units.Count(unit => unit.ViewEffects.ContainsKey(ViewEffectType.TileFire)), All().Count(it => it.Kind == State));
        Look("with states", states: true);
        Assert.True(covered.Count == 0, string.Join('\n', covered));

        void Step(int frames)
        {
            for (var i = 0; i < frames; i++) world.Step(1 / 30f);
        }

        void Look(string when, bool states = false)
        {
            var all = All();
            for (var i = 0; i < all.Count; i++)
                for (var j = 0; j < i; j++)
                    if (states == (all[i].Kind == State || all[j].Kind == State) && (all[i].Owner != all[j].Owner || all[i].Kind != all[j].Kind) && !Sits(all[i], all[j]) && !Sits(all[j], all[i]) && Share(all[i].Place, all[j].Place) is var share
                        && share > MostOf(all[i].Kind, all[j].Kind)) covered.Add($"{when}: {all[i].Kind} and {all[j].Kind}, {share:P0} at {all[i].Place.Center}");
        }
    }

    /// <summary>Three shots in a row hit somebody right in front of a hero. Their numbers don't rise onto the hero, who would seem to be struck.</summary>
    [Fact]
    public void NumbersOfManyBlowsStayAwayFromWhoStandsBehind()
    {
        using var world = GameWorld.Open(1280, 800);
        PerWorld<Camera.Hand>.Current.Render = static (_, _) => { };
        ContentTexts.Start(Folders.Content);
        var battle = new ContentBattleSource(1).Create(1, ["sarmaAlmoric"], ["skorrNpc2TutFlensedOne"], PlayerType.Human);
        BattleTouchTests.Place(battle, [(3, 3)], [(5, 3)]);
        var view = BattleScene.Open(battle, 3, 1, autoPlay: false);
        for (var i = 0; i < 200; i++) world.Step(1 / 30f);
        var units = view.GameViews.GetAllUnitViews().ToList();
        var (hero, enemy) = (units.Find(it => it.IsFriend)!, units.Find(it => !it.IsFriend)!);
        var camera = SceneObject.FindAll<Camera>().First(c => c.SceneObject.Tag == "MainCamera");
        for (var blow = 0; blow < 3; blow++)
        {
            enemy.ShowHpArmorFlyout(56 - blow, 0, 0, false, false, false);
            for (var i = 0; i < 5; i++)
            {
                world.Step(1 / 30f);
                Assert.All(SceneObject.FindAll<DamageHud>().Where(it => it.ActiveAndEnabled), it => Assert.True(To(enemy, it) < To(hero, it), $"{it.OnScreen}"));
            }
        }

        float To(UnitView unit, DamageHud number)
        {
            var chest = camera.WorldToScreen(unit.Tiles[0].Position + new Vector3(0, 0, TileArt.Row / 2));
            return Vector2.Distance(new(chest.X, chest.Y), number.OnScreen.Center);
        }
    }

    /// <summary>An earlier number, which a later one has pushed up, is gone so soon that it may cross the bar of somebody behind.</summary>
    private static float MostOf(string kind, string other) =>
        (kind, other) is (Earlier, "Bar") or ("Bar", Earlier) ? 1 : MostOfNumbers(kind.Replace(Earlier, "Number"), other.Replace(Earlier, "Number"));

    private static float MostOfNumbers(string kind, string other) =>
        kind != other && (kind == "Number" || other == "Number") ? MostByNumbers : kind is "Number" or "Words" || other == "Words" ? MostTouched : MostCovered;

    /// <summary>Whether a sign hangs on the lower edge of a bar or sits on an end of it, as it does on that of its own unit.</summary>
    private static bool Sits(Seen sign, Seen bar) =>
        sign.Kind == State && bar.Kind == $"{UnitSign.Bar}" && Share(sign.Place, bar.Place) < 0.25f
            && (sign.Place.Center.X > bar.Place.X && sign.Place.Center.X < bar.Place.Max.X ? sign.Place.Center.Y < bar.Place.Y : sign.Place.Center.Y > bar.Place.Center.Y);

    private static List<Seen> All() =>
    [
        .. SceneObject.FindAll<KalnUnitHud>().SelectMany(static hud => hud.GetInChildren<Image>()).Where(static it => it.SceneObject.Name == State).Select(static it => new Seen(State, it, it.RectTransform.OnScreen())),
        .. SceneObject.FindAll<KalnUnitHud>().SelectMany(hud => hud.Signs().Select(it => new Seen($"{it.Sign}", hud, it.Place))),
        .. SceneObject.FindAll<PoolableFlyout>().Where(it => it.ActiveAndEnabled).Select(it => new Seen(it is DamageHud ? it.IsPushedUp ? Earlier : "Number" : "Words", it, it.OnScreen)),
    ];

    private static float Share(Rect a, Rect b)
    {
        var both = Vector2.Min(a.Max, b.Max) - Vector2.Max(a.Min, b.Min);
        return both.X <= 0 || both.Y <= 0 ? 0 : both.X * both.Y / MathF.Min(a.Width * a.Height, b.Width * b.Height);
    }
}
