/*
 * Checks ProductProgression, from what lies on the shelves to purchases, offers and merchants, and
 * then LocalMerchants, which answers merchant requests without a server. A test first fills _data,
 * _offers, _items or _purse and then calls Open, which builds the shop over fakes that go on
 * reading these fields, so later changes are seen as well. Time moves only when a test sets
 * _clock.Now, and what was scheduled runs only in _scheduler.Update, so both steps are needed, in
 * that order. Requests to the server are merely recorded by _events; Sent finds them again, and a
 * test plays the server by calling the callback among their arguments.
 */
using KalnCore;

namespace KalnMeta.Tests;

public class ProductProgressionTests
{
    private static readonly DateTime _start = new(2026, 5, 1, 12, 0, 0, DateTimeKind.Utc);

    /// <summary>
    /// Server time, client time and every environment's time come from the one Now, so the tests
    /// never see the clocks disagree.
    /// </summary>
    private sealed class Clock : ITimeSource
    {
        public DateTime Now = _start;

        public Timestamp<Milliseconds, Server> GetServerTime() => Now.ToMillisecondTimestamp<Server>();
        public DateTime GetServerTimeUtcAsDateTime() => Now;
        public DateTime CurrentClientTimeUtc() => Now;
        public DateTime GetCurrentTimeUtcAsDateTime<TEnv>() where TEnv : IEnvironment => Now;
    }

    /// <summary>
    /// Writes all three kinds of news into one list, so that a test can check their order across
    /// kinds as well as their numbers. A missing id leaves its place empty, which gives two spaces
    /// in a row.
    /// </summary>
    private sealed class Listener : IOfferRemovedListener, IOfferUpdatedListener, IOfferUnlockedListener
    {
        public readonly List<string> Heard = [];

        public void HandleOnOfferRemoved(OfferGUID? offerGUID, long updateId) => Heard.Add($"removed {offerGUID?.GetStringValue()} {updateId}");
        public void HandleOnOfferUpdated(OfferGUID? offerGUID, long updateId) => Heard.Add($"updated {offerGUID?.GetStringValue()} {updateId}");
        public void HandleOnOfferUnlocked(OfferGUID? offerGUID, long updateId) => Heard.Add($"unlocked {offerGUID?.GetStringValue()} {updateId}");
    }

    private readonly Clock _clock = new();
    /// <summary>
    /// Set in the constructor, because a field initializer cannot refer to another instance field
    /// such as _clock.
    /// </summary>
    private readonly TimeScheduler _scheduler;
    private readonly TestLog _log = new();
    private readonly Purse _purse = new() { ["gems"] = 100, ["gold"] = 100 };
    private readonly ProductProgressionData _data = new();
    private readonly Fake<IGameEventService> _events = Fake<IGameEventService>.New();
    private readonly Fake<IGameServices> _gameServices = Fake<IGameServices>.New();
    private readonly Fake<ILootProgression> _loot = Fake<ILootProgression>.New();
    private readonly Fake<IInboxProgression> _inbox = Fake<IInboxProgression>.New();
    private readonly Fake<IOnlineFeatureDecider> _online = Fake<IOnlineFeatureDecider>.New();
    /// <summary>
    /// Level 3 decides much below: it picks the second set on the "gold" shelf, keeps "beginners"
    /// filled and selects the third entry of the chest "chest". Tests that need another level call
    /// On again, which replaces this answer even for a shop that is already open.
    /// </summary>
    private readonly Fake<IPlayerProgression> _player = Fake<IPlayerProgression>.New().On(nameof(IPlayerProgression.GetPowerLevel), _ => new Level(3));
    private readonly Fake<ILiveEventsProgression> _liveEvents = Fake<ILiveEventsProgression>.New();
    private readonly Fake<IHeroReleaseEventProgression> _heroEvent = Fake<IHeroReleaseEventProgression>.New().On(nameof(IHeroReleaseEventProgression.GetEventChestType), _ => "hre_mirel");
    private readonly Fake<IAdsProgression> _ads = Fake<IAdsProgression>.New();
    /// <summary>
    /// Shared by the tests and the fake of the live events: what the shop removes there disappears
    /// from this list, so its count tells whether an offer is gone.
    /// </summary>
    private readonly List<OfferEventModuleData> _offers = [];
    private readonly List<IInboxItem> _items = [];
    private bool _isMerchantThere = true;
    private readonly TrackPurchaseLocationConcern _concern = new("gold", null);
    /// <summary>
    /// The product ids cover one case each: "two" gives two rewards, "none" gives none, and "lost"
    /// is a chest that the loot config in Open does not have. "unknown", which a set below names,
    /// is missing here on purpose of the lookup: it has no product config at all.
    /// </summary>
    private readonly ShopConfigDto _config = new()
    {
        products = new()
        {
            [new("gold1")] = Product("gold", ResourceType.gems, 20),
            [new("two")] = Product("gold", ResourceType.gems, 20, "dust"),
            [new("none")] = Product(null, ResourceType.gems, 20),
            [new("chest1")] = Chest("chest"),
            [new("chest2")] = Chest("hre"),
            [new("lost")] = Chest("nowhere"),
        },
        displayLocations =
        [
            new()
            {
                // The order of these sets matters, as the first one whose conditions hold is the
                // one shown. At level 3 the first asks for 4 and is passed over, so the second is
                // taken; the third has no conditions and would hide the others if it stood before
                // them.
                displayLocation = "gold",
                productSets =
                [
                    new() { conditions = new() { minPowerLevel = new(4) }, products = [new("two")] },
                    new() { conditions = new() { minPowerLevel = default(Level), maxPowerLevel = new(3) }, products = [new("gold1"), new("unknown")] },
                    new() { products = [new("none")] },
                ],
            },
            new() { displayLocation = "beginners", productSets = [new() { conditions = new() { maxPowerLevel = new(3) }, products = [new("gold1")] }] },
            new() { displayLocation = "heroReleaseEvent", productSets = [new() { products = [new("chest1"), new("chest2")] }] },
        ],
        merchants = new() { ["m"] = new() { displayLocation = "merchant", refreshCost = new() { amount = 30 }, allowedRefreshesPerDay = 2 } },
    };

    /// <summary>
    /// OfType drops the nulls, so a null reward with no second gives an empty list of rewards and
    /// not a list with a null in it. That is how "none" comes about.
    /// </summary>
    private static ProductConfigDto Product(string? reward, ResourceType type, int amount, string? second = null) =>
        new() { rewards = [.. new[] { reward, second }.OfType<string>().Select(name => new PossibleRewardString(name))], cost = new() { type = type, amount = amount } };

    private static ProductConfigDto Chest(string id) => new() { productType = ProductType.chest, chestId = new(id), cost = new() { type = ResourceType.gold, amount = 40 } };

