namespace KalnBattle;

/// <summary>One change in a battle.</summary>
public class StepMessage : AMessage
{
    private bool _wasExecuted;

    /// <summary>Creates a step without adding it to its parent.</summary>
    public StepMessage(GroupMessage? parent, EntityId entityId, StepType type, OrderedDictionary<TagKey, int> tags)
    {
        SetParent(parent);
        EntityId = entityId;
        Type = type;
        Tags = tags;
    }

    /// <summary>Creates a copy that shares the tags.</summary>
    public StepMessage(StepMessage other) : this(other.Parent, other.EntityId, other.Type, other.Tags) => (_wasExecuted, Number) = (other._wasExecuted, other.Number);

    public override EntityId EntityId { get; }
    public StepType Type { get; }
    public OrderedDictionary<TagKey, int> Tags { get; }

    /// <summary>The number of the step in the order in which the battle published the steps. Steps may be displayed in another order.</summary>
    public int Number { get; init; }

    public override bool IsStep => true;
    public override bool IsGroup => false;
    public override StepMessage Step => this;
    public override GroupMessage? Group => null;

    public override bool WasExecuted
    {
        get => _wasExecuted;
        set => _wasExecuted = value;
    }

    /// <summary>Marks the step as executed, and all groups that are finished by it.</summary>
    public void SetExecuted()
    {
        _wasExecuted = true;
        Parent?.HandleOnChildWasExecuted();
    }

    /// <summary>The tiles that a unit stands on.</summary>
    public List<EntityId> ParseUnitFeetTileIds()
    {
        List<EntityId> ids = [];
        for (var key = TagKey.Unit_Foot_Tile_Id_1; key <= TagKey.Unit_Foot_Tile_Id_7; key++)
        {
            if (Tags.TryGetValue(key, out int id)) ids.Add((EntityId)id);
        }
        return ids;
    }

    public override string? GetAbilityName() => null;

    public override string ToString() => $"{Type}_Step(Entity: {EntityId} Tags: {Tags.ToDebugString()} Executed: {_wasExecuted})";
}
