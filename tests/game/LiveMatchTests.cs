/*
 * Plays matches between two computer-driven players and checks that both battles stay in step and
 * end with the same result, even when lines break, messages are bent or somebody claims too much.
 * The main tool is Table, which joins the players through a service in memory: Step lets the
 * players act and then the service, and PlayUntil repeats this until a condition holds. Wrappers
 * derived from Line sit between a player's network and its connection and spoil the traffic. Clock
 * can be pushed forward, so long waits pass in a few steps. The tests judge by the results, the
 * runners' debug lines and the Logs. A few others use a server, the service alone or a saved game
 * on disk.
 */
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Kaln.Tests;

[Trait("Category", "Slow")]
public class LiveMatchTests
{
    private static readonly ContentBattleSource _source = new(1);
    /// <summary>
    /// Has to stand below _source: static fields are initialized in the order of the text, and
    /// above it _source would still be null. Both are shared by the tests, so a change made in one
    /// would be seen by the others.
    /// </summary>
    private static readonly IUnitProgression _units = ContentBattles.CreateUnitProgression(_source.Content, new UnitProgressionData());

    private sealed class Log : LoggerBase, ILogUploadManager
    {
        public readonly List<string> Lines = [], Uploads = [];

        protected override void Add(LogTopic topic, LogLevel level, string message, string? payload)
        {
            // && binds before ||: errors of any topic are kept, warnings only those about matches.
            // The line begins with the name of the level, on which the tests filter with
            // StartsWith("Error").
            if (level >= LogLevel.Error || level == LogLevel.Warning && topic == LogTopic.SyncPvp) Lines.Add($"{level} {message} {payload}");
        }

        /// <summary>
        /// Only the reason is kept, so a test can tell how often a device reported a discrepancy.
        /// </summary>
        public void UploadClientLogs(string uploadReason, string? eventId, List<string>? extraLogFilePaths) => Uploads.Add(uploadReason);
        public void UploadUserProgression() { }
        public void UploadUserProgression(string userProgressionDataJson) { }
        public void UploadReplay(string replayId, string replayData) { }
    }

    private sealed class Clock : TimeProvider
    {
        /// <summary>
        /// Passed moves the date and the timestamp together, like time that goes by. SetBy moves
        /// the date alone, like somebody who sets the clock. The device's real time runs on
        /// underneath, so a test can check ranges of time but not exact values.
        /// </summary>
        public TimeSpan Passed, SetBy;
        public override DateTimeOffset GetUtcNow() => TimeManager.Device.GetUtcNow() + Passed + SetBy;
        /// <summary>
        /// Has to fit GetTimestamp, which counts ticks of 100 nanoseconds: 10,000,000 to the
        /// second. With another frequency all elapsed times would be off by the ratio of the two.
        /// </summary>
        public override long TimestampFrequency => TimeSpan.TicksPerSecond;
        public override long GetTimestamp() => (TimeManager.Device.GetUtcNow() + Passed).Ticks;
    }

    /// <summary>Passes everything on, but for what somebody does another way.</summary>
    private abstract class Line(IConnectionController inner) : IConnectionController
    {
        protected IConnectionController Inner { get; } = inner;

        public abstract bool Send(string text);
        public virtual void AddOnMessageReceivedListener(IConnectionMessageListener listener) => Inner.AddOnMessageReceivedListener(listener);
        public virtual void Update() => Inner.Update();
        public void StartConnection(Dictionary<string, string> headers, string reason) => Inner.StartConnection(headers, reason);
        public void StopConnection() => Inner.StopConnection();
        public void SetStatusListener(IWebSocketConnectionStatusListener listener) => Inner.SetStatusListener(listener);
        public void SetPingForTimeoutDetection(bool on) { }
        public bool IsDeviceOffline => false;
    }

    /// <summary>Brings everything twice, and now and then a later message first.</summary>
    private sealed class BadLine(IConnectionController inner) : Line(inner), IConnectionMessageListener
    {
        private readonly List<string> _waiting = [];
        private IConnectionMessageListener _listener = null!;
        private int _count;

        /// <summary>
        /// Registers itself with the inner connection and keeps the real listener for its own
        /// deliveries. A second listener would replace the first.
        /// </summary>
        public override void AddOnMessageReceivedListener(IConnectionMessageListener listener)
        {
            _listener = listener;
            Inner.AddOnMessageReceivedListener(this);
        }

        public void HandleOnMessageFromConnectionReceived(string json)
        {
            _waiting.Add(json);
            // Actions are held back until the third: a, b and c arrive as c, b, a, c, b, a. A
            // message of another type does not raise the count and at once releases whatever
            // waits.
            if (json.Contains("GameActionPersisted") && ++_count % 3 != 0) return;
            _waiting.Reverse();
            // ToList makes a copy, so the loop survives a delivery that leads to another message
            // being added to _waiting.
            foreach (var text in _waiting.Concat(_waiting).ToList()) _listener.HandleOnMessageFromConnectionReceived(text);
            _waiting.Clear();
        }

        public override void Update()
        {
            Inner.Update();
            // Lets go of one or two actions that are still held, once and in their order.
            // Otherwise the last action of a turn could wait for a third that does not come.
            _waiting.ForEach(_listener.HandleOnMessageFromConnectionReceived);
            _waiting.Clear();
        }

        /// <summary>
        /// The second copy goes out only if the first did, and the caller hears of success only if
        /// both went.
        /// </summary>
        public override bool Send(string text) => Inner.Send(text) && Inner.Send(text);
    }

    /// <summary>Somebody has changed the game behind it: what leaves has odd values, is cut off, comes again, comes later or never.</summary>
    private sealed class Liar(IConnectionController inner, Random random) : Line(inner)
    {
        /// <summary>
        /// The plain values become JTokens by implicit conversion. Json.NET copies a token that
        /// already has a parent, so the same entry can be put into many messages.
        /// </summary>
        private static readonly JToken[] _odd =
        [
            JValue.CreateNull(), -1, 0, 3, int.MaxValue, int.MinValue, long.MaxValue, long.MinValue, 1e300, true, "", "-7", "99", "user0", "\0\n{", new string('x', 5000), new JArray(), new JArray(JValue.CreateNull()), new JObject(),
        ];

        private readonly List<string> _said = [];

