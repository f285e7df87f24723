using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// Knows how events move one kind of task. All progress lies in the task, so that one handler serves all tasks of its kind, one after the other.
/// </summary>
public abstract class AQuestTaskHandler : AQuestEventHandler
{
    private IQuestTaskData _taskData = null!;

    /// <summary>The task that the next event is for.</summary>
    public AQuestTaskHandler Use(IQuestTaskData taskData)
    {
        _taskData = taskData;
        return this;
    }

    /// <summary>Where a new task begins, if what the player has counts.</summary>
    public virtual void InitializeQuestTaskAmount() { }

    /// <summary>Not only what happens from now on.</summary>
    public bool CountsWhatIsThere => GetType().GetMethod(nameof(InitializeQuestTaskAmount))!.DeclaringType != typeof(AQuestTaskHandler);

    // The server is told of what these change.

    protected void AddAmount(int amount) => _taskData.AddAmount(amount, updateBackendUnclaimedAmount: true);
    protected void SetAmount(int newAmount) => _taskData.SetAmount(newAmount, updateBackendUnclaimedAmount: true);
    protected void SetAmountIfLargerThanPrevious(int newAmount) => _taskData.SetAmountIfLargerThanPrevious(newAmount, updateBackendUnclaimedAmount: true);
    protected int GetAmount() => GetTaskData().GetAmount();
    protected IQuestTaskData GetTaskData() => _taskData;
    protected TaskParametersDto? GetTaskParameters() => GetTaskData().GetTaskParameters();

    /// <summary>Reports a condition that does not hold.</summary>
    protected bool IsInvalid(Contract contract, bool condition, string paramName, string message = "Missing QuestTask parameter") =>
        contract.Require(condition, message, StackDict.New("param", paramName, "taskHandler", GetType().Name));

    /// <summary>Enemies that the player's side or the surroundings defeated. Those that the configuration does not know are left out.</summary>
    public static int GetAmountOfEnemiesDefeated(
        IBattleStatisticQuery battleStatisticQuery, IUnitPropertiesProvider unitPropertiesProvider, List<IUnitFilter>? unitFilters)
    {
        UnitFromTeamsFilter defeatedBy = new() { PossibleTeamIds = [battleStatisticQuery.GetHumanPlayerTeamId(), TeamId.Environment] };
        return battleStatisticQuery.GetIdsOfDefeatedUnits(defeatedBy).Count(id => UnitMatches(id, unitPropertiesProvider, unitFilters));
    }

    /// <returns>The ids as they were, with their levels.</returns>
    public static List<string> FilterUnits(IEnumerable<string> unitIds, IUnitPropertiesProvider unitPropertiesProvider, List<IUnitFilter>? unitFilters) =>
        [.. unitIds.Where(id => UnitMatches(id, unitPropertiesProvider, unitFilters))];

    public static bool UnitMatches(string unitId, IUnitPropertiesProvider unitPropertiesProvider, List<IUnitFilter>? unitFilters)
    {
        string id = UnitNamingConventions.GetUnitIdWithoutLevel(unitId);
        return unitPropertiesProvider.GetPropertiesForUnit(id) is { } properties && UnitMatches(properties, unitPropertiesProvider.GetQuestUnitId(id), unitFilters);
    }

    public static bool UnitMatches(UnitProperties unitProperties, string unitId, List<IUnitFilter>? unitFilters) =>
        unitFilters?.TrueForAll(filter => filter.IsAMatch(unitId, unitProperties)) != false;
}

public interface IQuestTaskHandlerCollection
{
    /// <returns>None for tasks that no event moves.</returns>
    AQuestTaskHandler? GetTaskHandler(QuestTaskType taskType);
}
