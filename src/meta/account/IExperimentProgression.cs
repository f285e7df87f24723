namespace KalnMeta;

/// <summary>The groups of experiments that the player is in.</summary>
public interface IExperimentProgression;
