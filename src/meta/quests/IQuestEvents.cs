namespace KalnMeta;

/// <summary>Progress of quests that the server does not know yet.</summary>
public interface IQuestEvents
{
    /// <summary>Hands it over, to be sent with the next event.</summary>
    List<QuestChangeDto> ClaimQuestChanges();
}
