using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The requests of guild members for upgrades, and the gifts that they make.</summary>
internal sealed class GuildGifts(LocalContext context, LocalGuild guild)
{
    private const string GivenEvent = "KalnGuildDonateToGiftRequest";
    /// <summary>The event by which the player's game is asked to load the guild again.</summary>
    public const string ChangedEvent = "GuildRefreshState";

    private const int MembersForOneWish = 5;
    private const double MostMinutesUntilFirst = 9, LeastMinutesBetween = 15, MostMinutesBetween = 70;

    private readonly GuildMemory _memory = guild.Memory!;

    private long Now => context.Now.ToMillisSince1970Long();
    private long Timeout => (long)TimeSpan.FromHours(context.Config.globalValues.guildGiftingRequestTimeoutInH).TotalMilliseconds;

    /// <summary>
    /// Whether the player has received the gift. He gets each one with the event about it, and stores the time of the last gift together with its content. So later gifts are always still on their way, even if the game was ended in between.
    /// </summary>
    private bool HasArrived(GuildGift gift) => gift.at <= context.Save.guilds.lastSessionsLastDonationTimestamp;
    private bool IsOwn(GuildWish wish) => wish.recipient == context.UserId;

    /// <summary>The number of the guild's last event that the player knows.</summary>
    public long GetLastKnownEvent() =>
        _memory.wishes.Where(IsOwn).SelectMany(wish => wish.gifts).FirstOrDefault(gift => !HasArrived(gift)) is { } next ? next.number - 1 : context.GetLastNumber(ChannelType.guild);

    public List<GiftingRequestDto> ToRequests() => _memory.wishes.ConvertAll(wish =>
    {
        var gifts = IsOwn(wish) ? wish.gifts.FindAll(HasArrived) : GetGiftsOfOthers(wish).Concat(wish.gifts).OrderBy(gift => gift.at).Take(wish.amount).ToList();
        return new GiftingRequestDto
        {
            id = wish.id, recipient = wish.recipient, createdAt = wish.createdAt, receivedAmount = gifts.Count, reward = new() { id = wish.upgrade, amount = wish.amount, type = "upgrade" },
            donations = gifts.ConvertAll(gift => new GiftingRequestDonationDto { userId = gift.from, donatedAt = gift.at }),
        };
    });

    /// <summary>The gifts for a request, with their times. All of them are determined together with the request.</summary>
    private IEnumerable<GuildGift> GetPlan(GuildWish wish)
    {
        var random = LocalContext.GetRandom($"{context.Seed}/{wish.id}");
        var givers = guild.Members.FindAll(member => member.Id != wish.recipient);
        double minutes = 2 + random.NextDouble() * (MostMinutesUntilFirst - 2);
        for (var i = 0; i < wish.amount && givers.Count > 0; i++)
        {
            yield return new(givers[random.Next(givers.Count)].Id, wish.createdAt + (long)TimeSpan.FromMinutes(minutes).TotalMilliseconds, 0);
            minutes += LeastMinutesBetween + random.NextDouble() * (MostMinutesBetween - LeastMinutesBetween);
        }
    }

    private IEnumerable<GuildGift> GetGiftsOfOthers(GuildWish wish) => GetPlan(wish).TakeWhile(gift => gift.at <= Now);

    public void Ask(string id, string upgrade, int amount)
    {
        if (_memory.wishes.Exists(wish => wish.id == id)) return;
        if (!context.Config.upgrades.ContainsKey(upgrade) || amount < 1) throw new LocalRefusal("no_such_upgrade");
        // A player has only one request at a time. Gifts that are on their way still arrive.
        _memory.wishes.RemoveAll(wish => IsOwn(wish) && wish.gifts.TrueForAll(HasArrived));
        _memory.wishes.Add(new() { id = id, recipient = context.UserId, upgrade = upgrade, amount = amount, createdAt = Now });
    }

