namespace KalnMeta;

/// <summary>The progress of quests that was not sent to the server yet.</summary>
public interface IQuestEvents
{
    /// <summary>Returns the progress and removes it here. The caller has to send it with its next event.</summary>
    List<QuestChangeDto> ClaimQuestChanges();
}
