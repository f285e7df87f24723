/*
 * Wraps the transport to the server, so that a test can replace answers on their way back. Stand
 * gives a line whose calls send each request on at once; only when the game takes the answer do
 * the mood and the sayings decide what it gets. Both are read anew each time, so a change also
 * reaches calls that are still waiting.
 */
using System.Text;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

public enum ServerMood
{
    Answers,
    /// <summary>The server refuses all requests.</summary>
    Refuses,
    /// <summary>The connection works, but there is no answer until the game stops waiting.</summary>
    IsSilent,
    IsAway,
}

/// <summary>Stands between a made-up player and the server, and can answer worse than the real one.</summary>
public sealed class MadeUpServer
{
    public const string Reason = "made_up";

    public ServerMood Mood { get; set; }

    /// <summary>The events to which the mood applies; all others are answered as usual. Null for all events.</summary>
    public IReadOnlyList<string>? Events { get; set; }

    /// <summary>The answers to events of these types, in place of the server's own.</summary>
    public Dictionary<string, object> Sayings { get; } = [];

    public IServerTransport Stand(IServerTransport server) => new Line(this, server);

    private TransportAnswer? Answer(TransportRequest request, Func<TransportAnswer?> ask)
    {
        // A request without a body passes through in any mood, as it names no events to check.
        if (request.Body is null || Mood == ServerMood.Answers && Sayings.Count == 0) return ask();
        var asked = JObject.Parse(request.Headers.GetValueOrDefault("Content-Encoding") == "gzip" ? ZipUtil.GzipDecompress(request.Body) : Encoding.UTF8.GetString(request.Body));
        // A body without a list of events counts as a single event, so that both forms are checked
        // alike.
        var events = asked["events"] as JArray ?? [asked];
        // One matching event puts the mood on the whole batch: with Events set to "a", a batch of
        // "a" and "b" is refused entirely.
        if (Mood == ServerMood.Answers || Events != null && !events.Any(it => Events.Contains((string?)it["type"]))) return Say(events, ask());
        if (Mood == ServerMood.IsAway) return TransportAnswer.Unreachable;
        if (Mood == ServerMood.IsSilent) return null;
        Error error = new() { errorCode = Reason, message = Reason };
        // The refusal has status 200, as the error lies in the body: one for a single request, or
        // a failed result under each event's id.
        return Write(asked["events"] == null ? new { error } : new EventBatchResponseDto
        {
            results = [.. events.Select(it => new GameEventResult { id = (string?)it["id"], status = GameEventResult.Failed, error = error, skipLogUpload = true })],
        });
    }

    private TransportAnswer? Say(JArray events, TransportAnswer? answer)
    {
        // Results are matched by id, so the ids of these events must differ, or ToDictionary
        // throws.
        var said = events.Where(it => Sayings.ContainsKey((string?)it["type"] ?? "")).ToDictionary(it => (string?)it["id"] ?? "", it => Sayings[(string)it["type"]!]);
        if (answer is not { StatusCode: 200 } || said.Count == 0) return answer;
        var batch = JObject.Parse(Encoding.UTF8.GetString(answer.Body));
        foreach (var result in batch["results"] ?? new JArray())
            if (said.TryGetValue((string?)result["id"] ?? "", out var saying)) (result["status"], result["data"], result["error"]) = (GameEventResult.Ok, ServerJson.ToToken(saying), null);
        return Write(batch);
    }

    private static TransportAnswer Write(object answer) => new(200, Encoding.UTF8.GetBytes(ServerJson.ToText(answer)));

    private sealed class Line(MadeUpServer mood, IServerTransport server) : IServerTransport
    {
        public IMessageSocket OpenSocket(string url, IReadOnlyDictionary<string, string> headers) => server.OpenSocket(url, headers);
        public ITransportCall Send(TransportRequest request) => new Call(mood, request, server.Send(request));
    }

    private sealed class Call(MadeUpServer mood, TransportRequest request, ITransportCall call) : ITransportCall
    {
        private bool _isOver;

        public TransportAnswer? TakeAnswer() => _isOver ? TransportAnswer.Late : mood.Answer(request, call.TakeAnswer);

        public void ForceTimeout()
        {
            // From now on TakeAnswer returns Late, even if the mood is silent or the server has
            // answered.
            _isOver = true;
            call.ForceTimeout();
        }
    }
}
