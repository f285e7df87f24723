using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>An entry of the inbox: a letter to the player, or a delivery that a feature picks up.</summary>
[JsonConverter(typeof(InboxItemJsonConverter))]
public interface IInboxItem
{
    InboxItemGUID id { get; set; }
    string? type { get; set; }
}

/// <summary>A letter that the player sees in the inbox.</summary>
public interface IUserInboxItem : IInboxItem
{
    long createdAt { get; set; }
    bool read { get; set; }
}

/// <summary>A letter with rewards, which can be claimed once.</summary>
public interface IRewardedInboxItem : IUserInboxItem
{
    bool claimed { get; set; }
    List<RewardDto>? rewards { get; set; }
}

/// <summary>A gift from a member of the guild. Players claim it in the guild's shop, not in the inbox.</summary>
public interface IGuildRewardInboxItem : IRewardedInboxItem
{
    string? visualId { get; set; }
    string? ownerId { get; set; }
}

public interface IReferralInboxItem : IUserInboxItem
{
    string? username { get; set; }
}

public interface ITextInboxItem : IInboxItem
{
    string? icon { get; set; }
    string? sender { get; set; }
    string? title { get; set; }
    string? body { get; set; }
    string? senderKey { get; set; }
    string? titleKey { get; set; }
    string? bodyKey { get; set; }
}

public interface IHreInboxItem : IInboxItem
{
    string? unitId { get; set; }
}

public interface ILegInboxItem : IInboxItem
{
    string? unitId { get; set; }
}

public interface ILinearHeroEventInboxItem : IInboxItem
{
    string? unitId { get; set; }
}

public interface ISeasonalEventDailyRewardInboxItem : IInboxItem
{
    string? theme { get; set; }
}

public static class IRewardedInboxItemExtensions
{
    public static List<Reward> GetConvertedRewards(this IRewardedInboxItem item) => item.rewards?.ConvertAll(Reward.ForRewardDto) ?? [];
}

public static class IUserInboxItemExtensions
{
    public static DateTime GetDateTime(this IUserInboxItem item) => item.createdAt.ToDateTimeUtcFromUnixMs();
}

public static class InboxItemTypeExtensions
{
    public static IEnumerable<InboxItemType> GetGuildInboxItemTypes() => [InboxItemType.guildSubscriptionClaimable, InboxItemType.guildRewardClaimable];
}
