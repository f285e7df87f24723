using KalnCore;

namespace KalnMeta;

/// <summary>Provides quests and login bonuses without a server: some at the start, and at each midnight another one for a quest that was claimed.</summary>
/// <param name="saved">The player's saved quests.</param>
/// <param name="seed">The player's seed, so that players get different quests.</param>
public sealed class LocalQuests(
    ServerContentDto content, GameConfigDto gameConfig, ITimeSource timeSource, QuestProgressionData saved, string seed)
{
    public const string Group = "daily";
    internal const string ListGroup = "laundryList";
    private const int Quests = 3, DaysAhead = 7;

    private DateTime Today => timeSource.GetServerTimeUtcAsDateTime().Date;

    /// <summary>Returns a copy of the player's quests, which can be changed.</summary>
    public QuestProgressionPlayerStateDto GetState() => new()
    {
        quests = (saved.quests ?? []).ConvertAll(Copy), lastReplacedAt = saved.lastReplacedAt, dailyLoginBonus = saved.dailyLoginBonus, nextQuestsSpawnAt = [.. saved.nextQuestsSpawnAt],
        allowedSuccessorQuestNames = saved.allowedSuccessorQuestNames,
    };

    /// <summary>Adds the quests and bonuses that are due.</summary>
    public void Renew(QuestProgressionPlayerStateDto state)
    {
        List<QuestData> quests = state.quests!;
        ForgetFuture(state);
        quests.RemoveAll(quest => quest.validUntil < timeSource.GetServerTime());
        // Earlier midnights were already handled.
        DateTime lastDay = state.nextQuestsSpawnAt is [var first, ..] ? first.ToDateTime().Date : Today;
        for (DateTime day = lastDay.AddDays(1); day <= Today; day = day.AddDays(1))
        {
            Timestamp<Milliseconds, Server> midnight = day.ToMillisecondTimestamp<Server>();
            List<QuestData> claimed = quests.FindAll(quest => quest.claimedAt <= midnight);
            // The list of the day is replaced separately, and does not count as the one quest of that night.
            if (claimed.Find(IsList) is { } list) Replace(state, list.id);
            if (claimed.Where(quest => !IsList(quest)).MinBy(quest => quest.claimedAt!.Value.ToLong()) is { } next) Replace(state, next.id);
        }
        for (int i = quests.Count(quest => !IsList(quest)); i < Quests && Draw(Group, quests, $"{Today:yyyyMMdd}_{i}") is { } quest; i++) quests.Add(quest);
        if (!quests.Exists(IsList) && Draw(ListGroup, quests, $"{Today:yyyyMMdd}_{ListGroup}") is { } orders) quests.Add(orders);
        state.nextQuestsSpawnAt = [.. Enumerable.Range(0, DaysAhead + 1).Select(day => Today.AddDays(day).ToMillisecondTimestamp<Server>())];
        if (state.dailyLoginBonus != null && state.dailyLoginBonus.renewAt > timeSource.GetServerTime()) return;
        state.dailyLoginBonus = new() { rewards = content.dailyLoginBonus, icon = "dailyLoginBonus", renewAt = Today.AddDays(content.dailyLoginBonus.Count).ToMillisecondTimestamp<Server>() };
    }

    /// <summary>Moves claims in the future to the present. Otherwise no new quest would come until then after the clock was set back.</summary>
    private void ForgetFuture(QuestProgressionPlayerStateDto state)
    {
        Timestamp<Milliseconds, Server> now = timeSource.GetServerTime();
        List<QuestData> ahead = [.. state.quests!.Where(quest => quest.claimedAt > now).OrderBy(quest => quest.claimedAt!.Value.ToLong())];
        foreach (var (i, quest) in ahead.Index()) quest.claimedAt = new(now.ToLong() - ahead.Count + i);
        if (state.lastReplacedAt > now) state.lastReplacedAt = now;
        if (state.dailyLoginBonus is not { } week) return;
        Timestamp<Milliseconds, Server> end = Today.AddDays(week.GetRewardCount()).ToMillisecondTimestamp<Server>();
        if (!(week.claimedAt > now) && !(week.renewAt > end)) return;
        state.dailyLoginBonus = new()
        {
            rewards = week.rewards, icon = week.icon, amountClaimed = week.amountClaimed, claimedAt = week.claimedAt > now ? now : week.claimedAt, renewAt = week.renewAt > end ? end : week.renewAt,
        };
    }

    public void Replace(QuestProgressionPlayerStateDto state, QuestId questId)
    {
        List<QuestData> quests = state.quests!;
        if (quests.FindIndex(quest => quest.id == questId) is not (>= 0 and var i) || Draw(IsList(quests[i]) ? ListGroup : Group, quests, questId.GetStringValue()!) is not { } quest) return;
        quest.predecessorId = questId;
        quests[i] = quest;
    }

    private List<QuestConfigDto> GetGroup(string group) => gameConfig.quests.groups?.GetValueOrDefault(group)?.quests ?? [];
    private bool IsList(QuestData quest) => GetGroup(ListGroup).Exists(config => config.name == quest.name.GetStringValue());

    /// <param name="name">The name of the draw, which makes it repeatable: the day and the place, or the quest that is replaced.</param>
    /// <returns>Null if the player already has all quests of the group.</returns>
    private QuestData? Draw(string group, List<QuestData> held, string name)
    {
        IEnumerable<QuestConfigDto> left = GetGroup(group).Where(config => !held.Exists(quest => quest.name.GetStringValue() == config.name));
        if (left.Draw(seed + name, config => config.name) is not { } drawn) return null;
        QuestData quest = QuestData.Create(drawn);
        byte[] id = new byte[16];
        new Random((int)Lots.Of(seed, name)).NextBytes(id);
        quest.id = new(new Guid(id).ToString());
        return quest;
    }

    /// <summary>Copies a quest without the progress that was not sent yet, as the player's own state adds that again.</summary>
    public static QuestData Copy(QuestData quest)
    {
        QuestData copy = new();
        copy.SyncFromPlayerState(quest, new(nameof(LocalQuests), LogTopic.Quests, null));
        for (int i = 0; i < copy.tasks.Count; i++) copy.tasks[i].amount -= quest.tasks[i].backendUnclaimedAmount;
        return copy;
    }
}
