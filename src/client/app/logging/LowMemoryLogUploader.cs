using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>A game that ends without a word soon after memory has become short was probably ended by the system. The log of that time tells more.</summary>
public sealed class LowMemoryLogUploader
{
    private readonly Settings _settings;

    /// <summary>Devices with little memory warn all the time.</summary>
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

    /// <summary>Whatever ends the game now has another reason.</summary>
    private void Forget() => _settings.SetLastMemoryWarning(default);
}
