using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>Sends events about the use of the game to the server.</summary>
public interface ITrackingService
{
    /// <param name="record">The data. Members with their default values are left out.</param>
    void Track(string eventTypeName, object record);
    void TrackString(string eventTypeName, string json);
}

/// <summary>The events that have not reached a server yet. They are kept after a restart. If there are too many, the oldest are dropped.</summary>
/// <param name="folder">The folder, relative to the data folder; null to save nothing.</param>
public sealed class TrackingQueue(string? folder)
{
    private const string FileName = "tracking_queue.json";
    private const int Most = 5000;

    private readonly List<string> _events = [.. Read(folder)];
    private bool _mustWrite;

    public int GetNumEvents() => _events.Count;
    public IReadOnlyList<string> Peek(int count) => _events.GetRange(0, Math.Min(count, _events.Count));

    public void Add(string trackingEvent)
    {
        if (_events.Count == Most) _events.RemoveAt(0);
        _events.Add(trackingEvent);
        _mustWrite = true;
    }

    /// <summary>Some of these events may already have been dropped.</summary>
    public void Remove(IReadOnlyList<string> events)
    {
        var sent = events.ToHashSet(ReferenceEqualityComparer.Instance);
        _mustWrite |= _events.RemoveAll(sent.Contains) > 0;
    }

    /// <summary>Writes one event per line, so that damage to the file affects only some of them.</summary>
    public void Write()
    {
        if (folder is null || !_mustWrite) return;
        _mustWrite = false;
        try
        {
            SaveLoad.WriteAllLines(Path.Combine(folder, FileName), _events);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogDebug($"{FileName} cannot be written: {e.Message}", CommonLogCategory.Tracking);
        }
    }

    private static IEnumerable<string> Read(string? folder)
    {
        if (folder is null) return [];
        try
        {
            var path = Path.Combine(folder, FileName);
            return SaveLoad.Exists(path) ? SaveLoad.ReadAllLines(path).Where(line => line.StartsWith('{') && line.EndsWith('}')).TakeLast(Most) : [];
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return [];
        }
    }
}

/// <summary>
/// Sends events about the use of the game to its server. The player is identified only by his account's ID, and neither secrets nor names are included. Without a server nothing is sent.
/// </summary>
public sealed class TrackingService(IClientAPI client, WebSender webSender, IKalnServiceEndpointData endpoints, IClientSaveData account, DeviceData device, TrackingQueue queue, bool isEnabled) : ITrackingService
{
    private const int BatchSize = 50, TimeoutMs = 15_000;
    private const double SecondsBetweenBatches = 30;

    private static readonly JsonSerializer _serializer = JsonSerializer.Create(new() { DefaultValueHandling = DefaultValueHandling.Ignore, NullValueHandling = NullValueHandling.Ignore });
    private DeviceDataDto? _device;
    private double _next;
    private bool _isOnItsWay;

    public bool IsEnabled => isEnabled;
    public int GetNumEvents() => queue.GetNumEvents();

    public void Track(string eventTypeName, object record)
    {
        if (isEnabled) Add(eventTypeName, JObject.FromObject(record, _serializer));
    }

    public void TrackString(string eventTypeName, string json)
    {
        if (isEnabled) Add(eventTypeName, JObject.Parse(json));
    }

    /// <param name="now">The seconds since a fixed moment.</param>
    public void Update(double now)
    {
        if (!isEnabled || now < _next) return;
        _next = now + SecondsBetweenBatches;
        queue.Write();
        if (_isOnItsWay || !client.IsConnected() || queue.Peek(BatchSize) is not { Count: > 0 } batch) return;
        _isOnItsWay = true;
        webSender.PostRawResponse(endpoints.Tracking, $"{{\"events\":[{string.Join(',', batch)}]}}", (_, error) =>
        {
            _isOnItsWay = false;
            if (error is null || TransportErrors.IsRefusal(error)) queue.Remove(batch);
        }, TimeoutMs, requestLogLevel: RequestLogLevel.Skip, responseLogLevel: ResponseLogLevel.Skip, requestCompressionMode: RequestCompressionMode.Gzip);
    }

    /// <summary>Saves the events. This may be the last call before the system ends the game.</summary>
    public void Keep() => queue.Write();

    private void Add(string type, JObject data)
    {
        var it = _device ??= device.GetDeviceDataInfoForTracking();
        JObject trackingEvent = JObject.FromObject(new
        {
            type, data = data.HasValues ? data : null, account.GetUserData().userId,
            // Only a hash is sent, because the session itself allows others to play in the player's name.
            sessionId = SessionHandler.SessionId == "" ? null : $"{KalnMeta.TrackingHash.GetHashForTracking(SessionHandler.SessionId)}",
            clientVersion = it.gameVersion, installId = it.deviceId, clientTime = TimeManager.CurrentClientTimeUtcNoTimeTravel().ToMillisSince1970Long(), it.deviceId, platform = $"{it.platform}",
            store = it.purchaseProvider, distribution = $"{it.distributionPlatform}", country = it.countryCode, it.locale, gameConfigVersion = client.GetGameConfigHash(),
            multiConfigVersion = client.GetMultiConfigHash(),
        }, _serializer);
        queue.Add(trackingEvent.ToString(Formatting.None));
    }
}

/// <summary>Events that all games of this publisher have.</summary>
public sealed class CommonTrackingEventsService(ITrackingService tracking, DeviceData device)
{
    public void TrackLoadingCompleted(string? context, long ms) => tracking.Track("LoadingTime", new { context, ms });
    public void TrackFps(int fps, int minFps, string? context) => tracking.Track("Fps", new { fps, minFps, context });
    public void TrackCrash(string? message) => tracking.Track("Crash", new { message });
    public void TrackLocalNotification(string? id) => tracking.Track("LocalNotification", new { id });
    public void TrackGraphAction(string? graphEvent, string? playerId) => tracking.Track("GraphAction", new { @event = graphEvent, playerId });
    public void TrackSwitchAccount(string? oldUserId, string? newUserId) => tracking.Track("SwitchAccounts", new { oldUserId, newUserId });
    public void TrackAppInstall(bool earlyAccess) => tracking.Track("AppInstall", new { earlyAccess, deviceData = device.GetDeviceDataInfoForTracking() });
    public void TrackAppStart() => tracking.Track("AppStart", new { deviceData = device.GetDeviceDataInfoForTracking(), timeZone = GetTimeZone(TimeZoneInfo.Local.GetUtcOffset(DateTimeOffset.Now)) });
    public void TrackAppFocus(bool hasFocus) => tracking.Track(hasFocus ? "AppGotFocus" : "AppLostFocus", new { });
    public void TrackAppQuit() => tracking.Track("AppQuit", new { });
    public void TrackATTStatus(int status, bool popup) => tracking.Track("ATTStatus", new { status, popup });

    internal static string GetTimeZone(TimeSpan offset) => $"(GMT{(offset < TimeSpan.Zero ? '-' : '+')}{offset:hh\\:mm})";
}
