namespace KalnBattle.AI;

/// <summary>Decides what a player does next. The enumerator has to be stepped to its end; its last value holds at least one message.</summary>
public interface IAiPlayerStrategy
{
    /// <summary>Prepares the strategy for a new turn. Call it before the first action of a turn, because a human player may have taken over in the middle of the last one.</summary>
    void BeginTurn() { }

    IEnumerator<List<IInputMessage>?> CalculateNextActionForPlayer(IEntity player);
}

/// <summary>Passes the start of each search on to all registered loggers.</summary>
public sealed class CombinedAiLogger
{
    private readonly List<IAILogger> _loggers = [];

    public void RegisterLogger(IAILogger logger)
    {
        if (!_loggers.Contains(logger)) _loggers.Add(logger);
    }

    public void UnregisterLogger(IAILogger aiLogger) => _loggers.Remove(aiLogger);

    public void StartCalculationForPlayer()
    {
        foreach (var logger in _loggers) logger.StartCalculationForPlayer();
    }
}

/// <summary>Base of strategies that pick a unit when a draft is pending, let a unit act otherwise, and end the turn when no unit can act.</summary>
public abstract class APlayerStrategy(IAiGroupOperator groupOperator, IPseudoRNG random) : IAiPlayerStrategy
{
    protected readonly IAiGroupOperator GroupOperator = groupOperator;

    public virtual void BeginTurn() => GroupOperator.Forget();

    public virtual IEnumerator<List<IInputMessage>?> CalculateNextActionForPlayer(IEntity player)
    {
        if (MayDraft(player) && player.TryGetComponent(out DraftingComponent? drafting) && drafting.IsPendingDraftingDecision)
        {
            yield return [new PickUnitMessage { UnitDraftIndex = random.NextElement(drafting.PendingDraftingUnitIndices) }];
            yield break;
        }
        List<IInputMessage>? messages = null;
        using var steps = GroupOperator.CalculateNextActionForPlayer(player);
        while (steps.MoveNext())
        {
            messages = steps.Current;
            yield return null;
        }
        yield return messages is { Count: > 0 } ? messages : [new EndTurnMessage()];
    }

    protected virtual bool MayDraft(IEntity player) => true;
}

/// <summary>The strategy of computer players, and of human players who let the computer play for them.</summary>
public sealed class DefaultPlayerStrategy : APlayerStrategy
{
    private readonly IAiQuery _aiQuery;
    private readonly CombinedAiLogger _combinedLogger;

    public DefaultPlayerStrategy(AiServices services, IAiQuery aiQuery) : this(services, aiQuery, new()) { }

    private DefaultPlayerStrategy(AiServices services, IAiQuery aiQuery, CombinedAiLogger combinedLogger)
        : base(new DefaultGroupOperator(services, aiQuery, combinedLogger), services.Random) => (_aiQuery, _combinedLogger) = (aiQuery, combinedLogger);

    public void RegisterLogger(IAILogger logger) => _combinedLogger.RegisterLogger(logger);
    public void UnregisterLogger(IAILogger aiLogger) => _combinedLogger.UnregisterLogger(aiLogger);

    public override IEnumerator<List<IInputMessage>?> CalculateNextActionForPlayer(IEntity player)
    {
        _combinedLogger.StartCalculationForPlayer();
        return base.CalculateNextActionForPlayer(player);
    }

    public IEnumerator<List<IInputMessage>?> CalculateNextActionForUnit(IEntity unit) => _aiQuery.GetUnitTacticForUnit(unit).CalculateNextActionForUnit(unit);
    public IEnumerator<List<IInputMessage>?> CalculateNextActionForUnitGroup(List<IEntity> units) => GroupOperator.CalculateNextActionForUnitGroup(units);

    /// <summary>Human players choose their drafted units themselves.</summary>
    protected override bool MayDraft(IEntity player) => player.GetComponent<PlayerComponent>().Type != PlayerType.Human;
}

public sealed class EnvironmentPlayerStrategy : IAiPlayerStrategy
{
    private readonly EnvironmentGroupOperator _groupOperator = new();

    public IEnumerator<List<IInputMessage>?> CalculateNextActionForPlayer(IEntity player) => _groupOperator.CalculateNextActionForPlayer(player);
}

/// <summary>Follows another strategy, but lets every fourth action be random.</summary>
public sealed class WithSomeRandomnessStrategy(IAiPlayerStrategy noneRandomStrategy, AiServices services)
    : APlayerStrategy(new RandomGroupOperation(services), services.Random)
{
    private const int RandomEvery = 4;

    private int _index;

    public override void BeginTurn()
    {
        base.BeginTurn();
        noneRandomStrategy.BeginTurn();
    }

    public override IEnumerator<List<IInputMessage>?> CalculateNextActionForPlayer(IEntity player) =>
        ++_index % RandomEvery == 0 ? base.CalculateNextActionForPlayer(player) : noneRandomStrategy.CalculateNextActionForPlayer(player);
}
