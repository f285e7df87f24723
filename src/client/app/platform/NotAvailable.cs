/*
 * Lets callers use ads, saved files and log uploads through the usual interfaces where there is no
 * real service, so that they need no special case. These classes keep no state and answer with
 * fixed results, while DeviceLocale asks the engine. None of them depends on another.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

// Replacements for services that this machine doesn't have

/// <summary>Has no videos, and tells this to each caller.</summary>
public sealed class EmptyAdsManager : IAdsManager
{
    /// <summary>
    /// The empty accessors drop each handler, so subscribing keeps no object alive and removing an
    /// unknown handler does no harm.
    /// </summary>
    public event Action<string?, int>? OnRewardedVideoAdShowFailed { add { } remove { } }
    public event Action<string?, int, string?>? OnRewardedVideoAdClicked { add { } remove { } }
    public event Action<string?, int, string?>? OnRewardedVideoAdRewarded { add { } remove { } }
    public event Action<bool>? OnRewardedVideoAvailabilityChanged { add { } remove { } }

    /// <summary>
    /// Neither callback is called, so the caller has to go by the returned result.
    /// </summary>
    public AdsAvailabilityResult ShowVideo(Action? onSuccess, Action? onFailure) => AdsAvailabilityResult.NoRewardedVideosAvailable;
    public AdsAvailabilityResult ShowVideo(string? placement, Action? onSuccess, Action? onFailure, Action? onAdClosedAndGameHasFocusAgain) => AdsAvailabilityResult.NoRewardedVideosAvailable;
    public bool IsVideoAvailable() => false;
    public void OnApplicationPause(bool pauseStatus) { }
    public void InitUserId(string newUserId) { }
    public void InitDelayed() { }
    public void Validate() { }
    public void EnableDebugOutput(bool enable) { }
    public void Update() { }
}

/// <summary>The region as set in the system.</summary>
public sealed class DeviceLocale : IDeviceData
{
    /// <summary>
    /// Turns "de_DE" into "de-DE".
    /// </summary>
    public string? GetLocale() => Engine.LanguageHelper.GetLocale().Replace('_', '-');
    /// <summary>
    /// An empty code becomes null, so callers have one case for an unknown country.
    /// </summary>
    public string? GetTwoLetterCountryCode() => Engine.LanguageHelper.Get2LetterCountryCode() is { Length: > 0 } country ? country : null;
}

/// <summary>Saves nothing, for players without a folder.</summary>
public sealed class NoHashedFiles : IHashedProgressionSaveLoad
{
    public string? LoadAndValidateFile(string fileName, out bool error)
    {
        // Set together with the null content, so a load counts as failed and not as an empty file.
        error = true;
        return null;
    }

    /// <summary>
    /// Reports success although the content is dropped, so callers don't handle it as a failed
    /// save.
    /// </summary>
    public bool Save(string fileName, string? content) => true;
}

/// <summary>Sends no logs.</summary>
public sealed class NoLogUploads : ILogUploadManager
{
    public void UploadClientLogs(string uploadReason, string? eventId = null, List<string>? extraLogFilePaths = null) => QMLogger.LogDebug($"Nobody is sent the logs about {uploadReason}");
    public void UploadUserProgression() { }
    public void UploadUserProgression(string userProgressionDataJson) { }
    public void UploadReplay(string replayId, string replayData) { }
}
