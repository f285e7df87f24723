/*
 * Checks the counters that limit play: energy that grows with time, daily tokens for videos and
 * refills, and the XP track that pays out chests. Amounts are worked out from a stored number and
 * a server time stamp, so the tests simulate waiting by moving the stamp instead of sleeping. Most
 * of them drive a progression object and then inspect both its answers and the data object beneath
 * it. Shops, video players and the server are fakes that record calls and run callbacks
 * synchronously, which lets a test follow a purchase or a claim step by step.
 */
using KalnCore;

namespace KalnMeta.Tests;

public class PoolTests
{
    private static readonly IUserProgressionSave _save = Placeholder.Of<IUserProgressionSave>();

    /// <summary>
    /// Shared by the pool under test and the test itself, which shifts the stamp or reads the
    /// stored fields behind the pool's back.
    /// </summary>
    private readonly WavesBattleTokenProgressionData _data = new();
    private readonly Fake<IQuestEventHandler> _quests = Fake<IQuestEventHandler>.New();

    /// <summary>
    /// Builds a pool that held the stored amount the given number of seconds ago. A negative number
    /// puts the stamp in the future. One point grows per period, by default every 300 seconds.
    /// </summary>
    private WavesBattleTokenProgression Pool(int stored, double secondsAgo, int period = 300, int max = 100)
    {
        _data.SetEnergyAtServerTime(stored, max, TimeManager.ServerTimeUtc().AddSeconds(-secondsAgo));
        return new(_data, new() { wavesMaxStamina = max, wavesStaminaRegenerationTime = period, wavesStaminaRegenerationAmount = 1 }, _quests.Object, new TestLog());
    }

    /// <summary>
    /// The expected number is an index into the list of pools, which follows the order of the
    /// handler's constructor arguments. Both "stamina" and "campaign" lead to the first one.
    /// </summary>
    [Theory]
    [InlineData("stamina", 0), InlineData("campaign", 0), InlineData("lhe", 1), InlineData("leg", 2), InlineData("mow", 3), InlineData("pvp", 4), InlineData("waves", 5), InlineData("treasureBeach", 6)]
    [InlineData("survival", 7)]
    public void EnergyThatIsWonComesToItsOwnPool(string id, int expected)
    {
        var energy = Fake<IStaminaProgression>.New();
        // Arguments are evaluated from left to right, and each call of the local function appends
        // its pool, so reordering them below would shift the expected indexes.
        List<Fake> pools = [energy];
        StaminaRewardHandler handler = new(
            energy.Object, Of<ILinearHeroEventProgression, ILinearHeroEventBattleTokenProgression>(nameof(ILinearHeroEventProgression.GetBattleTokenProgression)),
            Of<ILegendaryEventProgression, IAbstractStaminaProgression>(nameof(ILegendaryEventProgression.GetStaminaProgression)),
            Of<IMachinesOfWarEventProgression, IAbstractStaminaProgression>(nameof(IMachinesOfWarEventProgression.GetStaminaProgression)),
            Of<IPvpProgression, IPvpBattleTokenProgression>(nameof(IPvpProgression.GetBattleTokenProgression)),
            Of<IWavesProgression, IWavesBattleTokenProgression>(nameof(IWavesProgression.GetBattleTokenProgression)),
            Of<ITreasureBeachProgression, ITreasureBeachBattleTokenProgression>(nameof(ITreasureBeachProgression.GetBattleTokenProgression)), new TestLog(),
            Of<ILiveEventsSurvivalModuleProgression, IAbstractStaminaProgression>(nameof(ILiveEventsSurvivalModuleProgression.GetStaminaProgression)),
            Fake<ISeasonalEventProgression>.New().On(nameof(ISeasonalEventProgression.GetLiveEventId), _ => new LiveEventId("e")).Object);
        handler.ApplyStaminaReward(Reward.ForRewardDto(new() { type = RewardType.Stamina, id = id, amount = 6 }));
        // The calls of all pools are gathered, so a reward that also reached a second pool would
        // fail the test.
        Assert.Equal([$"{expected} Add 6"], pools.SelectMany((pool, i) => pool.Calls.Select(call => $"{i} {call.Operation} {call.Arguments[0]}")));

        // Makes a fake pool, notes it in the list and returns a fake owner that hands it out for
        // the named operation.
        TOwner Of<TOwner, TPool>(string operation) where TOwner : class where TPool : class
        {
            var pool = Fake<TPool>.New();
            pools.Add(pool);
            return Fake<TOwner>.New().On(operation, _ => pool.Object).Object;
        }
    }

