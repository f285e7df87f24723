using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Downloads single files of the content.</summary>
public interface IFileRequester
{
    /// <param name="path">The path on the content host.</param>
    /// <param name="targetFile">The full name of the file to write; null if <paramref name="done"/> gets the bytes.</param>
    void Request(string path, string? targetFile, int timeoutMs, Action<byte[]?, Error?> done);

    /// <summary>Has to be called once a frame.</summary>
    void Update();

    /// <summary>Whether there are hosts. Without any, it is useless to ask again.</summary>
    bool HasHosts => true;
}

public static class ContentFileNames
{
    public const string DiskFull = "disk_full", NotWritten = "not_written", Refused = "refused_name", Cancelled = "cancelled";

    /// <summary>Whether the name stays within its folder. Names from others could lead out of it.</summary>
    public static bool IsSafe(string? name) =>
        !string.IsNullOrEmpty(name) && !name.StartsWith('/') && !name.Contains("..", StringComparison.Ordinal) && name.All(letter => char.IsAsciiLetterOrDigit(letter) || letter is '_' or '-' or '.' or '/');

    /// <summary>Writes a complete file, or none at all.</summary>
    public static Error? Save(string targetFile, byte[] content)
    {
        try
        {
            QMFileUtil.CreateDirectoryForFile(targetFile);
            QMFileUtil.Write(() => File.WriteAllBytes(targetFile + ".part", content));
            File.Move(targetFile + ".part", targetFile, overwrite: true);
            return null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return TransportErrors.New(CodeOf(e), e.Message);
        }
    }

    public static string CodeOf(Exception writing) => QMFileUtil.IsDiskFull(writing) ? DiskFull : NotWritten;

    /// <summary>Whether the error is a problem of this device's disk, not of the download.</summary>
    public static bool IsOfDisk(string? errorCode) => errorCode is DiskFull or NotWritten;
}

/// <summary>Asks one host after the other for a file. The next file is requested from the host that had the last one.</summary>
/// <param name="hosts">The hosts, which can also be folders. Without any, only built-in files are available.</param>
public sealed class FileWebRequester(IReadOnlyList<string> hosts) : IFileRequester
{
    private const int SilenceMs = 8000;

    private readonly List<(ITransportCall Call, Action<TransportAnswer> Done)> _running = [];
    private int _host;

    public bool IsBusy => _running.Count > 0;
    public bool HasHosts => hosts.Count > 0;

    public void Request(string path, string? targetFile, int timeoutMs, Action<byte[]?, Error?> done)
    {
        if (!ContentFileNames.IsSafe(path))
        {
            QMLogger.LogError($"The content host was not asked for a file with the name '{path}'");
            done(null, TransportErrors.New(ContentFileNames.Refused));
            return;
        }
        if (!HasHosts)
        {
            done(null, TransportErrors.New(TransportErrors.Unreachable));
            return;
        }
        Ask(_host, hosts.Count - 1);

        void Ask(int host, int others) => RequestFrom(hosts[host], path, targetFile, timeoutMs, (bytes, error) =>
        {
            // Another host can't solve a problem of this disk.
            if (error is null || ContentFileNames.IsOfDisk(error.errorCode))
            {
                done(bytes, error);
                return;
            }
            var next = (host + 1) % hosts.Count;
            if (_host == host) _host = next;
            if (others > 0) Ask(next, others - 1);
            else done(null, error);
        });
    }

    private void RequestFrom(string host, string path, string? targetFile, int timeoutMs, Action<byte[]?, Error?> done)
    {
        if (Directory.Exists(host))
        {
            new MockFileWebRequester(host, diskFullChance: 0).Request(path, targetFile, timeoutMs, done);
            return;
        }
        var url = ContentHost.GetUrl(host, path);
        _running.Add((ServerTransport.For(url, null).Send(new("GET", url, new Dictionary<string, string>(), null, timeoutMs, SilenceMs)), answer =>
        {
            if (answer.StatusCode is < 200 or > 299)
                done(null, TransportErrors.New(answer.TimedOut ? TransportErrors.ClientTimeout : answer.StatusCode == 0 ? TransportErrors.Unreachable : TransportErrors.Http + answer.StatusCode, url));
            else if (targetFile is null) done(answer.Body, null);
            else done(null, ContentFileNames.Save(targetFile, answer.Body));
        }));
    }

