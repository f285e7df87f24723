/*
 * Opens the guild boss page in a World of 540 by 960 and checks what a player sees there: the row
 * of bosses, a boss that is still locked, the wound and ticks of a guard, and its bar. Each test
 * makes its World before it begins a GuildBossPage in one of its states, and waits before it looks
 * for widgets. Changes go straight into guildBossProgression or come from sent clicks. Refresh and
 * Wait then bring them to the scene, from which the results are read.
 */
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
        // The first set is repeated until the tier has five, so the tier needs at least one set to
        // begin with. The page learns of the longer list by the Refresh that follows.
        var sets = menus.Player.guildBossProgression.GetCurrentTier()!.Sets;
        while (sets.Count < 5) sets.Add(sets[0]);
        menus.Refresh();
        world.Wait();
        var bosses = SceneObject.FindAll<GuildBossSetWidget>().Where(it => it.ActiveAndEnabled).Select(it => it.RectTransform.OnScreen()).ToList();
        Assert.True(bosses.Count >= 5);
        // A centre at least half a width from both sides means that no edge is cut off: a widget
        // 100 wide may have its centre from 50 to 490.
        Assert.All(bosses, it => Assert.InRange(it.Center.X, it.Width / 2, 540 - it.Width / 2));
    }

    /// <summary>From the second round on there is also something to tell of bosses that wait.</summary>
    [Fact]
    public void ABossThatWaitsTellsWhatComesBeforeAndWhoHelpedLastTime()
    {
        using World world = new(new(540, 960));
        var menus = new GuildBossPage().Begin(GuildBossPage.Boss);
        world.Wait();
        Assert.Empty(Taps.Buttons("Contributions"));
        // In the first round there was no Contributions button, as just asserted. With a loopIndex
        // of 1 the bosses that wait have one after the refresh.
        menus.Player.guildBossProgression.GetCurrentGuildBossSet()!.loopIndex = 1;
        menus.Refresh();
        world.Wait();
        var waiting = SceneObject.FindAll<GuildBossSetWidget>().First(it => it.ActiveAndEnabled && Shows(it, "lock"));
        waiting.HandleOnElementTapped();
        world.Wait(0.1f);
        Assert.Contains(SceneObject.FindAll<PoolableFlyout>(), it => it.ActiveAndEnabled && it.Text.Term == "UI/GuildBossScreen_BeatPreviousBoss_Flyout");
        // A tap on the boss itself brings the flyout alone. The contributions open by their own
        // button, which is clicked next.
        Assert.True(menus.guildBossContributions.Get()!.IsHidden());
        waiting.GetInChildren<Button>().First(it => it.SceneObject.Name == "Contributions").Clicked.Send();
        Assert.False(menus.guildBossContributions.Get()!.IsHidden());
    }

    [Fact]
    public void AGuardFallsWhenItsBarIsEmpty()
    {
        using World world = new(new(540, 960));
        var menus = new GuildBossPage().Begin(GuildBossPage.Guard);
        world.Wait();
        var (boss, popup) = (menus.Player.guildBossProgression, menus.guildBossGuardPreview.Get()!);
        var guard = boss.GetCurrentBossEncounter()!.Parent.Encounters[1];
        var ticks = Ticks();
        // The blow takes exactly what the guard has left. After a wait of 0.2 the popup still
        // shows the old state, and after 2 more it shows the wound and one tick for each modifier
        // of the guard.
        boss.CheatDealDamage(guard.RemainingHP, guard.Index);
        world.Wait(0.2f);
        Assert.Equal((false, ticks), (Shows(popup, "wound"), Ticks()));
        world.Wait(2);
        Assert.Equal((true, guard.GetModifiers().Count), (Shows(popup, "wound"), Ticks()));

        int Ticks() => popup.GetInChildren<GuildBossSupportingBattleHealthBarStatDivider>().Count(it => Shows(it, "check"));
    }

    /// <summary>Where a guard's card lies, what is told of it has its buttons.</summary>
    [Fact]
    public void TheSecondOfTwoQuickTapsNeitherAttacksNorThrowsABomb()
    {
        using World world = new(new(540, 960));
        var menus = new GuildBossPage().Begin(GuildBossPage.Boss);
        List<string> begun = [];
        menus.Battles = Answers.Create<IBattles>((question, _) =>
        {
            begun.Add(question);
            return null;
        });
        world.Wait();
        var (boss, popup) = (menus.Player.guildBossProgression, menus.guildBossGuardPreview.Get()!);
        // The preview opens and Tap follows without a wait, as a quick second tap would. The bomb
        // token must still be there and no battle asked for; the same taps after a wait spend the
        // token and begin one match.
        menus.viewCommandExecutor.ShowGuildBossBattlePreviewPopup(boss.GetCurrentBossEncounter()!.Parent.Encounters[1], () => { });
        Tap();
        Assert.Equal((1, ""), (boss.BombTokens.GetCurrentAmount(), string.Join(' ', begun)));
        world.Wait();
        Tap();
        Assert.Equal((0, nameof(IBattles.StartGuildBossMatch)), (boss.BombTokens.GetCurrentAmount(), string.Join(' ', begun)));

        void Tap()
        {
            // The buttons are gathered in an array before the first click, so that what a click
            // changes in the popup cannot disturb the loop.
            foreach (var button in popup.GetInChildren<Button>().Where(it => it.SceneObject.Name is "UI/GuildBoss_Bomb" or "UI/GuildBoss_Attack").Reverse().ToArray()) button.Clicked.Send();
        }
    }

    /// <summary>Others strike at any time, and the page is filled anew each time.</summary>
    [Fact]
    public void AGuardsBarEndsAtItsOwnHealth()
    {
        using World world = new(new(540, 960));
        var menus = new GuildBossPage().Begin(GuildBossPage.Boss);
        world.Wait();
        var boss = menus.Player.guildBossProgression;
        var guards = boss.GetCurrentBossEncounter()!.Parent.Encounters.Skip(1).ToList();
        boss.CheatDealDamage(guards[0].RemainingHP / 2, guards[0].Index);
        world.Wait(0.2f);
        // This refresh comes soon after the blow, and the bar must still end at the health that is
        // left.
        menus.Refresh();
        world.Wait(2);
        // Sorted by falling Y and then by rising X, the bars stand in the order of the guards, so
        // that Zip can pair them.
        var shown = SceneObject.FindAll<GuildBossGuardBar>().Where(it => it.ActiveAndEnabled).OrderByDescending(it => it.RectTransform.OnScreen().Center.Y).ThenBy(it => it.RectTransform.OnScreen().Center.X);
        Assert.All(shown.Zip(guards), it => Assert.Contains(Numbers.Write(it.Second.RemainingHP), it.First.GetInChildren<TextLabel>()[0].Text));
    }

    /// <summary>
    /// An image of that name among the children is enough; neither its picture nor its colour is
    /// looked at.
    /// </summary>
    private static bool Shows(Component it, string sign) => it.GetInChildren<Image>().Any(image => image.SceneObject.Name == sign);
}