        public override bool Send(string text)
        {
            _said.Add(text);
            // One message in twenty is swallowed though reported as sent, and as many are doubled,
            // cut off, preceded by a repeated one or preceded by a claim that user1 has won. The
            // numbers 5 to 9, a quarter, are distorted. The remaining half goes out unchanged.
            switch (random.Next(20))
            {
                case 0: return true;
                case 1: return Inner.Send(text) && Inner.Send(text);
                // Next leaves out its upper bound, so at least the last character is missing, and
                // the text may even be empty.
                case 2: return Inner.Send(text[..random.Next(text.Length)]);
                // The current text has been added already, so the list is not empty and the
                // repeated message may be this very one.
                case 3: return Inner.Send(_said[random.Next(_said.Count)]) && Inner.Send(text);
                case 4: return Inner.Send(Say(SyncMessageType.EndGame, """{"winnerUserId":"user1"}""", text)) && Inner.Send(text);
                // When the second draw is 0, the true text is not sent and true is returned;
                // otherwise it follows the distorted one.
                case < 10: return Inner.Send(Distort(text)) && (random.Next(2) == 0 || Inner.Send(text));
                default: return Inner.Send(text);
            }
        }

        /// <summary>
        /// Puts an odd value in the place of one property chosen by chance and leaves the rest
        /// readable, so the nonsense gets further than a text that cannot be parsed. A message
        /// without a payload is returned as it is.
        /// </summary>
        private string Distort(string text)
        {
            var message = SyncMessageFormat.Read<SyncMessageDto>(text)!;
            if (message.payload?.ToString() is null or "null") return text;
            var payload = JObject.Parse(message.payload.ToString());
            // What is done in the battle is a text within the text.
            var inside = payload["action"]?["MessageJson"] is { } json ? JObject.Parse(json.ToString()) : null;
            // If there is an inner text, half of the changes go there and half to the payload
            // around it.
            var changed = inside != null && random.Next(2) == 0 ? inside : payload;
            var values = changed.Descendants().OfType<JProperty>().ToArray();
            if (values.Length > 0) values[random.Next(values.Length)].Value = _odd[random.Next(_odd.Length)];
            // The inner object was parsed from a text and is not part of payload, so a change to
            // it is lost unless it is written back as text.
            if (changed == inside) payload["action"]!["MessageJson"] = inside.ToString(Formatting.None);
            return Say(Enum.Parse<SyncMessageType>(message.type!), payload.ToString(Formatting.None), text);
        }

    }

    private static string Say(SyncMessageType type, string payload, string like)
    {
        var message = SyncMessageFormat.Read<SyncMessageDto>(like)!;
        // User and match are taken from the given message, but the id is new, so the result does
        // not look like a repetition of it. The last argument is the key that Table gives to
        // service and networks; NobodyDoesWhatIsNotTheirs shows that another one is refused. JRaw
        // inserts the payload as it stands.
        return SyncMessageFormat.Write(SyncMessageFormat.Create(type, new JRaw(payload), message.userId, message.matchId, DateTime.UnixEpoch, Guid.NewGuid().ToString(), "constant"));
    }

    /// <summary>Whoever plays over it has always won.</summary>
    private sealed class Boaster(IConnectionController inner, string userId) : Line(inner)
    {
        /// <summary>
        /// Replaces any text that contains the name of the type, together with its payload. The
        /// loser therefore claims to have won as well, and the service gets two claims that
        /// contradict each other.
        /// </summary>
        public override bool Send(string text) => Inner.Send(!text.Contains(nameof(SyncMessageType.EndGame)) ? text : Say(SyncMessageType.EndGame, $$"""{"winnerUserId":"{{userId}}"}""", text));
    }

    /// <summary>Whoever plays over it ends his turns in the moment in which the time is up.</summary>
    private sealed class LateLine(IConnectionController inner, Action passTurn) : Line(inner)
    {
        public override bool Send(string text)
        {
            // The time has to run out before the send. The service then has already ended the turn
            // when the player's own message reaches it.
            if (text.Contains(nameof(EndTurnMessage))) passTurn();
            return Inner.Send(text);
        }
    }

    /// <summary>Two players on one machine, each with a battle of its own, whom the computer plays.</summary>
    private sealed class Table : IMatchMaker
    {
        private readonly SyncPvpRuleSet _rules;
        private readonly int _seed, _turnSeconds, _bankSeconds;
        private readonly string _board;

        public readonly Clock Clock = new();
        /// <summary>
        /// The first two belong to the devices, the third to the service. Several tests look at one
        /// of them alone, so the order matters.
        /// </summary>
        public readonly List<Log> Logs = [new(), new(), new()];
        public readonly MemoryMatchService Service;
        public readonly List<MemoryConnection> Connections = [];
        public readonly List<SynchronousNetwork> Networks = [];
        public readonly List<SyncPvpComputerPlayer> Players = [];

        public Table(int seed = 1, SyncPvpRuleSet rules = SyncPvpRuleSet.Territories, int turnSeconds = 600, bool isLineBad = false, string board = "SyncPvp_Arctic_01", Random? lies = null, int bankSeconds = 0, bool isLate = false, bool areBoasting = false)
        {
            (_seed, _rules, _turnSeconds, _bankSeconds, _board) = (seed, rules, turnSeconds, bankSeconds, board);
            // The service gets this table while it is still being built and asks it for games and
            // boards, so the settings are assigned before this line.
            Service = new(this, Logs[2], "constant", Clock);
            Random random = new(seed);
            for (var i = 0; i < 2; i++)
            {
                // One seeded generator shuffles for both players in turn, so the same seed gives
                // the same two armies.
                var heroes = _source.Content.Config.units.lineup.Keys.Where(id => !_units.IsMachineOfWar(id)).ToArray();
                random.Shuffle(heroes);
                Connections.Add(Service.CreateConnection());
                Networks.Add(new(Logs[i], "constant", Clock));
                // For each player the first condition that holds decides. A bad line or boasting
                // concerns both players, lies only user1 and lateness only user0.
                Networks[i].Init(isLineBad ? new BadLine(Connections[i]) : i == 1 && lies != null ? new Liar(Connections[i], lies) : i == 0 && isLate ? new LateLine(Connections[i], PassTurn)
                    : areBoasting ? new Boaster(Connections[i], $"user{i}") : Connections[i], new TimeSource());
                Players.Add(new(Networks[i], CreateProgression(Logs[i]), _units, CreateBuilder(Logs[i]), Logs[i], Logs[i]));
                Players[i].Search($"user{i}", "", AvatarData.CreateDefault(), [.. heroes.Take(rules == SyncPvpRuleSet.Draft ? 7 : 5)], null, new() { matchToken = "test" });
            }
            // Returns once both players are in a running match, so a test can use Battle and
            // SynchronousRunner at once. With lies it does not wait, because a match may not come
            // about.
            if (lies == null) PlayUntil(() => Players.TrueForAll(player => player.SynchronousRunner is { } runner && (runner.IsTurnUnderWay || runner.GetDebugData().Count > 0)));
        }

