
namespace KalnClient;

/// <summary>The server's first message.</summary>
public sealed class AppStartResponseDto
{
    public string? status, customMessage;
    /// <summary>In milliseconds since 1970.</summary>
    public long serverTime;
    public bool uploadLogs;
    public string? latestGlobalGameConfigVersion, latestClientGameConfigVersion;
    public AssetBundleManifestUpgradeDto? assetManifestUpgrade;
}

public enum AppStartResponseStatus { Ok = 0, Error = 1, RecommendedUpdate = 2, ForceUpdate = 3, UserBanned = 4, CustomMessage = 5, ForceUpdateOtherDevice = 6 }

/// <summary>Whether the server accepts this version and this player, with a message if it doesn't.</summary>
/// <param name="CustomMesssage">A text that the server has written itself.</param>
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
