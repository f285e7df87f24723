namespace KalnMeta;

/// <summary>The event that brings a new hero.</summary>
public interface IHeroReleaseEventProgression;
