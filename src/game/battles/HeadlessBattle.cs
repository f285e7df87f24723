using KalnBattle;
using KalnBattle.AI;
using KalnClient;
using KalnCore;

namespace Kaln;

/// <summary>Makes battles for the commands and tests that fight them.</summary>
public interface IBattleSource
{
    /// <summary>Makes a battle between two computer players, the same for the same seed. Several threads may call it at once.</summary>
    BattleConfiguration Create(int seed);
}

/// <param name="Failure">Why the battle counts as failed; further lines tell where it happened.</param>
/// <param name="Errors">The errors that the battle logged, each kind once, with where it came from.</param>
/// <param name="Chances">Set only when they were asked for.</param>
/// <param name="Fallen">The units of the first side that were there from the beginning and died.</param>
/// <param name="Wounds">What the first side lost to the other one.</param>
/// <param name="Reach">Set only when it was asked for.</param>
/// <param name="Blows">Set only when they were asked for.</param>
/// <param name="Waves">How many waves of enemies the first side has beaten, and its score for them.</param>
public sealed record BattleResult(
    int Seed, string Units, string Winner, int Turns, int Decisions, TimeSpan Time, ulong Hash, string? Failure, IReadOnlyDictionary<string, string> Errors, Chances? Chances, IReadOnlyList<string> Fallen, Wounds Wounds,
    (int Beaten, int Score) Waves, ToldReach? Reach, ToldBlows? Blows)
{
    public override string ToString() =>
        $"{Seed} {Units} {Winner} {Fallen.Count} lost {Turns} turns {Decisions} decisions {Time.TotalMilliseconds:0} ms {Hash:x16}{(Failure is null ? "" : " " + Failure.Split('\n')[0])}";
}

/// <summary>Plays a battle in which the computer leads both sides.</summary>
public static class HeadlessBattle
{
    private const int MaxTurns = 100;

    /// <param name="randomPlayers">How many of the players, counted from the last, make random moves instead.</param>
    /// <param name="judge">Whether to compare the computer's decisions with its chances.</param>
    /// <param name="listener">Hears everything that happens in the battle.</param>
    /// <param name="reporter">Gets the report of the battle.</param>
    /// <param name="waits">Whether the first side keeps out of the enemies' reach until they come closer, at least in the first round.</param>
    /// <param name="keep">Gets the recording and, if the battle failed, the reason.</param>
    public static BattleResult Play(IBattleSource source, int seed, bool verify, int randomPlayers = 0, bool judge = false, Action<Replay, string?>? keep = null, IStreamListener? listener = null,
        IBattleDataReporter? reporter = null, bool waits = false, bool reach = false, bool blows = false)
    {
        var start = TimeProvider.System.GetTimestamp();
        var log = new ErrorLog();
        var output = new OutputHash();
        var decisions = new Decisions();
        BattleConfiguration? configuration = null;
        KalnRunner? runner = null;
        IMatchState? state = null;
        var chances = judge ? new Chances() : null;
        var told = reach ? new ToldReach() : null;
        var toldBlows = blows ? new ToldBlows() : null;
        Wounds wounds = new();
        string? failure = null;
        TimeSpan time = default;
        try
        {
            configuration = source.Create(seed);
            reporter?.BeginReport($"{configuration.Id} {seed}", new ActiveBuildSettings().VersionWithVersionCode);
            reporter?.AddData("BattleMap", configuration.Board.Id ?? "");
            // Random players count as people, because only what people do is part of a recording.
            foreach (var player in configuration.Player.Players.Values.Where(player => player.PlayerType == PlayerType.AI).TakeLast(randomPlayers)) player.PlayerType = PlayerType.Human;
            runner = new(configuration, recordBattleQuerySimulationRequests: false);
            runner.StreamCache.AddListener(output);
            if (listener != null) runner.Subscribe(listener);
            runner.Initialize(configuration, seed, null, new() { RecordReplay = verify || keep != null, AddInputInterceptor = false }, log, reporter);
            runner.SetReplayMetaData(new(GameMode.Sandbox, null, null));
            state = runner.Match.GetState();
            runner.Subscribe(new WoundsListener(state, wounds));
            runner.AiControl.RegisterAiInputMessageListener(decisions);
            if (chances != null)
            {
                runner.AiControl.RegisterAiInputMessageListener(new ComputerJudge(runner, chances));
                runner.Subscribe(new OwnHarmListener(state, chances));
            }
            if (told != null)
            {
                ReachJudge judging = new(runner, told);
                runner.AiControl.RegisterAiInputMessageListener(judging);
                runner.Subscribe(judging);
            }
            if (toldBlows != null)
            {
                ForecastJudge judging = new(runner, toldBlows);
                runner.AiControl.RegisterAiInputMessageListener(judging);
                runner.Subscribe(judging);
            }
            SkipDraws(runner);
            runner.StartMatch();
            RandomPlayer random = new(runner, seed);
            var waiting = waits ? new WaitingPlayer(runner) : null;
            while (!state.IsMatchFinished() && Turns(state) < MaxTurns)
            {
                if (state.Get(state.GetCurrentPlayerEntityId())!.GetPlayerComponent()!.Type == PlayerType.Human) random.PlayTurn();
                else if (waiting?.PlayTurn() != true) PlayTurn(runner, state);
            }
            time = TimeProvider.System.GetElapsedTime(start);
            if (IsUndecided(state, configuration)) failure = $"nobody wins\nafter {Turns(state)} turns there are {string.Join("; ", state.GetPool(EntityPool.AliveUnits))}\nlast: {string.Join("; ", decisions.Last)}";
            else if (verify) failure = Repeat(runner.GetRecordedReplay()!, output.Hash);
        }
        catch (Exception e) { failure = $"{e.GetType().Name}: {e.Message}\n{e.StackTrace}"; }
        reporter?.FinishReport();
        if (time == default) time = TimeProvider.System.GetElapsedTime(start);
        if (keep != null && runner?.GetRecordedReplay() is { } replay) keep(replay, failure);
        return new(seed, configuration is null ? "" : Units(configuration), Winner(state), state is null
            ? 0 : Turns(state), decisions.Count, time, output.Hash, failure, log.Errors, chances, Fallen(configuration, state), wounds, Waves(configuration, state), told, toldBlows);
    }

