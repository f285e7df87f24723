/*
 * Drives ChannelManager with a hand-made socket in place of a network. Connect builds the manager
 * on a WebsocketController whose socket factory notes in _lines what each new connection asks for,
 * so a test can read Line.Asked to see how the manager resumes. A test then plays the server by
 * raising the socket's events through Open, Break, Miss and Say, and lets time pass by calling
 * FixedUpdate through Step. xUnit makes a new instance of the class for each case, so _lines and
 * _session start afresh.
 */
using KalnMeta;

namespace KalnClient.Tests;

public class ChannelManagerTests
{
    /// <summary>An event that cannot be used is passed over. Only who waits for another one first takes no more of this channel; all that comes again later.</summary>
    [Theory]
    [InlineData("taken", "guild 1, guild 2, guild 3, user 1, user 2")]
    [InlineData("fails", "guild 1, guild 2, guild 3, user 1, user 2")]
    [InlineData("waits", "guild 1, guild 2, user 1, user 2")]
    public void OneEventKeepsNobodyFromTheOthers(string second, string expected)
    {
        List<string> heard = [];
        ChannelManager channels = new();
        foreach (var channel in (ChannelType[])[ChannelType.guild, ChannelType.user])
        {
            // Each turn of the loop makes its own handler, which captures its channel, so the
            // notes in heard tell the two apart.
            channels.AddChannelEventListener(channel, Answers.Create<IChannelEventHandler>((_, given) =>
            {
                var number = ((EventDto)given[0]).seq;
                heard.Add($"{channel} {number}");
                // Only guild event 2 is special. For "waits" the next line gives false, because
                // second is not "taken", and guild 3 must then be held back while both user events
                // still come.
                if (channel != ChannelType.guild || number != 2) return true;
                return second == "fails" ? throw new InvalidOperationException("broken") : second == "taken";
            }));
        }
        // Text that is no JSON must neither throw nor leave a note, and the message after it has
        // to be read as usual.
        channels.HandleOnMessageFromConnectionReceived("no message");
        // Nobody listens to "test" here, so its event must not show up in heard or stop the
        // channels behind it.
        channels.HandleOnMessageFromConnectionReceived(
            """{ "events": { "test": [{ "seq": 1 }], "guild": [{ "seq": 1 }, { "seq": 2 }, { "seq": 3 }], "user": [{ "seq": 1 }, { "seq": 2 }] } }""");
        Assert.Equal(expected, string.Join(", ", heard));
    }

    /// <summary>A line as the server or the network treats it.</summary>
    private sealed class Line(string asked) : IMessageSocket
    {
        /// <summary>
        /// Session, channel ids and sequence numbers as the headers gave them, parted by spaces,
        /// for example "first guild:ours,user:me 3,5".
        /// </summary>
        public readonly string Asked = asked;
        /// <summary>
        /// Only Close sets IsClosed, so it shows that the client itself gave the line up. Break
        /// raises Closed and leaves it false.
        /// </summary>
        public bool IsClosed, IsWatched;
        public event Action? Opened, Closed;
        public event Action<string>? Received;
        public event Action<bool>? Failed;
        public void Open() => Opened?.Invoke();
        public void Break() => Closed?.Invoke();
        public void Miss(bool isUnreachable) => Failed?.Invoke(isUnreachable);
        public void Say(int number) => Received?.Invoke($$"""{ "events": { "guild": [{ "seq": {{number}} }] } }""");
        public void SendText(string text) { }
        public void Close() => IsClosed = true;
        public void Update() { }
        public void SetPing(bool on) => IsWatched = on;
    }

    private readonly List<Line> _lines = [];
    /// <summary>
    /// Read anew whenever the manager asks who plays, so a test changes it before Reconnect to have
    /// the next line carry another session.
    /// </summary>
    private string _session = "first";

    /// <summary>For somebody in a guild.</summary>
    private ChannelManager Connect(bool connectsOnFirstMessage = false)
    {
        WebsocketController controller = new(() => "", connectsOnFirstMessage, () => null, (_, headers) =>
        {
            _lines.Add(new($"{headers["sessionId"]} {headers[ChannelManager.ChannelIds]} {headers[ChannelManager.ChannelSeqs]}"));
            return _lines[^1];
        });
        ChannelManager channels = new();
        // The channels are known before Init, so the first line already asks for both of them with
        // 3 and 5.
        channels.UpdateChannels([new(ChannelType.guild, "ours", 3), new(ChannelType.user, "me", 5)], forceReconnect: false);
        channels.Init(controller, () => ("me", _session));
        return channels;
    }

    private static void Step(ChannelManager channels, int steps)
    {
        for (var i = 0; i < steps; i++) channels.FixedUpdate();
    }

