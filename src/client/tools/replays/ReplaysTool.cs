using System.Collections;

namespace KalnClient;

/// <summary>The recordings that a service keeps of a player's battles.</summary>
public class ReplayListResponseDto
{
    /// <summary>"ready" when the lists are complete.</summary>
    public string? status;
    public List<ReplaySectionDto>? data;
}

public class ReplaySectionDto
{
    public string? name;
    public List<ReplayDataDto>? replays;
}

public class ReplayDataDto
{
    public string? replayId, url, datetime;
}

/// <param name="category">The name of its section.</param>
public readonly record struct ReplayDataWithCategory(ReplayDataDto replay, string? category);

/// <summary>
/// Asks the service for recordings. No such service belongs to a game that runs without a server, so the answer is that of one that keeps nothing.
/// </summary>
public static class ReplaysTool
{
    /// <param name="onLoaded">Gets an error or the lists.</param>
    /// <returns>A routine that the caller starts.</returns>
    public static IEnumerator LoadReplays(string userId, string environmentId, Action<string?, ReplayListResponseDto?> onLoaded)
    {
        yield return null;
        onLoaded(null, new() { status = "ready", data = [] });
    }

    /// <param name="onLoaded">Gets an error or the recording.</param>
    public static void LoadReplay(string replayId, string environmentId, Action<string?, string> onLoaded) => onLoaded("NOT_FOUND", "");
}
