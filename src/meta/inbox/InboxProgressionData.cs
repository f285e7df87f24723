namespace KalnMeta;

/// <summary>The inbox, as the server ordered it.</summary>
public interface IInboxProgressionData
{
    void Reset();

    /// <summary>Unless everything is replaced, what the player has claimed stays claimed, although the server may not know it yet.</summary>
    void SyncFromPlayerState(InboxPlayerStateDto inbox, bool fullReplace);

    /// <summary>The live list.</summary>
    List<IInboxItem> GetItems();
    void AddItem(IInboxItem item);
    bool HasItem(InboxItemGUID id);
    void RemoveItem(InboxItemGUID id);

    /// <summary>Replaces the one before.</summary>
    void RegisterOnNewState(Action? callback);
}

public class InboxProgressionData : IInboxProgressionData
{
    public List<IInboxItem> inboxItems = [];

    Action? _onNewState;

    public void Reset() => inboxItems = [];

    public void SyncFromPlayerState(InboxPlayerStateDto inbox, bool fullReplace)
    {
        List<IInboxItem> items = [.. (inbox.items ?? []).Where(item => item != null)];
        inboxItems = fullReplace ? items : items.ConvertAll(item => IsClaimedOnlyHere(item) ? Find(item.id)! : item);
        _onNewState?.Invoke();
    }

    public List<IInboxItem> GetItems() => inboxItems;
    public void AddItem(IInboxItem item) => inboxItems.Add(item);
    public bool HasItem(InboxItemGUID id) => Find(id) != null;
    public void RemoveItem(InboxItemGUID id) => inboxItems.RemoveAll(item => item.id == id);

    public void RegisterOnNewState(Action? callback) => _onNewState = callback;

    IInboxItem? Find(InboxItemGUID id) => inboxItems.Find(item => item.id == id);
    bool IsClaimedOnlyHere(IInboxItem item) => item is IRewardedInboxItem { claimed: false } && Find(item.id) is IRewardedInboxItem { claimed: true };
}
