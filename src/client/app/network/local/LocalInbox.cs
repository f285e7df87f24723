using KalnMeta;

namespace KalnClient;

/// <summary>
/// Items for the player's inbox that have not reached his saved progress yet. After that only the progress knows what was read, claimed and deleted. So nothing is lost or given twice, whenever the game ends.
/// </summary>
internal static class LocalInbox
{
    private const string Key = "inbox";

    /// <summary>Returns all items that the player should have.</summary>
    public static List<IInboxItem> Get(LocalContext context) => [.. context.Save.inbox.GetItems().Where(item => !GuildPurchases.IsForgotten(item, context)), .. GetPromised(context)];

    public static void Start(LocalContext context) => context.Set(Key, GetPromised(context));

    /// <summary>Adds an item. One that the player has had already isn't added again, so an item with a permanent ID can be sent repeatedly.</summary>
    /// <param name="tell">Whether the client is told. If not, the answer to the event has to contain the item.</param>
    public static void Add(LocalContext context, IInboxItem item, bool tell = true)
    {
        var promised = GetPromised(context);
        if (IsKnown(context, item) || promised.Exists(other => other.id == item.id)) return;
        promised.Add(item);
        context.Set(Key, promised);
        if (tell) context.Push(ChannelType.user, nameof(UserEventType.NewInboxItemsAvailable));
    }

    /// <summary>Removes promised items that turned out to be wrong.</summary>
    public static void Forget(LocalContext context, Predicate<IInboxItem> isWrong) => context.Set(Key, GetPromised(context).FindAll(item => !isWrong(item)));

    public static void Clear(LocalContext context) => context.Set(Key, new List<IInboxItem>());

    private static List<IInboxItem> GetPromised(LocalContext context) => (context.Get<List<IInboxItem>>(Key) ?? []).FindAll(item => !IsKnown(context, item));
    private static bool IsKnown(LocalContext context, IInboxItem item) => context.Save.inbox.HasItem(item.id) || context.Save.inbox.WasRemoved(item.id);
}