    public ProductProgressionTests()
    {
        _scheduler = new(_clock);
        // Names stand for contents throughout: whatever reward name or drop table is asked for
        // comes back as a book with that name as its id. A test can therefore compare ids such as
        // "large,dust" with the config directly, without any chance in the result.
        _loot.On(nameof(ILootProgression.CalculatePossibleReward), arguments => new PossibleReward { Reward = Reward.ForXpBook((string)arguments[0]!, 1) })
            .On(nameof(ILootProgression.ProcessRewardsLocallyDetailed), arguments => new DetailedLootResult { ResultAfterHeroUnlockConversion = Roll(arguments) })
            .On(nameof(ILootProgression.ProcessRewardsLocally), Roll)
            .On(nameof(ILootProgression.ResolveDroptableRewards), arguments => arguments[0])
            .On(nameof(ILootProgression.DivideRewards), arguments => new DetailedRewardResult { ResultAfterHeroUnlockConversion = (List<Reward>)arguments[0]! });
        // The shop gets a copy of the list, since it may remove an offer through the second
        // handler while it is still walking through what the first one returned.
        _liveEvents.On(nameof(ILiveEventsProgression.GetAllCurrentlyActiveModulesOfType), _ => _offers.ToList())
            .On(nameof(ILiveEventsProgression.RemoveLiveEventWithComponentIfOnlyModule), arguments => { _offers.Remove((OfferEventModuleData)arguments[0]!); return null; });
        // Inbox items are found and removed by id in _items, so an item that was claimed cannot be
        // found a second time.
        _inbox.On(nameof(IInboxProgression.GetInboxItem), arguments => _items.Find(item => item.id == (InboxItemGUID)arguments[0]!))
            .On(nameof(IInboxProgression.AddInboxItemLocallyIfNotExistent), arguments => { _items.Add((IInboxItem)arguments[0]!); return null; })
            .On(nameof(IInboxProgression.RemoveInboxItemLocally), arguments => _items.RemoveAll(item => item.id == (InboxItemGUID)arguments[0]!));

        // Serves both ways of processing. If the second argument is a list of loot, each entry
        // becomes a book named after its table and the first argument is not looked at; otherwise
        // the rewards in the first argument are passed on unchanged.
        static LootResult Roll(object?[] arguments) => new()
        {
            Rewards = arguments[1] is List<Loot> loots ? loots.ConvertAll(loot => new LootReward { Reward = Reward.ForXpBook(loot.Table, 1) })
                : ((List<Reward>)arguments[0]!).ConvertAll(reward => new LootReward { Reward = reward }),
        };
    }

    private readonly Fake<IQuestEventHandler> _quests = Fake<IQuestEventHandler>.New();

    /// <summary>
    /// Builds a shop and runs Init before handing it out, since only Init gives it the inbox, the
    /// loot, the purse and the live events. Tests put merchant stock into _data before calling
    /// this. Calling it twice in a test would give two shops on the same data and scheduler.
    /// </summary>
    private ProductProgression Open()
    {
        // Only the product "hidden" lacks a view config. A product is visible just where the place
        // asked about is its own, so nothing turns up on a second shelf through the views.
        var views = Fake<IProductViewsConfig>.New()
            .On(nameof(IProductViewsConfig.HasValidViewConfig), arguments => ((ShopProduct)arguments[0]!).TryGetProductId() != "hidden")
            .On(nameof(IProductViewsConfig.IsProductVisibleInDisplayLocation), arguments => Equals(arguments[2], arguments[3]))
            .On(nameof(IProductViewsConfig.GetDisplayLocationsWhereProductIsVisible), arguments => new List<string> { (string)arguments[2]! });
        // The three entries of "chest" are its tiers, counted from 0 for player level 1. The
        // middle one has no type, and "hre" has a single tier whose type is exchanged for the one
        // the hero event names.
        LootConfigDto loot = new()
        {
            chests = new()
            {
                ["chest"] = [new() { rewards = ["small"], type = "Big" }, new() { rewards = ["middle"] }, new() { rewards = ["large", "dust"], type = "Big" }],
                ["hre"] = [new() { rewards = ["event"], type = "HRE" }],
            },
        };
        ProductProgression shop = new(
            _data,
            MetaServices.Quiet with
            {
                Server = _events.Object, Quests = _quests.Object, Random = new RandomGenerator(), Time = _clock, Scheduler = _scheduler, Logger = _log, Account = _gameServices.Object,
                State = Fake<IUserProgressionData>.New().On(nameof(IUserProgressionData.DidGetPlayerStateOnce), _ => true).Object,
            },
            Fake<IFeatureUnlocker>.New().On(nameof(IFeatureUnlocker.HasUnlockedMerchant), _ => _isMerchantThere).Object, _online.Object, _config, loot, new(), null, null,
            null, Fake<IViewsConfig>.New().On(nameof(IViewsConfig.GetProductViewsConfig), _ => views.Object).Object);
        shop.Init(
            _inbox.Object, Placeholder.Of<IUnitProgression>(), _ads.Object, _loot.Object, _player.Object, _purse.Fake.Object,
            Placeholder.Of<ICampaignProgression>(), _liveEvents.Object, _heroEvent.Object,
            Placeholder.Of<ILegendaryEventProgression>(), Placeholder.Of<ISeasonalEventProgression>());
        return shop;
    }

    /// <summary>
    /// The list is built anew on each call and is in the order of sending, so an index names the
    /// nth request of that operation. A list kept in a variable does not grow with later requests.
    /// The arguments are found by position, so a changed signature in IGameEventService also
    /// changes the numbers used by the tests.
    /// </summary>
    private List<object?[]> Sent(string operation) => [.. _events.Calls.Where(call => call.Operation == operation).Select(call => call.Arguments)];

    /// <summary>
    /// The price of 60 gems against the 100 in the purse allows one purchase but not two. The
    /// object returned is the one in the list, so a test can still set times, conditions or payment
    /// on it, even after the shop has opened.
    /// </summary>
    private OfferProduct AddOffer(string id, int left = 1)
    {
        OfferProduct offer = new()
        {
            offerProductId = new(id), offerConfigId = new(id), displayLocation = "gold", purchasesLeft = left, rewards = [new("dust")],
            cost = new() { resourceType = ResourceType.gems, amount = 60 },
        };
        _offers.Add(new() { offer = offer });
        return offer;
    }

    /// <summary>
    /// A stock lasts exactly one day from its start, so Stock(_start) ends at the moment at which
    /// Stock(_start.AddDays(1)) begins. It holds one product but has two slots, and it is the slots
    /// that show as empty places while new goods are awaited.
    /// </summary>
    private static MerchantStateDto Stock(DateTime from, string id, int left = 1) => new()
    {
        slotCount = 2, availableFrom = from.ToMillisecondTimestamp<Server>(), availableUntil = from.AddDays(1).ToMillisecondTimestamp<Server>(),
        products = [new() { id = new(id), reward = new() { type = RewardType.XpBook, id = "book", amount = 1 }, purchasesLeft = left, cost = new() { resourceType = ResourceType.gold, amount = 60 } }],
    };

    // Shelves

    [Fact]
    public void TheFirstSetForThePlayerLiesOnTheShelf()
    {
        AddOffer("offer");
        AddOffer("hidden");
        // Sold out is not the same as hidden: this one stays on the shelf and is missing only
        // among the purchasable products.
        AddOffer("soldOut", left: 0);
        // This offer and the next two each have one condition that is not met, for level,
        // downloaded assets and campaign, and none of them may appear.
        AddOffer("later").conditions = new() { minPowerLevel = new(9) };
        AddOffer("undownloaded").conditions = new() { needsAssetBundlesDownloaded = true };
        AddOffer("further").conditions = new() { campaignLevel = 3 };
        ProductProgression shop = Open();
        Assert.Single(shop.GetVisibleProductsInDisplayLocation("beginners"));
        Assert.Equal(["gold1", "offer", "soldOut"], shop.GetVisibleProductsInDisplayLocation("gold").ConvertAll(product => product.TryGetProductId()));
        Assert.Equal(["gold1", "offer"], shop.GetPurchasableProducts().GetProductsInDisplayLocation("gold")!.ConvertAll(product => product.TryGetProductId()));
        // One line for "hidden", although the shelves have been read three times by now.
        Assert.Single(_log.Lines, line => line.Contains("no view config"));
        // "unknown" stands in the same set as "gold1". It is left out with a line in the log, and
        // the rest of its set is still shown.
        Assert.Contains(_log.Lines, line => line.Contains("Unable to get config"));

        // The same shop is asked again, so the choice of set has to follow the level at each look.
        // At 4 the first "gold" set applies, and "beginners", which ends at 3, becomes empty.
        // "two" is shown in spite of the log line about its two rewards.
        _player.On(nameof(IPlayerProgression.GetPowerLevel), _ => new Level(4));
        Assert.Equal(["two", "offer", "soldOut"], shop.GetVisibleProductsInDisplayLocation("gold").ConvertAll(product => product.TryGetProductId()));
        Assert.Contains(_log.Lines, line => line.Contains("too many rewards"));
        Assert.Empty(shop.GetVisibleProductsInDisplayLocation("beginners"));
    }

