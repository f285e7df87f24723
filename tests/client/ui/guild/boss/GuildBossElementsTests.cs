using Engine;

namespace KalnClient.Tests;

public sealed class GuildBossElementsTests
{
    /// <summary>A server decides how many there are.</summary>
    [Fact]
    public void AllBossesOfATierAreInSight()
    {
        using World world = new(new(540, 960));
        var menus = new GuildBossPage().Begin(GuildBossPage.Boss);
        world.Wait();
        var sets = menus.Player.guildBossProgression.GetCurrentTier()!.Sets;
        while (sets.Count < 5) sets.Add(sets[0]);
        menus.Refresh();
        world.Wait();
        var bosses = SceneObject.FindAll<GuildBossSetWidget>().Where(it => it.ActiveAndEnabled).Select(it => it.RectTransform.OnScreen()).ToList();
        Assert.True(bosses.Count >= 5);
        Assert.All(bosses, it => Assert.InRange(it.Center.X, it.Width / 2, 540 - it.Width / 2));
    }
}
