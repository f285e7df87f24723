using System.Collections;
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The service's recordings of a player's battles.</summary>
public class ReplayListResponseDto
{
    /// <summary>"ready" if the lists are complete.</summary>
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

/// <param name="category">The name of the list that the recording is in.</param>
public readonly record struct ReplayDataWithCategory(ReplayDataDto replay, string? category);

/// <summary>Asks the service for recordings. Without a service, the lists stay empty.</summary>
public static class ReplaysTool
{
    private const float SecondsBetweenQuestions = 1;

    /// <summary>The error if there is no such service.</summary>
    public const string NotAvailable = "NOT_AVAILABLE";

    private static WebSender? _sender;
    private static string? _authentication;

    /// <summary>Has to be called before the first request.</summary>
    /// <param name="sender">Sends the requests; null without a connection.</param>
    /// <param name="authentication">The key to the service, in the form in which it is sent.</param>
    public static void Init(WebSender? sender, string? authentication) => (_sender, _authentication) = (sender, authentication);

    /// <param name="onLoaded">Called with an error or the lists.</param>
    /// <returns>A routine that the caller has to run. It repeats the request until the lists are complete.</returns>
    public static IEnumerator LoadReplays(string userId, string environmentId, Action<string?, ReplayListResponseDto?>? onLoaded)
    {
        if (_sender is not { } sender || GetAddress(environmentId) is not { } address)
        {
            yield return null;
            onLoaded?.Invoke(NotAvailable, null);
            yield break;
        }
        while (true)
        {
            var (isAnswered, problem, lists) = (false, (string?)null, (ReplayListResponseDto?)null);
            sender.Get<ReplayListResponseDto>(
                $"{address}/replays/{Uri.EscapeDataString(userId)}", (answer, error) => (isAnswered, problem, lists) = (true, TransportErrors.IsEmptyAnswer(error) ? null : GetText(error), answer), CreateHeaders(),
                responseLogLevel: ResponseLogLevel.Full);
            while (!isAnswered) yield return null;
            if (problem != null || lists?.status == "ready")
            {
                onLoaded?.Invoke(problem, lists);
                yield break;
            }
            KalnViewLogger.Log($"Replays not ready: {lists?.status}", LogTopic.Replay, LogLevel.Info);
            yield return new WaitSeconds(SecondsBetweenQuestions);
        }
    }

    /// <param name="onLoaded">Called with an error or the recording.</param>
    public static void LoadReplay(string replayId, string environmentId, Action<string?, string>? onLoaded)
    {
        if (_sender is not { } sender || GetAddress(environmentId) is not { } address) onLoaded?.Invoke(NotAvailable, "");
        else sender.GetRawResponse($"{address}/replays/replay/{Uri.EscapeDataString(replayId)}", (text, error) => onLoaded?.Invoke(GetText(error), error == null ? text ?? "" : ""), CreateHeaders());
    }

    /// <returns>Null without a service, or if the key could be read on the way to it.</returns>
    private static string? GetAddress(string environmentId) =>
        BuildSettings.Current.replayServiceUrl is { Length: > 0 } url && !string.IsNullOrEmpty(_authentication)
        && url.Replace("{ENVIRONMENT}", environmentId, StringComparison.Ordinal).TrimEnd('/') is var address && SafeAddress.IsSafe(address) ? address : null;

    private static Dictionary<string, string> CreateHeaders() => new() { ["Authorization"] = "Basic " + _authentication };

    private static string? GetText(Error? error) => error == null ? null : string.IsNullOrEmpty(error.message) ? error.errorCode ?? "" : error.message;
}
