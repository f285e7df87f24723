
namespace KalnClient;

/// <summary>What a server says before anything else.</summary>
public sealed class AppStartResponseDto
{
    public string? status, customMessage;
    /// <summary>Milliseconds since 1970.</summary>
    public long serverTime;
    public bool uploadLogs;
    public string? latestGlobalGameConfigVersion, latestClientGameConfigVersion;
    public AssetBundleManifestUpgradeDto? assetManifestUpgrade;
}

public enum AppStartResponseStatus { Ok = 0, Error = 1, RecommendedUpdate = 2, ForceUpdate = 3, UserBanned = 4, CustomMessage = 5, ForceUpdateOtherDevice = 6 }

/// <summary>Whether this version and this player may go on, and what to tell them otherwise.</summary>
/// <param name="CustomMesssage">In the server's own words.</param>
public sealed record AppStartResponse(AppStartResponseStatus Status, string? CustomMesssage = null)
{
    public static AppStartResponse ForOk() => new(AppStartResponseStatus.Ok);
    public static AppStartResponse ForError() => new(AppStartResponseStatus.Error);
    public static AppStartResponse ForRecommendedUpdate() => new(AppStartResponseStatus.RecommendedUpdate);
    public static AppStartResponse ForUserBanned() => new(AppStartResponseStatus.UserBanned);
    public static AppStartResponse ForForceUpdate(string? version) => new(AppStartResponseStatus.ForceUpdate, version);
    public static AppStartResponse ForForceUpdateOtherDevice(string? version) => new(AppStartResponseStatus.ForceUpdateOtherDevice, version);
    public static AppStartResponse ForCustomMessage(string? customMessage) => new(AppStartResponseStatus.CustomMessage, customMessage);
}
