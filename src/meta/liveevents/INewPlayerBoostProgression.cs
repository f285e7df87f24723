namespace KalnMeta;

/// <summary>The boost for new players.</summary>
public interface INewPlayerBoostProgression
{
    TimeSpan? GetRemainingTime();

    /// <summary>Drop tables ask for them.</summary>
    List<string> GetActiveDropTableTags();
}
