/*
 * Plays the moment when the loading screen fades and the menus appear, and checks which notices,
 * gifts and pages the player meets. Most tests build menus around a player, call
 * MetaStrategy.OnLoaderStartedFadingOut, and step the world so that queued notices can come. Some
 * use a fake command executor, which records what is asked and in which order; others use real
 * pages and tap their buttons. In the fakes, commands that take a continuation must run it, or the
 * chain stops before the initial screen is reached. Step and GoOn serve both purposes throughout.
 */
using Engine;
using KalnBattle.Tests;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>What the player is told when the menus come up.</summary>
public sealed class StartNoticesTests
{
    /// <summary>
    /// So many entries at the head of _order are asked even while another page or a popup is up;
    /// the rest wait until home is free.
    /// </summary>
    private const int Earned = 2;

    /// <summary>
    /// The tests compare leading slices of this list with the recorded calls, so its order has to
    /// be the order of asking.
    /// </summary>
    private static readonly string[] _order =
    [
        nameof(IViewCommandExecutor.ShowCampaignUnlockedPopupIfNecessary), nameof(IViewCommandExecutor.ShowElderShopUnlockedPopupIfNecessary),
        nameof(IViewCommandExecutor.ShowOfferInterstitialPopupIfNecessary), nameof(IViewCommandExecutor.ShowLiveEventInterstitialPopupIfNecessary),
        nameof(IViewCommandExecutor.ShowTimedRemindersIfNecessary), nameof(IViewCommandExecutor.TryShowCrossPromotionPopup), nameof(IViewCommandExecutor.TryShowRateUsPopup),
    ];

    /// <summary>In this order, and the first one that has something to say is the last one that is asked.</summary>
    [Theory, InlineData(0), InlineData(2), InlineData(4), InlineData(6)]
    public void OnlyOneNoticeComes(int shown)
    {
        using World world = new(new(540, 960));
        // GoOn runs the continuation and returns null, so the comparison yields false: no status
        // popup was shown, and the chain continues. The one command at _order[shown] answers true,
        // which means it has shown something.
        var commands = Fake<IViewCommandExecutor>.New().On(nameof(IViewCommandExecutor.ShowIfNeededAppStartStatusPopup), arguments => GoOn(arguments) != null)
            .On(nameof(IViewCommandExecutor.ShowAdditionalUnlockSequencesIfNeeded), GoOn).On(nameof(IViewCommandExecutor.ShowIfNeededInboxItems), GoOn)
            .On(nameof(IViewCommandExecutor.ShowIfNeededPendingDrafts), GoOn).On(_order[shown], _ => true);
        LocalPlayer player = new(GameContent.Load(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!), folder: null);
        MenuSystems menus = new() { Player = player.Progression, viewCommandExecutor = commands.Object };
        new MetaStrategy(menus, player.Progression).OnLoaderStartedFadingOut(isInitialAppLoad: true, isStartOfSession: true);
        Assert.Single(commands.Calls, call => call.Operation == nameof(IViewCommandExecutor.ToInitialScreenAfterLoading));

        // What nobody has asked for comes neither over another page nor over a popup.
        menus.navigation.ShowScreenAndHideOthers(ScreenType.Quests);
        Step(world);
        menus.navigation.ShowScreenAndHideOthers(ScreenType.Home);
        menus.messagePopup.Get()!.Show("UI/Home_Quit");
        Step(world);
        // With shown = 4 only the first two have been asked by now, and five after the popup is
        // gone. With shown = 0 the first one already ends the asking, so both checks expect one
        // entry.
        Assert.Equal(_order[..Math.Min(shown + 1, Earned)], Asked());
        menus.messagePopup.Get()!.ImmediatelyHide();
        Step(world);
        Assert.Equal(_order[..(shown + 1)], Asked());

        IEnumerable<string> Asked() => commands.Calls.Select(call => call.Operation).Where(_order.Contains);
    }

