using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Sends the log of a game that has ended soon after a warning about low memory, because the system has probably ended it.</summary>
public sealed class LowMemoryLogUploader
{
    private readonly Settings _settings;

    /// <summary>Whether warnings count. They don't on devices with little memory, where they come all the time.</summary>
    private readonly bool _isActive;

    public LowMemoryLogUploader(ILogUploadManager uploads, Settings settings, GlobalValuesDTO rules, IKalnLogger logger, ITracking tracking)
    {
        _settings = settings;
        _isActive = GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20 > rules.lowMemoryWarningLogUploadThresholdMb;
        if (_isActive && (DateTime.UtcNow - settings.GetLastMemoryWarning()).TotalSeconds < rules.lowMemoryWarningLogUploadTimespanInSeconds)
        {
            uploads.UploadClientLogs("Low memory warning");
            logger.Log("potential low memory crash", LogLevel.Warning);
            tracking.OnCrash("Potentially low on memory");
        }
        Forget();
    }

    public void OnLowMemoryWarning()
    {
        if (_isActive) _settings.SetLastMemoryWarning(DateTime.UtcNow);
    }

    public void OnCrash() => Forget();
    public void OnQuit() => Forget();

    public void OnApplicationFocus(bool hasFocus)
    {
        if (!hasFocus) Forget();
    }

    /// <summary>Removes the warning. If the game ends now, it has another reason.</summary>
    private void Forget() => _settings.SetLastMemoryWarning(default);
}
