namespace KalnMeta;

/// <summary>Progress of quests that the server does not know yet.</summary>
public interface IQuestEvents;
