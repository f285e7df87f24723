/*
 * Finds the logs of one player that contain a battle, downloads them and offers each battle for
 * playing. OnLoadUserState asks for the list and then for each matching log; the text goes through
 * GetReplayText and the deserialiser into _replays, from which Elements makes its rows. The
 * callbacks compare their number with _question, so a new request makes the earlier ones
 * ineffective.
 */
using System.Globalization;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>A battle from the log of a player.</summary>
public sealed record ReplayLog(ReplayDeserializationResult deserializedReplay, DateTime? dateTime);

/// <summary>Downloads the battles that players' games have sent to the server, so that they can be played here. It needs an administrator's key.</summary>
public sealed class LiveLogsMenu : DebugPanel
{
    private const string WithReplay = "REPLAY";

    private readonly List<ReplayLog> _replays = [];
    private string _userId = "", _status = "";

    /// <summary>The number of the last request; answers to earlier ones are dropped.</summary>
    private int _question;

    public override string Name => "Battles of players";
    public override int Order => 9;
    public override bool IsThere => PlayerTemplateService.IsAvailable && !IsInBattle;

    /// <summary>
    /// A recording that could be read becomes a button that plays it; one that could not becomes a
    /// line with its date and the error.
    /// </summary>
    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugInput("User id", () => _userId, text => _userId = text), new DebugButton("Paste the id", () => _userId = Devices.Clipboard.Trim()),
        new DebugButton("Bring the battles", OnLoadUserState), new DebugText(() => _status),
        .. _replays.Select(log => log.deserializedReplay.Replay is { } replay
            ? (DebugElement)new DebugButton(NameOf(log, replay), () => ReportsPanel.Play(Menus, replay)) : new DebugText(() => $"{Write(log.dateTime)}: {log.deserializedReplay.Error}")),
    ];

    private void OnLoadUserState()
    {
        // A blank id changes nothing: the earlier battles stay, and a running request goes on.
        if (_userId.Trim() is not { Length: > 0 } user) return;
        var question = ++_question;
        _replays.Clear();
        _status = "Refreshing...";
        PlayerTemplateService.ListClientLogs(user, (answer, error) =>
        {
            if (question != _question) return;
            // Needs an id, without which nothing can be downloaded, and an errorType that contains
            // "REPLAY" in capitals. A missing answer gives an empty list.
            var logs = answer?.logs.FindAll(log => log is { id: not null } && log.errorType?.Contains(WithReplay, StringComparison.Ordinal) == true) ?? [];
            var left = logs.Count;
            // With logs to fetch, "Refreshing..." stays until the last download has answered.
            _status = error != null ? "Failed to list live logs!" : left == 0 ? "No replay found" : _status;
            foreach (var log in logs)
                PlayerTemplateService.DownloadClientLog(log.id!, (text, problem) =>
                {
                    if (question != _question) return;
                    // Battles are added as their downloads arrive, which need not be the order of
                    // the list.
                    if (GetReplayText(text) is { } replay) _replays.Add(new(ReplaySerializer.DeserializeReplay(replay), log.GetLogDate()));
                    else if (problem == null) QMLogger.LogDebug("Replay text not found");
                    // Failed downloads and logs without a recording count as well, so they can't
                    // hold up the end. With 3 logs, left goes 2, 1, 0, and the third answer
                    // redraws the panel.
                    if (--left > 0) return;
                    _status = "";
                    ShowAnew();
                });
        });
    }

    /// <summary>Returns the recording in a log, without the first line, which describes the game; null without a recording.</summary>
    internal static string? GetReplayText(string? log)
    {
        // A log of "{...}", "AB" and "CD" on three lines gives "ABCD": the first line is cut off
        // and the others are joined without their breaks. If nothing follows the "{...}" line, the
        // result is null.
        var text = log ?? "";
        if (text.StartsWith('{')) text = text.IndexOf('\n') is >= 0 and var end ? text[(end + 1)..] : "";
        text = string.Concat(text.Split('\n', '\r')).Trim();
        return text == "" ? null : text;
    }

    private static string NameOf(ReplayLog log, Replay replay) => $"{Write(log.dateTime)} {replay.MetaData?.Mode} {replay.MetaData?.GameVersion} {replay.MetaData?.Data} Actions: {replay.Messages.Count}";
    private static string Write(DateTime? time) => time?.ToString("G", CultureInfo.InvariantCulture) ?? "";
}
