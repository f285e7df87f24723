/*
 * Builds one battle from a configuration and a random generator, and passes messages to it. The
 * constructor and Prepare create the few services that others need early; Initialize adds the
 * rest, wires them together and sets the battle up. After that, Apply sends each message past
 * blockers and interceptors to the input listeners, the processor and finally the output
 * listeners. Clear empties the shared state and drops the listeners, after which Initialize can
 * start another battle on the same object. The match and its state object live as long as the
 * runner.
 */
using KalnCore;

namespace KalnBattle;

public class KalnRunnerOptions
{
    /// <summary>
    /// If false, the recorder still exists but listens to nothing.
    /// </summary>
    public bool RecordReplay = true;

    /// <summary>Whether each message is followed by a check that the battle can be repeated.</summary>
    public ReplayBugFinderModes ReplayBugFinderModes = ReplayBugFinderModes.None;

    /// <summary>Whether messages are rejected that the player has no right to send, or whose ability can no longer be used.</summary>
    public bool AddInputInterceptor = true;

    /// <summary>Called when all services exist, just before the battle is set up.</summary>
    public Action? PreSetupAction;
}

/// <summary>The configuration of a battle.</summary>
public interface IBattleConfigSource
{
    IAbilitiesDatabase GetAbilitiesDatabase();
    List<UnitConfiguration> GetUnits();
}

/// <summary>The entry point to one battle. After Initialize, only messages change the battle, and everything that happens is published to the output stream.</summary>
public class KalnRunner : IKalnRunner, IBattleConfigSource
{
    private readonly bool _recordBattleQuerySimulationRequests;
    /// <summary>
    /// Fetched once and handed to nearly all services. Clear empties this object instead of
    /// replacing it, so the reference stays valid for the next battle.
    /// </summary>
    private readonly IMatchState _state;
    private readonly StreamDispatcher _streamDispatcher = new();
    private readonly SystemActionDispatcher _systemActionDispatcher = new();
    private readonly List<IMessageOutputListener> _outputListeners = [];
    private readonly List<IMessageInputListener> _inputListeners = [];
    private readonly List<IMessageInputInterceptor> _interceptors = [];
    private readonly List<IMessageInputBlocker> _blockers = [];
    private readonly List<ICached> _caches = [];
    /// <summary>
    /// Sits among the caches, so it is told about each invalidation of the whole list and can count
    /// the changes. Clear does not reset it, so the count goes on growing in the next battle.
    /// </summary>
    private readonly ChangeCounter _changes = new();
    /// <summary>
    /// Null only after Clear, which is also how Initialize recognizes that Prepare has to run
    /// again.
    /// </summary>
    private ReplayRecorder? _replayRecorder;
    private IKalnLogger? _logger;
    private BattleForecast? _forecast;
    private EnemyReach? _enemyReach;
    private bool _isInitialized;

    public KalnRunner(BattleConfiguration? configuration, bool recordBattleQuerySimulationRequests)
    {
        Configuration = configuration;
        _recordBattleQuerySimulationRequests = recordBattleQuerySimulationRequests;
        // Must come before Prepare, which passes the state on to the services it creates. Match
        // already exists here, because property initializers run before the constructor body.
        _state = Match.GetState();
        Prepare();
    }

    public BattleConfiguration? Configuration { get; set; }

    /// <summary>The abilities that the computer must avoid when it leads a human player's units.</summary>
    public AI.Restraint Restraint { get; } = new();

    public Match Match { get; } = new();

    /// <summary>The number of changes so far. As long as it stays the same, all answers about the battle stay valid.</summary>
    public int Changes => _changes.Count;

    /// <summary>Predicts the results of abilities. It is created on first use.</summary>
    public BattleForecast Forecast => _forecast ??= new(this);

