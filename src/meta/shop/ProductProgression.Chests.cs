/*
 * Finds the content, name and type of a chest for the player's power level, opens chests, and
 * gathers the chests that the hero release, legendary and seasonal events sell. A chest has a list
 * of tiers, and GetChestConfigDto picks the one that most getters here read from. The event
 * methods take the tier from the visible event module and use it as a position among the products
 * visible in the event's display location. Opening runs through GetChestLootResult, which tells
 * the quests and lends the random generator a breadcrumb logger while the loot is drawn.
 */
using KalnCore;

namespace KalnMeta;

// Chests. Their content depends on the player's power level. Three events sell their chests one after the other.
public sealed partial class ProductProgression
{
    private sealed record RewardsResult(List<Reward> Rewards, string? Breadcrumbs);

    /// <summary>
    /// Serves as the display location of the hero release event. The other two events name theirs
    /// through their shop segment id.
    /// </summary>
    private const string HeroReleaseEvent = "heroReleaseEvent";

    public ChestId? GetChestIdForProduct(QuillmarkProductId productId) => GetProduct(productId)?.chestId;
    public ChestId? GetChestIdForProduct(MerchantProductId productId) => GetMerchantProduct(productId)?.chestId;

    public int GetChestTier() => _playerProgression.GetPowerLevel().ToZeroBasedIndex();
    /// <summary>
    /// A player above the last tier gets the last one: with 5 tiers and a power level index of 7,
    /// the result is min(7, 4) = 4. An unconfigured chest gives 0 and an error in the log.
    /// </summary>
    public int GetChestTier(ChestId chestId) => TryGetChestConfigDtos(chestId, out var tiers) ? Math.Min(GetChestTier(), tiers.Count - 1) : 0;

    /// <summary>
    /// For a chest on sale in one of the events, the tier is its zero-based position among the
    /// products visible there, not the player's power level. The events are asked in a fixed order,
    /// and the first that shows the chest decides. Other chests fall back to GetChestTier.
    /// </summary>
    public int GetPlayerFacingChestTier(ChestId chestId)
    {
        foreach (string? displayLocation in (string?[])[HeroReleaseEvent, _legendaryEventProgression.GetShopSegmentId(), _seasonalEventProgression.GetShopSegmentId()])
        {
            if (string.IsNullOrEmpty(displayLocation)) continue;
            int index = GetVisibleProductsInDisplayLocation(displayLocation)
                .FindIndex(product => product is ChestShopProduct chest && GetChestIdForProduct(chest.productId) == chestId);
            if (index >= 0) return index;
        }
        return GetChestTier(chestId);
    }

    public string[] GetChestConfigRewards(ChestId chestId) => GetChestConfigDto(chestId)?.rewards.ToArray() ?? [];
    public OnlineFeature? GetChestOnlineFeatureType(ChestId chestId) => GetChestConfigDto(chestId)?.onlineFeature;
    public string GetChestNameLocalizationTerm(ChestId chestId) => GetChestConfigDto(chestId)?.locaKey ?? "";

    /// <summary>
    /// The configured type is compared in lower case. If it is the general type of an event, the
    /// type that the event currently reports replaces it; any other type is returned as it is
    /// written, and null stays null.
    /// </summary>
    public string? GetChestType(ChestId chestId)
    {
        string? type = GetChestConfigDto(chestId)?.type;
        return type?.ToLowerInvariant() switch
        {
            HeroReleaseEventProgression.HRE_CHEST_TYPE => _heroReleaseEventProgression.GetEventChestType(),
            LegendaryEventProgression.LEG_CHEST_TYPE => _legendaryEventProgression.GetEventChestType(),
            SeasonalEventProgression.SEASONAL_CHEST_TYPE => _seasonalEventProgression.GetEventChestType(),
            _ => type,
        };
    }

    /// <summary>Leaves out drop tables that would give this player nothing.</summary>
    public List<PossibleReward> GetPossibleChestRewards(ChestId chestId) =>
    [
        .. GetChestConfigRewards(chestId).Select(reward => _lootProgression.CalculatePossibleReward(reward, LootSource.Chest, null, null))
            .Where(possible => possible.Reward is not { Type: RewardType.DropTable } table || !_lootProgression.WouldGiveNothing(table)),
    ];

