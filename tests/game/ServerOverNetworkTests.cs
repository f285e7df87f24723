using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Net.WebSockets;
using System.Text;
using KalnClient;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace Kaln.Tests;

/// <summary>Another address is all that it takes to play on a real server.</summary>
public sealed class ServerOverNetworkTests : IDisposable
{
    static readonly GameContent _content = GameContent.Load(Folders.Content);

    readonly string _folder = Directory.CreateTempSubdirectory("kaln-net").FullName;
    readonly HttpListener _listener = new();
    readonly ConcurrentQueue<HttpListenerContext> _requests = [];
    readonly List<string> _heard = [];
    readonly LocalBackend _server;
    readonly UserProgressionData _known = new();
    readonly string _address;
    IMessageSocket? _pushed;
    string? _version;

    /// <summary>An account that the server no longer has.</summary>
    string? _forgotten;

    public ServerOverNetworkTests()
    {
        _known.Reset();
        _server = new(null, _content, _known, new TimeSource());
        using (TcpListener free = new(IPAddress.Loopback, 0))
        {
            free.Start();
            _address = $"http://localhost:{((IPEndPoint)free.LocalEndpoint).Port}";
        }
        _listener.Prefixes.Add(_address + "/");
        _listener.Start();
        _ = Task.Run(async () =>
        {
            while (_listener.IsListening) _requests.Enqueue(await _listener.GetContextAsync());
        });
    }

    public void Dispose()
    {
        _listener.Close();
        Directory.Delete(_folder, true);
    }

    LocalPlayer Start() => new(_content, _folder, new(EnvironmentData.For(_address)));

    /// <summary>Answers what has come, as the game's own back end would.</summary>
    void Serve()
    {
        _pushed?.Update();
        while (_requests.TryDequeue(out var context))
        {
            var path = context.Request.Url!.AbsolutePath;
            var headers = context.Request.Headers.AllKeys.ToDictionary(name => name!, name => context.Request.Headers[name]!, StringComparer.OrdinalIgnoreCase);
            if (context.Request.IsWebSocketRequest)
            {
                var line = context.AcceptWebSocketAsync(null).Result.WebSocket;
                _pushed = _server.OpenSocket(path, headers);
                _pushed.Received += text => line.SendAsync(Encoding.UTF8.GetBytes(text), WebSocketMessageType.Text, true, default).Wait();
                continue;
            }
            using MemoryStream body = new();
            context.Request.InputStream.CopyTo(body);
            if (path == "/appstart") _version = (string?)JObject.Parse(Encoding.UTF8.GetString(body.ToArray()))["gameVersion"];
            if (path.StartsWith("/gameevents/"))
                _heard.AddRange(JObject.Parse(ZipUtil.GzipDecompress(body.ToArray()))["events"]!.Select(sent => (string)sent["type"]!));
            if (path == "/playerevents" && _forgotten is { } forgotten && Encoding.UTF8.GetString(body.ToArray()) is var text && text.Contains("LOGIN") && text.Contains(forgotten))
            {
                context.Response.Close(Encoding.UTF8.GetBytes("{\"error\": {\"errorCode\": \"no_such_user\"}}"), false);
                continue;
            }
            var answer = _server.Send(new(context.Request.HttpMethod, LocalBackend.Address + path, headers, body.ToArray(), 1000)).TakeAnswer()!;
            context.Response.StatusCode = answer.StatusCode;
            context.Response.Close(answer.Body, false);
        }
    }

    void Until(LocalPlayer player, Func<bool> isDone)
    {
        Beside.Wait(isDone, () =>
        {
            Serve();
            player.Update();
        });
        Assert.True(isDone());
    }

    [Fact]
    public void TheSameGameIsPlayedOnAServer()
    {
        var player = Start();
        var quests = player.Progression.questProgression;
        // Nobody has answered yet, and the game goes on.
        player.EndBattle(1, 3, false, [], Placeholder.Of<KalnBattle.IBattleStatisticQuery>());
        player.Update();
        Assert.Empty(quests.GetRegularQuestModels());
        player = Start();
        quests = player.Progression.questProgression;
        Until(player, () => player.Services.IsConnected() && player.Services.GetSyncStatus() == SyncStatus.Ok);
        Assert.Equal(4, quests.GetRegularQuestModels().Count);
        Assert.Equal(2, player.NextBattle);
        // By it a server decides who has to update.
        Assert.Matches(@"^\d+\.\d+\.\d+\.[1-9]\d*$", _version);
        // What was won before there was a connection comes first, and once.
        Assert.Equal(1, _heard.Count(type => type == "COMPLETE_LOCATION"));
        Assert.True(_heard.IndexOf("COMPLETE_LOCATION") < _heard.LastIndexOf("FETCH_QUESTS"));
        Assert.Equal(1, new LocalPlayer(_content, _folder).NextBattle);

        List<string?> pushed = [];
        var handler = KalnClient.Answers.Create<IChannelEventHandler>((_, arguments) =>
        {
            pushed.Add(((EventDto)arguments[0]).type);
            return pushed[^1] != "Broken" ? true : throw new InvalidOperationException();
        });
        player.Services.ChannelManager.AddChannelEventListener(ChannelType.test, handler);
        player.Services.ChannelManager.UpdateChannels([new(ChannelType.test, "x", 0)], forceReconnect: true);
        Until(player, () => _pushed != null);
        foreach (var type in (string[])["Broken", "Hello"]) _server.Push(ChannelType.test, type);
        Until(player, () => pushed.Count > 1);
        Assert.Equal(["Broken", "Hello"], pushed);
    }

    /// <summary>Only the server's word that there is no such account ends a game; a server that is away does not.</summary>
    [Fact]
    public void WhoeverTheServerHasForgottenBeginsAnew()
    {
        var player = Start();
        Until(player, () => player.Services.IsConnected() && player.Services.GetSyncStatus() == SyncStatus.Ok);
        player.EndBattle(1, 3, false, [], Placeholder.Of<KalnBattle.IBattleStatisticQuery>());
        Until(player, () => player.Services.GetSyncStatus() == SyncStatus.Ok);
        player.Keep();

        player = Start();
        _forgotten = player.Services.GetUserId();
        _ = new AppStartAndConnectionResponseHandler(player.Progression, player.Services);
        Assert.Equal(2, player.NextBattle);
        Until(player, () => player.Services.IsConnected());
        Assert.NotEqual(_forgotten, player.Services.GetUserId());
        Assert.Equal(1, player.NextBattle);
        player.Keep();
        Assert.Equal(1, Start().NextBattle);
    }

    [Fact]
    public void TheServerForgetsAPlayerWhoBeginsAnew()
    {
        var player = Start();
        Until(player, () => player.Services.IsConnected() && player.Services.GetSyncStatus() == SyncStatus.Ok);
        player.EndBattle(1, 3, false, [], Placeholder.Of<KalnBattle.IBattleStatisticQuery>());
        Assert.Equal(2, player.NextBattle);
        var answers = new List<string?>();
        player.Reset(answers.Add);
        Assert.Empty(answers);
        Until(player, () => answers.Count > 0);
        Assert.Null(Assert.Single(answers));
        Assert.Equal(1, player.NextBattle);
        Assert.Contains("CHEAT_RESET_HERO", _heard);
        // A server believes only itself.
        foreach (var _ in player.FastForward(KalnBattle.CampaignType.Standard, "campaign1", 5)) { }
        Until(player, () => _heard.Contains("CHEAT_FORWARD_CAMPAIGN_BATTLES"));
        Assert.Equal(1, player.NextBattle);
    }
}
