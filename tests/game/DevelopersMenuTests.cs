/*
 * Drives the developers' menu and the cheats behind it as a game would, then checks what became of
 * the player, the screens and the list of errors. Tests that need menus open a world, make a
 * player, open the game on it and call Wait before they reach into the global menu systems; the
 * others work on a player's progression directly. Nothing moves between calls unless the world is
 * stepped, so an action is followed by Wait or by a counted loop of frames. Travelled time and
 * outside services are static state shared between tests, and Dispose puts them back.
 */
using System.Text.RegularExpressions;
using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

public sealed partial class DevelopersMenuTests : IDisposable
{
    /// <summary>
    /// xunit builds a new instance for each test case, so no case sees content that another has
    /// changed through this field.
    /// </summary>
    private readonly GameContent _content = GameContent.Load(Folders.Content);

    /// <summary>
    /// Runs after each case. Both values are static, so a journey through time or a placeholder for
    /// reminders would otherwise reach the next test.
    /// </summary>
    public void Dispose()
    {
        TimeManager.SetTimeTravel(0, null);
        OutsideServices.Current = new();
    }

    /// <summary>
    /// Found by reflection, so a new concrete panel in that assembly becomes a case by itself. The
    /// name is matched later against what CreateAll builds; a panel missing there ends its case
    /// with a null reference.
    /// </summary>
    public static TheoryData<string> Panels => [.. typeof(DebugPanel).Assembly.GetTypes().Where(it => it.IsSubclassOf(typeof(DebugPanel)) && !it.IsAbstract && it != typeof(DebugBattlePanel)).Select(it => it.Name)];

    /// <summary>
    /// These get a player with many wins, a guild and running events; the other panels get one with
    /// two wins.
    /// </summary>
    private static readonly string[] _forTheExperienced = [nameof(DebugQuestsPanel), nameof(DebugModesPanel), nameof(DebugGuildPanel)];
    /// <summary>
    /// Panels that must report themselves as not there in this test. A name missing here, or one
    /// too many, fails the comparison with IsThere.
    /// </summary>
    private static readonly string[] _forServers = [nameof(DebugSettingsCheatMenuVellId), nameof(DebugAccountPanel), nameof(LiveLogsMenu), nameof(DebugExperimentMenu)];

    /// <summary>A control stays the same one while days pass, so it is not pressed again for each.</summary>
    [GeneratedRegex(@" \d{8}$|\d+ days$")] private static partial Regex Day();

    private static void MakeExperienced(LocalPlayer player)
    {
        MadeUpPlayer.WinBattles(player, 40);
        MadeUpPlayer.JoinGuild(player);
        foreach (string name in (string[])["linearHero", "battlePass", "duels", "greatHunt"]) MadeUpPlayer.BeginLiveEvent(player, name, 0.1);
    }

