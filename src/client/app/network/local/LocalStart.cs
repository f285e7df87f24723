using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>The account, and the items that are sent to it.</summary>
public sealed class LocalStart : ILocalFeature
{
    private const string CodeKey = "transferCode", CodeForm = "LLLDDLLL", CodeLetters = "ABCDEFGHJKLMNPQRSTUVWXYZ", CodeDigits = "23456789";

    public IReadOnlyList<string> Events =>
    [
        "GET_TRANSFER_CODE", "CHEAT_SET_TRANSFER_CODE", "FETCH_INBOX", "GET_BATTLE_VERSIONS", "REDEEM_PROMO_CODE", "CHEAT__LIST_ALL_EXPERIMENTS", "CHEAT_RESET_HERO",
    ];

    public object? Answer(string type, JObject data, LocalContext context)
    {
        switch (type)
        {
            // The code has no use here, but without one the client would ask again and again.
            case "GET_TRANSFER_CODE":
                var code = context.Get<string>(CodeKey) ?? MakeCode(LocalContext.GetRandom(context.Seed + type));
                context.Set(CodeKey, code);
                return new GetTransferCodeResponseDto { code = code };
            case "CHEAT_SET_TRANSFER_CODE":
                var wanted = (string?)data["code"];
                // Each code belongs to one account and is used only once.
                if (wanted != null && wanted == context.Get<string>(CodeKey)) throw new LocalRefusal("transfer_code_taken");
                context.Set(CodeKey, wanted);
                return null;
            case "FETCH_INBOX": return new FetchInboxResponseDto { inboxDTO = new() { items = LocalInbox.Get(context) } };
            case "GET_BATTLE_VERSIONS":
                ActiveBuildSettings own = new();
                return new GetBattleVersionsResponseDto { battleVersionToGameVersions = new() { [own.GetBattleVersion(ignore: false)] = [$"{own.Version}+{own.VersionCode}"] } };
            case "REDEEM_PROMO_CODE": return new JObject { ["result"] = "Missing" };
            case "CHEAT__LIST_ALL_EXPERIMENTS": return new JObject { ["experiments"] = new JArray() };
            case "CHEAT_RESET_HERO": LocalInbox.Clear(context); return null;
            default: return null;
        }
    }

    public void Start(LocalContext context) => LocalInbox.Start(context);

    public void AddTo(HeroPlayerStateDto state, LocalContext context)
    {
        // Promised items that got lost on the way are sent again.
        state.inbox = new() { items = LocalInbox.Get(context) };
    }

    /// <summary>Creates a code that players can easily type on another device.</summary>
    private static string MakeCode(Random random) => string.Concat(CodeForm.Select(it => random.GetItems((it == 'D' ? CodeDigits : CodeLetters).AsSpan(), 1)[0]));
}
