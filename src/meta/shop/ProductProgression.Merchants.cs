/*
 * Keeps each merchant's stock up to date and turns it into shop products. A stock is requested at
 * the start, when its time is over, or when the player refreshes it for a price or a video. A
 * request that shows as loading runs from BeginMerchantLoading to EndMerchantLoading, and these
 * two must be called in pairs, since they count the pending requests. In between,
 * OnMerchantProductReceived stores the answer and schedules the next replacement. The stocks live
 * in _productProgressionData, the loading state in _merchantStates, and listeners hear of changes
 * through TellOfMerchant.
 */
using KalnCore;

namespace KalnMeta;

// Merchants. The server chooses their products, which are replaced when their time is over or when the player pays for others.
public sealed partial class ProductProgression
{
    /// <summary>
    /// What is known about a merchant besides its stock. UpdateMerchantStateConfigs creates these
    /// objects, one for each configured merchant.
    /// </summary>
    private sealed class MerchantRuntimeState
    {
        /// <summary>
        /// Raised by BeginMerchantLoading and lowered by EndMerchantLoading. Above 0, the player
        /// cannot start another refresh, and the shop shows empty places.
        /// </summary>
        public int numPendingMerchantRefreshes;
        public ShopCategoryState lastMerchantCategoryState;
        /// <summary>
        /// Keeps FetchMerchantProductsIfNeeded from asking again. An answer with an error sets it
        /// back to false.
        /// </summary>
        public bool didFetchMerchantProductsInCurrentSession;
        /// <summary>
        /// The one planned replacement of this merchant. It is removed before another is scheduled
        /// and when loading begins.
        /// </summary>
        public CallbackId scheduledCallbackId;
        /// <summary>
        /// Sets the earliest time of the next automatic request, so that failures or expired stocks
        /// do not lead to requests in quick succession.
        /// </summary>
        public RetryDelay retryDelay = new();
    }

    /// <summary>
    /// How long UpdateMerchantProducts waits before it tries again when the player's state is about
    /// to arrive.
    /// </summary>
    private static readonly TimeSpan _timeForPlayerState = TimeSpan.FromSeconds(5);

    private readonly Publisher<IMerchantRefreshStateListener> _merchantStateSubscribers = new();
    /// <summary>
    /// Has the same keys as _merchantStates. Both are replaced together in
    /// UpdateMerchantStateConfigs, and other code relies on that.
    /// </summary>
    private Dictionary<string, MerchantShopConfigDto> _merchantConfigs = [];
    private Dictionary<string, MerchantRuntimeState> _merchantStates = [];

    public void AddMerchantStateChangesListener(IMerchantRefreshStateListener listener) => _merchantStateSubscribers.Subscribe(listener);
    public void RemoveMerchantStateChangesListener(IMerchantRefreshStateListener listener) => _merchantStateSubscribers.Unsubscribe(listener);

    // The configuration of the merchants

    public string GetMerchantIdFromDisplayLocation(string displayLocation) =>
        _merchantConfigs.FirstOrDefault(merchant => merchant.Value.displayLocation == displayLocation).Key ?? "";

    /// <summary>
    /// A merchant that is not configured counts as an error.
    /// </summary>
    public ShopCategoryState GetMerchantCategoryState(string merchantId) =>
        _merchantStates.TryGetValue(merchantId, out var state) ? state.lastMerchantCategoryState : ShopCategoryState.Error;

    public Timestamp<Milliseconds, Server>? GetAvailableFromTimeForMerchant(string merchantId) => _productProgressionData.GetMerchantProducts(merchantId)?.availableFrom;
    public Timestamp<Milliseconds, Server>? GetReplacementTimeForMerchant(string merchantId) => _productProgressionData.GetMerchantProducts(merchantId)?.availableUntil;

    /// <summary>
    /// A price of 0 is reported as null, like a missing one. CanAffordMerchantProductRefresh is
    /// then false, so the paid refresh is refused as CannotAfford.
    /// </summary>
    public int? GetMerchantRefreshCost(string merchantId) =>
        _merchantConfigs.GetValueOrDefault(merchantId)?.refreshCost is { amount: not 0 } cost ? cost.amount : null;