    /// <summary>Finds the tiles that enemies could attack next. It is created on first use.</summary>
    public EnemyReach EnemyReach => _enemyReach ??= new(this);
    /// <summary>
    /// Replaced by each Prepare, so a reference taken before Clear belongs to the old battle.
    /// </summary>
    public StreamCache StreamCache { get; private set; } = null!;
    public IReplayRecorder? ReplayRecorder => _replayRecorder;
    public IReplayBugFinder? ReplayBugFinder { get; set; }

    /// <summary>The log of the combat actions. It is empty until it is subscribed to the stream; null after the battle is cleared.</summary>
    public IBattleCombatLogger? CombatLogger { get; private set; }

    // These services exist from the beginning, but work only after Initialize.

    /// <summary>Answers queries from outside the battle, and records them as simulation requests if necessary.</summary>
    public IBattleQuery BattleQuery { get; set; } = null!;
    /// <summary>
    /// The query that the services here use among themselves. It bypasses the recording, so
    /// internal questions do not end up in the replay as simulation requests.
    /// </summary>
    public BattleQuery InternalBattleQuery { get; set; } = null!;
    /// <summary>
    /// BuildServices casts this to the concrete AbilitiesDatabase, so another implementation must
    /// not be assigned before Initialize.
    /// </summary>
    public IAbilitiesDatabase AbilitiesDatabase { get; set; } = null!;

    // Initialize sets all services from here on.
    public IInputMessageProcessor InputProcessor { get; set; } = null!;
    public IOperationProcessor OperationProcessor { get; set; } = null!;
    public IEntityServices Services { get; set; } = null!;
    public IAttackQuery AttackQuery { get; set; } = null!;
    public IMovementQuery MovementQuery { get; set; } = null!;
    public ITargetingQuery TargetingQuery { get; set; } = null!;
    public IEffectsQuery EffectsQuery { get; set; } = null!;
    public ILocalizationQuery LocalizationQuery { get; set; } = null!;
    public IDamagePrediction DamagePrediction { get; set; } = null!;
    public IPathfinders Pathfinders { get; set; } = null!;
    public IEffectsDatabase EffectsDatabase { get; set; } = null!;
    public PlaybookDatabase PlaybookDatabase { get; set; } = null!;
    /// <summary>
    /// Read through Services, so it can be used only after Initialize has built them.
    /// </summary>
    public IAiControl AiControl => Services.AIControl;

    /// <summary>Scores a tile for a unit without regard to its distance.</summary>
    internal IUtility PlaceUtility { get; private set; } = null!;

    public void Initialize(
        BattleConfiguration configuration, int seed, ITimeSource? timeSource, KalnRunnerOptions? options = null, IKalnLogger? logger = null,
        IBattleDataReporter? battleDataReporter = null) =>
        Initialize(configuration, new IntBasedMersenneTwister(seed), timeSource, options, logger, battleDataReporter);

    /// <summary>Creates the battle with all its services, and sets it up.</summary>
    public void Initialize(
        BattleConfiguration configuration, IPseudoRNG random, ITimeSource? timeSource, KalnRunnerOptions? options = null, IKalnLogger? logger = null,
        IBattleDataReporter? battleDataReporter = null)
    {
        // The following order matters. On the first call the constructor has already prepared
        // everything, so neither Clear nor Prepare runs, and listeners added before remain. On a
        // second call Clear sets the recorder to null, which makes Prepare run; listeners of the
        // first battle are gone and must be added again. After a separate Clear, only Prepare
        // runs.
        options ??= new();
        logger ??= new NullBattleLogger();
        if (_isInitialized) Clear();
        if (_replayRecorder == null) Prepare();
        // Set after Clear, which would otherwise remove it again.
        _logger = logger;
        Configuration = configuration;
        // Needs the new Configuration, and comes before the services are built, so that the
        // recorder also hears the random draws of the setup.
        if (options.RecordReplay) Record(_replayRecorder!, random, timeSource);

        BuildServices(configuration, random, logger, battleDataReporter ?? new NullBattleDataReporter());
        if (options.ReplayBugFinderModes != ReplayBugFinderModes.None)
        {
            ReplayBugFinder = new ReplayBugFinder();
            ReplayBugFinder.Init(logger, timeSource, options.ReplayBugFinderModes);
            ReplayBugFinder.SetupBattle(configuration, _state, _replayRecorder!);
            AddMessageListener(ReplayBugFinder);
        }
        // Placed in front, because BuildServices has already added the interceptor that
        // invalidates the caches. A message rejected here ends the loop in Apply, so it does not
        // cost the cached results.
        if (options.AddInputInterceptor)
            _interceptors.InsertRange(0, [new PlayerRightsInterceptor(_state, logger), new InputInterceptor(_state, InternalBattleQuery)]);

        // Runs between the two steps, so that the caller can still add listeners that hear the
        // setup itself.
        options.PreSetupAction?.Invoke();
        OperationProcessor.SetupGame();
        _isInitialized = true;
    }

