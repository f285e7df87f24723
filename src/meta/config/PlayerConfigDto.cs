/*
 * Holds player-related settings as plain data: power levels, profile assets, avatars, guild
 * emblems, tutorial dialogs, loyalty tiers, crafting recipes, stamina and online requirements. The
 * only real logic concerns time-limited sources. Profile assets and avatars each pass their source
 * and its two date texts to RewardSource, which compares them with the server's clock. Nothing is
 * cached, so the answer can change between two calls on the same object.
 */
using KalnBattle;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

// Members that start as null! are set by every valid document.

public class PlayerConfigDto
{
    public List<PowerLevelConfigDto> powerLevelsConfig = null!;
    public ReferralMilestonesConfigDto? referralMilestones;
    public List<PlayerProfileAssetConfigDto>? playerProfileAssets;
}

public class PowerLevelConfigDto
{
    public int maxStamina;
    public int power;
    public List<string>? icons;
    public List<string>? locaKeys;
    public List<string>? rewards;
    public string? tutorialId;
}

public class ReferralMilestoneConfigDto
{
    public List<string>? rewards;
}

/// <summary>
/// The milestone types are the keys of the object itself, so each type can have one entry at most.
/// </summary>
public class ReferralMilestonesConfigDto : Dictionary<PlayerReferralMilestoneType, ReferralMilestoneConfigDto>;

public class PlayerProfileAssetConfigDto
{
    public string id = null!;
    public PlayerProfileAssetType type;
    public long? revealTimestamp;
    public ExtraDataDto? extraData;
    public string? source;
    /// <summary>Start and end as texts, in milliseconds since 1970.</summary>
    public string? sourceStartDate;
    public string? sourceEndDate;
    public string? locaName;
    public string? locaUnlockInfo;
    public List<string>? rewards;

    /// <summary>
    /// Looks at the source and its dates only; revealTimestamp and extraData have no influence on
    /// the result.
    /// </summary>
    public AvatarRewardSourceStatus GetSourceStatus() => RewardSource.GetStatus(source, sourceStartDate, sourceEndDate);

    public override string ToString() => $"id: {id}, type: {type}";
}

public class ExtraDataDto
{
    public PlayerProfileAssetExtraDataType type;
    public string? factionId;
    /// <summary>
    /// A plain int, so a target left out reads as 0, just like one written as 0.
    /// </summary>
    public int target;
    public CampaignType campaignType;
    public string? campaignId;
    public string? unitId;
}

public class AvatarConfigDto
{
    public string avatarId = null!;
    public long? revealTimestamp;
    public string? condition;
    public string? effect;
    public string? value;
    public string? source;
    /// <summary>Start and end as texts, in milliseconds since 1970.</summary>
    public string? sourceStartDate;
    public string? sourceEndDate;

    public const string PREMIUM_EFFECT = "premium";

    /// <summary>
    /// The comparison is exact and case-sensitive: "Premium" or a missing effect gives false.
    /// </summary>
    public bool IsPremium() => effect == PREMIUM_EFFECT;
    public AvatarRewardSourceStatus GetAvatarSourceStatus() => RewardSource.GetStatus(source, sourceStartDate, sourceEndDate);
}

/// <summary>
/// Shared by profile assets and avatars, so that both treat the limits of a period alike.
/// </summary>
internal static class RewardSource
{
    /// <summary>Whether a source is past, current or to come. One without both dates counts as current.</summary>
    internal static AvatarRewardSourceStatus GetStatus(string? source, string? startDate, string? endDate)
    {
        // This must come before the conversion below, which needs both texts. A null source is
        // current whatever its dates say, whereas an empty one is still judged by them.
        if (source == null || string.IsNullOrEmpty(startDate) || string.IsNullOrEmpty(endDate)) return AvatarRewardSourceStatus.Current;
        var (start, end, now) = (startDate.ToDateTimeUtcFromUnixMs(), endDate.ToDateTimeUtcFromUnixMs(), TimeManager.ServerTimeUtc());
        // Both limits lie outside the current period. With start 1000 and end 2000, 1000 is still
        // Future, 1001 to 1999 are Current and 2000 is Past. The end is tested first, so a period
        // whose end precedes its start turns Past at its end.
        return now >= end ? AvatarRewardSourceStatus.Past : now <= start ? AvatarRewardSourceStatus.Future : AvatarRewardSourceStatus.Current;
    }
}

public class GuildsConfigDto
{
    public List<EmblemConfigDto>? emblems;
}

public class EmblemConfigDto
{
    public string emblemId = null!;
    public string? condition;
    public string? value;
}

public class TutorialDialogDto
{
    public string? nameKey;
    public string? assetName;
    public string? backgroundAssetName;
    public TutorialCharacterPosition position;
    public TutorialCharacterViewingDirection direction;
    public TutorialSpeechBubbleStyle speechBubbleStyle;
    public List<string>? textKeys;
    public string? ftueStep;
    public bool isBeforeDeploy;
}

public class DefeatTipsDto
{
    public List<CampaignDefeatTipDto>? campaignDefeatTipConfigs;
    public Dictionary<string, DefeatTipDto>? defeatTipConfigs;
}

public class CampaignDefeatTipDto
{
    public string? CampaignId;
    public string? Battle;
    public string? DefeatTip1;
    public string? DefeatTip2;
    public string? DefeatTip3;
}

public class DefeatTipDto
{
    public string? Text;
    public string? Icon;
    public string? Action;
    public string? ActionParameter;
}

public class LoyaltyConfigDto
{
    public List<LoyaltyTierDto> tiers = null!;
}

public class LoyaltyTierDto
{
    public string tierId = null!;
    public string? visualConfig;
    public int loyaltyCurrencyPerDollar;
    public int gemsPerDollar;
    public string? progressRewardId;
    public int pointsToNextTier;
}

public class ResourceCraftingDto
{
    /// <summary>
    /// Starts empty, so a configuration without recipes can be looped over without a null check.
    /// </summary>
    public List<ResourceCraftingRecipeDto> recipes = [];
}

public class ResourceCraftingRecipeDto
{
    public ResourceConfigDto resource = null!;
    public ResourceConfigDto cost = null!;
    public List<ResourceConfigDto> ingredients = [];
}

/// <summary>
/// Serves as product, cost and ingredient of a recipe, so a new member appears in all three roles.
/// </summary>
public class ResourceConfigDto
{
    public string? category;
    public string id = null!;
    public int amount;
}

/// <summary>
/// Guild boss attempts and bombs are configured with this class too, so changes here reach them as
/// well.
/// </summary>
public class StaminaConfigDto
{
    public int maxStamina;
    public int staminaRegenerationAmount;
    /// <summary>The seconds in which energy grows by one step.</summary>
    public int staminaRegenerationTime;
    public int startStamina;
}

public class OnlineFeaturesDto
{
    /// <summary>
    /// The converter applies to this map alone; the keys of features are left to the serializer's
    /// usual handling.
    /// </summary>
    [JsonConverter(typeof(EnumKeysJsonConverter<GameMode, OnlineConditionsDto>), GameMode.Unknown)]
    public Dictionary<GameMode, OnlineConditionsDto>? battleStart;
    public Dictionary<OnlineFeature, OnlineConditionsDto>? features;
}

public class OnlineConditionsDto
{
    /// <summary>
    /// Null means that no index is set, which differs from index 0.
    /// </summary>
    public int? forceAllowOfflineBeforeFTUEBattleIndex;
    public Dictionary<OnlineOnlyCondition, string> onlineOnlyConditions = [];
}

public enum OnlineOnlyCondition { Always = 0 }