    /// <summary>
    /// The period is cut to whole minutes: 90 seconds count as 60, so 130 seconds give two points
    /// with 50 seconds to go, and 59 seconds count as none, so nothing grows. With 300, 869 seconds
    /// give two points and leave 31 seconds. A full pool has no wait.
    /// </summary>
    [Theory]
    [InlineData(10, 899 - 30, 300, 12, 31)]
    [InlineData(10, 901, 300, 13, 299)]
    [InlineData(10, 130, 90, 12, 50)]
    [InlineData(10, 9999, 59, 10, 0)]
    [InlineData(99, 9999, 300, 100, 0)]
    public void GrowsInWholeMinutesUpToTheMaximum(int stored, double secondsAgo, int period, int amount, double secondsToNext)
    {
        WavesBattleTokenProgression pool = Pool(stored, secondsAgo, period);
        Assert.Equal(amount, pool.GetCurrentAmount());
        // The last argument is a double and therefore a tolerance of five seconds, which absorbs
        // the time the test itself takes. An int would mean decimal places.
        Assert.Equal(secondsToNext, pool.TimeUntilNextIncrease().TotalSeconds, 5.0);
        Assert.Equal(amount < 100, pool.IsRegenerating());
    }

    /// <summary>Somebody has played with a clock that was ahead, and has set it right.</summary>
    [Theory]
    [InlineData(10, -90 * 24, 10), InlineData(2, -2, 2), InlineData(10, -0.01, 10)]
    [InlineData(-26000, 0, 0), InlineData(-10, 0.5, 0)]
    public void AClockThatWasAheadTakesNothingAway(int stored, double hoursAgo, int amount)
    {
        // A stamp in the future adds no growth and takes none away. A negative stock counts as it
        // is before the floor at 0: -10 plus 6 points from half an hour is -4, shown as 0.
        WavesBattleTokenProgression pool = Pool(stored, hoursAgo * 3600);
        Assert.Equal(amount, pool.GetCurrentAmount());
        Assert.True(pool.Spend(0)); // What costs nothing is always there.
        // One hour is 3600 / 300 = 12 points. Getting exactly these on top requires that the calls
        // above have already replaced a future stamp or a negative stock in the data.
        _data.countdownStartedAt -= TimeSpan.FromHours(1);
        Assert.Equal(amount + 12, pool.GetCurrentAmount());
    }

    /// <summary>Also from one that has grown full since somebody looked.</summary>
    [Theory, InlineData(100), InlineData(10)]
    public void GrowthBeginsWhenAFullPoolIsSpentFrom(int stored)
    {
        // Ten hours are 120 points, so the pool that held 10 is also capped at 100 by now.
        WavesBattleTokenProgression pool = Pool(stored, 36000);
        Assert.True(pool.Spend(20));
        // In the very moment of a tick there is nothing left until it.
        DateTime started = _data.countdownStartedAt -= TimeSpan.FromSeconds(1);
        // The countdown must start at the moment of spending. Had the old stamp been kept, the ten
        // hours behind it would refill the 20 points at once.
        Assert.Equal((80, true), (pool.GetCurrentAmount(), started > TimeManager.ServerTimeUtc().AddMinutes(-1)));
        Assert.Equal(20 * 300, pool.TimeUntilNextFullStamina().TotalSeconds, 5.0);
        Assert.True(pool.Spend(5));
        // A pool that is already growing keeps its countdown when spent from, so the progress
        // towards the next point is not lost.
        Assert.Equal((75, started), (pool.GetCurrentAmount(), _data.countdownStartedAt));
        Assert.False(pool.Spend(76));
        Assert.Equal(75, pool.GetCurrentAmount());
        // Only the two spends that succeeded reach the quests; the refused 76 does not.
        Assert.Equal(2, _quests.Calls.Count);
    }