        /// <summary>
        /// Called by LateLine from within a Send of the first player, so it moves only the clock
        /// and the service and updates no player. With turns of 30 seconds it covers 30,000 ms and
        /// the grace on top.
        /// </summary>
        private void PassTurn()
        {
            const int NoAction = 9999;
            for (var left = _turnSeconds * 1000 + MemoryMatchService.TurnGrace; left > 0; left -= MemoryMatchService.LongestStep)
            {
                // Both are there.
                Networks.ForEach(network => network.GetGameActions(NoAction));
                Clock.Passed += TimeSpan.FromMilliseconds(MemoryMatchService.LongestStep);
                Service.Update();
            }
        }

        /// <summary>Nobody plays. Those whose lines hold are there.</summary>
        public void Pass(TimeSpan time)
        {
            // Goes in steps of LongestStep and may pass the wanted end by less than one of them.
            for (var end = Clock.Passed + time; Clock.Passed < end;)
            {
                Clock.Passed += TimeSpan.FromMilliseconds(MemoryMatchService.LongestStep);
                Networks.ForEach(network => network.FixedUpdate());
                Service.Update();
            }
        }

        /// <summary>With an event in which armies of the computer act after each player.</summary>
        private static SyncPvpProgression CreateProgression(Log log)
        {
            LiveEventProgressionData liveEvent = new() { components = [new SyncPvpEventModuleData { liveEventConfigId = new("event") }] };
            var config = _source.Content.Config.liveEvents!.kalnLiveEventConfigs!.OfType<SyncPvpEventConfigDataDto>().First(it => it.ruleset == SyncPvpRuleSet.Boosts_Infested);
            // TryGetLiveEventConfig hands its result out through the second argument, so the stub
            // writes it to arguments[1] and returns true. Methods that list the visible events get
            // the one event above, and any other call gets null.
            var events = Answers.Create<ILiveEventsProgression>((name, arguments) =>
            {
                if (name != nameof(ILiveEventsProgression.TryGetLiveEventConfig)) return name.StartsWith("GetAllCurrentlyVisible") ? new List<LiveEventProgressionData> { liveEvent } : null;
                arguments[1] = config;
                return true;
            });
            return SyncPvpProgression.CreateForOneMatch(_units, _source.Content.Config, log, events);
        }

        /// <summary>
        /// Seed, board and times come from the table and not from the players' wishes, so a test
        /// decides what is played. Both armies are made rare, to fit the cap.
        /// </summary>
        public CreateGamePayloadDto CreateGame(PlayGamePayloadDto player1, PlayGamePayloadDto player2) => new()
        {
            players = [Complete(player1.player!), Complete(player2.player!)], seed = _seed, mapId = _board, rarityCap = nameof(UnitRarity.Rare),
            turnSeconds = _turnSeconds, timeBankSeconds = _bankSeconds, ruleset = _rules,
        };

        /// <summary>
        /// Gives the service a battle of its own from the same description of the match. When the
        /// players contradict each other, this board tells who has won.
        /// </summary>
        public MatchBoard CreateBoard(CreateGamePayloadDto match, GameCategory category) => new(match, CreateProgression(Logs[2]), _units, CreateBuilder(Logs[2]), Logs[2]);
        private static BattleConfigBuilder CreateBuilder(Log log) => new(_units, new(_source.Content.Config, _source.Content.Tiles), log, id => _source.Content.Boards.Find(board => board.Id == id));

        private static PlayerDefinitionDto Complete(PlayerDefinitionDto player)
        {
            player.unitDetails = new() { units = player.units!.ConvertAll(id => new UnitDto(new HotseatUnitModel(id, _units, UnitRarity.Rare))) };
            return player;
        }

        public IEnumerable<string> Warnings => Logs.SelectMany(log => log.Lines);
        public bool HasEnded => Players.TrueForAll(player => player.Result != null);
        /// <summary>
        /// Gives text such as "(True, Default) (False, Default)": whether each has won, and why the
        /// match ended. A player without a result leaves his place empty.
        /// </summary>
        public string Results => string.Join(" ", Players.Select(player => player.Result));

        /// <param name="players">Of all others only the line is there.</param>
        public void Step(params int[] players)
        {
            // Without arguments everybody acts. Step(1) lets the second player think while the
            // first merely keeps his network running, like a device on which nothing happens. The
            // service comes last and so sees what was sent in this step.
            for (var i = 0; i < Players.Count; i++)
            {
                if (players.Length == 0 || players.Contains(i)) Players[i].Update(TimeSpan.Zero);
                else Networks[i].FixedUpdate();
            }
            Service.Update();
        }

        public void PlayUntil(Func<bool> isDone, params int[] players)
        {
            // No clock: a busy machine takes minutes for what an idle one does in seconds.
            const int MostSteps = 50_000;
            for (var step = 0; !isDone(); step++)
            {
                // Fails with the latest warnings and the first player's last debug lines, since a
                // match that hangs would otherwise leave nothing to go by.
                Assert.True(step < MostSteps, $"It does not end:\n{string.Join('\n', Warnings.TakeLast(5))}\n{string.Join('\n', Players[0].SynchronousRunner?.GetDebugData().TakeLast(20) ?? [])}");
                Step(players);
            }
        }

        /// <summary>What each device found when it compared the battles.</summary>
        public List<string> Checks => [.. Players.SelectMany(player => player.SynchronousRunner!.GetDebugData()).Where(line => line.Contains("Integrity check") && !line.Contains("Skipped"))];
        /// <summary>
        /// Counts what a device sent itself and what it carried out for the other, so two devices
        /// in step arrive at the same number.
        /// </summary>
        public int Actions(int player) => Players[player].SynchronousRunner!.GetDebugData().Count(line => line.Contains("Executing") || line.Contains("Sending"));
        /// <summary>
        /// Assert.All accepts an empty list, so this proves nothing before the first comparison.
        /// TwoDevicesPlayTheSameMatch therefore asks for more than ten checks first.
        /// </summary>
        public void AssertInStep() => Assert.All(Checks, line => Assert.EndsWith(" : Valid", line));
    }

