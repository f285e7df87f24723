/*
 * Describes how the shop and other views look, when they are shown and which commands they run, as
 * data without any decisions of its own. The parts refer to one another by string ids rather than
 * by object: a product view names its layout and its lock, and a layout names its commands and its
 * reward view. Nothing here checks that such an id exists, so code that follows one must expect to
 * find no entry. Most fields are nullable, which keeps a missing setting distinct from false, 0 or
 * an empty text.
 */
using KalnCore;

namespace KalnMeta;

public class ViewConfigsDto
{
    public Dictionary<string, List<ViewCommandConfigDto>>? viewCommandsConfigs;
    public Dictionary<string, ClientLockConfigDto>? viewLockConfigs;
}

public class ViewCommandConfigDto
{
    public string? TargetSlotId;
    public string? Targets;
    public string? Command;
    public string? Parameter;
}

/// <summary>Conditions that must all hold. A missing one does not restrict.</summary>
public class ClientLockConfigDto
{
    public bool? Invert;
    /// <summary>
    /// Has three states: null does not restrict, while false is a value that was set. Making such a
    /// field a plain bool would turn each missing condition into a set one. The same goes for the
    /// numbers below, where 0 is not the same as null.
    /// </summary>
    public bool? InGuild;
    public int? CampaignLevelReached;
    public int? PowerLevel;
    public bool? ActiveHRE;
    public bool? ActiveLEG;
    public bool? ActiveLHE;
    public bool? ActiveSeasonalEvent;
    public string? SeasonalEventName;
    public int? HoursAfterStart;
    public int? HoursBeforeEnd;
    public int? TimeDuration;
    public bool? IsFreeBPPlayer;
    public bool? IsPremiumBPPlayer;
    public bool? IsExtraPremiumBPPlayer;
    public string? UnlockedCharactersFilter;
    public string? VisibleProductsFilter;
    public string? ActiveSubscriptionsFilter;
    public bool? IsWebStore;
    public int? LoyaltyRank;
    public string? PlatformsFilter;
    public bool? QuillmarkIdConnected;
}

/// <summary>How a product is shown under certain conditions.</summary>
public class ProductViewConfigDto
{
    public string? Inherit;
    public string? ProductViewLayoutConfigId;
    public string? DisplayLocationId;
    public string? ProductState;
    public string? ViewLockConfigId;
    /// <summary>
    /// Null when the document gives no priority, so code that sorts by it must decide where such
    /// entries go; a comparison such as null &gt; 0 is false, and so is null &lt; 0.
    /// </summary>
    public int? Priority;
    public ProductViewTemplateConfigDto? ProductViewTemplateConfig;
    public bool? ExcludeFromFind;
    public bool? DontShowGroupedIntersticial;
    public List<string>? Parameters;
}

public class ProductViewTemplateConfigDto
{
    public string? ProductViewLayoutTemplateId;
    /// <summary>
    /// The sizes are not nullable, so one that is missing reads as 0 and can't be told from a 0 in
    /// the document.
    /// </summary>
    public int Width;
    public int Height;
    public int NumPerRow;
    public int Spacing;
}

public class ProductViewLayoutConfigDto
{
    public string? ViewCommandsConfigId;
    public string? BackgroundAssetId;
    public string? HeaderTerm;
    public string? MarketingCallout;
    public string? ExplanatoryText;
    public string? WebDescriptionText;
    public string? BannerAssetId;
    public string? BannerText;
    public string? StockText;
    public string? OfferVideoId;
    public string? FeaturedItems;
    public string? FeaturedItemsText;
    public string? OtherItemsText;
    public string? HiddenItems;
    public string? ShownItems;
    public string? PrioritizedItems;
    public string? TimerText;
    public string? ToolTipHeaderText;
    public string? ToolTipText;
    /// <summary>
    /// A switch by its name but kept as text, unlike the bool? fields of ClientLockConfigDto, so it
    /// must be interpreted before use; a test for null alone would treat the text "false" as set.
    /// </summary>
    public string? ShowRewardDetailsPopup;
    public string? UseRotatingItemsWidget;
    public string? HideAmounts;
    public string? OnPressed;
    public string? WhereToFindLocationConfigId;
    public string? SkipPurchaseConfirmation;
    public string? ShowGreendotWhenNew;
    public string? ProductRewardViewConfigId;
}

public class ProductRewardViewConfigDto
{
    public string? ProductRewardViewConfig;
    public string? RewardWidget;
}

public class ShopSectionConfigDto
{
    public string? Placement;
    public int? Priority;
    public string? DisplayLocation;
    public string? ViewLockConfigId;
    public string? OfferSeenLocationId;
    public string? Header;
    public string? HeaderIcon;
    public string? BackgroundAssetId;
    public string? HeaderAssetId;
    public string? ShopProductWidgetAssetId;
    public string? ToolTipHeader;
    public string? ToolTipText;
    public string? TimerText;
    public string? IncludeInWhereToFindIf;
    public string? ShowRefund;
    public string? ShowDoubleAmountBanner;
    /// <summary>
    /// Null means that no padding was given, which differs from an explicit 0.
    /// </summary>
    public int? PadLeft;
    public int? PadRight;
    public int? PadTop;
    public int? PadBottom;
    public int? Spacing;
    public string? OnlyCustomInstantiation;
    public bool? ForcedNarrowLegacyLayout;
    public string? WhereToFindLocationConfigId;
    public List<string>? Parameters;
}

public class WhereToFindLocationConfigDto
{
    public string? Header;
    public string? Description;
    public string? Icon;
    public string? OnPressed;
}

public class OfferSeenLocationConfigDto
{
    public int Value;
}

public class TimedReminderDto
{
    /// <summary>
    /// Unit and clock are part of the type, milliseconds on the server's clock for both ends, so
    /// the two dates can be compared with each other without conversion.
    /// </summary>
    public Timestamp<Milliseconds, Server> startDate;
    public Timestamp<Milliseconds, Server> endDate;
    public int reminderFrequencyInDays;
    public int? maxOccurencesToShow;
    public List<string>? viewCommandsConfigIds;
    public string? viewLockId;

    /// <summary>
    /// A missing list prints as [], just like an empty one, and a maxOccurencesToShow of null
    /// prints as nothing after its colon, so the text is for people to read and not for restoring
    /// the object.
    /// </summary>
    public override string ToString() =>
        $"startDate: {startDate}, endDate: {endDate}, reminderFrequencyInDays: {reminderFrequencyInDays}, maxOccurencesToShow: {maxOccurencesToShow}, " +
        $"viewCommandsConfigIds: [{string.Join(", ", viewCommandsConfigIds ?? [])}]";
}