    [Fact]
    public void WhatIsAddedMayGoBeyondTheMaximum()
    {
        WavesBattleTokenProgression pool = Pool(100, 0);
        pool.Add(30);
        Assert.Equal(130, pool.GetCurrentAmount());
        pool.Spend(10);
        // While the amount is above the configured 100, the temporary maximum comes down with it.
        // Once the amount drops below, as with 120 - 30 = 90, it rests at 100 again.
        Assert.Equal((120, 120), (pool.GetCurrentAmount(), _data.temporaryMaxEnergy));
        pool.Spend(30);
        Assert.Equal((90, 100), (pool.GetCurrentAmount(), _data.temporaryMaxEnergy));
        // Plain int addition would wrap to a negative number here, so the pool has to guard
        // against overflow.
        for (int i = 0; i < 3; i++) pool.Add(int.MaxValue);
        Assert.True(pool.GetCurrentAmount() > 100);
    }

    /// <summary>
    /// A stamp from before today, or of midnight itself, brings the amount back to 3, and so does
    /// one far in the future. One second after midnight counts as today and keeps the 1. A refill
    /// never lowers: the 5 from yesterday stay 5.
    /// </summary>
    [Theory]
    [InlineData(0, -1, 3)]
    [InlineData(0, 0, 3)]
    [InlineData(1, 1, 1)]
    [InlineData(5, -100, 5)]
    [InlineData(1, 90 * 86400, 3)]
    public void UsesOfADayAreThereAnewFromMidnightOn(int amount, int secondsAfterMidnight, int expected)
    {
        AdsTokenProgressionData data = new();
        AdsTokenProgression pool = new(data, _save, new() { maxTokens = 3 });
        data.SetAmountAtServerTime(amount, TimeManager.ServerTimeUtc().Date.AddSeconds(secondsAfterMidnight));
        Assert.Equal(expected, pool.GetCurrentAmount());
        Assert.InRange(pool.TimeUntilNextReset(), TimeSpan.Zero, TimeSpan.FromDays(1));
        // Spending down to zero also shows that a refill happens once: if the old stamp survived
        // the first spend, the tokens would keep coming back.
        for (int i = 0; i < expected; i++) Assert.True(pool.SpendDefaultAmount());
        Assert.False(pool.SpendDefaultAmount());
        Assert.Equal(0, pool.GetCurrentAmount());
    }

    [Fact]
    public void APoolKnowsWhatWasUsedSinceTheServerSpoke()
    {
        // 12 + 5 - 3 = 14. The temporary maximum stays at the 12 set here although the addition
        // goes past it, and the use counts the 3 consumed without setting the 5 added against
        // them.
        _data.SetEnergy(12, 10);
        _data.AddEnergy(5);
        _data.ConsumeEnergy(3);
        Assert.Equal(
            (14, 12, 100005, 3),
            (_data.GetEnergyWhenUpdated(), _data.GetTemporaryMaxStamina(), _data.GetAllowedEnergyUsageBeforeServerUpdate(), _data.GetEnergyUsedSinceServerUpdate()));
        // A player state with a missing or unreadable time is ignored as a whole, its amount
        // included. A readable one is taken as milliseconds since the Unix epoch, so "1000" is one
        // second after it.
        _data.SyncFromPlayerState(new() { currentAmount = 1 });
        Assert.Equal(14, _data.GetEnergyWhenUpdated());
        _data.SyncFromPlayerState(new() { currentAmount = 1, lastUpdatedThreshold = "soon" });
        Assert.Equal(14, _data.GetEnergyWhenUpdated());
        _data.SyncFromPlayerState(new() { currentAmount = 1, lastUpdatedThreshold = "1000" });
        Assert.Equal((1, DateTime.UnixEpoch.AddSeconds(1)), (_data.GetEnergyWhenUpdated(), _data.GetCountdownStartedAt()));
    }

    /// <summary>
    /// The index is the number of refills already used: 3 - 3 = 0 and 3 - 0 = 3, which is one past
    /// the highest configured index. More left than configured gives 0, not a negative index.
    /// </summary>
    [Theory, InlineData(3, 0), InlineData(0, 3), InlineData(7, 0)]
    public void TheNextRefillHasThePriceOfThoseBefore(int left, int expected)
    {
        StaminaShopProgressionData shop = new();
        // Without configured prices a reset must leave the stamp unset; the second reset, after
        // the configuration, fills the amount to 3.
        shop.Reset();
        Assert.Equal(default, shop.shopTokens.lastUpdateAt);
        shop.shopTokens.UpdateConfig([new("a"), new("b"), new("c")]);
        shop.Reset();
        Assert.Equal((3, 2), (shop.shopTokens.amount, shop.GetMaxConfiguredIndex()));
        shop.shopTokens.SetAmount(left);
        Assert.Equal(expected, shop.GetCurrentIndex());
    }

