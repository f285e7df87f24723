/*
 * Checks which badge state, a level with an amount, ImprovementCalculator derives from a player's
 * progress. The constructor wires one calculator to fakes of the progression interfaces; a test
 * then sets what the fakes answer, asks the calculator and compares, often changing an answer and
 * asking again. xUnit builds a new instance for every test case, so the fakes, the purse and the
 * seen marks start fresh each time. A state for a unit's upgrade can outlive a change in the
 * fakes, which is why some tests call Invalidate before they expect a new answer.
 */
using KalnBattle;
using KalnCore;
using static KalnMeta.ImprovementLevel;

namespace KalnMeta.Tests;

public class ImprovementCalculatorTests
{
    private readonly Purse _purse = [];
    private readonly Fake<IUnitProgression> _units = Fake<IUnitProgression>.New();
    private readonly Fake<IUpgradeProgression> _upgrades = Fake<IUpgradeProgression>.New();
    private readonly Fake<IQuestProgression> _quests = Fake<IQuestProgression>.New();
    private readonly Fake<IFeatureUnlocker> _features = Fake<IFeatureUnlocker>.New();
    private readonly Fake<IProductProgression> _products = Fake<IProductProgression>.New();
    private readonly Fake<ICampaignProgressions> _campaigns = Fake<ICampaignProgressions>.New();
    private readonly Fake<ISummoningPortalEventProgression> _portals = Fake<ISummoningPortalEventProgression>.New();
    private readonly Fake<IAdsProgression> _ads = Fake<IAdsProgression>.New();
    private readonly Fake<IGuildWarProgression> _guildWar = Fake<IGuildWarProgression>.New();
    private readonly Fake<IGuildWarPreparationPhaseProgression> _preparation = Fake<IGuildWarPreparationPhaseProgression>.New();
    /// <summary>
    /// Holds what the player has already looked at, as the joined keys that the constructor's
    /// answer for Has builds. Tests add to it after the calculator exists, which works because the
    /// set is read on every call.
    /// </summary>
    private readonly HashSet<string> _seen = [];
    private readonly ImprovementCalculator _badges;

    public ImprovementCalculatorTests()
    {
        // The feature's name and its optional string array become one key joined by spaces:
        // "GuildWar" with ["7"] is looked up as "GuildWar 7", and without an array the name stands
        // alone. A test that adds a mark has to spell it exactly so.
        _features.On(nameof(IFeatureUnlocker.Has), arguments => _seen.Contains(string.Join(" ", [arguments[0], .. arguments.ElementAtOrDefault(1) as string[] ?? []])));
        _badges = new(
            TestFeatures.With(
                _units.Object, _upgrades.Object, _quests.Object, _features.Object,
                _purse.Fake.Object, _products.Object, _campaigns.Object,
                _ads.Object, _guildWar.Object,
                new SharedGuildWarsStateFetcher(Placeholder.Of<IGuildWarPhaseProgression>(), _preparation.Object),
                _portals.Object),
            showAds: true);
    }

    /// <summary>
    /// Makes the named members of the feature fake answer true whatever their arguments. Names come
    /// from nameof, so renaming an interface member breaks the build instead of leaving a feature
    /// silently locked.
    /// </summary>
    private void Unlock(params string[] features)
    {
        foreach (string feature in features) _features.On(feature, _ => true);
    }

    /// <summary>
    /// Equal levels add up (2 and 3 green make 5), while a higher level drops the lower one's
    /// amount: 4 yellow and 1 green make 1 green, not 5. Both orders are asserted because states
    /// are combined in whatever order they are found.
    /// </summary>
    [Theory]
    [InlineData(Green, 2, Green, 3, Green, 5)]
    [InlineData(Yellow, 4, Green, 1, Green, 1)]
    [InlineData(None, 0, Red, 2, Red, 2)]
    public void TheHighestLevelCounts(ImprovementLevel a, int amountOfA, ImprovementLevel b, int amountOfB, ImprovementLevel level, int amount)
    {
        Assert.Equal(new(level, amount), new ImprovementState(a, amountOfA).Combine(new(b, amountOfB)));
        Assert.Equal(new(level, amount), new ImprovementState(b, amountOfB).Combine(new(a, amountOfA)));
    }

