using System.Globalization;
using System.Text;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

public enum ReportType { Bug = 0, BattleBug = 1, Improvement = 2 }

/// <summary>What somebody who tries out the game has found.</summary>
/// <param name="Severity">Improvements have none.</param>
/// <param name="Owner">Whose work it concerns.</param>
public sealed record Report(ReportType Type, string Title, string Description = "", string Severity = "", string Owner = "", string Reporter = "")
{
    /// <summary>How the game was, from <see cref="DebugData"/>.</summary>
    public string DebugText { get; init; } = "";
    public Texture? Screenshot { get; init; }
    public string? Replay { get; init; }

    /// <summary>To go on from where it happened.</summary>
    public string? PlayerState { get; init; }

    /// <summary>What else it can be found by.</summary>
    public IReadOnlyList<string> Tags { get; init; } = [];
}

/// <summary>A report that was kept.</summary>
/// <param name="Replay">None when no battle belongs to it.</param>
/// <param name="PlayerState">None when it was not wanted.</param>
public sealed record KeptReport(string Folder, string Title, string? Replay, string? PlayerState);

/// <summary>Keeps reports on this device, each in a folder with all that belongs to it, so that it can be handed on whole. There is no service that takes them.</summary>
public static class ReportingTool
{
    public const string ReporterKey = "ReportsPopup_Reporter_Name_String";

    /// <summary>Stands for the recording of a battle that has none.</summary>
    public const string NoReplay = "[no_replay]";

    private const string Text = "report.md", Screenshot = "screenshot.jpg", Replay = "replay.txt", PlayerState = "player.json", Logs = "logs";
    private const int LongestName = 100;
    private const long LongestLog = 4 << 20;

    public static string Folder => SaveLoad.fullFilenameResolver.GetFullFilename("reports");

    /// <summary>Whoever reported last will be the next one, too.</summary>
    public static string GetReporterDisplay() => Preferences.Get(ReporterKey) ?? "";
    public static void SaveReporterName(string displayName) => Preferences.Set(ReporterKey, displayName);

    /// <param name="onFinished">Gets what went wrong, or else the folder.</param>
    public static void File(Report report, Action<string?, string?> onFinished)
    {
        string? folder = null;
        try
        {
            folder = MakeFolder(report.Title);
            Write(Text, Describe(report));
            if (report.Screenshot is { } picture) System.IO.File.WriteAllBytes(Path.Combine(folder, Screenshot), picture.Encode(jpeg: true));
            if (!string.IsNullOrEmpty(report.Replay)) Write(Replay, report.Replay);
            if (report.PlayerState is { } state) Write(PlayerState, state);
            CopyLogs(Path.Combine(folder, Logs));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // Half a report would be taken for a whole one.
            if (folder != null) TryDelete(folder);
            onFinished(e.Message, null);
            return;
        }
        // Where there is a server, its developers can begin to look before they have the rest.
        if (Globals.Get()?.gameServices is { logUploadManager: { } uploads } services)
        {
            services.crashLogManager?.UploadLogs(report.Title, LogMetadata.UploadType.Manual);
            uploads.UploadUserProgression();
            uploads.UploadClientLogs(report.Title);
        }
        onFinished(null, folder);

        void Write(string name, string text) => System.IO.File.WriteAllText(Path.Combine(folder, name), text);
    }

    /// <summary>Something went wrong in a battle that nobody watched.</summary>
    /// <param name="context">Who played it.</param>
    /// <param name="extraData">What is known of the fault.</param>
    public static void ReportBattleBugWithReplay(
        string? replay, string context, GameMode? gameMode, Exception? exception, string? testName = null, List<string>? additionalTags = null, string? extraData = null)
    {
        var description = $"**Error**\n{extraData}{(exception is KalnCrashReportError error ? $"\n{error.GetExtraInfo()}" : "")}\n{(testName == null ? "" : $"\n**Test name**\n{testName}\n")}\n**Info**";
        File(new(ReportType.BattleBug, $"Battle Bug: {context} {gameMode} [{DateTime.Now.ToString("g", CultureInfo.InvariantCulture)}] {exception?.Message.Split('\n')[0]}", description)
        {
            DebugText = CreateDebugString(), Replay = replay, Tags = [.. additionalTags ?? [], "Battle Logic"],
        }, static (error, _) =>
        {
            if (error != null) QMLogger.LogError($"[ReportingTool] Battle report upload failed! {error}");
        });
    }

    /// <summary>How the game is now. Tools that run without a player only know the device.</summary>
    internal static string CreateDebugString() => Globals.Get()?.menuSystems is { Campaign.Player: { } local } menus
        ? new DebugData(local.Services, menus.Player, local.Data, menus.Settings, new()).GetDebugString() : DebugData.GetStaticDebugString();

    /// <summary>The latest first.</summary>
    public static List<KeptReport> List()
    {
        if (!Directory.Exists(Folder)) return [];
        return [.. Directory.GetDirectories(Folder).Where(it => System.IO.File.Exists(Path.Combine(it, Text))).OrderDescending(StringComparer.Ordinal).Select(it =>
        {
            return new KeptReport(it, Path.GetFileName(it), Find(Replay) is { } replay && new FileInfo(replay).Length != NoReplay.Length ? replay : null, Find(PlayerState));

            string? Find(string name) => Path.Combine(it, name) is var path && System.IO.File.Exists(path) ? path : null;
        })];
    }

    private static string MakeFolder(string title)
    {
        var words = string.Join(' ', new string([.. title.Select(letter => char.IsLetterOrDigit(letter) || letter == '-' ? letter : ' ')]).Split(' ', StringSplitOptions.RemoveEmptyEntries));
        var name = $"{TimeManager.CurrentClientTimeUtcNoTimeTravel().ToString("yyyy-MM-dd HH-mm-ss", CultureInfo.InvariantCulture)} {(words.Length > LongestName ? words[..LongestName] : words)}".TrimEnd();
        var folder = Path.Combine(Folder, name);
        for (var i = 2; Directory.Exists(folder); i++) folder = Path.Combine(Folder, $"{name} {i}");
        Directory.CreateDirectory(folder);
        return folder;
    }

    private static string Describe(Report report)
    {
        StringBuilder text = new();
        text.Append("# ").Append(report.Title).Append("\n\n");
        foreach (var (name, value) in ((string, string)[])[("Kind", $"{report.Type}"), ("Severity", report.Severity), ("Area", report.Owner), ("Tags", string.Join(", ", report.Tags)), ("Created by", report.Reporter)])
            if (value != "") text.Append("- **").Append(name).Append(":** ").Append(value).Append('\n');
        if (report.Description != "") text.Append('\n').Append(report.Description).Append('\n');
        if (report.DebugText != "") text.Append("\n```\n").Append(report.DebugText).Append("\n```\n");
        return text.ToString();
    }

    private static void CopyLogs(string to)
    {
        if (!Directory.Exists(FilePaths.LogsPath())) return;
        foreach (var path in Directory.GetFiles(FilePaths.LogsPath()))
        {
            // Somebody may be writing it. What happened last matters.
            using FileStream from = new(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
            if (from.Length > LongestLog) from.Position = from.Length - LongestLog;
            Directory.CreateDirectory(to);
            using var copy = System.IO.File.Create(Path.Combine(to, Path.GetFileName(path)));
            from.CopyTo(copy);
        }
    }

    private static void TryDelete(string folder)
    {
        try
        {
            Directory.Delete(folder, recursive: true);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogWarning($"{folder} could not be removed: {e.Message}");
        }
    }
}
