/*
 * Runs live matches between computer-played players, breaks them by cutting lines, halting updates
 * or ending games and services, and checks what both sides read of the result. Time comes from a
 * Clock put in place of TimeManager.Device, which stands still until a test moves it. A Match
 * joins two players through Line wrappers, in a duel or over a server, and its Step updates the
 * service, then the players, then the clock. Tests cause the trouble, step on with Wait or Play,
 * and compare what Read returns with the expected texts.
 */
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>In the middle of a live match a game or the server ends or stands still.</summary>
[Trait("Category", "Slow")]
public sealed class BrokenMatchTests : IDisposable
{
    /// <summary>
    /// Shared by all tests of the class, so the content is loaded once and has to stay unchanged.
    /// </summary>
    private static readonly ContentBattleSource _source = new(1);
    private static readonly IUnitProgression _units = ContentBattles.CreateUnitProgression(_source.Content, new UnitProgressionData());

    /// <summary>Minutes pass in seconds, for games, lines and services alike.</summary>
    private sealed class Clock(TimeProvider usual) : TimeProvider
    {
        /// <summary>
        /// Taken once from the usual time, so that the date moves by Passed alone and not with the
        /// real clock as well.
        /// </summary>
        private readonly DateTimeOffset _start = usual.GetUtcNow();
        public TimeSpan Passed;
        public override DateTimeOffset GetUtcNow() => _start + Passed;
        public override long TimestampFrequency => TimeSpan.TicksPerSecond;
        /// <summary>
        /// Timestamps are ticks of Passed, which is why the frequency is TicksPerSecond: ten
        /// seconds added to Passed are measured as exactly ten seconds.
        /// </summary>
        public override long GetTimestamp() => Passed.Ticks;
    }

    private sealed class Log : LoggerBase
    {
        public readonly List<string> Lines = [];

        protected override void Add(LogTopic topic, LogLevel level, string message, string? payload)
        {
            // The level comes first in the line, as the tests look for errors by lines that start
            // with "Error". Warnings are kept too, but only help to explain a failure.
            if (level >= LogLevel.Warning) Lines.Add($"{level} {message}");
        }
    }

    /// <summary>
    /// Field initializers run before the constructor's body, so this and the start of the clock are
    /// still read from the real device time.
    /// </summary>
    private readonly TimeProvider _usualTime = TimeManager.Device;
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-broken").FullName;
    private readonly Clock _clock = new(TimeManager.Device);

    /// <summary>
    /// The device time is static, so it is replaced for whatever runs in this process until Dispose
    /// puts it back.
    /// </summary>
    public BrokenMatchTests() => TimeManager.Device = _clock;

    public void Dispose()
    {
        TimeManager.Device = _usualTime;
        Directory.Delete(_folder, true);
    }

    /// <summary>A line that nothing gets through while it is cut, though both sides believe it open.</summary>
    private sealed class Line(IConnectionController inner) : IConnectionController, IConnectionMessageListener, IWebSocketConnectionStatusListener
    {
        private IConnectionMessageListener? _listener;
        private IWebSocketConnectionStatusListener? _statusListener;
        /// <summary>
        /// Real time at which the oldest question without an answer was sent, or null if none is
        /// open.
        /// </summary>
        private long? _asked;
        private long _lastDelay;

        public bool IsCut;

        /// <summary>How many real milliseconds the service takes to answer, or has taken until now.</summary>
        public long Delay => Math.Max(_lastDelay, _asked is { } asked && !IsCut ? Environment.TickCount64 - asked : 0);

        public bool Send(string text)
        {
            // True, though nothing was sent: the sender must not notice that the line is cut.
            if (IsCut) return true;
            if (!inner.Send(text)) return false;
            // A second question before the answer does not start the count anew, so the delay is
            // that of the one who has waited longest.
            if (text.Contains(nameof(SyncMessageType.GetGameActions))) _asked ??= Environment.TickCount64;
            return true;
        }

        public void HandleOnMessageFromConnectionReceived(string json)
        {
            // An answer that arrives while the line is cut still ends the measuring, but is then
            // dropped like the rest.
            if (json.Contains(nameof(SyncMessageType.GetGameActions))) Hear();
            if (!IsCut) _listener!.HandleOnMessageFromConnectionReceived(json);
        }

