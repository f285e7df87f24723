/*
 * Replaces shops, resources, loot, ads and subscriptions with answers that need no store or
 * server. Purchases return what a test's delegates supply and take no payment, and the resource
 * amounts don't change with them. The elder shop is the exception that keeps state: selling shards
 * rewrites its list of units, and later queries see the new amounts. Other classes mostly return
 * constants, empty results or values from a public field.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

[AnswersNone("GetVisibleDynamicProducts GetPurchasableProducts GetVisibleProductsInDisplayLocation GetHeroReleaseEventChestPurchaseMetaData GetLegendaryEventChestPurchaseMetaData GetSeasonalEventChestPurchaseMetaData")]
[Refuses("GetRegularShopProduct GetChestOnlineFeatureType GetChestConfigRewards ShouldShowGreenDotWhenNew GetSummonTokenType GetRewardInLastSeasonalEventChestProduct ClaimDraftRewards")]
public class TestProductProgression : TestDouble<IProductProgression>
{
    /// <summary>The number of a hero's shards from which a portal has the next rarity.</summary>
    private static readonly int[] _shardsOfRarities = [41, 81, 131, 251];

    /// <summary>
    /// Used for both chest tier methods without a chest id. The overload that takes an id reads
    /// _GetChestTier instead, so a test may need to set both.
    /// </summary>
    public Func<int>? _getGenericChestTier;
    public Func<DetailedRewardResult?>? _summonFromPortal;
    public Func<bool>? _canPurchaseProduct;
    /// <summary>
    /// Each kind of purchase has its own delegate, and without one the rewards are null rather than
    /// an empty list.
    /// </summary>
    public Func<List<Reward>?>? _purchaseProduct, _purchaseMerchantProduct, _purchaseOfferProduct;
    public Func<TimeSpan>? _GetTimeLeftForOffer;
    public Func<QuillmarkProductId, ChestId?>? _GetChestIdForProduct;
    public Func<QuillmarkProductId, ProductCost?>? _GetProductCost;
    public Func<IRandomGenerator, ChestId, LootResult>? _GetProductLootResult;
    public Func<ChestId, string?>? _GetChestType;
    public Func<ChestId, int>? _GetChestTier;
    public Func<ChestId, List<PossibleReward>>? _GetPossibleChestRewards;
    public Func<ChestId, string>? _GetChestNameLocalizationTerm;
    public Func<Timestamp<Milliseconds, Server>?>? _GetReplacementTimeForMerchant;
    public Func<List<string>> _GetAllSummoningPortalIds = () => [];
    public Func<string, bool> _HasSummoningPortalDecoration = _ => false;
    public Func<OfferConfigId, OfferProduct> _GetOfferProductByConfigId = _ => new();
    /// <summary>
    /// Answers for the hero release event and the legendary event alike, so a test can't give them
    /// different products through this field.
    /// </summary>
    public ChestShopProduct? _HeroReleaseEventChestProduct;
    public bool _IsOfferStillActiveByConfigId = true, _CanAffordMerchantProductRefresh = true, _HasMerchantProductRefreshesLeft = true, _CanRefreshMerchantWithAdWatch = true;
    public int _GetDoubleValueBannerLimit = 3, _GetOfferSeenLocationIdValueFromDisplayLocation = 4, _GetOfferSeenLocationIdValueFromOfferSeenLocationId = 4;

    public int GetPlayerFacingChestTier() => _getGenericChestTier?.Invoke() ?? 0;
    public int GetChestTier() => _getGenericChestTier?.Invoke() ?? 0;
    public int GetChestTier(ChestId chestId) => _GetChestTier?.Invoke(chestId) ?? 0;
    /// <summary>
    /// False until a test sets the delegate, while the overload for offers below is true from the
    /// start.
    /// </summary>
    public bool CanPurchaseProduct(QuillmarkProductId _) => _canPurchaseProduct?.Invoke() == true;
    public bool CanPurchaseProduct(OfferGUID _) => true;
    public ChestId? GetChestIdForProduct(QuillmarkProductId productId) => _GetChestIdForProduct?.Invoke(productId);
    public ChestId? GetChestIdForProduct(MerchantProductId _) => null;
    public List<Reward>? PurchaseOfferProduct() => _purchaseOfferProduct?.Invoke();
    /// <summary>
    /// Hands the caller's random generator to the delegate, so a seeded generator gives repeatable
    /// loot only if the delegate draws from it alone.
    /// </summary>
    public LootResult GetChestLootResult(IRandomGenerator random, ChestId chestId) => _GetProductLootResult?.Invoke(random, chestId) ?? LootResult.Empty();
    public ChestShopProduct? GetHeroReleaseEventChestProduct() => _HeroReleaseEventChestProduct;
    public ChestShopProduct? GetLegendaryEventChestProduct() => _HeroReleaseEventChestProduct;
    public List<string> GetAllNonEventSummoningPortalIds() => _GetAllSummoningPortalIds();
    public int? GetMerchantRefreshCost() => 3;
    public Timestamp<Milliseconds, Server>? GetAvailableFromTimeForMerchant() => new Timestamp<Milliseconds, Server>();
    public string GetOfferSeenLocationIdFromDisplayLocation() => "SpecialOffer";

    /// <summary>
    /// The callback runs before the method returns. If onFinish is null, its argument isn't
    /// evaluated either, so _purchaseProduct isn't called and a test that counts purchases there
    /// sees none.
    /// </summary>
    public void PurchaseProduct(QuillmarkProductId productId, TrackPurchaseLocationConcern concern, Action<IPurchaseResult>? onFinish) => onFinish?.Invoke(new OfflinePurchaseResult(_purchaseProduct?.Invoke()));

    /// <summary>
    /// Reports success even when there is no delegate and the rewards are null, so a caller can't
    /// take the result as proof of rewards.
    /// </summary>
    public List<Reward>? PurchaseMerchantProduct(MerchantProductId productId, string merchantId, out PurchaseMerchantProductResult result)
    {
        result = PurchaseMerchantProductResult.Success;
        return _purchaseMerchantProduct?.Invoke();
    }

    /// <summary>
    /// Copies the rewards into a new list, so later changes to the delayed rewards don't reach the
    /// result. The list of chests is empty.
    /// </summary>
    public (DetailedRewardResult Rewards, List<ChestRewardResult> Chests) ClaimDelayedRewards(DelayedRewards delayedRewards) => (new() { ResultBeforeHeroUnlockConversion = [.. delayedRewards.rewards] }, []);
    public SummoningPortalAffordability CanAffordSummoningPortal() => SummoningPortalAffordability.Affordable;
    public List<ResourceAmount> GetActiveSummoningPortalCosts() => [];
    public string GetSummoningPortalDropTableId() => "";
    public string GetSummoningPortalMercyRoot() => "";
    /// <summary>
    /// Runs the delegate for its side effects and drops its result. Affordability isn't checked
    /// here.
    /// </summary>
    public void SummonFromPortalIfAffordable() => _summonFromPortal?.Invoke();
    /// <summary>
    /// Counts the thresholds that the amount reaches and uses the count as the number of the
    /// rarity. An amount of 40 gives 0, 41 gives 1, 100 gives 2, and 251 or more gives 4. It
    /// depends on the numeric values of Rarity, so reordering that enum changes the result.
    /// </summary>
    public Rarity GetRarityForSummoningPortalShardAmount(int rewardAmount) => (Rarity)_shardsOfRarities.Count(it => rewardAmount >= it);
}

[Refuses("Craft CanCraft GetCraftResult GetCraftCost GetCraftIngredients Cheat_UpdateResourceAmount")]
public class TestResourceProgression : TestDouble<IResourceProgression>
{
    /// <summary>
    /// The two overloads of GetResourceAmount use separate delegates with different defaults, 12 by
    /// type and 10 by category. A test that sets the amount of one resource should set both if the
    /// code under test uses both.
    /// </summary>
    public Func<ResourceType, int> _getResourceAmount = _ => 12;
    public Func<ResourceCategory, string, int> __getResourceAmountByCategory = (_, _) => 10;
    public Func<ResourceCategory, IReadOnlyDictionary<string, int>>? _GetAllAmountsOfCategory;
    /// <summary>
    /// Not derived from the amounts, so a test for a player who can't pay has to set this to false
    /// as well.
    /// </summary>
    public bool _HasResourceAmount = true;

    public int GetResourceAmount(ResourceType resourceType) => _getResourceAmount(resourceType);
    public int GetResourceAmount(ResourceCategory category, string resource) => __getResourceAmountByCategory(category, resource);
    /// <summary>
    /// Local changes to resources throw, so a test fails at once if its code path tries to make
    /// one.
    /// </summary>
    public void AddResourceLocally(ResourceCategory category, string resource, int amount) => throw new NotImplementedException();
    public void ReduceResourceLocally(ResourceCategory category, string resource, int amount) => throw new NotImplementedException();
}

public class TestElderShopProgression : TestDouble<IElderShopProgression>
{
    /// <summary>
    /// Shared by the queries and SellShards. Each entry's unit id and shard id should match,
    /// because GetExcessShards searches by the unit and SellShards by the shards.
    /// </summary>
    public List<EligibleUnitAndExcessShards> _GetEligibleUnitsAndExcessShards = [];
    public ResourceAmount _CurrencyGainedForSellingOneShard = new(ResourceType.elderShopCurrency, 2);

    /// <summary>
    /// Counts entries regardless of their shards, whereas the method below needs more than zero. A
    /// unit whose shards are sold out still counts here.
    /// </summary>
    public bool HasAnyEligibleUnit() => _GetEligibleUnitsAndExcessShards.Count > 0;
    public int GetAmountOfEligibleUnitsWithExcessShards() => _GetEligibleUnitsAndExcessShards.Count(it => it.ExcessShards.Amount > 0);
    /// <summary>
    /// The pattern rejects both a failed search and an entry without a unit, and the caller then
    /// gets zero shards under the requested id rather than null.
    /// </summary>
    public ResourceAmount GetExcessShards(string unitId) => _GetEligibleUnitsAndExcessShards.Find(it => it.Unit?.Id == unitId) is { Unit: not null } found ? found.ExcessShards : new(ResourceCategory.Shards, unitId, 0);
    public ResourceAmount ElderCurrencyGainedForSellingShards(int amountOfShards) => _CurrencyGainedForSellingOneShard * amountOfShards;
    public string GetTutorialIdForAfterSeeingUnlockPopup() => "";
    public string GetTutorialIdForWhenEnteringGameMode() => "";

    public (ResourceAmount Shards, ResourceAmount Gained) SellShards(string unitId, int amountToSell)
    {
        var index = _GetEligibleUnitsAndExcessShards.FindIndex(it => it.ExcessShards.Id == unitId);
        // An unknown unit sells nothing: the list stays unchanged, and both returned amounts are
        // zero.
        if (index < 0) return (new(ResourceCategory.Shards, unitId, 0), _CurrencyGainedForSellingOneShard * 0);
        var (unit, shards) = _GetEligibleUnitsAndExcessShards[index];
        // Makes a changed copy and stops at zero. Selling 3 of 5 shards leaves 2 and, at 2
        // currency for each shard, brings 6.
        var left = shards with { Amount = Math.Max(0, shards.Amount - amountToSell) };
        // The copy has to be written back, or later queries would still see the old amount. The
        // entry keeps its place in the list even with zero shards.
        _GetEligibleUnitsAndExcessShards[index] = new(unit, left);
        return (left, _CurrencyGainedForSellingOneShard * amountToSell);
    }
}

[AnswersNone("AddResourceBonusAmount")]
[Refuses("AddRollLocally GetRolls ClearUrnLocally GetCurrentIndexOfHardcodedDrop IncrementIndexOfHardcodedDrop ApplyReward GenerateRewardsFromNpcLootLocally ProcessRewardsLocally "
    + "ProcessRewardsLocallyDetailed ProcessBattleRewardsLocally ProcessRewardLocally GetReward ResolveDroptableRewards AddRewardBonusAmount GetSummoningProgress GetMercyMisses "
    + "ResetMercyMisses AddMercyMiss GetMercyMissState SetMercyMisses CheatSetMercyState GetDropTableLocaKey IsDropTable HasPendingDraft GetNextPendingDraft "
    + "ConsumePendingDraftReward GetDropTableInfo")]
public class TestLootProgression : TestDouble<ILootProgression>
{
    public Func<string, LootSource, IAdditionalLootSourceData?, LiveEventId?, PossibleReward> _CalculatePossibleReward = (_, _, _, _) => default;

    /// <summary>
    /// Both results are the very list that was passed in, so no hero unlock is converted, and a
    /// change to one shows in the other.
    /// </summary>
    public DetailedRewardResult DivideRewards(List<Reward> rewards) => new() { ResultBeforeHeroUnlockConversion = rewards, ResultAfterHeroUnlockConversion = rewards };
    public DropTableType GetDropTableType() => DropTableType.RandomRoll;
}

[AnswersNone("BuildDropChanceTree GetRewardList")]
public class TestDropChanceCalculator : TestDouble<IDropChanceCalculator>
{
    /// <summary>For scenes only; this field answers no operation.</summary>
    public Func<ChestId, List<PossibleReward>>? _GetPossibleRewards;

    public List<PossibleReward>? GetPossibleRewards() => null;
}

public class TestAdsProgression : TestDouble<IAdsProgression>
{
    /// <summary>
    /// Matches ShowDailyDealsVideo, which reports that no video is available. Making this true
    /// doesn't change that method's answer.
    /// </summary>
    public Func<bool> _IsAdAvailable = () => false;
    public Func<IAdsTokenProgression?> _GetAdsTokenProgression = () => null;

    public AdsAvailabilityResult ShowDailyDealsVideo() => AdsAvailabilityResult.NoRewardedVideosAvailable;
}

public class TestSubscriptionProgression : TestDouble<ISubscriptionProgression>
{
    public Dictionary<string, SubscriptionDto> Subscriptions = [];

    /// <summary>
    /// A missing id gives false and a null definition, while a null id throws. Tests add entries to
    /// Subscriptions directly.
    /// </summary>
    public bool TryGetSubscription(string subscriptionId, out SubscriptionDto? definition) => Subscriptions.TryGetValue(subscriptionId, out definition);
}

[Refuses(RefusesAttribute.All)]
public class TestSummoningPortalEventProgression : TestDouble<ISummoningPortalEventProgression>
{
    public List<LiveEventId> GetVisibleSummoningPortalEvents() => [];
}