    /// <summary>
    /// The columns are start, duration and end of the time slot in seconds after _start, then the
    /// time of asking and the purchases left. With a start of its own, an offer ends at start plus
    /// duration: in the fourth row it can be bought at 59 although the slot ended at 10, and in the
    /// fifth it is over at 60 although the slot runs to 500. The end itself is already outside. In
    /// that fifth row nothing is left either, so being over is reported before being sold out.
    /// </summary>
    [Theory]
    [InlineData(null, null, null, 0, 1, PurchasableState.IsPurchasable)]
    [InlineData(null, null, null, 0, 0, PurchasableState.IsOutOfStock)]
    [InlineData(1, 60, null, 0, 1, PurchasableState.NotYetPurchasable)]
    [InlineData(0, 60, 10, 59, 1, PurchasableState.IsPurchasable)]
    [InlineData(0, 60, 500, 60, 0, PurchasableState.HasExpired)]
    [InlineData(null, 60, 30, 30, 1, PurchasableState.HasExpired)]
    public void AnOfferHasItsTime(int? startsIn, int? duration, int? slotEnd, int now, int left, PurchasableState expected)
    {
        OfferProduct offer = new()
        {
            purchasesLeft = left, startsOn = startsIn is { } seconds ? _start.AddSeconds(seconds) : null, duration = duration,
            activeTimeSlot = slotEnd is { } end ? new(null, _start.AddSeconds(end)) : null,
        };
        Assert.Equal(expected, offer.GetPurchaseState(_start.AddSeconds(now)));
    }

    /// <summary>The shop waits for prices, and then looks again.</summary>
    [Fact]
    public void AStoreTellsWhatItsProductsCost()
    {
        ProductProgression products = Open();
        int looks = 0;
        products.SubscribeToInAppPurchaseProductsReceived(Look);
        // Before the store has answered, a price is unknown and comes back as null, so whoever
        // shows it has to expect that.
        Assert.Null(products.GetRealMoneyProduct(new RealMoneyProductConfigId("pile")));
        products.ReceiveInAppPurchaseProducts(new Dictionary<string, RealMoneyProduct> { ["pile"] = new() { displayPrice = "3,99 €" } });
        Assert.Equal(("3,99 €", 1), (products.GetRealMoneyProduct(new RealMoneyProductConfigId("pile"))?.displayPrice, looks));
        // Look is turned into a delegate a second time here. It equals the first one, having the
        // same target and method, and that is what lets the subscription be found and ended.
        products.UnSubscribeToInAppPurchaseProductsReceived(Look);
        products.ReceiveInAppPurchaseProducts(new Dictionary<string, RealMoneyProduct>());
        Assert.Equal(1, looks);

        void Look() => looks++;
    }

    /// <summary>
    /// Products are told apart by id within each place. After the merge "a" is in "one" and still
    /// only once in "two", where both maps had it, and "b" comes along in "three".
    /// </summary>
    [Fact]
    public void AProductInTwoPlacesIsStillOne()
    {
        RegularShopProduct product = new() { productId = new("a") };
        ShopProductPlacementMap<ShopProduct> map = new(), other = new();
        map.AddProduct("one", product);
        map.AddProducts("two", [product]);
        other.AddProduct("two", product);
        other.AddProduct("three", new RegularShopProduct { productId = new("b") });
        map.Add(other);
        Assert.Equal(["one", "two"], map.GetDisplayLocationsForProduct("a"));
        Assert.Single(map.GetProductsInDisplayLocation("two")!);
        map.RemoveProduct(product);
        // Removing a product takes it out of every place but keeps the place: the answer is an
        // empty list and not null.
        Assert.Empty(map.GetProductsInDisplayLocation("one")!);
        Assert.Equal(["b"], map.GetProducts().ConvertAll(left => left.TryGetProductId()));
    }

    // Chests

    [Fact]
    public void AChestFollowsThePlayersLevel()
    {
        ProductProgression shop = Open();
        // Level 3 leads to the third entry, tier 2.
        Assert.Equal(["large", "dust"], shop.GetChestConfigRewards(new("chest")));
        Assert.Equal("Big", shop.GetChestType(new("chest")));
        Assert.Equal("hre_mirel", shop.GetChestType(new("hre")));
        _player.On(nameof(IPlayerProgression.GetPowerLevel), _ => new Level(9));
        // Level 9 would lie far beyond the three entries, so the tier stops at the last one, 2.
        Assert.Equal(2, shop.GetChestTier(new("chest")));
        // Chests of an event are counted by their place there.
        Assert.Equal([0, 1], new[] { "chest", "hre" }.Select(id => shop.GetPlayerFacingChestTier(new(id))));
        // An unknown chest gives tier 0 and no rewards and does not throw. Tier 0 alone therefore
        // does not show that a chest exists.
        Assert.Equal((0, 0), (shop.GetChestTier(new("nowhere")), shop.GetPossibleChestRewards(new("nowhere")).Count));
    }

    [Fact]
    public void AnEventSellsOneChestAfterTheOther()
    {
        // The tier counts from 0 along the products of "heroReleaseEvent", so 1 means the second,
        // "chest2".
        HeroReleaseEventModuleData module = new() { currentEventChestTier = 1 };
        // The method has an out parameter; the fake fills it by writing into the array of
        // arguments.
        _heroEvent.On(nameof(IHeroReleaseEventProgression.GetVisibleLiveEventComponent), arguments => { arguments[0] = module; return true; });
        ProductProgression shop = Open();
        ChestShopProduct chest = shop.GetHeroReleaseEventChestProduct()!;
        Assert.Equal(("chest2", "hre_mirel"), (chest.TryGetProductId(), chest.icon));
        Assert.Equal(new ChestId("hre"), shop.GetHeroReleaseEventChestPurchaseMetaData().CurrentChestTierData!.ChestId);

        IPurchaseMetaData? heard = null;
        shop.OnProductPurchased += (_, data) => heard = data;
        // Taken before the purchase and expected back as the same object, so listeners see the
        // tier as the buyer saw it and not one worked out afterwards.
        var tiers = shop.GetHeroReleaseEventChestPurchaseMetaData();
        shop.PurchaseProduct(chest.productId, _concern, null, tiers);
        Assert.Same(tiers, heard);

        // With two chests, 2 is one past the end: everything has been bought. The product is then
        // null, while the metadata is still there, with the index 2 and no tier data.
        module.currentEventChestTier = 2;
        Assert.Null(shop.GetHeroReleaseEventChestProduct());
        Assert.Equal((2, null), (shop.GetHeroReleaseEventChestPurchaseMetaData().TierIndex, shop.GetHeroReleaseEventChestPurchaseMetaData().CurrentChestTierData));
    }

    // Purchases

    [Theory]
    [InlineData("gold1", "gold", 80, 100)]
    [InlineData("two", "gold,dust", 80, 100)]
    [InlineData("chest1", "large,dust", 100, 60)]
    [InlineData("none", null, 100, 100)]
    [InlineData("lost", null, 100, 100)]
    [InlineData("unknown", null, 100, 100)]
    public void OnlyWhatGivesSomethingIsPaidFor(string product, string? rewards, int gems, int gold)
    {
        // The first three rows cost 20 gems, 20 gems and 40 gold. The other three have no rewards,
        // no such chest or no config, and have to be refused before anything is taken from the
        // purse or sent.
        ProductProgression shop = Open();
        IPurchaseResult? result = null;
        shop.PurchaseProduct(new(product), _concern, answer => result = answer);
        // Anything but an offline result counts as null here, so the rows with null only require
        // that no rewards were handed out.
        Assert.Equal(rewards, result is OfflinePurchaseResult offline ? string.Join(',', offline.Rewards!.Select(reward => reward.Id)) : null);
        Assert.Equal((gems, gold), (_purse["gems"], _purse["gold"]));
        Assert.Equal(rewards == null ? 0 : 1, Sent(nameof(IGameEventService.PurchaseProduct)).Count);
    }

