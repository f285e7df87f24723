using KalnCore;

namespace KalnBattle;

public interface IReplayRunner
{
    /// <summary>Happens at the first step at the latest, and only once.</summary>
    void InitializeBattle();

    /// <param name="runSimulationRequests">Also ask the questions that were recorded after the message.</param>
    /// <param name="runRemainingAi">Let the computer play on after the last message, up to where the recording ends.</param>
    /// <returns>False when no step was left.</returns>
    bool RunNextStep(bool runSimulationRequests, bool runRemainingAi);

    IInputMessage? PeekNextStep();
    int RemainingSteps { get; }
    int NextStepIndex { get; }
}

/// <summary>
/// Plays a recorded battle again: the messages come from the recording, the computer's moves in between are made anew.
/// </summary>
public class ReplayRunner : IReplayRunner
{
    private const int DefaultMaxAiRuns = 20;

    /// <summary>Enough turns for a battle without people: its recording has a single step.</summary>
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

    /// <param name="logger">For the battle.</param>
    /// <param name="replay">The recording.</param>
    /// <param name="timeSource">For the recording that the repeated battle makes.</param>
    /// <param name="maxAiRuns">How often computer players may have their turn before and after a step.</param>
    public ReplayRunner(IKalnLogger logger, Replay replay, ITimeSource? timeSource, int? maxAiRuns = null)
        : this(logger, new(null, recordBattleQuerySimulationRequests: false), replay, timeSource, maxAiRuns) { }

    /// <inheritdoc cref="ReplayRunner(IKalnLogger, Replay, ITimeSource?, int?)"/>
    public ReplayRunner(IKalnLogger logger, KalnRunner runner, Replay replay, ITimeSource? timeSource, int? maxAiRuns = null)
        : this(
            logger, runner, timeSource, replay.RngSeed, replay.BattleConfiguration ?? throw new ArgumentException("The recording has no configuration"),
            replay.Messages, replay.Interactions, replay.MetaData, replay.RecordedPlayerIds ?? []) => _maxAiRuns = maxAiRuns ?? DefaultMaxAiRuns;

    /// <summary>Never lets the computer play.</summary>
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

    /// <summary>The step that the battle could not take. None was taken after it.</summary>
    public InvalidMessage? Failure { get; private set; }
    public int RemainingSteps => _steps.Count - NextStepIndex;
    public IReadOnlyList<ReplayInteraction> Interactions => _interactions;

    public void InitializeBattle()
    {
        if (_isInitialized) return;
        _isInitialized = true;
        // The recording already tells who drew each number.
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
            // Anybody may have changed the recording, and what follows builds on this step.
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

    /// <summary>Call it before the battle is initialized, so that it also sees what the recording's configuration does at the start.</summary>
    public IMessageValidator AddMessageValidator()
    {
        var validator = new MessageValidator(GetState(), _runner.BattleQuery);
        _runner.AddPreExecutionMessageListener(validator);
        return validator;
    }

    public IMatchState GetState() => _runner.Match.GetState();

    /// <summary>The recording that the repeated battle makes, for comparing.</summary>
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
        // A recorded player with nothing left to do is played by the computer, as in the recorded battle.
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
