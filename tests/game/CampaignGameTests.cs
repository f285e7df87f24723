using Engine;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

[Collection("window")]
public class CampaignGameTests
{
    const int Battles = 2;

    /// <summary>Title, home, battle and home again, by taps alone but for the fighting, which the computer does.</summary>
    [Fact, Trait("Category", "Slow")]
    public void TheNextBattleIsATapAway()
    {
        using var world = GameWorld.Open();
        var folder = Directory.CreateTempSubdirectory("kaln-campaign").FullName;
        Title.Show(folder);
        Step(world, 20);
        Tap("UI/Title_Play");
        Assert.True(Loader.IsLoading());
        WaitFor<KalnHome>(world);
        for (var battle = 0; battle < Battles; battle++)
        {
            Step(world, 40);
            // Heroes who joined introduce themselves.
            while (SceneObject.FindAll<NewHeroPopup>().Length > 0)
            {
                Tap("UI/BattleEndScreen_Continue");
                Step(world, 20);
            }
            Tap("UI/Home_Battle");
            Step(world, 20);
            Tap("UI/BattlePreviewPopup_Battle");
            WaitFor<KalnMainView>(world);
            Assert.Single(SceneObject.FindAll<KalnMainView>()).GameViews.SetAutoPlayEnabled(true);
            for (var i = 0; i < 20_000 && SceneObject.FindAll<BattleEndScreen>().Length == 0; i++) world.Step(1 / 15f);
            var end = Assert.Single(SceneObject.FindAll<BattleEndScreen>());
            for (var i = 0; i < 600 && !end!.IsReady; i++) Step(world, 1);
            Assert.True(end!.IsReady);
            EventRouter.TapAt(new(405, 55));
            Step(world, 20);
            Assert.True(end == null);
            if (SceneObject.FindAll<AfterDefeatPopup>().Length > 0) Tap("UI/AfterDefeat_Leave");
            WaitFor<KalnHome>(world);
        }
        Assert.False(Globals.Get().menuSystems.home.Get()!.IsHidden());

        // What was done in the battles counts.
        var achievements = new LocalPlayer(GameContent.Load(Folders.Content), folder).Progression.AchievementProgression;
        Assert.InRange(achievements.GetCurrentProgress(AchievementCounterId.defeatedEnemies), 2, 50);
        Assert.InRange(achievements.GetCurrentProgress(AchievementCounterId.wonBattles), 1, 2);
        Directory.Delete(folder, true);
    }

    /// <summary>Something shows at once that it is on its way.</summary>
    static void WaitFor<T>(World world) where T : Behaviour
    {
        Step(world, 2);
        for (var i = 0; i < 3000 && Loader.IsLoading(); i++)
        {
            Step(world, 1);
            // The content is read beside the game.
            Thread.Sleep(1);
        }
        Assert.Single(SceneObject.FindAll<T>());
    }

    static void Tap(string button) => EventRouter.TapAt(SceneObject.FindAll<Button>().First(it => it.SceneObject.Name == button).RectTransform.OnScreen().Center);

    static void Step(World world, int frames)
    {
        for (var i = 0; i < frames; i++) world.Step(1 / 30f);
    }
}
