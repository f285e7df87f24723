namespace KalnMeta;

/// <summary>Quests of the guild.</summary>
public interface IGuildQuestProgression : IBaseQuestProgression
{
    int GetNumberOfFinishedQuests();
    int? GetParticipationPosition(QuestId questId);
    bool IsParticipationLocked(QuestId questId);
    List<RewardTierConfigDto>? GetRewardTierTemplate(QuestId questId);
    int? GetSortPriority(QuestId questId);

    /// <summary>Takes the server's quests; none empties the guild's list.</summary>
    void ApplyGuildQuests(GuildState guildState, List<GuildQuestDto>? quests);
    void OnGuildQuestUpdatedGuildEvent(GuildState? guildState, GuildQuestUpdatedEventDto quest);
    void OnGuildQuestAddedGuildEvent(GuildState? guildState, GuildQuestAddedEventDto quest);
    void OnGuildQuestClaimedByGuildGuildEvent(GuildState? guildState, GuildQuestClaimedByGuildEventDto quest);
}