    [Fact]
    public void VideosCountWhenTheyWereWatched()
    {
        Fake<IAdsManager> manager = Fake<IAdsManager>.New().On(nameof(IAdsManager.IsVideoAvailable), _ => true);
        bool isWatched = false, isOnline = false;
        // Runs the second argument as the callback for a watched video and the third for one that
        // was broken off. Success is returned either way, as it only says that the video was
        // shown.
        manager.On(nameof(IAdsManager.ShowVideo), arguments =>
        {
            ((Action)arguments[isWatched ? 1 : 2]!).Invoke();
            return AdsAvailabilityResult.Success;
        });
        AdsProgression ads = new(
            manager.Object, new AdsProgressionData(), _save, Fake<IGameEventService>.New().On(nameof(IGameEventService.IsOnline), _ => isOnline).Object,
            Placeholder.Of<ITracking>(), new() { maxTokens = 1 });
        List<int> left = [];
        // Being offline is reported even though the manager has a video available.
        Assert.Equal(AdsAvailabilityResult.Offline, Show());
        isOnline = true;
        Assert.Equal(AdsAvailabilityResult.Success, Show());
        isWatched = true;
        // This works with a maximum of one token because the video broken off before it did not
        // use any.
        Assert.Equal(AdsAvailabilityResult.Success, Show());
        Assert.Equal(AdsAvailabilityResult.NotEnoughTokensLeft, Show());
        // The reward callback ran once and still saw 1, so the token is taken only after the
        // reward has been given.
        Assert.Equal([1], left);
        Assert.False(ads.IsAdAvailable());

        AdsAvailabilityResult Show() => ads.ShowDailyDealsVideo(() => left.Add(ads.GetAdsTokenProgression().GetCurrentAmount()), () => { }, null);
    }

    [Fact]
    public void EachRefillOfADayHasItsOwnPrice()
    {
        StaminaShopProgressionData data = new();
        Fake<IGameEventService> events = Fake<IGameEventService>.New();
        List<string> bought = [];
        bool isAffordable = true;
        // Stands in for the shop: it notes the price id and the video flag of a successful
        // purchase, and answers at once through the callback in the third argument.
        Fake<IProductProgression> shop = Fake<IProductProgression>.New()
            .On(nameof(IProductProgression.GetRegularShopProduct), arguments => new RegularShopProduct { productId = (QuillmarkProductId)arguments[0]! })
            .On(nameof(IProductProgression.PurchaseProduct), arguments =>
            {
                if (isAffordable) bought.Add($"{((QuillmarkProductId)arguments[0]!).GetStringValue()} {arguments[5]}");
                ((Action<IPurchaseResult>)arguments[2]!)(isAffordable ? new OfflinePurchaseResult([Reward.ForStamina("stamina", 60)]) : new ErrorPurchaseResult());
                return null;
            });
        StaminaShopProgression refills = new(
            data, _save, shop.Object, events.Object, [new("a"), new("b"), new("c"), new("d")], new() { maxAdViewsPerStaminaInterval = 2 });
        Assert.Equal(4, refills.GetRemainingRefills());
        Assert.Equal(60, Buy(isAd: true));
        // A second video straight after the first gives no reward, and the list below shows that
        // the shop recorded no purchase for it.
        Assert.Null(Buy(isAd: true));
        isAffordable = false;
        // A failed purchase must not move on to the next price: "b" is still the one bought
        // afterwards.
        Assert.Null(Buy(isAd: false));
        isAffordable = true;
        for (int i = 0; i < 3; i++) Assert.Equal(60, Buy(isAd: false));
        Assert.Null(Buy(isAd: false));
        Assert.Equal(["a True", "b False", "c False", "d False"], bought);
        // The server hears the index of the price, once for each successful purchase and not for
        // the failed one.
        Assert.Equal([0, 1, 2, 3], events.Calls.Where(call => call.Operation == nameof(IGameEventService.PurchaseStaminaTier)).Select(call => (int)call.Arguments[0]!));
        // With nothing left, the current product remains the last one instead of becoming null.
        Assert.Equal((0, "d"), (refills.GetRemainingRefills(), refills.GetCurrentProduct()!.productId.GetStringValue()));

        // Midnight has passed, and nobody has asked how many are left.
        data.shopTokens.lastUpdateAt -= TimeSpan.FromDays(2);
        // The check has to apply the daily refill by itself, since the stored amount is still 0
        // and no call has renewed it. The prices then begin again at "a".
        Assert.True(refills.CanPurchaseCurrentProduct());
        Assert.Equal(60, Buy(isAd: false));
        Assert.Equal("a False", bought[^1]);

        // Gives the amount of the reward, or null if the callback received none or was not called.
        int? Buy(bool isAd)
        {
            int? amount = null;
            refills.PurchaseCurrentProduct(new("shop", null), isAd, reward => amount = reward?.Amount);
            return amount;
        }
    }

