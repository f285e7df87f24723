namespace KalnBattle;

/// <summary>Receives everything that happens in a battle. Nested groups name the causes, and each step is one change.</summary>
public interface IStreamListener
{
    void StartGroup(GroupType groupType, EntityId entityId, string? sourceId, EntityId? initialTarget);
    void FinishGroup();

    /// <param name="tags">The values of the step, in the publisher's order. Each step has its own map, so listeners may keep it, but must not change it.</param>
    void Action(StepType actionType, EntityId entityId, OrderedDictionary<TagKey, int> tags);
}
