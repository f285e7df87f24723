using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>What a player reads during battles and at their end.</summary>
public sealed class BattleDiaryTests : IDisposable
{
    private static readonly Diary _diary = new("client", "battleview", "hud", "BattleDiary.txt");

    /// <summary>The last tap of the battle pauses it, and tests after this one need the time to go on.</summary>
    public void Dispose() => BattleTime.SetTimeScale(1);

    /// <summary>Sheets of the gallery that need no battle.</summary>
    [Theory, InlineData("groundpanel"), InlineData("abilitypanel"), InlineData("battlewords"), InlineData("modes"), InlineData("end"), InlineData("modeends"), InlineData("modeends", "Lost"),
     InlineData("bars"), InlineData("livematch")]
    public void EachSheetSaysWhatItsLineSays(string page, string control = "")
    {
        List<string> faults = [];
        // The gallery's own page keeps what other tests have set there.
        var shown = (GalleryPage)Activator.CreateInstance(Gallery.Pages.Single(it => it.Name == page).GetType())!;
        // What a control changes is seen when the page opens again.
        for (var (i, count) = (control == "" ? 0 : -1, 1); i < count; i++)
        {
            using Diary.StillClock clock = new();
            using World world = new(new(540, 960));
            KalnCore.Seeds.Repeat(1);
            Terms.Start(Diary.Language);
            GallerySheet sheet = new(Math.Max(0, i), Shape.New<RectTransform>("Body", "", Pieces.Layer("Gallery canvas")).Stretch(24, Gallery.Below, 24, Gallery.Above));
            shown.Open(sheet);
            if (i < 0)
            {
                sheet.Controls.OfType<DebugToggle>().Single(it => it.Text == control).Set(true);
                continue;
            }
            count = sheet.Count;
            world.Wait(1.5f);
            if (_diary.FindFault($"{page} {control} {i + 1}".Replace("  ", " "), Diary.Look().Select(it => it.Entry)) is { } fault) faults.Add(fault);
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>Each hero in turn is chosen, then each of its abilities, and somebody or something is tapped once, which only shows what would come of it.</summary>
    [Fact]
    public void EachTapInABattleShowsWhatItsLineSays()
    {
        using Diary.StillClock clock = new();
        using World world = new(new(540, 960));
        KalnCore.Seeds.Repeat(1);
        Terms.Start(Diary.Language);
        ArtFamilies.Define();
        var content = GameContent.Load(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!);
        Looks.Know(content.Config.units);
        ContentBattles battles = new(content);
        var battle = battles.CreateBattle(
            battles.Boards[2], ["sarmaVessant:20", "sarmaAlmoric:20", "sarmaApothecary:20", "skorrWarden:20", "belvoraPellion:20"], ["skorrNpc1TutWarrior:5", "vethruCorruskar:20", "skorrNpc1TutWarrior:20"], PlayerType.Human);
        battle.Units.Find(it => it.Id.StartsWith("sarmaAlmoric", StringComparison.Ordinal))!.RemainingHealth = 300;
        (int, int)[][] places = [[(3, 3), (4, 3), (2, 3), (4, 4), (2, 2)], [(3, 4), (3, 6), (6, 8)]];
        foreach (var set in battle.Board.SpawnPointSets)
            for (var side = 0; side < places.Length; side++)
                for (var i = 0; i < places[side].Length; i++) (set.SpawnPointGroups[side].SpawnPoints[i].Column, set.SpawnPointGroups[side].SpawnPoints[i].Row) = places[side][i];
        var view = BattleScene.Open(battle, 5, 3, autoPlay: false, tellsTurns: false);
        Step(200);
        List<string> faults = [], start = Look(), said = [];
        Check("start", start);
        var units = view.GameViews.GetAllUnitViews().ToList();
        var hud = SceneObject.FindAll<KalnAbilitySelectionHud>(true).Single();
        foreach (var hero in units.Where(it => it.IsFriend))
            for (var i = 0; i == 0 || i < hud.Buttons.Count; i++)
            {
                Touch(hero.Position);
                // Whoever was chosen before the tap is not any more.
                if (!hud.ActiveAndEnabled) Touch(hero.Position);
                if (i > 0) Press(hud.Buttons[i]);
                var chosen = i > 0 ? $"{hero.UnitId}, {hud.Buttons[i].SceneObject.Name}" : hero.UnitId;
                Tell(chosen);
                foreach (var (place, enemy) in units.Where(it => !it.IsFriend).Index())
                {
                    Touch(enemy.Position);
                    Tell($"{chosen}, at enemy {place + 1}");
                }
                Touch(view.GameViews.GetAllTiles().Where(tile => !tile.HasUnitId()).MinBy(tile => Vector3.Distance(tile.Position, hero.Position))!.Position);
                Tell($"{chosen}, to a tile");
            }
        foreach (var name in (string[])["DangerZone", "Speed", "EndTurnButton", "Pause"])
        {
            if (SceneObject.FindAll<Button>().FirstOrDefault(it => it.SceneObject.Name == name && it.ActiveAndEnabled) is not { } button) continue;
            Press(button);
            Tell(name);
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));

        static List<string> Look() => [.. Diary.Look().Select(it => it.Entry)];

        void Tell(string name)
        {
            var now = Look();
            // What has been said of the last tap goes by itself.
            Check(name, [.. Diary.Except(now, start.Concat(said)), .. Diary.Except(start, now).Select(it => $"no {it}")]);
        }

        void Check(string name, List<string> entries)
        {
            if (_diary.FindFault($"battle: {name}", entries) is { } fault) faults.Add(fault);
        }

        void Press(Component button)
        {
            said = Flyouts();
            EventRouter.TapAt(button.RectTransform.OnScreen().Center);
            Step(8);
        }

        void Touch(Vector3 place)
        {
            said = Flyouts();
            var at = SceneObject.FindAll<Camera>().First(it => it.SceneObject.Tag == "MainCamera").WorldToScreen(place);
            foreach (var phase in (TouchPhase[])[TouchPhase.Began, TouchPhase.Ended]) Devices.Simulate(new Finger(0, new(at.X, at.Y), phase));
            Step(8);
        }

        static List<string> Flyouts() => [.. Diary.Look().Where(it => it.Part.GetInParents<PoolableFlyout>() != null).Select(it => it.Entry)];

        void Step(int frames)
        {
            for (var i = 0; i < frames; i++) world.Step(1 / 30f);
        }
    }
}