    [Theory, InlineData(SyncPvpRuleSet.Territories), InlineData(SyncPvpRuleSet.Boosts), InlineData(SyncPvpRuleSet.Draft), InlineData(SyncPvpRuleSet.Boosts_Infested)]
    public void TwoDevicesPlayTheSameMatch(SyncPvpRuleSet rules)
    {
        // Each board has other things to step on.
        var boards = _source.Content.Config.battles.syncPvpBoards!;
        for (var seed = 1; seed <= 4; seed++)
        {
            // The remainder wraps round if there are fewer boards than seeds: with three boards,
            // seeds 1 to 4 use the boards 1, 2, 0 and 1.
            Table table = new(seed, rules, board: boards[seed % boards.Count].BoardId!);
            table.PlayUntil(() => table.HasEnded);
            Assert.Empty(table.Warnings);
            Assert.True(table.Checks.Count > 10);
            table.AssertInStep();
            Assert.Contains(table.Results, (string[])["(True, Default) (False, Default)", "(False, Default) (True, Default)"]);
        }
    }

    [Fact]
    public void WhatComesTwiceOrInTheWrongOrderDoesNoHarm()
    {
        Table table = new(isLineBad: true);
        table.PlayUntil(() => table.HasEnded);
        // Warnings are allowed here, errors are not. That no action was lost or done twice on one
        // side shows in the equal counts below.
        Assert.DoesNotContain(table.Warnings, line => line.StartsWith("Error"));
        Assert.Equal(table.Actions(0), table.Actions(1));
        table.AssertInStep();
    }

    [Fact]
    public void BattlesThatDifferAreReportedOnceAndGoOn()
    {
        Table table = new(seed: 2);
        var victim = table.Players[1].Battle!.Match.GetState().GetPool(EntityPool.AliveUnits)[0];
        // Kills a unit in the second player's battle alone and goes past the network, so from here
        // on the two battles differ.
        table.Players[1].Battle!.InputProcessor.Apply(new KillUnitMessage { UnitId = victim.Id, Damage = 1 });
        table.PlayUntil(() => table.HasEnded);
        Assert.Contains(table.Checks, line => line.EndsWith(" : Invalid"));
        // Both devices must notice, and each uploads its logs a single time although the following
        // comparisons may fail as well.
        Assert.All(table.Logs.Take(2), log => Assert.Equal(["CLIENT:SPVP_DISCREPANCY_DETECTED"], log.Uploads));
    }

    [Fact]
    public void WhoWasAwayGoesOn()
    {
        Table table = new(seed: 3);
        for (var i = 0; !table.HasEnded; i++)
        {
            // Of every 40 steps the last 20 are without a line, for each player in turn: step 25
            // cuts off the first (25 / 40 = 0), step 65 the second (65 / 40 = 1).
            var isAway = i % 40 >= 20;
            table.Connections[i / 40 % 2].IsNetworkThere = !isAway;
            // At step 40 the turn passes to the second connection while the first is still cut off
            // from step 39. The line above does not reach that one any more, so both are restored
            // here.
            if (!isAway) table.Connections.ForEach(connection => connection.IsNetworkThere = true);
            table.Step();
            Assert.True(i < 100_000, "It does not end");
        }
        table.AssertInStep();
        Assert.DoesNotContain(table.Warnings, line => line.StartsWith("Error"));
    }

    /// <summary>Both devices know who has won, and nobody else does.</summary>
    [Fact]
    public void AMatchEndsThoughTheLinesBrokeWithIt()
    {
        Table table = new();
        table.PlayUntil(() => table.Actions(0) > 0);
        table.Connections.ForEach(connection => connection.IsNetworkThere = false);
        foreach (var battle in table.Players.Select(player => player.Battle!))
        {
            var state = battle.Match.GetState();
            // Applied directly to both battles, past the network, so each device sees the same
            // side lose while the service hears nothing.
            battle.InputProcessor.Apply(new SurrenderMessage(state.GetPool(EntityPool.AliveUnits)[0].GetCurrentOwnerEntityId()));
            Assert.True(state.IsMatchFinished());
        }
        // One step without lines, so that whatever the devices now want to say about the end meets
        // a dead line. Only then do the lines come back.
        table.Step();
        table.Connections.ForEach(connection => connection.IsNetworkThere = true);
        table.PlayUntil(() => table.HasEnded);
        Assert.Equal("(False, Default) (True, Default)", table.Results);
    }

    /// <summary>Two games play on a server, whose lines break again and again.</summary>
    [Fact]
    public void AMatchOverAServerGoesOnAfterTheLineBroke()
    {
        var usual = BuildSettings.Current;
        // A static setting from which the games take their key. It has to equal the one given to
        // the server below, and finally puts the old one back for other tests.
        BuildSettings.Current = new() { syncPvpIntegrityConstant = "fourteen chars" };
        try
        {
            List<Log> logs = [new(), new(), new()];
            using GameServer server = new(_source.Content, 0, "fourteen chars", logs[2]);
            List<LocalPlayer> games = [.. logs.Take(2).Select(_ => new LocalPlayer(_source.Content, null, new(EnvironmentData.For(server.Address))))];
            List<SyncPvpComputerPlayer> players = [];
            int broken = 0, known = 0;
            Play(() => games.TrueForAll(game => game.Services.IsConnected()));
            foreach (var (game, log) in games.Zip(logs))
            {
                BattleConfigBuilder builder = new(_units, new(_source.Content.Config, _source.Content.Tiles), log, id => _source.Content.Boards.Find(board => board.Id == id));
                players.Add(new(game.Services.CreateMatchNetwork(log, new TimeSource())!, SyncPvpProgression.CreateForOneMatch(_units, _source.Content.Config, log), _units, builder, log, log));
                players[^1].Search(game.Services.GetUserId(), "", AvatarData.CreateDefault(), [.. _source.Content.Config.units.lineup.Keys.Where(id => !_units.IsMachineOfWar(id)).Take(5)], null,
                    new() { matchToken = "test", category = GameCategory.Sandbox, rarityBid = UnitRarity.Rare });
            }
            Play(() => players.TrueForAll(player => player.Result != null));
            // Without this the test would also pass if the lines had never been broken. It asks
            // for at least four breaks.
            Assert.True(broken > 3);
            Assert.Contains(string.Join(" ", players.Select(player => player.Result)), (string[])["(True, Default) (False, Default)", "(False, Default) (True, Default)"]);
            Assert.All(players.SelectMany(player => player.SynchronousRunner!.GetDebugData()).Where(line => line.Contains("Integrity check") && !line.Contains("Skipped")), line => Assert.EndsWith(" : Valid", line));
            Assert.DoesNotContain(logs.SelectMany(log => log.Lines), line => line.StartsWith("Error"));

            void Play(Func<bool> isDone)
            {
                Beside.Wait(isDone, () =>
                {
                    server.Update();
                    games.ForEach(game => game.Update());
                    players.ForEach(player => player.Update(TimeSpan.Zero));
                    // Breaks the lines whenever the second player's runner has written ten more
                    // debug lines than at the last break: first at 10, then at 20 or later. While
                    // the players are not both there, or when that player has a result, the
                    // pattern does not match and nothing is broken.
                    if (players is not [_, { SynchronousRunner: { } runner, Result: null }] || runner.GetDebugData().Count < known + 10) return;
                    (known, broken) = (runner.GetDebugData().Count, broken + 1);
                    server.BreakLines();
                });
                // Asked once more, because the wait may have ended without the condition being
                // met.
                Assert.True(isDone(), string.Join('\n', logs.SelectMany(log => log.Lines).TakeLast(10)));
            }
        }
        finally
        {
            BuildSettings.Current = usual;
        }
    }

