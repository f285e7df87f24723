using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

// Members that start as null! are set by every valid document.

public class ShopConfigDto
{
    public Dictionary<QuillmarkProductId, ProductConfigDto> products = null!;
    public Dictionary<RealMoneyProductConfigId, RealMoneyProductConfigDto>? realMoneyProducts;
    [JsonProperty("segments")] public List<ShopSegmentConfigDto> displayLocations = null!;
    public SummoningPortalShardAmountToRarityDto? summoningPortalShardAmountToRarity;
    public StaminaShopTiersDto? staminaShopTiers;
    public Dictionary<string, List<ProductViewConfigDto>>? productViewConfigs;
    public Dictionary<string, ProductViewLayoutConfigDto>? productViewLayoutConfigs;
    public Dictionary<string, ProductRewardViewConfigDto>? productRewardViewConfigs;
    public List<ShopSectionConfigDto>? shopSectionConfigs;
    public Dictionary<string, OfferSeenLocationConfigDto>? offerSeenLocationConfigs;
    public Dictionary<string, MerchantShopConfigDto>? merchants;
    public Dictionary<string, WhereToFindLocationConfigDto>? whereToFindLocationConfigs;
    public List<OfferConfigDto>? offers;
}

/// <summary>The greatest number of shards that the summoning portal shows as each rarity, in the order of the rarities.</summary>
public class SummoningPortalShardAmountToRarityDto : List<int>;

/// <summary>The products that buy energy, one for each tier in order.</summary>
public class StaminaShopTiersDto : List<QuillmarkProductId>
{
    public int MaxAmount => Count;
}

public class ProductConfigDto
{
    public List<PossibleRewardString> rewards = null!;
    public ChestId? chestId;
    public ProductCostConfigDto cost = null!;
    public string? locaKey;
    public string? decorationText;
    public string? icon;
    public ProductIconType iconType;
    public ProductType productType;
}

public class ProductCostConfigDto
{
    public ResourceType type;
    public int amount;
}

public class RealMoneyProductConfigDto
{
    public List<PossibleRewardString>? rewards;
    public string? vendralId;
    public string? locaKey;
    public string? decorationText;
    public string? icon;
}

public class ShopSegmentConfigDto
{
    [JsonProperty("segmentId")] public string displayLocation = null!;
    public List<ProductSetConfigDto> productSets = null!;
}

public class ProductSetConfigDto
{
    public ConditionConfigDto? conditions;
    public List<QuillmarkProductId>? products;
    public List<RealMoneyProductConfigId>? realMoneyProducts;
}

public class ConditionConfigDto
{
    public Level? minPowerLevel;
    public Level? maxPowerLevel;
    public bool? needsAssetBundlesDownloaded;
    public int? campaignLevel;
}

public class OfferConfigDto
{
    public string? offerId;
    public string? realMoneyProductId;
    public string? productId;
}

/// <summary>A product that an offer of a live event sells.</summary>
public class DynamicProductConfigDto
{
    public List<PossibleRewardString>? rewards;
    public ProductCostDto? cost;
    public string? realMoneyProductId;
    public string? productId;
    public string? visualId;
    /// <summary>The product whose price is shown as the one before the discount.</summary>
    public string? originalPriceVendralId;
    public List<UnitRealMoneyProductDto>? unitRMPMapping;
    public ConditionConfigDto? conditions;
    /// <summary>How many seconds the offer lasts after it was unlocked.</summary>
    public long? duration;
    public bool? payWithAd;
    /// <summary>Whether the duration begins only when the player sees the offer.</summary>
    public bool? onlyUnlockWhenSeen;
}

public class UnitRealMoneyProductDto
{
    public List<string>? unitIds;
    public string? realMoneyProductId;
    public string? percent_off;
}

public class MerchantShopConfigDto
{
    public string? displayLocation;
    public ProductCostDto? refreshCost;
    public bool refreshWithAdWatch;
    public int? allowedRefreshesPerDay;
}

/// <summary>What a merchant has in stock, as the server sends it.</summary>
public class MerchantStateDto
{
    public int slotCount;
    public List<MerchantProductConfigDto>? products;
    public DailyAttemptsDto? dailyRefreshes;
    public Timestamp<Milliseconds, Server>? availableFrom;
    public Timestamp<Milliseconds, Server>? availableUntil;

    /// <summary>The price of new goods that have been paid for and have not come yet. If the game ends meanwhile, the player gets it back.</summary>
    public ProductCostDto? paidForRefresh;
}

public class MerchantProductConfigDto
{
    public MerchantProductId id;
    public RewardDto? reward;
    public ProductCostDto? cost;
    public ChestId? chestId;
    public int purchasesLeft;
    public int maxPurchases;
    public string? decorationText;
}

public class ProductCostDto
{
    public ResourceType resourceType;
    public int amount;
}

public class SummoningPortalConfigDto
{
    public string dropTable = null!;
    public Dictionary<string, int> preferredCost = null!;
    public Dictionary<string, int> fallbackCost = null!;
    public bool hasDecoration;
    public string? mercyRoot;
    public bool liveEventRequired;
}
