/*
 * Creates the handler for a step type and keeps track of it while it runs. CreateQueueableHandler
 * picks a dedicated handler class or leaves the type to CreateImmediateHandler. RegisterObserver
 * subscribes the factory to the handler, which then reports its start and end to
 * HandleOnExecutionStarted and HandleOnExecutionFinished. These update the shared list of running
 * handlers, on which the crash key and AbortAllHandlers rely, and then tell the listeners.
 */
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>Creates the handlers of steps. Steps that are handled by a group or by the visuals of an ability have no handler here.</summary>
public sealed partial class StepHandlerFactory : IQueueableStepHandlerFactory, IMessageExecutionObserver
{
    private readonly IKalnLogger _logger = null!;
    private readonly IKalnGameHud _hud;
    private readonly IUnitSelectionFsmStateChanger _unitSelectionFsm;
    private readonly IKalnGameViews _views;
    private readonly Behaviour _routineStarter;
    private readonly MatchView _matchView;
    private readonly IStateMachineActions _stateMachineActions;
    private readonly IGameModeSource _gameModeSource = null!;
    private readonly ITutorialManager _tutorialManager = null!;
    private readonly IVisualBattleQuery _battleQuery;
    private readonly IBattleStatisticQuery _battleStatisticQuery;
    private readonly EntityToTriggeredEffectVisualsMap _triggeredEffectVisualsMap;
    private readonly FinishMatchStepHandler _finishMatchStepHandler;
    private readonly RunningHandlers _handlers;
    private readonly HashSet<StepType> _reportedTypes = [];
    /// <summary>
    /// The first receives a handler's name at its start, the second a text at its end. Both stay
    /// null until a listener is registered.
    /// </summary>
    private OnStepHandlerActivity? _onActivity, _onActivityStep;

    public StepHandlerFactory(
        IKalnLogger? logger, IKalnGameHud hud, IUnitSelectionFsmStateChanger unitSelectionFsm, IKalnGameViews views, Behaviour routineStarter,
        MatchView matchView, IStateMachineActions stateMachineActions, IGameModeSource? gameModeSource, ITutorialManager? tutorialManager,
        IVisualBattleQuery battleQuery, IBattleStatisticQuery battleStatisticQuery, EntityToTriggeredEffectVisualsMap triggeredEffectVisualsMap)
    {
        (_logger, _hud, _unitSelectionFsm, _views, _routineStarter, _matchView) = (logger!, hud, unitSelectionFsm, views, routineStarter, matchView);
        (_stateMachineActions, _gameModeSource, _tutorialManager) = (stateMachineActions, gameModeSource!, tutorialManager!);
        (_battleQuery, _battleStatisticQuery, _triggeredEffectVisualsMap) = (battleQuery, battleStatisticQuery, triggeredEffectVisualsMap);
        // The observer is registered once here, because CreateQueueableHandler returns this same
        // instance for each FinishMatch step and doesn't register it again.
        _finishMatchStepHandler = RegisterObserver(new FinishMatchStepHandler(hud, unitSelectionFsm, routineStarter, battleQuery, views));
        _handlers = new(logger!, KalnLoggerCustomKey.Battle_RunningStepHandlers, ", ");
    }

    /// <inheritdoc cref="GroupHandlerFactory.CurrentlyRunningHandlers"/>
    public IReadOnlyList<IQueueableMessageHandler> CurrentlyRunningHandlers => _handlers.Running;
    public IReadOnlyList<string> FinishedHandlerNames => _handlers.FinishedNames;

    /// <summary>
    /// Gives the same handler as CreateQueueableHandler, observer included, under the narrower
    /// interface.
    /// </summary>
    public IMessageHandler CreateHandler(StepType stepType) => CreateQueueableHandler(stepType);

