/*
 * Checks, pays for and delivers what the player buys in the shop, and claims loot that arrives
 * later. A purchase verifies the product, its loot and the funds first, then takes any cost from
 * the local resources, and only then draws through _services.Claim, whose second delegate reports
 * the seed to the server. An online-only purchase sends no seed: it keeps an entry in PaidChests
 * and finishes in the callback of the request. The claim methods change the local state, tell the
 * server and save. All of this relies on the progressions that Init hands over, so Init must run
 * first.
 */
using KalnCore;

namespace KalnMeta;

// Purchases. The player pays and gets the loot at once, and the server repeats the draws from the seed. Loot that only the server can draw comes through the inbox.
public sealed partial class ProductProgression
{
    /// <summary>
    /// Ids that ClaimPurchasedReward has handled. The set lives only in this object and is not part
    /// of the saved data.
    /// </summary>
    private readonly HashSet<InboxItemGUID> _claimedPurchases = [];

    /// <summary>
    /// PurchaseProduct raises this after a local draw, or once the server has accepted an
    /// online-only purchase. PurchaseOfferProduct and PurchaseMerchantProduct do not raise it
    /// themselves.
    /// </summary>
    public event Action<QuillmarkProductId, IPurchaseMetaData?>? OnProductPurchased;
    /// <summary>
    /// Raised by ClaimPurchasedReward after the rewards are applied and saved, so a handler sees
    /// the finished state.
    /// </summary>
    public event Action<InboxItemGUID, List<Reward>>? OnProductClaimed;

    /// <summary>
    /// Calls onFinish before returning when a check fails or the loot is drawn locally, but only
    /// from the server callback when the product is online-only. A caller must therefore not assume
    /// a result when the method returns. With skipServerCall the loot is drawn locally and nothing
    /// is sent.
    /// </summary>
    public void PurchaseProduct(
        QuillmarkProductId productId, TrackPurchaseLocationConcern concern, Action<IPurchaseResult>? onFinish, IPurchaseMetaData? purchaseMetaData = null,
        bool skipServerCall = false, bool ignoresCost = false)
    {
        AddBreadcrumb("Purchase product: {0}", productId);
        ProductConfigDto? product = GetProduct(productId);
        // Require and Check return true when their condition fails, so the chain stops at the
        // first failure and the later parts can use product without a null test. Nothing has been
        // paid yet, so an error here needs no refund.
        if (_contract.Require(product != null, "Unable to find product with id ", StackDict.New("id", productId))
            || !HasLoot(productId, product!)
            || _contract.Check(ignoresCost || CanAfford(product!), "Unable to afford product", StackDict.New("id", productId)))
        {
            onFinish?.Invoke(new ErrorPurchaseResult());
            return;
        }

        // The server can only draw the loot of a purchase that it is told of.
        bool isOnlineOnly = !skipServerCall && _onlineFeatureDecider.IsProductOnlineOnly(productId);
        // Kept as a value of its own so that the callback can hand back the same type and amount
        // that is taken on the next line.
        ResourceAmount cost = new(product!.cost.type, product.cost.amount);
        if (!ignoresCost) _resourceProgression.ReduceResourceLocally(product.cost.type, product.cost.amount);
        if (isOnlineOnly)
        {
            // Saved until the answer comes, so that the paid product is known if the game ends before.
            string key = Guid.NewGuid().ToString();
            // The entry goes in before the request is sent, because the callback removes it by the
            // same key.
            _productProgressionData.PaidChests[key] = productId.GetStringValue()!;
            Send(null, null, (dto, error) =>
            {
                _productProgressionData.PaidChests.Remove(key);
                // A missing inbox item is passed on as not valid. A null result means there is
                // nothing to claim, and it leads to ErrorPurchaseResult below. The refund does
                // nothing when ignoresCost was set, since no cost was taken then.
                DelayedRewards? delayed = ReceiveDelayedRewards(
                    "ProductProgression.PurchaseProduct", "PurchaseProduct ", DelayedRewardsSource.Purchase, dto, dto?.inboxItem, error,
                    () => { if (!ignoresCost) _resourceProgression.GiveBackLocally(cost); });
                // A refused purchase must not count, or the next one would have another price.
                if (delayed != null) OnProductPurchased?.Invoke(productId, purchaseMetaData);
                // Stores the removal of the PaidChests entry together with the outcome, whether
                // that is a refund or delayed rewards.
                Save();
                onFinish?.Invoke(delayed != null ? new OnlinePurchaseResult(delayed) : new ErrorPurchaseResult());
            });
            // Writes the reduced resources and the PaidChests entry in one save, so neither is
            // stored without the other.
            Save();
            return;
        }
        // Anything that is not a chest is treated as a reward list here. That holds because
        // HasLoot has already refused other product types, chests without configuration and
        // products with no rewards.
        var (rewards, _) = _services.Claim(
            _ => product.productType == ProductType.chest ? GetChestLootResultSafe(productId, product)! : new RewardsResult(ProcessLootLocally(product.rewards), null),
            (result, seed) =>
            {
                if (!skipServerCall) Send(seed, result.Breadcrumbs, null);
            });
        OnProductPurchased?.Invoke(productId, purchaseMetaData);
        onFinish?.Invoke(new OfflinePurchaseResult(rewards));

        // Shared by both ways of buying. The online-only way passes no seed or breadcrumbs but a
        // callback, and the local way does the opposite. The quest changes are collected when this
        // runs, so for a local purchase that is after the draw.
        void Send(int? seed, string? breadcrumbs, EventCallback<DelayedRewardResponseDto>? callback) => _gameEventService.PurchaseProduct(
            seed, productId, product.cost.type, product.cost.amount, 1, false, "context", DidComeFromWhereToFind(), concern, breadcrumbs, callback,
            _questEvents.ClaimQuestChanges());
    }

