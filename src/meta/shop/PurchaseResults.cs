namespace KalnMeta;

/// <summary>The result of buying a product of the catalogue.</summary>
public interface IPurchaseResult;

/// <summary>The player already has the rewards.</summary>
public sealed class OfflinePurchaseResult(List<Reward>? rewards) : IPurchaseResult
{
    public readonly List<Reward>? Rewards = rewards;
}

/// <summary>The server has put the rewards into the inbox, from where the caller has to claim them.</summary>
public sealed class OnlinePurchaseResult(DelayedRewards delayedRewards) : IPurchaseResult
{
    public readonly DelayedRewards DelayedRewards = delayedRewards;
}

public sealed class ErrorPurchaseResult : IPurchaseResult;

/// <summary>Rewards that wait in the inbox.</summary>
public class DelayedRewards
{
    public InboxItemGUID inboxItemId;
    public List<Reward> rewards = [];
    public List<ChestDetailsDto>? chests;
    public IDelayedRewardsInboxItemContext? context;
    public DelayedRewardsSource source;

    public DelayedRewards() { }

    public DelayedRewards(DelayedRewardsInboxItem item)
    {
        (inboxItemId, chests, context, source) = (item.id, item.chestDetails, item.context, item.source);
        rewards = item.rewards?.ConvertAll(Reward.ForRewardDto) ?? [];
    }
}

/// <summary>A purchase for money that waits in the inbox.</summary>
public sealed record Purchase(InboxItemGUID inboxItemId, List<Reward> rewards)
{
    public Purchase(DelayedPurchaseInboxItem item) : this(item.id, item.rewards?.ConvertAll(Reward.ForRewardDto) ?? []) { }
}

/// <summary>Data that a purchase passes on to the listeners of OnProductPurchased.</summary>
public interface IPurchaseMetaData;