        public void HandleOnConnectionStatusChanged(ConnectionStatus status)
        {
            // Connecting counts as a question as well, answered by Connected. With any other
            // status no answer is to come, and the count is given up without changing the last
            // delay. The status is passed on even while the line is cut.
            if (status == ConnectionStatus.Connecting) _asked = Environment.TickCount64;
            else if (status == ConnectionStatus.Connected) Hear();
            else _asked = null;
            _statusListener!.HandleOnConnectionStatusChanged(status);
        }

        private void Hear()
        {
            // Without an open question the last measured delay stays as it is.
            if (_asked is { } asked) _lastDelay = Environment.TickCount64 - asked;
            _asked = null;
        }

        public void AddOnMessageReceivedListener(IConnectionMessageListener listener)
        {
            // The line puts itself between the two: the inner connection knows only the line,
            // which decides what reaches the real listener.
            _listener = listener;
            inner.AddOnMessageReceivedListener(this);
        }

        public void StartConnection(Dictionary<string, string> headers, string reason) => inner.StartConnection(headers, reason);
        public void StopConnection() => inner.StopConnection();

        public void SetStatusListener(IWebSocketConnectionStatusListener listener)
        {
            _statusListener = listener;
            inner.SetStatusListener(this);
        }

        public void Update() => inner.Update();
        public void SetPingForTimeoutDetection(bool on) { }
        public bool IsDeviceOffline => false;
    }

    /// <summary>Two players, whom the computer plays, in a duel or over a server. Whoever stands still is not updated; all that others send waits for them.</summary>
    private sealed class Match : IDisposable
    {
        /// <summary>
        /// Server and players have to use the same one. In a duel it is not used: the host signs
        /// with the constant of the local matches, the guest with what he is greeted with.
        /// </summary>
        private const string Constant = "fourteen chars";

        public readonly Clock Clock;
        private readonly string _path;
        private readonly bool _isDuel;
        public readonly List<Line> Lines = [];
        /// <summary>
        /// Set when a player has given up waiting for the end, or when his game has begun anew.
        /// From then on only his network is updated, and he asks for the end.
        /// </summary>
        private readonly bool[] _haveLeft = new bool[2];
        private readonly string?[] _toldLater = new string?[2];
        public readonly List<SynchronousNetwork> Networks = [];
        /// <summary>Whether the second player does nothing, though he is there.</summary>
        public bool IsIdle, IsPassing, IsTimeStopped;
        private LocalMatches? _matches;
        private MatchHost? _host;
        private GameServer? _server;
        /// <summary>
        /// The port is 0 until the first server is open, and then the one from its address, so that
        /// a server opened later is asked for the same port and the lines find it again.
        /// </summary>
        private int _port, _steps;
        /// <summary>
        /// Real time at which the clock last moved on, against which Step holds it back.
        /// </summary>
        private long _steppedAt;

        public readonly Log Log = new();
        public readonly List<SyncPvpComputerPlayer> Players = [];
        public bool IsServiceThere = true;
        public readonly bool[] ArePlayersThere = [true, true];

        public Match(Clock clock, string path, bool isDuel, SyncPvpRuleSet rules = SyncPvpRuleSet.Territories)
        {
            (Clock, _path, _isDuel) = (clock, path, isDuel);
            // Has to come before the first Connect, which needs the port of the server or the
            // local matches of the duel.
            OpenService();
            for (var i = 0; i < 2; i++)
            {
                var network = Connect(i);
                Players.Add(new(network, SyncPvpProgression.CreateForOneMatch(_units, _source.Content.Config, Log), _units, CreateBuilder(Log), Log, new NoLogUploads()));
                // The first player gets heroes 1 to 5 of the lineup, the second 6 to 10, machines
                // of war left out.
                List<string> heroes = [.. _source.Content.Config.units.lineup.Keys.Where(id => !_units.IsMachineOfWar(id)).Skip(i * 5).Take(5)];
                PlayGameConfig search = new() { matchToken = "test", category = GameCategory.Sandbox, rarityBid = UnitRarity.Rare, overrideRuleset = rules, overrideTurnTime = 30, overrideTimeBank = 0 };
                Players[i].Search($"user{i}", "", AvatarData.CreateDefault(), heroes, null, search);
                if (!isDuel || i == 0) continue;
                // Nobody has heard that: the host opens the door later.
                Play(network.IsConnected);
                // Sent once more, now that the guest's line is open.
                network.PlayGame("", AvatarData.CreateDefault(), heroes, null, search);
            }
            Play(() => Players.TrueForAll(player => player.SynchronousRunner != null));
            // Only now, because Follow needs the runner that a player gets when the match is
            // found.
            for (var i = 0; i < 2; i++) Follow(i);
        }