    [Fact]
    public void NobodyPaysForWhatThePlayerHasForGood()
    {
        // Both are in place before Open, so that the same refusal is tested for all three ways to
        // buy: regular product, offer and merchant.
        _data.SetOrReplaceMerchantState("m", Stock(_start, "a"), null, _log);
        AddOffer("offer");
        ProductProgression shop = Open();
        _loot.On(nameof(ILootProgression.WouldGiveNothing), _ => true);
        IPurchaseResult? result = null;
        shop.PurchaseProduct(new("gold1"), _concern, answer => result = answer);
        Assert.IsType<ErrorPurchaseResult>(result);
        Assert.Null(shop.PurchaseOfferProduct(new("offer"), adPurchase: false));
        Assert.Null(shop.PurchaseMerchantProduct(new("a"), "m", out _));
        Assert.Equal((100, 100), (_purse["gems"], _purse["gold"]));
        // The regular product also leaves the shelf once it would give nothing, while the offer
        // stays there and is refused only when bought.
        Assert.Equal(["offer"], shop.GetVisibleProductsInDisplayLocation("gold").ConvertAll(product => product.TryGetProductId()));
    }

    [Fact]
    public void ASecondTapCannotSpendWhatIsGone()
    {
        // Enough for one purchase at 20 but not for two: the first leaves 10, and the second must
        // be measured against those 10 and not against the 30 from before.
        _purse["gems"] = 30;
        ProductProgression shop = Open();
        List<IPurchaseResult> results = [];
        for (int i = 0; i < 2; i++) shop.PurchaseProduct(new("gold1"), _concern, results.Add);
        Assert.IsType<ErrorPurchaseResult>(results[1]);
        Assert.Equal(10, _purse["gems"]);
        // This call neither pays nor tells the server but still gives the rewards, so the single
        // request and the 10 gems checked below both belong to the first purchase.
        shop.PurchaseProduct(new("gold1"), _concern, results.Add, skipServerCall: true, ignoresCost: true);
        Assert.IsType<OfflinePurchaseResult>(results[2]);
        Assert.Single(Sent(nameof(IGameEventService.PurchaseProduct)));
        Assert.Equal(10, _purse["gems"]);
    }

    [Fact]
    public void WhatTheServerRollsComesThroughTheInboxOnce()
    {
        _online.On(nameof(IOnlineFeatureDecider.IsProductOnlineOnly), _ => true);
        ProductProgression shop = Open();
        List<IPurchaseResult> results = [];
        // The cost is taken when the request is sent and not when the answer comes: three times 20
        // from 100 leaves 40, while no buyer has heard a result yet.
        for (int i = 0; i < 3; i++) shop.PurchaseProduct(new("gold1"), _concern, results.Add);
        Assert.Empty(results);
        Assert.Equal(40, _purse["gems"]);
        // The game may end before the answers are there.
        Assert.Equal(["gold1", "gold1", "gold1"], _data.PaidChests.Values);
        var sent = Sent(nameof(IGameEventService.PurchaseProduct));
        Assert.Null(sent[0][0]);
        // The item carries a finished reward and a chest with a seed. The chest's contents are
        // still to be worked out when it is claimed.
        DelayedRewardsInboxItem item =
            new() { id = new("i"), source = DelayedRewardsSource.Purchase, rewards = [new() { type = RewardType.XpBook, id = "book", amount = 1 }], chestDetails = [new() { chestId = new("chest"), seed = 7 }] };
        // Goods, an error and an empty answer, in this order. Only the error gives back its 20
        // gems, which takes the purse from 40 to 60; the empty answer also counts as a failure for
        // the buyer, but its cost stays taken.
        Answer(0, new() { inboxItem = item }, null);
        Answer(1, null, new());
        Answer(2, new(), null);
        Assert.Equal([typeof(OnlinePurchaseResult), typeof(ErrorPurchaseResult), typeof(ErrorPurchaseResult)], results.ConvertAll(result => result.GetType()));
        // Refused, it costs nothing; whether an answer that says nothing took the cost, only the server knows.
        Assert.Equal(60, _purse["gems"]);
        Assert.Single(_gameServices.Calls, call => call.Operation == nameof(IGameServices.SyncGameState));

        // Each of the three answers clears its own entry, whether it brought goods or not.
        Assert.Empty(_data.PaidChests);

        DelayedRewards delayed = ((OnlinePurchaseResult)results[0]).DelayedRewards;
        // Puts an entry under the id of the inbox item, as the claim has to clear the entry kept
        // under that id.
        _data.PaidChests["i"] = "gold1";
        var (rewards, chests) = shop.ClaimDelayedRewards(delayed);
        // At level 3 the chest gives the two rewards of its third tier. They come back separately
        // from the book, which was a reward of its own.
        Assert.Equal(("book", 2), (rewards.ResultAfterHeroUnlockConversion.Single().Id, chests.Single().Rewards.Count));
        Assert.Empty(_data.PaidChests);
        // The second claim finds nothing to give: it returns an empty result, and neither the
        // server nor the loot is called again.
        Assert.Empty(shop.ClaimDelayedRewards(delayed).Rewards.ResultAfterHeroUnlockConversion);
        Assert.Single(Sent(nameof(IGameEventService.ClaimDelayedRewards)));
        Assert.Single(_loot.Calls, call => call.Operation == nameof(ILootProgression.ApplyReward));

        // Nor does anybody get back what was not paid.
        shop.PurchaseProduct(new("gold1"), _concern, results.Add, ignoresCost: true);
        // Answer uses this variable and not a list of its own, so it has to be read again before
        // index 3, the fourth request, exists.
        sent = Sent(nameof(IGameEventService.PurchaseProduct));
        // The refund depends on what was really paid. This purchase ignored its cost, so the error
        // leaves the purse at 60 and does not raise it to 80.
        Answer(3, null, new());
        Assert.Equal(60, _purse["gems"]);

        // The callback is the argument at position 10 of PurchaseProduct. The index is that of the
        // request, so answers could also be given in another order than the requests.
        void Answer(int index, DelayedRewardResponseDto? dto, Error? error) => ((EventCallback<DelayedRewardResponseDto>)sent[index][10]!)(dto, error);
    }

    [Fact]
    public void ADraftGivesOneOfItsRewardsOnce()
    {
        PendingDraftReward draft = new() { SourceDropTable = "draft", Rewards = [new() { type = RewardType.XpBook, id = "a" }, new() { type = RewardType.XpBook, id = "b" }] };
        // Drafts wait in a queue and the fake always offers the first. The second one is there to
        // show that claiming the first twice does not use it up.
        List<PendingDraftReward> pending = [draft, new() { SourceDropTable = "other", Rewards = [new()] }];
        _loot.On(nameof(ILootProgression.GetNextPendingDraft), _ => pending.FirstOrDefault())
            .On(nameof(ILootProgression.ConsumePendingDraftReward), _ => { pending.RemoveAt(0); return null; });
        ProductProgression shop = Open();
        // One past the end and one before the start: both give nothing and must leave the draft
        // pending, or the valid choice on the next line would fail.
        foreach (int index in (int[])[2, -1]) Assert.Empty(shop.ClaimDraftRewards(draft, index).ResultAfterHeroUnlockConversion);
        Assert.Equal("b", shop.ClaimDraftRewards(draft, 1).ResultAfterHeroUnlockConversion.Single().Id);
        // The draft is no longer the next one, so this claim gives nothing, although the object
        // passed in still holds its rewards.
        Assert.Empty(shop.ClaimDraftRewards(draft, 1).ResultAfterHeroUnlockConversion);
        Assert.Equal("b", ((Reward)_loot.Calls.Single(call => call.Operation == nameof(ILootProgression.ApplyReward)).Arguments[0]!).Id);
        Assert.Single(pending);
        Assert.Single(Sent(nameof(IGameEventService.ClaimDraftRewards)));
    }

