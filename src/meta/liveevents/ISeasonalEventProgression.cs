namespace KalnMeta;

/// <summary>The seasonal event.</summary>
public interface ISeasonalEventProgression;