    /// <summary>The player gives one piece.</summary>
    public void Give(string id)
    {
        if (_memory.wishes.Find(wish => wish.id == id) is not { } wish || IsOwn(wish)) throw new LocalRefusal("no_such_request");
        if (GetGiftsOfOthers(wish).Count() + wish.gifts.Count >= wish.amount) throw new LocalRefusal(GuildProgression.GIFT_ERROR_FULFILLED);
        wish.gifts.Add(new(context.UserId, Now, 0));
        if (wish.gifts.Count == 1) new GuildLife(context, guild).SaySoon("gifted", wish.recipient, context.Save.player.name);
    }

    /// <summary>Makes the gifts that were due since the last call.</summary>
    public void GoOn(long from)
    {
        foreach (var wish in _memory.wishes.Where(IsOwn))
        {
            foreach (var due in GetGiftsOfOthers(wish).Skip(wish.gifts.Count).ToList())
            {
                // Each gift has its own time, which is later than that of all others.
                var at = Math.Max(due.at, Math.Max(context.Save.guilds.lastSessionsLastDonationTimestamp, _memory.wishes.Where(IsOwn).SelectMany(it => it.gifts).Select(it => it.at).DefaultIfEmpty().Max()) + 1);
                var number = context.Push(ChannelType.guild,
                    new EventDto { type = GivenEvent, requestId = wish.id, timestamp = at, sourceUser = guild.Members.Find(member => member.Id == due.from) is { } giver ? LocalGuild.ToUser(giver) : null });
                wish.gifts.Add(new(due.from, at, number));
            }
        }
        var hasChanged = _memory.wishes.RemoveAll(wish => wish.createdAt + Timeout <= Now && (!IsOwn(wish) || wish.gifts.TrueForAll(HasArrived))) > 0;
        for (var day = from.ToDateTimeUtcFromUnixMs().Date; day <= context.Now.Date; day = day.AddDays(1))
        {
            var random = LocalContext.GetRandom($"{context.Seed}/{guild.Id}/{day:yyyyMMdd}/wishes");
            for (var i = 0; i < 1 + guild.Members.Count / MembersForOneWish; i++)
            {
                var (at, who, upgrade) = (day.AddMinutes(random.Next(24 * 60)).ToMillisSince1970Long(), random.NextDouble(), random.NextDouble());
                if (at <= from || at > Now || at + Timeout <= Now || guild.Members.Count == 0) continue;
                var member = guild.Members[(int)(who * guild.Members.Count)].Id;
                if (_memory.wishes.Exists(wish => wish.recipient == member) || Choose(upgrade) is not { } wanted) continue;
                _memory.wishes.Add(new() { id = LocalContext.GetId($"{context.Seed}/{guild.Id}/{at}"), recipient = member, upgrade = wanted, amount = GetAmount(wanted), createdAt = at });
                hasChanged = true;
            }
        }
        // The player must not give pieces that others have given meanwhile.
        hasChanged |= _memory.wishes.Exists(wish => !IsOwn(wish) && GetPlan(wish).Take(wish.amount - wish.gifts.Count).Any(gift => gift.at > from && gift.at <= Now));
        if (hasChanged) context.Push(ChannelType.guild, ChangedEvent);
        if (_memory.wishes.Where(IsOwn).SelectMany(wish => GetPlan(wish).Skip(wish.gifts.Count).Take(1)).MinBy(gift => gift.at) is { } next) context.Wake(next.at.ToDateTimeUtcFromUnixMs());
    }

    private int GetAmount(string upgrade) => context.Config.globalValues.guildsGiftRequestAmount?.GetValueOrDefault($"{context.Config.upgrades[upgrade].rarity}") ?? 0;

    /// <summary>Chooses the requested upgrade, which is usually one that the player can spare.</summary>
    private string? Choose(double dice)
    {
        var all = context.Config.upgrades.Where(upgrade => GetAmount(upgrade.Key) > 0).Select(upgrade => upgrade.Key).Order(StringComparer.Ordinal).ToList();
        var spare = all.FindAll(upgrade => context.Save.upgrades.upgrades.GetValueOrDefault(upgrade) > 1);
        var from = dice < 0.7 && spare.Count > 0 ? spare : all;
        return from.Count == 0 ? null : from[(int)(dice * 997 % 1 * from.Count)];
    }
}