    public void StartMatch()
    {
        // Further calls do nothing once the state reports that the battle has started.
        if (_state.IsNotStarted()) Apply(new StartBattleMessage());
    }

    public void Apply(IInputMessage message)
    {
        // Messages may still arrive after the battle was cleared.
        if (_state.IsEmpty()) return;
        // The exception is passed on with its stack trace intact; the logger only gets the chance
        // to add its data first.
        try
        {
            // Read before the message takes effect, so output listeners get the player who was
            // current when it arrived, even if the message ended that turn. Before the state is
            // initialized there is no such player, hence null.
            var currentPlayerId = _state.IsInitialized() ? _state.GetCurrentPlayerId() : null;
            foreach (var blocker in _blockers)
            {
                // The first blocker that returns true drops the message: no interceptor or
                // listener hears of it.
                if (blocker.Block(message, _state, currentPlayerId)) return;
            }
            foreach (var interceptor in _interceptors)
            {
                if (interceptor.Intercept(message, _state)) return;
            }
            // The replay recorder is one of these listeners, so a message is recorded before it is
            // applied, and is in the replay even if applying it throws.
            foreach (var listener in _inputListeners) listener.Listen(message, _state, currentPlayerId);
            InputProcessor.Apply(message);
            // The lists are enumerated directly, so a listener must not add listeners to the same
            // list or call Clear from here; the enumeration would throw.
            foreach (var listener in _outputListeners) listener.Listen(message, _state, currentPlayerId);
        }
        catch
        {
            _logger?.SetCustomKeysBeforeCrash();
            throw;
        }
    }

    /// <summary>Ends the battle and removes all its listeners.</summary>
    public void Clear()
    {
        // Comes first, while the state still holds the battle that has ended.
        ReplayBugFinder?.OnBattleEnd();
        ReplayBugFinder = null;
        _state.Clear();
        _outputListeners.Clear();
        _inputListeners.Clear();
        _interceptors.Clear();
        _blockers.Clear();
        // Also drops the StreamCache; Prepare subscribes a new one.
        _streamDispatcher.Clear();
        CombatLogger?.ClearActions();
        CombatLogger = null;
        // From here on the replay methods below do nothing or return null, so a replay must be
        // fetched before Clear.
        _replayRecorder = null;
        (_forecast, _enemyReach) = (null, null);
        _logger = null;
        _isInitialized = false;
    }

    /// <summary>
    /// Includes the change counter, so each call also raises Changes by one.
    /// </summary>
    public void InvalidateCaches()
    {
        foreach (var cache in _caches) cache.Invalidate();
    }

    public IAbilitiesDatabase GetAbilitiesDatabase() => AbilitiesDatabase;
    public List<UnitConfiguration> GetUnits() => Configuration!.Units;

