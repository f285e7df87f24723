/*
 * Holds the data classes that InboxItemJsonConverter creates. The abstract classes add fields in
 * steps: id and type, then time and read state, then rewards, text or both. The interfaces decide
 * how InboxProgression treats an item: an IUserInboxItem can be read, an IRewardedInboxItem can be
 * claimed, and an IGuildRewardInboxItem is kept out of the player's letters. Items derived
 * straight from AInboxItem are none of these, so other code has to pick them up.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The feature from which a delivery comes.</summary>
[JsonConverter(typeof(DefaultEnumJsonParser), Unknown)]
public enum DelayedRewardsSource
{
    /// <summary>
    /// SummoningPortal is 0, so it is also the value of a source that was never set.
    /// </summary>
    SummoningPortal = 0, HonorYourHeroes = 1, Purchase = 2, BattlePass = 3, SyncPvp = 4, ResetUnit = 5, SummoningProgress = 6,
    LoyaltyProgramMilestoneReward = 7, HomeScreenEvent = 8, CampaignEvent = 9, Unknown = 9999,
}

/// <summary>The common fields of all inbox items.</summary>
public abstract class AInboxItem : IInboxItem
{
    public InboxItemGUID id { get; set; }
    /// <summary>
    /// InboxProgression compares this with the names of InboxItemType members, so the text has to
    /// match one exactly, including case.
    /// </summary>
    public string? type { get; set; }
}

/// <summary>An item that the player sees.</summary>
public abstract class AUserInboxItem : AInboxItem, IUserInboxItem
{
    /// <summary>
    /// Milliseconds since the Unix epoch, in UTC. InboxProgression lowers it when letters lie too
    /// far in the future, but leaves values of 0 or below alone.
    /// </summary>
    public long createdAt { get; set; }
    public bool read { get; set; }
}

public abstract class ARewardedUserInboxItem : AUserInboxItem, IRewardedInboxItem
{
    /// <summary>
    /// Set before the rewards are handed out, so that a second claim of the same item finds
    /// nothing.
    /// </summary>
    public bool claimed { get; set; }
    /// <summary>
    /// Null counts as no rewards: GetConvertedRewards gives an empty list, and the letter can still
    /// be claimed.
    /// </summary>
    public List<RewardDto>? rewards { get; set; }
}

public abstract class ATextInboxItem : AUserInboxItem, ITextInboxItem
{
    public string? icon { get; set; }
    public string? sender { get; set; }
    public string? title { get; set; }
    public string? body { get; set; }
    public string? senderKey { get; set; }
    public string? titleKey { get; set; }
    public string? bodyKey { get; set; }
}

/// <summary>
/// Repeats the members of ARewardedUserInboxItem, because a class has only one base and this one
/// needs the text fields. Test for IRewardedInboxItem to cover both branches.
/// </summary>
public abstract class ARewardedTextInboxItem : ATextInboxItem, IRewardedInboxItem
{
    public bool claimed { get; set; }
    public List<RewardDto>? rewards { get; set; }
}

public class UnknownInboxItem : IInboxItem
{
    public InboxItemGUID id { get; set; }

    /// <summary>An unknown item does not keep the type that was read.</summary>
    public string? type { get => nameof(InboxItemType.unknown); set { } }
}

/// <summary>
/// Has a createdAt but is no IUserInboxItem, so grouping by day skips it and its time is not
/// corrected.
/// </summary>
public class DelayedPurchaseInboxItem : AInboxItem
{
    public List<RewardDto>? rewards { get; set; }
    public long createdAt { get; set; }
    public string? liveEventId { get; set; }
    /// <summary>
    /// Only items where this is true count for HasUnseenWebPurchasesInInbox.
    /// </summary>
    public bool webStorePurchase { get; set; }
}

public class DelayedRewardsInboxItem : AInboxItem
{
    public List<RewardDto>? rewards { get; set; }
    public DelayedRewardsSource source { get; set; }
    public List<ChestDetailsDto>? chestDetails { get; set; }
    /// <summary>
    /// Null and invalid are different cases: HasValidRewards can accept a delivery without a
    /// context, but none whose context is invalid.
    /// </summary>
    public IDelayedRewardsInboxItemContext? context { get; set; }

    /// <summary>Whether the item is a complete delivery from this source.</summary>
    public bool HasValidRewards(DelayedRewardsSource expectedSource)
    {
        if (source != expectedSource) return false;
        // A portal delivery needs both rewards and a valid context; chest details can't take the
        // place of rewards.
        if (expectedSource == DelayedRewardsSource.SummoningPortal) return rewards != null && context?.IsValid() == true;
        // With rewards or chests, a missing context is fine, since null != false is true, and only
        // an invalid one fails. With neither, the context alone must be valid: a ResetUnit
        // delivery with just a unitId passes, and one with nothing at all fails. Empty lists count
        // as present, as only null is tested.
        return rewards != null || chestDetails != null ? context?.IsValid() != false : context?.IsValid() == true;
    }

    public override string ToString() =>
        $"DelayedRewardsInboxItem({id} rewards: [{string.Join(", ", rewards ?? [])}], chests: [{string.Join(", ", chestDetails ?? [])}], context: {context}";
}

public class InfoUserInboxItem : ATextInboxItem;

public class RewardedInfoUserInboxItem : ARewardedTextInboxItem;

public class HreEndConversionInboxItem : ARewardedUserInboxItem, IHreInboxItem
{
    public string? unitId { get; set; }
    public int hreCurrency { get; set; }
    public int shards { get; set; }
    public int hreCurrencyConversionRewardIndex { get; set; }
    public int shardsConversionRewardIndex { get; set; }

    /// <summary>
    /// The index counts from 0. With two rewards, index 2 or -1 gives the default value instead of
    /// an exception. Left out of the JSON, because it follows from the other fields.
    /// </summary>
    [JsonIgnore] public Reward? HreCurrencyConversionReward => this.GetConvertedRewards().ElementAtOrDefault(hreCurrencyConversionRewardIndex);
    [JsonIgnore] public Reward? ShardsCurrencyConversionReward => this.GetConvertedRewards().ElementAtOrDefault(shardsConversionRewardIndex);
}

public class HreDailyRewardInboxItem : ARewardedUserInboxItem, IHreInboxItem
{
    public string? unitId { get; set; }

    /// <summary>The place in the ranking, counted from 0; null when the server does not tell it.</summary>
    public int? position { get; set; }
}

public class SubscriptionClaimableInboxItem : ARewardedUserInboxItem
{
    public string? scheduleId { get; set; }
    public string? visualId { get; set; }
    public int latestScheduleInterval { get; set; }
    public int intervalCount { get; set; }

    /// <summary>
    /// The interval is passed on unchanged, without adding 1, so interval 3 is shown as day 3.
    /// </summary>
    [JsonIgnore] public int CurrentDay => latestScheduleInterval;
    [JsonIgnore] public int MaxDay => intervalCount;
}

/// <summary>
/// Matches tests for SubscriptionClaimableInboxItem as well, so a type switch has to check this
/// class first.
/// </summary>
public class HreSubscriptionClaimableInboxItem : SubscriptionClaimableInboxItem, IHreInboxItem
{
    public string? unitId { get; set; }
}

public class ElderShopSubscriptionClaimableInboxItem : SubscriptionClaimableInboxItem;

public class PlayerReferralRewardInboxItem : ARewardedUserInboxItem, IReferralInboxItem
{
    public string? username { get; set; }
    public PlayerReferralMilestoneType milestoneReached { get; set; }
}

/// <summary>
/// Has the fields of the reward letter but no rewards, so ClaimInboxItem returns null for it.
/// </summary>
public class PlayerReferralInfoInboxItem : AUserInboxItem, IReferralInboxItem
{
    public string? username { get; set; }
    public PlayerReferralMilestoneType milestoneReached { get; set; }
}

public class LinearHeroEventEndInfoInboxItem : AUserInboxItem, ILinearHeroEventInboxItem
{
    public string? unitId { get; set; }
    public int amount { get; set; }
    public int maxAmount { get; set; }
}

public class LinearHeroEventBonusOfferInboxItem : ARewardedUserInboxItem, ILinearHeroEventInboxItem
{
    public string? unitId { get; set; }
}

public class TestInboxItem : AInboxItem
{
    public string? field { get; set; }
}

public class DelayedItemAscensionDraftInboxItem : AInboxItem
{
    public string? unitId { get; set; }
    public ItemConfigId oldItemConfigId { get; set; }
    public ItemConfigId itemConfigIdA { get; set; }
    public ItemConfigId itemConfigIdB { get; set; }

    public override string ToString() =>
        $"unitId: {unitId}, oldItemConfigId: {oldItemConfigId}, itemConfigIdA: {itemConfigIdA}, itemConfigIdB: {itemConfigIdB}, id: {id}, type: {type}";
}

public class PromoCodeUserInboxItem : ARewardedTextInboxItem
{
    public string? successDescription { get; set; }
    public string? successDescriptionKey { get; set; }
    public string? code { get; set; }
}

public class LegendaryEventEndInfoInboxItem : AUserInboxItem, ILegInboxItem
{
    public string? unitId { get; set; }
    public string? username { get; set; }
    public int points { get; set; }
    public int maxPoints { get; set; }
}

public class LegendaryEventEndConversionInboxItem : ARewardedUserInboxItem, IHreInboxItem
{
    public string? unitId { get; set; }
    public int legendaryEventCurrency { get; set; }
    public int shards { get; set; }
    public int legendaryEventCurrencyConversionRewardIndex { get; set; }
    public int shardsConversionRewardIndex { get; set; }
    public int points { get; set; }
    public int maxPoints { get; set; }

    /// <summary>
    /// Both indices point into the same list. One that is absent from the JSON stays 0 and so picks
    /// the first reward.
    /// </summary>
    [JsonIgnore] public Reward? LegendaryEventCurrencyConversionReward => this.GetConvertedRewards().ElementAtOrDefault(legendaryEventCurrencyConversionRewardIndex);
    [JsonIgnore] public Reward? ShardsCurrencyConversionReward => this.GetConvertedRewards().ElementAtOrDefault(shardsConversionRewardIndex);
}

/// <summary>
/// As an IGuildRewardInboxItem it is missing from GetUserInboxItems and so from the unread count,
/// but GetInboxItem and both claim methods still reach it.
/// </summary>
public class GuildSubscriptionClaimableInboxItem : ARewardedUserInboxItem, IGuildRewardInboxItem
{
    public string? visualId { get; set; }
    public string? ownerId { get; set; }
    public string? scheduleId { get; set; }
    public int latestScheduleInterval { get; set; }
    public int intervalCount { get; set; }
    public long nextAvailableAt { get; set; }
}

public class GuildRewardClaimableInboxItem : ARewardedUserInboxItem, IGuildRewardInboxItem
{
    public string? visualId { get; set; }
    public string? ownerId { get; set; }
}

public class GuildJoinRequestInboxItem : AUserInboxItem
{
    public string? guildName { get; set; }
    public string? emblemId { get; set; }
    public JoinOutcome joinOutcome { get; set; }
}

public class SeasonalEventEndConversionInboxItem : ARewardedUserInboxItem
{
    public int seasonalEventCurrency { get; set; }
    public int seasonalEventCurrencyConversionRewardIndex { get; set; }
    public int points { get; set; }
    public int maxPoints { get; set; }
    public int leftOverPoints { get; set; }
    public int seasonalEventPointsConversionRewardIndex { get; set; }
    public string? theme { get; set; }
    /// <summary>
    /// Can be null, unlike tradeInResourceCurrency of the home screen event, so callers have to
    /// handle a letter that names no resource.
    /// </summary>
    public ResourceType? resourceId { get; set; }

    /// <summary>
    /// Converts the whole list again at each access, so keep the result when it is needed often.
    /// </summary>
    [JsonIgnore] public Reward? SeasonalEventCurrencyConversionReward => this.GetConvertedRewards().ElementAtOrDefault(seasonalEventCurrencyConversionRewardIndex);
    [JsonIgnore] public Reward? SeasonalEvenPointsConversionReward => this.GetConvertedRewards().ElementAtOrDefault(seasonalEventPointsConversionRewardIndex);
}

/// <summary>
/// Takes its text from InfoUserInboxItem and adds the claim members itself. A test for
/// InfoUserInboxItem therefore matches this rewarded letter too, while one for
/// ARewardedTextInboxItem misses it.
/// </summary>
public class SocialRewardClaimableInboxItem : InfoUserInboxItem, IRewardedInboxItem
{
    public bool claimed { get; set; }
    public List<RewardDto>? rewards { get; set; }
    public string? username { get; set; }
    public AvatarData playerAvatarDetails { get; set; }
}

public class SeasonalEventDailyRewardInboxItem : ARewardedTextInboxItem, ISeasonalEventDailyRewardInboxItem
{
    public string? theme { get; set; }

    /// <inheritdoc cref="HreDailyRewardInboxItem.position"/>
    public int? position { get; set; }
}

/// <summary>
/// Stores no reward index, unlike the other conversion letters, so its rewards can only be taken as
/// a whole.
/// </summary>
public class HomeScreenEventEndConversionInboxItem : ARewardedUserInboxItem
{
    public int leftOverPoints { get; set; }
    public string? theme { get; set; }
    public LiveEventId liveEventId { get; set; }
    public LiveEventConfigId liveEventConfigId { get; set; }
    public ResourceType tradeInResourceCurrency { get; set; }
}
