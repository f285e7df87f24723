using System.Text;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static class LogMetadata
{
    public enum LogCategory { ClientLog = 0, CrashLog = 1, UserReport = 2 }
    public enum UploadType { Automatic = 0, Manual = 1 }
}

/// <summary>A file that has to be sent to the server.</summary>
public sealed record LogUpload(
    string fullPath, LogMetadata.LogCategory logCategory, string eventId, string errorMessage, LogMetadata.UploadType uploadType, bool removeFileAfterConfirmedUpload, string contentHash, string logId,
    long logDate)
{
    /// <summary>The version that has written the file. A newer one may send it.</summary>
    public string? gameVersion { get; init; }
}

/// <summary>Counts the files that were sent, whatever the result.</summary>
public sealed class UploadInfo
{
    public DateTime? lastUploadTime;

    /// <summary>The number of files on the day of the last one, without the very first file.</summary>
    public int timesToday;

    internal void Count(DateTime now)
    {
        if (lastUploadTime is not null) timesToday = IsOfDay(now) ? timesToday + 1 : 1;
        lastUploadTime = now;
    }

    /// <summary>Whether the last file was sent on this day in the player's time zone.</summary>
    internal bool IsOfDay(DateTime time) => lastUploadTime?.ToLocalTime().Date == time.ToLocalTime().Date;
}

public sealed class UploadInfos
{
    public UploadInfo clientLogs = new();

    /// <summary>Counts crash reports and all other files that are no logs.</summary>
    public UploadInfo crashLogs = new();
}

/// <summary>Sends files to the makers of the game, one after the other.</summary>
public interface ILogUploadService
{
    UploadInfos UploadInfos { get; }

    void TagLogForUpload(LogUpload upload);

    /// <summary>Whether a file of this kind is still waiting.</summary>
    bool IsWaiting(LogMetadata.LogCategory category);
}

public static class LogUploadServiceExtensions
{
    public static void TagLogForUpload(
        this ILogUploadService service, string fullPath, LogMetadata.LogCategory logCategory, string eventId = "", string errorMessage = "",
        LogMetadata.UploadType uploadType = LogMetadata.UploadType.Automatic, bool removeFileAfterConfirmedUpload = false, string contentHash = "", string logId = "") => service.TagLogForUpload(new(
        fullPath, logCategory, eventId, errorMessage, uploadType, removeFileAfterConfirmedUpload, contentHash, logId.Length > 0 ? logId : $"{Guid.NewGuid()}",
        TimeManager.CurrentClientTimeUtcNoTimeTravel().ToMillisSince1970Long()));

    /// <summary>Writes a text to a file, which is deleted after it was sent.</summary>
    internal static void UploadText(
        this ILogUploadService service, string name, string text, string reason, string id = "", LogMetadata.LogCategory category = LogMetadata.LogCategory.UserReport, string contentHash = "",
        bool keepsFile = false)
    {
        var path = Path.Combine(FilePaths.CrashLogsPath(), $"{name}{TimeManager.CurrentClientTimeUtc().ToMillisSince1970Long()}.log");
        try
        {
            QMFileUtil.CreateDirectoryForFile(path);
            File.WriteAllText(path, LogSecrets.Hide(text));
            var type = category == LogMetadata.LogCategory.CrashLog ? LogMetadata.UploadType.Automatic : LogMetadata.UploadType.Manual;
            service.TagLogForUpload(path, category, errorMessage: reason, uploadType: type, removeFileAfterConfirmedUpload: !keepsFile, contentHash: contentHash, logId: id);
        }
        catch (Exception e)
        {
            // The report may come after a crash, when anything can be broken. The other parts are still sent.
            QMLogger.LogDebug($"{path} cannot be written: {e.Message}");
        }
    }
}

/// <summary>Sends the files to the game's server. Waiting files are kept after a restart.</summary>
/// <param name="folder">The folder, relative to the data folder; null to save nothing.</param>
/// <param name="getDebugText">Returns a text about the game and the device.</param>
public sealed class LogUploadService(WebSender webSender, IKalnServiceEndpointData endpoints, IClientAPI client, string? folder, Func<string> getDebugText) : ILogUploadService
{
    private const string FileName = "log_uploads.json", InfosFileName = "log_upload_times.json";
    private const int MostTries = 5, TimeoutMs = 60_000, LongestFile = 16 << 20;
    private const double SecondsAfterFailure = 60;

    private readonly List<LogUpload> _waiting = [.. Read<List<LogUpload>>(folder, FileName)?.Where(it => it is { fullPath: not null }) ?? []];
    private Task<byte[]?>? _content;
    private bool _isOnItsWay;
    private int _tries;
    /// <summary>The time of the next attempt; null until the current time is known.</summary>
    private double? _next = 0;

    public int Count => _waiting.Count;
    public UploadInfos UploadInfos { get; } = Read<UploadInfos>(folder, InfosFileName) ?? new();
    public bool IsWaiting(LogMetadata.LogCategory category) => _waiting.Exists(it => it.logCategory == category);