    public ResourceType? GetMerchantRefreshCostType(string merchantId) => _merchantConfigs.GetValueOrDefault(merchantId)?.refreshCost?.resourceType;
    public int? GetNumDailyMerchantRefreshes(string merchantId) => _merchantConfigs.GetValueOrDefault(merchantId)?.allowedRefreshesPerDay;
    public int? GetMerchantRefreshesPerDay(string merchantId) => GetNumDailyMerchantRefreshes(merchantId);
    public bool CanRefreshMerchantWithAdWatch(string merchantId) => _merchantConfigs.GetValueOrDefault(merchantId)?.refreshWithAdWatch == true;

    public bool CanAffordMerchantProductRefresh(string merchantId) =>
        GetMerchantRefreshCost(merchantId) is { } amount && GetMerchantRefreshCostType(merchantId) is { } type && _resourceProgression.HasResourceAmount(type, amount);

    public bool HasMerchantProductRefreshesLeft(string merchantId) =>
        _merchantStates.ContainsKey(merchantId) && _productProgressionData.HasMerchantDailyRefreshesLeft(merchantId, _timeSource, _logger);

    public ResourceType? GetProductPurchaseCost(MerchantProductId productId)
    {
        MerchantProductConfigDto? product = GetMerchantProduct(productId);
        _contract.Check(product != null, "Unknown merchant id", StackDict.New("id", productId));
        return product?.cost?.resourceType;
    }

    // The stock

    public void FetchMerchantProductsIfNeeded()
    {
        // Without a player state it is not yet known which stock the player already has.
        if (!_userProgressionData.DidGetPlayerStateOnce())
        {
            AddBreadcrumb("Skipping fetching of merchant stores since we didnt get a player state yet.");
            return;
        }
        foreach (var (merchantId, state) in _merchantStates)
        {
            // Skips merchants whose stock has come in this session, those with a request under
            // way, and those the player has not unlocked.
            if (state.didFetchMerchantProductsInCurrentSession || state.numPendingMerchantRefreshes > 0 || !_featureUnlocker.HasUnlockedMerchant(merchantId)) continue;
            AddBreadcrumb("Auto-fetching merchant {0} products at start", merchantId);
            UpdateMerchantProducts(merchantId);
        }
    }

    /// <summary>
    /// Does not begin loading, so the present stock stays on display until the answer replaces it,
    /// and the request is not counted as pending.
    /// </summary>
    public void ForceUpdateMerchantProducts(string merchantId) => _gameEventService.GetMerchantProducts(merchantId, false, false, OnMerchantProductReceived);

    public void ManuallyRefreshMerchantProducts(string merchantId, Action<RefreshMerchantProductsResult, string>? callback)
    {
        AddBreadcrumb("UpdateMerchantProducts (paid)");
        // On a refusal the callback has already been called with the reason, so there is nothing
        // left to do here.
        if (!CanManuallyRefreshMerchantProducts(merchantId, callback)) return;
        if (!CanAffordMerchantProductRefresh(merchantId))
        {
            AddBreadcrumb("Player can't afford merchant refresh");
            callback?.Invoke(RefreshMerchantProductsResult.CannotAfford, merchantId);
            return;
        }
        // Neither value can be null here, since CanAffordMerchantProductRefresh is true only if
        // both the amount and the type are set.
        ResourceAmount cost = new(GetMerchantRefreshCostType(merchantId)!.Value, GetMerchantRefreshCost(merchantId)!.Value);
        // The price is taken at once, before the server answers, so that the player cannot spend
        // the same resources twice while waiting. An error gives it back below.
        _resourceProgression.ReduceResourceLocally(cost.Category, cost.Id!, cost.Amount);
        MerchantStateDto? merchant = _productProgressionData.GetMerchantProducts(merchantId);
        // Notes the price with the stock, so that EndUnansweredRefresh can settle it if no answer
        // arrives.
        if (merchant != null) merchant.paidForRefresh = new() { resourceType = cost.GetResourceType()!.Value, amount = cost.Amount };
        BeginMerchantLoading(merchantId);
        // Of the two flags, the first is set only for a paid refresh and the second only for one
        // by video. Automatic requests set neither.
        _gameEventService.GetMerchantProducts(merchantId, true, false, (response, error) =>
        {
            // An empty answer does not tell whether the server has taken the price. The entry stays until the next stock tells.
            if (merchant != null && (error != null || response?.merchantId != null)) merchant.paidForRefresh = null;
            // Looks at the error of the request itself and not at the one from FindError. An
            // answer that names no merchant therefore fails for the caller, but the price is not
            // given back yet.
            if (error != null) _resourceProgression.GiveBackLocally(cost);
            OnGetMerchantProducts(merchantId, callback, response, FindError(response, error));
        });
    }

