/*
 * Keeps the count of redemption tokens, the pool of lost points and the price of the next refill.
 * The module stores how many refills are left, and Tier turns that into the number already used,
 * which picks the product and so the price. A half day begins at midnight and at noon by the
 * server's UTC clock. No timer restores the refills: the methods that offer, price or make a
 * refill first call ResetRedemptionPriceTiersIfNecessary, and a new method that reads the tier
 * must do so too.
 */
using System.Globalization;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

// Redemption matches, in which the player wins back points of defeats. Their token can be refilled a few times each half day, for a video or for gems; each refill costs more gems.
public partial class SyncPvpProgression
{
    public bool HasUnclaimedRedemptionToken() => _syncPvpComponent?.redemption.tokens > 0;
    public int GetCurrentRedemptionPoolAmount() => _syncPvpComponent?.redemption.points ?? 0;

    /// <summary>In a faction war, the points of the faction that gives the player most are added.</summary>
    public int GetMaxPossiblePointsForRedemption(UnitRarity rarity) =>
        Math.Min(GetCurrentRedemptionPoolAmount(), GetMaxPossiblePointsForWin(rarity) + (GetAllowedFactions()?.Max(GetExtraPointsForFaction) ?? 0));

    /// <summary>
    /// Tier counts refills for gems as well. With two videos allowed, one refill of each kind uses
    /// up the videos.
    /// </summary>
    public bool IsAllowedToWatchAdToRefillRedemptionToken()
    {
        ResetRedemptionPriceTiersIfNecessary();
        return _syncPvpComponent != null && _liveEventConfig != null && Tier < _liveEventConfig.maxAdViewsPerRedemptionInterval;
    }

    public bool IsAllowedToUseGemsToRefillRedemptionToken()
    {
        ResetRedemptionPriceTiersIfNecessary();
        return _syncPvpComponent?.redemption.tokenPurchaseTier.currentAmount > 0;
    }

    /// <summary>
    /// At 15:30 the last reset was at 12:00, so the result is midnight.
    /// </summary>
    public Timestamp<Milliseconds, Server> TimestampAtWhichRefillByGemsBecomesAvailableAgain() =>
        GetPreviousResetTime().AddHours(12).ToMillisecondTimestamp<Server>();

    /// <summary>
    /// If the player still has tokens for videos, the limit of the half day is what holds him back,
    /// so its end counts. Otherwise he waits for the reset of those tokens.
    /// </summary>
    public Timestamp<Milliseconds, Server> TimestampAtWhichRefillByAdsBecomesAvailableAgain()
    {
        var tokens = _adsProgression.GetAdsTokenProgression();
        return tokens.CanSpendDefaultAmount()
            ? TimestampAtWhichRefillByGemsBecomesAvailableAgain()
            : tokens.TimeOfNextReset();
    }

    public int GetRedemptionGemCost()
    {
        ResetRedemptionPriceTiersIfNecessary();
        return _syncPvpComponent != null && GetProductOfTier() is { } product ? _productProgression.GetProductCost(product)?.amount ?? 0 : 0;
    }

    public void RefillRedemptionTokenAfterWatchingAd()
    {
        // A new half day may have begun while the video was running.
        ResetRedemptionPriceTiersIfNecessary();
        // After a reset the amount is full again, so a video that runs past noon or midnight
        // counts for the new half day.
        if (_liveEvent == null || _syncPvpComponent is not { redemption.tokenPurchaseTier.currentAmount: > 0 }) return;
        _gameEventService.PurchaseSyncPvpEventRedemptionStaminaWithAdWatch(_liveEvent.liveEventId);
        Refill();
    }