    public LootResult GetChestLootResult(IRandomGenerator random, ChestId chestId, LootSource lootSource)
    {
        // The loots are marked as coming from a chest, while the lootSource of the caller is
        // handed on separately below.
        List<Loot> loots = [.. GetChestConfigRewards(chestId).Select(reward => new Loot(LootSource.Chest, reward))];
        _questEventHandler.ChestOpened();
        BreadcrumbLogger breadcrumbs = new(_logger);
        // The logger is attached only for this one draw. The finally block detaches it even if
        // processing throws, as otherwise later draws from the same generator would still write to
        // it.
        random.SetBreadcrumbLogger(breadcrumbs);
        try
        {
            LootResult result = _lootProgression.ProcessRewardsLocally(random, loots, null, breadcrumbs, lootSource, null);
            result.Breadcrumbs = breadcrumbs.GetAllBreadcrumbs();
            return result;
        }
        finally
        {
            random.UnsetBreadcrumbLogger();
        }
    }

    /// <summary>
    /// When this returns true, the list has at least one tier, so tiers.Count - 1 is a valid index
    /// for the callers. An empty list is treated like a missing chest: it is logged as an error and
    /// gives false.
    /// </summary>
    private bool TryGetChestConfigDtos(ChestId chestId, out List<ChestConfigDto> tiers)
    {
        if (_lootConfig.chests.GetValueOrDefault(chestId.GetStringValue() ?? "") is { Count: > 0 } found)
        {
            tiers = found;
            return true;
        }
        _logger.Log(
            "ProductProgression: unconfigured Chest", LogTopic.Products, LogLevel.Error,
            StackDict.New("chestId", chestId, "availableChestIds", string.Join(", ", _lootConfig.chests.Keys)));
        tiers = [];
        return false;
    }

    /// <summary>
    /// Uses the same limit as GetChestTier(ChestId), but looks the tiers up only once, so that an
    /// unconfigured chest is logged once per call.
    /// </summary>
    private ChestConfigDto? GetChestConfigDto(ChestId chestId) =>
        TryGetChestConfigDtos(chestId, out var tiers) ? tiers[Math.Min(GetChestTier(), tiers.Count - 1)] : null;

    /// <summary>Whether the offer sells a chest that exists.</summary>
    private bool IsProductWithValidChestId(OfferProduct offer) =>
        offer.productId is { } productId && GetProduct(productId) is { productType: ProductType.chest, chestId: { } chestId } && GetChestConfigDto(chestId) != null;

    /// <summary>
    /// Gives null, after a report, for a product without a chest. Otherwise the chest is really
    /// opened, with _random as the generator, so a call also counts for the quests.
    /// </summary>
    private RewardsResult? GetChestLootResultSafe(QuillmarkProductId productId, ProductConfigDto product)
    {
        if (_contract.Require(
            product.chestId != null, $"Product is of type {ProductType.chest} but has no chest configured", StackDict.New("id", productId))) return null;
        LootResult loot = GetChestLootResult(_random, product.chestId!.Value, LootSource.Chest);
        return new(GetRewards(loot), loot.Breadcrumbs);
    }

    private static List<Reward> GetRewards(LootResult loot) => loot.Rewards.ConvertAll(reward => reward.Reward!);

    // Events

    public ChestShopProduct? GetHeroReleaseEventChestProduct() => _heroReleaseEventProgression.GetVisibleLiveEventComponent(out var module)
        ? GetEventChestProduct(module.currentEventChestTier, HeroReleaseEvent, _heroReleaseEventProgression.GetEventChestType)
        : null;

    public ChestShopProduct? GetLegendaryEventChestProduct() => _legendaryEventProgression.GetVisibleLiveEventComponent(out var module)
        ? GetEventChestProduct(module.currentEventChestTier, module.shopSegmentId, _legendaryEventProgression.GetEventChestType)
        : null;