    [Fact]
    public void APurchaseForMoneyIsClaimedOnceAndNotCut()
    {
        ProductProgression shop = Open();
        Purchase purchase = new(new("p"), [Reward.ForResource(ResourceType.gems, 500)]);
        // The item has the id of the purchase. Claiming removes it, and the second round of the
        // loop then has nothing left to claim.
        _items.Add(new DelayedPurchaseInboxItem { id = new("p") });
        for (int i = 0; i < 2; i++) shop.ClaimPurchasedReward(purchase);
        // One entry means that the reward was applied once, and its source has to be Purchase.
        Assert.Equal([LootSource.Purchase], _loot.Calls.Where(call => call.Operation == nameof(ILootProgression.ApplyReward)).Select(call => call.Arguments[2]));
        Assert.Single(Sent(nameof(IGameEventService.ClaimDelayedPurchase)));
        Assert.Empty(_items);
    }

    // Offers

    [Fact]
    public void AnOfferGoesWhenItIsBoughtOrOver()
    {
        // One gem short of the price, for the refusal of "chest" further down.
        _purse["gems"] = 59;
        AddOffer("soldOut", left: 0).payWithAd = true;
        // Its rewards are set to null and its product to "chest1", so its contents come from that
        // chest while the price stays the offer's own 60 gems.
        OfferProduct chest = AddOffer("chest");
        (chest.productId, chest.rewards) = (new("chest1"), null);
        AddOffer("twice", left: 2).payWithAd = true;
        OfferProduct timed = AddOffer("timed");
        timed.duration = 3600;
        ProductProgression shop = Open();
        Listener listener = new();
        // The return value is the number of the latest removal, 0 as long as there was none. A
        // listener can hand it in later to learn whether it missed something.
        Assert.Equal(0, shop.AddOfferRemovedListener(listener));
        shop.AddOfferUpdatedListener(listener);
        shop.AddOfferUnlockedListener(listener);

        // The second unlock changes nothing, so the server hears of one only.
        for (int i = 0; i < 2; i++) shop.UnlockOffer(new("timed"), _concern);
        Assert.Single(Sent(nameof(IGameEventService.UnlockProduct)));
        // Three refusals with three reasons: "timed" cannot be paid for with a video, "soldOut"
        // can but has nothing left, and "chest" costs 60 while 59 are there.
        Assert.Null(shop.PurchaseOfferProduct(new("timed"), adPurchase: true));
        Assert.Null(shop.PurchaseOfferProduct(new("soldOut"), adPurchase: true));
        Assert.Null(shop.PurchaseOfferProduct(new("chest"), adPurchase: false));
        _purse["gems"] = 180;
        Assert.Equal(["large", "dust"], shop.PurchaseOfferProduct(new("chest"), adPurchase: false)!.ConvertAll(reward => reward.Id));
        Assert.Single(_quests.Calls, call => call.Operation == nameof(IQuestEventHandler.ChestOpened));
        // 180 less 60. The 40 gold of "chest1" as a regular product play no part here.
        Assert.Equal(120, _purse["gems"]);
        _purse["gems"] = 0; // A video is all that this costs.
        Assert.Equal("dust", shop.PurchaseOfferProduct(new("twice"), adPurchase: true)!.Single().Id);
        Assert.Equal(0, _purse["gems"]);
        _purse["gems"] = 120;
        // "twice" can be paid for either way. The video took the first of its two purchases, and
        // this one takes the last for 60 gems, after which the offer is gone.
        Assert.NotNull(shop.PurchaseOfferProduct(new("twice"), adPurchase: false));
        Assert.Equal(60, _purse["gems"]);
        Assert.Null(shop.PurchaseOfferProduct(new("twice"), adPurchase: false));

        // Exactly at the end the offer still counts as active but can no longer be bought. The 60
        // gems in the purse would be enough, so the refusal comes from the time.
        _clock.Now = _start.AddSeconds(3600);
        _scheduler.Update();
        Assert.True(timed.IsActive(_clock.Now));
        Assert.Null(shop.PurchaseOfferProduct(new("timed"), adPurchase: false));
        // The next ones come before it has been taken away.
        _clock.Now = _start.AddSeconds(3601);
        // Starting the timers again between the end and the removal must neither lose the removal
        // of "timed" nor cause a second one.
        shop.StartOfferTimers();
        _clock.Now = _start.AddSeconds(3602);
        _scheduler.Update();
        // Each kind of news has its own count: the removals are 1, 2 and 3, while the update and
        // the unlock are both 1. "twice" is updated after its first purchase and removed after its
        // second.
        Assert.Equal(["unlocked timed 1", "removed chest 1", "updated twice 1", "removed twice 2", "removed timed 3"], listener.Heard);
        Assert.Equal("soldOut", _offers.Single().offer!.TryGetProductId());

        // Who was away for a while is told at once.
        Assert.Equal(3, shop.AddOfferRemovedListener(listener, 1));
        // The listener knew number 1 and the latest is 3. It gets one message with the latest
        // number and no offer id, which leaves the two spaces, and not one message for each
        // removal it missed.
        Assert.Equal("removed  3", listener.Heard[^1]);
    }

    /// <summary>The server rolls what is in it as for somebody who has not completed it yet.</summary>
    [Fact]
    public void AnOfferIsCompletedAfterItsOwnRoll()
    {
        AddOffer("offer");
        int left = 0;
        // Replaces the roll to look at the list from inside it: the offer has to be there still,
        // 1, and be gone once the purchase returns, 0. Removing it first would turn the first
        // number into 0.
        _loot.On(nameof(ILootProgression.ProcessRewardsLocallyDetailed), _ =>
        {
            left = _offers.Count;
            return new DetailedLootResult();
        });
        Assert.NotNull(Open().PurchaseOfferProduct(new("offer"), adPurchase: false));
        Assert.Equal((1, 0), (left, _offers.Count));
    }

    /// <summary>Its event may last longer than was known when the player came upon it.</summary>
    [Theory, InlineData(0, 0), InlineData(1, 0), InlineData(600, 1)]
    public void AProlongedOfferStaysUntilItsNewEnd(int seconds, int left)
    {
        OfferProduct offer = AddOffer("timed");
        offer.duration = 3600;
        ProductProgression shop = Open();
        Listener listener = new();
        shop.AddOfferRemovedListener(listener);
        shop.UnlockOffer(new("timed"), _concern);
        // Set after the unlock, when an end at 3600 was already known. The end therefore has to be
        // looked at again when that moment comes.
        offer.activeTimeSlot = new(null, _start.AddSeconds(3600 + seconds));
        _clock.Now = _start.AddSeconds(3602);
        _scheduler.Update();
        // At 3602 an end at 3600 or 3601 has passed, so the offer is gone and one message was
        // heard. With 600 more seconds the end is 4200, so it is still there and nothing was said.
        Assert.Equal((left, 1 - left), (_offers.Count, listener.Heard.Count));
        _clock.Now = _start.AddSeconds(3602 + seconds);
        _scheduler.Update();
        // The first two cases had their message in the round before and must not get another; the
        // third gets its only one now, at 4202.
        Assert.Equal("removed timed 1", Assert.Single(listener.Heard));
    }