    public void TagLogForUpload(LogUpload upload)
    {
        if (_waiting.Exists(it => it.fullPath == upload.fullPath)) return;
        _waiting.Add(upload with { gameVersion = new ActiveBuildSettings().VersionWithVersionCode });
        Write(FileName, _waiting);
    }

    /// <summary>Has to be called once a frame.</summary>
    /// <param name="now">The seconds since a fixed moment.</param>
    public void Update(double now)
    {
        _next ??= now + SecondsAfterFailure;
        if (_waiting.Count == 0 || _isOnItsWay || now < _next || !client.IsConnected()) return;
        var upload = _waiting[0];
        if (_content is null)
        {
            var metadata = ServerJson.ToText(new
            {
                upload.logCategory, upload.eventId, upload.errorMessage, upload.uploadType, upload.contentHash, upload.logId, upload.logDate, upload.gameVersion, fileName = Path.GetFileName(upload.fullPath),
                debugData = getDebugText(),
            });
            // Logs are long, so they are packed in the background.
            _content = Task.Run(() => Pack(metadata, upload.fullPath));
        }
        if (!_content.IsCompleted) return;
        var content = _content.Result;
        _content = null;
        if (content is null)
        {
            Drop(upload);
            return;
        }
        _isOnItsWay = true;
        webSender.PostRawResponse(endpoints.Logs, content, (_, error) =>
        {
            _isOnItsWay = false;
            if (error is not null && ++_tries < MostTries)
            {
                _next = null;
                return;
            }
            Drop(upload);
            (upload.logCategory == LogMetadata.LogCategory.ClientLog ? UploadInfos.clientLogs : UploadInfos.crashLogs).Count(TimeManager.CurrentClientTimeUtcNoTimeTravel());
            Write(InfosFileName, UploadInfos);
            if (error is null && upload.removeFileAfterConfirmedUpload) Delete(upload.fullPath);
        }, TimeoutMs, new Dictionary<string, string> { ["Content-Encoding"] = "gzip" }, "text/plain", requestLogLevel: RequestLogLevel.Skip, responseLogLevel: ResponseLogLevel.Skip);
    }

