using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The matches of the last day and how they ended. Players who did not hear the end ask for it later, even if the service was restarted since.</summary>
/// <param name="path">The file; null to keep the book in memory only.</param>
public sealed class MatchBook(IKalnLogger logger, string? path = null, TimeProvider? timeProvider = null)
{
    private sealed record Entry(DateTime Since, List<string> UserIds, GameEndedPayloadDto? End);

    public static readonly TimeSpan KeepsFor = TimeSpan.FromDays(1);

    private readonly SteadyClock _time = timeProvider is null ? TimeManager.Steady : new(timeProvider);
    private readonly Dictionary<string, Entry> _matches = Read(path, logger);

    /// <summary>Notes how a match has ended. When this returns, the end is on the disk and may be told.</summary>
    public void Add(string matchId, IEnumerable<string> userIds, GameEndedPayloadDto end)
    {
        foreach (var old in _matches.Where(it => _time.UtcNow - it.Value.Since > KeepsFor).Select(it => it.Key).ToList()) _matches.Remove(old);
        _matches[matchId] = new(_time.UtcNow, [.. userIds], end);
        if (path == null) return;
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            AtomicFile.Write(path, stream =>
            {
                using StreamWriter writer = new(stream, leaveOpen: true);
                writer.Write(JsonConvert.SerializeObject(_matches));
            }, isPrivate: true);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            logger.Log($"The end of match {matchId} could not be saved: {e.Message}", LogTopic.SyncPvp, LogLevel.Error);
        }
    }

    /// <summary>Returns how a match ended for a player. A match that is unknown, such as one that was running when the service ended, was called off.</summary>
    public GameEndedPayloadDto GetEnd(string? matchId, string userId) =>
        matchId != null && _matches.GetValueOrDefault(matchId) is { End: { } end } match && match.UserIds.Contains(userId) ? end : new() { endReason = GameEndedReason.Aborted };

    private static Dictionary<string, Entry> Read(string? path, IKalnLogger logger)
    {
        try
        {
            if (path != null && File.Exists(path) && JsonConvert.DeserializeObject<Dictionary<string, Entry>>(File.ReadAllText(path)) is { } known) return known;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or JsonException)
        {
            logger.Log($"The ends of earlier matches cannot be read: {e.Message}", LogTopic.SyncPvp, LogLevel.Error);
        }
        return [];
    }
}
