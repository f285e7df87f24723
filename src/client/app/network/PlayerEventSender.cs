using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>Sends requests that don't use the queue of game events. Each one is sent alone and repeated only for a short time.</summary>
public sealed class PlayerEventSender(WebSender webSender, IKalnServiceEndpointData endpointData, IClientSaveData clientSaveData)
{
    public const string InvalidSession = "invalid_session";
    private const int TimeoutMs = 8000;
    private static readonly double[] _pauses = [1, 2, 5];

    /// <summary>The fields that must not appear in a log.</summary>
    private static readonly string[] _secrets = ["clientSecret", "jwtToken", "signature", "playerId", "displayName", "code", "password", "authCode", "progress"];

    private readonly List<Repeat> _repeats = [];
    private double _now;

    /// <param name="LostSession">The session that was lost. The request is repeated as soon as there is another one.</param>
    private sealed record Repeat(double At, Error LastError, Action Send, Action<Error> GiveUp, string? LostSession = null);

    public string SessionId { get; internal set; } = "";

    /// <summary>The session that the server no longer knows while a request is waiting for a new one; null without one.</summary>
    internal string? LostSession => _repeats.Find(repeat => repeat.LostSession is not null)?.LostSession;

    /// <summary>Raised when a request has failed after all attempts.</summary>
    public event Action<Error>? onFailed;

    /// <summary>Sends a request, and repeats it if there is no answer.</summary>
    public void Send<T>(string type, object body, EventCallback<T>? callback, bool isCheat = false) where T : class => Send<T>(type, body, (answer, error) =>
    {
        if (error is not null) onFailed?.Invoke(error);
        callback?.Invoke(answer, error);
    }, isCheat, 0, NewId(), renewsSession: true);

    /// <summary>Sends a request once, for callers that repeat it themselves.</summary>
    public void SendOnce<T>(string type, object body, EventCallback<T>? callback) where T : class => Send(type, body, callback, false, _pauses.Length, NewId(), renewsSession: false);

    /// <summary>Cancels all repetitions. Their callbacks get the last error.</summary>
    public void StopAllRetries()
    {
        var waiting = _repeats.ToArray();
        _repeats.Clear();
        foreach (var repeat in waiting) repeat.GiveUp(repeat.LastError);
    }

    /// <param name="now">The seconds since a fixed moment.</param>
    public void Update(double now)
    {
        _now = now;
        for (int i = 0, count = _repeats.Count; i < count; i++)
        {
            var repeat = _repeats[i];
            if (now < repeat.At && (repeat.LostSession ?? SessionId) == SessionId) continue;
            _repeats.RemoveAt(i--);
            count--;
            repeat.Send();
        }
    }

    private static string NewId() => Guid.NewGuid().ToString();

    /// <param name="id">The ID, which is the same for all repetitions. The server may already have handled the request if only its answer was lost.</param>
    /// <param name="renewsSession">Whether a new session is requested after an error. This is done only once, because the error may have another reason.</param>
    private void Send<T>(string type, object body, EventCallback<T>? callback, bool isCheat, int tries, string id, bool renewsSession) where T : class
    {
        var (data, session) = (ServerJson.ToToken(body), SessionId);
        QMLogger.LogDebug($"{type} {Blank(data)}", CommonLogCategory.Network);
        JObject request = new() { ["id"] = id, ["type"] = type, ["userId"] = clientSaveData.GetUserData().userId, ["sessionId"] = session, ["isCheat"] = isCheat, ["data"] = data };
        webSender.Post<PlayerEventAnswer>(endpointData.PlayerEvents, ServerJson.ToText(request), (answer, error) =>
        {
            if (TransportErrors.IsWithoutAnswer(error) && tries < _pauses.Length)
            {
                _repeats.Add(new(_now + _pauses[tries], error!, () => Send(type, data, callback, isCheat, tries + 1, id, renewsSession), last => callback?.Invoke(null, last)));
                return;
            }
            T? record = null;
            error ??= answer!.error is { } refusal ? TransportErrors.Hide(refusal) : null;
            if (renewsSession && error?.errorCode == InvalidSession)
            {
                _repeats.Add(new(
                    _now + TimeoutMs / 1000.0, error, () => Send(type, data, callback, isCheat, tries, id, renewsSession: false), last => callback?.Invoke(null, last), session));
                return;
            }
            if (error is null)
            {
                try
                {
                    record = (answer!.data ?? new JObject()).ToObject<T>(ServerJson.Serializer);
                }
                catch (Exception e) when (ServerJson.IsUnreadable(e))
                {
                    error = TransportErrors.New(TransportErrors.InvalidResponse, e.Message);
                }
            }
            callback?.Invoke(record, error);
        }, TimeoutMs, requestLogLevel: RequestLogLevel.Skip);
    }

    private static string Blank(JToken data)
    {
        var shown = data.DeepClone();
        foreach (var secret in (shown as JContainer)?.DescendantsAndSelf().OfType<JProperty>().Where(property => _secrets.Contains(property.Name)).ToList() ?? []) secret.Value = "…";
        return ServerJson.ToText(shown);
    }

    private sealed class PlayerEventAnswer
    {
        public JToken? data { get; set; }
        public Error? error { get; set; }
    }
}