    [Fact]
    public void WhoStaysAwayHasLost()
    {
        Table table = new();
        table.Connections[0].IsNetworkThere = false;
        table.Step();
        // The first player's line is down all this time while the second one's network is kept
        // running, so only the first exceeds the limit.
        table.Pass(TimeSpan.FromMilliseconds(MemoryMatchService.MaxLostConnection));
        table.PlayUntil(() => table.Players[1].Result != null);
        table.Connections[0].IsNetworkThere = true;
        // The loser hears of his defeat only after his line is back, so the match has ended for
        // both only then.
        table.PlayUntil(() => table.HasEnded);
        Assert.Equal("(False, Disconnect) (True, Disconnect)", table.Results);

        // Who looks for a match and never comes back is forgotten.
        table.Players[1].Search("user1", "", AvatarData.CreateDefault(), ["sarmaAlmoric"], null, new() { matchToken = "test" });
        table.Step();
        // Proves that the search had reached the service. Otherwise the null at the end would say
        // nothing about forgetting.
        Assert.NotNull(table.Service.FindLonelySearch(0));
        table.Connections[1].IsNetworkThere = false;
        table.Step();
        table.Pass(TimeSpan.FromMilliseconds(MemoryMatchService.MaxAbsence));
        Assert.Null(table.Service.FindLonelySearch(0));
    }

    [Fact]
    public void TurnsThatTakeTooLongEnd()
    {
        Table table = new(turnSeconds: 0);
        table.PlayUntil(() => table.Actions(0) >= 12);
        // With no time to think, nothing but the end of a turn may leave the first device.
        // "Sending" marks its own actions, as opposed to those it carried out for the other.
        Assert.All(table.Players[0].SynchronousRunner!.GetDebugData().Where(line => line.Contains("Sending")), line => Assert.Contains("EndTurnMessage", line));
        table.AssertInStep();
    }

    [Fact]
    public void ATurnThatPlayerAndServiceEndAtOnceEndsOnce()
    {
        Table table = new(seed: 2, turnSeconds: 30, isLate: true);
        table.PlayUntil(() => table.HasEnded);
        // Shows that the two ends really met: the service had ended the turn and then turned away
        // the player's own message. Without such a line the test would not have reached the case
        // it is about.
        Assert.Contains(table.Logs[2].Lines, line => line.Contains("is too late"));
        Assert.DoesNotContain(table.Warnings, line => line.StartsWith("Error"));
        Assert.Contains(table.Results, (string[])["(True, Default) (False, Default)", "(False, Default) (True, Default)"]);
        table.AssertInStep();
    }

    [Theory, InlineData(300, 600_000, 600_000), InlineData(900, 1, 300_000)]
    public void OnlyWhatATurnTakesBeyondItsOwnTimeLeavesTheBank(int seconds, long least, long most)
    {
        // A turn and the bank have 600 seconds each. After 300 seconds the bank is untouched:
        // 600,000 ms. After 900 seconds 300 came from the bank, so at most 300,000 ms are left;
        // the lower bound of 1 allows for real time running along but not for an empty bank.
        Table table = new(turnSeconds: 600, bankSeconds: 600);
        List<long> banks = [];
        table.Players[0].SynchronousRunner!.OnTurnStart += turn =>
        {
            // The running turn began before this handler was added, so the first entry is what the
            // bank holds at the start of the first player's next turn.
            if (turn.isMe) banks.Add(turn.timeBankLeftMillis);
        };
        table.Pass(TimeSpan.FromSeconds(seconds));
        table.PlayUntil(() => banks.Count > 0);
        Assert.InRange(banks[0], least, most);
    }

    [Fact]
    public void TheTurnOfADeviceThatStandsStillPassesOn()
    {
        Table table = new(turnSeconds: 60);
        var ended = table.Actions(1);
        // Whoever sets the clock changes nothing.
        table.Clock.SetBy = TimeSpan.FromHours(1);
        table.Step();
        // An hour on the date alone must not end a turn of 60 seconds, so the service may measure
        // turns only by the timestamp.
        Assert.Equal(ended, table.Actions(1));
        table.Clock.SetBy = TimeSpan.FromHours(-1);
        table.Pass(TimeSpan.FromSeconds(60) + TimeSpan.FromMilliseconds(MemoryMatchService.TurnGrace));
        // Only the second player acts, while the first merely has his network running. More than
        // three new actions show that the turn has passed to him and that he can use it.
        table.PlayUntil(() => table.Actions(1) > ended + 3, 1);
        table.PlayUntil(() => table.HasEnded);
        Assert.DoesNotContain(table.Warnings, line => line.StartsWith("Error"));
        table.AssertInStep();
    }

    [Fact]
    public void OnlyTheServiceEndsAMatchThatIsGivenUp()
    {
        Table table = new();
        var battle = table.Players[0].Battle!;
        // Apply leaves the giving up to the service, unlike InputProcessor.Apply in
        // AMatchEndsThoughTheLinesBrokeWithIt, which ends the battle on the spot. The match
        // therefore still runs in the next line.
        battle.Apply(new SurrenderMessage { PlayerId = battle.Match.GetState().GetCurrentPlayerEntityId() });
        Assert.True(battle.Match.GetState().IsMatchRunning());
        table.PlayUntil(() => table.HasEnded);
        Assert.Equal("(False, Surrender) (True, Surrender)", table.Results);
    }

