namespace KalnMeta;

/// <summary>Quests that the guild pursues together. Without a guild there are none.</summary>
public interface IGuildQuestProgression : IBaseQuestProgression
{
    event Action<QuestId>? OnGuildQuestAdded;

    /// <summary>Somebody else did something for it.</summary>
    event Action<QuestId>? OnGuildQuestUpdated;

    /// <summary>The guild has finished it, and the player may claim their share.</summary>
    event Action<QuestId>? OnGuildQuestClaimedByGuild;

    /// <summary>What the server sent is not what the client expected. Gets a text for developers.</summary>
    event Action<string>? OnSyncWarning;

    List<IGuildQuestModel> GetQuestModels();
    IGuildQuestModel GetQuestModel(QuestId questId);
    int GetNumberOfFinishedQuests();

    /// <returns>None for who has done nothing for it.</returns>
    int? GetParticipationPosition(QuestId questId);
    bool IsParticipationLocked(QuestId questId);

    /// <summary>What each position gets.</summary>
    List<RewardTierConfigDto>? GetRewardTierTemplate(QuestId questId);
    int? GetSortPriority(QuestId questId);

    /// <returns>None when there is nothing to claim.</returns>
    LootResult? ClaimQuest(QuestId questId);

    /// <param name="callback">Gets an error or who has done how much.</param>
    void FetchQuestParticipants(QuestId questId, Action<Error?, FetchQuestParticipantsResponseDto?> callback);

    /// <summary>What the server will be told from now on. To be taken when the guild's state is asked for, which will lack it.</summary>
    IEnumerable<QuestChangeDto> GetChangesFromNowOn();

    /// <summary>Takes the server's quests; none empties the guild's list.</summary>
    /// <param name="toldMeanwhile">What the server did not know of when it sent them.</param>
    void ApplyGuildQuests(GuildState guildState, List<GuildQuestDto>? quests, IEnumerable<QuestChangeDto>? toldMeanwhile = null);
    void OnGuildQuestUpdatedGuildEvent(GuildState? guildState, GuildQuestUpdatedEventDto quest);
    void OnGuildQuestAddedGuildEvent(GuildState? guildState, GuildQuestAddedEventDto quest);
    void OnGuildQuestClaimedByGuildGuildEvent(GuildState? guildState, GuildQuestClaimedByGuildEventDto quest);
}