    [Fact]
    public void EachLevelEndsWithAChest()
    {
        XpLevelWithChestProgressionData data = new();
        data.Reset();
        List<int> seeds = [];
        List<string> chests = [];
        // The track and the chest fake share this generator, so the fake draws from it while a
        // claim is under way.
        RandomGenerator random = new();
        TestLog log = new();
        XpLevelWithChestProgression track = new(
            data, MetaServices.Quiet with { Save = _save, Logger = log, Random = random }, LogTopic.Waves, Fake<IProductProgression>.New().On(nameof(IProductProgression.GetChestLootResult), arguments =>
            {
                chests.Add(((ChestId)arguments[1]!).GetStringValue()!);
                Assert.InRange(random.Next(0, 10), 0, 9);
                return LootResult.Empty();
            }).Object, seeds.Add);
        track.UpdateConfig([new() { xp = 100, chestId = new("c1") }, new() { xp = 150, chestId = new("c2") }, new() { xp = 200, chestId = new("c3") }]);
        Assert.False(track.HasPendingLevelUp());
        // XP is only stored here; levels are gained one per claim. 260 - 100 = 160 still covers
        // the 150 of the next level, and 160 - 150 leaves 10.
        track.AddXpLocally(260);
        Assert.Equal((260, true), (track.GetXpOfCurrentLevel(), track.HasPendingLevelUp()));
        track.ClaimPendingLevelUp();
        Assert.Equal((160, true), (track.GetXpOfCurrentLevel(), track.HasPendingLevelUp()));
        track.ClaimPendingLevelUp();
        // The accumulated need for level 3 is the sum of the two levels before it: 100 + 150 =
        // 250.
        Assert.Equal((10, false, 250), (track.GetXpOfCurrentLevel(), track.HasPendingLevelUp(), track.GetAccumulatedXpNeededForLevel(new(3))));
        // With 10 of 200 XP there is nothing to claim, so the call just logs a warning and changes
        // nothing.
        track.ClaimPendingLevelUp();
        track.AddXpLocally(1000);
        track.ClaimPendingLevelUp();
        // The previous claim took the last chest. Plenty of XP remains, but there is no further
        // level, so this too ends in a warning.
        track.ClaimPendingLevelUp();
        Assert.Equal(["c1", "c2", "c3"], chests);
        // One seed was handed out per opened chest; the two empty claims produced none.
        Assert.Equal((3, null, false), (seeds.Count, track.GetXpNeededForLevelUp(), track.HasNextLevel()));
        Assert.Equal(2, log.Lines.Count(line => line == "Warning ClaimPendingLevelUp: No pending level up"));
    }

    [Fact]
    public void ANewPlayerHasAllVideosAndRefillsOfTheDayOnce()
    {
        GameConfigDto config = new() { globalValues = new() { ads = new() { maxTokens = 3 } }, shop = new() { staminaShopTiers = [new("a"), new("b")] } };
        AdsProgressionData videos = new();
        StaminaShopProgressionData refills = new();
        // The first round fills the new data from the configuration and then empties it. The
        // second must leave the zeros alone, otherwise each migration would hand out the day's
        // videos and refills again.
        for (int i = 0; i < 2; i++)
        {
            videos.MigrateIfNeeded(config);
            refills.MigrateIfNeeded(config);
            Assert.Equal(i == 0 ? (3, 2) : (0, 0), (videos.GetAdsTokenProgressionData().GetAmount(), refills.shopTokens.amount));
            videos.GetAdsTokenProgressionData().SetAmount(0);
            refills.shopTokens.SetAmount(0);
        }
    }
}
