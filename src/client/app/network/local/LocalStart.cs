using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>Items that were promised to the player, each until it is claimed.</summary>
internal static class LocalInbox
{
    private const string Key = "inbox";

    public static List<IInboxItem> Get(LocalContext context) => context.Get<List<IInboxItem>>(Key) ?? [];

    public static void Start(LocalContext context) => context.Set(Key, Get(context).UnionBy(context.Save.inbox.GetItems(), item => item.id).ToList());

    /// <summary>It reaches the player also when the answer that tells of it does not.</summary>
    public static void Add(LocalContext context, IInboxItem item) => context.Set(Key, Get(context).Append(item).ToList());

    public static void Clear(LocalContext context) => context.Set(Key, new List<IInboxItem>());

    /// <returns>False when it is gone already.</returns>
    public static bool Remove(LocalContext context, string? id)
    {
        var items = Get(context);
        if (items.RemoveAll(item => item.id.GetStringValue() == id) == 0) return false;
        context.Set(Key, items);
        return true;
    }
}

/// <summary>The account, and what is delivered to it.</summary>
public sealed class LocalStart : ILocalFeature
{
    private const int CodeLength = 8;
    private const string CodeKey = "transferCode", CodeLetters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";

    public IReadOnlyList<string> Events =>
    [
        "GET_TRANSFER_CODE", "CHEAT_SET_TRANSFER_CODE", "FETCH_INBOX", "CLAIM_DELAYED_REWARDS", "CLAIM_DELAYED_PURCHASE", "CLAIM_INBOX_ITEM", "DELETE_INBOX_ITEM", "READ_INBOX_ITEM",
        "GET_BATTLE_VERSIONS", "REDEEM_PROMO_CODE", "CHEAT__LIST_ALL_EXPERIMENTS", "CHEAT_RESET_HERO",
    ];

    public object? Answer(string type, JObject data, LocalContext context)
    {
        switch (type)
        {
            // It opens nothing here, but the client would go on asking without one.
            case "GET_TRANSFER_CODE":
                var code = context.Get<string>(CodeKey) ?? new(LocalContext.GetRandom(context.Seed + type).GetItems(CodeLetters.AsSpan(), CodeLength));
                context.Set(CodeKey, code);
                return new GetTransferCodeResponseDto { code = code };
            case "CHEAT_SET_TRANSFER_CODE": context.Set(CodeKey, (string?)data["code"]); return null;
            case "FETCH_INBOX": return new FetchInboxResponseDto { inboxDTO = new() { items = LocalInbox.Get(context) } };
            case "READ_INBOX_ITEM": return null;
            case "CLAIM_DELAYED_REWARDS" or "CLAIM_DELAYED_PURCHASE" or "DELETE_INBOX_ITEM": LocalInbox.Remove(context, (string?)data["inboxItemId"]); return null;
            case "CLAIM_INBOX_ITEM":
                var types = data["inboxItemTypes"]?.Values<string>().ToList() ?? [];
                foreach (var item in LocalInbox.Get(context))
                {
                    if (item.id.GetStringValue() == (string?)data["inboxItemId"] || types.Contains(item.type)) LocalInbox.Remove(context, item.id.GetStringValue());
                }
                return null;
            case "GET_BATTLE_VERSIONS":
                var version = new ActiveBuildSettings().GetBattleVersion(ignore: false);
                return new GetBattleVersionsResponseDto { battleVersionToGameVersions = new() { [version] = [version] } };
            case "REDEEM_PROMO_CODE": return new JObject { ["result"] = "Missing" };
            case "CHEAT__LIST_ALL_EXPERIMENTS": return new JObject { ["experiments"] = new JArray() };
            case "CHEAT_RESET_HERO": LocalInbox.Clear(context); return null;
            default: return null;
        }
    }

    public void Start(LocalContext context) => LocalInbox.Start(context);

    public void AddTo(HeroPlayerStateDto state, LocalContext context)
    {
        // What was promised and got lost on the way returns with it.
        state.inbox = new() { items = LocalInbox.Get(context) };
    }
}
