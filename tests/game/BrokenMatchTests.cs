using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>In the middle of a live match a game or the server ends or stands still.</summary>
[Trait("Category", "Slow")]
public sealed class BrokenMatchTests : IDisposable
{
    private static readonly ContentBattleSource _source = new(1);
    private static readonly IUnitProgression _units = ContentBattles.CreateUnitProgression(_source.Content, new UnitProgressionData());

    /// <summary>Minutes pass in seconds, for games, lines and services alike.</summary>
    private sealed class Clock(TimeProvider usual) : TimeProvider
    {
        private readonly DateTimeOffset _start = usual.GetUtcNow();
        public TimeSpan Passed;
        public override DateTimeOffset GetUtcNow() => _start + Passed;
        public override long TimestampFrequency => TimeSpan.TicksPerSecond;
        public override long GetTimestamp() => Passed.Ticks;
    }

    private sealed class Log : LoggerBase
    {
        public readonly List<string> Lines = [];

        protected override void Add(LogTopic topic, LogLevel level, string message, string? payload)
        {
            if (level >= LogLevel.Warning) Lines.Add($"{level} {message}");
        }
    }

    private readonly TimeProvider _usualTime = TimeManager.Device;
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-broken").FullName;
    private readonly Clock _clock = new(TimeManager.Device);

    public BrokenMatchTests() => TimeManager.Device = _clock;

    public void Dispose()
    {
        TimeManager.Device = _usualTime;
        Directory.Delete(_folder, true);
    }

    /// <summary>Two players, whom the computer plays, in a duel or over a server. Whoever stands still is not updated; all that others send waits for them.</summary>
    private sealed class Match : IDisposable
    {
        private const string Constant = "fourteen chars";

        private readonly Clock _clock;
        private readonly string _path;
        private readonly bool _isDuel;
        private readonly List<AConnectionController> _lines = [];
        private readonly List<SynchronousNetwork> _networks = [];
        private LocalMatches? _matches;
        private MatchHost? _host;
        private GameServer? _server;
        private int _port, _held;

        public readonly Log Log = new();
        public readonly List<SyncPvpComputerPlayer> Players = [];
        public bool IsServiceThere = true;
        public readonly bool[] ArePlayersThere = [true, true];

