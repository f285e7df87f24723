namespace KalnMeta;

/// <summary>The legendary event.</summary>
public interface ILegendaryEventProgression;
