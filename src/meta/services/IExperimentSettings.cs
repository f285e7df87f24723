namespace KalnMeta;

/// <summary>Local settings that concern experiments.</summary>
public interface IExperimentSettings;
