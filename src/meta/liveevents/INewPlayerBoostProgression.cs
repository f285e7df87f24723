namespace KalnMeta;

/// <summary>The boost for new players.</summary>
public interface INewPlayerBoostProgression
{
    TimeSpan? GetRemainingTime();

    /// <summary>The active tags, on which entries of drop tables can depend.</summary>
    List<string> GetActiveDropTableTags();
}