    public void AddMessageListener(IMessageOutputListener listener) => _outputListeners.Add(listener);
    /// <summary>
    /// Appended, so its place depends on the time: those added before Initialize come ahead of the
    /// cache interceptor, later ones behind it. The two optional checks precede them if they are
    /// switched on.
    /// </summary>
    public void AddMessageInterceptor(IMessageInputInterceptor interceptor) => _interceptors.Add(interceptor);
    public void AddPreExecutionMessageListener(IMessageInputListener listener) => _inputListeners.Add(listener);
    public void AddMessageBlocker(IMessageInputBlocker blocker) => _blockers.Add(blocker);
    /// <summary>
    /// The subscription lasts until Clear, which a repeated Initialize calls too.
    /// </summary>
    public void Subscribe(IStreamListener listener) => _streamDispatcher.Subscribe(listener);
    public void Unsubscribe(IStreamListener listener) => _streamDispatcher.Unsubscribe(listener);
    public void Subscribe(ISystemActionListener listener) => _systemActionDispatcher.Subscribe(listener);
    public void RegisterAiLogger(IAILogger logger) => AiControl.RegisterLogger(logger);
    public void UnregisterAiLogger(IAILogger logger) => AiControl.UnregisterLogger(logger);

    public void SetReplayMetaData(ReplayMetaData? metaData) => _replayRecorder?.SetMetaData(metaData);
    public void AddUnitMetaData(string unitId, ReplayUnitMetaData unitMetaData) => _replayRecorder?.AddUnitMetaData(unitId, unitMetaData);
    public void SetReplaySpeed(float speed) => _replayRecorder?.SetSpeed(speed);
    public Replay? GetRecordedReplay() => _replayRecorder?.GetReplay();

    /// <summary>Records the result of the battle, with the units that the player or the environment defeated.</summary>
    public void SaveBattleResultToReplay(string endReason, IBattleStatisticQuery battleOutputQuery, ReplaySurvivalScoreBreakdown? survivalScore = null)
    {
        // After Clear there is no replay left to complete.
        if (_replayRecorder == null) return;
        var defeatedBy = new UnitFromTeamsFilter { PossibleTeamIds = [battleOutputQuery.GetHumanPlayerTeamId(), TeamId.Environment] };
        var defeated = battleOutputQuery.GetIdsOfDefeatedUnits(defeatedBy);
        _replayRecorder.SetEndReason(endReason);
        // Makes one entry per id and keeps duplicates: the ids a, a, b give three entries.
        _replayRecorder.SetDefeatedUnits(defeated.ConvertAll(id => new ReplayUnitDefeated { ConfigId = id }));
        if (survivalScore != null) _replayRecorder.SetSurvivalScore(survivalScore);
    }

    /// <summary>Creates the services that others refer to before the battle is set up.</summary>
    private void Prepare()
    {
        StreamCache = new();
        _streamDispatcher.Subscribe(StreamCache);
        // Created before the BattleQuery below, which writes its simulation requests to it.
        _replayRecorder = new();
        CombatLogger = new BattleCombatLogger(_state);
        // The configuration may still be null here; BuildServices passes the final one to
        // query.Initialize.
        InternalBattleQuery = new(_state, Configuration!);
        // Starts with a logger that does nothing, because the real one is known only in
        // Initialize; BuildServices replaces it.
        BattleQuery = _recordBattleQuerySimulationRequests
            ? new RecordedSimulationRequestsBattleQuery(_replayRecorder, InternalBattleQuery, _state, new NullLogger())
            : InternalBattleQuery;
        AbilitiesDatabase = new AbilitiesDatabase(_state);
    }

    private void Record(ReplayRecorder recorder, IPseudoRNG random, ITimeSource? timeSource)
    {
        List<PlayerId> recorded = [];
        // Leaves out players led by the computer or the environment: with one of each and one
        // player of another type, only the id of the last is recorded.
        foreach (var (id, player) in Configuration!.Player.Players)
            if (player.PlayerType is not (PlayerType.AI or PlayerType.Environment)) recorded.Add(id);
        recorder.Init(recorded, timeSource);
        recorder.SetupBattle(random.Seed, Configuration);
        // The recorder needs three sources: the messages, the stream events and the random draws.
        // IntBasedMersenneTwister holds a single listener, so adding another to it later would cut
        // the recorder off.
        _inputListeners.Add(recorder);
        StreamCache.AddListener(recorder);
        random.AddListener(recorder);
    }

