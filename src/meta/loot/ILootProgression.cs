namespace KalnMeta;

/// <summary>Gives rewards to the player.</summary>
public interface ILootProgression;
