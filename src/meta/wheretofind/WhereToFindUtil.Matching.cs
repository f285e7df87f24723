/*
 * Decides whether a reward, chest, drop table or shop product contains the wanted reward, and with
 * what chance. MatchReward is the centre: it compares plain rewards directly, hands drop tables to
 * a recursive walk through their entries, and searches subscriptions through
 * GetDropChanceFromPossibleReward, which calls MatchReward again. For drop tables the player's
 * unmet requirements turn a chance into 0, so results depend on the player's current progress. The
 * shop methods build on this to collect offers and add them to the result list.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

// Whether a chest, drop table or product contains the reward that the player looks for, and how likely it gives the reward.
public sealed partial class WhereToFindUtil
{
    /// <summary>The chance of a reward in a drop table whose entries are not listed.</summary>
    private const double UnknownChance = 0.001;

    /// <summary>
    /// The strict comparison: id and category must both match, so a search without a category does
    /// not find a reward that has one. A null reward never matches an id.
    /// </summary>
    private static bool IsReward(Reward? reward, string rewardId, ResourceCategory? resourceCategory) => reward?.Id == rewardId && reward.ResourceCategory == resourceCategory;

    /// <summary>Orbs and tokens of an alliance have the same id, so their category must match as well. For other rewards the id is enough: a hero comes whole or in shards.</summary>
    private static bool IsInTable(Reward? reward, string rewardId, ResourceCategory? resourceCategory) =>
        reward?.Id == rewardId && (reward.ResourceCategory == resourceCategory || !GrandAlliance.GrandAlliances.Contains(rewardId));

    /// <summary>
    /// The loot calculator looks rewards up by config string. The amount of 0 only serves to build
    /// that string; without a category the id itself is used.
    /// </summary>
    private string ToRewardConfigString(string rewardId, ResourceCategory? resourceCategory) =>
        resourceCategory is { } category ? lootCalculator.GetConfigStringFromReward(Reward.ForResource(category, rewardId, 0)) : rewardId;

    /// <returns>Null when the player meets all requirements.</returns>
    public RewardDropRequirements? GetUnmetRewardDropRequirements(RewardDropRequirements? dropRequirements)
    {
        // Nothing required means nothing unmet, so callers cannot tell this null from requirements
        // that are met.
        if (dropRequirements == null) return null;
        using DisposableQMHashSet<string> unlocked = player.UnitProgression.GetIdsOfUnlockedUnits();
        return dropRequirements.GetUnmetRequirements(
            player.playerProgression.GetPowerLevel(), unlocked, player.LootProgression.GetEligibleUnits(),
            player.productsProgression.GetCompletedOfferLiveEventIds());
    }

    /// <summary>
    /// The first test is needed because null requirements would pass the second one as if they were
    /// met.
    /// </summary>
    private bool DropTableContainsRewardId(string dropTableId, string rewardConfigString) =>
        lootCalculator.GetRewardDropRequirementsRewardInDropTable(rewardConfigString, dropTableId) is { } requirements && GetUnmetRewardDropRequirements(requirements) == null;

    /// <summary>
    /// Walks the entries depth first and returns the first hit, not the sum of all hits. Each level
    /// multiplies by the probability of its parent: an entry of 0.5 that holds one of 0.4 that
    /// holds the reward at 0.2 gives 0.2 * 0.4 * 0.5 = 0.04.
    /// </summary>
    private double GetDropChance(List<DropChanceEntry> dropChances, double parentProbability, string rewardId, ResourceCategory? resourceCategory)
    {
        foreach (DropChanceEntry entry in dropChances)
        {
            if (entry.Probability > 0 && IsInTable(entry.Reward, rewardId, resourceCategory)) return entry.Probability * parentProbability;
            if (entry.Entries is { Count: > 0 } entries)
            {
                if (GetDropChance(entries, entry.Probability, rewardId, resourceCategory) is not 0 and var chance) return chance * parentProbability;
            }
            else if (entry.Reward is { Id: { } table } reward && reward.IsDropTable()
                && DropTableContainsRewardId(table, ToRewardConfigString(rewardId, resourceCategory)))
            {
                // The table gives the reward, but its chance cannot be read from the entries. A
                // small value above 0 makes callers treat the reward as found.
                return UnknownChance;
            }
        }
        return 0;
    }

    /// <summary>
    /// The chance counts only if the player meets the requirements now; otherwise the result is 0,
    /// the same as for a table without the reward. Requirements are looked up only after a hit.
    /// </summary>
    private double GetDropChanceOfRewardFromDropTable(string dropTableId, string rewardId, ResourceCategory? resourceCategory)
    {
        double chance = GetDropChance(player.DropChanceCalculator.GetRewardList(dropTableId), 1, rewardId, resourceCategory);
        if (chance == 0) return 0;
        var requirements = lootCalculator.GetRewardDropRequirementsRewardInDropTable(ToRewardConfigString(rewardId, resourceCategory), dropTableId);
        return GetUnmetRewardDropRequirements(requirements) == null ? chance : 0;
    }

    /// <param name="probability">1 when reward is the one that the player looks for. The chance in a drop table is a fraction, the chance in a subscription is in percent.</param>
    private bool MatchReward(Reward? reward, string rewardId, ResourceCategory? resourceCategory, out double probability)
    {
        // A plain reward gives 1 or 0 by the strict comparison, whereas entries in a drop table
        // are matched by the looser IsInTable. A table or subscription without an id gives 0, and
        // a subscription reports the first of its rewards with a chance above 0.
        probability = reward switch
        {
            null or { Type: RewardType.Unknown } => 0,
            { Type: RewardType.DropTable } => reward.Id is { } table ? GetDropChanceOfRewardFromDropTable(table, rewardId, resourceCategory) : 0,
            { Type: RewardType.Subscription } => reward.Id is { } id && player.SubscriptionProgression.TryGetSubscription(id, out SubscriptionDto? subscription)
                ? player.LootProgression.CalculatePossibleRewards(subscription.rewards).Select(possible => GetDropChanceFromPossibleReward(rewardId, resourceCategory, possible))
                    .FirstOrDefault(chance => chance > 0)
                : 0,
            _ => IsReward(reward, rewardId, resourceCategory) ? 1 : 0,
        };
        return probability > 0;
    }

    /// <summary>For a drop table, the chance that the table drops is multiplied by the chance of the reward in the table.</summary>
    private double GetDropChanceFromPossibleReward(string rewardId, ResourceCategory? resourceCategory, PossibleReward possibleReward) =>
        !MatchReward(possibleReward.Reward, rewardId, resourceCategory, out double inside) ? 0
        : possibleReward.Reward!.IsDropTable() ? possibleReward.GetProbability() * inside : possibleReward.GetProbability();

    /// <summary>
    /// Takes the best single chance and does not add them up: chances of 10 and 25 give 25. A null
    /// or empty list gives 0.
    /// </summary>
    private double GetDropChanceFromPossibleRewardList(string rewardId, ResourceCategory? resourceCategory, List<PossibleReward>? possibleRewards) =>
        possibleRewards is { Count: > 0 } ? possibleRewards.Max(possible => GetDropChanceFromPossibleReward(rewardId, resourceCategory, possible)) : 0;

    /// <summary>
    /// Answers only whether the reward occurs, with the strict comparison on the list that
    /// GetAllRewards returns. No chance is worked out here.
    /// </summary>
    private bool IsDroppedInPossibleRewardList(string rewardId, ResourceCategory? resourceCategory, List<PossibleReward>? possibleRewards) =>
        GetAllRewards(possibleRewards, player.DropChanceCalculator).Any(possible => IsReward(possible.Reward, rewardId, resourceCategory));

    /// <summary>Whether the reward is in the list or in one of the list's drop tables.</summary>
    private bool DoRewardsIncludeResource(List<PossibleReward> rewards, string rewardId, ResourceCategory? resourceCategory) => rewards.Exists(
        possible => possible.Reward is { Id: { } table } reward && reward.IsDropTable()
            ? player.DropChanceCalculator.GetPossibleRewards(table, LootSource.Base).Exists(inside => IsReward(inside.Reward, rewardId, resourceCategory))
            : IsReward(possible.Reward, rewardId, resourceCategory));

    /// <summary>
    /// Goes through MatchReward, so a drop table in the chest counts only when the player meets the
    /// requirements of the reward.
    /// </summary>
    private bool IsDroppedFromChest(string rewardId, ResourceCategory? resourceCategory, ChestId chestId) =>
        player.productsProgression.GetPossibleChestRewards(chestId).Exists(possible => MatchReward(possible.Reward, rewardId, resourceCategory, out _));

    // The shop

    private bool ProductContainsRewardId(ShopProduct shopProduct, string rewardId, ResourceCategory? resourceCategory, out double probability)
    {
        // The list of possible rewards is tried first and its first match sets the probability.
        // The single reward of the product is the fallback, also when the product has no list at
        // all.
        foreach (PossibleReward possible in shopProduct.TryGetPossibleRewards(player.productsProgression, player.LootProgression) ?? [])
        {
            if (MatchReward(possible.Reward, rewardId, resourceCategory, out probability)) return true;
        }
        return MatchReward(shopProduct.TryGetReward(), rewardId, resourceCategory, out probability);
    }

    /// <summary>Each product is listed once, with the first display location that shows it.</summary>
    public List<ShopProductWhereToFindResult> GetOffersForRewardId(string rewardId, ResourceCategory? resourceCategory)
    {
        List<ShopProductWhereToFindResult> result = [];
        DateTime now = TimeManager.ServerTimeUtc();
        ShopProductPlacementMap<ShopProduct> products = player.productsProgression.GetPurchasableProducts();
        foreach (ShopProduct product in products.GetProducts())
        {
            // Only offers are checked for their purchase state; other products pass on being in
            // the map of purchasable products.
            if (product is OfferProduct && product.GetPurchaseState(now) != PurchasableState.IsPurchasable) continue;
            // A product without a location that may appear in this search leaves place null and is
            // dropped.
            string? place = products.GetDisplayLocationsForProduct(product.TryGetProductId())?.Find(player.productsProgression.IsDisplayLocationIncludedInWhereToFind);
            if (place == null || !ProductContainsRewardId(product, rewardId, resourceCategory, out double probability)) continue;
            result.Add(new(product, place, GetWhereToFindLocationConfigForPurchasableProductInLocation(product, place), probability));
        }
        return result;
    }

    /// <summary>
    /// A config for the product itself wins over the general one of its display location. The
    /// result is null if neither exists.
    /// </summary>
    private WhereToFindLocationConfigDto? GetWhereToFindLocationConfigForPurchasableProductInLocation(ShopProduct product, string displayLocation) =>
        viewsConfig.GetProductViewsConfig().GetWhereToFindLocationConfigForProductInDisplayLocation(product, displayLocation, PurchasableState.IsPurchasable)
        ?? viewsConfig.GetPanelContainerViewsConfig().GetWhereToFindLocationConfigForDisplayLocation(displayLocation);

    private void AddShopProductsAndOffersLocationIfDropped(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        DateTime now = TimeManager.ServerTimeUtc();
        foreach (ShopProductWhereToFindResult offer in GetOffersForRewardId(rewardId, resourceCategory))
        {
            // A product that costs the resource does not help a player who lacks the resource.
            if (resourceCategory == ResourceCategory.Global && offer.shopProduct is IngameCurrencyShopProduct { costAmount: > 0 } it && it.costType.ToConfigString() == rewardId) continue;
            // The views config may answer true, false or null. Only null falls back to the global
            // setting, which shows the offer unless ignoreOldOffersInFindPopup is on.
            bool isShown = viewsConfig.GetProductViewsConfig().ShouldIncludeOfferInWhereToFind(offer.shopProduct, offer.displayLocation, offer.shopProduct.GetPurchaseState(now))
                ?? !_gameConfig.globalValues.ignoreOldOffersInFindPopup;
            if (isShown) Add(result, new WhereToFind_OfferLocation_Data(offer.shopProduct.TryGetProductId(), offer));
        }
    }
}
