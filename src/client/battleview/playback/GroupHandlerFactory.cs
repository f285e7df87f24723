/*
 * Maps each group type of the battle's stream to a handler that plays it, and keeps track of the
 * handlers that are running. CreateHandler and CreateQueueableHandler both end in one switch,
 * except that Effect_Refresh is served from a pool. Each new handler gets this factory as its
 * observer and, for nested groups, as its source of further handlers. The observer callbacks then
 * maintain the list of running handlers, inform the two listeners and return finished pooled
 * handlers. After Dispose the pool is no longer used.
 */
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>Creates the handlers of groups.</summary>
public sealed class GroupHandlerFactory : IQueueableGroupHandlerFactory, IMessageExecutionObserver, IDisposable
{
    private readonly IKalnGameHud _hud;
    private readonly IKalnGameViews _views;
    private readonly IVisualBattleQuery _query;
    private readonly Effects _effects;
    private readonly IQueueableStepHandlerFactory _stepHandlerFactory;
    private readonly KalnAbilityVisualBundleConfiguration _abilityVisualBundleConfiguration;
    private readonly IUnitSelectionFsmStateChanger _unitSelectionFsm;
    private readonly MatchView _matchView;
    private readonly ITileFlyouts _tileFlyouts;
    private readonly Behaviour _routineStarter;
    private readonly IFlyoutManager _flyoutManager;
    private readonly IGameModeSource _gameModeSource;
    private readonly IStateMachineActions _stateMachineActions;
    /// <summary>
    /// Shared by the Effect_Refresh and EffectAdditionalHits handlers, so both work on the same
    /// running visuals of an entity.
    /// </summary>
    private readonly EntityToTriggeredEffectVisualsMap _triggeredEffectVisualsMap;
    private readonly ObjectPool<Effect_Update_GroupHandler> _effectUpdateGroupHandlerPool;
    private readonly RunningHandlers _handlers;
    /// <summary>
    /// One slot each: registering again replaces the earlier listener. Both may be null, hence the
    /// conditional calls.
    /// </summary>
    private OnGroupHandlerActivity? _onActivity, _onActivityStep;
    /// <summary>
    /// Keeps the pool from being used in either direction once it has been disposed.
    /// </summary>
    private bool _disposed;

    public GroupHandlerFactory(
        IKalnGameHud hud, IKalnGameViews views, IVisualBattleQuery query, Effects effects, IQueueableStepHandlerFactory stepHandlerFactory,
        KalnAbilityVisualBundleConfiguration abilityVisualBundleConfiguration, IUnitSelectionFsmStateChanger unitSelectionFsm, MatchView matchView,
        ITileFlyouts tileFlyouts, Behaviour routineStarter, IFlyoutManager flyoutManager, IKalnLogger logger, IGameModeSource gameModeSource,
        IStateMachineActions stateMachineActions, EntityToTriggeredEffectVisualsMap triggeredEffectVisualsMap)
    {
        (_hud, _views, _query, _effects, _stepHandlerFactory) = (hud, views, query, effects, stepHandlerFactory);
        (_abilityVisualBundleConfiguration, _unitSelectionFsm, _matchView, _tileFlyouts) =
            (abilityVisualBundleConfiguration, unitSelectionFsm, matchView, tileFlyouts);
        (_routineStarter, _flyoutManager, _gameModeSource, _stateMachineActions, _triggeredEffectVisualsMap) =
            (routineStarter, flyoutManager, gameModeSource, stateMachineActions, triggeredEffectVisualsMap);
        _handlers = new(logger, KalnLoggerCustomKey.Battle_RunningGroupHandlers, "->");
        // The observer is registered here, when the pool creates a handler, and not when one is
        // handed out. A reused handler would otherwise be registered again on each use.
        _effectUpdateGroupHandlerPool = new(() => RegisterObserver(new Effect_Update_GroupHandler(
            _views, _query, _effects, _stepHandlerFactory, this, _abilityVisualBundleConfiguration, _triggeredEffectVisualsMap, _routineStarter,
            _flyoutManager, _stateMachineActions)));
    }

    /// <summary>The running handlers in the order of their start.</summary>
    public IReadOnlyList<IQueueableMessageHandler> CurrentlyRunningHandlers => _handlers.Running;
    public IReadOnlyList<string> FinishedHandlerNames => _handlers.FinishedNames;

    /// <summary>
    /// Passes no entities to look at or away from, so an AddUnit group created this way gets null
    /// for both. Callers that need a direction use CreateQueueableHandler.
    /// </summary>
    public IMessageHandler CreateHandler(GroupMessage group)
    {
        // Happens at creation, so the flyouts are hidden before the ability or move starts to
        // play.
        if (group.Type is GroupType.User_UseAbility or GroupType.User_MoveUnit) _tileFlyouts?.HideTileFlyouts();
        return CreateQueueableHandler(group.Type);
    }