        /// <summary>
        /// Used for the first start and for a later one. It inserts at the player's index, so
        /// whatever was there must have been removed before.
        /// </summary>
        private SynchronousNetwork Connect(int player)
        {
            SynchronousNetwork network = new(Log, _isDuel ? "" : Constant) { RemembersEnds = !_isDuel, Secret = $"secret{player}" };
            // Over a server both have a websocket. In a duel the guest comes in by the path, while
            // the host is joined directly to the local matches in his own game.
            AConnectionController line = !_isDuel ? CreateLine() : player > 0 ? new MatchGuest(_path) { Greeted = network.SignWith } : _matches!.CreateConnection();
            if (_isDuel && player == 0) network.SignWith(_matches!.IntegrityConstant);
            Lines.Insert(player, new(line));
            network.Init(Lines[player], new TimeSource());
            Networks.Insert(player, network);
            return network;
        }

        private WebsocketController CreateLine() =>
            new(() => $"ws://localhost:{_port}/syncpvp", false, () => null, (url, headers) => ServerTransport.For(url, null).OpenSocket(url, headers)) { IsForMatches = true };

        /// <summary>Somebody who knows the id and the key of the second player breaks into his place, and gives up for him.</summary>
        public void Intrude(int seconds)
        {
            // It signs with the right constant and connects under the second player's name, but
            // has a secret of its own, not that of his network.
            SynchronousNetwork intruder = new(Log, Constant);
            var line = CreateLine();
            intruder.Init(line, new TimeSource());
            intruder.Connect("user1");
            // Asks once a second, while Wait lets the match itself go on. Its line is not among
            // Lines, so its delay does not slow the clock.
            for (; seconds > 0; seconds--)
            {
                intruder.FixedUpdate();
                intruder.AskForEnd(Players[1].SynchronousRunner!.GetMetadata().MatchId!);
                Wait(1);
            }
            line.StopConnection();
        }

        /// <summary>What the player has read of the end: at once, or when he asked later.</summary>
        public string Read(int player) => Players[player].Result is { } result ? $"{result}" : _haveLeft[player] ? _toldLater[player] ?? Open : GoesOn;

        /// <summary>Lets a player leave when the server is silent, and ask it for the end from then on.</summary>
        private void Follow(int player)
        {
            var (runner, network) = (Players[player].SynchronousRunner!, Networks[player]);
            // Both are captured here. After StartPlayer the network is another one, so it has to
            // be followed again, while the runner is still that of the old game and supplies the
            // id of the match.
            runner.OnEndUnheard += () =>
            {
                _haveLeft[player] = true;
                runner.Finish();
            };
            network.OnGameEndedReceived += (end, id) =>
            {
                // An end counts only if the player has left and it is that of his match. The text
                // has the same form as a result read at once: if he won because the other was
                // gone, it is "(True, Disconnect)".
                if (_haveLeft[player] && id == runner.GetMetadata().MatchId) _toldLater[player] = $"{(end.winnerUserId == runner.GetMetadata().PlayerUserId, end.endReason)}";
            };
        }

        /// <summary>
        /// Counted from the debug lines of the player's own runner, so it tells how far his game
        /// has come, not what the service knows.
        /// </summary>
        public int Actions(int player) => Debug(player).Count(line => line.Contains("Executing") || line.Contains("Sending"));
        public IEnumerable<string> Debug(int player) => Players[player].SynchronousRunner?.GetDebugData() ?? [];
        public bool IsTurnOf(int player) => Players[player].SynchronousRunner is { IsTurnUnderWay: true } runner && Players[player].Battle!.Match.GetState().GetCurrentPlayerId() == runner.GetMetadata().PlayerId;

