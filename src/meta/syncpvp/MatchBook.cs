using System.Security.Cryptography;
using System.Text;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>
/// The matches of the last day: who played, and how they ended. Players who did not hear the end ask for it later, even if the service was restarted since.
/// </summary>
/// <param name="path">The file; null to keep the book in memory only.</param>
public sealed class MatchBook(IKalnLogger logger, string? path = null, TimeProvider? timeProvider = null)
{
    /// <param name="Players">The secret of each player, which is not stored itself; null for a game that has none.</param>
    /// <param name="End">Null while the match goes on.</param>
    private sealed record Entry(DateTime Since, Dictionary<string, string?> Players, GameEndedPayloadDto? End = null);

    public static readonly TimeSpan KeepsFor = TimeSpan.FromDays(1);

    private readonly SteadyClock _time = timeProvider is null ? TimeManager.Steady : new(timeProvider);
    private readonly Dictionary<string, Entry> _matches = Read(path, logger);

    /// <summary>Makes a text by which a secret is known again, but which does not tell it.</summary>
    public static string Seal(string secret) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(secret)));

    /// <param name="players">The players with their sealed secrets.</param>
    public void Begin(string matchId, Dictionary<string, string?> players)
    {
        foreach (var old in _matches.Where(it => _time.UtcNow - it.Value.Since > KeepsFor).Select(it => it.Key).ToList()) _matches.Remove(old);
        Write(matchId, new(_time.UtcNow, players));
    }

    /// <summary>Notes how a match has ended. When this returns, the end is on the disk and may be told.</summary>
    public void End(string matchId, GameEndedPayloadDto end)
    {
        if (_matches.TryGetValue(matchId, out var match)) Write(matchId, match with { Since = _time.UtcNow, End = end });
    }

    /// <summary>Returns how a match ended for a player. A match that is unknown, or that was running when the service ended, was called off.</summary>
    public GameEndedPayloadDto GetEnd(string? matchId, string userId) =>
        matchId != null && _matches.GetValueOrDefault(matchId) is { End: { } end } match && match.Players.ContainsKey(userId) ? end : new() { endReason = GameEndedReason.Aborted };

    /// <summary>Returns the sealed secret of a player; null if it is not known.</summary>
    public string? GetSecret(string userId) => _matches.Values.Select(match => match.Players.GetValueOrDefault(userId)).FirstOrDefault(secret => secret != null);

    private void Write(string matchId, Entry match)
    {
        _matches[matchId] = match;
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
            logger.Log($"Match {matchId} could not be saved: {e.Message}", LogTopic.SyncPvp, LogLevel.Error);
        }
    }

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
