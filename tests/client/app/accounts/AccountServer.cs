/*
 * Plays the far side of the network for the account tests. The game's requests come in through
 * Send, and Answer sorts them by address and path. Open takes the place of the browser: it checks
 * the address of the login page and issues a code, which the game fetches by polling and
 * AnswerLogin then exchanges for tokens. Tests steer it through the public switches and read the
 * lists of what was asked, opened and sent. Whatever must stay private is made by Secret, so that
 * a test can search for it.
 */
using System.Text;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient.Tests;

/// <summary>A game server, the login page of the player accounts, and the browser in which somebody uses that page. All keep to the rules, and answer with what a test wants.</summary>
internal sealed class AccountServer : IServerTransport
{
    public const string Address = "game.example.org", LoginAddress = "https://login.example.org", Redirect = $"https://{Address}/vellid/callback", Player = "player-7";

    /// <summary>
    /// Codes that have been issued and not yet used, each with the challenge and state of the page
    /// it belongs to.
    /// </summary>
    private readonly Dictionary<string, (string Challenge, string State)> _codes = [];
    private readonly HashSet<string> _refreshTokens = [];
    private int _number, _users;

    /// <summary>What somebody does on the page; none as long as it is only open.</summary>
    public bool? LogsIn = true;

    /// <summary>Nobody answers addresses that contain it.</summary>
    public string? Silent;

    /// <summary>What the game server says to a link with the account.</summary>
    public object Link = new { data = new { status = "ok" } };

    public List<string> Asked = [], Opened = [], Logs = [];
    public List<JObject> Events = [], Tracked = [];
    /// <summary>
    /// Each code, session, token, mail address and signature handed out, in order.
    /// </summary>
    public List<string> Secrets = [];

    /// <summary>
    /// While set, LOGIN is answered with no_such_user, but registering still works. Even a newly
    /// registered player cannot log in then.
    /// </summary>
    public bool HasLostPlayers;

    /// <summary>The game server refuses all that is done, with this status, and repeats it.</summary>
    public int? Refusal;

    /// <summary>Has the last word on what the game server answers.</summary>
    public Func<string, string> Distort = text => text;

    /// <summary>Each request waits until a test has had its say.</summary>
    public bool IsHeld;

    public IMessageSocket OpenSocket(string url, IReadOnlyDictionary<string, string> headers) => ServerTransport.For("offline://", null).OpenSocket(url, headers);

    /// <summary>
    /// Nothing is answered here. The work is done when the game first takes the answer, so switches
    /// set between sending and taking still count.
    /// </summary>
    public ITransportCall Send(TransportRequest request)
    {
        TransportAnswer? answer = null;
        var isLate = false;
        return Answers.Create<ITransportCall>((operation, _) =>
        {
            if (operation == nameof(ITransportCall.ForceTimeout)) isLate = true;
            if (operation != nameof(ITransportCall.TakeAnswer)) return null;
            // A late request stays late, and if it was not answered before, the server never hears
            // of it. The answer is kept after the first time, since polling again must not
            // register a user or use up a code twice. /appstart is never held back.
            return isLate ? TransportAnswer.Late : IsHeld && !request.Url.EndsWith("/appstart") ? null : answer ??= Answer(request);
        });
    }

    public void Open(string url)
    {
        Opened.Add(url);
        var query = Read(new Uri(url).Query[1..]);
        // The part before "/login?" must be the bare address, so a doubled slash from the settings
        // would fail here.
        Assert.Equal((LoginAddress, "code", "game-1", Redirect, "S256"), (url[..url.IndexOf("/login?")], query["response_type"], query["client_id"], query["redirect_uri"], query["code_challenge_method"]));
        // The code exists as soon as the page is open. Polling gives it out only once LogsIn is
        // true.
        _codes[Secret("code")] = (query["code_challenge"], query["state"]);
    }

    /// <summary>
    /// Finds the code by the state in the page's address; throws if it has been used already.
    /// </summary>
    public string CodeOf(string url) => _codes.First(it => it.Value.State == StateOf(url)).Key;
    public static string StateOf(string url) => Read(new Uri(url).Query[1..])["state"];

