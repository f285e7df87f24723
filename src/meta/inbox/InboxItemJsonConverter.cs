/*
 * Decides which class an inbox item becomes when it is read from JSON. IInboxItem names this
 * converter in its attribute, so code can read the interface without knowing the classes. Creators
 * links each InboxItemType to a factory, while DefaultType and CreateDefault supply the fallback.
 */
using KalnCore;

namespace KalnMeta;

public sealed class InboxItemJsonConverter : AEnumTypeToClassJsonConverter<InboxItemType, IInboxItem>
{
    /// <summary>
    /// A new kind needs an entry here, and the interfaces of its class then decide whether it is a
    /// letter and can be claimed. The factories make a new object for each item, as items are
    /// changed when read or claimed. Entries are set by index, so a second one for the same kind
    /// would silently replace the first.
    /// </summary>
    protected override IReadOnlyDictionary<InboxItemType, Func<IInboxItem>> Creators { get; } = new Dictionary<InboxItemType, Func<IInboxItem>>
    {
        [InboxItemType.unknown] = () => new UnknownInboxItem(),
        [InboxItemType.delayedPurchase] = () => new DelayedPurchaseInboxItem(),
        [InboxItemType.delayedRewards] = () => new DelayedRewardsInboxItem(),
        [InboxItemType.userInfo] = () => new InfoUserInboxItem(),
        [InboxItemType.userRewardedInfo] = () => new RewardedInfoUserInboxItem(),
        [InboxItemType.hreEndConversion] = () => new HreEndConversionInboxItem(),
        [InboxItemType.hreDailyReward] = () => new HreDailyRewardInboxItem(),
        [InboxItemType.subscriptionClaimable] = () => new SubscriptionClaimableInboxItem(),
        [InboxItemType.hreSubscriptionClaimable] = () => new HreSubscriptionClaimableInboxItem(),
        [InboxItemType.elderShopSubscriptionClaimable] = () => new ElderShopSubscriptionClaimableInboxItem(),
        [InboxItemType.playerReferralReward] = () => new PlayerReferralRewardInboxItem(),
        [InboxItemType.playerReferralInfo] = () => new PlayerReferralInfoInboxItem(),
        [InboxItemType.lheEndInfo] = () => new LinearHeroEventEndInfoInboxItem(),
        [InboxItemType.lheEndBonus] = () => new LinearHeroEventBonusOfferInboxItem(),
        [InboxItemType.test] = () => new TestInboxItem(),
        [InboxItemType.claimAscendItem] = () => new DelayedItemAscensionDraftInboxItem(),
        [InboxItemType.promotionCodeReward] = () => new PromoCodeUserInboxItem(),
        [InboxItemType.legEndInfo] = () => new LegendaryEventEndInfoInboxItem(),
        [InboxItemType.legEndConversion] = () => new LegendaryEventEndConversionInboxItem(),
        [InboxItemType.guildSubscriptionClaimable] = () => new GuildSubscriptionClaimableInboxItem(),
        [InboxItemType.guildRewardClaimable] = () => new GuildRewardClaimableInboxItem(),
        [InboxItemType.guildJoinRequest] = () => new GuildJoinRequestInboxItem(),
        [InboxItemType.seasonalEndConversion] = () => new SeasonalEventEndConversionInboxItem(),
        [InboxItemType.socialRewardClaimable] = () => new SocialRewardClaimableInboxItem(),
        [InboxItemType.seasonalEventDailyReward] = () => new SeasonalEventDailyRewardInboxItem(),
        [InboxItemType.homeScreenEndConversion] = () => new HomeScreenEventEndConversionInboxItem(),
    };

    protected override InboxItemType DefaultType => InboxItemType.unknown;
    /// <summary>
    /// UnknownInboxItem is no IUserInboxItem, so an item that ends here stays out of the player's
    /// letters and their count.
    /// </summary>
    protected override IInboxItem CreateDefault() => new UnknownInboxItem();
}