    public void RefillRedemptionTokenWithResources()
    {
        ResetRedemptionPriceTiersIfNecessary();
        const string Refused = "[Sync] trying to refill redemption token, but ";
        // The order matters, as each test uses what the ones before it have found to be present.
        string? reason = _liveEvent == null ? "cannot find live event"
            : _syncPvpComponent == null ? "cannot find syncPvpComponent"
            : _liveEventConfig == null ? "cannot find liveEventConfig"
            : _syncPvpComponent.redemption.tokenPurchaseTier.currentAmount < 1
                ? $"'currentAmount <= 0' (has no more available redemption tokens for purchase): {_syncPvpComponent.redemption.tokenPurchaseTier.currentAmount}"
            : null;
        // The cost is asked for only when nothing stands in the way yet, so that the first reason
        // found is the one logged.
        var cost = reason == null ? GetRedemptionGemCost() : 0;
        if (reason == null && !_resourceProgression.HasResourceAmount(ResourceType.gems, cost)) reason = $"does not have the gems to do so, cost: {cost}";
        if (reason != null)
        {
            _logger.Log(Refused + reason, LogTopic.SyncPvp, LogLevel.Error);
            return;
        }
        // Both are read before Refill lowers the amount. Afterwards Tier would be one higher, and
        // the server would be told of the next refill instead of the one just paid.
        var (tier, product) = (Tier, GetProductOfTier() ?? default);
        _resourceProgression.ReduceResourceLocally(ResourceType.gems, cost);
        _gameEventService.PurchaseSyncPvpEventRedemptionStaminaWithResources(_liveEvent!.liveEventId, tier, product);
        Refill();
    }

    // For developers. A server that does not agree says so with its next answer.

    public void CheatSetRedemptionPool(int newValue)
    {
        if (_syncPvpComponent != null) _syncPvpComponent.redemption.points = newValue;
    }

    public void CheatResetRedemptionTokenPurchaseTier()
    {
        if (_syncPvpComponent != null) _syncPvpComponent.redemption.tokenPurchaseTier.currentAmount = _liveEventConfig?.redemptionShopTiers?.MaxAmount ?? 0;
    }

    public void CheatSetPoints(int points)
    {
        if (_syncPvpComponent != null) _syncPvpComponent.points = points;
    }

    /// <summary>How often the token was refilled in this half day.</summary>
    private int Tier => (_liveEventConfig?.redemptionShopTiers?.MaxAmount ?? 0) - (_syncPvpComponent?.redemption.tokenPurchaseTier.currentAmount ?? 0);

    /// <summary>
    /// With three products, tiers 0, 1 and 2 pick them in order, and higher tiers stay at the
    /// third.
    /// </summary>
    private QuillmarkProductId? GetProductOfTier() =>
        _liveEventConfig?.redemptionShopTiers is { Count: > 0 } tiers ? tiers[Math.Clamp(Tier, 0, tiers.Count - 1)] : null;

    /// <summary>
    /// Sets one token instead of adding one, so tokens do not pile up. Callers must have checked
    /// that the module is there.
    /// </summary>
    private void Refill()
    {
        _syncPvpComponent!.redemption.tokens = 1;
        _syncPvpComponent.redemption.tokenPurchaseTier.currentAmount--;
        Save();
    }

    /// <summary>
    /// Takes a function because a start empties the tokens whatever their number, while a
    /// reimbursement adds one to them.
    /// </summary>
    private void SetRedemptionTokens(Func<int, int> change)
    {
        if (_syncPvpComponent == null) return;
        _syncPvpComponent.redemption.tokens = change(_syncPvpComponent.redemption.tokens);
        Save();
    }

    private DateTime GetPreviousResetTime()
    {
        var now = _timeSource.GetServerTimeUtcAsDateTime();
        return now.Date.AddHours(now.Hour < 12 ? 0 : 12);
    }

    private void ResetRedemptionPriceTiersIfNecessary()
    {
        if (_syncPvpComponent == null || _liveEventConfig == null) return;
        var tier = _syncPvpComponent.redemption.tokenPurchaseTier;
        // A time that is missing or unreadable counts as old, so the refills are restored. With a
        // last update at 11:50, a call at 12:05 finds it older than the reset at 12:00 and
        // restores them too.
        if (long.TryParse(tier.lastUpdateAt, NumberStyles.Integer, CultureInfo.InvariantCulture, out var last)
            && last >= GetPreviousResetTime().ToMillisSince1970Long()) return;
        tier.lastUpdateAt = _timeSource.GetServerTimeUtcAsDateTime().ToMillisSince1970();
        tier.currentAmount = _liveEventConfig.redemptionShopTiers?.MaxAmount ?? 0;
        Save();
    }
}