    /// <summary>
    /// Returns null when the offer cannot be bought, and in that case no cost has been taken. With
    /// adPurchase the video stands in for the price, so neither the funds nor the sale period are
    /// checked, but purchasesLeft must still be above zero.
    /// </summary>
    public List<Reward>? PurchaseOfferProduct(OfferGUID offerGUID, bool adPurchase)
    {
        AddBreadcrumb("Purchase offer product: {0}", offerGUID);
        OfferProduct? offer = GetOfferProduct(offerGUID);
        // Only a video purchase may fall back on an ended offer. Remove also takes it out of
        // _endedOffers, so the same entry cannot be found there twice.
        if (offer == null && adPurchase) _endedOffers.Remove(offerGUID, out offer);
        if (_contract.Check(offer != null, "Unable to find offer", StackDict.New("id", offerGUID))
            || _contract.Check(!adPurchase || offer!.payWithAd, "Trying to buy offer with ad that doesnt allow it")
            // A player who has watched the video gets the offer even if it has expired meanwhile.
            || _contract.Check(
                adPurchase ? offer!.purchasesLeft > 0 : offer!.GetPurchaseState(Now) == PurchasableState.IsPurchasable, "Offer is not for sale", StackDict.New("id", offer))
            || _contract.Check(adPurchase || CanAfford(offer!), "Unable to afford offer", StackDict.New("id", offer))) return null;

        bool hasChest = IsProductWithValidChestId(offer);
        // Also guards the draw below: a null reward list counts as giving nothing, so
        // offer.rewards is set whenever there is no chest.
        if (!hasChest && WouldGiveNothing(offer.rewards, offer.liveEventId))
        {
            _logger.Log("Offer has neither chest nor any rewards", LogTopic.Products, LogLevel.Warning, StackDict.New("id", offer));
            return null;
        }
        // The last step before the draw, after every check that can refuse. An offer without a
        // cost is free.
        if (!adPurchase && offer.cost is { } cost) _resourceProgression.ReduceResourceLocally(cost.resourceType, cost.amount);
        return _services.Claim(
            _ =>
            {
                RewardsResult result = hasChest
                    ? GetChestLootResultSafe(offer.productId!.Value, GetProduct(offer.productId.Value)!)!
                    : new(ProcessLootLocally(offer.rewards!, offer.liveEventId), null);
                // Counted after the draw: completing an offer unlocks loot in drop tables, which must not apply to this purchase.
                ReduceOfferLocally(offer.offerProductId);
                return result;
            },
            (result, seed) => _gameEventService.PurchaseOfferProduct(
                offerGUID, DidComeFromWhereToFind(), seed, result.Breadcrumbs, _questEvents.ClaimQuestChanges(), adPurchase)).Rewards;
    }

