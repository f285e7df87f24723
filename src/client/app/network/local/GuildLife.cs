using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The actions of the members in the player's guild: they arrive, talk and answer. Nothing runs in the background; everything that was due happens at the next call.</summary>
internal sealed class GuildLife(LocalContext context, LocalGuild guild)
{
    /// <summary>The number of days for which the chat is kept.</summary>
    private const int DaysOfTalk = 2;
    private const int FewestChats = 4, MostChats = 7, MostSeconds = 20;

    /// <summary>The number of days in which no text is repeated.</summary>
    private const int DaysWithoutRepeating = 3;

    /// <summary>The days in which a guild of the player's own is filled. Most members come at the beginning.</summary>
    private const double DaysToFill = 7, Rush = 2.5;

    /// <summary>The hours for which a member's place stays free after he has left.</summary>
    private const double LeastHoursVacant = 3, MostHoursVacant = 12;

    private readonly GuildMemory _memory = guild.Known!;
    private GuildTalkDto Talk => context.Content.Server.guildTalk;

    public void GoOn()
    {
        var now = context.Now.ToMillisSince1970Long();
        var (from, told) = (Math.Min(_memory.livedUntil, now), context.Pushed.Count);
        Welcome(from);
        new GuildGifts(context, guild).GoOn(Math.Max(from, context.Now.AddDays(-1).ToMillisSince1970Long()));
        new GuildPurchases(context, guild).GoOn(from);
        new GuildQuests(context, guild).GoOn();
        var hunt = HuntMemory.Read(context);
        if (new GuildHunt(context, guild, hunt).GoOn()) hunt.Keep(context);
        Chat(Math.Max(from, context.Now.AddDays(-DaysOfTalk).ToMillisSince1970Long()), now);
        foreach (var line in _memory.lines.Where(line => line.at <= now).OrderBy(line => line.at).ToList())
        {
            // At the start of the game a text may be late, because other messages came meanwhile.
            if (Say(line) || line.at <= context.Now.AddDays(-DaysOfTalk).ToMillisSince1970Long()) _memory.lines.Remove(line);
        }
        // If nothing has happened, there is nothing to store either.
        if (context.Pushed.Count > told || _memory.lines.Exists(line => line.at <= now) || now < _memory.livedUntil) _memory.livedUntil = now;
        if (_memory.lines.Where(line => line.at > now).Select(line => (long?)line.at).Min() is { } next) context.Wake(next.ToDateTimeUtcFromUnixMs());
    }

    // Talk

    private void Chat(long from, long now)
    {
        if (guild.Members.Count < 2 || Talk.chats.Count == 0) return;
        var all = Talk.chats.OrderBy(chat => chat.Key, StringComparer.Ordinal).ToArray();
        LocalContext.GetRandom($"{context.Seed}/{guild.Id}/talk").Shuffle(all);
        for (var day = from.ToDateTimeUtcFromUnixMs().Date; day <= context.Now.Date; day = day.AddDays(1))
        {
            var random = LocalContext.GetRandom($"{context.Seed}/{guild.Id}/{day:yyyyMMdd}/talk");
            var part = (day - DateTime.UnixEpoch).Days % DaysWithoutRepeating;
            var chats = all.Where((_, i) => i % DaysWithoutRepeating == part).ToArray();
            random.Shuffle(chats);
            foreach (var (name, chat) in chats.Take(random.Next(FewestChats, MostChats + 1)))
            {
                var at = day.AddHours(chat.from + random.NextDouble() * (chat.until - chat.from));
                string[] speakers = [.. guild.Members.OrderBy(_ => random.Next()).Take(2).Select(member => member.Id)];
                for (var i = 0; i < chat.lines; i++, at = at.AddSeconds(random.Next(15, 150)))
                {
                    var time = at.ToMillisSince1970Long();
                    // Texts that come later today are determined again at that time.
                    if (time > from && time <= now) _memory.lines.Add(new(time, speakers[i % 2], $"GuildTalk/{name}_{i}", null));
                }
            }
        }
    }