    public void AdRefreshMerchantProducts(string merchantId, Action<RefreshMerchantProductsResult, string>? callback)
    {
        AddBreadcrumb("AdRefreshMerchantProducts (ad)");
        if (!CanManuallyRefreshMerchantProducts(merchantId, callback)) return;
        // Loading begins only in the first callback. Until then the old stock stays visible, and
        // if the video fails, no pending request has to be undone.
        AdsAvailabilityResult result = _adsProgression.ShowDailyDealsVideo(
            () =>
            {
                BeginMerchantLoading(merchantId);
                _gameEventService.GetMerchantProducts(merchantId, false, true, (response, error) => OnGetMerchantProducts(merchantId, callback, response, FindError(response, error)));
            },
            () =>
            {
                AddBreadcrumb("Merchant products (ad) refresh error");
                callback?.Invoke(RefreshMerchantProductsResult.Failure, merchantId);
            },
            null);
        if (result == AdsAvailabilityResult.Success) return;
        AddBreadcrumb("Ad error: {0}", result);
        // Results other than being offline or out of tokens are reported as a plain failure.
        callback?.Invoke(
            result switch
            {
                AdsAvailabilityResult.Offline => RefreshMerchantProductsResult.Offline,
                AdsAvailabilityResult.NotEnoughTokensLeft => RefreshMerchantProductsResult.CannotAfford,
                _ => RefreshMerchantProductsResult.Failure,
            },
            merchantId);
    }

    /// <summary>Makes the merchants' states anew for another configuration. Requests that are still waiting for an answer are taken over.</summary>
    private void UpdateMerchantStateConfigs(Dictionary<string, MerchantShopConfigDto>? merchants)
    {
        Dictionary<string, MerchantRuntimeState> before = _merchantStates;
        // The old callbacks must go first, since their ids are not taken over and could no longer
        // be removed afterwards.
        foreach (MerchantRuntimeState state in before.Values) _timeScheduler.RemoveCallback(state.scheduledCallbackId);
        (_merchantConfigs, _merchantStates) = (merchants ?? [], []);
        foreach (string merchantId in _merchantConfigs.Keys)
        {
            // didFetchMerchantProductsInCurrentSession is not taken over, so
            // FetchMerchantProductsIfNeeded requests the stock again. The pending count has to be
            // kept, because the answer on its way will still call EndMerchantLoading and lower it.
            _merchantStates[merchantId] = before.GetValueOrDefault(merchantId) is { } state
                ? new()
                {
                    numPendingMerchantRefreshes = state.numPendingMerchantRefreshes, lastMerchantCategoryState = state.lastMerchantCategoryState,
                    retryDelay = state.retryDelay,
                }
                : new();
            // While a request is pending, its answer will schedule the replacement.
            if (_merchantStates[merchantId].numPendingMerchantRefreshes == 0) ScheduleMerchantReplacement(merchantId);
        }
    }

    /// <summary>Settles a paid refresh whose answer never came, because the game ended before. If the server has not counted the refresh, the player gets the price back.</summary>
    private void EndUnansweredRefresh(string merchantId, MerchantStateDto? today)
    {
        if (today == null || _productProgressionData.GetMerchantProducts(merchantId) is not { paidForRefresh: { } paid } merchant) return;
        // Cleared whatever the outcome, so that one payment is settled only once.
        merchant.paidForRefresh = null;
        // For the same stock period, a changed number of refreshes means that the server has
        // counted the paid one. With 2 stored and 3 received the price stays paid; with 2 and 2 it
        // is given back. It is also given back when the period has changed.
        if (today.availableFrom == merchant.availableFrom && today.dailyRefreshes?.currentAmount != merchant.dailyRefreshes?.currentAmount) return;
        _resourceProgression.GiveBackLocally(new(paid.resourceType, paid.amount));
    }

    private void ScheduleMerchantReplacement(string merchantId)
    {
        // Nothing is scheduled for a merchant without a stock, for a stock without an end, which
        // is also reported, or for a merchant that is no longer configured.
        if (_productProgressionData.GetMerchantProducts(merchantId) is not { } merchant
            || _contract.Require(merchant.availableUntil != null, "End date not set for merchant products")
            || !_merchantStates.TryGetValue(merchantId, out var state)) return;
        ScheduleMerchantReplacement(merchantId, state, merchant.availableUntil!.Value);
    }