        public void OpenService()
        {
            if (_isDuel)
            {
                _matches = new(_source.Content.Config, _units, () => CreateBuilder(Log), new TimeSource(), Log, new NoLogUploads()) { IsComputerJoining = false };
                _host = new(_matches, _path);
            }
            else
            {
                // A server that begins anew gets the same folder as the one before, and one case
                // expects it still to know how a match ended.
                _server = new(_source.Content, _port, Constant, Log, Path.GetDirectoryName(_path));
                _port = new Uri(_server.Address).Port;
            }
        }

        public void EndService()
        {
            // What is not there is skipped, so it may be called again, as Dispose does after a
            // test has ended the service.
            _host?.Dispose();
            _server?.Dispose();
            (_host, _server, _matches) = (null, null, null);
        }

        /// <summary>
        /// This closes the line only. To stop his game as well, ArePlayersThere has to be set to
        /// false.
        /// </summary>
        public void EndPlayer(int player) => Lines[player].StopConnection();

        /// <summary>Starts the game of a player anew. It knows only that there was a match.</summary>
        public void StartPlayer(int player)
        {
            // The old line is taken out without being closed. Whoever wants it closed calls
            // EndPlayer first; one case leaves it open on purpose.
            Lines.RemoveAt(player);
            Networks.RemoveAt(player);
            Connect(player).Connect($"user{player}");
            Follow(player);
            (_haveLeft[player], ArePlayersThere[player]) = (true, true);
        }

        public void Wait(int seconds)
        {
            // In time of the clock, not real time, so this end is not reached while IsTimeStopped
            // is set.
            var end = Clock.Passed + TimeSpan.FromSeconds(seconds);
            Beside.Wait(() => Clock.Passed >= end, Step);
        }

        public void Play(Func<bool> isDone)
        {
            // Ten minutes of the clock are 6000 steps that move it. While time is stopped this
            // limit does not apply.
            var limit = Clock.Passed + TimeSpan.FromMinutes(10);
            Beside.Wait(isDone, () =>
            {
                if (Clock.Passed > limit) Assert.Fail($"It does not go on:\n{string.Join('\n', Log.Lines.TakeLast(10))}\n{string.Join("\n\n", Players.Select((_, i) => string.Join('\n', Debug(i).TakeLast(10))))}");
                Step();
            });
        }

        public void PlayOn()
        {
            var (first, second) = (Actions(0), Actions(1));
            // Both must get more than ten actions further: whoever had 4 needs at least 15. One
            // side playing on alone is not enough.
            Play(() => Actions(0) > first + 10 && Actions(1) > second + 10);
            // Going on is not enough either: the checks that were made must have found both games
            // in the same state.
            Assert.All(Debug(0).Concat(Debug(1)).Where(line => line.Contains("Integrity check") && !line.Contains("Skipped")), line => Assert.EndsWith(" : Valid", line));
        }

        private void Step()
        {
            _steps++;
            if (IsServiceThere)
            {
                // The service is updated before the players, and not at all while it stands still.
                // What they send waits for it meanwhile.
                _server?.Update();
                _host?.FixedUpdate();
                _matches?.FixedUpdate();
            }
            for (var i = 0; i < Players.Count; i++)
            {
                if (!ArePlayersThere[i]) continue;
                // The computer does not play for somebody idle or gone, but his network still
                // hears and answers.
                if (_haveLeft[i] || i == 1 && IsIdle) Networks[i].FixedUpdate();
                else Players[i].Update(TimeSpan.Zero);
                if (i == 1 && IsPassing && IsTurnOf(1)) Players[1].Battle!.Apply(new EndTurnMessage());
                // On every tenth step, which is once a second if each step moves the clock. It
                // stops once he has been told.
                if (_haveLeft[i] && _toldLater[i] == null && _steps % 10 == 0) Networks[i].AskForEnd(Players[i].SynchronousRunner!.GetMetadata().MatchId!);
            }
            // The lines are real, and a busy machine takes its time. Two seconds pass while it answers, or as many as it really takes if that is longer: it may never do so.
            const int StepsOfAnswer = 20, LongestDelay = 2_000;
            // Only lines of players who are there count, and none without a service, since nobody
            // would answer and the clock would be slowed for nothing.
            var delay = IsServiceThere ? Lines.Where((_, i) => ArePlayersThere[i]).Select(line => line.Delay).DefaultIfEmpty().Max() : 0;
            // With a delay of 400 ms the clock moves at most every 20 ms, so 20 steps of 100 ms,
            // two seconds, pass during one answer. From 2000 ms on it moves every 100 ms, as fast
            // as real time. Below 20 ms the division gives 0 and nothing is held back.
            if (Environment.TickCount64 - _steppedAt < Math.Min(delay, LongestDelay) / StepsOfAnswer) return;
            _steppedAt = Environment.TickCount64;
            if (!IsTimeStopped) Clock.Passed += TimeSpan.FromMilliseconds(100);
        }

