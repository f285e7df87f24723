/*
 * Checks the screens that celebrate new heroes, power levels and guild levels, and the popups that
 * ask before a hero ascends or begins anew. Tests begin a CelebrationsPage in a state, let the
 * world run through the animations and tap on, then compare the visible popups with the player's
 * progress. Much depends on the waiting times, since several checks look at a screen while it is
 * still unfolding. Each test has its own World, which Dispose ends.
 */
using Engine;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class CelebrationTests : IDisposable
{
    private const string Continue = "UI/BattleEndScreen_Continue";

    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>Asked for twice and together with a power level, each comes once, and none covers another.</summary>
    [Fact]
    public void CelebrationsFollowEachOther()
    {
        var menus = new CelebrationsPage().Begin(CelebrationsPage.Several);
        var (units, finished) = (menus.Player.UnitProgression, 0);
        menus.viewCommandExecutor.ShowAdditionalUnlockSequencesIfNeeded(() => finished++);
        menus.viewCommandExecutor.FakeShowPowerLevelUpSequenceScreen();
        // Read after both requests, so a hero unlocked by the first screen is already counted. The
        // three hero screens then see before, before + 1 and before + 2.
        var before = units.AmountOfUnlockedUnits();
        for (var i = 1; i <= 3; i++)
        {
            _world.Wait(1.5f);
            // Exactly one celebration is visible at a time, and the callback has not run while
            // heroes are still to come.
            Assert.Equal((before + i - 1, 1, 0), (units.AmountOfUnlockedUnits(), Celebrations(), finished));
            _world.Tap(Continue);
        }
        _world.Wait(3);
        // The fourth and last screen is the power level, though it was asked for before the later
        // heroes were shown.
        Assert.Equal((1, true, false), (Celebrations(), menus.unlockUnit.Get()!.IsHidden(), menus.powerLevelUp.Get()!.IsHidden()));
        _world.Tap(Continue);
        Assert.Equal((0, 1, before + 2), (Celebrations(), finished, units.AmountOfUnlockedUnits()));
    }

    /// <summary>Whoever only came by to greet somebody hears of it as well.</summary>
    [Theory, InlineData("grukksZibb", true), InlineData("mirelVindrel", false)]
    public void AHeroWhoKnowsTheWayToACampaignTellsItAtOnce(string hero, bool opensCampaign)
    {
        var menus = new CelebrationsPage().Begin(CelebrationsPage.Way);
        // One pending unlock is what gives the screen below a hero to show.
        menus.Player.resourceProgression.AddResourceLocally(ResourceCategory.PendingHeroUnlocks, hero, 1);
        var isOver = false;
        menus.viewCommandExecutor.ShowIfNeededUnlockedUnitScreen(() => isOver = true, ResourceCategory.PendingHeroUnlocks, checkForCampaignUnlock: false);
        _world.Wait(1.5f);
        _world.Tap(Continue);
        _world.Wait();
        // Either the campaign popup is open and the callback still waits, or no campaign opens and
        // the callback has run. The popup must come although checkForCampaignUnlock is false.
        Assert.Equal((opensCampaign, !opensCampaign), (!menus.campaignUnlockedPopup.Get()!.IsHidden(), isOver));
    }

    [Fact]
    public void APowerLevelTellsWhatItOpens()
    {
        var menus = new CelebrationsPage().Begin(CelebrationsPage.PowerLevel);
        _world.Wait(1.5f);
        Assert.Equal(["UI/PowerLevelUp_TreasureBeach_Unlocked", "UI/PowerLevelUp_Season_Unlocked", "UI/PowerLevelUp_Max_Stamina"], Notes());

        // Keeps the terms in the order in which the widgets are found, so the comparison covers
        // their order too. A label without a term counts as an empty text and drops out.
        string[] Notes() => [.. menus.powerLevelUp.Get()!.GetInChildren<Localize>().Select(it => it.Term ?? "").Where(it => it.StartsWith("UI/PowerLevelUp_") && !it.Contains("Modification"))];
    }

    /// <summary>Wherever the finger falls, also on a reward. What else is new is read before anything leads away.</summary>
    [Fact]
    public void OneTapShowsAllRewardsOfALevel()
    {
        var screen = new CelebrationsPage().Begin("PowerLevelWithManyRewards").powerLevelUp.Get()!;
        _world.Wait(1.2f);
        var tiles = screen.GetInChildren<PowerLevelUpSequenceRewardWidget>();
        // The last tile has not begun to appear, so the full alpha after the tap cannot come from
        // waiting.
        Assert.Equal(0, tiles[^1].Get<CanvasGroup>()!.Alpha);
        // No time passes between this tap and the check, so the tap itself has to finish the
        // tiles.
        EventRouter.TapAt(tiles[0].RectTransform.OnScreen().Center);
        // The first ones were on their way.
        Assert.All(tiles[2..], tile => Assert.Equal((1f, 1f), (tile.Get<CanvasGroup>()!.Alpha, tile.Transform.LocalScale.X)));
        _world.Wait(0.2f);
        // Closing only 0.2 seconds after the rewards were completed must be ignored. After the
        // next wait, Continue closes the screen.
        screen.HandleOnCloseTapped();
        _world.Wait();
        Assert.False(screen.IsHidden());
        _world.Tap(Continue);
        Assert.True(screen.IsHidden());
    }

    [Fact]
    public void WhatAGuildHasMoreOfComesAfterTheLastReward()
    {
        var screen = new CelebrationsPage().Begin(CelebrationsPage.Way).guildLevelUp.Get()!;
        // The same screen is shown twice, so the second opening must start again with hidden notes
        // and must not keep the widget of the first.
        for (var opening = 1; opening <= 2; opening++)
        {
            screen.Show(new(2), [new() { Reward = Reward.ForResource(ResourceType.gold, 5) }], [], [new(GuildImprovementType.maxMembers, new(12, 2), null)], "emblem_1", "Owls");
            _world.Wait(1);
            // The fading is done by the group on the parent, not by the widget itself. At 1 second
            // it is still at 0, at 2.5 seconds at 1.
            var notes = Assert.Single(screen.GetInChildren<GuildImprovementInfoWidget>()).Transform.Parent!.Get<CanvasGroup>()!;
            Assert.Equal(0, notes.Alpha);
            _world.Wait(1.5f);
            Assert.Equal(1, notes.Alpha);
            _world.Tap(Continue);
            _world.Wait();
        }
    }

    /// <summary>The back key does not take away what nobody has seen yet, and who goes back has paid nothing.</summary>
    [Fact]
    public void OnlyWhoConfirmsAscends()
    {
        // Cancel must leave the level as it was, Continue must raise it by exactly one step. Each
        // case begins a new page.
        foreach (var (button, steps) in ((string, int)[])[("UI/Button_Cancel", 0), (Continue, 1)])
        {
            var menus = new CelebrationsPage().Begin(CelebrationsPage.Confirm);
            // Takes the hero of the highest level for the one the popup asks about. The comparison
            // of levels below rests on that.
            var hero = menus.Player.UnitProgression.GetUnlockedUnits().MaxBy(it => it.GetCurrentProgressionLevel())!;
            var before = hero.GetCurrentProgressionLevel();
            _world.Wait(0.4f);
            ((BackButtonManager)menus.BackButtonManager).HandleOnBackButtonDown();
            Assert.False(menus.ascendUnit.Get()!.IsHidden());
            _world.Wait();
            _world.Tap(button);
            Assert.Equal((before + steps, true), (hero.GetCurrentProgressionLevel(), menus.ascendUnit.Get()!.IsHidden()));
        }
    }

    /// <summary>Without a server that can do it nothing is taken, and the player hears so.</summary>
    [Fact]
    public void AHeroWhoCannotBeginAnewStaysAsItIs()
    {
        CelebrationsPage page = new();
        var menus = page.Begin(CelebrationsPage.Way);
        page.MadeUp.Server.Sayings.Clear();
        // Set only after the page has begun, so it is the reset asked for below that gets refused.
        page.MadeUp.Server.Mood = ServerMood.Refuses;
        var (hero, resources) = (menus.Player.UnitProgression.GetUnlockedUnits()[0], menus.Player.resourceProgression);
        var before = hero.GetCurrentProgressionLevel();
        _world.Wait();
        _world.Tap("UI/UnitReset_Confirmation_Popup_Title");
        // Lets the services finish with the request before the world runs on and the message is
        // looked for.
        page.Player.Services.Settle();
        _world.Wait();
        Assert.Equal((true, false), (menus.unitResetSummary.Get()!.IsHidden(), menus.messagePopup.Get()!.IsHidden()));
        // While it waits there is nothing to answer.
        _world.Tap("UI/UI_Message_Popup_Button_Okay");
        Assert.True(menus.messagePopup.Get()!.IsHidden());
        Assert.Equal((before, 1), (hero.GetCurrentProgressionLevel(), resources.GetResourceAmount(ResourceType.unitResetToken)));
    }

    /// <summary>
    /// The type pattern with "or" binds before &amp;&amp;, so hidden popups of both kinds are left
    /// out of the count.
    /// </summary>
    private static int Celebrations() => SceneObject.FindAll<KalnBasePopup>().Count(it => it is ABaseKalnUnitScreen or PowerLevelUpSequenceScreen && !it.IsHidden());
}
