using KalnCore;

namespace KalnMeta;

/// <summary>An offer of a live event.</summary>
public class OfferProduct : ShopProduct
{
    public List<PossibleRewardString>? rewards;
    public LiveEventId liveEventId;
    public OfferGUID offerProductId;
    public string? visualId;
    public OfferConfigId offerConfigId;
    public TimeSlot? activeTimeSlot;
    public DateTime? unlockedAt;
    public bool onlyUnlockWhenSeen;
    /// <summary>Seconds.</summary>
    public long? duration;
    public DateTime? lastShownAt;
    public DateTime? startsOn;
    public string? segment;
    public string? displayLocation;
    public List<string>? extraIcons;
    public bool showDuringRunningSession;
    /// <summary>Seconds.</summary>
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
