using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>A quest of the guild, with the contributions of all members.</summary>
internal sealed class GuildEffort
{
    public string id = "", name = "";
    public int slot;
    public long startedAt, endsAt, doneUntil;
    /// <summary>The amount for each task. All other arrays are in the same order.</summary>
    public int[] targets = [];
    /// <summary>The contributions by member, including the player.</summary>
    public Dictionary<string, int[]> done = [];
    /// <summary>The contributions of others that the player's game knows.</summary>
    public int[] told = [];
    public long? finishedAt;
    /// <summary>The player's place when the quest was finished, where the greatest contribution is first; null before that.</summary>
    public int? position;
    public List<RewardDto> rewards = [];

    public int GetDone(int task) => done.Values.Sum(amounts => amounts[task]);
    public int GetDoneByOthers(int task, string player) => GetDone(task) - (done.GetValueOrDefault(player)?[task] ?? 0);
    /// <summary>The share of the whole quest, in which all tasks have the same weight.</summary>
    public double GetShare(int[] amounts) => amounts.Select((amount, task) => (double)amount / targets[task]).Sum();
    public bool IsDone => Enumerable.Range(0, targets.Length).All(task => GetDone(task) >= targets[task]);
}

/// <summary>Quests that a guild does together. The members make small contributions all the time, whether or not the player is there.</summary>
internal sealed class GuildQuests(LocalContext context, LocalGuild guild)
{
    /// <summary>The event about contributions of others.</summary>
    public const string ToldEvent = "GuildQuestUpdated";
    private const int Slots = 3, Steps = 60, DaysToClaim = 4;
    private const double Days = 5, LeastShare = 0.8, MostShare = 1.25;

    /// <summary>The days for which quests have already been running when a player joins the guild.</summary>
    private static readonly double[] _daysBegun = [0.5, 1.4, 2.1];

    private readonly GuildMemory _memory = guild.Memory!;
    private long Now => context.Now.ToMillisSince1970Long();
    private static long GetEnd(GuildEffort quest) => quest.finishedAt + (long)TimeSpan.FromDays(DaysToClaim).TotalMilliseconds ?? quest.endsAt;
    private List<QuestConfigDto> All => [.. context.Content.Global.guild.quests?.groups?.Values.SelectMany(group => group.quests) ?? []];
    private QuestConfigDto? GetConfig(GuildEffort quest) => All.Find(config => config.name == quest.name);

    /// <summary>Whether the player joined too late to take part.</summary>
    private bool IsLocked(GuildEffort quest) => _memory.joinedAt > (quest.startedAt + quest.endsAt) / 2;

    public void GoOn()
    {
        for (var slot = 0; slot < Slots; slot++)
        {
            while (Renew(slot) is { } quest)
            {
                DoTheirPart(quest);
                if (quest.finishedAt == null && quest.endsAt > Now) break;
            }
        }
        _memory.quests.RemoveAll(quest => quest.finishedAt == null ? quest.endsAt <= Now : quest.position == null || GetEnd(quest) <= Now);
        TellOfOthers();
    }

    /// <returns>The running quest in this slot, or a new one; null while there is a pause.</returns>
    private GuildEffort? Renew(int slot)
    {
        if (_memory.quests.Find(quest => quest.slot == slot && quest.finishedAt == null && quest.endsAt > quest.doneUntil) is { } running) return running;
        var begins = _memory.questsFrom.GetValueOrDefault(slot, _memory.joinedAt - (_memory.HasBegunWithPlayer() ? 0 : (long)TimeSpan.FromDays(_daysBegun[slot]).TotalMilliseconds));
        var free = All.FindAll(config => !_memory.quests.Exists(quest => quest.name == config.name && quest.finishedAt == null));
        if (begins > Now || free.Draw($"{context.Seed}/{guild.Id}/quests/{slot}/{begins}", config => config.name) is not { } chosen) return null;
        GuildEffort quest = new()
        {
            id = LocalContext.GetId($"{context.Seed}/{guild.Id}/{slot}/{begins}"), name = chosen.name, slot = slot, startedAt = begins, doneUntil = begins,
            endsAt = begins + (long)TimeSpan.FromDays(Days).TotalMilliseconds,
            targets = [.. chosen.tasks.Select(task => task.target * guild.Count)], told = new int[chosen.tasks.Count],
        };
        _memory.quests.Add(quest);
        // The first quests come with the guild's data.
        if (_memory.questsFrom.ContainsKey(slot) && quest.endsAt > Now) context.Push(ChannelType.user, nameof(UserEventType.GuildQuestAdded), new GuildQuestAddedEventDto { quest = ToQuest(quest) });
        _memory.questsFrom[slot] = quest.endsAt;
        return quest;
    }

