using KalnCore;

namespace KalnMeta;

/// <summary>An offer of a live event.</summary>
public class OfferProduct : ShopProduct, IPointOfInterestCarouselData
{
    public List<PossibleRewardString>? rewards;
    public LiveEventId liveEventId;
    public OfferGUID offerProductId;
    public string? visualId;
    public OfferConfigId offerConfigId;
    public TimeSlot? activeTimeSlot;
    public DateTime? unlockedAt;
    public bool onlyUnlockWhenSeen;
    /// <summary>How long the offer lasts after it was unlocked, in seconds.</summary>
    public long? duration;
    public DateTime? lastShownAt;
    public DateTime? startsOn;
    public string? segment;
    public string? displayLocation;
    public List<string>? extraIcons;
    public bool showDuringRunningSession;
    /// <summary>The number of seconds before the offer may open by itself again.</summary>
    public int interstitialInterval;
    public int purchasesLeft;
    public ConditionConfigDto? conditions;
    public RealMoneyProductConfigId? realMoneyProductConfigId;
    public string? realMoneyProductId;
    public List<UnitRealMoneyProduct> unitRMPMapping = [];
    public ProductCost? cost;
    public QuillmarkProductId? productId;
    public bool payWithAd;
    public string? productVisualId;

    public override string TryGetProductId() => offerConfigId.GetStringValue() ?? "";
    public override LiveEventId? TryGetLiveEventId() => liveEventId;
    public override List<PossibleReward>? TryGetPossibleRewards(IProductProgression productProgression, ILootProgression lootProgression) =>
        rewards == null ? null : lootProgression.CalculatePossibleRewards(rewards);

    /// <summary>At the very moment of its end the offer is still active, but can no longer be bought.</summary>
    public override PurchasableState GetPurchaseState(DateTime serverNow)
    {
        if (serverNow < (startsOn ?? activeTimeSlot?.start)) return PurchasableState.NotYetPurchasable;
        if (serverNow >= GetPurchasableEndTime()) return PurchasableState.HasExpired;
        return purchasesLeft < 1 ? PurchasableState.IsOutOfStock : PurchasableState.IsPurchasable;
    }

    /// <summary>Offers with another price are paid with resources or by watching a video.</summary>
    public override bool IsForMoneyOnly() => cost == null && !payWithAd;
    public override bool CanBePaid(IAdsProgression ads) => cost != null || payWithAd && ads.IsAdAvailable();

    public bool IsActive(DateTime serverNow) => activeTimeSlot?.InSlot(serverNow) != false;
    public string? GetDisplayLocation() => string.IsNullOrEmpty(segment) ? displayLocation : segment;
    public DateTime? GetActiveEndTime() => activeTimeSlot?.end;
    public DateTime? GetPurchasableEndTime() => startsOn + Duration ?? activeTimeSlot?.end;

    public TimeSpan GetPurchasableTimeLeft(DateTime serverNow) =>
        GetPurchasableEndTime() - serverNow is { TotalMilliseconds: > 0 } left ? left : TimeSpan.Zero;

    /// <summary>Called when the offer is unlocked. From now on an offer with a duration, but without a start of its own, can be bought for that long.</summary>
    public void StartPurchasableTimeIfNeeded(DateTime serverNow)
    {
        if (startsOn == null && duration >= 1) activeTimeSlot = new(activeTimeSlot?.start, serverNow + Duration);
    }

    /// <summary>The heroes of all products in the mapping, each once.</summary>
    public List<string> GetUnitIdsInMapping() => [.. unitRMPMapping.SelectMany(product => product.unitIds ?? []).Distinct()];

    public override int GetHashCode() =>
        unchecked(((17 * 31 + offerProductId.GetHashCode()) * 31 + purchasesLeft) * 31 + rewards.GetContentHashCode());

    public override string ToString() =>
        $"{{[OfferProduct] offerProductId: {offerProductId}, visualId: {visualId}, offerConfigId: {offerConfigId}, activeTimeSlot: {activeTimeSlot}, "
        + $"cost: {cost}, productVisualId: {productVisualId}, purchasesLeft: {purchasesLeft}}}";

    private TimeSpan? Duration => duration is { } seconds ? TimeSpan.FromSeconds(seconds) : null;
}

/// <summary>An offer as the server sends it; times in milliseconds since 1970.</summary>
public class OfferProductDto
{
    public OfferGUID id;
    public OfferConfigId productId;
    public string? visualId;
    public bool showDuringRunningSession;
    public int interstitialInterval;
    public DynamicProductConfigDto? productConfig;
    public string? displayLocation;
    public long? unlockedAt;
    public long? lastShownAt;
    public int? purchasesLeft;
    public long? startsOn;
}
