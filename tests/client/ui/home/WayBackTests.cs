/*
 * Drives the game's menus in a simulated world and checks which page or popup a step back arrives
 * at. A test begins on a prepared page, moves on through viewCommandExecutor, the named steps of
 * _ways or taps on buttons, then presses back and reads the current screen, the page on top or the
 * popups. The return from a battle is acted out: the menus are hidden and
 * ToInitialScreenAfterLoading opens the first page, in some tests after its target has been
 * overridden. Commands and presses need time to take effect, so most are followed by a wait on
 * _world, and where a wait is missing or only one frame long, that haste is what the test is
 * about.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>"Back" leads to where the player came from, whatever way that was, and home from the first page of a tab.</summary>
public sealed class WayBackTests : IDisposable
{
    /// <summary>
    /// Steps that open something by command, under the names used in the test data. The hero steps
    /// look up their hero only when they run, because the menus do not exist before a test has
    /// begun. "hero" and "other hero" need two unlocked heroes, or the index fails.
    /// </summary>
    private static readonly Dictionary<string, Action<MenuSystems>> _ways = new()
    {
        ["home"] = menus => menus.viewCommandExecutor.ToHome(true),
        ["heroes"] = menus => menus.viewCommandExecutor.ToHeroCollectionTab(true),
        ["hero"] = menus => menus.viewCommandExecutor.ToHeroCollectionTab(Heroes(menus)[0].Id),
        ["other hero"] = menus => menus.viewCommandExecutor.ToHeroCollectionTab(Heroes(menus)[1].Id),
        ["quests"] = menus => menus.viewCommandExecutor.ToQuests(true),
        ["inventory"] = menus => menus.viewCommandExecutor.ToInventoryTab(true),
        ["offer"] = menus => menus.viewCommandExecutor.ToDeepLinks("Shop", null, null),
        ["modes"] = menus => ((ViewCommandExecutor)menus.viewCommandExecutor).ToBattleTab(true, false),
        ["map"] = menus => menus.viewCommandExecutor.ToCampaign(true, CampaignType.Standard, "campaign1", new CampaignAddress(0, CampaignType.Standard, "campaign1")),
        ["battle"] = menus => menus.viewCommandExecutor.ShowCampaignBattlePreviewPopup("campaign1", 9, CampaignType.Standard),
        ["no gold"] = menus => menus.viewCommandExecutor.ShowNotEnoughResourcesPopup(ResourceType.gold),
        ["missing"] = menus => menus.viewCommandExecutor.ShowWhereToFindResourcePopup(ResourceCategory.Global, ResourceType.gold.ToConfigString()),
    };

    /// <summary>
    /// xUnit creates the class anew for each test and each row of data, so no case inherits the
    /// pages or the way back of another, and Dispose ends the world after each.
    /// </summary>
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <param name="way">What opens, one after the other; names of buttons are tapped.</param>
    /// <param name="back">What is seen after each "back".</param>
    [Theory]
    [InlineData("home, map, battle, UI/HeroStep_Go", "BattleCampaign+BattlePreviewPopup, Home")]
    [InlineData("home, battle, UI/HeroStep_Go", "Home+BattlePreviewPopup")]
    [InlineData("home, hero", "Home")]
    [InlineData("home, heroes, hero", "HeroCollection, Home")]
    [InlineData("home, quests, hero, other hero", "HeroDetails, Quests, Home")]
    [InlineData("home, quests, hero, hero", "Quests, Home")]
    [InlineData("home, inventory, hero", "Inventory, Home")]
    [InlineData("home, inventory, hero, offer", "HeroDetails, Inventory, Home")]
    [InlineData("home, hero, no gold, UI/Button_OK", "HeroDetails, Home")]
    [InlineData("home, hero, missing, UI/WhereToFind_Go", "HeroDetails+WhereToFindResourcePopup, Home")]
    [InlineData("home, map, battle, no gold, UI/Button_OK", "BattleCampaign+BattlePreviewPopup, Home")]
    [InlineData("home, hero, UI/Tabs_Shop", "Home")]
    [InlineData("home, quests, map, UI/Tabs_Heroes, hero", "HeroCollection, Home")]
    [InlineData("home, modes, map, hero", "BattleCampaign, BattleGameModes, Home")]
    public void BackLeadsToWhereOneCameFrom(string way, string back)
    {
        // The page begins with the battle's popup open. It is hidden at once, or the first step
        // would start below a popup that the way does not mention.
        var menus = new BattleStartPage().Begin(BattleStartPage.Raidable);
        menus.battlePreviewPopup.Get()!.ImmediatelyHide();
        _world.Wait();
        // The battle tab remembers its last screen in the preferences. Setting it to the game
        // modes gives "modes" a known page, which the last row expects to see as BattleGameModes.
        Preferences.Set(KalnNavigation.KALN_BATTLE_SCREEN_KEY, KalnNavigation.KALN_BATTLE_SCREEN_GAMEMODES);
        foreach (var step in way.Split(", "))
        {
            // A name that is not in _ways is taken for a button, so a misspelt step shows up as a
            // failed tap and not as an unknown step.
            if (!_ways.TryGetValue(step, out var go)) _world.Tap(step);
            else go(menus);
            _world.Wait(0.5f);
        }
        List<string> seen = [];
        // The expected text also sets how often back is pressed: "HeroDetails, Quests, Home" means
        // three rounds. Pages that lie beyond the last one named are not looked at.
        for (var i = back.Split(", ").Length; i > 0; i--)
        {
            ((BackButtonManager)menus.BackButtonManager).HandleOnBackButtonDown();
            _world.Wait(0.5f);
            // A popup is added to the screen's name by its type, as in
            // "BattleCampaign+BattlePreviewPopup". With no popup on top the name stands alone.
            seen.Add($"{menus.navigation.GetCurrentScreen()}{(menus.PopupOnTop is { } popup ? $"+{popup.GetType().Name}" : "")}");
            // A popup takes a press of its own, which is not written down. For
            // "BattleCampaign+BattlePreviewPopup, Home" the first press is recorded, the second
            // closes the popup, and the third leaves the map for Home.
            if (menus.PopupOnTop != null) ((BackButtonManager)menus.BackButtonManager).HandleOnBackButtonDown();
            _world.Wait(0.5f);
        }
        Assert.Equal(back, string.Join(", ", seen));
    }

    /// <summary>One frame is enough to have been there.</summary>
    [Fact]
    public void WhoeverLeavesAPageBeforeItHasOpenedComesBackToIt()
    {
        // The war's page is kept as an object and compared at the end, since it is the page itself
        // that must return and not merely some screen of the same type.
        var menus = new GuildWarsPage().Begin(GuildWarsPage.Front);
        var war = menus.PageOnTop;
        foreach (var step in (string[])["quests", "hero"])
        {
            // A single frame passes between the commands, where the other tests wait. The pages
            // are therefore left while they may still be opening, and must be remembered all the
            // same.
            _world.Step();
            _ways[step](menus);
        }
        _world.Step();
        GoBack(menus);
        Assert.Equal(ScreenType.Quests, menus.navigation.GetCurrentScreen());
        GoBack(menus);
        Assert.Equal(war, menus.PageOnTop);
    }

    /// <summary>
    /// Leaves the inventory for a hero and returns. The page, its tab and the place in its list are
    /// noted before and compared after, and the list is the same object both times, so it must have
    /// survived the absence.
    /// </summary>
    [Fact]
    public void TheViewThatWasLeftComesBackWhereItWasLeft()
    {
        var menus = new ItemsPage().Begin(ItemsPage.Materials);
        _world.Wait();
        var page = menus.inventory.Get()!;
        var (tab, list) = (page.GetInChildren<UI_Tabs>()[0].CurrentTab, page.GetInChildren<ScrollRect>()[0]);
        // The tab must differ from Items, or a page that merely fell back to Items would pass for
        // one that was restored.
        Assert.NotEqual((int)InventoryScreen.InventoryTab.Items, tab);
        // Scrolls halfway, so that a list which jumps to either end is noticed. The place is then
        // read from the content's own position and compared with a tolerance of 1.
        list.NormalizedPosition = new(0, 0.5f);
        var place = list.Content.AnchoredPosition.Y;
        menus.viewCommandExecutor.ToHeroCollectionTab(Heroes(menus)[0].Id);
        _world.Wait();
        GoBack(menus);
        Assert.Equal(page, menus.PageOnTop);
        Assert.Equal(tab, page.GetInChildren<UI_Tabs>()[0].CurrentTab);
        Assert.Equal(place, list.Content.AnchoredPosition.Y, 1f);
    }

    /// <summary>
    /// Compares two ways into the inventory after another item has been chosen: back from a hero
    /// must show the chosen item, while a fresh visit by way of Home must show the first one again.
    /// </summary>
    [Fact]
    public void OnlyTheWayBackLeadsToTheItemThatWasLookedAt()
    {
        var menus = new ItemsPage().Begin(ItemsPage.Inventory);
        _world.Wait();
        var first = Read();
        // TakeWhile asks again before each item, so tapping goes on only until the head shows
        // something else. Items whose head reads like the first, including the first itself, are
        // passed over.
        foreach (var item in menus.inventory.Get()!.GetInChildren<ItemWidget>().TakeWhile(_ => Read() == first))
        {
            EventRouter.TapAt(item.RectTransform.OnScreen().Center);
            _world.Wait();
            // The forge has opened.
            GoBack(menus);
        }
        var chosen = Read();
        menus.viewCommandExecutor.ToHeroCollectionTab(Heroes(menus)[0].Id);
        _world.Wait();
        GoBack(menus);
        var again = Read();
        menus.viewCommandExecutor.ToHome(true);
        _world.Wait();
        menus.viewCommandExecutor.ToInventoryTab(true);
        _world.Wait();
        // Without this check the test would prove nothing if no tap had changed the item, as all
        // four texts would then be equal.
        Assert.NotEqual(first, chosen);
        Assert.Equal((chosen, first), (again, Read()));

        // Identifies the shown item by the texts in the first head of the page. It reads whatever
        // is there at the moment of the call, so the inventory must be open and settled.
        string Read() => string.Join(' ', menus.inventory.Get()!.GetInChildren<ItemHead>()[0].GetInChildren<TextLabel>().Select(it => it.Text));
    }

    /// <summary>
    /// Builds the way Quests, season, hero and lets the season run out while the hero is open. A
    /// single step back must then pass over the event and arrive at Quests.
    /// </summary>
    [Fact]
    public void NobodyComesBackToAnEventThatIsOver()
    {
        MilestoneEventsPage pages = new();
        var menus = pages.Begin(MilestoneEventsPage.Season);
        menus.viewCommandExecutor.ToQuests(true);
        _world.Wait();
        menus.viewCommandExecutor.ToSeasonalEvent(true);
        _world.Wait();
        // Makes sure that the event was really visited. Otherwise Quests would be the right answer
        // even if events that are over were not skipped.
        Assert.Equal(menus.seasonalEventScreen.Get(), menus.PageOnTop);
        menus.viewCommandExecutor.ToHeroCollectionTab(Heroes(menus)[0].Id);
        _world.Wait();
        // The clock moves only after the event has been left, so its page was still valid when it
        // entered the way back.
        pages.Player.Travel(TimeSpan.FromDays(60));
        GoBack(menus);
        Assert.Equal(ScreenType.Quests, menus.navigation.GetCurrentScreen());
    }

    /// <summary>
    /// Goes from the inventory to a hero and from there to a battle that yields gold. After the
    /// return the hero must be open again, with the inventory still behind it.
    /// </summary>
    [Fact]
    public void ABattleForAHeroChangesNothingOfTheWayBack()
    {
        var menus = new BattleStartPage().Begin(BattleStartPage.Raidable);
        menus.battlePreviewPopup.Get()!.ImmediatelyHide();
        _world.Wait();
        foreach (var step in (string[])["inventory", "hero"])
        {
            _ways[step](menus);
            _world.Wait();
        }
        menus.viewCommandExecutor.GoToBattlePreviewPopupFromWhereToFindResourcePopup(Heroes(menus)[0].Id, ResourceCategory.Global, "gold",
            new() { CampaignId = "campaign1", LocationIndex = 9, CampaignType = CampaignType.Standard });
        _world.Wait();
        // From here the return from the battle is acted out. No battle is fought, because only the
        // way remembered before it matters.
        menus.HideAllMenus();
        _world.Wait();
        menus.viewCommandExecutor.ToInitialScreenAfterLoading(true);
        _world.Wait();
        Assert.Equal(ScreenType.HeroDetails, menus.navigation.GetCurrentScreen());
        GoBack(menus);
        Assert.Equal(ScreenType.Inventory, menus.navigation.GetCurrentScreen());
    }

    /// <summary>To the map that shows what was won, or to another try.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void AdviceFromTheEndOfABattleLeadsBackToIt(bool isWon)
    {
        KalnHomePage page = new();
        var menus = page.Begin("New");
        MadeUpPlayer.WinBattles(page.Player, 8);
        // Only the lost case ends one more battle after the eight wins. The won case rests on the
        // last of those wins.
        if (!isWon) page.Player.EndBattle(9, 0, false, [], Placeholder.Of<KalnBattle.IBattleStatisticQuery>());
        menus.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.HeroDetails, Heroes(menus)[0].Id, false);
        menus.viewCommandExecutor.ToInitialScreenAfterLoading(true);
        _world.Wait();
        Assert.Equal(ScreenType.HeroDetails, menus.navigation.GetCurrentScreen());
        GoBack(menus);
        // One expectation serves both cases: after a win the popup is hidden and the map is seen,
        // after a defeat the popup is open over the map for another try.
        Assert.Equal((ScreenType.BattleCampaign, isWon), (menus.navigation.GetCurrentScreen(), menus.battlePreviewPopup.Get()!.IsHidden()));
    }

    /// <summary>Its page opens again by itself, and a friendly match leads to wherever the opponent was found.</summary>
    [Theory]
    [InlineData(false, ScreenType.GuildBoss, ScreenType.Guilds)]
    [InlineData(true, ScreenType.Guilds, ScreenType.Home)]
    public void ABattleForTheGuildLeadsBackToIt(bool isFriendly, ScreenType after, ScreenType back)
    {
        var menus = new GuildBossPage().Begin(GuildBossPage.Boss);
        menus.viewCommandExecutor.ToHome(true);
        _world.Wait();
        menus.viewCommandExecutor.ToGuildTab(true, GuildScreenTabType.Quests, null, null);
        _world.Wait();
        // A friendly match opens no page of its own here. The way is taken while the guild's tab
        // is on top, which is why Guilds is seen first and Home after it. The boss adds its page,
        // so one more step lies before Guilds.
        if (isFriendly) menus.WayFromBattle = menus.navigation.GetWayFromBattle();
        else menus.viewCommandExecutor.ToGuildBoss(true, false);
        _world.Wait();
        menus.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(
            InitialScreenAfterLoading.Battle, isFriendly ? KalnNavigation.KALN_BATTLE_SCREEN_PVP : KalnNavigation.KALN_BATTLE_SCREEN_GUILD_BOSS, false);
        menus.HideAllMenus();
        menus.viewCommandExecutor.ToInitialScreenAfterLoading(true);
        _world.Wait();
        Assert.Equal(after, menus.navigation.GetCurrentScreen());
        GoBack(menus);
        Assert.Equal(back, menus.navigation.GetCurrentScreen());
    }

    /// <summary>The map opens again over the war's page, which the battle has replaced by a new one.</summary>
    [Fact]
    public void AfterABattleOfAWarItsPageIsThereOnce()
    {
        var menus = new GuildWarsPage().Begin(GuildWarsPage.War);
        menus.viewCommandExecutor.ToHome(true);
        _world.Wait();
        foreach (var step in (Action[])[() => menus.viewCommandExecutor.ToGuildTab(true, GuildScreenTabType.Chat, null, null), () => menus.viewCommandExecutor.ToGuildWars(true),
            () => menus.viewCommandExecutor.ShowGuildWarsFrontline(FrontLineAffiliation.Enemy)])
        {
            step();
            _world.Wait();
        }
        menus.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.Battle, KalnNavigation.KALN_BATTLE_SCREEN_GUILD_WARS, false);
        menus.HideAllMenus();
        // Unloading comes after the hiding and before the return, so the way back has to find its
        // page anew instead of holding on to the old object.
        menus.guildWarsScreen.Unload();
        menus.viewCommandExecutor.ToInitialScreenAfterLoading(true);
        _world.Wait();
        List<PageScreen?> seen = [menus.PageOnTop];
        for (var i = 0; i < 2; i++)
        {
            GoBack(menus);
            seen.Add(menus.PageOnTop);
        }
        // The pages are fetched only now, so the war's page is the newly loaded one. Had the
        // return added it a second time, the third entry would be that page again and not the
        // guild's.
        Assert.Equal([menus.guildWarsWarView.Get(), menus.guildWarsScreen.Get(), menus.guilds.Get()], seen);
    }

    /// <summary>What other battles were looked at for says nothing about it.</summary>
    [Theory]
    [InlineData("home, modes", ScreenType.BattleGameModes)]
    [InlineData("home, quests", ScreenType.Quests)]
    public void WhoeverLeavesABattleBeforeItBeginsIsWhereItWasChosen(string way, ScreenType begun)
    {
        var menus = new BattleStartPage().Begin(BattleStartPage.Raidable);
        // Looks at the same battle for a hero's sake first, and drops it. The battle begun later
        // from the plain popup must not inherit that reason, which HasChosenPlace confirms after
        // the tap.
        menus.viewCommandExecutor.GoToBattlePreviewPopupFromWhereToFindResourcePopup(Heroes(menus)[0].Id, ResourceCategory.Global, "gold",
            new() { CampaignId = "campaign1", LocationIndex = 9, CampaignType = CampaignType.Standard });
        menus.battlePreviewPopup.Get()!.ImmediatelyHide();
        Preferences.Set(KalnNavigation.KALN_BATTLE_SCREEN_KEY, KalnNavigation.KALN_BATTLE_SCREEN_GAMEMODES);
        foreach (var step in way.Split(", ").Append("battle"))
        {
            _ways[step](menus);
            _world.Wait();
        }
        _world.Tap("UI/BattlePreviewPopup_Battle");
        Assert.False(menus.visualQuery.HasChosenPlace);
        CampaignGameModeSource battle = new(menus.BattleMenus.CreateGameModeServices(), menus.Player.campaignProgressions.GetFunnelCampaign(), 9);
        // Surrendering ends the battle with an empty match, placeholders standing in for services
        // that the way back does not depend on.
        battle.HandleBattleSurrender(new(
            new MatchState(), Placeholder.Of<IBattleStatisticQuery>(), [], [], [], 100, null, Placeholder.Of<IStartTutorialManager>(), Placeholder.Of<IBattleEndMainViewActions>(), false));
        menus.HideAllMenus();
        menus.viewCommandExecutor.ToInitialScreenAfterLoading(true);
        _world.Wait();
        Assert.Equal(begun, menus.navigation.GetCurrentScreen());
    }

    /// <summary>It belongs to the event, also for whoever comes back to it from elsewhere.</summary>
    [Fact]
    public void TheMapOfARunIsLeftAtOnce()
    {
        var menus = new MachinesMapPage().Begin("With gifts");
        menus.viewCommandExecutor.ToHome(true);
        _world.Wait();
        menus.viewCommandExecutor.ToMachinesOfWarEvent(true);
        _world.Wait();
        var map = menus.machinesOfWarCampaign.Get()!;
        Assert.False(map.IsHidden());
        menus.viewCommandExecutor.ToHeroCollectionTab(Heroes(menus)[0].Id);
        _world.Wait();
        // Events are announced on the way.
        menus.BackButtonManager.TryToCloseAllPopupsByPressingBackButtonForAll();
        GoBack(menus);
        Assert.False(map.IsHidden());
        GoBack(menus);
        // The second step hides the map and leaves the event in one go. The game modes are seen,
        // although the event was entered from Home.
        Assert.Equal((true, ScreenType.BattleGameModes), (map.IsHidden(), menus.navigation.GetCurrentScreen()));
    }

    /// <summary>An explanation that the tap is about to close, and parts of parts.</summary>
    [Fact]
    public void NothingStaysOpenOverThePageThatAPopupLeadsTo()
    {
        var menus = new UpgradesPage().Begin(UpgradesPage.Tree);
        _world.Wait();
        var popup = menus.craftableUpgrades.Get()!;
        // Two parts are shown one after the other in the same popup, so closing only the topmost
        // part would leave the popup open.
        foreach (var part in (string[])["upgHpR009", "upgHpR011"]) popup.ShowNext(new(part, 1));
        menus.TooltipManager.ShowDescription(popup.SceneObject, ArrowPosition.Down, text => text.Show("UI/Home_Quit"));
        menus.viewCommandExecutor.ToInboxTab(true);
        // No wait comes before this check: the popup and the explanation must be gone as soon as
        // the command returns.
        Assert.Equal((false, false, ScreenType.Inbox), (menus.IsPopupOpen, menus.TooltipManager.IsAnyTooltipOpen(), menus.navigation.GetCurrentScreen()));
    }

    /// <summary>The profile waits below the guild that it has led to. Whoever has come from the guild finds no second one.</summary>
    [Fact]
    public void AStepBackClosesOnePopup()
    {
        var menus = new GuildsPage().Begin(GuildsPage.Chat);
        menus.viewCommandExecutor.ShowCurrentPlayerProfilePopup();
        List<(bool, bool)> shown = [];
        // Each pair tells whether the profile and the guild are visible. Guild over profile gives
        // (true, true), and back gives (true, false). When the profile is opened over the guild
        // and asks for that guild, it closes instead, giving (false, true), so one more step back
        // leaves nothing open.
        foreach (var step in (Action[])[ShowGuild, () => GoBack(menus), ShowGuild, () => menus.viewCommandExecutor.ShowCurrentPlayerProfilePopup(), ShowGuild, () => GoBack(menus)])
        {
            step();
            _world.Wait();
            shown.Add((!menus.playerProfile.Get()!.IsHidden(), !menus.guildDetails.Get()!.IsHidden()));
        }
        Assert.Equal([(true, true), (true, false), (true, true), (true, true), (false, true), (false, false)], shown);

        void ShowGuild() => menus.viewCommandExecutor.ShowGuildDetailsPopup(menus.Player.guildProgression.GetCurrentGuildId()!);
    }

    /// <summary>
    /// Presses back once and lets the world run on. An open popup uses up the press, so a test that
    /// means to leave a page has to close its popups first.
    /// </summary>
    private void GoBack(MenuSystems menus)
    {
        ((BackButtonManager)menus.BackButtonManager).HandleOnBackButtonDown();
        _world.Wait();
    }

    /// <summary>
    /// The unlocked heroes in the order the player's progression gives them, read afresh at each
    /// call. The tests take the first, and one step the second.
    /// </summary>
    private static List<IUnitModel> Heroes(MenuSystems menus) => [.. menus.Player.UnitProgression.GetUnlockedUnits()];
}