    private void DoTheirPart(GuildEffort quest)
    {
        var random = LocalContext.GetRandom($"{context.Seed}/{quest.id}");
        var share = LeastShare + random.NextDouble() * (MostShare - LeastShare);
        var until = Math.Min(Now, quest.endsAt);
        for (var step = 0; step < Steps; step++)
        {
            var (when, who, amount) = (random.NextDouble(), random.NextDouble(), 0.4 + random.NextDouble() * 1.2);
            var at = quest.startedAt + (long)((quest.endsAt - quest.startedAt) * (step + when) / Steps);
            if (at <= quest.doneUntil || at > until || guild.Members.Count == 0) continue;
            // A few members make the greatest contributions.
            var member = guild.Members[(int)(who * who * guild.Members.Count)].Id;
            // Small amounts are rounded up as often as down. Otherwise small quests would never be finished.
            Add(quest, member, [.. quest.targets.Select(target => (int)(target * share * amount / Steps + when))], at);
            if (quest.finishedAt != null) break;
        }
        quest.doneUntil = until;
    }

    private void Add(GuildEffort quest, string who, int[] amounts, long at)
    {
        if (!quest.done.TryGetValue(who, out var done)) quest.done[who] = done = new int[quest.targets.Length];
        // No contribution exceeds the remaining amount.
        for (var task = 0; task < done.Length; task++) done[task] += Math.Clamp(amounts[task], 0, Math.Max(0, quest.targets[task] - quest.GetDone(task)));
        if (quest.IsDone) Finish(quest, at);
    }

    private void Finish(GuildEffort quest, long at)
    {
        quest.finishedAt = at;
        // The next quest begins on the next day.
        _memory.questsFrom[quest.slot] = at.ToDateTimeUtcFromUnixMs().Date.AddDays(1).ToMillisSince1970Long();
        var config = GetConfig(quest);
        guild.Grow(config?.questXp ?? 0, at);
        if (!IsLocked(quest) && quest.done.TryGetValue(context.UserId, out var own))
        {
            var part = quest.GetShare(own);
            quest.position = quest.done.Count(other => other.Key != context.UserId && quest.GetShare(other.Value) > part);
            var tiers = config?.rewardTierTemplate is { } template ? context.Content.Global.guild.quests!.rewardTierTemplate?.GetValueOrDefault(template) : null;
            quest.rewards = tiers?.FindLast(tier => tier.position <= quest.position)?.rewards ?? [];
            context.Push(ChannelType.user, nameof(UserEventType.GuildQuestClaimed), new GuildQuestClaimedByGuildEventDto
            {
                questId = new(quest.id), claimedAt = at.ToDateTimeUtcFromUnixMs().ToMillisecondTimestamp<Server>(), participationPosition = quest.position, participationRewards = quest.rewards,
                currentGuildXp = _memory.xp,
                currentGuildLevel = new(_memory.level),
            });
        }
        else context.Push(ChannelType.guild, GuildGifts.ChangedEvent);
    }

