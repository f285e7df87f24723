using KalnCore;

namespace KalnBattle;

public class KalnRunnerOptions
{
    public bool RecordReplay = true;

    /// <summary>Checks after every message whether the battle can be repeated.</summary>
    public ReplayBugFinderModes ReplayBugFinderModes = ReplayBugFinderModes.None;

    /// <summary>Rejects abilities that can no longer be carried out.</summary>
    public bool AddInputInterceptor = true;

    /// <summary>Called when everything is built, just before the game is set up.</summary>
    public Action? PreSetupAction;
}

/// <summary>
/// The front door of one battle. Made and initialized once, it is driven only by messages; what happens leaves it
/// through the output stream.
/// </summary>
public class KalnRunner : IKalnRunner
{
    private readonly List<IMessageInputListener> _inputListeners = [];
    private readonly List<IMessageOutputListener> _outputListeners = [];
    private readonly List<IMessageInputInterceptor> _interceptors = [];
    private readonly List<IMessageInputBlocker> _blockers = [];
    private readonly List<ICached> _caches = [];
    private readonly StreamDispatcher _streamDispatcher = new();
    private readonly SystemActionDispatcher _systemActionDispatcher = new();
    private ReplayRecorder? _replayRecorder = new();
    private IKalnLogger? _logger;

    public KalnRunner(BattleConfiguration? configuration, bool recordBattleQuerySimulationRequests)
    {
        Configuration = configuration;
        _streamDispatcher.Subscribe(StreamCache);
    }

    public BattleConfiguration? Configuration { get; set; }
    public Match Match { get; } = new();
    public StreamCache StreamCache { get; } = new();
    public IReplayRecorder? ReplayRecorder => _replayRecorder;
    public IReplayBugFinder? ReplayBugFinder { get; set; }
    public IInputMessageProcessor InputProcessor { get; set; } = null!;
    public IEntityServices Services { get; set; } = null!;
    public IBattleQuery BattleQuery { get; set; } = null!;
    public IAiControl AiControl => Services.AIControl;

    public void Initialize(
        BattleConfiguration configuration, int seed, ITimeSource? timeSource, KalnRunnerOptions? options = null, IKalnLogger? logger = null,
        IBattleDataReporter? battleDataReporter = null)
    {
        _logger = logger ?? new NullLogger();
        throw new NotSupportedException("The services of a battle cannot be built yet");
    }

    public void StartMatch()
    {
        if (Match.GetState().IsNotStarted()) Apply(new StartBattleMessage());
    }

    public void Apply(IInputMessage message)
    {
        try
        {
            var state = Match.GetState();
            var currentPlayerId = state.IsInitialized() ? state.GetCurrentPlayerId() : null;
            foreach (var blocker in _blockers)
            {
                if (blocker.Block(message, state, currentPlayerId)) return;
            }
            foreach (var interceptor in _interceptors)
            {
                if (interceptor.Intercept(message, state)) return;
            }
            foreach (var listener in _inputListeners) listener.Listen(message, state, currentPlayerId);
            InputProcessor.Apply(message);
            foreach (var listener in _outputListeners) listener.Listen(message, state, currentPlayerId);
        }
        catch
        {
            _logger?.SetCustomKeysBeforeCrash();
            throw;
        }
    }

    public void InvalidateCaches()
    {
        foreach (var cache in _caches) cache.Invalidate();
    }

    public void AddMessageListener(IMessageOutputListener listener) => _outputListeners.Add(listener);
    public void AddPreExecutionMessageListener(IMessageInputListener listener) => _inputListeners.Add(listener);
    public void AddMessageBlocker(IMessageInputBlocker blocker) => _blockers.Add(blocker);
    public void AddMessageInterceptor(IMessageInputInterceptor interceptor) => _interceptors.Add(interceptor);
    public void Subscribe(IStreamListener listener) => _streamDispatcher.Subscribe(listener);
    public void Unsubscribe(IStreamListener listener) => _streamDispatcher.Unsubscribe(listener);
    public void Subscribe(ISystemActionListener listener) => _systemActionDispatcher.Subscribe(listener);

    public void SetReplayMetaData(ReplayMetaData? metaData) => _replayRecorder?.SetMetaData(metaData);
    public void AddUnitMetaData(string unitId, ReplayUnitMetaData unitMetaData) => _replayRecorder?.AddUnitMetaData(unitId, unitMetaData);
    public void SetReplaySpeed(float speed) => _replayRecorder?.SetSpeed(speed);
    public Replay? GetRecordedReplay() => _replayRecorder?.GetReplay();
}
