/*
 * Presses enter repeatedly on many pages and compares what the player owns before and after. Each
 * case begins a page in a named state, remembers the topmost screen and the amounts, sends four
 * presses and then reads both again. The outcome is boiled down to one word, which the data names:
 * a new screen, a gain, or nothing.
 */
using Engine;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>What enter does on a page while nothing is selected there.</summary>
public sealed class EnterTests
{
    /// <summary>Pressed again and again, quickly or slowly, it spends nothing and begins no battle. What waits is taken, and where it leads on, the page is named at which it ends.</summary>
    [Theory]
    [InlineData(typeof(CelebrationsPage), "Confirm", ""), InlineData(typeof(GuildWarsPage), "Preview", ""), InlineData(typeof(GuildWarsPage), "War", "GuildWarsBattlePreviewPopup"), InlineData(typeof(GuildBossPage), "Briefing", "")]
    [InlineData(typeof(PvpPage), "Preview", ""), InlineData(typeof(PvpPage), "Live matches", ""), InlineData(typeof(HeroEventsPage), "Before a battle for the legend", ""), InlineData(typeof(TracksPage), "Before the waves", "")]
    [InlineData(typeof(SurvivalPage), "Before the battle", ""), InlineData(typeof(MachinesMapPage), "Before a run", ""), InlineData(typeof(PortalPage), "Gate", "ShopConfirmSummoningPortalPopup"), InlineData(typeof(PortalPage), "Ask", "")]
    [InlineData(typeof(HeroDetailsPage), "Ready", ""), InlineData(typeof(UpgradesPage), "Ready", ""), InlineData(typeof(ItemsPage), "Burn", ""), InlineData(typeof(GuildsPage), "Own wish", ""), InlineData(typeof(ShopScreenPage), "Elder shop", "")]
    [InlineData(typeof(InboxesPage), "Full", "gains"), InlineData(typeof(QuestsPage), "New", "gains")]
    [InlineData(typeof(PvpPage), "Preview", "", 0.7f), InlineData(typeof(PortalPage), "Ask", "", 0.7f), InlineData(typeof(HeroDetailsPage), "Ready", "", 0.7f), InlineData(typeof(SurvivalPage), "Before the battle", "", 0.7f)]
    public void EnterSpendsNothingThatWasNotChosen(Type type, string state, string expected, float pause = 0.15f)
    {
        using Diary.StillClock clock = new();
        using World world = new(new(1280, 800));
        Terms.Start(Diary.Language);
        // Has to be attached before the presses, as the gold button looks at the keys once per
        // frame.
        world.FrameEnded += new GoldButton().Update;
        var page = (MenuPage)Activator.CreateInstance(type)!;
        page.Begin(state);
        world.Wait(1.5f);
        var (player, screen) = (page.Player.Progression, PageDiary.FindTop());
        var before = Count();
        for (var i = 0; i < 4; i++)
            foreach (var isDown in (bool[])[true, false])
            {
                // The pause follows both pressing and releasing, so four presses take 1.2 seconds
                // at 0.15 and 5.6 seconds at 0.7.
                Devices.Simulate(Key.Enter, isDown);
                world.Wait(pause);
            }
        world.Wait(1);
        var after = Count();
        // Amounts are compared place by place and only a loss fails, so taking a waiting gift is
        // allowed.
        Assert.Empty(before.Where((amount, i) => after[i] < amount));
        Assert.False(player.BattleReconciliationProgression.IsBattleOpen);
        // A different screen on top wins and gives its type name, even if something was gained as
        // well. Otherwise equal amounts give an empty text and changed ones "gains"; losses were
        // ruled out above.
        Assert.Equal(expected, PageDiary.FindTop() is { } now && now != screen ? now.GetType().Name : after.SequenceEqual(before) ? "" : "gains");

        // Stamina comes first, then the resources in the order of the enum, so an index means the
        // same in both lists.
        List<int> Count() => [player.staminaProgression.GetCurrentAmount(), .. Enum.GetValues<ResourceType>().Select(player.resourceProgression.GetResourceAmount)];
    }
}