    /// <summary>Whoever looks at the shop sees that it is over, once.</summary>
    [Fact]
    public void AnOfferThatIsSoldForAPartOfItsEventIsToldWhenThatEnds()
    {
        // The sale ends at 3600 and the event at 7200. The first end only changes the offer, which
        // is told as an update, and the second takes it away.
        OfferProduct offer = AddOffer("timed");
        (offer.startsOn, offer.duration, offer.activeTimeSlot) = (_start, 3600, new(_start, _start.AddSeconds(7200)));
        ProductProgression shop = Open();
        Listener listener = new();
        shop.AddOfferUpdatedListener(listener);
        shop.AddOfferRemovedListener(listener);
        // The last value checks that the update is not told again. The timers are started anew in
        // every round, just as when somebody keeps opening the shop, and that must not repeat the
        // news either.
        foreach (int seconds in (ReadOnlySpan<int>)[0, 3599, 3601, 3602, 3700])
        {
            _clock.Now = _start.AddSeconds(seconds);
            shop.StartOfferTimers();
            _scheduler.Update();
            Assert.Equal(seconds < 3602 ? [] : ["updated timed 1"], listener.Heard);
        }
        _clock.Now = _start.AddSeconds(7202);
        _scheduler.Update();
        Assert.Equal(["updated timed 1", "removed timed 1"], listener.Heard);
    }

    /// <summary>A video lasts longer than an offer stays that is over.</summary>
    [Theory, InlineData(3600), InlineData(3640)]
    public void WhoHasWatchedTheVideoGetsTheOfferThatEndedMeanwhile(int seconds)
    {
        // The offer runs from the unlock and is over at 3600. The first case buys right at the
        // end, the second 40 seconds later, after the scheduler has had its chance to remove it.
        OfferProduct offer = AddOffer("offer");
        (offer.payWithAd, offer.duration) = (true, 3600);
        ProductProgression shop = Open();
        shop.UnlockOffer(new("offer"), _concern);
        _clock.Now = _start.AddSeconds(seconds);
        _scheduler.Update();
        Assert.Equal("dust", shop.PurchaseOfferProduct(new("offer"), adPurchase: true)!.Single().Id);
        Assert.Equal(100, _purse["gems"]);
        // The offer had one purchase, and being let in late does not add another.
        Assert.Null(shop.PurchaseOfferProduct(new("offer"), adPurchase: true));
    }

    [Fact]
    public void AnOfferComesUpAgainAfterAWhile()
    {
        // The interval is in seconds and counts from the last showing that was reported. At 599
        // the offer is not due, at 600 it is.
        AddOffer("offer").interstitialInterval = 600;
        // Never due, which is why Single can be used for the other one below.
        AddOffer("soldOut", left: 0);
        ProductProgression shop = Open();
        Assert.True(shop.GetOffersThatNeedToBeShown(["gold"]).Single().isShownForTheFirstTime);
        // Asking alone does not count as showing: without this call the offer would go on being
        // due for the first time.
        shop.UpdateOfferShownAt(new("offer"));
        _clock.Now = _start.AddSeconds(599);
        Assert.Empty(shop.GetOffersThatNeedToBeShown(["gold"]));
        _clock.Now = _start.AddSeconds(600);
        Assert.False(shop.GetOffersThatNeedToBeShown(["gold"]).Single().isShownForTheFirstTime);
    }

    // Merchants

    [Fact]
    public void TomorrowsStockIsThereInTime()
    {
        _data.SetOrReplaceMerchantState("m", Stock(_start, "today"), Stock(_start.AddDays(1), "tomorrow"), _log);
        ProductProgression shop = Open();
        // Only the current stock shows, although the next one is already known.
        Assert.Equal(["today"], Shelf(shop));
        var product = (MerchantShopProduct)Assert.Single(shop.GetVisiblePermanentProducts().GetProductsInDisplayLocation("merchant")!);
        Assert.Equal(("book", 60, ResourceType.gold), (product.reward?.Id, product.costAmount, product.costType));
        // A locked merchant has no shelf at all: its place is missing from the list of places and
        // is not merely empty.
        _isMerchantThere = false;
        Assert.Empty(Shelf(shop));
        Assert.DoesNotContain("merchant", shop.GetVisiblePermanentProducts().GetDisplayLocationsWithProducts());
        _isMerchantThere = true;
        _clock.Now = _start.AddDays(1);
        _scheduler.Update();
        Assert.Equal(["tomorrow"], Shelf(shop));
        // The change at the end of the day came from the stock already held in _data, so nothing
        // had to be asked.
        Assert.Empty(Sent(nameof(IGameEventService.GetMerchantProducts)));

        _clock.Now = _start.AddDays(2);
        _scheduler.Update();
        // Both stocks are over. Until an answer comes there is one place without an id for each of
        // the two slots.
        Assert.Equal(["", ""], Shelf(shop));
        AnswerMerchant(0, null, new());
        Assert.Equal(ShopCategoryState.Error, shop.GetMerchantCategoryState("m"));
        // What failed is tried again, and what is over when it comes is not asked for without end.
        _clock.Now = _clock.Now.AddSeconds(5);
        _scheduler.Update();
        // This stock ended a day ago. It is accepted as an answer but brings nothing to sell, and
        // the updates that follow at the same time must not send a third request.
        AnswerMerchant(1, Stock(_start, "late"), null);
        for (int i = 0; i < 3; i++) _scheduler.Update();
        Assert.Equal(2, Sent(nameof(IGameEventService.GetMerchantProducts)).Count);
    }

    [Fact]
    public void ARefreshCostsOnlyWhenItComes()
    {
        _data.SetOrReplaceMerchantState("m", Stock(_start, "a"), null, _log);
        ProductProgression shop = Open();
        List<RefreshMerchantProductsResult> results = [];
        // A refresh costs 30 gems, so this is one too few: nothing is taken and nothing is sent.
        _purse["gems"] = 29;
        Refresh();
        Assert.Equal((29, 0), (_purse["gems"], Sent(nameof(IGameEventService.GetMerchantProducts)).Count));
        (_purse["gems"], _) = (100, results.RemoveAll(_ => true));
        Refresh();
        Assert.Equal([""], Shelf(shop).Distinct());
        Refresh();
        // A new config arrives while the answer is still awaited. The refresh after it has to be
        // turned down as before, or the player would pay twice.
        shop.UpdateConfig(_config, new() { chests = [] }, new(), null, null, null);
        Refresh();
        // Of the three tries only the first paid and sent something: 100 less 30 is 70, with one
        // request.
        Assert.Equal((70, 1), (_purse["gems"], Sent(nameof(IGameEventService.GetMerchantProducts)).Count));
        AnswerMerchant(0, null, new());
        // The error gives the 30 gems back and clears the note in the merchant's state that they
        // were paid. If that note stayed, a later answer could pay them back again.
        Assert.Equal((100, null), (_purse["gems"], _data.merchants!["m"].paidForRefresh));
        Refresh();
        AnswerMerchant(1, Stock(_start, "b"), null);
        Assert.Equal((70, "b"), (_purse["gems"], Shelf(shop).Single()));
        // The results are in the order of the callbacks and not of the calls: the two tries in
        // between are answered at once, before the refresh that they ran into gets its failure.
        Assert.Equal(
            [RefreshMerchantProductsResult.RefreshAlreadyInProgress, RefreshMerchantProductsResult.RefreshAlreadyInProgress, RefreshMerchantProductsResult.Failure, RefreshMerchantProductsResult.Success],
            results);

        // An answer without goods: the next one tells that nothing was counted.
        Refresh();
        ((EventCallback<GetMerchantProductsResponseDto>)Sent(nameof(IGameEventService.GetMerchantProducts))[2][3]!)(null, null);
        // 70 less 30. The buyer hears of a failure, but the gems are kept back until it is known
        // whether the server counted the refresh.
        Assert.Equal((40, RefreshMerchantProductsResult.Failure), (_purse["gems"], results[^1]));
        _clock.Now = _clock.Now.AddSeconds(5);
        _scheduler.Update();
        // The request made after 5 seconds is answered with the state as it was, with no further
        // refresh counted, so the 30 gems come back and the purse holds 70 again.
        AnswerMerchant(3, _data.merchants!["m"], null);
        Assert.Equal(70, _purse["gems"]);

        // Uses up the refreshes directly in the data, without paying, so that the 70 below shows
        // that the last try took nothing.
        _data.OnMerchantRefreshedByPlayer("m", _clock, _log, 1);
        while (_data.HasMerchantDailyRefreshesLeft("m", _clock, _log)) _data.OnMerchantRefreshedByPlayer("m", _clock, _log, 1);
        Refresh();
        Assert.Equal((70, RefreshMerchantProductsResult.OutOfRefreshAttempts), (_purse["gems"], results[^1]));

        void Refresh() => shop.ManuallyRefreshMerchantProducts("m", (result, _) => results.Add(result));
    }