    /// <summary>Leaves random draws out of the recording, because a stack trace for each of them takes far longer than the battle. The hash of the output still shows any difference.</summary>
    private static void SkipDraws(KalnRunner runner) => runner.Services.Random.AddListener(null);

    /// <summary>The hash of the whole output of a recorded battle. A battle without a recording has the same hash.</summary>
    public static ulong HashOf(Replay replay) => OutputHash.Of(replay.GetWholeBattleOutputStream());

    private static void PlayTurn(KalnRunner runner, IMatchState state)
    {
        var steps = runner.AiControl.RunComputerActionsForPlayer(state.GetCurrentPlayerEntityId());
        while (steps.MoveNext()) { }
    }

    /// <summary>Plays a recording again, after writing and reading it as text like any saved recording.</summary>
    private static string? Repeat(Replay replay, ulong hash)
    {
        // Only the configuration is left out of the text: it is far larger than the rest and the same for many battles.
        var configuration = replay.BattleConfiguration;
        replay.BattleConfiguration = null;
        var read = ReplaySerializer.DeserializeReplay(ReplaySerializer.SerializeReplay(replay, optimize: false));
        if (read.Replay is not { } stored) return $"its recording cannot be read\n{read.Error}";
        stored.BattleConfiguration = configuration;
        var battle = new KalnRunner(null, recordBattleQuerySimulationRequests: false);
        var runner = new ReplayRunner(new ErrorLog(), battle, stored, null, maxAiRuns: MaxTurns * 2);
        runner.InitializeBattle();
        SkipDraws(battle);
        runner.RunAllSteps(runSimulationRequests: false, runRemainingAi: true);
        if (runner.Failure is { } failure) return $"its recording cannot be repeated\n{failure}";
        var (first, second) = (replay.GetWholeBattleOutputStream(), runner.GetValidationReplay()!.GetWholeBattleOutputStream());
        if (first == second) return OutputHash.Of(second) == hash ? null : "its recording is incomplete";
        var place = first.AsSpan().CommonPrefixLength(second);
        return $"its recording goes another way\nafter {place} of {first.Length} characters:\n{Around(first)}\n--- and repeated ---\n{Around(second)}";

        string Around(string text) => text[Math.Max(0, place - 300)..Math.Min(text.Length, place + 200)];
    }

