/*
 * Plays through the battle pass with simulated taps and direct commands, then compares the
 * progression model with what the screen shows. Each test opens a prepared state with
 * BattlePassesPage.Begin and usually lets the world run before it acts, because popups and rewards
 * need time to appear. The pass model comes from the same player the menus use, so a claim made on
 * the screen can be read from the model at once. Tests of an unanswered claim first make rewards
 * online only or silence the server, then wait long enough for the game to give up. TapReward and
 * GetWords find widgets by position or by button term.
 */
using Engine;
using KalnCore;
using KalnMeta;
using RewardStatus = KalnClient.BattlePassTieredRewardWidgetData.RewardStatus;
using TrackType = KalnClient.ClaimBattlePassRewardCommand.ClaimBattlePassTrackType;

namespace KalnClient.Tests;

public sealed class BattlePassScreenTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so no case inherits menus or
    /// player data through this field.
    /// </summary>
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    [Fact]
    public void EachTierPaysOnceAndClosedLanesPayNothing()
    {
        var menus = new BattlePassesPage().Begin(BattlePassesPage.Climbing);
        _world.Wait();
        menus.Player.BattlePassProgression.TryGetModelOfCurrentlyActiveEvent(out var pass);
        // Both later counts are measured against these 6: one successful claim leaves 5, and
        // neither the repeated tap nor the closed lane may change that.
        var waiting = pass!.GetAmountOfClaimableRewards();
        Assert.Equal(6, waiting);
        Assert.NotNull(menus.viewCommandExecutor.GetBattlePassScreenIfVisible());
        Assert.Null(menus.viewCommandExecutor.GetSeasonalEventScreenIfVisible());

        TapReward(0);
        Assert.Equal((waiting - 1, true), (pass.GetAmountOfClaimableRewards(), pass.GetNormalTieredProgressRewardModels()[0]!.IsClaimed()));
        // The same reward is tapped again, then its neighbour in the premium lane, which this
        // player has not opened.
        TapReward(0);
        TapReward(1);
        // The reward explains itself, and what opens it is told where it can be had.
        Assert.Contains(SceneObject.FindAll<MessageFlyout>(), it => it.ActiveAndEnabled && it.Text.Term == "UI/BattlePass_Claim_GetPremium_Flyout" && it.IsAbout(Taps.Buttons("UI/BattlePass_Title").Single().RectTransform));
        Assert.Equal((waiting - 1, false), (pass.GetAmountOfClaimableRewards(), pass.GetPremiumTieredProgressRewardModels()[0]!.IsClaimed()));
    }

    /// <summary>The premium pass is asked for by itself, as only the one after it stands on a shelf.</summary>
    [Theory, InlineData(1), InlineData(2)]
    public void SeveralPassesAreChosenOnTheirShelf(int goods)
    {
        BattlePassesPage page = new();
        var menus = page.Begin(BattlePassesPage.Climbing);
        _world.Wait();
        var place = menus.Player.BattlePassProgression.GetModelOfCurrentlyVisibleEvent()!.GetBattlePassShopDisplayLocation()!;
        var product = Assert.Single(menus.Player.productsProgression.GetVisibleProductsInDisplayLocation(place));
        // The one real product is repeated, so the two cases differ only in how many goods the
        // shelf holds, not in what they are.
        RefusalTests.Change<IProductProgression>(page, nameof(IProductProgression.GetVisibleProductsInDisplayLocation), Enumerable.Repeat(product, goods).ToList());
        menus.battlePassScreen.Get()!.HandleOnLockedPremiumQuestPressed();
        _world.Wait();
        // Exactly one of the two popups may be open: one product gives (true, false), two give
        // (false, true).
        Assert.Equal((goods == 1, goods == 2), (!menus.interstitialPopup.Get()!.IsHidden(), !menus.shopPopup.Get()!.IsHidden()));
    }

    [Theory]
    [InlineData(BattlePassesPage.Climbing, false), InlineData(BattlePassesPage.Starter, false), InlineData(BattlePassesPage.Endless, true)]
    public void OneTapCollectsAllThatWaitsInOpenLanes(string state, bool hasPremium)
    {
        var menus = new BattlePassesPage().Begin(state);
        _world.Wait();
        menus.Player.BattlePassProgression.TryGetModelOfCurrentlyActiveEvent(out var pass);
        // Only a rise in gold is checked later, so the size of the rewards can change without
        // breaking the test.
        var gold = menus.Player.resourceProgression.GetResourceAmount(ResourceType.gold);
        _world.Tap("UI/Inbox_ClaimAll");
        // Nothing may be left to claim, yet a closed premium lane must stay untouched. A tier can
        // have no premium reward; its null entry then counts as not claimed.
        Assert.Equal((0, hasPremium), (pass!.GetAmountOfClaimableRewards(), pass.GetPremiumTieredProgressRewardModels().Any(it => it?.IsClaimed() == true)));
        Assert.True(menus.Player.resourceProgression.GetResourceAmount(ResourceType.gold) > gold);
        _world.Tap("UI/RewardPopup_Continue");
        Assert.True(menus.rewardPopup.Get()!.IsHidden());
        Assert.Empty(Taps.Buttons("UI/Inbox_ClaimAll"));
    }

    [Fact]
    public void CollectingAllEndsWhereAServerIsSilent()
    {
        var menus = new BattlePassesPage().Begin(BattlePassesPage.Climbing);
        _world.Wait();
        ((OnlineFeatureDecider)menus.Player.OnlineFeatureDecider).UpdateConfig(
            new() { features = new() { [OnlineFeature.TieredProgressReward] = new() { onlineOnlyConditions = new() { [OnlineOnlyCondition.Always] = null! } } } }, new());
        // Rewards have just been made online only, after the screen was up, so collecting now
        // depends on an answer that does not come.
        _world.Tap("UI/Inbox_ClaimAll");
        // A reward popup may lie over the loading popup at this point, and it is closed only if it
        // is there. The loading popup must be open in either case.
        if (!menus.rewardPopup.Get()!.IsHidden()) _world.Tap("UI/RewardPopup_Continue");
        Assert.False(menus.loadingPopup.Get()!.IsHidden());
        // Sixteen seconds outlast the wait for an answer. The loading popup then gives way to a
        // message, and once that is confirmed no popup may remain.
        _world.Wait(16);
        _world.Tap("UI/UI_Message_Popup_Button_Okay");
        Assert.False(menus.IsPopupOpen);
    }

    [Fact]
    public void RoundsOfTheLastTierPayOneAfterTheOther()
    {
        var menus = new BattlePassesPage().Begin(BattlePassesPage.Endless);
        menus.Player.BattlePassProgression.TryGetModelOfCurrentlyActiveEvent(out var pass);
        var last = pass!.GetNormalTieredProgressRewardModels()[^1]!;
        // The amount is noted before the first claim and after each of the two, which gives 3, 2,
        // 1: a claim takes one round, not all that wait.
        List<int> pending = [last.GetPendingEndlessAmount()];
        for (var round = 0; round < 2; round++)
        {
            // Levels count from one while the list counts from zero, so the level of the last tier
            // equals the number of tiers.
            menus.viewCommandExecutor.ClaimBattlePassReward(
                TrackType.Normal, (Level)pass.GetNormalTieredProgressRewardModels().Count, menus.battlePassScreen.Get()!.Transform, _ => { });
            pending.Add(last.GetPendingEndlessAmount());
        }
        Assert.Equal([3, 2, 1], pending);
    }

    [Fact]
    public void RoundsOfTheLastTierWaitForEarlierOnesWhereTheOrderCounts()
    {
        new BattlePassesPage().Begin(BattlePassesPage.Endless).Player.BattlePassProgression.TryGetModelOfCurrentlyActiveEvent(out var pass);
        var (last, track) = (pass!.GetNormalTieredProgressRewardModels()[^1]!, pass.GetNormalTieredProgressLiveEventProgressionDataComponent()!);
        // With no index marked as claimed, all earlier tiers are open. That alone does not hold
        // the last one back; only the flag set below does.
        track.claimedIndices.Clear();
        Assert.Equal(RewardStatus.Collectable, BattlePassTieredRewardsContainer.GetRewardStatus(last, TrackType.Normal, isUnlocked: true));
        // The component is the one the reward models read, so the changed flag shows in the very
        // next status.
        track.mustClaimInOrder = true;
        Assert.Equal(RewardStatus.NotCollectableBecausePreviousRewardNotCollected, BattlePassTieredRewardsContainer.GetRewardStatus(last, TrackType.Normal, isUnlocked: true));
    }

    [Fact]
    public void WhoeverGetsNoAnswerCanGoOn()
    {
        var menus = new BattlePassesPage().Begin(BattlePassesPage.Climbing);
        _world.Wait();
        menus.Player.BattlePassProgression.TryGetModelOfCurrentlyActiveEvent(out var pass);
        ((OnlineFeatureDecider)menus.Player.OnlineFeatureDecider).UpdateConfig(
            new() { features = new() { [OnlineFeature.TieredProgressReward] = new() { onlineOnlyConditions = new() { [OnlineOnlyCondition.Always] = null! } } } }, new());
        var tiers = pass!.GetNormalTieredProgressRewardModels();
        // The index counts from zero and the command takes a level from one. If the first
        // online-only tier has index 2, two tiers are claimed beforehand and level 3 is asked for.
        var tier = tiers.ToList().FindIndex(it => it!.IsRewardOnlineOnly());
        // Earlier tiers are claimed on the model itself, without the command, so that none of them
        // stands before the one under test.
        foreach (var earlier in tiers.Take(tier)) earlier!.Claim(null);
        var answers = 0;
        menus.viewCommandExecutor.ClaimBattlePassReward(TrackType.Normal, (Level)(tier + 1), menus.battlePassScreen.Get()!.Transform, _ => answers++);
        // Directly after the command the player sees the loading popup and the callback has not
        // run. Counting the answers, instead of keeping a flag, also shows at the end that it ran
        // only once.
        Assert.Equal((false, 0), (menus.loadingPopup.Get()!.IsHidden(), answers));
        _world.Wait(16);
        Assert.True(menus.loadingPopup.Get()!.IsHidden());
        _world.Tap("UI/UI_Message_Popup_Button_Okay");
        Assert.Equal(1, answers);
    }

    [Fact]
    public void AQuestOfThePassIsCollectedAndGoes()
    {
        var menus = new BattlePassesPage().Begin(BattlePassesPage.Quests);
        _world.Wait();
        menus.Player.BattlePassProgression.TryGetModelOfCurrentlyActiveEvent(out var pass);
        // The uncapped value is taken, so that points beyond a limit would still show as a change.
        var points = pass!.GetNormalTieredProgressRewardsProgress()!.UncappedProgression;
        _world.Tap("UI/QuestScreen_Claim");
        // From the quest to the road
        Assert.Single(SceneObject.FindAll<AttractedParticles>(), it => it.GetInParents<BattlePassScreen>(true) != null);
        Assert.Equal(0, pass.GetAmountOfClaimableQuests());
        Assert.Empty(Taps.Buttons("UI/QuestScreen_Claim"));
        Assert.NotEqual(points, pass.GetNormalTieredProgressRewardsProgress()!.UncappedProgression);
    }

    [Fact]
    public void QuestsThatMoveMeanwhileShowIt()
    {
        var menus = new BattlePassesPage().Begin(BattlePassesPage.Quests);
        _world.Wait();
        Assert.Single(Taps.Buttons("UI/QuestScreen_Claim"));
        var quests = (QuestProgression)menus.Player.questProgression;
        // A second quest is completed behind the open screen. Its claim button has to appear
        // without the screen being opened again, which makes two.
        quests.AppliedAnUpgrade();
        quests.ClaimQuestChanges();
        _world.Wait();
        Assert.Equal(2, Taps.Buttons("UI/QuestScreen_Claim").Count());
    }

    [Theory]
    [InlineData(BattlePassesPage.Climbing, "Battle Pass Title", 400)]
    [InlineData(BattlePassesPage.Starter, "Battle Pass Starter Button Title", 200)]
    public void WhoeverPaysForALaneHasIt(string state, string name, int price)
    {
        var menus = new BattlePassesPage().Begin(state);
        _world.Wait();
        List<string> faults = [];
        // Errors that are only logged are gathered here, so that the check after the second
        // purchase can fail on them.
        _world.Logged += (kind, text, _) =>
        {
            if (kind is LogKind.Error or LogKind.Exception) faults.Add(text);
        };
        var gems = menus.Player.resourceProgression.GetResourceAmount(ResourceType.gems);
        menus.Player.BattlePassProgression.TryGetModelOfCurrentlyActiveEvent(out var pass);
        // GetWords leaves out empty labels, so the button must show just these two texts, name
        // first.
        Assert.Equal([name, $"{price}"], GetWords("UI/BattlePass_Title"));
        _world.Tap("UI/BattlePass_Title");
        _world.Tap("Buy");
        // The question shows what is bought.
        Assert.Single(menus.confirmShopPurchaseWithTextPopup.Get()!.GetInChildren<RewardWidget>());
        _world.Tap("UI/ShopProductWidget_FreeCost");
        _world.Wait(2);
        Assert.True(pass!.HasUnlockedPremium());
        Assert.Equal(gems - price, menus.Player.resourceProgression.GetResourceAmount(ResourceType.gems));
        // What follows buys the extra premium on top of the premium lane, which is checked for the
        // climbing pass only.
        if (state == BattlePassesPage.Starter) return;
        _world.Tap("UI/BattlePass_Title");
        Assert.False(pass.HasUnlockedExtraPremium());
        _world.Tap("UI/ShopProductWidget_FreeCost");
        _world.Wait(2);
        Assert.True(pass.HasUnlockedExtraPremium());
        Assert.Empty(faults);

        // Nobody can pay for it a second time.
        gems = menus.Player.resourceProgression.GetResourceAmount(ResourceType.gems);
        // This purchase goes straight to the progression and past the screen, so the refusal must
        // come from there. Unchanged gems show that nothing was charged.
        menus.Player.productsProgression.PurchaseProduct(new("buyDeluxePass"), new("battlePassDeluxe", null), null);
        Assert.Equal(gems, menus.Player.resourceProgression.GetResourceAmount(ResourceType.gems));
    }

    [Fact]
    public void WhoeverBuysAPassElsewhereIsLedToIt()
    {
        var menus = new BattlePassesPage().Begin(BattlePassesPage.Climbing);
        menus.Player.BattlePassProgression.TryGetModelOfCurrentlyActiveEvent(out var pass);
        // The pass screen is left first. Otherwise its being visible at the end would not prove
        // that the purchase led there.
        menus.viewCommandExecutor.ToHome(false);
        menus.viewCommandExecutor.ShowBattlePassPremiumPopup(pass!.GetPremiumProduct()!, () => { });
        _world.Wait();
        Assert.False(menus.navigation.IsScreenVisible(ScreenType.BattlePass));
        _world.Tap("Buy");
        _world.Tap("UI/ShopProductWidget_FreeCost");
        _world.Wait(2);
        Assert.True(pass.HasUnlockedPremium() && menus.navigation.IsScreenVisible(ScreenType.BattlePass));
    }

    [Fact]
    public void ThePassThatFollowsNeedNotWaitUntilTheOldOneIsGone()
    {
        BattlePassesPage page = new();
        var menus = page.Begin(BattlePassesPage.Climbing);
        menus.Player.BattlePassProgression.TryGetModelOfCurrentlyActiveEvent(out var pass);
        // Both time slots are built from one reading of the server time: the old pass ends after 5
        // seconds but stays visible for two days, and the next one starts after 6.
        var (old, end) = (menus.Player.LiveEventsProgression.GetLiveEvent(pass!.GetLiveEventId())!, menus.Player.TimeSource.GetServerTimeUtcAsDateTime());
        (old.activeTimeSlot, old.visibleUntil) = (old.activeTimeSlot with { end = end.AddSeconds(5) }, end.AddDays(2));
        // The new event shares the components of the old one and differs only in its id and times.
        page.Player.Data.liveEvents.liveEvents.Add(new() { liveEventId = new("next"), components = old.components, activeTimeSlot = new(end.AddSeconds(6), end.AddDays(9)), visibleUntil = end.AddDays(9) });
        menus.battlePassScreen.Get()!.Show();
        // Seven seconds on, the old pass is over and the next has begun, but the ending is still
        // announced. Another 17 seconds later the announcement must be gone, long before the old
        // pass stops being visible.
        page.Player.Travel(TimeSpan.FromSeconds(7));
        _world.Wait(2);
        Assert.True(HasEnded());
        page.Player.Travel(TimeSpan.FromSeconds(17));
        _world.Wait(2);
        Assert.False(HasEnded());

        static bool HasEnded() => SceneObject.FindAll<Localize>().Any(it => it.ActiveAndEnabled && it.Term == "UI/BattlePass_SeasonEnding_Title");
    }

    [Fact]
    public void TheLastChanceHasAPrice()
    {
        new BattlePassesPage().Begin(BattlePassesPage.LastChance);
        _world.Wait();
        Assert.Contains("200", GetWords("UI/BattlePass_LastChance_Buy"));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void WhoeverGivesThePassUpAndGoesElsewhereStaysThere(bool isLeft)
    {
        BattlePassesPage page = new();
        var menus = page.Begin(BattlePassesPage.LastChance);
        _world.Wait();
        // The server falls silent before the tap, so the request is still open while the player
        // may already have gone elsewhere.
        page.MadeUp.Server.Mood = ServerMood.IsSilent;
        _world.Tap("UI/BattlePass_LastChance_Finish");
        if (isLeft)
        {
            menus.battlePassLastChancePopup.Get()!.HandleOnCloseTapped();
            menus.viewCommandExecutor.ToInboxTab(true);
        }
        // The screen is noted after the player has or has not left. Whoever left must still be on
        // it six seconds later; whoever stayed must have been taken to another. The popup is
        // closed in both cases.
        var before = menus.navigation.GetCurrentScreen();
        _world.Wait(6);
        Assert.Equal((isLeft, true), (menus.navigation.GetCurrentScreen() == before, menus.battlePassLastChancePopup.Get()!.IsHidden()));
    }

    /// <summary>
    /// Single throws unless exactly one button carries the term, so a missing or doubled button
    /// fails here and not in a later comparison.
    /// </summary>
    private static IEnumerable<string> GetWords(string button) => Taps.Buttons(button).Single().GetInChildren<TextLabel>().Select(label => label.Text).Where(text => text.Length > 0);

    /// <param name="lane">Of the highest row that is seen.</param>
    private void TapReward(int lane)
    {
        // Y grows upwards on the screen, so the row with the largest centre is the top one. Its
        // rewards are then sorted from left to right, since the order of children need not match
        // what is seen; lane 0 is the leftmost.
        var row = SceneObject.FindAll<BattlePassTieredRewardWidget>().Where(it => it.ActiveAndEnabled).MaxBy(it => it.RectTransform.OnScreen().Center.Y)!;
        EventRouter.TapAt(row.GetInChildren<RewardWidget>().OrderBy(it => it.RectTransform.OnScreen().Center.X).ElementAt(lane).RectTransform.OnScreen().Center);
        _world.Wait(2);
    }
}
