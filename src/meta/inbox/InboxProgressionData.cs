namespace KalnMeta;

/// <summary>The saved inbox, in the server's order.</summary>
public interface IInboxProgressionData
{
    void Reset();

    /// <summary>Takes over the server's inbox. Unless everything is replaced, items that the player has read, claimed or deleted stay so, because the server may not know it yet.</summary>
    void SyncFromPlayerState(InboxPlayerStateDto inbox, bool fullReplace);

    /// <summary>The list itself, not a copy.</summary>
    List<IInboxItem> GetItems();
    void AddItem(IInboxItem item);
    bool HasItem(InboxItemGUID id);
    void RemoveItem(InboxItemGUID id);

    /// <summary>Whether an item was removed. It must not come back with an answer that is older than the removal.</summary>
    bool WasRemoved(InboxItemGUID id);

    /// <summary>Sets the callback for the next new state, in place of an earlier one.</summary>
    void RegisterOnNewState(Action? callback);
}

public class InboxProgressionData : IInboxProgressionData, ISavedRecord
{
    private const int MostRemoved = 300;

    public List<IInboxItem> inboxItems = [];
    /// <summary>The ids of the last removed items.</summary>
    public List<InboxItemGUID> removedItems = [];

    private Action? _onNewState;

    public void Reset() => (inboxItems, removedItems) = ([], []);

    public void SyncFromPlayerState(InboxPlayerStateDto inbox, bool fullReplace)
    {
        List<IInboxItem> items = [.. (inbox.items ?? []).Where(item => item != null)];
        // The server was told of all removals, so an item that it still sends is really there.
        if (fullReplace) removedItems.RemoveAll(id => items.Exists(item => item.id == id));
        else items = [.. items.Where(item => !WasRemoved(item.id))];
        if (!fullReplace) foreach (IInboxItem item in items) KeepWhatWasDone(item);
        inboxItems = items;
        _onNewState?.Invoke();
    }

    public List<IInboxItem> GetItems() => inboxItems;
    public void AddItem(IInboxItem item) => inboxItems.Add(item);
    public bool HasItem(InboxItemGUID id) => Find(id) != null;

    public void RemoveItem(InboxItemGUID id)
    {
        inboxItems.RemoveAll(item => item.id == id);
        if (WasRemoved(id)) return;
        removedItems.Add(id);
        if (removedItems.Count > MostRemoved) removedItems.RemoveAt(0);
    }

    public bool WasRemoved(InboxItemGUID id) => removedItems.Contains(id);
    public void RegisterOnNewState(Action? callback) => _onNewState = callback;

    private IInboxItem? Find(InboxItemGUID id) => inboxItems.Find(item => item.id == id);

    /// <summary>Keeps what the player has done with an item, on this or another device.</summary>
    private void KeepWhatWasDone(IInboxItem item)
    {
        IInboxItem? own = Find(item.id);
        if (item is IUserInboxItem known && own is IUserInboxItem { read: true }) known.read = true;
        if (item is IRewardedInboxItem reward && own is IRewardedInboxItem { claimed: true }) reward.claimed = true;
    }
}