    private TransportAnswer Answer(TransportRequest request)
    {
        var path = new Uri(request.Url).AbsolutePath;
        // Written down before Silent is looked at, so a request that gets no answer still counts
        // as asked.
        Asked.Add(path);
        if (Silent is not null && request.Url.Contains(Silent)) return TransportAnswer.Unreachable;
        // A body may be zipped; it is unpacked here so that all below works on text.
        var body = request.Body is null ? "" : request.Headers.ContainsKey("Content-Encoding") ? ZipUtil.GzipDecompress(request.Body) : Encoding.UTF8.GetString(request.Body);
        if (request.Url.StartsWith(LoginAddress)) return AnswerLogin(path, Read(body));
        if (path.StartsWith("/vellid/longpoll/state/"))
        {
            // The path splits into "", "vellid", "longpoll", "state" and the state itself, hence
            // index 4. An unknown state gives no code.
            var (code, _) = _codes.FirstOrDefault(it => it.Value.State == path.Split('/')[4]);
            return Ok(new { status = LogsIn is null ? "MISS" : LogsIn.Value ? "HIT" : "EXPIRED", code = LogsIn == true ? code : null });
        }
        // This path, the logs and the tracking are answered before Refusal is looked at, so the
        // game can connect and report while all else is refused.
        if (path == "/appstart") return Ok(new { status = "ok", serverTime = Now() });
        if (path == "/logs")
        {
            Logs.Add(body);
            return Ok(new { });
        }
        if (path == "/tracking")
        {
            Tracked.AddRange(JObject.Parse(body)["events"]!.Cast<JObject>());
            return Ok(new { });
        }
        var sent = JObject.Parse(body);
        if (Refusal is { } status)
        {
            // Repeats address and body, both escaped and plain, to tempt the game into logging
            // them. With status 200 the refusal lies only in the body.
            Error error = new() { errorCode = "no", message = request.Url, debugMessage = $"{Uri.EscapeDataString(request.Url)} {body}" };
            return new(status, Encoding.UTF8.GetBytes(ServerJson.ToText(new { error, results = sent["events"]?.Select(it => new { id = (string)it["id"]!, status = "error", error }) })));
        }
        if (path == "/playerevents")
        {
            Events.Add(sent);
            // One event comes alone on this path. The arm for lost players has to stand before the
            // plain LOGIN, and unknown types get an empty success.
            return Ok((string)sent["type"]! switch
            {
                "REGISTER_USER" => new { data = new { userId = $"user-{++_users}" } }, "LOGIN" when HasLostPlayers => new { error = new { errorCode = "no_such_user" } },
                "LOGIN" => new { data = new { sessionId = Secret("session") } },
                "VELLID_CONNECT" or "VELLID_LOGIN" or "TRANSFER_CODE_CONNECT" or "GOOGLE_CONNECT" or "GAME_CENTER_CONNECT" => Link, _ => new { data = new { } },
            });
        }
        // All other paths carry a list of events. Each gets its own result, and a player comes
        // along only if asked for.
        Events.AddRange(sent["events"]!.Cast<JObject>());
        return Ok(new
        {
            results = sent["events"]!.Select(it => new { id = (string)it["id"]!, status = "ok" }), player = (bool)sent["getPlayer"]! ? new { timestamp = Now() } : null,
        });
    }

    /// <summary>A code counts once, and only for whoever has opened the page.</summary>
    private TransportAnswer AnswerLogin(string path, Dictionary<string, string> form)
    {
        if (path == "/oauth2/revoke") return _refreshTokens.Remove(form["token"]) ? Ok(new { }) : Refuse(form);
        var isRenewal = form["grant_type"] == "refresh_token";
        // A refresh token has to be known and can be used again. A code is taken out by the
        // look-up itself, so it is spent even when the verifier does not match the challenge.
        if (isRenewal ? !_refreshTokens.Contains(form["refresh_token"]) : !_codes.Remove(form["code"], out var login) || OAuthPkceGenerator.GetChallenge(form["code_verifier"]) != login.Challenge) return Refuse(form);
        var payload = OAuthPkceGenerator.Base64UrlEncode(Encoding.UTF8.GetBytes($$"""{"sub":"{{Player}}","email":"{{Secret("mail")}}"}"""));
        // A renewal brings no new refresh token, so the game has to keep the one it has.
        var refreshToken = isRenewal ? null : Secret("refresh");
        if (refreshToken is not null) _refreshTokens.Add(refreshToken);
        return Ok(new { access_token = Secret("access"), id_token = $"e30.{payload}.{Secret("signature")}", refresh_token = refreshToken });
    }

    /// <summary>
    /// Renewals are refused from now on, while codes already issued still work.
    /// </summary>
    public void ForgetLogins() => _refreshTokens.Clear();

    /// <summary>
    /// The running number makes each value unique, so finding one in a text leaves no doubt where
    /// it came from.
    /// </summary>
    private string Secret(string name)
    {
        Secrets.Add($"{name}-secret-{++_number}");
        return Secrets[^1];
    }

    /// <summary>Some services repeat what they did not like.</summary>
    private static TransportAnswer Refuse(Dictionary<string, string> form) => new(400, Encoding.UTF8.GetBytes($"invalid_grant {string.Join(' ', form.Values)}"));
    /// <summary>
    /// Distort works only on answers that pass through here; refusals go out as they are.
    /// </summary>
    private TransportAnswer Ok(object answer) => new(200, Encoding.UTF8.GetBytes(Distort(ServerJson.ToText(answer))));
    private static long Now() => TimeManager.CurrentClientTimeUtcNoTimeTravel().ToMillisSince1970Long();
    /// <summary>
    /// Expects name=value pairs with no name twice. A piece without "=" would throw.
    /// </summary>
    private static Dictionary<string, string> Read(string form) => form.Split('&').Select(it => it.Split('=')).ToDictionary(it => it[0], it => Uri.UnescapeDataString(it[1]));
}