        public void Dispose()
        {
            Lines.ForEach(line => line.StopConnection());
            Players.ForEach(player => player.Dispose());
            EndService();
        }
    }

    /// <summary>Without a server everything stands still together, and nobody's turn runs on.</summary>
    [Fact]
    public void AMatchAgainstTheComputerGoesOnAfterTheGameStoodStill()
    {
        Log log = new();
        LocalMatches matches = new(_source.Content.Config, _units, () => CreateBuilder(log), new TimeSource(), log, new NoLogUploads());
        using SyncPvpComputerPlayer player = new(matches.CreateNetwork(), SyncPvpProgression.CreateForOneMatch(_units, _source.Content.Config, log), _units, CreateBuilder(log), log, new NoLogUploads());
        player.Search("me", "", AvatarData.CreateDefault(), [.. _source.Content.Config.units.lineup.Keys.Where(id => !_units.IsMachineOfWar(id)).Take(5)], null, new() { matchToken = "test", rarityBid = UnitRarity.Rare });
        Play(() => player.SynchronousRunner != null);
        TurnTimerModel? turn = null;
        // Set before any turn is waited for; the last turn that started is kept.
        player.SynchronousRunner!.OnTurnStart += it => turn = it;
        Play(() => turn is { isMe: true } && player.SynchronousRunner.IsTurnUnderWay);
        var left = turn!.Value.GetTurnTimeRemaining() + turn.Value.GetBankTimeRemaining();
        // In one leap, with neither the matches nor the player updated in between, as when the
        // whole game is halted.
        _clock.Passed += TimeSpan.FromMinutes(10);
        // Of the ten minutes no more than one longest step may be taken from turn and bank
        // together.
        Assert.InRange(left - turn.Value.GetTurnTimeRemaining() - turn.Value.GetBankTimeRemaining(), 0, MemoryMatchService.LongestStep);
        var known = player.SynchronousRunner.GetDebugData().Count;
        Play(() => player.SynchronousRunner.GetDebugData().Count > known + 20);
        Assert.Null(player.Result);

        void Play(Func<bool> isDone) => Beside.Wait(isDone, () =>
        {
            _clock.Passed += TimeSpan.FromMilliseconds(20);
            matches.FixedUpdate();
            player.Update(TimeSpan.Zero);
            Assert.Null(player.Result);
        });
    }

    private static BattleConfigBuilder CreateBuilder(IKalnLogger log) => new(_units, new(_source.Content.Config, _source.Content.Tiles), log, id => _source.Content.Boards.Find(board => board.Id == id));

    /// <summary>
    /// Guest and Host are the two of a duel, Player and Server belong to a match over a server.
    /// </summary>
    public enum Who { Guest, Host, Player, Server }

    /// <summary>Who has left without hearing the end does not know it yet.</summary>
    private const string Open = "open";

    /// <summary>
    /// Written as Read returns them: whether the reader has won, then the reason. In a match called
    /// off nobody has won, so both read False.
    /// </summary>
    private const string GoesOn = "", Won = "(True, Disconnect)", Lost = "(False, Disconnect)", CalledOff = "(False, Aborted)";

    private static void Cut(Match match, int seconds, int hours = 0)
    {
        match.Lines[1].IsCut = true;
        match.Wait(seconds);
        // The hours pass at once while the line is still cut, so nobody is updated during them.
        match.Clock.Passed += TimeSpan.FromHours(hours);
        match.Lines[1].IsCut = false;
    }