    public ChestShopProduct? GetSeasonalEventChestProduct() => _seasonalEventProgression.GetVisibleLiveEventComponent(out var module)
        ? GetEventChestProduct(module.currentEventChestTier, module.shopSegmentId, _seasonalEventProgression.GetEventChestType)
        : null;

    public HeroReleaseEventChestPurchaseMetaData GetHeroReleaseEventChestPurchaseMetaData()
    {
        HeroReleaseEventChestPurchaseMetaData tiers = new();
        if (_heroReleaseEventProgression.GetVisibleLiveEventComponent(out var module)) AddEventChests(tiers, module.currentEventChestTier, HeroReleaseEvent);
        // While no chest is on sale, the index of the current chest is dropped, since it would point to none.
        return tiers.Chests.Count > 0 ? tiers : new();
    }

    public LegendaryEventChestPurchaseMetaData GetLegendaryEventChestPurchaseMetaData()
    {
        LegendaryEventChestPurchaseMetaData tiers = new();
        if (_legendaryEventProgression.GetVisibleLiveEventComponent(out var module)) AddEventChests(tiers, module.currentEventChestTier, module.shopSegmentId);
        return tiers;
    }

    public SeasonalEventChestPurchaseMetaData GetSeasonalEventChestPurchaseMetaData()
    {
        SeasonalEventChestPurchaseMetaData tiers = new();
        if (_seasonalEventProgression.GetVisibleLiveEventComponent(out var module)) AddEventChests(tiers, module.currentEventChestTier, module.shopSegmentId);
        return tiers;
    }

    /// <summary>
    /// Looks only at the last product of the seasonal event. It returns null if that is not a
    /// chest, or if the chest has no reward of the given type at this player's tier.
    /// </summary>
    public PossibleReward? GetRewardInLastSeasonalEventChestProduct(RewardType rewardType)
    {
        if (!_seasonalEventProgression.GetVisibleLiveEventComponent(out var module) || string.IsNullOrEmpty(module.shopSegmentId)) return null;
        List<ShopProduct> products = GetVisibleProductsInDisplayLocation(module.shopSegmentId);
        if (products.Count == 0)
        {
            _logger.LogWarning(
                LogTopic.Products, "No products found for display location {0} when looking for reward of type {1} in seasonal chest", module.shopSegmentId, rewardType);
        }
        if (products.LastOrDefault() is not ChestShopProduct last || GetChestIdForProduct(last.productId) is not { } chestId) return null;
        foreach (PossibleReward reward in GetPossibleChestRewards(chestId))
        {
            // The first match wins. Drop tables that would give the player nothing have already
            // been left out by GetPossibleChestRewards.
            if (reward.Reward?.Type == rewardType) return reward;
        }
        return null;
    }

    private ChestShopProduct? GetEventChestProduct(int tier, string? displayLocation, Func<string> getChestType)
    {
        // The tier is a zero-based position among all visible products, so tier 2 means the third.
        // A position outside the list, or one held by something other than a chest, gives null.
        if (string.IsNullOrEmpty(displayLocation) || GetVisibleProductsInDisplayLocation(displayLocation).ElementAtOrDefault(tier) is not ChestShopProduct product) return null;
        // The product was created for this call, so the new icon does not show up in other lists.
        // The type is asked for only once a chest has been found.
        product.icon = getChestType();
        return product;
    }

    private void AddEventChests(ChestTiers tiers, int tier, string? displayLocation)
    {
        if (string.IsNullOrEmpty(displayLocation)) return;
        // Set even if no chest follows, which is why GetHeroReleaseEventChestPurchaseMetaData
        // looks at the number of chests before it returns the result.
        tiers.TierIndex = tier;
        foreach (ChestShopProduct product in GetVisibleProductsInDisplayLocation(displayLocation).OfType<ChestShopProduct>())
        {
            // Chest products whose configuration names no chest are left out.
            if (GetChestIdForProduct(product.productId) is { } chestId) tiers.AddChestTierData(chestId, product.ToProductCost());
        }
    }
}
