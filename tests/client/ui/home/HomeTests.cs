/*
 * Exercises the home screen and what surrounds it: locked buttons, the inbox, the poster carousel,
 * popups, the back key, and the page shown after a battle or behind the battle tab. Most tests let
 * a page object create a made-up player and menus, give a command or simulate a touch or key, run
 * the World for some time, and then read the widgets or the navigation. The waits matter, because
 * flyouts, snapping and the turning of posters take time; where a test reads without waiting, the
 * change has to happen within the call. The carousel is also tested alone, on a bare layer without
 * menus.
 */
using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class HomeTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    [Fact]
    public void EachButtonOpensItsPageOrSaysWhyNot()
    {
        var menus = new KalnHomePage().Begin("New");
        _world.Wait();
        foreach (var (way, words) in ((string, string)[])[("UI/Home_Quests", "UI/QuestButton_Locked_Description"), ("UI/Home_Inbox", "UI/Inbox_Locked_Description")])
        {
            EventRouter.TapAt(Taps.Buttons(way).First().RectTransform.OnScreen().Center);
            _world.Wait(0.2f);
            Assert.Equal(words, SceneObject.FindAll<PoolableFlyout>().Single(it => it.ActiveAndEnabled).Text.Term);
            // Gives the flyout time to go. The lookup above accepts exactly one active flyout and
            // would fail if the first were still there when the second button is tapped.
            _world.Wait(3);
        }

        menus = new KalnHomePage().Begin("Rich");
        _world.Wait();
        _world.Tap("UI/Home_Quests");
        Assert.Equal((ScreenType.Quests, true), (menus.navigation.GetCurrentScreen(), menus.home.Get()!.IsHidden()));
        // Nothing waits between this call and the check, so the way back to the home screen must
        // be complete when the handler returns.
        menus.questScreen.Get()!.HandleOnBackButtonPressed();
        Assert.Equal(ScreenType.Home, menus.navigation.GetCurrentScreen());
    }

    [Fact]
    public void APlaceInTheArenaIsAwaitedWhereItWillStand()
    {
        PvpPage page = new();
        var menus = page.Begin("Ranking of the highest league");
        menus.viewCommandExecutor.ToHome(false);
        var isKnown = false;
        // The answer reads the captured variable each time it is asked, so setting isKnown later
        // changes what the panel learns without a new fake. Other questions get null.
        page.MadeUp.Answer<IPvpProgression>((asked, _) => asked switch { nameof(IPvpProgression.HasLeagueData) => isKnown, _ => null });
        menus.home.Get()!.Refresh();
        _world.Wait();
        // While the league is unknown, one turning sign stands in the panel and no text. Once it
        // is known, the sign is gone and two labels are there.
        Assert.Equal((1, 0), Seen());
        isKnown = true;
        // Changing the answer does not tell the panel anything; it asks again when the page is
        // refreshed.
        menus.home.Get()!.Refresh();
        _world.Wait();
        Assert.Equal((0, 2), Seen());

        (int Signs, int Texts) Seen()
        {
            var panel = SceneObject.FindAll<LeaguePanel>().Single();
            return (panel.SceneObject.GetInChildren<Turning>().Length, panel.SceneObject.GetInChildren<TextLabel>().Length);
        }
    }

    /// <summary>The pass needs a power level, and the first battles.</summary>
    [Fact]
    public void ALockNamesWhatIsStillMissing()
    {
        KalnHomePage page = new();
        var menus = page.Begin("New");
        foreach (var (battles, words) in ((int, string)[])[(0, "UI/BattlePass_Locked_Description"), (8, "UI/Campaign2_UnlockAfterLevel15_Flyout")])
        {
            // Both rounds share one player, so the numbers must rise. With no battle won the lock
            // gives the text of the battle pass; after eight wins the pass is still locked, but
            // the flyout names the campaign condition instead.
            MadeUpPlayer.WinBattles(page.Player, battles);
            menus.viewCommandExecutor.ToHome(false);
            _world.Wait();
            EventRouter.TapAt(Taps.Buttons("UI/Home_BattlePass").First().RectTransform.OnScreen().Center);
            _world.Wait(0.2f);
            Assert.Equal(words, SceneObject.FindAll<PoolableFlyout>().Single(it => it.ActiveAndEnabled).Text.Term);
            _world.Wait(3);
        }
    }

    [Fact]
    public void ALetterThatComesWhileThePlayerLooksShowsAtOnce()
    {
        var menus = new KalnHomePage().Begin("Rich");
        _world.Wait();
        // Reads the number on the inbox button: the button must hold exactly one improvement
        // widget, and that widget exactly one label.
        string Waiting() => Taps.Buttons("UI/Home_Inbox").First().SceneObject.GetInChildren<ImprovementWidget>(true).Single().SceneObject.GetInChildren<TextLabel>(true).Single().Text;
        var before = menus.Player.ImprovementCalculator.GetForInbox().amount;
        Assert.Equal(ImprovementWidget.PrettyAmount(before), Waiting());
        // The letter is added just when its id is not there yet. "news" is new to this player, so
        // the count has to rise by exactly one.
        menus.Player.InboxProgression.AddInboxItemLocallyIfNotExistent(new InfoUserInboxItem { id = new("news"), type = nameof(InboxItemType.userInfo) });
        // This player has no file whose writing would say so.
        GlobalEvents.GameStateUpdatedOncePerFrame([UserProgressionSaveType.All]);
        _world.Wait();
        Assert.Equal(ImprovementWidget.PrettyAmount(before + 1), Waiting());
    }

    /// <summary>However far the finger goes, and a slow way is enough.</summary>
    [Fact]
    public void ACarouselCanHoldAFingerBack()
    {
        new KalnHomePage().Begin("Rich");
        _world.Wait();
        var (pages, snap) = (SceneObject.FindAll<InfiniteScrollRect>().Single(), SceneObject.FindAll<InfiniteScrollRectSnap>().Single());
        (snap.LimitedScrolling, snap.MaxXOffset, snap.SwitchThreshold) = (true, 60, 40);
        // Where the content stands before the touch is kept, because the limit of 60 is measured
        // from there and not from zero.
        var (middle, start, first) = (pages.RectTransform.OnScreen().Center, pages.Content.AnchoredPosition.X, pages.CurrentIndex());
        for (var i = 0; i <= 60; i++)
        {
            // The finger goes 6 to the left per frame until frame 30, 180 in all, and then rests
            // until it lifts in frame 60. So it has no speed left that could turn the page.
            Devices.Simulate(new Finger(0, middle - new Vector2(Math.Min(i, 30) * 6, 0), i == 0 ? TouchPhase.Began : i == 60 ? TouchPhase.Ended : TouchPhase.Moved));
            _world.Step();
            // In frame 45 the finger is 180 away, but the content may have followed for 60 at
            // most.
            if (i == 45) Assert.Equal(start - 60, pages.Content.AnchoredPosition.X, 0.5f);
        }
        _world.Wait(1.5f);
        // The 60 that were allowed are more than the switch threshold of 40, so the held back
        // swipe still turns to the next page.
        Assert.Equal(first + 1, pages.CurrentIndex());
    }

    /// <summary>Each swipe leads to the next poster, round and round, and opens none.</summary>
    [Fact]
    public void PostersFollowAFingerAndGoOnByThemselves()
    {
        var menus = new KalnHomePage().Begin("Rich");
        _world.Wait();
        var pages = SceneObject.FindAll<InfiniteScrollRect>().Single();
        var middle = pages.RectTransform.OnScreen().Center;
        // The poster in view is the button whose centre lies within 2 of the middle of the
        // carousel. Between two posters there is none and Single throws, so the carousel must have
        // come to rest before this is called.
        string Shown() => pages.SceneObject.GetInChildren<Button>().Single(it => Vector2.Distance(it.RectTransform.OnScreen().Center, middle) < 2).SceneObject.Name;
        List<string> seen = [Shown()];
        var count = SceneObject.FindAll<PointOfInterestCarousel>().Single().Count;
        // As many swipes to the left as there are posters, which makes one full round, and then a
        // single one back to the right.
        foreach (var by in Enumerable.Repeat(-1f, count).Append(1))
        {
            for (var i = 0; i <= 6; i++)
            {
                // Each swipe takes seven frames and covers 72, from the touch in frame 0 to the
                // lift in frame 6.
                Devices.Simulate(new Finger(0, middle + new Vector2(by * i * 12, 0), i == 0 ? TouchPhase.Began : i == 6 ? TouchPhase.Ended : TouchPhase.Moved));
                _world.Step();
            }
            _world.Wait(1.5f);
            seen.Add(Shown());
        }
        // With three posters a, b and c, the list reads a, b, c, a, c: three different names, the
        // first again after a full round, and the last one after the swipe back. The home screen
        // is still current, so no swipe counted as a tap.
        Assert.Equal((count, seen[0], seen[count - 1], ScreenType.Home), (seen.Distinct().Count(), seen[count], seen[^1], menus.navigation.GetCurrentScreen()));
        // Nobody touches the carousel now, so a different poster in the middle means that it went
        // on by itself.
        _world.Wait(10);
        Assert.NotEqual(seen[^1], Shown());
    }

    [Fact]
    public void EachPosterLeadsToItsPage()
    {
        var menus = new KalnHomePage().Begin("Rich");
        _world.Wait();
        List<string> ways = [];
        foreach (var poster in new PointsOfInterest(menus.Player, menus.viewCommandExecutor, menus.navigation.Has).Get())
        {
            poster.OnTapped();
            _world.Wait();
            ways.Add(PageDiary.FindTop()!.GetType().Name);
            // Popups and pages of this poster must go before the next is tapped, or the search for
            // the top page could find the old one again.
            menus.BackButtonManager!.TryToCloseAllPopupsByPressingBackButtonForAll();
            menus.viewCommandExecutor.ToHome(false);
            _world.Wait();
        }
        Assert.Equal([nameof(HeroReleaseEventScreen), nameof(LiveEventPopup), nameof(DoduvAdoScreen), nameof(DoduvAdoScreen), nameof(SummoningPortalScreen)], ways);
    }

    [Fact]
    public void OffersAppearWhileThePlayerLooksInTheOrderOfTheirViews()
    {
        KalnHomePage page = new();
        var menus = page.Begin("New");
        _world.Wait();
        var carousel = SceneObject.FindAll<PointOfInterestCarousel>().Single();
        var before = carousel.Count;
        // No refresh follows, so the carousel itself has to notice the two events within the wait
        // of 1.5 seconds.
        foreach (var name in (string[])["dailyGift", "dailyOffer"]) MadeUpPlayer.BeginLiveEvent(page.Player, name, daysAgo: 0.5);
        _world.Wait(1.5f);
        Assert.Equal(before + 2, carousel.Count);
        // This list is built apart from the carousel, with a filter that lets each screen through.
        // The two new offers must stand at its front, in this order.
        Assert.Equal(["offerHeroShards", "offerBooks"], new PointsOfInterest(menus.Player, menus.viewCommandExecutor, _ => true).Get().Take(2).Select(it => it.Offer!.offerConfigId.GetStringValue()));
        // They are there again for whoever comes back.
        menus.viewCommandExecutor.ToHeroCollectionTab(true);
        _world.Wait();
        menus.viewCommandExecutor.ToHome(false);
        _world.Wait();
        // The carousel is the object found before the player left, so it must have got its offer
        // widgets back and not have been replaced by another.
        Assert.NotEmpty(carousel.SceneObject.GetInChildren<BremTemplateOfferWidget>());
    }

    [Fact]
    public void NothingComesBetweenALessonAndThePlayer()
    {
        var menus = new KalnHomePage().Begin("New");
        _world.Wait();
        menus.Player.InboxProgression.AddInboxItemLocallyIfNotExistent(
            new DelayedPurchaseInboxItem { id = new("late"), type = nameof(InboxItemType.delayedPurchase),
                rewards = [new() { type = RewardType.Resource, resourceCategory = ResourceCategory.Global, id = "gold", amount = 5 }] });
        var isTaught = true;
        // Just the question about a running tutorial is answered here, from a captured variable,
        // so the lesson can end below without a new proxy. The others get null.
        menus.TutorialStarter.SetProxy(Answers.Create<IMetaGameTutorialStarter>((question, _) => question == nameof(IMetaGameTutorialStarter.IsAnyTutorialActive) ? isTaught : null));
        menus.viewCommandExecutor.ToHome(true);
        Assert.False(menus.IsPopupOpen);
        isTaught = false;
        // The purchase that was held back is not lost: the next way home opens its popup, and does
        // so within the call.
        menus.viewCommandExecutor.ToHome(true);
        Assert.True(menus.IsPopupOpen);
    }

    /// <summary>What was bought outside is handed over on the page that the notice names, also when somebody looks at something else just then.</summary>
    [Theory, InlineData(true, "UI/WebStoreProductPurchased_Shop", "UI/Tabs_Shop"), InlineData(false, "UI/WebStoreProductPurchased_Home", "UI/Tabs_Home")]
    public void ANoticeSaysWhereAPurchaseWaits(bool isHome, string words, string way)
    {
        var menus = new KalnHomePage().Begin("Rich");
        _world.Wait();
        // From the home page the notice must name the shop, and from the heroes it must name the
        // home page. The flag chooses where the player stands when the purchase comes in.
        if (!isHome) menus.viewCommandExecutor.ToHeroCollectionTab(true);
        // This popup stands for whatever the player is looking at. It stays open behind the notice
        // and is closed further down.
        menus.viewCommandExecutor.ShowNotEnoughResourcesPopup(ResourceType.gold);
        _world.Wait();
        menus.Player.InboxProgression.AddInboxItemLocallyIfNotExistent(
            new DelayedPurchaseInboxItem { id = new("web"), type = nameof(InboxItemType.delayedPurchase), webStorePurchase = true,
                rewards = [new() { type = RewardType.Resource, resourceCategory = ResourceCategory.Global, id = "gold", amount = 5 }] });
        menus.viewCommandExecutor.HandleApplicationFocusChanged(false);
        // Such as the answer to a question that was asked before.
        menus.HandleOnAllInboxItemsUpdated();
        _world.Wait();
        // The purchase is already known, but the application is not in focus, so the notice has to
        // wait.
        Assert.False(IsTold());
        // Another message comes first.
        menus.viewCommandExecutor.ShowSimpleMessagePopup("UI/UI_Message_Popup_Button_Okay", () => { });
        _world.Wait();
        menus.viewCommandExecutor.HandleApplicationFocusChanged(true);
        _world.Wait();
        Assert.False(IsTold());
        // The other message uses the same popup as the notice. It has to be gone before another
        // change of focus can bring the notice up.
        menus.genericMessagePopup.Get()!.AnimateHide();
        _world.Wait();
        menus.viewCommandExecutor.HandleApplicationFocusChanged(true);
        _world.Wait();
        Assert.True(IsTold());
        _world.Tap("UI/UI_Message_Popup_Button_Okay");
        // Closes the popup about missing gold too, so that nothing lies over the tab that is
        // tapped next.
        menus.BackButtonManager!.TryToCloseAllPopupsByPressingBackButtonForAll();
        _world.Wait();
        _world.Tap(way);
        // The purchase is handed over in messagePopup, on the page that the notice named; the
        // notice itself was shown in genericMessagePopup.
        Assert.False(menus.messagePopup.Get()!.IsHidden());

        // Compares the key of the text and not the translated words, so the result does not depend
        // on the language.
        bool IsTold() => menus.genericMessagePopup.Get()!.GetInChildren<Localize>().Any(it => it.Term == words);
    }

    /// <summary>A tap right after a poster has gone by itself was meant for that one.</summary>
    [Fact]
    public void ATapOpensThePosterThatWasSeen()
    {
        // A tapped poster overwrites this name instead of adding to it, so each check sees the
        // latest tap alone.
        var opened = "";
        var posters = Pieces.At(PointOfInterestCarousel.Create(Pieces.Layer("Posters")), Align.MiddleCenter, 0, 0, 400, 200);
        _world.Step();
        posters.Show(Posters("first", "second"));
        var pages = posters.SceneObject.GetInChildren<InfiniteScrollRect>().Single();
        // Steps until the carousel, turning by itself, is halfway to the second poster. The limit
        // of 600 frames keeps the loop from running on without end.
        for (var i = 0; i < 600 && pages.Position < 0.5f; i++) _world.Step();
        // The posters stand in the middle of the display, so this tap hits whichever is there.
        // Just after the turn it still counts for "first"; after the wait below it counts for
        // "second".
        EventRouter.TapAt(Display.Size / 2);
        Assert.Equal("first", opened);
        _world.Wait();
        EventRouter.TapAt(Display.Size / 2);
        Assert.Equal("second", opened);
        // Others may come while the player looks.
        posters.Update(Posters("new", "first", "second"));
        _world.Step();
        EventRouter.TapAt(Display.Size / 2);
        Assert.Equal("second", opened);
        _world.Wait();
        EventRouter.TapAt(Display.Size / 2);
        Assert.Equal("new", opened);

        List<PointOfInterest> Posters(params string[] names) => [.. names.Select(name => new PointOfInterest(name, "", null, "epic", () => null, () => opened = name))];
    }

    /// <summary>Tab stops there once, the arrows go round where nothing stands beside the posters, and no poster leaves whoever is about to open it.</summary>
    [Theory, InlineData("Tab,Tab,Tab,Tab,Tab", "A1BA1"), InlineData("Tab,Down,Right,Right,Right,Left,Up", "A12313A"), InlineData("Tab,Tab,Wait,Wait,Tab", "A111B")]
    public void KeysTurnThePostersAsWell(string keys, string expected)
    {
        _world.FrameEnded += new GoldButton().Update;
        var (opened, layer) = ("", Pieces.Layer("Page"));
        // A stands above the posters and B below them. Each adds its name when clicked, as the
        // posters do, so the text becomes a record of what Enter opened.
        foreach (var (name, y) in new[] { ("A", 300), ("B", -300) }) Pieces.At(Shape.New<Button>(name, "button", layer), Align.MiddleCenter, 0, y, 400, 80).Clicked.Add(() => opened += name);
        var posters = Pieces.At(PointOfInterestCarousel.Create(layer), Align.MiddleCenter, 0, 0, 400, 200);
        _world.Step();
        posters.Show([.. "123".Select(name => new PointOfInterest($"{name}", "", null, "epic", () => null, () => opened += name))]);
        foreach (var key in keys.Split(','))
        {
            // "Wait" is not the name of a key, so parsing fails and five seconds pass instead.
            // Enter follows each entry, which gives one character per entry: in "A111B" both waits
            // leave the first poster where it is.
            if (Enum.TryParse(key, out Key typed)) Press(typed);
            else _world.Wait(5);
            Press(Key.Enter);
        }
        Assert.Equal(expected, opened);

        void Press(Key key)
        {
            // Down and up get a frame each, so that the press and the release are both seen.
            foreach (var isDown in (bool[])[true, false])
            {
                Devices.Simulate(key, isDown);
                _world.Step();
            }
        }
    }

    /// <summary>The first popups of a session open before the page does.</summary>
    [Fact]
    public void TheBackKeyClosesWhatLiesInFrontAlsoWhenAPageOpensBehindIt()
    {
        var menus = new KalnHomePage().Begin("Rich");
        menus.messagePopup.Get()!.Show("UI/Home_Quit");
        // No time passes since the popup was shown, so the page opens behind a popup that is
        // already there.
        menus.viewCommandExecutor.ToQuests(false);
        // The first press closes the popup and leaves the quests alone; just the second leads from
        // there to the home screen.
        foreach (var page in (ScreenType[])[ScreenType.Quests, ScreenType.Home])
        {
            ((BackButtonManager)menus.BackButtonManager).HandleOnBackButtonDown();
            Assert.Equal((false, page), (menus.IsPopupOpen, menus.navigation.GetCurrentScreen()));
        }
    }

    [Fact]
    public void TheListOfModesStaysWhereItWasUntilItsTabIsTappedAgain()
    {
        GameModesPage page = new();
        var menus = page.Begin("Events");
        foreach (var name in (string[])["season", "machines", "greatHunt"]) MadeUpPlayer.BeginLiveEvent(page.Player, name);
        menus.HideAllMenus();
        menus.viewCommandExecutor.ToBattleTab(true);
        _world.Wait();
        // Looks the list up anew on each call, so no check relies on an object from before the
        // page was left.
        ScrollRect List() => menus.gameModes.Get()!.GetInChildren<ScrollRect>().Single();
        List().NormalizedPosition = new(1, 0.25f);
        menus.viewCommandExecutor.ToHome(true);
        // Coming back through the navigation must keep the 0.25 that was set above. ToBattleTab,
        // which stands for tapping the tab, must set the list to 1 again.
        menus.navigation.ToGameModes();
        _world.Wait();
        Assert.Equal(0.25f, List().NormalizedPosition.Y, 0.01f);
        menus.viewCommandExecutor.ToBattleTab(true);
        _world.Wait();
        Assert.Equal(1, List().NormalizedPosition.Y, 0.01f);
    }

    [Fact]
    public void ReportsOfCrashesSayWhereThePlayerWas()
    {
        var menus = new KalnHomePage().Begin("New");
        // The fake records the calls it gets. The check keeps the second arguments of SetCustomKey
        // that begin with the name of the navigation, one for each of the two screens, in the
        // order they were opened.
        var log = Fake<KalnCore.IKalnLogger>.New();
        KalnViewLogger.SetLogger(log.Object);
        try
        {
            menus.viewCommandExecutor.ToCampaign(true, KalnBattle.CampaignType.Standard);
            menus.viewCommandExecutor.ToHome(false);
        }
        finally
        {
            // The logger is set for the whole class KalnViewLogger, so it is taken out even when a
            // command throws; otherwise later tests would write into this fake.
            KalnViewLogger.SetLogger(null);
        }
        // Popups tell of themselves as well.
        Assert.Equal(
            ["[KalnNavigation (BattleCampaign)]", "[KalnNavigation (Home)]"],
            log.Calls.Where(call => call.Operation == nameof(KalnCore.IKalnLogger.SetCustomKey)).Select(call => $"{call.Arguments[1]}").Where(it => it.StartsWith("[KalnNavigation", StringComparison.Ordinal)));
    }

    [Fact]
    public void TheBattleTabRemembersWhereThePlayerWas()
    {
        var menus = new KalnHomePage().Begin("New");
        string? Remembered() => Preferences.Get(KalnNavigation.KALN_BATTLE_SCREEN_KEY);
        menus.viewCommandExecutor.ToCampaign(true, KalnBattle.CampaignType.EliteMirror);
        Assert.Equal("EliteMirrorCampaign", Remembered());
        // An event campaign is visited but not remembered. The battle tab therefore keeps the
        // mirror campaign, also after it was opened again.
        menus.viewCommandExecutor.ToCampaign(true, KalnBattle.CampaignType.Event);
        menus.viewCommandExecutor.ToHome(true);
        menus.viewCommandExecutor.ToBattleTab(true);
        Assert.Equal("EliteMirrorCampaign", Remembered());
        // The event is not running.
        menus.viewCommandExecutor.ToLegendaryEvent(true);
        // With no event to show, the way ends at the list of modes, and that is what the tab
        // remembers from then on.
        Assert.Equal("gamemodes", Remembered());
    }

    [Fact]
    public void ABattleLeadsBackToThePageOfItsMode()
    {
        var menus = new KalnHomePage().Begin("Rich");
        foreach (var (page, begin) in (ReadOnlySpan<(string, Action<BattleMenus>)>)[
            (KalnNavigation.KALN_BATTLE_SCREEN_WAVES, it => it.StartWavesMatch(0, 0, 0)), (KalnNavigation.KALN_BATTLE_SCREEN_TREASURE_BEACH, it => it.StartTreasureBeachMatch(0, 0, 0)),
            (KalnNavigation.KALN_BATTLE_SCREEN_SEASONAL_EVENT, it => it.StartSurvivalMatch(default!))])
        {
            begin(menus.BattleMenus);
            // Starting a match notes the page of its mode. The query answers with Battle and hands
            // out that page, and each round must replace what the one before had noted.
            Assert.Equal((InitialScreenAfterLoading.Battle, page), (menus.visualQuery.GetInitialScreenAfterLoading(true, out var shown), shown));
        }
        // Whatever the battle tab remembers.
        menus.BattleMenus.StartTreasureBeachMatch(0, 0, 0);
        // Saves another page for the battle tab after the match was started. The way back must
        // follow the match, not this setting.
        menus.navigation.SavePvpAsLastOpenBattleTabScreen();
        menus.viewCommandExecutor.ToInitialScreenAfterLoading(true);
        Assert.Equal(ScreenType.TreasureBeach, menus.navigation.GetCurrentScreen());
    }

    [Fact]
    public void AfterABattleTheGiftOfTheDayComesFirstThenWhereThePlayerWantedToBe()
    {
        var menus = new KalnHomePage().Begin("Rich");
        var (query, commands) = (menus.visualQuery, menus.viewCommandExecutor);
        query.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.Guilds, null, false);
        // The later wish replaces the earlier one: the guilds do not come up again below, the hero
        // does.
        query.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.HeroDetails, "belvoraPellion", true);
        Assert.True(query.HasForcedInitialScreenAfterLoading());

        // The quests come first, and this call leaves the wish for the hero untouched, as the next
        // query shows.
        commands.ToInitialScreenAfterLoading(false);
        Assert.Equal(ScreenType.Quests, menus.navigation.GetCurrentScreen());
        // Asking uses the wish up: this query gets the hero, and the same query right after it
        // gets Battle.
        Assert.Equal((InitialScreenAfterLoading.HeroDetails, "belvoraPellion"), (query.GetInitialScreenAfterLoading(false, out var hero), hero));
        // Until the map has shown what the battles changed.
        Assert.Equal(InitialScreenAfterLoading.Battle, query.GetInitialScreenAfterLoading(false, out _));
        commands.ToInitialScreenAfterLoading(false);
        Assert.Equal(ScreenType.BattleCampaign, menus.navigation.GetCurrentScreen());
    }
}