    /// <summary>
    /// The service must be back before the players, who connect to it when they start. Players not
    /// named here stay in their game and live through the failure.
    /// </summary>
    private static void FailPower(Match match, params int[] players)
    {
        foreach (var player in players)
        {
            match.ArePlayersThere[player] = false;
            match.EndPlayer(player);
        }
        match.EndService();
        match.Wait(5);
        match.OpenService();
        foreach (var player in players) match.StartPlayer(player);
    }

    /// <summary>What befalls the second player over a server, or what he does, and what the two read in the end.</summary>
    private sealed record Trouble(Action<Match> Befall, string OfFirst, string OfSecond, SyncPvpRuleSet Rules = SyncPvpRuleSet.Territories);

    /// <summary>
    /// The name of each case is also its key in the theory. Each begins in the middle of the second
    /// player's turn.
    /// </summary>
    private static readonly Dictionary<string, Trouble> _troubles = new()
    {
        ["his line is cut for 40 seconds"] = new(match => Cut(match, 40), Won, Lost),
        ["he asks an hour later"] = new(match => Cut(match, 40, hours: 1), Won, Lost),
        ["the server begins anew before he asks"] = new(match =>
        {
            match.Lines[1].IsCut = true;
            match.Wait(40);
            match.EndService();
            match.OpenService();
            match.Lines[1].IsCut = false;
        }, Won, Lost),
        ["he calls the next wave in a match, and says that his turn is over"] = new(match =>
        {
            // Sent straight through the network, past his own battle. The match must go on
            // afterwards with both games still in agreement.
            foreach (var message in (IInputMessage[])[new SkipToNextWaveMessage(), new EndTurnMessage()])
                match.Networks[1].SendAction(match.Actions(1), 0, message, null, 0, "hash", skipGameAction: message is EndTurnMessage);
        }, GoesOn, GoesOn, SyncPvpRuleSet.Boosts_Infested),
        ["he has lost and says that he has won"] = new(match =>
        {
            // Whoever only passes his turns loses.
            match.IsIdle = match.IsPassing = true;
            // The first player's game is asked, as it is played properly to the end. Then the
            // second names himself, "user1", as the winner, and must still read that he lost.
            match.Play(() => match.Players[0].Battle!.Match.GetState().IsMatchFinished());
            match.Networks[1].EndGame("user1");
        }, "(True, Default)", "(False, Default)"),
        ["he comes back for a moment every 25 seconds"] = new(match =>
        {
            match.IsIdle = true;
            for (var i = 0; i < 3; i++)
            {
                // He is away for 75 seconds in all, though never for as long as the 40 seconds of
                // the first case.
                Cut(match, 25);
                match.Wait(2);
            }
        }, Won, Lost),
        ["his line breaks, and another one gives up for him"] = new(match =>
        {
            // The intruder tries twice: while the real player's line is down, and again after it
            // has been opened anew. Neither may end the match.
            match.EndPlayer(1);
            match.Intrude(3);
            match.Lines[1].StartConnection(new() { ["channelIds"] = "sync:user1" }, "");
            match.Intrude(3);
        }, GoesOn, GoesOn),
        ["his game begins anew while the server believes his old line open"] = new(match =>
        {
            // The cut stays with the old line, and StartPlayer gives him a new one that works.
            match.Lines[1].IsCut = true;
            match.StartPlayer(1);
            // Not even a moment passes.
            match.IsTimeStopped = true;
            // With the clock stopped no time limit can tell the server that the old line is dead.
            // Steps still count, so he goes on asking.
            match.Play(() => match.Read(1) != Open);
        }, Won, Lost),
        ["power fails for the server and both"] = new(match => FailPower(match, 0, 1), CalledOff, CalledOff),
        ["power fails for the server and him"] = new(match => FailPower(match, 1), CalledOff, CalledOff),
    };

    public static TheoryData<string> Troubles => [.. _troubles.Keys];