    private void ScheduleMerchantReplacement(string merchantId, MerchantRuntimeState state, Timestamp<Milliseconds, Server> time)
    {
        // The time is never earlier than now plus the retry delay. If a stock ended at 10:00:00,
        // it is 10:00:05 and the delay is 30 seconds, the replacement takes place at 10:00:35.
        Timestamp<Milliseconds, Server> earliest = _timeSource.GetServerTime() + state.retryDelay.Delay.ToTime();
        if (time < earliest) time = earliest;
        AddBreadcrumb("Scheduling merchant {0} replacement at {1}", merchantId, time);
        _timeScheduler.RemoveCallback(state.scheduledCallbackId);
        state.scheduledCallbackId = _timeScheduler.ScheduleCallbackUnique(time, () => OnMerchantReplacementTimeReached(merchantId));
    }

    private void OnMerchantReplacementTimeReached(string merchantId)
    {
        Timestamp<Milliseconds, Server> now = _timeSource.GetServerTime();
        // Tomorrow's stock may have come with an earlier answer, and then no request is needed. It
        // is used only if it has begun and has not ended yet; without an end it counts as not
        // ended.
        if (_productProgressionData.GetTomorrowsMerchantProducts(merchantId) is { availableFrom: { } from } tomorrow && from <= now && !(tomorrow.availableUntil <= now))
        {
            // Passes no stock for the day after, as that is not known yet.
            OnMerchantProductReceived(merchantId, tomorrow, null);
        }
        else UpdateMerchantProducts(merchantId);
    }

    private void UpdateMerchantProducts(string merchantId)
    {
        // The player's state brings merchant stocks along, see
        // OnMerchantProductsSyncedFromPlayerState, so a request of its own would often be
        // superfluous now.
        if (_services.Account.WillDoGetPlayer())
        {
            _logger.Log("Skipping GET_MERCHANT_PRODUCTS since we are currently awaiting a player state.", LogTopic.Products, LogLevel.Info);
            // The player's state may lack this merchant, so another request is scheduled for later.
            if (_merchantStates.TryGetValue(merchantId, out var state)) ScheduleMerchantReplacement(merchantId, state, _timeSource.GetServerTime() + _timeForPlayerState.ToTime());
            return;
        }
        AddBreadcrumb("UpdateMerchantProducts (automatic): {0}", merchantId);
        BeginMerchantLoading(merchantId);
        _gameEventService.GetMerchantProducts(merchantId, false, false, (response, error) =>
        {
            error = FindError(response, error);
            AddBreadcrumb("UpdateMerchantProducts (automatic): {0} received" + (error == null ? "" : ", error: {1}"), merchantId, error?.message);
            // The stock is stored before loading ends. When the listeners hear that the state is
            // Valid, the new products are already there.
            OnMerchantProductReceived(response, error);
            EndMerchantLoading(merchantId, error);
        });
    }

    /// <summary>An answer without a merchant counts as an error.</summary>
    private static Error? FindError(GetMerchantProductsResponseDto? response, Error? error) =>
        error ?? (response?.merchantId == null ? new() { message = "The answer names no merchant" } : null);

    private void BeginMerchantLoading(string merchantId)
    {
        // A merchant that has left the configuration has no state to keep. EndMerchantLoading
        // checks the same, so the pair stays balanced.
        if (!_merchantStates.TryGetValue(merchantId, out var state)) return;
        state.numPendingMerchantRefreshes++;
        _productProgressionData.ClearMerchantProductList(merchantId);
        UpdateMerchantCategoryState(merchantId, ShopCategoryState.Loading);
        // The answer will schedule the next replacement. Without this, the old callback could
        // start a second request in the meantime.
        _timeScheduler.RemoveCallback(state.scheduledCallbackId);
    }

    private void EndMerchantLoading(string merchantId, Error? error)
    {
        if (!_merchantStates.TryGetValue(merchantId, out var state)) return;
        _contract.Check(
            state.lastMerchantCategoryState == ShopCategoryState.Loading, "Merchant category state is not set to loading, although we're loading");
        // Check returns true if the condition is violated, so the count is lowered only when it is
        // above 0 and cannot become negative.
        if (!_contract.Check(state.numPendingMerchantRefreshes > 0, "Merchant loading semaphore is out of sync!")) state.numPendingMerchantRefreshes--;
        state.didFetchMerchantProductsInCurrentSession = error == null;
        // This ends the state Loading, so the listeners are told of the result here.
        UpdateMerchantCategoryState(merchantId, error != null ? ShopCategoryState.Error : ShopCategoryState.Valid);
        if (error == null) return;
        // The failure must be entered before the scheduling, which reads the delay. The time
        // passed below is now, so the delay alone decides when the next attempt comes.
        state.retryDelay.OnAnswer(hasFailed: true, _timeSource.GetServerTimeUtcAsDateTime());
        ScheduleMerchantReplacement(merchantId, state, _timeSource.GetServerTime());
    }