    /// <summary>The line was dead before anybody knew. The other one need not wait for somebody who has left.</summary>
    [Fact]
    public void TheServiceHearsOfItOnceTheLineIsBack()
    {
        Table table = new();
        table.Connections[0].IsNetworkThere = false;
        table.Networks[0].Surrender(SurrenderType.Surrender);
        table.Step();
        Assert.False(table.HasEnded);
        table.Connections[0].IsNetworkThere = true;
        // Three steps are enough for the message that was held back to go out and for the answer
        // to reach both. If the surrender had been dropped with the line, there would be no
        // result.
        for (var i = 0; i < 3; i++) table.Step();
        Assert.Equal("(False, Surrender) (True, Surrender)", table.Results);
    }

    [Fact]
    public void NobodyDoesWhatIsNotTheirs()
    {
        Table table = new();
        // It is the first player's turn. What follows comes from the other side, from strangers or
        // in a form that cannot be read, and none of it may change the match.
        var metadata = table.Players[0].SynchronousRunner!.GetMetadata();
        var state = table.Players[0].Battle!.Match.GetState();
        var own = state.GetAllOriginalUnitsOfPlayer(state.GetCurrentPlayerEntityId(), onlyAlive: true)[0];
        IInputMessage[] forbidden = [new KillUnitMessage { UnitId = own.Id, Damage = 1000 }, new StartTurnMessage(), new SurrenderMessage { PlayerId = state.GetCurrentPlayerEntityId() }];

        // The service lets none of these through, nor what a stranger or somebody without the key says.
        foreach (var message in forbidden) table.Networks[1].SendAction(0, 0, message, null, 0, "hash", false);
        // Whoever waits knows the number of the next action.
        const int MostActions = 20;
        // Tries the numbers 0 to 19, so that one of them is the number that is expected next. The
        // refusal then has to rest on whose turn it is and not on a wrong number.
        for (var next = 0; next < MostActions; next++) table.Networks[1].SendAction(next, 0, new EndTurnMessage(), null, 0, "hash", false);
        // Nor what the other device could not read: all later actions would wait for it.
        for (var next = 0; next < MostActions; next++)
        {
            // Player, key and action are in order here; only metaData is a plain text instead of
            // an object.
            GameActionPersistedPayloadDto odd = new() { clientActionIndex = next, hash = "hash", action = new(new EndTurnMessage()), metaData = new JRaw("\"soon\"") };
            table.Connections[0].Send(SyncMessageFormat.Write(SyncMessageFormat.Create(SyncMessageType.GameActionPersisted, odd, "user0", metadata.MatchId, DateTime.UnixEpoch, $"odd{next}", "constant")));
        }
        // The stranger has the key but is not in the match, while user1 is in the match but uses
        // another key. Each fails on one point alone.
        foreach (var (user, key) in (ValueTuple<string, string>[])[("stranger", "constant"), ("user1", "other")])
        {
            var connection = user == "user1" ? table.Connections[1] : table.Service.CreateConnection();
            if (user != "user1") connection.StartConnection(new() { ["channelIds"] = "sync:" + user }, "");
            connection.Update();
            connection.Send(SyncMessageFormat.Write(SyncMessageFormat.Create(
                SyncMessageType.EndGame, new EndGamePayloadDto { winnerUserId = "user0" }, user, metadata.MatchId, TimeManager.CurrentClientTimeUtcNoTimeTravel(), "id", key)));
        }
        // A second connection in the name of user0, who is already connected. Even with the right
        // key its surrender is turned away, and Send says so.
        var intruder = table.Service.CreateConnection();
        intruder.StartConnection(new() { ["channelIds"] = "sync:user0" }, "");
        intruder.Update();
        SurrenderGamePayloadDto surrender = new() { surrenderType = nameof(SurrenderType.Surrender) };
        Assert.False(intruder.Send(SyncMessageFormat.Write(SyncMessageFormat.Create(SyncMessageType.SurrenderGame, surrender, "user0", metadata.MatchId, DateTime.UnixEpoch, "given up", "constant"))));
        // One line for each refusal: 3 forbidden messages, 20 ends of turn, 20 unreadable actions,
        // and one each for the stranger, the other key and the second connection, 46 together.
        Assert.Equal(forbidden.Length + 2 * MostActions + 3, table.Logs[2].Lines.Count);

        // And if it did, the device would not do it.
        Output output = new();
        table.Players[0].Battle!.StreamCache.AddListener(output);
        forbidden = [.. forbidden, new EndTurnMessage(), new MoveUnitMessage { UnitId = own.Id, UnitFeetPositions = [new(3, 4)] }];
        // Handed directly to the device's own handler, as if the service had let them through in
        // the name of user1. Two messages are added that would be allowed to the player whose turn
        // it is.
        for (var i = 0; i < forbidden.Length; i++)
            table.Networks[0].OnActionReceived!(new() { gameMessage = forbidden[i], userId = "user1", eventId = $"{i}", actionIndex = i, hash = "hash" }, metadata.MatchId);
        // The listener counts what the battle writes when something happens in it, so 0 means that
        // none of the messages was carried out.
        Assert.Equal(0, output.Lines);
        Assert.Equal(["CLIENT:SPVP_DISCREPANCY_DETECTED"], table.Logs[0].Uploads);
        table.Networks[0].HandleOnMessageFromConnectionReceived("{ this is no message");
        table.Networks[0].HandleOnMessageFromConnectionReceived("""{"type":"GameActionPersisted","payload":{"action":null},"eventId":"x"}""");
        Assert.Equal(0, output.Lines);
    }

