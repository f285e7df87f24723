namespace KalnMeta;

/// <summary>Rewarded videos that the player may watch.</summary>
public interface IAdsProgression;