    /// <summary>Adds the player's contributions.</summary>
    public void Hear(IEnumerable<QuestChangeDto> changes)
    {
        foreach (var change in changes)
        {
            if (_memory.quests.Find(quest => quest.id == change.questId.GetStringValue()) is not { finishedAt: null } quest || change.taskIndex < 0 || change.taskIndex >= quest.targets.Length) continue;
            var amounts = new int[quest.targets.Length];
            amounts[change.taskIndex] = change.change;
            Add(quest, context.UserId, amounts, Now);
        }
    }

    /// <summary>Reports the others' contributions. As long as a gift is on its way, all later events of the guild may be sent again, so nothing is reported then.</summary>
    private void TellOfOthers()
    {
        if (new GuildGifts(context, guild).GetLastKnownEvent() != context.GetLastNumber(ChannelType.guild)) return;
        foreach (var quest in _memory.quests.Where(quest => quest.finishedAt == null))
        {
            for (var task = 0; task < quest.targets.Length; task++)
            {
                var (before, now) = (quest.told[task], quest.GetDoneByOthers(task, context.UserId));
                if (now <= before) continue;
                quest.told[task] = now;
                context.Push(ChannelType.guild, ToldEvent, new GuildQuestUpdatedEventDto { questId = new(quest.id), taskIndex = task, oldAmount = before, newAmount = now });
            }
        }
    }

    public List<GuildQuestDto> ToQuests() => [.. _memory.quests.OrderBy(quest => quest.finishedAt == null).ThenBy(quest => quest.endsAt).Select(ToQuest)];

    /// <summary>Marks all contributions as known, because the player's game is loading the present values.</summary>
    /// <param name="heardUntil">The last event that won't be sent again.</param>
    public void NoteAsTold(long heardUntil)
    {
        foreach (var quest in _memory.quests) quest.told = [.. Enumerable.Range(0, quest.targets.Length).Select(task => quest.GetDoneByOthers(task, context.UserId))];
        context.Silence(ChannelType.guild, heardUntil, ToldEvent);
    }

    private GuildQuestDto ToQuest(GuildEffort quest)
    {
        var config = GetConfig(quest);
        var sent = config == null ? new() : QuestData.Create(config);
        (sent.id, sent.name, sent.nonReplaceable) = (new(quest.id), new(quest.name), true);
        sent.validUntil = GetEnd(quest).ToDateTimeUtcFromUnixMs().ToMillisecondTimestamp<Server>();
        sent.claimedAt = quest.finishedAt?.ToDateTimeUtcFromUnixMs().ToMillisecondTimestamp<Server>();
        for (var task = 0; task < sent.tasks.Count && task < quest.targets.Length; task++) (sent.tasks[task].target, sent.tasks[task].amount) = (quest.targets[task], Math.Min(quest.targets[task], quest.GetDone(task)));
        return new() { quest = sent, participationPosition = quest.position, participationRewards = quest.rewards, participationLocked = IsLocked(quest) };
    }

    /// <summary>The player has the first place among equal contributions, as in his reward.</summary>
    public List<QuestParticipantDto> GetParticipants(string? id) => _memory.quests.Find(quest => quest.id == id) is not { } quest ? throw new LocalRefusal("no_such_quest") :
        [.. quest.done.OrderByDescending(member => quest.GetShare(member.Value)).ThenByDescending(member => member.Key == context.UserId)
            .Select(member => new QuestParticipantDto { playerId = member.Key, taskProgress = [.. member.Value.Select((amount, task) => new QuestTaskProgressDto { taskIndex = task, amount = amount })] })];

    /// <summary>Claims the reward. It is kept, because the game may end before the player has it.</summary>
    public void Claim(string? id)
    {
        if (context.IsFromEarlierStart && context.Save.guilds.guildState?.Quests.Exists(quest => quest.id.GetStringValue() == id) == true) return;
        _memory.quests.RemoveAll(quest => quest.id == id && quest.finishedAt != null);
    }
}
