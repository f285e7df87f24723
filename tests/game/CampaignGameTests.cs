using System.Numerics;
using Engine;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

[Collection("window")]
public class CampaignGameTests
{
    /// <summary>Title, battle, next battle, by taps alone but for the fighting, which the computer does.</summary>
    [Fact, Trait("Category", "Slow")]
    public void TheNextBattleIsATapAway()
    {
        using var world = GameWorld.Open();
        var folder = Directory.CreateTempSubdirectory("kaln-campaign").FullName;
        new CampaignGame(folder).ShowTitle();
        Step(world, 20);
        EventRouter.TapAt(new(270, 90));
        for (var battle = 0; battle < 2; battle++)
        {
            Step(world, 40);
            Assert.Single(SceneObject.FindAll<KalnMainView>()).GameViews.SetAutoPlayEnabled(true);
            for (var i = 0; i < 20_000 && SceneObject.FindAll<BattleEndScreen>().Length == 0; i++) world.Step(1 / 15f);
            var end = Assert.Single(SceneObject.FindAll<BattleEndScreen>());
            // The next battle after a victory, the same one after a defeat.
            Vector2 next = new(end.ShownStars > 0 ? 405 : 135, 55);
            // Taps count once everything has been shown.
            EventRouter.TapAt(next);
            Step(world, 5);
            Assert.True(end != null);
            for (var i = 0; i < 600 && !end!.IsReady; i++) Step(world, 1);
            Assert.True(end!.IsReady);
            EventRouter.TapAt(next);
            Step(world, 5);
            Assert.True(end == null);
        }

        // What was done in the battles counts.
        var achievements = new LocalPlayer(GameContent.Load(Folders.Content), folder).Progression.AchievementProgression;
        Assert.InRange(achievements.GetCurrentProgress(AchievementCounterId.defeatedEnemies), 2, 50);
        Assert.InRange(achievements.GetCurrentProgress(AchievementCounterId.wonBattles), 1, 2);
        Directory.Delete(folder, true);
    }

    static void Step(World world, int frames)
    {
        for (var i = 0; i < frames; i++) world.Step(1 / 30f);
    }
}