    /// <summary>One after the other in a game that goes on; what ends the game or plays it by itself is left out.</summary>
    [Theory, MemberData(nameof(Panels)), Trait("Category", "Slow"), Trait("Seconds", "20")]
    public void EveryControlWorks(string name)
    {
        using World world = GameWorld.Open();
        // As in a window, where a popup hides the menu below it.
        PerWorld<Camera.Hand>.Current.Render = static (_, _) => { };
        LocalPlayer player = new(_content, folder: null);
        if (_forTheExperienced.Contains(name)) MakeExperienced(player);
        // Whoever is new does not come back to the menus.
        else MadeUpPlayer.WinBattles(player, 2);
        OutsideServices.Current = new(Reminders: Placeholder.Of<ILocalNotificationIntegrationAndroid>());
        KalnApplication.Open(_content, player);
        // Read again after each control. An error from opening the game would therefore be
        // reported under the name of the first control.
        List<string> errors = GameWorld.ListErrors(world);
        Wait(world);
        MenuSystems menus = Globals.Get().menuSystems;
        DebugPanel panel = DebugPanel.CreateAll(menus).Find(it => it.GetType().Name == name)!;
        // The content has no tiers.
        if (panel is DebugSettingsCheatMenuLoyalty)
            player.Progression.LoyaltyProgression.UpdateConfig(new() { tiers =
                [.. Enumerable.Range(0, 2).Select(tier => new LoyaltyTierDto { tierId = $"{tier}", progressRewardId = "summoning", pointsToNextTier = 100 })] }, _content.Config.loot);
        Assert.Equal(!_forServers.Contains(name), panel.IsThere);
        // Experiments can be asked for all the same.
        if (!panel.IsThere && panel is not DebugExperimentMenu) return;
        // Holds the texts already used, without their day: "Skip 3 days" and "Skip 4 days" both
        // become "Skip ", so the second is passed over.
        HashSet<string> done = [];
        // Elements is read anew each round, so controls that appear after a press are reached too.
        // Add stands last in the condition because it has an effect: headings, texts and dangerous
        // controls are never entered.
        while (panel.Elements.FirstOrDefault(it => it is not (DebugHeading or DebugText) && !it.IsDangerous && done.Add(Day().Replace(it.Text, ""))) is { } next)
        {
            // Needed each round, as the end of the round hides all menus.
            menus.debugSettingsMenu.Get()!.Show();
            Use(next);
            Wait(world);
            Assert.True(errors.Count == 0, $"{next.Text}: {string.Join("\n", errors)}");
            // As found
            if (next is DebugToggle toggle) toggle.Set(!toggle.IsOn());
            // A control may have started a battle or left the home screen; loading the meta game
            // again gives the next control the same starting point.
            if (RunningBattle.IsActive || Globals.Get().menuSystems.navigation.GetCurrentScreen() != ScreenType.Home) KalnClient.Loader.LoadMeta();
            menus.HideAllMenus();
            menus.viewCommandExecutor.ToHome(false);
            Wait(world);
        }
        // Without this, a panel that offers nothing to press would pass.
        Assert.NotEmpty(done);
    }

    /// <summary>The game of somebody who has won so many battles.</summary>
    private LocalPlayer OpenAfter(World world, int battles)
    {
        LocalPlayer player = new(_content, folder: null);
        // The wins are entered before the game opens, so it starts with that progress. The caller
        // must already have opened the world, since Wait steps it.
        MadeUpPlayer.WinBattles(player, battles);
        KalnApplication.Open(_content, player);
        Wait(world);
        return player;
    }

    /// <summary>
    /// Builds a fresh set of panels at each call, so callers keep the toggle they get. Fails if
    /// there is not exactly one DebugUI or no toggle with this text.
    /// </summary>
    private static DebugToggle FindAutoPlay(MenuSystems menus) =>
        DebugPanel.CreateAll(menus).OfType<DebugUI>().Single().Elements.OfType<DebugToggle>().First(it => it.Text == "AutoPlay");

    [Fact, Trait("Category", "Slow")]
    public void ARecordingCanBeSent()
    {
        using World world = GameWorld.Open();
        KalnApplication.Open(_content, new(_content, folder: null));
        Wait(world);
        Globals.Get().menuSystems.viewCommandExecutor.ToSandboxReplays(true);
        Wait(world);
        ReplayContainer panel = Assert.Single(SceneObject.FindAll<ReplayContainer>());
        panel.OnPost();
        Wait(world);
        // Only the beginning is compared, so the text may go on after the name of the result.
        Assert.StartsWith($"{PostReplayResult.Success}", panel.Info, StringComparison.Ordinal);
    }

