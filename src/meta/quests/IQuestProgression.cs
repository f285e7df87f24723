namespace KalnMeta;

/// <summary>Quests of the player and the daily login bonus.</summary>
public interface IQuestProgression;