    /// <summary>
    /// Sets result on every path and returns rewards only with Success. The order of the checks
    /// decides which reason is reported: unknown, then sold out, then too expensive.
    /// </summary>
    public List<Reward>? PurchaseMerchantProduct(MerchantProductId productId, string merchantId, out PurchaseMerchantProductResult result)
    {
        AddBreadcrumb("Purchase merchant product: {0}", productId);
        MerchantProductConfigDto? product = GetMerchantProduct(productId);
        // A chest counts as empty when its configuration is missing, and a reward when it is
        // absent or would have no effect. A null product has neither chest nor reward, so it gives
        // nothing too.
        bool givesNothing = product?.chestId is { } sold ? GetChestConfigDto(sold) == null
            : product?.reward is not { } offered || _lootProgression.WouldGiveNothing(Reward.ForRewardDto(offered));
        // A product that can only be bought once would give nothing now, but that does not make it unknown.
        if (_contract.Check(!givesNothing || product?.purchasesLeft < 1, "Unknown merchant id", StackDict.New("id", productId)))
        {
            result = PurchaseMerchantProductResult.UnknownProductId;
            return null;
        }
        if (_contract.Check(product!.purchasesLeft > 0, "Merchant product already sold"))
        {
            result = PurchaseMerchantProductResult.AlreadySold;
            return null;
        }
        // A product without a cost skips both the test and the payment.
        if (product.cost is { } cost)
        {
            if (!_resourceProgression.HasResourceAmount(cost.resourceType, cost.amount))
            {
                result = PurchaseMerchantProductResult.CannotAfford;
                return null;
            }
            _resourceProgression.ReduceResourceLocally(cost.resourceType, cost.amount);
        }
        // The postfix decrement in the second delegate passes on the count from before this sale:
        // with 1 left, the server is sent 1 and the product then holds 0.
        LootResult loot = _services.Claim(
            random => product.chestId is { } chestId
                ? GetChestLootResult(random, chestId, LootSource.Chest)
                // Drop tables are drawn, and heroes whom the player already has become shards.
                : _lootProgression.ProcessRewardsLocally(
                    _lootProgression.ResolveDroptableRewards([Reward.ForRewardDto(product.reward!)], random, null), LootSource.Chest, null, applyBonuses: true),
            (_, seed) => _gameEventService.PurchaseMerchantProduct(
                seed, productId, merchantId, DidComeFromWhereToFind(), _questEvents.ClaimQuestChanges(), product.purchasesLeft--));
        result = PurchaseMerchantProductResult.Success;
        return GetRewards(loot);
    }

    // Claims