    [Fact, Trait("Category", "Slow")]
    public void TheBackKeyLeadsFromToolsIntoTheGame()
    {
        using World world = GameWorld.Open();
        OpenAfter(world, 2);
        Globals.Get().menuSystems.viewCommandExecutor.ToSandboxAutomated(true);
        Wait(world);
        // Proves that the tool was open; otherwise the check for its absence after the back key
        // would pass for nothing.
        Assert.Single(SceneObject.FindAll<AutoBattlesContainer>());
        AutoBotUtils.PressBack();
        Wait(world);
        Assert.Empty(SceneObject.FindAll<AutoBattlesContainer>());
        Assert.False(Globals.Get().menuSystems.home.Get()!.IsHidden());
    }

    [Fact, Trait("Category", "Slow")]
    public void TheComputerTakesOverABattleThatRuns()
    {
        using World world = GameWorld.Open();
        LocalPlayer player = OpenAfter(world, 20);
        MenuSystems menus = Globals.Get().menuSystems;
        var campaign = player.Progression.campaignProgressions.GetFunnelCampaign();
        menus.viewCommandExecutor.ShowCampaignBattlePreviewPopup(campaign.CampaignId, campaign.GetLastLocationIndexReached(), CampaignType.Standard);
        // The popup has to be shown by the call before, as its instance is used here without a
        // check for null.
        menus.battlePreviewPopup.Get()!.HandleOnStartBattleTapped(true);
        Wait(world);
        Assert.True(RunningBattle.IsActive);
        // Fetched and switched on only once the battle runs, so the computer has to take over
        // midway and not from a menu.
        DebugToggle toggle = FindAutoPlay(menus);
        toggle.Set(true);
        // Waits for both the end of the battle and the home screen. The limit of frames keeps a
        // stuck game from hanging the test; the checks below then fail.
        for (var frame = 0; frame < 10_000 && (RunningBattle.IsActive || menus.navigation.GetCurrentScreen() != ScreenType.Home); frame++) world.Step(AutoBot.Frame);
        toggle.Set(false);
        Assert.False(RunningBattle.IsActive);
        Assert.Equal(ScreenType.Home, menus.navigation.GetCurrentScreen());
    }

    /// <summary>Through all menus and a battle, and then from the beginning.</summary>
    [Fact, Trait("Category", "Slow"), Trait("Seconds", "15")]
    public void TheComputerPlaysUntilItIsSwitchedOff()
    {
        using World world = GameWorld.Open();
        OpenAfter(world, 40);
        MenuSystems menus = Globals.Get().menuSystems;
        DebugToggle toggle = FindAutoPlay(menus);
        toggle.Set(true);
        // Counts arrivals, not frames; the two flags remember the frame before.
        var (battles, visits, wasInShop, wasInBattle) = (0, 0, false, false);
        for (var frame = 0; frame < 12_000 && visits < 2; frame++)
        {
            world.Step(AutoBot.Frame);
            var (isInShop, isInBattle) = (!RunningBattle.IsActive && menus.navigation.GetCurrentScreen() == ScreenType.Shop, RunningBattle.IsActive);
            // Counts only the change from outside to inside: shop, shop, battle, shop gives two
            // visits and one battle.
            if (isInShop && !wasInShop) visits++;
            if (isInBattle && !wasInBattle) battles++;
            (wasInShop, wasInBattle) = (isInShop, isInBattle);
        }
        // Reaching the shop a second time with one battle behind it shows that the computer has
        // begun its round again, with the toggle still on.
        Assert.Equal((2, 1, true), (visits, battles, toggle.IsOn()));
        toggle.Set(false);
        // One more frame lets the switching off take hold before the speed of the clock is read.
        world.Step(AutoBot.Frame);
        Assert.Equal((false, 1f), (toggle.IsOn(), Clock.Scale));
    }