    [Fact]
    public void AnUpgradeServesOneSlotAtATime()
    {
        int held = 1;
        _upgrades.On(nameof(IUpgradeProgression.GetAmount), _ => held);
        // Slots 0 and 2 want the same piece "a", and slot 1 is already filled. This lets the test
        // tell a count per piece from a count per slot.
        _units.On(nameof(IUnitProgression.GetUpgradesForUnit), _ => new List<UnitUpgrade> { new() { UpgradeId = "a" }, new() { UpgradeId = "b", Applied = true }, new() { UpgradeId = "a" } })
            .On(nameof(IUnitProgression.CanUpgradeBeApplied), _ => OperationRequirements.MissingExtraRequirements);
        // With one "a" held, slot 0 claims it and slot 2 stays empty; with two held, slot 2 gets
        // its own badge.
        Assert.Equal((new(Red, 1), default), (_badges.GetForUnitUpgrade("hero", 0), _badges.GetForUnitUpgrade("hero", 2)));
        held = 2;
        Assert.Equal(new ImprovementState(Red, 1), _badges.GetForUnitUpgrade("hero", 2));
        held = 0;
        // Nothing is held any more, yet the red badge must stay: the computed state is kept until
        // Invalidate. An empty state is not held on to in this way, as slot 2 turned red above
        // without that call.
        Assert.Equal(new ImprovementState(Red, 1), _badges.GetForUnitUpgrade("hero", 2));
        _badges.Invalidate();
        Assert.Equal(default, _badges.GetForAllUnitUpgrades("hero"));
    }

    /// <summary>The number on the menu is what adding up the heroes' cards brings.</summary>
    [Fact]
    public void APieceThatSeveralHeroesWantCountsForEach()
    {
        _upgrades.On(nameof(IUpgradeProgression.GetAmount), _ => 1);
        _units.On(nameof(IUnitProgression.GetUnlockedUnitIds), _ => new List<string> { "a", "b", "c" })
            .On(nameof(IUnitProgression.GetUpgradesForUnit), _ => new List<UnitUpgrade> { new() { UpgradeId = "shared" } })
            .On(nameof(IUnitProgression.CanUpgradeBeApplied), _ => OperationRequirements.Ready)
            .On(nameof(IUnitProgression.HasBetterItemAvailable), arguments => (ItemSlot)arguments[1]! == ItemSlot.Slot1);
        // Three heroes bring two each: one for the shared piece, though a single one is held, and
        // one for the better item in Slot1. That makes 3 * 2 = 6, so pieces are not shared out
        // between heroes as they are between the slots of one hero.
        Assert.Equal(new ImprovementState(Green, 6), _badges.GetForAllUnits());
    }

    [Fact]
    public void AnUpgradeIsWorthWhatTheBestHeroCanDoWithIt()
    {
        Dictionary<string, OperationRequirements> answers = new() { ["a"] = OperationRequirements.MissingExtraRequirements, ["b"] = OperationRequirements.MissingResources, ["c"] = OperationRequirements.Ready };
        List<string> owned = ["a", "b"];
        // Here the fake answers with a list, one entry per slot, and not with a single value as
        // for one slot. The ids are copied so that adding "c" later can't change a list already
        // handed out.
        _units.On(nameof(IUnitProgression.GetUnlockedUnitIds), _ => owned.ToList())
            .On(nameof(IUnitProgression.CanUpgradeBeApplied), arguments => new List<OperationRequirements> { answers[(string)arguments[0]!], answers[(string)arguments[0]!] });
        // Hero "a" would give red and "b" yellow, so yellow wins. Its amount is 1 although "b"
        // reports missing resources for two slots, whereas the two ready slots of "c" count as 2
        // green below.
        Assert.Equal(new ImprovementState(Yellow, 1), _badges.GetForUpgrade("u"));
        owned.Add("c");
        _badges.Invalidate();
        Assert.Equal(new ImprovementState(Green, 2), _badges.GetForUpgrade("u"));
    }

    [Fact]
    public void AnItemThatLacksOnlyDustIsQuiet()
    {
        Unlock(nameof(IFeatureUnlocker.HasUnlockedForge));
        // The fake returns this very list, so adding gold below changes the item's missing costs
        // without setting the answer again. Dust alone gives no badge; dust and gold together give
        // a yellow one.
        List<ResourceAmount> missing = [new(ResourceType.dust, 1)];
        var item = Fake<IItemModel>.New().On(nameof(IItemModel.CanUpgrade), _ => OperationRequirements.MissingResources)
            .On(nameof(IItemModel.MissingUpgradeCosts), _ => missing).On(nameof(IItemModel.CanAscend), _ => ItemAscensionStatus.ErrorItemNotAtMaxLevel);
        Assert.Equal(default, _badges.GetForEquippedItem(item.Object));
        missing.Add(new(ResourceType.gold, 1));
        Assert.Equal(new ImprovementState(Yellow, 1), _badges.GetForEquippedItem(item.Object));
        // Setting an answer again replaces the former one. An item that can't be upgraded any
        // further still gets a green badge when it can ascend.
        item.On(nameof(IItemModel.CanUpgrade), _ => OperationRequirements.Invalid).On(nameof(IItemModel.CanAscend), _ => ItemAscensionStatus.OK);
        Assert.Equal(new ImprovementState(Green, 1), _badges.GetForEquippedItem(item.Object));
    }