    [Fact]
    public void WhoeverBeginsWithALessonHearsOfNewPowerAfterIt()
    {
        using World world = new(new(540, 960));
        // The fake reads this variable at each call, so changing it later ends the lesson without
        // building new menus.
        var isTaught = true;
        var commands = Fake<IViewCommandExecutor>.New().On(nameof(IViewCommandExecutor.ShowIfNeededAppStartStatusPopup), arguments => GoOn(arguments) != null)
            .On(nameof(IViewCommandExecutor.ShowAdditionalUnlockSequencesIfNeeded), GoOn).On(nameof(IViewCommandExecutor.ShowIfNeededInboxItems), GoOn)
            .On(nameof(IViewCommandExecutor.ShowIfNeededPendingDrafts), GoOn);
        LocalPlayer player = new(GameContent.Load(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!), folder: null);
        MenuSystems menus = new() { Player = player.Progression, viewCommandExecutor = commands.Object };
        menus.TutorialStarter.SetProxy(Fake<IMetaGameTutorialStarter>.New().On(nameof(IMetaGameTutorialStarter.IsAnyTutorialActive), _ => isTaught).Object);
        new MetaStrategy(menus, player.Progression).OnLoaderStartedFadingOut(isInitialAppLoad: true, isStartOfSession: true);
        menus.navigation.ShowScreenAndHideOthers(ScreenType.Home);
        // First round: the lesson is active and the power level screen isn't asked for. Second
        // round: the lesson is over and it has been asked for once.
        foreach (var times in (int[])[0, 1])
        {
            Step(world);
            Assert.Equal(times, commands.Calls.Count(call => call.Operation == nameof(IViewCommandExecutor.ShowPowerLevelUpSequenceScreenIfNecessary)));
            isTaught = false;
        }
    }

    /// <summary>After one, three and seven days, however they are written down. Whoever comes late hears of the last one alone.</summary>
    [Theory, InlineData(10, null, false), InlineData(100, "game_1", true), InlineData(500, "game_2", false)]
    public void AnotherGameIsToldOfOnceAtEachTime(int hours, string? mark, bool accepts)
    {
        using World world = new(new(540, 960));
        // Memory of the fake unlocker and record for the checks at once: TryMark adds the first
        // identifier, and Has answers from the same list.
        List<string> seen = [];
        var unlocks = Fake<IFeatureUnlocker>.New().On(nameof(IFeatureUnlocker.HasUnlockedCrossPromotion), _ => true).On(nameof(IFeatureUnlocker.Has), it => seen.Contains(((string[])it[1]!)[0]))
            .On(nameof(IFeatureUnlocker.TryMark), it =>
            {
                seen.Add(((string[])it[1]!)[0]);
                return null;
            });
        var created = Fake<IPlayerProgression>.New().On(nameof(IPlayerProgression.GetCreatedAt), _ => TimeManager.ServerTimeUtc().AddHours(-hours));
        var commands = Fake<IViewCommandExecutor>.New();
        LocalPlayer player = new(GameContent.Load(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!), folder: null);
        MenuSystems menus = new() { Player = player.Progression, viewCommandExecutor = commands.Object };
        ShowCrossPromotionPopupCommand command = new(
            menus, created.Object, unlocks.Object, new() { assetBundleName = "game", triggerAfterHours = [168, 24, 72], googlePlayStoreUrl = "there" }, DistributionPlatform.GooglePlayStore);
        // Sorted, the hours are 24, 72 and 168. After 10 none has passed, so nothing is shown.
        // After 100 the second has passed, giving "game_1", and after 500 the third, giving
        // "game_2"; the marks skipped on the way are not set.
        Assert.Equal(mark != null, command.Execute());
        if (mark == null) return;
        Step(world);
        // Accepting and closing both leave the mark, but only accepting may open the store.
        if (accepts) world.Tap("Accept");
        else menus.crossPromo.Get()!.HandleOnCloseTapped();
        Assert.Equal([mark], seen);
        Assert.Equal(accepts, commands.Calls.Exists(call => call.Operation == nameof(IViewCommandExecutor.OpenUrl) && Equals(call.Arguments[0], "there")));
        // The mark is in the list now, so the same command at the same age has nothing left to
        // show.
        Assert.False(command.Execute());
    }

