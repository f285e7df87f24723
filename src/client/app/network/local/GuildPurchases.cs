using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Purchases of a member for the guild give something to all members. It stays in the inbox until the player takes it in the guild's shop.</summary>
internal sealed class GuildPurchases(LocalContext context, LocalGuild guild)
{
    private GuildPurchasesDto Rules => context.Content.Server.guildPurchases;

    /// <summary>Whether the item has expired. Players can't delete such items themselves.</summary>
    public static bool IsForgotten(IInboxItem item, LocalContext context) =>
        item is IGuildRewardInboxItem { claimed: true } shared && shared.GetDateTime() <= context.Now.AddDays(-context.Content.Server.guildPurchases.daysShown);

    /// <summary>Makes the members' purchases that were due since the last call.</summary>
    public void GoOn(long from)
    {
        var now = context.Now.ToMillisSince1970Long();
        // The player gets nothing from purchases before he joined.
        from = Math.Max(Math.Max(from, guild.Memory!.joinedAt), context.Now.AddDays(-Rules.daysShown).ToMillisSince1970Long());
        for (var day = from.ToDateTimeUtcFromUnixMs().Date; day <= context.Now.Date; day = day.AddDays(1))
        {
            var random = LocalContext.GetRandom($"{context.Seed}/{guild.Id}/{day:yyyyMMdd}/purchase");
            var (at, chance, who) = (day.AddMinutes(random.Next(24 * 60)).ToMillisSince1970Long(), random.NextDouble(), random.NextDouble());
            if (at <= from || at > now || chance >= Rules.chancePerDay || guild.Members.Count == 0) continue;
            Share(guild.Members[(int)(who * guild.Members.Count)].Id, at, $"{guild.Id}/{day:yyyyMMdd}");
        }
    }

    /// <summary>Handles a purchase of the player.</summary>
    /// <param name="offer">The offer, which can be of any kind.</param>
    public void Hear(string offer)
    {
        if (offer.StartsWith($"{Rules.offer}_", StringComparison.Ordinal)) Share(context.UserId, context.Now.ToMillisSince1970Long(), offer);
    }

    /// <param name="purchase">The ID of the purchase, which never changes, so that nothing is given twice.</param>
    private void Share(string buyer, long at, string purchase)
    {
        LootCalculator loot = new(context.Config, new NullLogger());
        LocalInbox.Add(context, new GuildRewardClaimableInboxItem
        {
            id = new(LocalContext.GetId($"purchase/{purchase}")), type = nameof(InboxItemType.guildRewardClaimable), createdAt = at, ownerId = buyer,
            visualId = (string?)context.Content.Server.liveEvents[Rules.offer].modules[0]["productId"], rewards = Rules.rewards.ConvertAll(it => loot.GetRewardDto(it.GetStringValue()!)),
        });
    }
}
