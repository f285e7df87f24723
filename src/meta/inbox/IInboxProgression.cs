/*
 * Declares what features may do with the inbox and how they hear of its changes. In
 * InboxProgression, reading, claiming and deleting reach both the server and the listeners, while
 * the methods named Locally only change and save the player's own state.
 */
namespace KalnMeta;

public interface IInboxChangeListener
{
    void HandleOnAllInboxItemsUpdated();

    /// <summary>Called when an item was read or claimed.</summary>
    void HandleOnInboxItemChanged(IInboxItem item);
    /// <summary>
    /// Called after the item has left the inbox, so GetInboxItem no longer finds it and only the id
    /// is passed.
    /// </summary>
    void HandleOnInboxItemRemoved(InboxItemGUID id);
}

/// <summary>The inbox: letters with and without rewards, and deliveries that features pick up.</summary>
public interface IInboxProgression
{
    List<IInboxItem> GetInboxItems();
    IEnumerable<IUserInboxItem> GetUserInboxItems();
    IEnumerable<IInboxItem> GetInboxItems(IEnumerable<InboxItemType> inboxItemTypes);
    Dictionary<DateTime, List<IInboxItem>> GetInboxItemsGroupedByDay(IEnumerable<InboxItemType> inboxItemTypes);
    IInboxItem? GetInboxItem(InboxItemGUID id);
    int GetUserItemsCount(bool onlyUnread);

    void AddInboxItemLocallyIfNotExistent(IInboxItem item);
    void RemoveInboxItemLocally(InboxItemGUID id);
    void DeleteInboxItem(InboxItemGUID id);
    void DeleteAllReadInboxItems();
    void ReadInboxItem(InboxItemGUID id);

    /// <returns>Null when there was nothing to claim.</returns>
    List<LootReward>? ClaimInboxItem(InboxItemGUID id);
    /// <summary>
    /// Gives one joined list, which is empty when nothing could be claimed, unlike the null of
    /// ClaimInboxItem.
    /// </summary>
    List<LootReward> ClaimInboxItems(IEnumerable<InboxItemType> inboxItemTypes);

    void SetAllWebStorePurchasesSeen();
    void SetAllLoyaltyProgramMilestoneRewardsSeen();
    bool HasUnseenWebPurchasesInInbox();
    bool HasUnseenLoyaltyProgramMilestoneRewardsInInbox();

    void FetchNewState(Action? onFinished = null);
    void RegisterInboxChangedListener(IInboxChangeListener listener);
    void UnregisterInboxChangedListener(IInboxChangeListener listener);
}
