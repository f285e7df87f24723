using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>What the members of the player's guild do by themselves: they come, talk and answer. Nobody runs beside the game; whatever was due is done when somebody looks.</summary>
internal sealed class GuildLife(LocalContext context, LocalGuild guild)
{
    /// <summary>Nobody reads further back.</summary>
    private const int DaysOfTalk = 2;
    private const int FewestChats = 4, MostChats = 7, MostSeconds = 20;

    /// <summary>Nobody says on one day what was said on the day before.</summary>
    private const int DaysWithoutRepeating = 3;

    /// <summary>A guild of one's own is as large as it can be after a week, and most come at the beginning.</summary>
    private const double DaysToFill = 7, Rush = 2.5;

    /// <summary>So long the place of somebody who has gone stays free.</summary>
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
            // When the game starts, its texts may come later than what was said meanwhile.
            if (Say(line) || line.at <= context.Now.AddDays(-DaysOfTalk).ToMillisSince1970Long()) _memory.lines.Remove(line);
        }
        // Where nothing was to be done there is nothing to remember either.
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
                    // What is still to be said today is looked up again later.
                    if (time > from && time <= now) _memory.lines.Add(new(time, speakers[i % 2], $"GuildTalk/{name}_{i}", null));
                }
            }
        }
    }

    /// <returns>False as long as there is no text for it.</returns>
    private bool Say(GuildLine line)
    {
        if (guild.Members.Find(member => member.Id == line.who) is not { } speaker) return true;
        if (KalnLocalization.Translate(line.term)?.Replace("{0}", line.about, StringComparison.Ordinal) is not { } text) return false;
        context.Push(ChannelType.guildchat, new EventDto { type = "GuildChatEvent", sourceUser = LocalGuild.ToUser(speaker), _content = text, timestamp = line.at });
        return true;
    }

    /// <param name="remark">One of the lines that there are for it.</param>
    /// <param name="who">None for anybody.</param>
    public void SaySoon(string remark, string? who, string? about, int seconds = 4)
    {
        var lines = Talk.remarks.GetValueOrDefault(remark);
        if (lines == 0 || guild.Members.Count == 0) return;
        var random = LocalContext.GetRandom($"{context.Seed}/{remark}/{about}/{context.GetLastNumber(ChannelType.guildchat)}/{_memory.lines.Count}");
        var at = context.Now.AddSeconds(seconds + random.Next(MostSeconds)).ToMillisSince1970Long();
        who ??= guild.Members[random.Next(guild.Members.Count)].Id;
        // Two who greet at once don't use the same words.
        string[] all = [.. Enumerable.Range(0, lines).Select(i => $"GuildTalk/{remark}_{i}")], others = [.. all.Where(term => !_memory.lines.Exists(line => line.term == term))];
        _memory.lines.Add(new(at, who, others.Length > 0 ? others[random.Next(others.Length)] : all[random.Next(all.Length)], about));
        context.Wake(at.ToDateTimeUtcFromUnixMs());
    }

    /// <summary>Somebody answers to what the player has said, if there is something to answer to; otherwise only now and then.</summary>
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
            // Those who have asked stand before the door, and the player finds room also after leaving.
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
        // Whoever came before the player was counted when the player looked for a guild.
        from = Math.Max(from, _memory.joinedAt);
        for (var day = from.ToDateTimeUtcFromUnixMs().Date; day <= context.Now.Date && !guild.IsFull; day = day.AddDays(1))
        {
            var random = LocalContext.GetRandom($"{context.Seed}/{guild.Id}/{day:yyyyMMdd}/newcomer");
            var at = day.AddMinutes(random.Next(24 * 60)).ToMillisSince1970Long();
            if (at <= from || at > context.Now.ToMillisSince1970Long() || random.Next(2) > 0 || GetNext() is not { } newcomer) continue;
            Come(newcomer, at);
        }
    }

    /// <summary>The player has founded the guild and left it to the others.</summary>
    /// <returns>Whether anybody has come.</returns>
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
        // Officers answer for themselves.
        if (guild.JoinType == GuildJoinType.REQUEST_TO_JOIN && _memory.role >= GuildMemberRole.Officer) Apply(newcomer, at);
        else Join(newcomer, at);
    }

    private LocalNeighbour? GetNext()
    {
        var taken = LocalGuild.GetAll(context).SelectMany(other => other.Members).Concat(guild.Members).Select(member => member.Id).ToHashSet();
        taken.UnionWith(_memory.applicants.Select(applicant => applicant.userId!));
        if (LocalNeighbour.Draw(context, $"guests-{guild.Id}", int.MaxValue, who => !taken.Contains(who.Id) && !_memory.gone.Contains(who.Id)).FirstOrDefault() is { } stranger) return stranger;
        // Where nobody else is left, those try again who were sent away the longest time ago. Only members from the beginning never do.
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

    /// <summary>Nobody has to ask any more, and nobody could answer.</summary>
    public void LetIn()
    {
        if (_memory.applicants.Count == 0) return;
        foreach (var newcomer in _memory.applicants.Select(applicant => LocalNeighbour.Find(context, applicant.userId)).OfType<LocalNeighbour>())
            if (!guild.IsFull) Join(newcomer, context.Now.ToMillisSince1970Long());
        _memory.applicants.Clear();
        context.Push(ChannelType.guild, GuildGifts.ChangedEvent);
    }

    /// <summary>Somebody asks to be taken, whenever that would have been.</summary>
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
