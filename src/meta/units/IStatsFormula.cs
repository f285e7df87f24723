namespace KalnMeta;

/// <summary>The statistics of a hero or machine of war.</summary>
public interface IStatsFormula;
