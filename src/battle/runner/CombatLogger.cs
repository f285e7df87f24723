namespace KalnBattle;

/// <summary>One use of an ability and all its consequences, for display.</summary>
public class CombatAction(GroupType groupType, IEntity caster, IEntity? target, string? sourceId, DateTime receivedTime, int team)
{
    public readonly GroupType GroupType = groupType;
    public readonly IEntity Caster = caster;
    public readonly IEntity? Target = target;

    /// <summary>The name of the ability.</summary>
    public readonly string? SourceId = sourceId;

    public readonly List<CombatStep> CombatSteps = [];

    /// <summary>The time on the device's clock.</summary>
    public readonly DateTime ReceivedTime = receivedTime;

    /// <summary>0 for the first team, 1 for all others.</summary>
    public readonly int Team = team;
}

public class CombatStep(StepType stepType, IEntity? entity, OrderedDictionary<TagKey, int> tags)
{
    public readonly StepType StepType = stepType;
    public readonly IEntity? Entity = entity;
    public readonly OrderedDictionary<TagKey, int> Tags = tags;
}

public interface IBattleCombatLogger : IStreamListener
{
    /// <summary>The finished actions. This is the logger's own list.</summary>
    List<CombatAction> GetActions();

    void ClearActions();

    /// <summary>Called for each finished action, before it is added to the list.</summary>
    Action<CombatAction>? NotifyAction { get; set; }
}

/// <summary>Collects the output stream into actions. An ability that is triggered by another one belongs to the action of that one.</summary>
public class BattleCombatLogger(IMatchState state) : IBattleCombatLogger
{
    private readonly List<CombatAction> _actions = [];
    private CombatAction? _currentAction;
    private int _groupsStarted;

    public Action<CombatAction>? NotifyAction { get; set; }

    public List<CombatAction> GetActions() => _actions;

    public void ClearActions()
    {
        _actions.Clear();
        _currentAction = null;
        _groupsStarted = 0;
    }

    public void StartGroup(GroupType groupType, EntityId entityId, string? sourceId, EntityId? initialTarget)
    {
        if (_currentAction != null)
        {
            _groupsStarted++;
            return;
        }
        if (groupType is not (GroupType.User_UseAbility or GroupType.Ability_Power)) return;
        if (state.Get(entityId) is not { } caster || !caster.IsActor()) return;
        int team = caster.GetCurrentTeamId(state) == TeamId.Team1_Default ? 0 : 1;
        var target = initialTarget is { } id and not EntityId.NO_ENTITY ? state.Get(id) : null;
        _currentAction = new(groupType, caster, target, sourceId, DateTime.Now, team);
        _groupsStarted = 1;
    }

    public void Action(StepType actionType, EntityId entityId, OrderedDictionary<TagKey, int> tags) =>
        _currentAction?.CombatSteps.Add(new(actionType, state.Get(entityId), tags));

    public void FinishGroup()
    {
        if (_currentAction is not { } action || --_groupsStarted > 0) return;
        NotifyAction?.Invoke(action);
        _actions.Add(action);
        _currentAction = null;
    }
}
