using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Changes one type of task according to the events. All progress is in the task, so one handler works for all tasks of its type, one after the other.</summary>
public abstract class AQuestTaskHandler : AQuestEventHandler
{
    private IQuestTaskData _taskData = null!;

    /// <summary>Sets the task that the next event changes.</summary>
    public AQuestTaskHandler Use(IQuestTaskData taskData)
    {
        _taskData = taskData;
        return this;
    }

    /// <summary>Sets the start value of a new task, for types that count what the player already has.</summary>
    public virtual void InitializeQuestTaskAmount() { }

    /// <summary>Whether a new task also counts what the player already has.</summary>
    public bool CountsWhatIsThere => GetType().GetMethod(nameof(InitializeQuestTaskAmount))!.DeclaringType != typeof(AQuestTaskHandler);

    // These changes are sent to the server.

    protected void AddAmount(int amount) => _taskData.AddAmount(amount, updateBackendUnclaimedAmount: true);
    protected void SetAmount(int newAmount) => _taskData.SetAmount(newAmount, updateBackendUnclaimedAmount: true);
    protected void SetAmountIfLargerThanPrevious(int newAmount) => _taskData.SetAmountIfLargerThanPrevious(newAmount, updateBackendUnclaimedAmount: true);
    protected int GetAmount() => GetTaskData().GetAmount();
    protected IQuestTaskData GetTaskData() => _taskData;
    protected TaskParametersDto? GetTaskParameters() => GetTaskData().GetTaskParameters();

    /// <summary>Reports an error if a condition is not met.</summary>
    protected bool IsInvalid(Contract contract, bool condition, string paramName, string message = "Missing QuestTask parameter") =>
        contract.Require(condition, message, StackDict.New("param", paramName, "taskHandler", GetType().Name));

    /// <summary>Returns the number of enemies that the player's side or the environment has defeated. Units that the configuration does not know are left out.</summary>
    public static int GetAmountOfEnemiesDefeated(
        IBattleStatisticQuery battleStatisticQuery, IUnitPropertiesProvider unitPropertiesProvider, List<IUnitFilter>? unitFilters)
    {
        UnitFromTeamsFilter defeatedBy = new() { PossibleTeamIds = [battleStatisticQuery.GetHumanPlayerTeamId(), TeamId.Environment] };
        return battleStatisticQuery.GetIdsOfDefeatedUnits(defeatedBy).Count(id => UnitMatches(id, unitPropertiesProvider, unitFilters));
    }

    /// <returns>The ids with their levels, as they were given.</returns>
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
    /// <returns>Null for types without a handler. Such tasks never progress.</returns>
    AQuestTaskHandler? GetTaskHandler(QuestTaskType taskType);
}