    /// <summary>Whoever has seen the video pays nothing.</summary>
    [Fact]
    public void AVideoBringsNewGoods()
    {
        _data.SetOrReplaceMerchantState("m", Stock(_start, "a"), null, _log);
        ProductProgression shop = Open();
        List<RefreshMerchantProductsResult> results = [];
        // The fake reads this variable when it is called, so each round of the loop gets the
        // answer set just before.
        var answer = AdsAvailabilityResult.Offline;
        _ads.On(nameof(IAdsProgression.ShowDailyDealsVideo), _ => answer);
        foreach (var refusal in (AdsAvailabilityResult[])[AdsAvailabilityResult.Offline, AdsAvailabilityResult.NotEnoughTokensLeft, AdsAvailabilityResult.NoRewardedVideosAvailable, AdsAvailabilityResult.Success])
        {
            answer = refusal;
            shop.AdRefreshMerchantProducts("m", (result, _) => results.Add(result));
        }
        // Success only means that the video has started, so that try has no result yet. What
        // follows depends on the two callbacks handed over: the first for a video seen to the end,
        // the second for one that failed.
        var (seen, broken) = ((Action)_ads.Calls[^1].Arguments[0]!, (Action)_ads.Calls[^1].Arguments[1]!);
        broken();
        Assert.Empty(Sent(nameof(IGameEventService.GetMerchantProducts)));
        seen();
        // The second argument is the paid refresh and stays false, the third the one by video.
        Assert.Equal(("m", false, true), Sent(nameof(IGameEventService.GetMerchantProducts)).Select(sent => (sent[0], sent[1], sent[2])).Single());
        AnswerMerchant(0, Stock(_start, "b"), null);
        Assert.Equal((100, "b"), (_purse["gems"], Shelf(shop).Single()));
        Assert.Equal(
            [RefreshMerchantProductsResult.Offline, RefreshMerchantProductsResult.CannotAfford, RefreshMerchantProductsResult.Failure, RefreshMerchantProductsResult.Failure, RefreshMerchantProductsResult.Success], results);
    }

    [Fact]
    public void AMerchantSellsWhatIsThere()
    {
        _data.SetOrReplaceMerchantState("m", Stock(_start, "a", left: 2), null, _log);
        ProductProgression shop = Open();
        List<PurchaseMerchantProductResult> results = [];
        // The price is 60 gold and the purse holds 100: "b" does not exist, the first "a" leaves
        // 40, and the second is too dear. Two pieces were there, so one is left for the purchase
        // after the purse is filled again.
        foreach (string id in (string[])["b", "a", "a"])
        {
            shop.PurchaseMerchantProduct(new(id), "m", out var result);
            results.Add(result);
        }
        _purse["gold"] = 60;
        shop.PurchaseMerchantProduct(new("a"), "m", out var last);
        _loot.On(nameof(ILootProgression.WouldGiveNothing), _ => true);
        // Nothing is left, the purse is empty and the goods would give nothing, all at once. Being
        // sold out is what is reported.
        shop.PurchaseMerchantProduct(new("a"), "m", out var sold);
        Assert.Equal(
            [PurchaseMerchantProductResult.UnknownProductId, PurchaseMerchantProductResult.Success, PurchaseMerchantProductResult.CannotAfford, PurchaseMerchantProductResult.Success,
                PurchaseMerchantProductResult.AlreadySold],
            [.. results, last, sold]);
        // Position 5 holds the pieces left before the purchase, 2 and then 1. The tries that were
        // refused sent nothing.
        Assert.Equal([2, 1], Sent(nameof(IGameEventService.PurchaseMerchantProduct)).Select(sent => sent[5]));
        Assert.Single(_log.Lines, line => line.Contains("Unknown merchant id"));
    }

    [Fact]
    public void RefreshesCountForOneStock()
    {
        _data.SetOrReplaceMerchantState("m", Stock(_start, "a"), null, _log);
        List<bool> left = [];
        foreach (int hours in (int[])[0, 1, 2, 24])
        {
            _clock.Now = _start.AddHours(hours);
            // Moves the same state on by a day instead of setting a new one. The two refreshes
            // counted so far belong to the earlier start and must no longer count.
            if (hours == 24) _data.merchants!["m"].availableFrom = _data.merchants["m"].availableUntil;
            if (hours == 24) _data.merchants!["m"].availableUntil = _clock.Now.AddDays(1).ToMillisecondTimestamp<Server>();
            left.Add(_data.HasMerchantDailyRefreshesLeft("m", _clock, _log));
            if (left[^1]) _data.OnMerchantRefreshedByPlayer("m", _clock, _log, 2);
        }
        Assert.Equal([true, true, false, true], left);
        // Starts over with the new day: 1 for the refresh at 24 hours, and not 3.
        Assert.Equal(1, _data.merchants!["m"].dailyRefreshes!.currentAmount);
        // Another answer about the same stock gives none back, the next stock does.
        DateTime from = _data.merchants["m"].availableFrom!.Value.ToDateTime();
        // No days on, the start is the same and the count of 1 is carried into the new state; one
        // day on, it is another stock and the count is gone.
        foreach (var (days, expected) in ((int, int?)[])[(0, 1), (1, null)])
        {
            _data.SetOrReplaceMerchantState("m", Stock(from.AddDays(days), "a"), null, _log);
            Assert.Equal(expected, _data.merchants["m"].dailyRefreshes?.currentAmount);
        }
    }

    /// <summary>As when the game wakes after midnight and signs in anew.</summary>
    [Fact]
    public void AStockThatEndsWhileThePlayersStateIsAwaitedIsReplacedAfterwards()
    {
        _data.SetOrReplaceMerchantState("m", Stock(_start, "a"), null, _log);
        // The shop itself is not needed here, since what it scheduled on opening goes on running
        // through _scheduler.
        Open();
        var isAwaited = true;
        _gameServices.On(nameof(IGameServices.WillDoGetPlayer), _ => isAwaited);
        // One second past the end of the stock. The request is held back while the player's state
        // is awaited, but it must not be forgotten: a minute later it goes out, once.
        _clock.Now = _start.AddDays(1).AddSeconds(1);
        _scheduler.Update();
        Assert.Empty(Sent(nameof(IGameEventService.GetMerchantProducts)));
        isAwaited = false;
        _clock.Now = _clock.Now.AddMinutes(1);
        _scheduler.Update();
        Assert.Single(Sent(nameof(IGameEventService.GetMerchantProducts)));
    }

    /// <summary>
    /// An empty slot shows as an empty id, so the length of this list tells the number of places
    /// and not of goods.
    /// </summary>
    private List<string> Shelf(ProductProgression shop) => shop.GetVisibleProductsInDisplayLocation("merchant").ConvertAll(product => product.TryGetProductId());

    /// <summary>
    /// The callback is at position 3 of GetMerchantProducts. A null stock still comes inside an
    /// answer that names the merchant; a test that wants no answer at all has to call the callback
    /// itself.
    /// </summary>
    private void AnswerMerchant(int index, MerchantStateDto? stock, Error? error) =>
        ((EventCallback<GetMerchantProductsResponseDto>)Sent(nameof(IGameEventService.GetMerchantProducts))[index][3]!)(new() { merchantId = "m", merchantDTO = stock }, error);