    /// <summary>While the last news close, tabs can be tapped already.</summary>
    [Theory, InlineData(ScreenType.Home, 1), InlineData(ScreenType.Quests, 0)]
    public void WhoeverHasGoneToAnotherPageMeanwhileStaysThere(ScreenType page, int isLed)
    {
        using World world = new(new(540, 960));
        // Holds the continuation instead of running it, which keeps the chain open while the
        // player changes pages.
        Action? goOn = null;
        var commands = Fake<IViewCommandExecutor>.New().On(nameof(IViewCommandExecutor.ShowIfNeededInboxItems), GoOn).On(nameof(IViewCommandExecutor.ShowIfNeededPendingDrafts), GoOn)
            .On(nameof(IViewCommandExecutor.ShowAdditionalUnlockSequencesIfNeeded), arguments => goOn = arguments.OfType<Action>().Single());
        LocalPlayer player = new(GameContent.Load(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!), folder: null);
        MenuSystems menus = new() { Player = player.Progression, viewCommandExecutor = commands.Object };
        new MetaStrategy(menus, player.Progression).OnLoaderStartedFadingOut(isInitialAppLoad: false, isStartOfSession: false);
        menus.navigation.ShowScreenAndHideOthers(page);
        // Only now does the chain end. On Home it leads to the initial screen once; on Quests it
        // must leave the player alone.
        goOn!();
        Assert.Equal(isLed, commands.Calls.Count(call => call.Operation == nameof(IViewCommandExecutor.ToInitialScreenAfterLoading)));
    }

    /// <summary>A new power level waits at home.</summary>
    [Theory]
    [InlineData(InitialScreenAfterLoading.Guilds, "Guilds"), InlineData(InitialScreenAfterLoading.Quests, "Quests"), InlineData(InitialScreenAfterLoading.Home, "Home")]
    [InlineData(InitialScreenAfterLoading.MachinesOfWarEvent, "MachinesOfWarEvent"), InlineData(InitialScreenAfterLoading.SeasonalEvent, "SeasonalEvent")]
    [InlineData(InitialScreenAfterLoading.CampaignEvent, "CampaignEvent"), InlineData(InitialScreenAfterLoading.Battle, "BattleCampaign")]
    public void PlayersComeBackWhereTheyWantedTo(InitialScreenAfterLoading wish, string page)
    {
        // Each wish is tried without and with an unclaimed power level, in a fresh world each
        // time, and both must lead to the same page.
        foreach (var hasRisen in (bool[])[false, true])
        {
            using World world = new(new(540, 960));
            KalnHomePage home = new();
            var menus = home.Begin("New");
            // One player serves all the wishes: many battles won, a guild joined and three live
            // events running.
            MadeUpPlayer.WinBattles(home.Player, 45);
            MadeUpPlayer.JoinGuild(home.Player);
            foreach (var name in (string[])["machines", "season", "campaignEvent"]) MadeUpPlayer.BeginLiveEvent(home.Player, name);
            // Claiming one level less than the player has leaves exactly one to claim; the next
            // line makes sure that this holds.
            if (hasRisen) home.Player.Data.player.SetClaimedPowerLevel(menus.Player.playerProgression.GetPowerLevel() - 1);
            Assert.Equal(hasRisen, menus.Player.playerProgression.HasUnclaimedPowerLevelUp());
            // Removes what the battles above left behind, so that a last battle doesn't influence
            // the page chosen.
            foreach (var campaign in menus.Player.campaignProgressions.IterateOverAllCampaigns()) campaign.ResetLastCampaignBattleData();
            menus.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(wish, null, false);
            menus.viewCommandExecutor.ToInitialScreenAfterLoading(inhibitOpeningQuestScreen: true);
            Step(world);
            Assert.Equal(page, $"{menus.navigation.GetCurrentScreen()}");
        }
    }

    /// <summary>Not home, where nobody would find what it is about.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void ALessonThatOpensTheCampaignKeepsIt(bool bySpecialBehaviour)
    {
        using World world = new(new(540, 960));
        var menus = new NoticesPage().Begin(NoticesPage.Message);
        menus.messagePopup.Get()!.ImmediatelyHide();
        var player = menus.Player;
        CampaignScreenPage.Win(menus, 4);
        TutorialManager tutorials = new(player, null, menus, Placeholder.Of<ITracking>(), isTouchScreen: false);
        var all = TutorialContent.Read(GameContent.Load(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!).Tutorials);
        // A lesson can ask for the campaign in two ways, by its special behaviour or by its
        // initial screen. Every lesson is changed, so it doesn't matter which one begins.
        foreach (var it in all)
        {
            if (bySpecialBehaviour) it.specialBehaviour = SpecialBehaviour.ForceCampaignScreen;
            else (it.specialBehaviour, it.initialScreen) = (SpecialBehaviour.None, InitialScreen.Campaign);
        }
        // Set only after the lessons have been changed, and before the strategy asks for one.
        menus.TutorialStarter.SetProxy(new MetaGameTutorialStarter(
            tutorials, all, player.campaignProgressions.GetFunnelCampaign(), menus, player.AchievementProgression, player.UnitProgression, player.playerProgression,
            new TutorialStatusTool(player.FeatureUnlocker, _ => false)));
        // No wish for a page may remain, or it could explain the campaign screen in place of the
        // lesson.
        menus.visualQuery.ClearOverrideTargetMenuWhenGoingBackToMeta();
        new MetaStrategy(menus, player).OnLoaderStartedFadingOut(isInitialAppLoad: false, isStartOfSession: false);
        Step(world);
        // Without a running lesson the check of the page below would prove nothing about lessons.
        Assert.NotNull(tutorials.Tutorial);
        Assert.Equal(ScreenType.BattleCampaign, menus.navigation.GetCurrentScreen());
    }

