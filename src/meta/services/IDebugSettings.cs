namespace KalnMeta;

/// <summary>Local settings for developers.</summary>
public interface IDebugSettings
{
    /// <summary>Names the servers that the client talks to.</summary>
    string? GetEnvironmentUrlPart();
}
