using System.Globalization;
using System.Text;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

public enum ReportType { Bug = 0, BattleBug = 1, Improvement = 2 }

/// <summary>A tester's report about the game.</summary>
/// <param name="Severity">The severity of a mistake; "" for improvements.</param>
/// <param name="Owner">The team that is responsible.</param>
public sealed record Report(ReportType Type, string Title, string Description = "", string Severity = "", string Owner = "", string Reporter = "")
{
    /// <summary>The state of the game, from <see cref="DebugData"/>.</summary>
    public string DebugText { get; init; } = "";
    public Texture? Screenshot { get; init; }
    public string? Replay { get; init; }

    /// <summary>The player's state, so that a developer can continue from there; null if it was not wanted.</summary>
    public string? PlayerState { get; init; }

    /// <summary>Further words by which the report can be found.</summary>
    public IReadOnlyList<string> Tags { get; init; } = [];
}

/// <summary>A saved report.</summary>
/// <param name="Replay">The recording of the battle; null without one.</param>
/// <param name="PlayerState">The player's state; null if it was not wanted.</param>
public sealed record KeptReport(string Folder, string Title, string? Replay, string? PlayerState);

/// <summary>Saves reports on this device, each in a folder with all its files, so that it can be passed on as a whole. There is no service that receives them.</summary>
public static class ReportingTool
{
    public const string ReporterKey = "ReportsPopup_Reporter_Name_String";

    /// <summary>The text in place of a recording if there is none.</summary>
    public const string NoReplay = "[no_replay]";

    private const string Text = "report.md", Screenshot = "screenshot.jpg", Replay = "replay.txt", PlayerState = "player.json", Logs = "logs";
    private const int LongestName = 100;
    private const long LongestLog = 4 << 20;

    public static string Folder => SaveLoad.fullFilenameResolver.GetFullFilename("reports");

    /// <summary>Returns the name of the last reporter, who will probably write the next report as well.</summary>
    public static string GetReporterDisplay() => Preferences.Get(ReporterKey) ?? "";
    public static void SaveReporterName(string displayName) => Preferences.Set(ReporterKey, displayName);

    /// <param name="onFinished">Called with the error or the folder.</param>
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
            // An incomplete report would be taken for a complete one, so it is deleted.
            if (folder != null) TryDelete(folder);
            onFinished(e.Message, null);
            return;
        }
        // If there is a server, its developers get the logs before they have the report.
        if (Globals.Get()?.gameServices is { logUploadManager: { } uploads } services)
        {
            services.crashLogManager?.UploadLogs(report.Title, LogMetadata.UploadType.Manual);
            uploads.UploadUserProgression();
            uploads.UploadClientLogs(report.Title);
        }
        onFinished(null, folder);

        void Write(string name, string text) => System.IO.File.WriteAllText(Path.Combine(folder, name), text);
    }

    /// <summary>Reports a mistake in a battle that was played without showing it.</summary>
    /// <param name="context">The tool that played the battle.</param>
    /// <param name="extraData">Further information about the mistake.</param>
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

    /// <summary>Returns the state of the game. Without a player, only the device is described.</summary>
    internal static string CreateDebugString() => Globals.Get()?.menuSystems is { Campaign.Player: { } local } menus
        ? new DebugData(local.Services, menus.Player, local.Data, menus.Settings, new()).GetDebugString() : DebugData.GetStaticDebugString();

    /// <summary>Returns the saved reports, the latest first.</summary>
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
            // The log may be open for writing. Only its end is copied, as the latest lines matter most.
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