        public Match(Clock clock, string path, bool isDuel)
        {
            (_clock, _path, _isDuel) = (clock, path, isDuel);
            OpenService();
            for (var i = 0; i < 2; i++)
            {
                SynchronousNetwork network = new(Log, isDuel ? "" : Constant);
                AConnectionController line = !isDuel ? new WebsocketController(() => $"ws://localhost:{_port}/syncpvp", false, () => null, (url, headers) => ServerTransport.For(url, null).OpenSocket(url, headers)) { IsForMatches = true }
                    : i > 0 ? new MatchGuest(path) { Greeted = network.SignWith } : _matches!.CreateConnection();
                if (isDuel && i == 0) network.SignWith(_matches!.IntegrityConstant);
                network.Init(line, new TimeSource());
                _lines.Add(line);
                _networks.Add(network);
                Players.Add(new(network, SyncPvpProgression.CreateForOneMatch(_units, _source.Content.Config, Log), _units, CreateBuilder(Log), Log, new NoLogUploads()));
                List<string> heroes = [.. _source.Content.Config.units.lineup.Keys.Where(id => !_units.IsMachineOfWar(id)).Skip(i * 5).Take(5)];
                PlayGameConfig search = new() { matchToken = "test", category = GameCategory.Sandbox, rarityBid = UnitRarity.Rare, overrideRuleset = SyncPvpRuleSet.Territories, overrideTurnTime = 30, overrideTimeBank = 0 };
                Players[i].Search($"user{i}", "", AvatarData.CreateDefault(), heroes, null, search);
                if (line is not MatchGuest) continue;
                // Nobody has heard that: the host opens the door later.
                Play(network.IsConnected);
                network.PlayGame("", AvatarData.CreateDefault(), heroes, null, search);
            }
        }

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
                _server = new(_source.Content, _port, Constant, Log);
                _port = new Uri(_server.Address).Port;
            }
        }

        public void EndService()
        {
            _host?.Dispose();
            _server?.Dispose();
            (_host, _server, _matches) = (null, null, null);
        }

        public void EndPlayer(int player) => _lines[player].StopConnection();

        public void Play(Func<bool> isDone)
        {
            var limit = _clock.Passed + TimeSpan.FromMinutes(10);
            Beside.Wait(isDone, () =>
            {
                if (_clock.Passed > limit) Assert.Fail($"It does not go on:\n{string.Join('\n', Log.Lines.TakeLast(10))}\n{string.Join("\n\n", Players.Select((_, i) => string.Join('\n', Debug(i).TakeLast(10))))}");
                Step();
            });
        }

        private void Step()
        {
            if (IsServiceThere)
            {
                _server?.Update();
                _host?.FixedUpdate();
                _matches?.FixedUpdate();
            }
            for (var i = 0; i < Players.Count; i++)
                if (ArePlayersThere[i]) Players[i].Update(TimeSpan.Zero);
            // The lines are real, and a busy machine takes its time.
            const int LongestWait = 3_000, MostHeld = 300;
            var isLate = IsServiceThere && (_host ?? (object?)_server) != null && _networks.Where((network, i) => ArePlayersThere[i] && network.Silence > LongestWait).Any();
            if (isLate && _held++ < MostHeld) return;
            _held = 0;
            _clock.Passed += TimeSpan.FromMilliseconds(100);
        }

        public void Dispose()
        {
            _lines.ForEach(line => line.StopConnection());
            Players.ForEach(player => player.Dispose());
            EndService();
        }
    }

    /// <summary>Without a server everything stands still together.</summary>
    [Fact]
    public void AMatchAgainstTheComputerGoesOnAfterTheGameStoodStill()
    {
        Log log = new();
        LocalMatches matches = new(_source.Content.Config, _units, () => CreateBuilder(log), new TimeSource(), log, new NoLogUploads());
        using SyncPvpComputerPlayer player = new(matches.CreateNetwork(), SyncPvpProgression.CreateForOneMatch(_units, _source.Content.Config, log), _units, CreateBuilder(log), log, new NoLogUploads());
        player.Search("me", "", AvatarData.CreateDefault(), [.. _source.Content.Config.units.lineup.Keys.Where(id => !_units.IsMachineOfWar(id)).Take(5)], null, new() { matchToken = "test", rarityBid = UnitRarity.Rare });
        Play(() => player.SynchronousRunner is { IsTurnUnderWay: true });
        _clock.Passed += TimeSpan.FromSeconds(34);
        var known = player.SynchronousRunner!.GetDebugData().Count;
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

    public enum Who { Guest, Host, Player, Server }

    private const string GoesOn = "", Won = "(True, Disconnect)", Lost = "(False, Disconnect)", CalledOff = "(False, Aborted)";

    /// <param name="isEnded">Otherwise it stands still.</param>
    /// <param name="seconds">After which it goes on or begins anew. 0 for never.</param>
    /// <param name="ofFirst">What the host reads, or the player who stays. None for who is gone for good.</param>
    /// <param name="ofSecond">What the guest reads, or the player who is gone.</param>
    [Theory]
    [InlineData(Who.Guest, false, 10, GoesOn, GoesOn), InlineData(Who.Guest, false, 0, Won, null), InlineData(Who.Guest, false, 50, Won, Lost), InlineData(Who.Guest, true, 0, Won, null)]
    [InlineData(Who.Host, false, 10, GoesOn, GoesOn), InlineData(Who.Host, false, 0, null, CalledOff), InlineData(Who.Host, false, 50, CalledOff, CalledOff)]
    [InlineData(Who.Host, true, 0, null, CalledOff), InlineData(Who.Host, true, 10, null, CalledOff)]
    [InlineData(Who.Player, false, 10, GoesOn, GoesOn), InlineData(Who.Player, false, 0, Won, null), InlineData(Who.Player, false, 50, Won, Lost), InlineData(Who.Player, true, 0, Won, null)]
    [InlineData(Who.Server, false, 10, GoesOn, GoesOn), InlineData(Who.Server, false, 0, CalledOff, CalledOff), InlineData(Who.Server, false, 50, CalledOff, CalledOff)]
    [InlineData(Who.Server, true, 0, CalledOff, CalledOff), InlineData(Who.Server, true, 10, CalledOff, CalledOff)]
    public void BothGoOnOrReadWithinAMinuteWhatBecameOfTheMatch(Who who, bool isEnded, int seconds, string? ofFirst, string? ofSecond)
    {
        for (var turn = 0; turn < 2; turn++)
        {
            using Match match = new(_clock, Path.Combine(_folder, "line"), isDuel: who is Who.Guest or Who.Host);
            match.Play(() => match.Actions(0) > 3 && match.IsTurnOf(turn));
            var (isService, start) = (who is Who.Host or Who.Server, _clock.Passed);
            if (isService) match.IsServiceThere = false;
            if (who != Who.Server) match.ArePlayersThere[who == Who.Host ? 0 : 1] = false;
            if (isEnded && isService) match.EndService();
            else if (isEnded) match.EndPlayer(1);
            if (seconds > 0)
            {
                match.Play(() => _clock.Passed - start >= TimeSpan.FromSeconds(seconds));
                if (isEnded) match.OpenService();
                // A game that begins anew knows nothing of the match.
                else match.ArePlayersThere.AsSpan().Fill(true);
                match.IsServiceThere = true;
            }
            if (ofFirst == GoesOn)
            {
                var (first, second) = (match.Actions(0), match.Actions(1));
                match.Play(() => match.Actions(0) > first + 10 && match.Actions(1) > second + 10);
                Assert.All(match.Debug(0).Concat(match.Debug(1)).Where(line => line.Contains("Integrity check") && !line.Contains("Skipped")), line => Assert.EndsWith(" : Valid", line));
            }
            else
            {
                match.Play(() => (ofFirst == null || match.Players[0].Result != null) && (ofSecond == null || match.Players[1].Result != null));
                Assert.InRange(_clock.Passed - start, TimeSpan.Zero, TimeSpan.FromMinutes(1));
            }
            Assert.Equal((ofFirst ?? "", ofSecond ?? ""), ($"{match.Players[0].Result}", $"{match.Players[1].Result}"));
            Assert.DoesNotContain(match.Log.Lines, line => line.StartsWith("Error"));
        }
    }
}