    /// <summary>Whether a battle ended without a winner where one was expected. That is normal where only people can win, by points, and where waves come for longer than a battle may last.</summary>
    private static bool IsUndecided(IMatchState state, BattleConfiguration configuration) =>
        !state.IsMatchFinished() || state.GetMatch().EndReason == BattleWinnerReason.EveryoneLost && state.GetPool(EntityPool.AliveUnits).Count > 0
            && configuration.GameMode == null && configuration.UnitSpawningOverTime == null;

    private static int Turns(IMatchState state) => state.IsInitialized() ? state.GetAmountOfTurnsEndedWithoutPlayerType([PlayerType.Environment]) : 0;

    private static string Units(BattleConfiguration configuration) =>
        string.Join(" : ", configuration.PredefinedUnits.Select(player => string.Join(',', player.Units.Select(unit => unit.UnitId))));

    private static List<string> Fallen(BattleConfiguration? configuration, IMatchState? state) =>
        configuration is not { PredefinedUnits.Count: > 0 } || state?.IsInitialized() != true ? []
        : [.. configuration.PredefinedUnits[0].Units.Select(unit => unit.UnitId).Where(unit => state.GetPool(EntityPool.DeadUnits).Any(dead => dead.GetUnitId() == unit))];

    /// <summary>Counts waves and score here, because only people get points. It assumes that no wave was called early.</summary>
    private static (int, int) Waves(BattleConfiguration? configuration, IMatchState? state)
    {
        if (state?.IsInitialized() != true || configuration?.Score is not { } score) return default;
        var beaten = state.GetPlayers().SelectMany(player => player.GetComponent<PlayerComponent>().Waves).Where(wave => wave.Value.IsComplete).ToList();
        return (beaten.Count, beaten.Sum(wave => score.CompleteWave.GetValueOrDefault(wave.Key)) + state.GetPool(EntityPool.DeadUnits).Sum(unit => score.Kill.GetValueOrDefault(unit.GetUnitId())));
    }

    private static string Winner(IMatchState? state) =>
        state?.IsMatchFinished() == true && state.Get(state.GetMatch().WinnerId)?.GetPlayerComponent() is { } player ? player.Name : "nobody";

    private sealed class Decisions : IAiInputMessageListener
    {
        public int Count;
        public readonly Queue<IInputMessage> Last = new(12);

        public void Listen(IInputMessage message)
        {
            Count++;
            if (Last.Count == 12) Last.Dequeue();
            Last.Enqueue(message);
        }
    }

    /// <summary>Computes a hash of the battle's output stream (FNV-1a).</summary>
    private sealed class OutputHash : IStreamCacheListener
    {
        public ulong Hash = 14695981039346656037;

        public static ulong Of(string text)
        {
            var output = new OutputHash();
            output.OnStreamCacheRootGroupFinished(text);
            return output.Hash;
        }

        public void OnStreamCacheRootGroupFinished(string group)
        {
            foreach (var letter in group) Hash = (Hash ^ letter) * 1099511628211;
        }

        public void OnStreamCacheLineAdded(string line) { }
        public bool WantsLines => false;
    }

    private sealed class ErrorLog : LoggerBase
    {
        private const int MaxCallers = 16;

        public readonly Dictionary<string, string> Errors = [];

        protected override void Add(LogTopic topic, LogLevel level, string message, string? payload)
        {
            if (level < LogLevel.Error || Errors.ContainsKey(message)) return;
            // Leaves out the log's own methods and those that are part of every battle.
            var callers = Environment.StackTrace.Split('\n').Where(line => line.Contains("KalnBattle")).Skip(2).Take(MaxCallers);
            Errors.Add(message, $"{payload}\n{string.Join('\n', callers)}");
        }
    }
}
