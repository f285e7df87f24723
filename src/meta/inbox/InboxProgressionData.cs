namespace KalnMeta;

/// <summary>The inbox, as the server ordered it.</summary>
public interface IInboxProgressionData
{
    void Reset();

    /// <summary>Unless everything is replaced, what the player has read, claimed or thrown away stays so, although the server may not know it yet.</summary>
    void SyncFromPlayerState(InboxPlayerStateDto inbox, bool fullReplace);

    /// <summary>The live list.</summary>
    List<IInboxItem> GetItems();
    void AddItem(IInboxItem item);
    bool HasItem(InboxItemGUID id);
    void RemoveItem(InboxItemGUID id);

    /// <summary>It must not come again: an answer may be older than what the player did.</summary>
    bool WasRemoved(InboxItemGUID id);

    /// <summary>Replaces the one before.</summary>
    void RegisterOnNewState(Action? callback);
}

public class InboxProgressionData : IInboxProgressionData, ISavedRecord
{
    private const int MostRemoved = 300;

    public List<IInboxItem> inboxItems = [];
    /// <summary>The last ones.</summary>
    public List<InboxItemGUID> removedItems = [];

    private Action? _onNewState;

    public void Reset() => (inboxItems, removedItems) = ([], []);

    public void SyncFromPlayerState(InboxPlayerStateDto inbox, bool fullReplace)
    {
        List<IInboxItem> items = [.. (inbox.items ?? []).Where(item => item != null)];
        // What the server still has after all was told it has given back.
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

    /// <summary>Here or on another device.</summary>
    private void KeepWhatWasDone(IInboxItem item)
    {
        IInboxItem? own = Find(item.id);
        if (item is IUserInboxItem known && own is IUserInboxItem { read: true }) known.read = true;
        if (item is IRewardedInboxItem reward && own is IRewardedInboxItem { claimed: true }) reward.claimed = true;
    }
}