    /// <returns>False if the text doesn't exist yet.</returns>
    private bool Say(GuildLine line)
    {
        if (guild.Members.Find(member => member.Id == line.who) is not { } speaker) return true;
        if (KalnLocalization.Translate(line.term)?.Replace("{0}", line.about, StringComparison.Ordinal) is not { } text) return false;
        context.Push(ChannelType.guildchat, new EventDto { type = "GuildChatEvent", sourceUser = LocalGuild.ToUser(speaker), _content = text, timestamp = line.at });
        return true;
    }

    /// <param name="remark">The kind of the text, of which there are several variations.</param>
    /// <param name="who">The speaker; null for any member.</param>
    public void SaySoon(string remark, string? who, string? about, int seconds = 4)
    {
        var lines = Talk.remarks.GetValueOrDefault(remark);
        if (lines == 0 || guild.Members.Count == 0) return;
        var random = LocalContext.GetRandom($"{context.Seed}/{remark}/{about}/{context.GetLastNumber(ChannelType.guildchat)}/{_memory.lines.Count}");
        var at = context.Now.AddSeconds(seconds + random.Next(MostSeconds)).ToMillisSince1970Long();
        who ??= guild.Members[random.Next(guild.Members.Count)].Id;
        // Two members who greet the player at the same time use different texts.
        string[] all = [.. Enumerable.Range(0, lines).Select(i => $"GuildTalk/{remark}_{i}")], others = [.. all.Where(term => !_memory.lines.Exists(line => line.term == term))];
        _memory.lines.Add(new(at, who, others.Length > 0 ? others[random.Next(others.Length)] : all[random.Next(all.Length)], about));
        context.Wake(at.ToDateTimeUtcFromUnixMs());
    }

    /// <summary>Lets a member answer the player's message if it needs an answer, and otherwise only now and then.</summary>
    public void Answer(string message)
    {
        var words = message.ToLowerInvariant().Split([' ', ',', '.', '!', ';', ':', '\n'], StringSplitOptions.RemoveEmptyEntries);
        var remark = Talk.answers.FirstOrDefault(answer => answer.Value.Exists(word => word == "?" ? message.Contains('?', StringComparison.Ordinal) : words.Contains(word))).Key;
        if (remark == null && context.GetLastNumber(ChannelType.guildchat) % 2 == 0) return;
        SaySoon(remark ?? "any", null, context.Save.player.name, seconds: 5 + message.Length / 10);
    }

    // Members

    private void Welcome(long from)
    {
        if (_memory.foundedAt is { } founded)
        {
            // Players who have applied need a place, too. One place is kept for the player, so that he can return after leaving.
            while (guild.Members.Count + 1 + _memory.applicants.Count is var taken && taken < guild.MaxMembers)
            {
                var share = Math.Pow((double)taken / guild.MaxMembers, Rush);
                var planned = founded + (long)TimeSpan.FromDays(DaysToFill * share).TotalMilliseconds;
                var at = Math.Max(planned, GetNextAfterVacancy());
                if (at > context.Now.ToMillisSince1970Long())
                {
                    context.Wake(at.ToDateTimeUtcFromUnixMs());
                    return;
                }
                if (GetNext() is not { } newcomer) return;
                if (at > planned) _memory.vacantSince = at;
                Come(newcomer, Math.Max(at, from));
            }
            return;
        }
        // Members who came before the player were already counted when he searched for a guild.
        from = Math.Max(from, _memory.joinedAt);
        for (var day = from.ToDateTimeUtcFromUnixMs().Date; day <= context.Now.Date && !guild.IsFull; day = day.AddDays(1))
        {
            var random = LocalContext.GetRandom($"{context.Seed}/{guild.Id}/{day:yyyyMMdd}/newcomer");
            var at = day.AddMinutes(random.Next(24 * 60)).ToMillisSince1970Long();
            if (at <= from || at > context.Now.ToMillisSince1970Long() || random.Next(2) > 0 || GetNext() is not { } newcomer) continue;
            Come(newcomer, at);
        }
    }