    private void OnMerchantProductReceived(GetMerchantProductsResponseDto? response, Error? error)
    {
        error = FindError(response, error);
        // Require returns true if there was an error. The old stock then stays stored, and only
        // EndMerchantLoading schedules another attempt.
        if (_contract.Require(error == null, "Error when fetching products", StackDict.New("Message", error?.message))) return;
        OnMerchantProductReceived(response!.merchantId!, response.merchantDTO, response.tomorrowsMerchant);
    }

    /// <summary>
    /// The common path for each new stock, whether it comes from a request, from the player's state
    /// or from tomorrow's stock stored before.
    /// </summary>
    private void OnMerchantProductReceived(string merchantId, MerchantStateDto? today, MerchantStateDto? tomorrow)
    {
        // Has to come before the stock is replaced, because it compares the stored number of
        // refreshes with the received one and reads the noted price.
        EndUnansweredRefresh(merchantId, today);
        _productProgressionData.SetOrReplaceMerchantState(merchantId, today, tomorrow, _logger);
        Save();
        // A stock that has already expired when it arrives is requested again, but after a delay.
        if (_merchantStates.TryGetValue(merchantId, out var state))
        {
            // A missing stock or one without an end compares as false and so does not count as
            // failed.
            state.retryDelay.OnAnswer(hasFailed: today?.availableUntil <= _timeSource.GetServerTime(), _timeSource.GetServerTimeUtcAsDateTime());
        }
        // Comes after the retry delay has been updated, since that delay limits how early the
        // replacement may be.
        ScheduleMerchantReplacement(merchantId);
        // While products are loading, the listeners are only called at the end of the loading.
        if (state is { lastMerchantCategoryState: not ShopCategoryState.Loading }) TellOfMerchant(merchantId, state.lastMerchantCategoryState);
    }

    private void OnMerchantProductsSyncedFromPlayerState(MerchantProductsSyncedData syncedData)
    {
        foreach (var (merchantId, today) in syncedData.merchants ?? [])
        {
            OnMerchantProductReceived(merchantId, today, syncedData.tomorrowsMerchants?.GetValueOrDefault(merchantId));
            // The stock from the player's state makes the automatic request at the start
            // unnecessary.
            if (_merchantStates.TryGetValue(merchantId, out var state)) state.didFetchMerchantProductsInCurrentSession = true;
        }
    }

    private bool CanManuallyRefreshMerchantProducts(string merchantId, Action<RefreshMerchantProductsResult, string>? callback)
    {
        // The checks go from the general to the particular, and the first that fails decides the
        // reason. An unknown merchant is refused before its pending count or its remaining
        // refreshes are looked at.
        if (!_merchantStates.TryGetValue(merchantId, out var state)) return Refuse("Refresh for mechant {0}, invalid merchantId", RefreshMerchantProductsResult.Failure);
        if (state.numPendingMerchantRefreshes >= 1)
        {
            return Refuse("Refresh for mechant {0} already in progress", RefreshMerchantProductsResult.RefreshAlreadyInProgress);
        }
        return HasMerchantProductRefreshesLeft(merchantId)
            || Refuse("No more refresh attempts today for mechant {0}", RefreshMerchantProductsResult.OutOfRefreshAttempts);

        // Calls the callback and returns false, so a refused refresh is answered exactly once and
        // the caller only has to leave.
        bool Refuse(string message, RefreshMerchantProductsResult result)
        {
            AddBreadcrumb(message, merchantId);
            callback?.Invoke(result, merchantId);
            return false;
        }
    }