    /// <summary>
    /// Without arguments the unit has no entity to turn towards or away from; AddUnitGroupHandler
    /// passes the ids when the group has them.
    /// </summary>
    public IQueueableMessageHandler CreateAddUnitQueueableHandler(EntityId? lookAtId = null, EntityId? lookAwayFromId = null) =>
        RegisterObserver(new AddUnitStepHandler(_views, lookAtId, lookAwayFromId, _hud));

    public IQueueableMessageHandler CreateAddMachineQueueableHandler(EntityId? lookAtId = null, EntityId? lookAwayFromId = null) =>
        RegisterObserver(new AddMachineStepHandler(_views, lookAtId, lookAwayFromId));

    /// <summary>
    /// Each call makes a new handler except for FinishMatch, so handlers of the same type can run
    /// side by side without sharing a step.
    /// </summary>
    public IQueueableMessageHandler CreateQueueableHandler(StepType stepType) => stepType switch
    {
        StepType.AddUnit => CreateAddUnitQueueableHandler(),
        StepType.AddMachine => CreateAddMachineQueueableHandler(),
        StepType.FinishMatch => _finishMatchStepHandler,
        StepType.StartTurn => RegisterObserver(new StartTurnStepHandler(
            _hud, _unitSelectionFsm, _views, _matchView, _stateMachineActions, _tutorialManager, _routineStarter)),
        StepType.PrepareTurn => RegisterObserver(new PrepareTurnStepHandler(_hud, _views, _matchView, _gameModeSource, _battleStatisticQuery)),
        StepType.ChangePosition => RegisterObserver(new ChangePositionStepHandler(_views)),
        StepType.RemoveUnit => RegisterObserver(new RemoveUnitStepHandler(_hud, _views, _battleQuery, _routineStarter)),
        StepType.RemoveMachine => RegisterObserver(new RemoveMachineStepHandler(_hud, _views, _routineStarter)),
        StepType.Resurrect => RegisterObserver(new ResurrectStepHandler(_views, _triggeredEffectVisualsMap)),
        _ => RegisterObserver(CreateImmediateHandler(stepType)),
    };

    /// <summary>
    /// There is one slot for each kind of listener, so a later registration replaces the earlier
    /// one.
    /// </summary>
    public void RegisterActivityListener(OnStepHandlerActivity listener) => _onActivity = listener;
    public void RegisterActivityStepListener(OnStepHandlerActivity listener) => _onActivityStep = listener;

    public string GetCurrentlyRunningHandlersString() => _handlers.ToString();

    public void HandleOnExecutionStarted(IQueueableMessageHandler handler)
    {
        // The list is updated before the listener is called, so a listener that reads
        // CurrentlyRunningHandlers already finds this handler in it.
        _handlers.Add(handler);
        _onActivity?.Invoke(handler.Name);
    }

    public void HandleOnExecutionFinished(IQueueableMessageHandler handler)
    {
        // Removal comes first here too, so the listener sees the list without this handler. For a
        // handler named "X" it receives "X finished".
        _handlers.Remove(handler);
        _onActivityStep?.Invoke($"{handler.Name} finished");
    }

    public void AbortAllHandlers() => _handlers.AbortAll();

    /// <summary>
    /// Keeps the handler's concrete type, so that the result can go straight into a typed field
    /// such as _finishMatchStepHandler.
    /// </summary>
    private T RegisterObserver<T>(T handler) where T : AStepHandlerBase
    {
        handler.RegisterMessageExecutionObserver(this);
        return handler;
    }

    /// <summary>Skips steps without a handler, so that the stream continues.</summary>
    private EmptyStepHandler CreateFallbackHandler(StepType stepType)
    {
        // Add returns false for a type already in the set. Two unknown steps of one type therefore
        // log one error, yet both get an empty handler.
        if (_reportedTypes.Add(stepType))
        {
            _logger.Log($"No step handler implementation for \"{stepType}\" exists.", LogTopic.BattleVisuals, LogLevel.Error);
        }
        return new();
    }
}
