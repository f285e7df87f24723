/*
 * Checks how ProductProgression sells a summon: who pays what, when the loot is rolled locally or
 * by the server, and what happens to the payment afterwards. The constructor wires the shop to
 * fakes and to a purse, and each test then sets the purse and the two flags before acting. Results
 * arrive through a callback that appends to a list, while calls to the server are read back from
 * the events fake. xUnit builds a new instance for each test case, so this state is not carried
 * over.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class SummoningPortalTests
{
    private readonly Purse _purse = [];
    private readonly Fake<IGameEventService> _events = Fake<IGameEventService>.New();
    private readonly Fake<IGameServices> _gameServices = Fake<IGameServices>.New();
    private readonly Fake<ILootProgression> _loot = Fake<ILootProgression>.New();
    private readonly Fake<IQuestEventHandler> _quests = Fake<IQuestEventHandler>.New();
    private readonly SummoningProgressData _progress = new() { progress = new() };
    private readonly ProductProgression _shop;
    private readonly List<ISummoningPortalResult> _results = [];
    /// <summary>
    /// The fakes read both flags when they are called, so a test can still change them after the
    /// shop has been built.
    /// </summary>
    private bool _hasFallback = true, _isOnlineOnly;

    public SummoningPortalTests()
    {
        // Each rolled loot becomes an XP book whose id is the loot's table. That is how a test can
        // see that the drop table "portal" reached the roll.
        _loot.On(nameof(ILootProgression.GetSummoningProgress), _ => _progress).On(nameof(ILootProgression.ProcessRewardsLocallyDetailed), arguments => new DetailedLootResult
        {
            ResultAfterHeroUnlockConversion = new() { Rewards = ((List<Loot>)arguments[1]!).ConvertAll(loot => new LootReward { Reward = Reward.ForXpBook(loot.Table, 1) }) },
        });
        // For "ten", 300 gems replace 10 tokens, so a missing token costs 30 gems. "event" has no
        // fallback and needs a live event.
        Dictionary<string, SummoningPortalConfigDto> portals = new()
        {
            ["ten"] = new() { dropTable = "portal", mercyRoot = "portal", preferredCost = new() { ["summoningToken"] = 10 }, fallbackCost = new() { ["gems"] = 300 } },
            ["event"] = new() { dropTable = "portal", preferredCost = new() { ["specialSummoningToken"] = 1 }, fallbackCost = [], liveEventRequired = true },
        };
        _shop = new(
            new ProductProgressionData(), MetaServices.Quiet with { Quests = _quests.Object, Server = _events.Object, Random = new RandomGenerator(), Account = _gameServices.Object },
            Fake<IFeatureUnlocker>.New().On(nameof(IFeatureUnlocker.CanDownloadDLC), _ => _hasFallback).Object,
            Fake<IOnlineFeatureDecider>.New().On(nameof(IOnlineFeatureDecider.IsSummoningPortalOnlineOnly), _ => _isOnlineOnly).Object,
            new() { products = [], displayLocations = [], summoningPortalShardAmountToRarity = [10, 20, 40, 80, 160] }, new() { dropTables = [], chests = [] },
            new(), portals, null, null, Placeholder.Of<IViewsConfig>());
        _shop.Init(
            Placeholder.Of<IInboxProgression>(), Placeholder.Of<IUnitProgression>(), Placeholder.Of<IAdsProgression>(), _loot.Object, Placeholder.Of<IPlayerProgression>(),
            _purse.Fake.Object, Placeholder.Of<ICampaignProgression>(), Placeholder.Of<ILiveEventsProgression>(),
            Placeholder.Of<IHeroReleaseEventProgression>(), Placeholder.Of<ILegendaryEventProgression>(),
            Placeholder.Of<ISeasonalEventProgression>());
    }

    /// <summary>
    /// Returns the arguments of the latest server call, whose last element is the answer callback.
    /// A caller expecting a refusal should ignore the return value.
    /// </summary>
    private object?[] Summon(bool sortHeroLast = false)
    {
        _shop.SummonFromPortalIfAffordable("ten", null, sortHeroLast, _results.Add);
        return _events.Calls.FindLast(call => call.Operation == nameof(IGameEventService.SummonFromPortal)).Arguments;
    }

    /// <summary>
    /// With 4 tokens six are missing, and 6 * 30 = 180 gems: 200 leaves 20, while 179 is one short
    /// and nothing is taken. A locked fallback matters only when tokens are missing, so 10 tokens
    /// still buy.
    /// </summary>
    [Theory]
    [InlineData(12, 0, true, SummoningPortalAffordability.Affordable, 2, 0)]
    [InlineData(4, 200, true, SummoningPortalAffordability.Affordable, 0, 20)]
    [InlineData(0, 300, true, SummoningPortalAffordability.Affordable, 0, 0)]
    [InlineData(4, 179, true, SummoningPortalAffordability.NotEnoughResources, 4, 179)]
    [InlineData(4, 900, false, SummoningPortalAffordability.FallbackCostNotUnlockedYet, 4, 900)]
    [InlineData(10, 900, false, SummoningPortalAffordability.Affordable, 0, 900)]
    public void GemsPayForWhatTokensCannot(int tokens, int gems, bool hasFallback, SummoningPortalAffordability affordability, int tokensLeft, int gemsLeft)
    {
        (_purse["summoningToken"], _purse["gems"], _hasFallback) = (tokens, gems, hasFallback);
        // Starting from 5 rather than 0 shows that a purchase adds ten to the count and a refusal
        // leaves it as it was.
        _progress.progress!.currentTierSummoningCount = 5;
        Assert.Equal(affordability, _shop.CanAffordSummoningPortal("ten"));
        Summon();
        Assert.Equal((tokensLeft, gemsLeft), (_purse["summoningToken"], _purse["gems"]));
        bool isBought = affordability == SummoningPortalAffordability.Affordable;
        // The cast gives null for a result of another type, so a refusal is expected to compare as
        // null here.
        Assert.Equal(isBought ? "portal" : null, (_results.Single() as LocalSummoningPortalResult)?.Rewards.ResultAfterHeroUnlockConversion[0].Id);
        Assert.Equal((isBought ? 15 : 5, isBought ? 1 : 0), (_progress.progress!.currentTierSummoningCount, _quests.Calls.Count));
    }

    /// <summary>What was paid comes back when the server refuses; when nobody knows, the server's state decides.</summary>
    [Fact]
    public void TheServerCanRoll()
    {
        (_purse["summoningToken"], _isOnlineOnly) = (30, true);
        // The price of 10 is taken at once, but no result is delivered until the callback is
        // invoked below.
        object?[] sent = Summon(sortHeroLast: true);
        Assert.Null(sent[0]);
        Assert.Empty(_results);
        var answer = (EventCallback<SummonFromPortalResponseDto>)sent[^1]!;
        RewardDto hero = new() { type = RewardType.Hero, id = "h" }, shards = new() { type = RewardType.Resource, id = "s" }, gold = new() { type = RewardType.Resource, id = "g" };
        answer(new()
        {
            mercyMisses = new() { ["m"] = 4 },
            inboxItem = new() { source = DelayedRewardsSource.SummoningPortal, rewards = [hero, shards, gold],
                context = Fake<IDelayedRewardsInboxItemContext>.New().On(nameof(IDelayedRewardsInboxItemContext.IsValid), _ => true).Object },
        }, null);
        // The server sent h, s, g. The hero has moved to the end, and the two resources have
        // changed places as well.
        Assert.Equal(["g", "s", "h"], ((OnlineSummoningPortalResult)_results[0]).DelayedRewards.rewards.Select(reward => reward.Id));
        Assert.Equal(["m", 4], _loot.Calls.Single(call => call.Operation == nameof(ILootProgression.SetMercyMisses)).Arguments);

        ((EventCallback<SummonFromPortalResponseDto>)Summon()[^1]!)(null, new());
        // 30 - 10 = 20 after the first summon. The second paid 10 and got it back on the error,
        // without a state sync.
        Assert.Equal((20, 0), (_purse["summoningToken"], _gameServices.Calls.Count));
        ((EventCallback<SummonFromPortalResponseDto>)Summon()[^1]!)(new(), null);
        // An answer with neither an item nor an error gives nothing back: 20 - 10 = 10 stays paid,
        // and the game state is synced instead.
        Assert.Equal((10, nameof(IGameServices.SyncGameState)), (_purse["summoningToken"], _gameServices.Calls.Single().Operation));
        Assert.All(_results.Skip(1), result => Assert.IsType<ErrorSummoningPortalResult>(result));
        // Three summons were tried, yet only one lot of ten remains in the count.
        Assert.Equal(10, _progress.progress!.currentTierSummoningCount);
    }

    [Fact]
    public void WhereNothingComesNothingIsPaid()
    {
        // Replaces the constructor's handler with a roll that yields no rewards. The purse covers
        // the price, so the error stems from the empty roll and not from the cost.
        _loot.On(nameof(ILootProgression.ProcessRewardsLocallyDetailed), _ => new DetailedLootResult());
        _purse["summoningToken"] = 10;
        _shop.SummonFromPortalIfAffordable("ten", null, false, _results.Add);
        Assert.IsType<ErrorSummoningPortalResult>(_results.Single());
        Assert.Equal(10, _purse["summoningToken"]);
    }

    [Fact]
    public void TellsWhatPortalsThereAreAndWhatTheyCost()
    {
        Assert.Equal(["ten"], _shop.GetAllNonEventSummoningPortalIds());
        Assert.Equal(ResourceType.specialSummoningToken, _shop.GetSummonTokenType("event"));
        _purse["summoningToken"] = 4;
        // The cost is split by what the purse holds: 4 tokens, then 6 * 30 = 180 gems, listed
        // although there are no gems to pay them.
        Assert.Equal(["summoningToken 4", "gems 180"], _shop.GetActiveSummoningPortalCosts("ten")!.Select(cost => $"{cost.Id} {cost.Amount}"));
        // 5 lies below the first threshold and still gives Common, 20 equals the second, and 161
        // is beyond the last.
        Assert.Equal([Rarity.Common, Rarity.Uncommon, Rarity.Legendary], new[] { 5, 20, 161 }.Select(_shop.GetRarityForSummoningPortalShardAmount));
        // An unknown portal id does not throw: it reads as unaffordable, and the summon still
        // answers through the callback.
        Assert.Equal(SummoningPortalAffordability.NotEnoughResources, _shop.CanAffordSummoningPortal("nowhere"));
        _shop.SummonFromPortalIfAffordable("nowhere", null, false, _results.Add);
        Assert.IsType<CanNotAffordSummoningPortalResult>(_results.Single());
    }
}