    /// <summary>Creates the services. They depend on each other, so each gets the later ones after its creation.</summary>
    private void BuildServices(BattleConfiguration configuration, IPseudoRNG random, IKalnLogger logger, IBattleDataReporter battleDataReporter)
    {
        var query = InternalBattleQuery;
        (BattleQuery as RecordedSimulationRequestsBattleQuery)?.InitLogger(logger);
        // Created empty, since services below need a reference to it; processor.Init near the end
        // supplies what it works with.
        var processor = OperationProcessor = new OperationProcessor();
        var pathfinders = new Pathfinders();
        Pathfinders = pathfinders;
        var damageCalculations = new DamageCalculations();
        var repairCalculations = new RepairCalculations();
        var attackQuery = new AttackQuery(_state, logger, configuration.Targeting.CanUseAbilityMultipleTimesPerTurn);
        AttackQuery = attackQuery;
        TargetingQuery = new TargetingQuery();
        var abilities = (AbilitiesDatabase)AbilitiesDatabase;
        var dsl = new DSLFactory(_state, random, _streamDispatcher, query);
        var effects = new EffectsDatabase(configuration.Abilities, dsl, query, _state, processor, _streamDispatcher, logger);
        EffectsDatabase = effects;
        EffectsQuery = new EffectsQuery(_state, effects);
        // Closes a circle: the effects query needs the database, and the database needs the query.
        effects.Init(EffectsQuery);
        var judging = new JudgeServices(_state, query, dsl, pathfinders, random, abilities, damageCalculations);
        var utilities = new UtilitiesDatabase(judging, configuration.Utilities);
        MovementQuery = new MovementQuery(_state, EffectsQuery, pathfinders, logger, query, configuration);
        abilities.Init(configuration.Abilities, dsl, processor, logger, AttackQuery, MovementQuery, query, TargetingQuery, EffectsQuery);
        PlaybookDatabase = new(judging, utilities, logger);
        // Another circle: the playbooks are built from the utilities, which in turn refer to the
        // playbooks.
        utilities.Init(PlaybookDatabase);
        LocalizationQuery = new LocalizationQuery(abilities, query, EffectsQuery, _state);

        // The computer that plays for a human player has its own generator, because its moves are recorded instead of repeated.
        var humanAiRandom = new IntBasedMersenneTwister(random.Seed);
        // Its draws do not advance the generator of the battle and are not reported to the
        // recorder, although both start from the same seed.
        var humanAiDsl = new DSLFactory(_state, humanAiRandom, _streamDispatcher, query);
        // The copy differs from the computer's services only in its DSL and generator; the
        // utilities are shared.
        var humanAiPlaybook = new PlaybookDatabase(judging with { DSL = humanAiDsl, Random = humanAiRandom }, utilities, logger);

        pathfinders.Init(logger, query, effects, _state, MovementQuery);
        damageCalculations.Init(configuration.Damage, random, _state, EffectsQuery, MovementQuery);
        repairCalculations.Init(_state, EffectsQuery);
        DamagePrediction = new DamagePrediction(
            configuration.Damage, damageCalculations, repairCalculations, random, abilities, processor, _state, EffectsQuery, query);
        // The caches are layered: the cached prediction and the cached attack query feed the
        // damage prediction query, which gets a cache of its own. They must all be invalidated
        // together, or an outer one could keep answers from outdated inner ones.
        var cachedDamagePrediction = new CachedDamagePrediction(DamagePrediction);

        var movementSuggestion = utilities.GetUtility(UtilityType.MovementSuggestion, UtilityConfigCollectionType.MovementSuggestion);
        PlaceUtility = utilities.GetUtility(UtilityType.Tile, UtilityConfigCollectionType.MovementSuggestion);
        attackQuery.Initialize(abilities, movementSuggestion, processor);
        var cachedAttackQuery = new CachedAttackQuery(attackQuery);
        var damagePredictionQuery = new CachedDamagePredictionQuery(
            new DamagePredictionQuery(MovementQuery, cachedAttackQuery, cachedDamagePrediction, _state));

        var board = configuration.Board;
        query.InitLogger(logger);
        // A spawn point index beyond the list gives null instead of an exception: with two sets,
        // index 1 picks the second, and index 2 gives null.
        query.Initialize(
            MovementQuery, cachedAttackQuery, EffectsQuery, damagePredictionQuery, abilities,
            utilities.GetUtility(UtilityType.Damage, UtilityConfigCollectionType.MovementSuggestion), configuration,
            configuration.SpawnPointSetIndex < board.SpawnPointSets.Count ? board.SpawnPointSets[configuration.SpawnPointSetIndex] : null,
            board.GetValidBossPlatforms(), configuration.Victory, configuration.Turn, movementSuggestion);

        InputProcessor = new InputMessageProcessor(_state);
        var aiControl = new AiControl();
        // The list outlives a battle, so the caches of the previous one are removed first. It must
        // be filled before the CacheInvalidator below receives it.
        _caches.Clear();
        _caches.AddRange([damagePredictionQuery, cachedAttackQuery, cachedDamagePrediction, _changes]);
        Services = new EntityServices(
            new EntitiesFactory(), abilities, effects, cachedDamagePrediction, random, aiControl, pathfinders, _streamDispatcher, MovementQuery, cachedAttackQuery,
            query, EffectsQuery, damagePredictionQuery, logger, _systemActionDispatcher, new CacheInvalidator(_caches), new AbilityAndEffectCache(effects, abilities),
            TargetingQuery, battleDataReporter);
        // Both DSL factories were handed out long before, and become complete only here, because
        // Services did not exist earlier.
        dsl.Init(effects, processor, abilities, utilities, TargetingQuery, AttackQuery, EffectsQuery, Services);
        humanAiDsl.Init(effects, processor, abilities, utilities, TargetingQuery, AttackQuery, EffectsQuery, Services);
        var computer = new AiServices(_state, query, MovementQuery, pathfinders, processor, utilities, PlaybookDatabase, random, logger);
        // Shares all services with the computer player except the playbooks, the generator and the
        // Restraint, which limits its choice of abilities.
        var humanAi = computer with { PlaybookDatabase = humanAiPlaybook, Random = humanAiRandom, Restraint = Restraint };
        aiControl.Init(this, InputProcessor, computer, humanAi, Services.CacheInvalidator, configuration.DisableActiveAbilitiesOnAI, configuration.RandomizeAiInput);
        Match.Initialize(Services, configuration, logger);
        processor.Init(_state, Services, configuration, this);
        TargetingQuery.Init(attackQuery, query, MovementQuery, _state, configuration.Targeting);

        var cacheInterceptor = new CacheInvalidatingMessageInterceptor();
        foreach (var cache in _caches) cacheInterceptor.AddCache(cache);
        AddMessageInterceptor(cacheInterceptor);
        // The same interceptor also listens to the messages of the AI control, so the caches are
        // invalidated for those as well.
        aiControl.RegisterAiInputMessageListener(cacheInterceptor);
        // Stays at the end, because it needs the finished processor and Services.
        InputProcessor.Initialize(processor, _streamDispatcher, logger, Services);
    }

    private sealed class ChangeCounter : ICached
    {
        public int Count { get; private set; }
        /// <summary>
        /// Counts invalidations and not messages, so compare Changes for equality and do not read
        /// it as a number of moves.
        /// </summary>
        public void Invalidate() => Count++;
    }
}