    private static byte[]? Pack(string metadata, string path)
    {
        try
        {
            // The file may still be open for writing.
            using FileStream file = new(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
            if (file.Length > LongestFile) file.Position = file.Length - LongestFile;
            using StreamReader text = new(file, Encoding.UTF8);
            return ZipUtil.GzipCompress($"{metadata}\n{text.ReadToEnd()}");
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    private static void Delete(string path)
    {
        try
        {
            File.Delete(path);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogDebug($"{path} cannot be deleted: {e.Message}");
        }
    }

    private static T? Read<T>(string? folder, string name) where T : class =>
        folder is not null && SaveLoad.Exists(Path.Combine(folder, name)) ? NetworkFile.Read<T>(Path.Combine(folder, name)) : null;

    private void Drop(LogUpload upload)
    {
        _tries = 0;
        _waiting.Remove(upload);
        Write(FileName, _waiting);
    }

    private void Write(string name, object content)
    {
        if (folder is not null) NetworkFile.Write(Path.Combine(folder, name), ServerJson.ToText(content));
    }
}

/// <summary>Stores files until there is a service for them, because the player's state is read before the server is known.</summary>
public sealed class WaitingLogUploads : ILogUploadManager
{
    private readonly List<Action<ILogUploadManager>> _waiting = [];
    private ILogUploadManager? _uploads;

    public void Follow(ILogUploadManager uploads)
    {
        _uploads = uploads;
        foreach (var send in _waiting) send(uploads);
        _waiting.Clear();
    }

    public void UploadClientLogs(string uploadReason, string? eventId = null, List<string>? extraLogFilePaths = null) => Send(it => it.UploadClientLogs(uploadReason, eventId, extraLogFilePaths));
    public void UploadUserProgression() => Send(static it => it.UploadUserProgression());
    public void UploadUserProgression(string userProgressionDataJson) => Send(it => it.UploadUserProgression(userProgressionDataJson));
    public void UploadReplay(string replayId, string replayData) => Send(it => it.UploadReplay(replayId, replayData));

    private void Send(Action<ILogUploadManager> send)
    {
        if (_uploads is null) _waiting.Add(send);
        else send(_uploads);
    }
}

/// <summary>Decides which files are sent.</summary>
public sealed class LogUploadManager(ILogUploadService service, IKalnLogger logger, Func<string?> getProgress) : ILogUploadManager
{
    public void UploadClientLogs(string uploadReason, string? eventId = null, List<string>? extraLogFilePaths = null)
    {
        if (!Directory.Exists(FilePaths.LogsPath())) return;
        logger.Log($"Uploading logs for reason: {uploadReason}", LogLevel.Warning);
        foreach (var path in Directory.GetFiles(FilePaths.LogsPath()).Concat(extraLogFilePaths ?? []).Where(File.Exists))
            service.TagLogForUpload(path, LogMetadata.LogCategory.ClientLog, eventId ?? "", uploadReason);
    }

    public void UploadUserProgression()
    {
        try
        {
            if (getProgress() is { } progress) UploadUserProgression(progress);
        }
        catch (Exception e)
        {
            // The player's state may be broken, too. The crash report is still sent.
            QMLogger.LogDebug($"The player's state cannot be sent: {e.Message}");
        }
    }

    public void UploadUserProgression(string userProgressionDataJson) => service.UploadText("userprogress", userProgressionDataJson, "USER_PROGRESS");
    public void UploadReplay(string replayId, string replayData) => service.UploadText("replay", replayData, "REPLAY", replayId);
}

/// <summary>Sends logs with the player's message and the last events.</summary>
public sealed class CrashLogManager(ILogUploadService service)
{
    private const string EndOfProcess = "InvalidOperationException: The process already finished.";

    private ITracking? _tracking;

    /// <summary>Sets the service that is told of crashes.</summary>
    public void SetTrackingService(ITracking tracking) => _tracking = tracking;

    /// <summary>Whether the message is a crash. The unexpected end of another process is harmless.</summary>
    public static bool IsCrash(string message) => !message.Contains(EndOfProcess, StringComparison.Ordinal);

    /// <param name="userReportMessage">The player's message; null without one.</param>
    public void UploadLogs(string errorMessage, LogMetadata.UploadType uploadType, string? userReportMessage = null)
    {
        if (!Directory.Exists(FilePaths.LogsPath())) return;
        var eventId = $"GUID{Guid.NewGuid()}";
        foreach (var path in Directory.GetFiles(FilePaths.LogsPath())) service.TagLogForUpload(path, LogMetadata.LogCategory.ClientLog, eventId, errorMessage, uploadType);
        if (userReportMessage is not null) SaveUserReportAndTagItForUpload(userReportMessage);
    }

    public void SaveUserReportAndTagItForUpload(string userReport) => service.UploadText("userreport", userReport, "USER_REPORT", keepsFile: true);

    /// <param name="context">The state of the game; null if it is unknown.</param>
    public void SaveCrashLogAndTagItForUpload(string message, string stackTrace, string? context)
    {
        if (!IsCrash(message)) return;
        var state = context is null ? "" : $"\n-- Context --\n{context}";
        service.UploadText("kalncrashlog", $"{message}\n{stackTrace}{state}", message, category: LogMetadata.LogCategory.CrashLog, contentHash: Md5.CreateMd5(stackTrace));
        try
        {
            _tracking?.OnCrash(message);
        }
        catch (Exception e)
        {
            QMLogger.LogDebug($"Statistics cannot be told of the crash: {e.Message}");
        }
    }
}

/// <summary>Sends logs automatically, but only a few a day, because an error may happen all the time.</summary>
/// <param name="isAllowed">Whether this build may send logs.</param>
public sealed class LogAutoUploadManager(ILogUploadService service, ILogUploadManager uploads, CrashLogManager crashes, bool isAllowed)
{
    private const int MostADay = 5;
    private static readonly TimeSpan _pause = TimeSpan.FromSeconds(45), _wrongClock = TimeSpan.FromMinutes(15);

    /// <summary>Whether logs are sent until the game is closed.</summary>
    public bool shouldUploadLogs { get; set; } = isAllowed;

    /// <summary>Sends the log after an error.</summary>
    /// <returns>Whether the log will be sent.</returns>
    public bool UploadClientLogs(string uploadReason, string eventId = "")
    {
        if (!shouldUploadLogs || !ShouldAutoUpload()) return false;
        uploads.UploadClientLogs(uploadReason, eventId);
        uploads.UploadUserProgression();
        return true;
    }

    /// <summary>Reports an unhandled exception.</summary>
    /// <param name="context">The state of the game.</param>
    /// <returns>False if nothing may be sent.</returns>
    public bool UploadCrash(string message, string stackTrace, string context)
    {
        if (!shouldUploadLogs || !CrashLogManager.IsCrash(message)) return false;
        // The full log may already have been sent a moment ago. The crash report is sent in any case.
        var isStateSent = UploadClientLogs("CLIENT_CRASH");
        crashes.SaveCrashLogAndTagItForUpload(message, stackTrace, context);
        if (!isStateSent) uploads.UploadUserProgression();
        return true;
    }

    private bool ShouldAutoUpload()
    {
        // A log that is still waiting will contain this error, too.
        if (service.IsWaiting(LogMetadata.LogCategory.ClientLog) || TimeManager.GetOffset().Duration() > _wrongClock) return false;
        var (sent, now) = (service.UploadInfos.clientLogs, TimeManager.CurrentClientTimeUtcNoTimeTravel());
        return !((now - sent.lastUploadTime)?.Duration() < _pause) && !(sent.timesToday >= MostADay && sent.IsOfDay(now));
    }
}
