using KalnMeta;

namespace KalnClient;

/// <summary>
/// What was promised to the player and has not reached the saved progress yet. From then on the progress alone tells what was read, claimed and thrown away, so nothing
/// is given twice and nothing gets lost, whenever the game ends.
/// </summary>
internal static class LocalInbox
{
    private const string Key = "inbox";

    /// <summary>All that the player should have.</summary>
    public static List<IInboxItem> Get(LocalContext context) => [.. context.Save.inbox.GetItems().Where(item => !GuildPurchases.IsForgotten(item, context)), .. GetPromised(context)];

    public static void Start(LocalContext context) => context.Set(Key, GetPromised(context));

    /// <summary>An item that the player has had already does not come again, so whoever gives it a lasting id can send it twice.</summary>
    /// <param name="tell">Otherwise the answer brings it.</param>
    public static void Add(LocalContext context, IInboxItem item, bool tell = true)
    {
        var promised = GetPromised(context);
        if (IsKnown(context, item) || promised.Exists(other => other.id == item.id)) return;
        promised.Add(item);
        context.Set(Key, promised);
        if (tell) context.Push(ChannelType.user, nameof(UserEventType.NewInboxItemsAvailable));
    }

    /// <summary>What was promised turns out to be wrong.</summary>
    public static void Forget(LocalContext context, Predicate<IInboxItem> isWrong) => context.Set(Key, GetPromised(context).FindAll(item => !isWrong(item)));

    public static void Clear(LocalContext context) => context.Set(Key, new List<IInboxItem>());

    private static List<IInboxItem> GetPromised(LocalContext context) => (context.Get<List<IInboxItem>>(Key) ?? []).FindAll(item => !IsKnown(context, item));
    private static bool IsKnown(LocalContext context, IInboxItem item) => context.Save.inbox.HasItem(item.id) || context.Save.inbox.WasRemoved(item.id);
}
