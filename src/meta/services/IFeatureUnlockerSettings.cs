namespace KalnMeta;

/// <summary>Local settings that open features.</summary>
public interface IFeatureUnlockerSettings;