    /// <param name="lookAtId">The entity to which an added unit turns.</param>
    /// <param name="lookAwayFromId">The entity from which an added unit turns away.</param>
    public IQueueableMessageHandler CreateQueueableHandler(GroupType groupType, EntityId? lookAtId = null, EntityId? lookAwayFromId = null)
    {
        // A disposed factory logs an error but still returns a handler. The else keeps
        // Effect_Refresh away from the disposed pool; it then falls through to the switch, which
        // has no case for it, and gets a GenericGroupHandler.
        if (_disposed) KalnViewLogger.Log("Creating QueueableHandler on disposed GroupHandlerFactory", LogTopic.BattleVisuals, LogLevel.Error);
        else if (groupType == GroupType.Effect_Refresh) return _effectUpdateGroupHandlerPool.GetObject();

        // A group type without a case of its own isn't an error: its messages are played one after
        // another by GenericGroupHandler. A new type needs a case only if it has to do more than
        // that.
        return RegisterObserver<AGroupHandlerBase>(groupType switch
        {
            GroupType.AddUnit => new AddUnitGroupHandler(_stepHandlerFactory, this, lookAtId, lookAwayFromId),
            GroupType.AddMachine => new AddMachineGroupHandler(_stepHandlerFactory, this),
            GroupType.System_GameSetup => new System_GameSetup_GroupHandler(_stepHandlerFactory, this, _views, _matchView, _query, _routineStarter),
            GroupType.System_StartMatch => new System_StartMatch_GroupHandler(
                _stepHandlerFactory, this, _matchView, _hud, _gameModeSource, _routineStarter, _stateMachineActions),
            GroupType.System_ProcessDeaths => new System_ProcessDeaths_GroupHandler(_stepHandlerFactory, this),
            GroupType.System_UnitDrafting => new System_UnitDrafting_GroupHandler(
                _stepHandlerFactory, this, _unitSelectionFsm, _query, _stateMachineActions, _matchView),
            GroupType.System_RerollDraftOption => new System_RerollDraftOption_GroupHandler(
                _stepHandlerFactory, this, _query, _unitSelectionFsm, _stateMachineActions),
            GroupType.System_PickUnit => new System_PickUnitHandler(_stepHandlerFactory, this, _views, _hud, _unitSelectionFsm, _stateMachineActions),
            GroupType.User_MoveUnit => new User_MoveUnit_GroupHandler(_stepHandlerFactory, this, _views, _tileFlyouts),
            GroupType.User_PlaceUnit => new User_PlaceUnit_GroupHandler(_stepHandlerFactory, this),
            GroupType.Ability_Power => new Ability_Power_GroupHandler(
                _views, _query, _effects, _stepHandlerFactory, this, _abilityVisualBundleConfiguration, _hud, _stateMachineActions),
            GroupType.SpawnUnitsOfTurn => new SpawnUnitsOfTurnGroupHandler(_stepHandlerFactory, this, _hud, _gameModeSource),
            GroupType.EffectAdditionalHits => new Effect_AdditionalHits_GroupHandler(_stepHandlerFactory, this, _triggeredEffectVisualsMap),
            GroupType.RarityCapTransform => new RarityCapTransformationGroupHandler(_stepHandlerFactory, this, _views, _hud),
            GroupType.StartTurn => new StartTurnHandler(_stepHandlerFactory, this, _views),
            _ => new GenericGroupHandler(_stepHandlerFactory, this),
        });
    }

    public void RegisterActivityListener(OnGroupHandlerActivity listener) => _onActivity = listener;
    public void RegisterActivityStepListener(OnGroupHandlerActivity listener) => _onActivityStep = listener;
    /// <summary>
    /// The last entry is the handler started most recently. With A started before B and both
    /// running, the result is B; with none running it is empty.
    /// </summary>
    public string GetCurrentlyRunningHandlerString() => _handlers.Running.Count > 0 ? _handlers.Running[^1].Name : "";

    public string GetCurrentlyRunningHandlersString() => _handlers.ToString();

    /// <summary>
    /// The handler is added before the listener is called, so a listener that asks for the running
    /// handlers already finds it. For MessageExecutionQueue this call also restarts the timeout for
    /// missing activity.
    /// </summary>
    public void HandleOnExecutionStarted(IQueueableMessageHandler handler)
    {
        _handlers.Add(handler);
        _onActivity?.Invoke(handler.Name);
    }

    /// <summary>
    /// Reports to the step listener only, which in MessageExecutionQueue records the text but
    /// doesn't restart the timeout.
    /// </summary>
    public void HandleOnExecutionFinished(IQueueableMessageHandler handler)
    {
        _handlers.Remove(handler);
        _onActivityStep?.Invoke($"{handler.Name} finished");
        // Comes last, so that a handler has left the running list before the pool can hand it out
        // again. Aborted handlers are dropped, which keeps any with WasAborted set out of the
        // pool.
        if (!_disposed && handler is Effect_Update_GroupHandler { WasAborted: false } effectUpdate) _effectUpdateGroupHandlerPool.PutObject(effectUpdate);
    }

    /// <summary>
    /// Leaves the factory usable, as neither the pool nor the disposed flag is touched.
    /// </summary>
    public void AbortAllHandlers() => _handlers.AbortAll();

    /// <summary>
    /// Doesn't abort running handlers; that takes a separate call to AbortAllHandlers. The flag is
    /// set first, so a handler that finishes from here on isn't put back.
    /// </summary>
    public void Dispose()
    {
        _disposed = true;
        _effectUpdateGroupHandlerPool.Dispose();
    }

    /// <summary>
    /// Returns the handler it was given, so a constructor call can be wrapped in place. A handler
    /// created without this would not report its start and end here, and so would be missing from
    /// the running list and the activity reports.
    /// </summary>
    private T RegisterObserver<T>(T handler) where T : AGroupHandlerBase
    {
        handler.RegisterMessageExecutionObserver(this);
        return handler;
    }
}
