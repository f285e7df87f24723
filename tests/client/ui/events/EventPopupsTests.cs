/*
 * Checks how live events reach the player on the home screen and in popups: announcements, rewards
 * to claim, milestones, a season's ranking and a timed reminder. Each test makes its own World of
 * 540 by 960 and then lets a page fixture begin in a named state, which hands back the menus. Wait
 * lets the simulated time pass and Tap presses a button by name, and the outcome is read from the
 * player's progressions or from the labels and popups in the scene. The World is disposed when the
 * test ends, so the tests share no state of their own.
 */
using Engine;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class EventPopupsTests
{
    /// <summary>
    /// Two rewards wait behind one button. The first tap pays 400 gold and leaves the tickets as
    /// they were, the second pays 5 tickets and leaves the gold, and after that there is no button
    /// any more.
    /// </summary>
    [Fact]
    public void WhatAnEventAtHomeBringsIsClaimedOneAfterAnother()
    {
        using World world = new(new(540, 960));
        var menus = new EventPopupsPage().Begin(EventPopupsPage.Earned);
        // The claims are to be made on the widget of the home screen, so the popup with the same
        // rewards is put away first.
        menus.homeScreenEventRewards.Get()!.Hide();
        world.Wait(5);
        var resources = menus.Player.resourceProgression;
        var (gold, tickets) = (resources.GetResourceAmount(ResourceType.gold), resources.GetResourceAmount(ResourceType.raidTicket));
        world.Tap(HomeScreenEventWidget.ClaimButton);
        Assert.Equal((gold + 400, tickets), (resources.GetResourceAmount(ResourceType.gold), resources.GetResourceAmount(ResourceType.raidTicket)));
        // The button for the next reward needs some time to come back after a claim.
        world.Wait(3);
        world.Tap(HomeScreenEventWidget.ClaimButton);
        Assert.Equal((gold + 400, tickets + 5), (resources.GetResourceAmount(ResourceType.gold), resources.GetResourceAmount(ResourceType.raidTicket)));
        world.Wait(3);
        Assert.Empty(Taps.Buttons(HomeScreenEventWidget.ClaimButton));
    }

    /// <summary>An event is announced once, and its button leads there, also when battles bring more meanwhile.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ANewEventAnnouncesItselfOnce(bool givesMore)
    {
        using World world = new(new(540, 960));
        var menus = new EventPopupsPage().Begin(EventPopupsPage.News);
        // The component joins the event that is already running, so there is more to tell but no
        // new event. Single throws unless exactly one active event is a hero release.
        if (givesMore) menus.Player.LiveEventsProgression.GetAllCurrentlyActiveLiveEvents().Single(LiveEventFace.HeroRelease.IsIn).components!.Add(TestLiveEventsProgression.CreateMoreGold(100));
        world.Wait();
        world.Tap("UI/LiveEvent_Look");
        world.Wait();
        Assert.Equal((ScreenType.HeroReleaseEvent, true), (menus.navigation.GetCurrentScreen(), menus.liveEventInterstitialPopup.Get()!.IsHidden()));
        // The popup is asked for once more directly: false means that nothing is left to announce,
        // even with the component added above.
        Assert.False(menus.viewCommandExecutor.ShowLiveEventInterstitialPopupIfNecessary());
    }

    [Fact]
    public void TheClubsEventIsNotAnnounced()
    {
        using World world = new(new(540, 960));
        var menus = new EventPopupsPage().Begin(EventPopupsPage.News);
        LiveEventProgressionData liveEvent = new() { components = [TestLiveEventsProgression.CreateMoreGold(100)] };
        // The event can be shown before the loyalty component is added, so the refusal below can
        // only come from that component.
        Assert.True(LiveEventInterstitialPopup.CanShow(liveEvent, menus));
        liveEvent.AddComponent(new LoyaltyProgramEventModuleData());
        Assert.False(LiveEventInterstitialPopup.CanShow(liveEvent, menus));
    }

    /// <summary>The title of a hero's road has only the short one.</summary>
    [Fact]
    public void AHeroWhoIsAnnouncedHasAFullName()
    {
        using World world = new(new(540, 960));
        EventPopupsPage page = new();
        var menus = page.Begin(EventPopupsPage.News);
        var popup = menus.liveEventInterstitialPopup.Get()!;
        popup.Show(MadeUpPlayer.BeginLiveEvent(page.Player, "linearHero"));
        var name = KalnLocalization.Units.UnitNameTerm(menus.Player.LinearHeroEventProgression.GetHeroId()!);
        // Terms are compared rather than texts, and labels that are switched off do not count.
        Assert.Contains(name, popup.GetInChildren<Localize>().Where(it => it.ActiveAndEnabled).Select(it => it.Term));
    }

    /// <summary>What kind of event it is stands on the battle tab.</summary>
    [Fact]
    public void AnEventWithMachinesIsAnnouncedByItsName()
    {
        using World world = new(new(540, 960));
        EventPopupsPage page = new();
        var popup = page.Begin(EventPopupsPage.News).liveEventInterstitialPopup.Get()!;
        popup.Show(MadeUpPlayer.BeginLiveEvent(page.Player, "machines"));
        Assert.Contains(HudTexts.Get("LiveEvents/machines_title"), popup.GetInChildren<TextLabel>().Select(it => it.Text));
    }

    /// <summary>
    /// The two states lead to different popups, so the test takes the first one that is open,
    /// whichever it is, and looks for "x2" on it. First throws if none is open.
    /// </summary>
    [Theory, InlineData(EventPopupsPage.Gold), InlineData(EventPopupsPage.GoldNews)]
    public void HowManyTimesAsMuchThereIsCanBeSeen(string state)
    {
        using World world = new(new(540, 960));
        new EventPopupsPage().Begin(state);
        world.Wait();
        Assert.Contains(SceneObject.FindAll<PanelPopup>().First(it => !it.IsHidden()).GetInChildren<TextLabel>(), it => it.Text == "x2");
    }

    /// <summary>It has no page of its own.</summary>
    [Fact]
    public void AnEventAtHomeShowsWhatItBrings()
    {
        using World world = new(new(540, 960));
        var menus = new EventPopupsPage().Begin(EventPopupsPage.AtHome);
        world.Wait();
        world.Tap("UI/LiveEvent_Look");
        world.Wait();
        // Looking at the event leaves the player at home: the announcement closes and the popup
        // with the rewards opens in its place.
        Assert.Equal((ScreenType.Home, true, false), (menus.navigation.GetCurrentScreen(), menus.liveEventInterstitialPopup.Get()!.IsHidden(), menus.homeScreenEventRewards.Get()!.IsHidden()));
    }

    /// <summary>Its page may have been found on the battle tab.</summary>
    [Fact]
    public void WhoeverHasBeenToAnEventIsToldOnlyOfLegendsAndSeasons()
    {
        using World world = new(new(540, 960));
        Assert.False(IsTold(new MilestoneEventsPage().Begin(MilestoneEventsPage.Release)));
        // The tuple is evaluated from left to right, so the first call announces the event and the
        // second finds it already told.
        foreach (var menus in (MenuSystems[])[new HeroEventsPage().Begin(HeroEventsPage.Legend), new MilestoneEventsPage().Begin(MilestoneEventsPage.Season)])
            Assert.Equal((true, false), (IsTold(menus), IsTold(menus)));

        // Goes home before it asks, because the fixtures begin on an event's page. The result
        // tells whether a popup was necessary.
        static bool IsTold(MenuSystems menus)
        {
            menus.viewCommandExecutor.ToHome(false);
            return menus.viewCommandExecutor.ShowLiveEventInterstitialPopupIfNecessary();
        }
    }

    /// <summary>
    /// With 10 points the milestone that costs 10 is ticked, as the limit is included. The one for
    /// 11 is not, and neither is one without a cost.
    /// </summary>
    [Fact]
    public void OnlyWhatPointsHavePaidForIsTicked()
    {
        using World world = new(new(540, 960));
        var menus = new EventPopupsPage().Begin(EventPopupsPage.News);
        PossibleReward Milestone(int? points) => new() { Reward = Reward.ForResource(ResourceType.gold, 5), Cost = points is { } cost ? Reward.ForResource(ResourceType.scorePoints, cost) : null };
        menus.viewCommandExecutor.ShowMilestoneRewardsPopup([Milestone(10), Milestone(11), Milestone(null)], 10, null, null);
        Assert.Equal([true, false, false], menus.milestoneRewardsPopup.Get()!.GetInChildren<SummoningPortalRewardInspectionWidget>().Select(it => it.GetInChildren<Image>().Any(part => part.Sprite == Engine.Views.Theme.Icon("check"))));
    }

    [Fact]
    public void TheRankingOfASeasonNamesThePeopleOfItsLeader()
    {
        using World world = new(new(540, 960));
        var menus = new MilestoneEventsPage().Begin(MilestoneEventsPage.Season);
        var page = menus.seasonalEventScreen.Get()!;
        var people = HudTexts.Get(KalnLocalization.Units.FactionNameTerm(menus.Player.SeasonalEventProgression.GetFactionId()!));
        // The ranking is tab 2. It comes between the others, so the test also sees that the name
        // is gone again after leaving it.
        foreach (var (tab, isNamed) in (ReadOnlySpan<(int, bool)>)[(0, false), (2, true), (1, false)])
        {
            page.GetInChildren<UI_Tabs>()[0].SetActiveTab(tab);
            world.Wait();
            Assert.Equal(isNamed, page.GetInChildren<TextLabel>().Any(it => it.Text == people));
        }
    }

    /// <summary>
    /// The reminder shows its configured term on an active label, and a tap on its button does no
    /// more than has to be seen here: the popup closes.
    /// </summary>
    [Fact]
    public void AReminderDoesWhatTheConfigurationSays()
    {
        using World world = new(new(540, 960));
        var menus = new EventPopupsPage().Begin(EventPopupsPage.Reminder);
        world.Wait();
        Assert.Contains(menus.timedReminderPopup.Get()!.GetInChildren<Localize>(), it => it is { ActiveAndEnabled: true, Term: "HomeScreenEvents/HomeScreenEvent_Timer" });
        world.Tap("layout_button");
        Assert.True(menus.timedReminderPopup.Get()!.IsHidden());
    }
}
