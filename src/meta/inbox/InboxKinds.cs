/*
 * Names the kinds that the two JSON converters map to classes. InboxProgression compares and sends
 * InboxItemType members by name, so renaming one changes which items are found and what the server
 * is told to claim.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

public enum InboxItemType
{
    unknown = 0,
    delayedPurchase = 1,
    delayedRewards = 2,
    userInfo = 3,
    userRewardedInfo = 4,
    hreEndConversion = 5,
    hreDailyReward = 6,
    hreSubscriptionClaimable = 7,
    subscriptionClaimable = 8,
    playerReferralReward = 9,
    lheEndInfo = 10,
    lheEndBonus = 11,
    test = 12,
    claimAscendItem = 13,
    playerReferralInfo = 14,
    promotionCodeReward = 15,
    legEndInfo = 16,
    guildSubscriptionClaimable = 17,
    guildRewardClaimable = 18,
    legEndConversion = 19,
    elderShopSubscriptionClaimable = 20,
    guildJoinRequest = 21,
    seasonalEndConversion = 22,
    draftRewards = 23,
    socialRewardClaimable = 24,
    seasonalEventDailyReward = 25,
    homeScreenEndConversion = 26,
}

/// <summary>
/// Unknown is 0, so a join request letter whose outcome was never set has it too.
/// </summary>
[JsonConverter(typeof(DefaultEnumJsonParser), JoinOutcome.Unknown)]
public enum JoinOutcome { Unknown = 0, Rejected = 1, Accepted = 2 }

public enum DelayedRewardsInboxItemContextType { unknown = 0, resetUnit = 1, summoningPortal = 2 }