    public DetailedRewardResult ClaimDraftRewards(PendingDraftReward pendingDraftReward, int index)
    {
        AddBreadcrumb("Claim draft rewards index {0}", index);
        if (_contract.Require(
            IsSame(pendingDraftReward, _lootProgression.GetNextPendingDraft()) && index >= 0 && index < pendingDraftReward.Rewards.Count,
            "There is no such reward to choose", StackDict.New("draft", pendingDraftReward.SourceDropTable, "index", index))) return new();
        Reward reward = Reward.ForRewardDto(pendingDraftReward.Rewards[index]);
        DetailedRewardResult result = _lootProgression.DivideRewards([reward]);
        ApplyRewards(result, LootSource.Chest);
        // Done before the save, so the stored state has both the chosen reward and the used draft.
        _lootProgression.ConsumePendingDraftReward();
        _gameEventService.ClaimDraftRewards(
            pendingDraftReward.SourceDropTable!, pendingDraftReward.SourceAmount, reward, index, _questEvents.ClaimQuestChanges());
        Save();
        return result;

        // The state may have been loaded again since the player was asked. Then the objects differ, and the contents are compared.
        static bool IsSame(PendingDraftReward draft, PendingDraftReward? first) => ReferenceEquals(draft, first) || first != null
            && (draft.SourceDropTable, draft.SourceAmount) == (first.SourceDropTable, first.SourceAmount)
            && draft.Rewards.Select(reward => reward.ToString()).SequenceEqual(first.Rewards.Select(reward => reward.ToString()));
    }

    /// <summary>
    /// Returns the direct rewards and the loot of each chest separately, because chest loot is not
    /// merged into the first result. A repeated claim gives two empty results.
    /// </summary>
    public (DetailedRewardResult Rewards, List<ChestRewardResult> Chests) ClaimDelayedRewards(DelayedRewards delayedRewards)
    {
        AddBreadcrumb("Claim Delayed Reward: {0}", delayedRewards.inboxItemId);
        // After a second tap the item is no longer there.
        if (_inboxProgression.GetInboxItem(delayedRewards.inboxItemId) == null) return (new(), []);
        // Removing the item before anything is applied makes the lookup above fail on a repeated
        // call, so the rewards are not applied twice.
        _inboxProgression.RemoveInboxItemLocally(delayedRewards.inboxItemId);
        _productProgressionData.PaidChests.Remove(delayedRewards.inboxItemId.GetStringValue()!);
        DetailedRewardResult result = _lootProgression.DivideRewards(delayedRewards.rewards);
        ApplyRewards(result, LootSource.Chest);
        List<ChestRewardResult> chests = [];
        foreach (ChestDetailsDto chest in delayedRewards.chests ?? [])
        {
            // Each chest starts from the seed delivered with it, so its random sequence does not
            // depend on how many draws the chests before it used.
            _random.Initialize(chest.seed);
            chests.Add(new(chest.chestId, GetChestLootResult(_random, chest.chestId, LootSource.Chest).Rewards));
        }
        _gameEventService.ClaimDelayedRewards(delayedRewards.inboxItemId, _questEvents.ClaimQuestChanges());
        Save();
        return (result, chests);
    }

    /// <summary>Claims a purchase for money. Its rewards may exceed the limits of resources.</summary>
    public void ClaimPurchasedReward(Purchase purchase)
    {
        // The purchase may be claimed before its item is in the inbox, so claimed purchases are remembered here.
        if (!_claimedPurchases.Add(purchase.inboxItemId)) return;
        _gameEventService.ClaimDelayedPurchase(purchase.inboxItemId);
        // Must be read before the removal on the next line, after which the item could no longer
        // be found. If it was not there, the local inbox is behind, and a new state is fetched.
        bool isKnown = _inboxProgression.GetInboxItem(purchase.inboxItemId) != null;
        _inboxProgression.RemoveInboxItemLocally(purchase.inboxItemId);
        if (!isKnown) _inboxProgression.FetchNewState();
        foreach (Reward reward in purchase.rewards) _lootProgression.ApplyReward(reward, applyBonuses: false, LootSource.Purchase);
        Save();
        OnProductClaimed?.Invoke(purchase.inboxItemId, purchase.rewards);
    }

    // Costs by the names of global resources

    private bool CanAffordCost(Dictionary<string, int>? cost) =>
        cost?.All(part => _resourceProgression.HasResourceAmount(ResourceCategory.Global, part.Key, part.Value)) != false;