    /// <summary>Whoever returns after weeks gets a present at once, and another one when the quests that come with it are done.</summary>
    /// <param name="isTooLate">The event ends while the second present lies there.</param>
    [Theory, InlineData(false), InlineData(true)]
    public void WhoeverReturnsIsWelcomedTwice(bool isTooLate)
    {
        const string Claim = "UI/QuestScreen_Claim";
        using World world = new(new(540, 960));
        KalnHomePage page = new();
        var menus = page.Begin("Rich");
        var player = page.Player.Progression;
        var (welcome, quests) = (player.WelcomeBackProgression, player.questProgression);
        MadeUpPlayer.BeginLiveEvent(page.Player, "welcomeBack", daysAgo: 0.1);
        quests.FetchQuests();
        // Comes before the amounts are read, so that the differences below belong to the presents.
        page.Player.Services.Settle();

        var (gems, tokens) = (Amount(ResourceType.gems), Amount(ResourceType.summoningToken));
        Start();
        Assert.Equal((false, true), (menus.welcomeBackIntroPopup.Get()!.IsHidden(), menus.welcomeBackOutroPopup.Get()!.IsHidden()));
        world.Tap(Claim);
        // The first present is 50 gems and no tokens, and claiming it leads to the quests.
        Assert.Equal((gems + 50, tokens, ScreenType.Quests), (Amount(ResourceType.gems), Amount(ResourceType.summoningToken), menus.navigation.GetCurrentScreen()));
        Assert.True(menus.welcomeBackIntroPopup.Get()!.IsHidden());

        Assert.NotEmpty(welcome.GetEventQuests());
        Assert.False(welcome.ReadyToEnd());
        // Copied into a list first, because claiming inside the loop may change the collections
        // being walked through.
        foreach (var quest in page.Player.Data.liveEvents.GetLiveEvents().SelectMany(it => it.GetAllComponents<QuestsEventModuleData>()).SelectMany(it => it.GetQuests()).ToList())
        {
            // Progress is written straight into the data; the claim then goes through the
            // progression as usual.
            foreach (var task in quest.tasks) task.amount = task.target;
            quests.ClaimQuest(quest.id);
        }
        // Read again, since the quests just claimed may have paid tokens of their own.
        tokens = Amount(ResourceType.summoningToken);
        Start();
        Assert.False(menus.welcomeBackOutroPopup.Get()!.IsHidden());
        // Removed while the popup is open: the tap then pays nothing and opens no chest, but still
        // closes the popup. Otherwise it brings three tokens and the chest screen.
        if (isTooLate) page.Player.Data.liveEvents.ForgetLiveEvents(static _ => true);
        world.Tap(Claim);
        Assert.Equal((tokens + (isTooLate ? 0 : 3), !isTooLate), (Amount(ResourceType.summoningToken), !menus.chestScreen.Get()!.IsHidden()));
        Assert.True(menus.welcomeBackOutroPopup.Get()!.IsHidden());
        // Holds in both cases, so neither popup can come a second time.
        Assert.Equal((false, false), (welcome.ReadyToStart(), welcome.ReadyToEnd()));

        int Amount(ResourceType type) => player.resourceProgression.GetResourceAmount(type);

        void Start()
        {
            // A new strategy each time stands for a new start of the game with the same player and
            // menus.
            new MetaStrategy(menus, player).OnLoaderStartedFadingOut(isInitialAppLoad: true, isStartOfSession: true);
            Step(world);
        }
    }