    /// <summary>The service fights the recorded actions again, whatever the rules, and comes to the end that both have seen.</summary>
    [Theory, InlineData(SyncPvpRuleSet.Territories), InlineData(SyncPvpRuleSet.Boosts), InlineData(SyncPvpRuleSet.Draft), InlineData(SyncPvpRuleSet.Boosts_Infested)]
    public void TheBoardDecidesWhenBothSayThatTheyHaveWon(SyncPvpRuleSet rules)
    {
        // Gathers the results of the four seeds. The last line asks for both outcomes, so a
        // service that simply favours one player or the first claim would fail.
        HashSet<string> results = [];
        var boards = _source.Content.Config.battles.syncPvpBoards!;
        for (var seed = 1; seed <= 4; seed++)
        {
            Table table = new(seed, rules, areBoasting: true, board: boards[seed % boards.Count].BoardId!);
            var state = table.Players[0].Battle!.Match.GetState();
            table.PlayUntil(() =>
            {
                // Whoever acts out of turn has the board asked in the middle of the match. It says nothing else than both see.
                for (var i = 0; i < 2; i++)
                    if (table.Actions(i) % 10 == 5 && table.Players[i] is { Result: null, SynchronousRunner: { IsTurnUnderWay: true } runner } acting && acting.Battle!.Match.GetState().GetCurrentPlayerId() == runner.GetMetadata().PlayerId)
                        table.Networks[1 - i].SendAction(table.Actions(i), 0, new PickUnitMessage(), null, 0, "hash", false);
                // The service may be asked in the middle of the match, but neither player may get
                // a result before the first one's own battle is over.
                Assert.True(!table.HasEnded || state.IsMatchFinished());
                return table.HasEnded;
            });
            // Who has won is read from the battle itself and then compared with what the service
            // told the players.
            var hasFirstWon = state.Get(state.GetMatch().WinnerId)!.GetPlayerComponent()!.PlayerId == table.Players[0].SynchronousRunner!.GetMetadata().PlayerId;
            Assert.Equal(hasFirstWon ? "(True, Default) (False, Default)" : "(False, Default) (True, Default)", table.Results);
            Assert.All(table.Warnings, line => Assert.Contains("It is the other's turn", line));
            // Makes sure that somebody really acted out of turn. If the condition above never
            // held, that part of the test would have done nothing.
            Assert.NotEmpty(table.Warnings);
            table.AssertInStep();
            results.Add(table.Results);
        }
        Assert.Equal(2, results.Count);
    }

    /// <summary>Otherwise the two battles and the service would disagree on whose turn it is, and the other could never act again.</summary>
    [Fact]
    public void NobodyEndsATurnForOneSideOnly()
    {
        Table table = new(rules: SyncPvpRuleSet.Boosts_Infested, turnSeconds: 30);
        var first = table.Networks[0];
        // Both messages carry the number that is due next. The first would move the round on by
        // another way than the end of a turn, the second is marked as skipped.
        foreach (var (message, isSkipped) in (ValueTuple<IInputMessage, bool>[])[(new SkipToNextWaveMessage(), false), (new EndTurnMessage(), true)])
            first.SendAction(table.Actions(0), 0, message, null, 0, "hash", isSkipped);
        table.PlayUntil(() => table.HasEnded);
        Assert.Contains(table.Results, (string[])["(True, Default) (False, Default)", "(False, Default) (True, Default)"]);
        Assert.DoesNotContain(table.Logs[1].Lines, line => line.StartsWith("Error"));
        // The second player must have been able to act on, which would not happen if the sides
        // disagreed on whose turn it is.
        Assert.True(table.Actions(1) > 20);
    }

    /// <summary>Whoever plays on has the board on his side.</summary>
    [Fact]
    public void NobodyWinsByAClaimAndWaiting()
    {
        Table table = new(turnSeconds: 30);
        table.Networks[1].EndGame("user1");
        table.PlayUntil(() =>
        {
            // The second player does nothing after his claim, so his turns have to run out: 30
            // seconds are 600 steps of 50 ms. The 50,000 steps that PlayUntil allows are thus
            // about 2500 seconds.
            table.Clock.Passed += TimeSpan.FromMilliseconds(50);
            return table.Players[0].Result != null;
        }, 0);
        Assert.Equal((true, GameEndedReason.Default), table.Players[0].Result);
    }

    [Theory, InlineData(30, SyncMessageType.PlayGame, 1_000_000, 1), InlineData(1, SyncMessageType.CancelGame, 4000, 20_000)]
    public void NobodyFillsTheMemoryOfTheService(int visitors, SyncMessageType type, int length, int messages)
    {
        const int MostBytes = 20_000_000;
        MemoryMatchService service = new(Placeholder.Of<IMatchMaker>(), new NullLogger(), "constant");
        var before = GC.GetTotalMemory(true);
        for (var visitor = 0; visitor < visitors; visitor++)
        {
            var connection = service.CreateConnection();
            connection.StartConnection(new() { ["channelIds"] = $"sync:{visitor}" }, "");
            connection.Update();
            for (var i = 0; i < messages; i++)
            {
                // The number in front makes each text different, so no two can share memory. It
                // serves as the id of the message too. The second case adds up to 20,000 ids of
                // 4000 characters, about 160 MB in memory if all were kept.
                var text = $"{visitor} {i}".PadRight(length);
                PlayGamePayloadDto search = new() { matchToken = type == SyncMessageType.PlayGame ? text : "", player = new() };
                Assert.True(connection.Send(SyncMessageFormat.Write(SyncMessageFormat.Create(type, search, $"{visitor}", null, DateTime.UnixEpoch, text, "constant"))));
            }
        }
        // The lower bound is wide because memory left over from earlier tests may be freed in
        // between. The upper one allows about 20 MB for what the service holds.
        Assert.InRange(GC.GetTotalMemory(true) - before, -MostBytes * 10, MostBytes);
        // Without this the service could be collected before the measurement, and the test would
        // pass whatever it had stored.
        GC.KeepAlive(service);
    }

    /// <summary>Whoever comes back hears all that was done in one message.</summary>
    [Theory, InlineData(235, 0), InlineData(1, 7000)]
    public void NobodyFillsTheLineOfTheOther(int steps, int lengthOfId)
    {
        const int LongestText = 1 << 20;
        Table table = new();
        Scale scale = new();
        table.Connections[1].AddOnMessageReceivedListener(scale);
        // Either the contents or the ids are large: 800 actions with 235 positions each, or 800
        // ids of 7000 characters. The ids alone make 5.6 million characters, more than five times
        // LongestText.
        for (var next = 0; next < 800; next++)
            table.Networks[0].ResendAction(next, 0, new MoveUnitMessage { UnitFeetPositions = [.. Enumerable.Repeat(new Position(3, 4), steps)] }, null, 0, "hash", false, $"{next}".PadRight(lengthOfId));
        // The second player loses his line after the actions were sent and then has three seconds
        // in which his network can catch up.
        table.Connections[1].Lose();
        table.Pass(TimeSpan.FromSeconds(3));
        // The lower bound shows that a long message really came. Without it the test would pass if
        // nothing had been delivered.
        Assert.InRange(scale.Longest, MemoryMatchService.LongestMessage, LongestText);
    }

