namespace KalnMeta;

/// <summary>Local settings for developers.</summary>
public interface IDebugSettings;
