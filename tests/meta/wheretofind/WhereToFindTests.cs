/*
 * Tests where WhereToFindUtil sends a player who looks for a reward or has a quest to fulfil. The
 * fields are fakes and data that Create passes to a new util; Campaign describes a campaign by its
 * stars and turns that into a fake progression. Most tests set answers, let the util fill a list
 * of places and compare the text that Describe makes of it, so the order of places is tested along
 * with their choice. Many answers are lambdas over fields or locals, so changes made between two
 * questions take effect.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class WhereToFindTests
{
    private readonly Fake<IFeatureUnlocker> _features = Fake<IFeatureUnlocker>.New();
    private readonly Fake<IProductProgression> _products = Fake<IProductProgression>.New();
    private readonly Fake<IDropChanceCalculator> _chances = Fake<IDropChanceCalculator>.New();
    private readonly Fake<ILootCalculator> _loot = Fake<ILootCalculator>.New();
    private readonly Fake<IUnitProgression> _units = Fake<IUnitProgression>.New();
    private readonly Fake<IImprovementCalculator> _badges = Fake<IImprovementCalculator>.New();
    private readonly Fake<IPlayerProgression> _player = Fake<IPlayerProgression>.New();
    private readonly Fake<IPvpProgression> _pvp = Fake<IPvpProgression>.New();
    private readonly Fake<IWavesProgression> _waves = Fake<IWavesProgression>.New();
    private readonly Fake<IProductViewsConfig> _views = Fake<IProductViewsConfig>.New();
    private readonly Fake<ISummoningPortalEventProgression> _portalEvents = Fake<ISummoningPortalEventProgression>.New();
    /// <summary>
    /// The util gets this very object, so tests switch settings in globalValues between two
    /// searches.
    /// </summary>
    private readonly GameConfigDto _config = new() { globalValues = new() };
    private readonly List<Campaign> _campaigns = [];

    public WhereToFindTests()
    {
        // Tests start with open campaigns and a player of level 5; what else has to be unlocked
        // they say themselves.
        _features.On(nameof(IFeatureUnlocker.HasUnlockedCampaign), _ => true);
        _player.On(nameof(IPlayerProgression.GetPowerLevel), _ => new Level(5));
    }

    /// <summary>A campaign with 2 battles of introduction, and what its battles give.</summary>
    private sealed class Campaign(CampaignType type, string id, int reached, params int[] stars)
    {
        public readonly CampaignType Type = type;
        public readonly string Id = id;
        /// <summary>
        /// Rewards is what a battle can give at all, Left what the player can still get there. A
        /// battle missing from either has an empty list.
        /// </summary>
        public readonly Dictionary<int, List<PossibleReward>> Rewards = [], Left = [];
        public readonly Dictionary<int, string> Enemies = [];
        public bool IsLocked;
        /// <summary>
        /// The fake is made once and kept, but its lambdas read Rewards, Left, Enemies and IsLocked
        /// at each call, so these may be filled later. The stars have one number for each location,
        /// the first two being the introduction, which does not count for completion. Index 3 alone
        /// has a token progression, whose placeholder answers leave the battle without attempts.
        /// The enemy stands in the second team, after an empty first one.
        /// </summary>
        public ICampaignProgression Object => field ??= Fake<ICampaignProgression>.New().On("get_CampaignType", _ => Type).On("get_CampaignId", _ => Id)
            .On("get_AMOUNT_OF_TUTORIAL_LEVELS", _ => 2).On(nameof(ICampaignProgression.GetNumberOfLocations), _ => stars.Length)
            .On(nameof(ICampaignProgression.GetLastLocationIndexReached), _ => reached)
            .On(nameof(ICampaignProgression.GetStarsOfLocation), arguments => stars[(int)arguments[0]!])
            .On(nameof(ICampaignProgression.HasCompletedCampaign), _ => stars.Skip(2).All(count => count == 3))
            .On(nameof(ICampaignProgression.IsLocked), _ => IsLocked)
            .On(nameof(ICampaignProgression.GetTokenProgression), arguments => arguments[0] is 3 ? Placeholder.Of<ICampaignTokenProgression>() : null)
            .On(nameof(ICampaignProgression.GetAllBossLocationIndices), _ => new List<int> { 2, 4 })
            .On(nameof(ICampaignProgression.GetCampaignBattle), arguments => Enemies.TryGetValue((int)arguments[0]!, out string? enemy)
                ? new CampaignConfigDto { units = [[], [enemy]], playerTeams = [TeamId.Team1_Default, TeamId.Team2_DefaultEnemy] }
                : null)
            .On(nameof(ICampaignProgression.GetRewardsForLocation), arguments => Rewards.GetValueOrDefault((int)arguments[0]!) ?? [])
            .On(nameof(ICampaignProgression.PossibleRewardsLeftForLocation), arguments => Left.GetValueOrDefault((int)arguments[0]!) ?? []).Object;
    }

    /// <summary>
    /// The campaign lambdas look into _campaigns when asked. Its order is the order in which the
    /// util meets the campaigns, and its first entry is also the funnel campaign, so that question
    /// needs a list that is not empty.
    /// </summary>
    private WhereToFindUtil Create() => new(
        TestFeatures.With(
            Fake<ICampaignProgressions>.New()
                .On(nameof(ICampaignProgressions.IterateOverAllCampaigns), _ => _campaigns.Select(campaign => campaign.Object))
                .On(nameof(ICampaignProgressions.GetFunnelCampaign), _ => _campaigns[0].Object)
                .On(nameof(ICampaignProgressions.GetCampaigns), arguments => Of((CampaignType)arguments[0]!).ToDictionary(campaign => campaign.Id, campaign => campaign.Object))
                .On(nameof(ICampaignProgressions.GetCampaign), arguments => Of((CampaignType)arguments[0]!).FirstOrDefault(campaign => campaign.Id == (string)arguments[1]!)?.Object)
                .Object,
            Fake<IResourceProgression>.New().On(nameof(IResourceProgression.CanCraft), _ => new NoRecipeCraftResourceResult()).Object,
            _products.Object, _features.Object, _chances.Object, _player.Object,
            _units.Object, _pvp.Object, _waves.Object, _badges.Object,
            _portalEvents.Object),
        new TestLog(), _loot.Object, Placeholder.Of<IGuildBossProgressionData>(), new TimeSource(),
        Fake<IViewsConfig>.New().On(nameof(IViewsConfig.GetProductViewsConfig), _ => _views.Object).Object, _config);

    private IEnumerable<Campaign> Of(CampaignType type) => _campaigns.Where(campaign => campaign.Type == type);

    /// <summary>
    /// The chance is in percent. Without one the reward has no probability of its own, and the
    /// tests expect such a reward to be reported as 100.
    /// </summary>
    private static PossibleReward Gives(Reward reward, double? percent = null) => new() { Reward = reward, HasProbability = percent != null, Probability = percent ?? 0 };
    private static Reward Shards(string hero) => Reward.ForResource(ResourceCategory.Shards, hero, 1);

    /// <summary>
    /// Battles are written as campaign:index, waves with track and chance. Sources without a case
    /// of their own appear under their type name without the prefix, so renaming such a type
    /// changes expectations.
    /// </summary>
    private static string Describe(List<WhereToFindData> places) => string.Join(" ", places.Select(place => place.Source() switch
    {
        WhereToFind_CampaignBattleLocation_Data battle => $"{battle.Location.CampaignId}:{battle.Location.LocationIndex}",
        WhereToFind_HeroDetailScreenOfSpecificHero_Data hero => hero.UnitId,
        WhereToFind_SummoningPortalEventLocation portal => $"event{portal.ConfigModel?.nameKey}",
        WhereToFind_WavesLocation_Data waves => $"waves{waves.TrackIndex}={place.Probability()}",
        var other => other.GetType().Name.Replace("WhereToFind_", ""),
    }));

    /// <summary>
    /// Builds a new util for each search, so nothing that a util might remember passes from one
    /// search to the next.
    /// </summary>
    private string Find(string reward, ResourceCategory? category = null)
    {
        List<WhereToFindData> places = [];
        Create().AddAllLocationsWhereYouCanFindAReward(places, reward, category, null);
        return Describe(places);
    }

    [Fact]
    public void BattlesTellTheirBestChance()
    {
        // The first number is the last index reached, the others are stars. Battle 5 of a lies
        // beyond its 4, and b counts as not reached despite its 5, because its campaign is not
        // unlocked below.
        Campaign open = new(CampaignType.Standard, "a", 4, 0, 0, 0, 0, 0, 0), elite = new(CampaignType.Elite, "b", 5, 0, 0, 0, 0);
        _campaigns.AddRange([elite, open]);
        _features.On(nameof(IFeatureUnlocker.HasUnlockedCampaign), arguments => (string)arguments[1]! == "a");
        // A drop chance is a fraction here and a percentage in the places, so 0.25 turns up as 25.
        _chances.On(nameof(IDropChanceCalculator.GetPossibleRewards), _ => new List<PossibleReward> { Gives(Shards("x"), 0.25) });
        open.Rewards[1] = open.Rewards[2] = open.Rewards[3] = open.Rewards[4] = [Gives(Shards("x"), 10), Gives(Shards("x"), 40)];
        open.Rewards[5] = [Gives(Shards("x"), 10), Gives(new LootTable("table").Reward)];
        // Left is set for battles 2 and 3 but not for 4, which therefore drops out although
        // Rewards has an entry for it.
        elite.Rewards[2] = [Gives(Shards("x"))];
        // The stars of battle 4 are earned.
        open.Left[2] = open.Left[3] = [Gives(Shards("x"), 5)];
        WhereToFindUtil util = Create();
        // Reached battles go by what is left, so a:2 shows 5 and not 40. Battle 5 goes by its full
        // rewards and takes the better of 10 and 25. Battle 1 belongs to the introduction and is
        // missing.
        Assert.Equal(
            [("a", 2, true, true, 5), ("a", 3, true, false, 5), ("a", 5, false, true, 25), ("b", 2, false, true, 100)],
            util.GetLocationsForRewardId("x", ResourceCategory.Shards).Select(place => (place.CampaignId, place.LocationIndex, place.IsReached, place.HasAttempts, place.Probability)));
        Assert.Empty(util.GetLocationsForRewardId("x", null));
        // Reached battles come first, even a:3 without attempts; among the unreached, b:2 with 100
        // comes before a:5 with 25.
        Assert.Equal("a:2 a:3 b:2 a:5", Find("x", ResourceCategory.Shards));
    }

    private sealed record LootTable(string Id)
    {
        public Reward Reward => Reward.ForDropTable(Id, 1);
    }

    [Fact]
    public void SomeResourcesHavePlacesOfTheirOwn()
    {
        Campaign campaign = new(CampaignType.Standard, "a", 4, 0, 0, 0);
        _campaigns.Add(campaign);
        // The same battle gives all three resources, so a search that leaves out a:2 does so on
        // purpose: hreShards and gold have their event alone, while dust has burning and the
        // battle.
        campaign.Rewards[2] = [.. new[] { "gold", "dust", "hreShards" }.Select(id => Gives(Reward.ForResource(ResourceCategory.Global, id, 1)))];
        campaign.Left[2] = campaign.Rewards[2];
        Assert.Equal("HeroReleaseEventLocation_Data", Find("hreShards", ResourceCategory.Global));
        Assert.Equal("TreasureBeachGeneralRewardLocation_Data", Find("gold", ResourceCategory.Global));
        Assert.Equal("ItemBurning_Data a:2", Find("dust", ResourceCategory.Global));
        // The featured hero leads to the shop as long as the shop is not unlocked; after that this
        // place is no longer listed.
        _config.globalValues.featuredHeroes = new() { ["elderShopMerchant"] = "x" };
        Assert.Equal("ElderShopLocation_Data", Find("x", ResourceCategory.Shards));
        _features.On(nameof(IFeatureUnlocker.HasUnlockedElderShop), _ => true);
        Assert.Equal("", Find("x", ResourceCategory.Shards));
    }

    [Fact]
    public void PortalsThatWantMoreOfThePlayerAreNamedAsLocked()
    {
        // The lambda below hands out this one object, so the later changes to it reach the util
        // without another On. Level 1 is met by the player's 5.
        RewardDropRequirements requirements = new() { minPowerLevel = new(1) };
        _products.On(nameof(IProductProgression.GetAllSummoningPortalIds), _ => new List<string> { "portal" })
            .On(nameof(IProductProgression.GetSummoningPortalDropTableId), _ => "table");
        _loot.On(nameof(ILootCalculator.GetRewardDropRequirementsRewardInDropTable), _ => requirements);
        // The hero lies in a nested table: 0.5 for the table times 0.2 within it makes the
        // expected 0.1.
        _chances.On(nameof(IDropChanceCalculator.GetRewardList), _ => new List<DropChanceEntry>
        {
            new() { Reward = new LootTable("inner").Reward, Probability = 0.5, Entries = [new() { Reward = Shards("x"), Probability = 0.2 }] },
        });
        List<WhereToFindData> places = [];
        Create().AddAllLocationsWhereYouCanFindAReward(places, "x", ResourceCategory.Shards, null);
        Assert.Equal((0.1, true), (Assert.Single(places).Probability(), places[0].IsUnlocked(_features.Object)));

        (requirements.heroUnlocked, places) = ("someone", []);
        Create().AddAllLocationsWhereYouCanFindAReward(places, "x", ResourceCategory.Shards, null);
        // A hero that has to be unlocked first keeps the portal in the list, but with chance 0 and
        // locked.
        Assert.Equal((0, false), (Assert.Single(places).Probability(), places[0].IsUnlocked(_features.Object)));
        // Eligibility requirements go further than a missing hero: the portal is not listed at
        // all.
        requirements.heroEligibilityRequirements = new();
        Assert.Equal("", Find("x", ResourceCategory.Shards));
    }

    [Fact]
    public void EventsForTheHeroComeFirst()
    {
        // Event 1 features nobody, 2 and 3 feature x, and 4 is in its grace period. The name key
        // repeats the id, so Describe shows which event was meant.
        _portalEvents.On(nameof(ISummoningPortalEventProgression.GetVisibleSummoningPortalEvents), _ => new List<LiveEventId> { new("1"), new("2"), new("3"), new("4") })
            .On(nameof(ISummoningPortalEventProgression.GetPortalEventState), arguments => (LiveEventId)arguments[0]! == new LiveEventId("4") ? LiveEventState.Grace : LiveEventState.Active)
            .On(nameof(ISummoningPortalEventProgression.GetPortalConfigModel), arguments => new SummoningPortalEventConfigModel
            {
                nameKey = ((LiveEventId)arguments[0]!).GetStringValue(), featuredHeroes = (LiveEventId)arguments[0]! == new LiveEventId("1") ? [] : ["x"],
            });
        _products.On(nameof(IProductProgression.GetSummoningPortalDropTableId), _ => "table");
        _loot.On(nameof(ILootCalculator.GetRewardDropRequirementsRewardInDropTable), _ => new RewardDropRequirements { minPowerLevel = new(1) });
        // The events that feature the hero come before event 1, and of those two the one listed
        // later comes first. Event 4 is left out because it is no longer active.
        Assert.Equal("event3 event2 event1", Find("x", ResourceCategory.Shards));

        // Whoever does not have the hero yet can win it where it is featured.
        _loot.On(nameof(ILootCalculator.GetRewardDropRequirementsRewardInDropTable), _ => new RewardDropRequirements { minPowerLevel = new(1), heroUnlocked = "x" });
        List<WhereToFindData> places = [];
        Create().AddAllLocationsWhereYouCanFindAReward(places, "x", ResourceCategory.Shards, null);
        // The requirement asks for x itself. The two events that feature x are open all the same,
        // and event 1 stays locked.
        Assert.Equal([true, true, false], places.ConvertAll(place => place.IsUnlocked(_features.Object)));
    }

    [Fact]
    public void AProductIsNamedOnceUnlessItsViewSaysNo()
    {
        ShopProductPlacementMap<ShopProduct> shop = new();
        OfferProduct offer = new() { offerProductId = new("offer") };
        ChestShopProduct chest = new() { productId = new("chest") };
        // Two products in three places make six placements, of which one result may remain:
        // "hidden" is refused by the fake below, and "second" repeats what "first" has shown.
        foreach (string place in new[] { "hidden", "first", "second" }) shop.AddProducts(place, [chest, offer]);
        _products.On(nameof(IProductProgression.GetPurchasableProducts), _ => shop).On(nameof(IProductProgression.GetChestIdForProduct), _ => new ChestId("c"))
            .On(nameof(IProductProgression.GetPossibleChestRewards), _ => new List<PossibleReward> { Gives(Shards("x"), 1) })
            .On(nameof(IProductProgression.IsDisplayLocationIncludedInWhereToFind), arguments => (string)arguments[0]! != "hidden");
        Assert.Equal("first", Assert.Single(Create().GetOffersForRewardId("x", ResourceCategory.Shards)).displayLocation);
        Assert.Equal("OfferLocation_Data", Find("x", ResourceCategory.Shards));
        // With this setting on, an offer needs the consent of its view, which is missing at first
        // and given two lines further down.
        _config.globalValues.ignoreOldOffersInFindPopup = true;
        Assert.Equal("", Find("x", ResourceCategory.Shards));
        _views.On(nameof(IProductViewsConfig.ShouldIncludeOfferInWhereToFind), _ => true);
        Assert.Equal("OfferLocation_Data", Find("x", ResourceCategory.Shards));
    }

    [Fact]
    public void WavesAreNamedOnceForEachBattle()
    {
        // This local function hides the usual meaning of List<T>(): without new, the calls below
        // take a disposable list from the pool. The lambdas take one for each answer, as a list
        // may go back to the pool once its reader disposes it.
        static DisposableList<T> List<T>(params T[] items) => ListPool<T>.GetDisposable(items);
        _features.On(nameof(IFeatureUnlocker.HasUnlockedWaves), _ => true);
        // Track 0 gives the hero in its waves 1 and 2, which differ only in the last index. Tracks
        // 1 and 2 give one-time rewards, and the flag is set for track 1.
        _waves.On(nameof(IWavesProgression.IterateOverAllIndices), _ => new[] { (0, 0, 0, 0), (0, 0, 0, 1), (0, 0, 0, 2), (1, 0, 0, 0), (2, 0, 0, 0) })
            .On(nameof(IWavesProgression.GetRegularRewards), arguments => arguments is [0, _, _, > 0] ? List(Gives(Shards("x"), 20)) : List<PossibleReward>())
            .On(nameof(IWavesProgression.GetOneTimeRewards), arguments => arguments[0] is 0 ? List<OneTimeReward>() : List(new OneTimeReward(Gives(Shards("x"), 30), arguments[0] is 1), new OneTimeReward(Gives(Shards("x"), 10), arguments[0] is 1)));
        // Waves 1 and 2 of track 0 fall together into one place. Track 1 is missing because of its
        // flag, while the two open rewards of track 2 are both named, 30 before 10.
        Assert.Equal("waves0=20 waves2=30 waves2=10", Find("x", ResourceCategory.Shards));

        // Who has won all battles of an alliance can honour nobody there any more.
        _features.On(nameof(IFeatureUnlocker.HasUnlockedHonorYourHeroes), _ => true);
        // This replaces the earlier answer for the same method, so no wave is left to give rewards
        // and the result can come only from the honoured heroes.
        _waves.On(nameof(IWavesProgression.IterateOverAllIndices), _ => Array.Empty<(int, int, int, int)>())
            .On(nameof(IWavesProgression.GetNumberOfTracks), _ => 2).On(nameof(IWavesProgression.GetNumberOfTiers), _ => 1)
            .On(nameof(IWavesProgression.GetTierWaveStatus), arguments => arguments[0] is 0 ? WaveStatus.Repeatable : WaveStatus.Open)
            .On(nameof(IWavesProgression.GetUnitIdsOfHeroesWithEnoughPowerToPlayTier), _ => new List<string> { "x" })
            .On(nameof(IWavesProgression.CalculatePossibleRewardsOfHonorYourHeroes), _ => new List<PossibleReward> { Gives(Shards("x")) });
        // Track 0 is already repeatable and drops out, track 1 is still open. Its reward has no
        // chance of its own and counts as 100.
        Assert.Equal("waves1=100", Find("x", ResourceCategory.Shards));
    }

    [Fact]
    public void TheArenaNamesChestsThatAreYetToCome()
    {
        // Five tiers: x at 0, 1 and 3, no x at 2, and a last one for which no reward is set, which
        // the util has to get past.
        List<PvpTierDto> tiers = [.. new[] { "x", "x", "", "x" }.Select(chest => new PvpTierDto { reward = new() { chestId = new(chest) } }), new()];
        // The season's end positions skip the first tier, so their indices are one lower than
        // those of the tiers. The player stands in tier 1.
        _pvp.On(nameof(IPvpProgression.GetCurrentSeason), _ => Fake<ISeason>.New().On(nameof(ISeason.GetLeagueTiers), _ => tiers).Object)
            .On(nameof(IPvpProgression.GetPvpLeagueConfigData), _ => new PvpLeagueDto { leagueSeasonEndPositions = [.. tiers.Skip(1).Select(tier => new PvpLeagueSeasonEndPosition { reward = tier.reward })] }).On(nameof(IPvpProgression.GetTierIndex), _ => 1);
        _products.On(nameof(IProductProgression.GetPossibleChestRewards), _ => new List<PossibleReward> { Gives(Shards("x")) });
        WhereToFindUtil util = Create();
        // The single & makes both calls run, so that both lists are assigned even if the first
        // answer is false.
        Assert.True(util.IsDroppedInPvpProgressChest("x", ResourceCategory.Shards, out List<int> progress) & util.IsDroppedInPvpSeasonChest("x", ResourceCategory.Shards, out List<int> season));
        // Progress leaves out tier 0, which lies behind the player, but includes the current tier
        // 1. The end positions do not depend on the tier, so 0 and 2 both count. Lists are equal
        // only by reference, which is why the comparison is written out.
        Assert.Equal(([1, 3], [0, 2]), (progress, season), (a, b) => a.Item1.SequenceEqual(b.Item1) && a.Item2.SequenceEqual(b.Item2));
    }

    [Fact]
    public void QuestsGetTheBattleThatHelps()
    {
        // In a, battles 3 and 5 lack stars and 5 is the last one reached. done has nothing to
        // improve, the open battle of b is not reached, and e has its one candidate at 3.
        _campaigns.AddRange([
            new(CampaignType.Standard, "a", 5, 0, 0, 3, 2, 3, 1, 0), new(CampaignType.Standard, "done", 3, 3, 3, 3, 3), new(CampaignType.Standard, "b", 3, 0, 0, 3, 3, 0),
            new(CampaignType.Standard, "locked", 0, 0, 0, 0) { IsLocked = true }, new(CampaignType.Elite, "e", 3, 0, 0, 3, 1, 0)]);
        WhereToFindUtil util = Create();
        string Ask(Action<List<WhereToFindData>> question)
        {
            List<WhereToFindData> places = [];
            question(places);
            return Describe(places);
        }

        // Without a type the elite campaign, last in the list, provides the latest battle. The
        // easiest one is a:3, since the last battle reached in a campaign is avoided while there
        // is another.
        Assert.Equal("e:3", Ask(util.AddLatestUnsolvedOrLatestCampaignBattle));
        Assert.Equal("a:3", Ask(util.AddEasiestUnsolvedCampaignBattleOrLatestBattle));
        Assert.Equal("a:5", Ask(places => util.AddLatestUnsolvedOrLatestCampaignBattle(places, CampaignType.Standard)));
        Assert.Equal("a:3", Ask(places => util.AddEasiestUnsolvedCampaignBattleOrLatestBattle(places, CampaignType.Standard)));
        // The last one reached is not easy, and there is no other.
        Assert.Equal("e:3", Ask(places => util.AddEasiestUnsolvedCampaignBattleOrLatestBattle(places, CampaignType.Elite)));
        // Battle 4 has its three stars, and the util does not move on to 5 by itself; asked about
        // 5, which has one star, it names that battle.
        Assert.Equal("", Ask(places => util.AddNextUnsolvedCampaignBattle(places, CampaignType.Standard, "a", 4)));
        Assert.Equal("a:5", Ask(places => util.AddNextUnsolvedCampaignBattle(places, CampaignType.Standard, "a", 5)));
        // The bosses are at 2 and 4. a:4 also has three stars and a higher index, but the later
        // campaign counts first, which leads to e:2.
        Assert.Equal("e:2", Ask(util.AddLatestThreeMedalBossBattleWithAttemptsLeft));
    }

    [Fact]
    public void QuestsAboutEnemiesGetABattleWithThem()
    {
        Campaign first = new(CampaignType.Standard, "a", 4, 0, 0, 1, 1, 3), done = new(CampaignType.Standard, "done", 2, 3, 3, 3), mirror = new(CampaignType.Mirror, "mirror1", 2, 0, 0, 1);
        (first.Enemies[2], first.Enemies[3], first.Enemies[4], done.Enemies[2], mirror.Enemies[2]) = ("rat", "rat", "wolf", "bear", "bat");
        _campaigns.AddRange([first, done, mirror]);
        // A unit's faction is its own name here, so the faction filter below picks a single kind
        // of enemy.
        _units.On(nameof(IUnitProgression.GetPropertiesForUnit), arguments => new UnitProperties { FactionId = (string)arguments[0]! });
        WhereToFindUtil util = Create();
        string Ask(string enemy, bool latest)
        {
            List<WhereToFindData> places = [];
            if (latest) util.AddLatestUnsolvedOrPlayableCampaignBattleMatchingFilter(places, new UnitWithFactionFilter(enemy));
            else util.AddEasiestUnsolvedOrPlayableCampaignBattleMatchingFilter(places, new UnitWithFactionFilter(enemy));
            return Describe(places);
        }

        Assert.Equal(("a:3", "a:2"), (Ask("rat", true), Ask("rat", false)));
        // The wolf's battle already has three stars, but its campaign is not completed, so both
        // questions fall back on it.
        Assert.Equal(("a:4", "a:4"), (Ask("wolf", true), Ask("wolf", false)));
        // In a completed campaign the search for the latest battle still finds the bear, and the
        // search for the easiest one finds nothing.
        Assert.Equal(("done:2", ""), (Ask("bear", true), Ask("bear", false)));
        Assert.Equal(("mirror1:2", "mirror1:2"), (Ask("bat", true), Ask("bat", false)));
    }

    [Fact]
    public void WhoCanImproveNowComesBeforeStrongerHeroes()
    {
        // The second value matters as much as the level: "empty" is green with 0 and is passed
        // over, although it is stronger than weak.
        Dictionary<string, ImprovementState> states = new()
        {
            ["strong"] = new(ImprovementLevel.Yellow, 1), ["empty"] = new(ImprovementLevel.Green, 0), ["weak"] = new(ImprovementLevel.Green, 1), ["weaker"] = new(ImprovementLevel.Green, 1),
        };
        int power = 9;
        // Powers run from 9 for strong down to 6 for weaker in the order of the keys. The list is
        // then reversed, so that taking the first match would give weaker and not weak.
        List<IUnitModel> units = [.. states.Keys.Select(id => (id, power: power--)).Reverse().Select(
            unit => Fake<IUnitModel>.New().On("get_Id", _ => unit.id).On(nameof(IUnitModel.GetPower), _ => unit.power).Object)];
        _units.On(nameof(IUnitProgression.GetUnlockedUnitsAndMachines), _ => units.ToList());
        _badges.On(nameof(IImprovementCalculator.GetForAllUnitUpgrades), arguments => states[(string)arguments[0]!]);
        List<WhereToFindData> places = [];
        WhereToFindUtil util = Create();
        util.AddStrongestHeroWithAvailableUpgrade(places);
        // The fake reads states when asked, so the same util now finds no green hero with an
        // upgrade and falls back on the yellow one.
        states["weak"] = states["weaker"] = default;
        util.AddStrongestHeroWithAvailableUpgrade(places);
        // A hint that names a hero is followed as it is, although no unit with that id exists
        // here.
        util.AddHeroForUpgrade(places, new(0, 1, "", default, null, new() { heroId = "hinted" }));
        Assert.Equal("weak strong hinted", Describe(places));
    }

    [Fact]
    public void OpenPlacesComeFirst()
    {
        // The location index keeps its default, which is why the expected battles end in :0.
        static WhereToFindData Battle(string id, bool reached, bool attempts) => new(
            new WhereToFind_CampaignBattleLocation_Data(new() { CampaignId = id, IsReached = reached, HasAttempts = attempts }, default), 1);
        List<WhereToFindData> places = [Battle("a", true, false), Battle("b", true, true), Battle("c", false, true), Battle("d", true, true), new(new WhereToFind_PvpLocation_Data(), 1)];
        // Open battles with attempts come first, then the reached one without, then what is
        // closed. Places of equal rank keep their order, b before d and c before the arena, which
        // a plain List.Sort would not promise.
        WhereToFindUtil.SortAvailableLocationsFirst(places, _features.Object);
        Assert.Equal("b:0 d:0 a:0 c:0 PvpLocation_Data", Describe(places));
    }
}
