namespace KalnMeta;

/// <summary>Hears of everything that quests may count.</summary>
public interface IQuestEventHandler;
