/*
 * Plays through the pages of live events in a simulated client: rewards at home, hero releases,
 * seasons, legendary and campaign events, rankings, and what happens when an event ends. A test
 * lets a page fixture begin in a named state, moves on with waits, taps and time travel, and
 * compares the player's progressions with what the scene shows. The tests use one World per
 * instance, and Dispose resets the clock that they may have moved. Loops that tap through rewards
 * have an upper bound, so a screen that never closes leads to a failed assertion and not to a test
 * that hangs.
 */
using Art;
using Engine;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>
/// xUnit makes a new instance for each test case, so the World is fresh every time, also for each
/// row of a theory. The clock of TimeManager is static and outlives the instance, which is why the
/// class is disposable.
/// </summary>
public sealed class LiveEventsTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    /// <summary>
    /// The time travel is taken back before the World goes. Without this a later test would begin
    /// on a moved clock, and its events could be over before it looks at them.
    /// </summary>
    public void Dispose()
    {
        KalnCore.TimeManager.SetTimeTravel(0, null);
        _world.Dispose();
    }

    /// <summary>
    /// The 400 gold are there as soon as the button is tapped: nothing is awaited between the tap
    /// and the comparison, so the payment does not depend on an animation.
    /// </summary>
    [Fact]
    public void ARewardOfAnEventIsCollectedAtHome()
    {
        var menus = new LiveEventsPage().Begin(LiveEventsPage.Waiting);
        _world.Wait();
        var gold = menus.Player.resourceProgression.GetResourceAmount(ResourceType.gold);
        _world.Tap(HomeScreenEventWidget.ClaimButton);
        Assert.Equal(gold + 400, menus.Player.resourceProgression.GetResourceAmount(ResourceType.gold));
    }

    /// <summary>Before one is chosen, too.</summary>
    [Fact]
    public void WhatIsToldOfAnEventCanNameTheCampaignThatIsLookedAt()
    {
        const string Told = "CampaignEvents/Ce_Screen_Tooltip_GameMode_Description";
        new CampaignEventPage().Begin(CampaignEventPage.Preview);
        _world.Wait();
        // The texts are replaced by a template and the two values that it names, so the result
        // does not depend on the wording of the game. Filled in, the tooltip has to end with "The
        // forge: marks". The language stays as it was.
        Terms.Start(new()
        {
            Language = Terms.Language,
            Texts = { [Told] = "{[G_CE_NAME]}: {[G_CE_EVENT_CURRENCIES]}", ["CampaignEvents/Ce_Campaign_Title_forge"] = "The forge", ["Resources/TieredRewardPoints_campaignEvent_Plural"] = "marks" },
        });
        Taps.Buttons("").ElementAt(1).Clicked.Send();
        _world.Wait(0.2f);
        Assert.EndsWith("The forge: marks", SceneObject.FindAll<DynamicTooltip>().Single(it => it.ActiveAndEnabled).Lines);
    }

    /// <summary>Points for two rewards and more: each way fills before its reward can be taken, and what lies beyond is counted after that.</summary>
    [Fact]
    public void PointsAtHomeFillTheWayToEachReward()
    {
        new LiveEventsPage().Begin(LiveEventsPage.Waiting);
        _world.Wait();
        List<string> seen = [];
        for (var i = 0; i < 2; i++)
        {
            // A reward is already waiting at the start, so each tap takes one and sends the bar on
            // its way to the next.
            _world.Tap(HomeScreenEventWidget.ClaimButton);
            See(isGrowing: true);
            _world.Wait();
            See();
        }
        // After the first claim the bar fills to 25 of 25, and the button takes the place of the
        // time. After the second claim the next reward costs 40 and only 8 points are left over,
        // so the time stays and there is no button.
        Assert.Equal(["of 25, time", "25 of 25, claim", "of 40, time", "8 of 40, time"], seen);

        // Writes down the widget in one line, such as "8 of 40, time". While the bar is growing
        // its value depends on the moment, so only the maximum is noted then.
        void See(bool isGrowing = false)
        {
            var widget = SceneObject.FindAll<HomeScreenEventWidget>()[0];
            var bar = widget.GetInChildren<RectProgressBar>(inactive: true)[0];
            var canClaim = widget.GetInChildren<Button>().Any(it => it.SceneObject.Name == HomeScreenEventWidget.ClaimButton);
            seen.Add($"{(isGrowing ? "" : $"{bar.CurrentProgress:0} ")}of {bar.MaxValue:0}{(canClaim ? ", claim" : "")}{(widget.GetInChildren<Countdown>().Any() ? ", time" : "")}");
        }
    }

    /// <summary>
    /// The player leaves while the bar is still growing. Back at home the growth goes on from
    /// there: shortly after the return there is no button yet, and later there is exactly one.
    /// </summary>
    [Fact]
    public void PointsAtHomeStillGrowForWhoeverWentOnBeforeThat()
    {
        var menus = new LiveEventsPage().Begin(LiveEventsPage.Waiting);
        _world.Wait();
        _world.Tap(HomeScreenEventWidget.ClaimButton);
        menus.viewCommandExecutor.ToBattleTab(true);
        _world.Wait(3);
        menus.viewCommandExecutor.ToHome(true);
        _world.Wait(0.2f);
        Assert.Empty(Taps.Buttons(HomeScreenEventWidget.ClaimButton));
        _world.Wait(3);
        Assert.Single(Taps.Buttons(HomeScreenEventWidget.ClaimButton));
    }

    /// <summary>No time runs down beside the button, and the event is still seen for a day.</summary>
    [Fact]
    public void NothingIsCollectedAtHomeOnceItsEventIsOver()
    {
        var menus = new LiveEventsPage().Begin(LiveEventsPage.Waiting);
        _world.Wait();
        Assert.Single(Taps.Buttons(HomeScreenEventWidget.ClaimButton));
        var events = menus.Player.HomeScreenEventProgression;
        // Time travel is given in ticks. The time left plus five seconds lands just behind the end
        // of the event that the widget shows.
        KalnCore.TimeManager.SetTimeTravel((events.GetTimeLeft(events.GetVisibleLiveEvents()[0]) + TimeSpan.FromSeconds(5)).Ticks, null);
        _world.Wait();
        Assert.Empty(Taps.Buttons(HomeScreenEventWidget.ClaimButton));
        // The widget itself stays, so the missing button above is not merely the result of a
        // missing widget.
        Assert.Single(SceneObject.FindAll<HomeScreenEventWidget>(), it => it.ActiveAndEnabled);
    }

    /// <summary>It has no card of its own: its poster counts the time down and goes, and so do the badges of the battles, also before one that the player still thinks about.</summary>
    [Fact]
    public void NobodyIsPromisedMoreGoldOnceItsEventIsOver()
    {
        GameModesPage page = new();
        var menus = page.Begin("Events");
        _world.Wait();
        // Look gives the number of posters and whether the battle tab shows "x2" anywhere. One
        // poster and a badge are the state before anything ends.
        Assert.Equal((1, true), Look());
        var (doubleGold, before) = (menus.Player.LiveEventsProgression.GetAllCurrentlyActiveLiveEvents().Find(it => it.HasComponent<GameModeExtraRewardEventModuleData>())!, TimeLeft());
        // Leaves thirty minutes on the clock, so the event still runs but its poster must show
        // another time than before.
        page.Player.Travel(doubleGold.GetTimeLeft(menus.Player.TimeSource) - TimeSpan.FromMinutes(30));
        _world.Wait(2);
        Assert.NotEqual(before, TimeLeft());
        var next = menus.Player.campaignProgressions.GetFunnelCampaign();
        // The preview of a battle is opened now and stays open over the end of the event, because
        // its badge has to go without the popup being opened again.
        menus.viewCommandExecutor.ShowCampaignBattlePreviewPopup(next.CampaignId, 0, next.CampaignType);
        _world.Wait();
        Assert.True(IsPromised(menus.battlePreviewPopup.Get()!));
        // The time left is asked for again, from the clock that has already travelled. It is about
        // thirty minutes now, and two seconds more lead past the end.
        page.Player.Travel(doubleGold.GetTimeLeft(menus.Player.TimeSource) + TimeSpan.FromSeconds(2));
        _world.Wait(2);
        Assert.Equal((0, false), Look());
        Assert.False(IsPromised(menus.battlePreviewPopup.Get()!));

        (int, bool) Look() => (Posters().Count(), IsPromised(menus.gameModes.Get()!));
        // Single makes this fail unless there is exactly one poster with exactly one clock, so it
        // can only be asked while the event runs.
        string TimeLeft() => Posters().Single().GetInChildren<CooldownClock>().Single().TimeLeftText.Text;
        // A poster is found by the part of it that moves with the scrolling. The parent of that
        // part stands for the poster.
        IEnumerable<SceneObject> Posters() => menus.gameModes.Get()!.GetInChildren<ParallaxingTransform>().Select(it => it.Transform.Parent!.SceneObject);
        // Only badges of events count. Another label with the text "x2" elsewhere in the same
        // place would not.
        static bool IsPromised(Component place) => place.GetInChildren<RelevantLiveEventsWidget>().SelectMany(it => it.GetInChildren<TextLabel>()).Any(it => it.Text == "x2");
    }

    /// <summary>The last event of its kind may have been the last thing that the player played.</summary>
    [Fact]
    public void TheBattleTabOpensNoEventThatIsOnlyAnnounced()
    {
        KalnHomePage page = new();
        var menus = page.Begin("Rich");
        // A negative number of days ago lies in the future: this event begins in half a day. After
        // the day travelled below it has been running for half a day.
        MadeUpPlayer.BeginLiveEvent(page.Player, "hill", daysAgo: -0.5);
        Assert.Equal(ScreenType.BattleGameModes, Open());
        page.Player.Travel(TimeSpan.FromDays(1));
        Assert.Equal(ScreenType.SyncPvpEvent, Open());

        // Stores the event's page as the last one of the battle tab each time, so the two results
        // can differ only by whether the event has begun. Going home first makes the battle tab
        // choose its screen anew.
        ScreenType? Open()
        {
            menus.viewCommandExecutor.ToHome(true);
            menus.navigation.SaveSyncPvpEventAsLastOpenBattleTabScreen();
            menus.viewCommandExecutor.ToBattleTab(true);
            _world.Wait();
            return menus.navigation.GetCurrentScreen();
        }
    }

    /// <summary>
    /// The rewards for points come one by one once the player turns to the progress tab. Two tiers
    /// are taken by tapping whatever lies over the page, and they leave the player with 15 shards.
    /// </summary>
    [Fact]
    public void PointsForANewHeroBringOneRewardAfterTheOther()
    {
        var menus = new MilestoneEventsPage().Begin(MilestoneEventsPage.Ranking);
        _world.Wait();
        Assert.True(menus.Player.HeroReleaseEventProgression.GetVisibleLiveEventComponent(out var module));
        // Whoever looks at the ranking is not disturbed.
        Assert.Equal(0, module.currentScorePointTier);
        _world.Tap("UI/HeroReleaseScreen_Tabs_Progress");
        // Waits and taps in turn until two tiers are claimed. After 60 rounds it gives up, and the
        // comparison below fails with the tier that was reached.
        for (var i = 0; i < 60 && module.currentScorePointTier < 2; i++)
        {
            _world.Wait();
            // Above the page, where only what lies over it is hit.
            EventRouter.TapAt(new(Display.Size.X / 2, Display.Size.Y - 4));
        }
        Assert.Equal((2, 15), (module.currentScorePointTier, menus.Player.resourceProgression.GetResourceAmount(ResourceType.hreShards)));
    }

    /// <summary>The page counts them, and nothing covers it before they have arrived, not even the next reward.</summary>
    [Fact]
    public void CoinsForANewHeroFlyToTheirCounter()
    {
        var menus = new MilestoneEventsPage().Begin(MilestoneEventsPage.Ranking);
        _world.Wait();
        var release = menus.Player.HeroReleaseEventProgression;
        Assert.True(release.GetVisibleLiveEventComponent(out var module));
        // The release is put right before the first tier that pays coins, and the index of that
        // tier is kept for the comparisons below.
        var coins = module.currentScorePointTier = module.scorePointConfig.rewards.FindIndex(it => it.reward.StartsWith("hreCurrency", StringComparison.Ordinal));
        // Enough points for the tier with the coins and also for the one after it, so that a next
        // reward is ready to cover the page too early.
        release.AddScorePoints(1000, KalnBattle.GameMode.PvP, 0, 0, 0, default);
        _world.Tap("UI/HeroReleaseScreen_Tabs_Progress");
        // Short steps, so that the loop ends soon after the coins have been claimed and while they
        // may still be on their way.
        for (var i = 0; i < 50 && module.currentScorePointTier == coins; i++) _world.Wait(0.1f);
        // Somebody's place in the ranking has come, say.
        menus.Refresh();
        // The next reward shows itself by opening the chest screen. This is the moment at which
        // the coins must have arrived.
        for (var i = 0; i < 100 && menus.chestScreen.Get()!.IsHidden(); i++) _world.Wait(0.1f);
        var counter = SceneObject.FindAll<ResourceBarWidget>().Single(it => it.ResourceType == ResourceBarContentType.HreCurrency);
        // Two tiers have been passed when the chest is open: the one with the coins and the
        // chest's own.
        Assert.Equal((coins + 2, false), (module.currentScorePointTier, menus.chestScreen.Get()!.IsHidden()));
        // The label on the counter has to show the full amount by now. Inactive labels are
        // included, since the chest covers the page.
        Assert.Contains(counter.GetInChildren<TextLabel>(inactive: true), it => it.Text == $"{menus.Player.resourceProgression.GetResourceAmount(ResourceType.hreCurrency)}");
    }

    /// <summary>The event's page shows it by itself, and others have to be told.</summary>
    [Fact]
    public void FinishedQuestsOfAnEventRiseToTheTop()
    {
        var menus = new MilestoneEventsPage().Begin(MilestoneEventsPage.Release);
        _world.Wait();
        var last = GetShown()[^1];
        // With a single quest the last one would be the first as well, and the test would prove
        // nothing.
        Assert.NotEqual(last.Id, GetShown()[0].Id);
        // Every task of the quest is set to its maximum, as the quest is finished only with all of
        // them.
        for (var i = 0; i < last.Tasks().Count; i++) menus.Player.questProgression.CheatSetQuestTaskProgress(last.Id, i, last.Tasks()[i].MaxProgress());
        // The progress was changed behind the page's back, so the menus are told to read it again.
        menus.Refresh();
        _world.Wait();
        Assert.Equal(last.Id, GetShown()[0].Id);

        // The sibling index is the place in the list. The order in which FindAll returns the
        // widgets is not relied upon.
        static List<IQuestModel> GetShown() => [.. SceneObject.FindAll<QuestWidget>().Where(it => it.ActiveAndEnabled).OrderBy(it => it.Transform.SiblingIndex).Select(it => it.Quest)];
    }

    /// <summary>
    /// The colour expected is worked out from the look of the event's theme, so the test follows
    /// the season that the fixture happens to run. Each active quest needs at least one label in
    /// that colour.
    /// </summary>
    [Fact]
    public void QuestsOfASeasonHaveItsColours()
    {
        var menus = new MilestoneEventsPage().Begin(MilestoneEventsPage.Missions);
        _world.Wait();
        var title = SeasonLook.Of(menus.Player.SeasonalEventProgression.GetEventTheme())!.Light.Light(0.5f);
        var quests = SceneObject.FindAll<QuestWidget>().Where(it => it.ActiveAndEnabled).ToList();
        // Assert.All also passes for an empty list, so there must be quests before their colours
        // say anything.
        Assert.NotEmpty(quests);
        Assert.All(quests, quest => Assert.Contains(quest.GetInChildren<TextLabel>(), it => it.Color == title));
    }

    /// <summary>
    /// The hero is unlocked by the purchase itself, both on the event's page and from the store,
    /// and the player ends on the page where the purchase was made.
    /// </summary>
    [Theory, InlineData(false), InlineData(true)]
    public void WhoeverBuysTheLastShardsOfANewHeroMeetsHimAtOnce(bool isElsewhere)
    {
        var menus = new MilestoneEventsPage().Begin(MilestoneEventsPage.Release);
        _world.Wait();
        var (release, resources) = (menus.Player.HeroReleaseEventProgression, menus.Player.resourceProgression);
        var hero = release.GetUnlockableUnit()!;
        resources.SetResourceLocally(ResourceType.gems, 1000);
        // The player lacks 15 shards for the next level, so the offer has to bring at least that
        // many to unlock the hero.
        resources.SetResourceLocally(ResourceType.hreShards, release.GetNextLevelShardAmount()!.Value - 15);
        if (isElsewhere) menus.viewCommandExecutor.ToStoreTab(true);
        var (page, offer) = (menus.navigation.GetCurrentScreen(), menus.Player.productsProgression.GetOfferProductByConfigId(new("offerEventShards"))!);
        menus.viewCommandExecutor.BuyShopProductIfPossible(offer, new("", ViewLoggerReporter.Instance), showConfirmationPopup: false);
        // Taps away whatever blocks the screen until the hero is unlocked, for 30 rounds at most.
        // The tap is made only when there is a blocker, because the unlocking may still be on its
        // way.
        for (var i = 0; i < 30 && hero.IsLocked(); i++)
        {
            _world.Wait();
            if (Taps.Buttons("Blocker").Any()) _world.Tap("Blocker");
        }
        Assert.Equal((page, false), (menus.navigation.GetCurrentScreen(), hero.IsLocked()));
    }

    /// <summary>Nobody has to buy it on the first day: it also adds to what the week has brought already.</summary>
    [Fact]
    public void MoreCoinsForAWeekOfANewHeroCanBeBoughtOnce()
    {
        var menus = new MilestoneEventsPage().Begin(MilestoneEventsPage.Release);
        _world.Wait();
        var (release, resources, products) = (menus.Player.HeroReleaseEventProgression, menus.Player.resourceProgression, menus.Player.productsProgression);
        Assert.True(release.GetVisibleLiveEventComponent(out var module));
        // Every week is set to have had two payouts already, so the result does not depend on the
        // week in which the fixture stands.
        module.ecBonuses!.ForEach(week => week.details = new() { ecBonusPayouts = 2 });
        resources.SetResourceLocally(ResourceType.gems, 1000);
        resources.SetResourceLocally(ResourceType.hreCurrency, 10);
        var offer = products.GetOfferProductByConfigId(new("offerEventBonus"))!;
        // No bonus may be active before the purchase, or the comparison after it would not show
        // what the offer did.
        Assert.False(release.HasActiveCurrencyBonus());
        Assert.Single(products.PurchaseOfferProduct(offer.offerProductId, adPurchase: false)!);
        // The bonus is 3 coins for a payout and two payouts have been had, so the purchase adds 2
        // * 3 at once: 10 + 6 = 16.
        Assert.Equal((true, 3, 16), (release.HasActiveCurrencyBonus(), release.GetResourceBonusAmount(ResourceType.hreCurrency, null, LootSource.Chest), resources.GetResourceAmount(ResourceType.hreCurrency)));
        // A second bonus of the same kind would give nothing, which is what makes the offer one to
        // be bought once.
        Assert.True(menus.Player.LootProgression.WouldGiveNothing(Reward.ForUnknown("hreEcBonus", 3)));
    }

    /// <summary>As for a new hero, but until the event ends.</summary>
    [Theory, InlineData("offerLegendBonus", 8), InlineData("offerSeasonBonus", 5), InlineData("offerCampaignBonus", 10)]
    public void MoreOfWhatAnEventPaysCanBeBoughtOnce(string product, int more)
    {
        // Each offer belongs to another kind of event, so the product decides which page begins.
        // The offer for a campaign falls to the last case.
        var menus = product switch
        {
            "offerLegendBonus" => new HeroEventsPage().Begin(HeroEventsPage.Legend), "offerSeasonBonus" => new MilestoneEventsPage().Begin(MilestoneEventsPage.Season),
            _ => new CampaignEventPage().Begin(CampaignEventPage.Map),
        };
        _world.Wait();
        var (player, resources) = (menus.Player, menus.Player.resourceProgression);
        // The results of these calls are ignored on purpose. An event that is not there leaves its
        // variable null, and the code below uses this to tell which of the three it deals with.
        player.LegendaryEventProgression.GetVisibleLiveEventComponent(out var legend);
        player.SeasonalEventProgression.GetVisibleLiveEventComponent(out var season);
        player.CampaignEventProgression.GetVisibleLiveEvent(out _, out var campaign);
        if (legend != null) legend.ecBonusPayouts = 2;
        if (season != null) season.ecBonusPayouts = 2;
        if (campaign != null) campaign.ecBonusPayouts = 2;
        resources.SetResourceLocally(ResourceType.gems, 1000);
        // Taken before the purchase, so that the rise can be told apart from what the fixture gave
        // the player.
        var before = Look();
        var offer = player.productsProgression.GetOfferProductByConfigId(new(product))!;
        // That of a campaign lies on a tab of its own.
        Assert.Equal(campaign == null, SceneObject.FindAll<BremTemplateOfferWidget>().Any(it => it.ActiveAndEnabled && it.CurrentOfferProduct == offer));
        // The purchase has to bring exactly one reward. It is kept to ask at the end whether it
        // could be given again.
        var bonus = Assert.Single(player.productsProgression.PurchaseOfferProduct(offer.offerProductId, adPurchase: false)!);
        // The bonus goes from 0 to the amount of the offer, and two earlier payouts are made up
        // for. For a legend this means 8 more for each payout and 2 * 8 = 16 at once.
        Assert.Equal((0, more, before.Has + 2 * more), (before.Bonus, Look().Bonus, Look().Has));
        // A campaign also tells the points of a battle beforehand, and they must include the
        // bonus: the base of that battle plus 10.
        if (campaign != null)
        {
            var next = player.CampaignEventProgression.GetBattle(new(CampaignEventDifficultyMode.Standard, 4), null)!;
            menus.viewCommandExecutor.ShowCampaignEventPreviewPopup(next, _ => { }, () => { });
            _world.Wait();
            var points = player.CampaignEventProgression.GetPointsConfig(next).@base + more;
            Assert.Contains(SceneObject.FindAll<Localize>(), it => it.ActiveAndEnabled && it.Term == "UI/LinearHeroEvent_EventScore" && it.Label.Text.Contains($"{points}", StringComparison.Ordinal));
        }
        // Asked with the very reward that was bought: once it is active, the same one has nothing
        // more to give.
        Assert.True(player.LootProgression.WouldGiveNothing(bonus));

        (int Bonus, int Has) Look() => legend != null
            ? (player.LegendaryEventProgression.GetResourceBonusAmount(ResourceType.legendaryEventCurrency, null, LootSource.Chest), resources.GetResourceAmount(ResourceType.legendaryEventCurrency))
            : season != null ? (player.SeasonalEventProgression.GetResourceBonusAmount(season.resourceId, null, LootSource.Chest), resources.GetResourceAmount(season.resourceId))
            : (player.CampaignEventProgression.GetPointsBonusAmount(), campaign!.GetCurrentProgress(null));
    }

    /// <summary>
    /// With the bonus bought, the rewards shown for milestones must add up to what the balance
    /// really gains. Otherwise the player would get coins that no screen had mentioned, or miss
    /// some that it had.
    /// </summary>
    [Theory, InlineData("offerEventBonus"), InlineData("offerSeasonBonus")]
    public void MilestonesShowAllCoinsThatTheyPay(string product)
    {
        var player = new MilestoneEventsPage().Begin(product == "offerSeasonBonus" ? MilestoneEventsPage.Season : MilestoneEventsPage.Release).Player;
        _world.Wait();
        var (resources, release, tracks) = (player.resourceProgression, player.HeroReleaseEventProgression, player.TieredProgressRewardsProgression);
        resources.SetResourceLocally(ResourceType.gems, 1000);
        player.productsProgression.PurchaseOfferProduct(player.productsProgression.GetOfferProductByConfigId(new(product))!.offerProductId, adPurchase: false);
        List<LootReward> shown = [];
        // A visible season names its own resource. Without one the coins are those of the hero
        // release.
        var coins = player.SeasonalEventProgression.GetVisibleLiveEvent(out var season, out var module) ? module.resourceId : ResourceType.hreCurrency;
        // Read after the purchase, so that anything which the offer itself adds does not count as
        // paid by milestones.
        var had = resources.GetResourceAmount(coins);
        release.AddScorePoints(1000, KalnBattle.GameMode.PvP, 0, 0, 0, default);
        while (release.CanClaimScorePointReward()) shown.AddRange(release.ClaimScorePointReward().Rewards);
        // A season pays through a track of tiers, and its rewards are claimed tier by tier. They
        // are collected from the result given to the callback, which the cast requires to be the
        // offline kind.
        if (season?.GetComponent<TieredProgressRewardsEventModuleData>() is { } track)
        {
            tracks.CheatSetProgress(track.uuid, 400);
            foreach (var tier in tracks.GetClaimableRewards(track.uuid)) tracks.Claim(track.uuid, tier, result => shown.AddRange(((OfflineTieredProgressRewardResult)result).Rewards));
        }
        // Only rewards in these coins are added up, as tiers may bring other things as well.
        var paid = shown.Where(it => it.Reward!.IsResourceReward(coins)).Sum(it => it.Reward!.Amount);
        // Equal sums alone would also hold if nothing had been paid, so more than 20 coins are
        // asked for too.
        Assert.Equal((true, resources.GetResourceAmount(coins) - had), (paid > 20, paid));
    }

    /// <summary>
    /// The command is run with the confirmation switched on, so it asks before it buys. The
    /// question has to carry the term for the season's quests on an active label.
    /// </summary>
    [Fact]
    public void WhoeverPaysForQuestsOfTheSeasonIsAskedByTheirName()
    {
        var menus = new MilestoneEventsPage().Begin(MilestoneEventsPage.Season);
        _world.Wait();
        // Plenty of gems, so that a lack of them cannot lead to another popup than the question.
        menus.Player.resourceProgression.SetResourceLocally(ResourceType.gems, 1000);
        new BuyShopProductIfPossibleCommand(menus).Execute(
            menus.Player.productsProgression.GetOfferProductByConfigId(new("offerSeasonDeluxe")), new("event", ViewLoggerReporter.Instance), null, null, showConfirmationPopup: true, null, payWithAd: false);
        _world.Wait();
        Assert.Contains(SceneObject.FindAll<Localize>(), it => it.ActiveAndEnabled && it.Term == "Loot/SeasonalPremiumReward");
    }

    /// <summary>The bar counts what a battle has brought when it arrives there.</summary>
    [Fact]
    public void PointsOfABattleFlyToTheBarThatCountsThem()
    {
        var menus = new HeroEventsPage().Begin(HeroEventsPage.Fought);
        var legend = menus.Player.LegendaryEventProgression;
        // The cache holds the score that the page has already shown, while the progression holds
        // the real one. The gap between them is what flies.
        var (shown, points) = (LEGProgressCache.Of(menus.Player, legend.GetCurrentLiveEventId()!.Value), legend.GetScorePoints());
        AttractedParticles? flying = null;
        // There must be points to fly, and no more than the current tier holds.
        Assert.InRange(points, 1, legend.GetCurrentTierMaxScore());
        // Until the particles appear, the score already shown has to remain 0. The steps are short
        // so that the flight is caught soon after it starts.
        for (var i = 0; i < 50 && flying == null; i++)
        {
            Assert.Equal(0, shown.GetPreviousScorePointAmount(points));
            _world.Wait(0.1f);
            flying = SceneObject.FindAll<AttractedParticles>().FirstOrDefault(it => it.GetInParents<LegendaryEventScreen>(true) != null);
        }
        // Before the list of battles, which they cross.
        var page = SceneObject.FindAll<LegendaryEventScreen>()[0].Transform;
        // The particles belong directly to the page and are the last of its children, which puts
        // them in front of the others.
        Assert.Equal((page, page.ChildCount - 1), (flying!.Transform.Parent!, flying.Transform.SiblingIndex));
        _world.Wait(5);
        // When the flight is over, the score shown has caught up with the real one.
        Assert.Equal(points, shown.GetPreviousScorePointAmount(points));
    }

    /// <summary>Nothing can be won any more, but who played wants to know how well.</summary>
    [Fact]
    public void AfterALegendaryEventItsBattlesTellTheBestAttempt()
    {
        HeroEventsPage page = new();
        var menus = page.Begin(HeroEventsPage.Fought);
        _world.Wait();
        // Read while the event still runs, from the first battle of lane 1. The same lane is
        // opened below, after the end.
        var best = menus.Player.LegendaryEventProgression.GetEncountersForLane(1)[0].GetCurrentHighScore();
        // Far enough for the event to be over while its page can still be visited.
        page.Player.Travel(TimeSpan.FromDays(5.5));
        menus.Refresh();
        _world.Wait();
        SceneObject.FindAll<LegendaryEventScreen>()[0].GetInChildren<UI_Tabs>()[0].SetActiveTab(1);
        _world.Wait();
        // Without an attempt there would be no best one to tell, and the label below would prove
        // little.
        Assert.InRange(best, 1, int.MaxValue);
        var told = Assert.Single(SceneObject.FindAll<Localize>(), it => it.ActiveAndEnabled && it.Term == "UI/LegendaryEvent_BPS_HighScore_WithParameter");
        // The score is a parameter of the term, so it is compared before it becomes part of a
        // translated text.
        Assert.Equal($"{best}", told.Get<TermParameters>()!.Get("SCORE"));
    }

    /// <summary>
    /// The two amounts lead to different numbers of rewards. In both cases everything that waits is
    /// taken while the tab of the road stays open.
    /// </summary>
    [Theory]
    [InlineData(60), InlineData(420)]
    public void RewardsAreTakenOnARoadWithoutLeavingIt(int points)
    {
        var menus = new HeroEventsPage().Begin(HeroEventsPage.Lane);
        _world.Wait();
        Assert.True(menus.Player.LegendaryEventProgression.GetVisibleLiveEventComponent(out var module));
        // The points are added to the event's data directly, so the page has to be refreshed
        // before it can offer the rewards.
        module.AddCurrentProgress(points, null);
        menus.Refresh();
        _world.Wait(3);
        var tabs = SceneObject.FindAll<LegendaryEventScreen>()[0].GetInChildren<UI_Tabs>()[0];
        // The label is found by its term and then tapped at its place on the screen, as a player
        // would do it, rather than by calling a handler.
        var waits = SceneObject.FindAll<TextLabel>().First(it => it.ActiveAndEnabled && it.SceneObject.Get<Localize>()?.Term == "UI/LegendaryEvent_RewardWaits");
        EventRouter.TapAt(waits.RectTransform.OnScreen().Center);
        // It is over only when nothing can be claimed, no popup is open and the chest is closed.
        // Between two rewards one or two of these can already hold.
        for (var i = 0; i < 60 && (menus.Player.LegendaryEventProgression.CanClaimScorePointReward() || menus.IsPopupOpen || !menus.chestScreen.Get()!.IsHidden()); i++)
        {
            // Checked in every round, since a short jump to another tab and back would not be seen
            // at the end.
            Assert.Equal(1, tabs.CurrentTab);
            _world.Wait();
            // A popup with a button to go on is closed by that button. Anything else that lies
            // over the page is tapped away near the edge of the screen.
            if (Taps.Buttons("UI/RewardPopup_Continue").Any()) _world.Tap("UI/RewardPopup_Continue");
            else EventRouter.TapAt(new(Display.Size.X / 2, Display.Size.Y - 4));
        }
        Assert.Equal((1, false), (tabs.CurrentTab, menus.Player.LegendaryEventProgression.CanClaimScorePointReward()));
    }

    /// <summary>
    /// When every reward of the track has been claimed there is no next goal, yet further points
    /// still count: the label must give the full score of the progression.
    /// </summary>
    [Fact]
    public void PointsAfterTheLastRewardOfALegendAreCountedOn()
    {
        var menus = new HeroEventsPage().Begin(HeroEventsPage.Lane);
        var legend = menus.Player.LegendaryEventProgression;
        Assert.True(legend.GetVisibleLiveEventComponent(out var module));
        // Claims the whole track first, so that the 31 points added below lie beyond the last
        // reward.
        MadeUpPlayer.ClaimAll(menus.Player, legend.GetTieredRewardEventModuleData()!.uuid);
        menus.Refresh();
        _world.Wait(3);
        module.AddCurrentProgress(31, null);
        menus.Refresh();
        _world.Wait(3);
        var told = Assert.Single(SceneObject.FindAll<Localize>(), it => it.ActiveAndEnabled && it.Term == "UI/LegendaryEvent_BES_ScorePoints");
        Assert.Equal($"{legend.GetScorePoints()}", told.Get<TermParameters>()!.Get("AMOUNT"));
    }

    /// <summary>Others go on fighting while the page is open.</summary>
    [Fact]
    public void AboveTheTabsStandsThePlaceOfTheRanking()
    {
        MilestoneEventsPage page = new();
        page.Begin(MilestoneEventsPage.Season);
        // Settles the services before the first look, so that the place compared below is not one
        // from before the ranking had come.
        page.Player.Services.Settle();
        _world.Wait();
        var screen = SceneObject.FindAll<SeasonalEventScreen>()[0];
        var above = screen.GetInChildren<LeaderboardPositionWidget>()[0];
        var before = above.LeaderboardPositionText.Text;
        // Raises the score in the stored rankings, which moves the player to another place.
        // Rankings without a schedule of rewards are passed over.
        foreach (var week in page.Player.Data.leaderboards.leaderboards.Values.SelectMany(it => it.leaderboardRewardSchedules ?? [])) week.score = 900;
        screen.GetInChildren<UI_Tabs>()[0].SetActiveTab(2);
        page.Player.Services.Settle();
        _world.Wait();
        Assert.NotEqual(before, above.LeaderboardPositionText.Text);
        // Position counts from 0 and the label from 1, so position 0 is shown as "1". Both parts
        // of the page must agree.
        Assert.Equal($"{screen.GetInChildren<LiveEventLeaderboardScreen>()[0].Position + 1}", above.LeaderboardPositionText.Text);
        // A dash stands there as long as no score is known.
        Assert.NotEqual("- ", above.LeaderboardScoreText!.Text);
    }

    /// <summary>
    /// Two free tokens can be had in a day. Three taps therefore bring only two, and the third is
    /// answered by a message and not by a token.
    /// </summary>
    [Fact]
    public void WhoHasHadAllFreeTokensOfTodayIsToldSo()
    {
        var menus = new HeroEventsPage().Begin(HeroEventsPage.Legend);
        _world.Wait();
        var tokens = menus.Player.LegendaryEventProgression.GetStaminaProgression()!;
        var before = tokens.GetCurrentAmount();
        for (var i = 0; i < 3; i++) _world.Tap("UI/LegendaryEvent_FreeToken");
        Assert.Equal(before + 2, tokens.GetCurrentAmount());
        Assert.Contains(SceneObject.FindAll<Localize>(), it => it.Term == "UI/LegendaryEvent_Token_OutOfAttempts_Flyout");
    }

    /// <summary>Somebody looks at the page all the time, first when the event ends, and then when its rewards are gone.</summary>
    [Fact]
    public void PagesOfEventsCloseWhenTheseAreOver()
    {
        // After the last live match there is nobody to meet.
        foreach (var (page, state, staysForRewards) in ((MenuPage, string, bool)[])[
            (new MilestoneEventsPage(), MilestoneEventsPage.Missions, true), (new CampaignEventPage(), CampaignEventPage.Map, true), (new HeroEventsPage(), HeroEventsPage.Road, true),
            (new PvpPage(), "Live matches", false)])
        {
            var menus = page.Begin(state);
            _world.Wait();
            var screen = menus.navigation.GetCurrentScreen();
            // If the page had not opened at all, the battle tab would be there from the start, and
            // its appearance below would mean nothing.
            Assert.NotEqual(ScreenType.BattleGameModes, screen);
            // The days count from the moment when an event can no longer be seen. One day before,
            // the event is over but its rewards remain. At the moment itself they are gone too,
            // and the battle tab must follow.
            foreach (var (days, expected) in ((int, ScreenType)[])[(-1, staysForRewards ? screen : ScreenType.BattleGameModes), (0, ScreenType.BattleGameModes)])
            {
                // The latest of all events counts, and five seconds more make sure that its end
                // has passed.
                var end = page.Player.Data.liveEvents.liveEvents.Max(it => it.visibleUntil)!.Value.AddDays(days).AddSeconds(5);
                // SetTimeTravel takes the whole distance from the real clock and does not add to
                // an earlier journey. That is why the difference is taken from the time without
                // travel.
                KalnCore.TimeManager.SetTimeTravel((end - KalnCore.TimeManager.CurrentClientTimeUtcNoTimeTravel()).Ticks, null);
                _world.Wait(3);
                // The state stands on both sides only so that a failure tells which page it was.
                Assert.Equal((state, expected), (state, menus.navigation.GetCurrentScreen()));
            }
            // All pages run in the same World, so the clock and the menus are put back before the
            // next one begins.
            KalnCore.TimeManager.SetTimeTravel(0, null);
            menus.HideAllMenus();
        }
    }

    /// <summary>
    /// Three quests of the season are locked until the offer is bought. It costs 250 gems, taken
    /// once although two buttons are tapped, and afterwards none is locked and seven can be
    /// claimed.
    /// </summary>
    [Fact]
    public void AnOfferOpensMoreQuestsOfTheSeason()
    {
        var menus = new MilestoneEventsPage().Begin(MilestoneEventsPage.Missions);
        _world.Wait();
        var (season, gems) = (menus.Player.SeasonalEventProgression, menus.Player.resourceProgression.GetResourceAmount(ResourceType.gems));
        Assert.Equal(3, season.GetQuestModels().Count(quest => quest.IsLocked()));
        // The handler is called directly in place of a tap on one of the locked quests.
        SceneObject.FindAll<SeasonalEventScreen>()[0].HandleOnLockedPremiumQuestPressed();
        _world.Wait();
        _world.Tap("Buy");
        _world.Tap("UI/ShopProductWidget_FreeCost");
        _world.Wait(2);
        Assert.Equal((0, gems - 250), (season.GetQuestModels().Count(quest => quest.IsLocked()), menus.Player.resourceProgression.GetResourceAmount(ResourceType.gems)));
        Assert.Equal(7, season.GetAmountOfClaimableQuests());
    }

    /// <summary>
    /// The ranking shows the player's own place together with the chest that this place would
    /// bring, among more than ten others, and the player stays on the event's page.
    /// </summary>
    [Fact]
    public void WhoeverHasPointsFindsAPlaceInTheRanking()
    {
        var menus = new MilestoneEventsPage().Begin(MilestoneEventsPage.Ranking);
        _world.Wait();
        var (places, products) = (menus.Player.HeroReleaseEventProgression, menus.Player.productsProgression);
        // Exactly one ranking may be active, and Value throws if the player has no place in it.
        var own = SceneObject.FindAll<LiveEventLeaderboardScreen>().Single(it => it.ActiveAndEnabled).Position!.Value;
        // With the chest that it brings.
        foreach (var term in (string[])["UI/Home_Place", products.GetChestNameLocalizationTerm(places.GetTierRewardForPosition(own)!.chestId)])
            Assert.Contains(SceneObject.FindAll<Localize>(), it => it.ActiveAndEnabled && it.Term == term);
        Assert.True(SceneObject.FindAll<PvpLeaderboardElement>().Count(it => it.ActiveAndEnabled) > 10);
        Assert.Equal(ScreenType.HeroReleaseEvent, menus.navigation.GetCurrentScreen());
    }

    /// <summary>
    /// A chest left over from a past week comes before the page of the event. It is opened there,
    /// counts as claimed at once, and is not offered again when the chest screen has closed.
    /// </summary>
    [Fact]
    public void TheChestOfAPastWeekIsClaimedOnTheEventSPageOnce()
    {
        var menus = new MilestoneEventsPage().Begin(MilestoneEventsPage.Week);
        _world.Wait();
        // The page itself comes after it.
        Assert.Empty(Taps.Buttons("UI/LiveEvent_ToBattle"));
        _world.Tap("UI/PvP_EndOfSeasonPopup_OpenButton_Label");
        // Already claimed while the chest is still on the screen, so leaving early would not bring
        // it a second time.
        Assert.Empty(menus.Player.HeroReleaseEventProgression.GetUnclaimedRewards());
        Assert.False(menus.chestScreen.Get()!.IsHidden());
        // Taps the middle of the screen until the chest has shown all that it holds, for 60 rounds
        // at most.
        for (var i = 0; i < 60 && !menus.chestScreen.Get()!.IsHidden(); i++)
        {
            EventRouter.TapAt(Display.Size / 2);
            _world.Wait();
        }
        Assert.True(menus.chestScreen.Get()!.IsHidden());
        // The chest is not offered a second time, and the button of the page, which was missing
        // above, can be reached now.
        Assert.Empty(Taps.Buttons("UI/PvP_EndOfSeasonPopup_OpenButton_Label"));
        Assert.NotEmpty(Taps.Buttons("UI/LiveEvent_ToBattle"));
    }

    [Fact]
    public void TheChestOfALegendTellsOfMoreCoinsAsLongAsThereAreMore()
    {
        HeroEventsPage page = new();
        var menus = page.Begin(HeroEventsPage.Legend);
        _world.Wait();
        Assert.False(IsTold());
        Assert.True(menus.Player.LegendaryEventProgression.GetVisibleLiveEventComponent(out var module));
        // It begins while somebody looks at the page.
        module.ecBonus!.validFrom = "0";
        // Nothing is refreshed here. The open page has to notice by itself that the bonus has
        // begun, so some time must pass.
        _world.Wait(1.2f);
        Assert.True(IsTold());
        // Coins still come when the last chest is bought.
        page.MadeUp.Answer<IProductProgression>((asked, _) => asked == nameof(IProductProgression.GetLegendaryEventChestProduct) ? Answers.None : null);
        menus.Refresh();
        _world.Wait();
        // The chest can no longer be bought, but the notice about more coins has to outlast its
        // button.
        Assert.Empty(Taps.Buttons("UI/LegendaryEvent_Chest_Open"));
        Assert.True(IsTold());

        static bool IsTold() => SceneObject.FindAll<Localize>().Any(it => it.ActiveAndEnabled && it.Term == "UI/LiveEvent_CoinBonus");
    }

    /// <summary>
    /// Each kind of event is begun twice, first half a day before its start and then half a day
    /// after it. The same command leads to the battle tab in the first case and to the event's own
    /// page in the second.
    /// </summary>
    [Fact]
    public void WhatIsOnlyAnnouncedCannotBeEnteredYet()
    {
        LiveEventsPage page = new();
        var commands = page.Begin(LiveEventsPage.Waiting).viewCommandExecutor;
        foreach (var (name, screen, open) in ((string, ScreenType, Action)[])
            [
                ("heroRelease", ScreenType.HeroReleaseEvent, () => commands.ToHeroReleaseEvent(true)), ("season", ScreenType.SeasonalEvent, () => commands.ToSeasonalEvent(true)),
                ("legendary", ScreenType.LegendaryEvent, () => commands.ToLegendaryEvent(true)), ("linearHero", ScreenType.LinearHeroEvent, () => commands.GoToLinearHeroEvent(true)),
                ("machines", ScreenType.MachinesOfWarEvent, () => commands.ToMachinesOfWarEvent(true)), ("campaignEvent", ScreenType.CampaignEvent, () => commands.ToCampaignEvent(true)),
            ])
            foreach (var (daysAgo, expected) in ((double, ScreenType)[])[(-0.5, ScreenType.BattleGameModes), (0.5, screen)])
            {
                MadeUpPlayer.BeginLiveEvent(page.Player, name, daysAgo);
                // A page may open something that waits for the player, so the command is only
                // begun and its end is not awaited.
                Do(open);
                // The name is compared along with the screen so that a failure tells which event
                // it was.
                Assert.Equal((name, expected), (name, page.MadeUp.Menus.navigation.GetCurrentScreen()));
            }
    }

    /// <summary>Each as soon as there are enough points, however many came before in the same visit.</summary>
    [Fact]
    public void AllRewardsOfACampaignEventComeWithoutLeavingIt()
    {
        var menus = new CampaignEventPage().Begin(CampaignEventPage.Map);
        _world.Wait();
        Assert.True(menus.Player.CampaignEventProgression.GetVisibleLiveEventComponent(out var module));
        var (rewards, track) = (menus.Player.TieredProgressRewardsProgression, menus.Player.CampaignEventProgression.GetTieredRewardEventModuleDataComponent()!.uuid);
        // These are totals, not additions. The second round adds only the difference, 450 - 340 =
        // 110 points, after the rewards of the first have been taken on the same visit.
        foreach (var points in (int[])[340, 450])
        {
            module.AddCurrentProgress(points - module.GetCurrentProgress(null), null);
            // Something must be waiting, or the loop below would end at once and the round would
            // prove nothing.
            Assert.NotEmpty(rewards.GetClaimableRewards(track));
            menus.Refresh();
            // Ends when nothing is left to claim and neither a popup nor the chest screen is open.
            // The bound of 60 rounds turns a screen that does not close into a failure.
            for (var i = 0; i < 60 && (rewards.GetClaimableRewards(track).Count > 0 || menus.IsPopupOpen || !menus.chestScreen.Get()!.IsHidden()); i++)
            {
                _world.Wait();
                // A hero may come with them.
                string[] ways = ["UI/RewardPopup_Continue", "UI/BattleEndScreen_Continue"];
                // The first of the two buttons that is there gets the tap, and null means that
                // neither is.
                if (ways.FirstOrDefault(it => Taps.Buttons(it).Any()) is { } way) _world.Tap(way);
                // The page itself has buttons there.
                else if (menus.IsPopupOpen || !menus.chestScreen.Get()!.IsHidden()) EventRouter.TapAt(new(Display.Size.X / 2, Display.Size.Y - 4));
            }
            Assert.Empty(rewards.GetClaimableRewards(track));
        }
    }

    /// <summary>
    /// The event ends while the preview of a battle is open. The preview closes, the page of the
    /// campaign stays, and a battle tapped afterwards is refused with a message and without taking
    /// energy.
    /// </summary>
    [Fact]
    public void AfterACampaignEventNoBattleTakesEnergy()
    {
        CampaignEventPage page = new();
        var menus = page.Begin(CampaignEventPage.Battle);
        _world.Wait();
        // The preview must be open before the journey, otherwise its being closed afterwards would
        // say nothing.
        Assert.False(menus.campaignEventPreview.Get()!.IsHidden());
        page.Player.Travel(TimeSpan.FromDays(4.2));
        _world.Wait(3);
        Assert.Equal((ScreenType.CampaignEvent, true), (menus.navigation.GetCurrentScreen(), menus.campaignEventPreview.Get()!.IsHidden()));
        // Read only after the journey, because energy may come back as time passes. From here on
        // nothing but the tap on the battle could change it.
        var energy = menus.Player.staminaProgression.GetCurrentAmount();
        _world.Tap("UI/LinearHeroEvent_BattleContainer_Title");
        _world.Tap("UI/BattlePreviewPopup_Battle");
        // The refused battle leaves the preview open and the energy as it was.
        Assert.Equal((false, energy), (menus.campaignEventPreview.Get()!.IsHidden(), menus.Player.staminaProgression.GetCurrentAmount()));
        Assert.Contains(SceneObject.FindAll<Localize>(), it => it.ActiveAndEnabled && it.Term == "UI/SyncPvp_BES_EventOver");
    }

    /// <summary>
    /// The attempts of a battle come back with the new day while somebody looks at the map or at
    /// the preview above it. Neither is refreshed by the test after the journey, so they have to
    /// notice it themselves.
    /// </summary>
    [Theory, InlineData(true), InlineData(false)]
    public void ANewDayBringsAttemptsAlsoWhereSomebodyLooksAtTheBattle(bool isPreview)
    {
        CampaignEventPage page = new();
        var menus = page.Begin(CampaignEventPage.Map);
        _world.Wait();
        var (events, at) = (menus.Player.CampaignEventProgression, new CampaignEventBattleLocation(CampaignEventDifficultyMode.Standard, 0));
        var attempts = events.GetCampaignTokenProgression(at)!;
        // Spends until it is refused, so the test does not have to know how many attempts there
        // are in a day.
        while (attempts.SpendDefaultAmount()) { }
        menus.Refresh();
        if (isPreview) menus.viewCommandExecutor.ShowCampaignEventPreviewPopup(events.GetBattle(at, null)!, _ => { }, () => { });
        // The colour of the number while no attempts are left. Only that it changes matters, not
        // which colour it becomes.
        var grey = Number().Color;
        // One minute past the next reset, so the new attempts have surely come.
        page.Player.Travel(attempts.TimeUntilNextReset() + TimeSpan.FromMinutes(1));
        _world.Wait(2);
        Assert.NotEqual(grey, Number().Color);
        // The map has nothing more to show. In the preview the battle must also be possible again,
        // which its closing after the tap tells.
        if (!isPreview) return;
        _world.Tap("UI/BattlePreviewPopup_Battle");
        Assert.True(menus.campaignEventPreview.Get()!.IsHidden());

        // Looked up anew at each call, as the map may have rebuilt its buttons in between.
        // Location 0 is the battle whose attempts were spent.
        TextLabel Number() => SceneObject.FindAll<LevelButton>().Single(it => it.ActiveAndEnabled && it.LocationIndex == 0).GetInChildren<TextLabel>()[0];
    }

    /// <summary>
    /// A tap on a battle that is still locked does nothing for a player, but in cheat mode it
    /// unlocks the battle and closes the preview.
    /// </summary>
    [Fact]
    public void DevelopersGetToALaterBattleOfACampaignByATap()
    {
        var menus = new CampaignEventPage().Begin(CampaignEventPage.Map);
        _world.Wait();
        // Asked for each time rather than kept, since its state has to be read again after the
        // tap.
        CampaignEventBattleData Battle() => menus.Player.CampaignEventProgression.GetBattle(new(CampaignEventDifficultyMode.Standard, 6), null)!;
        // The player without cheats comes first, because the developer's tap unlocks the battle
        // for good.
        foreach (var isDeveloper in (bool[])[false, true])
        {
            menus.Settings = new() { AllowCheatMode = isDeveloper, CheatMode = isDeveloper };
            menus.viewCommandExecutor.ShowCampaignEventPreviewPopup(Battle(), _ => { }, () => { });
            _world.Wait();
            _world.Tap("UI/BattlePreviewPopup_Battle");
            _world.Wait(4);
            // Both values follow the mode: without it the battle stays locked and the preview
            // open, and with it both change.
            Assert.Equal((isDeveloper, isDeveloper), (Battle().State.IsUnlocked, menus.campaignEventPreview.Get()!.IsHidden()));
        }
    }

    /// <summary>As long as there is one.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void WhoeverLooksForAHeroComesBackToTheChoiceOfACampaign(bool ends)
    {
        var menus = new CampaignEventPage().Begin(CampaignEventPage.Confirm);
        _world.Wait();
        var (question, places) = (menus.campaignEventConfirmSelection.Get()!, menus.whereToFindResource.Get()!);
        // A tap on the first hero in the question leads to the places where he can be found.
        EventRouter.TapAt(question.GetInChildren<CampaignHeroUnlockWidget>()[0].RectTransform.OnScreen().Center);
        _world.Wait();
        // The question gives way while the places are shown, so there is something to come back
        // to.
        Assert.Equal((true, false), (question.IsHidden(), places.IsHidden()));
        Assert.True(menus.Player.CampaignEventProgression.GetVisibleLiveEvent(out var liveEvent, out _));
        // Moves the end to a minute before the server's time, so the campaign is over without any
        // time travel. The start of the slot is kept.
        if (ends) liveEvent.activeTimeSlot = liveEvent.activeTimeSlot with { end = KalnCore.TimeManager.ServerTimeUtc().AddMinutes(-1) };
        places.HandleOnBackButtonPressed();
        _world.Wait();
        // The places close in either case. The question returns only if the campaign still runs,
        // so it is hidden exactly when the event has ended.
        Assert.Equal((ends, true), (question.IsHidden(), places.IsHidden()));
    }

    /// <summary>Not on the day after, when nothing of it can be done any more: it would not be told again.</summary>
    [Theory]
    [InlineData(MilestoneEventsPage.Season, true), InlineData(HeroEventsPage.Legend, true), InlineData(HeroEventsPage.Road, true)]
    [InlineData(MilestoneEventsPage.SeasonOver, false), InlineData(HeroEventsPage.LegendOver, false), InlineData(HeroEventsPage.RoadOver, false)]
    public void AnEventIsExplainedWhileItRuns(string state, bool isTold)
    {
        // The states of a season begin with the same words, whether it runs or is over, and belong
        // to another fixture than those of the legend and the road.
        MenuPage page = state.StartsWith(MilestoneEventsPage.Season, StringComparison.Ordinal) ? new MilestoneEventsPage() : new HeroEventsPage();
        var menus = page.Begin(state);
        _world.Wait();
        List<string> told = [];
        // Takes the place of the real starter and only notes each attempt to start a tutorial.
        // Every question is answered with null, so no tutorial really runs.
        menus.TutorialStarter.SetProxy(Answers.Create<IMetaGameTutorialStarter>((question, arguments) =>
        {
            if (question == nameof(IMetaGameTutorialStarter.TryStartTutorial)) told.Add($"{arguments[0]}");
            return null;
        }));
        // For a player who has seen the tutorials there would be nothing to start, and the cases
        // of running events could not be told from the others.
        RefusalTests.Change<IFeatureUnlocker>(page, nameof(IFeatureUnlocker.HasSeenTutorial), false);
        // Showing the page again is what asks for the tutorial. The starter was exchanged only
        // after Begin, so earlier attempts are not in the list.
        menus.PageOnTop!.Show();
        Assert.Equal(isTold ? 1 : 0, told.Count);
    }

    /// <summary>Also when the player has been told that it takes too long.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void AChestThatTheServerRefusesCanBeBoughtAgain(bool isLate)
    {
        MilestoneEventsPage page = new();
        var menus = page.Begin(MilestoneEventsPage.ReleaseQuests);
        _world.Wait();
        var (coins, had) = (menus.Player.resourceProgression, menus.Player.resourceProgression.GetResourceAmount(ResourceType.hreCurrency));
        Action<IPurchaseResult>? answer = null;
        // Chests are made to depend on the server, so that the purchase stays open until its
        // answer comes.
        RefusalTests.Change<IOnlineFeatureDecider>(page, nameof(IOnlineFeatureDecider.IsChestOnlineOnly), true);
        // Stands in for the server's side of a purchase: it keeps the callback for later, takes
        // all coins at once and reports that the purchase has begun. Null leaves any other
        // question to the real progression.
        page.MadeUp.Answer<IProductProgression>((question, arguments) =>
        {
            if (question != nameof(IProductProgression.PurchaseProduct)) return null;
            answer = arguments.OfType<Action<IPurchaseResult>>().Single();
            coins.SetResourceLocally(ResourceType.hreCurrency, 0);
            return true;
        });
        var before = LookOfChest();
        _world.Tap("UI/LegendaryEvent_Chest_Open");
        _world.Tap(Pieces.TermOf(KalnLocalization.Ui.ShopProductWidget_FreeCost));
        // The coins are gone while the answer is awaited, and the button must show that.
        Assert.NotEqual(before, LookOfChest());
        // Long enough for the player to be told that it takes too long. The refusal then arrives
        // after that message.
        if (isLate) _world.Wait(16);
        // The coins are given back before the answer is sent, so the page can read the right
        // amount when it hears of the refusal.
        coins.SetResourceLocally(ResourceType.hreCurrency, had);
        answer!(new ErrorPurchaseResult());
        Assert.Equal(before, LookOfChest());
    }

    /// <summary>What came late is handed over above a page that was filled before.</summary>
    [Fact]
    public void CoinsThatComeLateCanBeSpentAtOnce()
    {
        var menus = new MilestoneEventsPage().Begin(MilestoneEventsPage.Release);
        _world.Wait();
        // Without coins the button shows that the chest cannot be paid, and this look is kept for
        // the comparison at the end.
        menus.Player.resourceProgression.SetResourceLocally(ResourceType.hreCurrency, 0);
        menus.Refresh();
        var before = LookOfChest();
        // A thousand coins that arrive through the inbox, as those of a purchase do that was
        // completed late.
        menus.Player.InboxProgression.AddInboxItemLocallyIfNotExistent(new DelayedRewardsInboxItem
        {
            id = new("late"), type = nameof(InboxItemType.delayedRewards), source = DelayedRewardsSource.Purchase,
            rewards = [new() { type = RewardType.Resource, resourceCategory = ResourceCategory.Global, id = nameof(ResourceType.hreCurrency), amount = 1000 }],
        });
        menus.viewCommandExecutor.ShowIfNeededInboxItems(null);
        _world.Wait();
        _world.Tap("UI/UI_Message_Popup_Button_Okay");
        // Goes on until both the chest screen and the reward popup are closed, with 40 taps at
        // most, since the coins may be shown in either.
        for (var taps = 0; taps < 40 && !(menus.chestScreen.Get()!.IsHidden() && menus.rewardPopup.Get()!.IsHidden()); taps++)
        {
            EventRouter.TapAt(new(270, 9));
            _world.Wait(0.5f);
        }
        // The test does not refresh the menus after the handover, so the page below has to have
        // learned of the coins itself.
        Assert.NotEqual(before, LookOfChest());
    }

    /// <summary>
    /// The colours of the labels on the chest's button tell whether it can be paid, without the
    /// tests knowing which colours these are. Single fails unless exactly one such button is there.
    /// </summary>
    private static string LookOfChest() => string.Join(", ", Taps.Buttons("UI/LegendaryEvent_Chest_Open").Single().GetInChildren<TextLabel>().Select(it => it.Color));

    /// <summary>Also where an older one is known: its places are not those of today.</summary>
    [Theory, InlineData(MilestoneEventsPage.ReleaseQuests), InlineData(MilestoneEventsPage.Ranking)]
    public void ARankingThatDidNotComeIsAskedForAgainByATap(string before)
    {
        MilestoneEventsPage page = new();
        var menus = page.Begin(before);
        // The menus are closed first, so that the page is opened anew while the server refuses.
        menus.HideAllMenus();
        page.MadeUp.Server.Mood = ServerMood.Refuses;
        Do(() => menus.viewCommandExecutor.ToHeroReleaseEvent(true, forceShowLeaderboardTab: true));
        // Nobody knows yet which chest the player's place will bring.
        SceneObject.FindAll<HeroReleaseEventWeeklyProgressWidget>().Single().HandleOnNextTierRewardTapped();
        // Without a ranking there is no reward to show for the next place, so the tap must neither
        // throw nor open a popup.
        Assert.False(menus.IsPopupOpen);
        page.Player.Services.Settle();
        _world.Wait();
        // The server answers again from here on, but nothing is asked until the message on the
        // page is tapped.
        page.MadeUp.Server.Mood = ServerMood.Answers;
        EventRouter.TapAt(SceneObject.FindAll<Localize>().First(it => it.ActiveAndEnabled && it.Term == "UI/LiveEventLeaderboard_Missing").Label.RectTransform.OnScreen().Center);
        page.Player.Services.Settle();
        _world.Wait();
        // All three of the first places are there, so the new ranking has really arrived.
        Assert.Equal(3, SceneObject.FindAll<LiveEventLeaderboardTop3Widget>().Count(it => it.ActiveAndEnabled));
    }

    /// <summary>Questions may stay open until their event is over or the merchant has other goods, and popups until nothing is left to tell.</summary>
    [Theory, InlineData("road", true), InlineData("road", false), InlineData("merchant", true), InlineData("merchant", false)]
    public void WhatIsOverBeforeTheAnswerCostsNothing(string question, bool isTappedAtOnce)
    {
        ShopScreenPage page = new();
        var menus = page.Begin(ShopScreenPage.Rich);
        MadeUpPlayer.BeginLiveEvent(page.Player, "linearHero");
        _world.Wait();
        if (question == "road") menus.viewCommandExecutor.ShowRefillLinearHeroEventTokensWithGemsConfirmationPopup(() => { });
        else menus.viewCommandExecutor.ShowReplaceShopMerchantOffersConfirmationPopup(menus.Player.productsProgression.GetMerchantIdFromDisplayLocation("merchant"), menus.shop.Get()!.Transform);
        _world.Wait();
        var (popup, gems) = (menus.genericMessagePopup.Get()!, menus.Player.resourceProgression.GetResourceAmount(ResourceType.gems));
        // The place of the button is remembered before time passes. The tap then hits the same
        // spot, also when the popup has changed by then.
        var pay = popup.GetInChildren<Irrevocable>().Single().RectTransform.OnScreen().Center;
        // A week is enough for both cases: the road's event is over and the merchant has other
        // goods.
        page.Player.Travel(TimeSpan.FromDays(7));
        // Without this wait the popup has had no time to notice the change, so the check has to be
        // made when the button is tapped. With it the popup may already have changed by itself.
        if (!isTappedAtOnce) _world.Wait(2);
        EventRouter.TapAt(pay);
        // The gems were counted before the journey, so any payment for what is over would show
        // here.
        Assert.Equal(gems, menus.Player.resourceProgression.GetResourceAmount(ResourceType.gems));
        Assert.Contains(popup.GetInChildren<Localize>(), it => it.Term.EndsWith("Popup_Over", StringComparison.Ordinal));
    }

    /// <summary>
    /// A player starts the game three times from the same folder, with the right clock, with one
    /// that is 14 days ahead, and with the right one again. The current event must survive the
    /// middle visit, and the later event that it found must not remain.
    /// </summary>
    [Fact]
    public void AClockThatWasAheadEndsNoEventAndAnnouncesNoneForWeeks()
    {
        var (content, folder, now) = (GameContent.Load(Path.GetDirectoryName(ContentFolder.Of("game"))!), Directory.CreateTempSubdirectory("kaln-clock").FullName, default(DateTime));
        // Server time is asked for as a timestamp in milliseconds and all other times as a date.
        // Both read the variable at the time of the question, so changing it moves the clock of a
        // player who already exists.
        var time = Answers.Create<KalnCore.ITimeSource>((question, _) => question == nameof(KalnCore.ITimeSource.GetServerTime) ? KalnCore.DateTimeExtensions.ToMillisecondTimestamp<KalnCore.Server>(now) : now);
        // The spread runs the three visits in order and completes them before anything is
        // compared, which matters because each one builds on the files of the last.
        List<string>[] seen = [.. new[] { 0, 14, 0 }.Select(daysAhead =>
        {
            now = new DateTime(2026, 12, 30, 9, 0, 0, DateTimeKind.Utc).AddDays(daysAhead);
            // A new player on the same folder stands for a restart of the game: what the last one
            // kept is all that carries over.
            LocalPlayer player = new(content, folder, new(Time: time));
            player.Progression.LiveEventsProgression.FetchAllLiveEvents();
            player.Services.Settle();
            // Writes the progress down, so that the next visit finds the events of this one.
            player.Keep();
            return player.Data.liveEvents.liveEvents.ConvertAll(it => it.liveEventId.GetStringValue()!);
        })];
        // Deleted before the comparisons, so the folder is also gone when one of them fails.
        Directory.Delete(folder, true);
        Assert.Contains("heroRelease_20261229", seen[0]);
        Assert.Contains("linearHero_20270112", seen[1]);
        Assert.Contains("heroRelease_20261229", seen[2]);
        // The event from the visit ahead of time would not begin for almost two weeks, so it must
        // have been dropped again.
        Assert.DoesNotContain("linearHero_20270112", seen[2]);
    }

    /// <summary>The test does not wait for what is asked then.</summary>
    private void Do(Action action) => _world.Begin(() =>
    {
        // The action itself runs to its end here. Only what it opened can still be waiting, so a
        // finished task is handed back.
        action();
        return Task.CompletedTask;
    });
}