    [Fact, Trait("Category", "Slow")]
    public void TheServerIsAskedWhatDevelopersChoose()
    {
        using World world = GameWorld.Open();
        OpenAfter(world, 20);
        MenuSystems menus = Globals.Get().menuSystems;
        var panel = DebugPanel.CreateAll(menus).OfType<ServerChecksPanel>().Single();
        var toggles = panel.Elements.OfType<DebugToggle>().ToList();
        // Sets each toggle, not just the two, so the outcome does not depend on which checks are
        // on by default.
        foreach (var toggle in toggles) toggle.Set(toggle.Text is "server-terms" or "server-forgotten");
        // As the next game on this machine finds it.
        ServerCheckRun run = new();
        // The order counts too: the sequence is compared as Checks lists it, not as the toggles
        // were set.
        Assert.Equal(["server-forgotten", "server-terms"], run.Checks.Where(it => !it.IsSkipped).Select(it => it.Name));
        // Switched on beforehand to show below that the run leaves it on.
        Globals.Get().settings.SetCheatMode(true);
        run.RunAllTests();
        for (var frame = 0; frame < 3000 && run.State == TestRunState.Running; frame++) world.Step(AutoBot.Frame);
        // The choice outlasts this run, so the defaults are restored before the assertions, where
        // a failure would skip the step.
        foreach (var check in run.Checks) run.SetSkip(check, check.IsDefaultSkip);
        Assert.Equal((TestRunState.Succeeded, true), (run.State, Globals.Get().settings.IsCheatModeEnabled()));
        Assert.Equal(["server-forgotten", "server-terms"], run.Checks.Where(it => it.State == TestRunState.Succeeded).Select(it => it.Name));
    }

    /// <summary>What each control is for, where the mode does not only record it.</summary>
    [Fact, Trait("Category", "Slow")]
    public void PlayersStandWhereDevelopersPutThem()
    {
        LocalPlayer player = new(_content, folder: null);
        MakeExperienced(player);
        UserProgression all = player.Progression;

        // The third number comes back as the index of the current battle, the fourth as the damage
        // dealt in it.
        all.TreasureBeachProgression.CheatToState(0, 0, 1, 7);
        Assert.Equal((1, 7), (all.TreasureBeachProgression.GetCurrentBattle(0).Index, player.Data.treasureBeach.GetCurrentBattleDamageDealt(0)));

        // Flattens the tiers into one list of encounters in order; the test needs at least three.
        var road = all.LinearHeroEventProgression.GetTiers().SelectMany(tier => tier.GetEncounters()).Select(it => it.GetEncounterId()).ToList();
        all.LinearHeroEventProgression.CheatToState(road[2]);
        Assert.Equal(road[2], all.LinearHeroEventProgression.GetLatestUnlockedEncounterId());
        // Goes back from the third encounter to the second, so a jump has to lock again what lay
        // beyond.
        all.LinearHeroEventProgression.CheatToState(road[1]);
        Assert.Equal(road[1], all.LinearHeroEventProgression.GetLatestUnlockedEncounterId());

        QuestId quest = all.questProgression.GetRegularQuestModels().First(it => it.Status() == QuestStatus.Running).Id;
        all.questProgression.CheatFinishQuest(quest);
        Assert.Equal(QuestStatus.FinishedButNotClaimed, all.questProgression.GetQuestStatus(quest));

        var energy = all.staminaProgression;
        // Takes a difference, not a total: with 10 in hand it passes -7 to arrive at 3.
        energy.Cheat_ChangeStamina(3 - energy.GetCurrentAmount());
        Assert.Equal(3, energy.GetCurrentAmount());
        energy.Cheat_RefillStamina();
        Assert.Equal(energy.GetMaxAmount(), energy.GetCurrentAmount());
        // Starts from a full store, so this goes 10 above the maximum; the refill after it must
        // not cut the surplus.
        energy.Cheat_ChangeStamina(10);
        energy.Cheat_RefillStamina();
        Assert.Equal(energy.GetMaxAmount() + 10, energy.GetCurrentAmount());
        all.resourceProgression.Cheat_UpdateResourceAmount(ResourceType.gold, 12);
        Assert.Equal(12, all.resourceProgression.GetResourceAmount(ResourceType.gold));
    }

