using KalnCore;

namespace KalnMeta;

/// <summary>Quests of the player and the daily login bonus.</summary>
public interface IQuestProgression
{
    void AddQuest(
        QuestName questName, QuestId? predecessorId, LiveEventId? liveEventId, Timestamp<Milliseconds, Server>? questValidUntil, bool questLocked,
        bool addLocalOnly);
}
