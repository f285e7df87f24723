using System.Globalization;
using System.Text;
using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>An outside service that finds out which advertisement has brought a player to the game.</summary>
public interface IAttributionService
{
    void SetGlobalProperty(string name, string value);
    void SetCustomUserId(string userId);
    void Initialize();
    void ReportAdRevenue(string platform, string currency, double revenue);
}

/// <summary>Tells the attribution service the player's ID. Only the first one counts.</summary>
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

/// <summary>Reports the player's answer to the analytics. It is called on systems that ask for his consent.</summary>
/// <param name="popup">Whether the player has just been asked.</param>
public sealed class InstallAttributionTracking(CommonTrackingEventsService _commonTrackingEventsService)
{
    public void ATTStatus(int status, bool popup) => _commonTrackingEventsService.TrackATTStatus(status, popup);
}

/// <summary>Tells the server the device's advertising ID, if the player has allowed that.</summary>
public sealed class DeviceIdentifierTracker(KalnMeta.IGameEventService server)
{
    private string? _told;

    /// <summary>Reports the ID, unless it is the same as before.</summary>
    public void Track(string advertisingId)
    {
        if (advertisingId == _told) return;
        _told = advertisingId;
        server.SetDeviceIdentifiers(advertisingId, InstallIdManager.Instance().InstallId);
    }
}

/// <summary>Manages the permission to track the player across applications. Systems that ask for it have a subclass. On all others nothing is asked.</summary>
public class AppTrackingTransparencyManager
{
    private const int NoStatus = -1;
    internal const int NotDecided = 0;

    /// <param name="callback">Called with 0 as long as the player has not decided.</param>
    public virtual void GetTrackingConsentStatus(Action<int>? callback) => callback?.Invoke(NoStatus);

    /// <param name="identifiers">Gets the device's ID if the player agrees.</param>
    public virtual void TryRequestTrackingConsent(DeviceIdentifierTracker? identifiers) { }
}

/// <summary>Copies log messages to the service for crash reports: errors, and the places where the player was.</summary>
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
