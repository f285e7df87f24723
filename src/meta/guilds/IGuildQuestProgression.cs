namespace KalnMeta;

/// <summary>Quests that the guild works on together. Without a guild there are none.</summary>
public interface IGuildQuestProgression : IBaseQuestProgression
{
    event Action<QuestId>? OnGuildQuestAdded;

    /// <summary>Raised when another member has done something for a quest.</summary>
    event Action<QuestId>? OnGuildQuestUpdated;

    /// <summary>Raised when the guild has finished a quest and the player can claim his share.</summary>
    event Action<QuestId>? OnGuildQuestClaimedByGuild;

    /// <summary>Raised with a message for developers when the server's quests differ from those here.</summary>
    event Action<string>? OnSyncWarning;

    List<IGuildQuestModel> GetQuestModels();
    IGuildQuestModel GetQuestModel(QuestId questId);
    int GetNumberOfFinishedQuests();

    /// <returns>The player's place among those who took part; null when he did nothing.</returns>
    int? GetParticipationPosition(QuestId questId);
    bool IsParticipationLocked(QuestId questId);

    /// <summary>The rewards for each place.</summary>
    List<RewardTierConfigDto>? GetRewardTierTemplate(QuestId questId);
    int? GetSortPriority(QuestId questId);

    /// <returns>Null when there is nothing to claim.</returns>
    LootResult? ClaimQuest(QuestId questId);

    /// <param name="callback">Gets an error, or how much each member has done.</param>
    void FetchQuestParticipants(QuestId questId, Action<Error?, FetchQuestParticipantsResponseDto?> callback);

    /// <summary>All changes that the server is told of from now on. Ask for them together with the guild's state, because the answer will lack them.</summary>
    IEnumerable<QuestChangeDto> GetChangesFromNowOn();

    /// <summary>Takes over the server's quests; null empties the list.</summary>
    /// <param name="toldMeanwhile">Changes that the server did not know of when it sent the quests.</param>
    void ApplyGuildQuests(GuildState guildState, List<GuildQuestDto>? quests, IEnumerable<QuestChangeDto>? toldMeanwhile = null);
    void OnGuildQuestUpdatedGuildEvent(GuildState? guildState, GuildQuestUpdatedEventDto quest);
    void OnGuildQuestAddedGuildEvent(GuildState? guildState, GuildQuestAddedEventDto quest);
    void OnGuildQuestClaimedByGuildGuildEvent(GuildState? guildState, GuildQuestClaimedByGuildEventDto quest);
}
