namespace KalnMeta;

/// <summary>The boost for new players.</summary>
public interface INewPlayerBoostProgression;