    /// <summary>Lets new members come to a guild that the player has founded and left.</summary>
    /// <returns>Whether a new member has come.</returns>
    public bool GoOnWithoutPlayer()
    {
        var before = guild.Members.Count;
        Welcome(0);
        return guild.Members.Count > before;
    }

    private long GetNextAfterVacancy()
    {
        if (_memory.vacantSince == 0) return 0;
        var hours = LeastHoursVacant + LocalContext.GetRandom($"{context.Seed}/{guild.Id}/{_memory.vacantSince}/vacant").NextDouble() * (MostHoursVacant - LeastHoursVacant);
        return _memory.vacantSince + (long)TimeSpan.FromHours(hours).TotalMilliseconds;
    }

    private void Come(LocalNeighbour newcomer, long at)
    {
        // If the player is an officer, he decides about applications himself.
        if (guild.JoinType == GuildJoinType.REQUEST_TO_JOIN && _memory.role >= GuildMemberRole.Officer) Apply(newcomer, at);
        else Join(newcomer, at);
    }

    private LocalNeighbour? GetNext()
    {
        var taken = LocalGuild.GetAll(context).SelectMany(other => other.Members).Concat(guild.Members).Select(member => member.Id).ToHashSet();
        taken.UnionWith(_memory.applicants.Select(applicant => applicant.userId!));
        if (LocalNeighbour.Draw(context, $"guests-{guild.Id}", int.MaxValue, who => !taken.Contains(who.Id) && !_memory.gone.Contains(who.Id)).FirstOrDefault() is { } stranger) return stranger;
        // If there are no other players left, the ones who were refused longest ago try again, except members from the beginning.
        var first = LocalNeighbour.GetGuild(context, guild.Id).Select(member => member.Id).ToHashSet();
        if (_memory.gone.Find(who => !taken.Contains(who) && !first.Contains(who)) is not { } again) return null;
        _memory.gone.Remove(again);
        _memory.newcomers.Remove(again);
        _memory.roles.Remove(again);
        return LocalNeighbour.Find(context, again);
    }

    public void Join(LocalNeighbour newcomer, long at)
    {
        _memory.newcomers.Add(newcomer.Id);
        guild.Members.Add(newcomer);
        if (guild.Memory != null) context.Push(ChannelType.guildchat, new EventDto { type = "GuildMemberJoinedEvent", sourceUser = LocalGuild.ToUser(newcomer), timestamp = at });
    }

    /// <summary>Accepts all applicants, because the guild is open now and their applications would never be answered.</summary>
    public void LetIn()
    {
        if (_memory.applicants.Count == 0) return;
        foreach (var newcomer in _memory.applicants.Select(applicant => LocalNeighbour.Find(context, applicant.userId)).OfType<LocalNeighbour>())
            if (!guild.IsFull) Join(newcomer, context.Now.ToMillisSince1970Long());
        _memory.applicants.Clear();
        context.Push(ChannelType.guild, GuildGifts.ChangedEvent);
    }

    /// <summary>Lets a player apply at once.</summary>
    public void ApplyNow()
    {
        if (GetNext() is { } newcomer) Apply(newcomer, context.Now.ToMillisSince1970Long());
    }

    private void Apply(LocalNeighbour newcomer, long at)
    {
        _memory.applicants.Add(new() { userId = newcomer.Id, appliedOn = at });
        context.Push(ChannelType.user, nameof(UserEventType.GuildJoinRequestNewApplication), new GuildJoinRequestEventDto { userId = newcomer.Id, guildId = guild.Id, createdOn = at });
    }
}
