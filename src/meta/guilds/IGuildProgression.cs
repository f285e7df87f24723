namespace KalnMeta;

/// <summary>The player's guild.</summary>
public interface IGuildProgression;
