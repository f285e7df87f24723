using System.Globalization;
using System.Text;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>A player's state that was stored under a name.</summary>
public sealed class PlayerTemplate
{
    public string? playerTemplateId, description, lastUpdatedOn;
    public PlayerTemplateHero? hero;
}

public sealed class PlayerTemplateHero
{
    public int level;
}

public sealed class PlayerTemplatesDto
{
    public List<PlayerTemplate> playerTemplates = [];
}

/// <summary>A log from a player's game.</summary>
public sealed class ClientLogDto
{
    public string? id, userId, eventId, status, logCategory, uploadType, errorType, inputSource, deviceName, deviceType, universeVersion, gameConfigVersion, os, clientVersion, contentHash,
        createdOn, logDate;

    /// <summary>The time in UTC. For older logs only the server's time of arrival is known.</summary>
    public DateTime? GetLogDate() => Read(logDate) ?? Read(createdOn);

    private static DateTime? Read(string? date) => long.TryParse(date, CultureInfo.InvariantCulture, out var milliseconds) ? milliseconds.ToDateTimeUtcFromUnixMs()
        : DateTime.TryParse(date, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal, out var time) ? time : null;
}

public sealed class ClientLogsDto
{
    public List<ClientLogDto> logs = [];
}

/// <summary>Requests of developers to a server: states of players to start from, and the logs of their games. Without a key nothing is sent.</summary>
public static class PlayerTemplateService
{
    private const int TimeoutMs = 8000;
    private static readonly Error _notAvailable = new() { errorCode = "not_available", message = "This build has no key for it" };

    private static (WebSender Sender, IKalnServiceEndpointData Endpoints, IClientAPI Client)? _services;

    /// <summary>Whether there is a safe server and a key for these requests.</summary>
    public static bool IsAvailable => _services?.Endpoints.Admin is { } address && SafeAddress.IsSafe(address) && !string.IsNullOrEmpty(BuildSettings.Current.adminAuthenticationKey);

    internal static void Init(WebSender sender, IKalnServiceEndpointData endpoints, IClientAPI client) => _services = (sender, endpoints, client);

    public static void ListPlayerTemplates(string userId, EventCallback<PlayerTemplatesDto>? callback) =>
        Post("/templates/list", client => new { userId, universeVersion = client.GetUniverseHash(), gameConfigVersion = client.GetGameConfigHash() }, callback);

    public static void LoadPlayerTemplate(string userId, string playerTemplateId, EventCallback? callback) => Post<object>(
        "/templates/applyToState", client => new { userId, templateId = playerTemplateId, universeVersion = client.GetUniverseHash(), gameConfigVersion = client.GetGameConfigHash() },
        (_, error) => callback?.Invoke(error));

    public static void SavePlayerTemplate(string userId, string playerTemplateId, string description, bool overwrite, EventCallback? callback) => Post<object>(
        "/templates/storeUserAsTemplate", _ => new { userId, templateId = playerTemplateId.Replace('.', '_').Replace(' ', '_').Replace('/', '_'), description, overwrite },
        (_, error) => callback?.Invoke(error));

    /// <param name="userId">The player; empty for the logs of all players.</param>
    public static void ListClientLogs(string userId, EventCallback<ClientLogsDto>? callback)
    {
        var user = userId.Trim() is { Length: > 0 } id ? $"userId={Uri.EscapeDataString(id)}&" : "";
        Get($"/admin/getClientLogs?{user}max=200&logType=both", (text, error) => Read(text, error, callback));
    }

    public static void DownloadClientLog(string clientLogId, EventCallback<string>? callback) => Get($"/admin/clientLog/id/{Uri.EscapeDataString(clientLogId)}?download=true", callback);

    /// <summary>Sends a request. An empty answer counts as an empty record.</summary>
    internal static void Post<T>(string path, Func<IClientAPI, object> getBody, EventCallback<T>? callback) where T : class, new()
    {
        if (!IsAvailable) callback?.Invoke(null, _notAvailable);
        else if (_services is var (sender, endpoints, client))
            sender.PostRawResponse(endpoints.Admin + path, ServerJson.ToText(getBody(client)), (text, error) => Read(text, error, callback), TimeoutMs, Authorization, responseLogLevel: ResponseLogLevel.Skip);
    }

    private static Dictionary<string, string> Authorization =>
        new() { ["Authorization"] = "Basic " + Convert.ToBase64String(Encoding.UTF8.GetBytes(BuildSettings.Current.adminAuthenticationKey!)), ["Content-Type"] = "application/json" };

    private static void Get(string path, EventCallback<string>? callback)
    {
        if (!IsAvailable || !SafeAddress.IsSafe(_services?.Endpoints.LiveAdmin)) callback?.Invoke(null, _notAvailable);
        else if (_services is var (sender, endpoints, _)) sender.GetRawResponse(endpoints.LiveAdmin + path, callback, Authorization, responseLogLevel: ResponseLogLevel.Skip, timeoutMs: TimeoutMs);
    }

    private static void Read<T>(string? text, Error? error, EventCallback<T>? callback) where T : class, new()
    {
        T? answer = null;
        try
        {
            if (error is null) answer = string.IsNullOrWhiteSpace(text) ? new() : ServerJson.Read<T>(text) ?? new();
        }
        catch (Exception e) when (ServerJson.IsUnreadable(e))
        {
            error = TransportErrors.New(TransportErrors.InvalidResponse, e.Message);
        }
        callback?.Invoke(answer, error);
    }
}

/// <summary>Collects the results of battles between computers, for balancing the game.</summary>
public interface IBattleReportService
{
    void PostBattleReport(string battleConfigId, string gameVersion, IReadOnlyList<(string Type, string Data)> customData);
}

public sealed class BattleReportService : IBattleReportService
{
    public void PostBattleReport(string battleConfigId, string gameVersion, IReadOnlyList<(string Type, string Data)> customData)
    {
        // The data is copied, because the caller reuses its list.
        var data = customData.Select(it => new { key = it.Type, value = it.Data }).ToList();
        PlayerTemplateService.Post<object>("/battleReport/create", _ => new { battleConfigId, gameVersion, customData = data }, null);
    }
}

/// <summary>Checks addresses to which keys and tokens are sent.</summary>
internal static class SafeAddress
{
    /// <summary>Whether nobody else can read data on its way to this address.</summary>
    public static bool IsSafe(string? address) => Uri.TryCreate(address, UriKind.Absolute, out var uri) && (uri.Scheme == Uri.UriSchemeHttps || uri.Scheme == Uri.UriSchemeHttp && uri.IsLoopback);
}