    /// <summary>
    /// Ends both kinds of refresh by the player, the paid one and the one by video. The error must
    /// already have gone through FindError.
    /// </summary>
    private void OnGetMerchantProducts(
        string merchantId, Action<RefreshMerchantProductsResult, string>? callback, GetMerchantProductsResponseDto? response, Error? error)
    {
        AddBreadcrumb("Merchant products (paid) received, error: {0}", error?.message);
        // A merchant removed from the configuration during the request makes this false even
        // without an error. The callback then hears of a failure, and the stock is not stored.
        bool succeeded = !_contract.Require(error == null, "Error while refreshing merchant products", StackDict.New("message", error?.message))
            && _merchantConfigs.ContainsKey(merchantId);
        if (succeeded)
        {
            // The refresh is entered in the stock held so far, before the received one replaces
            // it. If no daily number is configured, 0 is passed.
            _productProgressionData.OnMerchantRefreshedByPlayer(merchantId, _timeSource, _logger, GetMerchantRefreshesPerDay(merchantId) ?? 0);
            Save();
            OnMerchantProductReceived(response, error);
        }
        // Runs after failures too, since otherwise the merchant would stay in the state Loading
        // and refuse each further refresh.
        EndMerchantLoading(merchantId, error);
        callback?.Invoke(succeeded ? RefreshMerchantProductsResult.Success : RefreshMerchantProductsResult.Failure, merchantId);
    }

    private void UpdateMerchantCategoryState(string merchantId, ShopCategoryState state)
    {
        // Without a change the listeners are not called. This keeps a second request during
        // loading from announcing Loading again.
        if (!_merchantStates.TryGetValue(merchantId, out var merchant) || merchant.lastMerchantCategoryState == state) return;
        merchant.lastMerchantCategoryState = state;
        TellOfMerchant(merchantId, state);
    }

    private void TellOfMerchant(string merchantId, ShopCategoryState state)
    {
        foreach (IMerchantRefreshStateListener listener in _merchantStateSubscribers.IterateOverSubscribers()) listener.OnMerchantProductStateChanged(merchantId, state);
    }

    // The products

    private List<ShopProduct> GetMerchantProducts(string merchantId)
    {
        List<ShopProduct> products = [];
        // Gives an empty list for an unknown merchant, and for one without a stock or without an
        // end time.
        if (!_merchantStates.TryGetValue(merchantId, out var state)
            || _productProgressionData.GetMerchantProducts(merchantId) is not { availableUntil: { } until } merchant) return products;
        // A stock is still shown at the exact moment of its end and counts as expired only after
        // it.
        if (state.numPendingMerchantRefreshes > 0 || until < _timeSource.GetServerTime() || state.lastMerchantCategoryState == ShopCategoryState.Error)
        {
            // Empty products keep the places free until the new ones have come.
            for (int i = 0; i < merchant.slotCount; i++) products.Add(new EmptyShopProduct());
        }
        else
        {
            foreach (MerchantProductConfigDto product in merchant.products ?? []) AddMerchantShopProduct(product, merchantId, products);
        }
        return products;
    }

    /// <summary>
    /// Searches the stocks of all configured merchants and returns the first product with this id,
    /// or null. Products of a merchant without a stock cannot be found.
    /// </summary>
    private MerchantProductConfigDto? GetMerchantProduct(MerchantProductId productId) =>
        _merchantConfigs.Keys.Select(merchantId => _productProgressionData.GetMerchantProducts(merchantId)?.products?.Find(product => product.id == productId))
            .FirstOrDefault(product => product != null);

    private void AddMerchantShopProduct(MerchantProductConfigDto config, string merchantId, List<ShopProduct> products)
    {
        // A product without an id is reported and skipped, while the others of the stock are still
        // added.
        if (_contract.Require(!string.IsNullOrEmpty(config.id.GetStringValue()), "Empty MerchantProductId")) return;
        // A product without a cost is shown with a price of 0 gold.
        MerchantShopProduct product = new()
        {
            productId = config.id, merchantId = merchantId, costAmount = config.cost?.amount ?? 0, costType = config.cost?.resourceType ?? ResourceType.gold,
            purchasesLeft = config.purchasesLeft, maxPurchases = config.maxPurchases, decorationTextKey = config.decorationText, chestId = config.chestId,
        };
        // The chest goes first: if a chest and a reward are both set, the reward is ignored. The
        // icon comes from GetChestType, so a chest of an event looks like the one of the current
        // event.
        if (config.chestId is { } chestId)
        {
            (product.iconType, product.icon, product.localizationKey) = (ProductIconType.chestSprite, GetChestType(chestId), GetChestNameLocalizationTerm(chestId));
        }
        else if (config.reward is { } reward) product.reward = Reward.ForRewardDto(reward);
        products.Add(product);
    }
}