    /// <summary>
    /// Does not test the funds itself, so CanAffordCost has to come first. A null cost takes
    /// nothing, just as CanAffordCost treats null as affordable.
    /// </summary>
    private void DeductCost(Dictionary<string, int>? cost)
    {
        foreach (var (name, amount) in cost ?? []) _resourceProgression.ReduceResourceLocally(ResourceCategory.Global, name, amount);
    }

    /// <summary>
    /// The reverse of DeductCost. It needs the same dictionary to restore the same amounts.
    /// </summary>
    private void ReturnCost(Dictionary<string, int>? cost)
    {
        foreach (var (name, amount) in cost ?? []) _resourceProgression.GiveBackLocally(new(ResourceCategory.Global, name, amount));
    }

    // Steps of a purchase

    /// <summary>Whether the product gives anything. Otherwise the player must not pay for it.</summary>
    private bool HasLoot(QuillmarkProductId productId, ProductConfigDto product)
    {
        // Each case answers before payment, so a false result ends PurchaseProduct with an error
        // and an untouched balance.
        switch (product.productType)
        {
            case ProductType.chest:
                return !_contract.Require(
                    product.chestId != null, $"Product is of type {ProductType.chest} but has no chest configured", StackDict.New("id", productId))
                    && GetChestConfigDto(product.chestId!.Value) != null;
            case ProductType.product:
                return !_contract.Require(product.rewards is { Count: > 0 }, "Product contains no rewards!", StackDict.New("id", productId))
                    && !_contract.Check(!WouldGiveNothing(product.rewards), "The player has it already", StackDict.New("id", productId));
            default:
                _logger.Log(
                    "Unable to handle product type for product!", LogTopic.Products, LogLevel.Error,
                    StackDict.New("productType", product.productType, "productId", productId));
                return false;
        }
    }

    /// <summary>
    /// True for a null or empty list, or when each entry resolves to a reward without effect. An
    /// entry for which no single reward can be calculated counts as giving something: one owned
    /// hero plus one such entry makes this false.
    /// </summary>
    private bool WouldGiveNothing(List<PossibleRewardString>? rewards, LiveEventId? liveEventId = null) => rewards == null || rewards.TrueForAll(
        reward => _lootProgression.CalculatePossibleReward(reward).Reward is { } it && _lootProgression.WouldGiveNothing(it, liveEventId));

    /// <param name="liveEventId">The event that sells the rewards. Some rewards only have an effect on that event.</param>
    private List<Reward> ProcessLootLocally(List<PossibleRewardString> rewards, LiveEventId? liveEventId = null) => [.. rewards.SelectMany(reward => GetRewards(_lootProgression.ProcessRewardsLocallyDetailed(
        _random, [new(LootSource.Chest, reward.GetStringValue()!)], null, null, LootSource.Chest, liveEventId).ResultAfterHeroUnlockConversion))];

    /// <summary>
    /// Applies the list in which heroes already owned have been converted. Callers get it from
    /// DivideRewards first.
    /// </summary>
    private void ApplyRewards(DetailedRewardResult rewards, LootSource lootSource)
    {
        foreach (Reward reward in rewards.ResultAfterHeroUnlockConversion) _lootProgression.ApplyReward(reward, applyBonuses: false, lootSource);
    }

    /// <param name="returnCost">Called only when the server has refused.</param>
    /// <returns>Null when there is nothing to claim.</returns>
    private DelayedRewards? ReceiveDelayedRewards(
        string caller, string gameEvent, DelayedRewardsSource source, object? answer, DelayedRewardsInboxItem? item, Error? error, Action returnCost) =>
        _inboxProgression.Receive(_services, LogTopic.Products, caller, answer, item, error, returnCost, gameEvent, isValid: item?.HasValidRewards(source) == true) is { } received
            ? new(received)
            : null;
}
