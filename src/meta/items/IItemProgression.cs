namespace KalnMeta;

/// <summary>The items that the player owns.</summary>
public interface IItemProgression;