    /// <summary>Until it begins, an offer neither appears nor runs out.</summary>
    [Fact]
    public void AnOfferCannotBeUnlockedBeforeItsTime()
    {
        OfferProduct offer = AddOffer("offer");
        (offer.startsOn, offer.duration) = (_start.AddMinutes(1), 60);
        ProductProgression shop = Open();
        // Too early: the offer begins after 60 seconds. The call is ignored and leaves no time of
        // unlocking, so the real unlock later is still possible.
        shop.UnlockOffer(new("offer"), _concern);
        Assert.Null(offer.unlockedAt);
        Assert.Null(shop.PurchaseOfferProduct(new("offer"), adPurchase: false));
        _clock.Now = _start.AddSeconds(90);
        shop.UnlockOffer(new("offer"), _concern);
        // The end is fixed by the start, 60 plus 60 seconds. Unlocking at 90 leaves 30 and does
        // not begin a new 60.
        Assert.Equal((_clock.Now, 30.0), (offer.unlockedAt, shop.GetTimeLeftForOffer(new("offer")).TotalSeconds));
        _clock.Now = _start.AddMinutes(3);
        // At 180 the end was a minute ago; the time left stops at zero and does not become
        // negative.
        Assert.Equal(TimeSpan.Zero, shop.GetTimeLeftForOffer(new("offer")));
    }

    // Without a server

    private static readonly string _today = "m_20260501_";

    [Fact]
    public void AMerchantsStockLastsADayAndItsGiftsComeOnce()
    {
        // Two gifts share the place "first", so only one of them can be in a stock. The other nine
        // have no place and cost 5 gold, with two purchases each.
        ServerContentDto content = new() { merchants = new() { ["m"] =
        [
            new() { reward = new("gift"), place = "first" }, new() { reward = new("gift"), place = "first" },
            .. Enumerable.Range(0, 9).Select(i => new MerchantPoolProductDto { reward = new($"{i}"), purchases = 2, cost = new() { resourceType = ResourceType.gold, amount = 5 } }),
        ] } };
        ILootCalculator loot = Fake<ILootCalculator>.New().On(nameof(ILootCalculator.GetDropTableInfo), arguments => new DropTableInfo { RewardId = (string)arguments[0]! })
            .On(nameof(ILootCalculator.GetRewardBySpecificName), arguments => Reward.ForXpBook((string)arguments[0]!, 1)).Object;
        GameConfigDto config = new() { shop = _config };
        LocalMerchants merchants = new(content, config, loot, _clock, _data, []);
        // Works only because LocalMerchants calls back before it returns. A refused refresh leaves
        // the result null, which is what the tests for the limit rely on.
        MerchantStateDto? Ask(bool refresh = false)
        {
            MerchantStateDto? stock = null;
            merchants.GetMerchantProducts("m", refresh, (answer, _) => stock = answer?.merchantDTO);
            return stock;
        }
        // Id, reward and pieces left in one text, so that two stocks can be compared by content
        // and not by reference.
        static List<string?> Goods(MerchantStateDto? stock) => stock!.products!.ConvertAll(product => $"{product.id} {product.reward!.id} {product.purchasesLeft}")!;

        MerchantStateDto first = Ask()!;
        // One gift and six of the nine goods for gold.
        Assert.Equal((7, 1), (first.products!.Count, first.products.Count(product => product.reward!.id == "gift")));
        // The day runs from midnight to midnight, although the clock stands at noon when the stock
        // is first asked for.
        Assert.Equal((_clock.Now.Date, _clock.Now.Date.AddDays(1)), (first.availableFrom!.Value.ToDateTime(), first.availableUntil!.Value.ToDateTime()));
        MerchantProductConfigDto paid = first.products.First(product => product.cost != null), gift = first.products.First(product => product.cost == null);
        // Told late, a purchase gives nothing back.
        foreach (int left in new[] { 0, 1 }) merchants.PurchaseMerchantProduct("m", paid.id, left);
        // Told 0 and then 1, the merchant keeps 0: the count only goes down, so messages that come
        // late or twice cannot restock it.
        Assert.Equal(0, Ask()!.products!.Find(product => product.id == paid.id)!.purchasesLeft);

        // A gift that was not taken is still there after a refresh, and one that was does not come back.
        MerchantStateDto second = Ask(refresh: true)!;
        // The gift keeps its id across the refresh, and through that the knowledge of whether it
        // was taken.
        Assert.Equal((1, gift.id), (second.dailyRefreshes!.currentAmount, second.products!.Single(product => product.cost == null).id));
        // Six of nine are shown each time, so some rewards have to come back. They do so under a
        // new id, and a purchase from before does not count against them.
        Assert.Empty(Goods(first).Where(product => !product!.Contains("gift")).Intersect(Goods(second)));
        // All three that had not lain there before.
        Assert.Equal(9, first.products.Concat(second.products!).Where(product => product.cost != null).DistinctBy(product => product.reward!.id).Count());
        merchants.PurchaseMerchantProduct("m", gift.id, 0);
        Assert.DoesNotContain(Ask(refresh: true)!.products!, product => product.cost == null);
        // Two refreshes are allowed each day by the config, and this is the third.
        Assert.Null(Ask(refresh: true));
        Assert.StartsWith(_today, Ask()!.products![0].id.GetStringValue());

        _clock.Now = _start.AddDays(1);
        MerchantStateDto tomorrow = Ask()!;
        // The next day brings a new count of refreshes and a new gift, even though the last one
        // was taken.
        Assert.Equal((null, 1), (tomorrow.dailyRefreshes, tomorrow.products!.Count(product => product.cost == null)));
        Assert.NotNull(Ask(refresh: true));
    }

    /// <summary>A guild's level decides how much its merchant has, also for whoever has just joined, but not after a purchase.</summary>
    [Theory, InlineData(null, false, 3), InlineData(5, false, 5), InlineData(5, true, 3)]
    public void AGuildsMerchantHasMoreWithItsLevel(int? slots, bool hasBought, int goods)
    {
        _config.merchants!["m"].displayLocation = "guildMerchant";
        ServerContentDto content = new() { merchants = new() { ["m"] = [.. Enumerable.Range(0, 9).Select(i => new MerchantPoolProductDto { purchases = 1, cost = new() })] } };
        // Built without a number of slots, which gives three goods. The stock made here is the one
        // that the second instance takes over.
        LocalMerchants before = new(content, new() { shop = _config }, Placeholder.Of<ILootCalculator>(), _clock, _data, []);
        before.GetMerchantProducts("m", false, null);
        if (hasBought) before.PurchaseMerchantProduct("m", before.Stocks["m"].products![0].id, 0);
        // Starts from a copy of the stocks made before, as after joining a guild. Five slots widen
        // a stock that nobody has bought from; after a purchase it stays at three, so goods do not
        // change under a buyer.
        LocalMerchants after = new(content, new() { shop = _config }, Placeholder.Of<ILootCalculator>(), _clock, _data, before.Stocks.ToDictionary(), slots);
        after.GetMerchantProducts("m", false, null);
        Assert.Equal(goods, after.Stocks["m"].products!.Count);
    }

    [Fact]
    public void AMerchantsChestLooksLikeOne()
    {
        MerchantStateDto stock = Stock(_start, "a");
        // The product still has its book as a reward, but the chest goes first: it gets the
        // chest's icon with the type of the third tier, "Big", and no longer names a reward.
        stock.products![0].chestId = new("chest");
        _data.SetOrReplaceMerchantState("m", stock, null, _log);
        ShopProduct product = Assert.Single(Open().GetVisiblePermanentProducts().GetProductsInDisplayLocation("merchant")!);
        Assert.Equal((ProductIconType.chestSprite, "Big", null), (product.iconType, product.icon, product.TryGetReward()));
    }
}
