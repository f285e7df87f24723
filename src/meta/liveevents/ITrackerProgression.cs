namespace KalnMeta;

/// <summary>What live events count.</summary>
public interface ITrackerProgression;