    [Fact]
    public void NewLiveEventsCanBeKeptAway()
    {
        LocalPlayer player = new(_content, folder: null);
        player.Progression.DebugProgression.SetSuppressLiveEvents(true);
        // Travels once, before both fetches, so that only the switch differs between the two
        // counts.
        player.Travel(TimeSpan.FromDays(60));
        int held = Fetch();
        player.Progression.DebugProgression.SetSuppressLiveEvents(false);
        Assert.True(Fetch() > held);

        // Counts the events after Settle, as a fetch need not be finished when its call returns.
        int Fetch()
        {
            player.Progression.LiveEventsProgression.FetchAllLiveEvents();
            player.Services.Settle();
            return player.Data.liveEvents.GetLiveEvents().Count;
        }
    }

    /// <summary>Whatever is not seen goes, and comes anew when somebody wants it.</summary>
    [Fact, Trait("Category", "Slow")]
    public void EachPageOpensAgainWhereMemoryIsShort()
    {
        using World world = GameWorld.Open();
        LocalPlayer player = new(_content, folder: null);
        MakeExperienced(player);
        KalnApplication.Open(_content, player);
        List<string> errors = GameWorld.ListErrors(world);
        Wait(world);
        MenuSystems menus = Globals.Get().menuSystems;
        // The second round opens pages that were unloaded in the first, this time with the pool of
        // widgets disabled.
        for (int round = 0; round < 2; round++)
        {
            // Nor does any page hold on to a row that it has given back.
            ((WidgetPool)menus.WidgetPool).IsDisabled = round > 0;
            foreach (ScreenType page in menus.navigation.Pages)
            {
                menus.navigation.ShowScreenAndHideOthers(page);
                for (int frame = 0; frame < 10; frame++) world.Step(1 / 30f);
                menus.MenuUnloadingManager.UnloadEverythingThatCanBeUnloaded(forceUnload: true);
                // A frame after unloading, so that an error it causes is still reported under this
                // page.
                world.Step(1 / 30f);
                Assert.True(errors.Count == 0, $"{page}: {string.Join("\n", errors)}");
            }
        }
        Assert.False(menus.debugSettingsMenu.IsInstantiated());
    }

    [Fact]
    public void HeroesGrowAsFarAsTheirRarityAllows()
    {
        LocalPlayer player = new(_content, folder: null);
        IUnitProgression units = player.Progression.UnitProgression;
        // Picks a common unit that the player does not own, so growing has to unlock it as well as
        // raise it.
        string id = units.GetIdsOfAllLockedAndUnlockedUnits(onlyReleased: true, excludeMachinesOfWar: true).First(it => !units.HasUnitUnlocked(it) && units.GetRarity(it) == UnitRarity.Common);
        int rare = units.GetMinProgressionLevelForRarity(UnitRarity.Rare, id);

        // Asks for more than a rare unit may have; the checks expect level and rank to stop at the
        // limits for that progression index.
        player.Grow([id], new(rare, Level: 50, Rank: 17, ItemRarity.Legendary, ItemLevel: 11));
        Assert.Equal((UnitRarity.Rare, units.GetMaxXpLevelForProgressionIndex(rare, id), units.GetMaxRankForProgressionIndex(rare, id)), (units.GetRarity(id), units.GetXpForUnit(id).CurrentLevel, units.GetRank(id)));
        Assert.Equal(units.GetMaxAbilityLevelForProgressionIndex(rare, id), units.GetAbilityLevel(id, isPrimary: true, allowLockedLevelIfUnitIsUnlocked: true));
        Assert.NotEmpty(units.GetItemsOfUnit(id));
        Assert.False(player.Progression.playerProgression.HasUnclaimedPowerLevelUp());

        // The target lies below what the unit has. With MayFall false it stays rare; the same call
        // without it brings the unit down to common, level 3, rank 0.
        player.Grow([id], new(0, Level: 3, Rank: 0, MayFall: false));
        Assert.Equal(UnitRarity.Rare, units.GetRarity(id));
        player.Grow([id], new(0, Level: 3, Rank: 0));
        Assert.Equal((UnitRarity.Common, 3, 0), (units.GetRarity(id), units.GetXpForUnit(id).CurrentLevel.GetValue(), units.GetRank(id)));
    }