    /// <summary>Somebody who was away starts the game.</summary>
    private static (KalnHomePage Page, MenuSystems Menus) WelcomeBack(World world, string state)
    {
        KalnHomePage page = new();
        var menus = page.Begin(state);
        MadeUpPlayer.BeginLiveEvent(page.Player, "welcomeBack", daysAgo: 0.1);
        // After this and the steps below the first popup is open, and callers can tap its button
        // at once.
        new MetaStrategy(menus, page.Player.Progression).OnLoaderStartedFadingOut(isInitialAppLoad: true, isStartOfSession: true);
        Step(world);
        return (page, menus);
    }

    /// <summary>What comes with a letter does not fly.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void TheGiftsOfAWelcomeFlyIfItIsNotOver(bool isOver)
    {
        using World world = new(new(540, 960));
        var (page, menus) = WelcomeBack(world, "Rich");
        // The popup is already open here, so the event ends between the offer and the tap.
        if (isOver) page.Player.Data.liveEvents.ForgetLiveEvents(static _ => true);
        EventRouter.TapAt(Taps.Buttons("UI/QuestScreen_Claim").First().RectTransform.OnScreen().Center);
        var flies = false;
        for (var i = 0; i < 20; i++)
        {
            world.Step(0.05f);
            // Looked for after each of twenty short steps, one second in all, and remembered once
            // seen, because particles may be gone again by the end.
            flies |= SceneObject.FindAll<AttractedParticles>().Any();
        }
        Assert.Equal((!isOver, true), (flies, menus.welcomeBackIntroPopup.Get()!.IsHidden()));
    }

    /// <summary>Their page would wait for them for ever.</summary>
    [Fact]
    public void WhoeverLeftBeforeQuestsOpenedIsNotLedToThem()
    {
        using World world = new(new(540, 960));
        var (_, menus) = WelcomeBack(world, "New");
        world.Tap("UI/QuestScreen_Claim");
        Assert.True(menus.welcomeBackIntroPopup.Get()!.IsHidden());
        Assert.Equal(ScreenType.Home, menus.navigation.GetCurrentScreen());
    }

    [Fact]
    public void WhoeverHasLearnedTheGameIsShownTheWayOnOnce()
    {
        using World world = new(new(540, 960));
        KalnHomePage page = new();
        var menus = page.Begin("New");
        MadeUpPlayer.WinBattles(page.Player, 14);
        // Fourteen battles are not enough; the fifteenth, won in the next line, brings the popup.
        Assert.False(menus.viewCommandExecutor.ShowPostTutorialPopupIfNecessary());
        MadeUpPlayer.Win(page.Player, 15);
        // Given a value so that the check after Continue can show that it has been cleared.
        menus.AfterVictory = () => { };
        Assert.True(menus.viewCommandExecutor.ShowPostTutorialPopupIfNecessary());
        Step(world);
        // What was earned long ago opens now, and nobody else tells.
        var told = menus.endOfTutorialPopup.Get()!.GetInChildren<TextLabel>().Select(it => it.SceneObject.Name).ToList();
        Assert.Equal((true, true, false), (told.Contains("UI/PowerLevelUp_Inbox_Unlocked"), told.Contains("UI/PowerLevelUp_Guilds_Unlocked"), told.Contains("UI/PowerLevelUp_Legendary_Unlocked")));
        Assert.False(menus.endOfTutorialPopup.Get()!.IsHidden());
        world.Tap("UI/BattleEndScreen_Continue");
        Assert.Equal((true, ScreenType.Quests, null), (menus.endOfTutorialPopup.Get()!.IsHidden(), menus.navigation.GetCurrentScreen(), menus.AfterVictory));
        Assert.False(menus.viewCommandExecutor.ShowPostTutorialPopupIfNecessary());
    }

    /// <summary>
    /// Two seconds in sixty frames, for popups and page changes that need several frames.
    /// </summary>
    private static void Step(World world)
    {
        for (var i = 0; i < 60; i++) world.Step(1 / 30f);
    }

    /// <summary>
    /// Runs the only Action among the arguments before returning, so the rest of the chain happens
    /// inside the call. Single throws when there is none or more than one.
    /// </summary>
    private static object? GoOn(object?[] arguments)
    {
        arguments.OfType<Action>().Single()();
        return null;
    }
}
