using KalnCore;

namespace KalnMeta;

/// <summary>Hands out quests and login bonuses where there is no server: some to begin with, and each midnight another for one that was claimed.</summary>
/// <param name="saved">The player's own, which is all that there is to know.</param>
public sealed class LocalQuests(ServerContentDto content, GameConfigDto gameConfig, ITimeSource timeSource, QuestProgressionData saved)
{
    const string Group = "daily";
    const int Quests = 3, DaysAhead = 7;

    public void FetchQuests(EventCallback<FetchQuestsResponseDto>? callback) => callback?.Invoke(new() { quests = GetState() }, null);

    public void ReplaceQuest(QuestId questId, EventCallback<ReplaceQuestResponseDto>? callback)
    {
        QuestProgressionPlayerStateDto state = GetState();
        if (state.quests!.Find(quest => quest.id == questId) is { } quest) Replace(state.quests, quest);
        callback?.Invoke(new() { quests = state }, null);
    }

    QuestProgressionPlayerStateDto GetState()
    {
        DateTime today = timeSource.GetServerTimeUtcAsDateTime().Date;
        List<QuestData> quests = (saved.quests ?? []).ConvertAll(Copy);
        // What happened at the midnights before was decided then.
        DateTime lastDay = saved.nextQuestsSpawnAt is [var first, ..] ? first.ToDateTime().Date : today;
        for (DateTime day = lastDay.AddDays(1); day <= today; day = day.AddDays(1))
        {
            Timestamp<Milliseconds, Server> midnight = day.ToMillisecondTimestamp<Server>();
            QuestData? next = quests.Where(quest => quest.claimedAt <= midnight).MinBy(quest => quest.claimedAt!.Value.ToLong());
            if (next == null) break;
            Replace(quests, next);
        }
        while (quests.Count < Quests && Draw(quests) is { } quest) quests.Add(quest);

        DailyLoginBonusData? week = saved.dailyLoginBonus;
        if (week == null || week.renewAt <= timeSource.GetServerTime())
        {
            week = new() { rewards = content.dailyLoginBonus, icon = "dailyLoginBonus", renewAt = today.AddDays(content.dailyLoginBonus.Count).ToMillisecondTimestamp<Server>() };
        }
        return new()
        {
            quests = quests, lastReplacedAt = saved.lastReplacedAt, dailyLoginBonus = week,
            nextQuestsSpawnAt = [.. Enumerable.Range(0, DaysAhead + 1).Select(day => today.AddDays(day).ToMillisecondTimestamp<Server>())],
        };
    }

    void Replace(List<QuestData> quests, QuestData old)
    {
        if (Draw(quests) is not { } quest) return;
        quest.predecessorId = old.id;
        quests[quests.IndexOf(old)] = quest;
    }

    /// <returns>None when the player has all.</returns>
    QuestData? Draw(List<QuestData> held)
    {
        List<QuestConfigDto> left = gameConfig.quests.groups?.GetValueOrDefault(Group)?.quests.FindAll(config => !held.Exists(quest => quest.name.GetStringValue() == config.name)) ?? [];
        return left.Count == 0 ? null : QuestData.Create(left[Seeds.Next() % left.Count]);
    }

    /// <summary>Without the progress that is still to be sent, which the player's own state adds again.</summary>
    static QuestData Copy(QuestData quest)
    {
        QuestData copy = new();
        copy.SyncFromPlayerState(quest, new(nameof(LocalQuests), LogTopic.Quests, null));
        for (int i = 0; i < copy.tasks.Count; i++) copy.tasks[i].amount -= quest.tasks[i].backendUnclaimedAmount;
        return copy;
    }
}
