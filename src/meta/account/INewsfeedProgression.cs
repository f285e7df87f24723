namespace KalnMeta;

/// <summary>Which news the player has seen.</summary>
public interface INewsfeedProgression;
