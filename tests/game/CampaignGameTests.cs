using System.Numerics;
using Engine;
using Kaln;
using KalnClient;

namespace Kaln.Tests;

public class CampaignGameTests
{
    /// <summary>Title, battle, next battle, by taps alone but for the fighting, which the computer does.</summary>
    [Fact, Trait("Category", "Slow")]
    public void TheNextBattleIsATapAway()
    {
        using World world = new(new(540, 960));
        Art.ArtFamilies.Define();
        new CampaignGame().ShowTitle();
        for (var battle = 0; battle < 2; battle++)
        {
            Step(world, 20);
            EventRouter.TapAt(battle == 0 ? new(270, 90) : new(270, 460));
            Step(world, 40);
            Assert.Single(SceneObject.FindAll<KalnMainView>()).GameViews.SetAutoPlayEnabled(true);
            for (var i = 0; i < 20_000 && !SceneObject.FindAll<TextLabel>().Any(l => l.Text is "VICTORY" or "DEFEAT"); i++) world.Step(1 / 15f);
            Assert.Contains(SceneObject.FindAll<TextLabel>(), l => l.Text is "VICTORY" or "DEFEAT");
        }
    }

    static void Step(World world, int frames)
    {
        for (var i = 0; i < frames; i++) world.Step(1 / 30f);
    }
}
