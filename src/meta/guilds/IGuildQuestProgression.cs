namespace KalnMeta;

/// <summary>Quests of the guild.</summary>
public interface IGuildQuestProgression;