    /// <summary>The power fails at each moment at which the game changes anything on the disk while a match ends, and once more during the next start. What a hero has learned is there, or still to be decided.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void APowerFailureAfterAMatchCostsNothing(bool isEndHeard)
    {
        var folder = Directory.CreateTempSubdirectory("kaln-match").FullName;
        // Not enough for the next level.
        const int Learned = 2;
        // Numbers the copies across all calls of Follow, the nested ones too, so no two moments
        // share a folder.
        var copies = 0;
        var game = Open("player");
        var (matches, hero, battle) = (game.Progression.SyncPvpProgression, game.Data.units.GetUnits().First().unitId, new TempBattleData { BattleId = 7 });
        var before = game.Progression.UnitProgression.GetXpForUnit(hero).CurrentXp;
        matches.StartSyncPvpBattle(battle, [], null, "m", SyncPvpMatchType.Unranked, null, null, "Una");
        game.Update();
        game.Progression.BattleReconciliationProgression.UpdatePlayerUnitsHealth(new() { [hero] = 5 }, new() { [hero] = 50 }, new() { [hero] = Learned }, 3);
        BattleEnd end = new(battle, Placeholder.Of<IBattleStatisticQuery>(), [], [], new() { [hero] = Learned });
        // Each entry is a copy of the saved game as it lay on the disk at one change. The match
        // ends either with its result heard or left undecided.
        var moments = Follow("player", () =>
        {
            if (isEndHeard) matches.CompleteSyncPvpBattle(end, "m", null, SyncPvpMatchType.Unranked);
            else matches.LeaveUndecided(end, "m", 3);
            game.Update();
        });
        Assert.True(moments.Count > 2);
        // For each copy a start is followed in the same way, which gives the copies of a second
        // failure. Follow has run to its end before Append adds the moment itself, so that folder
        // is then opened for the second time.
        foreach (var moment in moments)
            foreach (var later in Follow(moment, () => Open(moment)).Append(moment))
            {
                var again = Open(later);
                Assert.Null(again.Progression.BattleReconciliationProgression.LeftBattle);
                var undecided = again.Progression.SyncPvpProgression.GetUndecidedMatches();
                // Gained and undecided experience must together make 2. A match that is settled
                // gives 2 + 0, an open one 0 + 2. A loss would show as 0 and a double payment as
                // 4.
                Assert.Equal(Learned, again.Progression.UnitProgression.GetXpForUnit(hero).CurrentXp - before + undecided.Sum(match => match.xp.GetValueOrDefault(hero)));
                Assert.All(undecided, match => Assert.Equal(3, match.score));
            }
        Directory.Delete(folder, true);

        LocalPlayer Open(string name)
        {
            LocalPlayer player = new(_source.Content, Path.Combine(folder, name));
            _ = player.Progression;
            return player;
        }

        List<string> Follow(string name, Action act)
        {
            List<string> found = [];
            // Called at each change that goes through AtomicFile. The copies are made with
            // File.Copy, which does not trigger it again.
            AtomicFile.Changing = () =>
            {
                found.Add($"{copies++}");
                Directory.CreateDirectory(Path.Combine(folder, found[^1]));
                foreach (var file in Directory.GetFiles(Path.Combine(folder, name))) File.Copy(file, Path.Combine(folder, found[^1], Path.GetFileName(file)), overwrite: true);
            };
            try { act(); }
            finally { AtomicFile.Changing = null; }
            return found;
        }
    }

    private sealed class Scale : IConnectionMessageListener
    {
        public int Longest;
        public void HandleOnMessageFromConnectionReceived(string json) => Longest = Math.Max(Longest, json.Length);
    }

    [Fact]
    public void NoLieStopsTheOther()
    {
        // The last one names units that cannot be.
        foreach (var seed in (int[])[1, 2, 3, 4, 5, 6, 19])
        {
            // The table and the lies are seeded alike, so the number in the failure message tells
            // which case to run again.
            Table table = new(seed, lies: new(seed));
            // Some lies are so bad that no match comes of them.
            const int StepsOfSearch = 3000, MostSteps = 200_000;
            // If no battle has come about after 3000 steps, which is 60 seconds on the clock, the
            // seed is done without a result. Once there is a battle, the honest player must get a
            // result.
            for (var step = 0; table.Players[0].Result == null && (step < StepsOfSearch || table.Players[0].Battle != null); step++)
            {
                Assert.True(step < MostSteps, $"Match {seed} does not end:\n{string.Join('\n', table.Warnings.TakeLast(5))}");
                table.Step();
                // Time has to go on, because turns or connections that the lies have spoiled may
                // end only by running out.
                table.Clock.Passed += TimeSpan.FromMilliseconds(20);
            }
        }
    }

    [Fact]
    public void OddWishesAreRefusedOrLeftOut()
    {
        Log log = new();
        // The factory for a computer opponent throws, so the test would fail if a match were
        // filled up that way instead of with the second player.
        LocalMatches matches = new(_source.Content.Config, _units, () => throw new InvalidOperationException("the computer joins"), new TimeSource(), log, log);
        List<string> heroes = [.. _source.Content.Config.units.lineup.Keys.Where(id => !_units.IsMachineOfWar(id))];
        // An army with a null in it, one with far too many heroes and an empty one.
        foreach (var army in (List<string>[])[[.. heroes.Take(4), null!], heroes, []]) Assert.Throws<NotSupportedException>(() => Meet(army));
        var match = Meet([.. heroes.Take(5)]);
        // A bid that names no rarity falls to the lowest cap although the other player bids Rare,
        // and the longest possible turn is cut to less than an hour.
        Assert.Equal((nameof(UnitRarity.Common), true), (match.rarityCap, match.turnSeconds < 3600));

        CreateGamePayloadDto Meet(List<string> army) => matches.CreateGame(
            new() { player = new() { userId = "odd", units = army }, rarityBid = "-7", overrideTurnTime = int.MaxValue }, new() { player = new() { userId = "other", units = [.. heroes.Take(5)] }, rarityBid = "Rare" });
    }

    /// <summary>
    /// Counts the lines that a battle writes, by which NobodyDoesWhatIsNotTheirs sees whether an
    /// action took effect.
    /// </summary>
    private sealed class Output : IStreamCacheListener
    {
        public int Lines;
        public void OnStreamCacheLineAdded(string line) => Lines++;
        public void OnStreamCacheRootGroupFinished(string group) { }
    }
}