    /// <summary>
    /// Below ten tokens the single summon shows them all; from ten on it falls silent and the
    /// tenfold one shows how many times ten fit. So 25 tokens give 0 and 25 / 10 = 2, and the 5
    /// left over are not shown.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(7, 7, 0)]
    [InlineData(10, 0, 1)]
    [InlineData(25, 0, 2)]
    public void OneOfBothPortalsCalls(int tokens, int single, int ten)
    {
        (_purse["summoningToken"], _purse["specialSummoningToken"]) = (tokens, tokens);
        Assert.Equal((single, ten), (_badges.GetForSummoningPortal1().amount, _badges.GetForSummoningPortal10().amount));
        // The special portal has tokens as well but stays silent until an event is active, and
        // then follows the same rule as the regular one.
        Assert.Equal((0, 0), (_badges.GetForSpecialSummoningPortal1().amount, _badges.GetForSpecialSummoningPortal10().amount));
        _portals.On(nameof(ISummoningPortalEventProgression.HasAnyActivePortalEvent), _ => true);
        Assert.Equal((single, ten), (_badges.GetForSpecialSummoningPortal1().amount, _badges.GetForSpecialSummoningPortal10().amount));
    }

    [Fact]
    public void TheShopCallsForNewOffersAndFreeProducts()
    {
        // Of these four only the first can call: the others are sold out, cost something or are an
        // empty place.
        List<ShopProduct> merchant = [new MerchantShopProduct(), new MerchantShopProduct { purchasesLeft = 0 }, new MerchantShopProduct { costAmount = 1 }, new EmptyShopProduct()];
        // The old offer was unlocked just four seconds earlier and must already count as no longer
        // new, so the fresh one has to be unlocked at the moment of the test.
        OfferProduct fresh = new() { unlockedAt = TimeManager.ServerTimeUtc() }, old = new() { unlockedAt = TimeManager.ServerTimeUtc().AddSeconds(-4) }, video = new() { payWithAd = true };
        _products.On(nameof(IProductProgression.GetVisibleProductsInDisplayLocation), arguments => (string)arguments[0]! == "gold" ? new List<ShopProduct> { fresh, old, video } : merchant)
            .On(nameof(IProductProgression.ShouldShowGreenDotWhenNew), _ => true).On(nameof(IProductProgression.GetMerchantIdFromDisplayLocation), _ => "m");
        // Only the fresh offer counts, because the merchant is locked and no ad is available. Once
        // both are there, the free merchant product and the video product join it: 1 + 1 + 1 = 3.
        Assert.Equal(1, _badges.GetForShopTab().amount);
        Unlock(nameof(IFeatureUnlocker.HasUnlockedMerchant));
        _ads.On(nameof(IAdsProgression.IsAdAvailable), _ => true);
        Assert.Equal(3, _badges.GetForShopTab().amount);
    }

    [Fact]
    public void QuestsCallForRewardsAndForTheirLinks()
    {
        Unlock(nameof(IFeatureUnlocker.HasUnlockedQuestQuickLinks));
        // Quick links alone bring nothing while quests are locked. With quests unlocked, the
        // unseen quick links popup counts 1 but is no reward, so hasRewards stays false.
        Assert.Equal(default, _badges.GetForQuests(out _));
        Unlock(nameof(IFeatureUnlocker.HasUnlockedQuests));
        Assert.Equal((1, false), (_badges.GetForQuests(out bool hasRewards).amount, hasRewards));
        _seen.Add("QuestQuickLinksPopup");
        _quests.On(nameof(IQuestProgression.GetNumberOfFinishedRegularQuests), _ => 2).On(nameof(IQuestProgression.HasPendingQuestLevelUp), _ => true);
        // The popup has been seen and drops out; two finished quests and the pending level up make
        // 3. The tuple is evaluated from left to right, so hasRewards is set before it is read.
        Assert.Equal((3, true), (_badges.GetForQuests(out hasRewards).amount, hasRewards));
    }