    /// <summary>Nothing that was said meanwhile is missed, and nothing comes twice.</summary>
    [Fact]
    public void ALineThatBrokeGoesOnWhereItWas()
    {
        var channels = Connect();
        // Without a forced reconnection the 7 is only remembered. The first line stays the single
        // one and has asked with 5; the 7 shows up when the next line is opened.
        channels.UpdateChannelSeq(ChannelType.user, 7, forceReconnection: false);
        Step(channels, 200);
        Assert.Equal("first guild:ours,user:me 3,5", Assert.Single(_lines).Asked);
        _lines[0].Break();
        Step(channels, 60);
        // The guild still asks from 3 because nothing moved it, while the user channel goes on
        // from 7.
        Assert.Equal((2, "first guild:ours,user:me 3,7"), (_lines.Count, _lines[^1].Asked));
        // Whoever has left all of them needs no line.
        channels.CloseChannels([ChannelType.guild, ChannelType.user]);
        // The 60 steps above were enough for a new line, so one that was still wanted would appear
        // within 200.
        Step(channels, 200);
        Assert.Equal((2, true), (_lines.Count, _lines[1].IsClosed));
    }

    /// <summary>A line is opened anew only for what the old one cannot tell.</summary>
    [Theory]
    [InlineData("the same guild", null), InlineData("another guild", "first guild:other,user:me 0,5"), InlineData("no guild", "first user:me 5")]
    [InlineData("a new session", "second guild:ours,user:me 3,5"), InlineData("something is missing", "first guild:ours,user:me 2,5")]
    public void WhoeverListensToSomethingElseAsksForIt(string what, string? asked)
    {
        var channels = Connect();
        _session = what == "a new session" ? "second" : _session;
        // Each branch changes one thing. The guild "ours" given again with 0 keeps the line,
        // though 0 is not the known 3; "other" starts at 0, and the user channel keeps its 5
        // without being named. Going back to 2 by force asks for "2,5".
        if (what == "a new session") channels.Reconnect();
        else if (what == "no guild") channels.CloseChannels([ChannelType.guild]);
        else if (what == "something is missing") channels.UpdateChannelSeq(ChannelType.guild, 2, forceReconnection: true);
        else channels.UpdateChannels([new(ChannelType.guild, what == "another guild" ? "other" : "ours", 0)], forceReconnect: false);
        // Without an expected text the first line must stay open and be the only one.
        // SingleOrDefault also throws if more than one further line was opened.
        Assert.Equal((asked != null, asked), (_lines[0].IsClosed, _lines.Skip(1).SingleOrDefault()?.Asked));
    }

    [Fact]
    public void WhatTheFormerLineStillSaysIsNotHeard()
    {
        List<long> heard = [];
        var channels = Connect();
        channels.AddChannelEventListener(ChannelType.guild, Answers.Create<IChannelEventHandler>((_, given) =>
        {
            heard.Add(((EventDto)given[0]).seq);
            return true;
        }));
        // The second line exists as soon as this returns, so both can speak without a step
        // between. The 4 comes from the line that was replaced and must be dropped.
        channels.Reconnect();
        _lines[0].Say(4);
        _lines[1].Say(5);
        Assert.Equal([5], heard);
    }

    /// <summary>Whose line breaks during a match loses time with each second in which nobody notices.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void LinesForMatchesAreWatchedFromTheBeginning(bool isForMatches)
    {
        var unlocks = Answers.Create<IFeatureUnlocker>((operation, _) => operation == nameof(IFeatureUnlocker.UseWebsocketTimeout));
        Line line = new("");
        // IsForMatches is set before StartConnection runs, and the line never reports that it
        // opened. The watch therefore has to be switched on by the start itself.
        new WebsocketController(() => "", connectsOnFirstMessage: false, () => unlocks, (_, _) => line) { IsForMatches = isForMatches }.StartConnection([], "");
        Assert.Equal(isForMatches, line.IsWatched);
    }

    [Theory, InlineData(false, "Connecting Connected Connected"), InlineData(true, "Connecting Connecting Connected")]
    public void PlayersSeeWhetherThereIsALine(bool connectsOnFirstMessage, string expected)
    {
        var status = ConnectionStatus.NotConnectedInitially;
        List<ConnectionStatus> seen = [];
        var channels = Connect(connectsOnFirstMessage);
        channels.AddConnectionStatusListener(Answers.Create<IWebSocketConnectionStatusListener>((_, given) =>
        {
            status = (ConnectionStatus)given[0];
            return null;
        }));
        // The lambdas look up _lines[^1] only when they run, so the last Miss hits the line that
        // the second Reconnect made. With connectsOnFirstMessage, Open alone leaves the status at
        // Connecting, and only Say(4) turns it to Connected.
        foreach (var happens in (Action[])[channels.Reconnect, () => _lines[^1].Open(), () => _lines[^1].Say(4), () => _lines[^1].Miss(isUnreachable: true), channels.Reconnect, () => _lines[^1].Miss(isUnreachable: false)])
        {
            happens();
            seen.Add(status);
        }
        Assert.Equal($"{expected} Offline Connecting NotConnected", string.Join(' ', seen));
    }
}
