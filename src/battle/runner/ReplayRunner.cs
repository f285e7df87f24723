using KalnCore;

namespace KalnBattle;

public interface IReplayRunner
{
    /// <summary>Initializes the battle, if that has not happened yet. The first step does so, too.</summary>
    void InitializeBattle();

    /// <param name="runSimulationRequests">Whether the simulation requests that were recorded after the message are run again.</param>
    /// <param name="runRemainingAi">Whether the computer plays on after the last message, up to the end of the recording.</param>
    /// <returns>Whether a step was left.</returns>
    bool RunNextStep(bool runSimulationRequests, bool runRemainingAi);

    IInputMessage? PeekNextStep();
    int RemainingSteps { get; }
    int NextStepIndex { get; }
}

/// <summary>Repeats a recorded battle. The messages come from the recording, and the moves of the computer in between are calculated again.</summary>
public class ReplayRunner : IReplayRunner
{
    private const int DefaultMaxAiRuns = 20;

    /// <summary>Enough turns for a whole battle without human players, whose recording has only one step.</summary>
    public const int WholeBattle = 1000;

    private readonly IKalnLogger _logger;
    private readonly KalnRunner _runner;
    private readonly ITimeSource? _timeSource;
    private SimulationRequestRunner? _simulationRequestRunner;
    private readonly int _seed;
    private readonly BattleConfiguration _configuration;
    private readonly List<ReplayStep> _steps;
    private readonly List<ReplayInteraction> _interactions;
    private readonly ReplayMetaData? _metaData;
    private readonly List<PlayerId> _recordedPlayerIds;
    private bool _isInitialized;
    private readonly int _maxAiRuns;

    /// <param name="logger">The logger of the battle.</param>
    /// <param name="replay">The recording.</param>
    /// <param name="timeSource">The clock for the recording of the repeated battle.</param>
    /// <param name="maxAiRuns">The number of turns that computer players may have before and after a step.</param>
    public ReplayRunner(IKalnLogger logger, Replay replay, ITimeSource? timeSource, int? maxAiRuns = null)
        : this(logger, new(null, recordBattleQuerySimulationRequests: false), replay, timeSource, maxAiRuns) { }

    /// <inheritdoc cref="ReplayRunner(IKalnLogger, Replay, ITimeSource?, int?)"/>
    public ReplayRunner(IKalnLogger logger, KalnRunner runner, Replay replay, ITimeSource? timeSource, int? maxAiRuns = null)
        : this(
            logger, runner, timeSource, replay.RngSeed, replay.BattleConfiguration ?? throw new ArgumentException("The recording has no configuration"),
            replay.Messages, replay.Interactions, replay.MetaData, replay.RecordedPlayerIds ?? []) => _maxAiRuns = maxAiRuns ?? DefaultMaxAiRuns;

    /// <summary>Creates a runner that never lets the computer play.</summary>
    public ReplayRunner(
        IKalnLogger logger, KalnRunner runner, ITimeSource? timeSource, int seed, BattleConfiguration configuration, List<ReplayStep> steps,
        List<ReplayInteraction> interactions, ReplayMetaData? metaData, List<PlayerId> recordedPlayerIds)
    {
        _logger = logger;
        _runner = runner;
        _timeSource = timeSource;
        _seed = seed;
        _configuration = configuration;
        _steps = steps;
        _interactions = interactions;
        _metaData = metaData;
        _recordedPlayerIds = recordedPlayerIds;
    }

    public int NextStepIndex { get; private set; }

    /// <summary>The message that the battle could not execute, after which the replay stopped; null when there is none.</summary>
    public InvalidMessage? Failure { get; private set; }
    public int RemainingSteps => _steps.Count - NextStepIndex;
    public IReadOnlyList<ReplayInteraction> Interactions => _interactions;

    public void InitializeBattle()
    {
        if (_isInitialized) return;
        _isInitialized = true;
        // The recording already has the stack traces of all draws.
        _runner.Initialize(_configuration, new IntBasedMersenneTwister(_seed, recordStacktrace: false), _timeSource, new KalnRunnerOptions { RecordReplay = true, AddInputInterceptor = false }, _logger);
        _runner.SetReplayMetaData(_metaData);
        _simulationRequestRunner = new(_runner.BattleQuery, GetState());
    }

    public bool RunNextStep(bool runSimulationRequests, bool runRemainingAi)
    {
        InitializeBattle();
        if (RemainingSteps == 0) return false;
        int index = NextStepIndex++;
        var step = _steps[index];
        try
        {
            var state = GetState();
            step.Turn = state.IsInitialized() ? state.GetAmountOfTurnsEndedWithoutPlayerType([PlayerType.Environment]) : 0;
            RunAi();
            _runner.Apply(step.InputMessage!);
            if (runSimulationRequests)
            {
                foreach (var request in step.SimulationRequestMessages) _simulationRequestRunner!.Apply(request);
            }
            if (RemainingSteps > 0 || runRemainingAi) RunAi();
        }
        catch (Exception e)
        {
            // A recording may have been edited, and all later steps depend on this one.
            Failure = new(index, step.InputMessage!, new ExceptionInvalidMessageReason(e));
            NextStepIndex = _steps.Count;
            _logger.Log($"The recording is damaged: its battle ends at step {index + 1} of {_steps.Count}. {Failure}", LogLevel.Error);
        }
        return true;
    }

    public void RunAllSteps(bool runSimulationRequests, bool runRemainingAi)
    {
        while (RunNextStep(runSimulationRequests, runRemainingAi)) { }
    }

    public IInputMessage? PeekNextStep() => RemainingSteps > 0 ? _steps[NextStepIndex].InputMessage : null;

    /// <summary>Adds a validator. Call this before the battle is initialized, so that the validator also sees the starting actions of the recording.</summary>
    public IMessageValidator AddMessageValidator()
    {
        var validator = new MessageValidator(GetState(), _runner.BattleQuery);
        _runner.AddPreExecutionMessageListener(validator);
        return validator;
    }

    public IMatchState GetState() => _runner.Match.GetState();

    /// <summary>The recording of the repeated battle, for comparison.</summary>
    public Replay? GetValidationReplay() => _runner.GetRecordedReplay();

    private void RunAi()
    {
        for (int i = 0; i < _maxAiRuns && RunNextAiPlayer(); i++) { }
    }

    private bool RunNextAiPlayer()
    {
        var state = GetState();
        if (!state.IsMatchRunning() || state.GetCurrentPlayer() is not { } player) return false;
        if (state.GetMatchTurn().CurrentTurnStage is not (TurnStage.Draft or TurnStage.Start)) return false;
        // The computer plays for a recorded player that has nothing left to do, as it did in the recorded battle.
        if (_recordedPlayerIds.Contains(player.GetPlayerComponent()!.PlayerId)
            && (RemainingSteps > 0 || _runner.BattleQuery.GetUsableUnitsFor(player.Id, includeSummons: true).Count > 0
                || player.TryGetComponent(out DraftingComponent? drafting) && drafting.IsPendingDraftingDecision)) return false;
        var turn = _runner.AiControl.RunComputerActionsForPlayer(player.Id);
        while (!ReachedSameStateAsWhenUserExitTheBattle() && turn.MoveNext()) { }
        return true;
    }

    private bool ReachedSameStateAsWhenUserExitTheBattle() =>
        RemainingSteps == 0 && _steps.Count > 0
        && (_runner.ReplayRecorder is ReplayRecorder recorder ? recorder.IsOutputOfLastMessage(_steps[^1].OutputStream) : _steps[^1].OutputStream == "");
}
