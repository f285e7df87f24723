using System.Globalization;
using System.Text;
using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>An outside service that finds out which advertisement has brought a player.</summary>
public interface IAttributionService
{
    void SetGlobalProperty(string name, string value);
    void SetCustomUserId(string userId);
    void Initialize();
    void ReportAdRevenue(string platform, string currency, double revenue);
}

/// <summary>Tells the attribution service who plays. The first user id counts.</summary>
public sealed class InstallAttributionManager(IClientSaveData _clientSaveData, IAttributionService service) : KalnMeta.ITracking
{
    private const string InstallId = "install_id", AdPlatform = "IronSource";

    private bool _hasUser;

    public void Init()
    {
        _clientSaveData.onUserDataSaved += SetUserId;
        SetUserId(_clientSaveData.GetUserData().userId);
        var installId = InstallIdManager.Instance().InstallId;
        QMLogger.LogDebug($"Install id: {installId}");
        service.SetGlobalProperty(InstallId, installId);
        service.Initialize();
    }

    public void SetUserId(string? userId)
    {
        if (string.IsNullOrEmpty(userId) || _hasUser) return;
        _hasUser = true;
        _clientSaveData.onUserDataSaved -= SetUserId;
        service.SetCustomUserId(userId);
    }

    public void OnAdImpressionSuccess(string? ad_platform, string? ad_source, string? ad_unit_name, string? ad_format, string? currency, double value) =>
        TrackIronSourceAdRevenueAttribution(currency ?? "", value);

    public void TrackIronSourceAdRevenueAttribution(string currency, double revenue) => service.ReportAdRevenue(AdPlatform, currency, revenue);
}

/// <summary>What the player has answered, for the analytics. Systems that ask call it.</summary>
/// <param name="popup">Whether the player was asked just now.</param>
public sealed class InstallAttributionTracking(CommonTrackingEventsService _commonTrackingEventsService)
{
    public void ATTStatus(int status, bool popup) => _commonTrackingEventsService.TrackATTStatus(status, popup);
}

/// <summary>Tells the server by which id advertisers know the device, where the player has allowed that.</summary>
public sealed class DeviceIdentifierTracker(KalnMeta.IGameEventService server)
{
    private string? _told;

    /// <summary>The same one again is not told.</summary>
    public void Track(string advertisingId)
    {
        if (advertisingId == _told) return;
        _told = advertisingId;
        server.SetDeviceIdentifiers(advertisingId, InstallIdManager.Instance().InstallId);
    }
}

/// <summary>Whether other applications may know what the player does here. Systems that ask for it themselves derive from this; on all others there is nothing to ask.</summary>
public class AppTrackingTransparencyManager
{
    private const int NoStatus = -1;
    internal const int NotDecided = 0;

    /// <param name="callback">Gets 0 as long as the player has not decided.</param>
    public virtual void GetTrackingConsentStatus(Action<int>? callback) => callback?.Invoke(NoStatus);

    /// <param name="identifiers">To be told the device's id if the player agrees.</param>
    public virtual void TryRequestTrackingConsent(DeviceIdentifierTracker? identifiers) { }
}

/// <summary>Copies what the log says to whoever reports crashes: faults, and of all else only where the player was.</summary>
public sealed class CrashlyticsAppender(Action<string> log) : ILogAppender
{
    private static readonly string _breadcrumbsCategory = $"{CommonLogCategory.Breadcrumbs}";
    private readonly StringBuilder _stringBuilder = new();

    public void Log(string message, string stackTrace, QMLogType type, string? category, string? topic)
    {
        if (type != QMLogType.Log || category == _breadcrumbsCategory) log(Format(message, type, category, topic));
    }

    public string Format(string message, QMLogType type, string? category, string? topic)
    {
        _stringBuilder.Clear().Append(CultureInfo.InvariantCulture, $"[{Clock.Frame}]");
        if (type != QMLogType.Log) _stringBuilder.Append(CultureInfo.InvariantCulture, $"[{type}]");
        if (!string.IsNullOrEmpty(category) && category != _breadcrumbsCategory) _stringBuilder.Append(CultureInfo.InvariantCulture, $"[{category}]");
        if (!string.IsNullOrEmpty(topic)) _stringBuilder.Append(CultureInfo.InvariantCulture, $"[{topic}]");
        return _stringBuilder.Append(' ').Append(message).ToString();
    }
}