    public void Update()
    {
        for (int i = 0, count = _running.Count; i < count; i++)
        {
            var (call, done) = _running[i];
            if (call.TakeAnswer() is not { } answer) continue;
            _running.RemoveAt(i--);
            count--;
            done(answer);
        }
    }
}

/// <summary>Reads the files from a folder. For tests the disk is sometimes full.</summary>
/// <param name="diskFullChance">The probability from 0 to 1.</param>
public sealed class MockFileWebRequester(string sourceFolder, double diskFullChance) : IFileRequester
{
    public void Request(string path, string? targetFile, int timeoutMs, Action<byte[]?, Error?> done)
    {
        var source = Path.Combine(sourceFolder, path);
        if (!ContentFileNames.IsSafe(path) || !File.Exists(source)) done(null, TransportErrors.New(TransportErrors.Http + 404));
        else if (targetFile is null) done(File.ReadAllBytes(source), null);
        else done(null, Random.Shared.NextDouble() < diskFullChance ? TransportErrors.New(ContentFileNames.DiskFull) : ContentFileNames.Save(targetFile, File.ReadAllBytes(source)));
    }

    public void Update() { }
}

/// <summary>Downloads files in order, some of them at the same time, and repeats failed downloads.</summary>
/// <param name="now">Returns the seconds since a fixed moment.</param>
public sealed class QueuedFileDownloader(IFileRequester requester, Func<double>? now = null)
{
    private const int MostAtOnce = 4, MostTriesInForeground = 5, TimeoutMs = 60_000;
    private static readonly int[] _pauses = [1, 2, 5, 10, 30];

    private readonly Func<double> _now = now ?? (() => Environment.TickCount64 / 1000.0);
    private readonly List<Download> _downloads = [];

    private sealed class Download(string path, string? targetFile)
    {
        public readonly string Path = path;
        public readonly string? TargetFile = targetFile;
        public byte[]? Content;
        public Action<Error?>? Done;
        public Action<double>? Progress;
        public bool IsForeground, IsRunning;
        public int Failures;
        public double Next;
    }

    public bool IsBusy => _downloads.Count > 0;

    /// <param name="foreground">Whether a player is waiting. Then the file comes before others, and an error ends the download.</param>
    /// <param name="progress">Called with the progress from 0 to 1.</param>
    public void Enqueue(string path, string targetFile, bool foreground, Action<Error?>? done, Action<double>? progress = null)
    {
        var download = _downloads.Find(it => it.TargetFile == targetFile);
        if (download is null) _downloads.Add(download = new(path, targetFile));
        download.Done += done;
        download.Progress += progress;
        download.IsForeground |= foreground;
    }

    /// <summary>Downloads a file as bytes, which the caller stores himself.</summary>
    /// <inheritdoc cref="Enqueue"/>
    public void Fetch(string path, bool foreground, Action<byte[]?, Error?> done)
    {
        Download download = new(path, null) { IsForeground = foreground };
        download.Done = error => done(download.Content, error);
        _downloads.Add(download);
    }

    public void CancelAllDownloads()
    {
        var cancelled = _downloads.ToArray();
        _downloads.Clear();
        foreach (var download in cancelled) download.Done?.Invoke(TransportErrors.New(ContentFileNames.Cancelled));
    }

    public void Update()
    {
        requester.Update();
        while (_downloads.Count(it => it.IsRunning) < MostAtOnce && _downloads.Where(it => !it.IsRunning && it.Next <= _now()).OrderByDescending(it => it.IsForeground).FirstOrDefault() is { } next)
        {
            next.IsRunning = true;
            next.Progress?.Invoke(0);
            requester.Request(next.Path, next.TargetFile, TimeoutMs, (content, error) =>
            {
                next.Content = content;
                End(next, error);
            });
        }
    }

    private void End(Download download, Error? error)
    {
        download.IsRunning = false;
        if (!_downloads.Contains(download)) return;
        // Without hosts a later attempt would be useless.
        var isFinal = error is null || !requester.HasHosts || ContentFileNames.IsOfDisk(error.errorCode) || error.errorCode == ContentFileNames.Refused || download.IsForeground && download.Failures + 1 >= MostTriesInForeground;
        if (!isFinal)
        {
            download.Next = _now() + _pauses.GetCapped(download.Failures++);
            return;
        }
        _downloads.Remove(download);
        if (error is null) download.Progress?.Invoke(1);
        download.Done?.Invoke(error);
    }
}
