/*
 * Plays the summoning portal through its real menus. A summon goes from the button on the page to
 * a popup that asks for confirmation, then to the stage, where taps bring out one thing after the
 * other, then to the summary and back to the page. The tests follow this path with ordinary
 * tokens, with those of events, with gems and with too little of everything, and leave it where an
 * answer comes late or an event ends. Most begin with Open, which waits until the page has
 * settled, and compare amounts and hidden menus afterwards.
 */
using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class PortalTests : IDisposable
{
    private const string One = "UI/Portal_One", Ten = "UI/Portal_Ten", Confirm = ShopConfirmSummoningPortalPopup.ConfirmButton;

    /// <summary>
    /// xUnit makes a new instance of the class for each case, so no case finds menus or tooltips
    /// left over from another one.
    /// </summary>
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>Somebody who cannot wait pays once, gets once, and pays again only when asked again.</summary>
    [Theory]
    [InlineData(One, 1)]
    [InlineData(Ten, 10)]
    public void QuickTapsPayOnlyOnce(string button, int summons)
    {
        var menus = Open(PortalPage.Gate);
        var tokens = Tokens(menus);
        TapTwice(button);
        // The first button only asks. The further taps at its place must not reach through to a
        // payment.
        Assert.Equal(tokens, Tokens(menus));
        _world.Wait();
        TapTwice(Confirm);
        _world.Wait();
        // All the taps on the confirmation together cost one summon, or ten, and the stage is
        // open.
        Assert.Equal((tokens - summons, false), (Tokens(menus), menus.summoningPortal3d.Get()!.IsHidden()));

        var seen = 0;
        // Taps on until the summary comes. The button to continue goes first, because it appears
        // over the stage when a hero is greeted. The limit of 60 keeps a stuck stage from running
        // forever.
        for (; menus.summoningSummary.Get()!.IsHidden() && !menus.summoningPortal3d.Get()!.IsHidden() && seen < 60; seen++)
        {
            if (Taps.Buttons("UI/BattleEndScreen_Continue").Any()) _world.Tap("UI/BattleEndScreen_Continue");
            else _world.Tap("Blocker");
        }
        // Each thing needs at least one tap, so ten summons take ten or more. A count of 60 would
        // mean that the loop gave up, which is why 59 is the end of the range.
        Assert.InRange(seen, summons, 59);
        _world.Wait(4);
        // What came several times is one. There is more to summon with, so that the way on is there even after a hero was greeted.
        Assert.InRange(SceneObject.FindAll<SummoningPortalSummaryRewardWidget>().Count(it => it.ActiveAndEnabled), 1, summons);
        _world.Tap("UI/RewardPopup_Continue");
        // Leaving the summary also closes the stage and shows the page again, and the line below
        // makes sure that this costs nothing.
        Assert.Equal((true, true, false), (menus.summoningSummary.Get()!.IsHidden(), menus.summoningPortal3d.Get()!.IsHidden(), menus.summoningPortal.Get()!.IsHidden()));
        Assert.Equal(tokens - summons, Tokens(menus));
    }

    /// <summary>The first one brings a hero, whatever the chances say.</summary>
    [Fact]
    public void ThePortalSaysWhatTheFirstSummonBrings()
    {
        var menus = Open(PortalPage.Gate);
        // The promise holds for the first place in the row of fixed drops, so the test is only
        // worth something if the player starts at 0.
        Assert.Equal(0, menus.Player.LootProgression.GetCurrentIndexOfHardcodedDrop("portal"));
        Assert.True(IsSaid());
        // Moves the row on as a summon would, without playing one. The page reads the index when
        // it is refreshed, not by itself.
        menus.Player.LootProgression.IncrementIndexOfHardcodedDrop("portal");
        menus.Refresh();
        Assert.False(IsSaid());

        // The label may exist while it is switched off, so its being active in the hierarchy is
        // what counts.
        static bool IsSaid() => SceneObject.FindAll<Localize>().Any(it => it.Term == "UI/Portal_MercyNow" && it.SceneObject.ActiveInHierarchy);
    }

    /// <summary>The chance of all others would contradict the page.</summary>
    [Theory, InlineData(0, "UI/Portal_HeroNow"), InlineData(1, "UI/SpecialSummoningPortal_Tooltip_Description")]
    public void WhatIsCertainHasNoChance(int summons, string explanation)
    {
        var menus = Open(PortalPage.Event);
        // With 0 the fixed hero is still to come and the explanation says so. With 1 it has been
        // given, and the ordinary explanation of the chances is back.
        for (var i = 0; i < summons; i++) menus.Player.LootProgression.IncrementIndexOfHardcodedDrop("portalLongNight");
        TapMercy();
        Assert.Contains(SceneObject.FindAll<Localize>(), it => it.ActiveAndEnabled && it.Term == explanation);
    }

    /// <summary>Whoever hurries one thing on has not seen yet what the next block promises.</summary>
    [Theory]
    [InlineData(PortalPage.Block, false)]
    [InlineData(PortalPage.Precious, true)]
    public void OnlyABlockThatComesAloneOpensOnItsWay(string state, bool isOpen)
    {
        // Begins without Open, which would wait until the block has arrived. The tap has to fall a
        // tenth of a second after the start, while it is still on its way.
        new PortalPage().Begin(state);
        _world.Wait(0.1f);
        EventRouter.TapAt(Taps.Buttons("Blocker").First().RectTransform.OnScreen().Center);
        // The words asking for a tap are there as long as the block is closed, so they are
        // expected exactly where it must not have opened.
        Assert.Equal(!isOpen, SceneObject.FindAll<Localize>().Any(it => it.Term == "UI/ChestScreen_TapToOpen"));
    }

    [Fact]
    public void PortalsOfEventsTakeTheirOwnTokens()
    {
        var menus = Open(PortalPage.Event);
        var (tokens, special) = (Tokens(menus), menus.Player.resourceProgression.GetResourceAmount(ResourceType.specialSummoningToken));
        _world.Tap("UI/Portal_Ten");
        _world.Tap(Confirm);
        // Ten summons take ten of the special tokens, and the ordinary ones stay untouched.
        Assert.Equal((tokens, special - 10), (Tokens(menus), menus.Player.resourceProgression.GetResourceAmount(ResourceType.specialSummoningToken)));
    }

    /// <summary>The list of what came covers the page, and counts tokens alone.</summary>
    [Theory, InlineData(0, true), InlineData(5, false)]
    public void WhoeverPaysWithGemsSeesWhatIsLeft(int tokens, bool isSeen)
    {
        var menus = Open(PortalPage.Event);
        var (resources, bar) = (menus.Player.resourceProgression, menus.resourcesBar.Get()!);
        // Takes away all but the wanted number. With 30 in hand and 5 wanted, 25 go.
        resources.ReduceResourceLocally(ResourceType.specialSummoningToken, resources.GetResourceAmount(ResourceType.specialSummoningToken) - tokens);
        // Without tokens the summon is paid with these. The cap is ignored so that all 900 arrive.
        resources.AddResourceLocally(ResourceType.gems, 900, ignoreResourceCap: true);
        menus.Refresh();
        _world.Tap(One);
        _world.Tap(Confirm);
        for (var taps = 0; menus.summoningSummary.Get()!.IsHidden() && taps < 60; taps++) _world.Tap(Taps.Buttons("UI/BattleEndScreen_Continue").Any() ? "UI/BattleEndScreen_Continue" : "Blocker");
        _world.Wait(4);
        // Without tokens the bar is seen above the summary but has no plus, so nobody leaves from
        // there. With tokens left the bar is hidden, and its plus is untouched.
        Assert.Equal((isSeen, !isSeen), (bar.IsVisible(), HasPlus()));
        _world.Tap("UI/RewardPopup_Continue");
        _world.Wait();
        // Back on the page both have to be there again, whichever way the summary had changed the
        // bar.
        Assert.Equal((true, true), (bar.IsVisible(), HasPlus()));

        bool HasPlus() => bar.GetInChildren<Button>().Any(it => it.SceneObject.Name == "More");
    }

    /// <summary>It is seen for another day, but its heroes come no more often.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void APortalClosesWithItsEvent(bool hasAsked)
    {
        var menus = Open(PortalPage.Event);
        var portal = menus.Player.LiveEventsProgression.GetAllCurrentlyActiveLiveEvents().Find(it => it.HasComponent<SummoningPortalEventModuleDataDto>())!;
        // In one case the confirmation is already open when the event ends, in the other the
        // portal is opened only afterwards. Both have to be refused.
        if (hasAsked) _world.Tap("UI/Portal_Ten");
        // Only the time slot ends, a second ago. The event itself stays visible, which makes it
        // Grace, and the next line makes sure of that.
        portal.activeTimeSlot.end = menus.Player.TimeSource.GetServerTimeUtcAsDateTime().AddSeconds(-1);
        Assert.Equal(LiveEventState.Grace, portal.GetState(menus.Player.TimeSource));
        var tokens = menus.Player.resourceProgression.GetResourceAmount(ResourceType.specialSummoningToken);
        if (hasAsked) _world.Tap(Confirm);
        else menus.viewCommandExecutor.OpenSummoningPortalEvent("eventPortal1", portal.liveEventId);
        _world.Wait();
        // Nothing was paid, the confirmation is gone and a message tells why.
        Assert.Equal((tokens, true, true), (menus.Player.resourceProgression.GetResourceAmount(ResourceType.specialSummoningToken), menus.confirmSummoningPortal.Get()!.IsHidden(), IsOpen(menus.genericMessagePopup.Get()!)));
        // The page has also left the event: neither its title nor the counter of its tokens is
        // there any more.
        Assert.DoesNotContain(SceneObject.FindAll<Localize>(), it => it.ActiveAndEnabled && it.Term == "LiveEvents/specialPortal_title");
        Assert.False(CountsTokensOfEvents());
    }

    /// <summary>What was paid for comes, however late.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void WhoeverGetsALateSummonIsOfferedAnotherOneWhileTheEventRuns(bool isOver)
    {
        var menus = Open(PortalPage.Event);
        var portal = menus.Player.LiveEventsProgression.GetAllCurrentlyActiveLiveEvents().Find(it => it.HasComponent<SummoningPortalEventModuleDataDto>())!;
        // The slot ends before the late summon is opened, so the summary already finds the event
        // over.
        if (isOver) portal.activeTimeSlot.end = menus.Player.TimeSource.GetServerTimeUtcAsDateTime().AddSeconds(-1);
        DelayedRewardsInboxItem late = new()
        {
            id = new("late"), source = DelayedRewardsSource.SummoningPortal, rewards = [new() { type = RewardType.XpBook, id = "xpBookRare", amount = 1 }],
            context = new DelayedRewardsInboxItemSummoningPortalContext { portalId = "eventPortal1", isLiveEvent = true },
        };
        // The summon lies in the inbox before it is opened, as it would after an answer that came
        // too late.
        menus.Player.InboxProgression.AddInboxItemLocallyIfNotExistent(late);
        menus.viewCommandExecutor.OpenDelayedSummoningPortal(new(late), static () => { });
        for (var taps = 0; menus.summoningSummary.Get()!.IsHidden() && taps < 60; taps++) _world.Tap(Taps.Buttons("UI/BattleEndScreen_Continue").Any() ? "UI/BattleEndScreen_Continue" : "Blocker");
        // The summary comes in both cases, since the rewards are paid for. The button with a
        // price, which offers another summon, is there only while the event runs.
        Assert.Equal((false, !isOver), (menus.summoningSummary.Get()!.IsHidden(), menus.summoningSummary.Get()!.GetInChildren<CostButton>().Any(it => it.ActiveAndEnabled)));
    }

    /// <summary>There is time to get there until it opens.</summary>
    [Fact]
    public void APortalThatIsOnlyAnnouncedTellsWhatItAsksFor()
    {
        var menus = Open("Event, locked");
        var portal = menus.Player.LiveEventsProgression.GetAllCurrentlyActiveLiveEvents().Find(it => it.HasComponent<SummoningPortalEventModuleDataDto>())!;
        // Moves the start two hours ahead, so that the event is listed but cannot be entered yet.
        portal.activeTimeSlot.start = menus.Player.TimeSource.GetServerTimeUtcAsDateTime().AddHours(2);
        menus.Refresh();
        _world.Wait();
        // Both have to be readable at once, the time that is left and the condition that has to be
        // met until then.
        Assert.All(
            (string[])["UI/SpecialSummoningPortal_Unlocks_In", Pieces.TermOf(KalnLocalization.Flyouts.UnlockCampaignAfterLevel15)],
            term => Assert.Contains(SceneObject.FindAll<Localize>(), it => it.ActiveAndEnabled && it.Term == term));
    }

    [Fact]
    public void NoLightTellsWhoComesBeforeHeIsSeen()
    {
        // Open would let time pass, and the first look has to come before that.
        new PortalPage().Begin(PortalPage.One);
        var widget = SceneObject.FindAll<SummoningPortalSummaryRewardWidget>().Single(it => it.ActiveAndEnabled);
        // The widget is already active here, but its pictures have no width on the screen yet.
        // After the wait they have one, so the first check does not pass merely because there are
        // no pictures.
        Assert.False(IsSeen());
        _world.Wait();
        Assert.True(IsSeen());

        bool IsSeen() => widget.GetInChildren<Image>().Any(it => it.RectTransform.OnScreen().Width > 0);
    }

    [Fact]
    public void WhoeverLooksAtAnEventStaysThereWhenAnotherOneBegins()
    {
        var menus = Open(PortalPage.Event);
        var events = menus.Campaign.Player.Data.liveEvents.liveEvents;
        var portal = events.Find(it => it.HasComponent<SummoningPortalEventModuleDataDto>())!;
        // The new event goes to the front of the list and shares everything but its id with the
        // one on the page. A page that kept a position instead of the id would now show the other
        // one.
        events.Insert(0, new() { liveEventId = new("another"), liveEventConfigId = portal.liveEventConfigId, visibleUntil = portal.visibleUntil, activeTimeSlot = portal.activeTimeSlot, components = portal.components });
        menus.Player.LiveEventsProgression.RemoveLiveEvent(events.Find(it => !it.HasComponent<SummoningPortalEventModuleDataDto>())!);
        menus.Refresh();
        _world.Wait();
        // Makes sure that both portals are really offered before the page is looked at.
        Assert.Equal(2, menus.Player.SummoningPortalEventProgression.GetVisibleSummoningPortalEvents().Count);
        Assert.True(CountsTokensOfEvents());
        _world.Tap(Ten);
        // The confirmation names the portal of the event, so the page has not gone back to the
        // ordinary one.
        Assert.Contains(SceneObject.FindAll<Localize>(), it => it.ActiveAndEnabled && it.Term == "LiveEvents/specialPortal_title");
    }

    /// <summary>While an event runs the page looks at the clock each minute.</summary>
    [Fact]
    public void WhoeverReadsAnExplanationIsNotDisturbed()
    {
        var menus = Open(PortalPage.Event);
        TapMercy();
        for (var minute = 0; minute < 2; minute++)
        {
            // A step of 61 seconds passes the full minute in each round, so the page looks at the
            // clock twice while the tooltip is open.
            _world.Step(61);
            _world.Wait(0.2f);
        }
        Assert.True(menus.TooltipManager.IsAnyTooltipOpen());
    }

    /// <summary>
    /// Opens the explanation of what is certain by a tap on its label, and gives the tooltip a
    /// moment to appear.
    /// </summary>
    private void TapMercy()
    {
        // The beginning of the term is enough, since its end changes with what the portal
        // promises, as in UI/Portal_MercyNow.
        EventRouter.TapAt(SceneObject.FindAll<Localize>().First(it => it.ActiveAndEnabled && it.Term.StartsWith("UI/Portal_Mercy", StringComparison.Ordinal)).RectTransform.OnScreen().Center);
        _world.Wait(0.2f);
    }

    /// <summary>
    /// Tells a page of an event from the ordinary one by the active counter of special tokens.
    /// </summary>
    private static bool CountsTokensOfEvents() => SceneObject.FindAll<ResourceBarWidget>().Any(it => it.ActiveAndEnabled && it.ResourceType == ResourceBarContentType.SpecialSummoningToken);

    /// <summary>Signs have no words, and grey buttons none about why.</summary>
    [Fact]
    public void ARestingPointerReadsWhatASignIsAndWhyAButtonIsGrey()
    {
        var menus = Open(PortalPage.Event);
        _world.Tap("UI/Portal_One");
        // Signs are the buttons without a label. The scrim behind the popup is a button without
        // words too, but nothing to explain.
        var signs = menus.confirmSummoningPortal.Get()!.GetInChildren<Button>().Where(it => !it.GetInChildren<TextLabel>().Any() && it.SceneObject.Name != "Scrim").ToList();
        // Without a sign in the list the check of all of them would pass for nothing.
        Assert.NotEmpty(signs);
        Assert.All(signs, sign => Assert.True(Tells(sign)));

        var sale = menus.elderShopSellShardsPopup.Get()!;
        // With one shard the sale is possible and its button has nothing to explain. With none it
        // is grey and has to say why.
        foreach (var shards in (int[])[1, 0])
        {
            sale.Show("hero_mirelVindrel", shards, static _ => new(ResourceType.elderShopCurrency, 1));
            Assert.Equal(shards == 0, Tells(sale.GetInChildren<CostButton>().Single()));
        }

        bool Tells(Component button)
        {
            // Closes what the previous button opened, or its tooltip would count for this one.
            menus.TooltipManager.HideCurrentTooltips(false);
            // A button without an explanation gives null here. Then no tooltip opens and the
            // answer is false.
            Explanation.Of(button)?.ShowAtRest();
            return menus.TooltipManager.IsAnyTooltipOpen();
        }
    }

    [Fact]
    public void WhoeverWantsMoreTokensOfAnEventIsToldWhereTheyAre()
    {
        var menus = Open(PortalPage.Event);
        // Calls what the plus would call. Single also makes sure that the page shows one counter
        // of these tokens and not two.
        SceneObject.FindAll<ResourceBarWidget>().Single(it => it.ActiveAndEnabled && it.ResourceType == ResourceBarContentType.SpecialSummoningToken).OnPlusTapped!();
        _world.Wait();
        // It is enough that the popup names at least one place. An empty list would leave the
        // player without an answer.
        Assert.NotEmpty(menus.whereToFindResource.Get()!.GetInChildren<WhereToFindLocationWidget>());
    }

    /// <summary>Those of the event stand among all others, and once more for themselves.</summary>
    [Fact]
    public void AHeroHasOneLineWithTheSumOfAllChances()
    {
        var menus = Open(PortalPage.Event);
        menus.viewCommandExecutor.ShowDropChancesPopupOfSummoningPortal("eventPortal1", null, null);
        _world.Wait();
        // The first entry is the summon, and the entries inside it are what it can bring. An id
        // can occur there several times.
        var chances = new ShowDropChancesPopupCommand(menus).GetPortalChances("eventPortal1").Entries[0].Entries!;
        // Adds up the chances of all entries of this hero, so two entries with 0.01 each would
        // count as 0.02, and formats the sum as the popup does.
        var featured = DropChanceTexts.Percent(chances.Where(it => it.Id == "hero_mirelVindrel").Sum(it => it.Probability));
        var lines = SceneObject.FindAll<DropTableEntryWidget>().Where(it => it.ActiveAndEnabled).ToList();
        // The summon stands above them.
        Assert.Equal((1 + chances.DistinctBy(it => it.Id).Count(), 3), (lines.Count, lines.Count(line => line.GetInChildren<TextLabel>().Any(text => text.Text == featured))));
    }

    /// <summary>Where nothing gives it yet, a tap only says so.</summary>
    [Theory]
    [InlineData(ResourceType.seasonalEventCurrencyHalloween2024, "seasonalEventCurrency", true)]
    [InlineData(ResourceType.loyaltyCurrency, "loyaltyCurrency", false)]
    public void WhoeverLacksSomethingReadsWhat(ResourceType type, string name, bool leadsOn)
    {
        var menus = Open(PortalPage.Gate);
        menus.viewCommandExecutor.ShowNotEnoughResourcesPopup(type);
        _world.Wait();
        var popup = menus.notEnoughResourcesPopup.Get()!;
        // The name in the term need not be that of the resource: the currency of one season shares
        // its text with the seasonal currency in general.
        Assert.Contains(popup.GetInChildren<Localize>(), it => it.Term == $"UI/NotEnoughResources_{name}_Description");
        popup.HandleOnOkTapped();
        _world.Wait();
        // Where a way leads on, the tap closes the popup. Otherwise it stays open behind the
        // answer that there is nothing yet.
        Assert.Equal(leadsOn, popup.IsHidden());
    }

    [Fact]
    public void TheWayFromHomeLeadsThroughTheShop()
    {
        var menus = Open(PortalPage.Gate);
        menus.viewCommandExecutor.ToHome(false);
        _world.Wait();
        // The order matters, because the button of the portal is reached from the shop, which the
        // first tap opens.
        foreach (var button in (string[])["UI/Tabs_Shop", "UI/Portal_Title"])
        {
            EventRouter.TapAt(Taps.Buttons(button).First().RectTransform.OnScreen().Center);
            _world.Wait(0.5f);
            // Nobody who has come somewhere reads that there is nothing yet.
            Assert.DoesNotContain(SceneObject.FindAll<MessageFlyout>(), it => it.ActiveAndEnabled);
        }
        Assert.False(menus.summoningPortal.Get()!.IsHidden());
    }

    [Fact]
    public void ASingleTokenIsSpentFromTheShop()
    {
        var menus = Open(PortalPage.Gate);
        // Leaves exactly one token by taking away all but one.
        menus.Player.resourceProgression.ReduceResourceLocally(ResourceType.summoningToken, Tokens(menus) - 1);
        // Without gems the summon can be paid with the last token alone.
        menus.Player.resourceProgression.ReduceResourceLocally(ResourceType.gems, menus.Player.resourceProgression.GetResourceAmount(ResourceType.gems));
        menus.viewCommandExecutor.ToStoreTab(true);
        _world.Wait();
        _world.Tap("UI/Portal_Title");
        _world.Tap(Confirm);
        Assert.Equal((0, false), (Tokens(menus), menus.summoningPortal3d.Get()!.IsHidden()));
    }

    [Fact]
    public void WhoeverHasTooLittleIsLedToMore()
    {
        var menus = Open(PortalPage.Poor);
        // Takes away all tokens and then all gems, so that neither can pay.
        menus.Player.resourceProgression.ReduceResourceLocally(ResourceType.summoningToken, Tokens(menus));
        menus.Player.resourceProgression.ReduceResourceLocally(ResourceType.gems, menus.Player.resourceProgression.GetResourceAmount(ResourceType.gems));
        _world.Tap(One);
        _world.Tap(Confirm);
        // As long as gems cannot pay, players read how they come to that.
        Assert.True(GoldButton.IsGold(menus.genericMessagePopup.Get()!.GetInChildren<Button>().Single(it => it.GetInChildren<TextLabel>().Any())));
        _world.Tap("UI/UI_Message_Popup_Button_Okay");
        // After the message is closed the page offers the way to more tokens, which opens the list
        // of places.
        _world.Tap("UI/Portal_GetTokens");
        Assert.True(IsOpen(menus.whereToFindResource.Get()!));
        // Looks for the row of the campaign by its title, since the list holds several places and
        // their order is not what is tested.
        var chests = SceneObject.FindAll<WhereToFindLocationWidget>().First(it => Array.Exists(it.GetInChildren<Localize>(), text => text.Term == "UI/LootLocation_Campaign_Crate_Title"));
        chests.OnGoButtonPressed(chests.SceneObject);
        _world.Wait();
        // GetIfVisible may find nothing, and the result is then null, which is not false. So the
        // campaign has to be there and open, while the portal is hidden.
        Assert.Equal((true, false), (menus.summoningPortal.Get()!.IsHidden(), menus.navigation.GetIfVisible(ScreenType.BattleCampaign)?.IsHidden()));
    }

    /// <summary>An answer that comes when nobody waits any more gives what was paid for, once.</summary>
    [Fact]
    public void LateAnswersWaitAtThePortal()
    {
        var menus = Open(PortalPage.Gate);
        // From here on a summon needs a server, and none answers. The purchase therefore hangs in
        // the loading menu instead of being played on the device.
        LeaveToServer(menus);
        _world.Tap(One);
        _world.Tap(Confirm);
        // While the answer is awaited the bar is hidden, so that nobody wanders off to buy
        // something.
        Assert.Equal((true, true), (IsOpen(menus.summoningLoading.Get()!), menus.viewCommandExecutor.IsResourceBarHidden()));
        // Six seconds are longer than the loading menu waits. It gives way to a message, and the
        // bar is back.
        _world.Wait(6);
        Assert.Equal((false, true), (IsOpen(menus.summoningLoading.Get()!), IsOpen(menus.genericMessagePopup.Get()!)));
        Assert.False(menus.viewCommandExecutor.IsResourceBarHidden());
        _world.Tap("UI/UI_Message_Popup_Button_Okay");

        // Counted before the reward reaches the inbox, so the sum below shows what opening it
        // brings.
        var books = Books();
        menus.Player.InboxProgression.AddInboxItemLocallyIfNotExistent(new DelayedRewardsInboxItem
        {
            id = new("late"), source = DelayedRewardsSource.SummoningPortal, rewards = [new() { type = RewardType.XpBook, id = "xpBookRare", amount = 1 }],
            context = new DelayedRewardsInboxItemSummoningPortalContext { portalId = "summoningPortal1" },
        });
        menus.Refresh();
        _world.Wait();
        // Several quick taps must open the waiting summon once.
        TapTwice("UI/Portal_Waiting");
        _world.Wait();
        // One book more and not two or three, and the stage is open to show it.
        Assert.Equal((books + 1, false), (Books(), menus.summoningPortal3d.Get()!.IsHidden()));
        // The summon has left the inbox, so after a refresh the button that offered it is gone.
        menus.Refresh();
        Assert.Empty(Taps.Buttons("UI/Portal_Waiting"));

        int Books() => menus.Player.consumablesProgression.GetAmountOfBook("xpBookRare");
    }

    /// <summary>As when the server closes the game meanwhile.</summary>
    [Fact]
    public void WhereAllMenusCloseWhileThePortalOpensNoBarIsLeft()
    {
        var menus = Open(PortalPage.Gate);
        LeaveToServer(menus);
        _world.Tap(One);
        _world.Tap(Confirm);
        // No time has passed since the confirmation, so the loading menu is still open and closes
        // with all others. Its closing must not bring the bar back, as it does when the wait ends
        // at the portal.
        menus.HideAllMenus();
        Assert.Equal((true, true), (menus.viewCommandExecutor.IsResourceBarHidden(), menus.tabs.Get()!.IsHidden()));
    }

    /// <summary>What came before stands on the stage until then. What else waits in the inbox comes after a summon from there.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void WhoeverSummonsAgainInVainIsBackAtThePortal(bool isFromInbox)
    {
        var (menus, goesOn) = (Open(PortalPage.Gate), false);
        // Enough for a second round of ten, so that the new summon fails for want of an answer and
        // not for want of tokens.
        menus.Player.resourceProgression.AddResourceLocally(ResourceType.summoningToken, 20, ignoreResourceCap: true);
        if (isFromInbox)
        {
            DelayedRewardsInboxItem late = new()
            {
                id = new("late"), source = DelayedRewardsSource.SummoningPortal, rewards = [new() { type = RewardType.XpBook, id = "xpBookRare", amount = 1 }],
                context = new DelayedRewardsInboxItemSummoningPortalContext { portalId = "summoningPortal1" },
            };
            menus.Player.InboxProgression.AddInboxItemLocallyIfNotExistent(late);
            // The callback stands for whatever waits next in the inbox. The flag tells whether it
            // has had its turn.
            menus.viewCommandExecutor.OpenDelayedSummoningPortal(new(late), () => goesOn = true);
        }
        else
        {
            _world.Tap(Ten);
            _world.Tap(Confirm);
        }
        var summary = menus.summoningSummary.Get()!;
        for (var taps = 0; summary.IsHidden() && taps < 60; taps++) _world.Tap(Taps.Buttons("UI/BattleEndScreen_Continue").Any() ? "UI/BattleEndScreen_Continue" : "Blocker");
        _world.Wait(4);
        // The server is needed only from here on. Any earlier, the first summon would not have
        // reached its summary.
        LeaveToServer(menus);
        summary.HandleOnSummonAgain();
        _world.Wait();
        // While the answer is awaited the stage stays open behind the loading menu.
        Assert.Equal((true, false), (IsOpen(menus.summoningLoading.Get()!), menus.summoningPortal3d.Get()!.IsHidden()));
        _world.Wait(6);
        // When the wait is over the stage closes and the message stands over the page of the
        // portal.
        Assert.Equal((true, true), (IsOpen(menus.genericMessagePopup.Get()!), menus.summoningPortal3d.Get()!.IsHidden()));
        _world.Tap("UI/UI_Message_Popup_Button_Okay");
        // The inbox goes on only after the message is closed, and only if the summon before came
        // from there. After a bought one the flag stays false.
        Assert.Equal(isFromInbox, goesOn);
    }

    /// <summary>There is none that would answer.</summary>
    private static void LeaveToServer(MenuSystems menus) => ((OnlineFeatureDecider)menus.Player.OnlineFeatureDecider).UpdateConfig(
        new() { features = new() { [OnlineFeature.SummoningPortal] = new() { onlineOnlyConditions = new() { [OnlineOnlyCondition.Always] = null! } } } }, new());

    /// <summary>
    /// Waits until the page has settled. Tests that need the very first moments call Begin
    /// themselves.
    /// </summary>
    private MenuSystems Open(string state)
    {
        var menus = new PortalPage().Begin(state);
        _world.Wait();
        return menus;
    }

    private static bool IsOpen(Screen popup) => !popup.IsHidden();
    private static int Tokens(MenuSystems menus) => menus.Player.resourceProgression.GetResourceAmount(ResourceType.summoningToken);

    /// <summary>Within a few frames, at the same place.</summary>
    private void TapTwice(string button)
    {
        // The place is taken once, before the first tap, so the later taps hit the same point even
        // if the button has moved, gone or been covered by a popup.
        var place = Taps.Buttons(button).First().RectTransform.OnScreen().Center;
        // Three taps, a tenth of a second apart, so that some of them fall while the next menu is
        // still opening.
        for (var i = 0; i < 3; i++)
        {
            EventRouter.TapAt(place);
            _world.Wait(0.1f);
        }
    }
}
