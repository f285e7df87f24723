namespace KalnMeta;

/// <summary>Rewarded videos that the player may watch.</summary>
public interface IAdsProgression
{
    /// <summary>There is one, and the player may still watch one today.</summary>
    bool IsAdAvailable();
}