    [Fact]
    public void ACampaignCallsForChestsAndUntilItWasSeen()
    {
        Unlock(nameof(IFeatureUnlocker.HasUnlockedCampaign));
        _campaigns.On(nameof(ICampaignProgressions.GetUnclaimedStarChestsAmount), _ => 2)
            .On(nameof(ICampaignProgressions.GetCampaigns), _ => new Dictionary<string, ICampaignProgression> { ["c1"] = Placeholder.Of<ICampaignProgression>() });
        // Two chests and one unseen campaign make 3. Asked for "c1" by its id after it was seen,
        // the button shows 0 although the fake still reports two chests, so chests belong to the
        // call without an id.
        Assert.Equal(3, _badges.GetForCampaignGameModeButton(CampaignType.Standard, null).amount);
        _seen.Add("Campaign " + CampaignAddress.GetUniqueCampaignId(CampaignType.Standard, "c1"));
        Assert.Equal((2, 0), (_badges.GetForCampaignGameModeButton(CampaignType.Standard, null).amount, _badges.GetForCampaignGameModeButton(CampaignType.Standard, "c1").amount));
    }

    /// <summary>Nobody could take such a badge away.</summary>
    [Theory]
    [InlineData(true, 1), InlineData(false, 0)]
    public void EventsCallOnlyForWhatCanBeCollectedThere(bool isThere, int amount)
    {
        LiveEventId id = new("event");
        // Rewards can be claimed in both cases; isThere changes only whether the place to claim
        // them is open. An amount of 0 therefore comes from the closed place and not from a lack
        // of rewards.
        _features.On(nameof(IFeatureUnlocker.HasUnlockedHomeScreenEvents), _ => true).On(nameof(IFeatureUnlocker.HasUnlockedCampaignEvent), _ => isThere)
            .On(nameof(IFeatureUnlocker.HasUnlockedHeroReleaseEvent), _ => isThere);
        var hunt = Fake<IHomeScreenEventProgression>.New().On(nameof(IHomeScreenEventProgression.GetVisibleLiveEvents), _ => new List<LiveEventId> { id })
            .On(nameof(IHomeScreenEventProgression.GetConfig), _ => new HomeScreenEventConfig(id, null, null, new())).On(nameof(IHomeScreenEventProgression.CanClaimEventPointReward), _ => true)
            .On(nameof(IHomeScreenEventProgression.GetLiveEventState), _ => isThere ? LiveEventState.Active : LiveEventState.Grace);
        var campaign = Fake<ICampaignEventProgression>.New().On(nameof(ICampaignEventProgression.GetLiveEventState), _ => LiveEventState.Active)
            .On(nameof(ICampaignEventProgression.CanClaimEventPointReward), _ => true);
        var pass = Fake<IBattlePassModel>.New().On(nameof(IBattlePassModel.CanFinishBattlePassManually), _ => true).On(nameof(IBattlePassModel.IsStarterBattlePass), _ => isThere);
        var quest = Fake<IQuestModel>.New().On(nameof(IQuestModel.Status), _ => QuestStatus.FinishedButNotClaimed);
        var release = Fake<IHeroReleaseEventProgression>.New().On(nameof(IHeroReleaseEventProgression.GetQuests), _ => new List<IQuestModel> { quest.Object })
            .On(nameof(IHeroReleaseEventProgression.GetUnclaimedRewards), _ => new List<LeaderboardRewardScheduleData>());
        ImprovementCalculator badges = new(TestFeatures.With(_features.Object, _products.Object, hunt.Object, campaign.Object, release.Object), showAds: false);
        Assert.Equal(
            (amount, amount, amount, amount),
            (badges.GetHomeScreenEvents().amount, badges.GetForCampaignEventGameModeButton().amount, badges.GetForManuallyFinishingBattlePass(pass.Object).amount, badges.GetForHeroReleaseEventGameModeButton().amount));
    }

    [Fact]
    public void GuildWarsCallOnceASeasonAndForAPlace()
    {
        Unlock(nameof(IFeatureUnlocker.HasUnlockedGuildWar));
        _guildWar.On(nameof(IGuildWarProgression.GetCurrentSeason), _ => 7);
        // The mark without a season must not silence the badge; only "GuildWar 7" does, so a new
        // season calls again.
        _seen.Add("GuildWar");
        Assert.Equal(1, _badges.GetForGuildWarsGameModeButton().amount);
        _seen.Add("GuildWar 7");
        Assert.Equal(0, _badges.GetForGuildWarsGameModeButton().amount);
        // During the preparation phase the badge calls even though the season was seen, until the
        // player has a war zone.
        _preparation.On(nameof(IGuildWarPreparationPhaseProgression.IsPreparationPhaseActive), _ => true);
        Assert.Equal(1, _badges.GetForGuildWarsGameModeButton().amount);
        _preparation.On(nameof(IGuildWarPreparationPhaseProgression.GetMyWarZone), _ => (new WarZoneDto(), 0, 0));
        Assert.Equal(0, _badges.GetForGuildWarsGameModeButton().amount);
    }
}