    [Fact, Trait("Category", "Slow")]
    public void TheMenuTellsWhoFightsInABattle()
    {
        using World world = GameWorld.Open();
        KalnApplication.Open(_content, new LocalPlayer(_content, folder: null));
        List<string> errors = GameWorld.ListErrors(world);
        Wait(world);
        MenuSystems menus = Globals.Get().menuSystems;
        var (type, campaign, index) = menus.Campaign.Next;
        menus.Battles!.StartCampaignMatch(campaign.id, index, type);
        Wait(world);
        // Created after the battle has begun, as IsThere decides which panels remain. The battle
        // panel is expected to come first, since panels[0] is used for it below.
        List<DebugPanel> panels = DebugPanel.CreateAll(menus).FindAll(it => it.IsThere);
        Assert.Contains(panels[0].Elements.OfType<DebugText>(), it => it.Now().Contains(menus.Player.UnitProgression.GetUnlockedUnitIds()[0], StringComparison.Ordinal));
        // Elements is copied before the loop because using one may change the list. Toggles are
        // flipped back so that one option does not colour the next.
        foreach (DebugPanel panel in panels.Where(it => it.Name is "Battle" or "Options of battles" or "Camera"))
            foreach (DebugElement element in panel.Elements.ToList())
            {
                Use(element);
                Wait(world);
                if (element is DebugToggle toggle) toggle.Set(!toggle.IsOn());
            }
        // The sequence matters: each resurrection follows an order that deals damage, so that
        // somebody has fallen by then.
        foreach (string order in (string[])["Move there", "Damage of an ability", "Resurrect there", "Damage past armour", "Resurrect there", "Let flee", "Remove"])
        {
            // The last one is whoever has fallen.
            var whom = panels[0].Elements.OfType<DebugChoice>().First();
            // With six options, a resurrection picks index 5 and the other orders index 0.
            whom.Set(order.StartsWith("Resurrect", StringComparison.Ordinal) ? whom.Options.Count - 1 : 0);
            panels[0].Elements.OfType<DebugButton>().Single(it => it.Text == order).OnTap();
            Wait(world);
        }
        Assert.Empty(errors);
    }

    /// <summary>
    /// Goes to the far end of each control: the highest number, the last choice, the other side of
    /// a toggle. Dangerous buttons, headings and texts match no case and are left alone. Callers
    /// flip toggles back themselves.
    /// </summary>
    private static void Use(DebugElement element)
    {
        switch (element)
        {
            case DebugButton { IsDangerous: false } button: button.OnTap(); break;
            case DebugToggle toggle: toggle.Set(!toggle.IsOn()); break;
            case DebugNumber number: number.Set(number.Most); break;
            case DebugChoice choice: choice.Set(choice.Options.Count - 1); break;
            case DebugInput input: input.Set("2027-03-01"); break;
        }
    }

    /// <summary>
    /// Steps at least 30 frames, one second of game time. The first 20 give loading a chance to
    /// begin, as the condition would otherwise hold too early; the last 10 let the screen settle
    /// afterwards.
    /// </summary>
    private static void Wait(World world)
    {
        for (int i = 0; i < 20; i++) world.Step(1 / 30f);
        // No spinner at all counts as hidden, since All holds for an empty list. The second
        // function steps the world while waiting, so loading can go on.
        Beside.Wait(() => !KalnClient.Loader.IsLoading() && SceneObject.FindAll<GenericSpinnerPopup>().All(it => it.IsHidden()), () => world.Step(1 / 30f));
        for (int i = 0; i < 10; i++) world.Step(1 / 30f);
    }
}