    /// <summary>Nobody decides by himself, and whoever has lost has lost for both.</summary>
    [Theory, MemberData(nameof(Troubles))]
    public void TheServerDecidesForBoth(string what)
    {
        var (befall, ofFirst, ofSecond, rules) = _troubles[what];
        using Match match = new(_clock, Path.Combine(_folder, "line"), isDuel: false, rules);
        // Trouble comes only once the first has acted and it is the second player's turn.
        match.Play(() => match.Actions(0) > 1 && match.IsTurnOf(1));
        befall(match);
        // If the first is to play on, so is the second. Otherwise both must have read a final
        // answer, for which "open" is not enough.
        if (ofFirst == GoesOn) match.PlayOn();
        else match.Play(() => match.Read(0) is not (GoesOn or Open) && match.Read(1) is not (GoesOn or Open));
        Assert.Equal((ofFirst, ofSecond), (match.Read(0), match.Read(1)));
        Assert.DoesNotContain(match.Log.Lines, line => line.StartsWith("Error"));
    }

    /// <param name="isEnded">Otherwise it stands still.</param>
    /// <param name="seconds">After which it goes on or begins anew. 0 for never.</param>
    /// <param name="ofFirst">What the host reads, or the player who stays. None for who is gone for good.</param>
    /// <param name="ofSecond">What the guest reads, or the player who is gone.</param>
    [Theory]
    [InlineData(Who.Guest, false, 10, GoesOn, GoesOn), InlineData(Who.Guest, false, 0, Won, null), InlineData(Who.Guest, false, 50, Won, Lost), InlineData(Who.Guest, true, 0, Won, null)]
    [InlineData(Who.Host, false, 10, GoesOn, GoesOn), InlineData(Who.Host, false, 0, null, CalledOff), InlineData(Who.Host, false, 50, CalledOff, CalledOff)]
    [InlineData(Who.Host, true, 0, null, CalledOff), InlineData(Who.Host, true, 10, null, CalledOff)]
    [InlineData(Who.Player, false, 10, GoesOn, GoesOn), InlineData(Who.Player, false, 0, Won, null), InlineData(Who.Player, false, 50, Won, Lost), InlineData(Who.Player, true, 0, Won, null)]
    [InlineData(Who.Server, false, 10, GoesOn, GoesOn), InlineData(Who.Server, false, 0, Open, Open), InlineData(Who.Server, false, 50, CalledOff, CalledOff)]
    [InlineData(Who.Server, true, 0, Open, Open), InlineData(Who.Server, true, 10, CalledOff, CalledOff)]
    public void BothGoOnOrReadWithinAMinuteWhatBecameOfTheMatch(Who who, bool isEnded, int seconds, string? ofFirst, string? ofSecond)
    {
        // Once in the turn of the first player and once in that of the second, each in a new
        // match, since it may matter whose time is running.
        for (var turn = 0; turn < 2; turn++)
        {
            using Match match = new(_clock, Path.Combine(_folder, "line"), isDuel: who is Who.Guest or Who.Host);
            match.Play(() => match.Actions(0) > 3 && match.IsTurnOf(turn));
            var (isService, start) = (who is Who.Host or Who.Server, _clock.Passed);
            // In a duel the host's game holds the service, so both stop together. If only the
            // server is in trouble, both players stay.
            if (isService) match.IsServiceThere = false;
            if (who != Who.Server) match.ArePlayersThere[who == Who.Host ? 0 : 1] = false;
            if (isEnded && isService) match.EndService();
            else if (isEnded) match.EndPlayer(1);
            if (seconds > 0)
            {
                match.Play(() => _clock.Passed - start >= TimeSpan.FromSeconds(seconds));
                // Only the service is opened again here: a host whose game has ended stays away.
                if (isEnded) match.OpenService();
                // A game that begins anew knows nothing of the match.
                else match.ArePlayersThere.AsSpan().Fill(true);
                match.IsServiceThere = true;
            }
            if (ofFirst == GoesOn)
            {
                match.PlayOn();
            }
            else
            {
                // Whoever is gone for good is not waited for.
                match.Play(() => (ofFirst == null || match.Read(0) == ofFirst) && (ofSecond == null || match.Read(1) == ofSecond));
                // Counted from the start of the trouble, with the standstill included: after 50
                // seconds of it, ten are left.
                Assert.InRange(_clock.Passed - start, TimeSpan.Zero, TimeSpan.FromMinutes(1));
            }
            Assert.Equal((ofFirst ?? "", ofSecond ?? ""), (match.Read(0), match.Read(1)));
            // Warnings are allowed, as a broken line may well cause some.
            Assert.DoesNotContain(match.Log.Lines, line => line.StartsWith("Error"));
        }
    }
}
