namespace KalnMeta;

/// <summary>Local settings for developers.</summary>
public interface IDebugSettings
{
    /// <summary>Returns the name of the server, as it stands in its address.</summary>
    string? GetEnvironmentUrlPart();
}
