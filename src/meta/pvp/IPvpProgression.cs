namespace KalnMeta;

/// <summary>The arena.</summary>
public interface IPvpProgression;
